import { PatientOrderLockDetail } from "./patient-order-lock";

/** Consultation sheets have changed: pages that show them must read them again. */
export class WSOutpatientMessage {
  /** the sheet's id */
  id?: string;
}

/** Charge sheets changed. */
export class WSChargeMessage {
  chargeSheetId?: string;
  patientOrderId?: string;
}

/** A lock of a patient order was taken or released. Some messages use the second set of names for visit and holder. */
export class WSOutpatientLockMessage extends PatientOrderLockDetail {
  chainId?: string;
  clinicId?: string;

  get patientOrderId(): string | undefined {
    return this.key;
  }
  set patientOrderId(id) {
    this.key = id;
  }

  get operatorId(): string | undefined {
    return this.employeeId;
  }
  set operatorId(id) {
    this.employeeId = id;
  }

  get operatorName(): string | undefined {
    return this.employeeName;
  }
  set operatorName(name) {
    this.employeeName = name;
  }

  get lock(): boolean {
    return this.status === 1;
  }
  set lock(isHeld) {
    this.status = isHeld ? 1 : 0;
  }
}

export class WSSystemMessage {
  id?: string;
  messageBody?: { messageBody?: { data?: { title?: string; content?: string } } };
}
