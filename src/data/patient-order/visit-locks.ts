import { filter, interval, type Subscription } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import {
  type PatientOrderBusinessScene,
  type PatientOrderLockDetail,
  PatientOrderLockType,
} from "@/base-business/online-message/patient-order-lock";
import { newsOf } from "@/bloc/page-news";
import { Disposable } from "@/common-base-module/disposable";
import { KIVApiError } from "@/net/api-errors";
import { PatientOrderAgent } from "./patient-order-agent";

type LockKey = PatientOrderLockType.outpatientSheet | PatientOrderLockType.chargeSheet;

interface HeldLock {
  detail: PatientOrderLockDetail;
  renewal: Subscription;
}

/**
 * The locks of the visit that a page shows. Locks taken here are renewed until they are released or this object is
 * disposed. `onChange` is called for each lock that anybody takes or releases, including this page.
 */
export class VisitLocks extends Disposable {
  private orderId: string | undefined;
  private news: Subscription | undefined;
  private messageCount = 0;
  private readonly held = new Map<LockKey, HeldLock>();
  /**
   * Requests for locks that aren't answered yet. If a lock is released meanwhile, it is removed here and given back
   * when it is granted.
   */
  private readonly taking = new Map<LockKey, Promise<void>>();

  constructor(private readonly onChange: (key: LockKey, lock: PatientOrderLockDetail | undefined) => void) {
    super();
  }

  /** Reports the present locks of a visit, and all later changes. Stops following an earlier visit. */
  async follow(orderId: string): Promise<void> {
    // the user left before the page was loaded: nothing would end what begins now
    if (this.isDisposed) return;
    if (this.orderId !== orderId) {
      this.leave();
      this.orderId = orderId;
      this.news = onlineMessageManager.patientOrderSheetLockMsgObserver
        .pipe(filter(({ patientOrderId }) => patientOrderId === orderId))
        .subscribe((lock) => {
          this.messageCount++;
          this.onChange(lock.businessKey as LockKey, lock);
        });
      // a missed release would leave the page read-only, and who works on the visit may not have been read yet
      this.news.add(newsOf().subscribe(() => void this.read().catchIgnore()));
    }
    await this.read();
  }

  /** Takes a lock. If somebody else has it, rejects with a text that names him. */
  async take(key: LockKey, businessScene?: PatientOrderBusinessScene): Promise<void> {
    const { orderId, taking } = this;
    if (!orderId || this.held.has(key)) return;
    const request = taking.get(key) ?? this.request(orderId, key, businessScene);
    taking.set(key, request);
    try {
      await request;
    } finally {
      if (taking.get(key) === request) taking.delete(key);
    }
  }

  private async request(orderId: string, key: LockKey, businessScene?: PatientOrderBusinessScene): Promise<void> {
    const options = { businessKey: key, ...(businessScene !== undefined && { businessScene }) };
    const detail = await PatientOrderAgent.postPatientOrderLock(orderId, options).catch(async (error) => {
      await this.read().catchIgnore();
      throw error;
    });
    if (!detail) return;
    if (this.isDisposed || this.orderId !== orderId || !this.taking.has(key)) {
      unlock(orderId, key, detail);
      return;
    }
    // it was released and taken again during the first request, so both requests got the same lock
    this.forget(key);
    // renew it twice in its lifetime, so that a lost request does no harm
    const renewal = interval((detail.expire || 60) * 500).subscribe(() => void this.renew(key, businessScene));
    this.held.set(key, { detail, renewal });
    this.onChange(key, detail);
  }

  release(key: LockKey): void {
    this.taking.delete(key);
    const lock = this.forget(key);
    if (lock && this.orderId) unlock(this.orderId, key, lock);
  }

  override dispose(): void {
    super.dispose();
    this.leave();
  }

  private leave(): void {
    for (const key of [...this.held.keys(), ...this.taking.keys()]) this.release(key);
    this.news?.unsubscribe();
    this.orderId = undefined;
  }

  private forget(key: LockKey): PatientOrderLockDetail | undefined {
    const lock = this.held.get(key);
    lock?.renewal.unsubscribe();
    this.held.delete(key);
    return lock?.detail;
  }

  /** Renews a lock. If it has ended because the phone was asleep, takes it again unless somebody else has it. */
  private async renew(key: LockKey, businessScene: PatientOrderBusinessScene | undefined): Promise<void> {
    const detail = this.held.get(key)?.detail;
    if (!detail || !this.orderId) return;
    try {
      await PatientOrderAgent.putPatientOrderLockRenew(this.orderId, proofOf(key, detail));
    } catch (error) {
      if (!(error instanceof KIVApiError) || this.held.get(key)?.detail !== detail) return;
      this.forget(key);
      await this.take(key, businessScene).catchIgnore();
    }
  }

  private async read(): Promise<void> {
    const { orderId, messageCount } = this;
    const keys: LockKey[] = [PatientOrderLockType.outpatientSheet, PatientOrderLockType.chargeSheet];
    const locks = await PatientOrderAgent.getPatientOrdersListLocks(orderId!, keys);
    if (this.isDisposed || this.orderId !== orderId) return;
    // the reply may be older than a message that has come meanwhile, and show a lock that has ended
    if (this.messageCount !== messageCount) return this.read();
    for (const key of keys)
      this.onChange(
        key,
        locks.find(({ businessKey }) => businessKey === key),
      );
  }
}

function unlock(orderId: string, key: LockKey, lock: PatientOrderLockDetail): void {
  void PatientOrderAgent.postPatientOrderLockUnlock(orderId, proofOf(key, lock)).catchIgnore();
}

const proofOf = (businessKey: LockKey, { identity, value }: PatientOrderLockDetail) => ({
  businessKey,
  identity,
  businessLockValue: value,
});
