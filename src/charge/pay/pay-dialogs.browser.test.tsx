/*
 * Drives the payment dialogs in a browser the way a cashier would, by visible text, labels and
 * placeholders. A test opens a dialog with its static show, keeps the promise, taps and types, and
 * awaits the promise for the result once the dialog has closed. The service is replaced by spies
 * on ChargeAgent or, for a waiting payment, by a plain object with status, renew and cancel. A
 * reply must therefore be prepared before the tap or input that asks for it.
 */
import { drawNavigator } from "@testing/draw-navigator";
import { goBack, tap, tapLabel } from "@testing/user";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { KIVApiError, KIVNetworkError } from "@/net/api-errors";
import { ChargeOweSheets } from "../data/arrears-records";
import { ChargeAgent } from "../data/charge-agent";
import { ChargePayStatus, PayMethod } from "../data/charge-codes";
import { ChargeTransaction } from "../data/payment/payment-records";
import { ChargeDetailPaymentMethodDialog, canCorrect } from "./charge-detail-payment-method-dialog";
import { ChargePayMemberPwdDialog } from "./charge-pay-member-pwd-dialog";
import { ChargeRepaymentDialog } from "./charge-repayment-dialog";
import { WaitingPaymentDialog } from "./waiting-payment-dialog";

/**
 * A refusal is an answer from the service, while offline means that no answer came. The waiting
 * dialog has to treat them differently: after a refusal it shows the reason, after a lost
 * connection the result of the cancelling is unknown.
 */
const refusal = (text: string) => new KIVApiError(409, text, {}, "", "PUT");
const offline = new KIVNetworkError("网络错误", "", "", "PUT");

let screen: HTMLElement;
beforeEach(() => {
  screen = drawNavigator();
});
afterEach(() => vi.restoreAllMocks());
/**
 * Polls, because the dialogs redraw after promises settle. It searches the text of the whole
 * screen, so the text may come from anywhere on it.
 */
const shows = (text: string) => expect.poll(() => screen.textContent).toContain(text);

test("a payment that waits outlasts a lost connection, and can be given up until the payer has paid", async () => {
  // Three dialogs in turn share this object. A status reply set with mockResolvedValue or
  // mockRejectedValue stays until the next one replaces it, while the Once replies of cancel serve
  // a single call.
  const payment = { status: vi.fn(), renew: vi.fn(), cancel: vi.fn() };
  payment.status.mockResolvedValue({ payStatus: ChargePayStatus.waiting });
  const given = WaitingPaymentDialog.show(payment, 58);
  await shows("请付款人在手机上确认支付");
  payment.cancel.mockResolvedValue(undefined);
  await goBack();
  expect(await given).toMatchObject({ payStatus: ChargePayStatus.failed, isCancelled: true });

  payment.status.mockRejectedValue(offline);
  const paid = WaitingPaymentDialog.show(payment, 58);
  await shows("网络异常，正在重新查询");
  // The first attempt to cancel gets no answer, so the cashier may go on waiting. The second is
  // refused because the payer has paid, and the dialog stays open until status reports the
  // payment.
  payment.cancel.mockRejectedValueOnce(offline);
  await tap("取消支付");
  await tap("继续等待");
  payment.cancel.mockRejectedValueOnce(refusal("患者已付款，不能取消"));
  await tap("取消支付");
  await shows("患者已付款");
  payment.status.mockResolvedValue({ payStatus: ChargePayStatus.paid });
  expect((await paid).payStatus).toBe(ChargePayStatus.paid);

  payment.status.mockRejectedValue(offline);
  const left = WaitingPaymentDialog.show(payment, 58);
  payment.cancel.mockRejectedValueOnce(offline);
  await tap("取消支付");
  await tap("离开");
  // Leaving after an unanswered cancel gives waiting, not failed, because the money may still
  // arrive.
  expect((await left).payStatus).toBe(ChargePayStatus.waiting);
});

test("a member's password is asked for until it is right", async () => {
  const check = vi.spyOn(ChargeAgent, "VerificationMemberPwd").mockRejectedValueOnce(refusal("会员卡密码错误"));
  const answer = ChargePayMemberPwdDialog.show("member");
  const field = page.getByPlaceholder("6位密码");
  // Five digits are one short: leaving the field shows the hint and brings the focus back. The
  // sixth digit starts the check, without a button.
  await field.fill("12345");
  (document.activeElement as HTMLElement).blur();
  await shows("请输入6位密码");
  await expect.poll(() => document.activeElement).toBe(field.element());

  await field.fill("123456");
  await shows("会员卡密码错误");
  await expect.element(field).toHaveValue("");
  // Keeps the reject function of a pending check, so that its answer comes only after the field
  // has been filled again.
  let refuse = (_error: Error) => {};
  check.mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)));
  await field.fill("111111");
  // the password was changed before the answer, so the answer doesn't apply to it
  await field.fill("222222");
  refuse(refusal("会员卡密码不符"));
  await shows("会员卡密码不符");
  check.mockResolvedValue(undefined);
  await field.fill("654321");
  expect(await answer).toBe("654321");
  expect(check).toHaveBeenLastCalledWith("member", "654321");
});

test("the debt at hand is repaid with those that are chosen, by one kind of member card", async () => {
  // The debts are 10.1, 11.1 and 12.1 with card types a, b and a, so the first and third may be
  // repaid together but neither with the second.
  const debts = ["a", "b", "a"].map((typeId, index) =>
    JsonMapper.deserialize(ChargeOweSheets, {
      id: `${index}`,
      chargeSheetId: `${index}`,
      memberId: `${index}`,
      needPay: 10.1 + index,
      memberInfo: { memberType: { id: typeId } },
      created: `2026-01-0${index + 1} 10:00:00`,
    }),
  );
  const answer = ChargeRepaymentDialog.show({ oweList: debts, chargeSheetId: "0" });
  await shows("¥10.10");
  await tap("2026-01-02");
  await shows("不同会员卡折扣");
  await tap("2026-01-03");
  // the remaining debts still have different member cards
  await tap("2026-01-03");
  await shows("不同会员卡折扣");
  await tap("2026-01-02");
  await expect.poll(() => screen.textContent).not.toContain("不同会员卡折扣");

  // inverts the selection, except for the current sheet
  await tapLabel("全选");
  // 10.1 + 11.1 + 12.1 = 33.3. Deselecting the first then leaves the other two, and inverting
  // those leaves nothing, since the current sheet stays off.
  await shows("¥33.30");
  await tap("2026-01-01");
  await tapLabel("全选");
  await shows("¥0.00");
  await tap("去还款");
  await shows("请至少选择一项进行还款");
  await tap("2026-01-03");
  await tap("去还款");
  expect(await answer).toEqual([debts[2]]);
});

test("only payment modes entered by hand can be corrected, and the sheet's own records aren't changed", async () => {
  const { payCash, payWechat, payMemberCard } = PayMethod;
  vi.spyOn(ChargeAgent, "getPayModes").mockResolvedValue([
    { type: payCash, name: "现金" },
    { type: payWechat, name: "微信" },
    { type: payMemberCard, name: "会员卡" },
  ]);
  const chargeTransactions = [
    { id: "1", payMode: payCash, payModeDisplayName: "现金", amount: 20, isRefunded: 0 },
    { id: "2", payMode: payMemberCard, payModeDisplayName: "会员卡", amount: 5, isRefunded: 0 },
  ].map((payment) => JsonMapper.deserialize(ChargeTransaction, payment));
  // Its third-party transaction id marks this WeChat payment as made online, so it can't be
  // corrected, unlike a payment typed in by hand.
  const online = { payMode: payWechat, thirdPartyPayTransactionId: "wx1", isRefunded: 0 };
  expect(canCorrect(JsonMapper.deserialize(ChargeTransaction, online))).toBe(false);
  const answer = ChargeDetailPaymentMethodDialog.show({ chargeTransactions });
  await tap("会员卡");
  await tap("完成");
  await tap("现金");
  await tap("微信");
  await shows("改为微信");
  // Finishing asks for confirmation first. Cancelling that returns to the dialog with the choice
  // of WeChat kept, as the result below shows.
  await tap("完成");
  await tap("取消");
  await tap("完成");
  await page.getByPlaceholder("备注（选填）").fill("选错了");
  await tap("确定");
  const { chargeComment, chargeTransactions: changed } = (await answer)!;
  expect([chargeComment, ...changed.map(({ changePayMode }) => changePayMode)]).toEqual([
    "选错了",
    payWechat,
    undefined,
  ]);
  // The dialog must work on copies, or a correction that is never saved would show up in the
  // sheet.
  expect(chargeTransactions[0]!.changePayMode).toBeUndefined();
});
