/*
 * Takes one charge sheet through its life as a signed-in cashier: it is found, priced, turned into
 * requests and paid. The steps share and change one sheet object, so their order matters: the
 * request checks rely on the adjustment of -10.7 that the last calculation left there.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { add } from "@/data/goods/quantities";
import { calculatingPrice, syncChargeInvoiceDetail } from "../utils/sheet-calculation";
import { ChargeAgent } from "./charge-agent";
import { ChargeFormItemStatus, PayMethod } from "./charge-codes";
import type { ChargeInvoiceDetailData } from "./charge-records";
import { sheetToCalculate, sheetToPay, sheetToPreview, sheetToPush, sheetToSave } from "./charge-requests";
import { CombinedPayItem } from "./payment/combined-pay-item";

beforeEach(async () => {
  resetHost();
  await signInAs("cashier");
});
afterEach(() => signOut());

const billOf = async (keyword: string): Promise<ChargeInvoiceDetailData> => {
  const { result } = await ChargeAgent.getChargeInvoiceList({ keyword });
  return ChargeAgent.getChargeInvoiceDetail(result![0]!.id!);
};
const linesOf = (sheet: Pick<ChargeInvoiceDetailData, "chargeForms">) =>
  sheet.chargeForms!.flatMap((form) => form.chargeFormItems!);
/**
 * The result is merged into the sheet passed in, so each call starts from the state the previous
 * one left.
 */
const calculate = async (sheet: ChargeInvoiceDetailData) => {
  syncChargeInvoiceDetail(sheet, await calculatingPrice(sheet));
  return sheet.chargeSheetSummary!;
};

test("lines that the cashier has left out aren't charged, and the agreed price is", async () => {
  const sheet = await billOf("王小满");
  const left = linesOf(sheet).find(({ name }) => name === "雾化吸入")!;
  left.checked = false;
  expect(await calculate(sheet)).toMatchObject({ needPayFee: 180.7 });
  // the total has changed since the price was agreed, but the price still applies
  sheet.chargeSheetSummary!.expectedTotalPrice__ = 300;
  left.checked = true;
  // Both adjustments reveal the calculated total: 300 + 12.7 = 312.7 with the line, and 170 + 10.7
  // = 180.7 without it, as first priced.
  expect(await calculate(sheet)).toMatchObject({ needPayFee: 300, draftAdjustmentFee: -12.7 });
  left.checked = false;
  sheet.chargeSheetSummary!.expectedTotalPrice__ = 170;
  expect(await calculate(sheet)).toMatchObject({ needPayFee: 170, draftAdjustmentFee: -10.7 });

  const chosen = linesOf(sheet).length - 1;
  for (const toRequest of [sheetToCalculate, sheetToPreview, sheetToPay]) {
    // JSON drops undefined members, so the checks below see what would really be sent.
    const request = JSON.parse(JSON.stringify(toRequest(sheet)));
    expect(linesOf(request)).toHaveLength(chosen);
    expect(request.promotions).toHaveLength(sheet.promotions!.length);
    expect(request).toMatchObject({ expectedAdjustmentFee: -10.7 });
    expect(linesOf(request).some((line) => "checked" in line)).toBe(false);
  }
  expect(linesOf(sheetToSave(sheet) as ChargeInvoiceDetailData)).toHaveLength(chosen + 1);
  // The calculated total is 170 + 10.7 = 180.7, so a price of 165 needs an adjustment of 165 -
  // 180.7 = -15.7.
  expect(sheetToPush(sheet, 170, 165)).toMatchObject({ expectedAdjustmentFee: -15.7, receivableFee: 165 });

  const combinedPayItems = [new CombinedPayItem(PayMethod.payCash, undefined, 170)];
  await ChargeAgent.putChargeInvoicePaid({ sheet, combinedPayItems, receivableFee: 170 });
  const paid = await ChargeAgent.getChargeInvoiceDetail(sheet.id!);
  expect(add(...paid.chargeTransactions!.map(({ amount }) => amount))).toBe(170);
  const { chargeBack } = ChargeFormItemStatus;
  // For arrays, `toMatchObject` compares the length too, so no other line may have this status.
  expect(linesOf(paid).filter(({ status }) => status === chargeBack)).toMatchObject([{ name: "雾化吸入" }]);
});
