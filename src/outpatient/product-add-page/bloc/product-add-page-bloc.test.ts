/*
 * Drives the product editor's BLoC as a view would, through its requests, and checks the state and
 * the result given to the navigator. Pages and dialogs are replaced by mocks, and a test sets the
 * doctor's reply in answers before it makes the request. Handlers run asynchronously, so the
 * helpers wait for a state or for pending work before anything is checked. Opened BLoCs are
 * collected in one array and disposed after the test.
 */
import { type GoodsKey, goodsId } from "@service/world/goods/example-goods";
import { answers } from "@testing/answered-pages";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Toast } from "@/base-ui/toast/toast";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { MedicineAddGroup } from "@/outpatient/data/medicine/medicine-add-group";
import { type MedicineUsageInput, MedicineUsageParams } from "@/outpatient/data/medicine/medicine-usage-params";
import { expectPrice } from "@/outpatient/data/prescription/line-bargaining";
import { OutpatientTemplateType } from "@/outpatient/data/prescription/prescription-templates";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { MedicineAddType } from "../../data/outpatient-constants";
import { putProducts } from "../../orders/sheet-orders";
import { linesOfForm } from "../../utils/sheet-forms";
import type { ExecutorOptions } from "../executors/product-add-executor-dialog";
import { ProductAddPageBloc, State } from "./product-add-page-bloc";

// what the doctor does in the dialogs that the editor opens
const { navigator } = vi.hoisted(() => ({
  navigator: { pop: vi.fn() },
}));
// Vitest moves vi.mock calls above the imports, so the navigator they use has to come from
// vi.hoisted.
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: vi.fn() } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
vi.mock("@/base-ui/dialog/confirm-dialog", () => ({ showConfirmDialog: vi.fn() }));
// This and the next two mocks load the same module, so one answers object serves the pages of all
// three.
vi.mock("./product-pages", () => import("@testing/answered-pages"));
vi.mock("../../prescription-editor/bloc/editor-pages", () => import("@testing/answered-pages"));
vi.mock("../../invoice/bloc/sheet-pages", () => import("@testing/answered-pages"));

failOnLeaks();
/**
 * Disposal happens in afterEach, so a test that fails halfway leaves no BLoC running.
 */
const open: ProductAddPageBloc[] = [];

beforeEach(async () => {
  resetHost();
  // Forgets recorded calls, since tests read pop's first call or expect that there was none.
  vi.clearAllMocks();
  await signInAs("doctor");
});
afterEach(async () => {
  // splice(0) empties the array while returning its content, so no BLoC is disposed twice.
  for (const bloc of open.splice(0)) bloc.dispose();
  await signOut();
});

/**
 * Opens an editor on a new sheet. Results can only appear after the start handler has added the
 * given medicines, so waiting for them also ensures that the list is filled.
 */
async function opened(params: Partial<MedicineUsageParams> = {}): Promise<ProductAddPageBloc> {
  const detailData = new OutpatientInvoiceDetail();
  const options = { params: new MedicineUsageParams(params), detailData, disableAddPrescription: false };
  const bloc = new ProductAddPageBloc({ ...options, allowAntibiotic: [1] });
  open.push(bloc);
  await when(bloc, ({ searchList }) => searchList.length > 0);
  return bloc;
}
/**
 * waitFor retries until its callback stops throwing, which is why the condition is wrapped in an
 * expect.
 */
const when = (bloc: ProductAddPageBloc, isSo: (state: State) => unknown) =>
  vi.waitFor(() => expect(isSo(bloc.currentState)).toBeTruthy());
/**
 * A timer fires after the promise callbacks that are already queued, which lets handlers without
 * real waiting finish.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));
/**
 * Waits first, because calculating is still false until the request has been handled, and the
 * check would pass too early. A failed calculation leaves old prices behind, so it must fail the
 * test here.
 */
async function priced(bloc: ProductAddPageBloc): Promise<void> {
  await settled();
  await when(bloc, ({ calculating }) => !calculating);
  expect(bloc.currentState.calculateFailed).toBeUndefined();
}
/**
 * Adds the goods in the order of the keys, whatever order the service returns. The result is the
 * end of the editor's own list, which relies on new products being appended.
 */
async function add(bloc: ProductAddPageBloc, ...keys: GoodsKey[]): Promise<GoodsInfo[]> {
  const found = await GoodsAgent.searchGoodsByIds({ goodsIds: keys.map((key) => goodsId(key)) });
  for (const key of keys) bloc.requestAddSelectList(found.find(({ id }) => id === goodsId(key))!);
  await settled();
  return bloc.currentState.products.slice(-keys.length);
}

// The quantity follows from the course: 5 days give 5, a daily dosage of 2 gives 10, and twice a
// day gives 20. A typed amount of 3 replaces this, and at 80 each the price is 240.
test("the course determines the quantity, and the service the price", async () => {
  const bloc = await opened();
  const [acupuncture, footBath] = (await add(bloc, "acupuncture", "footBath")) as [GoodsInfo, GoodsInfo];
  // The same usage object is read after each request, so the handlers must change it in place
  // rather than replace it.
  const usage = bloc.currentState.usageOf(acupuncture)!;
  expect(usage).toMatchObject({ unit: "次", unitCount: 1 });
  bloc.requestUpdateProductDays(acupuncture, "5");
  await settled();
  expect(usage.unitCount).toBe(5);
  bloc.requestUpdateProductDailyDosage(acupuncture, "2");
  await settled();
  expect(usage.unitCount).toBe(10);
  bloc.requestUpdateProductFreq(acupuncture, "bid");
  await settled();
  expect(usage.unitCount).toBe(20);
  bloc.requestUpdateTreatmentAmount(acupuncture, "3");
  await priced(bloc);
  expect(bloc.currentState.priceOf(acupuncture)).toBe(240);

  // a bag can be divided, a package can't
  bloc.requestUpdateTreatmentAmount(footBath, "1.5");
  await settled();
  const soak = bloc.currentState.usageOf(footBath)!;
  expect(soak).toMatchObject({ unit: "袋", unitCount: 1.5 });
  // 1.5 isn't possible in the new unit, so the amount is cleared instead of being rounded.
  bloc.requestModifyGoodsUnit(footBath, "包");
  await settled();
  expect(soak.unitCount).toBeUndefined();
  // With the amount missing, submitting must keep the page open and focus the product concerned.
  bloc.requestSubmit();
  await settled();
  expect(navigator.pop).not.toHaveBeenCalled();
  expect(bloc.currentState.currentFocusItem).toBe(footBath);
  // Nothing is awaited between these two requests, so the amount must be handled before the
  // submit.
  bloc.requestUpdateTreatmentAmount(footBath, "1");
  bloc.requestSubmit();
  await settled();
  const [{ medicines }] = navigator.pop.mock.calls[0] as [MedicineUsageInput];
  expect(medicines![0]!.selectedMedicines).toEqual([acupuncture, footBath]);
});

// Each edit is a round trip: the editor opens with the lines on the sheet, makes one change,
// submits, and its result is put on the sheet. The service then calculates the sheet, and its
// price must equal the one the editor showed.
test("a bargained price is kept on the sheet until the quantity or the list changes", async () => {
  const sheet = new OutpatientInvoiceDetail();
  const lines = () => sheet.productForms?.flatMap(linesOfForm) ?? [];
  const edit = async (change: (bloc: ProductAddPageBloc, goods: GoodsInfo) => unknown) => {
    const bloc = await opened({ medicines: MedicineAddGroup.fromFormItems(lines()) });
    // The first edit finds an empty sheet and adds acupuncture; later ones continue with the first
    // line.
    const [goods] = lines().length > 0 ? bloc.currentState.products : await add(bloc, "acupuncture");
    await change(bloc, goods!);
    await priced(bloc);
    bloc.requestSubmit();
    await settled();
    // Several editors close within this test, so the latest call holds the current result.
    putProducts(sheet, navigator.pop.mock.lastCall![0]);
    const { productForms } = await OutpatientAgent.chargeCalculate(sheet);
    const [charged] = productForms!.flatMap(linesOfForm);
    expect(bloc.currentState.priceOf(goods!)).toBe(charged!.totalPrice);
    return charged!.totalPrice;
  };
  // The discount is a percentage to be paid: 85 percent of 80 is 68.
  expect(await edit((bloc, goods) => bloc.requestAdjustDiscount(goods, 85))).toBe(68);
  expect(await edit((bloc, goods) => bloc.requestAdjustTotalPrice(goods, 50))).toBe(50);
  // requested as in the fee preview
  expectPrice(lines()[0]!, { unitPrice: 60 });
  // Another product changes the list, so the total of 50 is dropped and the line costs 80 again.
  expect(await edit((bloc) => add(bloc, "mask"))).toBe(80);
  // Bargains to 50 first, so that the following change has something to undo.
  const after = (change: (bloc: ProductAddPageBloc, goods: GoodsInfo) => void) =>
    edit((bloc, goods) => {
      bloc.requestAdjustTotalPrice(goods, 50);
      change(bloc, goods);
    });
  expect(await after((bloc, goods) => bloc.requestAdjustTotalPrice(goods, undefined))).toBe(80);
  // Two at 80 make 160; a bargain that survived would show as 50 or 100.
  expect(await after((bloc, goods) => bloc.requestUpdateTreatmentAmount(goods, "2"))).toBe(160);
});

// The fourth product, a mask, isn't destructured; it is there to prove that the executor dialog
// leaves it out.
test("points keep their sides, and executors are told once each", async () => {
  const bloc = await opened();
  const [acupuncture, massage, bloodCount] = await add(bloc, "acupuncture", "massage", "bloodCount", "mask");
  const usage = bloc.currentState.usageOf(acupuncture!)!;
  usage.acuPoints = [{ name: "合谷", position: "双" }, { name: "太冲" }];
  // The reply has no side for 合谷, which must keep 双 from before. 太冲 is no longer chosen and goes,
  // and the empty children aren't stored.
  answers.acupoints = () => [{ name: "足三里", type: 1, children: [] }, { name: "合谷" }];
  bloc.requestSelectAcupuncturePoints(acupuncture!);
  await settled();
  expect(usage.acuPoints).toEqual([
    { name: "足三里", type: 1 },
    { name: "合谷", position: "双" },
  ]);
  // A dialog closed without a choice returns undefined, which must not clear the points.
  answers.acupoints = () => undefined;
  bloc.requestSelectAcupuncturePoints(acupuncture!);
  await settled();
  expect(usage.acuPoints).toHaveLength(2);

  // Gives massage a department, so that the test can see it removed when no particular doctor is
  // chosen.
  bloc.currentState.usageOf(massage!)!.departmentId = "d";
  // Replies per product through its scrollKey: a doctor with a department, nobody in particular
  // (an empty id), and the first doctor again without a department.
  answers.executors = ({ goodsInfoList, nurseList }: ExecutorOptions) => {
    expect(goodsInfoList).toEqual([acupuncture, massage, bloodCount]);
    const doctors = [
      { id: "a", name: "林知远", departmentId: "d" },
      { id: "", name: "" },
      { id: "a", name: "林知远" },
    ];
    return { nurseList, doctorList: new Map(goodsInfoList.map((goods, index) => [goods.scrollKey, doctors[index]!])) };
  };
  bloc.requestChangeProductDoctorInfo();
  await settled();
  expect(usage).toMatchObject({ doctorId: "a", doctorName: "林知远", departmentId: "d" });
  expect(bloc.currentState.usageOf(massage!)).toMatchObject({ doctorId: "", departmentId: undefined });
  // The doctor of two products is named once, an empty id reads 不指定, and absent nurses give an
  // empty text.
  expect([bloc.currentState.doctorDisplayStr, bloc.currentState.nurseDisplayStr]).toEqual(["林知远、不指定", ""]);
});

test("a template adds its products with their remarks, and a list can be saved as a template", async () => {
  const bloc = await opened();
  bloc.requestSaveTemplate();
  await settled();
  expect(Toast.show).toHaveBeenCalledWith("未添加任何项目", { warning: true });

  const type = OutpatientTemplateType.diagnosisTreatment;
  const { rows } = await OutpatientAgent.searchTemplateV2(type, { keyword: "发热" });
  const template = await OutpatientAgent.getTemplateDetail(type, rows![0]!.id!);
  // Puts a remark and a tooth on the first line: the remark belongs to the template and must
  // arrive, the tooth must not.
  Object.assign(template!.detail!.productForms!.flatMap(linesOfForm)[0]!, { remark: "空腹", toothNos: [11] });
  answers.template = () => template!.detail;
  bloc.requestCopyTemplate();
  await when(bloc, ({ productCount }) => productCount === 2);
  await priced(bloc);
  const { products, totalPrice } = bloc.currentState;
  expect(products.map(({ displayName }) => displayName)).toEqual(["血常规", "C反应蛋白测定"]);
  // the teeth were another patient's
  const usage = bloc.currentState.usageOf(products[0]!)!;
  expect(usage).toMatchObject({ specialRequirement: { name: "空腹" }, toothNos: undefined });
  expect(totalPrice).toBe(50);

  answers.saveTemplate = vi.fn();
  // Checks the other direction: a tooth entered for this patient must not end up in the saved
  // template.
  usage.toothNos = [36];
  bloc.requestSaveTemplate();
  await vi.waitFor(() => expect(answers.saveTemplate).toHaveBeenCalled());
  const [[saved]] = vi.mocked(answers.saveTemplate).mock.calls as any;
  expect(saved.productForms.flatMap(linesOfForm)).toMatchObject([{ toothNos: undefined }, {}]);
});

// An unchanged list closes with undefined, even after a search, so the caller can tell that there
// is nothing to take over.
test("leaving the page returns the changed list", async () => {
  const medicines = [new MedicineAddGroup()];
  const bloc = await opened({ medicines, type: MedicineAddType.examination });
  expect(bloc.currentState.searchList.every(({ isExamination }) => isExamination)).toBe(true);
  bloc.requestSearchGoods("xcg");
  await when(bloc, ({ searchList }) => searchList.length === 1);
  bloc.requestBackPage();
  await settled();
  expect(navigator.pop.mock.calls).toEqual([[undefined]]);

  await add(bloc, "bloodCount");
  bloc.requestBackPage();
  await settled();
  expect(navigator.pop).toHaveBeenLastCalledWith({ medicines: [bloc.currentState.group] });
  // the sheet's own list is as it was
  expect(medicines[0]!.selectedMedicines).toEqual([]);
});

// Both conditions count. 0 + 30 reaches the total of 30, so the search ends; 30 + 30 is below 61,
// so it goes on; 29 results are a short page and end it, although the total is 90.
test("a search goes on while its pages are full and there are more", () => {
  const hasMore = (found: object) => Object.assign(new State(), { lastSearchRsp: found }).hasMore;
  const full = Array(30);
  expect(new State().hasMore).toBe(true);
  expect(hasMore({ list: full, offset: 0, total: 30 })).toBe(false);
  expect(hasMore({ list: full, offset: 30, total: 61 })).toBe(true);
  expect(hasMore({ list: Array(29), offset: 0, total: 90 })).toBe(false);
});
