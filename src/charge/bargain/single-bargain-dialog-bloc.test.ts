/*
 * Tests bargaining on one patient's sheet, from opening the bloc to saving. Before each test the
 * sheet is fetched, and the setup waits for the employee's rights and the first calculation.
 * Calculated prices arrive later and are written onto the same objects, so the tests send a
 * request and then wait until a line or the summary shows the result.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { subtract } from "@/data/goods/quantities";
import { ChargeAgent } from "../data/charge-agent";
import { ChargeListViewTabId } from "../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import { calculateGrossProfitRate } from "./bargain-wishes";
import { SingleBargainDialogBloc } from "./single-bargain-dialog-bloc";

failOnLeaks();

let bloc: SingleBargainDialogBloc;
/**
 * The sheet as the page has it, whereas `sheet` is the bloc's copy. Requests must name lines and
 * forms of the copy.
 */
let opened: ChargeInvoiceDetailData;
let sheet: ChargeInvoiceDetailData;
/**
 * The flag is also false before any calculation has begun, so this only means something once one
 * has started.
 */
const calculated = () => vi.waitFor(() => expect(bloc.currentState.calculating).toBe(false));

beforeEach(async () => {
  resetHost();
  await signInAs("cashier");
  const { result = [] } = (await ChargeAgent.getChargeInvoiceList({ tab: ChargeListViewTabId.tabNormal }))!;
  const { id } = result.find(({ patient }) => patient?.name === "何美玲")!;
  opened = (await ChargeAgent.getChargeInvoiceDetail(id!))!;
  bloc = new SingleBargainDialogBloc(opened);
  // The bloc sets the rights after it has started the first calculation, so the next wait can't
  // end too early.
  await vi.waitFor(() => expect(bloc.currentState.bargainer).toBeDefined());
  await calculated();
  sheet = bloc.currentState.detailData;
});
afterEach(async () => {
  bloc.dispose();
  vi.restoreAllMocks();
  await signOut();
});

test("the last price request for a line applies, a total is added to it, the page's sheet is unchanged", async () => {
  const line = sheet.chargeForms![0]!.chargeFormItems![0]!;
  const regular = line.totalPrice!;
  // A function, because waitFor has to read the amount afresh on each attempt.
  const due = () => sheet.chargeSheetSummary!.needPayFee!;

  bloc.requestChangeItemTotalPrice(line, 5);
  await vi.waitFor(() => expect(line.totalPrice).toBe(5));
  // Replaces the total of 5 that was requested before, so the line ends at 6.
  bloc.requestChangeItemUnitPrice(line, 6);
  await vi.waitFor(() => expect(line.totalPrice).toBe(6));
  expect(line.expectedTotalPrice).toBeUndefined();

  bloc.requestUpdateTotalPrice(300);
  await vi.waitFor(() => expect(due()).toBe(300));
  expect(line.totalPrice).toBe(6);

  // Only records the closing; afterEach restores the real method.
  const close = vi.spyOn(KIVNavigator, "pop").mockImplementation(() => {});
  await bloc.requestSave();
  expect(close).toHaveBeenCalledWith({
    chargeSheet: sheet,
    itemUnitPriceChanged: true,
    itemTotalPriceChanged: true,
    totalPriceChanged: true,
  });
  // All requests went to the copy, so the page's line still has the price from the start.
  expect(opened.chargeForms![0]!.chargeFormItems![0]!.totalPrice).toBe(regular);
});

test("a formula gets a price of its own", async () => {
  const form = sheet.chargeForms!.find(({ isChinesePrescription }) => isChinesePrescription)!;
  const before = form.totalPrice!;
  const total = sheet.chargeSheetSummary!.totalFee!;
  // Taking 10 off the formula has to take exactly 10 off the total of the sheet.
  bloc.requestUpdateChargeFormPrice(form, before - 10);
  await vi.waitFor(() => expect(sheet.chargeSheetSummary!.totalFee).toBe(subtract(total, 10)));
});

test("without a bargained total, the sheet costs what its lines cost by now", async () => {
  const { needPayFee: regular } = sheet.chargeSheetSummary!;
  bloc.requestUpdateTotalPrice(1);
  await vi.waitFor(() => expect(sheet.chargeSheetSummary!.needPayFee).toBe(1));
  const needles = sheet.chargeForms!.flatMap((form) => form.chargeFormItems!).find(({ name }) => name === "针刺治疗")!;
  // the reduction would be more than the sheet costs now
  bloc.requestChangeItemTotalPrice(needles, 300);
  await vi.waitFor(() => expect(bloc.currentState.calculateFailed).toBeDefined());
  // After the failure, the bloc gives up the bargained total and calculates anew, which clears the
  // error.
  bloc.requestBargainReduction();
  await vi.waitFor(() => expect(bloc.currentState.calculateFailed).toBeUndefined());
  // The lower price of the treatment is kept although the total of 1 is gone, so the sheet costs
  // over 50 less than at first.
  expect(sheet.chargeSheetSummary!.needPayFee).toBeLessThan(regular! - 50);
});

test("nobody saves prices that the service hasn't accepted", async () => {
  const close = vi.spyOn(KIVNavigator, "pop").mockImplementation(() => {});
  // Rejects until it is restored, so the calculation that saving repeats fails as well.
  const calculate = vi.spyOn(ChargeAgent, "postChargeInvoiceCalculate").mockRejectedValue(new Error("no network"));
  bloc.requestUpdateTotalPrice(300);
  await vi.waitFor(() => expect(bloc.currentState.calculateFailed).toBeDefined());
  await bloc.requestSave();
  expect(close).not.toHaveBeenCalled();

  calculate.mockRestore();
  // Saving calculates again by itself, and the 300 requested earlier applies without being
  // requested anew.
  await bloc.requestSave();
  expect(close).toHaveBeenCalledOnce();
  expect(sheet.chargeSheetSummary!.needPayFee).toBe(300);
});

// For 3 earned at a cost of 1, 2 / 3 * 100 is 66.666…, rounded to 66.67. A missing revenue or cost
// counts as 0, which gives 0 in the third row and 100 in the last.
test.each([
  [100, 87.5, 12.5],
  [3, 1, 66.67],
  [undefined, 1, 0],
  [50, 50, 0],
  [50, undefined, 100],
])("of %s earned with a cost of %s, %s %% are profit", (revenue, cost, rate) => {
  expect(calculateGrossProfitRate(revenue, cost)).toBe(rate);
});
