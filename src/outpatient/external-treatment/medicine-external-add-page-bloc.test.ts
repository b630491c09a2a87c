/*
 * Drives the editor's bloc as the page would: requests go in, and the tests read the state, the
 * lines or the form that is handed back. Dialogs, toasts and navigation are replaced by mocks
 * whose answers are queued before the request that opens them, while goods, points, templates and
 * prices come through the agents from the example service. Requests are handled asynchronously, so
 * each test waits before it looks.
 */
import { type GoodsKey, goodsId } from "@service/world/goods/example-goods";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { ExternalPRUsageTypeEnum, TieFuUsageSubTypeEnum } from "@/data/medicine/external-treatment";
import { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { OutpatientAgent } from "../data/outpatient-agent";
import { PrescriptionExternalForm, type PrescriptionFormItem } from "../data/prescription/prescription-forms";
import { OutpatientTemplateType } from "../data/prescription/prescription-templates";
import { MedicineTemplateAddType } from "../prescription-editor/dialogs/medicine-template-add-type";
import { countedByHand } from "./external-lines";
import { MedicineExternalAddPageBloc, SearchMode } from "./medicine-external-add-page-bloc";

/**
 * Vitest moves the `vi.mock` calls above the imports, so the mocks that their factories use have
 * to be created by `vi.hoisted`, which runs before them.
 */
const { navigator, toast, typeDialog, pointDialog, saveTemplate, template } = vi.hoisted(() => ({
  navigator: { pop: vi.fn() },
  toast: vi.fn(),
  typeDialog: vi.fn(),
  pointDialog: vi.fn(),
  saveTemplate: vi.fn(),
  template: vi.fn(),
}));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
vi.mock("./external-prescription-type-dialog", () => ({ ExternalPrescriptionTypeDialog: { show: typeDialog } }));
vi.mock("../acupoints/acupuncture-dialog", () => ({ AcupunctureDialog: { show: pointDialog } }));
// The question how a template is to be added is answered with `reset`, so the lines are replaced
// without a dialog.
vi.mock("../prescription-editor/bloc/editor-pages", () => ({
  editorPages: { saveTemplate, templateAddType: () => MedicineTemplateAddType.reset },
}));
vi.mock("../invoice/bloc/sheet-pages", () => ({ sheetPages: { template } }));

failOnLeaks();
/**
 * Set by `open` and disposed after each test, so every test has to open an editor.
 */
let bloc: MedicineExternalAddPageBloc;

beforeEach(async () => {
  resetHost();
  // Forgets the calls of the test before; otherwise `lastCall` and `not.toHaveBeenCalled` would
  // see them.
  vi.clearAllMocks();
  await signInAs("doctor");
});
afterEach(async () => {
  bloc.dispose();
  await signOut();
});

/**
 * Lets the promises that are ready run, by waiting for one timer. It is no wait for an answer that
 * takes longer; the tests use `vi.waitFor` for those.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

function open(details: Partial<PrescriptionExternalForm>): MedicineExternalAddPageBloc {
  bloc = new MedicineExternalAddPageBloc({
    formDetail: Object.assign(new PrescriptionExternalForm(), details),
    outpatientDetail: new OutpatientInvoiceDetail(),
    disableAddPrescription: false,
  });
  return bloc;
}

async function add(key: GoodsKey): Promise<PrescriptionFormItem> {
  const [goods] = await GoodsAgent.searchGoodsByIds({ goodsIds: [goodsId(key)] });
  bloc.requestAddSelectGoods(goods!);
  await settled();
  // New lines are sorted to the end, so the last one is the one just added.
  return bloc.currentState.items.at(-1)!;
}

/**
 * Works only if the submission passes the checks: a refused one pops nothing, and `lastCall` would
 * be missing or belong to an earlier submission.
 */
async function handedBack(): Promise<PrescriptionExternalForm | undefined> {
  bloc.requestSubmit();
  await settled();
  return navigator.pop.mock.lastCall![0];
}

test("needling: amount and price follow from the points, until the doctor counts himself", async () => {
  open({ usageType: ExternalPRUsageTypeEnum.zhenCi, usageSubType: 1 });
  expect(bloc.currentState.title).toBe("针刺-毫针");
  // Nothing was changed yet, so the opener gets undefined instead of a form.
  expect(await handedBack()).toBeUndefined();

  const line = await add("acupuncture");
  // The last argument tells which number is typed: true for the dosage of one point, false for the
  // whole amount.
  bloc.requestChangeGoodsInfoUnitCount(line, "3", true);
  pointDialog.mockResolvedValueOnce([{ name: "合谷", type: 1 }]);
  bloc.requestModifyAcuPointList(line);
  // 合谷 has type 1 and so comes with both sides: 2 × 3 = 6.
  await vi.waitFor(() => expect(line.unitCount).toBe(6));
  // the service's price
  await vi.waitFor(() => expect(line.totalPrice).toBe(480));

  bloc.requestModifyAcuPointInfo(line, line.acupoints![0]!, "单");
  await settled();
  expect(line).toMatchObject({ unitCount: 3, acupoints: [{ name: "合谷", position: "单" }] });
  // The change cleared the line's total, so until the service answers the price of the goods
  // applies: 3 × 80 = 240, the same unit price as 480 for 6.
  expect(bloc.currentState.totalPrice).toBe(240);
  // closed without a choice
  pointDialog.mockResolvedValueOnce(undefined);
  bloc.requestModifyAcuPointList(line);
  await settled();
  expect(line.acupoints).toHaveLength(1);

  // a typed amount is kept until something changes on which it depends
  bloc.requestChangeGoodsInfoUnitCount(line, "4", false);
  bloc.requestChangeMedicineUsageFreq(line, "qd");
  bloc.requestChangeRequirementText(line, "留针20分钟");
  await settled();
  expect(line.unitCount).toBe(4);
  // The dosage is 3 as before, but typing it counts as a change, so the typed 4 gives way to 1 ×
  // 3.
  bloc.requestChangeGoodsInfoUnitCount(line, "3", true);
  await settled();
  expect(line.unitCount).toBe(3);

  // Counting by hand starts with an empty amount. After that a new dosage of 5 leaves the typed 2
  // alone, and switching back calculates 1 × 5 = 5.
  bloc.requestChangeMedicineUsageBizExtension(line, true);
  await settled();
  expect(line).toMatchObject({ billingType: countedByHand, unitCount: undefined });
  bloc.requestChangeGoodsInfoUnitCount(line, "2", false);
  bloc.requestChangeGoodsInfoUnitCount(line, "5", true);
  await settled();
  expect(line).toMatchObject({ dosage: "5", unitCount: 2 });
  bloc.requestChangeMedicineUsageBizExtension(line, false);
  await settled();
  expect(line.unitCount).toBe(5);
  expect((await handedBack())?.prescriptionFormItems).toEqual([line]);
});

test("points that were searched for come onto the line once", async () => {
  open({ usageType: ExternalPRUsageTypeEnum.zhenCi });
  const line = await add("acupuncture");
  // Has to come before the search: it sets the mode that makes the keyword look for points, and
  // the line that receives them.
  bloc.requestChangeToAddAcuPoint(line, SearchMode.acuPoints);
  bloc.requestSearchGoodsList("zsl");
  await vi.waitFor(() => expect(bloc.currentState.searchAcuPointsList).toHaveLength(1));
  const [found] = bloc.currentState.searchAcuPointsList;
  bloc.requestAddSelectAcuPoint(found!);
  await settled();
  // Adding the same point again must neither double it nor change its side; `toMatchObject` also
  // compares the length of the list.
  bloc.requestAddSelectAcuPoint(found!);
  await settled();
  expect(line.acupoints).toMatchObject([{ name: "足三里", position: "双" }]);
});

test("a fresh plaster has herbs, which go when it becomes another treatment", async () => {
  // Queued before `open`, because an editor whose form has no type asks for one as it starts.
  typeDialog.mockResolvedValueOnce({
    usageType: ExternalPRUsageTypeEnum.tieFu,
    usageSubType: TieFuUsageSubTypeEnum.xianPeiTie,
    specification: "中药饮片",
  });
  // a new one begins with its type
  open({});
  await vi.waitFor(() => expect(bloc.currentState.title).toBe("贴敷-现配贴"));
  const line = await add("herbalPatch");
  bloc.requestChangeToAddAcuPoint(line, SearchMode.chineseMedicine);
  bloc.requestSearchGoodsList("dg");
  await vi.waitFor(() => expect(bloc.currentState.searchInfo).toHaveLength(1));
  bloc.requestAddSelectMedicine(bloc.currentState.searchInfo[0]!);
  await settled();
  const [herb] = line.externalGoodsItems!;
  // The first call uses up the mark, so a field that is drawn again does not take the focus a
  // second time.
  expect(bloc.takeAdded(herb!.keyId)).toBe(true);
  expect(bloc.takeAdded(herb!.keyId)).toBe(false);
  // The line is checked before its herbs, so the first warning names the plaster. A dosage of 1
  // without points makes its amount 1, and the next warning names the herb.
  bloc.requestSubmit();
  await settled();
  expect(toast).toHaveBeenLastCalledWith("请填写穴位贴敷的数量", { warning: true });
  bloc.requestChangeGoodsInfoUnitCount(line, "1", true);
  bloc.requestSubmit();
  await settled();
  expect(toast).toHaveBeenLastCalledWith("请填写当归的数量", { warning: true });
  expect(navigator.pop).not.toHaveBeenCalled();
  bloc.requestModifyMedicineUnitCount(herb!, "12");
  await settled();
  expect(herb).toMatchObject({ displayName: "当归", unit: "g", unitCount: 12 });
  expect((await handedBack())?.prescriptionFormItems?.[0]?.externalGoodsItems).toEqual([herb]);

  // Scraping is not self-prepared, so the herbs are left out of the copy that is handed back.
  typeDialog.mockResolvedValueOnce({ usageType: ExternalPRUsageTypeEnum.guaSha, usageSubType: 0 });
  bloc.requestChangeExternalType();
  await settled();
  expect((await handedBack())?.prescriptionFormItems?.[0]?.externalGoodsItems).toBeUndefined();
});

test("a template takes the place of the lines, and ends the search for the points of one", async () => {
  open({ usageType: ExternalPRUsageTypeEnum.guaSha });
  // Leaves the editor searching for points of a line that the template is about to remove.
  bloc.requestChangeToAddAcuPoint(await add("scraping"), SearchMode.acuPoints);
  const type = OutpatientTemplateType.prescription;
  const { list } = await OutpatientAgent.searchTemplate({ keyword: "腰痛" });
  template.mockResolvedValueOnce((await OutpatientAgent.getTemplateDetail(type, list![0]!.id!))!.detail);
  bloc.requestUseTemplate();
  await vi.waitFor(() => expect(bloc.currentState.totalPrice).toBe(960));
  // The type comes from the template too. The focus has to be cleared, or found points would go to
  // a line that is no longer in the form.
  expect(bloc.currentState).toMatchObject({
    title: "针刺-毫针",
    searchMode: SearchMode.goods,
    currentFocusItem: undefined,
  });
  expect((await handedBack())?.prescriptionFormItems).toHaveLength(1);
});

test("only a prescription with lines becomes a template", async () => {
  open({ usageType: ExternalPRUsageTypeEnum.guaSha });
  bloc.requestSaveTemplate();
  await settled();
  expect(toast).toHaveBeenCalledWith("未添加任何项目", { warning: true });
  const line = await add("scraping");
  bloc.requestSaveTemplate();
  await settled();
  expect(saveTemplate.mock.lastCall![0].prescriptionExternalForms[0].prescriptionFormItems).toHaveLength(1);
  bloc.requestDeleteGoods(line);
  await settled();
  // An emptied form comes back with an empty list, which the opener can tell from the undefined of
  // an untouched one.
  expect((await handedBack())?.prescriptionFormItems).toEqual([]);
});
