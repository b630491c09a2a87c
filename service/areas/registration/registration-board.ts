/*
 * Answers three queries about registrations: the doctors of a day with their counts, the same for
 * therapists, and a board of several days. Each collects the registrations of its days, finds the
 * doctors to show and then assigns registrations to them by comparing member objects. The board
 * goes down from days to doctors to parts of the day, whose cells are places in the schedule;
 * clinics with flexible times get a plain list instead. Nothing is stored here.
 */
import { addDays, differenceInCalendarDays, isSameDay } from "date-fns";
import {
  DEFAULT_DOCTOR_ID,
  PatientRegAuditStatus,
  RegistrationType,
} from "../../../src/registration/data/registration-codes";
import { ModuleRolesId } from "../../../src/user-center/clinic-codes";
import { fromDay, toDay } from "../../dates";
import { area, type Json, ok, type ServiceContext, ServiceError } from "../../http";
import { type Clinic, isDoctor, type Member, People } from "../../world/people/people";
import { isFlexible } from "../../world/registration/free-places";
import { doctorOf, type Registration, Registrations } from "../../world/registration/registrations";
import { Schedules } from "../../world/registration/schedules";
import type { World } from "../../world/world";
import { nameOfAnybody, RegistrationRecords } from "./registration-records";
import { RegistrationRequests } from "./registration-requests";

/**
 * Begins with Sunday because `getDay` gives 0 for it.
 */
const weekdays = ["周日", "周一", "周二", "周三", "周四", "周五", "周六"];
export const weekdayOf = (day: Date) => weekdays[day.getDay()]!;

/** Whether patients can book this employee for that type of registration. */
export const sees = (member: Member, type: RegistrationType): boolean =>
  type === RegistrationType.outpatientRegistration
    ? isDoctor(member)
    : member.roles.includes(ModuleRolesId.ROLE_PHYSIOTHERAPIST_ID);

/**
 * Strips two counts that the doctors' list doesn't send.
 */
const ofDoctors = ({ notRefundedCount, hadSignInCount, ...counts }: ReturnType<Registrations["countsOf"]>) => counts;

/** The board that shows the doctors side by side. */
export function registrationBoard(world: World) {
  const store = world.store(Registrations);
  const records = new RegistrationRecords(world, store);
  const requests = new RegistrationRequests(world);
  const schedules = world.store(Schedules);

  // The same day is both the first and the last, so the range covers just that day.
  const on = (clinic: Clinic, type: RegistrationType, day: Date) =>
    store.list(clinic, { type, firstDay: toDay(day), lastDay: toDay(day) });

  /** The doctors who work on a day or have registrations. Undefined stands for patients without a chosen doctor. */
  const doctorsOn = (clinic: Clinic, type: RegistrationType, day: Date, taken: Registration[]) => {
    const staff = world.store(People).staffOf(clinic.clinicId);
    const present = staff.filter((one) => sees(one, type) && schedules.of(one, day).length > 0);
    // Those on duty come first, then doctors who merely have registrations. The set compares by
    // identity and holds undefined at most once, so all patients without a chosen doctor share one
    // row.
    return [...new Set([...present, ...taken.map(doctorOf)])];
  };
  const named = (doctor: Member | undefined, type: RegistrationType) => ({
    id: doctor?.employee.id ?? DEFAULT_DOCTOR_ID,
    name: doctor?.employee.name ?? nameOfAnybody(type),
  });

  const nextDays = (clinic: Clinic, type: RegistrationType) => {
    // Counted from the current day, whatever date the client asked for.
    const [todayTotalCount, tomorrowTotalCount, dayAfterTomorrowTotalCount] = [0, 1, 2].map(
      (inDays) => on(clinic, type, addDays(world.now(), inDays)).length,
    );
    return { today: toDay(world.now()), todayTotalCount, tomorrowTotalCount, dayAfterTomorrowTotalCount };
  };

  const doctorList = (c: ServiceContext, type: RegistrationType) => {
    const { clinic } = c.var.session;
    const day = fromDay(c.req.query("date")) ?? world.now();
    const all = on(clinic, type, day);
    const rows = doctorsOn(clinic, type, day, all).map((doctor) => {
      const { id, name } = named(doctor, type);
      // Patients without a chosen doctor have no schedule, so their row has no free places.
      const restCount = doctor ? store.dayOf(doctor, day).free.size : 0;
      const counts = ofDoctors(store.countsOf(all.filter((one) => doctorOf(one) === doctor)));
      return { id, name, doctorId: id, doctorName: name, ...counts, restCount };
    });
    return ok(c, {
      rows,
      ...nextDays(clinic, type),
      ...ofDoctors(store.countsOf(all)),
      restCount: rows.reduce((sum, { restCount }) => sum + restCount, 0),
    });
  };

  return area()
    .get("/registrations/doctorlist", (c) => doctorList(c, requests.type(c)))
    .get("/nurse/therapy-doctors/registration-stat", (c) => {
      const { clinic } = c.var.session;
      const day = fromDay(c.req.query("date")) ?? world.now();
      const type = RegistrationType.therapyAppointment;
      const all = on(clinic, type, day);
      const countsOf = (registrations: Registration[]) => {
        // Picks three counts by name, for a therapist's row as well as for the whole day.
        const { reservedCount, waitingSignInCount, hadSignInCount } = store.countsOf(registrations);
        return { reservedCount, waitingSignInCount, hadSignInCount };
      };
      const rows = doctorsOn(clinic, type, day, all).map((therapist) => {
        const { id: doctorId, name: doctorName } = named(therapist, type);
        return { doctorId, doctorName, ...countsOf(all.filter((one) => doctorOf(one) === therapist)) };
      });
      return ok(c, { rows, ...nextDays(clinic, type), totalCount: all.length, ...countsOf(all) });
    })
    .get("/registrations/kan-ban", (c) => {
      const { clinic } = c.var.session;
      // The status is kept apart from the other filters because the totals of the board must not
      // depend on it.
      const { status, ...filter } = requests.filter(c);
      const type = requests.type(c);
      const days = daysIn(c, world.now());
      const range = { firstDay: toDay(days[0]!), lastDay: toDay(days.at(-1)!) };
      const all = store.list(clinic, { ...filter, ...range });
      // `all` feeds the totals and `shown` the columns. Without a status, withdrawn registrations
      // are hidden from the columns but still passed to the totals.
      const shown = status
        ? store.list(clinic, { ...filter, ...range, status })
        : all.filter(({ withdrawn }) => !withdrawn);
      const dailyViews = days.map((day) => {
        // The doctor filter has three cases: undefined shows everybody, null shows the column of
        // patients without a doctor, and a member shows that one. `?? undefined` turns null into
        // the value that `doctorsOn` uses for that column.
        const own = shown.filter((one) => isSameDay(one.day, day));
        const doctors = doctorsOn(clinic, type, day, own).filter(
          (one) => filter.doctor === undefined || one === (filter.doctor ?? undefined),
        );
        const shifts = doctors.flatMap((one) => (one ? schedules.of(one, day) : []));
        // Collected over all shown doctors and registrations of the day. If one works in the
        // morning and another in the afternoon, both columns get both parts. They stand in the
        // order in which they are first met.
        const parts = [...new Set([...shifts, ...own].map(({ timeOfDay }) => timeOfDay))];
        const dailyEmployeeList = doctors.map((doctor) => {
          const { id: employeeId, name: employeeName } = named(doctor, type);
          const registrations = own.filter((one) => doctorOf(one) === doctor);
          const column = { employeeId, employeeName, reserveDate: toDay(day) };
          // With flexible times there are no numbered places to fill, so the column gets the
          // shifts' times and a list of registrations. The local `schedules` hides the store of
          // that name within this block.
          if (isFlexible(world, clinic, type)) {
            const schedules = doctor ? store.dayOf(doctor, day).shifts.map(({ start, end }) => ({ start, end })) : [];
            return { ...column, schedules, registrationList: registrations.map((one) => records.row(one)) };
          }
          const scheduleDetails = parts.map((part) => partOf(doctor, day, part, registrations));
          // places of patients who are filtered out would look free, so only taken places are kept
          if (status)
            for (const part of scheduleDetails)
              part.cells = part.cells.filter((cell: Json) => cell.existedRegistration);
          return { ...column, scheduleDetails };
        });
        return { reserveDate: toDay(day), weekday: weekdayOf(day), dailyEmployeeList };
      });
      // These two counts are taken out so that they don't go into the reply; the total goes out
      // under another name.
      const { totalCount: reserveTotalCount, reservedCount, expiredCount, ...counts } = store.countsOf(all);
      return ok(c, { ...counts, reserveTotalCount, dailyViews });
    });

  /** A part of the day in a doctor's column. All columns have the same parts, so that they line up. */
  function partOf(doctor: Member | undefined, day: Date, timeOfDay: string, registrations: Registration[]): Json {
    const own = registrations.filter((one) => one.timeOfDay === timeOfDay);
    // Without a doctor there are no shifts and no places, so each registration ends up among those
    // beyond the schedule.
    const { shifts, free } = doctor ? store.dayOf(doctor, day) : { shifts: [], free: new Map() };
    const shift = shifts.find((one) => one.timeOfDay === timeOfDay);
    const taken = doctor ? store.takenOf(doctor.clinic, doctor, day, RegistrationType.outpatientRegistration) : [];
    // a patient who has asked for a place isn't listed yet, but nobody else can have it
    const askedFor = taken.filter((one) => one.request === PatientRegAuditStatus.pending).map(({ orderNo }) => orderNo);
    // Drops the places that pending requests hold, so they show neither as a cell nor in the
    // number of free places.
    const places = (shift?.places ?? []).filter(({ orderNo }) => !askedFor.includes(orderNo));
    const cells = places.map((place) =>
      records.cell(
        place,
        shift!,
        own.find(({ orderNo }) => orderNo === place.orderNo),
      ),
    );
    // Registrations whose number has no place in this shift would be lost otherwise. With places 1
    // to 3 and registrations 2 and 9, the cells are 1, 2 and 3, with 2 taken, followed by 9.
    const beyond = own.filter(({ orderNo }) => !places.some((place) => place.orderNo === orderNo));
    // A part in which the doctor doesn't work has no department and no times, but still appears.
    // Free places are looked up by the place object itself, not by its number.
    return {
      departmentId: shift?.department.id,
      departmentName: shift?.department.name,
      timeOfDay,
      start: shift?.start,
      end: shift?.end,
      cells: [...cells, ...beyond.map((one) => beyondSchedule(one))],
      notRefundedCount: own.length,
      restCount: places.filter((place) => free.has(place)).length,
      registrationCategory: 0,
    };
  }

  function beyondSchedule(registration: Registration): Json {
    // There is no place to take the times from, so they come from the registration.
    const { orderNo, timeOfDay, start, end } = registration;
    return { orderNo, orderNoType: 0, timeOfDay, start, end, existedRegistration: records.row(registration) };
  }
}

/** The days from `start` to `end`, at most 31. */
export function daysIn(c: ServiceContext, today: Date): Date[] {
  const first = fromDay(c.req.query("start")) ?? today;
  // Both ends count: from the 1st to the 7th is a difference of 6, so 7 days. Without an end it is
  // the first day alone.
  const count = differenceInCalendarDays(fromDay(c.req.query("end")) ?? first, first) + 1;
  // An end before the start gives a count below 1 and is refused, just like 32 days or more. So
  // the result has at least one day, which the board relies on for its range.
  if (count < 1 || count > 31) throw new ServiceError(400, "请选择一个月以内的日期");
  return Array.from({ length: count }, (_, index) => addDays(first, index));
}
