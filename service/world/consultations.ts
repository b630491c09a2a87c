import { isSameDay } from "date-fns";
import { OutpatientConsultationStatus, OutpatientInvoiceStatus } from "../../src/outpatient/data/outpatient-codes";
import { isWithin } from "../dates";
import { type Json, ServiceError } from "../http";
import { newId } from "../ids";
import { matches } from "../pinyin";
import { contentOf, goodsIdOf, orderedForms, partsOf } from "./consultation-forms";
import { isCharged, pricedSheet } from "./consultation-prices";
import { exampleConsultations } from "./example-consultations";
import { Catalogue, nameOf } from "./goods";
import { type PatientOrder, PatientOrders } from "./patient-orders";
import type { Patient } from "./patients";
import { type Clinic, isManager, type Member } from "./people";
import type { World } from "./world";

/** One visit's consultation sheet. */
export interface Consultation {
  id: string;
  clinic: Clinic;
  /** nothing while the doctor hasn't named the patient */
  order?: PatientOrder;
  doctor?: Member | undefined;
  status: OutpatientInvoiceStatus;
  statusModified: Date;
  created: Date;
  /** when the visit ended */
  diagnosed?: Date;
  /** the medical record, the prescriptions and all else that clients sent, with the prices worked out */
  sheet: Json;
  chargeSheetId?: string;
}

/** What the cashier's side knows of a form or line. */
export interface ChargedPart {
  chargeStatus: number;
  receivableFee?: number;
  receivedPrice?: number;
  refundedFee?: number;
}

/** What a doctor sends to end a visit, or to change one that has ended. */
export interface Visit {
  patient: Patient;
  doctor: Member;
  sheet: Json;
}

type Watcher = (consultation: Consultation) => void;

/** The doctors' queues and everything that was ever prescribed. */
export class Consultations {
  private readonly consultations: Consultation[] = [];
  private readonly watchers: Watcher[] = [];

  constructor(private readonly world: World) {
    for (const { patient, doctor, started, ended, sheet } of exampleConsultations(world)) {
      const order = world.store(PatientOrders).open(doctor.clinic, patient, started);
      const consultation = this.open(doctor.clinic, { order, doctor, sheet, created: started });
      if (ended) this.finish(consultation, { patient, doctor, sheet: consultation.sheet }, ended);
    }
  }

  find(chainId: string, id: string | undefined): Consultation | undefined {
    return this.consultations.find((one) => one.id === id && one.clinic.chainId === chainId);
  }

  findByOrder(order: PatientOrder): Consultation | undefined {
    return this.consultations.find((one) => one.order === order);
  }

  findByRecord(chainId: string, medicalRecordId: string | undefined): Consultation | undefined {
    return this.consultations.find(
      ({ clinic, sheet }) => clinic.chainId === chainId && sheet.medicalRecord.id === medicalRecordId,
    );
  }

  /** By one of its prescriptions. */
  findByForm(chainId: string, formId: string): Consultation | undefined {
    return this.consultations.find(({ clinic, sheet }) => clinic.chainId === chainId && partsOf(sheet).has(formId));
  }

  /** those by chat */
  get online(): Consultation[] {
    return this.consultations.filter(({ sheet }) => sheet.isOnline);
  }

  /**
   * A doctor's own sheets and those that wait for any doctor; a manager's are all of the clinic. Who waits comes first,
   * in the order of arrival, then who was seen last. Without days they are today's, or all that match the keyword.
   */
  queueOf(member: Member, keyword?: string, firstDay?: string, lastDay?: string): Consultation[] {
    const isWanted = ({ order, created, sheet }: Consultation) => {
      if (keyword && !(order && (order.no === keyword || matches(keyword, order.patient, order.patient.mobile))))
        return false;
      if (firstDay || lastDay) return isWithin(created, firstDay, lastDay);
      return !!keyword || isSameDay(created, this.world.now()) || isChatOpen(sheet);
    };
    const queue = this.consultations.filter(
      (one) =>
        one.clinic === member.clinic && (!one.doctor || one.doctor === member || isManager(member)) && isWanted(one),
    );
    const { waitVisit } = OutpatientInvoiceStatus;
    return queue.sort((one, other) => {
      if (one.status !== other.status) return one.status === waitVisit ? -1 : 1;
      const sinceArrival = one.created.getTime() - other.created.getTime();
      return one.status === waitVisit ? sinceArrival : -sinceArrival;
    });
  }

  /** A patient's visits that have ended, in any clinic of the chain, the latest first. */
  historyOf(patient: Patient): Consultation[] {
    return this.consultations
      .filter(({ order, diagnosed }) => diagnosed && order?.patient === patient)
      .sort((one, other) => other.diagnosed!.getTime() - one.diagnosed!.getTime());
  }

  /** Puts a patient into the queue, or begins a sheet for one whom the doctor has yet to name. */
  open(clinic: Clinic, details: Partial<Consultation> = {}): Consultation {
    const consultation = newConsultation(clinic, this.world.now(), details);
    this.consultations.push(consultation);
    this.publish(consultation);
    return consultation;
  }

  /** Takes over a visit that was in no queue. A device that got no answer sends it again: then it is the same. */
  add(clinic: Clinic, visit: Visit): Consultation {
    const { draftId } = visit.sheet;
    const known = this.consultations.find(
      (one) => draftId && one.doctor === visit.doctor && one.sheet.draftId === draftId,
    );
    const consultation = known ?? newConsultation(clinic, this.world.now());
    this.finish(consultation, visit);
    return consultation;
  }

  /** Ends the visit; one that has ended gets its changes. */
  finish(consultation: Consultation, { patient, doctor, sheet }: Visit, now = this.world.now()): void {
    consultation.sheet = this.prescribed(consultation, sheet);
    consultation.doctor = doctor;
    const { clinic, order } = consultation;
    if (order?.patient !== patient) consultation.order = this.world.store(PatientOrders).open(clinic, patient, now);
    if (!consultation.diagnosed) {
      consultation.status = OutpatientInvoiceStatus.visited;
      consultation.statusModified = consultation.diagnosed = now;
      const { consultationSheet: chat } = consultation.sheet;
      if (chat) chat.status = Math.max(chat.status, OutpatientConsultationStatus.visited);
    }
    if (!this.consultations.includes(consultation)) this.consultations.push(consultation);
    this.announce(consultation);
  }

  /** Takes over what was bargained, whether the visit has ended or not. */
  bargain(consultation: Consultation, sheet: Json): void {
    consultation.sheet = this.prescribed(consultation, sheet);
    this.announce(consultation);
  }

  /** Any part of the sheet but the prescriptions. */
  change(consultation: Consultation, members: Json): void {
    const { sheet } = consultation;
    const medicalRecord = recordOf(sheet, members.medicalRecord ?? sheet.medicalRecord);
    consultation.sheet = { ...sheet, ...members, medicalRecord };
    this.publish(consultation);
  }

  /** Without a sheet: the visit ended, or waits for another doctor. */
  setStatus(consultation: Consultation, status: OutpatientInvoiceStatus, doctor = consultation.doctor): void {
    const { order, diagnosed, sheet } = consultation;
    if (diagnosed) throw new ServiceError(409, "接诊已完成");
    if (status === OutpatientInvoiceStatus.visited) {
      if (!order || !doctor) throw new ServiceError(400, "请先选择患者和医生");
      this.finish(consultation, { patient: order.patient, doctor, sheet });
    } else {
      Object.assign(consultation, { doctor, statusModified: this.world.now() });
      this.publish(consultation);
    }
  }

  remove(consultation: Consultation): void {
    if (consultation.diagnosed) throw new ServiceError(409, "接诊已完成，不能删除");
    this.consultations.splice(this.consultations.indexOf(consultation), 1);
    this.publish(consultation);
  }

  /** Hears of each sheet whose visit has ended: at once of those so far, then whenever one ends or is changed. */
  watch(watcher: Watcher): void {
    this.consultations.filter(({ diagnosed }) => diagnosed).forEach(watcher);
    this.watchers.push(watcher);
  }

  /** Tells what was charged, by the ids of forms and lines. The others were not. */
  setCharge(consultation: Consultation, chargeSheetId: string, charged: ReadonlyMap<string, ChargedPart>): void {
    consultation.chargeSheetId = chargeSheetId;
    for (const [id, part] of partsOf(consultation.sheet)) {
      for (const member of chargeMembers) delete part[member];
      Object.assign(part, charged.get(id));
      if (part.medicinePriceInfo) Object.assign(part.medicinePriceInfo, charged.get(id));
    }
    this.publish(consultation);
  }

  /** The sheet as it will be stored. What was charged stays as it is, or the sheet is refused. */
  private prescribed({ clinic, sheet: before }: Consultation, sent: Json): Json {
    const catalogue = this.world.store(Catalogue);
    const { isOnline, consultationSheet, registration } = before;
    const medicalRecord = recordOf(before, sent.medicalRecord);
    const sheet = { ...structuredClone(sent), isOnline, consultationSheet, registration, medicalRecord };
    identify(sheet, before);
    keepCharged(sheet, before);
    for (const { lines } of orderedForms(sheet)) for (const line of lines) requireComplete(catalogue, line);
    return pricedSheet(catalogue, clinic.clinicId, sheet);
  }

  private announce(consultation: Consultation): void {
    if (consultation.diagnosed) for (const watcher of this.watchers) watcher(consultation);
    this.publish(consultation);
  }

  private publish({ id, clinic: { clinicId } }: Consultation): void {
    this.world.push.publish("outpatientMessage", { id, clinicId }, { clinicId });
  }
}

function newConsultation(clinic: Clinic, now: Date, details: Partial<Consultation> = {}): Consultation {
  const { created = now, sheet, ...others } = details;
  return {
    id: newId(),
    clinic,
    status: OutpatientInvoiceStatus.waitVisit,
    statusModified: created,
    created,
    sheet: { registrationFee: 0, ...sheet, medicalRecord: { id: newId(), ...sheet?.medicalRecord } },
    ...others,
  };
}

/** Patients write for days. */
const isChatOpen = ({ consultationSheet }: Json): boolean =>
  consultationSheet?.status < OutpatientConsultationStatus.finish;

const chargeMembers = ["chargeStatus", "receivableFee", "receivedPrice", "refundedFee"] as const;

/** A part copied from another sheet has the id of its model. */
function identify(next: Json, before: Json): void {
  const known = partsOf(before);
  for (const { form, lines } of orderedForms(next)) {
    for (const part of [form, ...lines]) {
      if (!part.id || !known.has(part.id)) part.id = newId();
      part.keyId ||= part.id;
    }
  }
}

/** Only the cashier's side says what was charged, and that can't be changed here. */
function keepCharged(next: Json, before: Json): void {
  const parts = partsOf(next);
  for (const part of parts.values()) for (const member of chargeMembers) delete part[member];
  for (const [id, part] of partsOf(before)) {
    if (!isCharged(part)) continue;
    const sent = parts.get(id);
    if (contentOf(sent) !== contentOf(part))
      throw new ServiceError(409, `${part.displayName ?? "处方"}已收费，不能修改`);
    Object.assign(sent!, part);
  }
}

function requireComplete(catalogue: Catalogue, line: Json): void {
  const goods = catalogue.find(goodsIdOf(line));
  const name = (goods && nameOf(goods)) ?? line.displayName ?? "项目";
  if (goods?.disableSell) throw new ServiceError(409, `${name}已停用，请移除后再提交`);
  if (!(Number(line.unitCount ?? line.eqUnitCount) > 0)) throw new ServiceError(400, `请填写${name}的数量`);
}

/** The record of a sheet keeps its id, whoever sends it. Clients send the obstetrical history as JSON text. */
function recordOf({ medicalRecord: before }: Json, sent: Json | undefined): Json {
  if (!sent) return before;
  return { ...sent, obstetricalHistory: listOrText(sent.obstetricalHistory), id: before.id };
}

function listOrText(history: unknown): unknown {
  if (typeof history !== "string") return history;
  try {
    return JSON.parse(history);
  } catch {
    return history || undefined;
  }
}
