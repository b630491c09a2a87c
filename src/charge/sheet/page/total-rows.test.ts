/*
 * Checks which rows follow the total of a sheet, and the note about money still to be returned.
 * The cases share a total of 30 and differ in status and in the sums of the summary.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChargeStatus } from "../../data/charge-codes";
import { ChargeInvoiceDetailData } from "../../data/charge-records";
import { owedRefundText, totalRows } from "./total-rows";

const { unCharged, charged, partRefunded, refunded, partCharged } = ChargeStatus;

// In the third case 30 is claimed and 20 settled, so 10 of the 40 refunded belong to the present
// price. In the fourth, 38 came back for a price of 30, so the extra 8 appears as 议价.
test.each([
  ["charged anew after a refund", unCharged, { needPayFee: 30, receivedFee: 0, refundedFee: 30 }, []],
  ["paid again", charged, { needPayFee: 0, receivedFee: 30, refundedFee: 30 }, []],
  ["refunded in part after that", partRefunded, { needPayFee: 0, receivedFee: 20, refundedFee: 40 }, ["已退-10"]],
  ["returned after it was raised", refunded, { needPayFee: 0, receivedFee: 0, refundedFee: 38 }, ["议价8", "已退-38"]],
  ["returned when only a part was paid", refunded, { needPayFee: 0, refundedFee: 10 }, ["已退-10", "退单-20"]],
  ["paid in part", partCharged, { needPayFee: 18, receivedFee: 12, refundedFee: 30 }, ["已收-12"]],
  ["partly owed", partCharged, { needPayFee: 18, receivedFee: 12, oweFee: 10, refundedFee: 0 }, ["欠费-10", "已收-2"]],
  ["paid in part, and then owed", charged, { needPayFee: 0, receivedFee: 30, oweFee: 18 }, ["已收-12"]],
  ["paid in part since it was read", unCharged, { needPayFee: 18, receivedFee: 12 }, ["已收-12"]],
  ["paid since it was read", unCharged, { needPayFee: 0, receivedFee: 30 }, ["已收-30"]],
  // of two lines at 12 yuan, both paid, one was returned, and the doctor has ordered another one at 6 yuan
  ["returned, and ordered anew", partCharged, { needPayFee: 6, receivedFee: 24, owedRefundFee: 12 }, ["已收-24"]],
])("only refunds of the present price lower the total: %s", (_, status, fees, changes) => {
  const chargeSheetSummary = { totalFee: 30, ...fees };
  const rows = totalRows(JsonMapper.deserialize(ChargeInvoiceDetailData, { status, chargeSheetSummary }));
  // Title and amount are joined into one text, so 已退-10 is a row with the amount -10.
  expect(rows.map(({ title, amount }) => title + amount)).toEqual(["合计30", ...changes]);
});

test("money for returned lines counts as received until the patient has it, and the cashier is told", () => {
  const owing = { chargeSheetSummary: { totalFee: 30, receivedFee: 30, owedRefundFee: 12 }, status: refunded };
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, owing);
  // The 30 received match the total, so no second row appears although 12 are still owed to the
  // patient.
  expect([totalRows(sheet).length, owedRefundText(sheet)]).toEqual([1, "已收款中有12.00元待退给患者"]);
  // The same sheet now has a debt, which changes the wording but not the amount.
  sheet.chargeSheetSummary!.oweFee = 30;
  expect(owedRefundText(sheet)).toBe("有12.00元待退，可冲减欠费");
});
