import type { PatientCardPromotion } from "../promotion-records";

// Prepaid cards and members in search results.

/** Converted to a `PatientCardPromotion` of the sheet when it is chosen. */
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
  /** the parts of the balance: paid-in money and bonus money */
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
