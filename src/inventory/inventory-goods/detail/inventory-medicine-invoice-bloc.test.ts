/*
 * Drives the bloc of a goods' page against the development service, and replaces just the dialogs,
 * toasts, order pages and single service calls that a test needs to steer. A test signs somebody
 * in, opens a bloc with `open`, and then reads its state or sends requests to it. The sign-in has
 * to come first, because the bloc compares its clinic with that of the signed-in user when it is
 * created. The variable `bloc` is shared by the helpers and is disposed after each test.
 */
import { dataPermissionsOf } from "@service/areas/people/data-permissions";
import { goodsId } from "@service/world/goods/example-goods";
import { exampleClinics } from "@service/world/people/example-people";
import { People } from "@service/world/people/people";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import * as dialogs from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { PermittedTo } from "@/data/settings/setting-codes";
import { ModuleIds } from "@/user-center/clinic-codes";
import { userCenter } from "@/user-center/user-center";
import { InventoryChangePriceDialog } from "../price/inventory-change-price-dialog";
import { InventoryMedicineInvoiceBloc } from "./inventory-medicine-invoice-bloc";
import { stockPages } from "./stock-pages";

failOnLeaks();
let bloc: InventoryMedicineInvoiceBloc | undefined;
/**
 * This spy has no answer of its own, so a test queues one for each time the price dialog is to
 * open; otherwise the real dialog would be called.
 */
const dialog = vi.spyOn(InventoryChangePriceDialog, "show");
/**
 * Nobody is there to close a message, so it counts as closed at once. Otherwise a failed save
 * would wait for it forever.
 */
const tell = vi.spyOn(dialogs, "showConfirmDialog").mockResolvedValue(undefined);
const toast = vi.spyOn(Toast, "show").mockResolvedValue(undefined);

beforeEach(resetHost);
afterEach(async () => {
  bloc?.dispose();
  // Clearing forgets the recorded calls but keeps the answers set above, so tests can compare
  // `mock.calls` with an empty list.
  toast.mockClear();
  tell.mockClear();
  await signOut();
});

const state = () => bloc!.currentState;
async function open(key: Parameters<typeof goodsId>[0], clinicId = exampleClinics.riverside.clinicId) {
  // A test may open twice, so the earlier bloc is disposed before its variable is overwritten.
  bloc?.dispose();
  bloc = new InventoryMedicineInvoiceBloc({ goodsId: goodsId(key), clinicId });
  // Waits for the goods as well as the batches. While `goodsDetail` is undefined the expression is
  // undefined too, which isn't `true`, so the check is repeated.
  await vi.waitFor(() => expect(state().goodsDetail && !state().batches.loading).toBe(true));
}
function changePrice(fields: Partial<GoodsInfo>) {
  // Plays a user who types the given fields and confirms. The fields go into a copy, so the
  // state's own goods keeps the old price for comparison.
  dialog.mockImplementationOnce(async ({ goodsInfo }) => Object.assign(JsonMapper.copy(goodsInfo), fields));
  return bloc!.requestModifyGoodsPrice();
}

test("a branch's new price is saved and shown, and the chain's stays", async () => {
  await signInAs("stockKeeper");
  await open("amoxicillin");
  expect(state().canEditPrice).toBe(true);
  const { chainPackagePrice } = state().goodsDetail!;
  await changePrice({ packagePrice: 13.13 });
  // The bloc never writes the typed price into its state. 13.13 can only appear there through a
  // new load, which is why this has to wait.
  await vi.waitFor(() => expect(state().goodsDetail).toMatchObject({ packagePrice: 13.13, chainPackagePrice }));
});

test("a price that wasn't saved is told, and can be saved again without typing it anew", async () => {
  await signInAs("stockKeeper");
  await open("amoxicillin");
  const { packagePrice } = state().goodsDetail!;
  vi.spyOn(GoodsAgent, "updateGoodsInfo").mockRejectedValueOnce(new Error("offline"));
  // Not awaited yet, because the answers are used in the order they are queued: first the typed
  // price, then the `undefined` below, which closes the reopened dialog and ends the loop.
  const closed = changePrice({ packagePrice: 13.13 });
  dialog.mockResolvedValueOnce(undefined);
  await closed;
  expect([tell.mock.lastCall?.[0], toast.mock.calls]).toEqual(["保存失败", []]);
  // The shown goods still has the old price, while the dialog's last call was given 13.13.
  expect([state().goodsDetail!.packagePrice, dialog.mock.lastCall![0].goodsInfo.packagePrice]).toEqual([
    packagePrice,
    13.13,
  ]);
});

test.each(["ibuprofen", "budesonide"] as const)(
  "a pending adjustment or approval locks the price of %s",
  async (key) => {
    await signInAs("stockKeeper");
    await open(key);
    // `canEdit` stays true since it depends on the goods and the clinic, not on the price lock.
    expect(state()).toMatchObject({ canEdit: true, canEditPrice: false });
  },
);

test("a price stays locked if the service doesn't tell about its adjustment", async () => {
  await signInAs("stockKeeper");
  vi.spyOn(GoodsAgent, "fetchPriceItemInfo").mockRejectedValueOnce(new Error("offline"));
  await open("ibuprofen");
  // The text is built without an order number: "调价单", then nothing, then the status "未完成", then
  // the fixed ending.
  expect(state().pendingChange).toBe("调价单未完成，暂不能改价");
});

test("where only managers set prices, a stock keeper reads them", async () => {
  await signInAs("stockKeeper");
  const { world } = await developmentService();
  const { inventory } = dataPermissionsOf(world.store(People).clinic(exampleClinics.riverside.clinicId)!);
  const setting = vi.spyOn(inventory.goodsAdjustPriceConfig, "goodsAdjustPrice", "get");
  setting.mockReturnValue(PermittedTo.isManager);
  // The spy sits on the service's own settings object, so the real getter is put back when the
  // test ends.
  onTestFinished(() => setting.mockRestore());
  // Opened after the setting is changed, because the bloc reads the permissions while it loads the
  // goods.
  await open("amoxicillin");
  expect(state()).toMatchObject({ canEdit: true, canEditPrice: false });
});

test("who was named to set prices can change them, though only managers edit archives", async () => {
  await signInAs("stockKeeper");
  const { world } = await developmentService();
  const { inventory } = dataPermissionsOf(world.store(People).clinic(exampleClinics.riverside.clinicId)!);
  const setting = vi
    .spyOn(inventory.goodsArchivesConfig, "goodsArchives", "get")
    .mockReturnValue(PermittedTo.isManager);
  onTestFinished(() => setting.mockRestore());
  await open("amoxicillin");
  await changePrice({ packagePrice: 13.13 });
  await vi.waitFor(() => expect(state().goodsDetail).toMatchObject({ packagePrice: 13.13 }));
  // An empty list of messages shows that the save didn't fail on the way.
  expect([state().canEditPrice, tell.mock.calls]).toEqual([true, []]);
});

test("a head office changes its chain's goods, but only looks at a branch's", async () => {
  await signInAs("manager", "headOffice");
  // An empty clinic id stands for the whole chain, so this doesn't count as looking at another
  // clinic's goods.
  await open("amoxicillin", "");
  expect(state().canEdit).toBe(true);
  const places = state().batches.rows.map(({ batch }) => state().placeOf(batch!));
  // Compared as sets, since several batches may lie in the same place and their order doesn't
  // matter here.
  expect(new Set(places)).toEqual(new Set(["总部 总部药库", "滨江诊所 药房", "湖滨诊所 西药房"]));
  await open("amoxicillin");
  expect(state()).toMatchObject({ canEdit: false, canCheck: false });
});

test("where all store rooms are listed, checking and taking out begin in one that has the goods", async () => {
  await signInAs("manager", "lakeside");
  await open("astragalus", exampleClinics.lakeside.clinicId);
  const pages = [vi.spyOn(stockPages, "check"), vi.spyOn(stockPages, "takeOut")];
  // The order pages return at once without opening, so the requests can finish and the room passed
  // as second argument can be read.
  for (const page of pages) page.mockResolvedValueOnce(undefined);
  await bloc!.requestTemporaryCheck();
  await bloc!.requestInventoryOut();
  expect(pages.map((page) => page.mock.lastCall?.[1]?.name)).toEqual(["中药房", "中药房"]);
});

test("while all store rooms are shown, none of which takes such orders, the goods page offers none", async () => {
  await signInAs("manager", "lakeside");
  const [western, herbal] = (await userCenter.getInventoryChainConfig())!.localPharmacyList;
  // These are the room objects the bloc itself gets from the configuration, so changing them here
  // changes what it sees.
  Object.assign(western!, { enableLossOutInOnlyView: 1, enableCheckInOnlyView: 1 });
  await open("amoxicillin", exampleClinics.lakeside.clinicId);
  // With the western room closed to such orders, the herbal one remains, so taking out is still
  // offered.
  expect([state().canTakeOut, state().roomFor("enableLossOutInOnlyView")]).toEqual([true, herbal]);
  herbal!.enableLossOutInOnlyView = 1;
  await open("amoxicillin", exampleClinics.lakeside.clinicId);
  // The herbal room was closed for taking out but not for checking, hence the different results.
  expect(state()).toMatchObject({ canCheck: true, canTakeOut: false });
});

test("checking and taking out need their own modules, also in a clinic with one room", async () => {
  await signInAs("stockKeeper");
  await open("amoxicillin");
  expect(state()).toMatchObject({ canCheck: true, canTakeOut: true });
  // No new `open` is needed: the getters read the clinic's modules whenever they are asked.
  userCenter.clinic!.moduleIds = String(ModuleIds.MODULE_ID_INVENTORY_STOCK);
  expect(state()).toMatchObject({ canCheck: true, canTakeOut: false });
});
