import { PatientOrderLockType } from "../../../src/base-business/online-message/patient-order-lock-codes";
import { ChargeFormItemStatus, ChargeInvoiceType, ChargeStatus } from "../../../src/charge/data/charge-codes";
import { PayStatusV2, RegistrationRevisitStatus } from "../../../src/registration/data/registration-codes";
import { type Json, ServiceError } from "../../http";
import { isPrice } from "../charge/bargains";
import { isSame } from "../charge/changed-orders";
import {
  type ChargeLine,
  type ChargeSheet,
  isTakenBack,
  isUncharged,
  linesOf,
  statusOf,
} from "../charge/charge-sheets";
import { Charges } from "../charge/charges";
import { OutsidePayments } from "../charge/outside-payments";
import { Properties } from "../clinic/properties";
import { registrationForm } from "../consultation/consultation-charges";
import { PatientOrderLocks } from "../patients/patient-order-locks";
import { type Employee, isManager, People } from "../people/people";
import type { World } from "../world";
import { registrationFee } from "./registration-fees";
import type { Registration } from "./registrations";

/** The fee from the client, with the choices that reduce it. */
export interface FeeWish extends Json {
  fee?: number | undefined;
}

/** Registration fees. A fee that isn't paid before the visit ends is added to the consultation's bill. */
export class RegistrationBills {
  private readonly charges: Charges;

  constructor(private readonly world: World) {
    this.charges = world.store(Charges);
  }

  /** The charge sheet with the fee; undefined if there is nothing to pay. */
  sheetOf({ order, id }: Registration): ChargeSheet | undefined {
    return this.charges.feeSheetOf(order, id);
  }

  lineOf(registration: Registration): ChargeLine | undefined {
    const sheet = this.sheetOf(registration);
    const form = sheet?.forms.find(({ sourceFormId }) => sourceFormId === registration.id);
    return form?.chargeFormItems[0];
  }

  isPaid(registration: Registration): boolean {
    const status = this.payStatusOf(registration);
    return status > PayStatusV2.notPaid && status < PayStatusV2.refunded;
  }

  payStatusOf(registration: Registration): PayStatusV2 {
    const sheet = this.sheetOf(registration);
    const line = this.lineOf(registration);
    if (!sheet || !line || isUncharged(line)) return PayStatusV2.notPaid;
    // one that the cashier has left out was never paid, but isn't due either
    if (line.status === ChargeFormItemStatus.refunded || isTakenBack(line)) return PayStatusV2.refunded;
    if (line.status === ChargeFormItemStatus.partRefund) return PayStatusV2.partedRefunded;
    // if the sheet has other lines too, it is these that aren't paid yet
    const isPart = statusOf(sheet) === ChargeStatus.partCharged && linesOf(sheet).length === 1;
    return isPart ? PayStatusV2.partedPaid : PayStatusV2.paid;
  }

  /** A preview of the fee's charge sheet, also for a registration that has none yet. */
  preview(registration: Registration, choices: Json = {}): ChargeSheet {
    const { clinic, order, doctor, department, category, revisitStatus, created, fee } = registration;
    const regular = registrationFee(doctor, category, revisitStatus);
    const known = this.sheetOf(registration);
    const sheet = known ?? {
      ...this.charges.blank(clinic, ChargeInvoiceType.outpatient, order.patient, created),
      order,
    };
    const visit = { ...registration, departmentId: department?.id, departmentName: department?.name };
    const form = registrationForm(visit, regular);
    const [line] = form.chargeFormItems;
    if (isPrice(fee) && fee !== regular) line!.expectedUnitPrice = fee;
    const before = known?.forms.find(({ sourceFormId }) => sourceFormId === registration.id);
    if (before) {
      const { id, keyId } = before.chargeFormItems[0]!;
      Object.assign(line!, { id, keyId });
      Object.assign(form, { id: before.id, keyId: before.keyId });
    }
    const others = (known?.forms ?? []).filter((one) => one !== before);
    return this.charges.revised(sheet, {
      ...choices,
      chargeForms: [form, ...others],
      ...whoseVisit(registration),
    });
  }

  /** Sets the fee of a registration. If none is given, the regular fee applies. */
  charge(registration: Registration, wish: FeeWish, employee: Employee): void {
    const sheet = this.sheetOf(registration);
    const line = this.lineOf(registration);
    if (sheet && line && !isUncharged(line)) {
      if (isPrice(wish.fee) && wish.fee !== line.totalPrice) throw new ServiceError(400, "挂号费已收，不能修改");
      // the money stays, but it is another doctor's now, whomever the cashier has named
      delete line.registrationLocalModified;
      this.charges.publish(Object.assign(sheet, { head: { ...sheet.head, ...whoseVisit(registration) } }));
      return;
    }
    const { fee, ...choices } = wish;
    this.requireRight(registration, wish, employee);
    registration.fee = fee;
    const next = this.preview(registration, choices);
    // a remark doesn't touch the bill: what the cashier is doing with it still holds
    if (sheet && isSame(priceOf(sheet), priceOf(next))) return;
    if (sheet) this.requireIdle(sheet, employee);
    if (linesOf(next).every(({ totalPrice }) => totalPrice === 0)) {
      if (sheet) this.charges.remove(sheet);
      return;
    }
    const action = { name: sheet ? "修改" : "挂号", amount: 0, comment: "", createdByName: employee.name };
    this.charges.commit(sheet ?? next, next, action, registration.created);
  }

  /** Removes the fee of a cancelled registration. If it was paid, it must be refunded first. */
  drop(registration: Registration): void {
    const sheet = this.sheetOf(registration);
    const line = this.lineOf(registration);
    if (!sheet || !line) return;
    // one that the cashier has left out was never paid
    if (line.status === ChargeFormItemStatus.refunded || line.status === ChargeFormItemStatus.chargeBack)
      return void this.charges.withdrawn.add(registration.id);
    if (!isUncharged(line)) throw new ServiceError(400, "挂号费已收，请先退费");
    this.requireIdle(sheet);
    const forms = sheet.forms.filter(({ sourceFormId }) => sourceFormId !== registration.id);
    if (forms.length === 0) this.charges.remove(sheet);
    else this.charges.commit(sheet, this.charges.priced({ ...sheet, forms }));
  }

  /**
   * Refuses while the patient is paying, because the money would arrive for a bill that no longer exists, and while a
   * colleague of the employee takes it.
   */
  private requireIdle({ id, order }: ChargeSheet, employee?: Employee): void {
    if (this.world.store(OutsidePayments).waitingFor(id)) throw new ServiceError(400, "患者正在付款，请稍后再试");
    if (employee) this.world.store(PatientOrderLocks).requireFree(order!, PatientOrderLockType.chargeSheet, employee);
  }

  /**
   * Refuses a fee that the employee may not set. All regular fees of the doctor are allowed, because the front desk may
   * know better whether the patient was here before.
   */
  private requireRight(
    { clinic, doctor, category, fee: agreed }: Registration,
    { fee }: FeeWish,
    employee: Employee,
  ): void {
    const { first, again } = RegistrationRevisitStatus;
    const regular = [first, again].map((status) => registrationFee(doctor, category, status));
    // clients always send the fee, so the current one is allowed too
    if (!isPrice(fee) || regular.includes(fee) || fee === agreed) return;
    const member = this.world.store(People).member(employee.id, clinic.clinicId);
    const key = "chargeConfig.reservationRegisteredBargainSwitch";
    const isAllowed = !!this.world.store(Properties).read("clinic", clinic.clinicId, key);
    if (!isAllowed && !(member && isManager(member))) throw new ServiceError(403, "您没有修改挂号费的权限");
  }
}

/** What a bill says about the doctor. */
const whoseVisit = ({ doctor, department }: Registration) => ({
  doctorId: doctor?.employee.id,
  doctorName: doctor?.employee.name,
  departmentId: department?.id,
  departmentName: department?.name,
});

/** What is charged, and for how much. */
const priceOf = ({ forms, offers, choices }: ChargeSheet) => [forms, offers, choices.memberId];
