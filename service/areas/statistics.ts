/*
 * Reports what clinics and their staff have earned, as totals, over time, by biller and by goods.
 * The figures start from the same selection, which fixes the clinics the session may see, the
 * period and whether registrations count. From there on each route only groups and adds up the
 * earnings it was given. Who may see which clinic is decided in one exported function.
 */
import { addDays, addMonths, endOfMonth, startOfMonth } from "date-fns";
import { GoodsType } from "../../src/data/goods/goods-types";
import { add, multiply } from "../../src/data/goods/quantities";
import { ClinicNodeType } from "../../src/user-center/clinic-codes";
import { fromDay, toDay } from "../dates";
import { area, ok, page, type ServiceContext, ServiceError } from "../http";
import { total } from "../money";
import { keptCount } from "../world/charge-sheets";
import { type Earning, Earnings, groupedBy, sumsBy } from "../world/earnings";
import { payModeNames } from "../world/pay-modes";
import type { Clinic } from "../world/people";
import { People } from "../world/people";
import type { World } from "../world/world";

const amountOf = (earnings: readonly Earning[]) => total(earnings.map(({ amount }) => amount));
/**
 * A sale without a patient counts as a patient of its own through its sheet id, while several
 * sheets of one patient count once: two sheets of one patient and one without a patient make 2.
 */
const patientCount = (earnings: readonly Earning[]) =>
  new Set(earnings.map(({ sheet }) => sheet.patient?.id ?? sheet.id)).size;

/** Whoever has opened the bill: the doctor, or who has made the sale. */
const billerOf = ({ sheet: { head } }: Earning) => ({
  id: String(head.sellerId ?? head.doctorId ?? ""),
  name: String(head.sellerName ?? head.doctorName ?? "未指定开单人"),
});

/**
 * A missing parameter becomes an empty list, which callers take as no restriction. Text that is
 * not JSON, and JSON that is not an array, both reach the final error.
 */
function namedEmployees(text: string | undefined): unknown[] {
  try {
    const ids = JSON.parse(text || "[]");
    if (Array.isArray(ids)) return ids;
  } catch {
    // refused like any other text
  }
  throw new ServiceError(400, "员工参数不正确");
}

/** A clinic sees its own figures; the head office those of the clinic named, or of the whole chain. */
export function reportedClinics(world: World, c: ServiceContext): Clinic[] {
  const { clinic } = c.var.session;
  const isHeadOffice = clinic.nodeType === ClinicNodeType.chainAdmin;
  // These are the clinics the session may choose from: all of the chain for the head office,
  // otherwise just its own.
  const clinics = isHeadOffice ? world.store(People).chainClinics(clinic.chainId) : [clinic];
  const clinicId = c.req.query("clinicId");
  // Naming the own clinic is the same as naming none, so the head office still gets the whole
  // chain in that case.
  if (!clinicId || clinicId === clinic.clinicId) return clinics;
  // For an ordinary clinic the list holds only itself, so another clinic's id is not found and is
  // refused.
  const named = clinics.find((one) => one.clinicId === clinicId);
  if (!named) throw new ServiceError(403, "不能查看其他门店的统计");
  return [named];
}

/** What clinics and their staff have earned. */
export function statistics(world: World) {
  const store = world.store(Earnings);

  const earningsOf = (c: ServiceContext): Earning[] => {
    const { beginDate, endDate, includeReg } = c.req.query();
    const clinicIds = reportedClinics(world, c).map(({ clinicId }) => clinicId);
    const earnings = store.of(clinicIds, beginDate, endDate);
    // Registrations are included unless the client sends exactly "0".
    return includeReg === "0" ? earnings.filter(({ line }) => line.productType !== GoodsType.registration) : earnings;
  };

  const trend = (c: ServiceContext) => {
    const { beginDate, endDate, groupBy } = c.req.query();
    const earnings = earningsOf(c);
    const first = fromDay(beginDate);
    const last = fromDay(endDate);
    if (!first || !last) throw new ServiceError(400, "请选择时间段");
    const isMonthly = groupBy === "month";
    // Gives the key of the point to which a date belongs. By month, 17 March becomes 1 March; by
    // day it stays as it is. The loop below must step over these same dates, or its lookups would
    // miss the sums.
    const startOf = (date: Date) => toDay(isMonthly ? startOfMonth(date) : date);
    const sums = new Map(
      sumsBy(earnings, ({ transaction }) => startOf(transaction.created)).map((sum) => [sum.name, sum.value]),
    );
    const points: { date: string; value: number }[] = [];
    // By month, the loop begins at the first of the month; stepping from the 31st would shift the
    // later dates, as `addMonths` shortens them to the length of the month. The series ends at
    // 1000 points, however long the period.
    for (
      let day = isMonthly ? startOfMonth(first) : first;
      day <= (isMonthly ? endOfMonth(last) : last) && points.length < 1000;
      day = isMonthly ? addMonths(day, 1) : addDays(day, 1)
    ) {
      // Days or months without earnings get 0, so the series has no gaps.
      points.push({ date: toDay(day), value: sums.get(toDay(day)) ?? 0 });
    }
    return points;
  };

  return area()
    .get("/stat/revenue/overview/summary", (c) => {
      const { employeeId } = c.req.query();
      const earnings = earningsOf(c).filter((earning) => !employeeId || billerOf(earning).id === employeeId);
      return ok(c, {
        totalAmount: amountOf(earnings),
        feeTypes: sumsBy(earnings, ({ line }) => store.feeTypeOf(line)),
        payModes: sumsBy(earnings, ({ transaction }) => payModeNames[transaction.payMode]),
      });
    })
    .get("/stat/revenue/overview/revenue/trend", (c) => ok(c, trend(c)))
    .get("/sc/stat/achievement/charge/all/list-for-app", (c) => {
      // The key joins biller and clinic, so someone who bills in two clinics of a chain gets two
      // rows. Sales without a biller share one row in each clinic.
      const billed = groupedBy(earningsOf(c), (earning) => `${billerOf(earning).id} ${earning.sheet.clinic.clinicId}`);
      const rows = [...billed.values()].map((earnings) => {
        // All earnings of a group have the same biller id and clinic, so the first one can stand
        // for the group.
        const { clinic } = earnings[0]!.sheet;
        const { id: employeeId, name: employeeName } = billerOf(earnings[0]!);
        return {
          ...{ employeeId, employeeName, isWriter: false, clinicName: clinic.shortName || clinic.name },
          ...{ amount: amountOf(earnings), patientCount: patientCount(earnings) },
        };
      });
      return ok(c, { data: rows.sort((one, other) => other.amount - one.amount) });
    })
    .get("/stat/config/select", (c) => {
      const { chainId, clinicId } = c.var.session.clinic;
      // debts count when they arise, and commissions go by what was paid
      const rules = { arrearsStatTiming: 1, commissionType: 1, arrearsCommissionTiming: 1 };
      return ok(c, { chainId, clinicId, ...rules, isCardOpeningFee: 0, isIncludePromotionCard: 0 });
    })
    .get("/stat/achievement/charge/goods", (c) => {
      const employees = namedEmployees(c.req.query("employees"));
      const earnings = earningsOf(c).filter(
        (earning) => employees.length === 0 || employees.includes(billerOf(earning).id),
      );
      // Goods without an id are grouped by name, and the unit is part of the key because counts in
      // different units cannot be added.
      const sold = groupedBy(earnings, ({ line }) => `${line.productId ?? line.name} ${line.unit ?? ""}`);
      const rows = [...sold.values()].map((group) => {
        // One line can occur in several earnings, for example when a bill is paid in two parts.
        // The amounts of both parts are added, but the line's quantity must count once, hence the
        // set.
        const lines = [...new Set(group.map(({ line }) => line))];
        const { productId: goodsId, name, unit } = lines[0]!;
        // The kept count is multiplied by `unitCount` only for more than one dose: a kept count of
        // 3 with `unitCount` 10 adds 30 if `doseCount` is 7, but 3 if it is 1.
        const count = add(...lines.map((line) => multiply(keptCount(line), line.doseCount > 1 ? line.unitCount : 1)));
        return { goodsId, name, unit, count, amount: amountOf(group) };
      });
      // Rows are sorted before paging, so the first page has the largest amounts. The third
      // argument falls back to 100 when `size` is missing, zero or not a number.
      const { items: data, total: totalCount } = page(
        c,
        rows.sort((one, other) => other.amount - one.amount),
        Number(c.req.query("size")) || 100,
      );
      return ok(c, { data, total: totalCount });
    });
}
