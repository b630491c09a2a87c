/*
 * Drives the refund approval bloc without its dialog, and watches the approved callback to see
 * whether a consent came. The password and the scanned code are tried against the development
 * service, while the polling and a failed text message are forced with spies on ClinicAgent. Every
 * test gets its own bloc, built after the sign-in because it starts to load on construction, and
 * disposed before the sign-out.
 */
import { Approvals } from "@service/world/people/approvals";
import { examplePeople } from "@service/world/people/example-people";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  EmployeeBusAuthGrantType,
  type EmployeeBusAuthRsp,
  EmployeeBusQrCodeStatus,
} from "@/user-center/business-auth";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { ChargeAgent } from "../data/charge-agent";
import { RefundAuditorItem } from "../data/payment/payment-records";
import { ChargeRefundAuditDialogBloc, ownFirst, StateSendSMSFailed } from "./charge-refund-audit-dialog-bloc";

/**
 * vi.mock is moved above the imports, so its factory can only use a variable that vi.hoisted has
 * created before.
 */
const { toast } = vi.hoisted(() => ({ toast: vi.fn(async () => true) }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));

const { PASSWORD } = EmployeeBusAuthGrantType;
const { INIT, EXPIRED, CANCELLED } = EmployeeBusQrCodeStatus;

failOnLeaks();
let bloc: ChargeRefundAuditDialogBloc;
const approved = vi.fn();

beforeEach(async () => {
  resetHost();
  // approved and toast outlive a test, so without this the exact call counts would include those
  // of earlier tests.
  vi.clearAllMocks();
  await signInAs("manager", "lakeside");
  bloc = new ChargeRefundAuditDialogBloc("sheet", await ChargeAgent.getChargeRefundAuditorList(), approved);
});
afterEach(async () => {
  bloc.dispose();
  vi.restoreAllMocks();
  vi.useRealTimers();
  await signOut();
});

/**
 * waitFor tries again while the check throws, then returns its value. So a check may read through
 * qrCodeInfo! before the code has loaded.
 */
const soon = <T>(check: () => T) => vi.waitFor(check);

test("the only approver is chosen, and a wrong password gives no consent", async () => {
  expect(bloc.currentState.selectAuditor?.id).toBe(examplePeople.manager.id);
  bloc.requestConfirmMethod(PASSWORD);
  bloc.requestUpdatePassword("wrong");
  bloc.requestConfirm();
  await soon(() => expect(toast).toHaveBeenCalledWith("审批人密码错误", { warning: true }));
  expect(approved).not.toHaveBeenCalled();
  bloc.requestUpdatePassword("example");
  bloc.requestConfirm();
  await soon(() =>
    expect(approved).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ accessToken: expect.anything() })),
  );
});

test("the approver's scan is the consent", async () => {
  const code = await soon(() => bloc.currentState.qrCodeInfo!.qrCodeSceneKey!);
  (await developmentService()).world.store(Approvals).scanQrCode(code, examplePeople.manager.id);
  await soon(() => expect(approved).toHaveBeenCalledOnce());
});

test("the code's status is asked for until it ends, and a code that still stands is cancelled with the dialog", async () => {
  // The bloc from beforeEach runs on real timers and is ended first. Its successor is built only
  // once the timers and ClinicAgent are replaced, because it asks for a code at once.
  bloc.dispose();
  vi.useFakeTimers();
  const code = (status: EmployeeBusQrCodeStatus): EmployeeBusAuthRsp => ({ qrCodeSceneKey: "key", status });
  vi.spyOn(ClinicAgent, "getChargeRefundAuditWechatQrCode").mockResolvedValue(code(INIT));
  const status = vi.spyOn(ClinicAgent, "getChargeRefundAuditWechatQrCodeStatus").mockResolvedValue(code(INIT));
  const cancel = vi.spyOn(ClinicAgent, "updateChargeRefundAuditWechatQrCodeStatus").mockResolvedValue({});
  const { auditorList } = bloc.currentState;
  bloc = new ChargeRefundAuditDialogBloc("sheet", auditorList, approved);
  await vi.advanceTimersByTimeAsync(0);
  expect(status).toHaveBeenCalledTimes(1);
  // A failure doesn't end the polling but makes the next wait longer: 2000 ms bring the second
  // request, which fails, and 2900 ms more bring no third.
  status.mockRejectedValueOnce(new Error("no connection"));
  await vi.advanceTimersByTimeAsync(2000);
  await vi.advanceTimersByTimeAsync(2900);
  expect(status).toHaveBeenCalledTimes(2);
  status.mockResolvedValueOnce(code(EXPIRED));
  await vi.advanceTimersByTimeAsync(100);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(status).toHaveBeenCalledTimes(3);
  expect(bloc.currentState.qrCodeStatus).toBe(EXPIRED);

  // The refresh brings the fourth request, and disposing prevents a fifth. The one cancel call is
  // for this code, still at INIT; the expired code was replaced without one.
  bloc.requestRefreshQrCode();
  await vi.advanceTimersByTimeAsync(0);
  bloc.dispose();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(status).toHaveBeenCalledTimes(4);
  expect(cancel).toHaveBeenCalledExactlyOnceWith({ qrCodeSceneKey: "key", status: CANCELLED });
});

test("a text message that couldn't be sent can be asked for again at once", async () => {
  vi.spyOn(ClinicAgent, "sendSmsCodeForEmployeeBusinessScene").mockRejectedValue(new Error("no connection"));
  // The failure shows as a state of its own class, so all states are collected, starting before
  // the request.
  const states: unknown[] = [];
  const following = bloc.state.subscribe((state) => states.push(state));
  bloc.requestSendVerificationCode();
  await soon(() => expect(states).toContainEqual(expect.any(StateSendSMSFailed)));
  following.unsubscribe();
});

test("who works at the device stands first among the approvers", () => {
  const auditors = ["a", userCenter.employee!.id!, "b"].map((id) => Object.assign(new RefundAuditorItem(), { id }));
  expect(ownFirst(auditors).map(({ id }) => id)).toEqual([userCenter.employee!.id, "a", "b"]);
});
