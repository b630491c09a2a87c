import { KIVApiNetwork } from "@/net/kiv-api-network";
import { delivered } from "@/net/refusal";
import { GetRegistrationQueryApplyAuditRsp, RegistrationNearestCreated } from "./appointment-requests";
import { reported } from "./registration-changes";
import type { PatientManageAudit } from "./registration-requests";

/**
 * Loads patients' own requests for appointments. The home page uses this file to count them, so it must not import the
 * large records.
 */
export class AppointmentRequestsAgent {
  static getRegistrationQueryApplyAudit(): Promise<GetRegistrationQueryApplyAuditRsp | undefined> {
    return KIVApiNetwork.get("registrations/query/apply-audit", { clazz: GetRegistrationQueryApplyAuditRsp });
  }

  /** Undefined if no request of the patient is waiting for an answer. */
  static getRegistrationQueryNearestCreated(patientId: string): Promise<RegistrationNearestCreated | undefined> {
    const path = `registrations/query/patient/${patientId}/wait-audit/nearest-created`;
    return KIVApiNetwork.get(path, { clazz: RegistrationNearestCreated });
  }

  static async putRegistrationPatientManageAudit(
    registrationSheetId: string,
    answer: PatientManageAudit,
  ): Promise<void> {
    const write = () =>
      KIVApiNetwork.put<unknown>(`registrations/manage/${registrationSheetId}/audit`, { body: answer });
    const lookUp = async () => {
      const { rows } = (await AppointmentRequestsAgent.getRegistrationQueryApplyAudit()) ?? {};
      const request = rows?.find((one) => one.registrationSheetId === registrationSheetId);
      return request?.applyAuditStatus === answer.auditStatus || undefined;
    };
    await reported(() => delivered(write, lookUp));
  }
}
