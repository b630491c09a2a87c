/*
 * Opens the search page in a browser as it is after a scan, with the text already given, and
 * counts whether a sheet is opened from it. The agent's reply is mocked, so the number of names
 * alone decides the outcome.
 */
import { drawNavigator } from "@testing/draw-navigator";
import { afterEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { PharmacyDataAgent } from "../data/pharmacy-data-agent";
import { GetDrugInvoiceListRsp } from "../data/pharmacy-replies";
import { PharmacyPatientSearchPage } from "./pharmacy-patient-search-page";

afterEach(() => vi.restoreAllMocks());

test.each([
  ["opens the only sheet", ["张伟"], 1],
  ["lists several", ["张伟", "张薇"], 0],
])("a receipt that was scanned %s", async (_what, names, opened) => {
  const result = names.map((name, id) => ({ id: String(id), patient: { name } }));
  const reply = JsonMapper.deserialize(GetDrugInvoiceListRsp, { result, totalCount: result.length });
  vi.spyOn(PharmacyDataAgent, "getDispensingList").mockResolvedValue(reply);
  drawNavigator();
  void KIVNavigator.navigateToPage(<PharmacyPatientSearchPage searchContent="2026" />);
  // Set up after the search page was opened, so that call isn't counted. The mock also keeps the
  // sheet's page from being opened.
  const open = vi.spyOn(KIVNavigator, "navigateToPage").mockResolvedValue(undefined);
  await expect.element(page.getByText("张伟")).toBeVisible();
  expect(open).toHaveBeenCalledTimes(opened);
});
