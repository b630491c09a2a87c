import { startOfDay } from "date-fns";
import { add } from "../../../src/data/goods/quantities";
import { ExecuteCountInventoryItemStatus, InventoryApiErrorCode } from "../../../src/inventory/data/inventory-codes";
import { CHECK_PERMISSION, isInScope } from "../../../src/inventory/inventory-check/data/check-codes";
import { found, type Json, requiredText, ServiceError } from "../../http";
import { newId } from "../../ids";
import { kindOf, nameOf } from "../goods/goods";
import { exampleClinics, examplePeople } from "../people/example-people";
import { holdsModule, type Member, People } from "../people/people";
import type { Session } from "../people/sessions";
import type { World } from "../world";
import { exampleCounts } from "./example-stock-checks";
import { Stock, type StoreRoom } from "./stock";
import { StockChecks } from "./stock-checks";
import { type Count, isCounted, overlap, quantitiesIn, StockCounts } from "./stock-counts";

const { notStarted, pendingSales, taskCompleted, submitted } = ExecuteCountInventoryItemStatus;

export interface Task {
  taskId: string;
  taskName: string;
  /** the employee who counts this part, or who created the whole check */
  ownerId: string;
  status: ExecuteCountInventoryItemStatus;
  create: Date;
  /** changes with every change */
  sig: string;
}

export interface SubTask extends Task {
  counts: Count[];
  /** its position in the order in which the parts were finished */
  finishedAs?: number;
}

export interface FullCheck extends Task, StoreRoom {
  chainId: string;
  /** empty means all goods */
  typeIds: number[];
  subTasks: SubTask[];
}

/** A count, and the part in which it was made. */
export interface PartCount extends Count {
  part?: SubTask;
}

export const mayCount = (member: Member | undefined) =>
  !!member && CHECK_PERMISSION.some((module) => holdsModule(member, module));

const scopeOf = ({ typeIds }: FullCheck) => ({ typeId: typeIds.map(String) });

/** Stock checks by several employees. Each counts a part, and the creator combines the parts into one order. */
export class FullChecks {
  private checks: FullCheck[] = [];
  private readonly counts: StockCounts;
  private finishedParts = 0;

  constructor(private readonly world: World) {
    this.counts = world.store(StockCounts);
    this.addExample();
    world
      .store(Stock)
      .repackAlso((goodsId) =>
        this.checks.flatMap(({ subTasks }) => subTasks.flatMap(({ counts }) => quantitiesIn(counts, goodsId))),
      );
  }

  /** The running checks of a clinic. */
  of(clinicId: string): FullCheck[] {
    return this.checks.filter((check) => check.clinicId === clinicId && check.status !== submitted);
  }

  /** Finds a check by its own id or by that of a part. */
  find({ clinic }: Session, taskId: unknown): { check: FullCheck; part: SubTask | undefined } {
    for (const check of this.checks.filter(({ clinicId }) => clinicId === clinic.clinicId)) {
      const part = check.subTasks.find((task) => task.taskId === taskId);
      if (!part && check.taskId !== taskId) continue;
      if (check.status === submitted) throw new ServiceError(400, "盘点任务已完成", InventoryApiErrorCode.submitted);
      return { check, part };
    }
    throw new ServiceError(404, "盘点任务已被删除", InventoryApiErrorCode.deleted);
  }

  create(session: Session, { taskInfo = {}, subTaskInfoItems }: Json): FullCheck {
    const { clinicId, chainId } = session.clinic;
    if (!Array.isArray(subTaskInfoItems) || subTaskInfoItems.length === 0)
      throw new ServiceError(400, "请至少添加一个子任务");
    const kind = taskInfo.stockCheckScope;
    const check: FullCheck = {
      ...this.task(requiredText(taskInfo.taskName, "请输入盘点名称"), session.employee.id),
      ...this.counts.room(clinicId, taskInfo.pharmacy?.no),
      status: pendingSales,
      chainId,
      typeIds: kind?.type ? [found(kindOf(kind).typeId, "盘点范围不存在")] : [],
      subTasks: subTaskInfoItems.map((part) => this.readPart(clinicId, part)),
    };
    this.checks.unshift(check);
    return check;
  }

  addPart(session: Session, taskId: string, request: Json): FullCheck {
    const { check } = this.findAsCreator(session, taskId);
    check.subTasks.push(this.readPart(check.clinicId, request));
    check.sig = newId();
    return check;
  }

  /** Removes a part or the whole check. */
  remove(session: Session, taskId: string): void {
    const { check, part } = this.findAsCreator(session, taskId);
    if (part && check.subTasks.length === 1) throw new ServiceError(400, "至少保留一个子任务");
    if (part) check.subTasks = check.subTasks.filter((other) => other !== part);
    else this.checks = this.checks.filter((other) => other !== check);
    check.sig = newId();
  }

  /** Stores the counts of a part. Once it is complete, they stay as they are. */
  count(session: Session, taskId: unknown, request: Json, isComplete: boolean): void {
    const { check, part } = this.findAsOwner(session, taskId);
    if (part.status === taskCompleted) throw new ServiceError(400, "该任务已提交", InventoryApiErrorCode.submitted);
    requireVersion(part, request, "该任务已在其他设备上修改");
    const list = isComplete || !Array.isArray(request.list) ? request.list : request.list.map(asWhenCounted);
    const counts = this.counts.read(check, list).filter(isCounted);
    const stranger = counts
      .map((count) => this.counts.goodsOf(count))
      .find((goods) => !isInScope(goods, scopeOf(check)));
    if (stranger) throw new ServiceError(400, `${nameOf(stranger)}不在盘点范围内`);
    if (isComplete) {
      if (counts.length === 0) throw new ServiceError(400, "未选择任何药品");
      this.counts.requireCurrent(check, counts);
      part.finishedAs = ++this.finishedParts;
    }
    Object.assign(part, { counts, status: isComplete ? taskCompleted : pendingSales, sig: newId() });
    check.sig = newId();
  }

  /** The counts of all parts. Goods that nobody has counted come last. */
  summary(check: FullCheck): PartCount[] {
    const counted = [...check.subTasks]
      .sort((a, b) => (a.finishedAs ?? 0) - (b.finishedAs ?? 0))
      .flatMap((part) => part.counts.map((count) => ({ ...count, part })));
    const uncounted = this.counts
      .expected(check, check.chainId, scopeOf(check))
      .filter((count) => !counted.some((line) => overlap(line, count)));
    return [...counted, ...uncounted];
  }

  /** The counts for the books. If a goods was counted in several parts, they are added up. */
  total(check: FullCheck): Count[] {
    const all = this.summary(check).filter(isCounted);
    const lines: Count[] = [];
    // a count of all batches also includes the counts of single batches
    for (const count of [...all.filter(({ batchId }) => !batchId), ...all]) {
      if (lines.some((line) => overlap(line, count))) continue;
      const same = all.filter((other) => overlap(other, count));
      const { part, ...latest } = same.filter(({ batchId }) => batchId === count.batchId).at(-1)!;
      lines.push({ ...latest, after: add(...same.map(({ after }) => after)) });
    }
    return lines;
  }

  /** Creates the stock check order. The request decides what happens to goods that nobody has counted. */
  finish(session: Session, taskId: string, request: Json): void {
    const { check } = this.findAsCreator(session, taskId);
    requireVersion(check, request, "盘点任务已变化，请重新核对");
    if (check.subTasks.some(({ status }) => status !== taskCompleted)) throw new ServiceError(400, "还有子任务未完成");
    const counted = this.total(check);
    const settled = this.counts
      .read(check, request.list)
      .filter((count) => isCounted(count) && !counted.some((line) => overlap(line, count)))
      .map((count) => ({ ...this.counts.inBooks(check, count), after: count.after }));
    const { clinicId, pharmacyNo, taskName: comment } = check;
    const sheet = { clinicId, pharmacyNo, comment, scope: scopeOf(check), counted: [...counted, ...settled] };
    this.world.store(StockChecks).add(session, sheet);
    check.status = submitted;
  }

  private findAsOwner(session: Session, taskId: unknown) {
    const { check, part } = this.find(session, taskId);
    if (part?.ownerId !== session.employee.id) throw new ServiceError(403, "只有负责人可以盘点该任务");
    return { check, part };
  }

  private findAsCreator(session: Session, taskId: string) {
    const task = this.find(session, taskId);
    if (task.check.ownerId !== session.employee.id) throw new ServiceError(403, "只有创建人可以处理该盘点任务");
    return task;
  }

  private readPart(clinicId: string, { taskName, ownerId }: Json): SubTask {
    const name = requiredText(taskName, "请输入任务名");
    if (!mayCount(this.world.store(People).member(ownerId, clinicId)))
      throw new ServiceError(400, `“${name}”的负责人没有盘点权限`);
    return { ...this.task(name, ownerId), counts: [] };
  }

  private task(taskName: string, ownerId: string): Task {
    return {
      taskId: newId(),
      taskName,
      ownerId,
      status: notStarted,
      create: this.world.now(),
      sig: newId(),
    };
  }

  private addExample(): void {
    const { manager, stockKeeper } = examplePeople;
    const { clinicId, chainId } = exampleClinics.riverside;
    const counts = exampleCounts(this.world, "riverside", { astragalus: -35, poria: 0, angelica: 12.5 });
    this.checks.push({
      ...this.task("月末全盘", manager.id),
      create: startOfDay(this.world.now()),
      status: pendingSales,
      clinicId,
      chainId,
      pharmacyNo: 0,
      typeIds: [],
      subTasks: [
        { ...this.task("西药货架", stockKeeper.id), counts: [] },
        { ...this.task("中药柜", manager.id), status: taskCompleted, counts },
      ],
    });
  }
}

/**
 * Until a part is finished, its counts keep the recorded stock of the time when they were made, so that the employee
 * sees later changes.
 */
const asWhenCounted = (entry: Json): Json => ({
  ...entry,
  beforePackageCount: entry.draftBeforePackageCount,
  beforePieceCount: entry.draftBeforePieceCount,
});

function requireVersion(task: Task, { sig }: Json, message: string): void {
  if (sig !== task.sig) throw new ServiceError(400, message, InventoryApiErrorCode.alreadyUpdate);
}
