/*
 * Shows when therapists can be booked and takes the appointments themselves. Schedules are worked
 * out from the store's shifts and free places for a therapist and a day, and the same free places
 * decide whether a new appointment is accepted. An appointment is an ordinary registration of the
 * therapy type, so it is stored with the others and only translated into the therapy form when
 * answered. Helpers at the end of the code do this translation and the checks on the chosen times.
 */
import { addDays } from "date-fns";
import {
  DEFAULT_DOCTOR_ID,
  RegistrationCategory,
  RegistrationRevisitStatus,
  RegistrationStatusV2,
  RegistrationType,
} from "../../../src/registration/data/registration-codes";
import { TherapyStatus } from "../../../src/registration/data/therapy-codes";
import { fromDay, toDay } from "../../dates";
import { area, body, found, type Json, ok, page, type ServiceContext, ServiceError } from "../../http";
import { type Member, People } from "../../world/people/people";
import { remarkTemplates } from "../../world/registration/registration-products";
import { type Registration, Registrations } from "../../world/registration/registrations";
import type { World } from "../../world/world";
import { namedPatient } from "../patients/patient-records";
import { daysIn, sees, weekdayOf } from "./registration-board";
import { RegistrationRecords } from "./registration-records";
import { RegistrationRequests } from "./registration-requests";
import { listedDays, longestService, shortestService } from "./registration-schedules";

const { therapyAppointment } = RegistrationType;

/** Therapists' schedules and their appointments. */
export function therapyAppointments(world: World) {
  const store = world.store(Registrations);
  const records = new RegistrationRecords(world, store);
  const requests = new RegistrationRequests(world);

  // Adds to the lookup in `requests` the condition that the member takes therapy appointments.
  // Someone who does not is reported as not found, just like an unknown id.
  const therapistIn = (c: ServiceContext, id: unknown): Member => {
    const member = requests.doctor(c, id);
    return found(member && sees(member, therapyAppointment) ? member : undefined, "理疗师不存在");
  };

  return area()
    .get("/nurse/therapy-schedules/doctors-week", (c) => {
      const { departmentId, start } = c.req.query();
      // The list starts at the given day, or today, and runs for `listedDays` days, that day
      // included.
      const first = fromDay(start) ?? world.now();
      const therapists = world
        .store(People)
        .staffOf(c.var.session.clinic.clinicId)
        .filter((one) => sees(one, therapyAppointment))
        .filter(({ departments }) => !departmentId || departments.some(({ id }) => id === departmentId));
      const days = Array.from({ length: listedDays }, (_, index) => addDays(first, index));
      // `workingDay` is undefined on a day off, and `?? []` makes `flatMap` drop it. Rows are
      // ordered by day first and by therapist within a day.
      return ok(c, { rows: days.flatMap((day) => therapists.flatMap((one) => workingDay(one, day) ?? [])) });
    })
    .get("/nurse/therapy-schedules/:doctorId/shifts/for-app", (c) => {
      const therapist = therapistIn(c, c.req.param("doctorId"));
      const days = daysIn(c, world.now()).flatMap((day) => workingDay(therapist, day) ?? []);
      return ok(c, {
        rows: days.map(({ doctorId, workingDate, canReserve, dayOfWeek, serviceMinMinutes, shiftCells }) => ({
          doctorId,
          workingDate,
          canReserve,
          dayOfWeek,
          serviceMinMinutes,
          shiftCells,
        })),
      });
    })
    .get("/nurse/therapy-schedules/:doctorId/shift-cells", (c) => {
      const day = fromDay(c.req.query("workingDate")) ?? world.now();
      // The default id stands for no particular therapist and must be handled before
      // `therapistIn`, which looks for a member with that id.
      if (c.req.param("doctorId") === DEFAULT_DOCTOR_ID) return ok(c, dayOfAnybody(c, day));
      const therapist = therapistIn(c, c.req.param("doctorId"));
      // On a day off the client still gets the therapist and the date, with `canReserve` 0 and no
      // cells.
      return ok(c, workingDay(therapist, day) ?? { ...nameOf(therapist), workingDate: toDay(day), canReserve: 0 });
    })

    .get("/nurse/remark-templates", (c) =>
      ok(c, { rows: remarkTemplates[therapyAppointment].map((content) => ({ content })) }),
    )

    .get("/nurse/therapy-registrations", (c) => {
      const { date, displayStatus } = c.req.query();
      const { doctor, keyword } = requests.filter(c);
      // The therapy status is derived from the registration status, so it is filtered here rather
      // than in the store. `filter` also yields a new array, which is why the later `reverse` may
      // work in place without disturbing the store's list.
      const matching = store
        .list(c.var.session.clinic, { type: therapyAppointment, doctor, keyword, firstDay: date, lastDay: date })
        .filter((one) => !displayStatus || statusOf(store.statusOf(one)) === Number(displayStatus));
      // without a chosen day, the next or latest appointments come first
      const { items, total, offset, limit } = page(c, date ? matching : matching.reverse());
      return ok(c, { offset, limit, totalCount: total, rows: items.map((one) => records.row(one)) });
    })
    .post("/nurse/therapy-registrations", async (c) => {
      const sent = await body(c);
      // The body may hold the appointment directly or wrapped in `therapyRegistration`. Which form
      // was sent also decides the form of the answer below.
      const json: Json = sent.therapyRegistration ?? sent;
      const { clinic, employee } = c.var.session;
      const doctor = therapistIn(c, json.doctorId);
      const day = fromDay(json.reserveDate);
      if (!day) throw new ServiceError(400, "请选择预约时间");
      // Checked against the places that are free now, before the patient is read and the
      // appointment opened, so a taken or broken time range books nothing.
      const time = timeOf(doctor, day, json.orderNos);
      const patient = namedPatient(world, clinic, json);
      if (!patient) throw new ServiceError(400, "请选择患者");
      // The first department is used; for a therapist without one, both the department and its id
      // stay undefined.
      const [department] = doctor.departments;
      const booking = {
        doctor,
        department,
        departmentId: department?.id,
        day,
        isReserved: true,
        ...time,
        category: RegistrationCategory.ordinary,
        revisitStatus: RegistrationRevisitStatus.first,
        details: { visitSourceRemark: json.remark },
        pay: undefined,
      };
      const booked = store.open(clinic, therapyAppointment, patient, booking, employee);
      // a client that sends `therapyRegistration` expects a registration as the answer
      return ok(c, sent.therapyRegistration ? records.detail(booked) : sheet(booked));
    })
    .get("/nurse/therapy-registrations/:id", (c) => {
      // The id may belong to a registration of another type, which is treated here as not found.
      const registration = requests.registration(c);
      return ok(c, sheet(found(registration.type === therapyAppointment ? registration : undefined, "预约单不存在")));
    });

  /** A day for patients without a chosen therapist: a cell is free if at least one therapist is. */
  function dayOfAnybody(c: ServiceContext, day: Date): Json {
    const staff = world.store(People).staffOf(c.var.session.clinic.clinicId);
    const days = staff.filter((one) => sees(one, therapyAppointment)).flatMap((one) => workingDay(one, day) ?? []);
    const cells = new Map<string, Json>();
    // Cells of different therapists are merged by start time. The first cell for a time is kept
    // until a free one replaces it, and a taken one never replaces a free one: with 09:00 taken
    // for one therapist and free for another, 09:00 is shown as free in either order.
    for (const cell of days.flatMap(({ shiftCells }) => shiftCells as Json[]))
      if (cell.isAvailable || !cells.has(cell.reserveStart)) cells.set(cell.reserveStart, cell);
    // Start times are compared as text, which gives the order of the day as long as hours have two
    // digits: "09:00" comes before "10:30". Sorting is needed because the map keeps the order in
    // which therapists contributed their times.
    const shiftCells = [...cells.values()].sort((one, other) => (one.reserveStart < other.reserveStart ? -1 : 1));
    const canReserve = shiftCells.some(({ isAvailable }) => isAvailable) ? 1 : 0;
    return { workingDate: toDay(day), dayOfWeek: weekdayOf(day), canReserve, shiftCells };
  }

  /** A therapist's day; undefined on a day off. */
  function workingDay(therapist: Member, day: Date): Json | undefined {
    // `free` is asked with the very place objects found in `shifts`, so the two must come from the
    // same `dayOf` call. No shifts means a day off; shifts without free places still give a day,
    // with `canReserve` 0.
    const { shifts, free } = store.dayOf(therapist, day);
    if (shifts.length === 0) return undefined;
    return {
      ...nameOf(therapist),
      workingDate: toDay(day),
      dayOfWeek: weekdayOf(day),
      canReserve: free.size > 0 ? 1 : 0,
      restCountToday: free.size,
      serviceMinMinutes: shortestService,
      serviceMaxMinutes: longestService,
      shiftCells: shifts.flatMap(({ timeOfDay, places }) =>
        places.map((place) => ({
          isAvailable: free.has(place) ? 1 : 0,
          reserveStart: place.start,
          reserveEnd: place.end,
          restOrderNos: free.has(place) ? [place.orderNo] : [],
          timeOfDay,
        })),
      ),
    };
  }

  /** The time from the first to the last of the chosen places, which must be free and consecutive. */
  function timeOf(therapist: Member, day: Date, orderNos: unknown): { start: string; end: string } {
    // The set removes repeated numbers, so naming a place twice does not upset the comparison of
    // counts below. Anything but an array is treated as no choice at all.
    const numbers = new Set(Array.isArray(orderNos) ? orderNos.map((one) => one?.orderNo) : []);
    if (numbers.size === 0) throw new ServiceError(400, "请选择预约时间");
    // Only free places are searched, so a number that is taken or does not exist leaves fewer
    // places than numbers and is refused.
    const places = [...store.dayOf(therapist, day).free.keys()].filter(({ orderNo }) => numbers.has(orderNo));
    if (places.length < numbers.size) throw new ServiceError(400, "该时间已被预约，请重新选择");
    // Each place must start exactly when the previous one ends, in the order in which `free` lists
    // them. 09:00–09:30 and 09:30–10:00 pass and become 09:00–10:00 as a whole; 09:00–09:30 and
    // 10:00–10:30 are refused.
    if (places.some(({ start }, index) => index > 0 && start !== places[index - 1]!.end))
      throw new ServiceError(400, "预约时间应连续");
    return { start: places[0]!.start, end: places.at(-1)!.end };
  }

  function sheet(registration: Registration): Json {
    // The registration line is renamed to `therapyRegistration` and extended with the therapy
    // names of some of its fields. `orderNos` has a single entry spanning the whole reserved time,
    // even if several places were chosen.
    const { registrationFormItem: line, ...row } = records.row(registration);
    const { orderNo, timeOfDay, reserveStart, reserveEnd, oldReserveInfo: old } = line;
    return {
      ...row,
      therapyRegistration: {
        ...line,
        orderNos: [{ orderNo, timeOfDay, reserveStart, reserveEnd }],
        status: statusOf(line.statusV2),
        remark: line.visitSourceRemark,
        oldSimpleInfo: old,
      },
    };
  }
}

const nameOf = ({ employee }: Member) => ({ doctorId: employee.id, doctorName: employee.name });

/**
 * Several registration states fall together into one therapy state. Whatever is neither withdrawn,
 * signed nor waiting for sign-in ends up as reserved.
 */
function statusOf(status: RegistrationStatusV2): TherapyStatus {
  const { waitingSignIn, waitingSignInContacted, signed, refunded, canceled } = RegistrationStatusV2;
  if (status === refunded || status === canceled) return TherapyStatus.canceled;
  if (status === signed) return TherapyStatus.signed;
  const isToCome = status === waitingSignIn || status === waitingSignInContacted;
  return isToCome ? TherapyStatus.waitingSignIn : TherapyStatus.reserved;
}
