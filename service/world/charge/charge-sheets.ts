import {
  ChargeFormItemStatus,
  ChargeFormStatus,
  type ChargeInvoiceType,
  type ChargeSourceFormType,
  ChargeStatus,
  DispensingFormItemsSourceItemType,
  PayMethod,
} from "../../../src/charge/data/charge-codes";
import { add, subtract } from "../../../src/data/goods/quantities";
import { selfProvidedRemark } from "../../../src/outpatient/data/outpatient-codes";
import type { Json } from "../../http";
import { product, total } from "../../money";
import type { PatientOrder } from "../patients/patient-orders";
import type { Patient } from "../patients/patients";
import type { Clinic, Employee } from "../people/people";

// A charge sheet is an account: what the patient keeps is claimed from him, what he has paid is held for him. Whichever is
// more, the rest is still to be paid, or to be paid back.

/** Members beside these are what clients have sent, and go back to them. */
export interface ChargeLine extends Json {
  id: string;
  status: ChargeFormItemStatus;
  /** for one dose */
  unitCount: number;
  /** 1 except on herbs */
  doseCount: number;
  /** bargained, but before discounts */
  totalPrice: number;
  /** what the patient pays for it in the end */
  receivableFee: number;
  /** Units that a card or points have paid for. */
  deductedCount: number;
  /** Points that have made it cheaper. */
  pointsTaken?: number | undefined;
  /** In doses of herbs, in units of everything else: what the pharmacy has handed over, and what was refunded. */
  dispensedCount: number;
  refundedCount: number;
  refundedFee: number;
  /** The patient doesn't take it for now. */
  isLeftOut?: boolean;
}

export interface ChargeForm extends Json {
  id: string;
  sourceFormType: ChargeSourceFormType;
  chargeFormItems: ChargeLine[];
}

export interface Transaction {
  id: string;
  payMode: PayMethod;
  paySubMode?: number | undefined;
  /** negative: money that went back, of the payment `refundOf` */
  amount: number;
  refundOf?: Transaction | undefined;
  /** it takes the place of a debt */
  isRepayment?: boolean;
  /** nobody, when the patient has paid on his phone */
  cashier?: Employee | undefined;
  created: Date;
  /** of a card payment, the parts from what was paid in and from gifts */
  principalAmount?: number | undefined;
  presentAmount?: number | undefined;
  cardId?: string | undefined;
  /** the outside channel's number of the payment */
  outsideId?: string | undefined;
}

/** One entry of the sheet's history. */
export interface ChargeAction {
  id: string;
  name: string;
  amount: number;
  comment: string;
  /** whose doing it was */
  createdByName: string;
  created: Date;
}

/** Somebody corrected by which modes the sheet was paid. */
export interface PayModeChange {
  id: string;
  /** what was changed, in words */
  updatePayModeInfo: string;
  remark: string;
  createdBy: string;
  createdByName: string;
  created: Date;
}

export interface StrandedPayment {
  id: string;
  payMode: PayMethod;
  paySubMode?: number | undefined;
  amount: number;
  created: Date;
}

export interface ChargeSheet {
  id: string;
  /** another one after each change */
  signature: string;
  clinic: Clinic;
  type: ChargeInvoiceType;
  order: PatientOrder | undefined;
  patient: Patient | undefined;
  created: Date;
  changed: Date;
  /** doctor, seller, diagnosis and whatever else clients say about the sheet as a whole */
  head: Json;
  forms: ChargeForm[];
  /** the cashier's wishes and choices, as `priceSheet` takes them */
  choices: Json;
  /** the results of the last pricing, in the client's form */
  offers: Json;
  totals: SheetTotals;
  /** What bargaining added to the prices of the lines. It is refunded apart from them. */
  markup: number;
  transactions: Transaction[];
  actions: ChargeAction[];
  payModeChanges: PayModeChange[];
  /** outside payments that went wrong: the payer has lost money, the sheet has got none */
  strandedPayments: StrandedPayment[];
  isClosed: boolean;
  /** a sale on hold */
  isNetworkDraft: boolean;
}

/** What the last pricing came to. */
export interface SheetTotals {
  /** after discounts, before and after the clinic's rounding */
  sum: number;
  rounded: number;
  /** what was bargained over the whole sheet; negative made it cheaper */
  adjustment: number;
}

export const linesOf = ({ forms }: Pick<ChargeSheet, "forms">): ChargeLine[] =>
  forms.flatMap(({ chargeFormItems }) => chargeFormItems);

/** Whether the cashier has left it out. */
export const isTakenBack = ({ status, isLeftOut }: ChargeLine) =>
  status === ChargeFormItemStatus.chargeBack || !!isLeftOut;
export const isUncharged = ({ status }: ChargeLine) => status === ChargeFormItemStatus.unCharged;

/**
 * The forms that take the place of those before. What is charged can't be changed, nor left out. `isChoice`: they are what
 * the patient takes of the sheet, and the rest stays on it.
 */
export function keepingCharged(
  before: readonly ChargeForm[],
  next: readonly ChargeForm[],
  isChoice = false,
): ChargeForm[] {
  const sent = new Set(linesOf({ forms: [...next] }).map(({ id }) => id));
  const charged = new Map(
    linesOf({ forms: [...before] }).flatMap((line) => {
      if (!isUncharged(line)) return [[line.id, line]];
      return isChoice && !sent.has(line.id) ? [[line.id, { ...line, isLeftOut: true }]] : [];
    }),
  );
  const forms = next.map((form) => ({
    ...form,
    chargeFormItems: form.chargeFormItems.map((line) => {
      const kept = charged.get(line.id);
      charged.delete(line.id);
      return kept ?? line;
    }),
  }));
  for (const line of charged.values()) {
    const home = forms.find(({ id }) => id === line.chargeFormId);
    if (home) home.chargeFormItems.push(line);
    else forms.push({ ...before.find(({ id }) => id === line.chargeFormId)!, chargeFormItems: [line] });
  }
  return forms;
}

/** The patient brings it: it costs nothing and is never charged. */
export const isSelfProvided = ({ specialRequirement, chargeType }: Json): boolean =>
  specialRequirement === selfProvidedRemark || chargeType === DispensingFormItemsSourceItemType.noCharge;

/** Above 0: still to pay. Below: the patient is owed so much. */
export function balance(sheet: ChargeSheet): number {
  const kept = linesOf(sheet).filter((line) => !isTakenBack(line));
  const claimed = kept.flatMap(({ receivableFee, refundedFee }) => [receivableFee, -refundedFee]);
  return total([...claimed, sheet.markup, -heldMoney(sheet)]);
}

/** Paid and not paid back. A debt that the clinic has accepted counts as paid. */
export const heldMoney = ({ transactions }: ChargeSheet): number => total(transactions.map(({ amount }) => amount));

/** What is left of a payment. */
export const leftOf = ({ transactions }: ChargeSheet, payment: Transaction): number =>
  total([payment.amount, ...transactions.filter(({ refundOf }) => refundOf === payment).map(({ amount }) => amount)]);

/** Of what counts as paid, the part that the patient owes the clinic. */
export const openDebt = ({ transactions }: ChargeSheet): number =>
  total(transactions.filter(({ payMode }) => payMode === PayMethod.payOwe).map(({ amount }) => amount));

/** What was paid back in all. A debt that was repaid has only changed hands. */
export const paidBack = ({ transactions }: ChargeSheet): number =>
  -total(transactions.map(({ amount, refundOf, isRepayment }) => (refundOf || isRepayment ? amount : 0)));

export const needPay = (sheet: ChargeSheet): number => Math.max(0, balance(sheet));
export const owedRefund = (sheet: ChargeSheet): number => Math.max(0, -balance(sheet));

export function statusOf(sheet: ChargeSheet): ChargeStatus {
  const kept = linesOf(sheet).filter((line) => !isTakenBack(line));
  const billed = kept.filter((line) => !isSelfProvided(line));
  // a sheet with nothing to pay is charged, too
  const lines = billed.length > 0 ? billed : kept;
  if (lines.every(isUncharged)) return ChargeStatus.unCharged;
  if (needPay(sheet) > 0) return ChargeStatus.partCharged;
  if (lines.every(({ status }) => status === ChargeFormItemStatus.refunded)) return ChargeStatus.refunded;
  return lines.some(({ refundedCount }) => refundedCount > 0) ? ChargeStatus.partRefunded : ChargeStatus.charged;
}

export const statusNames: Record<ChargeStatus, string> = {
  [ChargeStatus.unCharged]: "待收费",
  [ChargeStatus.partCharged]: "部分收费",
  [ChargeStatus.charged]: "已收费",
  [ChargeStatus.partRefunded]: "部分退费",
  [ChargeStatus.refunded]: "已退费",
  [ChargeStatus.draft]: "草稿",
};

export function formStatus({ chargeFormItems }: ChargeForm): ChargeFormStatus {
  const lines = chargeFormItems.filter((line) => !isTakenBack(line));
  if (lines.length === 0) return ChargeFormStatus.chargeBack;
  if (lines.every(isUncharged)) return ChargeFormStatus.unCharged;
  const isRefunded = lines.every(({ status }) => status === ChargeFormItemStatus.refunded);
  return isRefunded ? ChargeFormStatus.refunded : ChargeFormStatus.charged;
}

// refunds of a line

/** Herbs come back by the dose, everything else by the unit. */
export const isByDose = ({ doseCount }: ChargeLine) => doseCount > 1;
const countOf = (line: ChargeLine) => (isByDose(line) ? line.doseCount : line.unitCount);

const refundableStatuses = [ChargeFormItemStatus.charged, ChargeFormItemStatus.partRefund];

/** How much of the line can be refunded, in the client's form. What was handed over has to be returned first. */
export function refundable(line: ChargeLine) {
  const isCharged = refundableStatuses.includes(line.status) && !isSelfProvided(line);
  const left = isCharged ? add(countOf(line), -line.refundedCount, -line.dispensedCount) : 0;
  if (isByDose(line)) return { canRefundUnitCount: left ? line.unitCount : 0, canRefundDoseCount: left };
  return { canRefundUnitCount: left, canRefundDoseCount: left ? 1 : 0 };
}

/** So many doses or units of a line, as clients write it. */
export const amountOf = (line: ChargeLine, count: number) =>
  isByDose(line) ? { unitCount: line.unitCount, doseCount: count } : { unitCount: count, doseCount: line.doseCount };

/** What the patient has not given back. */
export const keptCount = (line: ChargeLine): number => subtract(countOf(line), line.refundedCount);

/** What of it he has paid for with money, which comes back before what cards and points have paid for. */
export const paidCount = (line: ChargeLine): number => Math.max(0, subtract(keptCount(line), line.deductedCount));

/** Whether the patient keeps nothing of the line once so much of it has come back. */
export const isGone = (line: ChargeLine, count = 0): boolean => add(line.refundedCount, count) >= countOf(line);

/** The doses or units that a client wants back. */
export const askedCount = (line: ChargeLine, { unitCount, doseCount }: Json): number =>
  Number((isByDose(line) ? doseCount : unitCount) ?? 0);

/** What a client wants back, by the lines' ids. */
export const linesAsked = (chargeForms: readonly Json[]): Map<string, Json> =>
  new Map(chargeForms.flatMap(({ chargeFormItems = [] }) => chargeFormItems.map((item: Json) => [item.id, item])));

export interface LineRefund {
  line: ChargeLine;
  count: number;
  money: number;
  /** go back to the card or the points that have paid for them */
  deducted: number;
  /** that have made the rest of it cheaper */
  points: number;
}

/** What was paid with money comes back first. Whoever gives a line back bit by bit gets exactly what he paid for it. */
export function refundOf(line: ChargeLine, count: number): LineRefund {
  const paidCount = subtract(countOf(line), line.deductedCount);
  const after = add(line.refundedCount, count);
  const moneyUntil = (refunded: number) =>
    paidCount > 0 && refunded < paidCount ? product(line.receivableFee, refunded / paidCount) : line.receivableFee;
  const pointsUntil = (refunded: number) => Math.round(((line.pointsTaken ?? 0) * refunded) / countOf(line));
  return {
    line,
    count,
    points: pointsUntil(after) - pointsUntil(line.refundedCount),
    money: total([moneyUntil(after), -line.refundedFee]),
    deducted: Math.max(0, after - paidCount) - Math.max(0, line.refundedCount - paidCount),
  };
}

export function takeBack({ line, count, money }: LineRefund): void {
  line.refundedCount = add(line.refundedCount, count);
  line.refundedFee = total([line.refundedFee, money]);
  line.status = line.refundedCount >= countOf(line) ? ChargeFormItemStatus.refunded : ChargeFormItemStatus.partRefund;
}
