import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { OutpatientDataPermissionHistoryPrescriptionType } from "@/data/settings/setting-codes";
import { ClinicAgent } from "@/user-center/clinic-agent";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import { userCenter } from "@/user-center/user-center";

/**
 * Whether the employee may see what was prescribed in a past visit: his own prescriptions, all, or none. The clinic's
 * setting decides, unless the service tells the employee's own right.
 */
export async function isCanCheckPrescription(
  { doctorId }: { doctorId?: string | undefined },
  employee?: EmployeesMeConfig,
): Promise<boolean> {
  const [me, clinic] = await Promise.all([
    employee ?? ClinicAgent.getEmployeesMeConfig().catchIgnore(),
    OnlinePropertyConfigProvider.instance.getClinicDataPermission(),
  ]);
  const { historyPrescription } = { ...clinic?.outpatient, ...me?.employeeDataPermission?.outpatient };
  const { allowedAll, notAllowed } = OutpatientDataPermissionHistoryPrescriptionType;
  const isOwn = !!doctorId && doctorId === userCenter.employee?.id;
  return historyPrescription === allowedAll || (isOwn && historyPrescription !== notAllowed);
}
