import { ChargePayStatus } from "../../../src/charge/data/charge-codes";
import { PushScanStatus } from "../../../src/charge/data/payment/push-scan-codes";
import { newId } from "../../ids";
import type { World } from "../world";
import { Payments } from "./charge-payments";
import { type ChargeSheet, needPay } from "./charge-sheets";
import { type OutsidePayment, OutsidePayments } from "./outside-payments";

interface PayCode {
  sheet: ChargeSheet;
  created: number;
  payment?: OutsidePayment;
}

/** milliseconds */
const lifetime = 120_000;
const scanTime = 8000;

/** QR codes that patients scan to pay a sheet. The patient is simulated: he scans a code if it is shown long enough. */
export class PayCodes {
  private readonly codes = new Map<string, PayCode>();

  constructor(private readonly world: World) {}

  show(sheet: ChargeSheet): string {
    const key = newId();
    this.codes.set(key, { sheet, created: this.world.settings.now() });
    return key;
  }

  /** The state of a code, which the device that shows it asks for repeatedly. */
  statusOf(clinicId: string, key: string): PushScanStatus {
    const code = this.codes.get(key);
    if (!code || code.sheet.clinic.clinicId !== clinicId) return PushScanStatus.expired;
    if (!code.payment) {
      if (needPay(code.sheet) === 0) return PushScanStatus.paySuccess;
      const age = this.world.settings.now() - code.created;
      if (age >= lifetime) return PushScanStatus.expired;
      if (age < scanTime) return PushScanStatus.notScan;
      code.payment = this.world.store(Payments).payByPatient(code.sheet);
      return PushScanStatus.scanned;
    }
    const payment = this.world.store(OutsidePayments).find(code.payment.id)!;
    if (payment.status === ChargePayStatus.waiting) return PushScanStatus.inThePayment;
    if (payment.status === ChargePayStatus.paid) return PushScanStatus.paySuccess;
    // the patient tries again
    delete code.payment;
    return PushScanStatus.payFailure;
  }
}
