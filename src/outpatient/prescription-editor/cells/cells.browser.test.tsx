/*
 * Draws the cells of western, herbal and infusion prescriptions around a real editor bloc and
 * works them with taps and keys. `begin` builds the page through `edit` and waits for the form; a
 * test then adds medicines through the bloc's requests and checks both the screen and
 * `currentState`. Requests take effect later, so expectations about their results are mostly
 * polled. Each test disposes of its bloc at the end.
 */
import { View } from "@host";
import { draw } from "@testing/draw";
import { tap } from "@testing/user";
import { beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivBasePanel } from "@/base-ui/panel/kiv-base-panel";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { TextInputSurfaces } from "@/base-ui/text-input/text-input-surfaces";
import { GridView } from "@/base-ui/views/grid-view";
import { BlocBuilder } from "@/bloc/bloc-builder";
import { BlocProvider } from "@/bloc/bloc-provider";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsSubType, GoodsType } from "@/data/goods/goods-types";
import { PrescriptionChineseForm, PrescriptionWesternForm } from "@/outpatient/data/prescription/prescription-forms";
import { Colors } from "@/theme/colors";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { MedicineAddType } from "../../data/outpatient-constants";
import { BaseMedicineAddPageBloc } from "../bloc/base-medicine-add-page-bloc";
import { PrescriptionChineseFormItemCell } from "./chinese-form-item-cell";
import { PrescriptionInfusionFormCell } from "./infusion-form-cell";
import { PrescriptionWesternFormItemCell } from "./western-form-item-cell";

const stock = { packageCount: 20, pieceCount: 0, stockPackageCount: 20, stockPieceCount: 0 };
/**
 * A box of 20 capsules for 18.6, which makes 0.93 for one. `members` is spread last and so
 * overrides any of these values, the stock included.
 */
const medicine = (name: string, members: object = {}) =>
  JsonMapper.deserialize(GoodsInfo, {
    id: name,
    type: GoodsType.medicine,
    subType: GoodsSubType.medicineWestern,
    medicineCadn: name,
    typeId: 12,
    packageUnit: "盒",
    pieceUnit: "粒",
    pieceNum: 20,
    packagePrice: 18.6,
    piecePrice: 0.93,
    dismounting: 1,
    medicineDosageNum: 0.3,
    medicineDosageUnit: "g",
    ...stock,
    ...members,
  });
/**
 * Herbs are counted in grams: both units are g and a package holds one piece, so no conversion
 * gets in the way. The caller's `members` still win over these.
 */
const herb = (name: string, members: object = {}) =>
  medicine(name, {
    subType: GoodsSubType.medicineChinese,
    cMSpec: "中药饮片",
    pieceUnit: "g",
    packageUnit: "g",
    pieceNum: 1,
    piecePrice: 0.12,
    pieceCount: 5000,
    stockPieceCount: 5000,
    medicineDosageUnit: undefined,
    ...members,
  });

type Kind = MedicineAddType.western | MedicineAddType.infusion | MedicineAddType.chinese;

/** The cells as a page places them. */
function edit(type: Kind): BaseMedicineAddPageBloc {
  // The form's class has to fit `type`, since herbs keep their usage and doses in a form of their
  // own.
  const formDetail = type === MedicineAddType.chinese ? new PrescriptionChineseForm() : new PrescriptionWesternForm();
  const bloc = new BaseMedicineAddPageBloc({
    type,
    title: "",
    disableAddPrescription: false,
    showAstCheck: true,
    formDetail: Object.assign(formDetail, { keyId: "form", prescriptionFormItems: [] }),
    outpatientSheetDetail: new OutpatientInvoiceDetail(),
  });
  // Reads the state anew at each call, because the builder calls it again after each update. An
  // infusion has one cell for each numbered group, the other kinds one for each line.
  const cells = () => {
    const { items, infusionFormUsageGroup, arrangement } = bloc.currentState;
    if (type === MedicineAddType.infusion)
      return [...infusionFormUsageGroup.keys()].map((groupId) => (
        <PrescriptionInfusionFormCell key={groupId} groupId={groupId} />
      ));
    if (type === MedicineAddType.western)
      return items.map((item) => <PrescriptionWesternFormItemCell key={item.keyId} formItem={item} />);
    // The grid and the cells must get the same number, as a herb shows its price only in a single
    // column.
    const columnCount = arrangement ? 2 : 1;
    return (
      <GridView crossAxisCount={columnCount} crossAxisSpacing={24}>
        {items.map((item) => (
          <PrescriptionChineseFormItemCell key={item.keyId} formItem={item} columnCount={columnCount} />
        ))}
      </GridView>
    );
  };
  const content = () =>
    type === MedicineAddType.infusion ? (
      <View>{cells()}</View>
    ) : (
      <KivBasePanel panelStyle={{ margin: 8 }} contentStyle={{ paddingHorizontal: 12 }}>
        {cells()}
      </KivBasePanel>
    );
  // The cells aren't handed the bloc as a prop; they depend on the provider around them. The
  // builder draws them again when the state changes.
  const route = (
    <View style={{ flex: 1, backgroundColor: Colors.window_bg, paddingTop: 60 }}>
      <BlocProvider bloc={bloc}>
        <BlocBuilder bloc={bloc} build={content} />
      </BlocProvider>
    </View>
  );
  draw(
    <View style={{ flex: 1 }}>
      <KIVNavigator initialRoute={{ page: route }} />
      <TextInputSurfaces />
    </View>,
  );
  return bloc;
}

beforeEach(() => {
  // The calculation gives the sheet back unchanged, so the tests need no service and prices stay
  // as they are in the fixtures.
  vi.spyOn(OutpatientAgent, "chargeCalculate").mockImplementation(async (sheet) => sheet);
});

async function begin(type: Kind): Promise<BaseMedicineAddPageBloc> {
  const bloc = edit(type);
  // The form needn't be in the state right after construction, and a medicine added before that
  // would have no form to go into.
  await vi.waitFor(() => expect(bloc.currentState.formDetail).toBeTruthy());
  return bloc;
}

test("a new medicine is filled in from one box to the next, and then is two lines of text", async () => {
  const bloc = await begin(MedicineAddType.western);
  // Takes the place of the search field. Only `focus` is needed, because that is what continuing
  // the search calls.
  const search = { focus: vi.fn() };
  bloc.requestCacheSearchInput(search as any);
  bloc.requestAddMedicinePrescription(medicine("阿莫西林胶囊"));
  await tap("口服");
  await tap("每天2次");
  // No tap on the box comes before this: choosing the frequency has to move the focus on by
  // itself.
  await expect.element(page.getByPlaceholder("每次用量")).toHaveFocus();
  // the dose is counted in capsules
  await userEvent.keyboard("2");
  await tap("确认");
  await expect.element(page.getByPlaceholder("天数")).toHaveFocus();
  await userEvent.keyboard("5");
  await tap("确认");
  // the amount is calculated
  await expect.element(page.getByText("20粒", { exact: true })).toBeVisible();
  // 2 times a day, 2 capsules each, for 5 days: 2 × 2 × 5 = 20, the amount checked above.
  await expect.element(page.getByText("口服，每天2次，每次2粒，5天")).toBeVisible();
  // Polled, since the search field gets the focus only a moment after the line is done. One call
  // is expected, not one for each box.
  await vi.waitFor(() => expect(search.focus).toHaveBeenCalledOnce());

  await tap("阿莫西林胶囊");
  await tap("删除");
  await expect.element(page.getByText("阿莫西林胶囊")).not.toBeInTheDocument();
  bloc.dispose();
});

test("a dose of 0 is none; a long press offers what can be done with a line without opening it", async () => {
  const bloc = await begin(MedicineAddType.western);
  bloc.requestAddMedicinePrescription(medicine("阿莫西林胶囊"));
  // A new line takes the focus by itself; waiting for that keeps the tap below from meeting a line
  // that is still opening.
  await vi.waitFor(() => expect(focusedInput.current).toBeTruthy());
  bloc.requestUpdateWesternDosageCount(bloc.currentState.items[0]!, "0");
  await tap("阿莫西林胶囊");
  // The pattern leaves room for other words between the dose and "not filled in".
  await expect.element(page.getByText(/用量.*未填/)).toBeVisible();
  // The press is held for 600 ms so that it counts as a long one; a short tap would open the line
  // instead.
  await page.getByText("阿莫西林胶囊").click({ delay: 600 });
  await expect.element(page.getByText("逐项填写")).toBeVisible();
  // An opened line would be the focus item here, so this shows that the long press only brought up
  // the choices.
  expect(bloc.currentState.currentFocusItem).toBeUndefined();
  await tap("删除");
  await expect.element(page.getByText("阿莫西林胶囊")).not.toBeInTheDocument();
  bloc.dispose();
});

test("herbs are weighed one after the other; a tap on a name offers the rest", async () => {
  const bloc = await begin(MedicineAddType.chinese);
  bloc.requestAddMedicinePrescription(herb("黄芪"));
  await vi.waitFor(() => expect(focusedInput.current).toBeTruthy());
  await userEvent.keyboard("12");
  await tap("确认");
  expect(bloc.currentState.items).toMatchObject([{ unitCount: 12 }]);
  // With a way of decocting set, the menu offers to remove it rather than to choose one. The line
  // is read from the state again, in case it has been replaced.
  bloc.requestUpdateWesternRemark(bloc.currentState.items[0]!, "先煎");
  await tap("黄芪");
  await tap("取消煎法");
  await expect.element(page.getByText("先煎")).not.toBeInTheDocument();
  bloc.dispose();
});

test("the drip rate of an infusion is a whole number, whatever is typed; it can be cleared, and chosen", async () => {
  const bloc = await begin(MedicineAddType.infusion);
  bloc.requestAddMedicinePrescription(medicine("葡萄糖注射液"));
  await page.getByPlaceholder("滴速").click();
  // Selects what is in the box first, so that the typing replaces the proposed speed. Of "45滴/分"
  // only the digits may remain.
  await userEvent.keyboard("{Control>}a{/Control}45滴/分");
  await expect.element(page.getByPlaceholder("滴速")).toHaveValue("45");
  // The test sets neither the usage nor the unit; both come with the new infusion.
  expect(bloc.currentState.items).toMatchObject([{ usage: "静脉滴注", ivgtt: 45, ivgttUnit: "滴/分钟" }]);
  // One backspace for each digit of 45. The cleared speed is stored as 0, not as `undefined`.
  await userEvent.keyboard("{Backspace}{Backspace}");
  await vi.waitFor(() => expect(bloc.currentState.items[0]!.ivgtt).toBe(0));
  // The choice is labelled with its unit, but only the number belongs in the box.
  await tap("30 滴/分钟");
  await expect.element(page.getByPlaceholder("滴速")).toHaveValue("30");
  expect(bloc.currentState.items).toMatchObject([{ ivgtt: 30 }]);
  bloc.dispose();
});

test("a narrow phone shows all digits of a dose", async () => {
  // Set before the page is drawn, so that the cells are laid out for this width from the start.
  await page.viewport(360, 740);
  const bloc = await begin(MedicineAddType.western);
  bloc.requestAddMedicinePrescription(medicine("葡萄糖注射液"));
  await vi.waitFor(() => expect(bloc.currentState.items).toHaveLength(1));
  const [item] = bloc.currentState.items;
  // A long unit together with four digits leaves the box little room, which is the case to be
  // tested.
  bloc.requestUpdateDosageUnit(item!, "万IU");
  bloc.requestUpdateWesternDosageCount(item!, "1500");
  const dose = page.getByPlaceholder("每次用量");
  await expect.element(dose).toHaveValue("1500");
  const { scrollWidth, clientWidth } = dose.element();
  // The content of an input becomes wider than its visible part as soon as digits are cut off.
  expect(scrollWidth).toBeLessThanOrEqual(clientWidth);
  bloc.dispose();
});
