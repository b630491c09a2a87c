/*
 * Checks how the development service limits changes of finished visits once their time has passed.
 * `visitsPast` sets one limit, makes the clinic's visits 48 hours old and reads them as the app
 * would; the tests then send them back changed or unchanged. The limits cover the record and the
 * prescriptions separately, and a refusal is recognised by its message.
 */
import { Properties } from "@service/world/clinic/properties";
import { Consultations } from "@service/world/consultation/consultations";
import { exampleClinics } from "@service/world/people/example-people";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { OutpatientLimitType } from "../../data/outpatient-codes";
import type { PrescriptionWesternForm } from "../../data/prescription/prescription-forms";
import { sheetToSend } from "../../orders/copied-forms";

beforeEach(async () => {
  resetHost();
  // The tests work as the manager, not as the doctor of a visit, because they send the sheets of
  // the whole clinic.
  await signInAs("manager");
});
afterEach(signOut);

/** The clinic's finished visits, two days old, with a limit of `limit` days for changes. */
async function visitsPast(setting: string, limit = 1): Promise<OutpatientInvoiceDetail[]> {
  const { world } = await developmentService();
  const { clinicId } = exampleClinics.riverside;
  // `setting` is the last part of the property's name, so each test chooses which limit applies.
  // With the default limit of 1 and visits of 48 hours, the time is over.
  world.store(Properties).write("clinic", clinicId, `clinicBasic.outpatient.settings.${setting}`, limit);
  const ids = new Set<string>();
  const created = new Date(world.now().getTime() - 48 * 60 * 60 * 1000);
  world.store(Consultations).watch((visit) => {
    // `Object.assign` returns the visit itself, so its dates are changed in the store and its id
    // is collected in one go. The set keeps an id once even if the visit is seen again.
    if (visit.clinic.clinicId === clinicId) ids.add(Object.assign(visit, { created, diagnosed: created }).id);
  });
  return Promise.all([...ids].map((id) => OutpatientAgent.getOutpatientInvoiceDetail(id)));
}
const send = (sheet: OutpatientInvoiceDetail) => OutpatientAgent.updateOutpatientInvoice(sheetToSend(sheet));

test("the service takes no other record after its time, but any sheet whose record comes back as it was", async () => {
  const sheets = await visitsPast("medicalRecordUpdateLimitTime");
  // Sending back what was read must pass for all sheets, even though their time is over.
  for (const sheet of sheets) await send(sheet);
  const medicalRecord = Object.assign(sheets[0]!.medicalRecord!, { chiefComplaint: "头痛" });
  await expect(send(sheets[0]!)).rejects.toThrow("病历已超过可修改的时间");
  const change = { medicalRecordId: medicalRecord.id!, medicalRecord };
  // The record can also be saved on its own, and that way has to be closed as well.
  await expect(OutpatientAgent.saveMedicalRecord(change)).rejects.toThrow("病历已超过可修改的时间");
});

test("results and pictures can be added after the days of the record", async () => {
  const [sheet] = await visitsPast("medicalRecordUpdateLimit", OutpatientLimitType.withTheDay);
  const record = sheet!.medicalRecord!;
  Object.assign(record, {
    attachments: [{ url: "a.png" }],
    auxiliaryExaminations: [{ toothNos: [], value: "血常规正常" }],
  });
  // Attachments and examination results pass, while the changed complaint in the next step is
  // refused for the same record.
  await send(sheet!);
  record.chiefComplaint = "头痛";
  await expect(send(sheet!)).rejects.toThrow("病历已超过可修改的时间");
});

test("after the prescriptions' time what isn't paid can be corrected or withdrawn, but nothing can be added", async () => {
  const sheets = await visitsPast("prescriptionUpdateLimitTime");
  for (const sheet of sheets) await send(sheet);
  const isOpen = ({ chargeStatus }: PrescriptionWesternForm) => !chargeStatus;
  // An open form is one without a `chargeStatus`. `lines` looks for it anew after each reading,
  // since the sheet comes back as new objects.
  const { id } = sheets.find(({ prescriptionWesternForms: forms }) => forms?.some(isOpen))!;
  const lines = async () => {
    const sheet = await OutpatientAgent.getOutpatientInvoiceDetail(id!);
    return { sheet, form: sheet.prescriptionWesternForms!.find(isOpen)! };
  };
  const { sheet, form } = await lines();
  // Changing the amount of a line that exists is a correction and passes, for example from 1 to 2.
  form.prescriptionFormItems![0]!.unitCount! += 1;
  await send(sheet);
  const later = await lines();
  const [line] = later.form.prescriptionFormItems!;
  expect(line!.unitCount).toBe(form.prescriptionFormItems![0]!.unitCount);
  // The copy loses its id, so the service sees an additional line and not a change of the first.
  const added = Object.assign(JsonMapper.copy(line!), { id: undefined, displayName: "头孢克肟分散片" });
  later.form.prescriptionFormItems!.push(added);
  await expect(send(later.sheet)).rejects.toThrow("已不能添加处方");
  // Adjusting the price sends the sheet, too, and must not become a way round the limit on
  // additions.
  await expect(OutpatientAgent.putOutpatientAdjustmentPrice(later.sheet)).rejects.toThrow("已不能添加处方");
});
