import { PatientOrderLockDetail } from "./patient-order-lock";

/** Consultation sheets changed: whoever shows them reads them again. */
export class WSOutpatientMessage {
  /** of the sheet */
  id?: string;
}

/** Charge sheets changed. */
export class WSChargeMessage {
  chargeSheetId?: string;
  patientOrderId?: string;
}

/** A lock of a patient order was taken or released. */
export class WSOutpatientLockMessage extends PatientOrderLockDetail {
  chainId?: string;
  clinicId?: string;

  get patientOrderId(): string | undefined {
    return this.key;
  }

  get operatorId(): string | undefined {
    return this.employeeId;
  }

  get operatorName(): string | undefined {
    return this.employeeName;
  }

  get lock(): boolean {
    return this.status === 1;
  }
}

export class WSSystemMessage {
  id?: string;
  messageBody?: { messageBody?: { data?: { title?: string; content?: string } } };
}
