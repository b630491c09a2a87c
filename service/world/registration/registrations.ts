import { isSameDay, startOfDay } from "date-fns";
import { PatientOrderLockType } from "../../../src/base-business/online-message/patient-order-lock-codes";
import { ChargeFormItemStatus } from "../../../src/charge/data/charge-codes";
import {
  PatientRegAuditStatus,
  RegistrationCategory,
  RegistrationStatus,
  RegistrationStatusV2,
  RegistrationType,
} from "../../../src/registration/data/registration-codes";
import { isWithin, minutesOf, timeOf } from "../../dates";
import { type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import { matches } from "../../pinyin";
import { type ChargeLine, isUncharged } from "../charge/charge-sheets";
import { Charges } from "../charge/charges";
import { type Consultation, Consultations } from "../consultation/consultations";
import { PatientOrderLocks } from "../patients/patient-order-locks";
import { type PatientOrder, PatientOrders } from "../patients/patient-orders";
import type { Patient } from "../patients/patients";
import { type Clinic, type Department, type Employee, isDoctor, type Member, People } from "../people/people";
import type { World } from "../world";
import { openExampleRegistrations } from "./example-registrations";
import { freePlaces, isFlexible, isPartOfDay, type Offer, offerFor, type Wish } from "./free-places";
import { type FeeWish, RegistrationBills } from "./registration-bills";
import { feeRulesOf } from "./registration-fees";
import { bookingRules, type Place, registrationSettings, Schedules, type Shift } from "./schedules";

/** A patient's registration with a doctor or therapist: for now, or as an appointment. */
export interface Registration {
  id: string;
  type: RegistrationType;
  clinic: Clinic;
  order: PatientOrder;
  created: Date;
  /** undefined means any doctor */
  doctor: Member | undefined;
  department: Department | undefined;
  isReserved: boolean;
  /** the start of the day */
  day: Date;
  timeOfDay: string;
  /** "HH:mm" */
  start: string;
  end: string;
  /** undefined until the patient signs in, if the clinic gives numbers only then */
  orderNo: number | undefined;
  /** whether it is outside the doctor's schedule */
  isAdditional: boolean;
  category: RegistrationCategory;
  revisitStatus: number;
  /** as agreed with the patient; undefined means the regular fee */
  fee?: number | undefined;
  /** data from the client and the nurse's questions, in the client's form */
  details: Json;
  preDiagnosis: Json;
  /** the original time of a moved registration */
  moved?: { day: Date; start: string; isBySignIn?: boolean };
  isContacted?: boolean;
  signedIn?: Date;
  withdrawn?: RegistrationStatusV2.refunded | RegistrationStatusV2.canceled;
  /** For requests from patients: the clinic's answer. */
  request?: PatientRegAuditStatus;
  /** set when the patient has arrived; the latest one if the doctor sees him again */
  consultation?: Consultation;
  isContinued?: boolean;
}

/** The data for a new or changed registration. */
export interface Booking extends Omit<Wish, "clinic" | "type"> {
  department?: Department | undefined;
  category: RegistrationCategory;
  revisitStatus: number;
  details: Json;
  /** undefined means that the fee doesn't change */
  pay: FeeWish | undefined;
}

export interface RegistrationFilter {
  type?: RegistrationType | undefined;
  firstDay?: string | undefined;
  lastDay?: string | undefined;
  /** `null` means without a doctor */
  doctor?: Member | null | undefined;
  keyword?: string | undefined;
  status?: RegistrationStatus | undefined;
}

const { refunded, canceled } = RegistrationStatusV2;

/**
 * The registrations of all clinics. Patients who have arrived are in the doctor's queue, and the fee has its own charge
 * sheet.
 */
export class Registrations {
  private readonly registrations: Registration[] = [];
  private readonly requestWatchers: ((registration: Registration) => void)[] = [];
  readonly bills: RegistrationBills;

  constructor(private readonly world: World) {
    this.bills = new RegistrationBills(world);
    openExampleRegistrations(world, this);
    world.store(Charges).watch(({ order }) => {
      for (const registration of this.registrations) if (registration.order === order) this.followFee(registration);
    });
    world.store(Consultations).watch((consultation) => {
      const registration = this.registrations.find((one) => one.consultation === consultation);
      // the doctor has waived the fee
      if (registration && !this.bills.lineOf(registration)) registration.fee = 0;
    });
  }

  find(clinicId: string, id: string | undefined): Registration | undefined {
    return this.registrations.find((one) => one.id === id && one.clinic.clinicId === clinicId);
  }

  ofOrder(order: PatientOrder): Registration[] {
    return this.registrations.filter((one) => one.order === order);
  }

  /** The requests from patients, the latest first. */
  requestsOf({ clinicId }: Pick<Clinic, "clinicId">): Registration[] {
    const requests = this.registrations.filter(({ clinic, request }) => request && clinic.clinicId === clinicId);
    return requests.sort((one, other) => other.created.getTime() - one.created.getTime());
  }

  /** Lists registrations in the order of their times. */
  list(
    { clinicId }: Pick<Clinic, "clinicId">,
    { type, firstDay, lastDay, doctor, keyword, status }: RegistrationFilter,
  ): Registration[] {
    const isWanted = (one: Registration) =>
      one.clinic.clinicId === clinicId &&
      isAgreed(one) &&
      (type === undefined || one.type === type) &&
      isWithin(one.day, firstDay, lastDay) &&
      (doctor === undefined || doctorOf(one) === (doctor ?? undefined)) &&
      (!keyword || matches(keyword, one.order.patient, one.order.patient.mobile, one.order.patient.sn)) &&
      (!status || isIn(status, this.statusOf(one)));
    // who has a part of the day only comes after the places in it
    const key = ({ day, start, end, orderNo = 0 }: Registration) =>
      day.getTime() + Number((isPartOfDay(start, end) ? end : start).replace(":", "")) * 1000 + orderNo;
    return this.registrations.filter(isWanted).sort((one, other) => key(one) - key(other));
  }

  /** The number of registrations in each state. */
  countsOf(registrations: readonly Registration[]) {
    const statuses = registrations.map((one) => this.statusOf(one));
    const count = (status: RegistrationStatus) => statuses.filter((one) => isIn(status, one)).length;
    const refundedCount = count(RegistrationStatus.refunded);
    return {
      totalCount: statuses.length,
      notRefundedCount: statuses.length - refundedCount,
      reservedCount: registrations.filter(({ isReserved }) => isReserved).length,
      hadSignInCount: registrations.filter(({ signedIn, withdrawn }) => signedIn && !withdrawn).length,
      waitingSignInCount: count(RegistrationStatus.waitSign),
      waitingDiagnoseCount: count(RegistrationStatus.wait),
      diagnosedCount: count(RegistrationStatus.visited),
      expiredCount: count(RegistrationStatus.expired),
      refundedCount,
    };
  }

  /** The registrations that take up a doctor's time on a day. */
  takenOf(clinic: Clinic, doctor: Member | undefined, day: Date, type: RegistrationType): Registration[] {
    const isTaken = (one: Registration) =>
      one.clinic === clinic &&
      one.type === type &&
      doctorOf(one) === doctor &&
      isSameDay(one.day, day) &&
      !one.withdrawn;
    return this.registrations.filter(isTaken);
  }

  /** A doctor's shifts on a day, with the free places. */
  dayOf(doctor: Member, day: Date, departmentId?: string): { shifts: Shift[]; free: Map<Place, Shift> } {
    const shifts = this.world.store(Schedules).of(doctor, day, departmentId);
    const type = isDoctor(doctor) ? RegistrationType.outpatientRegistration : RegistrationType.therapyAppointment;
    return { shifts, free: freePlaces(this.world, shifts, day, this.takenOf(doctor.clinic, doctor, day, type)) };
  }

  statusOf(registration: Registration): RegistrationStatusV2 {
    const { withdrawn, request, consultation, signedIn, day, type, isContacted, isContinued, order } = registration;
    if (withdrawn) return withdrawn;
    if (request === PatientRegAuditStatus.pending) return RegistrationStatusV2.reserved;
    if (consultation?.diagnosed) return RegistrationStatusV2.diagnosed;
    if (signedIn) {
      if (type === RegistrationType.therapyAppointment) return RegistrationStatusV2.signed;
      const isBegun = this.world.store(PatientOrderLocks).find(order, PatientOrderLockType.outpatientSheet);
      if (isBegun) return RegistrationStatusV2.diagnosing;
      return isContinued ? RegistrationStatusV2.continueDiagnose : RegistrationStatusV2.waitingDiagnose;
    }
    if (day < startOfDay(this.world.now())) return RegistrationStatusV2.expired;
    return isContacted ? RegistrationStatusV2.waitingSignInContacted : RegistrationStatusV2.waitingSignIn;
  }

  /** The number and time that a booking would get. `except`: the registration to be changed. */
  offer(wish: Wish, except?: Registration): Offer {
    if (wish.day < startOfDay(this.world.now())) throw new ServiceError(400, "就诊日期不能早于今天");
    const taken = this.takenOf(wish.clinic, wish.doctor, wish.day, wish.type);
    return offerFor(
      this.world,
      wish,
      taken.filter((one) => one !== except),
    );
  }

  /** Creates a registration. Patients without an appointment are signed in immediately. */
  open(
    clinic: Clinic,
    type: RegistrationType,
    patient: Patient,
    { department, category, revisitStatus, details, pay, ...wish }: Booking,
    employee: Employee,
    created = this.world.now(),
  ): Registration {
    const day = wish.isReserved ? wish.day : created;
    const known = this.takenOf(clinic, wish.doctor, day, type).find(({ order }) => order.patient === patient);
    if (known && this.statusOf(known) < RegistrationStatusV2.diagnosed) {
      this.requireStanding(known);
      throw new ServiceError(
        400,
        type === RegistrationType.therapyAppointment
          ? `${patient.name}当天已预约该理疗师，请勿重复预约`
          : `${patient.name}当天已挂该医生的号，请勿重复挂号`,
      );
    }
    const registration: Registration = {
      ...this.offer({ ...wish, day, clinic, type }),
      id: newId(),
      type,
      clinic,
      created,
      day: startOfDay(day),
      isReserved: wish.isReserved,
      order: this.world.store(PatientOrders).open(clinic, patient, created),
      doctor: wish.doctor,
      department,
      category,
      revisitStatus,
      details,
      preDiagnosis: {},
    };
    // first, because it refuses fees that aren't allowed
    if (type === RegistrationType.outpatientRegistration) this.bills.charge(registration, pay ?? {}, employee);
    this.registrations.push(registration);
    if (!wish.isReserved) this.signIn(registration, created);
    return registration;
  }

  /** Adds an existing registration. */
  add(registration: Registration): void {
    this.registrations.push(registration);
  }

  change(registration: Registration, booking: Booking, employee: Employee): void {
    const { department, category, revisitStatus, details, pay, ...wish } = booking;
    const status = this.statusOf(registration);
    if (status === refunded) throw new ServiceError(400, "该号已退，不能修改");
    // the cancelled registration is used again
    const isRevived = status === canceled;
    const isMoved = isRevived || isOtherTime(this.world, registration, wish);
    if (registration.consultation?.diagnosed || registration.isContinued) {
      if (isMoved) throw new ServiceError(400, "患者已就诊，不能修改");
      Object.assign(registration, { revisitStatus });
      return;
    }
    if (category !== registration.category && doctorOf(registration) === wish.doctor && this.bills.isPaid(registration))
      throw new ServiceError(400, "挂号费已收，退费后才能更换号种");
    const { clinic, type, day, start, isReserved, consultation, order, request, revisitStatus: before } = registration;
    if (consultation)
      this.world.store(PatientOrderLocks).requireFree(order, PatientOrderLockType.outpatientSheet, employee);
    const next: Registration = {
      ...registration,
      ...(isMoved && this.offer({ ...wish, clinic, type }, registration)),
      ...(isMoved && { day: startOfDay(wish.day), isReserved: wish.isReserved }),
      doctor: wish.doctor,
      department,
      category,
      revisitStatus,
      details: { ...registration.details, ...details },
    };
    // an agreed fee only applies to the doctor it was agreed for
    if (doctorOf(registration) !== next.doctor) next.fee = undefined;
    const isPricedAnew =
      isRevived ||
      !!request ||
      doctorOf(registration) !== next.doctor ||
      category !== registration.category ||
      revisitStatus !== before;
    if (type === RegistrationType.outpatientRegistration && (pay || isPricedAnew))
      this.bills.charge(next, pay ?? {}, employee);
    Object.assign(registration, next);
    if (isRevived) delete registration.withdrawn;
    // the patient has to sign in again for the next therapy
    if (!consultation && (isRevived || !isSameDay(day, registration.day))) delete registration.signedIn;
    // who came without an appointment was never told a time
    if (isReserved && isMoved && (!isSameDay(day, registration.day) || start !== registration.start))
      registration.moved ??= { day, start };
    if (consultation && !isSameDay(registration.day, this.world.now())) this.leaveQueue(registration, consultation);
    else if (consultation) {
      consultation.doctor = registration.doctor;
      this.world.store(Consultations).change(consultation, this.sheetMembers(registration));
    }
    // patients without an appointment are already here
    else if (!registration.isReserved && !registration.signedIn) this.signIn(registration);
    if (isRevived) this.tellRequest(registration);
  }

  /** Moves a waiting patient to another doctor. He gets a number and time there, and pays that doctor's fee. */
  handOver(
    consultation: Consultation,
    visit: Pick<Booking, "doctor" | "department" | "departmentId" | "start" | "end" | "revisitStatus">,
    employee: Employee,
  ): void {
    const registration = this.registrations.find((one) => one.consultation === consultation);
    if (!registration || registration.isContinued || consultation.diagnosed) return;
    if (doctorOf(registration) === visit.doctor && departmentOf(registration) === visit.department) return;
    const { isReserved, category: before } = registration;
    const isOffered = feeRulesOf(visit.doctor).some(({ registrationCategory }) => registrationCategory === before);
    const category = isOffered ? before : RegistrationCategory.ordinary;
    const booking = { ...visit, day: this.world.now(), isReserved, category };
    this.change(registration, { ...booking, details: {}, pay: undefined }, employee);
  }

  setPreDiagnosis(registration: Registration, preDiagnosis: Json): void {
    if (registration.consultation?.diagnosed) throw new ServiceError(400, "患者已就诊，不能修改预诊");
    registration.preDiagnosis = { ...registration.preDiagnosis, ...preDiagnosis };
    const { consultation } = registration;
    if (!consultation) return;
    const medicalRecord = { ...consultation.sheet.medicalRecord, ...preDiagnosis };
    this.world.store(Consultations).change(consultation, { medicalRecord });
  }

  /** Signs the patient in when he arrives. */
  signIn(registration: Registration, now = this.world.now()): void {
    const { clinic, type, day, doctor, department, timeOfDay, signedIn, isReserved } = registration;
    if (signedIn) throw new ServiceError(400, "患者已签到");
    this.requireStanding(registration);
    if (day < startOfDay(now)) throw new ServiceError(400, "预约已过期，不能签到");
    if (day > now) this.moveToToday(registration, now);
    if (isReserved && bookingRules(this.world, clinic).isNumberedAtSignIn && !registration.orderNo) {
      const wish = { clinic, type, day: now, doctor, departmentId: department?.id, timeOfDay, isReserved: false };
      const { orderNo, isAdditional } = this.offer(wish, registration);
      Object.assign(registration, { orderNo, isAdditional });
    }
    registration.signedIn = now;
    if (type === RegistrationType.outpatientRegistration) registration.consultation = this.queue(registration, now);
  }

  /** Moves an appointment to today if the patient comes on an earlier day. */
  private moveToToday(registration: Registration, now: Date): void {
    const { clinic, type, day, doctor, department, start, end } = registration;
    const length = (minutesOf(end) ?? 0) - (minutesOf(start) ?? 0);
    const from = now.getHours() * 60 + now.getMinutes();
    const time = { start: timeOf(from), end: timeOf(Math.min(24 * 60, from + length)) };
    const wish = { clinic, type, day: now, doctor, departmentId: department?.id, isReserved: false, ...time };
    Object.assign(registration, this.offer(wish, registration), { day: startOfDay(now) });
    registration.moved ??= { day, start, isBySignIn: true };
  }

  setContacted(registration: Registration, isContacted: boolean): void {
    this.requireStanding(registration);
    if (registration.signedIn) throw new ServiceError(400, "患者已签到");
    registration.isContacted = isContacted;
  }

  /** Puts the patient into the queue again, on the day of the visit. */
  continue(registration: Registration): void {
    const { clinic, consultation, day } = registration;
    if (!registrationSettings(this.world, clinic.clinicId).isOpenContinueDiagnoseWithoutReg)
      throw new ServiceError(400, "诊所未开启回诊");
    const now = this.world.now();
    if (!consultation?.diagnosed || !isSameDay(day, now)) throw new ServiceError(400, "只有当天已诊的患者可以回诊");
    registration.isContinued = true;
    registration.consultation = this.queue(registration, now);
  }

  withdraw(registration: Registration, status: typeof refunded | typeof canceled, employee?: Employee): void {
    this.requireStanding(registration);
    const { consultation, order } = registration;
    if (consultation?.diagnosed || registration.isContinued) throw new ServiceError(400, "患者已就诊，不能退号");
    if (employee) {
      const locks = this.world.store(PatientOrderLocks);
      if (consultation) locks.requireFree(order, PatientOrderLockType.outpatientSheet, employee);
      // somebody may be taking the fee
      locks.requireFree(order, PatientOrderLockType.chargeSheet, employee);
    }
    this.bills.drop(registration);
    registration.withdrawn = status;
    if (consultation) this.leaveQueue(registration, consultation);
    this.tellRequest(registration);
  }

  /** Answers a patient's request. */
  answer(
    registration: Registration,
    answer: PatientRegAuditStatus,
    booking: Booking | undefined,
    employee: Employee,
  ): void {
    if (registration.request !== PatientRegAuditStatus.pending) throw new ServiceError(400, "该预约申请已处理");
    if (answer === PatientRegAuditStatus.processed && booking)
      this.change(registration, { ...booking, isReserved: true }, employee);
    else if (answer === PatientRegAuditStatus.refuse) registration.withdrawn = canceled;
    else throw new ServiceError(400, "不支持的审核结果");
    registration.request = answer;
    this.tellRequest(registration);
  }

  /** Calls back when a patient's request is answered, and when the appointment is cancelled or booked again later. */
  watchRequests(watcher: (registration: Registration) => void): void {
    this.requestWatchers.push(watcher);
  }

  private tellRequest(registration: Registration): void {
    if (registration.request) for (const watcher of this.requestWatchers) watcher(registration);
  }

  private requireStanding(registration: Registration): void {
    if (registration.withdrawn) throw new ServiceError(400, "该号已退");
    if (registration.request === PatientRegAuditStatus.pending) throw new ServiceError(400, "请先处理患者的预约申请");
  }

  private queue(registration: Registration, created: Date): Consultation {
    const { clinic, order, doctor, preDiagnosis } = registration;
    const sheet = { ...this.sheetMembers(registration), medicalRecord: preDiagnosis };
    return this.world.store(Consultations).open(clinic, { order, doctor, created, sheet });
  }

  private leaveQueue(registration: Registration, consultation: Consultation): void {
    this.world.store(Consultations).remove(consultation);
    delete registration.consultation;
    delete registration.signedIn;
  }

  /** The members that the consultation sheet takes from the registration. */
  private sheetMembers(registration: Registration): Json {
    const { department, revisitStatus } = registration;
    return {
      ...this.feeMembers(registration),
      revisitStatus,
      departmentId: department?.id,
      departmentName: department?.name,
    };
  }

  /** The fee on the consultation sheet. Fees that are paid or belong to an earlier visit aren't charged there. */
  private feeMembers(registration: Registration): Json {
    const { id: registrationSheetId, orderNo, isContinued } = registration;
    const line = this.bills.lineOf(registration);
    const isOpen = !line || isUncharged(line);
    return {
      registrationFee: isOpen && !isContinued ? (line?.totalPrice ?? 0) : 0,
      registration: { registrationSheetId, orderNo, ...(!isOpen && { paidFee: line.receivableFee }) },
    };
  }

  /**
   * Updates the registration after the cashier has changed the fee or taken it, paid it back or asked for it anew. A
   * refund cancels it, unless the consultation has started.
   */
  private followFee(registration: Registration): void {
    const { consultation, withdrawn } = registration;
    if (withdrawn || consultation?.diagnosed || registration.isContinued) return;
    const line = this.bills.lineOf(registration);
    if (line?.registrationLocalModified && !isUncharged(line)) this.followCashier(registration, line);
    if (line?.status === ChargeFormItemStatus.refunded) {
      if (this.statusOf(registration) !== RegistrationStatusV2.diagnosing) this.withdraw(registration, refunded);
    } else if (consultation && line) {
      const fee = this.feeMembers(registration);
      const { registrationFee, registration: known } = consultation.sheet;
      if (fee.registrationFee !== registrationFee || fee.registration.paidFee !== known?.paidFee)
        this.world.store(Consultations).change(consultation, fee);
    }
  }

  /** Moves the patient to the doctor whose fee he has paid, if the cashier has chosen another one. */
  private followCashier(registration: Registration, line: ChargeLine): void {
    const { clinic, day, timeOfDay, start, end, isReserved, revisitStatus } = registration;
    const category = RegistrationCategory.ordinary;
    const doctor = this.world.store(People).member(line.doctorId, clinic.clinicId);
    if (!doctor || this.statusOf(registration) === RegistrationStatusV2.diagnosing) return;
    const department = doctor.departments.find(({ id }) => id === line.departmentId);
    const visit = { doctor, department, departmentId: department?.id, category, revisitStatus };
    const time = { day, timeOfDay, start, end, isReserved };
    try {
      this.change(registration, { ...visit, ...time, details: {}, pay: undefined }, doctor.employee);
    } catch (error) {
      // without a free place, the front desk has to find one: the money is taken already
      if (!(error instanceof ServiceError)) throw error;
    }
  }
}

/** The current doctor. Waiting patients can be moved from one doctor to another. */
export const doctorOf = ({ doctor, consultation }: Registration): Member | undefined => consultation?.doctor ?? doctor;

export function departmentOf(registration: Registration): Department | undefined {
  const { doctor, department, consultation } = registration;
  const current = doctorOf(registration);
  if (current === doctor) return department;
  return current?.departments.find(({ id }) => id === consultation?.sheet.departmentId) ?? current?.departments[0];
}

/** Whether it is a valid registration. Patients' requests aren't until the clinic has accepted them. */
const isAgreed = ({ request }: Registration): boolean => !request || request === PatientRegAuditStatus.processed;

/**
 * Whether a wish means another time. If places are numbered, only the number counts, because clients may send the whole
 * part of the day as time.
 */
function isOtherTime(world: World, registration: Registration, wish: Omit<Wish, "clinic" | "type">): boolean {
  const { clinic, type, day, orderNo, timeOfDay, start, end, isReserved } = registration;
  const isOther = (before: unknown, wanted: unknown) => wanted !== undefined && wanted !== before;
  if (!isSameDay(day, wish.day) || isReserved !== wish.isReserved || doctorOf(registration) !== wish.doctor)
    return true;
  if (isFlexible(world, clinic, type)) return isOther(start, wish.start) || isOther(end, wish.end);
  if (isOther(departmentOf(registration)?.id, wish.departmentId)) return true;
  return orderNo && wish.orderNo ? orderNo !== wish.orderNo : isOther(timeOfDay, wish.timeOfDay);
}

const displayed: Partial<Record<RegistrationStatus, RegistrationStatusV2[]>> = {
  [RegistrationStatus.waitSign]: [RegistrationStatusV2.waitingSignIn, RegistrationStatusV2.waitingSignInContacted],
  [RegistrationStatus.signed]: [
    RegistrationStatusV2.signed,
    RegistrationStatusV2.waitingDiagnose,
    RegistrationStatusV2.diagnosing,
    RegistrationStatusV2.continueDiagnose,
  ],
  [RegistrationStatus.wait]: [
    RegistrationStatusV2.waitingDiagnose,
    RegistrationStatusV2.diagnosing,
    RegistrationStatusV2.continueDiagnose,
  ],
  [RegistrationStatus.visited]: [RegistrationStatusV2.diagnosed],
  [RegistrationStatus.expired]: [RegistrationStatusV2.expired],
  [RegistrationStatus.refunded]: [refunded, canceled],
};

const isIn = (status: RegistrationStatus, registration: RegistrationStatusV2): boolean =>
  displayed[status]?.includes(registration) ?? false;
