import {
  PatientOrderBusinessScene,
  PatientOrderLockDetail,
  type PatientOrderLockType,
  type PatientOrderValue,
} from "@/base-business/online-message/patient-order-lock";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { PatientOrdersInfo } from "./patient-orders-info";

/** Needed to renew or release a lock. */
export interface HeldLock {
  businessKey?: string | undefined;
  identity?: string | undefined;
  /** the lock's `value` when it was granted */
  businessLockValue: PatientOrderValue | undefined;
}

/**
 * Reads and takes the locks of a visit. While an employee changes, charges or refunds a visit's sheets, he holds a
 * lock. Taking it then fails for others, with a text that names him.
 */
export class PatientOrderAgent {
  static getPatientOrderLockDetail(
    orderId: string,
    options: { businessKey: PatientOrderLockType },
  ): Promise<PatientOrderLockDetail | undefined> {
    return KIVApiNetwork.get(`patientorders/${orderId}/lock`, {
      queryParameters: options,
      clazz: PatientOrderLockDetail,
    });
  }

  /**
   * Takes a lock, which ends after `expire` seconds unless it is renewed. Without a `businessKey` it is the charge
   * lock.
   */
  static postPatientOrderLock(
    orderId: string,
    options: { businessKey?: PatientOrderLockType; businessScene?: PatientOrderBusinessScene } = {},
  ): Promise<PatientOrderLockDetail | undefined> {
    const businessScene = options.businessScene ?? PatientOrderBusinessScene.OUTPATIENT_LOCK_CHARGE_SHEET;
    return KIVApiNetwork.post(`patientorders/${orderId}/lock`, {
      queryParameters: { ...options, businessScene },
      clearUndefined: true,
      clazz: PatientOrderLockDetail,
    });
  }

  static putPatientOrderLockRenew(orderId: string, lock: HeldLock): Promise<PatientOrderLockDetail | undefined> {
    return KIVApiNetwork.put(`patientorders/${orderId}/lock/renew`, proofOf(lock));
  }

  static postPatientOrderLockUnlock(orderId: string, lock: HeldLock): Promise<PatientOrderLockDetail | undefined> {
    return KIVApiNetwork.post(`patientorders/${orderId}/unlock`, proofOf(lock));
  }

  static async getPatientOrdersListLocks(
    patientOrderId: string,
    businessKeys: PatientOrderLockType[],
  ): Promise<PatientOrderLockDetail[]> {
    const rsp = await KIVApiNetwork.post<{ rows?: object[] } | undefined>(
      `patientorders/${patientOrderId}/list-locks`,
      {
        body: { businessKeys },
      },
    );
    return (rsp?.rows ?? []).map((row) => JsonMapper.deserialize(PatientOrderLockDetail, row));
  }

  static getPatientOrdersByPatientOrderNo(options: {
    no: string;
    clinicId: string;
  }): Promise<PatientOrdersInfo | undefined> {
    return KIVApiNetwork.get("patientorders/by-patientorder-no", {
      queryParameters: options,
      clazz: PatientOrdersInfo,
    });
  }
}

const proofOf = ({ businessKey, identity, businessLockValue }: HeldLock) => ({
  queryParameters: { businessKey, identity },
  body: businessLockValue,
  clazz: PatientOrderLockDetail,
});
