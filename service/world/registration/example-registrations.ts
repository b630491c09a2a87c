/*
 * Fills the world with example registrations from two sources: the consultations that already
 * exist, and the fixed lists of appointments and therapies below. Both kinds are built as complete
 * `Registration` objects, whose times come from the doctor's schedule where a place matches, and
 * are handed to `Registrations`. Fees are charged afterwards through its bills, and some are paid
 * at once. Dates are counted from the world's clock, so the examples stay around today whenever
 * the service starts. Consultations, people, patients and schedules are looked up in the world's
 * stores on the way.
 */
import { addDays, startOfDay, subHours } from "date-fns";
import { PayMethod } from "../../../src/charge/data/charge-codes";
import {
  PatientRegAuditStatus,
  RegistrationCategory,
  RegistrationRevisitStatus,
  RegistrationStatusV2,
  RegistrationType,
} from "../../../src/registration/data/registration-codes";
import { timeOn, toDay } from "../../dates";
import type { Json } from "../../http";
import { newId } from "../../ids";
import { Payments } from "../charge/charge-payments";
import { needPay } from "../charge/charge-sheets";
import { type Consultation, Consultations } from "../consultation/consultations";
import { examplePatients, type PatientKey } from "../patients/example-patients";
import { PatientOrders } from "../patients/patient-orders";
import { Patients } from "../patients/patients";
import { type ClinicKey, exampleClinics, examplePeople, type PersonKey } from "../people/example-people";
import { type Employee, type Member, People } from "../people/people";
import type { World } from "../world";
import { partOfDay } from "./free-places";
import { registrationProducts } from "./registration-products";
import type { Registration, Registrations } from "./registrations";
import { type Place, Schedules } from "./schedules";

/**
 * An appointment in short form. The keys point to the example patients, people and clinics, and
 * `appointmentOf` turns them into real records. The doctor has to be a member of the named clinic,
 * because the lookup there isn't checked.
 */
interface ExampleAppointment {
  patient: PatientKey;
  doctor: PersonKey;
  clinic: ClinicKey;
  /**
   * Calendar days from today: 0 is today, -1 yesterday.
   */
  inDays: number;
  /** "HH:mm", at the beginning of a place */
  start: string;
  /**
   * Replaces the end of the place, for bookings that are longer than one place or have none.
   */
  end?: string;
  /**
   * Without a state, the appointment is booked and its fee is still open.
   */
  state?: "paid" | "contacted" | "cancelled" | "asked for" | "signed in";
  /** The original time of a moved appointment. */
  movedFrom?: string;
  /** the colleague who referred the patient */
  referredBy?: PersonKey;
  /**
   * Copied into the registration's details, where the referral and the products are set afterwards
   * and win over members of the same name.
   */
  details?: Json;
}

const appointments: ExampleAppointment[] = [
  { patient: "elder", doctor: "doctor", clinic: "riverside", inDays: -1, start: "10:00" },
  { patient: "asthmatic", doctor: "doctor", clinic: "riverside", inDays: 0, start: "14:30", state: "cancelled" },
  {
    patient: "visitor",
    doctor: "doctor",
    clinic: "riverside",
    inDays: 0,
    start: "16:00",
    state: "paid",
    details: { visitSourceRemark: "复诊" },
  },
  {
    patient: "baby",
    doctor: "doctor",
    clinic: "riverside",
    inDays: 0,
    start: "16:45",
    state: "contacted",
    details: { visitSourceRemark: "需要家属陪同，【不可插约】" },
  },
  { patient: "member", doctor: "doctor", clinic: "riverside", inDays: 1, start: "08:45", state: "paid" },
  {
    patient: "hypertensive",
    doctor: "doctor",
    clinic: "riverside",
    inDays: 2,
    start: "09:30",
    state: "paid",
    referredBy: "travellingDoctor",
  },
  { patient: "elder", doctor: "doctor", clinic: "riverside", inDays: 1, start: "09:00", state: "asked for" },
  {
    patient: "namesake",
    doctor: "travellingDoctor",
    clinic: "riverside",
    inDays: 2,
    start: "14:00",
    end: "14:30",
    state: "asked for",
  },
  {
    patient: "single",
    doctor: "owner",
    clinic: "single",
    inDays: 3,
    start: "09:00",
    state: "paid",
    movedFrom: "10:30",
  },
  {
    patient: "dental",
    doctor: "dentist",
    clinic: "dental",
    inDays: 0,
    start: "15:30",
    end: "16:30",
    state: "paid",
    details: { visitSourceRemark: "麻药过敏，请核对" },
  },
  { patient: "dentalChild", doctor: "dentalConsultant", clinic: "dental", inDays: 1, start: "10:00", end: "10:30" },
];

/**
 * Shared by the therapies at this clinic. `as const` keeps the literal types, which `PersonKey`
 * and `ClinicKey` require.
 */
const therapist = { doctor: "therapist", clinic: "riverside" } as const;
/**
 * These are added without a fee, so the state "paid" would have no effect here.
 */
const therapies: ExampleAppointment[] = [
  { ...therapist, patient: "worker", inDays: 0, start: "08:30", end: "09:30", state: "signed in" },
  {
    ...therapist,
    patient: "elder",
    inDays: 0,
    start: "10:00",
    end: "11:00",
    movedFrom: "09:30",
    details: { visitSourceRemark: "首次理疗，自带毛巾" },
  },
  { ...therapist, patient: "hypertensive", inDays: 0, start: "14:00", end: "14:30", state: "cancelled" },
  { ...therapist, patient: "member", inDays: 0, start: "15:00", end: "16:30" },
  { ...therapist, patient: "worker", inDays: 1, start: "08:30", end: "09:30" },
  { ...therapist, patient: "allergic", inDays: 2, start: "16:00", end: "17:00" },
  { doctor: "visitingTherapist", clinic: "single", patient: "single", inDays: 1, start: "09:00", end: "09:30" },
  {
    doctor: "visitingTherapist",
    clinic: "dental",
    patient: "dental",
    inDays: 0,
    start: "16:30",
    end: "17:00",
    details: { visitSourceRemark: "颞下颌关节理疗" },
  },
];

/** The only waiting patient who has already paid the fee. */
const paidAtDesk: PatientKey = "pregnant";

/** Creates registrations for all patients in today's queues, and some appointments. */
export function openExampleRegistrations(world: World, registrations: Registrations): void {
  for (const consultation of world.store(Consultations).registered) {
    const registration = registrationOf(world, consultation);
    registrations.add(registration);
    // the fees of ended visits are on the visits' bills
    if (consultation.diagnosed) continue;
    charge(world, registrations, registration, consultation.order?.patient.id === examplePatients[paidAtDesk].id);
  }
  for (const example of appointments) {
    const registration = appointmentOf(world, example);
    registrations.add(registration);
    // Cancelled appointments and those that still wait for approval owe nothing, so no bill is
    // opened for them.
    if (!registration.withdrawn && !registration.request)
      charge(world, registrations, registration, example.state === "paid");
  }
  for (const example of therapies)
    registrations.add(appointmentOf(world, example, RegistrationType.therapyAppointment));
}

/**
 * Opens the bill with an empty wish, which means the regular fee, and pays it in full if asked.
 */
function charge(world: World, { bills }: Registrations, registration: Registration, isPaid: boolean): void {
  const cashier = cashierOf(world, registration);
  bills.charge(registration, {}, cashier);
  // Can only be read after charging, which creates the sheet. It stays undefined when the fee
  // comes to 0, and then there is nothing to pay.
  const sheet = bills.sheetOf(registration);
  if (!isPaid || !sheet) return;
  const combinedPayItems = [{ payMode: PayMethod.payWechat, amount: needPay(sheet) }];
  const payment = { combinedPayItems, dataSignature: sheet.signature };
  // The payment gets the time of the registration; otherwise it would seem to have been made when
  // the service started.
  world.store(Payments).pay(sheet, payment, cashier, { at: registration.created });
}

/**
 * The example cashier doesn't belong to every clinic, so the doctor steps in elsewhere. A
 * registration without a doctor would fail there.
 */
const cashierOf = (world: World, { clinic, doctor }: Registration): Employee =>
  (world.store(People).member(examplePeople.cashier.id, clinic.clinicId) ?? doctor!).employee;

/**
 * Rebuilds the registration that led to a consultation. It takes over the id and number from the
 * consultation's sheet, so that both sides refer to the same registration.
 */
function registrationOf(world: World, consultation: Consultation): Registration {
  const { clinic, order, doctor, created, sheet } = consultation;
  const { registrationSheetId: id, orderNo } = sheet.registration;
  // The order of the spreads matters: the part of the day is the fallback, and a place with the
  // same number overrides it. A patient who came at 13:10 and whose number isn't in the schedule
  // gets 下午 from 12:00 to 18:00.
  return {
    ...partOfDay(timeOn(created)),
    ...timeOfPlace(world, doctor!, created, (place) => place.orderNo === orderNo),
    id,
    clinic,
    order: order!,
    doctor,
    department: doctor!.departments[0],
    created,
    consultation,
    orderNo,
    type: RegistrationType.outpatientRegistration,
    day: startOfDay(created),
    isReserved: false,
    isAdditional: false,
    category: RegistrationCategory.ordinary,
    revisitStatus: sheet.revisitStatus,
    details: {},
    preDiagnosis: {},
    signedIn: created,
  };
}

function appointmentOf(
  world: World,
  example: ExampleAppointment,
  type = RegistrationType.outpatientRegistration,
): Registration {
  const { inDays, start, end, state, movedFrom, referredBy, details = {} } = example;
  const { clinicId, chainId } = exampleClinics[example.clinic];
  const doctor = world.store(People).member(examplePeople[example.doctor].id, clinicId)!;
  const { clinic } = doctor;
  const patient = world.store(Patients).find(chainId, examplePatients[example.patient].id)!;
  // Spreads the booking times a little: an appointment in 2 days was made 22 hours ago, one for
  // today 20 hours ago.
  const created = subHours(world.now(), 20 + Math.abs(inDays));
  const day = startOfDay(addDays(world.now(), inDays));
  // Stays undefined without a referral, and `referralSource` then does too.
  const sender = referredBy && world.store(People).member(examplePeople[referredBy].id, clinicId);
  const referralSource = sender && {
    doctorId: sender.employee.id,
    doctorName: sender.employee.name,
    referralTime: created,
    departmentId: sender.departments[0]?.id,
    departmentName: sender.departments[0]?.name,
  };
  // A patient with any earlier consultation counts as a returning one, which also decides the
  // regular fee.
  const isKnown = world.store(Consultations).historyOf(patient).length > 0;
  // Later spreads win: first the whole part of the day, then the matching place, then the
  // example's own times if it names an end. The dental visit at 15:30 thus lasts until 16:30,
  // however long the place is, and keeps the place's number. With neither a place nor an end,
  // 10:00 would become 00:00 to 12:00 without a number. The last spreads add a member only for its
  // own state; "paid" leaves no trace here, because the caller handles it.
  return {
    ...partOfDay(start),
    orderNo: undefined,
    ...timeOfPlace(world, doctor, day, (place) => place.start === start),
    ...(end && { start, end }),
    id: newId(),
    type,
    clinic,
    created,
    doctor,
    department: doctor.departments[0],
    day,
    order: world.store(PatientOrders).open(clinic, patient, created),
    isReserved: true,
    isAdditional: false,
    category: RegistrationCategory.ordinary,
    revisitStatus: isKnown ? RegistrationRevisitStatus.again : RegistrationRevisitStatus.first,
    details: { ...details, referralSource, registrationProducts: registrationProducts(clinic, type).slice(0, 1) },
    preDiagnosis: {},
    isContacted: state === "contacted",
    ...(movedFrom && { moved: { day, start: movedFrom } }),
    ...(state === "signed in" && { signedIn: new Date(`${toDay(day)}T${start}:00`) }),
    ...(state === "cancelled" && { withdrawn: RegistrationStatusV2.canceled }),
    ...(state === "asked for" && { request: PatientRegAuditStatus.pending }),
  };
}

/** The time of the first matching place; empty if the doctor doesn't work on that day. */
function timeOfPlace(world: World, doctor: Member, day: Date, isWanted: (place: Place) => boolean) {
  // Shifts are searched in the order of the schedule, and the first match ends the search.
  for (const { timeOfDay, places } of world.store(Schedules).of(doctor, day)) {
    const place = places.find(isWanted);
    if (place) return { timeOfDay, start: place.start, end: place.end, orderNo: place.orderNo };
  }
  // Spreading an empty object overwrites nothing, so callers keep their fallback.
  return {};
}
