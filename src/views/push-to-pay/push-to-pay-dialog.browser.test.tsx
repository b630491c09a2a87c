/*
 * Opens the payment dialog in a real navigator and plays the charge service through spies. The
 * tests steer the dialog by changing `states`, which the mocked status call reads at each poll,
 * and then wait for the text on the screen. Each call of `show` asks for a new code, and so does a
 * refresh.
 */
import { View } from "@host";
import { draw } from "@testing/draw";
import { tap } from "@testing/user";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { PushScanSceneType, PushScanStatus } from "@/charge/data/payment/push-scan-codes";
import { PushToPayDialog } from "./push-to-pay-dialog";

let screen: HTMLElement;
/** the status of each code, by its key */
let states: Record<string, PushScanStatus>;
const onPaySuccess = vi.fn();

beforeEach(() => {
  screen = draw(<KIVNavigator initialRoute={{ page: <View style={{ flex: 1 }} /> }} />);
  states = {};
  vi.spyOn(ChargeAgent, "getPushScanCodeDetail").mockImplementation(async () => {
    // The key counts the codes handed out so far in this test: the first request gives "code 1", a
    // refresh adds "code 2".
    const key = `code ${Object.keys(states).length + 1}`;
    states[key] = PushScanStatus.notScan;
    return { qrCodeInfo: { key }, patientName: "林淑芬", needPayFee: 121.74, chargeSheetId: "sheet" };
  });
  vi.spyOn(ChargeAgent, "getPushScanCodeStatus").mockImplementation(async (key) => states[key]);
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.clearAllMocks();
});

const show = (isShowSendBtn?: boolean) =>
  PushToPayDialog.show({
    patientOrderId: "order",
    type: PushScanSceneType.outpatient,
    isShowSendBtn,
    onPaySuccess,
  });
const shows = (text: string) => expect.poll(() => screen.textContent).toContain(text);

test("a code that is too old is changed for a fresh one, and a paid one closes the dialog", async () => {
  const paid = show();
  await shows("林淑芬");
  states["code 1"] = PushScanStatus.expired;
  await shows("点击刷新");
  await tap("点击刷新");
  await shows("请患者用微信扫码支付");

  // the old code is no longer checked
  states["code 1"] = PushScanStatus.paySuccess;
  // "code 1" now counts as paid, so the dialog would close here with success if it were still
  // polled.
  states["code 2"] = PushScanStatus.scanned;
  await shows("已扫码");
  // This question lies above the payment dialog. Payment must close the dialog below and leave the
  // question open, so that it can still be answered.
  const question = showQueryDialog("将推送至患者微信，是否确认推送？");
  await shows("是否确认推送");
  states["code 2"] = PushScanStatus.paySuccess;
  expect(await paid).toBe(PushScanStatus.paySuccess);
  expect(onPaySuccess).toHaveBeenCalledOnce();
  await tap("确认");
  expect(await question).toBe(DialogIndex.positive);
});

test("the bill can go to the patient's phone where the caller allows it", async () => {
  const push = vi.spyOn(ChargeAgent, "pushOrdertoPatient").mockRejectedValueOnce("患者未关注公众号");
  const closed = show();
  await shows("推送给患者");
  await tap("推送给患者");
  expect(push).not.toHaveBeenCalled();
  await tap("确认");
  expect(push).toHaveBeenCalledExactlyOnceWith("sheet");
  await shows("患者未关注公众号");
  await tap("确认");
  // The error message is already confirmed, so this pops the payment dialog itself, which then
  // answers undefined.
  KIVNavigator.pop();
  expect(await closed).toBeUndefined();
  void show(false);
  await expect.poll(() => screen.textContent).not.toContain("推送给患者");
  await shows("分享到微信");
});
