import type { MiddlewareHandler } from "hono";
import { CheckAccountConfig } from "../../../src/data/settings/setting-codes";
import { type ReportKind, reportModules } from "../../../src/statistics/data/report-modules";
import { ModuleIds } from "../../../src/user-center/clinic-codes";
import { type ServiceContext, type ServiceEnv, ServiceError } from "../../http";
import { holdsModule, isManager } from "../../world/people/people";
import { ReportShares } from "../../world/statistics/report-shares";
import type { World } from "../../world/world";
import { dataPermissionsOf } from "../people/data-permissions";

/** The reports that a manager can share: those whose page has a share button. */
const shared: ReportKind[] = ["income", "performance", "operations", "onlineOrders"];

function mayRead(world: World, c: ServiceContext, kind: ReportKind): boolean {
  const { member } = c.var.session;
  if (isManager(member) || reportModules[kind].some((id) => holdsModule(member, id))) return true;
  return shared.includes(kind) && world.store(ReportShares).includes(member);
}

/**
 * Refuses employees who may not read a report. `about` holds the employees to whom a request is limited: everybody may
 * read their own figures.
 */
export function requireReport(world: World, c: ServiceContext, kind: ReportKind, about: readonly unknown[] = []): void {
  const isOwn = about.length > 0 && about.every((id) => id === c.var.session.employee.id);
  if (!isOwn && !mayRead(world, c, kind)) throw new ServiceError(403, "您没有查看该报表的权限");
}

/** `requireReport` as middleware. `narrowedBy` is the query parameter that limits the handler to one employee. */
export const readersOf =
  (world: World, kind: ReportKind, narrowedBy?: string): MiddlewareHandler<ServiceEnv> =>
  (c, next) => {
    requireReport(world, c, kind, narrowedBy ? [c.req.query(narrowedBy)] : []);
    return next();
  };

/**
 * Refuses cashiers who may not see these takings. The clinic sets whether they see none, only their own, or
 * everybody's.
 */
export function requireAccountsRight(world: World, c: ServiceContext, cashierId: string | undefined): void {
  const { clinic, employee, member } = c.var.session;
  const { chargerPermission } = dataPermissionsOf(clinic).dashboard;
  const mayCheck =
    cashierId === employee.id
      ? chargerPermission !== CheckAccountConfig.notCheck
      : chargerPermission === CheckAccountConfig.allCheck && holdsModule(member, ModuleIds.MODULE_ID_CHARGE);
  if (!mayCheck && !mayRead(world, c, "accounts")) throw new ServiceError(403, "没有查看账目的权限");
}
