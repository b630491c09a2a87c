import { EmployeeTypeEnum } from "../../../src/statistics/data/stat-codes";
import { type Json, type ServiceContext, ServiceError } from "../../http";
import { type Clinic, People } from "../../world/people/people";
import { type Book, type Earning, type Person, registrationFee } from "../../world/statistics/book-entries";
import { Books } from "../../world/statistics/books";
import type { World } from "../../world/world";

/** The clinics in a report: the one with the id, or without an id all that the employee's clinic stands for. */
export function reportedClinics(world: World, c: ServiceContext, clinicId = c.req.query("clinicId")): Clinic[] {
  const { clinic } = c.var.session;
  const clinics = world.store(People).clinicsUnder(clinic);
  if (!clinicId) return clinics;
  const named = clinics.find((one) => one.clinicId === clinicId);
  if (!named) throw new ServiceError(403, "不能查看其他门店的统计");
  return [named];
}

/** The entries for the clinics and days in a request. */
export function reported<K extends keyof Book>(world: World, c: ServiceContext, kind: K, query: Json = c.req.query()) {
  const clinics = reportedClinics(world, c, query.clinicId);
  return world.store(Books).read(kind, { clinics, firstDay: query.beginDate, lastDay: query.endDate });
}

/** The same for income. `includeReg` tells whether registration fees are included. */
export function reportedEarnings(world: World, c: ServiceContext, query: Json = c.req.query()): Earning[] {
  const earnings = reported(world, c, "earnings", query);
  return String(query.includeReg) === "0" ? earnings.filter(({ line }) => line.feeType !== registrationFee) : earnings;
}

/** The employee for whom an earning counts: the one who billed it, unless another type of employee is requested. */
export function creditedWith({ bill, cashier }: Earning, employeeType?: string): Person | undefined {
  if (employeeType === EmployeeTypeEnum.CASHIER) return cashier;
  return employeeType === EmployeeTypeEnum.AGENT ? bill.writer : bill.biller;
}

/** The earnings of an employee, or all if none is named. */
export const earningsOfEmployee = (earnings: Earning[], employeeId?: string, employeeType?: string): Earning[] =>
  employeeId ? earnings.filter((earning) => creditedWith(earning, employeeType)?.id === employeeId) : earnings;
