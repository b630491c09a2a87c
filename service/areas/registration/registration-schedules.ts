import { addDays, endOfDay } from "date-fns";
import {
  DEFAULT_DOCTOR_ID,
  NO_DOCTOR_NAME,
  RegistrationReserveStatus,
  RegistrationType,
} from "../../../src/registration/data/registration-codes";
import { fromDay, minutesOf, timeOf, toDay } from "../../dates";
import { area, body, found, type Json, ok, type ServiceContext, ServiceError } from "../../http";
import { type Department, type Member, People } from "../../world/people/people";
import { feeRecords, feeRulesOf } from "../../world/registration/registration-fees";
import { Registrations } from "../../world/registration/registrations";
import {
  appointmentSettings,
  bookingRules,
  registrationSettings,
  Schedules,
  type Shift,
} from "../../world/registration/schedules";
import type { World } from "../../world/world";
import { daysIn, sees, weekdayOf } from "./registration-board";
import { RegistrationRecords } from "./registration-records";
import { RegistrationRequests } from "./registration-requests";

const { canAppointment, full, finishedDiagnosis, notScheduling } = RegistrationReserveStatus;
const dayStatusNames = {
  [canAppointment]: "可约",
  [full]: "约满",
  [finishedDiagnosis]: "已结诊",
  [notScheduling]: "未排班",
};

/** The number of days to list if a request names no end. */
export const listedDays = 7;
/** minutes */
export const shortestService = 30;
export const longestService = 240;

/** The times at which doctors and therapists can be booked. */
export function registrationSchedules(world: World) {
  const store = world.store(Registrations);
  const schedules = world.store(Schedules);
  const records = new RegistrationRecords(world, store);
  const requests = new RegistrationRequests(world);

  const staffOf = (c: ServiceContext, departmentId: string | undefined, type = requests.type(c)) =>
    world
      .store(People)
      .staffOf(c.var.session.clinic.clinicId)
      .filter((one) => sees(one, type) && one.departments.some(({ id }) => !departmentId || id === departmentId));

  const shiftsOf = (doctor: Member, days: readonly Date[], departmentId: string | undefined) =>
    days.flatMap((workingDate) => {
      const { shifts, free } = store.dayOf(doctor, workingDate, departmentId);
      if (shifts.length === 0) return [];
      return {
        workingDate: toDay(workingDate),
        dayOfWeek: weekdayOf(workingDate),
        canReserve: endOfDay(workingDate) > world.now() && !shifts.every(({ isStopped }) => isStopped) ? 1 : 0,
        restCountToday: free.size,
        scheduleIntervals: shifts.map((shift) => records.interval(shift, free)),
      };
    });
  const feesOf = (doctor: Member) => {
    const { regUnitPrice, revisitedRegUnitPrice } = feeRulesOf(doctor)[0]!;
    return { registrationFee: regUnitPrice, revisitedRegistrationFee: revisitedRegUnitPrice };
  };
  const nameOf = ({ employee }: Member) => ({ doctorId: employee.id, doctorName: employee.name });

  /** The status of a day for one doctor, or for several together. */
  const statusOf = (doctors: readonly Member[], departmentId: string | undefined, day: Date) => {
    const ownDays = doctors.map((doctor) => store.dayOf(doctor, day, departmentId));
    if (ownDays.every(({ shifts }) => shifts.length === 0)) return notScheduling;
    if (ownDays.some(({ free }) => free.size > 0)) return canAppointment;
    const isOver = ({ end }: Shift) => new Date(`${toDay(day)}T${end}:00`) <= world.now();
    return ownDays.every(({ shifts }) => shifts.every(isOver)) ? finishedDiagnosis : full;
  };

  return area()
    .get("/registrations/config", (c) => {
      if (c.req.query("registrationType") === undefined) throw new ServiceError(400, "缺少预约类型");
      return ok(c, registrationSettings(world, c.var.session.clinic.clinicId));
    })
    .get("/registrations/appointment", (c) => ok(c, appointmentSettings(world, c.var.session.clinic.clinicId)))
    .post("/registrations/orderno", async (c) => {
      const { registrationFormItem = {}, registrationType: type = RegistrationType.outpatientRegistration } =
        await body(c);
      const { clinic } = c.var.session;
      const wish = requests.wish(c, registrationFormItem);
      const { isAdditional, start, end, ...offer } = store.offer({ ...wish, clinic, type });
      const counts: Record<string, number> = {};
      for (const { timeOfDay } of store.takenOf(clinic, wish.doctor, wish.day, type))
        counts[timeOfDay] = (counts[timeOfDay] ?? 0) + 1;
      return ok(c, {
        ...offer,
        reserveDate: toDay(wish.day),
        reserveTime: records.shownTime({ ...wish, clinic, type, timeOfDay: offer.timeOfDay, start, end }),
        isReserved: wish.isReserved ? 1 : 0,
        isAdditional: isAdditional ? 1 : 0,
        today: toDay(world.now()),
        timeOfDayTotalCountMap: counts,
      });
    })

    .get("/registrations/departments/doctors", (c) => {
      const type = requests.type(c);
      const day = fromDay(c.req.query("date")) ?? world.now();
      const { clinicId } = c.var.session.clinic;
      const { isOpen } = bookingRules(world, c.var.session.clinic);
      const departments = world.store(People).departments.filter((one) => one.clinicId === clinicId);
      const rowOf = (doctor: Member, department: Department) => {
        const fees = feeRecords(doctor, department);
        const isScheduled = schedules.of(doctor, day, department.id).length > 0;
        const { namePy, namePyFirst } = doctor.employee;
        return {
          ...nameOf(doctor),
          namePy,
          namePyFirst,
          fee: fees[0]!.regUnitPrice,
          isScheduled: isScheduled ? 1 : 0,
          scheduledRegistrationCategories: isScheduled ? fees.map((one) => one.registrationCategory) : [],
          registrationCategoryPatientRegFees: feeRulesOf(doctor),
        };
      };
      const anybody = {
        doctorId: DEFAULT_DOCTOR_ID,
        doctorName: NO_DOCTOR_NAME,
        isScheduled: isOpen ? 1 : 0,
        fee: feeRulesOf(undefined)[0]!.regUnitPrice,
        scheduledRegistrationCategories: [0],
      };
      const rows = departments.map((department) => {
        const doctors = staffOf(c, department.id).map((doctor) => rowOf(doctor, department));
        return {
          departmentId: department.id,
          departmentName: department.name,
          doctors: [...(type === RegistrationType.outpatientRegistration ? [anybody] : []), ...doctors].map(
            (doctor, sort) => ({ ...doctor, sort }),
          ),
        };
      });
      return ok(c, {
        departments: rows.filter(({ doctors }) => doctors.some(({ doctorId }) => doctorId !== DEFAULT_DOCTOR_ID)),
      });
    })
    .get("/registrations/doctor/shifts", (c) => {
      const { departmentId, start } = c.req.query();
      const first = fromDay(start) ?? world.now();
      const days = Array.from({ length: listedDays }, (_, index) => addDays(first, index));
      const department = world.store(People).departments.find(({ id }) => id === departmentId);
      const rows = staffOf(c, departmentId)
        .map((doctor) => ({ ...nameOf(doctor), ...feesOf(doctor), shifts: shiftsOf(doctor, days, departmentId) }))
        .filter(({ shifts }) => shifts.length > 0);
      return ok(c, { departmentId, departmentName: department?.name, today: toDay(world.now()), rows });
    })
    .get("/registrations/doctor/shifts/:doctorId/for-app", (c) => {
      const doctor = found(requests.doctor(c, c.req.param("doctorId")), "医生不存在");
      const shifts = shiftsOf(doctor, daysIn(c, world.now()), c.req.query("departmentId"));
      return ok(c, { ...nameOf(doctor), ...feesOf(doctor), shifts });
    })
    .get("/registrations/doctor/shifts/:doctorId", (c) => {
      const doctor = requests.doctor(c, c.req.param("doctorId"));
      const { departmentId, workingDate, registrationCategory = "0" } = c.req.query();
      const day = fromDay(workingDate) ?? world.now();
      const { shifts, free } = doctor ? store.dayOf(doctor, day, departmentId) : { shifts: [], free: new Map() };
      return ok(c, {
        categoryScheduleIntervals: [
          {
            registrationCategory: Number(registrationCategory),
            scheduleIntervals: shifts.map((shift) => records.interval(shift, free)),
            serviceMinMinutes: shortestService,
            serviceMaxMinutes: longestService,
          },
        ],
      });
    })
    .get("/registrations/doctor/schedule/status", (c) => {
      const { doctorId, departmentId, workingDate } = c.req.query();
      const day = fromDay(workingDate) ?? world.now();
      const doctors = staffOf(c, departmentId).filter(({ employee }) => !doctorId || employee.id === doctorId);
      return ok(c, {
        doctors: doctors.map((doctor) => {
          const { shifts, free } = store.dayOf(doctor, day, departmentId);
          const department = doctor.departments.find(({ id }) => id === departmentId) ?? doctor.departments[0];
          return {
            ...nameOf(doctor),
            departmentId: department?.id,
            departmentName: department?.name,
            canReserve: free.size > 0 ? 1 : 0,
            isDefault: 0,
            onSchedule: shifts.length > 0 ? 1 : 0,
            restCount: free.size,
            schedulePeriods: shifts.map(({ timeOfDay, start, end }) => ({ timeOfDay, start, end })),
          };
        }),
      });
    })

    .get("/registrations/query/doctor/:doctorId/department/daily-reserve-status", (c) => {
      const doctor = requests.doctor(c, c.req.param("doctorId"));
      const departmentId = c.req.query("departmentId");
      const doctors = doctor ? [doctor] : staffOf(c, departmentId);
      const rows = daysIn(c, world.now()).map((day) => {
        const status = statusOf(doctors, departmentId, day);
        return { date: toDay(day), dayOfWeek: weekdayOf(day), status, statusName: dayStatusNames[status] };
      });
      return ok(c, { rows });
    })
    .get("/registrations/query/doctor/:doctorId/department/local-time-count", (c) => {
      const doctor = requests.doctor(c, c.req.param("doctorId"));
      const { start, end, reserveDate } = c.req.query();
      const day = fromDay(reserveDate) ?? world.now();
      const taken = store.takenOf(c.var.session.clinic, doctor, day, requests.type(c));
      const stopped = doctor ? schedules.of(doctor, day).filter(({ isStopped }) => isStopped) : [];
      const rows: Json[] = [];
      for (let minute = minutesOf(start) ?? 0; minute < (minutesOf(end) ?? 24 * 60); minute += 15) {
        const localTime = timeOf(minute);
        const isAt = (one: { start: string; end: string }) => one.start <= localTime && localTime < one.end;
        const count = taken.filter(isAt).length;
        const isStopDiagnose = stopped.some(isAt);
        if (count || isStopDiagnose) rows.push({ localTime, count, isStopDiagnose });
      }
      return ok(c, { rows });
    })
    .get("/registrations/schedule/employee/service-min-minutes", (c) => ok(c, { serviceMinMinutes: shortestService }))
    .get("/registrations/query/clinic/exist-available", (c) => {
      const days = Array.from({ length: listedDays }, (_, index) => addDays(world.now(), index));
      const isOpen = staffOf(c, undefined).some((doctor) => days.some((day) => schedules.of(doctor, day).length > 0));
      return ok(c, { isYes: isOpen ? 1 : 0 });
    });
}
