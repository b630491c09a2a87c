/*
 * Answers the requests for reports on the work of staff: bookings, billed amounts, cashiers'
 * takings, goods handed out and treatments carried out. The handlers read the period's entries,
 * keep those of the requested employee, group them and derive counts and sums. Rights are checked
 * in middleware where the performance report applies, and by `requireAccountsRight` inside the
 * handlers that show takings. The parameter that a route's check looks at must be the one its
 * handler filters by, since employees are let in for their own figures.
 */
import { EmployeeTypeEnum } from "../../../src/statistics/data/stat-codes";
import { area, ok, type ServiceContext } from "../../http";
import { total } from "../../money";
import type { Booking, HandedGoods, Treatment } from "../../world/statistics/book-entries";
import { amountOf, distinctCount, groupedBy, takingsOf } from "../../world/statistics/earnings";
import type { World } from "../../world/world";
import { readersOf, requireAccountsRight } from "./report-rights";
import { earningsOfEmployee, reported, reportedEarnings } from "./report-scope";

/**
 * Counts distinct ids, not entries: three goods handed out on one sheet make one dispensing and
 * three types.
 */
const handoverFigures = (handed: readonly HandedGoods[]) => ({
  dispensingNumber: distinctCount(handed, ({ sheetId }) => sheetId),
  __allPrescriptionCount: distinctCount(handed, ({ formId }) => formId),
  typeNumber: distinctCount(handed, ({ goodsId }) => goodsId),
});

const timesOf = (treatments: readonly Treatment[]) => total(treatments.map(({ count }) => count));

/** The work of the staff: patients seen, money taken, medicines dispensed, treatments carried out. */
export function workStatistics(world: World) {
  // Without an `employeeId` everybody matches. With one, an entry whose id is undefined does not.
  const isAsked = (c: ServiceContext, id: string | undefined) =>
    !c.req.query("employeeId") || c.req.query("employeeId") === id;
  // A treatment by several people counts once and in full for whichever of them is asked about.
  // One without executors is left out even if no employee is named, because `some` is false for an
  // empty list.
  const treatmentsOf = (c: ServiceContext) =>
    reported(world, c, "treatments").filter(({ executorIds }) => executorIds.some((id) => isAsked(c, id)));

  const visits = (c: ServiceContext) => {
    // Filters by `doctorId`, the parameter that this route's rights check uses, and not by
    // `employeeId`.
    const all = reported(world, c, "bookings").filter(({ doctorId }) => doctorId === c.req.query("doctorId"));
    const figures = (name: string, state?: Booking["state"]) => {
      // `total` passes no state and so takes all the bookings.
      const some = all.filter((booking) => !state || booking.state === state);
      return { [`${name}Count`]: some.length, [`${name}Fee`]: total(some.map(({ fee }) => fee)) };
    };
    return {
      ...figures("total"),
      ...figures("treated", "seen"),
      ...figures("treating", "waiting"),
      ...figures("returned", "returned"),
    };
  };

  const billed = (c: ServiceContext) => {
    // Customs are matched by the biller, and so are the earnings below, because
    // `earningsOfEmployee` goes by the biller when it gets no type.
    const customs = reported(world, c, "customs").filter(({ bill }) => isAsked(c, bill.biller?.id));
    const seen = customs.filter(({ bill }) => bill.kind === "visit");
    return {
      chargeAmount: amountOf(earningsOfEmployee(reportedEarnings(world, c), c.req.query("employeeId"))),
      executionAmount: amountOf(treatmentsOf(c)),
      retailPersonTime: customs.filter(({ bill }) => bill.kind === "sale").length,
      outpatientCount: seen.length,
      prescriptionCount: total(seen.map(({ prescriptionCount }) => prescriptionCount)),
    };
  };

  const takings = (c: ServiceContext) => {
    // The route has no middleware for rights, so this must run first. Without an `employeeId` it
    // asks for the right to see everybody's takings.
    requireAccountsRight(world, c, c.req.query("employeeId"));
    // Dropping earnings without a cashier here is what makes the `!` assertions below hold.
    const taken = reportedEarnings(world, c).filter(({ cashier }) => cashier && isAsked(c, cashier.id));
    return [...groupedBy(taken, ({ cashier }) => cashier!.id)].map(([employeeId, own]) => ({
      employeeId,
      employeeName: own[0]!.cashier!.name,
      ...takingsOf(own),
    }));
  };

  const handovers = (c: ServiceContext) => {
    const handed = reported(world, c, "handedGoods").filter(({ employee }) => isAsked(c, employee.id));
    // A sheet with goods of two fee types counts once in each of the `kinds` but only once in the
    // employee's own figures, so the kinds can add up to more. Their names lose a final "费".
    return [...groupedBy(handed, ({ employee }) => employee.id)].map(([employeeId, own]) => ({
      employeeId,
      employeeName: own[0]!.employee.name,
      ...handoverFigures(own),
      kinds: [...groupedBy(own, ({ feeType }) => feeType)]
        .map(([feeType, ofKind]) => ({ name: feeType.replace(/费$/, ""), ...handoverFigures(ofKind) }))
        .sort((one, other) => other.dispensingNumber - one.dispensingNumber),
    }));
  };

  const executed = (c: ServiceContext) => {
    const done = treatmentsOf(c);
    const rows = [...groupedBy(done, ({ goodsId }) => goodsId)].map(([productId, group]) => ({
      productId,
      productName: group[0]!.name,
      countExecute: timesOf(group),
      receivedFee: amountOf(group),
    }));
    // Customers are counted over all treatments and not per row, so that somebody treated with two
    // products counts as one person.
    return {
      data: rows.sort((one, other) => other.countExecute - one.countExecute),
      summary: {
        count: rows.length,
        totalCount: timesOf(done),
        totalActualAmount: total(rows.map(({ receivedFee }) => receivedFee)),
        servicePersonCount: distinctCount(done, ({ customer }) => customer),
      },
    };
  };

  const readers = readersOf(world, "performance", "employeeId");
  return area()
    .get("/portal/overview/employee", (c) => {
      const { id } = c.var.session.employee;
      // The id is the employee's own, so any setting other than `notCheck` is enough.
      requireAccountsRight(world, c, id);
      return ok(c, takingsOf(earningsOfEmployee(reportedEarnings(world, c), id, EmployeeTypeEnum.CASHIER)));
    })
    .get("/stat/revenue/overview/job-summary/income/doctor", readersOf(world, "performance", "doctorId"), (c) =>
      ok(c, visits(c)),
    )
    .get("/stat/execute/overview/workbench/execute/amount", readers, (c) => ok(c, billed(c)))
    .get("/stat/operation/charge/cashier/list", (c) => ok(c, { list: takings(c) }))
    .get("/stat/achievement/dispensing/operation/personnel", readers, (c) => ok(c, { list: handovers(c) }))
    .get("/stat/execute/summary", readers, (c) => ok(c, executed(c)));
}
