/*
 * Answers the requests for income reports: summaries, the trend over time, and the choices for
 * report filters. The handlers load the period's earnings through `reportedEarnings`, narrow them
 * to one employee where asked, and reduce them with `summaryOf`, `employeesIn` or `trendOf`. Which
 * employee an earning counts for depends on the requested type, and `creditedWith` decides it both
 * for filtering and for listing. Most routes check rights in middleware, while the overview
 * summary picks its check from the query.
 */
import { PayMethod } from "../../../src/charge/data/charge-codes";
import { EmployeeTypeEnum } from "../../../src/statistics/data/stat-codes";
import { ClinicNodeType } from "../../../src/user-center/clinic-codes";
import { area, ok, type ServiceContext } from "../../http";
import { total } from "../../money";
import { withPinyin } from "../../pinyin";
import { payModeNames } from "../../world/charge/pay-modes";
import type { Earning } from "../../world/statistics/book-entries";
import { amountOf, customerCount, groupedBy, sumsBy, takingsOf } from "../../world/statistics/earnings";
import type { World } from "../../world/world";
import { readersOf, requireAccountsRight, requireReport } from "./report-rights";
import { creditedWith, earningsOfEmployee, reportedClinics, reportedEarnings } from "./report-scope";
import { trendOf } from "./trends";

/**
 * Splits payments by member card into the part from gifted credit and the rest. A payment of 100
 * with a `giftShare` of 0.2 gives `present` 20 and `principal` 80. The principal is found by
 * subtraction, so that the two parts add up to the amount.
 */
function memberCardOf(earnings: readonly Earning[]) {
  const paid = earnings.filter(({ payMode }) => payMode === PayMethod.payMemberCard);
  const present = total(paid.map(({ amount, giftShare }) => amount * giftShare));
  return { amount: amountOf(paid), principal: total([amountOf(paid), -present]), present };
}

const summaryOf = (earnings: readonly Earning[]) => ({
  totalAmount: amountOf(earnings),
  refundAmount: takingsOf(earnings).refundAmount,
  patientCount: customerCount(earnings),
  memberCard: memberCardOf(earnings),
  feeTypes: sumsBy(earnings, ({ line }) => line.feeType),
  payModes: sumsBy(earnings, ({ payMode }) => payModeNames[payMode]),
});

/** The employees of a type who contributed to the earnings, the highest amount first. */
function employeesIn(earnings: readonly Earning[], employeeType?: string) {
  // Earnings that nobody is credited with share one group, which the `flatMap` below drops because
  // it has no employee. Within any other group the credited id is the same, so its first earning
  // can stand for all.
  const own = [...groupedBy(earnings, (earning) => creditedWith(earning, employeeType)?.id ?? "").values()];
  return own
    .map((group) => ({ employee: creditedWith(group[0]!, employeeType), amount: amountOf(group) }))
    .sort((one, other) => other.amount - one.amount)
    .flatMap(({ employee }) => (employee ? withPinyin({ id: employee.id, name: employee.name }, "person") : []));
}

/** The clinics' income. */
export function statistics(world: World) {
  const earningsOf = (c: ServiceContext) => reportedEarnings(world, c);

  /** The values by which a report of the period can be filtered. */
  const choices = (c: ServiceContext, employeeType: EmployeeTypeEnum) => {
    // The lists are drawn from the earnings of the period, so they offer only employees, fee types
    // and pay modes that occur in it. The clinics come from the request's scope instead, and are
    // listed even without income.
    const earnings = earningsOf(c);
    const { feeTypes, payModes } = summaryOf(earnings);
    const names = (sums: { name: string }[]) => sums.map(({ name }) => ({ name }));
    const clinics = reportedClinics(world, c).filter(({ nodeType }) => nodeType !== ClinicNodeType.chainAdmin);
    return {
      employees: employeesIn(earnings, employeeType),
      clinics: clinics.map(({ clinicId: id, name, shortName, namePy, namePyFirst }) => ({
        id,
        name,
        shortName,
        namePy,
        namePyFirst,
      })),
      feeTypeList: names(feeTypes),
      payModes: names(payModes),
    };
  };

  const [income, performance] = [readersOf(world, "income"), readersOf(world, "performance")];
  return area()
    .get("/stat/revenue/overview/summary", (c) => {
      const { employeeId, employeeType } = c.req.query();
      // A request about cashiers falls under the clinic's setting for checking accounts. Otherwise
      // employees may read their own figures, and another person's need the right to the
      // performance report. Without an `employeeId` the list holds just `undefined`, which equals
      // no employee's id, so the right to the income report is needed.
      if (employeeType === EmployeeTypeEnum.CASHIER) requireAccountsRight(world, c, employeeId);
      else requireReport(world, c, employeeId ? "performance" : "income", [employeeId]);
      return ok(c, summaryOf(earningsOfEmployee(earningsOf(c), employeeId, employeeType)));
    })
    .get("/sc/stat/revenue/overview/hospital/summary", income, (c) => {
      const earnings = earningsOf(c);
      return ok(c, {
        ...summaryOf(earnings),
        departments: sumsBy(earnings, ({ bill }) => bill.department ?? ""),
      });
    })
    .get("/stat/revenue/overview/revenue/trend", income, (c) =>
      ok(
        c,
        trendOf(c, earningsOf(c), ({ day }) => day),
      ),
    )
    .get("/stat/revenue/employees/selection", performance, (c) =>
      ok(c, employeesIn(earningsOf(c), c.req.query("employeeTypeEnum"))),
    )
    .get("/stat/achievement/charge/select", performance, (c) => ok(c, choices(c, EmployeeTypeEnum.SELLER)))
    .get("/stat/operation/charge/report/selection", income, (c) => ok(c, choices(c, EmployeeTypeEnum.CASHIER)))
    .get("/stat/config/select", (c) => {
      const { chainId, clinicId } = c.var.session.clinic;
      // debts count when they arise, and commissions go by what was paid
      const rules = { arrearsStatTiming: 1, commissionType: 1, arrearsCommissionTiming: 1 };
      return ok(c, { chainId, clinicId, ...rules, isCardOpeningFee: 0, isIncludePromotionCard: 0 });
    });
}
