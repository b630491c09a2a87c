import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";

export class VisitFigures {
  /** visits that have ended */
  patientCompleteCount?: number;
  /** those that brought in money */
  patientCompletePayCount?: number;
  firstVisitPatientCount?: number;
  firstVisitAmount?: number;
  firstVisitAmountPerSheet?: number;
  returnVisitPatientCount?: number;
  returnVisitAmount?: number;
  returnVisitAmountPerSheet?: number;
}

/** Who came to the clinics in a period. */
export class OperationOverviewData extends VisitFigures {
  arrivalPeopleCount?: number;
  /** sales without a visit */
  retailTraffic?: number;
  clinicNewCustomers?: number;
  clinicOldCustomers?: number;
  chainClinicNewCustomers?: number;
  chainClinicOldCustomers?: number;
}

export class GetManagementAnalysisOfOutpatientsReports extends VisitFigures {
  @JsonProperty({ fromJson: fromJsonToDate })
  date?: Date;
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

/** All that a chain has seen of one patient. */
export interface OutpatientSummary {
  patientId?: string;
  cumulativeAmount?: number;
  outpatientCount?: number;
  retailCount?: number;
  payCount?: number;
}

export interface WardFigures {
  admittedCount?: number;
  dischargedCount?: number;
  /** at the end of the period */
  inHospitalCount?: number;
  /** that those who were discharged have stayed */
  averageDays?: number;
}

export class InpatientWorkReportRsp {
  data?: (WardFigures & { wardName?: string })[];
  summary?: WardFigures;
}

/** Who came for a check-up. */
export class PhysicPatientAnalysisData {
  totalCount?: number;
  personalCount?: number;
  groupCount?: number;
  amount?: number;
  amountPerPatient?: number;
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
