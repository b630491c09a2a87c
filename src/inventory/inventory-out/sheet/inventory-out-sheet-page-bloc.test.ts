/*
 * Runs the bloc of the stock-out sheet against the development service, and checks the stock,
 * orders and drafts that are left afterwards. Navigation, toasts and dialogs are mocks: they
 * answer for the user, and their calls tell whether the page closed or complained. Lost answers
 * are imitated by spies on the agent which let a request through, or don't, and then fail. Most
 * tests open a sheet, add goods, finish or leave, and often open the resulting draft again through
 * sourceOf. Blocs are collected as they are opened, so that the clean-up can dispose of them.
 */
import { signIn } from "@service/testing";
import { type GoodsKey, goodsId } from "@service/world/goods/example-goods";
import { exampleClinics } from "@service/world/people/example-people";
import { ChainReviews } from "@service/world/stock/chain-reviews";
import { Stock } from "@service/world/stock/stock";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { AppState } from "@/base-business/app-state";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { InventoryMedicineSearchPage } from "@/inventory/inventory-goods/list/inventory-medicine-search-page";
import { InventoryInAgent } from "@/inventory/inventory-in/data/inventory-in-agent";
import { InventoryDialog } from "@/inventory/orders/dialogs/inventory-dialog";
import { sourceOf } from "@/inventory/orders/sheet/order-sheet-bloc";
import { TakeOutDialog } from "@/inventory/orders/take-out/take-out-dialog";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { InventoryOutAgent } from "../data/inventory-out-agent";
import { InventoryOutDraftManage } from "../data/inventory-out-draft-manage";
import { InventoryOutStatus, InventoryOutType } from "../data/stock-out-codes";
import { InventoryOutSheetDetails } from "../data/stock-out-orders";
import { inSheetListTransRevertReqList } from "../data/stock-out-requests";
import { type InventoryOutSheetOptions, InventoryOutSheetPageBloc } from "./inventory-out-sheet-page-bloc";

/**
 * Calls of vi.mock are moved above the imports, so the functions that their factories use have to
 * be created by vi.hoisted.
 */
const { pop, toast, asked, told, picked } = vi.hoisted(() => ({
  pop: vi.fn(),
  toast: vi.fn(),
  asked: vi.fn(),
  told: vi.fn(),
  picked: vi.fn(),
}));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: { pop } }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
// DialogIndex is passed through from the real module, because answers are compared with its
// values; only the two dialogs are replaced.
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  DialogIndex: (await vi.importActual<any>("@/base-ui/dialog/dialog-buttons")).DialogIndex,
  showQueryDialog: asked,
  showConfirmDialog: told,
}));
vi.mock("@/inventory/orders/dialogs/pick-clinic", () => ({ pickClinic: picked }));

failOnLeaks();
const { frmLoss, picking, produce, revert } = InventoryOutType;
const { waitAgree, waitConfirm, pass, refused, revoke } = InventoryOutStatus;
const { clinicId } = exampleClinics.riverside;
const herbal = { no: 1 } as PharmacyListItem;
const localDrafts = InventoryOutDraftManage.inventoryOutDraftManageInstance;
const blocs: InventoryOutSheetPageBloc[] = [];

beforeEach(async () => {
  await resetHost();
  await signInAs("stockKeeper");
  // By default the user agrees to every question. A test that needs a refusal overrides this,
  // mostly for one answer.
  asked.mockResolvedValue(DialogIndex.positive);
  vi.spyOn(InventoryDialog, "show").mockResolvedValue({ status: true, comment: "原因" });
});
// The blocs go first, and the drafts on the device are removed while the user is still signed in.
// Restoring puts the spied methods back; resetting also clears the calls and answers of the
// hoisted mocks, so that counts of pop start at 0 in each test.
afterEach(async () => {
  for (const bloc of blocs.splice(0)) bloc.dispose();
  for (const { __draftId } of await localDrafts.getAllDrafts()) await localDrafts.removeDraft(__draftId!);
  vi.restoreAllMocks();
  vi.resetAllMocks();
  await signOut();
});

/**
 * Waits for the detail, since an existing order or draft is loaded only after the bloc is built.
 * Tests may therefore use currentState.detail at once.
 */
async function open(options: InventoryOutSheetOptions) {
  const bloc = new InventoryOutSheetPageBloc(options);
  blocs.push(bloc);
  await vi.waitFor(() => expect(bloc.currentState.detail).toBeDefined());
  return bloc;
}

/** `batchIndex` counts the goods' batches, the first to expire first. */
async function addGoods(
  bloc: InventoryOutSheetPageBloc,
  key: GoodsKey,
  packageCount: number,
  pieceCount = 0,
  batchIndex?: number,
) {
  const [goods] = await InventoryAgent.getStockInPharmacyGoodsInfoList({ goodsIds: [goodsId(key)] });
  // Without a batchIndex, position -1 yields undefined, which stands for a line that names no
  // batch.
  const batch = (await InventoryAgent.getGoodsInfoBatches(goodsId(key), false))?.[batchIndex ?? -1];
  vi.spyOn(InventoryMedicineSearchPage, "show").mockResolvedValue(goods);
  vi.spyOn(TakeOutDialog, "show").mockResolvedValue({ packageCount, pieceCount, batch });
  await bloc.requestAddGoods();
}

/**
 * Reads the stock from the service's own store and not through the agent, so spies on the agent
 * can't distort it. The total counts pieces: a package of ibuprofen is 20 of them, one of
 * paracetamol 12.
 */
async function stockOf(key: GoodsKey): Promise<number> {
  const stock = (await developmentService()).world.store(Stock);
  return stock.levelOf(stock.batchesOf(goodsId(key), { clinicId })).total;
}

/**
 * Without a status, orders of every status are asked for. Tests that take the first row after
 * submitting rely on the newest order coming first.
 */
const orders = async (status?: number) => (await InventoryOutAgent.getInventoryOutList({ status })).rows!;
const onlineDrafts = () => InventoryOutAgent.onlineDrafts.list();

test("two presses write the goods off once, and the draft goes", async () => {
  const before = await stockOf("ibuprofen");
  const bloc = await open({ type: frmLoss });
  await addGoods(bloc, "ibuprofen", 1, 4);
  await addGoods(bloc, "ibuprofen", 0, 6);
  // Both additions end up in one line: 4 + 6 = 10 pieces, and 1 package with 10 of 20 pieces
  // counts as 1.5. The check is repeated until it holds, as the draft may be written after the
  // goods were added.
  await vi.waitFor(async () =>
    expect(await localDrafts.getAllDrafts()).toMatchObject([{ kindCount: 1, count: 1.5, list: [{ pieceCount: 10 }] }]),
  );

  // Both calls start before either has an answer, as with a double press. 1 package and 10 pieces
  // are 30 pieces; a second order would make it 60.
  await Promise.all([bloc.requestFinishInventoryOut(), bloc.requestFinishInventoryOut()]);
  expect(await stockOf("ibuprofen")).toBe(before - 30);
  expect([pop.mock.calls.length, told.mock.calls, await localDrafts.getAllDrafts()]).toEqual([1, [], []]);
});

test("an order whose answer was lost isn't made again, also from its draft", async () => {
  const before = await stockOf("ibuprofen");
  const bloc = await open({ type: frmLoss });
  await addGoods(bloc, "ibuprofen", 1);
  // The real methods are taken out before the spies are set. Otherwise the replacements would call
  // themselves.
  const { postInventoryOutSheet: post, getInventoryOutList: list } = InventoryOutAgent;
  const lost = () => Promise.reject(new Error("lost"));
  // The service carries out the order and only then does the answer fail. Because the list fails
  // as well, the bloc can't find out whether the order exists, and has to say so.
  const sent = vi.spyOn(InventoryOutAgent, "postInventoryOutSheet").mockImplementation((body) => post(body).then(lost));
  const away = vi.spyOn(InventoryOutAgent, "getInventoryOutList").mockImplementation(lost);
  await bloc.requestFinishInventoryOut();
  expect(told).toHaveBeenLastCalledWith("提示", expect.stringContaining("无法确认"));
  await bloc.requestBackPage();
  // The unconfirmed order stays a draft of the device and isn't handed to the service as a draft.
  expect(await onlineDrafts()).toEqual([]);

  away.mockImplementation(list);
  const again = await open(sourceOf((await localDrafts.getAllDrafts())[0]!));
  const listReload = vi.spyOn(InventoryOutAgent.inventoryOutStatusPublisher, "next");
  await again.requestFinishInventoryOut();
  // The order was sent once in all: the second page finds it in the list, which answers again, and
  // finishes without sending. The two pops are those of leaving the first page and of finishing
  // the second.
  expect([sent.mock.calls.length, listReload.mock.calls.length, pop.mock.calls.length]).toEqual([1, 1, 2]);
  expect([await stockOf("ibuprofen"), await localDrafts.getAllDrafts()]).toEqual([before - 20, []]);

  // A later order isn't mistaken for the one that was found: 20 pieces from before and 2 × 20 now
  // make 60.
  const next = await open({ type: frmLoss });
  await addGoods(next, "ibuprofen", 2);
  await next.requestFinishInventoryOut();
  expect([await stockOf("ibuprofen"), pop.mock.calls.length]).toEqual([before - 60, 3]);
});

test("an order isn't made again from its draft if the application ended while it was sent", async () => {
  const before = await stockOf("ibuprofen");
  const ended = await open({ type: frmLoss });
  await addGoods(ended, "ibuprofen", 1);
  const { postInventoryOutSheet: post } = InventoryOutAgent;
  const sent = vi.spyOn(InventoryOutAgent, "postInventoryOutSheet").mockImplementationOnce(async (body) => {
    await post(body);
    // A promise that never settles stands for the end of the application: the first page gets
    // neither answer nor error, so the second can rely only on what was stored before the answer
    // was due.
    return new Promise(() => {});
  });
  // Not awaited, because it never finishes. The next line waits until the order has reached the
  // stock.
  void ended.requestFinishInventoryOut();
  await vi.waitFor(async () => expect(await stockOf("ibuprofen")).toBe(before - 20));

  const again = await open(sourceOf((await localDrafts.getAllDrafts())[0]!));
  // A second post would get through, since the replacement holds for one call, and would show both
  // in the count of the spy and as another 20 pieces.
  await again.requestFinishInventoryOut();
  expect([sent.mock.calls.length, await stockOf("ibuprofen")]).toEqual([1, before - 20]);
});

test("a draft that is open on two pages is submitted once, and doesn't come back", async () => {
  const before = await stockOf("ibuprofen");
  const covered = await open({ type: frmLoss });
  await addGoods(covered, "ibuprofen", 1);
  // The draft has to be on the device before the second page can be opened from it.
  await vi.waitFor(async () => expect(await localDrafts.getAllDrafts()).toHaveLength(1));
  const above = await open(sourceOf((await localDrafts.getAllDrafts())[0]!));
  await above.requestFinishInventoryOut();
  expect(asked).not.toHaveBeenCalled();

  // The covered page still holds the submitted content. Finishing and leaving each ask once, which
  // makes two questions, and refusing both neither takes goods again nor writes the draft back.
  asked.mockResolvedValue(DialogIndex.negative);
  await covered.requestFinishInventoryOut();
  await covered.requestBackPage();
  expect(asked).toHaveBeenCalledTimes(2);
  expect([await stockOf("ibuprofen"), await localDrafts.getAllDrafts()]).toEqual([before - 20, []]);
});

test("an open order follows a colleague's decision when the user comes back to it", async () => {
  const [{ id } = {}] = await orders(waitConfirm);
  // Both pages are loaded before the decision, so mine still shows the order as waiting until the
  // signal that the user came back makes it load again.
  const [mine, hers] = [await open({ id }), await open({ id })];
  await hers.requestConfirm(true);
  AppState.returnObserver.next();
  await vi.waitFor(() => expect(mine.currentState.detail?.status).toBe(pass));
});

test.each([
  ["before", "stockKeeper"],
  ["by a colleague", "manager"],
] as const)("an order that never arrived isn't taken for an equal one that was made %s", async (_, maker) => {
  const post = vi.spyOn(InventoryOutAgent, "postInventoryOutSheet");
  if (maker !== "stockKeeper") await signInAs(maker);
  // The first round makes a real order, by the maker of the row. The second enters an equal one as
  // the stock keeper, but its request fails before it reaches the service.
  for (const arrives of [true, false]) {
    if (!arrives) post.mockRejectedValueOnce(new Error("away"));
    if (!arrives && maker !== "stockKeeper") await signInAs("stockKeeper");
    const bloc = await open({ type: frmLoss });
    await addGoods(bloc, "ibuprofen", 1);
    await bloc.requestFinishInventoryOut();
  }
  // One pop belongs to the order that was made. The other page stays open and its draft is kept,
  // because the equal order is recognized as a different one.
  expect([pop.mock.calls.length, (await localDrafts.getAllDrafts()).length]).toEqual([1, 1]);
});

test.each([
  ["arrived", true],
  ["got lost", false],
])("a step without an answer that %s is done once, and nobody else is blamed", async (_, arrives) => {
  const { id } = (await orders(waitConfirm))[0]!;
  const bloc = await open({ id });
  const send = InventoryOutAgent.putConfirmInventoryOutSheet;
  // The step fails for the page in both rows, but in the first the service has already carried it
  // out. Only one call is replaced, so a repetition goes through.
  vi.spyOn(InventoryOutAgent, "putConfirmInventoryOutSheet").mockImplementationOnce(async (...request) => {
    if (arrives) await send(...request);
    throw new Error("lost");
  });
  const listReload = vi.spyOn(InventoryOutAgent.inventoryOutStatusPublisher, "next");
  await bloc.requestConfirm(true);
  // If the step arrived, the page closes without a message and the list is told to reload. If it
  // got lost, the page stays open with one message and the list isn't disturbed.
  expect([pop.mock.calls.length, told.mock.calls.length, listReload.mock.calls.length > 0]).toEqual(
    arrives ? [1, 0, true] : [0, 1, false],
  );
  if (!arrives) await bloc.requestConfirm(true);
  expect([pop.mock.calls.length, (await orders(pass)).some((order) => order.id === id)]).toEqual([1, true]);
});

test("a step that never arrived isn't taken for a colleague's, who may have decided otherwise", async () => {
  const { id } = (await orders(waitConfirm))[0]!;
  const bloc = await open({ id });
  // The colleague has a connection of her own, so the application stays signed in as the stock
  // keeper.
  const colleague = signIn(await developmentService(), "manager");
  vi.spyOn(InventoryOutAgent, "putConfirmInventoryOutSheet").mockImplementationOnce(async (_, body) => {
    // The colleague sends the same decision. The order then has the status that the user wanted,
    // yet the page must not close as if the step had been the user's own.
    await colleague.put(`goods/stocks/out/orders/${id}/confirm`, { ...body });
    throw new Error("lost");
  });
  await bloc.requestConfirm(true);
  expect([pop.mock.calls.length, told.mock.calls.length]).toEqual([0, 1]);
});

test.each([
  ["the service doesn't name", undefined],
  ["the clinic has given up", { no: 7 }],
])("a draft whose store room %s takes from the one that is listed", async (_, pharmacy) => {
  await signInAs("manager", "lakeside");
  const begun = await open({ type: frmLoss, pharmacy: herbal });
  await begun.requestChangeComment("待续");
  await begun.requestBackPage();
  const [draft] = await onlineDrafts();
  const load = InventoryOutAgent.onlineDrafts.load;
  // Only the store room of the loaded draft is replaced; the rest comes from the service. The real
  // method is called with its object, because taking it out has detached it.
  vi.spyOn(InventoryOutAgent.onlineDrafts, "load").mockImplementation(async (id) =>
    Object.assign(await load.call(InventoryOutAgent.onlineDrafts, id), { pharmacy }),
  );
  // The draft is opened with the store room of the list, as the list page does. That one has to
  // win over an absent or unknown room in the draft.
  const resumed = await open({ ...sourceOf(draft!), pharmacy: herbal });
  await vi.waitFor(() => expect(resumed.currentState.detail?.pharmacy).toMatchObject(herbal));
});

test.each([
  ["nobody picks", picking, 1, () => toast, "请选择领用人"],
  ["there is too little", frmLoss, 9999, () => told, "库存不足"],
])("nothing leaves when %s", async (_, type, count, voice, message) => {
  const before = await stockOf("ibuprofen");
  const bloc = await open({ type });
  await addGoods(bloc, "ibuprofen", count);
  await bloc.requestFinishInventoryOut();
  // Joining the calls turns all their arguments into one text, so the message is found whichever
  // argument holds it.
  expect(voice().mock.calls.join()).toContain(message);
  expect([await stockOf("ibuprofen"), pop.mock.calls]).toEqual([before, []]);
});

test("who chooses another clinic begins anew, without a store room of his own", async () => {
  await signInAs("manager", "headOffice");
  const bloc = await open({ type: frmLoss, pharmacy: herbal });
  expect(bloc.currentState.detail?.pharmacy).toMatchObject(herbal);
  await addGoods(bloc, "ibuprofen", 2);
  // Choosing the clinic drops the 2 packages that were added for the head office, as well as the
  // store room. The request must therefore hold a single line of 1 package: toMatchObject also
  // compares the length of a list.
  picked.mockResolvedValue({ id: clinicId, name: "滨江诊所" });
  await bloc.requestSelectClinics();
  await addGoods(bloc, "ibuprofen", 1);
  const sent = vi.spyOn(InventoryOutAgent, "postInventoryOutSheet");
  await bloc.requestFinishInventoryOut();
  const list = [{ packageCount: 1 }];
  expect(sent.mock.lastCall![0]).toMatchObject({ fromOrganId: clinicId, pharmacyNo: undefined, list });
  expect(told.mock.calls).toEqual([]);
});

test("expired goods are used only when the user insists", async () => {
  const before = await stockOf("paracetamol");
  const bloc = await open({ type: produce });
  // Position 0 is the batch that expires first. The first attempt is refused by the user and takes
  // nothing; the second gets the default consent and takes 1 package of 12 pieces.
  await addGoods(bloc, "paracetamol", 1, 0, 0);
  asked.mockResolvedValueOnce(DialogIndex.negative);
  await bloc.requestFinishInventoryOut();
  expect(await stockOf("paracetamol")).toBe(before);
  await bloc.requestFinishInventoryOut();
  expect(await stockOf("paracetamol")).toBe(before - 12);
});

test("a line without a batch leaves the named batch to the line that names it", async () => {
  const bloc = await open({ type: frmLoss });
  // The first line leaves the batch open and the second names the one at position 1. The order
  // must go through without a message, with 3 + 8 = 11 packages.
  await addGoods(bloc, "paracetamol", 3);
  await addGoods(bloc, "paracetamol", 8, 0, 1);
  await bloc.requestFinishInventoryOut();
  expect([told.mock.calls, (await orders())[0]?.count]).toEqual([[], 11]);
});

test("a draft goes to the service, is overwritten only with consent, and is submitted once", async () => {
  const first = await open({ type: frmLoss });
  await addGoods(first, "ibuprofen", 2);
  await first.requestBackPage();
  expect(await localDrafts.getAllDrafts()).toEqual([]);

  const source = sourceOf((await onlineDrafts())[0]!);
  // All three pages load the same state of the draft before any of them changes it, so each later
  // save or submission meets a draft that has moved on.
  const [mine, colleagues, late] = [await open(source), await open(source), await open(source)];
  await colleagues.requestChangeComment("他的");
  await colleagues.requestBackPage();
  await mine.requestChangeComment("我的");
  asked.mockResolvedValueOnce(DialogIndex.negative);
  // The refusal keeps the draft unsent. Leaving the page then asks another question, and the
  // default consent overwrites the colleague's comment.
  await mine.requestFinishInventoryOut();
  expect(asked).toHaveBeenLastCalledWith("", "草稿已被同事修改，是否仍按此处的内容提交？");
  await mine.requestBackPage();
  expect(asked).toHaveBeenLastCalledWith("", "草稿已被他人修改，是否覆盖？", "保存", "不保存");

  // A page opened now has the current content and submits it, which uses up the draft. The late
  // page is refused once, so only this order exists so far, with the comment of the overwriting
  // page.
  await (await open(source)).requestFinishInventoryOut();
  asked.mockResolvedValueOnce(DialogIndex.negative);
  await late.requestFinishInventoryOut();
  expect(asked).toHaveBeenLastCalledWith("", "草稿已被删除或已提交，是否仍要提交？");
  const [made, { length }] = [(await orders())[0], await orders()];
  expect([made, await onlineDrafts()]).toMatchObject([{ count: 2, comment: [{ content: "我的" }] }, []]);
  // This time the user consents, and the late page makes one more order although its draft is
  // gone.
  await late.requestFinishInventoryOut();
  expect([told.mock.calls, await orders()]).toMatchObject([[], { length: length + 1 }]);
});

test("goods that a colleague's draft takes from several batches are taken from these", async () => {
  const batchs = [
    { batchId: "1", packageCount: 2 },
    { batchId: "2", packageCount: 3 },
  ];
  // One line of 5 packages with batches of 2 and 3 has to become two lines, one for each batch,
  // with its own count.
  vi.spyOn(KIVApiNetwork, "get").mockResolvedValueOnce({ list: [{ goodsId: "1", packageCount: 5, batchs }] });
  expect((await InventoryOutAgent.onlineDrafts.load("1")).list).toMatchObject(batchs);
});

test("a return that was begun elsewhere is finished with its delivery", async () => {
  const { id } = (await InventoryOutAgent.getInventoryInOrderForOut({})).rows![0]!;
  const delivery = await InventoryInAgent.getInventoryInSheetDetails({
    id: id!,
    withReturnLeft: "1",
    withStockId: "1",
  });
  const [line] = delivery.list!;
  line!.countReturnLeft();
  line!.setReturnCount(1);
  // The request is built from the return counts of the line, so the count has to be set before.
  const list = inSheetListTransRevertReqList([line!]);
  const content = { type: revert, fromOrganId: clinicId, inOrderId: id, list };
  // Saved through the agent with an empty order and ready content, so no bloc has seen the draft
  // before it is opened.
  await InventoryOutAgent.onlineDrafts.save(new InventoryOutSheetDetails(), content);
  const first = await open(sourceOf((await onlineDrafts())[0]!));
  await first.requestChangeComment("破损");
  // Saving and opening the draft again checks that the delivery and the lines outlast a round
  // trip, since the return can be finished only with them.
  await first.requestBackPage();
  await (await open(sourceOf((await onlineDrafts())[0]!))).requestFinishInventoryOut();
  expect([told.mock.calls, await onlineDrafts()]).toEqual([[], []]);
  expect((await orders())[0]).toMatchObject({ type: revert, count: 1, comment: [{ content: "破损" }] });
});

test("what is written in a draft that a colleague deletes can be saved as another one", async () => {
  const first = await open({ type: frmLoss });
  await first.requestChangeComment("他的");
  await first.requestBackPage();
  const source = sourceOf((await onlineDrafts())[0]!);
  const mine = await open(source);
  await mine.requestChangeComment("我的");
  const unchanged = await open(source);
  await (await open(source)).requestDeleteDraft();
  // Deleting a draft that is already gone still closes the page. The three pops are those of
  // leaving the first page and of the two deletions.
  await unchanged.requestDeleteDraft();
  expect(pop).toHaveBeenCalledTimes(3);
  // Nothing is left to overwrite, so the question is whether to save another draft. With consent
  // it goes to the service, and none remains on the device.
  await mine.requestBackPage();
  expect(asked).toHaveBeenLastCalledWith("", "草稿已被删除或已提交，是否另存为新草稿？");
  expect([await localDrafts.getAllDrafts(), await onlineDrafts()]).toMatchObject([
    [],
    [{ comment: [{ content: "我的" }] }],
  ]);
});

test("a draft that the service can't take stays on the device, and changes to it can be dropped", async () => {
  vi.spyOn(InventoryOutAgent.onlineDrafts, "save").mockRejectedValue(new Error("away"));
  const first = await open({ type: frmLoss });
  await first.requestChangeComment("原样");
  // The first attempt to leave keeps the page open, as the service didn't take the draft. The
  // second one closes it, with the draft left on the device.
  await first.requestBackPage();
  expect(pop).not.toHaveBeenCalled();
  await first.requestBackPage();
  expect(pop).toHaveBeenCalledOnce();

  const again = await open(sourceOf((await localDrafts.getAllDrafts())[0]!));
  await again.requestChangeComment("改过");
  // Refusing to save brings back the content with which the draft was opened, even if the change
  // had been written to the device meanwhile.
  asked.mockResolvedValueOnce(DialogIndex.negative);
  await again.requestBackPage();
  expect(await localDrafts.getAllDrafts()).toMatchObject([{ comment: [{ content: "原样" }] }]);
});

test("a draft that the service has kept without an answer is no longer one of the device", async () => {
  const { onlineDrafts: drafts } = InventoryOutAgent;
  // Bound to its object before the spy replaces it, so that the replacement can still save for
  // real. The service keeps each draft, and only the answer fails.
  const save = drafts.save.bind(drafts);
  vi.spyOn(drafts, "save").mockImplementation((...draft) =>
    save(...draft).then(() => Promise.reject(new Error("lost"))),
  );
  const first = await open({ type: frmLoss });
  await addGoods(first, "ibuprofen", 2);
  await first.requestBackPage();
  expect([(await onlineDrafts()).length, await localDrafts.getAllDrafts()]).toEqual([1, []]);

  // the next change isn't mistaken for a colleague's either
  const again = await open(sourceOf((await onlineDrafts())[0]!));
  await addGoods(again, "ibuprofen", 3);
  // The answer is lost here too. The service ends up with 2 + 3 = 5 packages, and no message
  // appears.
  await again.requestBackPage();
  expect([(await onlineDrafts())[0]!.count, told.mock.calls]).toEqual([5, []]);
});

test("the clinic confirms the head office's loss in other counts; a colleague's page then shows that", async () => {
  const before = await stockOf("ibuprofen");
  const { id } = (await orders(waitConfirm))[0]!;
  const [bloc, late] = [await open({ id }), await open({ id })];
  // The clinic changes the head office's count to 5 pieces before confirming, so 5 pieces leave
  // the stock and not what the order first said.
  vi.spyOn(TakeOutDialog, "show").mockResolvedValue({ packageCount: 0, pieceCount: 5, batch: undefined });
  await bloc.requestOpenItem(bloc.currentState.detail!.list![0]!);
  await bloc.requestConfirm(true);
  // The second page still shows the order as waiting. Its confirmation takes nothing more, and the
  // page takes over the status that the colleague's step produced.
  await late.requestConfirm(true);
  expect(await stockOf("ibuprofen")).toBe(before - 5);
  expect([late.currentState.detail?.status, await localDrafts.getAllDrafts()]).toEqual([pass, []]);
});

test.each([
  ["passes", pass, 20],
  ["refuses", refused, 0],
  ["is too late for", revoke, 0],
])("the head office %s a clinic's order", async (_, status, taken) => {
  // With this setting a clinic's order waits for the head office as waitAgree, and its goods stay
  // in stock until it is passed.
  (await developmentService()).world.store(ChainReviews).stockOutChainReview = 1;
  const before = await stockOf("ibuprofen");
  const bloc = await open({ type: frmLoss });
  await addGoods(bloc, "ibuprofen", 1);
  await bloc.requestFinishInventoryOut();
  const { id } = (await orders(waitAgree))[0]!;
  const own = await open({ id });
  // The clinic can't review its own order: it gets a message, and the order keeps waiting.
  await own.requestReview(true);
  expect(told).toHaveBeenCalledWith("提示", expect.stringContaining("没有处理该单据的权限"));
  if (status === revoke) await own.requestRevoke();

  await signInAs("manager", "headOffice");
  // The head office agrees in the first and third rows. In the third, the clinic has revoked the
  // order before, so the consent changes nothing and 0 pieces are taken instead of 20.
  await (await open({ id })).requestReview(status !== refused);
  const after = await InventoryOutAgent.getInventoryOutSheetOrderDetails(id!);
  expect([after.status, await stockOf("ibuprofen")]).toEqual([status, before - taken]);
});
