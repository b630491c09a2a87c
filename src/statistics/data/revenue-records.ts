import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";

export interface NamedAmount {
  name?: string;
  value?: number;
}

/** What a clinic or an employee has earned in a period. */
export class StatSummaryData {
  totalAmount?: number;
  feeTypes?: NamedAmount[];
  payModes?: NamedAmount[];
  /** of a hospital; what no department has earned has no name */
  departments?: NamedAmount[];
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
  employeeId?: string;
  employeeName?: string;
  /** what he has entered in another's name */
  isWriter?: boolean;
  clinicName?: string;
  amount?: number;
  patientCount?: number;
}

export interface BillingPerformance {
  data?: BillingPerformanceRow[];
}

/** Somebody whose performance can be asked for. */
export class EmployeesSelectionItem {
  id?: string;
  name?: string;
  namePy?: string;
  namePyFirst?: string;
}
