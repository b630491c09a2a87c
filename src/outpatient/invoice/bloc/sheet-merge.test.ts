/*
 * Plays through two phones working on one visit: a sheet or record as it was opened, one stored
 * meanwhile and one edited here are merged, and the outcome is compared. mergeSheet changes its
 * first argument in place and answers the news for the doctor, so both are looked at. The sheets
 * are marked as visited, because orders are only merged after the visit has ended.
 */
import { expect, test } from "vitest";
import { ChargeFormStatus } from "@/charge/data/charge-codes";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientInvoiceStatus } from "../../data/outpatient-codes";
import { priceOfSheet } from "../../utils/sheet-forms";
import { writeDiagnosis } from "./record-sections";
import { asFound, mergeRecords, mergeSheet } from "./sheet-merge";

test.each([
  ["completed on both", "高血压病，失眠", "高血压病，感冒", ["高血压病", "失眠", "感冒"]],
  ["the same, and more here", "高血压病，失眠", "高血压病，失眠，感冒", ["高血压病", "失眠", "感冒"]],
  ["the same, and more there", "高血压病，失眠，感冒", "高血压病，失眠", ["高血压病", "失眠", "感冒"]],
  ["removed there", "", "高血压病，感冒", ["高血压病", "感冒"]],
  ["another one there", "失眠", "高血压病，失眠", ["高血压病", "失眠"]],
])("a diagnosis that a doctor has written on two phones counts once: %s", (_, there, here, diagnoses) => {
  // All three go through writeDiagnosis, so each starts with a list of diagnoses that fits its
  // text. After the merge both are compared, as a joined text with a stale list would otherwise
  // pass.
  const [opened, stored, edited] = ["高血压病", there, here].map((diagnosis) => {
    const record = new MedicalRecord();
    writeDiagnosis(record, diagnosis);
    return record;
  });
  const { diagnosis, diagnosisInfos } = mergeRecords(stored!, edited!, opened!);
  expect([diagnosis, diagnosisInfos.map(({ name }) => name)]).toEqual([diagnoses.join("，"), diagnoses]);
});

test("what two phones write about one tooth stays in its row, and later rows follow", () => {
  const recordOf = (...rows: [tooth: number, plan: string][]) =>
    Object.assign(new MedicalRecord(), {
      treatmentPlans: rows.map(([tooth, value]) => ({ toothNos: [tooth], value })),
    });
  const merge = (...[stored, edited]: MedicalRecord[]) =>
    mergeRecords(stored!, edited!, recordOf([16, "补牙"])).treatmentPlans!.map(({ toothNos, value }) => [
      ...toothNos!,
      value,
    ]);
  // Tooth 16 is matched by its place, since both sides still have it where it was opened. Tooth 26
  // was added there and 36 here, so the stored row comes first and the other one is appended.
  expect(merge(recordOf([16, "补牙"], [26, ""]), recordOf([16, "补牙，复诊"], [36, "拔牙"]))).toEqual([
    [16, "补牙，复诊"],
    [26, ""],
    [36, "拔牙"],
  ]);
  expect(merge(recordOf([16, "补牙，拍片"]), recordOf([16, "补牙，复诊"]))).toEqual([[16, "补牙，拍片，复诊"]]);
  // what stands in a removed row's place is about another tooth
  expect(merge(recordOf([26, "洁牙"]), recordOf([16, "补牙，复诊"]))).toEqual([
    [26, "洁牙"],
    [16, "补牙，复诊"],
  ]);
});

test("a price agreed for everything stays when it was paid while the doctor changed the orders", () => {
  const sheetOf = (unitCount: number, agreed: object, chargeStatus?: ChargeFormStatus) => {
    const productFormItems = [{ id: "line", unitCount, unitPrice: 200, chargeStatus }];
    const productForms = [{ id: "form", totalPrice: 200 * unitCount, chargeStatus, productFormItems }];
    return asFound({
      status: OutpatientInvoiceStatus.visited,
      productForms,
      ...agreed,
    } as Partial<OutpatientInvoiceDetail>);
  };
  // Two units at 200 make 400, and the adjustment of -50 leads to the agreed 350. Here the doctor
  // has gone back to one unit without a bargain, but the stored sheet is charged, so its total and
  // adjustment hold.
  const bargain = { expectedTotalPrice: 350, adjustmentFee: -50 };
  const sheet = sheetOf(1, { adjustmentFee: 0 });
  const news = mergeSheet(sheet, sheetOf(2, bargain, ChargeFormStatus.charged), sheetOf(2, bargain), true);
  expect(news).toEqual([expect.stringContaining("诊疗项目已收费")]);
  expect([sheet.productForms![0]!.totalPrice, priceOfSheet(sheet)]).toEqual([400, 350]);
});

// Only the doctor was changed here, from 1 to 2. Merged field by field, the unchanged department
// would follow the service, and doctor 2 would end up in "surgery".
test("a doctor who is named on one phone keeps his department, whatever the other one says", () => {
  const sheetOf = (doctorId: string, departmentId: string) =>
    asFound({ status: OutpatientInvoiceStatus.visited, doctorId, departmentId });
  const sheet = sheetOf("2", "inner");
  mergeSheet(sheet, sheetOf("3", "surgery"), sheetOf("1", "inner"), true);
  expect(sheet).toMatchObject({ doctorId: "2", departmentId: "inner" });
});

// In the first three rows one side agreed on 100 while the other changed a count or the price of a
// form, so neither side had seen the merged orders at that total. In the last row nothing else has
// changed, and 100 stays without any news.
test.each([
  { here: { unitCount: 3 }, there: { agreed: 100 }, total: undefined },
  { here: { agreed: 100 }, there: { unitCount: 3 }, total: undefined },
  { here: { ofForm: 80 }, there: { agreed: 100 }, total: undefined },
  { here: { agreed: 100 }, there: {}, total: 100 },
])("a total holds for the orders and prices for which it was agreed, or is told as gone: $here $there", (way) => {
  const sheetOf = ({ unitCount = 1, ofForm, agreed }: { unitCount?: number; ofForm?: number; agreed?: number }) => {
    const form = { id: "form", expectedTotalPrice: ofForm, prescriptionFormItems: [{ id: "line", unitCount }] };
    return asFound({
      status: OutpatientInvoiceStatus.visited,
      expectedTotalPrice: agreed,
      prescriptionWesternForms: [form],
    } as Partial<OutpatientInvoiceDetail>);
  };
  const sheet = sheetOf(way.here);
  const news = mergeSheet(sheet, sheetOf(way.there), sheetOf({}), true);
  expect([sheet.expectedTotalPrice, news]).toEqual([way.total, way.total ? [] : [expect.stringContaining("整单议价")]]);
});
