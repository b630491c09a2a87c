import type { PatientOrderLockDetail } from "@/base-business/online-message/patient-order-lock";
import { KivMap } from "@/base-ui/utils/collections";
import type { ChargeSettlementExceptionItem } from "@/charge/data/payment/payment-records";
import type { DataPermission } from "@/data/settings/data-permission";
import { isOn } from "@/data/settings/switches";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import { userCenter } from "@/user-center/user-center";
import { ChargeFormItemStatus, ChargeStatus } from "../../data/charge-codes";
import type { ChargeConfig } from "../../data/charge-config";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../../data/charge-records";

const stillToCharge = [ChargeStatus.unCharged, ChargeStatus.partCharged, ChargeStatus.draft];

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
  /** edited here, and not yet known to the service */
  hasChanged = false;
  /** Somebody has changed the sheet on the service while it was edited here. */
  isOutdated = false;
  /** of the lines added at the desk the one whose amount is typed */
  focusMedicineItem?: ChargeFormItem | undefined;
  /** The clinic wants to know who has sold what is charged. */
  showSellerRequiredHint = false;
  /** how often the patient of a sale has been here */
  diagnoseCount?: number | undefined;
  /** payments and refunds by the social insurance that went wrong */
  settlementExceptionList?: ChargeSettlementExceptionItem[] | undefined;

  chargeConfig?: ChargeConfig | undefined;
  employeesMeConfig?: EmployeesMeConfig | undefined;
  dataPermission?: DataPermission | undefined;
  /** The cashier may change prices, */
  canBargain = false;
  /** and those of single lines. */
  canBargainLines = false;
  /** The bill can be sent to the patient's phone. */
  canSendToPatient = false;
  /** A sale can be ordered from a pharmacy outside the clinic. */
  canOrderOutside = false;

  clone(): State {
    return this.copyTo(new State());
  }

  copyTo<S extends State>(target: S): S {
    return Object.assign(target, this);
  }

  // ------------------------------------------------------------ what can be done with the sheet

  /** Something of it is still to be charged. */
  get isOpen(): boolean {
    const { status, isClosed } = this.detailData ?? {};
    return !isClosed && status !== undefined && stillToCharge.includes(status);
  }

  /** What is charged stands with the first payment: those that follow tell the service of their money only. */
  get canEdit(): boolean {
    const { status, canEditChargeSheet } = this.detailData ?? {};
    return this.isOpen && status !== ChargeStatus.partCharged && !!canEditChargeSheet;
  }

  /** Sheets are charged and refunded as a whole only. */
  get isWholeSheetOnly(): boolean {
    return isOn(this.chargeConfig?.openWholeSheetOperateEnable);
  }

  canEditItem(item: ChargeFormItem): boolean {
    return this.canEdit && (item.status ?? ChargeFormItemStatus.unCharged) === ChargeFormItemStatus.unCharged;
  }

  /** The prices of some goods are fixed; a line that was just added hasn't told yet. */
  canBargainItem({ isCanAdjustment }: ChargeFormItem): boolean {
    return this.canBargainLines && !!(isCanAdjustment ?? true);
  }

  /** What the patient brings costs nothing, whether it is chosen or not. */
  canToggleItem(item: ChargeFormItem): boolean {
    return !this.isWholeSheetOnly && this.canEditItem(item) && !item.isSelfProvided;
  }

  private get openItems(): ChargeFormItem[] {
    const items = this.detailData?.chargeForms?.flatMap(({ chargeFormItems = [] }) => chargeFormItems) ?? [];
    return items.filter((item) => this.canEditItem(item));
  }

  /** The lines whose doctor and nurse can still be named. */
  get treatmentChargeForm(): ChargeFormItem[] {
    return this.openItems.filter((item) => item.isTreatment || item.isPhysiotherapy || item.isPackage);
  }

  /** The registration fee, as long as another doctor's can take its place. */
  get registrationItem(): ChargeFormItem | undefined {
    return this.openItems.find((item) => item.isRegistration);
  }

  /** A visit in long-term care that was put on account: it is settled by the time the patient is discharged. */
  get canHospitalDischarge(): boolean {
    return !!this.detailData?.isHospitalizationSheet && !!this.detailData.isFromOweList;
  }

  /** What is charged now, by form. */
  get selectedChargeItems(): KivMap<ChargeForm, ChargeFormItem[]> {
    const selected = new KivMap<ChargeForm, ChargeFormItem[]>();
    for (const form of this.detailData?.chargeForms ?? []) {
      const items = form.chargeFormItems?.filter(isSelected) ?? [];
      if (items.length > 0) selected.set(form, items);
    }
    return selected;
  }

  // ------------------------------------------------------------ locks

  /** Who keeps the cashier from doing what, in one line. Empty when nobody does. */
  get lockHint(): string {
    const { detailData: sheet } = this;
    const lock = sheet?.chargeLocks[0];
    if (lock) return `${lock.employeeName ?? "其他成员"}正在${doingOf(lock)}，暂不能操作收费单`;
    if (sheet?.quorinOrSelfServiceMachines) return "患者正在支付，暂不能操作收费单";
    if (sheet?.chargebackLockSlip) return "正在退费，暂不能操作收费单";
    return sheet?.chargeLockOrder ? "正在等待付款人确认支付" : "";
  }

  // ------------------------------------------------------------ what goes wrong, and who may see what

  /** A refund by the social insurance went wrong. */
  get shebaoRefundException(): boolean {
    return !!this.settlementExceptionList?.some(({ shebaoRefundAbnormal }) => shebaoRefundAbnormal);
  }

  get canSeePatientHistory(): boolean {
    return isOn(this.employeesMeConfig?.employeeDataPermission?.cashier?.isCanSeePatientHistory);
  }

  get isCanSeeModifyPayMode(): boolean {
    return isOn(this.employeesMeConfig?.employeeDataPermission?.cashier?.isCanSeeModifyPayMode);
  }
}

/** Published when the page is to scroll to the view named `focusErrorViewKey`. */
export class ScrollToErrorViewState extends State {
  focusErrorViewKey = "";

  static fromState(state: State, focusErrorViewKey: string): ScrollToErrorViewState {
    return Object.assign(state.copyTo(new ScrollToErrorViewState()), { focusErrorViewKey });
  }
}

export const isSelected = ({ checked }: ChargeFormItem): boolean => checked !== false;

/** The lock if somebody else has it: with one's own, one goes on. */
export function lockOfOthers(lock: PatientOrderLockDetail | undefined): PatientOrderLockDetail[] {
  return lock?.status === 1 && lock.employeeId !== userCenter.employee?.id ? [lock] : [];
}

function doingOf({ value }: PatientOrderLockDetail): string {
  if (value?.doctorEditPrescription) return "修改医嘱";
  return value?.chargeRefundOrder ? "退费" : "收费";
}
