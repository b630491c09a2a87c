/*
 * Serves the calls for stock checks that are split into parts for several employees. `FullChecks`
 * holds the checks and their parts, and `taskInfo` brings either of them into one common form,
 * which the task list, the details and the job view share. Except for the task list, which goes by
 * owner, the calls pass through `counter` before they reach the store. Counts are saved by the job
 * calls, and `job` reads them back together with their totals.
 */
import { ExecuteCountInventoryItemStatus } from "../../../src/inventory/data/inventory-codes";
import { CheckTaskType } from "../../../src/inventory/inventory-check/data/check-codes";
import { area, body, type Json, ok, page, type ServiceContext, ServiceError } from "../../http";
import type { Session } from "../../world/people/sessions";
import { type FullCheck, FullChecks, mayCount, type PartCount, type SubTask } from "../../world/stock/full-checks";
import type { World } from "../../world/world";
import { kindsIn, okAsPermitted, StockCheckRecords } from "./stock-check-records";

const root = "/goods/stock/check/cowork";
const { notStarted, pendingSales, taskCompleted } = ExecuteCountInventoryItemStatus;
const statusNames: Record<number, string> = {
  [notStarted]: "未开始",
  [pendingSales]: "盘点中",
  [taskCompleted]: "已完成",
};

/** The session of an employee who may count stock; refuses others. */
export function counter(c: ServiceContext): Session {
  // Callers write this as an argument of the store's method, so it runs before that method does,
  // and a refused request changes nothing.
  if (!mayCount(c.var.session.member)) throw new ServiceError(403, "您没有盘点的权限");
  return c.var.session;
}

/**
 * Used for the progress text as well as for `finishCount`: with two of five parts completed, the
 * text is "2/5".
 */
const finishCount = ({ subTasks }: FullCheck) => subTasks.filter(({ status }) => status === taskCompleted).length;

/** A full check in the list of stock checks. */
export const coworkRow = (records: StockCheckRecords, check: FullCheck): Json => ({
  name: check.taskName,
  status: check.status,
  progress: `${finishCount(check)}/${check.subTasks.length}`,
  type: CheckTaskType.fullCheck,
  parentTaskId: check.taskId,
  ...records.origin({ ...check, createdUserId: check.ownerId, created: check.create }),
  pharmacy: undefined,
});

/** Stock checks that several employees share. */
export function fullChecks(world: World) {
  const checks = world.store(FullChecks);
  const records = world.store(StockCheckRecords);

  const taskInfo = (check: FullCheck, part?: SubTask): Json => {
    // With a part, these fields describe that part; without one, they describe the whole check.
    // The fields on the next line come from the check in both cases.
    const { taskId, taskName, ownerId, status, create, sig } = part ?? check;
    const { clinicId, chainId, typeIds, subTasks } = check;
    // The owner is passed as the creator so that `createdUser` is looked up for the person in
    // charge of this task. Its name becomes `ownerName` below, which for a part can differ from
    // that of the whole check.
    const { createdUser, pharmacy } = records.origin({ ...check, createdUserId: ownerId, created: create });
    return {
      taskId,
      taskName,
      ownerId,
      status,
      create,
      sig,
      clinicId,
      chainId,
      typeIds,
      pharmacy,
      ownerName: createdUser.name,
      statusName: statusNames[status],
      kindCount: kindsIn((part ? [part] : subTasks).flatMap(({ counts }) => counts)),
      ...(part
        ? { type: CheckTaskType.subTask, parentTaskId: check.taskId, parentTaskName: check.taskName }
        : { type: CheckTaskType.fullCheck, taskCount: subTasks.length, finishCount: finishCount(check) }),
    };
  };

  const details = (check: FullCheck) => ({
    taskInfo: taskInfo(check),
    subTaskInfoItems: check.subTasks.map((part) => taskInfo(check, part)),
  });

  const job = (c: ServiceContext, taskId: unknown) => {
    const { check, part } = checks.find(counter(c), taskId);
    // The id of a part gives that part's own counts, the id of the whole check gives the summary
    // of all parts.
    const lines: PartCount[] = part?.counts ?? checks.summary(check);
    // The totals are taken from all counts, not from the lines of the requested page. For a whole
    // check they come from `total`, while the lines come from `summary`.
    const { costAmount, saleAmount } = records.changes(check, part?.counts ?? checks.total(check));
    const { items } = page(c, lines, lines.length);
    return {
      taskInfo: taskInfo(check, part),
      sig: (part ?? check).sig,
      list: items.map((line) => ({
        ...records.line(check, line),
        taskId: line.part?.taskId,
        taskName: line.part?.taskName,
      })),
      totalCostPriceChange: costAmount,
      totalPriceChange: saleAmount,
    };
  };

  return area()
    .get(`${root}/tasks`, (c) => {
      const { clinic, employee } = c.var.session;
      const { taskName, taskId, statusName } = c.req.query();
      // The check and its parts are put in one flat list and tested one by one. An employee who
      // owns just one part gets that part without the check it belongs to.
      const taskInfos = checks
        .of(clinic.clinicId)
        .flatMap((check) => [taskInfo(check), ...details(check).subTaskInfoItems])
        .filter(
          (task) =>
            task.ownerId === employee.id &&
            (!taskName || task.taskName.includes(taskName)) &&
            (!taskId || task.taskId === taskId) &&
            (!statusName || task.statusName === statusName),
        );
      return ok(c, { taskInfos });
    })
    .post(`${root}/task`, async (c) => {
      checks.create(counter(c), await body(c));
      return ok(c);
    })
    .get(`${root}/task/:id`, (c) => ok(c, details(checks.find(counter(c), c.req.param("id")).check)))
    .post(`${root}/task/:id/sub-tasks`, async (c) => {
      checks.addPart(counter(c), c.req.param("id"), await body(c));
      return ok(c);
    })
    .delete(`${root}/task/:id`, (c) => {
      checks.remove(counter(c), c.req.param("id"));
      return ok(c);
    })
    .get(`${root}/job/:id`, (c) => okAsPermitted(c, job(c, c.req.param("id"))))
    .post(`${root}/job/:id/accomplish`, async (c) => {
      checks.count(counter(c), c.req.param("id"), await body(c), true);
      return ok(c);
    })
    .post(`${root}/job/:id/submit`, async (c) => {
      const request = await body(c);
      // Only the number 1 finishes the task. Any other value, the text "1" included, saves the
      // counts and leads to the job as the answer.
      if (request.submitFlag === 1) {
        checks.finish(counter(c), c.req.param("id"), request);
        return ok(c);
      }
      checks.count(counter(c), request.taskId, request, false);
      // Built after `count` has run, so that the client gets the lines, totals and `sig` as they
      // are after saving.
      return okAsPermitted(c, job(c, request.taskId));
    });
}
