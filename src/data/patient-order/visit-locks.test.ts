/*
 * Checks how an open page keeps, loses and gives back the locks of a visit. `VisitLocks` acts as
 * the page on the doctor's phone, while the tests use the service's lock store directly to play
 * the cashier or to end a lock behind the page's back. `news` records what the page is told, and
 * `held()` asks the service what is really locked, so both sides can be compared. Releases aren't
 * awaited by the page, so their effect is checked with `vi.waitFor`.
 */
import { PatientOrderLocks } from "@service/world/patients/patient-order-locks";
import { PatientOrders } from "@service/world/patients/patient-orders";
import { exampleClinics, examplePeople } from "@service/world/people/example-people";
import { People } from "@service/world/people/people";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { AppState } from "@/base-business/app-state";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { PatientOrderBusinessScene, PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { PatientOrderAgent } from "./patient-order-agent";
import { VisitLocks } from "./visit-locks";

const { chargeSheet, outpatientSheet } = PatientOrderLockType;

beforeEach(async () => {
  resetHost();
  // Renewals run on `interval`, which uses these two functions. `Date` and `setTimeout` stay real,
  // so advancing the timers doesn't move the service's clock.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  await signInAs("doctor");
});
afterEach(async () => {
  vi.useRealTimers();
  await signOut();
});

/**
 * Takes the first visit from the doctor's list and finds the service's own record of it. `held`
 * looks in the store at each call and gives undefined once the outpatient sheet is free.
 */
async function waitingVisit() {
  const { world } = await developmentService();
  const [row] = (await (await signInAs("doctor")).get("outpatients?tab=0&keyword=&offset=0&limit=20")).result;
  const order = world.store(PatientOrders).find(exampleClinics.riverside.chainId, row.patientOrderId)!;
  const store = world.store(PatientOrderLocks);
  return { world, order, store, held: () => store.find(order, outpatientSheet) };
}

test("a lock is renewed while its page is open, taken again after the phone was asleep, and released with the page", async () => {
  const { world, order, store, held } = await waitingVisit();
  const news = vi.fn();
  const locks = new VisitLocks(news);
  await locks.follow(order.id);
  await locks.take(outpatientSheet);
  const first = held()!;
  expect(first.holder.id).toBe(examplePeople.doctor.id);
  expect(news).toHaveBeenLastCalledWith(outpatientSheet, expect.objectContaining({ status: 1 }));

  const ends = first.expires;
  // Sets the service's clock by hand to just past half of the lock's life. A renewal then adds 60
  // seconds from there, which is 30,001 ms after the old end, a clear difference from the first
  // grant.
  world.settings.now = () => ends - 30_000 + 1;
  // The page renews every `expire` * 500 ms, so for 60 seconds this step sets off one renewal.
  vi.advanceTimersByTime(30_000);
  await vi.waitFor(() => expect(first.expires).toBeGreaterThan(ends));

  // Ends the lock without the page's doing, as if it had run out during sleep. The next renewal is
  // refused, so the page forgets the lock and takes a new one, recognisable by its other identity.
  store.release(order, outpatientSheet, first.holder, first.identity);
  vi.advanceTimersByTime(30_000);
  await vi.waitFor(() => expect(held()).toBeDefined());
  expect(held()!.identity).not.toBe(first.identity);

  // The service has the new lock before the page hears of it, so this waits for news with the new
  // identity before the page is closed.
  await vi.waitFor(() => expect(news.mock.lastCall![1]).toMatchObject({ identity: held()!.identity }));
  locks.dispose();
  await vi.waitFor(() => expect(held()).toBeUndefined());
});

test("a lock that was released while the connection was lost is gone once it is back", async () => {
  const { world, order, store } = await waitingVisit();
  const cashier = world.store(People).employee(examplePeople.cashier.id)!;
  const lock = store.take(order, chargeSheet, cashier, PatientOrderBusinessScene.CHARGE_SHEET_PAY);
  const news = vi.fn();
  const locks = new VisitLocks(news);
  await locks.follow(order.id);
  // Swallows the message about the release, as a lost connection would. It is restored right
  // after, so later messages arrive again.
  const missed = vi.spyOn(onlineMessageManager.patientOrderSheetLockMsgObserver, "next").mockReturnValue();
  store.release(order, chargeSheet, cashier, lock.identity);
  missed.mockRestore();
  expect(news).toHaveBeenLastCalledWith(chargeSheet, expect.objectContaining({ status: 1 }));
  // Makes the page read the locks anew. The charge sheet is no longer in the list, which is
  // reported as undefined and not as a lock with status 0.
  onlineMessageManager.reconnectedObserver.next();
  await vi.waitFor(() => expect(news).toHaveBeenLastCalledWith(chargeSheet, undefined));
  locks.dispose();
});

test("who works on the visit is told later if it couldn't be read when the page opened", async () => {
  const { world, order, store } = await waitingVisit();
  const cashier = world.store(People).employee(examplePeople.cashier.id)!;
  store.take(order, chargeSheet, cashier, PatientOrderBusinessScene.CHARGE_SHEET_PAY);
  vi.spyOn(PatientOrderAgent, "getPatientOrdersListLocks").mockRejectedValueOnce(new Error());
  const news = vi.fn();
  const locks = new VisitLocks(news);
  // The first read fails, but `follow` has subscribed before reading. That is why coming back to
  // the app can still trigger a second read, which succeeds.
  await expect(locks.follow(order.id)).rejects.toThrow();
  AppState.returnObserver.next();
  await vi.waitFor(() => expect(news).toHaveBeenCalledWith(chargeSheet, expect.objectContaining({ status: 1 })));
  locks.dispose();
});

test("a page that was left while it loaded hears of no locks: two such pages would take them from each other for ever", async () => {
  const { world, order, store } = await waitingVisit();
  const news = vi.fn();
  const locks = new VisitLocks(news);
  // Disposing before `follow` stands for a user who leaves while the page loads. `follow` must
  // then return before it subscribes, since no later `dispose` would end the subscription.
  locks.dispose();
  await locks.follow(order.id);
  const cashier = world.store(People).employee(examplePeople.cashier.id)!;
  store.take(order, chargeSheet, cashier, PatientOrderBusinessScene.CHARGE_SHEET_PAY);
  expect(news).not.toHaveBeenCalled();
});

test("a lock is requested only once, and given back if it is released before it is granted", async () => {
  const { order, held } = await waitingVisit();
  const request = vi.spyOn(PatientOrderAgent, "postPatientOrderLock");
  const locks = new VisitLocks(() => {});
  await locks.follow(order.id);
  // The second call finds the promise of the first in `taking` and waits for it, so one request
  // serves both.
  await Promise.all([locks.take(outpatientSheet), locks.take(outpatientSheet)]);
  expect(request).toHaveBeenCalledTimes(1);
  locks.release(outpatientSheet);
  await vi.waitFor(() => expect(held()).toBeUndefined());

  const taking = locks.take(outpatientSheet);
  locks.release(outpatientSheet);
  // Has to be awaited before the check, because the sheet is also free before the lock is granted
  // and `waitFor` would pass too early.
  await taking;
  await vi.waitFor(() => expect(held()).toBeUndefined());
  // No interval is left: the first lock's renewal was stopped by its release, and the second lock
  // never started one.
  expect(vi.getTimerCount()).toBe(0);
  locks.dispose();
});

test("a lock that ends while the locks are read isn't shown afterwards", async () => {
  const { world, order, store } = await waitingVisit();
  const cashier = world.store(People).employee(examplePeople.cashier.id)!;
  const lock = store.take(order, chargeSheet, cashier, PatientOrderBusinessScene.CHARGE_SHEET_REFUND);
  const news = vi.fn();
  const locks = new VisitLocks(news);
  await locks.follow(order.id);
  expect(news).toHaveBeenLastCalledWith(chargeSheet, expect.objectContaining({ status: 1 }));

  // Bound before the spy is installed, so the replacement can still reach the real method.
  const read = PatientOrderAgent.getPatientOrdersListLocks.bind(PatientOrderAgent);
  vi.spyOn(PatientOrderAgent, "getPatientOrdersListLocks").mockImplementationOnce(async (...request) => {
    // The reply is read while the cashier still has the lock and is handed over only after the
    // page has heard of the release. It is therefore out of date on arrival.
    const reply = await read(...request);
    store.release(order, chargeSheet, cashier, lock.identity);
    await vi.waitFor(() => expect(news).toHaveBeenLastCalledWith(chargeSheet, expect.objectContaining({ status: 0 })));
    return reply;
  });
  await locks.follow(order.id);
  // The message counted during the read makes the page discard that reply and read again, this
  // time with the real method. Otherwise the last news would show the cashier's ended lock with
  // status 1.
  expect(news).toHaveBeenLastCalledWith(chargeSheet, undefined);
  locks.dispose();
});
