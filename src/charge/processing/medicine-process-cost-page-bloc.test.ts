/*
 * Runs the processing bloc against the test host with a real sheet from the charge list, and
 * checks pricing, saving and the description of herbs. Each test gets a freshly loaded sheet and a
 * bloc on it. The bloc loads and calculates asynchronously, so the tests wait for a fee before
 * they change anything through it.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ChargeAgent } from "../data/charge-agent";
import { ChargeListViewTabId } from "../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import { MedicineProcessCostPageBloc } from "./medicine-process-cost-page-bloc";
import { describeHerbs, herbsOf, processInfoOf } from "./processing-choices";

failOnLeaks();

let bloc: MedicineProcessCostPageBloc;
let opened: ChargeInvoiceDetailData;
const [decocting, pills] = [1, 2];

beforeEach(async () => {
  resetHost();
  await signInAs("cashier");
  const { result = [] } = (await ChargeAgent.getChargeInvoiceList({ tab: ChargeListViewTabId.tabNormal }))!;
  const { id } = result.find(({ patient }) => patient?.name === "何美玲")!;
  // This stays the reference for what the bloc must leave untouched, since the bloc edits a copy.
  opened = await ChargeAgent.getChargeInvoiceDetail(id!);
  bloc = new MedicineProcessCostPageBloc(opened);
});
afterEach(async () => {
  bloc.dispose();
  vi.restoreAllMocks();
  await signOut();
});

/**
 * Reads `currentState` anew on each call, so that `waitFor` notices a fee that arrives later.
 */
const fee = () => bloc.currentState.feeOf(herbsOf(bloc.currentState.chargeData)[0]!);

test("the clinic's first way is proposed and priced; another one ends what was bargained over the fee", async () => {
  // A positive fee shows that the rules are loaded and the first calculation has been answered.
  await vi.waitFor(() => expect(fee()).toBeGreaterThan(0));
  const { chargeData } = bloc.currentState;
  const [herbs] = herbsOf(chargeData);
  const info = processInfoOf(chargeData, herbs!);
  expect(info).toMatchObject({ type: decocting, subType: 1, name: "机器煎药", checked: true });

  bloc.requestUpdateProcess(herbs!, { processBagUnitCount: 2, totalProcessCount: 14 });
  await vi.waitFor(() => expect(fee()).toBe(14));
  // The sheet is changed in place, so this line object stays valid for the checks below.
  const [line] = chargeData.chargeForms!.find(({ isDecoction }) => isDecoction)!.chargeFormItems!;
  line!.expectedTotalPrice = 5;
  bloc.requestUpdateProcess(herbs!, { processRemark: "少放糖" });
  await vi.waitFor(() => expect(info.processRemark).toBe("少放糖"));
  // A remark isn't among the priced members, so the bargained 5 survives it.
  expect(line!.expectedTotalPrice).toBe(5);
  bloc.requestUpdateProcessType(herbs!, pills);
  await vi.waitFor(() => expect(line!.expectedTotalPrice).toBeUndefined());
  expect(info).toMatchObject({ type: pills, subType: 1, name: "水丸" });
  // The processing form was added to the copy, not to the opened sheet.
  expect(opened.chargeForms!.some(({ isDecoction }) => isDecoction)).toBe(false);
});

test("what is missing keeps the page open, and what is left out isn't charged", async () => {
  await vi.waitFor(() => expect(fee()).toBeGreaterThan(0));
  const close = vi.spyOn(KIVNavigator, "pop").mockImplementation(() => {});
  const [herbs] = herbsOf(bloc.currentState.chargeData);
  // An emptied bag count is kept as undefined, which the check on saving reports as missing.
  bloc.requestUpdateProcess(herbs!, { processBagUnitCount: undefined });
  await bloc.requestSave();
  expect(close).not.toHaveBeenCalled();

  bloc.requestUpdateProcess(herbs!, { checked: false });
  await bloc.requestSave();
  // The result is the argument of the last `pop`. The unticked processing form is filtered out,
  // which leaves the ids of the opened sheet.
  const [{ chargeForms }] = close.mock.lastCall as unknown as [ChargeInvoiceDetailData];
  expect(chargeForms!.map(({ id }) => id)).toEqual(opened.chargeForms!.map(({ id }) => id));
});

test("herbs that the patient doesn't take aren't described", () => {
  const [herbs] = herbsOf(opened);
  expect(describeHerbs(herbs!)).toBe("共7剂，1剂8味/86g");
  const [first] = herbs!.chargeFormItems!;
  first!.checked = false;
  // Unticking the first herb lowers the count from 8 to 7 and takes its weight off the 86 g.
  expect(describeHerbs(herbs!)).toBe(`共7剂，1剂7味/${86 - first!.unitCount!}g`);
});
