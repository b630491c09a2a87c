/*
 * Lists follow-ups, closes them as stopped or finished, and keeps templates for their results.
 * Reading needs a follow-up of the session's clinic; both ways of closing also pass a check of the
 * employee's modules. Enum codes are converted from the request's form before they go to the
 * store, so an unknown code ends the request first. Every answer about a follow-up is built by
 * `followUpRecord`, which looks up the related stay or visit anew each time.
 */
import {
  ModifyRevisitCancelType,
  ModifyRevisitStatus,
  methodOptions,
  RevisitEnum,
  RevisitStatus,
  RevisitTab,
  RevisitTemplateType,
  RevisitType,
} from "../../../src/data/revisit/revisit-codes";
import { ModuleIds } from "../../../src/user-center/clinic-codes";
import { fromDay, isWithin } from "../../dates";
import { area, body, found, type Json, ok, page, requiredText, type ServiceContext, ServiceError } from "../../http";
import { matches } from "../../pinyin";
import { Consultations } from "../../world/consultation/consultations";
import { dayOf, type FollowUp, FollowUps, type ResultTemplate } from "../../world/patients/follow-ups";
import { HospitalStays } from "../../world/patients/hospital-stays";
import { holdsModule, type Member, People } from "../../world/people/people";
import type { World } from "../../world/world";
import { patientRecord } from "./patient-records";

export function followUps(world: World) {
  const store = world.store(FollowUps);
  const followUpOf = (c: ServiceContext) =>
    found(store.find(c.var.session.clinic, c.req.param("followUpId")), "随访记录不存在");
  /**
   * A follow-up that the employee may close. All colleagues can read it, but closing needs the right to one of these
   * modules.
   */
  const closableOf = (c: ServiceContext) => {
    const modules = [ModuleIds.MODULE_ID_PATIENT, ModuleIds.MODULE_ID_NURSE_STATION];
    // One of the two modules is enough. The right is tested before the lookup, so an employee
    // without it gets the 403 whether or not the follow-up exists.
    if (!modules.some((id) => holdsModule(c.var.session.member, id))) throw new ServiceError(403, "您没有随访的权限");
    return followUpOf(c);
  };

  return area()
    .get("/revisit/records", (c) => {
      const { keyword, revisitType, beginDate, endDate, tab } = c.req.query();
      // Narrowed by tab and keyword only; the counts below need the list before dates and part are
      // applied.
      const all = store
        .list(c.var.session.member, codeOf(RevisitTab, tab))
        .filter(({ patient }) => matches(keyword, patient, patient.mobile));
      // Counts over `all`, so the numbers stay the same when the client switches between parts or
      // picks dates. The answer's `retailTotalCount` is the count of the `leave` part.
      const partCount = (part: RevisitType) => all.filter((followUp) => store.partOf(followUp) === part).length;
      const wanted = all.filter((followUp) => {
        // Dates win over the part: once either date is given, `revisitType` is ignored.
        if (beginDate || endDate) return isWithin(dayOf(followUp), beginDate, endDate);
        return !revisitType || store.partOf(followUp) === codeOf(RevisitType, revisitType);
      });
      const { items, total, ...range } = page(c, wanted);
      return ok(c, {
        ...range,
        keyword,
        result: items.map((followUp) => followUpRecord(world, followUp)),
        totalCount: total,
        todayTotalCount: partCount(RevisitType.wait),
        expireTotalCount: partCount(RevisitType.overdue),
        retailTotalCount: partCount(RevisitType.leave),
      });
    })
    .get("/revisit/records/:followUpId", (c) => ok(c, followUpRecord(world, followUpOf(c))))
    .put("/revisit/records/:followUpId", async (c) => {
      const { status, cancelType } = await body(c);
      // Called only for its check; the value is not passed on. A missing or unknown status is
      // refused before anything changes.
      codeOf(ModifyRevisitStatus, status);
      const followUp = closableOf(c);
      // The cancel type is optional, but `codeOf` refuses undefined, so a missing one has to go
      // around it.
      store.stop(followUp, cancelType === undefined ? undefined : codeOf(ModifyRevisitCancelType, cancelType));
      return ok(c, followUpRecord(world, followUp));
    })
    .put("/revisit/records/:followUpId/finish", async (c) => {
      const followUp = closableOf(c);
      const { revisitMode, executeTime, result, attachments, notifyEmployeeList } = await body(c);
      // The mode may be missing. A given one is compared without conversion, unlike the codes that
      // go through `codeOf`.
      if (revisitMode !== undefined && !methodOptions.some(({ value }) => value === revisitMode))
        throw new ServiceError(400, "不支持的随访方式");
      const executed = fromDay(executeTime);
      if (!executed) throw new ServiceError(400, "请选择随访时间");
      // The arguments are evaluated before the call, so a colleague who is not found ends the
      // request while the follow-up is still open.
      store.finish(followUp, {
        mode: revisitMode,
        executed,
        result,
        attachments: attachments ?? [],
        notified: membersOf(world, followUp, notifyEmployeeList ?? []),
      });
      return ok(c, followUpRecord(world, followUp));
    })
    .get("/revisit/result-templates", (c) => {
      // The type is required here: without it `codeOf` answers 400 instead of listing templates of
      // all types.
      const all = store.templatesOf(c.var.session.clinic, codeOf(RevisitTemplateType, c.req.query("type")));
      const { items, total, limit } = page(c, all, 10);
      return ok(c, { limit, result: items.map(templateRecord), totalCount: total });
    })
    .post("/revisit/result-templates", async (c) => {
      const { content, type, name } = await body(c);
      store.saveTemplate(c.var.session.member, {
        type: codeOf(RevisitTemplateType, type),
        name: requiredText(name, "请输入模板名称"),
        content: requiredText(content, "请输入随访结果"),
      });
      return ok(c);
    });
}

/** Converts a code in a request to a member of a numeric enum; refuses unknown codes. */
function codeOf<T extends number>(codes: Record<string, string | T>, code: unknown): T {
  // A numeric enum's object also maps numbers back to names: a member `wait = 1` gives the values
  // "wait" and 1, hence the test for numbers. Comparing as text lets "1" from a query and 1 from a
  // JSON body both find the member 1, and the number is what is returned.
  const known = Object.values(codes).find((value) => typeof value === "number" && String(value) === String(code));
  if (known === undefined) throw new ServiceError(400, "请求参数不正确");
  return known as T;
}

/**
 * Looks members up in the follow-up's own clinic. Only the id is taken from the request;
 * everything else about the colleague comes from the store.
 */
function membersOf(world: World, { clinic }: FollowUp, employees: Json[]): Member[] {
  const people = world.store(People);
  return employees.map((employee) => found(people.member(employee.id, clinic.clinicId), "要通知的成员不在本诊所"));
}

/**
 * What a follow-up refers to: the patient's last stay or the last visit before it. Follow-ups of chronic diseases refer
 * to neither.
 */
function originOf(world: World, { type, patient, scheduled }: FollowUp): Json {
  if (type === RevisitEnum.CHRONIC_RECOVERY) return {};
  // Takes the first stay in the store's order that has a discharge; without one the id stays
  // undefined.
  if (type === RevisitEnum.HOSPITAL_DISCHARGE)
    return {
      patientOrderId: world
        .store(HospitalStays)
        .of(patient)
        .find(({ discharged }) => discharged)?.order.id,
    };
  const visits = world.store(Consultations).historyOf(patient);
  // `find` stops at the first match, so this is the latest earlier visit only as long as the
  // history lists the newest first. With visits on the 12th and the 5th and a follow-up scheduled
  // for the 10th, it gives the one on the 5th.
  return { outpatientSheetId: visits.find(({ diagnosed }) => diagnosed! < scheduled)?.id };
}

/**
 * The executor also serves as the creator. The closing time is shown as the execution time only
 * for a follow-up that was carried out, and notified colleagues are reduced to id and name.
 */
const followUpRecord = (world: World, followUp: FollowUp) => ({
  id: followUp.id,
  patient: patientRecord(world, followUp.patient),
  status: followUp.status,
  type: followUp.type,
  ...originOf(world, followUp),
  target: followUp.target,
  executorName: followUp.executor.name,
  scheduleTime: followUp.scheduled,
  createdByName: followUp.executor.name,
  revisitMode: followUp.mode,
  executeTime: followUp.status === RevisitStatus.visited ? followUp.closed : undefined,
  result: followUp.result,
  attachments: followUp.attachments,
  notifyEmployeeList: followUp.notified.map(({ employee: { id, name } }) => ({ id, name })),
});

/**
 * A template without a clinic is marked as a system template; it may have no author, so the
 * creator's name can be missing.
 */
const templateRecord = ({ id, clinic, author, type, name, content, created }: ResultTemplate) => ({
  id,
  type,
  name,
  content,
  created,
  createdByName: author?.name,
  isSysTemplate: clinic ? 0 : 1,
});
