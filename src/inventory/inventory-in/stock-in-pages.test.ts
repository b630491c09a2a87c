/*
 * Drives the page blocs for goods coming into stock, from writing and scanning an order to
 * confirming, correcting and returning it, and compares the resulting stock, orders and drafts
 * with what the user was shown. Requests go through the app's agents to a development service
 * whose stores the tests also read and change directly, to play a colleague or a setting. Dialogs,
 * sheets, toasts and the navigator are mocks: a test answers through them and counts their calls.
 * A lost answer is played by letting the real agent method finish and then rejecting. Setup signs
 * in a stock keeper; teardown disposes the blocs and removes the device's drafts, so tests share
 * no state.
 */
import { signIn } from "@service/testing";
import { Properties } from "@service/world/clinic/properties";
import { type GoodsKey, goodsId } from "@service/world/goods/example-goods";
import { type ClinicKey, exampleClinics } from "@service/world/people/example-people";
import { ChainReviews } from "@service/world/stock/chain-reviews";
import { Stock } from "@service/world/stock/stock";
import { StockInDrafts } from "@service/world/stock/stock-in-orders";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { addDays, addYears, subDays } from "date-fns";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { ShowInputDialog } from "@/base-ui/dialog/input-dialog";
import { BarcodeScanner } from "@/base-ui/host-views/barcode-scanner";
import type { Bloc } from "@/bloc/bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { GoodsTypeId, PharmacyType } from "@/data/goods/goods-types";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { InventoryMedicineSearchPage } from "@/inventory/inventory-goods/list/inventory-medicine-search-page";
import { InventoryOutAgent } from "@/inventory/inventory-out/data/inventory-out-agent";
import { InventoryDialog } from "@/inventory/orders/dialogs/inventory-dialog";
import { KIVNetworkError } from "@/net/api-errors";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { type CreateOptions, InventoryInCreatePageBloc } from "./create/inventory-in-create-page-bloc";
import { lineFault } from "./create/submit-order";
import { InventoryInAgent } from "./data/inventory-in-agent";
import { InventoryInDraftManage } from "./data/inventory-in-draft-manage";
import { InventoryInDetailStatus, InventoryInType } from "./data/stock-in-codes";
import { InventoryDraft, InventoryInDraftDetail, InventoryMedicineItem } from "./data/stock-in-drafts";
import { changesOf } from "./detail/draft-lines";
import { InventoryInDetailInvoicePageBloc } from "./detail/inventory-in-detail-invoice-page-bloc";
import { InventoryInMedicineAddEditViewBloc } from "./line-editor/inventory-in-medicine-add-edit-view-bloc";
import {
  InventoryInMedicineEditPage,
  InventoryMedicineEditResult,
} from "./line-editor/inventory-in-medicine-edit-page";
import { type Delivery, expiryWarning, firstFault } from "./line-editor/line-rules";
import { InventoryInListPageBloc, stockInFilters } from "./list/inventory-in-list-page-bloc";
import { deliveryFilters, InventoryReturnGoodsListBloc } from "./return-goods/inventory-return-goods-list";
import { InventoryReturnGoodsWriteQuantitySheetPagBloc } from "./return-goods/inventory-return-goods-write-quantity-sheet-page-bloc";
import { loadWhatIsLeft, stockInReturnRoad } from "./return-goods/return-road";
import { InventoryInQrcodeScanPage } from "./scan/inventory-in-qrcode-scan-page";
import { InventoryInQrcodeScanPageBloc } from "./scan/inventory-in-qrcode-scan-page-bloc";
import { AddSupplierBloc } from "./supplier/add-supplier-bloc";
import { SupplierSelectList } from "./supplier/supplier-select-list";

/**
 * The factories given to vi.mock run before this module's own constants exist, because vitest
 * moves those calls above the imports. Creating the mocks with vi.hoisted makes them available
 * that early.
 */
const { pop, toast, asked, told, sheet } = vi.hoisted(() => ({
  pop: vi.fn(),
  toast: vi.fn(),
  asked: vi.fn(),
  told: vi.fn(),
  sheet: vi.fn(),
}));
// After a successful submit the page closes with pop(true), so [[true]] in the tests below means
// that it closed once and reported success.
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: { pop } }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
// Only the function that opens the sheet is replaced; the rest of the module stays real. A test
// answers with an array of chosen positions, so [2] picks the third option.
vi.mock("@/base-ui/sheet/options-sheet", async (actual) => ({
  ...(await actual<object>()),
  showOptionsBottomSheet: sheet,
}));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
// Replaces the whole module, so DialogIndex has to be supplied too. It comes from the real button
// module, which keeps the answers given here equal to the values that the blocs compare with.
// Questions that need an answer land in asked, plain messages in told.
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  DialogIndex: (await vi.importActual<any>("@/base-ui/dialog/dialog-buttons")).DialogIndex,
  showQueryDialog: asked,
  showConfirmDialog: told,
}));

failOnLeaks();
const { waitAgree, waitConfirm, pass, revoke } = InventoryInDetailStatus;
const localDrafts = InventoryInDraftManage.inventoryInDraftManageInstance;
/**
 * Blocs that the current test has opened. They are collected here so that teardown reaches them
 * even when an expectation fails halfway.
 */
const blocs: Bloc[] = [];
/**
 * One instant for the whole run. The date cases below are offsets from it, so they keep their
 * distance from the present whenever the tests are run.
 */
const today = new Date();

beforeEach(async () => {
  await resetHost();
  await signInAs("stockKeeper");
  // Each question is answered with yes unless a test says otherwise. This has to be set for every
  // test, because the reset in teardown also removes the answers.
  asked.mockResolvedValue(DialogIndex.positive);
  vi.spyOn(InventoryDialog, "show").mockResolvedValue({ status: true });
});
afterEach(async () => {
  // Calling splice(0) empties the list while handing over its items, so the next test starts with
  // none and no bloc is disposed of twice.
  for (const bloc of blocs.splice(0)) bloc.dispose();
  for (const { __draftId } of await localDrafts.getAllDrafts()) await localDrafts.removeDraft(__draftId!);
  // Restoring puts spied-on agent and page methods back. The reset after it clears the recorded
  // calls and answers of the hoisted mocks, without which counts such as that of pop would carry
  // over into the next test.
  vi.restoreAllMocks();
  vi.resetAllMocks();
  await signOut();
});

/**
 * Returns the bloc that it was given, with its own type, so that it can wrap a constructor call in
 * place.
 */
function own<B extends Bloc>(bloc: B): B {
  blocs.push(bloc);
  return bloc;
}

/**
 * Registers the bloc before waiting, so one that never finishes loading is still disposed of. The
 * wait polls the state and fails the test if loading doesn't end in time.
 */
async function loaded<B extends Bloc>(bloc: B): Promise<B> {
  own(bloc);
  await vi.waitFor(() => expect(bloc.currentState.loading).toBe(false));
  return bloc;
}

const goodsOf = async (key: GoodsKey) =>
  (await InventoryAgent.getStockInPharmacyGoodsInfoList({ goodsIds: [goodsId(key)] }))[0]!;

/**
 * Reads the service's store directly, so the answer depends neither on who is signed in nor on
 * what a page shows. The total is in the small unit: 2.5 Kg of astragalus raise it by 2500.
 * Callers take it before and after a step and compare the difference, which keeps them independent
 * of the opening stock.
 */
async function stockOf(key: GoodsKey, clinic: ClinicKey = "riverside", pharmacyNo?: number): Promise<number> {
  const stock = (await developmentService()).world.store(Stock);
  return stock.levelOf(stock.batchesOf(goodsId(key), { clinicId: exampleClinics[clinic].clinicId, pharmacyNo })).total;
}

/**
 * The options are spread last, so a test can replace the manual type, for instance to open a draft
 * of the service or a scanned order.
 */
const openOrder = (options: CreateOptions = {}) =>
  loaded(new InventoryInCreatePageBloc({ createType: InventoryInType.manual, ...options }));

/**
 * Plays both pages that the user would pass through, the goods search and the line editor. The
 * defaults give 2 boxes at 8.35, which is the amount of 16.7 that later tests expect; fields in
 * line override them.
 */
async function addLine(bloc: InventoryInCreatePageBloc, key: GoodsKey, line: Partial<InventoryMedicineItem> = {}) {
  vi.spyOn(InventoryMedicineSearchPage, "show").mockResolvedValue(await goodsOf(key));
  // The editor's answer holds for one call only. A test that opens a line again has to supply its
  // own answer, and one line's values can't leak into the next.
  vi.spyOn(InventoryInMedicineEditPage, "editItem").mockImplementationOnce(async (item) => ({
    action: 1,
    newItem: Object.assign(item, { useUnit: "盒", useCount: 2, useUnitCostPrice: 8.35, ...line }),
  }));
  await bloc.requestInputAdd();
}

/** An order that can be submitted; two boxes of ibuprofen are 40 pieces. */
async function writeOrder(key: GoodsKey = "ibuprofen", line: Partial<InventoryMedicineItem> = {}) {
  const bloc = await openOrder();
  // The first supplier of the list serves here. Tests that need a different one take the second.
  vi.spyOn(SupplierSelectList, "show").mockResolvedValue((await InventoryInAgent.getSupplierList({}))[0]);
  await bloc.requestChoose("supplier");
  await addLine(bloc, key, line);
  return bloc;
}

/**
 * Takes the first row, so it relies on the service listing the newest order first, and on no other
 * order being added in between.
 */
const latestOrder = async () => (await InventoryInAgent.getInventoryIn({})).rows![0]!;

describe("a line", () => {
  // A new unit doesn't convert the quantity. The number 2.5 stays as it is for Kg, but becomes 2
  // for g and for boxes, which take whole numbers here; 2.5 Kg doesn't turn into 2500 g. The price
  // of 12 stays as well.
  test.each<[GoodsKey, string, string, number]>([
    ["astragalus", "Kg", "g", 2],
    ["astragalus", "g", "Kg", 2.5],
    ["amoxicillin", "粒", "盒", 2],
  ])("of 2.5 %s in %s changes to %s as %d, at the same price", async (key, useUnit, next, useCount) => {
    const kept = { useUnitCostPrice: 12, qrcode: "1" };
    const item = Object.assign(new InventoryMedicineItem(), { goodsInfo: await goodsOf(key), useUnit, useCount: 2.5 });
    const bloc = own(new InventoryInMedicineAddEditViewBloc());
    await bloc.requestUpdateFromItem(Object.assign(item, kept, { extendData: { erpGoodsId: "A" } }));
    await bloc.requestUpdateDelivery({ useUnit: next });
    // Changes a single purchase field. The erpGoodsId that was already in extendData has to
    // survive, so the new flag must be merged in and not replace the object.
    await bloc.requestModifyPurchase({ emergencyFlag: 1 });
    const extendData = { erpGoodsId: "A", emergencyFlag: 1 };
    expect(bloc.currentState.toInventoryMedicineItem()).toMatchObject({ ...kept, useUnit: next, useCount, extendData });
    // The editor must work on a copy. The item passed in still has 2.5 and an extendData without
    // the flag, although the bloc's own state has changed both.
    expect([item.useCount, item.extendData]).toEqual([2.5, { erpGoodsId: "A" }]);
  });

  // Expected both as the fault and as the warning: for equal dates it takes precedence over the
  // warning about the coming expiry, though today lies within a year and a half too.
  const sameDay = "效期不可小于或等于生产日期";
  // The cases mark the borders. A cost of 0 is a price and passes, while a missing one is refused;
  // a count of 0 is as bad as none. Goods that expire today only get the warning of a near expiry,
  // those of yesterday count as expired. Neither is a fault, so expiry alone doesn't stop a line
  // here.
  test.each<[Delivery, string | undefined, string | undefined]>([
    [{ costPrice: 0, expiredTime: addYears(today, 2) }, undefined, undefined],
    [{ useCount: 0 }, "请填写入库数量", undefined],
    [{ costPrice: undefined }, "请填写进价", undefined],
    [{ productionTime: today, expiredTime: today }, sameDay, sameDay],
    [{ productionTime: subDays(today, 900), expiredTime: addDays(today, 30) }, undefined, "该药品将在一年半之内过期"],
    [{ expiredTime: today }, undefined, "该药品将在一年半之内过期"],
    [{ expiredTime: subDays(today, 1) }, undefined, "该药品已过有效期"],
  ])("with %o is refused with %s and warned of with %s", (changes, fault, warning) => {
    // A line that is sound by itself, so what comes back is caused by the changes of the case.
    const delivery = { useUnit: "盒", useCount: 1, costPrice: 1, ...changes };
    expect([firstFault(delivery), expiryWarning(delivery)]).toEqual([fault, warning]);
  });
});

describe("writing an order", () => {
  test("what was submitted on another page isn't booked again, and doesn't stay as a draft", async () => {
    const before = await stockOf("ibuprofen");
    const covered = await writeOrder();
    // The device's draft is written in the background. Without this wait the second page could
    // look for the draft before it is stored.
    await vi.waitFor(async () => expect(await localDrafts.getAllDrafts()).toHaveLength(1));
    const above = await openOrder({ draftId: covered.currentState.draft.__draftId });
    await above.requestSubmit();

    // Whatever the covered page asks from here on is answered with no. Its submit must not raise
    // the stock by another 40, and leaving it must not write back the draft that the other page's
    // submit has removed.
    asked.mockResolvedValue(DialogIndex.negative);
    await covered.requestSubmit();
    await covered.requestBackPage();
    expect([await stockOf("ibuprofen"), await localDrafts.getAllDrafts()]).toEqual([before + 40, []]);
  });

  test("it waits on the device; two presses book it once, and the draft goes", async () => {
    const before = await stockOf("ibuprofen");
    const first = await writeOrder();
    await addLine(first, "ibuprofen", { useCount: 5 });
    // Action 0 takes the line out again, whereas addLine answers with action 1. The wait below
    // shows it: the stored total is 16.7, for the first line's 2 boxes, and not 58.45 for 7.
    vi.spyOn(InventoryInMedicineEditPage, "editItem").mockResolvedValueOnce({ action: 0 });
    await first.requestOpenItem(first.currentState.draft.medicines[1]!);
    await vi.waitFor(async () => expect(await localDrafts.getAllDrafts()).toMatchObject([{ totalCost: 16.7 }]));

    const bloc = await openOrder({ draftId: first.currentState.draft.__draftId });
    // Both submits start before either has finished, like a double press. Stock must grow by 40
    // and not 80, and the page may close only once.
    await Promise.all([bloc.requestSubmit(), bloc.requestSubmit()]);
    expect(await stockOf("ibuprofen")).toBe(before + 40);
    expect([pop.mock.calls, await localDrafts.getAllDrafts()]).toEqual([[[true]], []]);
  });

  // Each case turns a written order into the page that will submit it: the first keeps the page
  // with its draft on the device, the second saves to the service and opens the draft from there.
  test.each([
    ["of the device", (bloc: InventoryInCreatePageBloc) => bloc],
    [
      "of the service",
      async (bloc: InventoryInCreatePageBloc) => {
        await bloc.requestSaveOnlineDraft();
        const [{ id: draftId } = {}] = await InventoryInAgent.getStockInDrafts();
        // Saving has closed the first page. That call is forgotten here, so that the single
        // pop(true) expected at the end can only come from what follows.
        pop.mockClear();
        return openOrder({ createType: InventoryInType.onlineDraft, draftId });
      },
    ],
  ])("a draft %s whose answer was lost isn't booked again", async (kind, open) => {
    const before = await stockOf("ibuprofen");
    const bloc = await open(await writeOrder());
    // The real methods are taken out before the spies replace them; calling them through the agent
    // inside the spy would call the spy again.
    const { addInventory: post, getInventoryIn: list } = InventoryInAgent;
    const lost = () => Promise.reject(new Error("away"));
    // The order does reach the service and is booked, then the answer is turned into an error.
    // Booked at the service but unknown to the page is the state under test.
    const sent = vi.spyOn(InventoryInAgent, "addInventory").mockImplementation((order) => post(order).then(lost));
    // Looking the order up fails as well, so the page can neither report success nor failure and
    // has to say that it couldn't be confirmed.
    const away = vi.spyOn(InventoryInAgent, "getInventoryIn").mockImplementation(lost);
    await bloc.requestSubmit();
    expect(told.mock.lastCall).toEqual(["提示", expect.stringContaining("无法确认")]);

    // The lookup works again, while sending still loses its answer. A page that sent the order
    // once more would show up as a second call of addInventory.
    away.mockImplementation(list);
    const [draft] = await localDrafts.getAllDrafts();
    // For the device's draft a new page takes over, so the knowledge that an order was already
    // sent has to come from the stored draft and not from the old page's memory. The other case
    // goes on with the same page.
    const again = kind === "of the device" ? await openOrder({ draftId: draft!.__draftId }) : bloc;
    // Saving the sent order as a draft must not bring it back as an open one: no draft may be left
    // at the service afterwards, and saving and submitting together close the page once.
    if (again !== bloc) await again.requestSaveOnlineDraft();
    await again.requestSubmit();
    expect([await stockOf("ibuprofen"), await localDrafts.getAllDrafts()]).toEqual([before + 40, []]);
    expect(await InventoryInAgent.getStockInDrafts()).toEqual([]);
    expect([sent.mock.calls.length, asked.mock.calls, pop.mock.calls]).toEqual([1, [], [[true]]]);
  });

  test("an order whose answer was lost isn't booked again when a colleague has corrected the box's size", async () => {
    const bloc = await writeOrder();
    const { addInventory: post } = InventoryInAgent;
    const lost = () => Promise.reject(new Error("away"));
    const sent = vi.spyOn(InventoryInAgent, "addInventory").mockImplementation((order) => post(order).then(lost));
    // Only the first lookup fails. The second submit can therefore find the order that was booked,
    // if it recognizes it.
    vi.spyOn(InventoryInAgent, "getInventoryIn").mockImplementationOnce(lost);
    await bloc.requestSubmit();
    const goods = (await GoodsAgent.getGoodsInfo(goodsId("ibuprofen")))!;
    // A box held 20 pieces when the order was booked, so 2 boxes were 40; with 12 they would now
    // be 24. The page must still recognize its order, so the comparison can't rest on quantities
    // worked out from the current box size.
    await GoodsAgent.updateGoodsInfo(Object.assign(goods, { pieceNum: 12, force: true }));
    await bloc.requestSubmit();
    expect([sent.mock.calls.length, pop.mock.calls]).toEqual([1, [[true]]]);
  });

  test("goods that are scanned in another store room begin an order of their own", async () => {
    await signInAs("manager", "lakeside");
    // Opening an order of the scan type leads to the scanner page. It returns nothing here, so the
    // orders start without lines.
    vi.spyOn(InventoryInQrcodeScanPage, "show").mockResolvedValue(undefined);
    const scanIn = (pharmacyNo: number) => openOrder({ createType: InventoryInType.scan, pharmacyNo });
    await (await scanIn(0)).requestUpdateTexts({ outOrderNo: "SH-1" });
    await vi.waitFor(async () => expect(await localDrafts.getAllDrafts()).toHaveLength(1));
    // Neither call names a draft. Room 0 has to resume the stored one by its type and room, while
    // room 1 must not pick it up.
    const found = [await scanIn(0), await scanIn(1)].map(({ currentState: { draft } }) => draft);
    expect(found).toMatchObject([{ outOrderNo: "SH-1", pharmacy: { no: 0 } }, { pharmacy: { no: 1 } }]);
    // Needed in addition, because toMatchObject ignores extra fields and would accept a delivery
    // note number carried over from room 0.
    expect(found[1]!.outOrderNo).toBeUndefined();
  });

  test("where the store rooms weren't known, the user sees the one before the order is sent", async () => {
    await signOut();
    await signInAs("manager", "lakeside");
    // The chain's settings can't be fetched, so the order is written without a list of store
    // rooms. Signing out first makes sure that those of the earlier session don't fill in.
    vi.spyOn(ClinicAgent, "getInventoryChainConfig").mockRejectedValue(new Error("offline"));
    await userCenter.getInventoryChainConfig(false);
    const bloc = await writeOrder();
    vi.mocked(ClinicAgent.getInventoryChainConfig).mockRestore();
    await bloc.requestSubmit();
    // The first submit, with the settings reachable again, only fills in the room and asks the
    // user to check it. Sending at once would book into a room that nobody had seen; the second
    // press sends.
    expect([toast.mock.lastCall![0], bloc.currentState.draft.pharmacy?.name]).toEqual(["请核对入库库房", "西药房"]);
    await bloc.requestSubmit();
    expect(pop).toHaveBeenCalledWith(true);
  });

  test("expired goods need consent, and who refuses keeps his order", async () => {
    const before = await stockOf("ibuprofen");
    const bloc = await writeOrder("ibuprofen", { expiredTime: subDays(today, 3) });
    // Refuses once. The second submit falls back to the yes from setup, so the same page and the
    // same line are booked after consent, without being written again.
    asked.mockResolvedValueOnce(DialogIndex.negative);
    await bloc.requestSubmit();
    expect(told.mock.calls[0]![0]).toBe("提交失败：商品已过有效期");
    expect([pop.mock.calls, (await localDrafts.getAllDrafts()).length]).toEqual([[], 1]);
    await bloc.requestSubmit();
    expect([await stockOf("ibuprofen"), pop.mock.calls]).toEqual([before + 40, [[true]]]);
  });

  test("only goods with stock are offered for a line", async () => {
    const bloc = await writeOrder();
    // Repeats the search with the very parameters that the page handed to the search page, so the
    // result depends on the filter that the page really passes.
    const { searchParams } = vi.mocked(InventoryMedicineSearchPage.show).mock.lastCall![0]!;
    const find = async (key: string) => (await GoodsAgent.searchWithInStockByQRCode({ ...searchParams, key })).length;
    expect([bloc.currentState.draft.medicines.length, await find("针刺"), (await find("布洛芬")) > 0]).toEqual([
      1,
      0,
      true,
    ]);
  });

  test("what the service finds wrong is listed goods by goods", async () => {
    const bloc = await writeOrder("ibuprofen", { useUnitCostPrice: -1 });
    const goods = (await GoodsAgent.getGoodsInfo(goodsId("ibuprofen")))!;
    // Together with the price of -1 this gives the line two faults: the box it was written in is
    // no longer a unit of the goods. Both have to appear in one entry behind the goods' name.
    await GoodsAgent.updateGoodsInfo(Object.assign(goods, { packageUnit: "瓶", force: true }));
    await bloc.requestSubmit();
    expect(told.mock.calls[0]![0]).toBe("提交失败：商品信息有误");
    // The message is a React element; its text lies two levels down in the children. A change of
    // the dialog's layout therefore breaks this line even if the wording stays.
    expect(told.mock.calls[0]![1].props.children.props.children).toMatch(/^布洛芬.*:单位有误，进价有误$/);
    expect(pop).not.toHaveBeenCalled();

    await bloc.requestBackPage();
    const [{ __draftId: draftId } = {}] = await localDrafts.getAllDrafts();
    // Both the page that was refused and one opened from the stored draft must know the goods' new
    // units. Otherwise the user would be told to choose again from a list that still offers the
    // old box.
    for (const page of [bloc, await openOrder({ draftId })]) {
      const [line] = page.currentState.draft.medicines;
      expect([lineFault(line!), line!.goodsInfo!.stockInUnits]).toEqual(["单位已变化，请重新选择", ["瓶", "粒"]]);
    }
  });

  test("a draft goes to the service, is changed there, and is gone once it is submitted", async () => {
    await (await writeOrder()).requestSaveOnlineDraft();
    const [{ id: draftId } = {}] = await InventoryInAgent.getStockInDrafts();
    const options = { createType: InventoryInType.onlineDraft, draftId };
    const second = await openOrder(options);
    await second.requestUpdateTexts({ outOrderNo: "SH-1" });
    // Leaving with changes asks, and the yes from setup saves them. The order is then submitted
    // from a freshly opened page, so the number SH-1 can't come from this one's state.
    await second.requestBackPage();
    await (await openOrder(options)).requestSubmit();
    expect(await latestOrder()).toMatchObject({ outOrderNo: "SH-1", amount: 16.7, status: pass });
    expect([await InventoryInAgent.getStockInDrafts(), await localDrafts.getAllDrafts()]).toEqual([[], []]);
  });

  test("a draft whose answer was lost is kept at the service once", async () => {
    const bloc = await writeOrder();
    const create = InventoryInAgent.createStockInDraft;
    // The draft is created each time, only the answer is lost. This stays in force for the second
    // save, so creating once more would leave two drafts at the service.
    vi.spyOn(InventoryInAgent, "createStockInDraft").mockImplementation((body) =>
      create(body).then(() => Promise.reject(new Error("away"))),
    );
    // The page also can't check whether the draft has arrived. It must report a failure and stay
    // open; after the lookup is restored, the next save finds the draft and closes the page.
    const away = vi.spyOn(InventoryInAgent, "getStockInDrafts").mockRejectedValueOnce(new Error("away"));
    await bloc.requestSaveOnlineDraft();
    expect([told.mock.lastCall?.[0], pop.mock.calls]).toEqual(["保存失败", []]);
    away.mockRestore();
    await bloc.requestSaveOnlineDraft();
    expect([(await InventoryInAgent.getStockInDrafts()).length, pop.mock.calls.length]).toEqual([1, 1]);
  });

  test("what a colleague has saved meanwhile is replaced only on the user's word", async () => {
    await (await writeOrder()).requestSaveOnlineDraft();
    const [{ id: draftId = "" } = {}] = await InventoryInAgent.getStockInDrafts();
    const mine = await openOrder({ createType: InventoryInType.onlineDraft, draftId });
    const saved = (await developmentService()).world
      .store(StockInDrafts)
      .find(exampleClinics.riverside.clinicId, draftId);
    // Moves the stored time one day on, as a colleague's save after this page was opened would.
    // The page has to notice the difference from the time it loaded.
    saved.lastModified = addDays(saved.lastModified, 1);
    await mine.requestUpdateTexts({ outOrderNo: "SH-2" });
    expect(mine.hasUnsavedWork).toBe(true);
    asked.mockResolvedValue(DialogIndex.negative);
    // The number of orders before the refused submit. It is compared below to show that the no
    // really kept the order from being sent.
    const { length } = (await InventoryInAgent.getInventoryIn({})).rows!;
    await mine.requestSubmit();
    await mine.requestSaveOnlineDraft();
    // Submitting and saving ask separately and in different words, in the order of the two
    // requests above. After a no to both, the service's draft still has no delivery note number.
    expect(asked.mock.calls.map(([, question]) => question)).toEqual([
      "草稿已被同事修改，是否仍按此处的内容提交？",
      "草稿已被他人修改，是否覆盖？",
    ]);
    expect([saved.request.outOrderNo, (await InventoryInAgent.getInventoryIn({})).rows]).toMatchObject([
      undefined,
      { length },
    ]);
    asked.mockResolvedValue(DialogIndex.positive);
    await mine.requestSaveOnlineDraft();
    expect([saved.request.outOrderNo, mine.hasUnsavedWork]).toEqual(["SH-2", false]);
  });

  test("what is changed in a service's draft outlives the application, until it is saved there or dropped", async () => {
    await (await writeOrder()).requestSaveOnlineDraft();
    const [{ id: draftId } = {}] = await InventoryInAgent.getStockInDrafts();
    const options = { createType: InventoryInType.onlineDraft, draftId };
    await (await openOrder(options)).requestUpdateTexts({ outOrderNo: "SH-1" });
    await vi.waitFor(async () => expect(await localDrafts.getAllDrafts()).toMatchObject([{ outOrderNo: "SH-1" }]));
    // The draft is opened once by its id alone and once as a draft of the service. Either way the
    // device's newer copy has to win over what the service holds.
    const found = [await openOrder({ draftId }), await openOrder(options)];
    expect(found.map(({ currentState: { draft } }) => draft.outOrderNo)).toEqual(["SH-1", "SH-1"]);
    const save = vi.spyOn(InventoryInAgent, "putStockInDraftDetail").mockRejectedValue(new Error("away"));
    // The first press asks and tries to save, which fails, so the page stays. The second leaves
    // without asking again. The two closings counted below are the one from the first save and
    // this one, and the changes remain on the device.
    for (const _ of ["asked", "left"]) await found[1]!.requestBackPage();
    save.mockRestore();
    expect([asked.mock.calls.length, pop.mock.calls.length, (await localDrafts.getAllDrafts()).length]).toEqual([
      1, 2, 1,
    ]);

    // A no on leaving drops the changes: the device's copy is removed, and the next page shows the
    // service's draft without the number.
    asked.mockResolvedValueOnce(DialogIndex.negative);
    await (await openOrder(options)).requestBackPage();
    expect((await openOrder(options)).currentState.draft.outOrderNo).toBeUndefined();
    expect([asked.mock.calls.length, await localDrafts.getAllDrafts()]).toEqual([2, []]);
  });

  test("an order goes into a store room that is still in use, from a supplier that serves it", async () => {
    await signInAs("manager", "lakeside");
    const first = await writeOrder();
    // Chooses the third room, a virtual one. The supplier chosen before doesn't serve that type,
    // so the order must lose it.
    sheet.mockResolvedValueOnce([2]);
    await first.requestChoose("pharmacy");
    const { pharmacy, supplier, __draftId: draftId } = first.currentState.draft;
    expect([pharmacy?.type, supplier]).toEqual([PharmacyType.virtual, undefined]);
    await vi.waitFor(async () => expect(await localDrafts.getAllDrafts()).toMatchObject([{ pharmacy: { type: 2 } }]));
    const all = userCenter.inventoryClinicConfig!.pharmacyList!;
    // Changes the settings in place: status 0 takes the draft's room out of use. The reopened
    // draft falls back to room 0, and the choice shrinks to rooms 0 and 1. Once all rooms are off,
    // the page can only show an obstacle.
    all[2]!.status = 0;
    const { draft, rooms } = (await openOrder({ draftId })).currentState;
    expect([draft.pharmacy?.no, rooms.map(({ no }) => no)]).toEqual([0, [0, 1]]);
    for (const room of all) room.status = 0;
    expect((await openOrder()).currentState.obstacle).toContain("没有可以入库的库房");
  });

  test("a draft that names clinic, supplier and inspector by their ids alone shows their names", async () => {
    await signInAs("manager", "headOffice");
    const { chainId, clinicId } = exampleClinics.lakeside;
    // Carries ids and no names, and goes through the mapper like a reply of the service. The names
    // expected below must therefore be looked up by the page.
    const reply = { id: "d", toOrganId: clinicId, supplierId: `${chainId}-supplier-1`, inspectBy: "employee-shen" };
    const draft = JsonMapper.deserialize(InventoryInDraftDetail, reply);
    vi.spyOn(InventoryInAgent, "getStockInDraftDetail").mockResolvedValue(draft);
    const bloc = await openOrder({ createType: InventoryInType.onlineDraft, draftId: "d" });
    const { toOrgan, supplier, inspectUser } = bloc.currentState.draft;
    expect([toOrgan?.name, supplier?.name, inspectUser?.name]).toEqual(["湖滨诊所", "江南医药配送", "沈若兰"]);
  });

  test("what is written in a draft that a colleague deletes can be saved as another one", async () => {
    await (await writeOrder()).requestSaveOnlineDraft();
    const [{ id: draftId = "" } = {}] = await InventoryInAgent.getStockInDrafts();
    const mine = await openOrder({ createType: InventoryInType.onlineDraft, draftId });
    // Takes the draft away while the page still has it open. Saving can't change it any more, so
    // the page offers a new draft, and the yes from setup leaves exactly one in the list.
    await InventoryInAgent.deleteStockInDraft(draftId);
    await mine.requestSaveOnlineDraft();
    expect(asked).toHaveBeenLastCalledWith("", "草稿已被删除或已提交，是否另存为新草稿？");
    expect(await InventoryInAgent.getStockInDrafts()).toHaveLength(1);
  });

  test("the list learns from a refusal that a colleague has submitted a draft", async () => {
    await (await writeOrder()).requestSaveOnlineDraft();
    const [{ id: draftId = "" } = {}] = await InventoryInAgent.getStockInDrafts();
    const mine = await openOrder({ createType: InventoryInType.onlineDraft, draftId });
    const list = own(new InventoryInListPageBloc(stockInFilters()));
    await vi.waitFor(() => expect(list.currentState.rows.map(({ id }) => id)).toContain(draftId));
    // Deletes with a direct request and not through the app's agent, so nothing in the app hears
    // of it. The list may lose the row only because the submit is refused.
    await signIn(await developmentService(), "stockKeeper").delete(`goods/stocks/in/draft/${draftId}`);
    asked.mockResolvedValueOnce(DialogIndex.negative);
    await mine.requestSubmit();
    await vi.waitFor(() => expect(list.currentState.rows.map(({ id }) => id)).not.toContain(draftId));
  });

  test("its packages keep their number if their size is corrected before it is confirmed", async () => {
    const { rows: [{ id = "" } = {}] = [] } = await InventoryInAgent.getInventoryIn({ status: waitConfirm });
    const goods = (await GoodsAgent.getGoodsInfo(goodsId("loratadine")))!;
    await GoodsAgent.updateGoodsInfo(Object.assign(goods, { pieceNum: 12, force: true }));
    const before = await stockOf("loratadine");
    // The waiting order holds 20 packages of loratadine. Confirming must book 20 × 12 = 240
    // pieces, using the corrected size, and not the number of pieces that was true when it was
    // written.
    await InventoryInAgent.confirmStockInOrder(id, true);
    expect(await stockOf("loratadine")).toBe(before + 20 * 12);
  });

  test("the list's sums leave out what was refused or revoked", async () => {
    // The order is still listed, hence the count of 1, but it adds nothing to the amount.
    for (const status of [InventoryInDetailStatus.refused, revoke])
      expect(await InventoryInAgent.getInventoryIn({ status })).toMatchObject({ count: 1, stat: { amount: 0 } });
  });

  test("who corrects a booked order's supplier keeps the delivery note that a colleague has corrected", async () => {
    await (await writeOrder()).requestSubmit();
    const { id = "" } = await latestOrder();
    // Both pages load the order before either changes it, so the first still holds the old
    // delivery note number when it corrects the supplier. Sending its whole copy would undo the
    // colleague's SH-3.
    const [mine, colleagues] = [
      await loaded(new InventoryInDetailInvoicePageBloc(id)),
      await loaded(new InventoryInDetailInvoicePageBloc(id)),
    ];
    vi.spyOn(ShowInputDialog, "show").mockResolvedValue("SH-3");
    await colleagues.requestModifyOutOrderNo();
    const [, other] = await InventoryInAgent.getSupplierList({});
    vi.spyOn(SupplierSelectList, "show").mockResolvedValue(other);
    await mine.requestModifySupplier();
    const corrected = await InventoryInAgent.getInventoryInSheetDetails({ id });
    expect(corrected).toMatchObject({ supplierId: other!.id, outOrderNo: "SH-3" });
  });

  test("a chain may leave buying to its head office", async () => {
    const properties = (await developmentService()).world.store(Properties);
    properties.write("chain", exampleClinics.riverside.chainId, "chainBasic.disableSubClinicStockInReturnOut", 1);
    await (await writeOrder()).requestSubmit();
    expect(told.mock.calls).toEqual([["提示", expect.stringContaining("总部")]]);
    // Returning goods is barred by the same setting. The call goes to the agent directly, so the
    // refusal doesn't depend on a page hiding the action.
    await expect(InventoryOutAgent.postFinishRevert({ list: [] })).rejects.toThrow("总部");
    // as if the page were opened before the settings have come
    userCenter.clinicChainConfig = undefined;
    expect((await openOrder()).currentState.obstacle).toBe("采购入库由总部统一办理");
  });
});

describe("scanning", () => {
  async function scan(barCode: string) {
    const lines: InventoryMedicineItem[] = [];
    const onOneItemAdded = (line: InventoryMedicineItem) => lines.push(line);
    const bloc = own(new InventoryInQrcodeScanPageBloc({ detail: new InventoryDraft(), barCode, onOneItemAdded }));
    // The first search starts with the bar code given to the constructor. Waiting for both flags
    // keeps a test from editing a line whose goods aren't there yet.
    await vi.waitFor(() => expect(bloc.currentState).toMatchObject({ firstScan: false, searching: false }));
    return { bloc, lines };
  }

  test("each code makes one line, and the next begins empty; a branch creates no goods", async () => {
    const { bloc, lines } = await scan((await goodsOf("ibuprofen")).barCode!);
    await bloc.editBloc.requestUpdateDelivery({ useCount: 3, costPrice: 9, batchNumber: "B1" });
    const scanner = vi.spyOn(BarcodeScanner, "scan").mockResolvedValue((await goodsOf("amoxicillin")).barCode!);
    // Saves and scans on, pressed twice. The second press must neither add the ibuprofen again nor
    // save the half-empty line of the next goods.
    await Promise.all([bloc.requestSave(true), bloc.requestSave(true)]);
    expect(lines).toMatchObject([{ goodsInfo: { id: goodsId("ibuprofen") }, useCount: 3, useUnit: "盒" }]);
    const { goodsInfo, useCount, batchNumber } = bloc.editBloc.currentState;
    expect([goodsInfo?.id, useCount, batchNumber]).toEqual([goodsId("amoxicillin"), undefined, undefined]);

    await bloc.editBloc.requestUpdateDelivery({ useCount: 1, costPrice: 1 });
    // A code without goods. A stock keeper at a branch gets no form for creating them, and the
    // save that follows must not add the amoxicillin entered before: the count of lines stays at
    // 1.
    scanner.mockResolvedValue("2900000000100");
    await bloc.requestContinueScan();
    await bloc.requestSave();
    expect([bloc.currentState.notFound, bloc.createMedicineBloc, lines.length]).toEqual([true, undefined, 1]);
  });

  test("an unknown goods gets its archive only together with a sound line", async () => {
    await signInAs("owner");
    const { bloc, lines } = await scan("2900000000100");
    const archive = bloc.createMedicineBloc!;
    // Prepares one failed creation. The save without a count doesn't use it up, since it stops at
    // the line's own check, so the failure meets the second save.
    const create = vi.spyOn(archive, "requestCreateMedicine").mockRejectedValueOnce("没有网络");
    await archive.requestEdit({
      medicineCadn: "新药",
      pieceNum: 3,
      pieceUnit: "片",
      packageUnit: "盒",
      packagePrice: 10,
    });
    // The line is checked before the goods are created. In the other order, a missing count would
    // leave an archive behind for which no stock was entered.
    await bloc.requestSave();
    expect([create.mock.calls, toast.mock.lastCall?.[0]]).toEqual([[], "请填写入库数量"]);

    await archive.requestUpdateDelivery({ useCount: 4, costPrice: 6 });
    await bloc.requestSave();
    expect([told.mock.calls, lines]).toEqual([[["", "创建药品失败:没有网络"]], []]);
    // After the failure the input is still there and can be saved again. Pressed twice, it must
    // give one line, with the id of the created goods, and close the page once.
    await Promise.all([bloc.requestSave(), bloc.requestSave()]);
    expect(lines).toMatchObject([{ goodsInfo: { id: expect.any(String) }, useCount: 4, useUnit: "盒" }]);
    expect(pop).toHaveBeenCalledTimes(1);
  });
});

describe("an order of the service", () => {
  const rights = ["canUpdate", "canRevoke", "canReview", "canConfirm", "canReturn"] as const;

  // What is offered depends on the state, the clinic and the chain's review setting together. An
  // order waiting for confirmation shows it: the head office may revoke it with review 0 but not
  // with 1, while the branch that receives it may confirm it.
  test.each<[InventoryInDetailStatus, ClinicKey, number, string[]]>([
    [waitAgree, "riverside", 1, ["canRevoke"]],
    [waitAgree, "headOffice", 1, ["canRevoke", "canReview"]],
    [waitConfirm, "riverside", 0, ["canConfirm"]],
    [waitConfirm, "headOffice", 0, ["canRevoke"]],
    [waitConfirm, "headOffice", 1, []],
    [pass, "riverside", 0, ["canUpdate", "canReturn"]],
    [pass, "riverside", 1, ["canReturn"]],
    [revoke, "headOffice", 0, []],
  ])("in state %d, at %s, with review %d offers %o", async (status, clinic, review, offered) => {
    (await developmentService()).world.store(ChainReviews).stockInChainReview = review;
    await signInAs("manager", clinic);
    const [order] = (await InventoryInAgent.getInventoryIn({ status })).rows!;
    const { currentState } = await loaded(new InventoryInDetailInvoicePageBloc(order!.id!));
    // The filter keeps the order of rights, so the expected lists have to name them in that order.
    // Comparing the whole list also catches a right that is offered too much.
    expect(rights.filter((right) => currentState[right])).toEqual(offered);
  });

  test("the clinic confirms the head office's order into the store room that it chooses", async () => {
    await signInAs("manager", "headOffice");
    const { localPharmacyList } = (await userCenter.getInventoryChainConfig())!;
    InventoryAgent.setCurrentPharmacy(localPharmacyList[1]);
    const order = await writeOrder();
    expect(order.currentState.draft.pharmacy?.name).toBe("总部物资库");
    // Finds the clinic by its name among the options offered, so the test doesn't depend on the
    // order of the sheet.
    sheet.mockImplementationOnce(({ options }) => [options.findIndex((name: string) => name.includes("湖滨"))]);
    await order.requestChoose("clinic");
    await order.requestSaveOnlineDraft();
    const [{ id: draftId } = {}] = await InventoryInAgent.getStockInDrafts();
    await (await openOrder({ createType: InventoryInType.onlineDraft, draftId })).requestSubmit();

    await signInAs("manager", "lakeside");
    const bloc = await loaded(new InventoryInDetailInvoicePageBloc((await latestOrder()).id!));
    // The order was written for the head office's own room. The receiving clinic must see one of
    // its rooms instead, before it has chosen any.
    expect(bloc.currentState.detail!.pharmacy?.name).toBe("西药房");
    const { no } = bloc.currentState.pharmacyList[1]!;
    const before = await stockOf("ibuprofen", "lakeside", no);
    sheet.mockResolvedValueOnce([1]);
    await bloc.requestSelectMultiplePharmacy();
    // the answer gets lost
    const { confirmStockInOrder: confirm } = InventoryInAgent;
    // Confirms for real and then fails, so the goods are in stock although the page gets an error.
    // It has to read the order again and show it as booked, without an error message, and in the
    // chosen room.
    vi.spyOn(InventoryInAgent, "confirmStockInOrder").mockImplementationOnce(async (...step) => {
      await confirm(...step);
      throw new Error("lost");
    });
    await bloc.requestConfirmOrder(true);
    expect(told).not.toHaveBeenCalled();
    expect(bloc.currentState.detail).toMatchObject({ status: pass, pharmacy: { no } });
    expect(await stockOf("ibuprofen", "lakeside", no)).toBe(before + 40);
  });

  test("a draft that is opened as an order keeps its changes when refused, and is sent with the counts that it shows", async () => {
    await (await writeOrder()).requestSaveOnlineDraft();
    const [{ id: draftId = "" } = {}] = await InventoryInAgent.getStockInDrafts();
    // The page for orders is given the id of a draft, so it has to load and later submit the one
    // as the other.
    const bloc = await loaded(new InventoryInDetailInvoicePageBloc(draftId));
    const before = await stockOf("ibuprofen");
    vi.spyOn(InventoryInMedicineEditPage, "editItem").mockImplementationOnce(async (line) => {
      // The changes go into a new item, as the real editor's result would be separate from the
      // line shown. The page can then tell which parts differ, here quantity and amount.
      const newItem = Object.assign(new InventoryMedicineItem(), line, { useCount: 5, useUnitCostPrice: 9 });
      return new InventoryMedicineEditResult(InventoryMedicineEditResult.actionChanged, newItem);
    });
    await bloc.requestModifyInventoryInItem(bloc.currentState.detail!.list![0]!);
    expect(changesOf(bloc.currentState.detail!.list![0]!)).toBe("数量、金额");
    await bloc.requestModifyComment("补货");
    vi.spyOn(InventoryInAgent, "putInStockOrderDetail").mockRejectedValueOnce(new Error("暂不能提交"));
    await bloc.requestSubmit();
    // Loading again after the refusal must not replace the user's changes. The totals follow the
    // edited line: 5 boxes at 9 make 45, and the accepted submit books 5 × 20 = 100 pieces.
    await bloc.requestReload();
    expect(bloc.currentState.detail).toMatchObject({ amount: 45, sum: 5, kindCount: 1 });
    await bloc.requestSubmit();
    expect(await latestOrder()).toMatchObject({ amount: 45, comment: "补货", status: pass });
    expect([await stockOf("ibuprofen"), await InventoryInAgent.getStockInDrafts()]).toEqual([before + 100, []]);
  });

  test("deliveries to return goods from can be filtered by the clinic that received them", async () => {
    await signInAs("manager", "headOffice");
    const filters = deliveryFilters();
    const bloc = own(new InventoryReturnGoodsListBloc(filters));
    const [, one] = filters.filters.find(({ id }) => id === "clinic")!.filters;
    // Both clinics use the same filter option, one after the other. Rows for the second show that
    // its choice replaces the first and that the empty result wasn't just an empty list.
    for (const [clinic, isFound] of [
      ["lakeside", false],
      ["riverside", true],
    ] as const) {
      filters.check(Object.assign(one!, { info: exampleClinics[clinic].clinicId }));
      await bloc.requestChangeFilter(filters.getSelection());
      expect(bloc.currentState.rows.length > 0).toBe(isFound);
    }
  });

  test("a return that a colleague has forestalled tells what is left by now", async () => {
    await (await writeOrder("ibuprofen", { useCount: 10, useUnitCostPrice: 8 })).requestSubmit();
    const { id } = await latestOrder();
    const road = stockInReturnRoad();
    const inInfo = await loadWhatIsLeft(id!);
    const [line] = inInfo.list!;
    const bloc = own(new InventoryReturnGoodsWriteQuantitySheetPagBloc({ inInfo, selectList: [line!], road }));

    // A second, separate copy of the order. Returning 4 boxes through it leaves the first page's
    // copy at the old figure of 10.
    const colleagues = await loadWhatIsLeft(id!);
    colleagues.list![0]!.setReturnCount(4);
    await road.send(colleagues, colleagues.list!, "");
    // Asks for all 10 although 6 are left. The line keeps the number entered and learns the new
    // rest, so the user can see why it was refused and correct it.
    await bloc.requestFinishInventoryOut();
    expect(line).toMatchObject({ returnCount: 10, returnLeft: 6, returnLeftStockDisplay: "6盒" });
  });

  test("herbs come by the kilogram and go back by the gram, no more than is left", async () => {
    const before = await stockOf("astragalus");
    await (await writeOrder("astragalus", { useUnit: "Kg", useCount: 2.5, useUnitCostPrice: 80 })).requestSubmit();
    const inInfo = await InventoryInAgent.getInventoryInSheetDetails({
      id: (await latestOrder()).id!,
      withReturnLeft: "1",
    });
    const selectList = inInfo.list!;
    const road = stockInReturnRoad();
    const bloc = own(new InventoryReturnGoodsWriteQuantitySheetPagBloc({ inInfo, selectList, road }));
    // The page proposes to return everything that is left, in grams: 2.5 Kg appear as 2500.
    expect([selectList[0]!.returnCount, await stockOf("astragalus")]).toEqual([2500, before + 2500]);

    // 2501 is one more than is left and 0 is nothing, so neither may be sent. 500 is sent once in
    // spite of the double press, which leaves 2000 of the 2500 grams.
    for (const count of [2501, 0, 500]) {
      await bloc.requestUpdatePackageCount(selectList[0]!, count);
      await Promise.all([bloc.requestFinishInventoryOut(), bloc.requestFinishInventoryOut()]);
    }
    expect([await stockOf("astragalus"), told.mock.calls]).toEqual([before + 2000, []]);
    const [back] = (await InventoryInAgent.getInventoryIn({ type: 10 })).rows!;
    // The price was given per kilogram, the return in grams: 0.5 Kg at 80 make 40.
    expect(back).toMatchObject({ amount: 40 });
    const page = await loaded(new InventoryInDetailInvoicePageBloc(back!.id!));
    expect(page.currentState).toMatchObject({ operation: "出库", canUpdate: true, canReturn: false });

    // Sent past the page's own check and with the list loaded before the first return. 2000 grams
    // are left, so 2001 must be refused, while 300 go through and leave 1700.
    selectList[0]!.setReturnCount(2001);
    await expect(road.send(inInfo, selectList, "")).rejects.toThrow();
    selectList[0]!.setReturnCount(300);
    await road.send(inInfo, selectList, "");
    expect(await stockOf("astragalus")).toBe(before + 1700);
  });
});

test("a supplier is added once its name is new, its number sound and its herbs are named", async () => {
  const bloc = own(new AddSupplierBloc(PharmacyType.virtual));
  await bloc.requestEdit({ name: "江南医药配送", mobile: "+8613900000009" });
  await bloc.requestCheck("name");
  await bloc.requestSubmit();
  // Compared as a list, so the order of the errors counts too. The third one asks for the kind of
  // goods supplied, which this virtual type of pharmacy requires.
  expect(Object.values(bloc.currentState.errors)).toEqual([
    "该供应商已存在",
    "请输入正确格式的联系方式",
    "请选择供应类型",
  ]);

  // The spaces around the number must not count as a wrong format, and a landline number is
  // accepted as well as a mobile one.
  await bloc.requestEdit({ name: "新药商", mobile: " 0571-1234567 " });
  await bloc.requestSelectSuppliedType(GoodsTypeId.medicineChinesePiece, true);
  await bloc.requestSubmit();
  expect(pop.mock.calls).toMatchObject([[{ id: expect.any(String), name: "新药商", pharmacyType: 2 }]]);
});

test("a supplier whose reply was lost is added once, and isn't refused as a duplicate", async () => {
  const bloc = own(new AddSupplierBloc(PharmacyType.normal));
  await bloc.requestEdit({ name: "新药商", contact: "吴敏" });
  const lost = new KIVNetworkError("网络错误", undefined, "", "");
  const add = InventoryInAgent.addNewSupplier;
  // The supplier is added before the error is thrown, so its name is already taken when the user
  // tries again.
  vi.spyOn(InventoryInAgent, "addNewSupplier").mockImplementationOnce(async (supplier) => {
    await add(supplier);
    throw lost;
  });
  // The search for the supplier fails as well, so the page can't tell whether it was added. It
  // shows one message and stays open.
  vi.spyOn(InventoryInAgent, "getSupplierList").mockRejectedValueOnce(lost);
  await bloc.requestSubmit();
  expect([told.mock.calls.length, pop.mock.calls]).toEqual([1, []]);
  // The name now exists at the service, but it belongs to the supplier that this page has added
  // itself. The check must not hold it against the user, and the next submit returns that supplier
  // with its id.
  await bloc.requestCheck("name");
  await bloc.requestSubmit();
  expect(pop.mock.calls).toMatchObject([[{ id: expect.any(String), name: "新药商", contact: "吴敏" }]]);
});
