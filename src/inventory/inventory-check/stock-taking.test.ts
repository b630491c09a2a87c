/*
 * Drives the page blocs of single sheets and full checks against a development service whose
 * stores the tests can reach directly, then compares stock, drafts, orders and dialogs.
 * Navigation, toasts and dialogs are mocked, so a test first scripts the user's answers, then
 * calls a request method of a bloc, and finally reads what the service holds. Sales, colleagues'
 * work and lost answers are slipped in between those steps. The host is reset before each test and
 * the stock keeper signed in; blocs opened through the shared helper are disposed at the end.
 */
import { dataPermissionsOf } from "@service/areas/people/data-permissions";
import { signIn } from "@service/testing";
import { type GoodsKey, goodsId } from "@service/world/goods/example-goods";
import { Catalogue } from "@service/world/goods/goods";
import { exampleClinics, examplePeople } from "@service/world/people/example-people";
import { ChainReviews } from "@service/world/stock/chain-reviews";
import { Stock } from "@service/world/stock/stock";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { PermittedTo } from "@/data/settings/setting-codes";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { InventoryCheckDetailStatus } from "@/inventory/data/inventory-codes";
import { InventoryMedicineSearchPage } from "@/inventory/inventory-goods/list/inventory-medicine-search-page";
import { InventoryDialog } from "@/inventory/orders/dialogs/inventory-dialog";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { userCenter } from "@/user-center/user-center";
import { checkTaskDraftManager, InventoryCheckDraftManage, onlineCheckDraftRows } from "./data/check-drafts";
import { CoCheckTaskData } from "./data/co-check-task-data";
import { InventoryFullCheckTaskInvoicePageBloc } from "./full-check/inventory-full-check-task-invoice-page-bloc";
import { InventorySubtaskDetailsPageBloc } from "./full-check/inventory-subtask-details-page-bloc";
import { InventoryTaskPopupDialog } from "./full-check/inventory-task-popup-dialog";
import { InventorySubTaskDetailsPageType } from "./full-check/job-bloc";
import { type CheckSheetOptions, InventoryCheckCreatePageBloc } from "./sheet/inventory-check-create-page-bloc";
import { InventoryCheckMultipleBatchDialog } from "./views/inventory-check-multiple-batch-dialog";
import {
  InventorySubTaskNotCheckDialog,
  InventorySubTaskNotCheckDialogAction,
} from "./views/inventory-sub-task-not-check-dialog";

/**
 * Calls of vi.mock are moved above the imports, so the mocks that their factories use must be
 * created in vi.hoisted to exist by then.
 */
const { pop, toast, asked, told } = vi.hoisted(() => ({ pop: vi.fn(), toast: vi.fn(), asked: vi.fn(), told: vi.fn() }));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: { pop } }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
// The factory replaces the whole module, so the real DialogIndex is put back in; answers such as
// DialogIndex.positive then have the values the blocs compare with.
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  DialogIndex: (await vi.importActual<any>("@/base-ui/dialog/dialog-buttons")).DialogIndex,
  showQueryDialog: asked,
  showConfirmDialog: told,
}));

failOnLeaks();
const { keep, changZero, generatingDraft } = InventorySubTaskNotCheckDialogAction;
const room = { clinicId: exampleClinics.riverside.clinicId, pharmacyNo: 0 };
const localDrafts = InventoryCheckDraftManage.inventoryCheckDraftManageInstance;
/**
 * Filled by `opened` and emptied after each test, so a bloc doesn't live on into the next one.
 */
const blocs: { dispose(): void }[] = [];

// The default answers are set again for each test because the reset in afterEach wipes them.
// Unless a test says otherwise, the user agrees to every question.
beforeEach(async () => {
  await resetHost();
  await signInAs("stockKeeper");
  asked.mockResolvedValue(DialogIndex.positive);
  told.mockResolvedValue(undefined);
});
// Blocs go first, while their mocks and the sign-in still exist. splice(0) empties the list while
// handing out its content, so no bloc is disposed twice. Restoring brings spied methods back, and
// resetting clears the calls and answers of the hoisted mocks.
afterEach(async () => {
  for (const bloc of blocs.splice(0)) bloc.dispose();
  vi.restoreAllMocks();
  vi.resetAllMocks();
  await signOut();
});

/**
 * The bloc is registered before the wait, so it is disposed even if loading never ends and the
 * expectation fails.
 */
async function opened<B extends { dispose(): void; currentState: { loading: boolean } }>(bloc: B): Promise<B> {
  blocs.push(bloc);
  await vi.waitFor(() => expect(bloc.currentState.loading).toBe(false));
  return bloc;
}

/** Pieces, batch by batch. */
const stockOf = async (key: GoodsKey) =>
  (await developmentService()).world
    .store(Stock)
    .everyBatchOf(goodsId(key), room)
    .map(({ pieces }) => pieces);

/**
 * Takes the pieces straight from the service's stock, without any page. A sale of 8 pieces of
 * amoxicillin turns the batches from 288 and 1440 into 280 and 1440.
 */
async function sell(key: GoodsKey, pieces: number) {
  const { world } = await developmentService();
  world.store(Stock).take(room, [{ goods: world.store(Catalogue).find(goodsId(key))!, pieces }]);
}

/**
 * The goods info is loaded from the service and handed out for one search only. Await this before
 * asking a bloc to add goods, or the search isn't scripted yet.
 */
const pick = async (key: GoodsKey) =>
  vi.spyOn(InventoryMedicineSearchPage, "show").mockResolvedValueOnce(await GoodsAgent.getGoodsInfo(goodsId(key)));

/**
 * Unlike `pick`, this answer stays until the test ends, so a summary that is tried again gets the
 * same one.
 */
const settleWith = (action: InventorySubTaskNotCheckDialogAction) =>
  vi.spyOn(InventorySubTaskNotCheckDialog, "show").mockResolvedValue({ action });

/** Loses the answer to the next request with this path. `arrives` tells whether the service gets the request. */
function loseNext(path: RegExp, arrives: boolean) {
  // The original method is kept before the spy replaces it, and is called with KIVApiNetwork as
  // `this` because destructuring detaches it.
  const { post } = KIVApiNetwork;
  const spy = vi.spyOn(KIVApiNetwork, "post").mockImplementation(async (to: string, options: any) => {
    if (!path.test(to)) return post.call(KIVApiNetwork, to, options);
    // Restoring at the first match limits the loss to one request; a retry reaches the service
    // normally.
    spy.mockRestore();
    // Waiting for the service first means its changes are made before the caller sees the error.
    // Without `arrives` the service learns nothing, though the caller gets the same error.
    if (arrives) await post.call(KIVApiNetwork, to, options);
    throw new Error("offline");
  });
}

const orders = async () => (await InventoryAgent.getGoodsStocksCheckOrders({})).rows!;

// Amoxicillin lies in two batches, of 12 and 60 packages with 24 pieces each.

describe("a single sheet", () => {
  // Without options this is a new sheet; the tests pass an id for a submitted sheet, a draft id to
  // resume one, or search parameters to limit the scope.
  const open = (options: CheckSheetOptions = {}) => opened(new InventoryCheckCreatePageBloc(options));

  /** Counts the first batch of amoxicillin. */
  async function count(bloc: InventoryCheckCreatePageBloc, pieceCount: number) {
    // The search and the batch dialog are both scripted before requestAddGood opens them. The
    // dialog hands back its first line only, so the second batch of 1440 pieces stays uncounted.
    await pick("amoxicillin");
    vi.spyOn(InventoryCheckMultipleBatchDialog, "show").mockImplementationOnce(async ({ taskGoodItemList }) => [
      taskGoodItemList[0]!.counted({ pieceCount }),
    ]);
    await bloc.requestAddGood(false);
    return bloc;
  }

  // Reviews as the head office's manager on a freshly opened page, then signs the stock keeper in
  // again so that the test can go on as before. The comment goes along with either decision, but
  // it shows up in the refusal text.
  async function review(id: string, pass: boolean) {
    await signInAs("manager", "headOffice");
    vi.spyOn(InventoryDialog, "show").mockResolvedValueOnce({ status: true, comment: "请复盘" });
    await (await open({ id })).requestReview(pass);
    await signInAs("stockKeeper");
  }

  async function submitForReview(pieces: number) {
    // With this setting a finished sheet waits for review and leaves the stock alone. It holds for
    // the rest of the test, so later sheets wait as well.
    (await developmentService()).world.store(ChainReviews).stockCheckChainReview = 1;
    await (await count(await open(), pieces)).requestFinishCheck();
    return (await orders()).find(({ status }) => status === InventoryCheckDetailStatus.waitVerify)!.id!;
  }

  test("who finds less than is reserved is asked, because a bill or an order may then lack it", async () => {
    const { world } = await developmentService();
    const goods = world.store(Catalogue).find(goodsId("amoxicillin"))!;
    // 288 pieces are the whole first batch, 12 packages of 24. Counting 286 falls 2 short of the
    // reservation, although the second batch holds plenty more.
    world.store(Stock).lock("transfer", room, [{ goods, pieces: 288 }]);
    const bloc = await count(await open(), 286);
    expect(bloc.currentState.detail!.list[0]!.reservedDisplay).toBe("12盒");
    // Only the next question is declined. The second attempt falls back to the default agreement,
    // which is why the same call then books 286 and closes the page.
    asked.mockResolvedValueOnce(DialogIndex.negative);
    await bloc.requestFinishCheck();
    expect([asked.mock.lastCall![0], pop.mock.calls]).toEqual(["库存已被锁定", []]);
    await bloc.requestFinishCheck();
    expect([await stockOf("amoxicillin"), pop.mock.calls.length]).toEqual([[286, 1440], 1]);
  });

  test("so is who takes uncounted goods for lost", async () => {
    const { world } = await developmentService();
    const goods = world.store(Catalogue).find(goodsId("cefixime"))!;
    world.store(Stock).lock("bill", room, [{ goods, pieces: 6 }]);
    // Amoxicillin is counted at its recorded 288, so it gives no cause for a question. Cefixime
    // lies in the same scope and is left uncounted with 6 pieces reserved.
    const bloc = await count(await open({ searchParams: { customTypeId: ["custom-antibiotics"] } }), 288);
    // Emptying what wasn't counted sets cefixime to 0, which is below the 6 reserved pieces. The
    // user declines, so its 240 pieces must remain.
    settleWith(InventorySubTaskNotCheckDialogAction.changZero);
    asked.mockResolvedValueOnce(DialogIndex.negative);
    await bloc.requestFinishCheck();
    expect(asked.mock.lastCall![1]).toContain("头孢克肟分散片的实盘数量少于已锁定的数量");
    expect(await stockOf("cefixime")).toEqual([240]);
  });

  test("a count outlives its page, is checked against the books of today, and becomes the stock", async () => {
    // The page is disposed without going back or finishing, so the count can only come from the
    // local draft.
    (await count(await open(), 250)).dispose();
    await sell("amoxicillin", 8);
    const [draft] = await localDrafts.getAllDrafts();
    const bloc = await open({ draftId: draft!.__draftId });

    // Declining must leave the 280 pieces that the sale left. Agreeing afterwards books the count
    // of 250 itself, not a difference from the old 288, and removes the local draft.
    asked.mockResolvedValueOnce(DialogIndex.negative);
    await bloc.requestFinishCheck();
    expect(asked.mock.lastCall![0]).toBe("账面库存已变化");
    expect(await stockOf("amoxicillin")).toEqual([280, 1440]);

    await bloc.requestFinishCheck();
    expect(await stockOf("amoxicillin")).toEqual([250, 1440]);
    expect(await localDrafts.getAllDrafts()).toEqual([]);
  });

  test("a shared draft brings today's books along, and its batches get their numbers from the stock", async () => {
    // Going back is what puts the draft where colleagues find it.
    await (await count(await open(), 250)).requestBackPage();
    await sell("amoxicillin", 8);
    const [draft] = await onlineCheckDraftRows.list();
    const { list } = (await open({ onlineDraftId: draft!.id })).currentState.detail!;
    // The line keeps the stock at the time of the draft, 288 pieces or 12 packages, next to the
    // current one: 280 pieces are 11 packages of 24 and 16 pieces.
    expect(list.map((line) => [line.draftLastStockDisplay, line.beforeStockDisplay])).toEqual([["12盒", "11盒16粒"]]);
    // The batch number may arrive after loading has ended, hence the wait.
    await vi.waitFor(() => expect(list[0]!.batchNo).toBeTruthy());
  });

  test("a sheet that a colleague finishes is no draft any more", async () => {
    await (await count(await open(), 250)).requestBackPage();
    const [draft] = await onlineCheckDraftRows.list();
    // Both pages hold the same shared draft before either is finished, so the late one still has
    // the old count of 250.
    const [bloc, late] = [await open({ onlineDraftId: draft!.id }), await open({ onlineDraftId: draft!.id })];
    await (await count(bloc, 240)).requestFinishCheck();
    expect([await stockOf("amoxicillin"), await onlineCheckDraftRows.list()]).toEqual([[240, 1440], []]);

    // The late page learns that the draft is gone and the user declines. The stock staying at 240
    // shows that its 250 wasn't sent.
    asked.mockResolvedValueOnce(DialogIndex.negative);
    await late.requestFinishCheck();
    expect([asked.mock.lastCall![1], (await stockOf("amoxicillin"))[0]]).toEqual([
      "草稿已被删除或已提交，是否仍要提交？",
      240,
    ]);
  });

  test("what a colleague has counted in a draft meanwhile is dropped only on the user's word", async () => {
    await (await count(await open(), 250)).requestBackPage();
    const [draft] = await onlineCheckDraftRows.list();
    const [mine, colleagues] = [await open({ onlineDraftId: draft!.id }), await open({ onlineDraftId: draft!.id })];
    // The colleague saves 240 into the shared draft, while the first page still holds the 250 it
    // was opened with.
    await (await count(colleagues, 240)).requestBackPage();
    // After the user declines, the number of orders must be unchanged; the question comes before
    // anything is submitted.
    asked.mockResolvedValueOnce(DialogIndex.negative);
    const before = (await orders()).length;
    await mine.requestFinishCheck();
    expect([asked.mock.lastCall![1], (await orders()).length]).toEqual([
      "草稿已被同事修改，是否仍按此处的内容提交？",
      before,
    ]);
  });

  test("a sheet that has arrived without an answer is done, whatever wasn't counted", async () => {
    const bloc = await count(await open({ searchParams: { customTypeId: ["custom-antibiotics"] } }), 250);
    settleWith(keep);
    // The service books the sheet but the page sees an error. Here the list of orders can still be
    // read afterwards, and the page ends as after a success: closed, with no local draft left.
    loseNext(/orders$/, true);
    await bloc.requestFinishCheck();
    expect([pop.mock.calls.length, await localDrafts.getAllDrafts()]).toEqual([1, []]);
  });

  test("a sheet that may have arrived is no draft for colleagues, and stays one sheet when it is resumed", async () => {
    const before = (await orders()).length;
    const bloc = await count(await open(), 250);
    loseNext(/orders$/, true);
    // The lookup of orders fails too, so the page can't find out whether its sheet arrived.
    vi.spyOn(InventoryAgent, "getGoodsStocksCheckOrders").mockRejectedValueOnce(new Error("offline"));
    await bloc.requestFinishCheck();
    await bloc.requestBackPage();
    bloc.dispose();
    const [draft, ...others] = await localDrafts.getAllDrafts();
    // Exactly one local draft remains and none is shared. A colleague who took it over could
    // otherwise submit the same count again.
    expect([others, await onlineCheckDraftRows.list()]).toEqual([[], []]);
    // Resuming the local draft must lead to the sheet the service already has: one more order than
    // before, not two.
    await (await open({ draftId: draft!.__draftId })).requestFinishCheck();
    expect([(await orders()).length - before, await localDrafts.getAllDrafts()]).toEqual([1, []]);
  });

  // The columns after the title are the new count, the number of sheets made and the pieces left
  // in the first batch. With a recount the sheet of 250 has already arrived, so 240 needs a second
  // one.
  test.each([
    ["is sent again stays one sheet", undefined, 1, 250],
    ["is changed first is booked as changed", 240, 2, 240],
  ])("a sheet whose answer got lost and that %s", async (_, recount, sheets, stock) => {
    const before = (await orders()).length;
    const bloc = await count(await open(), 250);
    loseNext(/orders$/, true);
    vi.spyOn(InventoryAgent, "getGoodsStocksCheckOrders").mockRejectedValueOnce(new Error("offline"));
    await bloc.requestFinishCheck();
    // With its outcome unknown, the page stays open and keeps the draft.
    expect([pop.mock.calls.length, (await localDrafts.getAllDrafts()).length]).toEqual([0, 1]);
    if (recount) await count(bloc, recount);
    // Two calls at once stand for a double tap; they must produce one submission and close the
    // page once.
    await Promise.all([bloc.requestFinishCheck(), bloc.requestFinishCheck()]);
    expect([(await orders()).length - before, (await stockOf("amoxicillin"))[0], pop.mock.calls.length]).toEqual([
      sheets,
      stock,
      1,
    ]);
  });

  // Only the second batch of amoxicillin is left uncounted by the helper: `keep` leaves its 1440
  // pieces, `changZero` empties it.
  test.each([
    [keep, 1440],
    [changZero, 0],
  ])("what wasn't counted in the scope is kept or emptied (%i); other goods stay out", async (action, left) => {
    // Read beforehand, so that ibuprofen can be compared after the sheet has been booked; emptying
    // must not reach beyond the scope.
    const outside = await stockOf("ibuprofen");
    const bloc = await count(await open({ searchParams: { customTypeId: ["custom-antibiotics"] } }), 250);
    await pick("ibuprofen");
    await bloc.requestAddGood(false);
    expect(toast.mock.lastCall![0]).toBe("该商品不在本次盘点范围内");
    settleWith(action);
    await bloc.requestFinishCheck();
    expect([await stockOf("amoxicillin"), await stockOf("ibuprofen")]).toEqual([[250, left], outside]);
  });

  test("a review that comes late neither brings sold goods back nor books a loss twice", async () => {
    // Both sheets are counted at 280 while the books say 288, because the first is still waiting
    // and hasn't changed them. They report the same loss of 8 pieces.
    const first = await submitForReview(280);
    await (await count(await open(), 280)).requestFinishCheck();
    const second = (await orders()).find(
      ({ id, status }) => status === InventoryCheckDetailStatus.waitVerify && id !== first,
    )!;
    // The sale leaves 258. The first approval takes off the loss of 8, which gives 250, and the
    // second changes nothing. Booking the counts as they stand would give 280, and taking the loss
    // twice would give 242.
    await sell("amoxicillin", 30);
    await review(first, true);
    await review(second.id!, true);
    expect(await stockOf("amoxicillin")).toEqual([250, 1440]);
  });

  test("a refused sheet tells why, and its counts are put right in a new one", async () => {
    // 28 pieces, one package of 24 and 4 more, look like a typing error for 280, and show up below
    // as 1盒4粒.
    const id = await submitForReview(28);
    await review(id, false);
    const bloc = await open({ id });
    expect(bloc.currentState).toMatchObject({ refusal: "审核驳回：请复盘", canEdit: true, canRevoke: false });
    // Editing takes the counts of the refused sheet over into a new one, where the wrong line is
    // counted again.
    await bloc.requestEdit();
    expect(bloc.currentState.detail!.list.map((line) => line.currentStockDisplay)).toEqual(["1盒4粒"]);
    await (await count(bloc, 280)).requestFinishCheck();
    expect(await onlineCheckDraftRows.list()).toEqual([]);

    // The refused sheet no longer waits for review, so this finds the new one. It is revoked
    // before the manager approves it: that brings one message, and the stock keeps its 288 pieces.
    const again = (await orders()).find(({ status }) => status === InventoryCheckDetailStatus.waitVerify)!.id!;
    await (await open({ id: again })).requestRevoke();
    await review(again, true);
    expect([told.mock.calls.length, await stockOf("amoxicillin")]).toEqual([1, [288, 1440]]);
  });

  test("new checks begin in a store room that may be counted", async () => {
    await signInAs("manager", "lakeside");
    const config = (await userCenter.getInventoryChainConfig())!;
    // The configuration object is changed in place, so this must come before the pages are opened.
    // Both then start in room 1 instead of the first in the list.
    config.localPharmacyList[0]!.enableCheckInOnlyView = 1;
    const sheet = await open();
    const full = await opened(new InventoryFullCheckTaskInvoicePageBloc({}));
    const rooms = [sheet.currentState.detail!.pharmacy, full.currentState.detail.taskInfo.pharmacy];
    expect(rooms.map((room) => room?.no)).toEqual([1, 1]);
  });

  test("a drugstore's sheet is approved by its manager alone", async () => {
    const assistant = await signInAs("shopAssistant");
    const id = (await orders())[0]!.id!;
    // The request goes straight to the service, so the refusal comes from there and not from a
    // hidden button.
    await expect(assistant.put(`goods/approval-tasks/${id}/agree`)).rejects.toThrow("店长");
    await signInAs("shopkeeper");
    const bloc = await open({ id });
    // The approval details may come after the page has stopped loading, and the review is
    // requested only once the current task is known.
    await vi.waitFor(() => expect(bloc.currentState.approvalInstDetail?.currentTask).toBeDefined());
    vi.spyOn(InventoryDialog, "show").mockResolvedValueOnce({ status: true });
    await bloc.requestReview(true);
    expect((await orders())[0]!.status).toBe(InventoryCheckDetailStatus.finish);
  });

  test("the service refuses outdated books, impossible counts, and those who may not count", async () => {
    const service = await developmentService();
    // The line names no batch, so its recorded stock covers both: 12 and 60 packages make 72. Each
    // request below spoils one thing about it, and the stock must be untouched after all of them.
    const line = { goodsId: goodsId("amoxicillin"), beforePackageCount: 72, packageCount: 70 };
    const send = (person: "stockKeeper" | "cashier", ...list: object[]) =>
      signIn(service, person).post("goods/stocks/check/orders", { list });
    await expect(send("cashier", line)).rejects.toThrow("权限");
    await expect(send("stockKeeper", { ...line, beforePackageCount: 71 })).rejects.toMatchObject({
      error: { detail: { errorTitle: "部分商品的账面库存已变化", errorList: [{ msgs: ["请重新核对"] }] } },
    });
    await expect(send("stockKeeper", { ...line, packageCount: -1 })).rejects.toThrow("不正确");
    await expect(send("stockKeeper", line, line)).rejects.toThrow("重复");
    expect(await stockOf("amoxicillin")).toEqual([288, 1440]);
  });

  test("sheets are read by stock keepers only, and their costs by those who may see them", async () => {
    const service = await developmentService();
    const paths = ["goods/stocks/check/orders", `goods/stocks/check/orders/${(await orders())[0]!.id}`];
    const { inventory } = dataPermissionsOf(exampleClinics.riverside as never);
    // Prices are limited to managers here, so the same two paths must answer the stock keeper
    // without any cost field.
    vi.spyOn(inventory, "checkGoodsPrice", "get").mockReturnValue(PermittedTo.isManager);
    const tellsCosts = async (person: "stockKeeper" | "manager", path: string) =>
      /costAmount|totalCostPriceChange/.test(JSON.stringify(await signIn(service, person).get(path)));
    for (const path of paths) {
      await expect(signIn(service, "cashier").get(path)).rejects.toThrow("权限");
      expect([await tellsCosts("manager", path), await tellsCosts("stockKeeper", path)]).toEqual([true, false]);
    }
  });
});

describe("a full check", () => {
  const { counting, summary } = InventorySubTaskDetailsPageType;

  async function open(name: string, type = counting) {
    // Parts and the whole check are found by name among the tasks of whoever is signed in, so sign
    // in as the right person first.
    const task = (await InventoryAgent.getStockCheckTasks())!.find(({ taskName }) => taskName === name)!;
    return opened(new InventorySubtaskDetailsPageBloc(task, type));
  }

  async function count(bloc: InventorySubtaskDetailsPageBloc, key: GoodsKey, packageCount: number) {
    await pick(key);
    // The popup hands back the line it was given with the packages filled in. The bloc decides
    // which line that is, here all batches together.
    vi.spyOn(InventoryTaskPopupDialog, "show").mockImplementationOnce(async ({ taskGoodItem }) =>
      taskGoodItem.counted({ packageCount }),
    );
    await bloc.requestAddGoods(false);
    return bloc;
  }

  const counts = ({ currentState }: InventorySubtaskDetailsPageBloc) =>
    currentState.detailData!.list.map((line) => line.packageCount);

  test("counts stay on the device while the service is away, and join those of another device", async () => {
    const first = await count(await open("西药货架"), "amoxicillin", 70);
    // The request doesn't arrive, yet the page closes, since the count is kept on the device.
    loseNext(/submit$/, false);
    await first.requestBackPage();
    expect(pop).toHaveBeenCalledOnce();

    const { taskInfo, sig } = first.currentState.detailData!;
    // Stands for another device that works on the same part and sends smectite only.
    await signIn(await developmentService(), "stockKeeper").post(
      `goods/stock/check/cowork/job/${taskInfo!.parentTaskId}/submit`,
      {
        taskId: taskInfo!.taskId,
        sig,
        list: [{ goodsId: goodsId("smectite"), packageCount: 3 }],
      },
    );
    const second = await open("西药货架");
    // The local 70 and the 3 from the service are joined. Going back then submits both, so the
    // local draft goes and the next page reads the same counts from the service.
    expect(counts(second)).toEqual([70, 3]);
    await second.requestBackPage();
    expect(await checkTaskDraftManager.getAllDrafts()).toEqual([]);
    expect(counts(await open("西药货架"))).toEqual([70, 3]);
  });

  test("goods that are counted as a whole get today's books with one request", async () => {
    const first = await count(await count(await open("西药货架"), "amoxicillin", 70), "paracetamol", 5);
    expect(first.currentState.detailData!.list.map(({ batchId }) => batchId)).toEqual([undefined, undefined]);
    await sell("amoxicillin", 24);
    // Spying starts after the counting, which reads batches itself, so that only the requests of
    // the reopened page are counted.
    const [batches, sums] = [
      vi.spyOn(InventoryAgent, "getGoodsInfoBatches"),
      vi.spyOn(InventoryAgent, "getStockInPharmacyGoodsInfoList"),
    ];
    // One package of 24 was sold, so 72 became 71. Two goods are refreshed with a single request
    // for sums and none for batches.
    const [line] = (await open("西药货架")).currentState.detailData!.list;
    expect([line!.draftLastStockDisplay, line!.beforeStockDisplay]).toEqual(["72盒", "71盒"]);
    expect([batches.mock.calls.length, sums.mock.calls.length]).toEqual([0, 1]);
  });

  test("the parts add up to one sheet, sales since stay sold, and the rest goes into a draft", async () => {
    await (await count(await open("西药货架"), "amoxicillin", 50)).requestSubmit();
    const manager = await signInAs("manager");
    const { taskId } = (await InventoryAgent.getStockCheckTasks())![0]!;
    // The manager adds a second part of his own to the check, so amoxicillin is counted in two
    // places.
    await manager.post(`goods/stock/check/cowork/task/${taskId}/sub-tasks`, {
      taskName: "后库",
      ownerId: examplePeople.manager.id,
    });
    await (await count(await open("后库"), "amoxicillin", 20)).requestSubmit();
    await sell("amoxicillin", 24);
    const untouched = await stockOf("smectite");

    const bloc = await open("月末全盘", summary);
    settleWith(generatingDraft);
    // The first summary fails while it saves the draft for uncounted goods, and the user is told.
    // The second one runs through with the same answer.
    loseNext(/draft$/, false);
    await bloc.requestSummary();
    expect([asked.mock.lastCall![1], told.mock.lastCall![0]]).toEqual([
      expect.stringContaining("数量将相加"),
      "保存失败",
    ]);
    await bloc.requestSummary();
    expect(pop).toHaveBeenLastCalledWith(true);
    // 50 and 20 packages make 70 of the 72 on record, a loss of 2. The first batch had 12, one was
    // sold after the count, so 12 - 1 - 2 = 9 packages remain.
    expect([await stockOf("amoxicillin"), await stockOf("smectite")]).toEqual([[9 * 24, 1440], untouched]);
    expect((await onlineCheckDraftRows.list()).map(({ comment }) => comment)).toEqual([
      expect.stringMatching(/^\d{4}-\d\d-\d\d 全量盘点中未盘点的商品$/),
    ]);
    expect(await InventoryAgent.getStockCheckTasks()).toEqual([]);
  });

  test("a service may list each employee's count, and goods that he hasn't counted yet", async () => {
    // The real task info is read before the job request is replaced, as the replacement answers
    // with `sig` and `list` only.
    const { taskInfo, sig } = (await open("西药货架")).currentState.detailData!;
    const line = { goodsId: goodsId("amoxicillin"), medicineCadn: "阿莫西林胶囊", packageUnit: "盒" };
    const answer = (...list: object[]) =>
      vi
        .spyOn(InventoryAgent, "getStockCheckTaskJob")
        .mockImplementation(async () => JsonMapper.deserialize(CoCheckTaskData, { sig, list }));
    // A line without any count must be treated as uncounted goods, so the dialog for these gets
    // one entry.
    answer(line);
    const part = await opened(new InventorySubtaskDetailsPageBloc(taskInfo!, counting));
    const settle = settleWith(changZero);
    await part.requestSubmit();
    expect([settle.mock.lastCall![0].goodsInfoList.length, pop.mock.calls.length]).toEqual([1, 1]);

    // The same goods come from two parts, as separate lines. They need different row keys, and the
    // summary has to ask before it adds them up.
    answer({ ...line, taskId: "1", packageCount: 3 }, { ...line, taskId: "2", packageCount: 4 });
    const all = await opened(new InventorySubtaskDetailsPageBloc(taskInfo!, summary));
    const lines = all.currentState.detailData!.list;
    expect(new Set(lines.map(({ rowKey }) => rowKey)).size).toBe(2);
    await all.requestSummary();
    expect(asked.mock.calls.map(([, text]) => text)).toContainEqual(expect.stringContaining("阿莫西林胶囊在多个"));
  });

  test("a part is counted against the books of the store room that the service tells", async () => {
    const task = (await InventoryAgent.getStockCheckTasks())!.find(({ taskName }) => taskName === "西药货架")!;
    // A copy of the task without its store room forces the bloc to take the room from the job it
    // loads.
    const unknown = Object.assign(JsonMapper.copy(task), { pharmacy: undefined });
    const part = await opened(new InventorySubtaskDetailsPageBloc(unknown, counting));
    const read = vi.spyOn(InventoryAgent, "getGoodsInfoBatches");
    await count(part, "amoxicillin", 70);
    // The fourth argument is the number of the store room. Room 0 is valid, so a check for
    // truthiness would lose it.
    expect(read.mock.lastCall?.[3]).toBe(0);
  });

  test("answers that get lost at its end neither cost the draft nor make it twice", async () => {
    const part = await count(await open("西药货架"), "amoxicillin", 70);
    // The part is finished at the service although the answer is lost; the page has to close
    // without an error message.
    loseNext(/accomplish$/, true);
    await part.requestSubmit();
    expect([pop.mock.calls.length, told.mock.calls.length]).toEqual([1, 0]);
    await signInAs("manager");
    const bloc = await open("月末全盘", summary);
    settleWith(generatingDraft);
    // Each round loses one answer after the service has done the work, so the next attempt meets a
    // step that is already done. It must neither book the loss again nor save a second draft: 288
    // - 2 * 24 = 240.
    for (const path of [/submit$/, /draft$/]) {
      loseNext(path, true);
      await bloc.requestSummary();
    }
    await bloc.requestSummary();
    expect(pop).toHaveBeenLastCalledWith(true);
    expect([(await onlineCheckDraftRows.list()).length, await stockOf("amoxicillin")]).toEqual([1, [240, 1440]]);
  });

  test("it ends only when all parts have, and who counts a stopped one is sent back", async () => {
    const bloc = await count(await open("西药货架"), "amoxicillin", 70);
    const service = await developmentService();
    const path = `goods/stock/check/cowork/task/${bloc.currentState.detailData!.taskInfo!.parentTaskId}`;
    const manager = signIn(service, "manager");
    const { taskId, sig } = (await manager.get(path)).taskInfo;
    // The part is counted but not submitted, so the service refuses to end the whole check.
    await expect(manager.post(`goods/stock/check/cowork/job/${taskId}/submit`, { sig, submitFlag: 1 })).rejects.toThrow(
      "未完成",
    );
    // The part's owner may not delete the check; the manager can, while the stock keeper's page is
    // still open.
    await expect(signIn(service, "stockKeeper").delete(path)).rejects.toThrow("创建人");
    await manager.delete(path);

    // The page learns of the deletion only when it submits. It shows one message and publishes one
    // event through the agent.
    const sentBack = vi.spyOn(InventoryAgent.subTaskErrorPublisher, "next");
    await bloc.requestSubmit();
    expect([told.mock.lastCall![1], sentBack.mock.calls.length]).toEqual(["盘点任务已被删除", 1]);
  });

  test("a new one needs a name and an owner for each part, and is made once", async () => {
    const bloc = await opened(new InventoryFullCheckTaskInvoicePageBloc({}));
    const [first, second] = bloc.currentState.detail.subTaskInfoItems;
    // The two empty parts a new check starts with don't count as work; filling in the first does,
    // so going back asks and stays on a refusal.
    expect(bloc.hasUnsavedWork).toBe(false);
    Object.assign(first!, { taskName: "前柜", ownerId: examplePeople.stockKeeper.id });
    asked.mockResolvedValueOnce(DialogIndex.negative);
    await bloc.requestBackPage();
    expect(pop).not.toHaveBeenCalled();
    await bloc.requestSubmitCreateTask();
    expect(toast.mock.lastCall![0]).toBe("子任务2：请输入任务名");
    await bloc.requestDeleteSubTask(second!);
    // The check is created but the answer is lost. A further submission must not create it again,
    // so the list below holds it once, with its one part.
    loseNext(/task$/, true);
    await bloc.requestSubmitCreateTask();
    await bloc.requestSubmitCreateTask();
    const names = (await InventoryAgent.getStockCheckTasks())!.map(({ taskName }) => taskName);
    expect(names).toEqual([expect.stringMatching(/全量盘点$/), "前柜", "西药货架"]);

    const next = await opened(new InventoryFullCheckTaskInvoicePageBloc({}));
    for (const part of next.currentState.detail.subTaskInfoItems)
      Object.assign(part, { taskName: "后柜", ownerId: examplePeople.stockKeeper.id });
    // This time nothing arrives, so the page must report a failure. The totals below span both
    // checks: one page closed and one message shown.
    loseNext(/task$/, false);
    await next.requestSubmitCreateTask();
    // it isn't taken for the first one, which has the same name
    expect([pop.mock.calls.length, told.mock.calls.length]).toEqual([1, 1]);
  });
});
