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
import { newId } from "../../ids";
import { product, total } from "../../money";
import type { Quantity } from "../goods/goods";
import type { PatientOrder } from "../patients/patient-orders";
import type { Patient } from "../patients/patients";
import type { Clinic, Employee } from "../people/people";

// A charge sheet works like an account: the price of everything that the patient keeps, minus the money that he has
// paid. The difference is still to be paid or to be refunded.

/** All other members come from clients and are returned to them unchanged. */
export interface ChargeLine extends Json {
  id: string;
  status: ChargeFormItemStatus;
  /** for one dose */
  unitCount: number;
  /** 1 except on herbs */
  doseCount: number;
  /** with bargaining, but without discounts */
  totalPrice: number;
  /** What the chosen offers change of it; negative makes it cheaper. */
  discountFee?: number;
  /** what the patient pays for it in the end */
  receivableFee: number;
  /** Units that a card or points have paid for. */
  deductedCount: number;
  /** Points that have made it cheaper. */
  pointsTaken?: number | undefined;
  /** The dispensed and the refunded quantity, in doses for herbs and in units for everything else. */
  dispensedCount: number;
  refundedCount: number;
  refundedFee: number;
  /** The cashier has left it out for now. */
  isLeftOut?: boolean;
  /** What the doctor has ordered. The cashier may sell less. */
  ordered?: Quantity;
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
  /** negative for refunds, which name the payment in `refundOf` */
  amount: number;
  refundOf?: Transaction | undefined;
  /** whether it repays a debt */
  isRepayment?: boolean;
  /** undefined if the patient paid on his phone */
  cashier?: Employee | undefined;
  created: Date;
  /** for card payments: the parts from paid-in money and from bonus money */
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
  /** the name of the employee or patient who did it */
  createdByName: string;
  created: Date;
}

/** A correction of the payment methods. */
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
  /** changes with every change of the sheet; see `afterWork` */
  signature: string;
  clinic: Clinic;
  type: ChargeInvoiceType;
  order: PatientOrder | undefined;
  patient: Patient | undefined;
  created: Date;
  changed: Date;
  /** doctor, seller, diagnosis and other data from the client about the whole sheet */
  head: Json;
  forms: ChargeForm[];
  /** the cashier's bargaining and chosen offers, as `priceForms` expects them */
  choices: Json;
  /** the offers of the last calculation, in the client's form */
  offers: Json;
  totals: SheetTotals;
  /** The surcharge from bargaining. It is refunded separately from the lines. */
  markup: number;
  transactions: Transaction[];
  /** how many of them were made before the sheet was charged anew: they add up to 0 and aren't part of the present price */
  earlierTransactions: number;
  actions: ChargeAction[];
  payModeChanges: PayModeChange[];
  /** outside payments that failed: the payer has paid, but the sheet couldn't take the money */
  strandedPayments: StrandedPayment[];
  isClosed: boolean;
  /** a sale on hold */
  isNetworkDraft: boolean;
  /** the chosen coupons are used up, and the promised ones are given */
  isRedeemed: boolean;
}

/** The totals of the last calculation. */
export interface SheetTotals {
  /** after discounts and the clinic's rounding */
  rounded: number;
  /** the bargained change of the total; negative makes it cheaper */
  adjustment: number;
}

/**
 * The signature after something on the sheet was handed out or carried out. Its first part stays: that doesn't change
 * what is due, so payments that are under way still hold. Refunds need the whole signature.
 */
export const afterWork = (signature: string): string => `${billPart(signature)}.${newId()}`;
export const billPart = (signature: string): string => signature.split(".")[0]!;

export const linesOf = ({ forms }: Pick<ChargeSheet, "forms">): ChargeLine[] =>
  forms.flatMap(({ chargeFormItems }) => chargeFormItems);

/** Whether the line isn't to be paid, because it was removed or left out. */
export const isTakenBack = ({ status, isLeftOut }: ChargeLine) =>
  status === ChargeFormItemStatus.chargeBack || !!isLeftOut;
export const isUncharged = ({ status }: ChargeLine) => status === ChargeFormItemStatus.unCharged;

/**
 * Replaces the forms of a sheet, but keeps all charged lines as they are, where they are. `isChoice`: the patient only
 * takes the sent lines for now, and the others stay on the sheet.
 */
export function keepingCharged(
  before: readonly ChargeForm[],
  next: readonly ChargeForm[],
  isChoice = false,
): ChargeForm[] {
  const charged = new Map(
    linesOf({ forms: [...before] }).flatMap((line) => (isUncharged(line) ? [] : [[line.id, line]])),
  );
  const sent = new Set(linesOf({ forms: [...next] }).map(({ id }) => id));
  const left = before.map((form) => {
    // a formula has one number of doses, also for the herbs that are left out
    const taken = next.find(({ id }) => id === form.id)?.chargeFormItems ?? [];
    const dosesOf = ({ doseCount }: ChargeLine) => {
      const same = form.chargeFormItems.filter((line) => line.doseCount === doseCount);
      return taken.find(({ id }) => same.some((line) => line.id === id))?.doseCount ?? doseCount;
    };
    return {
      ...form,
      chargeFormItems: form.chargeFormItems
        .filter((line) => !sent.has(line.id) && (isChoice || !isUncharged(line)))
        .map((line) => (isUncharged(line) ? { ...line, doseCount: dosesOf(line), isLeftOut: true } : line)),
    };
  });
  const forms = next.map((form) => {
    const index = before.findIndex(({ id }) => id === form.id);
    const lines = form.chargeFormItems.map((line) => charged.get(line.id) ?? line);
    return { ...form, chargeFormItems: putBack(lines, before[index]?.chargeFormItems, left[index]?.chargeFormItems) };
  });
  return putBack(
    forms,
    before,
    left.filter(({ chargeFormItems }) => chargeFormItems.length > 0),
  );
}

/** Adds the left parts of an earlier list to a new one, each behind the part that it followed. */
function putBack<T extends { id: string }>(
  next: readonly T[],
  before: readonly T[] = [],
  left: readonly T[] = [],
): T[] {
  const parts = [...next];
  let place = 0;
  for (const { id } of before) {
    const index = parts.findIndex((part) => part.id === id);
    const part = left.find((one) => one.id === id);
    if (index >= 0) place = index + 1;
    else if (part) parts.splice(place++, 0, part);
  }
  return parts;
}

/** Whether the patient brings the medicine himself, so that it costs nothing and is never charged. */
export const isSelfProvided = ({ specialRequirement, chargeType }: Json): boolean =>
  specialRequirement === selfProvidedRemark || chargeType === DispensingFormItemsSourceItemType.noCharge;

/** What lines cost the patient, without what he has given back. */
const claimOf = (lines: readonly ChargeLine[]): number =>
  total(lines.flatMap((line) => (isTakenBack(line) ? [] : [line.receivableFee, -line.refundedFee])));

/** What is left to pay of the charged lines. Negative if the clinic owes the patient money. */
export function balance(sheet: ChargeSheet): number {
  const charged = linesOf(sheet).filter((line) => !isUncharged(line));
  return total([claimOf(charged), sheet.markup, -heldMoney(sheet)]);
}

/** The money paid and not refunded. Debts that the clinic has accepted count as paid. */
export const heldMoney = ({ transactions }: ChargeSheet): number => total(transactions.map(({ amount }) => amount));

/** The part of a payment that wasn't refunded. */
export const leftOf = ({ transactions }: ChargeSheet, payment: Transaction): number =>
  total([payment.amount, ...transactions.filter(({ refundOf }) => refundOf === payment).map(({ amount }) => amount)]);

/** The part of the paid amount that is still a debt. */
export const openDebt = ({ transactions }: ChargeSheet): number =>
  total(transactions.filter(({ payMode }) => payMode === PayMethod.payOwe).map(({ amount }) => amount));

/** The refunded money. A debt that was repaid or forgiven isn't money that went back. */
export const paidBack = ({ transactions }: Pick<ChargeSheet, "transactions">): number =>
  -total(transactions.map(({ amount, refundOf, payMode }) => (refundOf && payMode !== PayMethod.payOwe ? amount : 0)));

/** What the clinic owes the patient isn't set off against lines that he hasn't paid yet: he gets all of it back. */
export const needPay = (sheet: ChargeSheet): number =>
  total([Math.max(0, balance(sheet)), claimOf(linesOf(sheet).filter(isUncharged))]);
export const owedRefund = (sheet: ChargeSheet): number => Math.max(0, -balance(sheet));

export function statusOf(sheet: ChargeSheet): ChargeStatus {
  const kept = linesOf(sheet).filter((line) => !isTakenBack(line));
  const billed = kept.filter((line) => !isSelfProvided(line));
  // a sheet without anything to pay also counts as charged
  const lines = billed.length > 0 ? billed : kept;
  if (lines.every(isUncharged)) return ChargeStatus.unCharged;
  if (needPay(sheet) > 0) return ChargeStatus.partCharged;
  if (lines.every(({ status }) => status === ChargeFormItemStatus.refunded)) return ChargeStatus.refunded;
  return lines.some(({ refundedCount }) => refundedCount > 0) ? ChargeStatus.partRefunded : ChargeStatus.charged;
}

/** Whether the patient has given back all that he had paid for. He may have been ordered more since. */
export function isReturned(sheet: ChargeSheet): boolean {
  const paid = linesOf(sheet).filter((line) => !isUncharged(line) && !isTakenBack(line) && !isSelfProvided(line));
  return paid.length > 0 && paid.every(({ status }) => status === ChargeFormItemStatus.refunded);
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
  // what is only left out can still be chosen
  if (chargeFormItems.every(isUncharged)) return ChargeFormStatus.unCharged;
  const lines = chargeFormItems.filter((line) => !isTakenBack(line));
  if (lines.length === 0) return ChargeFormStatus.chargeBack;
  if (lines.every(isUncharged)) return ChargeFormStatus.unCharged;
  const isRefunded = lines.every(({ status }) => status === ChargeFormItemStatus.refunded);
  return isRefunded ? ChargeFormStatus.refunded : ChargeFormStatus.charged;
}

// refunds of a line

/** Whether a line is refunded by dose, as herbs are, and not by unit. */
export const isByDose = ({ doseCount }: ChargeLine) => doseCount > 1;
const countOf = (line: ChargeLine) => (isByDose(line) ? line.doseCount : line.unitCount);

const refundableStatuses = [ChargeFormItemStatus.charged, ChargeFormItemStatus.partRefund];

/** The quantity that can be refunded, in the client's form. Dispensed medicine has to be returned first. */
export function refundable(line: ChargeLine) {
  const isCharged = refundableStatuses.includes(line.status) && !isSelfProvided(line);
  const left = isCharged ? add(countOf(line), -line.refundedCount, -line.dispensedCount) : 0;
  if (isByDose(line)) return { canRefundUnitCount: left ? line.unitCount : 0, canRefundDoseCount: left };
  return { canRefundUnitCount: left, canRefundDoseCount: left ? 1 : 0 };
}

/** Converts a number of doses or units to the client's form. */
export const amountOf = (line: ChargeLine, count: number) =>
  isByDose(line) ? { unitCount: line.unitCount, doseCount: count } : { unitCount: count, doseCount: line.doseCount };

/** The quantity that the patient keeps. */
export const keptCount = (line: ChargeLine): number => subtract(countOf(line), line.refundedCount);

/** The part of the kept quantity that was paid with money. It is refunded before units paid by card or points. */
export const paidCount = (line: ChargeLine): number => Math.max(0, subtract(keptCount(line), line.deductedCount));

/** Whether the whole line is refunded, after `count` more doses or units. */
export const isGone = (line: ChargeLine, count = 0): boolean => add(line.refundedCount, count) >= countOf(line);

/** The number of doses or units that a client asks to refund. */
export const askedCount = (line: ChargeLine, { unitCount, doseCount }: Json): number =>
  Number((isByDose(line) ? doseCount : unitCount) ?? 0);

/** The lines that a client asks to refund, by their ids. */
export const linesAsked = (chargeForms: readonly Json[]): Map<string, Json> =>
  new Map(chargeForms.flatMap(({ chargeFormItems = [] }) => chargeFormItems.map((item: Json) => [item.id, item])));

export interface LineRefund {
  line: ChargeLine;
  count: number;
  money: number;
  /** units to return to the card or the points that paid for them */
  deducted: number;
  /** points to return that made the rest cheaper */
  points: number;
}

/** Calculates a refund. Units paid with money come first. Several partial refunds add up to exactly the price paid. */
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
