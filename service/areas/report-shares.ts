/*
 * Lets a clinic read and set the members who share its reports, with both routes working on the
 * session's own clinic.
 */
import { ModuleIds } from "../../src/user-center/clinic-codes";
import { area, body, ok, ServiceError } from "../http";
import { holdsModule, isManager } from "../world/people";
import { ReportShares } from "../world/report-shares";
import type { World } from "../world/world";
import { employeeRow } from "./people-records";

/**
 * Holding either of these modules is enough to change the list; a manager needs neither.
 */
const sharers = [ModuleIds.MODULE_ID_MANAGE, ModuleIds.MODULE_ID_STATISTICS];

/** The members with whom a clinic's reports are shared. */
export function reportShares(world: World) {
  const store = world.store(ReportShares);
  return area()
    .get("/stat/report/shared-members", (c) => {
      // The list is sent whole, so `limit` and `total` both equal its length.
      const rows = store.of(c.var.session.clinic.clinicId).map(employeeRow);
      return ok(c, { rows, keyword: "", offset: 0, limit: rows.length, total: rows.length });
    })
    .post("/stat/report/shared-members", async (c) => {
      const { member, clinic } = c.var.session;
      if (!isManager(member) && !sharers.some((id) => holdsModule(member, id)))
        throw new ServiceError(403, "您没有共享报表的权限");
      const { employeeIds } = await body(c);
      // An empty array passes and is handed to the store like any other list.
      if (!Array.isArray(employeeIds)) throw new ServiceError(400, "缺少成员列表");
      store.replace(clinic.clinicId, employeeIds);
      return ok(c);
    });
}
