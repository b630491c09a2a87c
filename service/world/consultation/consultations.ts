import { isSameDay } from "date-fns";
import { OutpatientConsultationStatus, OutpatientInvoiceStatus } from "../../../src/outpatient/data/outpatient-codes";
import { RegistrationRevisitStatus } from "../../../src/registration/data/registration-codes";
import { isWithin } from "../../dates";
import { type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import { matches } from "../../pinyin";
import { Catalogue } from "../goods/goods";
import { type PatientOrder, PatientOrders } from "../patients/patient-orders";
import type { Patient } from "../patients/patients";
import { type Clinic, isManager, type Member } from "../people/people";
import type { World } from "../world";
import { partsOf } from "./consultation-forms";
import { acceptedSheet, type ChargedPart, markCharged, recordOf } from "./consultation-sheet";
import { exampleConsultations } from "./example-consultations";

/** One visit's consultation sheet. */
export interface Consultation {
  id: string;
  clinic: Clinic;
  /** undefined until the doctor has entered the patient */
  order?: PatientOrder;
  doctor?: Member | undefined;
  status: OutpatientInvoiceStatus;
  statusModified: Date;
  created: Date;
  /** when the visit ended */
  diagnosed?: Date;
  /** the medical record, the prescriptions and everything else from the client, with prices */
  sheet: Json;
  chargeSheetId?: string;
}

/** What a doctor sends to end a visit, or to change one that has ended. */
export interface Visit {
  patient: Patient;
  doctor: Member;
  sheet: Json;
}

type Watcher = (consultation: Consultation) => void;

/** The doctors' queues and all consultation sheets. */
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

  /** Finds the visit of a questionnaire, even if that was filled in before the visit was saved. */
  findByQuestionSheet(chainId: string, id: string): Consultation | undefined {
    return this.consultations.find(
      ({ clinic, sheet }) => clinic.chainId === chainId && sheet.questionSheets?.some((one: Json) => one.id === id),
    );
  }

  findByRecord(chainId: string, medicalRecordId: string | undefined): Consultation | undefined {
    return this.consultations.find(
      ({ clinic, sheet }) => clinic.chainId === chainId && sheet.medicalRecord.id === medicalRecordId,
    );
  }

  /** Finds the visit that a prescription belongs to. */
  findByForm(chainId: string, formId: string): Consultation | undefined {
    return this.consultations.find(({ clinic, sheet }) => clinic.chainId === chainId && partsOf(sheet).has(formId));
  }

  /** consultations by chat */
  get online(): Consultation[] {
    return this.consultations.filter(({ sheet }) => sheet.isOnline);
  }

  /** consultations of patients whom the front desk has registered */
  get registered(): Consultation[] {
    return this.consultations.filter(({ sheet }) => sheet.registration);
  }

  /**
   * A doctor's queue: his own sheets and those without a chosen doctor; for managers all sheets of the clinic. Waiting
   * patients come first, in the order of arrival, then the others, the latest first. Without days it contains today's
   * sheets, or all that match the keyword.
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

  /** Puts a patient into the queue, or creates a sheet for a patient whom the doctor enters later. */
  open(clinic: Clinic, details: Partial<Consultation> = {}): Consultation {
    const { first, again } = RegistrationRevisitStatus;
    const isKnown = !!details.order && this.historyOf(details.order.patient).length > 0;
    const sheet = { revisitStatus: isKnown ? again : first, ...details.sheet };
    const consultation = newConsultation(clinic, this.world.now(), { ...details, sheet });
    this.consultations.push(consultation);
    this.publish(consultation);
    return consultation;
  }

  /** Adds a visit that wasn't in a queue. If a device sends it again because it got no answer, it isn't added twice. */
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
    const { clinic, order, diagnosed } = consultation;
    if (diagnosed && order?.patient !== patient) throw new ServiceError(400, "接诊已完成，不能更换患者");
    consultation.sheet = this.accepted(consultation, sheet);
    consultation.doctor = doctor;
    if (order?.patient !== patient) consultation.order = this.world.store(PatientOrders).open(clinic, patient, now);
    if (!diagnosed) {
      consultation.status = OutpatientInvoiceStatus.visited;
      consultation.statusModified = consultation.diagnosed = now;
      const { consultationSheet: chat } = consultation.sheet;
      if (chat) chat.status = Math.max(chat.status, OutpatientConsultationStatus.visited);
    }
    if (!this.consultations.includes(consultation)) this.consultations.push(consultation);
    this.announce(consultation);
  }

  /** Stores bargained prices, whether the visit has ended or not. */
  bargain(consultation: Consultation, sheet: Json): void {
    consultation.sheet = this.accepted(consultation, sheet);
    this.announce(consultation);
  }

  /** Changes parts of the sheet, except prescriptions. */
  change(consultation: Consultation, members: Json): void {
    const { sheet } = consultation;
    consultation.sheet = { ...sheet, ...members, medicalRecord: recordOf(sheet, members.medicalRecord) };
    this.publish(consultation);
  }

  /** Changes the status without a sheet: the visit ends, or waits for another doctor. */
  setStatus(consultation: Consultation, status: OutpatientInvoiceStatus, doctor = consultation.doctor): void {
    const { order, diagnosed, sheet } = consultation;
    if (diagnosed) throw new ServiceError(400, "接诊已完成");
    if (status === OutpatientInvoiceStatus.visited) {
      if (!order || !doctor) throw new ServiceError(400, "请先选择患者和医生");
      this.finish(consultation, { patient: order.patient, doctor, sheet });
    } else {
      consultation.doctor = doctor;
      this.publish(consultation);
    }
  }

  remove(consultation: Consultation): void {
    if (consultation.diagnosed) throw new ServiceError(400, "接诊已完成，不能删除");
    this.consultations.splice(this.consultations.indexOf(consultation), 1);
    this.publish(consultation);
  }

  /** Calls the watcher for every ended visit, and again whenever one ends or is changed. */
  watch(watcher: Watcher): void {
    this.consultations.filter(({ diagnosed }) => diagnosed).forEach(watcher);
    this.watchers.push(watcher);
  }

  /** Stores which forms and lines are charged, by their ids. All others aren't. */
  setCharge(consultation: Consultation, chargeSheetId: string, charged: ReadonlyMap<string, ChargedPart>): void {
    consultation.chargeSheetId = chargeSheetId;
    markCharged(consultation.sheet, charged);
    this.publish(consultation);
  }

  private accepted({ clinic, sheet }: Consultation, sent: Json): Json {
    return acceptedSheet(this.world.store(Catalogue), clinic, sheet, sent);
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

/** Whether a consultation's chat is still open. It can last several days. */
const isChatOpen = ({ consultationSheet }: Json): boolean =>
  consultationSheet?.status < OutpatientConsultationStatus.finish;
