/*
 * Answers the requests for reports on patient flow, visits, retail sales, check-ups and wards, and
 * for one patient's totals. A route's handler reads entries from `Books`, splits them by kind of
 * bill and turns each group into counts and amounts. Customs say who came but not what was paid,
 * so the income is joined to them by bill id in the function that `incomeIn` returns. Helpers of
 * this shape load what they need once per request and are then applied to several groups. Nothing
 * is kept between requests.
 */
import { area, ok, type ServiceContext } from "../../http";
import { toCent, total } from "../../money";
import { caregivers, requireOneOf } from "../../rights";
import { type Clinic, People } from "../../world/people/people";
import {
  type Admission,
  type BillKind,
  type Custom,
  type Earning,
  registrationFee,
} from "../../world/statistics/book-entries";
import { Books } from "../../world/statistics/books";
import { amountOf, customerCount, distinctCount, groupedBy } from "../../world/statistics/earnings";
import type { World } from "../../world/world";
import { readersOf } from "./report-rights";
import { reported, reportedClinics } from "./report-scope";

const ofKind = (customs: readonly Custom[], kind: BillKind) => customs.filter(({ bill }) => bill.kind === kind);
/**
 * An empty group gives 0, because 0 / 0 would be NaN, which JSON turns into null.
 */
const mean = (sum: number, count: number) => (count > 0 ? toCent(sum / count) : 0);

/** The number of patients and the reasons for their visits. */
export function operationStatistics(world: World) {
  const books = world.store(Books);

  /** Returns a function that sums the income from some customers' bills, and counts how many of them have paid. */
  const incomeIn = (c: ServiceContext) => {
    // These earnings are limited to the clinics and days of the request, so a payment outside the
    // period adds neither to the amount nor to the count of paid bills.
    const earnings = reported(world, c, "earnings");
    const ofBills = groupedBy(earnings, ({ bill }) => bill.id);
    const registrationFees = earnings.filter(({ line }) => line.feeType === registrationFee);
    return (customs: readonly Custom[]) => {
      // A bill without earnings yields an empty list and is dropped, so `count` is the number of
      // customs with at least one earning, whatever the earnings sum to. Pass at most one custom
      // per bill: a repeated bill would add its earnings twice.
      const paid = customs.map(({ bill }): Earning[] => ofBills.get(bill.id) ?? []).filter(({ length }) => length > 0);
      // the registration fee counts for the visit, even if the front desk took it before on a bill of its own
      const bills = new Set(customs.map(({ bill }) => bill.id));
      // Bills without an order turn into an empty array, which `flatMap` drops.
      const orders = new Set(customs.flatMap(({ bill }) => bill.orderId ?? []));
      // Fees on the customs' own bills are already in `paid`, so only those on other bills of the
      // same order are added. If a visit's bill brought 80 and a separate bill of its order holds
      // a fee of 10, the amount is 90 and the count stays 1.
      const fees = registrationFees.filter(({ bill }) => !bills.has(bill.id) && orders.has(bill.orderId ?? ""));
      return { amount: amountOf([...paid.flat(), ...fees]), count: paid.length };
    };
  };

  /** Returns a function that tells whether a customer came to the clinics before the period. */
  const knownTo = (c: ServiceContext, clinics: Clinic[]) => {
    const firstDay = c.req.query("beginDate") ?? "";
    // The read has no first day, since it needs the time before the period. Days are strings with
    // the year first, so `<` compares them by date, and the first day of the period itself is not
    // earlier.
    const earlier = books.read("customs", { clinics }).filter(({ day }) => day < firstDay);
    const known = new Set(earlier.map(({ bill }) => bill.customer));
    return ({ bill }: Custom) => known.has(bill.customer);
  };

  const visitsOf = (c: ServiceContext) => {
    const employeeId = c.req.query("employeeId");
    const visits = ofKind(reported(world, c, "customs"), "visit");
    return visits.filter(({ bill }) => !employeeId || bill.biller?.id === employeeId);
  };

  const visitFiguresIn = (c: ServiceContext) => {
    // Called once here, so that the earnings are read and grouped a single time even if the
    // returned function runs for many days.
    const incomeOf = incomeIn(c);
    return (visits: readonly Custom[]) => {
      // The name becomes the start of the keys, as in `firstVisitPatientCount`. The average is
      // taken over all visits in the group, paid or not: three visits of which two brought 60
      // together give 20.
      const figures = (name: string, some: Custom[]) => {
        const { amount } = incomeOf(some);
        return {
          [`${name}PatientCount`]: some.length,
          [`${name}Amount`]: amount,
          [`${name}AmountPerSheet`]: mean(amount, some.length),
        };
      };
      const returning = visits.filter(({ isReturnVisit }) => isReturnVisit);
      const first = visits.filter(({ isReturnVisit }) => !isReturnVisit);
      return {
        patientCompleteCount: visits.length,
        patientCompletePayCount: incomeOf(visits).count,
        ...figures("firstVisit", first),
        ...figures("returnVisit", returning),
      };
    };
  };

  const flow = (c: ServiceContext) => {
    const customs = reported(world, c, "customs");
    const arrivalPeopleCount = customerCount(customs);
    // Counts those of the period's customers who are already in the history of the given clinics.
    // It runs once for the reported clinics and once for the chain, and subtracting each result
    // from the arrivals gives the new customers. With 10 arrivals, 4 known to the clinics and 6
    // known to the chain, there are 6 new ones for the clinics and 4 for the chain.
    const oldTo = (clinics: Clinic[]) => customerCount(customs.filter(knownTo(c, clinics)));
    const inClinics = oldTo(reportedClinics(world, c));
    const visits = ofKind(customs, "visit");
    const returning = visits.filter(({ isReturnVisit }) => isReturnVisit).length;
    const inChain = oldTo(world.store(People).chainClinics(c.var.session.clinic.chainId));
    return {
      arrivalPeopleCount,
      retailTraffic: ofKind(customs, "sale").length,
      clinicNewCustomers: arrivalPeopleCount - inClinics,
      clinicOldCustomers: inClinics,
      chainClinicNewCustomers: arrivalPeopleCount - inChain,
      chainClinicOldCustomers: inChain,
      patientCompleteCount: visits.length,
      patientCompletePayCount: incomeIn(c)(visits).count,
      firstVisitPatientCount: visits.length - returning,
      returnVisitPatientCount: returning,
    };
  };

  const outpatients = (c: ServiceContext) => {
    const [visits, figuresOf] = [visitsOf(c), visitFiguresIn(c)];
    // Each day is the key of one group, so the comparison never meets equal days. Days without
    // visits get no row. The summary is computed from the visits again, because the averages of
    // the days can't be added up.
    const days = [...groupedBy(visits, ({ day }) => day)].sort(([one], [other]) => (one < other ? -1 : 1));
    return { data: days.map(([date, ofDay]) => ({ date, ...figuresOf(ofDay) })), summary: figuresOf(visits) };
  };

  const retail = (c: ServiceContext) => {
    const sales = ofKind(reported(world, c, "customs"), "sale");
    const incomeOf = incomeIn(c);
    // The history has no limit of days and takes in customs of all kinds, so an earlier visit also
    // makes a buyer an old customer. It covers the same clinics as the sales and therefore
    // contains the sales themselves, which is why the lookup in `isOld` can rely on finding a
    // group.
    const history = groupedBy(
      books.read("customs", { clinics: reportedClinics(world, c) }),
      ({ bill }) => bill.customer,
    );
    // sales are counted, not people: a customer who returns on a later day of the period counts as an old one
    const isOld = ({ bill, day }: Custom) => history.get(bill.customer)!.some((earlier) => earlier.day < day);
    // If somebody without any history buys on the 3rd and again on the 5th, the first sale is new
    // and the second old. Two sales on the same first day are both new.
    const [old, fresh] = [sales.filter(isOld), sales.filter((sale) => !isOld(sale))];
    return {
      patientCount: sales.length,
      oldPatientCount: old.length,
      newPatientCount: fresh.length,
      oldAmount: incomeOf(old).amount,
      newAmount: incomeOf(fresh).amount,
    };
  };

  const checkUps = (c: ServiceContext) => {
    const examined = ofKind(reported(world, c, "customs"), "check-up");
    const groupCount = examined.filter(({ isOfGroup }) => isOfGroup).length;
    // The average below divides this by the number of check-ups, so a customer who was examined
    // twice weighs twice.
    const { amount } = incomeIn(c)(examined);
    return {
      totalCount: examined.length,
      groupCount,
      personalCount: examined.length - groupCount,
      amount,
      amountPerPatient: mean(amount, examined.length),
    };
  };

  const wards = (c: ServiceContext) => {
    const { beginDate = "", endDate } = c.req.query();
    // Read without a first day, because patients admitted before the period may still be in the
    // ward during it.
    const admitted = books.read("admissions", { clinics: reportedClinics(world, c), lastDay: endDate });
    // Take a period from the 10th to the 20th and four stays: 5th to 12th, 3rd to 7th, 15th to
    // 25th, and from the 11th without a discharge. Two are gone by the 20th, one of them
    // discharged within the period, two were admitted within it, and 4 - 2 = 2 are in hospital at
    // its end.
    const figuresOf = (all: readonly Admission[]) => {
      const gone = all.filter(({ dischargeDay }) => dischargeDay && (!endDate || dischargeDay <= endDate));
      const discharged = gone.filter(({ dischargeDay }) => dischargeDay! >= beginDate);
      return {
        admittedCount: all.filter(({ day }) => day >= beginDate).length,
        dischargedCount: discharged.length,
        inHospitalCount: all.length - gone.length,
        averageDays: mean(total(discharged.map(({ days }) => days)), discharged.length),
      };
    };
    const data = [...groupedBy(admitted, ({ ward }) => ward)].map(([wardName, all]) => ({
      wardName,
      ...figuresOf(all),
    }));
    return { data, summary: figuresOf(admitted), total: data.length };
  };

  /** The figures about a patient from the whole chain. */
  const patientIndex = (c: ServiceContext) => {
    // The route has no `readers` middleware, so this check must stay ahead of the reads.
    requireOneOf(c, caregivers, "您没有查看患者的权限");
    const { patientId } = c.req.query();
    const clinics = world.store(People).chainClinics(c.var.session.clinic.chainId);
    const customs = books.read("customs", { clinics }).filter(({ bill }) => bill.customer === patientId);
    const paid = books.read("earnings", { clinics }).filter(({ bill }) => bill.customer === patientId);
    // A patient without customs or earnings in the chain gets no row at all, rather than a row of
    // zeros. One who only came for a check-up does get a row, with both counts at 0.
    if (customs.length + paid.length === 0) return [];
    const counts = { outpatientCount: ofKind(customs, "visit").length, retailCount: ofKind(customs, "sale").length };
    return [
      { patientId, ...counts, cumulativeAmount: amountOf(paid), payCount: distinctCount(paid, ({ bill }) => bill.id) },
    ];
  };

  const readers = readersOf(world, "operations");
  // Also admits employees whose `employeeId` parameter is their own id. Handlers behind it must
  // narrow their entries by that same parameter, as `visitsOf` does, or such employees would see
  // other people's figures.
  const readersAndDoctor = readersOf(world, "operations", "employeeId");
  return (
    area()
      .get("/stat/management/general", readers, (c) => ok(c, flow(c)))
      .get("/stat/management/daily/report", readers, (c) => ok(c, outpatients(c)))
      .get("/stat/management/outpatient/daily", readersAndDoctor, (c) => ok(c, outpatients(c)))
      .get("/stat/outpatient/summary", readersAndDoctor, (c) => ok(c, visitFiguresIn(c)(visitsOf(c))))
      .get("/stat/management/revenue/retail", readers, (c) => ok(c, retail(c)))
      .get("/sc/stat/his/pe/order/patient/analyse", readers, (c) => ok(c, checkUps(c)))
      // only this report is answered without the usual `data` envelope
      .get("/sc/stat/his/inpatient/work/report/ward", readers, (c) => c.json(wards(c)))
      .get("/stat/patient/index", (c) => ok(c, { rows: patientIndex(c) }))
  );
}
