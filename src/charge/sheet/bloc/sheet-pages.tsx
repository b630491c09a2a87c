import { loadToOpen, openLate } from "@/base-ui/toast/load-to-open";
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
export const sheetPages = {
  /** Answers with the chosen goods. Their amount is entered on the sheet. */
  addItem: (options: AddItemOptions): Promise<GoodsInfo | undefined> =>
    openLate(
      () => import("../../add-item/charge-add-medicine-page"),
      ({ ChargeAddMedicinePage }) => ChargeAddMedicinePage.pick(options),
    ),
  /** For a sale. Answers with all chosen goods, including those chosen before. */
  pickGoods: (params: DirectChargeMedicineInvokeParams): Promise<DirectChargeMedicineAddInfo | undefined> =>
    openLate(
      () => import("../../retail/direct-charge-medicine-add-page"),
      ({ DirectChargeMedicineAddPage }) => DirectChargeMedicineAddPage.show(params),
    ),
  employee: (options: EmployeeSearchOptions): Promise<ChosenEmployee | undefined> =>
    openLate(
      () => import("../../employee-search/employee-search-page"),
      ({ EmployeeSearchPage }) => EmployeeSearchPage.show(options),
    ),
  /** Answers what is taken over from one of the patient's visits. */
  history: (options: Omit<OutpatientHistoryOptions, "type">): Promise<OutpatientHistoryDialogResult | undefined> =>
    openLate(
      () => import("@/outpatient/visit-history/outpatient-history-page"),
      ({ OutpatientHistoryPage }) =>
        OutpatientHistoryPage.show({ type: OutpatientHistoryPagType.visitHistory, ...options }),
    ),
  doctorAndDiagnosis: (options: { chargeData: ChargeInvoiceDetailData }): Promise<DoctorAndDiagnosis | undefined> =>
    openLate(
      () => import("../../doctor-diagnosis/new-doctor-and-diagnosis-view"),
      ({ NewDoctorAndDiagnosisView }) => NewDoctorAndDiagnosisView.show(options),
    ),
  /**
   * Lists chosen lines that are out of stock or not sold any more. Answers with true if the sheet can be charged
   * anyway, or if there are none.
   */
  stockCheck: (options: { detailData: ChargeInvoiceDetailData }): Promise<boolean | undefined> =>
    openLate(
      () => import("../../stock-check/stock-disable-check-dialog"),
      ({ StockDisableCheckDialog }) => StockDisableCheckDialog.show(options),
    ),
  /** Works on a copy, and answers it with the bargained prices. */
  bargain: (detailData: ChargeInvoiceDetailData): Promise<ChargeInvoiceDetailData | undefined> =>
    openLate(
      () => import("../../bargain/single-bargain-dialog"),
      async ({ SingleBargainDialog }) => (await SingleBargainDialog.show({ detailData }))?.chargeSheet,
    ),

  /** Shows how the herbs of a paid sheet are processed. */
  settledProcessing: (chargeData: ChargeInvoiceDetailData): Promise<unknown> =>
    openLate(
      () => import("../../processing/medicine-process-cost-page"),
      ({ MedicineProcessCostPage }) => MedicineProcessCostPage.show({ chargeData, mutable: false }),
    ),

  /** Answers nothing when no money has moved. */
  pay: (options: PayOptions): Promise<PayResult | undefined> =>
    openLate(
      () => import("../../pay/charge-pay-page"),
      ({ ChargePayPage }) => ChargePayPage.show(options),
    ),
  /** Asks which of the patient's debts are repaid. */
  chooseDebts: (options: {
    oweList: ChargeOweSheets[];
    chargeSheetId: string;
  }): Promise<ChargeOweSheets[] | undefined> =>
    openLate(
      () => import("../../pay/charge-repayment-dialog"),
      ({ ChargeRepaymentDialog }) => ChargeRepaymentDialog.show(options),
    ),
  /** The same for debts. */
  repay: (options: { chargeOweSheets: ChargeOweSheets[] }): Promise<PayResult | undefined> =>
    openLate(
      () => import("../../pay/charge-pay-page"),
      ({ ChargePayPage }) => ChargePayPage.show(options),
    ),
  /** Pays outside pharmacies for orders of the clinic's patients. Answers true once they are paid, or may have been. */
  payAirPharmacy: (options: {
    orderIds: string[];
    shouldBackToChargeListPage?: boolean;
  }): Promise<boolean | undefined> =>
    openLate(
      () => import("../../air-pharmacy-pay/charge-air-pharmacy-pay-page"),
      ({ ChargeAirPharmacyPayPage }) => ChargeAirPharmacyPayPage.show(options),
    ),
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
  abnormalPayments: (options: { chargeSheetId: string; isShebaoAbnormal: boolean }): Promise<boolean | undefined> =>
    openLate(
      () => import("../../pay/charge-abnormal-dialog"),
      ({ ChargeAbnormalDialog }) => ChargeAbnormalDialog.show(options),
    ),
  /** Answers true when the pay modes were corrected. */
  transactions: (options: TransactionOptions): Promise<boolean | undefined> =>
    openLate(
      () => import("../charge-action-detail-dialog"),
      ({ ChargeInvoiceChargeActionDetailDialog }) => ChargeInvoiceChargeActionDetailDialog.show(options),
    ),
};
