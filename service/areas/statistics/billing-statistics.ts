/*
 * Reports the income from bills by employee, by goods and by fee type. Earnings are first limited
 * to the scope of the request, then to those credited to the wanted employee, and only then
 * grouped and added up. An earning can be credited in two roles, to the seller or to the agent who
 * entered the bill, so the employee type is passed through nearly every step. The right to read a
 * report is checked before the figures are gathered.
 */
import { add } from "../../../src/data/goods/quantities";
import { EmployeeTypeEnum, FeeTypeId } from "../../../src/statistics/data/stat-codes";
import { HisType } from "../../../src/user-center/clinic-codes";
import { area, body, type Json, ok, type ServiceContext, ServiceError } from "../../http";
import { feeTypes } from "../../world/clinic/fee-types";
import type { BillKind, Earning } from "../../world/statistics/book-entries";
import { amountOf, customerCount, distinctCount, groupedBy, sumsBy } from "../../world/statistics/earnings";
import type { World } from "../../world/world";
import { readersOf, requireReport } from "./report-rights";
import { creditedWith, earningsOfEmployee, reportedEarnings } from "./report-scope";

const { SELLER, AGENT } = EmployeeTypeEnum;
/**
 * Stands in where an earning is credited to no one, so that its amount still appears in a row.
 */
const nobody = { id: "", name: "未指定开单人" };

/**
 * Sorts the given array in place and returns it; the callers pass arrays they have just built.
 */
const largestFirst = <T extends { amount: number }>(rows: T[]) => rows.sort((one, other) => other.amount - one.amount);

/**
 * Takes both forms in which the list arrives: JSON text from a query and a ready array from a
 * body. A missing list becomes an empty one, meaning no restriction.
 */
function namedEmployees(named: unknown): unknown[] {
  try {
    const ids = typeof named === "string" ? JSON.parse(named || "[]") : (named ?? []);
    if (Array.isArray(ids)) return ids;
  } catch {
    // refused like any other text
  }
  throw new ServiceError(400, "员工参数不正确");
}

/** A row for each employee and clinic; in hospitals also for each of the employee's departments. */
function performanceRows(earnings: readonly Earning[], employeeType: EmployeeTypeEnum) {
  // Undefined outside hospitals, so there the department does not split an employee's row.
  const departmentOf = ({ clinic, bill }: Earning) =>
    clinic.hisType === HisType.normalHospital ? bill.department : undefined;
  // `join` turns undefined into nothing but keeps the separators, so earnings without an employee
  // or department still get a key of the same three parts and are grouped together.
  const own = groupedBy(earnings, (one) =>
    [creditedWith(one, employeeType)?.id, one.clinic.clinicId, departmentOf(one)].join(" "),
  );
  const rows = [...own.values()].map((group) => {
    const first = group[0]!;
    const { id, name } = creditedWith(first, employeeType) ?? nobody;
    // Counts bills, not earnings: three earnings from one visit make one visit.
    const billCount = (kind: BillKind) =>
      distinctCount(
        group.filter(({ bill }) => bill.kind === kind),
        ({ bill }) => bill.id,
      );
    const amount = amountOf(group);
    // Hospital rows have fields of their own, with visits and stays counted separately in place of
    // the number of patients. The first earning decides this for the group, since its clinic is
    // part of the key.
    if (first.clinic.hisType === HisType.normalHospital)
      return {
        doctorId: id,
        doctorName: name,
        departmentName: departmentOf(first),
        amount,
        outpatientCount: billCount("visit"),
        hospitalCount: billCount("stay"),
      };
    const clinicName = first.clinic.shortName || first.clinic.name;
    const isWriter = employeeType === AGENT;
    return { employeeName: name, isWriter, clinicName, amount, patientCount: customerCount(group) };
  });
  return largestFirst(rows);
}

/**
 * These two fee types have fixed column keys; the others get a key made from their id, or from
 * their name if no such type is listed.
 */
const fixedColumns: Record<string, FeeTypeId> = { 挂号费: FeeTypeId.regFee, 诊察费: FeeTypeId.consultingFee };

/** The key of a fee type's column, which stays the same whatever the type is called. */
const columnOf = (feeType: string): string =>
  fixedColumns[feeType] ?? `fee-${feeTypes.find(({ name }) => name === feeType)?.feeTypeId ?? feeType}`;

/** The income from each employee's bills. */
export function billingStatistics(world: World) {
  /** The earnings that count for the requested type of employee. */
  const creditedEarnings = (earnings: Earning[], { employeeTypeEnum, isContainOthersWriterAchievement }: Json) => {
    // For agents only bills with a writer count. For sellers, those bills are left out if the flag
    // is 0; the conversion to text lets the number from a body and the text from a query work
    // alike.
    if (employeeTypeEnum === AGENT) return earnings.filter(({ bill }) => bill.writer);
    return String(isContainOthersWriterAchievement) === "0" ? earnings.filter(({ bill }) => !bill.writer) : earnings;
  };

  const performance = (c: ServiceContext) => {
    const query = c.req.query();
    // Any type other than the agent's is treated as the seller's, including a missing one.
    const employeeType = query.employeeTypeEnum === AGENT ? AGENT : SELLER;
    const all = earningsOfEmployee(reportedEarnings(world, c), query.employeeId, employeeType);
    const counted = creditedEarnings(all, query);
    const hasWriters = employeeType === SELLER && query.includeWriter === "1";
    // Taken from `all` rather than `counted`, so the writers' rows appear even when their bills
    // are excluded from the sellers' figures.
    const entered = hasWriters ? all.filter(({ bill }) => bill.writer) : [];
    return {
      data: [...performanceRows(counted, employeeType), ...performanceRows(entered, AGENT)],
      // bills entered for a colleague are in that colleague's figures, so the total counts them only once
      summary: { amount: amountOf(counted), patientCount: customerCount(counted) },
    };
  };

  // `keyOf` sets how fine the rows are: by goods and unit alone, or separately for each bill. All
  // else is the same for both routes.
  const billedGoods = (c: ServiceContext, query: Json, keyOf: (earning: Earning) => string) => {
    const employees = namedEmployees(query.employees);
    // The right is checked here and not in front of the route, because the employees may come from
    // the body and have to be parsed first.
    requireReport(world, c, "performance", employees);
    // Two restrictions apply in turn: `copyWriterId` selects by who entered the bill, then
    // `employees` by who is credited under the requested type.
    const entered = earningsOfEmployee(reportedEarnings(world, c, query), query.copyWriterId, AGENT);
    const earnings = creditedEarnings(entered, query).filter(
      (earning) => employees.length === 0 || employees.includes(creditedWith(earning, query.employeeTypeEnum)?.id),
    );
    const rows = [...groupedBy(earnings, keyOf).values()].map((group) => {
      // A line paid in several parts occurs in several earnings; the set makes its quantity count
      // once, while `amountOf` adds up all parts.
      const lines = [...new Set(group.map(({ line }) => line))];
      const { goodsId, name, unit } = lines[0]!;
      const count = lines.reduce((sum, line) => add(sum, line.count), 0);
      return { goodsId, name, unit, count, amount: amountOf(group) };
    });
    // A missing, unreadable or negative offset becomes 0. With offset 100 and no size, the rows
    // from the 101st to the 200th are sent.
    const offset = Math.max(0, Number(query.offset) || 0);
    // The totals are taken before the page is cut, so they stay the same from page to page.
    return {
      data: largestFirst(rows).slice(offset, offset + (Number(query.size) || 100)),
      total: { count: rows.length, data: [distinctCount(earnings, ({ bill }) => bill.id), amountOf(earnings)] },
    };
  };
  const byGoods = ({ line }: Earning) => `${line.goodsId} ${line.unit}`;

  return area()
    .get("/sc/stat/achievement/charge/all/list-for-app", readersOf(world, "performance"), (c) => ok(c, performance(c)))
    .get("/stat/achievement/charge/goods", (c) => ok(c, billedGoods(c, c.req.query(), byGoods)))
    .post("/stat/achievement/charge/transaction", async (c) =>
      ok(
        c,
        billedGoods(c, await body(c), (earning) => `${earning.bill.id} ${byGoods(earning)}`),
      ),
    )
    .get("/stat/revenue/overview/workbench/income/doctor", readersOf(world, "performance", "employeeId"), (c) => {
      const own = earningsOfEmployee(reportedEarnings(world, c), c.req.query("employeeId"));
      // Each sum gets the column key that ties a header to its value. The single data row maps
      // these keys to amounts, and without earnings both header and data are empty.
      const sums = sumsBy(own, ({ line }) => line.feeType).map((sum) => ({ ...sum, prop: columnOf(sum.name) }));
      return ok(c, {
        header: sums.map(({ name, prop }) => ({ label: name, prop, type: "money" })),
        data: sums.length > 0 ? [Object.fromEntries(sums.map(({ prop, value }) => [prop, value]))] : [],
      });
    });
}
