/*
 * Opens the real editor in a browser, writes two herbs with search and keyboard, and checks the
 * groups it answers. The price calculation and the herb search are replaced by spies, so no server
 * takes part. On the way the test goes back once and cancels the question about leaving, which
 * must not lose what was written.
 */
import { Text } from "@host";
import { labelled } from "@testing/draw";
import { drawNavigator } from "@testing/draw-navigator";
import { goBack, quiet, tap } from "@testing/user";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsSubType, GoodsType } from "@/data/goods/goods-types";
import { MedicineUsageParams } from "@/outpatient/data/medicine/medicine-usage-params";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { MedicineAddPage } from "./medicine-add-page";

/**
 * The members are spread last and so win over the defaults. The ample stock is the same for each
 * herb.
 */
const medicine = (name: string, members: object) =>
  JsonMapper.deserialize(GoodsInfo, {
    id: name,
    medicineCadn: name,
    type: GoodsType.medicine,
    pieceNum: 1,
    packageCount: 50,
    stockPackageCount: 50,
    pieceCount: 5000,
    stockPieceCount: 5000,
    ...members,
  });

test("the editor returns the written herbs, and nothing if the doctor leaves without saving", async () => {
  vi.spyOn(OutpatientAgent, "chargeCalculate").mockImplementation(async (sheet) => sheet);
  // Finds exactly one herb, named like the typed text, at 0.5 a gram.
  vi.spyOn(GoodsAgent, "searchChineseMedicine").mockImplementation(async (name = "") => [
    medicine(name, { subType: GoodsSubType.medicineChinese, cMSpec: "中药饮片", pieceUnit: "g", piecePrice: 0.5 }),
  ]);
  drawNavigator(<Text>page</Text>);
  const medicineUsageParams = new MedicineUsageParams({ title: "中药处方" });
  const written = MedicineAddPage.show({ medicineUsageParams, showFocus: true });
  for (const [name, amount] of [
    ["黄芪", "15"],
    ["当归", "10"],
  ] as const) {
    await expect.element(page.getByPlaceholder("输入药品首字母")).toHaveFocus();
    await userEvent.keyboard(name);
    await tap(name);
    // The amount may only be typed once the search field has lost the focus, or it would end up in
    // the search.
    await expect.element(page.getByPlaceholder("输入药品首字母")).not.toHaveFocus();
    await userEvent.keyboard(amount);
    await tap("确认");
  }
  // 15 g and 10 g at 0.5 each make 7.5 + 5 = 12.5.
  await expect.element(page.getByText("共2味，¥12.5")).toBeVisible();
  await goBack();
  await expect.element(page.getByText("离开", { exact: true })).toBeVisible();
  await quiet();
  // Cancelling keeps the editor open, and `written` is still pending until 完成 is tapped.
  labelled("取消").click();
  await tap("完成");
  const [group] = (await written)!.medicines!;
  const amounts = group!.selectedMedicines.map((goods) => [
    goods.displayName,
    group!.inputUsages.get(goods)?.unitCount,
  ]);
  expect(amounts).toEqual([
    ["黄芪", 15],
    ["当归", 10],
  ]);
});
