import { JsonProperty } from "@/common-base-module/json-mapper";

/** The registrations with a doctor and the fees for them. */
export class WorkbenchRegistrationExpense {
  totalCount?: number;
  totalFee?: number;
  treatedCount?: number;
  treatedFee?: number;
  /** not seen by the doctor yet */
  treatingCount?: number;
  treatingFee?: number;
  returnedCount?: number;
  returnedFee?: number;
}

export interface DispensingPersonnelRow {
  employeeId?: string;
  employeeName?: string;
  /** number of dispensing sheets */
  dispensingNumber?: number;
  /** number of prescriptions */
  __allPrescriptionCount?: number;
  /** number of different goods */
  typeNumber?: number;
  /** the same figures by type of medicine */
  kinds?: (Omit<DispensingPersonnelRow, "kinds"> & { name?: string })[];
}

export class GetAchievementDispensingPersonnelRsp {
  list?: DispensingPersonnelRow[];
}

/** A treatment and how often it was carried out. */
export interface ExecuteSummaryItem {
  productId?: string;
  productName?: string;
  countExecute?: number;
  receivedFee?: number;
}

export class GetExecuteSummaryRsp {
  data?: ExecuteSummaryItem[];
  summary?: {
    /** number of different treatments */
    count?: number;
    totalCount?: number;
    totalActualAmount?: number;
    /** number of patients */
    servicePersonCount?: number;
  };
}

/** The billed quantity and amount of a goods. */
export interface ChargeGoodsAchievement {
  goodsId?: string;
  name?: string;
  unit?: string;
  count?: number;
  amount?: number;
}

export class GetChargeGoodsAchievementTotal {
  /** number of rows on all pages */
  count?: number;
  /** the number of bills and their total */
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

/** The money that an employee has received and refunded. */
export class WorkbenchCardInformation {
  chargeCount?: number;
  chargeAmount?: number;
  refundCount?: number;
  refundAmount?: number;
  /** the difference */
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
  /** the column's key in `data` */
  prop?: string | number;
}

/** A doctor's income as a table with a column for each type of fee. */
export class WorkbenchDiagnosisTreatmentExpense {
  header?: WorkbenchDiagnosisTreatmentExpenseHeaderItem[];
  data?: Record<string, number>[];

  /** The columns for which the first row has a value, together with that value. */
  get displayFeeTypes(): (WorkbenchDiagnosisTreatmentExpenseHeaderItem & { _data: number })[] {
    const row = this.data?.[0] ?? {};
    const filled = (this.header ?? []).filter(({ prop = "" }) => Object.hasOwn(row, prop));
    return filled.map((column) => ({ ...column, _data: row[column.prop!]! }));
  }
}
