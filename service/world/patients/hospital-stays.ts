/*
 * Keeps the example stays in long-term care and works out their length and fees. The stays are
 * built once, each with its own visit opened in `PatientOrders`, and no method here adds or ends
 * one. Fees aren't stored: `feesOf` multiplies the daily prices by `daysOf` at each call, so the
 * amount of a running stay grows from day to day.
 */
import { addDays, addHours, differenceInCalendarDays, startOfDay } from "date-fns";
import { newId } from "../../ids";
import { product, total } from "../../money";
import { exampleClinics, examplePeople } from "../people/example-people";
import { type Member, People } from "../people/people";
import type { World } from "../world";
import { type Advice, type Diagnosis, exampleStays } from "./example-hospital-stays";
import { examplePatients } from "./example-patients";
import { type PatientOrder, PatientOrders } from "./patient-orders";
import { type Patient, Patients } from "./patients";

/** A patient's stay in long-term care, running or ended. */
export interface Stay {
  id: string;
  /** the visit for the whole stay; outpatient visits during the stay are separate */
  order: PatientOrder;
  doctor: Member;
  registered: Date;
  discharged?: { at: Date; reason: string } | undefined;
  diagnoses: (Diagnosis & { id: string })[];
  advices: (Advice & { id: string })[];
  /** the sheet that collects its fees */
  sheet: { id: string; dailyFees: [name: string, price: number][]; paid: number };
}

/**
 * Copies the record, so the shared example data stays without ids.
 */
const withId = <T extends object>(record: T) => ({ ...record, id: newId() });

export class HospitalStays {
  private readonly stays: Stay[];

  constructor(private readonly world: World) {
    const people = world.store(People);
    // Counts from today: day -3 and hour 9 give nine in the morning three days ago.
    const dayAt = (day: number, hour: number) => addHours(startOfDay(addDays(world.now(), day)), hour);
    this.stays = exampleStays.map((example) => {
      const { id, clinic: clinicKey } = examplePatients[example.patient];
      const clinic = people.clinic(exampleClinics[clinicKey].clinicId)!;
      const patient = world.store(Patients).find(clinic.chainId, id)!;
      const registered = dayAt(example.registered, 9);
      const { discharged, dailyFees, paid } = example;
      // The visit is opened with the admission date, because its number begins with the day on
      // which it was created.
      return {
        id: newId(),
        order: world.store(PatientOrders).open(clinic, patient, registered),
        doctor: people.member(examplePeople[example.doctor].id, clinic.clinicId)!,
        registered,
        discharged: discharged && { at: dayAt(discharged.day, 15), reason: discharged.reason },
        diagnoses: example.diagnoses.map(withId),
        advices: example.advices.map(withId),
        sheet: { id: newId(), dailyFees, paid },
      };
    });
  }

  /** A patient's stays, the last one first. */
  of(patient: Patient): Stay[] {
    // `filter` returns a new array, so the sort doesn't reorder `stays`.
    const own = this.stays.filter(({ order }) => order.patient === patient);
    return own.sort((one, other) => other.registered.getTime() - one.registered.getTime());
  }

  /**
   * Looks up by the id of the visit, while `findById` takes the id of the stay itself. Both find
   * nothing if the stay belongs to another chain.
   */
  find(chainId: string, orderId: string | undefined): Stay | undefined {
    return this.stays.find(({ order }) => order.id === orderId && order.clinic.chainId === chainId);
  }

  findById(chainId: string, id: string | undefined): Stay | undefined {
    return this.stays.find((stay) => stay.id === id && stay.order.clinic.chainId === chainId);
  }

  /** The number of days. The day of admission counts, the day of discharge doesn't. */
  daysOf({ registered, discharged }: Stay): number {
    // Compares dates, not hours: from the 1st at 9:00 to the 4th at 15:00 is 3 days. Discharge on
    // the day of admission would give 0 and is raised to 1. A running stay is counted up to today,
    // without today.
    return Math.max(1, differenceInCalendarDays(discharged?.at ?? this.world.now(), registered));
  }

  feesOf(stay: Stay) {
    const days = this.daysOf(stay);
    const rows = stay.sheet.dailyFees.map(([name, price]) => ({ name, totalPrice: product(price, days) }));
    const totalPrice = total(rows.map((row) => row.totalPrice));
    // With daily fees of 80 and 40 over 3 days the total is 360. If 300 is paid, 60 is due; if 500
    // is paid, the result is 0 rather than a negative amount.
    return { rows, totalPrice, needPay: Math.max(0, total([totalPrice, -stay.sheet.paid])) };
  }
}
