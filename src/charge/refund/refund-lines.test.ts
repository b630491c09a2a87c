import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChargeFormItemStatus, ChargeSourceFormType, PayMethod } from "../data/charge-codes";
import { ChargeInvoiceDetailData } from "../data/charge-records";
import { guessRefundUnitCount, refundSections } from "./refund-lines";
import { refundMethodsOf } from "./refund-methods";

test("what was carried out isn't proposed for a refund", () => {
  const guess = (canRefundUnitCount: number, executedUnitCount?: number) =>
    guessRefundUnitCount({ unitCount: 10, canRefundUnitCount, ...(executedUnitCount && { executedUnitCount }) });
  expect([guess(10, 3), guess(5, 3), guess(10, 12), guess(4)]).toEqual([7, 5, 0, 4]);
});

test("prescriptions of one kind are numbered, and what an outside pharmacy still has isn't offered", () => {
  const { westernPrescription, chinesePrescription, airPharmacy, treatment, delivery } = ChargeSourceFormType;
  const form = (sourceFormType: ChargeSourceFormType, members = {}, status = ChargeFormItemStatus.charged) => ({
    ...{ sourceFormType, ...members },
    chargeFormItems: [{ status }],
  });
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, {
    chargeForms: [
      form(chinesePrescription),
      form(westernPrescription, {}, ChargeFormItemStatus.chargeBack),
      form(westernPrescription),
      form(airPharmacy, { isCanBeRefund: 0 }),
      form(airPharmacy, { isCanBeRefund: 1 }),
      form(treatment),
      form(delivery),
    ],
  });
  expect(refundSections(sheet).map(({ title, forms }) => [title, forms.length])).toEqual([
    ["诊疗项目", 2],
    ["成药处方一", 1],
    ["中药处方", 1],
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
  expect(
    methods.map(({ method, availableBalance, disabledReason }) => [method, availableBalance, !!disabledReason]),
  ).toEqual([
    [payMemberCard, 50, false],
    [payThirdCardPay, 20, true],
    [payOwe, 5, false],
    [payHealthCard, 9, true],
    [payWechat, 50, false],
    [payCash, 50, false],
  ]);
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
  expect([usable(9), usable(0)]).toEqual([0, 1]);
});
