/*
 * Plays several employees against one freshly opened visit to check who may take, renew and
 * release its locks. The development service keeps the locks, and a new `signInAs` changes who is
 * asking, so the order of sign-ins in a test is the order in which people act. A granted lock is
 * passed through `held` before it is renewed or released. One test also moves the clock to see a
 * lock run out, and the last one looks up the visit itself by its number.
 */
import { examplePatients } from "@service/world/patients/example-patients";
import { type PatientOrder, PatientOrders } from "@service/world/patients/patient-orders";
import { Patients } from "@service/world/patients/patients";
import { exampleClinics } from "@service/world/people/example-people";
import { People } from "@service/world/people/people";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  PatientOrderBusinessScene,
  type PatientOrderLockDetail,
  PatientOrderLockType,
} from "@/base-business/online-message/patient-order-lock";
import { PatientOrderAgent } from "./patient-order-agent";

const { outpatientSheet, chargeSheet } = PatientOrderLockType;
let order: PatientOrder;

// Opens a new visit for each test, so no lock of an earlier test can be in the way.
beforeEach(async () => {
  resetHost();
  const { world } = await developmentService();
  const { clinicId, chainId } = exampleClinics.riverside;
  const patient = world.store(Patients).find(chainId, examplePatients.hypertensive.id)!;
  order = world.store(PatientOrders).open(world.store(People).clinic(clinicId)!, patient);
});

afterEach(async () => {
  vi.useRealTimers();
  await signOut();
});

/**
 * Without a scene the spread adds nothing, and the agent fills in its own default.
 */
const take = (businessKey: PatientOrderLockType, businessScene?: PatientOrderBusinessScene) =>
  PatientOrderAgent.postPatientOrderLock(order.id, { businessKey, ...(businessScene && { businessScene }) });
/**
 * The agent expects the granted `value` under the name `businessLockValue`. The other fields do no
 * harm, since it picks only the three that it sends.
 */
const held = (lock: PatientOrderLockDetail) => ({ ...lock, businessLockValue: lock.value });
const stateOf = async (businessKey: PatientOrderLockType) =>
  (await PatientOrderAgent.getPatientOrderLockDetail(order.id, { businessKey }))?.status;

test("a lock is refused to others, with the holder's name, until the holder releases it", async () => {
  await signInAs("doctor");
  const lock = await take(outpatientSheet);
  expect(lock).toMatchObject({ key: order.id, status: 1, employeeName: "林知远", expire: 60 });

  // Signs in at the visit's own clinic, so the refusal below is due to the lock and not to the
  // place.
  await signInAs("travellingDoctor", "riverside");
  await expect(take(outpatientSheet)).rejects.toThrow("林知远正在编辑门诊单");
  // everybody is told the identity, so it isn't enough to renew or release the lock
  await expect(PatientOrderAgent.putPatientOrderLockRenew(order.id, held(lock!))).rejects.toThrow("林知远");
  // Unlike the renewal, a release by somebody else doesn't reject. It simply has no effect, which
  // is why the state is read afterwards.
  await PatientOrderAgent.postPatientOrderLockUnlock(order.id, held(lock!));
  expect(await stateOf(outpatientSheet)).toBe(1);

  await signInAs("doctor");
  expect(await PatientOrderAgent.postPatientOrderLockUnlock(order.id, held(lock!))).toMatchObject({ status: 0 });
  await signInAs("travellingDoctor", "riverside");
  expect(await take(outpatientSheet)).toMatchObject({ employeeName: "曾慕白" });
});

test("a lock that isn't renewed ends, and other devices are told", async () => {
  const { push, world } = await developmentService();
  // The arrow function looks up `Date.now` at each call, so the service's clock follows the fake
  // timers that are installed later.
  world.settings.now = () => Date.now();
  const nurse = await signInAs("nurse");
  const heard: PatientOrderLockDetail[] = [];
  push.accept(nurse.token, {
    send: (text) => heard.push(JSON.parse(text).data),
    close: () => {},
  });

  await signInAs("cashier");
  // Installed after both sign-ins but before the lock is taken, so the whole life of the lock runs
  // on the fake clock.
  vi.useFakeTimers();
  const lock = await take(chargeSheet, PatientOrderBusinessScene.CHARGE_SHEET_REFUND);
  expect(lock!.value!.chargeRefundOrder).toBe(true);
  vi.advanceTimersByTime(50_000);
  // The lock lasts 60 seconds. Renewed at 50, it ends at 110: at 100 it still holds, though
  // without the renewal it would have ended at 60, and at 111 it is gone.
  await PatientOrderAgent.putPatientOrderLockRenew(order.id, { ...lock, businessLockValue: lock!.value });
  vi.advanceTimersByTime(50_000);
  // One message after 100 seconds also shows that a renewal isn't announced to other devices.
  expect(heard.map(({ status }) => status)).toEqual([1]);
  vi.advanceTimersByTime(11_000);
  expect(heard.map(({ status }) => status)).toEqual([1, 0]);
  expect(heard[1]).toMatchObject({ key: order.id, businessKey: chargeSheet, value: { businessScene: 2 } });
  // A lock that has run out can't be revived by its former holder. It has to be taken anew.
  await expect(PatientOrderAgent.putPatientOrderLockRenew(order.id, held(lock!))).rejects.toThrow("锁定已失效");
});

test("lists a visit's locks, which are independent of each other", async () => {
  await signInAs("doctor");
  const locks = () => PatientOrderAgent.getPatientOrdersListLocks(order.id, [outpatientSheet, chargeSheet]);
  expect(await locks()).toEqual([]);
  await take(outpatientSheet);
  await signInAs("cashier");
  // Succeeds although the doctor holds the lock on the outpatient sheet, because each key is
  // locked on its own.
  await take(chargeSheet, PatientOrderBusinessScene.CHARGE_SHEET_PAY);
  const [sheet, charge] = await locks();
  expect(sheet).toMatchObject({ businessKey: outpatientSheet, employeeName: "林知远" });
  expect(sheet!.value!.doctorEditPrescription).toBe(false);
  expect(charge!.value).toMatchObject({ chargeInProgress: true, businessDetail: { addedLockStatus: 8 } });
});

test("without options it is the doctor's lock on the charge sheet", async () => {
  await signInAs("doctor");
  // The agent sends only its default scene and no key. The `chargeSheet` in the answer is the
  // service's choice.
  const lock = await PatientOrderAgent.postPatientOrderLock(order.id);
  expect(lock).toMatchObject({ businessKey: chargeSheet, value: { doctorEditPrescription: true } });
});

test("a visit can be found by its number only within its chain", async () => {
  await signInAs("cashier");
  const { clinicId } = exampleClinics.riverside;
  const info = await PatientOrderAgent.getPatientOrdersByPatientOrderNo({ no: order.no, clinicId });
  expect(info).toMatchObject({ id: order.id, patientName: "孙国强", isMember: 1, created: order.created });
  expect(info!.patientAge!.displayAge).toBe("62岁");
  const lakeside = { no: order.no, clinicId: exampleClinics.lakeside.clinicId };
  // For another clinic of the same chain the text names the clinic that has the visit. The owner
  // below, from outside the chain, only learns that it doesn't exist.
  await expect(PatientOrderAgent.getPatientOrdersByPatientOrderNo(lakeside)).rejects.toThrow("滨江诊所的就诊单");
  await signInAs("owner");
  await expect(PatientOrderAgent.getPatientOrdersByPatientOrderNo({ no: order.no, clinicId })).rejects.toThrow(
    "不存在",
  );
  await expect(take(chargeSheet)).rejects.toThrow("不存在");
});
