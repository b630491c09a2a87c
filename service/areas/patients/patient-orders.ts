/*
 * Finds a visit by its number, and lets an employee take, renew, release and query locks on it.
 * The lock routes share one lookup that also checks the visit against the session, and one check
 * of the lock's type. A client first takes a lock, keeps the identity from the answer, and sends
 * it back to renew or release the lock.
 */
import {
  PatientOrderBusinessScene,
  PatientOrderLockType,
} from "../../../src/base-business/online-message/patient-order-lock-codes";
import { ageOn } from "../../dates";
import { area, body, found, ok, type ServiceContext, ServiceError } from "../../http";
import { type LockKey, lockRecord, PatientOrderLocks } from "../../world/patients/patient-order-locks";
import { type PatientOrder, PatientOrders } from "../../world/patients/patient-orders";
import type { World } from "../../world/world";
import { requireOwnVisit } from "../consultation/own-visits";

/** Visits by their number, and the locks that keep two employees from changing one at the same time. */
export function patientOrders(world: World) {
  const orders = world.store(PatientOrders);
  const locks = world.store(PatientOrderLocks);

  // The order must exist in the chain and pass `requireOwnVisit`, which ends the request by
  // throwing; its result is not used.
  const orderOf = (c: ServiceContext) => {
    const order = found(orders.find(c.var.session.clinic.chainId, c.req.param("orderId")), "就诊单不存在");
    requireOwnVisit(c, order);
    return order;
  };
  // A missing lock is not an error: the client gets a record with status 0 under the order's id.
  const currentLock = (order: PatientOrder, key: LockKey) => {
    const lock = locks.find(order, key);
    return lock ? lockRecord(lock) : { key: order.id, businessKey: key, status: 0 };
  };

  return area()
    .get("/patientorders/by-patientorder-no", (c) => {
      const { chainId, clinicId } = c.var.session.clinic;
      // The number is searched in the whole chain, so that a visit of another clinic can be told
      // apart from an unknown number: the message below then names the clinic to switch to.
      const order = found(orders.findByNo(chainId, c.req.query("no")), "就诊单不存在");
      const { clinic } = order;
      if (clinic.clinicId !== (c.req.query("clinicId") || clinicId))
        throw new ServiceError(404, `这是${clinic.shortName || clinic.name}的就诊单，请切换门店后查看`);
      return ok(c, orderRecord(world, order));
    })
    .get("/patientorders/:orderId/lock", (c) => ok(c, currentLock(orderOf(c), lockKey(c.req.query("businessKey")))))
    .post("/patientorders/:orderId/lock", (c) => {
      // Without a scene 0 is used. The conversion comes first because `in` would also accept the
      // enum's names; as numbers they become NaN, which is no key.
      const scene = Number(c.req.query("businessScene") ?? 0);
      if (!(scene in PatientOrderBusinessScene)) throw new ServiceError(400, "不支持的锁定场景");
      const key = lockKey(c.req.query("businessKey"));
      return ok(c, lockRecord(locks.take(orderOf(c), key, c.var.session.employee, scene)));
    })
    .put("/patientorders/:orderId/lock/renew", async (c) => {
      const { key, identity } = await proof(c);
      return ok(c, lockRecord(locks.renew(orderOf(c), key, c.var.session.employee, identity)));
    })
    .post("/patientorders/:orderId/unlock", async (c) => {
      const { key, identity } = await proof(c);
      const order = orderOf(c);
      locks.release(order, key, c.var.session.employee, identity);
      // Read again from the store after the release, so the client sees the state that now holds.
      return ok(c, currentLock(order, key));
    })
    .post("/patientorders/:orderId/list-locks", async (c) => {
      const order = orderOf(c);
      const { businessKeys } = await body(c);
      // Anything other than a list counts as no keys and gives no rows.
      const keys: unknown[] = Array.isArray(businessKeys) ? businessKeys : [];
      // Types without a lock drop out, so there can be fewer rows than keys. An unsupported type
      // refuses the whole request.
      const held = keys.map((key) => locks.find(order, lockKey(key))).filter((lock) => lock !== undefined);
      return ok(c, { rows: held.map(lockRecord) });
    });
}

/** To renew or release a lock, the client sends the lock's identity and the value that it got with it. */
async function proof(c: ServiceContext) {
  const { businessKey, identity } = c.req.query();
  const value = await body(c);
  // The identity comes from the query, the value from the body, which must at least have an
  // `employeeId`. The store is given the session's employee, not the one in the body.
  if (!identity || !("employeeId" in value)) throw new ServiceError(400, "缺少锁定信息");
  return { key: lockKey(businessKey), identity };
}

/**
 * Undefined means the charge sheet, so clients may leave the type out; other unknown values are
 * refused with 400.
 */
function lockKey(key: unknown = PatientOrderLockType.chargeSheet): LockKey {
  if (key === PatientOrderLockType.outpatientSheet || key === PatientOrderLockType.chargeSheet) return key;
  throw new ServiceError(400, "不支持的锁定类型");
}

/**
 * The age is worked out at the world's current time and stays empty without a birthday.
 */
function orderRecord(world: World, { id, no, clinic, patient, created }: PatientOrder) {
  return {
    id,
    no,
    chainId: clinic.chainId,
    clinicId: clinic.clinicId,
    patientId: patient.id,
    patientName: patient.name,
    patientSex: patient.sex,
    patientMobile: patient.mobile,
    patientBirthday: patient.birthday,
    patientAge: patient.birthday && ageOn(world.now(), patient.birthday),
    isMember: patient.membership ? 1 : 0,
    created,
  };
}
