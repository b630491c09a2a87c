/*
 * Works out one day's figures for one employee, in a version for each kind of work. The four
 * functions share one scope, the clinics under the member's clinic on a single day, and read the
 * books only when called. Each narrows the entries, sums or counts them, and passes the result
 * through indicators as name and text pairs.
 */
import { HisType } from "../../src/user-center/clinic-codes";
import { total } from "../money";
import { Books } from "./books";
import { amountOf, customerCount, distinctCount, takingsOf } from "./earnings";
import type { Member } from "./people";
import { People } from "./people";
import type { World } from "./world";

const yuan = (amount: number) => `¥${amount.toFixed(2)}`;
/**
 * Pairs come out in the order in which the caller wrote the names, so that order is what the
 * employee sees first to last in the list.
 */
export const indicators = (figures: Record<string, string | number>) =>
  Object.entries(figures).map(([name, value]) => ({ name, value: String(value) }));

/** What the daily messages tell an employee: the same as the reports that they lead to. */
export function dailyFigures(world: World, { clinic, employee }: Member, day: string) {
  const books = world.store(Books);
  const scope = { clinics: world.store(People).clinicsUnder(clinic), firstDay: day, lastDay: day };
  return {
    doctor() {
      const seen = books
        .read("customs", scope)
        .filter(({ bill }) => bill.kind === "visit" && bill.biller?.id === employee.id);
      // Takes bills of every kind that the employee issued, whereas the count above takes visits
      // only; the two figures need not cover the same bills.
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
      // A treatment with several executors counts in full for each of them. Two entries of one
      // customer with counts 2 and 3 give 1 person and 5 executions.
      const done = books.read("treatments", scope).filter(({ executorIds }) => executorIds.includes(employee.id));
      const people = distinctCount(done, ({ customer }) => customer);
      return { keyIndicators: indicators({ 服务人数: people, 执行次数: total(done.map(({ count }) => count)) }) };
    },
    manager() {
      const earnings = books.read("earnings", scope);
      const { amount, refundAmount } = takingsOf(earnings);
      // The kind of bill and its label are chosen together, so that the number counted below
      // always fits the name it is shown under.
      const [kind, name] = clinic.hisType === HisType.drumelo ? ["sale", "销售笔数"] : ["visit", "就诊人次"];
      const customs = books.read("customs", scope).filter(({ bill }) => bill.kind === kind);
      return {
        keyIndicators: indicators({ 营业收入: yuan(amount), [name]: customs.length }),
        secondaryIndicators: indicators({ 退费金额: yuan(refundAmount), 消费人数: customerCount(earnings) }),
      };
    },
  };
}
