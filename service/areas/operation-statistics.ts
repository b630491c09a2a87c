/*
 * Answers three management reports: general patient flow, outpatient visits per day and retail
 * sales. Visits and paid-for retail sheets of the whole chain are first brought into one list of
 * dated events, which is then narrowed to the reported clinics and to the requested period. The
 * wider lists are kept beside the narrow one, because whether somebody is a new customer depends
 * on events before the period. Money comes from the earnings of the same clinics and period and is
 * joined to visits through the charge sheet's id.
 */
import { ChargeInvoiceType } from "../../src/charge/data/charge-codes";
import { RegistrationRevisitStatus } from "../../src/registration/data/registration-codes";
import { isWithin, toDay } from "../dates";
import { area, ok, type ServiceContext } from "../http";
import { total } from "../money";
import { Charges } from "../world/charges";
import { type Consultation, Consultations } from "../world/consultations";
import { type Earning, Earnings, groupedBy } from "../world/earnings";
import { Patients } from "../world/patients";
import { People } from "../world/people";
import type { World } from "../world/world";
import { reportedClinics } from "./statistics";

/** Somebody was treated, or has bought something. */
interface Custom {
  /** the patient; of a buyer without a name the sale */
  who: string;
  clinicId: string;
  /**
   * The time of the diagnosis for a visit, the creation of the first transaction for a sale.
   */
  date: Date;
  /**
   * Set for a visit and absent for a sale; the reports tell the two apart by this alone.
   */
  visit?: Consultation;
}

const amountOf = (earnings: readonly Earning[]) => total(earnings.map(({ amount }) => amount));
/**
 * A set, so a patient with two visits and one purchase counts once.
 */
const peopleIn = (customs: readonly Custom[]) => new Set(customs.map(({ who }) => who));

/** Who came to the clinics, and what for. */
export function operationStatistics(world: World) {
  const customOf = (chainId: string): Custom[] => {
    const visits = world
      .store(Patients)
      .ofChain(chainId)
      .flatMap((patient) => world.store(Consultations).historyOf(patient));
    const clinics = world.store(People).chainClinics(chainId);
    const sheets = clinics.flatMap(({ clinicId }) => world.store(Charges).list(clinicId, {}));
    // Requiring a transaction also guarantees the `transactions[0]` from which a sale gets its
    // date.
    const sales = sheets.filter(
      ({ type, transactions }) => type === ChargeInvoiceType.retail && transactions.length > 0,
    );
    return [
      ...visits.map((visit) => ({
        ...{ who: visit.order!.patient.id, clinicId: visit.clinic.clinicId, date: visit.diagnosed!, visit },
      })),
      ...sales.map(({ id, patient, clinic, transactions }) => ({
        ...{ who: patient?.id ?? id, clinicId: clinic.clinicId, date: transactions[0]!.created },
      })),
    ];
  };

  const asked = (c: ServiceContext) => {
    const { beginDate, endDate } = c.req.query();
    const clinicIds = reportedClinics(world, c).map(({ clinicId }) => clinicId);
    const ofChain = customOf(c.var.session.clinic.chainId);
    // Not yet cut to the period: the reports search this list for earlier customs of the same
    // people.
    const ofClinics = ofChain.filter(({ clinicId }) => clinicIds.includes(clinicId));
    const customs = ofClinics.filter(({ date }) => isWithin(date, beginDate, endDate));
    const earnings = world.store(Earnings).of(clinicIds, beginDate, endDate);
    return { ofChain, ofClinics, customs, earnings, beginDate };
  };

  const flow = (c: ServiceContext) => {
    const { ofChain, ofClinics, customs, earnings, beginDate } = asked(c);
    const people = peopleIn(customs);
    // Days are compared as text, and a custom on the begin day itself is not before the period.
    const isBefore = ({ date }: Custom) => toDay(date) < (beginDate ?? "");
    // Counts the people of the period without an earlier custom in the given list. If A, B and C
    // came and only A had been to another clinic of the chain before, the clinics have 3 new
    // customers and the chain has 2.
    const newAmong = (all: readonly Custom[]) => {
      const known = peopleIn(all.filter(isBefore));
      return [...people].filter((who) => !known.has(who)).length;
    };
    const visits = customs.flatMap(({ visit }) => visit ?? []);
    const paid = new Set(earnings.map(({ sheet }) => sheet.id));
    const [inClinics, inChain] = [newAmong(ofClinics), newAmong(ofChain)];
    // Arrivals count people, retail traffic counts events: 10 customs with 7 visits leave 3 sales,
    // even if one person made all of them.
    return {
      arrivalPeopleCount: people.size,
      patientCompletePayCount: visits.filter(({ chargeSheetId = "" }) => paid.has(chargeSheetId)).length,
      retailTraffic: customs.length - visits.length,
      ...{ clinicNewCustomers: inClinics, clinicOldCustomers: people.size - inClinics },
      ...{ chainClinicNewCustomers: inChain, chainClinicOldCustomers: people.size - inChain },
      ...visitFigures(visits, earnings),
    };
  };

  const outpatients = (c: ServiceContext) => {
    const { customs, earnings } = asked(c);
    const visits = customs.flatMap(({ visit }) => visit ?? []);
    // Groups exist only for days with visits, so the report has no rows for days without any.
    const days = [...groupedBy(visits, ({ diagnosed }) => toDay(diagnosed!))].sort(([one], [other]) =>
      one < other ? -1 : 1,
    );
    // Each day gets the earnings of the whole period, and `visitFigures` picks those of the day's
    // visits. Money received on Wednesday for a visit on Monday therefore appears under Monday.
    return {
      data: days.map(([date, ofDay]) => ({ date, ...visitFigures(ofDay, earnings) })),
      summary: visitFigures(visits, earnings),
    };
  };

  const retail = (c: ServiceContext) => {
    const { ofClinics, customs, earnings, beginDate = "" } = asked(c);
    const known = peopleIn(ofClinics.filter(({ date }) => toDay(date) < beginDate));
    const sales = customs.filter(({ visit }) => !visit);
    const isOld = (who: string) => known.has(who);
    const oldPatientCount = sales.filter(({ who }) => isOld(who)).length;
    const sold = earnings.filter(({ sheet }) => sheet.type === ChargeInvoiceType.retail);
    // The fallback to the sheet's id must match how `customOf` fills `who`, or nameless buyers
    // would not be found among the known ones.
    const oldAmount = amountOf(sold.filter(({ sheet }) => isOld(sheet.patient?.id ?? sheet.id)));
    // Counts are per sale, not per buyer. The new amount is the remainder, so both parts add up to
    // what was sold: 500 in total with 180 from known buyers leaves 320.
    return {
      ...{ patientCount: sales.length, oldPatientCount, newPatientCount: sales.length - oldPatientCount },
      ...{ oldAmount, newAmount: total([amountOf(sold), -oldAmount]) },
    };
  };

  return area()
    .get("/stat/management/general", (c) => ok(c, flow(c)))
    .get("/stat/management/daily/report", (c) => ok(c, outpatients(c)))
    .get("/stat/management/revenue/retail", (c) => ok(c, retail(c)));
}

function visitFigures(visits: readonly Consultation[], earnings: readonly Earning[]) {
  // Any status other than `again` makes a first visit, so the two counts add up to the number of
  // visits.
  const returning = visits.filter(({ sheet }) => sheet.revisitStatus === RegistrationRevisitStatus.again);
  const first = visits.filter((visit) => !returning.includes(visit));
  const amount = (some: readonly Consultation[]) => {
    const sheetIds = new Set(some.map(({ chargeSheetId }) => chargeSheetId));
    return amountOf(earnings.filter(({ sheet }) => sheetIds.has(sheet.id)));
  };
  return {
    ...{ patientCompleteCount: visits.length, firstVisitPatientCount: first.length, firstVisitAmount: amount(first) },
    ...{ returnVisitPatientCount: returning.length, returnVisitAmount: amount(returning) },
  };
}
