/*
 * Checks how the shared message manager keeps, loses and regains its connection, and that
 * listeners outlive all of it. The first tests sign in and push messages through the development
 * service; the later ones answer the socket themselves, to count attempts and to open, close or
 * feed a connection by hand. Waits are made predictable by fixing `Math.random` and, where time
 * matters, by fake timers.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { answerSocket, developmentService, emitHostEvent, resetHost } from "@testing/toolkit";
import { NEVER } from "rxjs";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { PagedList } from "@/bloc/paged-list";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import type { HostSocketListener } from "../../../host/toolkit/face";
import { onlineMessageManager } from "./online-message-manager";
import { OnlineMessageSubject } from "./online-message-subject";

/**
 * Polls until a message can be sent. Each refused `emit` also makes a waiting reconnection go
 * ahead at once, so this doesn't sit out the whole wait after a loss.
 */
const connected = async () => {
  await KIVApiNetwork.get("usercenter/list-clinic");
  await vi.waitFor(() => expect(onlineMessageManager.emit("ping", {})).toBe(true));
};

beforeEach(resetHost);
afterEach(async () => {
  // The manager is shared by these tests: signing out makes it drop its connection, its waiting
  // attempt and its count of losses before the next one starts.
  await signOut();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test("a subscriber from before the first connection gets its messages, also after a loss and after a new sign-in", async () => {
  const subject = new OnlineMessageSubject<{ text: string }>("IMMsgEvent");
  const heard: string[] = [];
  subject.subscribe(({ text }) => heard.push(text));
  const { push } = await developmentService();

  const { token } = await signInAs("doctor");
  await connected();
  push.publish("IMMsgEvent", { text: "first" }, {});

  // With 0 the wait is the shortest possible, half of its step: 1000 * 0.5 = 500 ms after a first
  // loss.
  vi.spyOn(Math, "random").mockReturnValue(0);
  push.disconnect(token);
  // A message refused while disconnected isn't queued, so "lost" must not turn up in `heard`
  // later.
  expect(onlineMessageManager.emit("IMMsgEvent", { text: "lost" })).toBe(false);
  await connected();
  push.publish("IMMsgEvent", { text: "after the loss" }, {});

  await signOut();
  // The subject is still registered here; only the closed connection keeps this message away.
  push.publish("IMMsgEvent", { text: "not for us" }, {});
  await signInAs("cashier");
  await connected();
  push.publish("IMMsgEvent", { text: "after a new sign-in" }, {});

  subject.dispose();
  // The connection is still open now, so it is `dispose` that keeps this one out.
  push.publish("IMMsgEvent", { text: "too late" }, {});
  expect(heard).toEqual(["first", "after the loss", "after a new sign-in"]);
});

test("an open list reads again what it may have missed during a loss, and not for the first connection", async () => {
  const query = vi.fn(async () => ({ rows: [{ id: "missed" }], totalCount: 1 }));
  const list = new PagedList(query, () => {});
  const { token } = await signInAs("doctor");
  // `NEVER` emits nothing, so a query can't be set off by this source.
  const following = list.follow(NEVER);
  await connected();
  // On a first opening `isLost` is false, so `reconnectedObserver` stays silent.
  expect(query).not.toHaveBeenCalled();

  vi.spyOn(Math, "random").mockReturnValue(0);
  (await developmentService()).push.disconnect(token);
  await vi.waitFor(() => expect(list.rows).toEqual([{ id: "missed" }]));
  following.unsubscribe();
});

test("lock notices come as records of the lock", async () => {
  const notices: unknown[] = [];
  const subscription = onlineMessageManager.patientOrderSheetLockMsgObserver.subscribe((notice) => {
    notices.push([notice.patientOrderId, notice.lock, notice.operatorName, notice.value?.chargeInProgress]);
  });
  await signInAs("doctor");
  await connected();
  const lock = { key: "visit-1", businessKey: "charge.sheet", status: 1, employeeName: "苏晓雯" };
  // The plain object becomes a record whose getters derive the notice: `key` gives the patient
  // order's id, status 1 gives `lock`, and scene 1 is `CHARGE_SHEET_PAY`, hence
  // `chargeInProgress`.
  (await developmentService()).push.publish("patientOrderSheetLock", { ...lock, value: { businessScene: 1 } }, {});
  expect(notices).toEqual([["visit-1", true, "苏晓雯", true]]);
  subscription.unsubscribe();
});

test.each([
  ["is refused", false],
  ["is closed at once", true],
])("a connection that %s is tried again after growing waits, and no longer once signed out", async (_, isOpened) => {
  await signInAs("doctor");
  vi.useFakeTimers();
  // With 1 the factor is 0.5 + 1 / 2 = 1, so the waits are the full steps.
  vi.spyOn(Math, "random").mockReturnValue(1);
  const times: number[] = [];
  const start = Date.now();
  answerSocket((_url, listener: HostSocketListener) => {
    times.push((Date.now() - start) / 1000);
    // Deferred until `connect` has stored the new client. A close during construction would be
    // overwritten by that assignment, leaving a dead client in place.
    queueMicrotask(() => {
      if (isOpened) listener.onOpen();
      listener.onClose();
    });
    return { send: () => false, close: () => {} };
  });
  onlineMessageManager.init();
  await vi.advanceTimersByTimeAsync(100_000);
  // The waits are 1, 2, 4, 8 and 16 s, then 30 s instead of 32 because of the cap. The next
  // attempt would come at 121 s, after the 100 s. Opening briefly changes nothing, as only a
  // connection that lasted over 30 s resets the count of losses.
  expect(times).toEqual([0, 1, 3, 7, 15, 31, 61, 91]);

  await signOut();
  await vi.advanceTimersByTimeAsync(100_000);
  // Without the cancelled wait, a ninth attempt would have come at 121 s.
  expect(times).toHaveLength(8);
});

test("who comes back or sends something doesn't wait, and a connection from before a long sleep is replaced", async () => {
  await signInAs("doctor");
  vi.useFakeTimers();
  const listeners: HostSocketListener[] = [];
  answerSocket((_url, listener) => {
    listeners.push(listener);
    return { send: () => true, close: () => {} };
  });
  // Counts only attempts made synchronously within the step, which shows that nothing was waited
  // for.
  const attemptsAfter = (step: () => void) => {
    const before = listeners.length;
    step();
    return listeners.length - before;
  };
  const lose = () => listeners.at(-1)!.onClose();
  const sleep = (seconds: number) => {
    emitHostEvent("appEnterBackground");
    vi.advanceTimersByTime(seconds * 1000);
    emitHostEvent("appEnterForeground");
  };
  onlineMessageManager.init();
  lose();
  expect(attemptsAfter(() => onlineMessageManager.emit("ping", {}))).toBe(1);
  lose();
  expect(attemptsAfter(() => sleep(0))).toBe(1);
  // The connection exists and 10 s is below the 30 s limit, so it is kept; 60 s is above it and
  // brings a replacement.
  expect(attemptsAfter(() => sleep(10))).toBe(0);
  expect(attemptsAfter(() => sleep(60))).toBe(1);
});

test("a broken message or a failing listener disturbs neither the connection nor later messages", async () => {
  let receive = (_text: string) => {};
  answerSocket((_url, listener) => {
    receive = listener.onMessage;
    return { send: () => true, close: () => {} };
  });
  onlineMessageManager.init();
  const heard: unknown[] = [];
  const listener = (data: number) => {
    if (data === 1) throw new Error("listener failed");
    heard.push(data);
  };
  onlineMessageManager.on("count", listener);
  // Incomplete JSON, which must be dropped without an exception reaching this call.
  receive("{");
  // The listener throws on 1; that 2 still arrives shows that it stayed registered.
  for (const data of [1, 2]) receive(JSON.stringify({ event: "count", data }));
  onlineMessageManager.off("count", listener);
  expect(heard).toEqual([2]);
});
