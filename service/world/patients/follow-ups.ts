/*
 * Holds the follow-ups of patients and the report templates in memory, filled from examples when
 * the store is built. A follow-up starts open and leaves that state through `stop` or `finish`,
 * which both call `requireOpen` first and then set `status` and `closed` together. `finish` also
 * messages the members named in the report. The lists and `partOf` take their date from `dayOf`,
 * so closing a follow-up can move it to another day. Clinics, patients and members are compared as
 * objects, not by id.
 */
import { addDays, endOfDay, isSameDay, startOfDay } from "date-fns";
import { MsgCategory } from "../../../src/data/notifications/message-codes";
import {
  type ModifyRevisitCancelType,
  RevisitEnum,
  RevisitStatus,
  RevisitTab,
  RevisitTemplateType,
  RevisitType,
} from "../../../src/data/revisit/revisit-codes";
import { URLProtocols } from "../../../src/url-dispatcher/url-protocols";
import { ServiceError } from "../../http";
import { newId } from "../../ids";
import { Messages } from "../clinic/messages";
import { exampleClinics, examplePeople } from "../people/example-people";
import { type Clinic, type Employee, type Member, People } from "../people/people";
import type { World } from "../world";
import { exampleFollowUps, exampleTemplates } from "./example-follow-ups";
import { examplePatients } from "./example-patients";
import { type Patient, Patients } from "./patients";

export interface FollowUp {
  id: string;
  clinic: Clinic;
  patient: Patient;
  type: RevisitEnum;
  target: string;
  executor: Employee;
  scheduled: Date;
  status: RevisitStatus;
  /** when it was done or stopped */
  closed?: Date | undefined;
  cancelType?: ModifyRevisitCancelType | undefined;
  mode?: number | undefined;
  result?: string | undefined;
  attachments: object[];
  /**
   * `finish` replaces this list with the one from the report.
   */
  notified: Member[];
}

export interface ResultTemplate {
  id: string;
  /** undefined for templates that all clinics can use */
  clinic?: Clinic;
  /**
   * Set by `saveTemplate`; the example templates have neither author nor clinic.
   */
  author?: Employee;
  type: RevisitTemplateType;
  name: string;
  content: string;
  created: Date;
}

/** An employee's report on a follow-up. */
export type Report = Pick<FollowUp, "mode" | "result" | "attachments" | "notified"> & { executed: Date };

/** Follow-ups of patients, and prepared texts for reporting on them. */
export class FollowUps {
  private readonly followUps: FollowUp[] = [];
  private readonly templates: ResultTemplate[] = [];

  constructor(private readonly world: World) {
    const people = world.store(People);
    const patients = world.store(Patients);
    const now = world.now();
    // `schedule` and `closed.day` are offsets in days from today: with -2, the date is midnight at
    // the start of the day before yesterday.
    for (const { schedule, closed, notify = [], type = RevisitEnum.AFTER_OUTPATIENT, ...example } of exampleFollowUps) {
      const { id, clinic: clinicKey } = examplePatients[example.patient];
      const clinic = people.clinic(exampleClinics[clinicKey].clinicId)!;
      this.followUps.push({
        id: newId(),
        clinic,
        patient: patients.find(clinic.chainId, id)!,
        type,
        target: example.target,
        executor: people.employee(examplePeople[example.executor].id)!,
        scheduled: startOfDay(addDays(now, schedule)),
        status: closed?.status ?? RevisitStatus.waitVisit,
        ...(closed && { closed: startOfDay(addDays(now, closed.day)), mode: closed.mode, result: closed.result }),
        cancelType: closed?.cancelType,
        attachments: [],
        notified: notify.map((key) => people.member(examplePeople[key].id, clinic.clinicId)!),
      });
    }
    for (const [name, content] of exampleTemplates) {
      this.templates.push({ id: newId(), type: RevisitTemplateType.result, name, content, created: now });
    }
  }

  find(clinic: Clinic, id: string | undefined): FollowUp | undefined {
    return this.followUps.find((followUp) => followUp.clinic === clinic && followUp.id === id);
  }

  ofPatient(clinic: Clinic, patient: Patient): FollowUp[] {
    return this.followUps.filter((followUp) => followUp.clinic === clinic && followUp.patient === patient);
  }

  /** One of the three lists. Open follow-ups are sorted by day; of the closed ones, the latest comes first. */
  list(member: Member, tab: RevisitTab): FollowUp[] {
    // `filter` makes a new array, so sorting and reversing below leave the stored order alone.
    const ofClinic = this.followUps.filter(({ clinic }) => clinic === member.clinic);
    // This tab mixes open and closed follow-ups, the earliest day first.
    if (tab === RevisitTab.notifiedToMe)
      return ofClinic.filter(({ notified }) => notified.includes(member)).sort(byDay);
    const isDone = tab === RevisitTab.done;
    const listed = ofClinic.filter(({ closed }) => !!closed === isDone).sort(byDay);
    return isDone ? listed.reverse() : listed;
  }

  /** The part of the list to which a follow-up belongs today. */
  partOf(followUp: FollowUp): RevisitType {
    const today = this.world.now();
    const day = dayOf(followUp);
    // Must come before the comparison below: a follow-up scheduled for today is stored as
    // midnight, which is already past. At 10:00 on the 5th, the 5th gives `wait`, an open one of
    // the 4th `overdue`, and a closed one of the 4th or any of the 6th `leave`.
    if (isSameDay(day, today)) return RevisitType.wait;
    return !followUp.closed && day < today ? RevisitType.overdue : RevisitType.leave;
  }

  stop(followUp: FollowUp, cancelType: ModifyRevisitCancelType | undefined): void {
    requireOpen(followUp);
    Object.assign(followUp, { status: RevisitStatus.stop, closed: this.world.now(), cancelType });
  }

  finish(followUp: FollowUp, { executed, ...report }: Report): void {
    requireOpen(followUp);
    // Any time today is accepted, even a later hour; midnight tomorrow is the first moment
    // refused. Nothing has been changed yet when this throws.
    if (executed > endOfDay(this.world.now())) throw new ServiceError(400, "随访时间不能晚于今天");
    // `executed` is stored as `closed`, so the follow-up is sorted by the day of the visit, not by
    // the day of the report.
    Object.assign(followUp, { ...report, status: RevisitStatus.visited, closed: executed });
    const messages = this.world.store(Messages);
    // An empty result is dropped, so the text then ends without a colon. With the result "好转" it
    // ends in "的随访已完成：好转".
    const content = [`${followUp.patient.name}的随访已完成`, report.result].filter(Boolean).join("：");
    const link = `${URLProtocols.REVISIT_SHEET}?id=${followUp.id}`;
    for (const member of report.notified)
      messages.send(member, MsgCategory.categoryTodo, { title: "随访通知", content, link });
  }

  /** The templates of a type, the clinic's own first. */
  templatesOf(clinic: Clinic, type: RevisitTemplateType): ResultTemplate[] {
    const all = this.templates.filter((template) => template.type === type);
    // Templates of other clinics pass neither filter. Within both halves the stored order is kept,
    // which puts newly saved ones first.
    return [...all.filter((template) => template.clinic === clinic), ...all.filter((template) => !template.clinic)];
  }

  saveTemplate({ clinic, employee }: Member, template: Pick<ResultTemplate, "type" | "name" | "content">): void {
    // The name must differ from the clinic's own and the shared templates of the same type. Other
    // types and other clinics may use it too.
    if (this.templatesOf(clinic, template.type).some(({ name }) => name === template.name))
      throw new ServiceError(400, "已有同名模板，请换一个名称");
    this.templates.unshift({ ...template, id: newId(), clinic, author: employee, created: this.world.now() });
  }
}

export const dayOf = ({ closed, scheduled }: FollowUp) => closed ?? scheduled;
const byDay = (one: FollowUp, other: FollowUp) => dayOf(one).getTime() - dayOf(other).getTime();

/**
 * Throws before the caller has changed anything, so a closed follow-up keeps its first date and
 * result.
 */
function requireOpen({ status }: FollowUp): void {
  if (status === RevisitStatus.visited) throw new ServiceError(400, "该随访已完成");
  if (status === RevisitStatus.stop) throw new ServiceError(400, "该随访已终止");
}
