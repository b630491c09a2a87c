/*
 * Carries a dispensing through its checks, processing and delivery. `audited`, `compounded` and
 * `processed` on the dispensing are sets of form ids, which `finish` fills and `undo` empties,
 * while delivery works on the delivery info and `isSent`. The public methods refuse with a
 * `ServiceError` before they change anything, so a refused request leaves the dispensing as it
 * was. A change that goes through ends with a log entry in `Dispensings`.
 */
import { DeliveredStatus, DispensingStatus, operationTypeEnum } from "../../../src/pharmacy/data/pharmacy-codes";
import { type Json, ServiceError } from "../../http";
import { Charges } from "../charge/charges";
import { couriersTo } from "../charge/couriers";
import type { Employee } from "../people/people";
import type { World } from "../world";
import { statusOf } from "./dispensed-items";
import { canUndoChecks, deliveryInfoOf, formSteps, formsOf, stepsOf } from "./dispensing-steps";
import { type Dispensing, Dispensings } from "./dispensings";
import { staffNamed } from "./handovers";

/**
 * These names are also the keys of `steps` and of the id sets on the dispensing, so all three must
 * change together.
 */
type Step = "audited" | "compounded" | "processed";

const { review, allocate, process, cancelAudit, cancelCompound, parcel, modifyInfo } = operationTypeEnum;
/**
 * `status` is the field to read from `formSteps`, `done` and `undone` are the operations to log.
 * Processing has no `undone`, and `undo` doesn't accept it.
 */
const steps = {
  audited: { status: "auditedStatus", done: review, undone: cancelAudit },
  compounded: { status: "compoundedStatus", done: allocate, undone: cancelCompound },
  processed: { status: "processedStatus", done: process, undone: undefined },
} as const;

/** All steps in the pharmacy besides handing out: checks, processing and delivery. */
export class Preparations {
  private readonly dispensings: Dispensings;

  constructor(private readonly world: World) {
    this.dispensings = world.store(Dispensings);
  }

  /** Marks a step as done for some forms, by the named employees or by the one who asks. */
  finish(
    dispensing: Dispensing,
    step: Step,
    formIds: readonly string[],
    operatorIds: readonly (string | undefined)[],
    employee: Employee,
  ): void {
    const { status, done } = steps[step];
    // Ids that belong to no form of this dispensing are dropped silently; only when none is left
    // is the request refused.
    const forms = formsOf(dispensing).filter(({ id }) => formIds.includes(id));
    if (forms.length === 0) throw new ServiceError(400, "请选择处方");
    // the client also sends forms that have already passed the step, because it can't tell them apart
    const waiting = forms.filter((form) => formSteps(dispensing, form)[status] === 1);
    if (waiting.length === 0) throw new ServiceError(400, "处方状态已变化，请刷新后重试");
    // Looks at all chosen forms and not only the waiting ones, so a single unaudited form stops
    // the whole request.
    if (step === "compounded" && forms.some((form) => formSteps(dispensing, form).auditedStatus === 1)) {
      throw new ServiceError(400, "处方还未审核，请先审方");
    }
    const [first = employee, ...others] = staffNamed(this.world, dispensing.sheet, operatorIds);
    // The log takes one operator: the id and other members are those of the first person, but the
    // name lists everybody, joined by "、".
    const operator = { ...first, name: [first, ...others].map(({ name }) => name).join("、") };
    for (const { id } of waiting) dispensing[step].add(id);
    this.log(dispensing, done, operator, formIds);
  }

  /** Undoes a check for all forms. */
  undo(dispensing: Dispensing, step: "audited" | "compounded", employee: Employee): void {
    if (!canUndoChecks(dispensing)) throw new ServiceError(400, "药品已发出，不能取消");
    if (dispensing[step].size === 0) throw new ServiceError(400, "处方状态已变化，请刷新后重试");
    // Checks are undone in reverse order, otherwise a form could be compounded without being
    // audited.
    if (step === "audited" && dispensing.compounded.size > 0) throw new ServiceError(400, "处方已调配，请先取消调配");
    // Copied before the set is cleared, because the log still needs the ids.
    const formIds = [...dispensing[step]];
    dispensing[step].clear();
    this.log(dispensing, steps[step].undone, employee, formIds);
  }

  /** Changes the delivery. Once the parcel is sent, only its number can be changed. */
  changeDelivery(dispensing: Dispensing, sent: Json, employee: Employee): Json {
    const isOnItsWay = stepsOf(dispensing).deliveredStatus === DeliveredStatus.finish;
    const before = isOnItsWay ? deliveryInfoOf(dispensing)! : this.requireUnsent(dispensing);
    // The company's id and name are split off because the info keeps the courier as one object. An
    // id that matches no courier leaves the former one in place.
    const { deliveryCompanyId, deliveryCompanyName, ...members } = sent;
    const courier = couriersTo(undefined).find(({ id }) => id === deliveryCompanyId);
    const info: Json = { ...before, ...members, deliveryCompany: courier ?? before.deliveryCompany };
    const changed = Object.keys(info).filter((name) => JSON.stringify(info[name]) !== JSON.stringify(before[name]));
    if (changed.length === 0) return before;
    // Called for its refusal: the status is `finish` here and not `wait`, so it throws.
    if (isOnItsWay && changed.some((name) => name !== "deliveryOrderNo")) this.requireUnsent(dispensing);
    const { sheet, pharmacy } = dispensing;
    const charges = this.world.store(Charges);
    if (pharmacy) charges.commit(sheet, { choices: { ...sheet.choices, deliveryInfo: info } });
    else {
      for (const form of formsOf(dispensing)) form.deliveryInfo = info;
      charges.commit(sheet, {});
    }
    this.dispensings.log(dispensing, modifyInfo, employee);
    return info;
  }

  /** Sends the parcel, together with the medicine from the clinic's other pharmacies for the same bill. */
  send(dispensing: Dispensing, employee: Employee): void {
    this.requireUnsent(dispensing);
    const together = dispensing.pharmacy
      ? this.dispensings.of(dispensing.sheet).filter(({ pharmacy }) => pharmacy)
      : [dispensing];
    // One dispensing that still waits holds back the whole parcel, and this is checked before the
    // first is marked as sent.
    if (together.some(({ items }) => statusOf(items) === DispensingStatus.waiting)) {
      throw new ServiceError(400, "还有药品未发药，请先发药");
    }
    for (const one of together) {
      one.isSent = true;
      this.dispensings.log(one, parcel, employee);
    }
  }

  private requireUnsent(dispensing: Dispensing): Json {
    const info = deliveryInfoOf(dispensing);
    if (!info) throw new ServiceError(400, "该发药单不需要快递");
    if (stepsOf(dispensing).deliveredStatus !== DeliveredStatus.wait)
      throw new ServiceError(400, "发药单状态已变化，请刷新后重试");
    return info;
  }

  /**
   * Narrows the entry to the items of the given forms, with the kept quantity of each.
   */
  private log(dispensing: Dispensing, type: operationTypeEnum, operator: Employee, formIds: readonly string[]): void {
    const items = dispensing.items.filter(({ formId }) => formIds.includes(formId));
    this.dispensings.log(
      dispensing,
      type,
      operator,
      items.map((item) => ({ item, count: item.kept })),
    );
  }
}
