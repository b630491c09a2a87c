import type { PatientOrderLockDetail } from "@/base-business/online-message/patient-order-lock";
import { KivMap } from "@/base-ui/utils/collections";
import type { ChargeSettlementExceptionItem } from "@/charge/data/payment/payment-records";
import type { ChargeConfig } from "@/data/settings/charge-config";
import type { DataPermission } from "@/data/settings/data-permission";
import { isOn } from "@/data/settings/switches";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import { userCenter } from "@/user-center/user-center";
import { ChargeFormItemStatus, ChargeSourceFormType } from "../../data/charge-codes";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../../data/charge-records";
import { isLeftOut } from "../../data/form-preparer";
import { Step, stepsOf } from "./sheet-steps";

/** What the page of a charge sheet shows. Handlers change it in place and publish copies. */
export class State {
  /** shared by all copies, and changed in place */
  detailData?: ChargeInvoiceDetailData;
  loadingDetailData = true;
  loadingDetailError?: unknown;
  /** Whether prices are being calculated. */
  calculatingCharge = false;
  /** Set if the last calculation has failed, so that the prices are out of date. */
  calculateChargeError?: unknown;
  /** whether there are unsaved changes */
  hasChanged = false;
  /** Whether somebody else has changed the sheet while it was edited here. */
  isOutdated = false;
  /** Whether an operation on the whole sheet is under way, which may itself be what has changed the sheet. */
  isOperating = false;
  /** the line whose amount is being typed, among those added by the cashier */
  focusMedicineItem?: ChargeFormItem | undefined;
  /** Whether a missing seller is marked, because the clinic requires one. */
  showSellerRequiredHint = false;
  /** how many visits the patient of a sale has had */
  diagnoseCount?: number | undefined;
  /** payments and refunds by the social insurance that went wrong */
  settlementExceptionList?: ChargeSettlementExceptionItem[] | undefined;

  /** For what the employee may take and return money. */
  settles: "bills" | "registration fees" | "nothing" = "bills";
  chargeConfig?: ChargeConfig | undefined;
  employeesMeConfig?: EmployeesMeConfig | undefined;
  dataPermission?: DataPermission | undefined;
  /** Whether the cashier may change the total price. */
  canBargain = false;
  /** Whether the cashier may change the prices of lines. */
  canBargainLines = false;
  /** Whether the bill can be sent to the patient's phone. */
  canSendToPatient = false;
  /** Whether the page has its own buttons to add lines, as that of a sale. */
  hasLineButtons = false;
  /** Whether a sale can include orders from outside pharmacies. */
  canOrderOutside = false;

  clone(): State {
    return this.copyTo(new State());
  }

  copyTo<S extends State>(target: S): S {
    return Object.assign(target, this);
  }

  // ------------------------------------------------------------ what can be done with the sheet

  /** What the employee can do. */
  get steps(): ReadonlySet<Step> {
    const { detailData: sheet, settles } = this;
    if (!sheet) return new Set();
    const steps = stepsOf(sheet);
    if (settles === "bills") return steps;
    if (settles === "nothing" || !isRegistrationFee(sheet)) return new Set();
    return new Set([...steps].filter((step) => step !== Step.edit && step !== Step.deliver));
  }

  /** Whether anything is still to be charged. */
  get isOpen(): boolean {
    return !!this.detailData && stepsOf(this.detailData).has(Step.charge);
  }

  /** Whether the lines can be changed. */
  get canEdit(): boolean {
    return this.steps.has(Step.edit) && !!this.detailData?.canEditChargeSheet;
  }

  /** Whether the delivery can be changed, which is also possible for the rest of a bill. */
  get canDeliver(): boolean {
    return this.steps.has(Step.deliver) && !!this.detailData?.canEditChargeSheet;
  }

  /** Whether sheets can only be charged and refunded completely. */
  get isWholeSheetOnly(): boolean {
    return isOn(this.chargeConfig?.openWholeSheetOperateEnable);
  }

  canEditItem(item: ChargeFormItem): boolean {
    return this.canEdit && (item.status ?? ChargeFormItemStatus.unCharged) === ChargeFormItemStatus.unCharged;
  }

  /**
   * Whether the price of a line can be changed. A new line counts as changeable until the service has calculated it.
   */
  canBargainItem({ isCanAdjustment }: ChargeFormItem): boolean {
    return this.canBargainLines && !!(isCanAdjustment ?? true);
  }

  /** Whether a line can be included or excluded. For what the patient brings it makes no difference, so it can't. */
  canToggleItem(item: ChargeFormItem): boolean {
    return !this.isWholeSheetOnly && this.canEditItem(item) && !item.isSelfProvided;
  }

  private get openItems(): ChargeFormItem[] {
    const items = this.detailData?.chargeForms?.flatMap(({ chargeFormItems = [] }) => chargeFormItems) ?? [];
    return items.filter((item) => this.canEditItem(item));
  }

  /** The treatments whose doctor and nurse can still be chosen. */
  get treatmentChargeForm(): ChargeFormItem[] {
    return this.openItems.filter((item) => item.isTreatment || item.isPhysiotherapy || item.isPackage);
  }

  /** The registration fee, if its doctor can still be changed. */
  get registrationItem(): ChargeFormItem | undefined {
    return this.openItems.find((item) => item.isRegistration);
  }

  /**
   * Whether the visit belongs to a long-term care and isn't paid yet. Then it is paid before the patient is discharged.
   */
  get canHospitalDischarge(): boolean {
    return !!this.detailData?.isHospitalizationSheet && !!this.detailData.isFromOweList;
  }

  /** What is charged now, by form. */
  get selectedChargeItems(): KivMap<ChargeForm, ChargeFormItem[]> {
    const selected = new KivMap<ChargeForm, ChargeFormItem[]>();
    const { chargeForms = [] } = this.detailData ?? {};
    for (const form of chargeForms) {
      const items = isLeftOut(form, chargeForms) ? [] : (form.chargeFormItems?.filter(isSelected) ?? []);
      if (items.length > 0) selected.set(form, items);
    }
    return selected;
  }

  // ------------------------------------------------------------ locks

  /** Tells who else is working on the sheet, so that the cashier can't. Empty if nobody is. */
  get lockHint(): string {
    return this.detailData ? lockHintOf(this.detailData) : "";
  }

  // ------------------------------------------------------------ what goes wrong, and who may see what

  /** Whether a refund by the social insurance has failed. */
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

const isRegistrationFee = ({ chargeForms = [] }: ChargeInvoiceDetailData): boolean =>
  chargeForms.length > 0 &&
  chargeForms.every(({ sourceFormType }) => sourceFormType === ChargeSourceFormType.registration);

export const isSelected = ({ checked }: ChargeFormItem): boolean => checked !== false;

/** The lock, if another employee has it. The employee's own locks don't prevent anything. */
export function lockOfOthers(lock: PatientOrderLockDetail | undefined): PatientOrderLockDetail[] {
  return lock?.status === 1 && lock.employeeId !== userCenter.employee?.id ? [lock] : [];
}

/** Tells who else is working on a bill; empty if nobody is. */
export function lockHintOf(sheet: ChargeInvoiceDetailData): string {
  const [lock] = sheet.chargeLocks;
  if (lock) return `${lock.employeeName ?? "其他成员"}正在${doingOf(lock)}，暂不能操作收费单`;
  if (sheet.quorinOrSelfServiceMachines) return "患者正在支付，暂不能操作收费单";
  if (sheet.chargebackLockSlip) return "正在退费，暂不能操作收费单";
  return sheet.chargeLockOrder ? "正在等待付款人确认支付" : "";
}

function doingOf({ value }: PatientOrderLockDetail): string {
  if (value?.doctorEditPrescription) return "修改医嘱";
  return value?.chargeRefundOrder ? "退费" : "收费";
}
