import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { signInAs, signOut } from "../../../host/testing/sign-in";
import { developmentService, resetHost } from "../../../host/testing/toolkit";
import { PatientOrderLocks } from "../../../service/world/patients/patient-order-locks";
import { PatientOrders } from "../../../service/world/patients/patient-orders";
import { exampleClinics, examplePeople } from "../../../service/world/people/example-people";
import { VisitLocks } from "./visit-locks";

const { outpatientSheet } = PatientOrderLockType;

beforeEach(async () => {
  resetHost();
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  await signInAs("doctor");
});
afterEach(async () => {
  vi.useRealTimers();
  await signOut();
});

test("a lock is renewed while its page is open, taken again after the phone slept, and let go with its page", async () => {
  const { world } = await developmentService();
  const [row] = (await (await signInAs("doctor")).get("outpatients?tab=0&keyword=&offset=0&limit=20")).result;
  const order = world.store(PatientOrders).find(exampleClinics.riverside.chainId, row.patientOrderId)!;
  const store = world.store(PatientOrderLocks);
  const held = () => store.find(order, outpatientSheet);

  const news = vi.fn();
  const locks = new VisitLocks(news);
  await locks.follow(order.id);
  await locks.take(outpatientSheet);
  const first = held()!;
  expect(first.holder.id).toBe(examplePeople.doctor.id);
  expect(news).toHaveBeenLastCalledWith(outpatientSheet, expect.objectContaining({ status: 1 }));

  const ends = first.expires;
  world.settings.now = () => ends - 30_000 + 1;
  vi.advanceTimersByTime(30_000);
  await vi.waitFor(() => expect(first.expires).toBeGreaterThan(ends));

  store.release(order, outpatientSheet, first.holder, first.identity);
  vi.advanceTimersByTime(30_000);
  await vi.waitFor(() => expect(held()).toBeDefined());
  expect(held()!.identity).not.toBe(first.identity);

  await vi.waitFor(() => expect(news.mock.lastCall![1]).toMatchObject({ identity: held()!.identity }));
  locks.dispose();
  await vi.waitFor(() => expect(held()).toBeUndefined());
});
