import type { PatientOrderLockDetail } from "@/base-business/online-message/patient-order-lock";
import { KivMap } from "@/base-ui/utils/collections";
import type { DataPermission } from "@/data/settings/data-permission";
import { isOn } from "@/data/settings/switches";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import type { ChargeConfig } from "../../data/charge-config";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../../data/charge-records";
import type { ChargeSettlementExceptionItem } from "../../data/payment-records";

/** What the page of a charge sheet shows. Handlers change it in place and publish copies. */
export class State {
  /** shared by all copies, and changed in place */
  detailData?: ChargeInvoiceDetailData;
  loadingDetailData = true;
  loadingDetailError?: unknown;
  /** The amounts are about to change. */
  calculatingCharge = false;
  /** The amounts are older than the sheet. */
  calculateChargeError?: unknown;
  /** edited on this page, and not yet known to the service */
  hasChanged = false;
  /** Somebody has changed the sheet on the service while it was edited here. */
  isOutdated = false;
  /** of the lines added here the one whose amount is typed */
  focusMedicineItem?: ChargeFormItem | undefined;
  /** who else has the sheet, if anybody */
  lockDetail?: PatientOrderLockDetail | undefined;
  /** payments by the social insurance that went wrong */
  settlementExceptionList?: ChargeSettlementExceptionItem[] | undefined;

  chargeConfig?: ChargeConfig | undefined;
  employeesMeConfig?: EmployeesMeConfig | undefined;
  dataPermission?: DataPermission | undefined;
  /** The cashier may change prices. */
  canBargain = false;
  /** The bill can be sent to the patient's phone. */
  canSendToPatient = false;

  clone(): State {
    return this.copyTo(new State());
  }

  copyTo<S extends State>(target: S): S {
    return Object.assign(target, this);
  }

  /** Sheets are charged and refunded as a whole only. */
  get isWholeSheetOnly(): boolean {
    return isOn(this.chargeConfig?.openWholeSheetOperateEnable);
  }

  /** A refund by the social insurance went wrong. */
  get shebaoRefundException(): boolean {
    return !!this.settlementExceptionList?.some(({ shebaoRefundAbnormal }) => shebaoRefundAbnormal);
  }

  /** What is charged now, by form. */
  get selectedChargeItems(): KivMap<ChargeForm, ChargeFormItem[]> {
    const selected = new KivMap<ChargeForm, ChargeFormItem[]>();
    for (const form of this.detailData?.chargeForms ?? []) {
      const items = form.chargeFormItems?.filter((item) => this.isChargeItemSelected(form, item)) ?? [];
      if (items.length > 0) selected.set(form, items);
    }
    return selected;
  }

  isChargeItemSelected(_chargeForm: ChargeForm, chargeFormItem: ChargeFormItem): boolean {
    return chargeFormItem.checked !== false;
  }

  get canSeePatientHistory(): boolean {
    return isOn(this.cashier?.isCanSeePatientHistory);
  }
  get canSeePatientMobile(): boolean {
    return isOn(this.cashier?.isCanSeePatientMobile);
  }
  get isCanSeeModifyPayMode(): boolean {
    return isOn(this.cashier?.isCanSeeModifyPayMode);
  }
  private get cashier() {
    return this.employeesMeConfig?.employeeDataPermission?.cashier;
  }
}

/** Published when the page is to scroll to the view named `focusErrorViewKey`. */
export class ScrollToErrorViewState extends State {
  focusErrorViewKey = "";

  static fromState(state: State, focusErrorViewKey: string): ScrollToErrorViewState {
    return Object.assign(state.copyTo(new ScrollToErrorViewState()), { focusErrorViewKey });
  }
}
