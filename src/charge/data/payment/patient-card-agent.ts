import { JsonMapper } from "@/common-base-module/json-mapper";
import type { Patient } from "@/data/patient/patient";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { ChargePayAgent } from "../charge-pay-agent";
import { CanPaidPatientCard } from "../promotion-records";
import type { ClinicMemberRow, PatientCardDetail, PatientCardRow } from "./patient-cards";

type Rows<T> = { rows?: T[] };

/** Prepaid cards and members. Call it as `ChargeAgent.x`. */
export class PatientCardAgent extends ChargePayAgent {
  /** The cards that can pay for a sheet. */
  static async getChargePatientCard(detailId: string): Promise<CanPaidPatientCard[]> {
    const answer = await KIVApiNetwork.get<{ patientCards?: object[] } | undefined>(`charge/${detailId}/patient-card`);
    return (answer?.patientCards ?? []).map((card) => JsonMapper.deserialize(CanPaidPatientCard, card));
  }

  static async getChargePatientCardList(chainId: string, patientId: string): Promise<PatientCardRow[]> {
    const path = `promotions/card/patient/${patientId}/list`;
    const answer = await KIVApiNetwork.get<Rows<PatientCardRow>>(path, { queryParameters: { chainId } });
    return answer.rows ?? [];
  }

  /** The cards of whoever has this number; it has to be the whole one. */
  static async getOtherPatientCardListByMobile(mobile: string): Promise<PatientCardRow[]> {
    const path = "promotions/card/patients/list-by-mobile";
    const answer = await KIVApiNetwork.get<Rows<PatientCardRow> | undefined>(path, { queryParameters: { mobile } });
    return answer?.rows ?? [];
  }

  static queryPatientCardDetailById(id: string): Promise<PatientCardDetail | undefined> {
    return KIVApiNetwork.get(`promotions/card/patients/${id}`);
  }

  /** By the whole number or its last four digits. */
  static async searchClinicMembersByPhone(phoneNum: string): Promise<ClinicMemberRow[]> {
    const queryParameters = { key: phoneNum };
    const answer = await KIVApiNetwork.get<Rows<ClinicMemberRow>>("patients/query/bymobilelast4", { queryParameters });
    return answer.rows ?? [];
  }

  /** The patient with his `memberInfo`, as the service sends it. */
  static getMemberInfo(memberId: string): Promise<Partial<Patient> | undefined> {
    return KIVApiNetwork.get(`patients/${memberId}/member`);
  }

  /** Rejects a wrong password. */
  static VerificationMemberPwd(memberId: string, pwd: string): Promise<unknown> {
    return KIVApiNetwork.post(`patients/${memberId}/member/password/verification`, { body: { password: pwd } });
  }
}
