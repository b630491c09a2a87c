import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";

export interface NamedAmount {
  name?: string;
  value?: number;
}

/** The income of a clinic or an employee in a period. */
export class StatSummaryData {
  totalAmount?: number;
  /** already subtracted from the total */
  refundAmount?: number;
  patientCount?: number;
  /** payments with member cards: total, paid-in money and bonus money */
  memberCard?: { amount?: number; principal?: number; present?: number };
  feeTypes?: NamedAmount[];
  payModes?: NamedAmount[];
  /** only for hospitals; income without a department has an empty name */
  departments?: NamedAmount[];
}

/** The income of a day, or of the month that begins on that day. */
export class StatDailyRevenue {
  @JsonProperty({ fromJson: fromJsonToDate })
  date?: Date;
  value?: number;

  dateTime(): Date | undefined {
    return this.date;
  }
}

/** The income from one employee's bills. */
export interface BillingPerformanceRow {
  employeeName?: string;
  /** whether he has entered them in somebody else's name */
  isWriter?: boolean;
  clinicName?: string;
  amount?: number;
  patientCount?: number;
}

/** Like `BillingPerformanceRow`, for a hospital: a doctor in one department. */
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

/** An employee who can be chosen as a filter. */
export class EmployeesSelectionItem {
  id?: string;
  name?: string;
  namePy?: string;
  namePyFirst?: string;
}

/** The values by which a report can be filtered. */
export class AchievementScreeningInformationData {
  @JsonProperty({ type: Array, clazz: EmployeesSelectionItem })
  employees?: EmployeesSelectionItem[];
  clinics?: { id?: string; name?: string; shortName?: string }[];
  feeTypeList?: NamedAmount[];
  payModes?: NamedAmount[];
}

/** The values by which a report on charges can be filtered; `employees` are the cashiers. */
export class GetRevenueExpenseReport extends AchievementScreeningInformationData {}

export const registrationFeeName = "挂号费";
export const undeterminedDepartment = "未确定科室";
