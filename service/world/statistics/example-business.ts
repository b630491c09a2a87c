/*
 * Invents a clinic's earlier business, so that reports have something to show for days without
 * sheets. For each day, from the oldest on, it draws how many visits, sales, check-ups and
 * admissions happen, and each of these writes its entries into one shared book. Payments go
 * through a common step that also records handed out goods and treatments. All random choices come
 * from one seeded sequence, so the order of the draws is part of the result: an added, removed or
 * moved draw changes everything after it.
 */
import { addDays, isWeekend, subDays } from "date-fns";
import { PayMethod } from "../../../src/charge/data/charge-codes";
import { GoodsType } from "../../../src/data/goods/goods-types";
import { ModuleRolesId } from "../../../src/user-center/clinic-codes";
import { toDay } from "../../dates";
import { isOffered } from "../charge/pay-modes";
import { feeTypeOf } from "../clinic/fee-types";
import { type GoodsKey, goodsIdIn } from "../goods/example-goods";
import { Catalogue, isStocked, nameOf } from "../goods/goods";
import { type ClinicKey, exampleClinics, examplePeople } from "../people/example-people";
import { type Clinic, type Employee, isDoctor, isManager, type Member, People } from "../people/people";
import type { World } from "../world";
import { type Bill, type BilledLine, type Book, type Entry, registrationFee } from "./book-entries";
import { checkUp, counterSales, dayOnWard, type Order, payModes, type Trade, trades, wards } from "./example-trades";

/** longer than the longest trend */
const daysKept = 400;
const [firstVisitFee, returnVisitFee] = [20, 15];

interface PricedLine {
  line: BilledLine;
  amount: number;
  /** who hands it out or carries it out */
  work?: "pharmacy" | "therapy" | undefined;
}

/** More than a year of invented business for a clinic. It is the same at every start. */
export function pastBusiness(world: World, clinic: Clinic): Book {
  const book: Book = { earnings: [], customs: [], bookings: [], handedGoods: [], treatments: [], admissions: [] };
  // Clinics without an entry in `trades` keep the empty book.
  const key = (Object.keys(trades) as ClinicKey[]).find((one) => exampleClinics[one].clinicId === clinic.clinicId);
  if (key) new PastBusiness(world, clinic, trades[key]!, book).play();
  return book;
}

class PastBusiness {
  private readonly staff: Member[];
  private readonly patients: string[] = [];
  private readonly priced = new Map<string, PricedLine>();
  private billCount = 0;
  /**
   * Must not be 0, because the multiplication in `chance` would then return 0 forever.
   */
  private seed = 1;

  constructor(
    private readonly world: World,
    private readonly clinic: Clinic,
    private readonly trade: Trade,
    private readonly book: Book,
  ) {
    // Only example people take part. Other employees would change the lengths of the lists that
    // `oneOf` picks from, and with them the invented business.
    const exampleIds: string[] = Object.values(examplePeople).map(({ id }) => id);
    this.staff = world
      .store(People)
      .staffOf(clinic.clinicId)
      .filter(({ employee }) => exampleIds.includes(employee.id));
  }

  /**
   * Invents each day's business. Today is left out, because it is on the sheets, except in hospitals, which have no
   * example sheets.
   */
  play(): void {
    const { visits, sales, admissions = 0, checkUps = 0 } = this.trade;
    // The oldest day comes first, because returning customers are picked from those that earlier
    // days have added.
    for (let daysAgo = daysKept; daysAgo >= (admissions ? 0 : 1); daysAgo--) {
      const date = subDays(this.world.now(), daysAgo);
      const on = { clinic: this.clinic, day: toDay(date) };
      // the clinics have grown, and weekends are busier
      const demand = (1 - (0.3 * daysAgo) / daysKept) * (isWeekend(date) ? 1.25 : 1);
      // The number is drawn once per call, even if `usually` is 0. It varies by 30% either way: 20
      // visits on a weekday 400 days ago have a demand of 0.7, so about 10 to 18 happen.
      const repeat = (usually: number, happen: () => void) => {
        for (let left = Math.round(usually * demand * (0.7 + 0.6 * this.chance())); left > 0; left--) happen();
      };
      repeat(visits, () => this.visit(on));
      repeat(sales, () => this.sell(on));
      repeat(checkUps, () => this.examine(on));
      repeat(admissions, () => this.admit(on, date, daysAgo));
    }
  }

  private visit(on: Entry): void {
    // The first visit has to be a new patient's, as there is nobody to return yet.
    const isReturnVisit = this.patients.length > 0 && this.chance() < 0.55;
    const writer = this.chance() < 0.12 ? this.inRole(ModuleRolesId.ROLE_NURSE_ID) : undefined;
    const bill = { ...this.doctorsBill("visit", this.customer(isReturnVisit)), writer };
    const fee = isReturnVisit ? returnVisitFee : firstVisitFee;
    const lines = this.linesOf(this.oneOf(this.trade.orders));
    const feeLine = { goodsId: registrationFee, name: registrationFee, unit: "次", count: 1, feeType: registrationFee };
    const isRefunded = this.chance() < 0.03;
    // A refund concerns the last line of the order; the registration fee is kept.
    const kept = isRefunded ? lines.slice(0, -1) : lines;
    const prescriptionCount = kept.some(({ work }) => work === "pharmacy") ? 1 : 0;
    this.book.customs.push({ ...on, bill, isReturnVisit, prescriptionCount });
    this.book.bookings.push({ ...on, doctorId: bill.biller.id, state: "seen", fee });
    // The refunded line is charged and paid back on the same day, for example 50 and -50. Its
    // count is 0 and it has no `work`, so it adds to the takings and refunds but is neither handed
    // out nor carried out.
    const refunded = lines
      .slice(kept.length)
      .flatMap(({ line, amount }) =>
        [amount, -amount].map((moved) => ({ line: { ...line, count: 0 }, amount: moved })),
      );
    this.charge(on, bill, [{ line: feeLine, amount: fee }, ...kept, ...refunded]);
  }

  private sell(on: Entry): void {
    const customer = this.customer(this.patients.length > 0 && this.chance() < 0.4);
    const bill: Bill = { id: this.billId(), kind: "sale", customer, biller: this.cashier };
    this.book.customs.push({ ...on, bill });
    this.charge(on, bill, this.linesOf(this.oneOf(counterSales)));
  }

  private examine(on: Entry): void {
    // The department that `doctorsBill` has drawn is cleared again for check-ups.
    const bill = { ...this.doctorsBill("check-up", this.customer(false)), department: undefined };
    this.book.customs.push({ ...on, bill, isOfGroup: this.chance() < 0.6 });
    this.charge(on, bill, this.linesOf(checkUp));
  }

  /** Invents an admission. The stay is paid on the day of discharge. */
  private admit(on: Entry, date: Date, daysAgo: number): void {
    // From 3 to 11 days, since `chance` stays below 1.
    const days = 3 + Math.floor(this.chance() * 9);
    // A stay that would end after today has no discharge yet: 7 days, begun 5 days ago, leave it
    // undefined. Such a patient gets an admission but no bill.
    const dischargeDay = days <= daysAgo ? toDay(addDays(date, days)) : undefined;
    this.book.admissions.push({ ...on, ward: this.oneOf(wards), dischargeDay, days });
    if (!dischargeDay) return;
    const bill = this.doctorsBill("stay", this.customer(false));
    // The bill is dated ahead of the day being played, so the entries in the book aren't sorted by
    // day.
    const leaving = { ...on, day: dischargeDay };
    this.book.customs.push({ ...leaving, bill });
    this.charge(leaving, bill, this.linesOf(dayOnWard, days));
  }

  private charge(on: Entry, bill: Bill, lines: readonly PricedLine[]): void {
    const { clinic, day } = on;
    const { cashier } = this;
    // One way of paying is drawn for the whole bill.
    const payMode = this.oneOf(payModes.filter((mode) => isOffered(clinic, mode)));
    const giftShare = payMode === PayMethod.payMemberCard ? 0.1 : 0;
    const pharmacist = this.inRole(ModuleRolesId.ROLE_DISPENSER_ID) ?? cashier;
    // Without a physiotherapist the biller does the treatment, so each caller must pass a bill
    // with a biller.
    const therapist = this.inRole(ModuleRolesId.ROLE_PHYSIOTHERAPIST_ID) ?? bill.biller!;
    for (const { line, amount, work } of lines) {
      const { goodsId, name, unit, count, feeType } = line;
      const { id, customer } = bill;
      // copied for each bill, because reports count each line only once
      this.book.earnings.push({ clinic, day, bill, line: { ...line }, amount, payMode, cashier, giftShare });
      if (work === "pharmacy")
        this.book.handedGoods.push({ clinic, day, employee: pharmacist, sheetId: id, formId: id, goodsId, feeType });
      else if (work === "therapy")
        this.book.treatments.push({
          clinic,
          day,
          executorIds: [therapist.id],
          customer,
          goodsId,
          name,
          unit,
          count,
          amount,
        });
    }
  }

  private doctorsBill(kind: Bill["kind"], customer: string) {
    // Needs at least one doctor with a department among the staff; otherwise there is nothing to
    // pick from.
    const { employee: biller, departments } = this.oneOf(this.staff.filter(isDoctor));
    return { id: this.billId(), kind, customer, biller, department: this.oneOf(departments).name };
  }

  private linesOf(order: Order, times = 1): PricedLine[] {
    return Object.entries(order).map(([key, count]) => {
      const name = `${key} ${count * times}`;
      // Each combination of goods and count is priced once and then shared between bills. Two a
      // day for 4 days are looked up as a count of 8. Pricing draws no random number, so the cache
      // doesn't affect the sequence.
      const line = this.priced.get(name) ?? this.price(key as GoodsKey, count * times);
      this.priced.set(name, line);
      return line;
    });
  }

  private price(key: GoodsKey, count: number): PricedLine {
    const catalogue = this.world.store(Catalogue);
    const goods = catalogue.find(goodsIdIn(this.clinic.chainId, key))!;
    const unit = goods.packageUnit ?? goods.pieceUnit;
    const feeType = feeTypeOf(goods);
    return {
      line: { goodsId: goods.id, name: nameOf(goods), unit, count, feeType },
      amount: catalogue.priceOf(this.clinic.clinicId, goods, { unit, unitCount: count }).totalPrice,
      work: isStocked(goods) ? "pharmacy" : goods.type === GoodsType.treatment ? "therapy" : undefined,
    };
  }

  private get cashier(): Employee {
    // The first match is taken, so the same person is at the till for the whole period. A clinic
    // without a cashier needs a manager.
    return this.inRole(ModuleRolesId.ROLE_CASHIER_ID) ?? this.staff.find(isManager)!.employee;
  }

  private inRole(role: ModuleRolesId): Employee | undefined {
    return this.staff.find(({ roles }) => roles.includes(role))?.employee;
  }

  /** A customer's id. Known customers came in the last months. */
  private customer(isKnown: boolean): string {
    // Returns one of the latest 600 ids, so callers must first make sure that there is a patient.
    if (isKnown) return this.oneOf(this.patients.slice(-600));
    this.patients.push(`${this.clinic.clinicId}-past-patient-${this.patients.length}`);
    return this.patients.at(-1)!;
  }

  private billId(): string {
    return `${this.clinic.clinicId}-past-bill-${this.billCount++}`;
  }

  private oneOf<T>(choices: readonly T[]): T {
    // The index stays below the length because `chance` never reaches 1. An empty list would give
    // undefined despite the type.
    return choices[Math.floor(this.chance() * choices.length)]!;
  }

  /** The next pseudo-random number from 0 to 1. */
  private chance(): number {
    // The product stays below 2^53, so it is exact. The modulus is prime, so a seed between 1 and
    // 2147483646 never becomes 0. The first draw is 48271 / 2147483647, about 0.00002.
    this.seed = (this.seed * 48271) % 2147483647;
    return this.seed / 2147483647;
  }
}
