import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";

export interface NamedAmount {
  name?: string;
  value?: number;
}

/** What a clinic or an employee has earned in a period. */
export class StatSummaryData {
  totalAmount?: number;
  /** has been taken off the total */
  refundAmount?: number;
  patientCount?: number;
  /** what members' cards have paid: from what was paid in, and from gifts */
  memberCard?: { amount?: number; principal?: number; present?: number };
  feeTypes?: NamedAmount[];
  payModes?: NamedAmount[];
  /** of a hospital; what no department has earned has no name */
  departments?: NamedAmount[];
  /** of a hospital: outpatients, wards, check-ups and sales */
  businessTypes?: NamedAmount[];
}

/** What a day has brought in, or the month that begins with it. */
export class StatDailyRevenue {
  @JsonProperty({ fromJson: fromJsonToDate })
  date?: Date;
  value?: number;

  dateTime(): Date | undefined {
    return this.date;
  }
}

/** What one employee's bills have brought in. */
export interface BillingPerformanceRow {
  employeeName?: string;
  /** what he has entered in another's name */
  isWriter?: boolean;
  clinicName?: string;
  amount?: number;
  patientCount?: number;
}

/** The same in a hospital, for a doctor in one of his departments. */
export interface BillingPerformanceData {
  doctorId?: string;
  doctorName?: string;
  departmentId?: string;
  departmentName?: string;
  amount?: number;
  outpatientCount?: number;
  hospitalCount?: number;
}

export interface BillingPerformance {
  data?: (BillingPerformanceRow & BillingPerformanceData)[];
  summary?: { amount?: number; patientCount?: number };
}

/** Somebody whose performance can be asked for. */
export class EmployeesSelectionItem {
  id?: string;
  name?: string;
  namePy?: string;
  namePyFirst?: string;
}

/** What a report on a period can be narrowed to. */
export class AchievementScreeningInformationData {
  @JsonProperty({ type: Array, clazz: EmployeesSelectionItem })
  employees?: EmployeesSelectionItem[];
  clinics?: { id?: string; name?: string; shortName?: string }[];
  feeTypeList?: NamedAmount[];
  payModes?: NamedAmount[];
}

/** The same for what was charged: its employees are the cashiers. */
export class GetRevenueExpenseReport extends AchievementScreeningInformationData {}

export const registrationFeeName = "挂号费";
export const undeterminedDepartment = "未确定科室";
