import type { GoodsInfo } from "@/data/goods/goods-info";
import type { GoodsType } from "@/data/goods/goods-types";
import { notBuiltYet } from "@/outpatient/invoice/bloc/not-built-yet";
import type { ChargeOweSheets } from "../../data/arrears-records";
import type { ChargeInvoiceDetailData } from "../../data/charge-records";
import type { ChargePayData } from "../../data/payment-records";

export interface AddItemOptions {
  showCategorySearchNavi?: boolean;
  /** all kinds of goods without it */
  goodsTypes?: GoodsType[];
}

export interface PayOptions {
  /** Its sheet is the page's own copy, with all choices and bargains. */
  chargePayData: ChargePayData;
  /** Only a rest is left to pay. */
  hasPartedPaid: boolean;
}

export interface RefundOptions {
  /** the page's own copy */
  detailData: ChargeInvoiceDetailData;
  /** Sheets are refunded as a whole only. */
  enableWholeChargeRefund: boolean;
}

export interface DoctorAndDiagnosis {
  diagnosis?: string | undefined;
  doctorInfo: { doctorId?: string | undefined; doctorName?: string | undefined };
  departmentInfo: { departmentId?: string | undefined; departmentName?: string | undefined };
}

export interface TransactionOptions {
  detailData: ChargeInvoiceDetailData;
  isCanSeeModifyPayMode: boolean;
  /** who may, for employees who may not */
  modifyPayModeTypeStr: string | undefined;
}

/**
 * The pages and dialogs that the charge sheet opens. Each answers nothing when it is closed. They load with their first use.
 * The sheet's page holds the lock on the visit's bill for as long as one that moves money is open.
 */
export const sheetPages = {
  /** Answers the goods that were picked. Their amount is entered on the sheet. */
  addItem: (_options: AddItemOptions): Promise<GoodsInfo | undefined> => notBuiltYet("添加收费项"),
  doctorAndDiagnosis: (_options: { chargeData: ChargeInvoiceDetailData }): Promise<DoctorAndDiagnosis | undefined> =>
    notBuiltYet("医生诊断"),
  /**
   * Tells what of the chosen lines is out of stock or no longer sold. Answers true when the sheet can be charged all the
   * same, and at once when there is nothing to tell.
   */
  stockCheck: async (_options: { detailData: ChargeInvoiceDetailData }): Promise<boolean | undefined> => true,
  /** Works on a copy, and answers it with the bargained prices. */
  bargain: (_detailData: ChargeInvoiceDetailData): Promise<ChargeInvoiceDetailData | undefined> => notBuiltYet("议价"),

  /** Answers true once something was paid, or may have been. */
  pay: async (options: PayOptions): Promise<boolean | undefined> => {
    const { ChargePayPage } = await import("../../pay/charge-pay-page");
    return (await ChargePayPage.show(options)) !== undefined;
  },
  /** Which of the patient's debts are repaid. */
  chooseDebts: (_options: {
    oweList: ChargeOweSheets[];
    chargeSheetId: string;
  }): Promise<ChargeOweSheets[] | undefined> => notBuiltYet("还款"),
  /** The same for debts. */
  repay: async (options: { chargeOweSheets: ChargeOweSheets[] }): Promise<boolean | undefined> => {
    const { ChargePayPage } = await import("../../pay/charge-pay-page");
    return (await ChargePayPage.show(options)) !== undefined;
  },
  /** Answers true once something was refunded. */
  refund: (_options: RefundOptions): Promise<boolean | undefined> => notBuiltYet("退费"),
  /** Answers true when the payments that went wrong have changed. */
  abnormalPayments: (_options: { chargeSheetId: string; isShebaoAbnormal: boolean }): Promise<boolean | undefined> =>
    notBuiltYet("支付异常"),
  /** Answers true when the pay modes were corrected. */
  transactions: (_options: TransactionOptions): Promise<boolean | undefined> => notBuiltYet("交易明细"),
};
