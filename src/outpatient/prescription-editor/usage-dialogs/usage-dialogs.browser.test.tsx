/*
 * Runs the two medicine dialogs in a real browser, on a navigator drawn afresh for each test. The
 * first test follows the guide from tab to tab and checks both the summary and the popped usage;
 * the second checks what stands in for the skin test switch.
 */
import { Text } from "@host";
import { drawNavigator } from "@testing/draw-navigator";
import { tap } from "@testing/user";
import { beforeEach, expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsType } from "@/data/goods/goods-types";
import { MedicineUsage } from "@/outpatient/data/medicine/medicine-usage";
import { MedicineInfusionPrescriptionEditPage, MedicineWesternPrescriptionItemPage } from "./item-dialogs";

beforeEach(() => {
  drawNavigator(<Text>page</Text>);
});

const medicine = JsonMapper.deserialize(GoodsInfo, { id: "id", type: GoodsType.medicine, name: "药", pieceUnit: "粒" });
const usageWith = (members: object) => Object.assign(new MedicineUsage(), members);

test("the guided entry skips filled fields, but always shows the remark", async () => {
  // Usage and days are filled, so the guide opens on 频次, goes on to 每次用量, and passes 天数 on its way
  // to 备注.
  const medicineUsage = usageWith({ usage: { name: "口服" }, dosage: { dosageUnit: "粒" }, days: 5 });
  const edited = MedicineWesternPrescriptionItemPage.show({ medicine, medicineUsage });
  await tap("每天2次");
  // The focus comes only after the tab has had time to slide in, and the keys below need it.
  await expect.element(page.getByRole("textbox")).toHaveFocus();
  await userEvent.keyboard("2");
  await tap("确认");
  await tap("饭后服用");
  await expect.element(page.getByText("口服，每天2次，每次2粒，5天，饭后服用")).toBeVisible();
  await tap("完成");
  expect(await edited).toMatchObject({ freq: { en: "bid" }, dosage: { count: 2, dosageUnit: "粒" }, days: 5 });
});

test("a skin test that has its result shows it in place of the switch", async () => {
  const medicineUsage = usageWith({ dosage: { count: 1, dosageUnit: "粒" }, ast: 1, astResult: { result: "阳性" } });
  void MedicineInfusionPrescriptionEditPage.show({ medicine, medicineUsage, showAstCheck: true });
  // The dosage is filled, so the dialog opens on its first tab and this one has to be tapped.
  await tap("皮试");
  await expect.element(page.getByText("皮试阳性")).toBeVisible();
});
