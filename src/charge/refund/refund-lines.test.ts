/*
 * Checks the rules for what can be refunded, how the lines are grouped and sent, and by which
 * payment methods the money goes back. The tests share no state; each builds small data with only
 * the members that count. Where getters of the record classes matter, such as canRefund or the
 * kind of a form, real instances are made with the constructor or the JsonMapper instead of plain
 * objects.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChargeFormItemStatus, ChargeSourceFormType, PayMethod } from "../data/charge-codes";
import { ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";
import { formsToRefund, guessRefundUnitCount, isCounted, refundSections } from "./refund-lines";
import { paymentsOf, refundMethodsOf } from "./refund-methods";

test("what was carried out isn't proposed for a refund", () => {
  const guess = (canRefundUnitCount: number, executedUnitCount?: number) =>
    guessRefundUnitCount({ unitCount: 10, canRefundUnitCount, ...(executedUnitCount && { executedUnitCount }) });
  // Each result is the smaller of what can be refunded and the 10 units less those carried out:
  // min(10, 7), min(5, 7), min(10, 0) because -2 is raised to 0, and min(4, 10).
  expect([guess(10, 3), guess(5, 3), guess(10, 12), guess(4)]).toEqual([7, 5, 0, 4]);
  const partly = { status: ChargeFormItemStatus.partRefund, unitCount: 4, canRefundUnitCount: 2, executedUnitCount: 1 };
  // Only the 2 units still kept count, so 2 - 1 = 1. With all 4 it would be min(2, 3) = 2.
  expect(guessRefundUnitCount(partly)).toBe(1);
  // of three deals with two sessions each, a second one has begun
  const sessions = Object.assign(new ChargeFormItem(), { unitCount: 6, executedUnitCount: 3 });
  const untouched = Object.assign(new ChargeFormItem(), { unitCount: 3 });
  const deals = { isPackage: true, unitCount: 3, canRefundUnitCount: 3, composeChildren: [sessions, untouched] };
  // The 3 sessions make ceil(3 * 3 / 6) = 2 deals begun, the untouched part makes 0. The highest
  // counts, so 3 - 2 = 1 deal is proposed.
  expect(guessRefundUnitCount(deals)).toBe(1);
  // the cashier can still enter that it is refunded
  const single = { unitCount: 1, canRefundUnitCount: 1 };
  // Untouched, the proposal 1 equals the limit 1, so no field is needed. Once carried out, the
  // proposal is 0 and below the limit.
  expect([isCounted(single), isCounted({ ...single, executedUnitCount: 1 })]).toEqual([false, true]);
});

test("prescriptions of one kind have the numbers of the bill, and what an outside pharmacy still has isn't offered", () => {
  const { westernPrescription, chinesePrescription, airPharmacy, treatment, delivery, decoction } =
    ChargeSourceFormType;
  const form = (sourceFormType: ChargeSourceFormType, members = {}, status = ChargeFormItemStatus.charged) => ({
    sourceFormType,
    ...members,
    chargeFormItems: [{ status }],
  });
  // Deserialized, because refundSections relies on getters and compareKey of the form class.
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, {
    chargeForms: [
      form(chinesePrescription, { id: "herbs" }),
      form(decoction, { processInfo: { chargeFormId: "herbs" } }),
      form(westernPrescription, {}, ChargeFormItemStatus.chargeBack),
      form(westernPrescription),
      form(airPharmacy, { isCanBeRefund: 0 }),
      form(airPharmacy, { isCanBeRefund: 1 }),
      form(treatment),
      form(delivery),
    ],
  });
  // The western prescription that was charged back isn't listed but still takes the first number,
  // hence 二. The decoction is counted with its herbs, treatment and delivery are the two services,
  // and the order with isCanBeRefund 0 appears nowhere.
  expect(refundSections(sheet).map(({ title, forms }) => [title, forms.length])).toEqual([
    ["诊疗项目", 2],
    ["成药处方二", 1],
    ["中药处方", 2],
    ["空中药房", 1],
  ]);
});

test("money from cards, debts and the insurance can't be handed out; that of a closed card can", () => {
  const { payCash, payWechat, payMemberCard, payThirdCardPay, payOwe, payHealthCard } = PayMethod;
  const modes = [payCash, payWechat, payMemberCard, payOwe].map((type) => ({ type, name: `${type}` }));
  const methods = refundMethodsOf(
    [
      { payMode: payWechat, amount: 30 },
      { payMode: payMemberCard, amount: 50, isCanRefund: 1 },
      { payMode: payThirdCardPay, amount: 20, isCanRefund: 0, thirdPartyPayCardId: "card" },
      { payMode: payOwe, amount: 5, isCanRefund: 1 },
      { payMode: payHealthCard, amount: 9, isCanRefund: 1 },
      { payMode: payCash, amount: 0, isCanRefund: 0 },
    ].map((payment) => Object.assign(Object.create(null), payment)),
    modes,
  );
  // WeChat and cash both offer the same 50: 30 paid by WeChat plus 20 from the closed card. Cash
  // offers it although nothing was paid in cash. The debt and the member card keep their own
  // amounts.
  expect(
    methods.map(({ method, availableBalance, disabledReason }) => [method, availableBalance, !!disabledReason]),
  ).toEqual([
    [payOwe, 5, false],
    [payMemberCard, 50, false],
    [payThirdCardPay, 20, true],
    [payHealthCard, 9, true],
    [payWechat, 50, false],
    [payCash, 50, false],
  ]);
});

test("money that came in by WeChat goes back by WeChat, and nobody else gets it", () => {
  const { payCash, payWechat } = PayMethod;
  const modes = [payCash, payWechat].map((type) => ({ type, name: `${type}` }));
  const payments = [
    { payMode: payCash, amount: 20 },
    { payMode: payWechat, amount: 30 },
  ].map((payment) => Object.assign(Object.create(null), payment));
  const online = { payMode: payWechat, amount: 30, thirdPartyPayTransactionId: "outside" };
  const transactions = [
    { ...online, id: "a", isRefunded: 0 },
    { ...online, id: "b", isRefunded: 1 },
  ];
  // With an outside transaction behind it, the WeChat payment isn't added to cash, which stays at
  // 20. Transaction b is already refunded, so its id is left out.
  expect(refundMethodsOf(payments, modes, transactions)).toEqual([
    { method: payWechat, title: `${payWechat}`, availableBalance: 30, transactionIds: ["a"] },
    { method: payCash, title: `${payCash}`, availableBalance: 20 },
  ]);
});

test("without a summary, the paid amounts are calculated from the payments", () => {
  const { payCash, payMemberCard } = PayMethod;
  const chargeTransactions = [
    { id: "a", payMode: payCash, amount: 20, refundedAmount: 5 },
    { id: "b", payMode: payMemberCard, amount: 30 },
    { id: "c", payMode: payCash, amount: 10, refundedAmount: 0 },
    { id: "d", payMode: payCash, amount: -5 },
  ];
  // Cash is (20 - 5) + (10 - 0) = 25. The negative transaction d is neither subtracted again nor
  // listed.
  expect(paymentsOf({ chargeTransactions })).toMatchObject([
    { payMode: payCash, amount: 25, transactionIds: ["a", "c"] },
    { payMode: payMemberCard, amount: 30, transactionIds: ["b"] },
  ]);
});

test("a line that a card has paid for comes back by its deductions", () => {
  const item = Object.assign(new ChargeFormItem(), {
    id: "line",
    name: "针刺治疗",
    status: ChargeFormItemStatus.charged,
    unitCount: 2,
    isShowDeductTag: true,
    canRefundUnitCount: 0,
    canRefundDoseCount: 1,
    canRefundDeductCount: 2,
  });
  // With isShowDeductTag the limit is canRefundDeductCount, so 2 can go back although
  // canRefundUnitCount is 0.
  expect([item.canRefund, guessRefundUnitCount(item)]).toEqual([true, 2]);
  const [form] = formsToRefund([item], new Map([[item, 2]]));
  // No unit is left that was paid with money, so all count as deductions: max(0, 2 - 0) = 2.
  expect(form!.chargeFormItems).toMatchObject([{ name: "针刺治疗", unitCount: 2, deductTotalCount: 2 }]);
});

test("nothing else goes back before what the insurance has paid by phone", () => {
  const { payCash, payHealthCard } = PayMethod;
  const usable = (amount: number) =>
    refundMethodsOf(
      [
        { payMode: payCash, amount: 30 },
        { payMode: payHealthCard, amount, chargePayTransactionId: "by phone" },
      ].map((payment) => Object.assign(Object.create(null), payment)),
      [{ type: payCash, name: "现金" }],
    ).filter(({ disabledReason }) => disabledReason === undefined).length;
  // With 9 from the insurance still to go back, cash is blocked too and no method is usable; with
  // 0, one is.
  expect([usable(9), usable(0)]).toEqual([0, 1]);
});
