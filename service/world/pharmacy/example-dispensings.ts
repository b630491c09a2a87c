/*
 * Brings example dispensings into different states by sending them through Handovers, so the bill
 * and the log follow as they do for a request. Each step finds a patient's first dispensing in one
 * clinic and builds the form lines from its items. The sales must be paid and the returned
 * medicines handed out before this runs.
 */
import type { Json } from "../../http";
import { nameOf } from "../goods/goods";
import { examplePatients, type PatientKey } from "../patients/example-patients";
import { exampleClinics, examplePeople } from "../people/example-people";
import { People } from "../people/people";
import type { World } from "../world";
import { awaitedOf, type DispensedItem, quantityOf } from "./dispensed-items";
import { Dispensings } from "./dispensings";
import { Handovers } from "./handovers";

/** Hands out some of the paid example medicines and takes a few back. */
export function moveExampleMedicines(world: World): void {
  const handovers = world.store(Handovers);
  const { clinicId } = exampleClinics.riverside;
  const pharmacist = world.store(People).employee(examplePeople.pharmacist.id)!;
  const sheetOf = (patient: PatientKey) =>
    world
      .store(Dispensings)
      .list(clinicId, {})
      .find(({ sheet }) => sheet.patient?.id === examplePatients[patient].id)!;
  const form = (lines: Json[]) => [{ dispensingFormItems: lines }];
  const line = (item: DispensedItem, count: number) => ({ id: item.id, ...quantityOf(item, count) });

  const begun = sheetOf("visitor");
  const tablets = begun.items.filter(({ unit }) => unit === "盒");
  handovers.handOver(begun, { dispensingForms: form(tablets.map((item) => line(item, awaitedOf(item)))) }, pharmacist);

  const kept = sheetOf("allergic");
  const granules = kept.items.filter(({ goods }) => nameOf(goods) === "板蓝根颗粒");
  // takeBack refuses more than was handed out, so at least 5 of this item must already be out.
  handovers.takeBack(kept, form(granules.map((item) => line(item, 5))), pharmacist);

  const returned = sheetOf("namesake");
  // Items with nothing handed out count as 0 and are skipped.
  handovers.takeBack(returned, form(returned.items.map((item) => line(item, item.handed))), pharmacist);
}
