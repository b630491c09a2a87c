/*
 * Works out what a visit to a given doctor would look like, before anything is booked. Settings,
 * shifts, the patient's history and the fee rules are requested together; the fee is then derived
 * from history and rules, the time from shifts and settings. The order number is asked for last,
 * because the request carries that time. A failed request turns into undefined, and the steps
 * after it fall back: first visit, ordinary category, no fee, the next quarter of an hour.
 */
import { TimeUtils } from "@/common-base-module/time-utils";
import type { ClinicDoctorInfo } from "@/data/employee";
import { AppointmentSettingsAgent } from "@/data/settings/appointment-settings-agent";
import type { DentistryConfig } from "@/data/settings/dentistry-config";
import { type AvailableOrderNo, availableOrderNos } from "@/registration/data/order-numbers";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import {
  DEFAULT_DOCTOR_ID,
  RegistrationCategory,
  RegistrationRevisitStatus,
} from "@/registration/data/registration-codes";
import { RegistrationFormItem } from "@/registration/data/registration-records";
import { type GetDoctorOrderNoRsp, GetOutpatientRevisitStatusRsp } from "@/registration/data/registration-replies";
import type { RegistrationDesignatedTimeScheduleInterval as Interval } from "@/registration/data/schedule-records";
import { ownFeeRules } from "@/registration/data/sheet-fee";
import { getReserveTime, handleRegistrationTimeOfDay, type ReserveTime } from "./reserve-time";
import { visitFee } from "./visit-fee";

/** The visit for which a doctor is looked for. */
export interface VisitOptions {
  /** missing until a patient has been chosen */
  patientId?: string | undefined;
  /** the doctor for whom the patient is waiting now */
  doctorInfo?: ClinicDoctorInfo | undefined;
  /** the front desk's booking, if there is one */
  booking?: RegistrationFormItem | undefined;
}

/** A doctor, and the fee, time and number of a visit today. Details that couldn't be loaded are missing. */
export interface DentistryDoctorInfo {
  doctorInfo: ClinicDoctorInfo;
  pay: { fee: number } | undefined;
  reserveTime: ReserveTime;
  revisitStatus: RegistrationRevisitStatus;
  reserveDate: Date;
  /** also missing if the patient keeps the doctor, and so the number */
  orderNoAndTime: Pick<GetDoctorOrderNoRsp, "orderNo" | "timeOfDay" | "reserveTime" | "isAdditional"> | undefined;
}

/**
 * The same doctor in another department counts as another doctor, because both ids must match.
 */
export const isCurrentCrm = ({ doctorInfo: current }: VisitOptions, doctor: ClinicDoctorInfo): boolean =>
  doctor.doctorId === current?.doctorId && doctor.departmentId === current?.departmentId;

/** Loads what a visit to this doctor would be. It never fails: details that can't be loaded are left out. */
export async function changeDoctor(options: VisitOptions, doctorInfo: ClinicDoctorInfo): Promise<DentistryDoctorInfo> {
  const { doctorId = DEFAULT_DOCTOR_ID, departmentId = "" } = doctorInfo;
  const { reserveDate = new Date(), registrationCategory } = options.booking ?? {};
  const [config, shifts, history, categories] = await Promise.all([
    AppointmentSettingsAgent.queryDentistryRegistrationConfig().catchIgnore(),
    fetchDoctorShifts(doctorInfo, reserveDate),
    changeVisitStatus(options.patientId, doctorId),
    RegistrationAgent.getRegistrationDoctorEnableCategories({ doctorId, departmentId }).catchIgnore(),
  ]);
  const { revisitStatus = RegistrationRevisitStatus.first } = history;
  // The booking's category is kept if this doctor has a rule for it; otherwise the visit is priced
  // as ordinary.
  const offered = ownFeeRules(categories, { doctorId, departmentId }).map((fee) => fee.registrationCategory);
  const category = offered.includes(registrationCategory) ? registrationCategory : RegistrationCategory.ordinary;
  const priced = { doctorId, departmentId, revisitStatus, registrationCategory: category, day: reserveDate, history };
  const fee = await visitFee(priced, categories);
  // Compares with undefined so that a free visit keeps its fee of 0.
  const pay = fee === undefined ? undefined : { fee };

  const intervals = shifts?.getScheduleIntervals()?.filter(({ isStopDiagnose }) => !isStopDiagnose) ?? [];
  const places = freePlaces(intervals, config);
  // In flexible mode freePlaces is empty, so a shift that hasn't begun sets the time. An empty
  // list makes getReserveTime start as soon as possible.
  const times = config?.isFlexibleMode ? laterStart(intervals) : places.map(({ start }) => start);
  // A length of 0 has to become undefined, or the default of 30 minutes wouldn't apply and the
  // visit would end when it starts.
  const reserveTime = getReserveTime(times, shifts?.categoryScheduleIntervals?.[0]?.serviceMinMinutes || undefined);
  const visit = { doctorInfo, pay, reserveTime, revisitStatus, reserveDate, orderNoAndTime: undefined };
  if (isCurrentCrm(options, doctorInfo)) return visit;
  // Hands over the place whose start became the reserve time, so that number and time fit
  // together.
  return { ...visit, orderNoAndTime: await orderNoOf(visit, places[0]) };
}

async function fetchDoctorShifts({ doctorId = DEFAULT_DOCTOR_ID, departmentId }: ClinicDoctorInfo, workingDate: Date) {
  if (!departmentId) return undefined;
  const query = { doctorId, departmentId, workingDate, forNormalRegistration: 1 };
  return RegistrationAgent.getRegistrationDesignatedTime(query).catchIgnore();
}

async function changeVisitStatus(patientId: string | undefined, doctorId: string | undefined) {
  const reply =
    patientId &&
    doctorId &&
    (await RegistrationAgent.getOutpatientRevisitStatus({ patientId, doctorId }).catchIgnore());
  // Covers a missing patient as well as a failed request: the blank reply lets changeDoctor
  // destructure it and assume a first visit.
  return reply || new GetOutpatientRevisitStatusRsp();
}

function freePlaces(intervals: readonly Interval[], config: DentistryConfig | undefined): AvailableOrderNo[] {
  if (!config || config.isFlexibleMode) return [];
  const options = { isAccuratePart: true, isSignInGetOrderNo: config.isSignInGetOrderNo, isWalkIn: true };
  return intervals.flatMap((interval) => availableOrderNos(interval, options));
}

/** When the doctor's next shift begins. Empty while the doctor is at work and after the last shift. */
function laterStart(intervals: readonly Interval[]): string[] {
  // Clock strings with two-digit hours sort like times, so they are compared as text.
  const now = TimeUtils.formatDate(new Date(), "HH:mm")!;
  // Relies on shifts in order of time. At 12:40, with 08:00-12:00 and 13:30-17:30, the second is
  // found and 13:30 returned; at 14:00 it is found again but has begun, so the list is empty.
  const start = intervals.find(({ end = "" }) => end > now)?.start;
  return start && start > now ? [start] : [];
}

async function orderNoOf(visit: DentistryDoctorInfo, place: AvailableOrderNo | undefined) {
  const { doctorInfo, reserveDate, reserveTime } = visit;
  const { doctorId, departmentId } = doctorInfo;
  // Without a free place the part of the day is read from the clock, and is undefined once the
  // last range is over.
  const timeOfDay = place?.timeOfDay ?? handleRegistrationTimeOfDay();
  const wish = Object.assign(new RegistrationFormItem(), {
    doctorId,
    departmentId,
    reserveDate,
    reserveTime,
    timeOfDay,
  });
  const offer: GetDoctorOrderNoRsp | undefined = await RegistrationAgent.getDoctorOrderNo(wish, true).catchIgnore();
  return offer;
}
