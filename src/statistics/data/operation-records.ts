import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";

export class VisitFigures {
  /** completed visits */
  patientCompleteCount?: number;
  /** completed visits with income */
  patientCompletePayCount?: number;
  firstVisitPatientCount?: number;
  firstVisitAmount?: number;
  firstVisitAmountPerSheet?: number;
  returnVisitPatientCount?: number;
  returnVisitAmount?: number;
  returnVisitAmountPerSheet?: number;
}

/** The numbers of patients in a period. */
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
  /** days with visits */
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

/** All visits and payments of one patient in the chain. */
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
  /** the average stay of discharged patients */
  averageDays?: number;
}

export class InpatientWorkReportRsp {
  data?: (WardFigures & { wardName?: string })[];
  summary?: WardFigures;
}

/** The numbers of people who had a check-up. */
export class PhysicPatientAnalysisData {
  totalCount?: number;
  personalCount?: number;
  groupCount?: number;
  amount?: number;
  amountPerPatient?: number;
}

/** The clinic's settings for statistics. */
export class GetStatConfigSelectRsp {
  /** when debts count as income: 1 when they arise, 2 when they are repaid */
  arrearsStatTiming?: number;
  /** commissions are based on 1: the paid amount, 2: the price before discounts */
  commissionType?: number;
  /** when debts count for commissions: 1 when they arise, 2 when they are repaid */
  arrearsCommissionTiming?: number;
  /** 1: the fee for a new member card is included */
  isCardOpeningFee?: number;
  /** 1: payments with cards are included */
  isIncludePromotionCard?: number;
}
