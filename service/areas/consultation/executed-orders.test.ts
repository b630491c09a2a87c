/*
 * Plays a visit through the service to show how executions limit later changes of the sheet. A
 * doctor orders two infusions, a nurse carries out part of the first, and the doctor then tries
 * smaller sheets. At the end a second consultation shares the bill. The steps build on each other,
 * so their order matters.
 */
import { expect, test } from "vitest";
import { createService } from "../../app";
import { signIn } from "../../testing";
import { Charges } from "../../world/charge/charges";
import { Consultations } from "../../world/consultation/consultations";
import { goodsId } from "../../world/goods/example-goods";
import { Executions } from "../../world/nurse/executions";
import { exampleClinics, examplePeople } from "../../world/people/example-people";
import { People } from "../../world/people/people";

test("what nurses have given can't be taken off the sheet, the rest can", async () => {
  const service = createService({ log: () => undefined });
  const { world } = service;
  const { clinicId } = exampleClinics.riverside;
  const doctor = signIn(service, "doctor");
  const line = (name: "saline" | "glucose") => ({
    ...{ goodsId: goodsId(name), unit: "瓶", unitCount: 3 },
    ...{ usage: "静脉滴注", freq: "qd", days: 3, dosage: "250", dosageUnit: "ml" },
  });
  // Saline has to come first: the bill's first item and `begun` below are both taken by position.
  const form = { prescriptionFormItems: [line("saline"), line("glucose")] };
  const patient = { name: "周小白" };
  const visit = await doctor.post("outpatients", { clinicId, patient, prescriptionInfusionForms: [form] });
  const executions = world.store(Executions);
  const bill = world.store(Charges).find(clinicId, visit.chargeSheetId)!;
  const { id } = executions.itemsOf(bill)[0]!;
  const nurse = world.store(People).member(examplePeople.nurse.id, clinicId)!;
  // Two of the three ordered infusions are given, which leaves one that may still be cancelled.
  executions.execute(nurse, [{ id, count: 2 }], [nurse.employee]);
  const [infusion] = visit.prescriptionInfusionForms;
  const [begun, other] = infusion.prescriptionFormItems;
  // Sends the whole visit again with only the infusion's lines replaced, so that nothing else
  // differs.
  const store = (...prescriptionFormItems: object[]) =>
    doctor.put(`outpatients/${visit.id}`, {
      ...visit,
      prescriptionInfusionForms: [{ ...infusion, prescriptionFormItems }],
    });
  const refusal = "已执行2次，不能删除或减少";
  // Leaving saline out orders 0 where 2 were given, and one day orders 1. Both are refused. Two
  // days just cover the executions, and glucose may go because none was given.
  await expect(store(other)).rejects.toThrow(refusal);
  await expect(store({ ...begun, days: 1, unitCount: 1 }, other)).rejects.toThrow(refusal);
  await store({ ...begun, days: 2, unitCount: 2 });
  // the patient comes back: one bill for both consultations
  const again = world.store(Consultations).open(nurse.clinic, { order: bill.order!, chargeSheetId: bill.id });
  // This sheet has no infusions at all. It must still be accepted, since the saline on the bill
  // belongs to the first consultation.
  const second = { clinicId, patient: visit.patient, prescriptionInfusionForms: [] };
  await doctor.put(`outpatients/${again.id}`, second);
  // The array must match in length, too: glucose is gone, and saline survived the second sheet.
  expect(executions.itemsOf(bill)).toMatchObject([{ id }]);
});
