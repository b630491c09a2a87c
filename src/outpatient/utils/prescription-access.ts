import { OutpatientDataPermissionHistoryPrescriptionType } from "@/data/settings/setting-codes";
import { ClinicAgent } from "@/user-center/clinic-agent";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import { userCenter } from "@/user-center/user-center";

interface PastVisit {
  doctorId?: string | undefined;
}

const isOwn = ({ doctorId }: PastVisit): boolean => !!doctorId && doctorId === userCenter.employee?.id;

/** Whether the employee may see what was prescribed in a past visit: a doctor always sees his own prescriptions. */
export function allowsPrescriptions(employee: EmployeesMeConfig | undefined, visit: PastVisit): boolean {
  const allowed = employee?.employeeDataPermission?.outpatient?.historyPrescription;
  return isOwn(visit) || allowed === OutpatientDataPermissionHistoryPrescriptionType.allowedAll;
}

/** The same, but loads the clinic's current rule first. */
export async function isCanCheckPrescription(visit: PastVisit): Promise<boolean> {
  return isOwn(visit) || allowsPrescriptions(await ClinicAgent.getEmployeesMeConfig().catchIgnore(), visit);
}
