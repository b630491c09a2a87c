/*
 * Runs the choice dialog in a browser, from opening it to the answer it resolves with. The items
 * cover two infusions in one prescription, another prescription, a package and an item with
 * several executions left.
 */
import { Text, View } from "@host";
import { draw } from "@testing/draw";
import { quiet, tap } from "@testing/user";
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ChargeSourceFormType } from "@/charge/data/charge-codes";
import { ChargeFormItem } from "@/charge/data/charge-form-item";
import { GoodsType } from "@/data/goods/goods-types";
import { choiceOf, chosenItems } from "./execute-choice";
import { PatientOrderExecuteProductDialog } from "./patient-order-execute-product-dialog";

/**
 * The id equals the name, so the expected strings at the end read as name plus count. Names must
 * therefore differ.
 */
const line = (name: string, fields: Partial<ChargeFormItem> = {}): ChargeFormItem =>
  Object.assign(new ChargeFormItem(), { id: name, name, needExecutive: 1, unitCount: 1, ...fields });

/**
 * For an infusion the total comes from `executedTotalCount` and not from `unitCount`, so it has to
 * be set for anything to remain.
 */
const infused = (name: string, chargeFormId: string, groupId: number) =>
  line(name, {
    chargeFormId,
    groupId,
    sourceFormType__: ChargeSourceFormType.infusionPrescription,
    usageInfo: { executedTotalCount: 1 } as any,
  });

test("a prescription or a package is chosen as a whole, and a count chooses its item", async () => {
  draw(
    <View style={{ flex: 1 }}>
      <KIVNavigator initialRoute={{ page: <Text>first page</Text>, routeName: "first" }} />
    </View>,
  );
  // The second prescription reuses group 1. It is never tapped, so its absence from the answer
  // shows that groups of different prescriptions stay apart.
  const items = [
    infused("氯化钠", "first", 1),
    infused("头孢曲松", "first", 1),
    infused("葡萄糖", "first", 2),
    infused("甘露醇", "second", 1),
    line("调理套餐", { productType: GoodsType.package, composeChildren: [line("艾灸"), line("拔罐")] }),
    line("推拿", { unitCount: 3 }),
  ];
  const answer = PatientOrderExecuteProductDialog.show(choiceOf(items, false));
  // Leaves the first prescription partly chosen, so the later tap on its 全选 has to complete the
  // choice and not clear it.
  await tap("葡萄糖");
  const [ofPackage, ofInfusion] = page.getByText("全选").all();
  const boxOf = () => ofInfusion!.element().parentElement!.firstElementChild!.innerHTML;
  // The package's box is still untouched here and serves as the picture of an empty one.
  const emptyBox = ofPackage!.element().parentElement!.firstElementChild!.innerHTML;
  await quiet();
  await ofInfusion!.click({ force: true });
  await quiet();
  expect(boxOf()).not.toBe(emptyBox);
  await quiet();
  await ofPackage!.click({ force: true });
  // Only 推拿 has more than one execution left and thus an input. It was never ticked, so typing the
  // count must choose it.
  await page.getByPlaceholder("数量").fill("2");
  await tap("确定");
  expect(chosenItems((await answer)!).map(({ chargeFormItemId, count }) => chargeFormItemId + count)).toEqual([
    "氯化钠1",
    "头孢曲松1",
    "葡萄糖1",
    "艾灸1",
    "拔罐1",
    "推拿2",
  ]);
});
