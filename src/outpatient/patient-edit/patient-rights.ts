import type { HistoryPermissionModuleType } from "@/data/clinical-codes";
import type { Patient } from "@/data/patient/patient";
import { PatientInfoMethod } from "@/data/patient/patient-info-method";
import type { DataPermission } from "@/data/settings/data-permission";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { ClinicAgent } from "@/user-center/clinic-agent";
import type { HiddenDetail } from "@/user-center/reg-and-therapy-config";

/** Where a patient is shown: that area's rights say who sees the whole mobile number. */
export interface PatientView {
  type?: HistoryPermissionModuleType | undefined;
  /** for the type `registration` */
  canSeePatientMobileInRegister?: boolean | undefined;
  hiddenDetails?: readonly HiddenDetail[] | undefined;
}

/** What the signed-in employee may change of a patient. Everybody may fill in a missing number. */
export interface PatientRights {
  name: boolean;
  /** who doesn't see the number can't change it either */
  mobile: boolean;
  idCard: boolean;
  /** the file number */
  sn: boolean;
  source: boolean;
}

/** The rights before the clinic's settings are loaded. Everything about a new patient can be entered. */
export function initialRights({ id }: Patient, view: PatientView): PatientRights {
  const isNew = !id;
  const mobile = isNew || PatientInfoMethod.canSeePatientMobile(view);
  return { name: isNew, mobile, idCard: isNew, sn: isNew, source: isNew };
}

export async function loadRights(patient: Patient, view: PatientView): Promise<PatientRights> {
  const settings = OnlinePropertyConfigProvider.instance;
  const [permission, isFileNumberFree] = await Promise.all([
    settings.getClinicDataPermission(),
    settings.getPatientSnCanEditStatus().catchIgnore(),
    ClinicAgent.getEmployeesMeConfig(true).catchIgnore(),
  ]);
  const rights = initialRights(patient, view);
  // without a setting he may try, since the service checks it again
  const mayChange = (detail: Parameters<DataPermission["can"]>[0]) => permission?.can(detail) ?? true;
  return {
    name: rights.name || mayChange("modifyName"),
    mobile: rights.mobile || !patient.mobile || (!view.type && !!permission?.can("patientMobile")),
    idCard: rights.idCard || !patient.idCard || mayChange("modifyIdCard"),
    sn: !!isFileNumberFree && (rights.sn || mayChange("modifySn")),
    source: rights.source || mayChange("modifyFirstFromAway"),
  };
}
