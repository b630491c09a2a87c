/*
 * Puts together who works on which phone. `work` merges the steps of several desks into one
 * worker, `onSecondPhone` gives the same person another phone, and `teams` lists who shares a day.
 * Workers without a team of their own are built once and appear in several teams.
 */
import type { PersonKey } from "@service/world/people/example-people";
import { bills } from "./bills";
import { chainStock } from "./chain-stock";
import { chats } from "./chats";
import { dispensing } from "./dispensing";
import { everybody } from "./everybody";
import { interruptions, nights } from "./interruptions";
import { registrations } from "./registrations";
import { sales } from "./sales";
import type { Steps } from "./steps";
import { stock } from "./stock";
import { treatments } from "./treatments";
import { visits } from "./visits";

/** Somebody at work on a phone. */
export interface Worker {
  /** the owner's, with a number behind it for another phone of his */
  name: string;
  steps: Steps;
}

/**
 * Merges into a new object, so the desks' own steps stay as they are. Of two steps with the same
 * name the later one wins, and `everybody` comes last.
 */
const work = (person: PersonKey, ...desks: Steps[]): Worker => ({
  name: person,
  steps: Object.assign({}, ...desks, everybody),
});
/**
 * The copy shares its steps with the first phone. `cashier` becomes `cashier2`, and `Phone.signIn`
 * strips one digit from the end to find the person again, so this can't be applied twice.
 */
const onSecondPhone = (worker: Worker): Worker => ({ ...worker, name: `${worker.name}2` });

const cashier = work("cashier", bills, sales, registrations);
const doctor = work("doctor", visits, chats);
const pharmacist = work("pharmacist", dispensing);
const manager = work("manager", stock, chainStock);
const owner = work("owner", visits, bills, sales, dispensing, registrations);
const dentist = work("dentist", visits, bills, sales, dispensing, registrations);

/** Who works together. Each day belongs to one of these teams. */
export const teams: Worker[][] = [
  [cashier, doctor, pharmacist, onSecondPhone(pharmacist)],
  [cashier, onSecondPhone(cashier), doctor, onSecondPhone(doctor)],
  [
    cashier,
    doctor,
    work("nurse", treatments, registrations, nights),
    work("therapist", treatments),
    work("stockKeeper", stock),
  ],
  [owner, onSecondPhone(owner)],
  [work("travellingDoctor", visits, interruptions, nights), work("cashier", bills, sales, registrations, nights)],
  [dentist, work("dentalConsultant", visits, registrations)],
  // both see the doctor's patients
  [doctor, work("manager", visits, registrations, nights), cashier],
  [manager, onSecondPhone(manager), work("stockKeeper", stock), work("pharmacist", dispensing, nights)],
  [work("shopAssistant", sales, bills, dispensing), work("shopkeeper", bills, stock)],
];
