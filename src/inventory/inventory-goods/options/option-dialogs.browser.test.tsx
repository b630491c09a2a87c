/*
 * Drives the option dialogs as a user would: each test opens one through its static `show`, taps
 * texts on the screen and checks what the promise delivers. The service data is replaced by spies
 * where a dialog would load it, and the clinic is replaced where the result depends on its kind.
 * The promise is awaited only after the taps, since it settles when the dialog closes.
 */
import { Text } from "@host";
import { goodsBusinessScopes, goodsTagTypes, medicineCategories } from "@service/world/goods/goods-options";
import { draw } from "@testing/draw";
import { tap } from "@testing/user";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { IngredientEnum } from "@/data/goods/goods-codes";
import { BusinessScopeDict } from "@/user-center/business-scope";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { GoodsOptionsAgent } from "../../data/goods-options-agent";
import { InventoryBusinessScopeDialog } from "./inventory-business-scope-dialog";
import { InventoryInTagDialog } from "./inventory-in-tag-dialog";
import { InventoryNarcoticsDangerousDrugsReleaseDialog } from "./inventory-narcotics-dangerous-drugs-release-dialog";
import { InventoryStorageConditionDialog } from "./inventory-storage-condition-dialog";
import { SelectPharmacologicalActionFormDialog } from "./select-pharmacological-action-form-dialog";

// The dialogs close through the navigator, so one must be mounted before each test.
beforeEach(() => {
  draw(<KIVNavigator initialRoute={{ page: <Text>page</Text> }} />);
});
afterEach(() => vi.restoreAllMocks());

const workAt = (clinic: object) => vi.spyOn(userCenter, "clinic", "get").mockReturnValue(clinic as never);
/**
 * Taps run one after another, because a text may appear only through the tap before it.
 */
async function tapAll(...texts: string[]) {
  for (const text of texts) await tap(text);
}

test("a drugstore's business scope is named behind its parent, and the shared dictionary stays as it is", async () => {
  workAt({ isDrumelo: true });
  const dictionary = JsonMapper.deserialize(BusinessScopeDict, { goodsBusinessScopeList: goodsBusinessScopes });
  vi.spyOn(ClinicAgent, "queryClinicDictionaryInfo").mockResolvedValue(dictionary);
  const chosen = InventoryBusinessScopeDialog.show();
  // The subtype is listed only once its parent is open. Both texts are the replaced names, so the
  // taps already depend on the renaming.
  await tapAll("配方饮片", "毒性配方饮片", "确定");
  expect(await chosen).toMatchObject([{ _displayName: "配方饮片/毒性配方饮片" }]);
  // The renamed text must not appear in the dictionary, which would happen if the bloc changed the
  // scopes without copying them.
  expect(JSON.stringify(dictionary)).not.toContain("配方饮片");
});

test("the categories open where the medicine stands, and a sub-category answers at once", async () => {
  vi.spyOn(GoodsOptionsAgent, "getMedicineCategories").mockResolvedValue(medicineCategories[1]!);
  // No first-level category is tapped, so finding 平喘药 shows that the current subcategory decided
  // which one is open.
  const chosen = SelectPharmacologicalActionFormDialog.show({ type: 1, pharmacologicId: "western-4-1" });
  await tap("平喘药");
  expect(await chosen).toMatchObject({ sourceTypeName: "呼吸系统药", subTypeId: "western-4-3" });
});

test("a storage condition is added once", async () => {
  const text = InventoryStorageConditionDialog.show({ storage: "常温，避光" });
  // 避光 is already in the text and changes nothing; 冷藏 is appended.
  await tapAll("避光", "冷藏", "确定");
  expect(await text).toBe("常温，避光，冷藏");
});

test("controlled ingredients come and go as bits", async () => {
  const bits = InventoryNarcoticsDangerousDrugsReleaseDialog.show({
    dangerIngredient: IngredientEnum.MA + IngredientEnum.DU,
  });
  // The first tap clears the bit that was set for 麻 and the second sets another, while the bit of
  // `DU` stays untouched.
  await tapAll("麻", "麻黄碱", "确定");
  expect(await bits).toBe(IngredientEnum.DU + IngredientEnum.MA_HUANG_JIAN);
});

test("a branch can't take a tag of its head office away", async () => {
  workAt({ isChainSubClinic: true });
  const selectTagList = [
    { tagId: "goods-tag-1-1", name: "主推" },
    { tagId: "goods-tag-2-1", name: "儿童" },
  ];
  const choice = InventoryInTagDialog.show({ selectTagList, list: goodsTagTypes });
  // The tap on 主推 is refused, 儿童 is removed and 新品 is added behind the remaining tag, which gives
  // the expected order.
  await tapAll("主推", "儿童", "新品", "确定");
  expect((await choice)!.selectTagList.map(({ name }) => name)).toEqual(["主推", "新品"]);
});
