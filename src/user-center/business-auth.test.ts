/*
 * Runs the approval calls of `ClinicAgent` against the development service, with a cashier signed
 * in and a manager approving. Each of the three ways to prove consent, by password, SMS code or
 * scanned QR code, ends in `busAuthentication`. The tests also reach into the service's own store
 * to play the parts that the client doesn't: redeeming a token and scanning a code.
 */
import { Approvals } from "@service/world/people/approvals";
import { examplePeople } from "@service/world/people/example-people";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  EmployeeBusAuthGrantType,
  type EmployeeBusAuthParams,
  EmployeeBusQrCodeStatus,
  EmployeeBusType,
  type QrCodeScan,
} from "./business-auth";
import { ClinicAgent } from "./clinic-agent";

const refund = { businessType: EmployeeBusType.chargeRefund, businessId: "sheet-1" };
const manager = examplePeople.manager.id;
const { PASSWORD, VERIFY_CODE, AUTHORIZATION_CODE } = EmployeeBusAuthGrantType;
const approvals = async () => (await developmentService()).world.store(Approvals);

beforeEach(resetHost);
afterEach(signOut);

test("a manager's password approves one refund, once", async () => {
  await signInAs("cashier");
  // `proof` is spread last, so a test can replace the manager's id as well as add a password.
  const prove = (proof: Partial<EmployeeBusAuthParams>) =>
    ClinicAgent.busAuthentication({ ...refund, grantType: PASSWORD, employeeId: manager, ...proof });

  await expect(prove({ password: "wrong" })).rejects.toMatchObject({ msg: "审批人密码错误" });
  const own = { employeeId: examplePeople.cashier.id, password: "example" };
  await expect(prove(own)).rejects.toMatchObject({ msg: "该员工没有审批权限" });

  const { accessToken, employeeId } = await prove({ password: "example" });
  expect(employeeId).toBe(manager);
  const world = await approvals();
  const redeem = (businessId: string) => world.redeem(accessToken, { ...refund, businessId }, "clinic-riverside");
  // The token is bound to its sheet. The failed attempt doesn't use it up, as the next line still
  // redeems it; the third attempt fails because the token has been spent.
  expect(() => redeem("sheet-2")).toThrow("审批已失效");
  expect(redeem("sheet-1").employee.name).toBe("沈若兰");
  expect(() => redeem("sheet-1")).toThrow("审批已失效");
});

test("the SMS code goes to the approving employee and doesn't sign him in", async () => {
  const messages: string[][] = [];
  // Replaces the sending of messages, so that the test can read the mobile number (first argument)
  // and the text (second).
  (await developmentService()).world.settings.sendSms = (...message) => messages.push(message);
  const line = await signInAs("cashier");
  await ClinicAgent.sendSmsCodeForEmployeeBusinessScene({ ...refund, employeeId: manager });
  expect(messages.map(([mobile]) => mobile)).toEqual([examplePeople.manager.mobile]);

  // The code is known only from the message text, as its six digits in a row.
  const verifyCode = /\d{6}/.exec(messages[0]![1]!)![0];
  const signIn = line.post("usercenter/login/verify-code", { mobile: examplePeople.manager.mobile, verifyCode });
  // The refused sign-in must not consume the code, since the same code has to pass as an approval
  // below.
  await expect(signIn).rejects.toMatchObject({ status: 400 });
  const proof = { ...refund, grantType: VERIFY_CODE, employeeId: manager, verifyCode };
  await expect(ClinicAgent.busAuthentication(proof)).resolves.toMatchObject({ employeeId: manager });
});

test("a QR code is watched until it is scanned or cancelled", async () => {
  await signInAs("cashier");
  const request = async () => (await ClinicAgent.getChargeRefundAuditWechatQrCode(refund)).qrCodeSceneKey!;
  const scanned = await request();
  const follow = (qrCodeSceneKey: string) => ClinicAgent.getChargeRefundAuditWechatQrCodeStatus({ qrCodeSceneKey });
  expect((await follow(scanned)).status).toBe(EmployeeBusQrCodeStatus.INIT);

  // Set before the scan, because the authorization code is read from the message that the scan
  // publishes. The spy still lets the real `publish` run.
  const push = vi.spyOn((await developmentService()).world.push, "publish");
  (await approvals()).scanQrCode(scanned, manager);
  expect((await follow(scanned)).status).toBe(EmployeeBusQrCodeStatus.SCANNED);
  const [, scan] = push.mock.lastCall as unknown as [string, QrCodeScan];
  // No `employeeId` is given: the service has to derive the approver from the scan, and the answer
  // must name the manager.
  const proof = { ...refund, grantType: AUTHORIZATION_CODE, authorizationCode: scan.authorizationCode };
  await expect(ClinicAgent.busAuthentication(proof)).resolves.toMatchObject({ employeeId: manager });
  // The same authorization code can't be exchanged a second time.
  await expect(ClinicAgent.busAuthentication(proof)).rejects.toMatchObject({ msg: "扫码授权无效，请重新扫码" });

  // A fresh code, because the first has been scanned already and this case needs one that is
  // cancelled while still unscanned.
  const left = await request();
  const cancelled = { qrCodeSceneKey: left, status: EmployeeBusQrCodeStatus.CANCELLED };
  expect((await ClinicAgent.updateChargeRefundAuditWechatQrCodeStatus(cancelled)).status).toBe(99);
  const world = await approvals();
  // After the cancellation even the manager's scan is refused, so a code left on a closed screen
  // can't approve anything.
  expect(() => world.scanQrCode(left, manager)).toThrow("二维码已失效");
});
