/*
 * Holds the appointments that patients have asked for, beginning with pending examples. The
 * constructor turns each entry of `examples` into a request, looking up its clinic, patient and
 * doctor in the stores of the same `world`. Days count from the world's clock, so the examples lie
 * ahead of it.
 */
import { addDays, subHours } from "date-fns";
import { PatientRegAuditStatus } from "../../src/registration/data/registration-codes";
import { newId } from "../ids";
import { examplePatients, type PatientKey } from "./example-patients";
import { exampleClinics, examplePeople, type PersonKey } from "./example-people";
import { type Patient, Patients } from "./patients";
import { type Clinic, type Member, People } from "./people";
import type { World } from "./world";

/** A patient has asked for an appointment; the front desk says yes or no. */
export interface AppointmentRequest {
  id: string;
  clinic: Clinic;
  patient: Patient;
  doctor: Member;
  day: Date;
  /** "HH:mm" */
  start: string;
  end: string;
  status: PatientRegAuditStatus;
  created: Date;
}

const examples: { patient: PatientKey; doctor: PersonKey; inDays: number; start: string; end: string }[] = [
  { patient: "elder", doctor: "doctor", inDays: 1, start: "09:00", end: "09:30" },
  { patient: "namesake", doctor: "travellingDoctor", inDays: 2, start: "14:00", end: "14:30" },
];

export class AppointmentRequests {
  readonly requests: AppointmentRequest[];

  constructor(world: World) {
    const people = world.store(People);
    const now = world.now();
    // `inDays` serves twice: a request for 2 days ahead was made 2 hours ago. The `!` marks rely
    // on example data that fits together, such as a doctor who works in the patient's clinic.
    this.requests = examples.map(({ patient, doctor, inDays, start, end }) => {
      const { id, clinic: clinicKey } = examplePatients[patient];
      const clinic = people.clinic(exampleClinics[clinicKey].clinicId)!;
      return {
        id: newId(),
        clinic,
        patient: world.store(Patients).find(clinic.chainId, id)!,
        doctor: people.member(examplePeople[doctor].id, clinic.clinicId)!,
        day: addDays(now, inDays),
        start,
        end,
        status: PatientRegAuditStatus.pending,
        created: subHours(now, inDays),
      };
    });
  }

  of(clinic: Clinic): AppointmentRequest[] {
    // Compares objects, not ids, so an equal copy of the clinic finds nothing.
    return this.requests.filter((request) => request.clinic === clinic);
  }
}
