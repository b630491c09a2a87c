/*
 * Lists and replaces the members with whom a clinic shares its reports. The list lives in the
 * `ReportShares` store, which `report-rights.ts` consults too, so saving it changes who may read
 * the shared reports. Saving also sends messages to the members on the new list.
 */
import { ModuleIds } from "../../../src/user-center/clinic-codes";
import { area, body, ok, ServiceError } from "../../http";
import { businessReport } from "../../world/clinic/example-messages";
import { Messages } from "../../world/clinic/messages";
import { holdsModule, isManager, type Member } from "../../world/people/people";
import { ReportShares } from "../../world/statistics/report-shares";
import type { World } from "../../world/world";
import { nameRow } from "../people/people-records";
import { requireReport } from "./report-rights";

const sharers = [ModuleIds.MODULE_ID_MANAGE, ModuleIds.MODULE_ID_STATISTICS];
const mayShare = (member: Member) => isManager(member) || sharers.some((id) => holdsModule(member, id));

/** The members with whom a clinic's reports are shared. */
export function reportShares(world: World) {
  const store = world.store(ReportShares);
  return area()
    .get("/stat/report/shared-members", (c) => {
      // Members who can't share may still see the list if they can read the operations report,
      // which includes those it is shared with.
      if (!mayShare(c.var.session.member)) requireReport(world, c, "operations");
      const rows = store.of(c.var.session.clinic.clinicId).map(nameRow);
      return ok(c, { rows, keyword: "", offset: 0, limit: rows.length, total: rows.length });
    })
    .post("/stat/report/shared-members", async (c) => {
      const { member, clinic } = c.var.session;
      if (!mayShare(member)) throw new ServiceError(403, "您没有共享报表的权限");
      const { employeeIds } = await body(c);
      if (!Array.isArray(employeeIds)) throw new ServiceError(400, "缺少成员列表");
      // The new list replaces the old one before the loop below reads it back, so only members on
      // the new list are considered for a message.
      store.replace(clinic.clinicId, employeeIds);
      const messages = world.store(Messages);
      // they get the latest report as a message, because they may have no statistics on their home page
      for (const reader of store.of(clinic.clinicId)) {
        const { category, body: report } = businessReport(world, reader);
        // A reader who already has a message of this category gets no second one when the list is
        // saved again.
        if (messages.of(reader, category).length === 0) messages.send(reader, category, report);
      }
      return ok(c);
    });
}
