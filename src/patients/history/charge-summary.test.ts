/*
 * Checks the text that the summary of a bill shows after its sums have been filled in from the
 * payments.
 */
import { renderToStaticMarkup } from "react-dom/server";
import { expect, test } from "vitest";
import { PayMethod } from "@/charge/data/charge-codes";
import { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { fillSums } from "@/charge/data/sheet-sums";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChargeInvoiceSummaryInfoDialog } from "./charge-invoice-summary-info-dialog";

test("a patient's history doesn't call a debt received", () => {
  const chargeData = JsonMapper.deserialize(ChargeInvoiceDetailData, {
    statusName: "已收费",
    chargeSheetSummary: { receivedFee: 58 },
    chargeTransactions: [
      { payMode: 1, amount: 20 },
      { payMode: PayMethod.payOwe, amount: 38 },
    ],
  });
  // Finds the debt of 38 among the payments, so that 58 - 38 = 20 remains as received.
  fillSums(chargeData);
  // The first 欠费 is the status, shown although `statusName` was given as 已收费; the second is the
  // title of the row with the debt.
  expect(renderToStaticMarkup(ChargeInvoiceSummaryInfoDialog({ chargeData }))).toMatch(
    /欠费.*已收.*¥20\.00.*欠费.*¥38\.00/,
  );
});
