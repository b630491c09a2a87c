import { StringUtils } from "@/base-ui/utils/string-utils";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import { ClinicSettingsAgent } from "@/user-center/clinic-settings-agent";

export class PatientInfoMethod {
  /**
   * Whether the employee may see whole mobile numbers, given the props of the view that shows them. The registration
   * page passes the answer itself. All other pages must have called `ClinicAgent.getEmployeesMeConfig` before.
   */
  static canSeePatientMobile(view: {
    type?: HistoryPermissionModuleType | undefined;
    canSeePatientMobileInRegister?: boolean | undefined;
  }): boolean {
    const { type, canSeePatientMobileInRegister } = view;
    if (!type) return false;
    if (type === HistoryPermissionModuleType.registration) return !!canSeePatientMobileInRegister;
    const permissions = ClinicSettingsAgent.keptEmployeesMeConfig?.employeeDataPermission;
    return !!permissions?.[type === HistoryPermissionModuleType.execution ? "nurse" : type]?.isCanSeePatientMobile;
  }

  static encryptThePhoneNumber(mobile: string | undefined): string {
    return StringUtils.hidePhone(mobile);
  }
}
