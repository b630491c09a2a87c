/*
 * Runs the code sheet and the recharge page in a browser, as a user would tap through them. The
 * first test hands the sheet a fake payment and moves a fake clock; the second replaces only the
 * requests of `WalletAgent` and waits in real time.
 */
import { drawNavigator } from "@testing/draw-navigator";
import { tap, tapLabel } from "@testing/user";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { WalletPayMode, WalletPayStatus, WalletPaySubMode } from "../data/charge-codes";
import { CreatePayQrView } from "./create-pay-qr-view";
import { ReChargePayPage } from "./re-charge-pay-page";
import { WalletAgent } from "./wallet-agent";

let screen: HTMLElement;
beforeEach(() => {
  screen = drawNavigator();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});
/**
 * Polls, because the text appears only after asynchronous work and a render.
 */
const shows = (text: string) => expect.poll(() => screen.textContent).toContain(text);

test("a code runs out after three minutes, whatever became of the checks, and can be renewed", async () => {
  const payment = { request: vi.fn(async () => "https://pay.example.com"), isPaid: vi.fn(async () => false) };
  // Only the first check fails. It must neither stop the polling nor show an error.
  payment.isPaid.mockRejectedValueOnce(new Error("lost"));
  // `setTimeout` stays real; only the interval behind the checks is moved by hand.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval", "Date"] });
  const answer = CreatePayQrView.show({ title: "他人代付", payment, payMode: WalletPayMode.alipay });
  await shows("支付宝扫码支付");
  // 179 ticks have passed, one short of the limit. The 180th falls within the next two seconds.
  await vi.advanceTimersByTimeAsync(179_000);
  expect(screen.textContent).not.toContain("二维码失效");
  await vi.advanceTimersByTimeAsync(2000);
  await shows("二维码失效");
  expect(payment.isPaid).toHaveBeenCalledTimes(180);

  await tapLabel("点击刷新");
  // The new request has to be made before the clock moves on, since the new interval starts only
  // after its reply.
  await expect.poll(() => payment.request).toHaveBeenCalledTimes(2);
  payment.isPaid.mockResolvedValue(true);
  await vi.advanceTimersByTimeAsync(3000);
  expect(await answer).toBe(true);
  // The three seconds hold three ticks, but the first true ends the polling: 180 + 1 = 181.
  expect(payment.isPaid).toHaveBeenCalledTimes(181);
});

test("any amount can be typed, and the page answers once it has come", async () => {
  const reCharge = vi.spyOn(WalletAgent, "reCharge");
  reCharge.mockResolvedValue({ id: "one", thirdPartyPayInfo: { codeUrl: "https://pay.example.com" } });
  vi.spyOn(WalletAgent, "getRechargeOrderStatus").mockResolvedValue({ status: WalletPayStatus.success });
  const answer = ReChargePayPage.show();
  // Chosen first to prove that the typed amount replaces it: 12.5 is sent, not 500.
  await tap("500元");
  await tap("其他金额");
  for (const key of ["1", "2", ".", "5"]) await tap(key);
  await tap("确认");
  await tap("充值");
  await shows("微信扫码支付");
  expect(reCharge).toHaveBeenCalledWith({
    totalFee: 12.5,
    payMode: WalletPayMode.wechat,
    paySubMode: WalletPaySubMode.qrScan,
  });
  expect(await answer).toBe(true);
});
