import { ChargeFormItemStatus, ChargeInvoiceType, ChargeStatus } from "../../../src/charge/data/charge-codes";
import { PayStatusV2, RegistrationRevisitStatus } from "../../../src/registration/data/registration-codes";
import { type Json, ServiceError } from "../../http";
import { isPrice } from "../charge/bargains";
import { type ChargeLine, type ChargeSheet, isUncharged, linesOf, statusOf } from "../charge/charge-sheets";
import { Charges } from "../charge/charges";
import { OutsidePayments } from "../charge/outside-payments";
import { Properties } from "../clinic/properties";
import { registrationForm } from "../consultation/consultation-charges";
import { type Employee, isManager, People } from "../people/people";
import type { World } from "../world";
import { registrationFee } from "./registration-fees";
import type { Registration } from "./registrations";

/** The fee as a client sends it, with what lowers it. */
export interface FeeWish extends Json {
  fee?: number | undefined;
}

/** What registrations cost. A fee that is still open when the visit ends is paid together with what the doctor orders. */
export class RegistrationBills {
  private readonly charges: Charges;

  constructor(private readonly world: World) {
    this.charges = world.store(Charges);
  }

  /** Nothing while there is nothing to pay. */
  sheetOf({ order, id }: Registration): ChargeSheet | undefined {
    return this.charges.feeSheetOf(order, id);
  }

  lineOf(registration: Registration): ChargeLine | undefined {
    const sheet = this.sheetOf(registration);
    const form = sheet?.forms.find(({ sourceFormId }) => sourceFormId === registration.id);
    return form?.chargeFormItems[0];
  }

  payStatusOf(registration: Registration): PayStatusV2 {
    const sheet = this.sheetOf(registration);
    const line = this.lineOf(registration);
    if (!sheet || !line || isUncharged(line)) return PayStatusV2.notPaid;
    if (line.status === ChargeFormItemStatus.refunded) return PayStatusV2.refunded;
    if (line.status === ChargeFormItemStatus.partRefund) return PayStatusV2.partedRefunded;
    // of a sheet with other things on it, it is those that aren't paid yet
    const isPart = statusOf(sheet) === ChargeStatus.partCharged && linesOf(sheet).length === 1;
    return isPart ? PayStatusV2.partedPaid : PayStatusV2.paid;
  }

  /** The fee on a sheet of its own, as it would be: for a registration that costs nothing so far, too. */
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
      doctorId: doctor?.employee.id,
      doctorName: doctor?.employee.name,
      departmentId: department?.id,
      departmentName: department?.name,
    });
  }

  /** Sets what the registration costs; without a wish, the regular fee. */
  charge(registration: Registration, wish: FeeWish, employee: Employee): void {
    const line = this.lineOf(registration);
    if (line && !isUncharged(line)) {
      if (isPrice(wish.fee) && wish.fee !== line.totalPrice) throw new ServiceError(409, "挂号费已收，不能修改");
      return;
    }
    const { fee, ...choices } = wish;
    this.requireRight(registration, wish, employee);
    registration.fee = fee;
    const next = this.preview(registration, choices);
    const sheet = this.sheetOf(registration);
    if (sheet) this.requireIdle(sheet);
    if (linesOf(next).every(({ totalPrice }) => totalPrice === 0)) {
      if (sheet) this.charges.remove(sheet);
      return;
    }
    const action = { name: sheet ? "修改" : "挂号", amount: 0, comment: "", createdByName: employee.name };
    this.charges.commit(sheet ?? next, next, action, registration.created);
  }

  /** For a registration that is given back. What was paid goes back first, by the ways of a refund. */
  drop(registration: Registration): void {
    const line = this.lineOf(registration);
    if (!line) return;
    if (line.status === ChargeFormItemStatus.refunded) return;
    if (!isUncharged(line)) throw new ServiceError(409, "挂号费已收，请先退费");
    const sheet = this.sheetOf(registration)!;
    this.requireIdle(sheet);
    this.charges.remove(sheet);
  }

  /** Money that is on its way would arrive for a bill that is no more. */
  private requireIdle({ id }: ChargeSheet): void {
    if (this.world.store(OutsidePayments).waitingFor(id)) throw new ServiceError(409, "患者正在付款，请稍后再试");
  }

  /** Either of a doctor's own fees is regular: the front desk may know better whether the patient has been here. */
  private requireRight(
    { clinic, doctor, category, fee: agreed }: Registration,
    { fee }: FeeWish,
    employee: Employee,
  ): void {
    const { first, again } = RegistrationRevisitStatus;
    const regular = [first, again].map((status) => registrationFee(doctor, category, status));
    // a price that somebody else has agreed on comes back with every change
    if (!isPrice(fee) || regular.includes(fee) || fee === agreed) return;
    const member = this.world.store(People).member(employee.id, clinic.clinicId);
    const key = "chargeConfig.reservationRegisteredBargainSwitch";
    const isAllowed = !!this.world.store(Properties).read("clinic", clinic.clinicId, key);
    if (!isAllowed && !(member && isManager(member))) throw new ServiceError(403, "您没有修改挂号费的权限");
  }
}
