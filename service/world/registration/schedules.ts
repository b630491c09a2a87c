import { addDays } from "date-fns";
import { DoctorShiftsType } from "../../../src/registration/data/registration-codes";
import { minutesOf, timeOf, toDay } from "../../dates";
import { Properties } from "../clinic/properties";
import { exampleClinics, examplePeople } from "../people/example-people";
import { type Department, type Member, People } from "../people/people";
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

export class Schedules {
  private readonly weeks: Week[];
  private readonly absences = new Set<string>();

  constructor(private readonly world: World) {
    const people = world.store(People);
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
    for (const { member, department, room, weekdays, hours, minutes } of this.weeks) {
      if (member !== doctor || (weekdays && !weekdays.includes(day.getDay()))) continue;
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

  /** Each sixth place waits for a member, each fourth for somebody who comes without an appointment. */
  private typeOf({ clinic }: Member, orderNo: number): DoctorShiftsType {
    const { enableLeaveForMember, enableLeaveForPC } = registrationSettings(this.world, clinic.clinicId);
    if (enableLeaveForMember && orderNo % 6 === 0) return DoctorShiftsType.forMember;
    return enableLeaveForPC && orderNo % 4 === 0 ? DoctorShiftsType.forPatient : DoctorShiftsType.normal;
  }
}

const absenceKey = ({ employee, clinic }: Member, day: Date, timeOfDay: string) =>
  [employee.id, clinic.clinicId, toDay(day), timeOfDay].join("/");

/** How a clinic registers patients, as `default-properties` has it. */
export interface RegistrationSettings {
  modeType: number;
  fixedOrderDisplayServiceType: number;
  generateOrderNoTime: number;
  isOpenReserveProduct: number;
  isEnableNoneScheduleRegistration: number;
  isOpenContinueDiagnoseWithoutReg: number;
  enableLeaveForMember: number;
  enableLeaveForPC: number;
}

export const registrationSettings = (world: World, clinicId: string) =>
  world.store(Properties).read("clinic", clinicId, "registrationConfig") as RegistrationSettings;
