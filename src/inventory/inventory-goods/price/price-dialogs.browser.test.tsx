/*
 * Runs the price sheet and the member price page in a real browser, with the server calls replaced
 * by spies. Each test opens its dialog through show, types as a user would, and checks the value
 * that the promise resolves with.
 */
import { Text } from "@host";
import { draw } from "@testing/draw";
import { tap, tapLabel } from "@testing/user";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { TextInputSurfaces } from "@/base-ui/text-input/text-input-surfaces";
import { Toast } from "@/base-ui/toast/toast";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { GoodsInfo } from "@/data/goods/goods-info";
import { CrmAgent } from "@/patients/data/crm-agent";
import { InventoryChangePriceDialog } from "./inventory-change-price-dialog";
import { InventorySettingMemberPricePage } from "./inventory-setting-member-price-page";

beforeEach(() => {
  draw(
    <>
      <KIVNavigator initialRoute={{ page: <Text>page</Text> }} />
      <TextInputSurfaces />
    </>,
  );
});
afterEach(() => vi.restoreAllMocks());

/**
 * Both tests share this goods, so neither dialog may change it.
 */
const fields = { packagePrice: 25, piecePrice: 9, pieceNum: 3, dismounting: 1, packageUnit: "盒", pieceUnit: "支" };
const goodsInfo = JsonMapper.deserialize(GoodsInfo, fields);
const inputs = () => page.getByPlaceholder("点击输入");
/**
 * Fills the first input on the screen and confirms with the key of the number keyboard.
 */
async function type(text: string) {
  await inputs().first().fill(text);
  await tap("确认");
}

test("the piece follows the package, a price below the cost keeps the sheet open, and the opener's goods stays", async () => {
  vi.spyOn(GoodsAgent, "getGoodsInfoMaxCost").mockResolvedValue({ packageCostPrice: 8, clinicName: "滨江" });
  const toast = vi.spyOn(Toast, "show").mockResolvedValue(undefined);
  const edited = InventoryChangePriceDialog.show({ goodsInfo });
  // The focus comes with a delay, so the test waits for it before typing.
  await expect.element(inputs().first()).toHaveFocus();
  await type("6");
  await tap("保存");
  // The package price of 6 is below the cost of 8.
  expect(toast.mock.lastCall?.[0]).toBe("销售价低于进价（￥8）");
  await type("10");
  // 10 for 3 pieces, rounded to two decimals.
  await expect.element(inputs().last()).toHaveValue("3.33");
  await tap("保存");
  expect(await edited).toMatchObject({ packagePrice: 10, piecePrice: 3.33 });
  expect(goodsInfo).toMatchObject(fields);
});

test("a member level gets a discount of its own only with a value, and others stay as they are", async () => {
  vi.spyOn(CrmAgent, "getPatientMemberTypeList").mockResolvedValue([{ id: "gold", name: "金卡" }, { id: "silver" }]);
  vi.spyOn(GoodsAgent, "calculateGoodsTypeMemberPrice").mockResolvedValue({ discountValue: 0.9 });
  const prices = InventorySettingMemberPricePage.show({ goodsInfo });
  // The category's 0.9 of the retail price of 25.
  await expect.element(page.getByText("¥22.50/盒").first()).toBeVisible();
  await tapLabel("金卡");
  for (const text of ["单独设置折扣", "保存"]) await tap(text);
  // The toast holds the same words after the level's name, so only an exact match finds the
  // message at the input.
  await expect.element(page.getByText("请输入折扣", { exact: true })).toBeVisible();
  await type("8.5");
  await tap("保存");
  // The silver level was never edited and is therefore absent. 0.85 of 25 is 21.25.
  expect(await prices).toMatchObject([{ memberTypeId: "gold", discountValue: 0.85, packagePrice: 21.25 }]);
});
