/*
 * Checks the goods picker through its bloc, with the development data as its source and only
 * navigation and toasts replaced. `open` creates the bloc and waits for its two independent loads,
 * the treatments and the first rows; each test then sends requests and polls the state. The bloc
 * is kept in a shared variable so that `afterEach` can dispose it.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { GoodsType } from "@/data/goods/goods-types";
import {
  DirectChargeMedicineAddPageBloc,
  type DirectChargeMedicineInvokeParams,
} from "./direct-charge-medicine-add-page-bloc";

const { navigator, toast } = vi.hoisted(() => ({ navigator: { pop: vi.fn() }, toast: vi.fn() }));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));

failOnLeaks();
let bloc: DirectChargeMedicineAddPageBloc;

beforeEach(async () => {
  resetHost();
  vi.clearAllMocks();
  await signInAs("cashier");
});
afterEach(async () => {
  bloc.dispose();
  await signOut();
});

const namesOf = () => bloc.currentState.list.rows.map(({ displayName }) => displayName);
const picks = () => bloc.currentState.selectedMedicines.map(({ displayName }) => displayName);
const open = async (params?: DirectChargeMedicineInvokeParams) => {
  bloc = new DirectChargeMedicineAddPageBloc(params);
  // The categories for treatments are built from this list, so they can only be looked up by title
  // once it has arrived.
  await vi.waitFor(() => expect(bloc.currentState.clinicExamTreatList).not.toEqual([]));
  await vi.waitFor(() => expect(namesOf()).not.toEqual([]));
};

test("a category shows its own goods, and a keyword finds those of the category", async () => {
  await open({ goodsTypes: [GoodsType.medicine, GoodsType.treatment] });
  const titles = bloc.currentState.categories.map(({ title }) => title);
  expect(titles.join(" ")).toBe("全部 西药 中成药 饮片 颗粒 治疗理疗 针灸外治 护理操作");
  bloc.requestUpdateGoodsType(bloc.currentState.categories.find(({ title }) => title === "针灸外治")!.id);
  await vi.waitFor(() => expect(namesOf()).toContain("针刺治疗"));
  expect(namesOf()).not.toContain("肌内注射");
  // Goods are also found by the pinyin of their name, written out as here or as initials, as in
  // `amxl` below.
  bloc.requestUpdateSearchText("zhenci");
  await vi.waitFor(() => expect(namesOf()).toEqual(["针刺治疗"]));
  bloc.requestUpdateSearchText("amxl");
  await vi.waitFor(() => expect(namesOf()).toEqual([]));
  // The keyword outlives the change of category: `amxl` had no hit among the acupuncture goods and
  // finds the capsules here without being typed again.
  bloc.requestUpdateGoodsType(bloc.currentState.categories.find(({ title }) => title === "西药")!.id);
  await vi.waitFor(() => expect(namesOf()).toEqual(["阿莫西林胶囊"]));
});

test("the chosen goods are returned once each has an amount", async () => {
  const onDeleteItems = vi.fn(async () => false);
  await open({ onDeleteItems });
  bloc.requestUpdateSearchText("黄芪");
  await vi.waitFor(() => expect(namesOf()).toContain("黄芪"));
  const herb = bloc.currentState.list.rows.find(({ displayName }) => displayName === "黄芪")!;
  expect(bloc.hasUnsavedWork).toBe(false);
  await bloc.requestToggleMedicineSelectState(herb);
  expect(bloc.hasUnsavedWork).toBe(true);
  // `onDeleteItems` has refused the removal
  await bloc.requestToggleMedicineSelectState(herb);
  expect(picks()).toEqual(["黄芪"]);

  // A herb starts without an amount, so saving is refused until one is entered.
  bloc.requestSave();
  await vi.waitFor(() => expect(toast).toHaveBeenCalledWith("黄芪数量错误", { warning: true }));
  expect(navigator.pop).not.toHaveBeenCalled();
  bloc.requestUpdateGoodsCount(herb, 10);
  bloc.requestUpdateDosageCount(5);
  // 10 g at 0.12 make 1.2 for one dose, and 5 doses make 6.
  await vi.waitFor(() => expect(bloc.currentState.totalSelectPrice).toBe(6));
  bloc.requestSave();
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalledOnce());
  // What the page returns is the first argument of `pop`.
  const [saved] = navigator.pop.mock.calls[0]!;
  expect([saved.inputCounts.get(herb), saved.dosageCount]).toEqual([{ unit: "g", count: 10 }, 5]);
});

test("chosen goods with the amount 0 are removed, those without an amount stay", async () => {
  await open();
  // The first goods get an empty amount and the second ones 0. Both replace the one package that
  // choosing them has set, and both inputs then lose the focus.
  const [first, second] = bloc.currentState.list.rows;
  for (const [goods, count] of [
    [first!, undefined],
    [second!, 0],
  ] as const) {
    await bloc.requestToggleMedicineSelectState(goods);
    bloc.requestUpdateGoodsCount(goods, count);
    bloc.requestChangeFocus(goods, false);
  }
  await vi.waitFor(() => expect(picks()).toEqual([first!.displayName]));
});
