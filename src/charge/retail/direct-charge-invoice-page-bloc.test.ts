/*
 * Exercises whole sales against the development service: the bloc, the agents and the draft store
 * do their work, while navigation, toasts, dialogs and the pages that a sale opens are replaced by
 * answers that the test sets. `openSale` creates a bloc and waits for its sheet, `add` fills it
 * through the picker, and `costs` waits until the calculation has ended with a given amount. The
 * bloc answers requests asynchronously, so a test sends a request and then polls the state with
 * `vi.waitFor`. The drafts and the list of open blocs are shared by the tests, so `afterEach`
 * empties both.
 */
import { Properties } from "@service/world/clinic/properties";
import { goodsId } from "@service/world/goods/example-goods";
import { Catalogue } from "@service/world/goods/goods";
import { examplePatients } from "@service/world/patients/example-patients";
import { exampleClinics } from "@service/world/people/example-people";
import { Stock } from "@service/world/stock/stock";
import { answers } from "@testing/answered-pages";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { AppState } from "@/base-business/app-state";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { Patient } from "@/data/patient/patient";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { userCenter } from "@/user-center/user-center";
import { ChargeAgent } from "../data/charge-agent";
import { ChargeListViewTabId, ChargeStatus, PayMethod } from "../data/charge-codes";
import { CombinedPayItem } from "../data/payment/combined-pay-item";
import { type DirectChargeMedicineAddInfo, DirectChargeUsage } from "../data/picked-goods";
import { DirectChargeDraftManager } from "../data/retail-drafts";
import { SheetBill } from "../pay/sheet-bill";
import type { PayOptions } from "../sheet/bloc/sheet-pages";
import { batchShortages } from "../stock-check/unsellable-items";
import { DirectChargeInvoicePageBloc, type SaleOptions } from "./direct-charge-invoice-page-bloc";

// simulates the cashier on the pages and in the dialogs that the sale opens
const { navigator, toast, asked } = vi.hoisted(() => ({
  navigator: { pop: vi.fn(), popUntil: vi.fn() },
  toast: vi.fn(async () => true),
  asked: vi.fn(),
}));
// Vitest moves `vi.mock` above the imports, so its factories can only use variables that exist by
// then. That is why `navigator`, `toast` and `asked` come from `vi.hoisted`.
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
// The real `DialogIndex` is kept, because the value that `asked` returns is built from it and has
// to equal the one the bloc compares with.
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  DialogIndex: (await vi.importActual<any>("@/base-ui/dialog/dialog-buttons")).DialogIndex,
  showQueryDialog: asked,
  showConfirmDialog: vi.fn(),
}));
// The same module is imported above for `answers`, so what a test assigns there is what the
// replaced pages reply with.
vi.mock("../sheet/bloc/sheet-pages", () => import("@testing/answered-pages"));

failOnLeaks();
/**
 * Blocs to dispose after the test, including those of a test that failed halfway.
 */
const open: DirectChargeInvoicePageBloc[] = [];
const drafts = DirectChargeDraftManager.instance;

beforeEach(async () => {
  resetHost();
  // This forgets the recorded calls, so that `toHaveBeenCalledOnce` counts within one test. The
  // implementations stay, which is why `toast` needs no new setup here.
  vi.clearAllMocks();
  answers.stockCheck = () => true;
  // Questions are confirmed unless a test says otherwise, as the one about the deleted draft does.
  asked.mockResolvedValue(DialogIndex.positive);
  await signInAs("cashier");
});
afterEach(async () => {
  // Blocs go before their drafts, since a sale that is still alive could write its draft again.
  // The first test has already disposed one of its blocs, so `dispose` has to bear a second call.
  for (const bloc of open.splice(0)) bloc.dispose();
  for (const { localDraftId } of await drafts.getAllDrafts()) await drafts.removeDraft(localDraftId!);
  await signOut();
});

async function openSale(options: SaleOptions = {}): Promise<DirectChargeInvoicePageBloc> {
  const bloc = new DirectChargeInvoicePageBloc(options);
  open.push(bloc);
  // The constructor starts the loading by itself. Before it has ended, `detailData` may be unset,
  // and `sheetOf` relies on it.
  await vi.waitFor(() => expect(bloc.currentState.loadingDetailData).toBe(false));
  return bloc;
}

/**
 * Reads the state anew at each call, so a test also sees a sheet that has been replaced in the
 * meantime.
 */
const sheetOf = (bloc: DirectChargeInvoicePageBloc) => bloc.currentState.detailData!;
const linesOf = (bloc: DirectChargeInvoicePageBloc) =>
  (sheetOf(bloc).chargeForms ?? []).flatMap(({ chargeFormItems = [] }) => chargeFormItems);
/**
 * Both conditions are retried together: the amount alone could still be that of the calculation
 * before, and a finished calculation alone says nothing about the amount.
 */
const costs = (bloc: DirectChargeInvoicePageBloc, fee: number) =>
  vi.waitFor(() => {
    expect(bloc.currentState.calculatingCharge).toBe(false);
    expect(sheetOf(bloc).chargeSheetSummary?.needPayFee).toBe(fee);
  });

/** Adds goods with the picker. */
async function add(bloc: DirectChargeInvoicePageBloc, ...keys: Parameters<typeof goodsId>[0][]): Promise<void> {
  const goods = await GoodsAgent.searchGoodsByIds({ goodsIds: keys.map((key) => goodsId(key)) });
  // Takes the place of the picker page: it puts one package of each of the goods into the choice
  // it is handed and returns that same object, as a saved page would.
  answers.pickGoods = ({ medicineInfo }: { medicineInfo: DirectChargeMedicineAddInfo }) => {
    for (const one of goods) medicineInfo.put(one, new DirectChargeUsage(one.unitPreferPackage, 1));
    return medicineInfo;
  };
  // Counted before the request, so that the wait below can tell new lines from old ones. The keys
  // must therefore be goods that aren't on the sale yet; goods that only change the amount of an
  // existing line would let the wait time out.
  const before = linesOf(bloc).length;
  bloc.requestAddNewChargeItem();
  await vi.waitFor(() => expect(linesOf(bloc)).toHaveLength(before + keys.length));
}

// Two packages cost 12.8 + 18.6 = 31.4. With amoxicillin at 50 percent that is 6.4 + 18.6 = 25,
// and the reopened draft has to show the same 25, so the discount was kept too. Leaving asks
// nothing, as the draft keeps the work.
test("a sale that was left goes on with what was on it, and is gone from the device once it is paid", async () => {
  const bloc = await openSale();
  await add(bloc, "amoxicillin", "ibuprofen");
  await costs(bloc, 31.4);
  bloc.requestChangeDiscount(linesOf(bloc)[0]!, 50);
  await costs(bloc, 25);
  bloc.requestBack();
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledOnce());
  expect(asked).not.toHaveBeenCalled();
  // as the page does when it is closed
  bloc.dispose();

  // If no draft was written, `localDraftId` is undefined and a new, empty sale opens, which then
  // fails at the expected 25.
  const [{ localDraftId } = {}] = await drafts.getAllDrafts();
  const again = await openSale({ localDraftId });
  await costs(again, 25);
  // Does what the payment page would do: it pays the whole receivable amount in cash with a real
  // request, and `true` tells the sale that it is paid.
  answers.pay = async ({ chargePayData }: PayOptions) => {
    const sheet = chargePayData.chargeInvoiceDetailData!;
    const receivableFee = chargePayData.receivableFee!;
    const combinedPayItems = [new CombinedPayItem(PayMethod.payCash, undefined, receivableFee)];
    await ChargeAgent.postChargeInvoiceDirectPaid({ sheet, combinedPayItems, receivableFee });
    return true;
  };
  again.requestCharge();
  // The draft is looked at only after the sale has turned to charged, because it may be removed a
  // little later than that; hence the second wait.
  await vi.waitFor(() => expect(sheetOf(again).status).toBe(ChargeStatus.charged));
  await vi.waitFor(async () => expect(await drafts.getAllDrafts()).toEqual([]));
});

// The sheet says 12.8 while the service already asks for 14, so the first payment is rejected.
// `reprice` then fetches the new amount, and the result with `isRepriced` makes the sale show 14
// although nothing was paid.
test("a sale whose goods got another price is refused once, and then shows what it costs", async () => {
  const bloc = await openSale();
  await add(bloc, "amoxicillin");
  await costs(bloc, 12.8);
  const catalogue = (await developmentService()).world.store(Catalogue);
  vi.spyOn(catalogue, "priceOf").mockReturnValue({ unitPrice: 14, totalPrice: 14 });
  answers.pay = async ({ chargePayData }: PayOptions) => {
    const bill = new SheetBill(chargePayData);
    // The payment must fail before `reprice` is called, otherwise the test would not show that the
    // old amount is refused.
    await expect(bill.pay({ item: undefined, comment: "", dispensing: false })).rejects.toThrow("应收金额已变为14元");
    return { isPaid: false, chargeSheetId: undefined, isRepriced: await bill.reprice() };
  };
  bloc.requestCharge();
  await costs(bloc, 14);

  // what was agreed on the way to the payment holds when the cashier comes back from there
  answers.pay = () => ({ isPaid: false, chargeSheetId: undefined, isRepriced: true, bargainedPrice: 10 });
  bloc.requestCharge();
  await costs(bloc, 10);
});

// 80 packages are asked for and 72 are left, so the line carries a hint. After the batch is
// corrected upwards, the hint has to go without any edit of the line.
test("a line is no longer short of stock once the goods were delivered", async () => {
  const bloc = await openSale();
  await add(bloc, "amoxicillin");
  bloc.requestMedicineCountChange(linesOf(bloc)[0]!, 80);
  await vi.waitFor(() => expect(linesOf(bloc)[0]!.stockInfo().tips).toBe("库存不足，剩余72盒"));
  const stock = (await developmentService()).world.store(Stock);
  const { clinicId } = exampleClinics.riverside;
  stock.correct(stock.batchesOf(goodsId("amoxicillin"), { clinicId, pharmacyNo: 0 })[0]!, 100 * 24);
  // Nothing tells the sale about the delivery itself. This signal is what makes it look at the
  // stock again.
  AppState.returnObserver.next();
  await vi.waitFor(() => expect(linesOf(bloc)[0]!.stockInfo().stockEnough).toBe(true));
});

test("a sale that nobody leaves is on the device all the same, until it is put on hold", async () => {
  const bloc = await openSale();
  await add(bloc, "amoxicillin");
  // The draft appears without `requestBack`, so the sale writes it on its own while it is being
  // edited.
  await vi.waitFor(async () => expect(await drafts.getAllDrafts()).toHaveLength(1));
  await costs(bloc, 12.8);
  bloc.requestSavePendingOrder();
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledOnce());
  // A save that was still waiting when the sale was put on hold would bring the draft back a
  // moment later. Checking at once would miss that, so the test gives it half a second.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(await drafts.getAllDrafts()).toEqual([]);
});

// The change to 2 packages (25.6) comes after the removal and would normally be saved as a draft.
// Here the sale has to ask on leaving instead, and the negative answer leaves the device without a
// draft.
test("a draft that was deleted on another page doesn't come back", async () => {
  const bloc = await openSale();
  await add(bloc, "amoxicillin");
  await vi.waitFor(async () => expect(await drafts.getAllDrafts()).toHaveLength(1));
  await drafts.removeDraft(sheetOf(bloc).localDraftId!);
  bloc.requestMedicineCountChange(linesOf(bloc)[0]!, 2);
  await costs(bloc, 25.6);
  // Holds for one question only and goes before the positive answer set in `beforeEach`.
  asked.mockResolvedValueOnce(DialogIndex.negative);
  bloc.requestBack();
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledOnce());
  expect(asked).toHaveBeenCalledWith("", expect.stringContaining("是否仍要保留？"));
  expect(await drafts.getAllDrafts()).toEqual([]);
});

test("an empty sale leaves nothing behind", async () => {
  const bloc = await openSale();
  bloc.requestBack();
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledOnce());
  expect(await drafts.getAllDrafts()).toEqual([]);
});

// No seller is chosen from the start, yet the missing lines and then the missing amount are
// reported first. This fixes the order of the checks: lines, amounts, seller.
test("what is missing is asked for before the money: lines, their amounts, and a seller where the clinic wants one", async () => {
  const { world } = await developmentService();
  const { chainId } = (await import("@/base-business/session")).session.clinic!;
  world.store(Properties).write("chain", chainId!, "chainBasic.chargeRequiredSeller", 1);
  answers.pay = vi.fn();
  const bloc = await openSale();
  // Clears the toasts first, because the same message is expected twice in a row, and the second
  // wait would otherwise be satisfied by the first toast.
  const refusal = async (message: string, ask = () => bloc.requestCharge()) => {
    toast.mockClear();
    ask();
    await vi.waitFor(() => expect(toast).toHaveBeenCalledWith(message, { warning: true }));
  };
  await refusal("请选择收费项目");
  await add(bloc, "amoxicillin");
  const [line] = linesOf(bloc);
  bloc.requestMedicineCountChange(line!, undefined);
  await refusal(`请填写${line!.displayName}的数量`);
  bloc.requestMedicineCountChange(line!, 2);
  await refusal("请选择开单人");
  // Sending the bill to somebody else to collect goes through the same check as taking the money
  // here.
  await refusal("请选择开单人", () => bloc.requestSendChargeInvoice());
  expect(bloc.currentState.showSellerRequiredHint).toBe(true);
  expect(answers.pay).not.toHaveBeenCalled();
});

// Three blocs work on one sheet: the first puts it on hold, `other` changes and saves it, and the
// third deletes it while `other` is still open.
test("a sale on hold leaves the device and can be changed by another cashier", async () => {
  const bloc = await openSale();
  await add(bloc, "amoxicillin");
  await costs(bloc, 12.8);
  bloc.requestSavePendingOrder();
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledOnce());
  expect(await drafts.getAllDrafts()).toEqual([]);

  const { result = [] } = await ChargeAgent.getChargeInvoiceList({ tab: ChargeListViewTabId.tabPending });
  // The list may hold other pending sheets, so this one is recognised by its amount.
  const held = result.find(({ chargeSheetSummary }) => chargeSheetSummary?.needPayFee === 12.8)!;
  const other = await openSale({ networkDraftChargeId: held.id });
  other.requestMedicineCountChange(linesOf(other)[0]!, 2);
  await costs(other, 25.6);
  other.requestSave();
  await vi.waitFor(() => expect(navigator.popUntil).toHaveBeenCalledOnce());
  expect((await ChargeAgent.getChargeInvoiceDetail(held.id!)).chargeSheetSummary?.needPayFee).toBe(25.6);

  (await openSale({ networkDraftChargeId: held.id })).requestDeleteDraft();
  // The first of the two calls is from putting the sale on hold; the second one is the deletion.
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledTimes(2));
  await expect(ChargeAgent.getChargeInvoiceDetail(held.id!)).rejects.toThrow("收费单不存在");
  // so that nobody takes money for it
  await vi.waitFor(() => expect(other.currentState.isOutdated).toBe(true));
});

// The lines have to match the items of the old prescription in order and number, since
// `toMatchObject` also compares the length of arrays.
test("an earlier formula is sold again with its amounts and doses", async () => {
  const bloc = await openSale();
  const { result = [], totalCount } = (await OutpatientAgent.getOutpatientHistoryList(examplePatients.member.id))!;
  bloc.requestEditPatientInfo(Object.assign(new Patient(), { id: examplePatients.member.id }));
  // The history belongs to the chosen patient, so the test waits for it to arrive before it asks
  // for the history page.
  await vi.waitFor(() => expect(bloc.currentState.diagnoseCount).toBe(totalCount));
  const visit = result.find(({ prescriptionChineseForms }) => prescriptionChineseForms?.length)!;
  const { doseCount, prescriptionFormItems = [] } = visit.prescriptionChineseForms![0]!;
  answers.history = () => ({ outpatientData: { prescriptionChineseForms: visit.prescriptionChineseForms } });
  bloc.requestShowHistory();
  await vi.waitFor(() => expect(sheetOf(bloc).chargeSheetSummary?.needPayFee).toBeGreaterThan(0));
  expect(linesOf(bloc)).toMatchObject(
    prescriptionFormItems.map(({ displayName: name, unitCount }) => ({ name, unitCount, doseCount })),
  );
});

// 20 packages at 6.5 make 130 and are taken as 8 and 12 from two batches. One such line is
// covered, but a second one with the same batches raises the demand to 40, which is 2 more than
// there is. Shortages thus have to be summed over lines, not judged line by line.
test("lines name the batches that they will come from, and two that share too little stock are found out", async () => {
  const bloc = await openSale();
  await add(bloc, "paracetamol");
  const [line] = linesOf(bloc);
  bloc.requestMedicineCountChange(line!, 20);
  await costs(bloc, 130);
  expect(line!.chargeFormItemBatchInfos!.map(({ unitCount }) => unitCount)).toEqual([8, 12]);
  expect(await batchShortages(sheetOf(bloc))).toEqual([]);
  // The copy goes straight into the sheet and keeps the batches of the original, so both lines
  // claim the same stock.
  sheetOf(bloc).chargeForms![0]!.chargeFormItems!.push(JsonMapper.copy(line!));
  expect(await batchShortages(sheetOf(bloc))).toEqual([{ name: "对乙酰氨基酚片", tips: "批次库存不足，收费还差2盒" }]);
});

// Here 4 g of herb correspond to 1 g of granules: 15 g become 3.75 g, and 3.75 × 0.62 = 2.325 is
// rounded to 2.33. After 5 g more, 20 g become 5 g and cost 3.1.
test("granules are sold by the herbs for which they stand, and a formula that goes takes its processing along", async () => {
  vi.spyOn(userCenter, "enableEqCoefficient", "get").mockReturnValue(true);
  const bloc = await openSale();
  await add(bloc, "astragalusGranule");
  const [line] = linesOf(bloc);
  bloc.requestMedicineCountChange(line!, 15);
  // 3.75 g at 0.62
  await costs(bloc, 2.33);
  expect(line).toMatchObject({ eqUnitCount: 15, unitCount: 3.75 });
  // the picker also counts them as herbs
  answers.pickGoods = ({ medicineInfo }: { medicineInfo: DirectChargeMedicineAddInfo }) => {
    const [goods] = medicineInfo.goods;
    // The count in the picker is 15, not 3.75. Adding 5 to it gives the 20 that `eqUnitCount`
    // shows afterwards.
    medicineInfo.put(goods!, new DirectChargeUsage("g", medicineInfo.usageOf(goods!)!.count! + 5));
    return medicineInfo;
  };
  bloc.requestAddNewChargeItem();
  await costs(bloc, 3.1);
  expect(line).toMatchObject({ eqUnitCount: 20, unitCount: 5 });

  const { chargeForms = [] } = sheetOf(bloc);
  // The copied form and its line need keys of their own, because the processing refers to its
  // formula by `keyId`. With equal keys, deleting one form could not be told from deleting the
  // other.
  const other = Object.assign(JsonMapper.copy(chargeForms[0]!), { keyId: "other" });
  other.chargeFormItems![0]!.keyId = "line";
  chargeForms.push(other);
  for (const { keyId } of [chargeForms[0]!, other]) sheetOf(bloc).createDecoctionForm(keyId);
  bloc.requestDeleteChargeForm(other);
  // Two formulas with one processing form each make four forms. Deleting `other` has to take two
  // of them, and the one left at index 1 must belong to the first formula.
  await vi.waitFor(() => expect(sheetOf(bloc).chargeForms).toHaveLength(2));
  expect(sheetOf(bloc).chargeForms![1]!.processInfo!.chargeFormId).toBe(chargeForms[0]!.keyId);
  // `clearAllMocks` would leave the replaced getter in place, so it is put back here.
  vi.restoreAllMocks();
});
