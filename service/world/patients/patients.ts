import { assignPresent } from "../../../src/common-base-module/merge";
import { toDay } from "../../dates";
import { ServiceError } from "../../http";
import { newId } from "../../ids";
import { matches, withPinyin } from "../../pinyin";
import { digest } from "../../secrets";
import { exampleClinics } from "../people/example-people";
import { type Clinic, People } from "../people/people";
import type { World } from "../world";
import { detailsOf, type ExamplePatient, examplePatients, patientSources } from "./example-patients";
import { type MemberType, MemberTypes } from "./member-types";

/** The texts that a client may change. */
export const patientTexts = [
  "name",
  "birthday",
  "sex",
  "countryCode",
  "mobile",
  "idCard",
  "idCardType",
  "addressProvinceId",
  "addressProvinceName",
  "addressCityId",
  "addressCityName",
  "addressDistrictId",
  "addressDistrictName",
  "addressDetail",
  "addressGeo",
  "sourceId",
  "sourceFrom",
  "remark",
  "sn",
  "profession",
  "company",
  "pastHistory",
  "weight",
  "visitReason",
  "ethnicity",
] as const;

export type PatientDetails = { [name in (typeof patientTexts)[number]]?: string | undefined } & {
  marital?: number | undefined;
};

export interface Patient extends PatientDetails {
  id: string;
  chainId: string;
  /** the clinic that took the patient in */
  clinicId: string;
  name: string;
  namePy: string;
  namePyFirst: string;
  created: Date;
  membership?: Membership;
  /** where medicines are sent */
  deliveryAddresses: DeliveryAddress[];
}

export interface Membership {
  type: MemberType;
  /** the balance of paid-in money and of bonus money */
  principal: number;
  present: number;
  points: number;
  pointsTotal: number;
  created: Date;
  passwordDigest: string;
}

export interface DeliveryAddress {
  id: string;
  [member: string]: unknown;
}

/** The patients. All clinics of a chain share them. */
export class Patients {
  private readonly patients: Patient[] = [];
  private readonly draftIds = new Map<Patient, string>();

  constructor(private readonly world: World) {
    const people = world.store(People);
    for (const example of Object.values<ExamplePatient>(examplePatients)) {
      const clinic = people.clinic(exampleClinics[example.clinic].clinicId)!;
      const patient = this.create(clinic, detailsOf(example, world.now()));
      patient.id = example.id;
      if (!example.member) continue;
      const { level, ...balance } = example.member;
      const type = world.store(MemberTypes).of(patient.chainId)[level === "gold" ? 1 : 0]!;
      const passwordDigest = digest(patient.id, example.mobile!.slice(-6));
      const membership = { type, ...balance, pointsTotal: balance.points, created: patient.created, passwordDigest };
      patient.membership = membership;
    }
  }

  find(chainId: string, id: string | undefined): Patient | undefined {
    return this.patients.find((patient) => patient.id === id && patient.chainId === chainId);
  }

  /** Finds patients by name, pinyin, initials, mobile or file number. Those of the own clinic come first. */
  search({ chainId, clinicId }: Clinic, keyword: string | undefined): Patient[] {
    const isElsewhere = (patient: Patient) => Number(patient.clinicId !== clinicId);
    return this.patients
      .filter((patient) => patient.chainId === chainId && matches(keyword, patient, patient.mobile, patient.sn))
      .sort((one, other) => isElsewhere(one) - isElsewhere(other));
  }

  /** Checks a member's password. For example members it is the last six digits of their mobile number. */
  requireMemberPassword({ id, membership }: Patient, password: unknown): void {
    if (!password) throw new ServiceError(400, "请输入会员卡密码");
    if (membership?.passwordDigest !== digest(id, String(password))) throw new ServiceError(400, "会员卡密码错误");
  }

  /**
   * Registers a patient, unless he is already known by name and either id card or mobile. His file then only gets what
   * it lacks. A patient without a number is recognised by the draft of the device, if that is sent again.
   */
  register(clinic: Clinic, details: PatientDetails, draftId?: string): Patient {
    const namesakes = this.ofChain(clinic.chainId).filter(({ name }) => name === details.name);
    const drafted = namesakes.find((patient) => draftId && this.draftIds.get(patient) === draftId);
    if (drafted) return this.change(drafted, details);
    const known = namesakes.find((patient) =>
      patient.idCard && details.idCard
        ? patient.idCard === details.idCard
        : !!details.mobile && patient.mobile === details.mobile,
    );
    if (known) return this.change(known, assignPresent<PatientDetails>({ ...details }, known));
    const patient = this.create(clinic, details);
    if (draftId) this.draftIds.set(patient, draftId);
    return patient;
  }

  /** Changes a patient. Members of `details` without a value are cleared; missing ones are kept. */
  change(patient: Patient, details: PatientDetails): Patient {
    const changed = { ...patient, ...details };
    if (!changed.name?.trim()) throw new ServiceError(400, "请输入患者姓名");
    if (changed.birthday && changed.birthday > toDay(this.world.now()))
      throw new ServiceError(400, "出生日期不能晚于今天");
    const owner = changed.sn && this.ofChain(patient.chainId).find(({ sn }) => sn === changed.sn);
    if (owner && owner !== patient) throw new ServiceError(400, `档案号已被${owner.name}使用`);
    return Object.assign(patient, withPinyin({ ...changed, name: changed.name.trim() }, "person"));
  }

  /** The patient's source in the client's form, with the patient, employee or choice that belongs to it. */
  sourceOf({ chainId, sourceId, sourceFrom }: Pick<Patient, "chainId" | "sourceId" | "sourceFrom">) {
    const source = patientSources.find(({ id }) => id === sourceId);
    if (!source) return undefined;
    const from =
      source.children?.find(({ id }) => id === sourceFrom) ??
      this.find(chainId, sourceFrom) ??
      this.world.store(People).employee(sourceFrom ?? "");
    return { id: source.id, name: source.name, sourceFrom, sourceFromName: from?.name };
  }

  private create({ chainId, clinicId }: Clinic, details: PatientDetails): Patient {
    const blank = { id: newId(), chainId, clinicId, name: "", namePy: "", namePyFirst: "", deliveryAddresses: [] };
    const patient = this.change({ ...blank, created: this.world.now() }, details);
    patient.sn ??= this.nextFileNumber(chainId);
    this.patients.push(patient);
    return patient;
  }

  ofChain(chainId: string): Patient[] {
    return this.patients.filter((patient) => patient.chainId === chainId);
  }

  private nextFileNumber(chainId: string): string {
    const numbers = this.ofChain(chainId).map(({ sn }) => Number(sn) || 0);
    return String(Math.max(0, ...numbers) + 1).padStart(6, "0");
  }
}
