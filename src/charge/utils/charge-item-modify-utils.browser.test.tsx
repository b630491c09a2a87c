/*
 * Checks in a drawn page when ChargeItemModifyUtils asks for confirmation, and that its answer
 * follows the tapped button. One sheet serves all steps: needling has all 5 units carried out,
 * moxibustion none. The calls that must not ask come first and have to resolve without a tap.
 */
import { Text } from "@host";
import { draw } from "@testing/draw";
import { tap } from "@testing/user";
import { expect, test } from "vitest";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsType } from "@/data/goods/goods-types";
import { ChargeInvoiceDetailData } from "../data/charge-records";
import { ChargeItemModifyUtils } from "./charge-item-modify-utils";

const treatment = { productType: GoodsType.treatment, needExecutive: 1, unitCount: 5 };
const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, {
  chargeForms: [
    { chargeFormItems: [{ ...treatment, keyId: "1", name: "针刺", executedUnitCount: 5 }] },
    { chargeFormItems: [{ ...treatment, keyId: "2", name: "艾灸" }] },
  ],
});
/**
 * Each form has a single line, so the inner patterns take the first line of the first and second
 * form.
 */
const [[needling], [moxibustion]] = sheet.chargeForms!.map(({ chargeFormItems = [] }) => chargeFormItems);

test("only the lines that were carried out are asked about", async () => {
  const screen = draw(<KIVNavigator initialRoute={{ page: <Text>first page</Text>, routeName: "first" }} />);
  expect(await ChargeItemModifyUtils.checkDeleteChargeItems([moxibustion!])).toBe(true);
  // Goods without a keyId match no line.
  expect(await ChargeItemModifyUtils.checkDeleteChargeItems([], [{ keyId: "2" }, { unitCount: 1 }], sheet)).toBe(true);
  // 5 billed units cover the 5 carried out.
  expect(await ChargeItemModifyUtils.checkModifyChargeItemsUnitCount([needling!])).toBe(true);

  const removed = ChargeItemModifyUtils.checkDeleteChargeItems([needling!], undefined, undefined, "是否确认退单");
  await expect.poll(() => screen.textContent).toContain("是否确认退单");
  await tap("取消");
  expect(await removed).toBe(false);

  const goods = [
    { keyId: "1", unitCount: 3 },
    { keyId: "2", unitCount: 1 },
  ];
  // Needling leaves 5 - 3 = 2 units unpaid. Moxibustion drops to 1, but nothing of it was carried
  // out.
  const reduced = ChargeItemModifyUtils.checkModifyChargeItemsUnitCount([], goods, sheet);
  await expect.poll(() => screen.textContent).toContain("【针刺】已执行5次， 收费3次，将导致2次已执行不收费");
  expect(screen.textContent).not.toContain("艾灸");
  await tap("确认");
  expect(await reduced).toBe(true);
});
