import { MenuItem } from "@/base-ui/menu/pop-menu";
import { Colors } from "@/theme/colors";
import { ChargeInvoiceType, ChargeStatus } from "../../data/charge-codes";
import type { ChargeForm, ChargeInvoiceDetailData } from "../../data/charge-records";
import type { ChargeInvoicePageBloc, State } from "../bloc/charge-invoice-page-bloc";
import { judgeHasNeedRefund } from "../bloc/sheet-rules";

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

const isOwnHerbs = (form: ChargeForm): boolean => form.isChinesePrescription && form.isLocalPharmacy;
const isOwnMedicine = (form: ChargeForm): boolean =>
  isOwnHerbs(form) || form.isWesternPrescription || form.isGoods || form.isMaterial;

export const isProcessed = ({ chargeForms = [] }: ChargeInvoiceDetailData): boolean =>
  chargeForms.some((form) => form.isDecoction);
export const isSent = ({ deliveryType__ }: ChargeInvoiceDetailData): boolean => deliveryType__ === 1;

/** The actions that are possible now. Closing the sheet comes last, away from the thumb. */
export function menuOf(state: State): MenuItem<ChargeMenuItemValue>[] {
  const { detailData: sheet, canEdit } = state;
  if (!sheet || !canEdit) return [];
  const { chargeForms = [], type, isNetworkDraft, isLocalDraft, isSale, patient } = sheet;
  const { addNewChargeItem, shareCharge, closeChargeSheet, send, save, decoction, delivery } = ChargeMenuItemValue;
  const { deleteDraft, clearPatient, registrationDoctor, executors } = ChargeMenuItemValue;
  const textStyle = { color: Colors.R2 };
  const canProcess = chargeForms.some(isOwnHerbs);
  const canDeliver = chargeForms.some(isOwnMedicine);
  const items: (MenuItem<ChargeMenuItemValue> | false)[] = [
    // on a sale, this button is below the lines
    !isSale && new MenuItem({ value: addNewChargeItem, text: "添加收费项" }),
    !!state.registrationItem && new MenuItem({ value: registrationDoctor, text: "更换挂号医生" }),
    state.treatmentChargeForm.length > 0 && new MenuItem({ value: executors, text: "指定医生护士" }),
    // only for drafts, because the service opens a visit for the patient of a stored sale
    isLocalDraft && !!patient?.name && new MenuItem({ value: clearPatient, text: "清除患者" }),
    canProcess && new MenuItem({ value: decoction, text: isProcessed(sheet) ? "取消加工" : "加工中药" }),
    canDeliver && new MenuItem({ value: delivery, text: isSent(sheet) ? "取消快递" : "快递药品" }),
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
  request: Request & keyof ChargeInvoicePageBloc;
}

export interface SheetBar {
  caption: string;
  amount: number;
  second?: BarButton | undefined;
  /** the main action */
  main?: BarButton | undefined;
}

const charge: BarButton = { text: "收费", request: "requestCharge" };
const refund: BarButton = { text: "退费", request: "requestRefund" };

/** The most important amount now, and the next steps. */
export function barOf({ detailData: sheet, canBargain, canEdit }: State): SheetBar | undefined {
  if (!sheet) return undefined;
  const { needPayFee = 0, receivedFee = 0, refundedFee = 0, oweFee = 0 } = sheet.chargeSheetSummary ?? {};
  const due = { caption: "应收", amount: needPayFee };
  if (isWaitingForPayer(sheet)) return { ...due, second: { text: "取消支付", request: "requestCancelPayment" } };
  if (sheet.isClosed) return { ...due, second: { text: "重新打开", request: "requestReOpenToCharge" } };
  const isRefundable = judgeHasNeedRefund(sheet);
  if (sheet.isFromOweList) {
    const repay: BarButton = { text: "还款", request: "requestRePayment" };
    return { caption: "欠费", amount: oweFee, ...(isRefundable && { second: refund }), main: repay };
  }
  const received = { caption: "实收", amount: receivedFee };
  switch (sheet.status) {
    case ChargeStatus.unCharged:
    case ChargeStatus.draft:
      return {
        ...due,
        ...(canBargain && canEdit && { second: { text: "议价", request: "requestSingleBargain" } }),
        main: charge,
      };
    case ChargeStatus.partCharged:
      return { ...due, ...(isRefundable && { second: refund }), main: charge };
    case ChargeStatus.refunded:
      return sheet.chargeSheetSummary?.owedRefundFee
        ? { ...received, second: refund }
        : { caption: "已退", amount: refundedFee, second: { text: "重新收费", request: "requestReCharge" } };
    default:
      return { ...received, second: refund };
  }
}

/** Whether a payment still waits for the payer, after a scan or on the patient's own phone. */
const isWaitingForPayer = ({ chargeLockOrder, quorinOrSelfServiceMachines }: ChargeInvoiceDetailData): boolean =>
  chargeLockOrder || quorinOrSelfServiceMachines;
