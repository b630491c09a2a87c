import { session } from "@/base-business/session";
import { WxBindStatus } from "@/data/patient/patient-codes";
import { CrmAgent } from "./crm-agent";

/** Whether the patient gets the clinic's messages on WeChat; undefined if that can't be found out. */
export async function isOnWeChat(patientId: string | undefined): Promise<boolean | undefined> {
  if (!patientId) return false;
  const answer = await CrmAgent.postPatientFamilyWxStatus(session.clinic?.chainId ?? "", [patientId]).catchIgnore();
  const status = answer?.wxStatusList?.[0]?.wxStatus;
  return status === undefined ? undefined : status === WxBindStatus.SUBSCRIBE_AND_BIND;
}
