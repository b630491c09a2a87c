import type {
  RegistrationCategory,
  RegistrationDiffForRevisitedType,
  RegistrationRevisitStatus,
} from "./registration-codes";

/** A patient who sees the same doctor again within this number of days pays the fee for revisits. */
export interface RevisitedFeeCustomUseRule {
  effectiveDays?: number;
}

/** A doctor's fees in one department. */
export class RegistrationsDoctorFeeItemsRsp {
  chainId?: string;
  clinicId?: string;
  departmentId?: string;
  doctorId?: string;
  /** the fee for the first visit, or for the first within the days of the rule */
  regUnitPrice?: number;
  regCostUnitPrice?: number;
  /** the fee for later visits */
  revisitedRegUnitPrice?: number;
  revisitedRegCostUnitPrice?: number;
  revisitedFeeCustomUseRule?: RevisitedFeeCustomUseRule;
}

/** The fee of a doctor for one category, and how it is determined. */
export interface RegistrationFeeRule {
  departmentId?: string;
  doctorId?: string;
  registrationCategory?: RegistrationCategory;
  isDiffForRevisited?: RegistrationDiffForRevisitedType;
  regUnitPrice?: number;
  revisitedRegUnitPrice?: number;
  revisitedFeeCustomUseRule?: RevisitedFeeCustomUseRule;
}

/** The categories in which a doctor, or the clinic, registers patients. */
export class RegistrationDoctorEnableCategories {
  chainId?: string;
  clinicId?: string;
  departmentId?: string;
  employeeId?: string;
  enableCategories?: RegistrationCategory[];
  registrationFees?: RegistrationFeeRule[];

  /** Whether there are other categories besides the ordinary one. */
  get enableRegistrationCategories(): boolean {
    return !!this.enableCategories?.some((category) => category !== 0);
  }
}

/** The fees of all doctors of the clinic. */
export class GetClinicAllDoctorRegFeeListRsp {
  rows?: RegistrationFeeRule[];
}

/** A doctor's fee for the present patient. */
export interface RegistrationCategoryPatientRegFees extends RegistrationFeeRule {
  revisitStatus?: RegistrationRevisitStatus;
  calculatedRegFee?: number;
}
