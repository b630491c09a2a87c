/*
 * Turns charge sheets into the JSON that the client reads: rows for lists, whole sheets, the
 * figures of a calculation, and sums for each way of paying. A whole sheet starts from its row and
 * then descends through forms to lines, adding what other stores know about goods, locks, pharmacy
 * orders and executions. Prices and summaries are added up from lines and transactions on each
 * call, and lines that were taken back are left out of them. Later spreads replace earlier ones in
 * most records, so the order of members matters when one is added.
 */
import { PatientOrderLockType } from "../../../src/base-business/online-message/patient-order-lock-codes";
import {
  ChargeLockStatus,
  ChargeSourceFormType,
  ChargeStatus,
  DisableRefundCode,
  PayMethod,
  QueryExceptionType,
} from "../../../src/charge/data/charge-codes";
import type { Json } from "../../http";
import { total } from "../../money";
import { batchesOfLine } from "../../world/charge/charge-batches";
import {
  type ChargeForm,
  type ChargeLine,
  type ChargeSheet,
  formStatus,
  heldMoney,
  isTakenBack,
  leftOf,
  linesOf,
  needPay,
  openDebt,
  owedRefund,
  paidBack,
  paidCount,
  refundable,
  statusNames,
  statusOf,
  type Transaction,
} from "../../world/charge/charge-sheets";
import { Charges } from "../../world/charge/charges";
import { OutsidePayments } from "../../world/charge/outside-payments";
import { pharmacyOf } from "../../world/charge/outside-pharmacies";
import { PayModes, payModeNames } from "../../world/charge/pay-modes";
import { refundRestrictionOf } from "../../world/charge/refund-checks";
import { Catalogue } from "../../world/goods/goods";
import { Executions } from "../../world/nurse/executions";
import { PatientCards } from "../../world/patients/patient-cards";
import { lockRecord, PatientOrderLocks } from "../../world/patients/patient-order-locks";
import { PharmacyOrders } from "../../world/pharmacy/pharmacy-orders";
import type { World } from "../../world/world";
import { GoodsRecords } from "../goods/goods-records";
import { patientRecord } from "../patients/patient-records";

/** Charge sheets in the form in which the client's records expect them. */
export class ChargeRecords {
  private readonly goods: GoodsRecords;

  constructor(private readonly world: World) {
    this.goods = new GoodsRecords(world);
  }

  /** A row of a list. */
  row(sheet: ChargeSheet): Json {
    const { id, clinic, order, patient, type, created, isClosed, isNetworkDraft, head } = sheet;
    // A closed sheet keeps its payment status in `status`; only `statusName` and `isClosed` show
    // that it is closed.
    const status = statusOf(sheet);
    // `head` is spread first, so a member of the same name below wins over it.
    return {
      ...head,
      id,
      clinicId: clinic.clinicId,
      clinicName: clinic.shortName || clinic.name,
      patientOrderId: order?.id,
      patientId: patient?.id,
      patient: patient && patientRecord(this.world, patient),
      type,
      status,
      statusName: isClosed ? "已关闭" : statusNames[status],
      isClosed,
      isNetworkDraft,
      isFromOweList: openDebt(sheet) > 0,
      abstractInfo: abstractOf(sheet),
      created,
      chargeSheetSummary: summary(sheet),
    };
  }

  /**
   * The row with everything that the page of a single sheet needs. Whatever is added to `row`
   * appears here as well, unless a member below replaces it.
   */
  sheet(sheet: ChargeSheet): Json {
    const { choices, offers, signature, transactions, actions, order } = sheet;
    // A sheet without an order cannot have such a lock, so `copyPatientOrderLocks` is then an
    // empty list.
    const lock = order && this.world.store(PatientOrderLocks).find(order, PatientOrderLockType.chargeSheet);
    // An outside payment that is still waiting decides `lockStatus`, and its id goes to the
    // client. Without one, the sheet counts as unlocked and `chargePayTransactionIds` stays
    // undefined. This is separate from the lock on the patient's order above.
    const waiting = this.world.store(OutsidePayments).waitingFor(sheet.id);
    return {
      ...this.row(sheet),
      dataSignature: signature,
      memberId: choices.memberId,
      useMemberFlag: choices.useMemberFlag,
      chargeForms: sheet.forms.map((form) => this.form(sheet, form)),
      chargeTransactions: transactions.map((transaction) => transactionRecord(sheet, transaction)),
      chargeActions: actions,
      changePayModeRecords: sheet.payModeChanges,
      ...offersRecord(offers),
      deliveryInfo: choices.deliveryInfo,
      deliveryFee: deliveryFee(sheet),
      lockStatus: waiting?.lock ?? ChargeLockStatus.unlock,
      chargePayTransactionIds: waiting && [waiting.id],
      copyPatientOrderLocks: lock ? [lockRecord(lock)] : [],
      queryExceptionType: sheet.strandedPayments.reduce((bits, { payMode }) => bits | exceptionOf(payMode), 0),
    };
  }

  /** The calculated members of a sheet. Forms and lines are identified by the keys that the client gave them. */
  calculation(sheet: ChargeSheet): Json {
    // Members are picked one by one, unlike in `form`, which spreads them. A new member of a form
    // or line therefore reaches the client only after it is named here.
    return {
      ...offersRecord(sheet.offers),
      chargeForms: sheet.forms.map((form) => ({
        keyId: form.keyId,
        sourceFormType: form.sourceFormType,
        ...formPrices(form),
        expectedTotalPrice: form.expectedTotalPrice,
        expectedPriceFlag: form.expectedPriceFlag,
        chargeFormItems: form.chargeFormItems.map((line) => ({
          keyId: line.keyId,
          productType: line.productType,
          name: line.name,
          unitCount: line.unitCount,
          unitPrice: line.unitPrice,
          sourceUnitPrice: line.sourceUnitPrice,
          totalPrice: line.totalPrice,
          totalPriceRatio: line.totalPriceRatio,
          isCanAdjustment: line.isCanAdjustment,
          isShowDeductTag: line.deductedCount > 0,
          chargeFormItemBatchInfos: batchesOfLine(this.world, sheet, form, line),
        })),
      })),
      chargeSheetSummary: summary(sheet),
      deliveryFee: deliveryFee(sheet),
    };
  }

  /** What was paid by each mode, and whether it can go back the same way. */
  paymentSummaries(sheet: ChargeSheet): Json[] {
    const modes = this.world.store(PayModes);
    const cards = this.world.store(PatientCards);
    const buyer = this.world.store(Charges).buyerOf(sheet);
    // Payments are grouped by mode, sub mode and card. A missing part becomes empty text in the
    // key, so mode 2 with neither sub mode nor card gives "2,,". The filter keeps refunds out, as
    // their amounts are not above zero. A map keeps the order of insertion, so groups follow their
    // first payments.
    const groups = new Map<string, Transaction[]>();
    for (const payment of sheet.transactions.filter(({ amount }) => amount > 0)) {
      const key = [payment.payMode, payment.paySubMode, payment.cardId].join();
      groups.set(key, [...(groups.get(key) ?? []), payment]);
    }
    return [...groups.values()].map((payments) => {
      // A group holds at least one payment, so the first exists. Mode, sub mode and card are the
      // same throughout the group; `outsideId` is not part of the key and comes from the first
      // payment.
      const { payMode, paySubMode, cardId, outsideId } = payments[0]!;
      const sum = (part: (payment: Transaction) => number | undefined) => total(payments.map(part));
      // What can still go back. If payments of 100 and 50 have 70 and 50 left, `amount` is 120,
      // `paidAmount` 150 and `refundedAmount` 30.
      const amount = sum((payment) => leftOf(sheet, payment));
      // A group with nothing left is reported as refunded, whatever its mode. Otherwise the mode
      // decides, and undefined means that money can go back this way, which sets `isCanRefund` to
      // 1.
      const disableRefundCode = amount === 0 ? DisableRefundCode.refunded : modes.closedReason(buyer, payMode, cardId);
      return {
        payMode,
        payModeName: payModeNames[payMode],
        // the patient may have paid with several cards
        payModeDisplayName: cards.find(sheet.clinic.chainId, cardId)?.name ?? payModeNames[payMode],
        paySubMode,
        amount,
        paidAmount: sum((payment) => payment.amount),
        refundedAmount: sum((payment) => total([payment.amount, -leftOf(sheet, payment)])),
        principalAmount: sum(({ principalAmount }) => principalAmount),
        presentAmount: sum(({ presentAmount }) => presentAmount),
        thirdPartyPayCardId: cardId,
        chargePayTransactionId: outsideId,
        transactionIds: payments.map(({ id }) => id),
        isCanRefund: disableRefundCode === undefined ? 1 : 0,
        disableRefundCode,
      };
    });
  }

  private form(sheet: ChargeSheet, form: ChargeForm): Json {
    // With an unpaid order, `isAirPharmacyNeedPaid` and `isCanBeRefund` are both 1; once it is
    // paid, both are 0. A form of an outside pharmacy that has no order yet can be refunded too.
    const order = this.world.store(PharmacyOrders).of(form.id);
    // `sourceFormId` is taken out so that it does not reach the client.
    const { sourceFormId, ...members } = form;
    return {
      ...members,
      ...(order && { airPharmacyOrderId: order.id, isAirPharmacyNeedPaid: order.paid ? 0 : 1 }),
      // once the order is paid, the pharmacy has to take the medicine back first
      ...(pharmacyOf(form) && { isCanBeRefund: order?.paid ? 0 : 1 }),
      chargeSheetId: sheet.id,
      status: formStatus(form),
      refundRestriction: refundRestrictionOf(this.world, sheet, form),
      ...formPrices(form),
      chargeFormItems: form.chargeFormItems.map((line) => {
        // Built first because `isCanSpecifyPharmacy` needs the pharmacy number of the finished
        // record, which may come from the goods instead of the line. The batches are looked up
        // with the original line.
        const record = this.line(sheet, line);
        return {
          ...record,
          isCanSpecifyPharmacy: !form.vendorId && record.pharmacyNo !== undefined,
          chargeFormItemBatchInfos: batchesOfLine(this.world, sheet, form, line),
        };
      }),
    };
  }

  /**
   * The first five members are withheld from the client; `isLeftOut` reaches it only as `checked:
   * false`.
   */
  private line(
    sheet: ChargeSheet,
    { deductedBy, pointsTaken, discountFee, isLeftOut, ordered, ...line }: ChargeLine,
  ): Json {
    // Goods that the catalogue does not know give no `productInfo`. The line then keeps its own
    // pharmacy number and shows no stock from here.
    const goods = this.world.store(Catalogue).find(line.productId);
    const productInfo = goods && this.goods.goods(sheet.clinic.clinicId, goods, line.pharmacyNo, sheet.id);
    // `line` lacks the five members that the parameter took out, and the casts hide this from the
    // type checker. Functions that receive it here and below must not depend on those members.
    const left = refundable(line as ChargeLine);
    // These are dropped from the record only. `line` still holds them, so the calculations below
    // must go on using `line` and not `own` or `members`.
    const { receivableFee, dispensedCount, refundedCount, refundedFee, fractionPrice, sourceFormItemId, ...own } = line;
    const { deductedCount, ...members } = own;
    // The counts in `left` have to come before the last spread, which narrows them for lines with
    // deducted units. With 5 refundable units of which `paidCount` gives 2, `canRefundUnitCount`
    // becomes 2 and `canRefundDeductCount` is 5.
    return {
      ...members,
      ...(isLeftOut && { checked: false }),
      ...(productInfo && {
        productInfo,
        stockPackageCount: productInfo.stockPackageCount,
        stockPieceCount: productInfo.stockPieceCount,
        pharmacyNo: productInfo.pharmacyNo,
        pharmacyName: productInfo.pharmacyName,
      }),
      ...this.world.store(Executions).progressOf(sheet, line as ChargeLine),
      ...left,
      isShowDeductTag: line.deductedCount > 0,
      // units paid with money are refunded before units that a card or points paid for
      ...(line.deductedCount > 0 && {
        canRefundUnitCount: Math.min(left.canRefundUnitCount, paidCount(line as ChargeLine)),
        canRefundDeductCount: left.canRefundUnitCount,
      }),
    };
  }
}

/**
 * The discount is negative when less is due than the list price: lines of 100 and 50 with 90 and
 * 50 receivable give a `totalPrice` of 150 and a `totalDiscountPrice` of -10. Both sums must use
 * the same lines, or a returned line would look like a discount.
 */
function formPrices({ chargeFormItems }: ChargeForm) {
  const billed = chargeFormItems.filter((line) => !isTakenBack(line));
  const totalPrice = total(billed.map((line) => line.totalPrice));
  const paid = total(billed.map(({ receivableFee }) => receivableFee));
  return { totalPrice, totalDiscountPrice: total([paid, -totalPrice]) };
}

function summary(sheet: ChargeSheet): Json {
  const { totals, markup } = sheet;
  const billed = linesOf(sheet).filter((line) => !isTakenBack(line));
  const totalFee = total(billed.map(({ totalPrice }) => totalPrice));
  // Decides which adjustment is shown: an uncharged sheet has `draftAdjustmentFee`, any other has
  // `netAdjustmentFee`, and never both.
  const isUncharged = statusOf(sheet) === ChargeStatus.unCharged;
  // from the lines, since some may have come after the first payment
  const rounded = total([...billed.map(({ receivableFee }) => receivableFee), -Math.min(0, totals.adjustment)]);
  // `netAdjustmentFee` is the markup if there is one, otherwise a downward adjustment or 0. In
  // `afterRoundingDiscountedTotalFee` a downward adjustment is added back: 95 receivable with an
  // adjustment of -5 gives 100, while +5 leaves 95. `refundedFee` skips the first
  // `earlierTransactions` entries, so refunds among them are not counted.
  return {
    totalFee,
    discountFee: total(billed.map(({ discountFee }) => discountFee)),
    afterRoundingDiscountedTotalFee: rounded,
    ...(isUncharged
      ? { draftAdjustmentFee: totals.adjustment }
      : { netAdjustmentFee: markup || Math.min(0, totals.adjustment) }),
    needPayFee: needPay(sheet),
    receivedFee: heldMoney(sheet),
    refundedFee: paidBack({ transactions: sheet.transactions.slice(sheet.earlierTransactions) }),
    owedRefundFee: owedRefund(sheet),
    oweFee: openDebt(sheet),
  };
}

/** Removes the `key` of coupons, which only the service uses. */
function offersRecord({ couponPromotions, giftRulePromotions, ...offers }: Json): Json {
  // Applied to the coupons inside gift rules as well; the rules themselves keep all their other
  // members. Missing lists stay undefined.
  const withoutKey = ({ key, ...coupon }: Json): Json => coupon;
  return {
    ...offers,
    couponPromotions: couponPromotions?.map(withoutKey),
    giftRulePromotions: giftRulePromotions?.map((rule: Json) => ({
      ...rule,
      giftCoupons: rule.giftCoupons?.map(withoutKey),
    })),
  };
}

/**
 * A refund is described through the payment that it returns, which supplies the outside id and
 * what is left. For a payment of 100 with 40 left, the payment shows 60 as `refundedAmount` and
 * its refund shows 0; `isRefunded` is 0 on both until nothing is left.
 */
export function transactionRecord(sheet: ChargeSheet, transaction: Transaction): Json {
  const { refundOf, isRepayment, outsideId, cardId, cashier, ...members } = transaction;
  const payment = refundOf ?? transaction;
  const left = leftOf(sheet, payment);
  return {
    ...members,
    payModeName: payModeNames[transaction.payMode],
    payModeDisplayName: payModeNames[transaction.payMode],
    thirdPartyPayCardId: cardId,
    thirdPartyPayTransactionId: payment.outsideId ?? "",
    refundedAmount: refundOf ? 0 : total([transaction.amount, -left]),
    isPaidback: refundOf ? 1 : 0,
    isRefunded: left > 0 ? 0 : 1,
  };
}

/**
 * The values are joined with a bitwise or, so several stranded payments of one kind count once,
 * and a sheet without any gives 0.
 */
const exceptionOf = (mode: PayMethod) =>
  mode === PayMethod.payHealthCard ? QueryExceptionType.shebaoPay : QueryExceptionType.kivPay;

/**
 * Reads the first line of the first delivery form. Undefined, not 0, means that the sheet has no
 * such line.
 */
const deliveryFee = ({ forms }: ChargeSheet): number | undefined =>
  forms.find(({ sourceFormType }) => sourceFormType === ChargeSourceFormType.delivery)?.chargeFormItems[0]?.totalPrice;

/** A short text that names what is on the sheet. */
export function abstractOf(sheet: ChargeSheet): string {
  // Repeated names count once, so lines A, A, B, C, D give "A、B、C等4项": the number is that of all
  // distinct names, not of those left out.
  return shortened([...new Set(linesOf(sheet).map(({ name }) => name))]);
}

/** Names the first three items, since a list row has little room. */
export const shortened = (names: string[]): string =>
  names.slice(0, 3).join("、") + (names.length > 3 ? `等${names.length}项` : "");
