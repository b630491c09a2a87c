import { openedOnce } from "@/base-ui/navigator/opened-once";
import { loadToOpen } from "@/base-ui/toast/load-to-open";
import type { ChargePayData } from "@/charge/data/payment/payment-records";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { GoodsType } from "@/data/goods/goods-types";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { isOn } from "@/data/settings/switches";
import type { OutpatientHistoryDialogResult } from "@/outpatient/data/history-choice";
import { OutpatientHistoryPagType } from "@/outpatient/visit-history/history-kind";
import type { OutpatientHistoryOptions } from "@/outpatient/visit-history/outpatient-history-page-bloc";
import type { ChargeOweSheets } from "../../data/arrears-records";
import type { ChargeInvoiceDetailData } from "../../data/charge-records";
import type { DirectChargeMedicineAddInfo } from "../../data/picked-goods";
import type { ChosenEmployee, EmployeeSearchOptions } from "../../employee-search/employee-search-page";
import type { PayResult } from "../../pay/charge-pay-page-bloc";
import type { DirectChargeMedicineInvokeParams } from "../../retail/direct-charge-medicine-add-page-bloc";

export interface AddItemOptions {
  showCategorySearchNavi?: boolean;
  /** all kinds of goods without it */
  goodsTypes?: GoodsType[];
}

export interface PayOptions {
  /** a copy of the sheet for the page, with all choices and bargained prices */
  chargePayData: ChargePayData;
}

export interface RefundOptions {
  /** the page's own copy */
  detailData: ChargeInvoiceDetailData;
  /** Whether it is a registration's fee, which needs no hint about medicines. */
  isFee?: boolean;
}

export interface DoctorAndDiagnosis {
  diagnosis?: string | undefined;
  doctorInfo: { doctorId?: string | undefined; doctorName?: string | undefined };
  departmentInfo: { departmentId?: string | undefined; departmentName?: string | undefined };
}

export interface TransactionOptions {
  detailData: ChargeInvoiceDetailData;
  isCanSeeModifyPayMode: boolean;
  /** tells employees without this right who has it */
  modifyPayModeTypeStr: string | undefined;
}

/**
 * The pages and dialogs that the charge sheet opens. Each answers nothing when it is closed. They load with their first use.
 * The sheet's page holds the lock on the visit's bill for as long as one that moves money is open.
 */
export const sheetPages = openedOnce({
  /** Answers with the chosen goods. Their amount is entered on the sheet. */
  addItem: async (options: AddItemOptions): Promise<GoodsInfo | undefined> => {
    const { ChargeAddMedicinePage } = await import("../../add-item/charge-add-medicine-page");
    return ChargeAddMedicinePage.pick(options);
  },
  /** For a sale. Answers with all chosen goods, including those chosen before. */
  pickGoods: async (params: DirectChargeMedicineInvokeParams): Promise<DirectChargeMedicineAddInfo | undefined> => {
    const { DirectChargeMedicineAddPage } = await import("../../retail/direct-charge-medicine-add-page");
    return DirectChargeMedicineAddPage.show(params);
  },
  employee: async (options: EmployeeSearchOptions): Promise<ChosenEmployee | undefined> => {
    const { EmployeeSearchPage } = await import("../../employee-search/employee-search-page");
    return EmployeeSearchPage.show(options);
  },
  /** Answers what is taken over from one of the patient's visits. */
  history: async (
    options: Omit<OutpatientHistoryOptions, "type">,
  ): Promise<OutpatientHistoryDialogResult | undefined> => {
    const { OutpatientHistoryPage } = await import("@/outpatient/visit-history/outpatient-history-page");
    return OutpatientHistoryPage.show({ type: OutpatientHistoryPagType.visitHistory, ...options });
  },
  doctorAndDiagnosis: async (options: {
    chargeData: ChargeInvoiceDetailData;
  }): Promise<DoctorAndDiagnosis | undefined> => {
    const { NewDoctorAndDiagnosisView } = await import("../../doctor-diagnosis/new-doctor-and-diagnosis-view");
    return NewDoctorAndDiagnosisView.show(options);
  },
  /**
   * Lists chosen lines that are out of stock or not sold any more. Answers with true if the sheet can be charged
   * anyway, or if there are none.
   */
  stockCheck: async (options: { detailData: ChargeInvoiceDetailData }): Promise<boolean | undefined> => {
    const { StockDisableCheckDialog } = await import("../../stock-check/stock-disable-check-dialog");
    return StockDisableCheckDialog.show(options);
  },
  /** Works on a copy, and answers it with the bargained prices. */
  bargain: async (detailData: ChargeInvoiceDetailData): Promise<ChargeInvoiceDetailData | undefined> => {
    const { SingleBargainDialog } = await import("../../bargain/single-bargain-dialog");
    return (await SingleBargainDialog.show({ detailData }))?.chargeSheet;
  },

  /** Shows how the herbs of a paid sheet are processed. */
  settledProcessing: async (chargeData: ChargeInvoiceDetailData): Promise<void> => {
    const { MedicineProcessCostPage } = await import("../../processing/medicine-process-cost-page");
    await MedicineProcessCostPage.show({ chargeData, mutable: false });
  },

  /** Answers nothing when no money has moved. */
  pay: async (options: PayOptions): Promise<PayResult | undefined> => {
    const { ChargePayPage } = await import("../../pay/charge-pay-page");
    return ChargePayPage.show(options);
  },
  /** Asks which of the patient's debts are repaid. */
  chooseDebts: async (options: {
    oweList: ChargeOweSheets[];
    chargeSheetId: string;
  }): Promise<ChargeOweSheets[] | undefined> => {
    const { ChargeRepaymentDialog } = await import("../../pay/charge-repayment-dialog");
    return ChargeRepaymentDialog.show(options);
  },
  /** The same for debts. */
  repay: async (options: { chargeOweSheets: ChargeOweSheets[] }): Promise<PayResult | undefined> => {
    const { ChargePayPage } = await import("../../pay/charge-pay-page");
    return ChargePayPage.show(options);
  },
  /** Pays outside pharmacies for orders of the clinic's patients. Answers true once they are paid, or may have been. */
  payAirPharmacy: async (options: {
    orderIds: string[];
    shouldBackToChargeListPage?: boolean;
  }): Promise<boolean | undefined> => {
    const { ChargeAirPharmacyPayPage } = await import("../../air-pharmacy-pay/charge-air-pharmacy-pay-page");
    return ChargeAirPharmacyPayPage.show(options);
  },
  /** Answers true once something was refunded. Some clinics refund whole sheets only, wherever that begins. */
  refund: async (options: RefundOptions): Promise<boolean | undefined> => {
    const loaded = await loadToOpen(() =>
      Promise.all([
        import("../../refund/charge-invoice-refund-new-dialog"),
        OnlinePropertyConfigProvider.instance.getChargeConfig().catchIgnore(),
      ]),
    );
    if (!loaded) return undefined;
    const [{ ChargeInvoiceRefundNewDialog }, config] = loaded;
    const enableWholeChargeRefund = isOn(config?.openWholeSheetOperateEnable);
    return ChargeInvoiceRefundNewDialog.show({ ...options, enableWholeChargeRefund });
  },
  /** Answers true when the payments that went wrong have changed. */
  abnormalPayments: async (options: {
    chargeSheetId: string;
    isShebaoAbnormal: boolean;
  }): Promise<boolean | undefined> => {
    const { ChargeAbnormalDialog } = await import("../../pay/charge-abnormal-dialog");
    return ChargeAbnormalDialog.show(options);
  },
  /** Answers true when the pay modes were corrected. */
  transactions: async (options: TransactionOptions): Promise<boolean> => {
    const { ChargeInvoiceChargeActionDetailDialog } = await import("../charge-action-detail-dialog");
    return ChargeInvoiceChargeActionDetailDialog.show(options);
  },
});
