/*
 * Drives the bloc the way the form does, through its request methods, and checks the state, the
 * dialogs and what the service then holds. `createGoods` is spied on but still runs unless a test
 * replaces one call, whereas closing the page, toasts and confirm dialogs are replaced and
 * recorded. The tests share `bloc` and these spies, so the hooks clear the calls and sign in
 * afresh around each one.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import * as dialogs from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import * as sheets from "@/base-ui/sheet/options-sheet";
import { LoadingDialog } from "@/base-ui/toast/loading-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { SubClinicPricePriceMode } from "@/data/goods/goods-codes";
import { GoodsSubType, GoodsTypeId } from "@/data/goods/goods-types";
import { KIVNetworkError } from "@/net/api-errors";
import { CreateDirectoryTypeEnum } from "../data/inventory-goods-bean";
import type { GoodsChanges } from "../form/archive-rules";
import { type CreateOptions, InventoryInMedicineCreateViewBloc } from "./inventory-in-medicine-create-view-bloc";

failOnLeaks();

const pop = vi.spyOn(KIVNavigator, "pop").mockImplementation(() => {});
const toast = vi.spyOn(Toast, "show").mockResolvedValue(undefined);
const tell = vi.spyOn(dialogs, "showConfirmDialog").mockResolvedValue(undefined);
const sheet = vi.spyOn(sheets, "showOptionsBottomSheet");
const create = vi.spyOn(GoodsAgent, "createGoods");
vi.spyOn(LoadingDialog.prototype, "show").mockImplementation(() => {});

let bloc: InventoryInMedicineCreateViewBloc;
/**
 * A function, because `requestCreateMedicine` puts another object into the state; a stored
 * reference would go stale.
 */
const goods = () => bloc.currentState.goodsInfo;

async function open(options?: CreateOptions): Promise<void> {
  bloc = new InventoryInMedicineCreateViewBloc(options);
  // The fee type arrives after the constructor has returned. Editing earlier could let the late
  // defaults overwrite what a test has set.
  await vi.waitFor(() => expect(goods().feeTypeName).toBeDefined());
}

/**
 * A medicine that passes validation. The piece price is left out, since it follows from the
 * others: 10 / 3 gives 3.33.
 */
const tablets: GoodsChanges = {
  medicineCadn: "叶酸片",
  manufacturerFull: "柳荫药业",
  medicineDosageNum: 5,
  medicineDosageUnit: "mg",
  pieceNum: 3,
  pieceUnit: "片",
  packageUnit: "盒",
  packagePrice: 10,
  dismounting: 1,
};

beforeEach(async () => {
  resetHost();
  await signInAs("manager", "headOffice");
  vi.clearAllMocks();
});
afterEach(async () => {
  bloc.dispose();
  await signOut();
});

test("two taps make one goods, with the defaults of its type and what the service works out", async () => {
  await open({ barcode: "2900000000100" });
  await bloc.requestEdit({ ...tablets, dddOfAntibiotic: 0, unitOfAntibiotic: "g" });
  // Both calls start before either has finished. The first sets `isUploading`, so the second
  // returns at once.
  await Promise.all([bloc.requestFinishCreate(), bloc.requestFinishCreate()]);
  expect(create).toHaveBeenCalledTimes(1);
  expect(pop.mock.calls).toEqual([[true]]);
  const [found] = await GoodsAgent.searchWithInStockByQRCode({ key: "2900000000100" });
  expect(found).toMatchObject({ displaySpec: "5mg*3片/盒", manufacturer: "柳荫药业", piecePrice: 3.33, inTaxRat: 13 });
  expect([found!.feeTypeName, found!.unitOfAntibiotic]).toEqual(["西药费", undefined]);
  expect(found!.shortId).toMatch(/^SP\d{4}$/);
});

// Each row spoils one aspect of the valid tablets and names the form row that gets the focus, with
// the message shown.
test.each<[GoodsChanges, string, string]>([
  [{ medicineCadn: " " }, "通用名", "请填写通用名"],
  [{ medicineDosageUnit: undefined }, "剂量", "请选择单位"],
  [{ pieceNum: 0 }, "制剂数量", "请填写制剂数量"],
  [{ packageUnit: "片" }, "包装单位", "包装单位不能与制剂单位相同"],
  [{ packagePrice: undefined }, "零售价", "输入零售价"],
  [{ piecePrice: undefined }, "拆零价", "输入拆零价"],
  [{ priceType: SubClinicPricePriceMode.purchaseMarkup, priceMakeupPercent: 151 }, "加成率", "加成率应在0%至150%之间"],
])("%o isn't saved", async (changes, row, message) => {
  await open();
  await bloc.requestEdit(tablets);
  // A second edit, because the first computes the piece price from 10 and 3; `piecePrice:
  // undefined` in that same edit would be filled in again.
  await bloc.requestEdit(changes);
  await bloc.requestFinishCreate();
  expect([bloc.currentState.focusKey, toast.mock.calls[0]?.[0]]).toEqual([row, message]);
  expect(create).not.toHaveBeenCalled();
});

test("a refused goods stays in the form and can be saved once it is mended", async () => {
  await open({ barcode: "2000000000015" });
  await bloc.requestEdit(tablets);
  await bloc.requestFinishCreate();
  expect(tell.mock.calls).toEqual([["", "添加药品失败:条形码已被“阿莫西林胶囊”使用"]]);
  expect(pop).not.toHaveBeenCalled();
  await bloc.requestEdit({ barCode: undefined });
  await bloc.requestFinishCreate();
  expect(pop).toHaveBeenCalledWith(true);
});

test("a goods whose answer was lost is made once, although its bar code is taken by then", async () => {
  await open({ barcode: "2900000000100" });
  await bloc.requestEdit(tablets);
  const lost = new KIVNetworkError("网络错误", undefined, "", "");
  // The goods does arrive, then the reply is dropped. The inner call reaches the real method,
  // because this replacement serves one call.
  create.mockImplementationOnce(async (...order) => {
    await GoodsAgent.createGoods(...order);
    throw lost;
  });
  // The lookup after the lost reply fails as well, so the first attempt ends in doubt. The second
  // has to recognise the goods by its traits instead of adding another.
  const search = vi.spyOn(GoodsAgent, "searchWithInStockByQRCode").mockRejectedValueOnce(lost);
  await bloc.requestFinishCreate();
  expect(tell.mock.lastCall?.[1]).toContain("暂时无法确认是否已提交");
  await bloc.requestFinishCreate();
  expect(pop.mock.calls).toEqual([[true]]);
  search.mockRestore();
  expect(await GoodsAgent.searchWithInStockByQRCode({ key: "叶酸片" })).toHaveLength(1);
});

test("a goods that never arrived isn't taken for one with the same name and another price", async () => {
  await open();
  // Without a manufacturer that trait is skipped in the comparison, so the namesake must be ruled
  // out by another one, here the price.
  const { manufacturerFull: _, ...unnamed } = { ...tablets, medicineCadn: "对乙酰氨基酚片", pieceNum: 12 };
  await bloc.requestEdit({ ...unnamed, medicineDosageNum: 0.5, medicineDosageUnit: "g" });
  create.mockRejectedValueOnce(new KIVNetworkError("网络错误", undefined, "", ""));
  await bloc.requestFinishCreate();
  expect([pop.mock.calls.length, tell.mock.calls.length]).toEqual([0, 1]);
});

test("another type brings its own classes and defaults, and nothing unseen of the former", async () => {
  await open();
  await bloc.requestEdit({ ...tablets, customTypeId: "custom-chronic" });
  await bloc.requestUpdateMedicineSubType(GoodsSubType.medicineChinesePatent, GoodsTypeId.medicineChinesePatent);
  await vi.waitFor(() => expect(bloc.currentState.secondaryClassification).toMatchObject([{ name: "心脑血管" }]));
  expect(goods()).toMatchObject({ customTypeId: undefined, feeTypeName: "中成药费", packagePrice: 10 });

  // Index 2 in the sheet is the herb type. Herbs have no packages, so the package unit and the
  // prices go and the piece unit becomes g.
  sheet.mockResolvedValueOnce([2]);
  await bloc.requestUpdateMedicineGoodsTypeId();
  expect(goods()).toMatchObject({ cMSpec: "中药饮片", feeTypeName: "中药费", inTaxRat: 9, pieceUnit: "g" });
  expect(goods()).toMatchObject({ packageUnit: undefined, packagePrice: undefined, piecePrice: undefined });

  // A typed quantity keeps its fraction. Choosing the first unit, g, cuts it to 12, whereas Kg
  // leaves 12.7.
  await bloc.requestUpdateUseNum(12.7);
  await bloc.requestUpdateUseUnit("Kg");
  expect(bloc.currentState.useCount).toBe(12.7);
  await bloc.requestUpdateUseUnit("g");
  expect(bloc.currentState.useCount).toBe(12);
});

test("what isn't for sale needs no price", async () => {
  await open({ createDirectoryType: CreateDirectoryTypeEnum.CreateSupplies });
  await bloc.requestEdit({ name: "拖把", pieceNum: 2, pieceUnit: "把", packageUnit: "捆", dismounting: 1 });
  await bloc.requestEdit({ packagePrice: 8 });
  // The piece price was worked out earlier as 8 / 2. This edit names neither the package price nor
  // the piece number, so 4 stays although the package price is cleared.
  await bloc.requestEdit({ isSell: 0 });
  expect(goods()).toMatchObject({ dismounting: 0, packagePrice: undefined, piecePrice: 4 });
  expect(bloc.validateForm()).toBe(true);
});

test("the first delivery's cost prices a goods that is sold at a markup, and saving twice changes that goods", async () => {
  await open({ barcode: "2900000000100" });
  await bloc.requestEdit({ ...tablets, pieceNum: 4 });
  await bloc.requestUpdateDelivery({ costPrice: 7, useCount: 2 });
  expect(goods().packagePrice).toBe(10);
  await bloc.requestEdit({ priceType: SubClinicPricePriceMode.purchaseMarkup, priceMakeupPercent: 12.5 });
  // 8 per box plus 12.5% is 9, and 9 / 4 pieces is 2.25. With 片 as the unit, a cost of 2 means 2 ×
  // 4 = 8 per box and gives the same prices.
  await bloc.requestUpdateDelivery({ costPrice: 8 });
  expect([goods().packagePrice, goods().piecePrice]).toEqual([9, 2.25]);
  await bloc.requestUpdateUseUnit("片");
  await bloc.requestUpdateDelivery({ costPrice: 2 });
  expect([goods().packagePrice, goods().piecePrice]).toEqual([9, 2.25]);
  await bloc.requestUpdateUseUnit("盒");
  await bloc.requestUpdateDelivery({ costPrice: 8, useCount: 2 });

  // The first call adds the goods and keeps the returned id in the state, which makes the second
  // call an update.
  const { id } = (await bloc.requestCreateMedicine())!;
  expect((await bloc.requestCreateMedicine())?.id).toBe(id);
  const line = { goodsInfo: { id }, qrcode: "2900000000100", useUnit: "盒", useCount: 2, useUnitCostPrice: 8 };
  expect(bloc.currentState.toInventoryMedicineItem()).toMatchObject(line);
});
