import { PatientOrderLockType } from "../../../src/base-business/online-message/patient-order-lock-codes";
import {
  ChargeFormItemStatus,
  ChargeLockStatus,
  ChargePayStatus,
  ChargeStatus,
  isBoundPayMethod,
  KIVScanPayMethod,
  PayMethod,
} from "../../../src/charge/data/charge-codes";
import { type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import { toCent, total } from "../../money";
import { PatientOrderLocks } from "../patients/patient-order-locks";
import type { Employee } from "../people/people";
import { Handovers } from "../pharmacy/handovers";
import type { World } from "../world";
import { requireBargainingRight } from "./bargaining-rights";
import { type Buyer, Offers } from "./charge-offers";
import {
  askedCount,
  billPart,
  type ChargeAction,
  type ChargeSheet,
  heldMoney,
  isGone,
  isReturned,
  isSelfProvided,
  isTakenBack,
  isUncharged,
  type LineRefund,
  leftOf,
  linesAsked,
  linesOf,
  needPay,
  owedRefund,
  refundable,
  refundOf,
  statusOf,
  type Transaction,
  takeBack,
} from "./charge-sheets";
import { Charges } from "./charges";
import { moveExampleMoney } from "./example-charges";
import { type OutsidePayment, OutsidePayments, type Payer, payerOf } from "./outside-payments";
import { type PayItem, PayModes } from "./pay-modes";
import { requireRefundable } from "./refund-checks";
import { requireRefundConsent } from "./refund-consent";
import { requireCountable, requireOnSale } from "./sold-quantities";

/** A payment, together with the client's other changes to the sheet. */
export interface Payment extends Json {
  combinedPayItems: PayItem[];
  /** the amount to pay, according to the client */
  receivableFee?: number | undefined;
  /** the sheet's signature when the client read it */
  dataSignature?: string | undefined;
  chargeComment?: string | undefined;
  /** 1: once nothing is left to pay, the patient gets his medicines at the cashier desk */
  dispensing?: number | undefined;
}

export interface Refund {
  /** the lines to refund, with their ids and quantities */
  chargeForms: Json[];
  /** the part of the sheet's `markup` to refund */
  adjustmentFee?: number | undefined;
  /** the amount to refund, according to the client */
  needRefundFee?: number | undefined;
  /** The payment methods for the refund. If they add up to less, the clinic still owes the patient the rest. */
  combinedPayItems: PayItem[];
  dataSignature?: string | undefined;
  chargeComment?: string | undefined;
  /** the approval of the refund by a second employee */
  refundCheckReq?: { accessToken?: string } | undefined;
}

/** The amount to refund, and its parts. */
export interface RefundDue {
  lines: LineRefund[];
  markup: number;
  money: number;
}

export interface PaymentOptions {
  /** for a refunded sheet that is charged again: the sheet to start from */
  start?: ChargeSheet;
  at?: Date | undefined;
}

/** The outside payment that has to be confirmed first, if there is one. */
export type Paid = OutsidePayment | undefined;

/**
 * Payments and refunds of charge sheets. Each operation checks everything before it changes anything. It also changes
 * the sheet's signature, so that it can't be repeated by mistake.
 */
export class Payments {
  private readonly charges: Charges;
  private readonly modes: PayModes;
  private readonly offers: Offers;
  private readonly outside: OutsidePayments;

  constructor(private readonly world: World) {
    this.charges = world.store(Charges);
    this.modes = world.store(PayModes);
    this.offers = world.store(Offers);
    this.outside = world.store(OutsidePayments);
    moveExampleMoney(world, this.charges, this);
  }

  /** Pays the whole amount or a part of it. */
  pay(
    sheet: ChargeSheet,
    { combinedPayItems, receivableFee, dispensing, ...payment }: Payment,
    employee: Employee,
    { start = sheet, at }: PaymentOptions = {},
  ): Paid {
    this.requireCurrent(sheet, payment.dataSignature ?? "", employee, billPart);
    const next = this.charges.revised(start, payment, true);
    requireDue(next);
    requireCountable(this.world, start, next);
    requireOnSale(this.world, next);
    requireBargainingRight(this.world, start, next, employee);
    const due = needPay(next);
    if (receivableFee !== undefined && toCent(receivableFee) !== due) {
      throw new ServiceError(400, `应收金额已变为${due}元，请核对后重新收费`);
    }
    const items = moneyIn(combinedPayItems);
    const amount = sumOf(items);
    if (amount > due) throw new ServiceError(400, "收款金额不能超过应收金额");
    if (amount === 0 && due > 0) throw new ServiceError(400, "请输入收款金额");
    const action = { name: "收费", comment: payment.chargeComment ?? "", createdByName: employee.name };
    const [scanned, another] = items.filter(({ payMode }) => payMode === PayMethod.payKIVPay);
    if (another) throw new ServiceError(400, "一次只能扫一个付款码");
    const wait = scanned && { lock: ChargeLockStatus.chargeStation, payer: payerOf(scanned.authCode), item: scanned };
    return this.receive(
      sheet,
      next,
      items,
      { ...action, cashier: employee, dispenser: dispensing === 1 ? employee : undefined },
      wait,
      at,
    );
  }

  /** The patient pays all of it on his own phone. */
  payByPatient(sheet: ChargeSheet): OutsidePayment {
    this.requireFree(sheet);
    const next = this.charges.revised(sheet, {});
    const amount = needPay(next);
    if (amount === 0 || sheet.isClosed) throw new ServiceError(400, "收费单没有待付金额");
    const item: PayItem = { payMode: PayMethod.payKIVPay, paySubMode: KIVScanPayMethod.wechatMini, amount };
    const action = { name: "患者自助支付", comment: "", createdByName: sheet.patient?.name ?? "" };
    const wait = { lock: ChargeLockStatus.patientQuorin, payer: "confirms", item } as const;
    return this.receive(sheet, next, [item], action, wait)!;
  }

  /** Why the sheet can't be paid now, if it can't. */
  obstacleOf(sheet: ChargeSheet, employee: Employee): string | undefined {
    try {
      this.requireFree(sheet, employee);
      requireDue(this.charges.revised(sheet, {}));
      return undefined;
    } catch (error) {
      if (error instanceof ServiceError) return error.message;
      throw error;
    }
  }

  private receive(
    sheet: ChargeSheet,
    next: ChargeSheet,
    items: PayItem[],
    { cashier, dispenser, ...action }: Doing & { cashier?: Employee; dispenser?: Employee | undefined },
    wait: Wait | undefined,
    at?: Date,
  ): Paid {
    const buyer = this.charges.buyerOf(next);
    this.modes.require(buyer, items);
    const isFirstCharge = linesOf(next).every(isUncharged);
    if (wait && !sheet.signature) {
      // a sale that only existed on the device is put on hold, so that others can see it
      this.charges.commit(sheet, { ...next, isNetworkDraft: true });
      next.order = sheet.order;
    }
    const { signature } = sheet;
    const settle = (outsideId?: string) => {
      // while the payer took his time, the doctor may have changed the sheet, or a card may have been spent elsewhere
      if (billPart(sheet.signature) !== billPart(signature))
        throw new ServiceError(400, "收费单已发生变化，款项未入账");
      this.modes.require(buyer, items);
      if (isFirstCharge) {
        this.offers.requireLeft(buyer, next.offers);
        this.offers.redeem(buyer, next.offers);
        next.isRedeemed = true;
      }
      const created = at ?? this.world.now();
      const paid = items.map((item): Transaction => {
        const { payMode, paySubMode, amount } = item;
        const details = { ...this.modes.take(buyer, item), ...(item === wait?.item && { outsideId }) };
        return { id: newId(), payMode, paySubMode, amount, created, cashier, ...details };
      });
      chargeLines(next);
      const handed = new Map(linesOf(sheet).map(({ id, dispensedCount }) => [id, dispensedCount]));
      for (const line of linesOf(next)) line.dispensedCount = handed.get(line.id) ?? line.dispensedCount;
      const transactions = [...sheet.transactions, ...paid];
      const done = { ...action, ...movedBy(items, action.name, "记欠费") };
      this.charges.commit(sheet, { ...next, transactions, isNetworkDraft: false }, done, created);
      if (dispenser && needPay(sheet) === 0) this.world.store(Handovers).handOverAtOnce(sheet, dispenser);
    };
    if (wait) return this.waitFor([sheet], wait, settle);
    settle();
    return undefined;
  }

  /** The amount that a refund would return. A sheet that is only partly paid is refunded completely. */
  dueFor(sheet: ChargeSheet, { chargeForms, adjustmentFee }: Pick<Refund, "chargeForms" | "adjustmentFee">): RefundDue {
    const isPartPaid = statusOf(sheet) === ChargeStatus.partCharged;
    const asked = linesAsked(chargeForms);
    const lines = linesOf(sheet).flatMap((line) => {
      const wish = isPartPaid ? { ...line, ...leftCounts(line) } : asked.get(line.id);
      asked.delete(line.id);
      const count = wish ? askedCount(line, wish) : 0;
      if (count === 0) return [];
      if (!(count > 0 && count <= askedCount(line, leftCounts(line)))) {
        throw new ServiceError(400, `${line.name ?? "项目"}的可退数量不足，请刷新后重试`);
      }
      return refundOf(line, count);
    });
    if (asked.size > 0) throw new ServiceError(404, "收费项目不存在");

    const isAll = linesOf(sheet).every(
      (line) =>
        isUncharged(line) ||
        isTakenBack(line) ||
        isSelfProvided(line) ||
        isGone(line, lines.find((one) => one.line === line)?.count),
    );
    const markup = isAll ? sheet.markup : Math.min(sheet.markup, Math.max(0, toCent(Number(adjustmentFee) || 0)));
    if (isPartPaid) return { lines, markup, money: total([heldMoney(sheet), -owedRefund(sheet)]) };
    return { lines, markup, money: total([markup, ...lines.map(({ money }) => money)]) };
  }

  refund(
    sheet: ChargeSheet,
    { combinedPayItems, needRefundFee, refundCheckReq, ...refund }: Refund,
    employee: Employee,
    at?: Date,
  ): void {
    this.requireCurrent(sheet, refund.dataSignature, employee);
    const due = this.dueFor(sheet, refund);
    requireRefundable(this.world, sheet, refund.chargeForms);
    if (due.lines.length === 0 && due.markup === 0) throw new ServiceError(400, "请选择退费项目");
    if (needRefundFee !== undefined && toCent(needRefundFee) !== due.money) {
      throw new ServiceError(400, `应退金额已变为${due.money}元，请核对后重新退费`);
    }
    const owed = total([owedRefund(sheet), due.money]);
    const portions = this.portionsOf(sheet, combinedPayItems, owed);
    // checked last, because an approval can only be used once
    requireRefundConsent(this.world, sheet, refundCheckReq?.accessToken);

    const buyer = this.charges.buyerOf(sheet);
    for (const line of due.lines) {
      takeBack(line);
      this.offers.giveBackUnits(buyer, line);
    }
    sheet.markup = total([sheet.markup, -due.markup]);
    if (sheet.isRedeemed && isReturned(sheet)) {
      this.offers.giveBack(buyer, sheet.offers);
      sheet.isRedeemed = false;
    }
    this.payOut(sheet, buyer, portions, { name: "退费", comment: refund.chargeComment, employee }, at);
  }

  /** Pays back what is still owed for earlier refunds. */
  payBack(
    sheet: ChargeSheet,
    items: readonly PayItem[],
    { chargeComment: comment, dataSignature }: Pick<Refund, "chargeComment" | "dataSignature">,
    employee: Employee,
  ): void {
    this.requireCurrent(sheet, dataSignature, employee);
    const portions = this.portionsOf(sheet, items, owedRefund(sheet));
    if (portions.length === 0) throw new ServiceError(400, "请输入退款金额");
    this.payOut(sheet, this.charges.buyerOf(sheet), portions, { name: "退款", comment, employee });
  }

  /**
   * Refuses if somebody else is changing the sheet, or has changed it since the client read it. `partOf` names the part of
   * the signature that must be the same.
   */
  requireCurrent(
    sheet: ChargeSheet,
    signature: string | undefined,
    employee: Employee,
    partOf = (whole: string) => whole,
  ): void {
    this.requireFree(sheet, employee);
    if (signature !== undefined && partOf(signature) !== partOf(sheet.signature)) {
      throw new ServiceError(400, "收费单已发生变化，请刷新后重试");
    }
  }

  private requireFree(sheet: ChargeSheet, employee?: Employee): void {
    if (this.outside.waitingFor(sheet.id)) throw new ServiceError(400, "收费单正在支付中，请稍后再试");
    if (sheet.order)
      this.world.store(PatientOrderLocks).requireFree(sheet.order, PatientOrderLockType.chargeSheet, employee);
  }

  /** Locks the sheets until the payer has decided. */
  waitFor(
    sheets: readonly [ChargeSheet, ...ChargeSheet[]],
    { lock, payer, item }: Wait,
    settle: (outsideId: string) => void,
  ): OutsidePayment {
    const publish = () => {
      for (const sheet of sheets) this.charges.publish(sheet);
    };
    const sheetIds = sheets.map(({ id }) => id);
    const payment = this.outside.begin(sheetIds, lock, payer, {
      settle: () => {
        try {
          settle(payment.id);
        } catch (error) {
          // the payer has paid although the sheet couldn't take the money, so the payment is kept for a refund
          const { payMode, paySubMode, amount } = item;
          const stranded = { id: payment.id, payMode, paySubMode, amount, created: this.world.now() };
          const [sheet] = sheets;
          this.charges.commit(sheet, { strandedPayments: [...sheet.strandedPayments, stranded] });
          payment.status = ChargePayStatus.failed;
          payment.message = error instanceof ServiceError ? error.message : "支付结果异常，请核对";
        }
      },
      release: publish,
    });
    publish();
    return payment;
  }

  /**
   * The payments from which a refund is taken. Only money that came from a card, debt or scanned payment can return
   * there.
   */
  private portionsOf(sheet: ChargeSheet, items: readonly PayItem[], most: number): Portion[] {
    const wanted = moneyIn(items);
    if (sumOf(wanted) > most) throw new ServiceError(400, "退款金额不能超过应退金额");
    const buyer = this.charges.buyerOf(sheet);
    const left = new Map(
      sheet.transactions.filter(({ amount }) => amount > 0).map((paid) => [paid, leftOf(sheet, paid)]),
    );
    return wanted.flatMap(({ payMode, amount, thirdPartyPayCardId, transactionIds }) => {
      const isSource = (paid: Transaction) =>
        isBoundPayMethod(payMode)
          ? paid.payMode === payMode && (!thirdPartyPayCardId || paid.cardId === thirdPartyPayCardId)
          : this.modes.isForPatient(buyer, paid);
      const rank = (paid: Transaction) => (transactionIds?.includes(paid.id) ? 0 : paid.payMode === payMode ? 1 : 2);
      const portions: Portion[] = [];
      let missing = amount;
      for (const paid of [...left.keys()].filter(isSource).sort((one, other) => rank(one) - rank(other))) {
        const part = Math.min(missing, left.get(paid)!);
        if (part <= 0) continue;
        if (isBoundPayMethod(payMode)) this.modes.requireOpen(buyer, payMode, paid.cardId);
        left.set(paid, total([left.get(paid), -part]));
        missing = total([missing, -part]);
        portions.push({ payMode, payment: paid, amount: part });
      }
      if (missing > 0) throw new ServiceError(400, "退款金额超过了该方式的收款金额");
      return portions;
    });
  }

  private payOut(
    sheet: ChargeSheet,
    buyer: Buyer,
    portions: readonly Portion[],
    { name, comment = "", employee }: PayOutAction,
    created = this.world.now(),
  ): void {
    const refunds = portions.map((portion): Transaction => {
      const { payMode, payment, amount } = portion;
      const before = sheet.transactions.filter((one) => one.refundOf === payment && one.payMode === payMode);
      const details = payMode === payment.payMode ? this.modes.giveBack(buyer, payment, amount, before) : {};
      return { id: newId(), created, cashier: employee, payMode, ...outgoing(portion), ...details };
    });
    const transactions = [...sheet.transactions, ...refunds];
    const done = { comment, createdByName: employee.name, ...movedBy(portions, name, "冲减欠费") };
    this.charges.commit(sheet, { transactions }, done, created);
  }
}

type Doing = Omit<ChargeAction, "id" | "created" | "amount">;

/** An outside payment that must succeed before anything is booked. */
export interface Wait {
  lock: ChargeLockStatus;
  payer: Payer;
  item: PayItem;
}

interface Portion {
  payMode: PayMethod;
  payment: Transaction;
  amount: number;
}

interface PayOutAction {
  name: string;
  comment: string | undefined;
  employee: Employee;
}

const outgoing = ({ payment, amount }: Portion) => ({ amount: -amount, refundOf: payment });

const sumOf = (items: readonly { amount: number }[]) => total(items.map(({ amount }) => amount));

/** The name of a payment or refund in the sheet's history. A debt isn't shown as money that was taken or returned. */
function movedBy(items: readonly { payMode: PayMethod; amount: number }[], name: string, debtName: string) {
  const money = sumOf(items.filter(({ payMode }) => payMode !== PayMethod.payOwe));
  return money === 0 && items.length > 0 ? { name: debtName, amount: sumOf(items) } : { name, amount: money };
}

/** Reads the payment methods with their amounts, in whole cents. Refuses negative amounts. */
export function moneyIn(items: unknown): PayItem[] {
  if (!Array.isArray(items)) throw new ServiceError(400, "请选择收费方式");
  return items
    .map((item: PayItem) => {
      const amount = Number(item?.amount);
      if (!(amount >= 0 && amount < 1e8)) throw new ServiceError(400, "金额不正确");
      return { ...item, amount: toCent(amount) };
    })
    .filter(({ amount }) => amount > 0);
}

function requireDue(sheet: ChargeSheet): void {
  if (sheet.isClosed) throw new ServiceError(400, "收费单已关闭");
  if (needPay(sheet) > 0) return;
  const open = linesOf(sheet).filter(isUncharged);
  if (open.length === 0) throw new ServiceError(400, "该收费单已收费，请勿重复收费");
  if (open.every(isTakenBack)) throw new ServiceError(400, "请选择收费项目");
}

/** Marks all lines as charged, except those that the cashier has left out: they are removed from the sheet. */
function chargeLines(sheet: ChargeSheet): void {
  for (const line of linesOf(sheet).filter(isUncharged)) {
    line.status = line.isLeftOut ? ChargeFormItemStatus.chargeBack : ChargeFormItemStatus.charged;
    delete line.isLeftOut;
  }
}

function leftCounts(line: ReturnType<typeof linesOf>[number]) {
  const { canRefundUnitCount, canRefundDoseCount } = refundable(line);
  return { unitCount: canRefundUnitCount, doseCount: canRefundDoseCount };
}
