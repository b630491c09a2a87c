/*
 * Tests the two blocs behind the portions panel, one for refunds and one for choosing what goes
 * into a parcel, without drawing anything. Requests are made on the bloc, and its state, the
 * toasts, the questions and the calls of KIVNavigator.pop show the outcome. Some tests load sheets
 * through PharmacyDataAgent and change them there, so later steps rely on what earlier ones did;
 * others build a small sheet by hand.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { KIVApiError } from "@/net/api-errors";
import type { DispensingForm } from "../data/dispensing-form";
import { formsToSend } from "../data/dispensing-requests";
import { DispensingSheet } from "../data/dispensing-sheet";
import { DispensingStatus } from "../data/pharmacy-codes";
import { PharmacyDataAgent } from "../data/pharmacy-data-agent";
import { DrugRefundBloc } from "./drug-refund-bloc";
import type { Portion } from "./portions";
import type { PortionsBloc } from "./portions-bloc";
import { SelectDrugDeliveryItemsDialogBloc } from "./select-drug-delivery-items-dialog";

/**
 * The factories of vi.mock run before the module's other code, so the functions they use have to
 * be created by vi.hoisted.
 */
const { toast, asked } = vi.hoisted(() => ({ toast: vi.fn(async () => true), asked: vi.fn() }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
// The mock replaces the whole module, so the real DialogIndex is passed through for code that
// compares answers with it.
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  DialogIndex: (await vi.importActual<any>("@/base-ui/dialog/dialog-buttons")).DialogIndex,
  showQueryDialog: asked,
}));

failOnLeaks();
/**
 * Kept outside the tests so that afterEach can dispose of it. A test that creates a second bloc
 * has to dispose of the first one itself.
 */
let bloc: PortionsBloc;
/**
 * Does nothing but record calls. The value passed to pop is the answer that the dialog would give.
 */
const pop = vi.spyOn(KIVNavigator, "pop").mockReturnValue();

beforeEach(async () => {
  resetHost();
  vi.clearAllMocks();
  // Questions are answered with yes unless a test queues another answer.
  asked.mockResolvedValue(DialogIndex.positive);
  await signInAs("pharmacist");
});
afterEach(async () => {
  bloc.dispose();
  await signOut();
});

/**
 * Searches by keyword and then loads the full sheet of the hit at the given place. Each call gives
 * the current state, so it also shows what a refund or dispensing has changed.
 */
async function sheetOf(keyword: string, place = 0): Promise<DispensingSheet> {
  const { result } = await PharmacyDataAgent.getDispensingList({ keyword });
  return PharmacyDataAgent.getDispensingSheet(result![place]!.id!);
}
const portions = () => bloc.currentState.portions;
const named = (name: string) => portions().find(({ item }) => item.name === name)!.item;
/**
 * Writes each portion as its count and its highest count, so 4 chosen out of 10 reads 4/10 after
 * the name.
 */
const amounts = (isIn: (portion: Portion) => boolean = () => true) =>
  portions()
    .filter(isIn)
    .map(({ item, count, most }) => `${item.name} ${count}/${most}`);
const told = (text: string) => vi.waitFor(() => expect(toast.mock.lastCall).toEqual([text, expect.anything()]));

test("a patient can't return more than he still has, and is told what else has to be returned", async () => {
  const sheet = await sheetOf("李婉清");
  // A product status of 0 is what brings up the note that the tablets are out of use.
  sheet.dispensingForms![0]!.dispensingFormItems![0]!.productInfo!.status = 0;
  bloc = new DrugRefundBloc({ invoiceDetail: sheet });
  expect(amounts()).toEqual(["阿奇霉素片 1/1", "板蓝根颗粒 10/10"]);
  // Nothing is chosen yet in a refund, so confirming only asks for a selection.
  bloc.requestConfirm();
  await told("请选择退药项目");

  const granules = named("板蓝根颗粒");
  bloc.requestSelect([granules, named("阿奇霉素片")], true);
  // NaN stands for a field without a number. The bloc turns it into 0, and confirming then names
  // the line that needs a quantity.
  bloc.requestUpdateCount([granules], Number.NaN);
  bloc.requestConfirm();
  await told("请输入板蓝根颗粒退药数量");
  bloc.requestUpdateCount([granules], 4);
  // The first question is declined, so the dialog must stay open although its input is complete.
  asked.mockResolvedValueOnce(DialogIndex.negative);
  const check = vi.spyOn(PharmacyDataAgent, "checkRefund");
  // The granules are returned only in part, 4 of 10, and the check names them as a line that has
  // to come back completely. That becomes the first line of the notes.
  check.mockResolvedValueOnce({ preCheckItems: [{ name: "板蓝根颗粒" }] });
  bloc.requestConfirm();
  const notes = "医保结算的项目需要全部退回，还有板蓝根颗粒未退\n阿奇霉素片已停用";
  await vi.waitFor(() => expect(asked).toHaveBeenCalledWith("确定退药吗？", notes, "退药"));
  expect(pop).not.toHaveBeenCalled();

  // the clinic's insurance has no such rule
  check.mockRejectedValueOnce(new KIVApiError(404, "", {}, "", "POST"));
  bloc.requestConfirm();
  await vi.waitFor(() => expect(pop).toHaveBeenCalledWith(true));
  // the page's own record isn't changed
  expect(sheet.dispensingForms![0]!.dispensingFormItems![0]!.checked__).toBeUndefined();
  bloc.dispose();
  // The tablets came back completely and are gone from the list, and of the granules 10 - 4 = 6
  // are left. As the whole sheet belongs together, the request to untick them is ignored.
  bloc = new DrugRefundBloc({ invoiceDetail: await sheetOf("李婉清"), isWholeSheetOperateEnabled: true });
  bloc.requestSelect([named("板蓝根颗粒")], false);
  expect([amounts(), amounts(({ isChosen }) => isChosen)]).toEqual([["板蓝根颗粒 6/6"], ["板蓝根颗粒 6/6"]]);

  // the result is unknown, so the sheet is loaded again
  vi.spyOn(PharmacyDataAgent, "refundMedicine").mockRejectedValueOnce(new Error("offline"));
  // A failed refund closes the dialog with false instead of leaving it open.
  bloc.requestConfirm();
  await vi.waitFor(() => expect(pop).toHaveBeenLastCalledWith(false));
});

const { waiting, dispensed, unDispensed, sectional } = DispensingStatus;
const boxes = { unit: "盒", productInfo: { name: "阿司匹林肠溶片", status: 1 } };
/**
 * The members are spread last, so they can add to the sheet or replace its id and forms.
 */
const sheetWith = (lines: object[], members: object = {}) =>
  JsonMapper.deserialize(DispensingSheet, {
    id: "sheet",
    dispensingForms: [{ dispensingFormItems: lines }],
    ...members,
  });

// The last number of each case is the highest count that can be returned: all 10; 10 - 4 = 6 where
// 4 are still to be dispensed; and 10 - 3 = 7 where another line records 3 as returned. That other
// line must not appear as a portion of its own.
test.each([
  ["was dispensed", [{ id: "a", status: dispensed, unitCount: 10 }], 10],
  ["was dispensed in part", [{ id: "a", status: sectional, unitCount: 10, remainingUnitCount: 4 }], 6],
  [
    "came back in part",
    [
      { id: "a", status: dispensed, unitCount: 10 },
      { id: "b", associateFormItemId: "a", status: unDispensed, unitCount: 3 },
    ],
    7,
  ],
])("without a log the lines tell what can come back of one that %s", (_what, lines, most) => {
  bloc = new DrugRefundBloc({ invoiceDetail: sheetWith(lines.map((line) => ({ ...boxes, ...line }))) });
  expect(portions().map((portion) => portion.most)).toEqual([most]);
});

test("goods whose stock is kept by batch are counted on the batch, and only in whole boxes", async () => {
  const productInfo = { ...boxes.productInfo, lockBatchOps: 1, availablePackageCount: 9 };
  const line = { ...boxes, productInfo, id: "a", status: waiting, unitCount: 5 };
  const batches = { dispensingFormItemBatches: [{ batchId: "batch", unitCount: 5 }] };
  // The line is marked with checked__ and the test never calls requestSelect, so confirming goes
  // straight on to the quantity.
  bloc = new SelectDrugDeliveryItemsDialogBloc({
    dispenseDetail: sheetWith([{ ...line, ...batches, checked__: true }]),
  });
  const [{ item }] = portions() as [Portion];
  // Half a box is below the highest count of 5, so the bloc keeps it. It is refused only on
  // confirming, and the dialog stays open for another number.
  bloc.requestUpdateCount([item], 2.5);
  bloc.requestConfirm();
  await told("阿司匹林肠溶片只能按最小单位的整数倍发药");
  bloc.requestUpdateCount([item], 2);
  bloc.requestConfirm();
  await vi.waitFor(() => expect(pop).toHaveBeenCalled());
  // The line keeps its full count of 5, and the 2 boxes chosen are written on the batch.
  const [form] = formsToSend(pop.mock.lastCall![0] as DispensingForm[]);
  expect(form!.dispensingFormItems).toMatchObject([
    { unitCount: 5, __goodsBatchInfo: { batchId: "batch", __unitCount: 2 } },
  ]);
});

test("herbs go into a parcel, and come back, by the dose", async () => {
  const sheet = await sheetOf("吴桂芳");
  bloc = new SelectDrugDeliveryItemsDialogBloc({ dispenseDetail: sheet });
  const herbs = portions().map(({ item }) => item);
  // One request sets 5 doses for all herbs of the prescription.
  bloc.requestUpdateCount(herbs, 5);
  bloc.requestConfirm();
  await vi.waitFor(() => expect(pop).toHaveBeenCalled());
  const dispensingForms = formsToSend(pop.mock.lastCall![0] as DispensingForm[]);
  // The parcel is really dispensed through the agent, because the refund below needs a sheet on
  // which 5 doses have been handed out.
  await PharmacyDataAgent.dispenseMedicine(sheet.id!, { dispensingForms, dispensedByIds: [] });
  bloc.dispose();

  bloc = new DrugRefundBloc({ invoiceDetail: await sheetOf("吴桂芳") });
  // The set reduces equal texts to one, so this holds only if every herb can be returned with
  // exactly 5 doses.
  expect(new Set(portions().map(({ count, most }) => `${count}/${most}`))).toEqual(new Set(["5/5"]));
  bloc.requestSelect(
    portions().map(({ item }) => item),
    true,
  );
  const check = vi.spyOn(PharmacyDataAgent, "checkRefund");
  bloc.requestConfirm();
  await told("退药成功");
  // For herbs the request has to carry the doses in doseCount as well as in unitCount.
  expect(check.mock.lastCall![1][0]).toMatchObject({ doseCount: 5, unitCount: 5 });
  const [form] = (await sheetOf("吴桂芳")).dispensingForms!;
  // The sheet is loaded again to see that the returned line was recorded with its doses.
  expect(form!.dispensingFormItems!.filter(({ isUnDispensed }) => isUnDispensed)[0]!.doseCount).toBe(5);
});
