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
}

export class GetAchievementDispensingPersonnelRsp {
  list?: DispensingPersonnelRow[];
}

/** One kind of treatment, and how often it was carried out. */
export interface ExecuteSummaryItem {
  productId?: string;
  productName?: string;
  unit?: string;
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

export class GetChargeGoodsAchievementRsp {
  data?: ChargeGoodsAchievement[];
  /** how many goods there are in all */
  total?: number;
}
