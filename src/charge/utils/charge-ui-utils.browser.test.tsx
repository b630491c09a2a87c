/*
 * Drives closing a sheet, sending a bill and switching delivery and processing through drawn pages
 * and dialogs, with the agent's calls replaced by mocks. Each test starts with the charge tab and
 * the sheet's page above it, so 2 pages mean that the sheet is still open, 1 that it was left, and
 * 3 that another page covers it. A call that waits for the cashier is started first, then answered
 * by a tap or by going back, and only then awaited.
 */
import { Text, View } from "@host";
import { draw } from "@testing/draw";
import { goBack, quiet, tap } from "@testing/user";
import { beforeEach, expect, test, vi } from "vitest";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import { KIVApiError } from "@/net/api-errors";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { ChargeSourceFormType } from "../data/charge-codes";
import { ChargeForm, ChargeInvoiceDetailData } from "../data/charge-records";
import { DeliveryInfoEditPage } from "../delivery/delivery-info-edit-page";
import { MedicineProcessCostPage } from "../processing/medicine-process-cost-page";
import { ChargeSendDialog } from "../view/charge-send-dialog";
import { closeChargeSheetWithUIAsk, pushChargeOrder, setDecoctionSwitch, setDeliverySwitch } from "./charge-ui-utils";

/**
 * vi.mock is moved above the imports, so the object that its factory uses has to be created in
 * vi.hoisted.
 */
const agent = vi.hoisted(() => ({ closeChargeSheet: vi.fn(), getPushOrder: vi.fn(), createPushOrder: vi.fn() }));
vi.mock("../data/charge-agent", () => ({ ChargeAgent: agent }));
vi.mock("../data/current-bargainer", () => ({
  currentBargainer: async () => ({ chargeConfig: { bargainSwitch: 0 } }),
}));

/**
 * The same key is passed as _innerKey when the page is opened, which ties this object to that
 * page.
 */
const sheet = { routeKey: "sheet" };
let screen: HTMLElement;
beforeEach(async () => {
  // Clears the recorded calls and prepared answers, so that call counts and indexes start afresh
  // in each test.
  for (const call of Object.values(agent)) call.mockReset();
  screen = draw(
    <View style={{ flex: 1 }}>
      <KIVNavigator initialRoute={{ page: <Text>the charge tab</Text>, routeName: URLProtocols.CHARGE_TAB }} />
    </View>,
  );
  KIVNavigator.navigateToPage(<Text>the sheet</Text>, { _innerKey: sheet.routeKey });
  await quiet();
});

const refusal = (message: string) => new KIVApiError(409, message, {}, "", "PUT");
const pages = () => KIVNavigator.getAllRoutes().length;
const sheetOf = (json: object = {}) => JsonMapper.deserialize(ChargeInvoiceDetailData, { id: "1", ...json });

test("a sheet is closed when the cashier says so, and stays open when that fails", async () => {
  const refused = closeChargeSheetWithUIAsk(sheet, "1", false);
  await expect.poll(() => screen.textContent).toContain("确定关闭收费单？");
  await tap("取消");
  await refused;
  expect(agent.closeChargeSheet).not.toHaveBeenCalled();

  // Only the next call is refused. The third attempt gets the mock's plain undefined, which counts
  // as success.
  agent.closeChargeSheet.mockRejectedValueOnce(refusal("收费单已收费"));
  const failed = closeChargeSheetWithUIAsk(sheet, "1", false);
  await tap("确认");
  await expect.poll(() => screen.textContent).toContain("关闭失败：收费单已收费");
  await failed;
  expect(pages()).toBe(2);

  const closed = closeChargeSheetWithUIAsk(sheet, "1", true);
  await expect.poll(() => screen.textContent).toContain("关闭收费单，将同时取消挂单");
  await tap("确认");
  await expect.poll(() => screen.textContent).toContain("关闭成功");
  await closed;
  expect(pages()).toBe(1);
});

test("a bill is sent for the amount that the cashier has confirmed", async () => {
  // The amount comes as text and is sent as a number: "95.50" becomes 95.5.
  agent.getPushOrder.mockResolvedValue({ needPay: "95.50" });
  const cancelled = pushChargeOrder(sheetOf(), true);
  await tap("取消");
  expect(await cancelled).toBeUndefined();
  expect(agent.createPushOrder).not.toHaveBeenCalled();

  agent.createPushOrder.mockRejectedValueOnce(refusal("患者没有手机号"));
  const failed = pushChargeOrder(sheetOf(), true);
  await tap("确定");
  expect(await failed).toBeUndefined();
  await expect.poll(() => screen.textContent).toContain("推送失败：患者没有手机号");

  agent.createPushOrder.mockResolvedValueOnce("7");
  const sent = pushChargeOrder(sheetOf(), true);
  await tap("确定");
  expect(await sent).toBe("7");
  // Index 1, because the refused attempt was call 0 and the cancelled one never reached the agent.
  const [order] = agent.createPushOrder.mock.calls[1]!;
  expect(order).toMatchObject({ id: "1", receivableFee: 95.5 });
  expect(order).not.toHaveProperty("expectedTotalPrice");

  // The dialog's answer is replaced by a lower amount: 90 - 95.5 gives the adjustment of -5.5.
  vi.spyOn(ChargeSendDialog, "show").mockResolvedValueOnce(90);
  await pushChargeOrder(sheetOf(), true);
  expect(agent.createPushOrder.mock.lastCall![0]).toMatchObject({ receivableFee: 90, expectedAdjustmentFee: -5.5 });
});

test("delivery and processing are switched on with what their pages answer, and not by going back", async () => {
  const sheet = sheetOf({ chargeForms: [] });
  // Wrapped in functions, so that the second page opens only after the first has been left.
  const switches = [() => setDeliverySwitch(sheet, true), () => setDecoctionSwitch(sheet, true)];
  for (const switchOn of switches) {
    const answer = switchOn();
    // The page's module is loaded on demand, so the third page appears with a delay.
    await expect.poll(pages).toBe(3);
    await goBack();
    expect(await answer).toBe(false);
  }
  expect(sheet.deliveryType__).toBeUndefined();

  const deliverInfo = Object.assign(new DeliveryInfo(), { addressDetail: "文一路 1 号" });
  const edit = vi.spyOn(DeliveryInfoEditPage, "show").mockResolvedValue({ deliverInfo });
  expect(await setDeliverySwitch(sheet, true)).toBe(true);
  // Delivery is already on here, so the page isn't shown a second time.
  expect(await setDeliverySwitch(sheet, true)).toBe(true);
  expect(edit).toHaveBeenCalledOnce();
  expect(sheet).toMatchObject({ deliveryType__: 1, deliveryInfo: deliverInfo });
  // Switching off changes only the type and keeps the address.
  expect(await setDeliverySwitch(sheet, false)).toBe(true);
  expect(sheet).toMatchObject({ deliveryType__: 0, deliveryInfo: deliverInfo });

  const formOf = (sourceFormType: ChargeSourceFormType) => Object.assign(new ChargeForm(), { sourceFormType });
  const chargeForms = [formOf(ChargeSourceFormType.chinesePrescription), formOf(ChargeSourceFormType.decoction)];
  vi.spyOn(MedicineProcessCostPage, "show").mockResolvedValue({ contactMobile: "13900000001", chargeForms });
  expect(await setDecoctionSwitch(sheet, true)).toBe(true);
  // Of the two forms that the page answers with, only the decoction form is taken over.
  expect(sheet).toMatchObject({ contactMobile: "13900000001", chargeForms: [chargeForms[1]] });
  // Switching off removes that form again but keeps the phone number, which is passed back in.
  expect(await setDecoctionSwitch(sheet, false)).toBe(true);
  expect(sheet).toMatchObject({ contactMobile: "13900000001", chargeForms: [] });
});
