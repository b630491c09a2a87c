import { PushDevices } from "@service/world/people/push-devices";
import { signInAs, signOut } from "@testing/sign-in";
import { answerCall, developmentService, emitHostEvent, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { eventCenter, HomePageFirstShowEvent } from "@/base-business/event-center";
import { session } from "@/base-business/session";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { PushManager } from "./push-manager";

let manager: PushManager;

beforeEach(() => {
  resetHost();
  answerCall("Push", "deviceToken", () => "device-1");
  manager = new PushManager();
  manager.init();
});

afterEach(async () => {
  manager.closeDisposables();
  manager.hostEventEmitterHandler?.remove();
  session.willLogoutListeners.clear();
  vi.useRealTimers();
  vi.restoreAllMocks();
  await signOut();
});

const reachable = async () => [...(await developmentService()).world.store(PushDevices).devices];
const signingOut = (forInvalidateToken: boolean) =>
  Promise.all([...session.willLogoutListeners].map((listener) => listener.onWillLogout(forInvalidateToken)));

test("registers the device once for each sign-in, and not while signed out", async () => {
  const post = vi.spyOn(KIVApiNetwork, "post");
  const triggerAll = async () => {
    eventCenter.post(new HomePageFirstShowEvent());
    session.clinicChangeObserver.next(session.clinic);
    await manager._registerDevice();
  };
  await triggerAll();
  expect(post).not.toHaveBeenCalled();

  await signInAs("doctor");
  await triggerAll();
  await triggerAll();
  await vi.waitFor(async () =>
    expect(await reachable()).toEqual([["device-1", { employeeId: session.employeeId, platform: 2, pushChannel: 4 }]]),
  );
  expect(post).toHaveBeenCalledTimes(1);

  await signInAs("cashier");
  await triggerAll();
  expect(post).toHaveBeenCalledTimes(2);
});

test("a sign-out unregisters the device, unless its token is no longer valid", async () => {
  await signInAs("doctor");
  await manager._registerDevice();
  await signingOut(true);
  expect(await reachable()).toHaveLength(1);
  await signingOut(false);
  expect(await reachable()).toEqual([]);
});

test("when the service doesn't answer, a sign-out waits two seconds at most", async () => {
  await signInAs("doctor");
  vi.spyOn(KIVApiNetwork, "delete").mockReturnValue(new Promise(() => {}));
  vi.useFakeTimers();
  const outcome = vi.fn();
  signingOut(false).then(outcome, outcome);
  await vi.advanceTimersByTimeAsync(1999);
  expect(outcome).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(outcome).toHaveBeenCalledWith(expect.objectContaining({ name: "TimeoutError" }));
});

test("a device without a push token asks nothing of the service until it gets one", async () => {
  answerCall("Push", "deviceToken", () => "");
  const calls = [vi.spyOn(KIVApiNetwork, "post"), vi.spyOn(KIVApiNetwork, "delete")];
  await signInAs("doctor");
  await manager._registerDevice();
  await signingOut(false);
  for (const call of calls) expect(call).not.toHaveBeenCalled();

  answerCall("Push", "deviceToken", () => "device-1");
  emitHostEvent("Push", { methodName: "onReceiveDeviceToken", args: "device-1" });
  await vi.waitFor(async () => expect((await reachable()).map(([token]) => token)).toEqual(["device-1"]));
});

test("a late subscriber still gets the notification that launched the app", () => {
  emitHostEvent("Push", { methodName: "onLaunchNotification", args: '{"msgType":3}' });
  const launched = vi.fn();
  manager.launchNotification.subscribe(launched);
  expect(launched).toHaveBeenCalledWith({ msgType: 3 });
});
