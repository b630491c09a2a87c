import type { PatientCardPromotion } from "../promotion-records";

// Prepaid cards and members, as the searches for them answer.

/** Becomes the `PatientCardPromotion` of a sheet once it is chosen. */
export interface PatientCardRow extends Pick<PatientCardPromotion, "id" | "checked" | "deductItems"> {
  cardName?: string;
  patientId?: string;
  patientName?: string;
  patientMobile?: string;
  cardBalance?: number;
  endDate?: string;
  isOutOfUseRangeCard?: number;
}

export interface PatientCardDetail extends PatientCardRow {
  /** of the balance, the parts from what the patient paid in and from gifts */
  principal?: number;
  present?: number;
}

export interface ClinicMemberRow {
  id?: string;
  name?: string;
  mobile?: string;
  sex?: string;
  memberTypeName?: string;
}
