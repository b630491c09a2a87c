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

/** Room for one patient. Numbers run through the whole day of a doctor. */
export interface Place {
  orderNo: number;
  /** "HH:mm" */
  start: string;
  end: string;
  type: DoctorShiftsType;
}

/** A stretch of a doctor's day. */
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

  /** In the order of the day; in one department, or in all. */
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

  /** Whoever starts the service outside a doctor's hours finds him at work all the same. */
  private workOn(doctor: Member, day: Date): Week[] {
    const work = this.weeks.filter(
      ({ member, weekdays }) => member === doctor && (!weekdays || weekdays.includes(day.getDay())),
    );
    if (!work[0] || !isDoctor(doctor) || !isSameDay(day, this.start)) return work;
    const [before, now] = [timeOn(subHours(this.start, 1)), timeOn(this.start)];
    const isAtWork = work.some(({ hours }) => hours.some(([, start, end]) => start <= before && now <= end));
    return isAtWork ? work : [{ ...work[0], hours: wholeDay }];
  }

  /** Each sixth place waits for a member, each fourth for somebody who comes without an appointment. */
  private typeOf({ clinic }: Member, orderNo: number): DoctorShiftsType {
    const { enableLeaveForMember, enableLeaveForPC } = appointmentSettings(this.world, clinic.clinicId);
    if (enableLeaveForMember && orderNo % 6 === 0) return DoctorShiftsType.forMember;
    return enableLeaveForPC && orderNo % 4 === 0 ? DoctorShiftsType.forPatient : DoctorShiftsType.normal;
  }
}

const absenceKey = ({ employee, clinic }: Member, day: Date, timeOfDay: string) =>
  [employee.id, clinic.clinicId, toDay(day), timeOfDay].join("/");

/** How a clinic with the upgraded registration registers patients, as `default-properties` has it. */
export interface RegistrationSettings {
  modeType: number;
  fixedOrderDisplayServiceType: number;
  generateOrderNoTime: number;
  isOpenReserveProduct: number;
  isEnableNoneScheduleRegistration: number;
  isOpenContinueDiagnoseWithoutReg: number;
}

/** How one without it does, by order numbers. In both places are kept back. */
export interface AppointmentSettings {
  serviceType: number;
  enableLeaveForMember: number;
  enableLeaveForPC: number;
}

export const registrationSettings = (world: World, clinicId: string) =>
  world.store(Properties).read("clinic", clinicId, "registrationConfig") as RegistrationSettings;

export const appointmentSettings = (world: World, clinicId: string) =>
  world.store(Properties).read("clinic", clinicId, "appointmentConfig") as AppointmentSettings;

/** What holds for a clinic, by the settings of its own way of registering patients. */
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
    /** doctors see patients without a schedule, too */
    isOpen: !isUpgraded || !!settings.isEnableNoneScheduleRegistration,
  };
}
