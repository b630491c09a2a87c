/*
 * Works out the figures that an employee's daily messages show for one day. The caller gets an
 * object of functions, and a figure is computed only when its function is called. Appointments are
 * counted from the registrations of the member's own clinic. The money, visit and treatment
 * figures come from the books of the clinics that `clinicsUnder` returns, and share one scope, so
 * they all describe the same day and the same clinics.
 */
import { addDays, format, nextMonday } from "date-fns";
import { RegistrationType } from "../../../src/registration/data/registration-codes";
import { HisType } from "../../../src/user-center/clinic-codes";
import { fromDay, toDay } from "../../dates";
import { total } from "../../money";
import { stockWarnings } from "../goods/purchase-info";
import type { Member } from "../people/people";
import { People } from "../people/people";
import { type Registration, Registrations } from "../registration/registrations";
import type { World } from "../world";
import { Books } from "./books";
import { amountOf, customerCount, distinctCount, takingsOf } from "./earnings";

const partsOfDay: Record<string, string> = { 上午: "morningCount", 下午: "afternoonCount", 晚上: "nightCount" };

const yuan = (amount: number) => `¥${amount.toFixed(2)}`;
const indicators = (figures: Record<string, string | number>) =>
  Object.entries(figures).map(([name, value]) => ({ name, value: String(value) }));

/** The figures in an employee's daily messages. They match the reports that the messages open. */
export function dailyFigures(world: World, member: Member, day: string) {
  const { clinic, employee } = member;
  const books = world.store(Books);
  // `Books.read` includes both limits, so equal ones select exactly this day.
  const scope = { clinics: world.store(People).clinicsUnder(clinic), firstDay: day, lastDay: day };
  /** The doctor's valid appointments, counted by the name that `countedAs` returns. */
  const appointments = (first: Date, days: number, countedAs: (registration: Registration) => string) => {
    const type = RegistrationType.outpatientRegistration;
    // The first day is one of the `days`, hence the minus 1: seven days from a Monday end on the
    // Sunday.
    const filter = { type, doctor: member, firstDay: toDay(first), lastDay: toDay(addDays(first, days - 1)) };
    const standing = world
      .store(Registrations)
      .list(clinic, filter)
      .filter(({ isReserved, withdrawn }) => isReserved && !withdrawn);
    const counts: Record<string, number> = { count: standing.length };
    // Names without an appointment stay absent instead of being 0. With two appointments in the
    // morning and one in the afternoon, the result is count 3, morningCount 2 and afternoonCount
    // 1.
    for (const name of standing.map(countedAs)) counts[name] = (counts[name] ?? 0) + 1;
    return { countStat: { employeeId: employee.id, clinicId: clinic.clinicId, registrationType: type, ...counts } };
  };
  return {
    appointmentsOfDay: () => appointments(fromDay(day)!, 1, ({ timeOfDay }) => partsOfDay[timeOfDay]!),
    // `nextMonday` is strictly later than its argument, so on a Monday this counts the week that
    // begins seven days later.
    appointmentsOfNextWeek: () =>
      appointments(nextMonday(fromDay(day)!), 7, (one) => `${format(one.day, "eeee").toLowerCase()}Count`),
    stock() {
      const { stockWarn, expiredWarn } = stockWarnings(world, clinic);
      return { keyIndicators: indicators({ 库存不足: stockWarn, 近效期: expiredWarn }) };
    },
    doctor() {
      const seen = books
        .read("customs", scope)
        .filter(({ bill }) => bill.kind === "visit" && bill.biller?.id === employee.id);
      // Refunds are negative earnings, so they lower the billed amount on the day they are booked.
      const billed = books.read("earnings", scope).filter(({ bill }) => bill.biller?.id === employee.id);
      return { keyIndicators: indicators({ 接诊人次: seen.length, 开单金额: yuan(amountOf(billed)) }) };
    },
    cashier() {
      const { chargeCount, amount } = takingsOf(
        books.read("earnings", scope).filter(({ cashier }) => cashier?.id === employee.id),
      );
      return { keyIndicators: indicators({ 收费笔数: chargeCount, 实收金额: yuan(amount) }) };
    },
    therapist() {
      const done = books.read("treatments", scope).filter(({ executorIds }) => executorIds.includes(employee.id));
      // A patient with two treatments is one person here, while the counts of both go into the
      // second figure.
      const people = distinctCount(done, ({ customer }) => customer);
      return { keyIndicators: indicators({ 服务人数: people, 执行次数: total(done.map(({ count }) => count)) }) };
    },
    manager() {
      const earnings = books.read("earnings", scope);
      const { amount, refundAmount } = takingsOf(earnings);
      // The kind selects which customs are counted, and the name labels that number, so the two
      // must change together.
      const [kind, name] = clinic.hisType === HisType.drumelo ? ["sale", "销售笔数"] : ["visit", "就诊人次"];
      const customs = books.read("customs", scope).filter(({ bill }) => bill.kind === kind);
      return {
        keyIndicators: indicators({ 营业收入: yuan(amount), [name]: customs.length }),
        secondaryIndicators: indicators({ 退费金额: yuan(refundAmount), 消费人数: customerCount(earnings) }),
      };
    },
  };
}
