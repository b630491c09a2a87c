/*
 * Plays transfers through from request or dispatch to receipt, using the real blocs and agents
 * against the development service. Dialogs, toasts and navigation are replaced, so each test
 * decides in advance what the user would choose, find or enter. One side acts, then the test signs
 * in as the other clinic or switches the store room and opens the latest order anew, so that the
 * checks see what the service has kept. Stock is read directly from the service's world. The
 * helpers for answers must be set up before the request that will ask for them.
 */
import { type GoodsKey, goodsId } from "@service/world/goods/example-goods";
import { type ClinicKey, exampleClinics } from "@service/world/people/example-people";
import { Stock, stockIdOf } from "@service/world/stock/stock";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { InventoryMedicineSearchPage } from "@/inventory/inventory-goods/list/inventory-medicine-search-page";
import { InventoryDialog } from "@/inventory/orders/dialogs/inventory-dialog";
import { sourceOf } from "@/inventory/orders/sheet/order-sheet-bloc";
import { InventoryDraftManage } from "../data/inventory-draft-manage";
import { InventoryTransAgent } from "../data/inventory-trans-agent";
import { InventoryTransMode, InventoryTransStatusType, InventoryTransType } from "../data/transfer-codes";
import { type InventoryTransBatch, InventoryTransMedicineDetail } from "../data/transfer-orders";
import { InventoryTransMedicineModifyDialog } from "../line-editor/inventory-trans-medicine-modify-dialog";
import { InventoryTransMedicineModifyPage } from "../line-editor/inventory-trans-medicine-modify-page";
import { InventoryTransMedicineModifyPageBloc } from "../line-editor/inventory-trans-medicine-modify-page-bloc";
import { standstillText } from "../transfer-texts";
import { InventoryTransDetailInvoiceBloc, type TransferSheetProps } from "./inventory-trans-detail-invoice-bloc";

/**
 * Vitest moves vi.mock above the imports, so the functions that its factories use must be hoisted
 * as well.
 */
const ui = vi.hoisted(() => ({ pop: vi.fn(), toast: vi.fn(), asked: vi.fn(), told: vi.fn(), options: vi.fn() }));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: { pop: ui.pop } }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: ui.toast } }));
vi.mock("@/base-ui/sheet/options-sheet", () => ({ showOptionsBottomSheet: ui.options }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
// Keeps the module's other exports and replaces just the two dialogs, whose calls the tests
// inspect.
vi.mock("@/base-ui/dialog/confirm-dialog", async (original) => ({
  ...(await original<object>()),
  showQueryDialog: ui.asked,
  showConfirmDialog: ui.told,
}));

failOnLeaks();
const { transIn, transOut } = InventoryTransType;
const { interStoreTransfer, inStoreTransfer } = InventoryTransMode;
const { waitConfirm, waitInStock, complete, withDraw } = InventoryTransStatusType;
const localDrafts = InventoryDraftManage.clinicInstance;
/**
 * Collects sheet and editor blocs alike, so that the cleanup also reaches those of a test that
 * failed halfway.
 */
const blocs: { dispose(): void }[] = [];

// Unless a test says otherwise, the user is the manager of riverside and agrees to every question.
beforeEach(async () => {
  await resetHost();
  await signInAs("manager", "riverside");
  ui.asked.mockResolvedValue(DialogIndex.positive);
  vi.spyOn(InventoryDialog, "show").mockResolvedValue({ status: true });
});
afterEach(async () => {
  // The splice empties the shared list, so that no bloc is disposed again after the next test.
  for (const bloc of blocs.splice(0)) bloc.dispose();
  // Local drafts are removed before signing out, while the account that made them is still signed
  // in. A draft left behind would break the tests that expect none or take the first.
  for (const { __draftId } of await localDrafts.getAllDrafts()) await localDrafts.removeDraft(__draftId!);
  // Restoring gives the spied methods back, and resetting clears the calls and answers of the
  // shared ui functions.
  vi.restoreAllMocks();
  vi.resetAllMocks();
  await signOut();
});

/**
 * The sheet loads by itself once it is constructed. Its detail is undefined until then, so nothing
 * may be requested earlier.
 */
async function open(props: TransferSheetProps) {
  const bloc = new InventoryTransDetailInvoiceBloc(props);
  blocs.push(bloc);
  await vi.waitFor(() => expect(bloc.currentState.detail).toBeDefined());
  return bloc;
}

/**
 * Relies on the service listing the newest order first. The list is the one that the signed-in
 * clinic sees.
 */
async function openLatest(transType = interStoreTransfer) {
  const { rows } = await InventoryTransAgent.getTransOrderList({ transType });
  return open({ id: rows![0]!.id });
}

/**
 * Answers by name, so a test doesn't depend on the order of the options. The answer stays in force
 * until another is set.
 */
const willChoose = (name: string) => ui.options.mockImplementation(async ({ options }) => [options.indexOf(name)]);

async function willFind(key: GoodsKey) {
  // The goods are fetched for whoever is signed in now, so this must follow the sign-in.
  const [goods] = await InventoryAgent.getStockInPharmacyGoodsInfoList({ goodsIds: [goodsId(key)] });
  vi.spyOn(InventoryMedicineSearchPage, "show").mockResolvedValue(goods);
}

async function askFor(bloc: InventoryTransDetailInvoiceBloc, key: GoodsKey, counts: InventoryTransBatch) {
  await willFind(key);
  // Puts the given counts over the first batch and keeps its other fields. Deserializing makes a
  // real line of the plain copy, with the getters that the sheet relies on.
  vi.spyOn(InventoryTransMedicineModifyDialog, "show").mockImplementation(async ({ detail }) =>
    JsonMapper.deserialize(InventoryTransMedicineDetail, { ...detail, batchs: [{ ...detail.batchs?.[0], ...counts }] }),
  );
  await bloc.requestAddGood();
}

/** Uses the real editor without its page. It returns undefined if it refuses to finish. */
const willEdit = (work: (editor: InventoryTransMedicineModifyPageBloc) => Promise<unknown>) =>
  vi.spyOn(InventoryTransMedicineModifyPage, "show").mockImplementation(async (props) => {
    const editor = new InventoryTransMedicineModifyPageBloc(props);
    blocs.push(editor);
    // The rows to edit are there only once loading has ended.
    await vi.waitFor(() => expect(editor.currentState.loading).toBe(false));
    await work(editor);
    // Forgets earlier calls, so that the value read below can come only from finishing. If the
    // editor refuses, there is no call and the sheet gets undefined, as if the user had left.
    ui.pop.mockClear();
    await editor.requestFinishTap();
    return ui.pop.mock.lastCall?.[0];
  });

async function batchesAt(clinic: ClinicKey, key: GoodsKey, pharmacyNo?: number) {
  const stock = (await developmentService()).world.store(Stock);
  // Hands out the service's own batch objects. Tests can therefore compare them by identity, or
  // change the stock by writing to them.
  return stock.batchesOf(goodsId(key), { clinicId: exampleClinics[clinic].clinicId, pharmacyNo });
}

test("what a clinic asks for is changed by the issuing side and arrives with its batches and costs", async () => {
  const asking = await open({ type: transIn });
  willChoose("湖滨诊所");
  await askFor(asking, "amoxicillin", { packageCount: 14 });
  await askFor(asking, "atorvastatin", { packageCount: 3, pieceCount: 1 });
  await asking.requestSubmitDetail();
  // Only the second line exceeds the stock, by 1 piece over 3 packages. The question is a warning:
  // agreeing to it submits the request nevertheless.
  expect(ui.asked.mock.calls.map(([, text]) => text)).toEqual(["阿托伐他汀钙片调拨3盒1片，调出方库存3盒"]);

  await signInAs("manager", "lakeside");
  const issuing = await openLatest();
  await issuing.requestDecide(true);
  // What was a warning for the asking side stops the issuing side, which must reduce the line
  // before it can confirm.
  expect(ui.told).toHaveBeenCalledWith("提示", expect.stringContaining("阿托伐他汀钙片库存不足"));
  const [plenty, short] = issuing.currentState.detail!.list!;
  // Deleting the sole batch leaves a line that sends nothing, but the request itself stays in the
  // order.
  willEdit((editor) => editor.requestDeleteBatch(0));
  await issuing.requestModifyMedicineTransInfo(short!);
  // The 14 packages were spread over two batches, 12 and 2. This adds 12 pieces to the second and
  // gives it a price of its own.
  willEdit((editor) => editor.requestModifyRow(1, { pieceCount: 12, outPackageCostPrice: 8 }));
  await issuing.requestModifyMedicineTransInfo(plenty!);
  // A package has 24 pieces, so 12 pieces are half of one: 12 + 2.5 = 14.5. The amount is 12 × 6.9
  // + 2.5 × 8 = 82.8 + 20 = 102.8.
  expect(issuing.currentState.detail).toMatchObject({ count: 14.5, amount: 102.8 });
  await issuing.requestDecide(true);

  await signInAs("manager", "riverside");
  const receiving = await openLatest();
  const { list, amount } = receiving.currentState.detail!;
  expect(amount).toBe(102.8);
  expect(list!.map((line) => [line.displayApplicationCountDisplay, line.displayCountDisplay])).toEqual([
    ["14盒", "14盒12粒"],
    ["3盒1片", ""],
  ]);
  // Taken before the receipt, so that the arriving batches can be told from those already there.
  // They have the same batch numbers, which is why the filter below compares objects.
  const before = await batchesAt("riverside", "amoxicillin");
  await receiving.requestDecide(true);
  expect((await batchesAt("riverside", "amoxicillin")).filter((batch) => !before.includes(batch))).toMatchObject([
    { batchNo: before[0]!.batchNo, expiryDate: before[0]!.expiryDate, pieces: 12 * 24, packageCostPrice: 6.9 },
    { batchNo: before[1]!.batchNo, pieces: 60, packageCostPrice: 8 },
  ]);
  // One batch is left, which gave 2 packages and 12 pieces: 2 × 24 + 12 = 60.
  expect(await batchesAt("lakeside", "amoxicillin")).toMatchObject([{ pieces: 60 * 24 - 60 }]);
});

test("a head office's request is confirmed from the store room that the issuing side chooses", async () => {
  await signInAs("manager", "headOffice");
  // The head office names its own store room, while that of the issuing clinic stays open until
  // the clinic confirms.
  const asking = await open({ type: transIn, pharmacyNo: 0 });
  willChoose("湖滨诊所");
  await askFor(asking, "amoxicillin", { packageCount: 4 });
  await asking.requestSubmitDetail();

  await signInAs("manager", "lakeside");
  const issuing = await openLatest();
  willChoose("西药房");
  await issuing.requestModifyPharmacy("outPharmacy");
  await issuing.requestDecide(true);
  expect(ui.told).not.toHaveBeenCalled();
  // Opened again, so that the check sees the saved room. Its number is 0, which must not be taken
  // for a missing one.
  const { detail } = (await openLatest()).currentState;
  expect([detail!.status, detail!.outPharmacy?.no]).toEqual([waitInStock, 0]);
});

test("a line forgets its batches when the issuing side takes the goods from another store room", async () => {
  const asking = await open({ type: transIn });
  willChoose("湖滨诊所");
  await askFor(asking, "amoxicillin", { packageCount: 4 });
  await asking.requestSubmitDetail();

  await signInAs("manager", "lakeside");
  const issuing = await openLatest();
  // A function, because each change can replace the detail and a stored list would be stale.
  const batches = () => issuing.currentState.detail!.list![0]!.batchs;
  willEdit((editor) => editor.requestModifyRow(0, { packageCount: 3 }));
  await issuing.requestModifyMedicineTransInfo(issuing.currentState.detail!.list![0]!);
  expect(batches()).toMatchObject([{ packageCount: 3, stockId: expect.anything() }]);
  willChoose("中药房");
  await issuing.requestModifyPharmacy("outPharmacy");
  // The count survives the change of room, but the batch doesn't, since it belongs to the stock of
  // the former room.
  expect(batches()).toMatchObject([{ packageCount: 3, stockId: undefined }]);
  // that one has none of it
  willChoose("全部库房");
  await issuing.requestModifyPharmacy("outPharmacy");
  await issuing.requestDecide(true);
  expect((await openLatest()).currentState.detail!.status).toBe(waitInStock);
});

test("within a clinic, the user acts for the store room that he has chosen, and for none while he sees all", async () => {
  await signInAs("manager", "lakeside");
  // Sends from the first room to room 1 without naming the own room.
  const sending = await open({ transType: inStoreTransfer, type: transOut, otherPharmacyNo: 1 });
  await willFind("ibuprofen");
  willEdit((editor) => editor.requestModifyRow(0, { packageCount: 2 }));
  await sending.requestAddGood();
  // Two taps at once must make a single order. The list at the end of the test would otherwise
  // have two rows.
  await Promise.all([sending.requestSubmitDetail(), sending.requestSubmitDetail()]);

  const sent = await openLatest(inStoreTransfer);
  const rights = () => {
    const { detail, standpoint, canEditLines } = sent.currentState;
    return [detail?.status, standpoint.canRevoke, standpoint.waitsForUs, canEditLines];
  };
  // While all rooms are shown, the user stands for neither side, so he can neither revoke nor
  // receive, and the text tells him which room to switch to.
  expect(rights()).toEqual([waitInStock, false, false, false]);
  expect(standstillText(sent.currentState.standpoint)).toContain("切换到中药房");
  const [western, herbal] = sent.currentState.pharmacyInfoConfig!.localPharmacyList;
  InventoryAgent.setCurrentPharmacy(western);
  // The standpoint depends on the current room, so the open sheet is reloaded after the switch.
  await sent.requestReload();
  // The sending room may take the order back, but it is not the one that has to act.
  expect(rights()).toEqual([waitInStock, true, false, false]);

  InventoryAgent.setCurrentPharmacy(herbal);
  // A new sheet is opened as the receiving room, for which confirming means taking the goods into
  // stock.
  await (await openLatest(inStoreTransfer)).requestDecide(true);
  const { rows } = await InventoryTransAgent.getTransOrderList({
    transType: inStoreTransfer,
    withGoodsId: goodsId("ibuprofen"),
  });
  expect(rows).toMatchObject([{ status: complete }]);
  // The 2 packages arrive as 40 pieces in room 1.
  expect(await batchesAt("lakeside", "ibuprofen", 1)).toMatchObject([{ pieces: 40 }]);
});

test.each<[string, (editor: InventoryTransMedicineModifyPageBloc) => Promise<unknown>]>([
  ["a batch has no count", (editor) => editor.requestAddBatch()],
  ["a batch holds less", (editor) => editor.requestModifyRow(0, { packageCount: 8, pieceCount: 1 })],
])("the editor doesn't finish while %s, and the sheet's line stays as it was", async (_, work) => {
  // The first round puts a valid line of 8 packages on the sheet. Adding the same goods again
  // opens that line, and the second editor does what must be refused.
  const bloc = await open({ type: transOut });
  await willFind("paracetamol");
  willEdit((editor) => editor.requestModifyRow(0, { packageCount: 8 }));
  await bloc.requestAddGood();
  willEdit(work);
  await bloc.requestAddGood();
  // Skips the first batch in stock, as the editor did when it proposed one for the new line.
  const [, firstUnexpired] = await batchesAt("riverside", "paracetamol");
  // Still one line with one batch of 8 packages, so neither the extra batch nor the extra piece
  // has reached the sheet.
  expect(bloc.currentState.detail?.list).toMatchObject([
    { pieceCount: 0, batchs: [{ stockId: stockIdOf(firstUnexpired!.batchId), packageCount: 8 }] },
  ]);
});

test("a draft without the other clinic comes back from the service, and goes when its order is made", async () => {
  const begun = await open({ type: transOut });
  await willFind("ibuprofen");
  willEdit((editor) => editor.requestModifyRow(0, { packageCount: 2, outPackageCostPrice: 11 }));
  await begun.requestAddGood();
  // Without a receiving clinic the order is refused with a toast, and the sheet stays open for the
  // next step.
  await begun.requestSubmitDetail();
  expect(ui.toast).toHaveBeenCalledWith("请选择调入门店", { warning: true });
  // Leaving asks a question, which is answered with yes, and this keeps the unfinished order as a
  // draft at the service.
  await begun.requestBackPage();

  const [draft] = await InventoryTransAgent.onlineDrafts.list();
  const resumed = await open(sourceOf(draft!));
  willChoose("总部");
  await resumed.requestModifyOrgan();
  await resumed.requestSubmitDetail();
  // Submitting must remove the draft in both places, or a finished order would still be listed as
  // one to be continued.
  expect([await InventoryTransAgent.onlineDrafts.list(), await localDrafts.getAllDrafts()]).toEqual([[], []]);
  const made = await openLatest();
  // 2 packages at 11 make 22, so the price that was entered has survived the draft.
  expect(made.currentState.detail).toMatchObject({ status: waitInStock, amount: 22 });
  await made.requestRevoke();
  expect((await openLatest()).currentState.detail?.status).toBe(withDraw);
});

test("a draft of the device gets today's stock of both sides, and herbs are counted by the gram", async () => {
  const begun = await open({ type: transIn });
  willChoose("湖滨诊所");
  await askFor(begun, "astragalus", { pieceCount: 100.5, outPackageCostPrice: 0.2 });
  // The sheet saves the local draft by itself, some time after the change, hence the polling.
  // 100.5 g at 0.2 make 20.1.
  await vi.waitFor(async () =>
    expect((await localDrafts.getAllDrafts())[0]).toMatchObject({ count: 100.5, amount: 20.1 }),
  );
  const [theirs, ...others] = await batchesAt("lakeside", "astragalus");
  const [ours] = await batchesAt("riverside", "astragalus");
  // Leaves the issuing clinic one batch, so that its total is exactly the number set below.
  for (const batch of others) batch.pieces = 0;
  // more of our stock than this is reserved by bills
  [theirs!.pieces, ours!.pieces] = [150, 7];

  // Only the draft's id is passed, so the lines come from the device while the stock has to be
  // fetched again.
  const resumed = await open({ draftId: begun.currentState.detail?.__draftId });
  const [line] = resumed.currentState.detail!.list!;
  // The issuing side has the 150 g just set. Our 7 g are less than what is reserved, and the
  // result is shown as 0 instead of a negative stock.
  await vi.waitFor(() =>
    expect([line!.__fromOrganGoodsInfo, line!.__toOrganGoodsInfo].map((goods) => goods?.displayStockInfo())).toEqual([
      "150g",
      "0g",
    ]),
  );
  await resumed.requestSubmitDetail();
  const { detail, standpoint, canEditLines } = (await openLatest()).currentState;
  // A request waits for the other side, so the asking clinic sees the stock but can no longer edit
  // the lines. The fraction of a gram is kept.
  expect([detail?.status, detail?.count, standpoint.showOrganStock, canEditLines]).toEqual([
    waitConfirm,
    100.5,
    true,
    false,
  ]);
});
