import { OutpatientDataPermissionHistoryPrescriptionType } from "@/data/settings/setting-codes";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";

/** Whether the clinic lets the employee see the prescriptions of a past visit. */
export async function isCanCheckPrescription(sheet: { doctorId?: string | undefined }): Promise<boolean> {
  const { allowedAll, onlyMyself } = OutpatientDataPermissionHistoryPrescriptionType;
  const employee = await ClinicAgent.getEmployeesMeConfig().catchIgnore();
  const allowed = employee?.employeeDataPermission?.outpatient?.historyPrescription;
  return allowed === allowedAll || (allowed === onlyMyself && sheet.doctorId === userCenter.employee?.id);
}
