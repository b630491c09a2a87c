import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { OutpatientDataPermissionHistoryPrescriptionType } from "@/data/settings/setting-codes";
import { userCenter } from "@/user-center/user-center";

/** Whether the clinic lets the employee see the prescriptions of a past visit. */
export async function isCanCheckPrescription(sheet: { doctorId?: string | undefined }): Promise<boolean> {
  const { allowedAll, onlyMyself } = OutpatientDataPermissionHistoryPrescriptionType;
  const permission = await OnlinePropertyConfigProvider.instance.getClinicDataPermission();
  const allowed = permission?.outpatient?.historyPrescription;
  return allowed === allowedAll || (allowed === onlyMyself && sheet.doctorId === userCenter.employee?.id);
}
