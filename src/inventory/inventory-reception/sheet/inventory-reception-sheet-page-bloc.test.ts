/*
 * Drives the bloc of the requisition sheet without its page, against a development service whose
 * stock the tests can read directly. Dialogs, toasts and navigation are mocked, so a test answers
 * questions in advance and checks afterwards what was asked. Most cases follow one path: submit
 * creates an order, decide gives a side's word, and watchStock tells what moved or was reserved.
 * Drafts and blocs outlive a single call and are therefore cleared after each test.
 */
import { goodsId } from "@service/world/goods/example-goods";
import { exampleClinics } from "@service/world/people/example-people";
import { ChainReviews } from "@service/world/stock/chain-reviews";
import { Stock } from "@service/world/stock/stock";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { PharmacyFlag } from "@/data/goods/inventory-clinic-config";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { InventoryMedicineSearchPage } from "@/inventory/inventory-goods/list/inventory-medicine-search-page";
import { DepartmentAgent } from "@/inventory/orders/data/department-agent";
import { InventoryDialog } from "@/inventory/orders/dialogs/inventory-dialog";
import { sourceOf } from "@/inventory/orders/sheet/order-sheet-bloc";
import { TakeOutDialog } from "@/inventory/orders/take-out/take-out-dialog";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { userCenter } from "@/user-center/user-center";
import { InventoryReceptionAgent as Agent } from "../data/inventory-reception-agent";
import { InventoryReceptionDraftManage } from "../data/inventory-reception-draft-manage";
import { InventoryReceptionOrderType, InventoryReceptionOrderStatus as Status } from "../data/reception-codes";
import { InventoryReceptionOrderDetail } from "../data/reception-orders";
import { ReturnChoice } from "../revert/return-choice";
import { InventoryReceptionMedicineBatchPage } from "./inventory-reception-medicine-batch-page";
import {
  type InventoryReceptionSheetOptions,
  InventoryReceptionSheetPageBloc,
} from "./inventory-reception-sheet-page-bloc";

/**
 * Vitest moves vi.mock above the imports, so the functions used in its factories have to be
 * created by vi.hoisted.
 */
const { toast, asked, told, choose } = vi.hoisted(() => ({
  toast: vi.fn(),
  asked: vi.fn(),
  told: vi.fn(),
  choose: vi.fn(),
}));
vi.mock("@/base-ui/sheet/options-sheet", () => ({ showOptionsBottomSheet: choose }));
// Closing a page does nothing here, since no page is on screen.
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: { pop() {} } }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
// Keeps the real DialogIndex, because the bloc compares the answers of showQueryDialog with its
// values.
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  DialogIndex: (await vi.importActual<any>("@/base-ui/dialog/dialog-buttons")).DialogIndex,
  showQueryDialog: asked,
  showConfirmDialog: told,
}));

failOnLeaks();
const { receiveIn, receiveOut } = InventoryReceptionOrderType;
const [western, herbal] = [{ no: 0 }, { no: 1 }];
/** 24 capsules a box, in two batches of the western store room */
const capsules = goodsId("amoxicillin");
const localDrafts = InventoryReceptionDraftManage.inventoryReceptionDraftManageInstance;
/**
 * Filled by open and emptied after each test, so that a failed test leaves no bloc running either.
 */
const blocs: InventoryReceptionSheetPageBloc[] = [];

beforeEach(async () => {
  await resetHost();
  await signInAs("manager", "lakeside");
  // By default each question is answered with yes. A test that needs another answer queues it
  // before this one.
  asked.mockResolvedValue(DialogIndex.positive);
  vi.spyOn(InventoryDialog, "show").mockResolvedValue({ status: true, comment: "原因" });
});
afterEach(async () => {
  // splice(0) empties the list while handing out its blocs, so none is disposed twice.
  for (const bloc of blocs.splice(0)) bloc.dispose();
  // Local drafts are removed before signing out; a leftover would show up in the next test's count
  // of drafts.
  for (const { __draftId } of await localDrafts.getAllDrafts()) await localDrafts.removeDraft(__draftId!);
  vi.restoreAllMocks();
  // The four hoisted mocks are created once for all tests, so their calls and queued answers have
  // to be cleared as well.
  vi.resetAllMocks();
  await signOut();
});

async function open(options: InventoryReceptionSheetOptions) {
  const bloc = new InventoryReceptionSheetPageBloc(options);
  blocs.push(bloc);
  // The constructor doesn't wait for its data. Tests can use the detail only once it has appeared;
  // if it never does, the helper fails here.
  await vi.waitFor(() => expect(bloc.currentState.detail).toBeDefined());
  return bloc;
}

/**
 * The count is in boxes. The default index -1 finds nothing in an array, so batch is undefined and
 * no batch is chosen.
 */
async function addCapsules(bloc: InventoryReceptionSheetPageBloc, packageCount: number, batchIndex = -1) {
  const [goods] = await InventoryAgent.getStockInPharmacyGoodsInfoList({ goodsIds: [capsules] });
  const batch = (await InventoryAgent.getGoodsInfoBatches(capsules, false))?.[batchIndex];
  // Stands for the user picking the goods in the search and then entering the quantity. A later
  // call replaces both answers.
  vi.spyOn(InventoryMedicineSearchPage, "show").mockResolvedValue(goods);
  vi.spyOn(TakeOutDialog, "show").mockResolvedValue({ packageCount, pieceCount: 0, batch });
  await bloc.requestAddGoods();
}

async function choosePicker(bloc: InventoryReceptionSheetPageBloc) {
  bloc.requestSelectPickingUser((await DepartmentAgent.getPickingUsers())[0]!.children![0]!);
}

const orders = async () => (await Agent.getInventoryReceptionList({ withGoodsId: capsules })).rows!;
const statusOf = async (id: string) => (await Agent.getInventoryReceptionDetail(id)).status;
/**
 * Gives one side's word on a freshly opened page. It first checks that this side may decide, so a
 * wrong store room fails here and not later in a stock comparison.
 */
const decide = async (id: string, pharmacy: { no: number }, pass = true) => {
  const bloc = await open({ id, pharmacy });
  expect(bloc.currentState.canDecide).toBe(true);
  await bloc.requestDecide(pass);
};

/** The herbal store room asks for boxes; the western one hands them to a doctor. */
async function submit(type: InventoryReceptionOrderType, boxes: number): Promise<string> {
  const bloc = await open({ type, pharmacy: type === receiveIn ? herbal : western });
  await addCapsules(bloc, boxes);
  // An order of type receiveOut can't be submitted without a picker.
  if (type === receiveOut) await choosePicker(bloc);
  // Submits twice at once, like a double tap. Only one order may come of it, which the first test
  // checks by counting.
  await Promise.all([bloc.requestFinishInventoryOut(), bloc.requestFinishInventoryOut()]);
  return (await orders())[0]!.id!;
}

/** Returns a function that tells how many boxes each store room has gained since then, and how many are reserved. */
async function watchStock() {
  // Read from the service's own store, so the figures don't depend on what the app shows.
  const stock = (await developmentService()).world.store(Stock);
  const level = (pharmacyNo?: number) =>
    stock.levelOf(stock.batchesOf(capsules, { clinicId: exampleClinics.lakeside.clinicId, pharmacyNo }));
  // The reserved pieces are asked for without a store room number, unlike the two totals.
  const pieces = () => [level(0).total, level(1).total, level().locked];
  const before = pieces();
  // The service counts pieces, the tests boxes: 96 pieces fewer than before are -96 / 24 = -4.
  return () => pieces().map((count, index) => (count - before[index]!) / 24);
}

/**
 * Returns boxes from the first batch. The store room decides the type of the return, so herbal
 * sends goods back and western fetches them.
 */
async function giveBack(id: string, here: { no: number }, packageCount: number) {
  const choice = new ReturnChoice(await Agent.getInventoryReceptionDetail(id));
  choice.modifySelectAllMedicines(true);
  // The fault is deliberately not looked at, so a quantity above the limit reaches the service,
  // which has to refuse it.
  choice.lines[0]!.entries[0]!.packageCount = packageCount;
  return (await Agent.postInventoryReceptionDetail(choice.request(here))).id!;
}

test("goods are locked in the batches that the issuing side chooses, and move with the other side's word", async () => {
  const moved = await watchStock();
  const id = await submit(receiveIn, 5);
  // One order despite the double submission, no draft left on the device, and a mere request
  // neither moves nor reserves stock.
  expect([(await orders()).length, await localDrafts.getAllDrafts(), moved()]).toEqual([1, [], [0, 0, 0]]);
  // The requesting side can withdraw its order but not decide while the issuing side's word is
  // due.
  expect((await open({ id, pharmacy: herbal })).currentState).toMatchObject({ canDecide: false, canRevoke: true });

  const issuer = await open({ id, pharmacy: western });
  // Plays the user on the batch page: it works on the same choice object that the real page would
  // change.
  vi.spyOn(InventoryReceptionMedicineBatchPage, "show").mockImplementation(async ({ choice }) => {
    const [none, first, second] = choice.batches;
    choice.toggle(first!);
    // Ticking a real batch unticks the entry without one, and fills in no quantity.
    expect([none!.selected, first!.packageCount]).toEqual([false, undefined]);
    first!.packageCount = 1;
    choice.toggle(second!);
    Object.assign(second!, { packageCount: 4, pieceCount: 1 });
    // 1 box plus 4 boxes and 1 piece are 24 + 97 = 121 pieces, one more than the 120 requested.
    expect(choice.fault).toBe("不能超过申请数量5盒");
    // 1 + 3 boxes stay below the 5 requested, which is allowed.
    Object.assign(second!, { packageCount: 3, pieceCount: 0 });
    return choice.chosen;
  });
  await issuer.requestOpenItem(issuer.currentState.detail!.list![0]!);
  await issuer.requestDecide(true);
  // The issuer's word only reserves the 4 boxes; both totals are unchanged.
  expect(moved()).toEqual([0, 0, 4]);

  await decide(id, herbal);
  // The receiver's word moves the goods and lifts the reservation in one step.
  expect(moved()).toEqual([-4, 4, 0]);
  // The requested 5 boxes stay on record beside the 4 handed out.
  expect(await Agent.getInventoryReceptionDetail(id)).toMatchObject({
    status: Status.completed,
    list: [{ applicationPackageCount: 5, packageCount: 4, batchs: [{ packageCount: 1 }, { packageCount: 3 }] }],
  });
});

test("who looks at all store rooms answers for each of them", async () => {
  const id = await submit(receiveIn, 1);
  // The same user confirms twice, first for the issuing and then for the receiving side. Each
  // round opens a new page without a store room, so it sees the order's current status.
  for (const _ of ["out", "in"]) {
    const bloc = await open({ id });
    expect(bloc.currentState.canDecide).toBe(true);
    await bloc.requestDecide(true);
  }
  expect(await statusOf(id)).toBe(Status.completed);
});

test.each([
  ["no batch stands for its line", 0, "id", "parentId"],
  ["a batch belongs to its line", 1, "parentId", "id"],
])("in the issuing side's word %s", async (_, index, link, absent) => {
  // Both cases run the same way; only the index differs. Entry 0 stands for no batch and must
  // carry the line's id, entry 1 is a real batch and must name the line as its parent.
  const issuer = await open({ id: await submit(receiveIn, 2), pharmacy: western });
  const line = issuer.currentState.detail!.list![0]!;
  // The limit of 50 pieces is 2 boxes and 2 pieces, the same as the batch's own stock.
  // toOrderBatch takes the first for entry 0 and the second for entry 1, so one expectation fits
  // both.
  vi.spyOn(InventoryReceptionMedicineBatchPage, "show").mockImplementation(async ({ choice }) => [
    Object.assign(choice.batches[index]!, {
      packageCount: 1,
      pieceCount: 0,
      limit: 50,
      stockPackageCount: 2,
      stockPieceCount: 2,
    }),
  ]);
  // The spy has no replacement, so the call still reaches the service and its answer can be
  // checked below.
  const send = vi.spyOn(Agent, "putConfirmInventoryReceptionOutSheet");
  await issuer.requestOpenItem(line);
  await issuer.requestDecide(true);
  const [batch] = send.mock.lastCall![1].list[0]!.batchs;
  // Without this check, a missing id on both sides would let the comparison below pass.
  expect(line.id).toBeDefined();
  expect(batch).toMatchObject({
    [link]: line.id,
    applicationPackageCount: 2,
    stockPackageCount: 2,
    stockPieceCount: 2,
  });
  // Turning the batch into JSON drops undefined fields, so this looks at what is really sent.
  expect(Object.keys(JSON.parse(JSON.stringify(batch)))).not.toContain(absent);
  expect(await send.mock.results[0]!.value).toMatchObject({ status: Status.waitInConfirmed, isReturn: false });
});

test("a refusal frees what was locked, and a page that was left open changes nothing more", async () => {
  const moved = await watchStock();
  const id = await submit(receiveIn, 2);
  await decide(id, western);
  // Opened before the refusal, so this page still believes that the order waits for its word.
  const stale = await open({ id, pharmacy: herbal });
  await decide(id, herbal, false);
  await stale.requestDecide(true);
  // The late word gives one message, the page now shows the refusal, and the 2 boxes reserved by
  // the issuer are free again.
  expect([told.mock.calls.length, stale.currentState.detail?.status, moved()]).toEqual([1, Status.refused, [0, 0, 0]]);
});

test("the issuing side can't hand out more than was asked for", async () => {
  const { id, lastModified } = await Agent.getInventoryReceptionDetail(await submit(receiveIn, 2));
  // 2 boxes from one batch and 1 piece from another are 49 pieces against 48 requested. Neither
  // batch alone is too much, so the sum has to be checked.
  const list = [{ goodsId: capsules, batchs: [{ packageCount: 2 }, { pieceCount: 1 }] }];
  const verdict = { pass: true, comment: "", lastModified, list };
  // Sent through the agent directly, past the page's own check, so the refusal has to come from
  // further down.
  await expect(Agent.putConfirmInventoryReceptionOutSheet(id!, verdict)).rejects.toThrow("不超过申请数量");
});

test("returns need the word of the side that has the goods, and never add up to more than came", async () => {
  const moved = await watchStock();
  const id = await submit(receiveIn, 3);
  await decide(id, western);
  await decide(id, herbal);

  const withdrawn = await giveBack(id, herbal, 3);
  // A return that nobody has confirmed yet already uses up the 3 boxes, so the requisition is no
  // longer offered for returning.
  expect((await Agent.getInventoryReceptionOrderForStockOutList({ withGoodsId: capsules })).count).toBe(0);
  // Withdrawing the return makes the 3 boxes available again; the next steps depend on it.
  await (await open({ id: withdrawn, pharmacy: herbal })).requestRevoke();
  const sent = await giveBack(id, herbal, 2);
  // 2 of the 3 boxes are on their way back, so only 1 can still be returned and a request for 2 is
  // refused.
  await expect(giveBack(id, western, 2)).rejects.toThrow("超过可退数量");
  const fetched = await giveBack(id, western, 1);
  // herbal, which has the goods, created this return itself, so only western's word is missing.
  await decide(sent, western);
  // 3 boxes came and 2 went back, so 1 remains moved. The requisition stays completed while some
  // of it is still out.
  expect([await statusOf(id), moved()]).toEqual([Status.completed, [-1, 1, 0]]);
  // This return was started by western, so herbal has to agree first, before western confirms the
  // arrival.
  await decide(fetched, herbal);
  await decide(fetched, western);
  // With the last box back, the stock is as before and the requisition counts as returned.
  expect([await statusOf(id), moved()]).toEqual([Status.refund, [0, 0, 0]]);
});

test("what a department takes leaves the stock at once, and comes back at once", async () => {
  const moved = await watchStock();
  const id = await submit(receiveOut, 2);
  expect(moved()).toEqual([-2, 0, 0]);
  // Loaded while both boxes can still be returned, so its limit is 48 pieces and soon out of date.
  const choice = new ReturnChoice(await Agent.getInventoryReceptionDetail(id));
  choice.modifySelectAllMedicines(true);
  await giveBack(id, western, 1);
  // The returned box is back without a further word from anyone, and the requisition stays
  // completed.
  expect([await statusOf(id), moved()]).toEqual([Status.completed, [-1, 0, 0]]);

  // on another phone, whose page was already open
  choice.limitTo(await Agent.getInventoryReceptionDetail(id));
  // After limitTo, 24 pieces can be returned, but the 2 boxes entered earlier stay. They are 48
  // pieces, hence the fault.
  expect([choice.fault, choice.returnable, choice.returned]).toMatchObject([
    "退回数量不能超过可退数量",
    [{ left: 24 }],
    [{ packageCount: 2 }],
  ]);
});

test("a chain that reviews keeps the goods until the head office agrees", async () => {
  // Switches the review on in the service, before the order is submitted.
  (await developmentService()).world.store(ChainReviews).stockReceptionChainReview = 1;
  const moved = await watchStock();
  const id = await submit(receiveOut, 2);
  // The clinic's own word must have no effect: the order still waits for the review and no stock
  // has moved.
  await (await open({ id })).requestDecide(true);
  expect([await statusOf(id), moved()]).toEqual([Status.waitAudit, [0, 0, 0]]);
  await signOut();
  // The same role at the head office. From here on the orders are decided from there.
  await signInAs("manager", "headOffice");
  await decide(id, western);
  // With the approval, the goods leave the stock at once, without a further step by the clinic.
  expect(moved()).toEqual([-2, 0, 0]);
});

// The columns are the organ and the store room with which the page is opened, and whether its user
// may decide.
test.each([
  ["a department's goods are received by who looks after all store rooms", undefined, undefined, true],
  ["a department's goods aren't received by the issuing store room", undefined, western, false],
  ["the head office doesn't answer for a clinic, which only the list names", { id: "another" }, undefined, false],
])("%s", async (_, organ, pharmacy, canDecide) => {
  // Has no receiving store room, as for goods that go to a department, and no requested quantity
  // on its line.
  const order = {
    status: Status.waitInConfirmed,
    outPharmacy: western,
    list: [{ goodsId: capsules, packageCount: 5 }],
  };
  // Built by the mapper, so the bloc gets real order objects, as it would from the network.
  vi.spyOn(Agent, "getInventoryReceptionDetail").mockResolvedValue(
    JsonMapper.deserialize(InventoryReceptionOrderDetail, { id: "1", ...order }),
  );
  const bloc = await open({ id: "1", organ, pharmacy });
  const asked = bloc.currentState.detail!.list![0]!.applicationPackageCount;
  // The requested quantity, which the order lacks, is expected to be taken from the 5 boxes of the
  // line.
  expect([bloc.currentState.canDecide, asked]).toEqual([canDecide, 5]);
});

test("a clinic without store rooms hands out of its one stock", async () => {
  const config = (await userCenter.getInventoryChainConfig())!;
  // Changes the loaded configuration in place, so that the page opened next finds neither separate
  // store rooms nor a list of them.
  Object.assign(config, { openPharmacyFlag: PharmacyFlag.notOpenPharmacy, pharmacyList: undefined });
  expect((await open({ type: receiveOut })).currentState.isCreate).toBe(true);
});

test("a draft keeps every batch of a goods on its way through the service, and goes with its order", async () => {
  const begun = await open({ type: receiveOut, pharmacy: western });
  await addCapsules(begun, 2);
  // The first 2 boxes have no batch, this one has a particular batch. Both belong to the same
  // goods and so to one line.
  await addCapsules(begun, 1, 1);
  // Leaving the page stores the draft with the service, from which it is opened again below.
  await begun.requestBackPage();
  const [draft] = await Agent.onlineDrafts.list();
  const bloc = await open({ ...sourceOf(draft!), pharmacy: western });
  // One kind of goods with 2 + 1 = 3 boxes: the two batches haven't become two kinds.
  expect(bloc.currentState.detail).toMatchObject({ kindCount: 1, count: 3 });
  await bloc.requestFinishInventoryOut();
  // The missing picker stops the first attempt. The draft has to survive it, because the same page
  // is submitted again afterwards.
  expect(toast).toHaveBeenLastCalledWith("请选择领用人", { warning: true });
  await choosePicker(bloc);
  const send = vi.spyOn(Agent, "postInventoryReceptionDetail");
  await bloc.requestFinishInventoryOut();
  // The line is sent with the sum of its batches, and the order must still list 2 and 1
  // separately.
  expect(send.mock.lastCall![0].list).toMatchObject([{ packageCount: 3 }]);
  const { list } = await Agent.getInventoryReceptionDetail((await orders())[0]!.id!);
  expect(list).toMatchObject([{ batchs: [{ packageCount: 2 }, { packageCount: 1 }] }]);
  // Once the order exists, neither the service nor the device may keep the draft.
  expect([await Agent.onlineDrafts.list(), await localDrafts.getAllDrafts()]).toEqual([[], []]);
});

test("a store room can ask for a department, without naming who picks the goods up", async () => {
  const bloc = await open({ type: receiveIn, pharmacy: herbal });
  await addCapsules(bloc, 1);
  // Answers the options sheet with the first entry, which has to be queued before the sheet opens.
  // The expected name below is therefore that of the first department.
  choose.mockResolvedValueOnce([0]);
  await bloc.requestModifyReceiveDepartment();
  await bloc.requestFinishInventoryOut();
  const [department] = (await DepartmentAgent.getInventoryReceptionDepartmentList())!;
  const { receiveDepartment, toUser } = await Agent.getInventoryReceptionDetail((await orders())[0]!.id!);
  // An order of type receiveIn goes through without a picker, unlike one of type receiveOut.
  expect([receiveDepartment, toUser]).toEqual([expect.objectContaining({ name: department!.name }), undefined]);
});

test("a line of the service's draft that is changed is submitted as it is shown", async () => {
  const begun = await open({ type: receiveOut, pharmacy: western });
  await addCapsules(begun, 2);
  await choosePicker(begun);
  await begun.requestBackPage();
  const bloc = await open({ ...sourceOf((await Agent.onlineDrafts.list())[0]!), pharmacy: western });
  // The user changes the line from 2 boxes to 5 and names no batch.
  vi.spyOn(TakeOutDialog, "show").mockResolvedValue({ packageCount: 5, pieceCount: 0, batch: undefined });
  await bloc.requestOpenItem(bloc.currentState.detail!.list![0]!);
  // A single line of 5 boxes: the new quantity replaces the old one and isn't added to make 7.
  expect(bloc.currentState.detail!.list!.map((line) => line.currentStockDisplay)).toEqual(["5盒"]);
  await bloc.requestFinishInventoryOut();
  // Checks the stored order as well, since the draft's old quantity could otherwise return on
  // submission.
  expect((await Agent.getInventoryReceptionDetail((await orders())[0]!.id!)).list).toMatchObject([{ packageCount: 5 }]);
});

test("a draft that the service doesn't keep stays on the device", async () => {
  const begun = await open({ type: receiveOut, pharmacy: western });
  begun.requestChangeComment("留着");
  // Only the next post fails, which is the attempt to save the draft while leaving.
  vi.spyOn(KIVApiNetwork, "post").mockResolvedValueOnce({ code: 500 });
  await begun.requestBackPage();
  // The user sees no error message, because the remark is kept on the device instead.
  expect([told.mock.calls, await localDrafts.getAllDrafts()]).toMatchObject([[], [{ comment: [{ content: "留着" }] }]]);
});

test("a draft that a colleague has saved meanwhile is replaced only after a question", async () => {
  const begun = await open({ type: receiveOut, pharmacy: western });
  begun.requestChangeComment("初稿");
  await begun.requestBackPage();
  const source = sourceOf((await Agent.onlineDrafts.list())[0]!);
  // All three pages start from the same saved draft, so each save after the first one meets a
  // newer version.
  const [one, other, late] = [await open(source), await open(source), await open(source)];
  for (const bloc of [one, other]) {
    bloc.requestChangeComment(bloc === one ? "先" : "后");
    await bloc.requestBackPage();
  }
  // The second page has to ask. The default answer is yes, so its remark replaces the first one's.
  expect(asked).toHaveBeenLastCalledWith("", "草稿已被他人修改，是否覆盖？", "保存", "不保存");

  late.requestChangeComment("迟");
  // closing the question doesn't delete the draft
  for (const [answer, kept] of [
    [undefined, 1],
    [DialogIndex.negative, 0],
  ] as const) {
    // Leaving leads to two questions here: the first gets a yes, the second the answer under test.
    // Undefined stands for closing the question without choosing.
    asked.mockResolvedValueOnce(DialogIndex.positive).mockResolvedValueOnce(answer);
    await late.requestBackPage();
    // An unanswered question leaves the draft on the device, while an explicit no removes it.
    expect(await localDrafts.getAllDrafts()).toHaveLength(kept);
  }
  // Neither answer was a yes, so the third page's remark never replaced the second's.
  expect(await Agent.onlineDrafts.list()).toMatchObject([{ comment: [{ content: "后" }] }]);
});
