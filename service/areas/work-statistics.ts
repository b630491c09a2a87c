/*
 * Answers three GET calls with figures computed anew from the world's stores: one doctor's
 * registrations by status, medicine handed out per dispenser, and treatments carried out per
 * product. Each handler gathers records from the clinics that `reportedClinics` yields for the
 * request, narrows them down by period and person, then counts and sums them. The first handler
 * reads the query itself and passes period and doctor to the registrations store, while the other
 * two filter with `isAsked` and `isOf`.
 */
import { operationTypeEnum } from "../../src/pharmacy/data/pharmacy-codes";
import { RegistrationStatusV2, RegistrationType } from "../../src/registration/data/registration-codes";
import { isWithin } from "../dates";
import { area, ok, type ServiceContext } from "../http";
import { total } from "../money";
import { Charges } from "../world/charges";
import { Dispensings } from "../world/dispensings";
import { groupedBy } from "../world/earnings";
import { Executions } from "../world/executions";
import type { Employee } from "../world/people";
import { People } from "../world/people";
import { type Registration, Registrations } from "../world/registrations";
import type { World } from "../world/world";
import { reportedClinics } from "./statistics";

/**
 * `within` compares these as numbers, so the order of the enum's values decides which range a
 * registration falls into.
 */
const { diagnosed, refunded, expired, canceled } = RegistrationStatusV2;

/** What the staff have done: patients seen, medicine handed out, treatments carried out. */
export function workStatistics(world: World) {
  const registrations = world.store(Registrations);
  const isAsked = (c: ServiceContext, date: Date) => isWithin(date, c.req.query("beginDate"), c.req.query("endDate"));
  // Without an employeeId in the query, everyone matches.
  const isOf = (c: ServiceContext, { id }: Employee) => !c.req.query("employeeId") || c.req.query("employeeId") === id;

  const visits = (c: ServiceContext) => {
    const { beginDate: firstDay, endDate: lastDay, doctorId = "" } = c.req.query();
    // The doctor is looked up in each clinic; a clinic where the lookup finds nobody adds no
    // registrations.
    const all = reportedClinics(world, c).flatMap((clinic) => {
      const doctor = world.store(People).member(doctorId, clinic.clinicId);
      const type = RegistrationType.outpatientRegistration;
      return doctor ? registrations.list(clinic, { type, firstDay, lastDay, doctor }) : [];
    });
    // A registration without a bill line adds 0, because `total` reads undefined as 0.
    const fee = (some: Registration[]) =>
      total(some.map((registration) => registrations.bills.lineOf(registration)?.receivableFee));
    // Includes `first` but not `last`, so that neighbouring ranges can share a bound without
    // counting a registration twice.
    const within = (first: RegistrationStatusV2, last: RegistrationStatusV2) =>
      all.filter((one) => registrations.statusOf(one) >= first && registrations.statusOf(one) < last);
    const [treating, treated] = [within(RegistrationStatusV2.unknown, diagnosed), within(diagnosed, refunded)];
    // As the upper bound is excluded, `canceled + 1` selects just the canceled ones. A status
    // outside all these ranges still counts in totalCount and totalFee, so the parts needn't add
    // up to the total.
    const returned = [...within(refunded, expired), ...within(canceled, canceled + 1)];
    return {
      ...{ totalCount: all.length, totalFee: fee(all), treatedCount: treated.length, treatedFee: fee(treated) },
      ...{ treatingCount: treating.length, treatingFee: fee(treating) },
      ...{ returnedCount: returned.length, returnedFee: fee(returned) },
    };
  };

  const handovers = (c: ServiceContext) => {
    // One entry per dispensing operation and matching dispenser: an operation on a dispensing with
    // two dispensers gives two entries with the same items, and both employees get full credit.
    const done = reportedClinics(world, c).flatMap(({ clinicId }) =>
      world
        .store(Dispensings)
        .list(clinicId, {})
        .flatMap((dispensing) =>
          dispensing.operations
            .filter(({ type, created }) => type === operationTypeEnum.dispensing && isAsked(c, created))
            .flatMap(({ items }) =>
              dispensing.dispensers.filter((one) => isOf(c, one)).map((employee) => ({ dispensing, items, employee })),
            ),
        ),
    );
    // The sets keep repeats from counting twice: two operations by one employee on the same
    // dispensing give a dispensingNumber of 1.
    return [...groupedBy(done, ({ employee }) => employee.id).values()].map((own) => {
      const items = own.flatMap((handover) => handover.items.map(({ item }) => item));
      return {
        employeeId: own[0]!.employee.id,
        employeeName: own[0]!.employee.name,
        dispensingNumber: new Set(own.map(({ dispensing }) => dispensing)).size,
        __allPrescriptionCount: new Set(items.map(({ formId }) => formId)).size,
        typeNumber: new Set(items.map(({ goods }) => goods)).size,
      };
    });
  };

  const executed = (c: ServiceContext) => {
    const executions = world.store(Executions);
    const sheets = reportedClinics(world, c).flatMap(({ clinicId }) => world.store(Charges).list(clinicId, {}));
    const done = sheets
      .flatMap((sheet) => executions.of(sheet))
      .filter(({ isCanceled, created, executors }) => {
        // `some` is false for an empty list, so an execution without executors is left out even
        // when no employee is asked for.
        return !isCanceled && isAsked(c, created) && executors.some((one) => isOf(c, one));
      })
      .flatMap(({ sheet, items }) => items.map(({ item, count }) => ({ sheet, item, count })));
    // Items without a productId are grouped by name. The fee is the executed share of the line's
    // fee: 100 for 4 times, of which 3 are done, gives 75. A total of 0 times gives 0 instead of a
    // division by zero.
    const rows = [...groupedBy(done, ({ item }) => item.productId ?? item.name).values()].map((group) => ({
      productId: group[0]!.item.productId,
      productName: group[0]!.item.name,
      unit: group[0]!.item.unit,
      countExecute: group.reduce((sum, { count }) => sum + count, 0),
      receivedFee: total(
        group.map(({ item: { line, total: times }, count }) => (times > 0 ? (line.receivableFee / times) * count : 0)),
      ),
    }));
    // totalActualAmount adds fees already rounded to the cent, so it agrees with the listed rows.
    // A sheet without a patient counts as a person of its own.
    return {
      data: rows.sort((one, other) => other.countExecute - one.countExecute),
      summary: {
        count: rows.length,
        totalCount: rows.reduce((sum, { countExecute }) => sum + countExecute, 0),
        totalActualAmount: total(rows.map(({ receivedFee }) => receivedFee)),
        servicePersonCount: new Set(done.map(({ sheet }) => sheet.patient ?? sheet)).size,
      },
    };
  };

  return area()
    .get("/stat/revenue/overview/job-summary/income/doctor", (c) => ok(c, visits(c)))
    .get("/stat/achievement/dispensing/operation/personnel", (c) => ok(c, { list: handovers(c) }))
    .get("/stat/execute/summary", (c) => ok(c, executed(c)));
}
