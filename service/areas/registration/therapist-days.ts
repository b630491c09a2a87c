/*
 * Answers two nurse-facing queries for the therapy appointments of one day, along with totals for
 * today and the next two days. Both routes run through the same day query and differ only in the
 * function that turns a registration into a row. Withdrawn appointments are left out of the rows
 * and of the totals alike.
 */
import { addDays } from "date-fns";
import { TherapyRegistrationSignStatus, TherapyRegistrationStatus } from "../../../src/nurse-station/data/nurse-codes";
import { RegistrationType } from "../../../src/registration/data/registration-codes";
import { fromDay, toDay } from "../../dates";
import { area, found, type Json, ok, type ServiceContext } from "../../http";
import { Charges } from "../../world/charge/charges";
import { Executions } from "../../world/nurse/executions";
import { People } from "../../world/people/people";
import { type Registration, Registrations } from "../../world/registration/registrations";
import type { World } from "../../world/world";
import { RegistrationRecords } from "./registration-records";

/** The patients whom a therapist treats on a day, for nurses who create sheets. */
export function therapistDays(world: World) {
  const store = world.store(Registrations);
  const records = new RegistrationRecords(world, store);

  // `row` decides the shape of each entry; everything else in the answer is the same for both
  // routes.
  const dayOf = (c: ServiceContext, row: (registration: Registration) => Json) => {
    const { clinic } = c.var.session;
    const { doctorId, date } = c.req.query();
    // Without a `doctorId` the appointments of all therapists are taken; an id that is unknown in
    // this clinic is an error rather than an empty day.
    const doctor = doctorId ? found(world.store(People).member(doctorId, clinic.clinicId), "理疗师不存在") : undefined;
    // Lists a single day by using it as both bounds. The doctor filter is included, so the totals
    // too are those of the chosen therapist.
    const on = (day: Date) =>
      store
        .list(clinic, {
          type: RegistrationType.therapyAppointment,
          doctor,
          firstDay: toDay(day),
          lastDay: toDay(day),
        })
        .filter(({ withdrawn }) => !withdrawn);
    // The three totals stay tied to the current day even if another date is requested. With today
    // the 10th and `date` the 20th, `rows` and `totalCount` describe the 20th, the other totals
    // the 10th, 11th and 12th.
    const today = world.now();
    const rows = on(fromDay(date) ?? today);
    return ok(c, {
      today: toDay(today),
      todayTotalCount: on(today).length,
      tomorrowTotalCount: on(addDays(today, 1)).length,
      dayAfterTomorrowTotalCount: on(addDays(today, 2)).length,
      totalCount: rows.length,
      rows: rows.map(row),
    });
  };

  // An order number appears twice, as a list and as text padded to two digits: 7 becomes `[7]` and
  // "07", while 12 stays "12". Without a number the list is empty and the text undefined.
  const plainRow = (registration: Registration): Json => {
    const { id, clinic, order, doctor, orderNo, day, start, end, signedIn } = registration;
    // Execution is judged by the charge sheets of the whole order: one begun sheet is enough for
    // `isExecuted`, and an order without sheets counts as not executed.
    const sheets = world.store(Charges).ofOrder(order);
    return {
      id,
      chainId: clinic.chainId,
      clinicId: clinic.clinicId,
      patientId: order.patient.id,
      doctorId: doctor?.employee.id,
      doctorName: doctor?.employee.name,
      orderNos: orderNo === undefined ? [] : [orderNo],
      displayOrderNo: orderNo === undefined ? undefined : String(orderNo).padStart(2, "0"),
      reserveDate: toDay(day),
      reserveStart: start,
      reserveEnd: end,
      status: signedIn ? TherapyRegistrationStatus.signed : TherapyRegistrationStatus.waitSign,
      signInStatus: signedIn ? TherapyRegistrationSignStatus.signed : TherapyRegistrationSignStatus.waitSign,
      isExecuted: sheets.some((sheet) => world.store(Executions).isBegun(sheet)),
    };
  };

  return area()
    .get("/registrations/query/therapy-kan-ban/for-nurse", (c) =>
      dayOf(c, (one) => {
        const { id, patient, registrationFormItem, chargeSheetQueryExceptionType } = records.row(one);
        return { id, patient, registrationFormItem, chargeSheetQueryExceptionType };
      }),
    )
    .get("/nurse/therapy-registrations/kan-ban", (c) => dayOf(c, plainRow));
}
