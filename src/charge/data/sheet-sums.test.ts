/*
 * Checks the sums that `fillSums` adds to a sheet whose summary lacks them. The first case mixes
 * forms, a discount, a debt and cash; the second has a sheet that was paid and refunded twice.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChargeSourceFormType, ChargeStatus, PayMethod } from "./charge-codes";
import { ChargeInvoiceDetailData } from "./charge-records";
import { fillSums } from "./sheet-sums";

test("missing sums are calculated from the sheet", () => {
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, {
    chargeSheetSummary: { needPayFee: 0 },
    chargeForms: [{ totalPrice: 30 }, { totalPrice: 70.5, sourceFormType: ChargeSourceFormType.delivery }],
    promotions: [{ checked: true, discountPrice: -10.5 }],
    chargeTransactions: [
      { payMode: PayMethod.payOwe, amount: 60, refundedAmount: 20 },
      { payMode: PayMethod.payCash, amount: 30, refundedAmount: 5 },
      { payMode: PayMethod.payOwe, amount: -20 },
    ],
  });
  // The total is 30 + 70.5 = 100.5. The debt is 60 - 20 = 40; the entry of -20 isn't positive and
  // so doesn't count as another debt. Only the 5 of the cash payment are a refund.
  fillSums(sheet);
  // of the debt, 20 were repaid, which is no refund
  expect(sheet.chargeSheetSummary).toMatchObject({ totalFee: 100.5, discountFee: -10.5, refundedFee: 5, oweFee: 40 });
  // The fee is the price of the form whose type is delivery, and a debt of 40 is above zero.
  expect(sheet).toMatchObject({ deliveryFee: 70.5, isFromOweList: true });
});

test("what was refunded before a sheet was charged anew isn't part of its present price", () => {
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, {
    status: ChargeStatus.refunded,
    chargeSheetSummary: {},
    chargeTransactions: [
      { amount: 90, refundedAmount: 90 },
      { amount: -90 },
      { amount: 50, refundedAmount: 50 },
      { amount: -50 },
    ],
  });
  // The balance runs 90, 0, 50, 0. The payment of 50 is the last to start from an empty balance,
  // so counting begins there and gives 50 instead of 140.
  fillSums(sheet);
  expect(sheet.chargeSheetSummary!.refundedFee).toBe(50);
});
