import { JsonProperty } from "@/common-base-module/json-mapper";
import { PatientOrderBusinessScene } from "./patient-order-lock-codes";

export { PatientOrderBusinessScene, PatientOrderLockType } from "./patient-order-lock-codes";

export class PatientOrderLockBaseInfo {
  businessKey?: string;
  /** the lock ends after this many seconds unless it is renewed */
  expire?: number;
  /** a secret of the holder, needed to renew or release the lock */
  identity?: string;
  /** the patient order's id */
  key?: string;
  result?: unknown;
}

export class PatientOrderValue {
  businessDetail?: { addedLockStatus?: number };
  businessScene?: PatientOrderBusinessScene;
  employeeId?: string;
  id?: string;

  get doctorEditPrescription(): boolean {
    return Number(this.businessScene) === PatientOrderBusinessScene.OUTPATIENT_LOCK_CHARGE_SHEET;
  }

  get chargeInProgress(): boolean {
    return Number(this.businessScene) === PatientOrderBusinessScene.CHARGE_SHEET_PAY;
  }

  get chargeRefundOrder(): boolean {
    return Number(this.businessScene) === PatientOrderBusinessScene.CHARGE_SHEET_REFUND;
  }
}

/** The state of one lock, as lock calls answer it and push messages report it. */
export class PatientOrderLockDetail extends PatientOrderLockBaseInfo {
  employeeId?: string;
  employeeName?: string;
  /** 1 locked; anything else is not */
  status?: number;
  @JsonProperty({ type: PatientOrderValue })
  value?: PatientOrderValue;
}
