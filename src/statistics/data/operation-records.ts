import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";

export interface VisitFigures {
  /** visits that have ended */
  patientCompleteCount?: number;
  firstVisitPatientCount?: number;
  firstVisitAmount?: number;
  returnVisitPatientCount?: number;
  returnVisitAmount?: number;
}

/** Who came to the clinics in a period. */
export class OperationOverviewData implements VisitFigures {
  arrivalPeopleCount?: number;
  patientCompleteCount?: number;
  /** visits that brought in money */
  patientCompletePayCount?: number;
  /** sales without a visit */
  retailTraffic?: number;
  clinicNewCustomers?: number;
  clinicOldCustomers?: number;
  chainClinicNewCustomers?: number;
  chainClinicOldCustomers?: number;
  firstVisitPatientCount?: number;
  firstVisitAmount?: number;
  returnVisitPatientCount?: number;
  returnVisitAmount?: number;
}

export class GetManagementAnalysisOfOutpatientsReports implements VisitFigures {
  @JsonProperty({ fromJson: fromJsonToDate })
  date?: Date;
  patientCompleteCount?: number;
  firstVisitPatientCount?: number;
  firstVisitAmount?: number;
  returnVisitPatientCount?: number;
  returnVisitAmount?: number;
}

export class GetManagementAnalysisOfOutpatients {
  /** the days with visits */
  @JsonProperty({ type: Array, clazz: GetManagementAnalysisOfOutpatientsReports })
  data?: GetManagementAnalysisOfOutpatientsReports[];
  summary?: VisitFigures;
}

export class GetAnalysisOfRetailPatients {
  patientCount?: number;
  oldPatientCount?: number;
  newPatientCount?: number;
  oldAmount?: number;
  newAmount?: number;
}

/** How the clinic counts. */
export class GetStatConfigSelectRsp {
  /** income owed counts 1: when the debt arises, 2: when it is repaid */
  arrearsStatTiming?: number;
  /** commissions go by 1: what was paid, 2: the price before discounts */
  commissionType?: number;
  /** commissions count 1: when the debt arises, 2: when it is repaid */
  arrearsCommissionTiming?: number;
  /** 1: the fee for opening a member's card counts */
  isCardOpeningFee?: number;
  /** 1: what a card has paid for counts */
  isIncludePromotionCard?: number;
}
