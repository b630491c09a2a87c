/*
 * Keeps, per clinic, the ids of the employees who may see its reports, and checks membership anew
 * whenever members are listed.
 */
import { ServiceError } from "../../http";
import { exampleClinics, examplePeople } from "../people/example-people";
import { type Member, People } from "../people/people";
import type { World } from "../world";

/** The employees with whom each clinic shares its reports. */
export class ReportShares {
  private readonly employeeIds = new Map<string, string[]>([
    [exampleClinics.riverside.clinicId, [examplePeople.pharmacist.id, examplePeople.therapist.id]],
  ]);

  constructor(private readonly world: World) {}

  /**
   * Ids without a current membership in the clinic are left out, and an unknown clinic gives an
   * empty list.
   */
  of(clinicId: string): Member[] {
    const people = this.world.store(People);
    return (this.employeeIds.get(clinicId) ?? []).flatMap((id) => people.member(id, clinicId) ?? []);
  }

  includes({ clinic, employee }: Member): boolean {
    return !!this.employeeIds.get(clinic.clinicId)?.includes(employee.id);
  }

  /**
   * Replaces the whole list; one invalid id rejects the request before anything is stored.
   */
  replace(clinicId: string, employeeIds: readonly string[]): void {
    const people = this.world.store(People);
    if (employeeIds.some((id) => !people.member(id, clinicId))) throw new ServiceError(400, "该成员不在当前诊所");
    // The set drops duplicate ids and keeps their first order.
    this.employeeIds.set(clinicId, [...new Set(employeeIds)]);
  }
}
