/*
 * Fills the service's world with examinations of two visits and then reads them back through
 * `ExaminationsAgent`, signed in as a doctor. The requests are written straight into the store, so
 * only the reading goes through the agent. `resetHost` runs before each test and `signOut` after
 * it.
 */
import { Examinations } from "@service/world/consultation/examinations";
import { examplePatients } from "@service/world/patients/example-patients";
import { PatientOrders } from "@service/world/patients/patient-orders";
import { Patients } from "@service/world/patients/patients";
import { exampleClinics } from "@service/world/people/example-people";
import { People } from "@service/world/people/people";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { ExaminationsAgent } from "./examinations-agent";
import { ReportType } from "./report-type";

beforeEach(resetHost);
afterEach(signOut);

test("lists all examinations of a visit, or only those of its consultation sheet", async () => {
  const { world } = await developmentService();
  const { clinicId, chainId } = exampleClinics.riverside;
  const clinic = world.store(People).clinic(clinicId)!;
  const patient = world.store(Patients).find(chainId, examplePatients.elder.id)!;
  // Both visits belong to the same patient, so a list filtered by the patient instead of the visit
  // would have three entries.
  const [order, other] = [1, 2].map(() => world.store(PatientOrders).open(clinic, patient));
  const store = world.store(Examinations);
  // Of the first visit's two examinations only this one has an `outpatientFormItemId`, which
  // decides whether the consultation sheet's list has it.
  store.request(order!, { name: "血常规", type: ReportType.inspection, outpatientFormItemId: "line-1" });
  store.request(order!, { name: "心电图", type: ReportType.check });
  store.request(other!, { name: "腹部超声", type: ReportType.check, outpatientFormItemId: "line-2" });

  await signInAs("doctor");
  const all = await ExaminationsAgent.getExaminationsListByPatientOrderId(order!.id);
  expect(all!.total).toBe(2);
  // The keyword is made of the pinyin initials of 心电图 (xin dian tu).
  const found = await ExaminationsAgent.getExaminationsListByPatientOrderId(order!.id, { keyword: "xdt" });
  expect(found!.rows).toMatchObject([{ examinationName: "心电图", type: ReportType.check, patientOrderId: order!.id }]);
  const ordered = await ExaminationsAgent.getOutpatientExaminationsListByPatientOrderId(order!.id);
  expect(ordered!.examItems).toMatchObject([{ examinationName: "血常规", outpatientFormItemId: "line-1" }]);
});
