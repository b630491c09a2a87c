/*
 * Drives the bloc of the goods page against the example goods and checks what ends up stored,
 * shown or refused. Each test signs in, opens a bloc through load, edits and saves through its
 * requests, and reads the goods again with stored. Dialogs, toasts and navigation are spied on, so
 * the answers to questions are queued in advance and closing the page is seen as a call of pop.
 * The open bloc is shared by load and the clean-up after each test.
 */
import { type GoodsKey, goodsId } from "@service/world/goods/example-goods";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DialogIndex } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { LoadingDialog } from "@/base-ui/toast/loading-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { MemberPriceDiscountType, SubClinicPricePriceMode } from "@/data/goods/goods-codes";
import { InventoryAgent } from "../../data/inventory-agent";
import { type BaseInfoOptions, InventoryMedicineBaseInfoPageBloc } from "./inventory-medicine-base-info-page-bloc";
import { MedicineSpecChangeDialog } from "./medicine-spec-change-dialog";

failOnLeaks();

const pop = vi.spyOn(KIVNavigator, "pop").mockImplementation(() => {});
const toast = vi.spyOn(Toast, "show").mockResolvedValue(undefined);
/**
 * Has no default answer: a test that reaches the question must queue one first, or the real dialog
 * is shown.
 */
const ask = vi.spyOn(MedicineSpecChangeDialog, "show");
vi.spyOn(LoadingDialog.prototype, "show").mockImplementation(() => {});

/**
 * Kept outside the tests so that the last bloc can be disposed even when a test fails halfway.
 */
let bloc: InventoryMedicineBaseInfoPageBloc | undefined;

async function load(options: BaseInfoOptions): Promise<InventoryMedicineBaseInfoPageBloc> {
  // A test may open several goods in a row, so the former bloc is disposed before the next one
  // takes its place.
  bloc?.dispose();
  const opened = new InventoryMedicineBaseInfoPageBloc(options);
  bloc = opened;
  // The constructor starts loading without waiting for it. A failed load leaves _detail undefined,
  // so it shows up here as a timeout.
  await vi.waitFor(() => expect(opened.currentState._detail).toBeDefined(), { interval: 5 });
  return opened;
}
const open = (goods: GoodsKey, options?: Partial<BaseInfoOptions>) => load({ id: goodsId(goods), ...options });
/**
 * Asks the agent again instead of reading the bloc's state, so the expectations concern what was
 * really saved.
 */
const stored = async (goods: GoodsKey) => (await GoodsAgent.getGoodsInfo(goodsId(goods)))!;

beforeEach(async () => {
  resetHost();
  await signInAs("manager", "riverside");
  // Clears the recorded calls, which would otherwise leak into the checks of calls[0] and of the
  // number of pops.
  vi.clearAllMocks();
});
afterEach(async () => {
  bloc?.dispose();
  await signOut();
});

test("any goods in stock takes a remark, and keeps its spec, maker and prices", async () => {
  const { rows = [] } = await InventoryAgent.getGoodsInventoryInfo({ limit: 200 });
  // Later rows replace earlier ones with the same typeId, which leaves one goods for each type.
  const oneOfEachType = new Map(rows.map((goods) => [goods.typeId, goods]));
  // Guards the loop below, which would pass without checking anything if the stock were empty.
  expect(oneOfEachType.size).toBeGreaterThan(5);
  for (const { id, packageSpec, manufacturer, packagePrice, piecePrice } of oneOfEachType.values()) {
    const form = await load({ id: id! });
    await form.requestEdit({ remark: "已核对" });
    await form.requestSaveMedicineInfo();
    const saved = (await GoodsAgent.getGoodsInfo(id!))!;
    // The remark must be new while the other four values equal those of the list row, so a save
    // that recalculates a price by itself fails here.
    expect([saved.remark, saved.packageSpec, saved.manufacturer, saved.packagePrice, saved.piecePrice]).toEqual([
      ...["已核对", packageSpec, manufacturer, packagePrice, piecePrice],
    ]);
  }
});

test("the category of a goods that tells its id alone is shown by its name", async () => {
  const goods = await stored("amoxicillin");
  // The answer is replaced once, with a category id added to the stored goods; the bloc has to
  // look up the name by itself.
  vi.spyOn(GoodsAgent, "getGoodsInfo").mockResolvedValueOnce(Object.assign(goods, { pharmacologicId: "western-4-3" }));
  expect((await open("amoxicillin")).currentState.detail.pharmacologicsName).toBe("呼吸系统药/平喘药");
});

test("another package for a goods in stock is saved only once it is confirmed", async () => {
  const form = await open("amoxicillin");
  await form.requestEdit({ pieceNum: 32 });
  // Refusing the question must leave the stored 24 pieces and keep the page open.
  ask.mockResolvedValueOnce(DialogIndex.negative);
  await form.requestSaveMedicineInfo();
  expect(ask.mock.calls[0]?.[0]).toMatchObject({ oldInfo: { pieceNum: 24 }, newInfo: { pieceNum: 32 } });
  expect([(await stored("amoxicillin")).pieceNum, pop.mock.calls.length]).toEqual([24, 0]);

  // Saving again asks again, because the earlier refusal left no confirmation behind. The
  // unchanged package price of 12.8 over 32 pieces gives 0.4 for both piece prices.
  ask.mockResolvedValueOnce(DialogIndex.positive);
  await form.requestSaveMedicineInfo();
  expect(await stored("amoxicillin")).toMatchObject({
    displaySpec: "0.25g*32粒/盒",
    piecePrice: 0.4,
    chainPiecePrice: 0.4,
  });
  expect(pop).toHaveBeenCalledTimes(1);
});

test("a branch's price stays within the chain's bounds", async () => {
  const form = await open("amoxicillin");
  // One cent above the upper bound of 15.36, which is 12.8 times 1.2.
  await form.requestEdit({ packagePrice: 15.37 });
  await form.requestSaveMedicineInfo();
  // The dot before the number stands for the currency sign.
  expect(toast.mock.calls[0]?.[0]).toMatch(/^零售价不能高于最高售价 \(.15.36\)$/);
  await form.requestEdit({ packagePrice: 14.4 });
  await form.requestSaveMedicineInfo();
  // The piece price follows from 14.4 / 24 = 0.6, while the chain's own price stays at 12.8.
  expect(await stored("amoxicillin")).toMatchObject({ packagePrice: 14.4, piecePrice: 0.6, chainPackagePrice: 12.8 });
});

test("a head office reads a branch's own price, and the range that the chain's price leaves it", async () => {
  // Replaces the branch's sign-in from the set-up, since only a head office looks at another
  // branch.
  await signOut();
  await signInAs("manager", "headOffice");
  const { detail, priceRules } = (await open("amoxicillin", { branchId: "clinic-lakeside" })).currentState;
  expect([detail.packagePrice, priceRules.packagePriceHint]).toEqual([13.8, "范围 10.24 - 15.36"]);
});

test("switching the sale of pieces drops a typed piece price, switching the sale itself both prices", async () => {
  const form = await open("amoxicillin");
  // Edits change this object in place, so the one reference shows every later step.
  const { detail } = form.currentState;
  await form.requestEdit({ piecePrice: 0.6 });
  await form.requestEdit({ dismounting: 0 });
  // Package and price are still the loaded ones, so the loaded piece price comes back instead of
  // the typed 0.6.
  expect(detail.piecePrice).toBe(0.53);
  await form.requestEdit({ packagePrice: 12 });
  await form.requestEdit({ dismounting: 1 });
  // The package price has changed, so the piece price is derived anew: 12 / 24 = 0.5.
  expect(detail.piecePrice).toBe(0.5);
  await form.requestEdit({ isSell: 0 });
  expect(detail).toMatchObject({ dismounting: 0, packagePrice: undefined, piecePrice: undefined });
});

test("a new price takes along what follows from it", async () => {
  const multiPriceList = [
    { memberTypeId: "gold", discountType: MemberPriceDiscountType.Discount, discountValue: 0.8, packagePrice: 10.24 },
    { memberTypeId: "silver", discountType: MemberPriceDiscountType.SpecialPrice, discountValue: 12, packagePrice: 12 },
  ];
  vi.spyOn(GoodsAgent, "getGoodsInfo").mockResolvedValueOnce(
    Object.assign(await stored("amoxicillin"), { multiPriceList }),
  );
  const pills = await open("amoxicillin");
  await pills.requestEdit({ packagePrice: 15 });
  // Gold is a discount and becomes 15 * 0.8 = 12; silver is a special price and stays at 12
  // whatever the goods costs.
  expect(pills.currentState.detail.multiPriceList?.map(({ packagePrice }) => packagePrice)).toEqual([12, 12]);

  // This goods has one price for piece and package, so typing the piece price must move both.
  const herb = Object.assign(await stored("astragalus"), { packagePrice: 0.3, piecePrice: 0.3 });
  vi.spyOn(GoodsAgent, "getGoodsInfo").mockResolvedValueOnce(herb);
  const herbs = await open("astragalus");
  await herbs.requestEdit({ piecePrice: 0.35 });
  expect(herbs.currentState.detail).toMatchObject({ packagePrice: 0.35, piecePrice: 0.35 });
});

test("a markup prices the goods from what its stock has cost", async () => {
  await signOut();
  await signInAs("manager", "headOffice");
  const form = await open("cefixime");
  // The national code's entry is loaded along with the goods, and its limit of 32 lies above the
  // price expected below.
  expect(form.currentState.sheBaoCodeSearchGoodsSelectItem?.priceLimit).toBe(32);
  await form.requestEdit({ priceType: SubClinicPricePriceMode.purchaseMarkup, priceMakeupPercent: 50 });
  await form.requestSaveMedicineInfo();
  // A markup of 50 percent gives 22.8, which corresponds to a cost of 15.2.
  expect((await stored("cefixime")).packagePrice).toBe(22.8);
});

// Each row brings one reason for the lock: the first two lie in the example goods themselves, the
// last two in the options.
test.each<[string, GoodsKey, Partial<BaseInfoOptions>]>([
  ["a pending adjustment", "ibuprofen", {}],
  ["a change that awaits approval", "budesonide", {}],
  ["a missing right", "amoxicillin", { hasPriceRight: false }],
  ["a page that is only read", "amoxicillin", { disable: true }],
])("%s locks the prices", async (_, goods, options) => {
  expect((await open(goods, options)).currentState.canEditPrice).toBe(false);
});
