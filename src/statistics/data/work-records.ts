import { JsonProperty } from "@/common-base-module/json-mapper";

/** Patients who had registered with a doctor, and what they paid for it. */
export class WorkbenchRegistrationExpense {
  totalCount?: number;
  totalFee?: number;
  treatedCount?: number;
  treatedFee?: number;
  /** not seen yet */
  treatingCount?: number;
  treatingFee?: number;
  returnedCount?: number;
  returnedFee?: number;
}

export interface DispensingPersonnelRow {
  employeeId?: string;
  employeeName?: string;
  /** dispensing sheets */
  dispensingNumber?: number;
  /** prescriptions */
  __allPrescriptionCount?: number;
  /** kinds of goods */
  typeNumber?: number;
  /** the same figures for each kind of medicine */
  kinds?: (Omit<DispensingPersonnelRow, "kinds"> & { name?: string })[];
}

export class GetAchievementDispensingPersonnelRsp {
  list?: DispensingPersonnelRow[];
}

/** One kind of treatment, and how often it was carried out. */
export interface ExecuteSummaryItem {
  productId?: string;
  productName?: string;
  countExecute?: number;
  receivedFee?: number;
}

export class GetExecuteSummaryRsp {
  data?: ExecuteSummaryItem[];
  summary?: {
    /** kinds of treatments */
    count?: number;
    totalCount?: number;
    totalActualAmount?: number;
    /** people served */
    servicePersonCount?: number;
  };
}

/** What was billed of one goods. */
export interface ChargeGoodsAchievement {
  goodsId?: string;
  name?: string;
  unit?: string;
  count?: number;
  amount?: number;
}

export class GetChargeGoodsAchievementTotal {
  /** rows on all pages */
  count?: number;
  /** how many bills, and their sum */
  data: number[] = [];

  get totalSum(): number {
    return this.data[1] ?? 0;
  }
}

export class GetChargeGoodsAchievementRsp {
  data?: ChargeGoodsAchievement[];
  @JsonProperty({ type: GetChargeGoodsAchievementTotal })
  total?: GetChargeGoodsAchievementTotal;
}

/** What an employee has taken and paid back. */
export class WorkbenchCardInformation {
  chargeCount?: number;
  chargeAmount?: number;
  refundCount?: number;
  refundAmount?: number;
  /** what is left */
  amount?: number;
}

export class GetOperationChargeCashierListDetailRsp {
  list?: (WorkbenchCardInformation & { employeeId?: string; employeeName?: string })[];
}

export class WorkbenchTotalInvoicedAmountPersonTime {
  executionAmount?: number;
  chargeAmount?: number;
  retailPersonTime?: number;
  outpatientCount?: number;
  prescriptionCount?: number;
}

export interface WorkbenchDiagnosisTreatmentExpenseHeaderItem {
  label?: string;
  /** its key in the rows */
  prop?: string | number;
}

/** A doctor's income as a table, with a column for each fee type. */
export class WorkbenchDiagnosisTreatmentExpense {
  header?: WorkbenchDiagnosisTreatmentExpenseHeaderItem[];
  data?: Record<string, number>[];

  /** The columns that the first row fills, each with its value. */
  get displayFeeTypes(): (WorkbenchDiagnosisTreatmentExpenseHeaderItem & { _data: number })[] {
    const row = this.data?.[0] ?? {};
    const filled = (this.header ?? []).filter(({ prop = "" }) => Object.hasOwn(row, prop));
    return filled.map((column) => ({ ...column, _data: row[column.prop!]! }));
  }
}
