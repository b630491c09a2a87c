import type {
  RegistrationCategory,
  RegistrationDiffForRevisitedType,
  RegistrationRevisitStatus,
} from "./registration-codes";

/** Who sees the same doctor again within so many days pays the fee of a revisit. */
export interface RevisitedFeeCustomUseRule {
  effectiveDays?: number;
}

/** A doctor's fees in one department. */
export class RegistrationsDoctorFeeItemsRsp {
  chainId?: string;
  clinicId?: string;
  departmentId?: string;
  doctorId?: string;
  /** the first visit, or the first within the rule's days */
  regUnitPrice?: number;
  regCostUnitPrice?: number;
  /** the later ones */
  revisitedRegUnitPrice?: number;
  revisitedRegCostUnitPrice?: number;
  revisitedFeeCustomUseRule?: RevisitedFeeCustomUseRule;
}

/** How a doctor's fee of one category is found. */
export interface RegistrationFeeRule {
  departmentId?: string;
  doctorId?: string;
  registrationCategory?: RegistrationCategory;
  isDiffForRevisited?: RegistrationDiffForRevisitedType;
  regUnitPrice?: number;
  revisitedRegUnitPrice?: number;
  revisitedFeeCustomUseRule?: RevisitedFeeCustomUseRule;
}

/** In which categories a doctor, or the clinic, registers patients. */
export class RegistrationDoctorEnableCategories {
  chainId?: string;
  clinicId?: string;
  departmentId?: string;
  employeeId?: string;
  enableCategories?: RegistrationCategory[];
  registrationFees?: RegistrationFeeRule[];

  /** There is more to choose from than the ordinary category. */
  get enableRegistrationCategories(): boolean {
    return !!this.enableCategories?.some((category) => category !== 0);
  }
}

/** The fees of all doctors of the clinic. */
export class GetClinicAllDoctorRegFeeListRsp {
  rows?: RegistrationFeeRule[];
}

/** What a doctor costs the patient at hand. */
export interface RegistrationCategoryPatientRegFees extends RegistrationFeeRule {
  revisitStatus?: RegistrationRevisitStatus;
  calculatedRegFee?: number;
}
