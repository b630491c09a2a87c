import { addDays, isSameDay, subHours } from "date-fns";
import {
  DoctorShiftsType,
  GENERATE_ORDER_NO_TIME_TYPE,
  RegistrationModeType,
  RegistrationsAppointmentServiceType,
  RegistrationTimeType,
} from "../../../src/registration/data/registration-codes";
import { HisType } from "../../../src/user-center/clinic-codes";
import { minutesOf, timeOf, timeOn, toDay } from "../../dates";
import { Properties } from "../clinic/properties";
import { exampleClinics, examplePeople } from "../people/example-people";
import { type Clinic, type Department, isDoctor, type Member, People } from "../people/people";
import type { World } from "../world";
import { exampleAbsences, exampleSchedules } from "./example-schedules";

/** A place for one patient. The numbers continue through all shifts of a day. */
export interface Place {
  orderNo: number;
  /** "HH:mm" */
  start: string;
  end: string;
  type: DoctorShiftsType;
}

/** A part of a doctor's working day. */
export interface Shift {
  doctor: Member;
  department: Department;
  timeOfDay: string;
  /** "HH:mm" */
  start: string;
  end: string;
  room: string | undefined;
  /** the doctor is away */
  isStopped: boolean;
  places: Place[];
}

interface Week {
  member: Member;
  department: Department;
  room?: string | undefined;
  weekdays?: number[] | undefined;
  hours: [timeOfDay: string, start: string, end: string][];
  minutes: number;
}

const wholeDay: Week["hours"] = [
  ["上午", "00:00", "12:00"],
  ["下午", "12:00", "18:00"],
  ["晚上", "18:00", "24:00"],
];

export class Schedules {
  private readonly weeks: Week[];
  private readonly start: Date;
  private readonly absences = new Set<string>();

  constructor(private readonly world: World) {
    const people = world.store(People);
    this.start = world.now();
    this.weeks = exampleSchedules.map(({ person, clinic, department: name, ...times }) => {
      const member = people.member(examplePeople[person].id, exampleClinics[clinic].clinicId)!;
      return { member, department: member.departments.find((one) => one.name === name)!, ...times };
    });
    for (const { person, clinic, inDays, timeOfDay } of exampleAbsences) {
      const member = people.member(examplePeople[person].id, exampleClinics[clinic].clinicId)!;
      this.absences.add(absenceKey(member, addDays(world.now(), inDays), timeOfDay));
    }
  }

  /** A doctor's shifts on a day, in one department or in all. */
  of(doctor: Member, day: Date, departmentId?: string): Shift[] {
    const shifts: Shift[] = [];
    let orderNo = 0;
    for (const { department, room, hours, minutes } of this.workOn(doctor, day)) {
      for (const [timeOfDay, start, end] of hours) {
        const places: Place[] = [];
        for (let at = minutesOf(start)!; at + minutes <= minutesOf(end)!; at += minutes) {
          orderNo++;
          places.push({ orderNo, start: timeOf(at), end: timeOf(at + minutes), type: this.typeOf(doctor, orderNo) });
        }
        const isStopped = this.absences.has(absenceKey(doctor, day, timeOfDay));
        shifts.push({ doctor, department, room, timeOfDay, start, end, isStopped, places });
      }
    }
    return shifts.filter(({ department }) => !departmentId || department.id === departmentId);
  }

  /** The doctor's working hours. On the day when the service starts, he also works at the time of the start. */
  private workOn(doctor: Member, day: Date): Week[] {
    const work = this.weeks.filter(
      ({ member, weekdays }) => member === doctor && (!weekdays || weekdays.includes(day.getDay())),
    );
    if (!work[0] || !isDoctor(doctor) || !isSameDay(day, this.start)) return work;
    const [before, now] = [timeOn(subHours(this.start, 1)), timeOn(this.start)];
    const isAtWork = work.some(({ hours }) => hours.some(([, start, end]) => start <= before && now <= end));
    return isAtWork ? work : [{ ...work[0], hours: wholeDay }];
  }

  /** Every sixth place is reserved for members, every fourth for patients without an appointment. */
  private typeOf({ clinic }: Member, orderNo: number): DoctorShiftsType {
    const { enableLeaveForMember, enableLeaveForPC } = appointmentSettings(this.world, clinic.clinicId);
    if (enableLeaveForMember && orderNo % 6 === 0) return DoctorShiftsType.forMember;
    return enableLeaveForPC && orderNo % 4 === 0 ? DoctorShiftsType.forPatient : DoctorShiftsType.normal;
  }
}

const absenceKey = ({ employee, clinic }: Member, day: Date, timeOfDay: string) =>
  [employee.id, clinic.clinicId, toDay(day), timeOfDay].join("/");

/** The settings of clinics with the upgraded registration, as in `default-properties`. */
export interface RegistrationSettings {
  modeType: number;
  fixedOrderDisplayServiceType: number;
  generateOrderNoTime: number;
  isOpenReserveProduct: number;
  isEnableNoneScheduleRegistration: number;
  isOpenContinueDiagnoseWithoutReg: number;
}

/** The settings of clinics that register by order numbers. Both kinds of clinic can reserve places. */
export interface AppointmentSettings {
  serviceType: number;
  enableLeaveForMember: number;
  enableLeaveForPC: number;
}

export const registrationSettings = (world: World, clinicId: string) =>
  world.store(Properties).read("clinic", clinicId, "registrationConfig") as RegistrationSettings;

export const appointmentSettings = (world: World, clinicId: string) =>
  world.store(Properties).read("clinic", clinicId, "appointmentConfig") as AppointmentSettings;

/** The rules for registrations in a clinic, from the settings that apply there. */
export function bookingRules(world: World, { clinicId, chainId, hisType }: Clinic) {
  const isUpgraded =
    hisType === HisType.dentistry || !!world.store(Properties).read("chain", chainId, "chainBasic.isEnableRegUpgrade");
  const { serviceType } = appointmentSettings(world, clinicId);
  const settings = registrationSettings(world, clinicId);
  const isFlexible = isUpgraded && settings.modeType === RegistrationModeType.flexibleMode;
  const isAccurate = isUpgraded
    ? settings.fixedOrderDisplayServiceType === RegistrationTimeType.ACCURATE
    : serviceType === RegistrationsAppointmentServiceType.accurate;
  const isSignIn = settings.generateOrderNoTime === GENERATE_ORDER_NO_TIME_TYPE.SIGN_IN;
  return {
    isFlexible,
    isAccurate,
    isNumberedAtSignIn: isUpgraded && !isFlexible && !isAccurate && isSignIn,
    /** whether patients can also see doctors without a schedule */
    isOpen: !isUpgraded || !!settings.isEnableNoneScheduleRegistration,
  };
}
