/*
 * Decides what a charge sheet's page shows around its content: the title, the actions in the menu,
 * and the bottom bar with an amount and its buttons. These are functions of the BLoC's State that
 * change nothing, so they can be called for each new state. Menu entries come from the sheet's
 * forms and permissions, while the bar comes from the set of steps. A bar button carries the name
 * of a BLoC method, not a callback, which lets the tests compare plain data.
 */
import { MenuItem } from "@/base-ui/menu/pop-menu";
import { Colors } from "@/theme/colors";
import { ChargeInvoiceType } from "../../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../../data/charge-records";
import { isProcessedHere, Preparer, preparerOf } from "../../data/form-preparer";
import { hasPaidParcel } from "../../utils/delivery";
import type { ChargeInvoicePageBloc, State } from "../bloc/charge-invoice-page-bloc";
import { Step, stepsOf } from "../bloc/sheet-steps";

export function titleOf({ detailData: sheet, canHospitalDischarge }: State): string {
  if (!sheet) return "收费单";
  switch (sheet.type) {
    case ChargeInvoiceType.clonePrescription:
      return "续方收费";
    case ChargeInvoiceType.retail:
    case ChargeInvoiceType.therapy:
      return "零售收费单";
    case ChargeInvoiceType.consultationScheme:
      return "咨询方案";
    default:
      // Reached just by types without a case above. An online sheet keeps 网诊收费单 even if
      // canHospitalDischarge is true.
      if (sheet.isOnline === 1) return "网诊收费单";
      return canHospitalDischarge ? "长护欠费" : "门诊收费单";
  }
}

// ------------------------------------------------------------ the menu

/** The actions in the sheet's menu. */
export enum ChargeMenuItemValue {
  addNewChargeItem = 0,
  /** puts a sale on hold */
  shareCharge = 1,
  closeChargeSheet = 2,
  send = 3,
  save = 4,
  decoction = 5,
  delivery = 6,
  deleteDraft = 7,
  clearPatient = 8,
  registrationDoctor = 9,
  executors = 10,
}

export const isProcessed = ({ chargeForms = [] }: ChargeInvoiceDetailData): boolean =>
  chargeForms.some((form) => form.isDecoction);
export const isSent = ({ deliveryType__ }: ChargeInvoiceDetailData): boolean => deliveryType__ === 1;

/** The actions that are possible now. Closing the sheet comes last, away from the thumb. */
export function menuOf(state: State): MenuItem<ChargeMenuItemValue>[] {
  const { detailData: sheet, canEdit, canDeliver } = state;
  // canDeliver is the wider permission here: without it the menu is empty, and with it but without
  // canEdit at most the parcel entry is left.
  if (!sheet || !canDeliver) return [];
  const { chargeForms = [], type, isNetworkDraft, isLocalDraft, patient } = sheet;
  const { addNewChargeItem, shareCharge, closeChargeSheet, send, save, decoction, delivery } = ChargeMenuItemValue;
  const { deleteDraft, clearPatient, registrationDoctor, executors } = ChargeMenuItemValue;
  const textStyle = { color: Colors.R2 };
  // what was chosen can always be taken back
  const canProcess = isProcessed(sheet) || chargeForms.some(isProcessedHere);
  const hasDelivery = isSent(sheet) || chargeForms.some((form) => preparerOf(form) === Preparer.clinic);
  // The same value serves to add and to cancel delivery; whoever handles it has to look at the
  // sheet to know which is meant. Without a reason for delivery, parcel is false.
  const parcel = hasDelivery && new MenuItem({ value: delivery, text: isSent(sheet) ? "取消快递" : "快递药品" });
  // its fee can't be taken off the rest of a bill, only refunded
  if (!canEdit) return parcel && !(isSent(sheet) && hasPaidParcel(sheet)) ? [parcel] : [];
  // The order here is the order on screen. Conditions are turned into booleans with !! or a
  // comparison because the filter at the end removes nothing but false; an empty name or a 0 would
  // stay in the list as an item.
  const items: (MenuItem<ChargeMenuItemValue> | false)[] = [
    !state.hasLineButtons && new MenuItem({ value: addNewChargeItem, text: "添加收费项" }),
    !!state.registrationItem && new MenuItem({ value: registrationDoctor, text: "更换挂号医生" }),
    state.treatmentChargeForm.length > 0 && new MenuItem({ value: executors, text: "指定医生护士" }),
    type === ChargeInvoiceType.retail && !!patient?.name && new MenuItem({ value: clearPatient, text: "清除患者" }),
    canProcess && new MenuItem({ value: decoction, text: isProcessed(sheet) ? "取消加工" : "加工中药" }),
    parcel,
    state.canSendToPatient && !!patient?.id && new MenuItem({ value: send, text: "推送给患者" }),
    type === ChargeInvoiceType.retail && !isNetworkDraft && new MenuItem({ value: shareCharge, text: "挂单" }),
    state.hasChanged && !isLocalDraft && new MenuItem({ value: save, text: "保存修改" }),
    !isLocalDraft && new MenuItem({ value: closeChargeSheet, text: "关闭收费单", textStyle }),
    (isLocalDraft || sheet.canDelete()) &&
      new MenuItem({ value: deleteDraft, text: isLocalDraft ? "删除草稿" : "删除挂单", textStyle }),
  ];
  return items.filter((item) => item !== false);
}

// ------------------------------------------------------------ the bottom bar

type Request =
  | "requestCharge"
  | "requestSingleBargain"
  | "requestRefund"
  | "requestRePayment"
  | "requestReCharge"
  | "requestReOpenToCharge"
  | "requestCancelPayment";

export interface BarButton {
  text: string;
  danger?: boolean;
  /**
   * The intersection keeps just the names that the BLoC really has, so renaming a method there
   * makes its entry in the buttons table a type error.
   */
  request: Request & keyof ChargeInvoicePageBloc;
}

export interface SheetBar {
  caption: string;
  amount: number;
  /** the other steps */
  others: BarButton[];
  /** the main action */
  main?: BarButton | undefined;
}

/** The steps of the bar, the most important one first. The first two can be the main action. */
const buttons: [Step, BarButton][] = [
  [Step.charge, { text: "收费", request: "requestCharge" }],
  [Step.repay, { text: "还款", request: "requestRePayment" }],
  [Step.refund, { text: "退费", danger: true, request: "requestRefund" }],
  [Step.chargeAnew, { text: "重新收费", request: "requestReCharge" }],
  [Step.reopen, { text: "重新打开", request: "requestReOpenToCharge" }],
  [Step.cancelPayment, { text: "取消支付", request: "requestCancelPayment" }],
];
/**
 * Stands apart from the table because it depends on canBargain and canEdit, not on a step.
 */
const bargain: BarButton = { text: "议价", request: "requestSingleBargain" };

/** The most important amount now, and the next steps. */
export function barOf({ detailData: sheet, steps, canBargain, canEdit }: State): SheetBar | undefined {
  if (!sheet) return undefined;
  // Goes through the table, not the set, so the result is in order of importance whatever order
  // the steps were added in.
  const others = buttons.flatMap(([step, button]) => (steps.has(step) ? button : []));
  // Charge and repay are the first two rows of the table, so if either is possible it is at the
  // front and shift() takes it. If both are, charge becomes the main action and repay stays among
  // the others.
  const isMain = steps.has(Step.charge) || steps.has(Step.repay);
  const main = isMain ? others.shift() : undefined;
  // Put in front before the list is reversed, 议价 ends up right beside the main action.
  if (canBargain && canEdit) others.unshift(bargain);
  // Reversed, the more important steps stand nearer to the main action: 收费, 还款, 退费 becomes 退费, 还款
  // and then 收费 as main. The amount uses stepsOf(sheet) instead of the state's steps, so it
  // doesn't depend on what this user may settle.
  return { ...amountOf(sheet, stepsOf(sheet)), others: others.reverse(), main };
}

/**
 * The order of the checks matters, as several steps can be possible at once. A partly charged
 * sheet with a debt allows both charge and repay, and shows 应收.
 */
function amountOf({ chargeSheetSummary = {} }: ChargeInvoiceDetailData, steps: ReadonlySet<Step>) {
  const { needPayFee = 0, receivedFee = 0, refundedFee = 0, oweFee = 0 } = chargeSheetSummary;
  // the payment that waits for its payer may be for a debt
  const isRepaid = steps.has(Step.cancelPayment) && needPayFee === 0 && oweFee > 0;
  if (!isRepaid && [Step.charge, Step.reopen, Step.cancelPayment].some((step) => steps.has(step)))
    return { caption: "应收", amount: needPayFee };
  // For example, a charged sheet with needPayFee 0 and oweFee 5 whose payment can be cancelled
  // shows 欠费 5. With oweFee 0 it would have shown 应收.
  if (isRepaid || steps.has(Step.repay)) return { caption: "欠费", amount: oweFee };
  if (steps.has(Step.chargeAnew)) return { caption: "已退", amount: refundedFee };
  return { caption: "实收", amount: receivedFee };
}
