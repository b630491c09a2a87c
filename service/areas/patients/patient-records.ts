import { sub } from "date-fns";
import { ageOn, fromDay, toDay } from "../../dates";
import { found, type Json, ServiceError } from "../../http";
import { withPinyin } from "../../pinyin";
import { patientSources } from "../../world/patients/example-patients";
import { tagsOf } from "../../world/patients/patient-tags";
import { type Patient, type PatientDetails, Patients, patientTexts } from "../../world/patients/patients";
import { type Clinic, isDoctor, type Member, People } from "../../world/people/people";
import type { World } from "../../world/world";

// Patients in the form in which the client's records expect and send them.

export function patientRecord(world: World, patient: Patient) {
  const { membership, deliveryAddresses, pastHistory, sourceId, sourceFrom, ...details } = patient;
  return {
    ...details,
    age: patient.birthday && ageOn(world.now(), patient.birthday),
    patientSource: world.store(Patients).sourceOf(patient),
    isMember: membership ? 1 : 0,
    tags: tagsOf(patient),
  };
}

export function memberRecord({ id, chainId, membership }: Patient) {
  if (!membership) return undefined;
  const { type, passwordDigest, ...balance } = membership;
  return {
    chainId,
    patientId: id,
    status: 1,
    memberTypeId: type.id,
    memberType: { id: type.id, chainId, name: type.name, status: 1 },
    ...balance,
  };
}

/** The patient's details in a request. Null and an empty text clear a detail. */
export function patientDetails(world: World, json: Json): PatientDetails {
  const details: PatientDetails = {};
  for (const name of patientTexts) {
    if (json[name] !== undefined)
      details[name] = json[name] === null ? undefined : String(json[name]).trim() || undefined;
  }
  if (json.marital !== undefined) details.marital = json.marital ?? undefined;
  if (details.birthday && !fromDay(details.birthday)) throw new ServiceError(400, "出生日期不正确");
  if (json.age && !details.birthday) {
    const { year = 0, month = 0, day = 0 } = json.age;
    details.birthday = toDay(sub(world.now(), { years: year, months: month, days: day }));
  }
  return details;
}

/** The patient of a sheet in a request: a known one by id, a new one by name, or undefined. */
export function namedPatient(world: World, clinic: Clinic, sheet: Json): Patient | undefined {
  const { patient, patientId, localDraftId, draftId = localDraftId } = sheet;
  const patients = world.store(Patients);
  const id = patient ? patient.id : patientId;
  if (id) return found(patients.find(clinic.chainId, id), "患者不存在");
  return patient?.name?.trim() ? patients.register(clinic, patientDetails(world, patient), draftId) : undefined;
}

/**
 * The ways in which patients find the chain, each with its choices. Recommending patients are left out: there are too
 * many, so the client searches for them.
 */
export function sourceTree(world: World, chainId: string) {
  const members = world.store(People).members.filter(({ clinic }) => clinic.chainId === chainId);
  const people: Record<string, Member[]> = { "source-doctor": members.filter(isDoctor), "source-staff": members };
  return patientSources.map(({ id, name, children }) => {
    const employees = new Set(people[id]?.map(({ employee }) => employee));
    const staff = [...employees].map(({ id, name, namePy, namePyFirst }) => ({ id, name, namePy, namePyFirst }));
    return { id, name, children: people[id] ? staff : children?.map((child) => withPinyin(child, "person")) };
  });
}
