import { JsonMapper } from "@/common-base-module/json-mapper";
import type { Patient } from "@/data/patient/patient";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { ChargePayAgent } from "../charge-pay-agent";
import { CanPaidPatientCard } from "../promotion-records";
import type { ClinicMemberRow, PatientCardDetail, PatientCardRow } from "./patient-cards";

type Rows<T> = { rows?: T[] };

/** Requests about prepaid cards and members. Call them as `ChargeAgent.x`. */
export class PatientCardAgent extends ChargePayAgent {
  /** The cards that can be used to pay a sheet. */
  static async getChargePatientCard(detailId: string): Promise<CanPaidPatientCard[]> {
    const answer = await KIVApiNetwork.get<{ patientCards?: object[] } | undefined>(`charge/${detailId}/patient-card`);
    return (answer?.patientCards ?? []).map((card) => JsonMapper.deserialize(CanPaidPatientCard, card));
  }

  static async getChargePatientCardList(chainId: string, patientId: string): Promise<PatientCardRow[]> {
    const path = `promotions/card/patient/${patientId}/list`;
    const options = { queryParameters: { chainId } };
    return (await KIVApiNetwork.get<Rows<PatientCardRow> | undefined>(path, options))?.rows ?? [];
  }

  /** Finds cards by the holder's complete mobile number. */
  static async getOtherPatientCardListByMobile(mobile: string): Promise<PatientCardRow[]> {
    const path = "promotions/card/patients/list-by-mobile";
    const options = { queryParameters: { mobile } };
    return (await KIVApiNetwork.get<Rows<PatientCardRow> | undefined>(path, options))?.rows ?? [];
  }

  static queryPatientCardDetailById(id: string): Promise<PatientCardDetail | undefined> {
    return KIVApiNetwork.get(`promotions/card/patients/${id}`);
  }

  /** Finds members by the complete number or its last four digits. */
  static async searchClinicMembersByPhone(phoneNum: string): Promise<ClinicMemberRow[]> {
    const options = { queryParameters: { key: phoneNum } };
    const path = "patients/query/bymobilelast4";
    return (await KIVApiNetwork.get<Rows<ClinicMemberRow> | undefined>(path, options))?.rows ?? [];
  }

  /** The patient with `memberInfo`, as the service sends it. */
  static getMemberInfo(memberId: string): Promise<Partial<Patient> | undefined> {
    return KIVApiNetwork.get(`patients/${memberId}/member`);
  }

  /** Rejects if the password is wrong. */
  static VerificationMemberPwd(memberId: string, pwd: string): Promise<unknown> {
    return KIVApiNetwork.post(`patients/${memberId}/member/password/verification`, { body: { password: pwd } });
  }
}
