/*
 * Checks which query the URL of a sheet gets: open sales go to the page for sales, by draft id or
 * by sheet id, and the others go to the page of a charge sheet.
 */
import { expect, test } from "vitest";
import { ChargeInvoiceType, ChargeStatus } from "../data/charge-codes";
import { chargeSheetUrl, type SheetToOpen } from "./charge-kiv-url-utils";

const { retail, therapy, outpatient } = ChargeInvoiceType;
const { unCharged, partCharged, charged, draft } = ChargeStatus;

test.each<[SheetToOpen, string]>([
  [{ type: outpatient, status: unCharged }, "chargeId=1"],
  [{ type: retail, status: unCharged }, "directCharge=true&networkDraftChargeId=1"],
  [{ type: therapy, status: unCharged }, "directCharge=true&networkDraftChargeId=1"],
  [{ type: retail, status: unCharged, isClosed: true }, "chargeId=1"],
  [{ type: retail, status: partCharged }, "chargeId=1"],
  [{ type: retail, status: charged, localDraftId: "a" }, "chargeId=1"],
  [{ id: undefined, status: draft, localDraftId: "a" }, "directCharge=true&localDraftId=a"],
])("where a cashier works on a sheet: %o", (sheet, query) => {
  // The spread comes last, so the row with `id: undefined` replaces the default "1" and stands for
  // a sale that exists only on this device.
  expect(chargeSheetUrl({ id: "1", ...sheet })).toBe(`kiv://charge/sheet?${query}`);
});
