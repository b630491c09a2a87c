import {
  PatientOrderLockType,
  PatientOrderBusinessScene as Scene,
} from "../../../src/base-business/online-message/patient-order-lock-codes";
import { ChargeLockStatus } from "../../../src/charge/data/charge-codes";
import { ServiceError } from "../../http";
import { newId } from "../../ids";
import type { Employee } from "../people/people";
import type { World } from "../world";
import type { PatientOrder } from "./patient-orders";

const doings = {
  [Scene.OUTPATIENT_LOCK_CHARGE_SHEET]: "修改医嘱",
  [Scene.CHARGE_SHEET_PAY]: "收费",
  [Scene.CHARGE_SHEET_REFUND]: "退费",
};

export type LockKey = PatientOrderLockType.outpatientSheet | PatientOrderLockType.chargeSheet;

export interface PatientOrderLock {
  order: PatientOrder;
  key: LockKey;
  holder: Employee;
  identity: string;
  /** only for locks of charge sheets */
  scene?: Scene;
  expires: number;
}

/** Shows which employee is working on which visit. A lock expires if its holder's device stops renewing it. */
export class PatientOrderLocks {
  /** seconds */
  static readonly lifetime = 60;
  private readonly locks = new Map<string, PatientOrderLock>();

  constructor(private readonly world: World) {}

  find(order: PatientOrder, key: LockKey): PatientOrderLock | undefined {
    this.endExpired();
    return this.locks.get(idOf(order, key));
  }

  /** Locks a sheet. If the employee already holds the lock, on another page or device, it is continued. */
  take(order: PatientOrder, key: LockKey, employee: Employee, scene: Scene): PatientOrderLock {
    this.requireFree(order, key, employee);
    const identity = this.find(order, key)?.identity ?? newId();
    const lock: PatientOrderLock = { order, key, holder: employee, identity, expires: this.nextExpiry() };
    if (key === PatientOrderLockType.chargeSheet) lock.scene = scene;
    this.locks.set(idOf(order, key), lock);
    this.publish(lock, true);
    return lock;
  }

  renew(order: PatientOrder, key: LockKey, employee: Employee, identity: string | undefined): PatientOrderLock {
    this.requireFree(order, key, employee);
    const lock = this.find(order, key);
    if (!lock || lock.identity !== identity) throw new ServiceError(400, "锁定已失效，请刷新后重试");
    lock.expires = this.nextExpiry();
    return lock;
  }

  /** Releases a lock, unless it now belongs to somebody else. */
  release(order: PatientOrder, key: LockKey, employee: Employee, identity: string | undefined): void {
    const lock = this.find(order, key);
    if (lock?.holder === employee && lock.identity === identity) this.end(lock);
  }

  /** Refuses if somebody else holds the lock. */
  requireFree(order: PatientOrder, key: LockKey, employee: Employee | undefined): void {
    const lock = this.find(order, key);
    if (!lock || lock.holder === employee) return;
    const doing = lock.scene === undefined ? "编辑门诊单" : doings[lock.scene];
    throw new ServiceError(400, `${lock.holder.name}正在${doing}，请稍后再试`, 400, lockRecord(lock));
  }

  private end(lock: PatientOrderLock): void {
    this.locks.delete(idOf(lock.order, lock.key));
    this.publish(lock, false);
  }

  private endExpired(): void {
    const now = this.world.settings.now();
    for (const lock of this.locks.values()) if (lock.expires <= now) this.end(lock);
  }

  private nextExpiry(): number {
    const lifetime = PatientOrderLocks.lifetime * 1000;
    // checked later even without a request, because other devices wait for the end of the lock
    const timer: unknown = setTimeout(() => this.endExpired(), lifetime + 100);
    // otherwise the timer would keep Node running
    (timer as { unref?(): void }).unref?.();
    return this.world.settings.now() + lifetime;
  }

  private publish(lock: PatientOrderLock, isHeld: boolean): void {
    const { chainId, clinicId } = lock.order.clinic;
    const message = { ...lockRecord(lock), status: isHeld ? 1 : 0, chainId, clinicId };
    this.world.push.publish("patientOrderSheetLock", message, { clinicId });
  }
}

/** The lock in the form in which the client's records expect it. */
export function lockRecord({ order, key, holder, identity, scene }: PatientOrderLock) {
  return {
    key: order.id,
    businessKey: key,
    status: 1,
    identity,
    expire: PatientOrderLocks.lifetime,
    employeeId: holder.id,
    employeeName: holder.name,
    value: {
      id: order.id,
      employeeId: holder.id,
      ...(scene !== undefined && { businessScene: scene }),
      ...(scene === Scene.CHARGE_SHEET_PAY && { businessDetail: { addedLockStatus: ChargeLockStatus.chargeStation } }),
    },
  };
}

const idOf = (order: PatientOrder, key: LockKey) => `${order.id} ${key}`;
