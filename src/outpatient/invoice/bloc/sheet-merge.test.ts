import { expect, test } from "vitest";
import { ChargeFormStatus } from "@/charge/data/charge-codes";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientInvoiceStatus } from "../../data/outpatient-codes";
import { priceOfSheet } from "../../utils/sheet-forms";
import { writeDiagnosis } from "./record-sections";
import { asFound, mergeRecords, mergeSheet } from "./sheet-merge";

test("a diagnosis that a doctor has completed on two phones counts once", () => {
  const [opened, stored, edited] = ["高血压病", "高血压病，失眠", "高血压病，感冒"].map((diagnosis) => {
    const record = new MedicalRecord();
    writeDiagnosis(record, diagnosis);
    return record;
  });
  const { extendDiagnosisInfos } = mergeRecords(stored!, edited!, opened!);
  const names = extendDiagnosisInfos!.flatMap(({ value }) => value!.map(({ name }) => name));
  expect(names).toEqual(["高血压病", "失眠", "感冒"]);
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
  const bargain = { expectedTotalPrice: 350, adjustmentFee: -50 };
  const sheet = sheetOf(1, { adjustmentFee: 0 });
  expect(mergeSheet(sheet, sheetOf(2, bargain, ChargeFormStatus.charged), sheetOf(2, bargain), true)).toBe(true);
  expect([sheet.productForms![0]!.totalPrice, priceOfSheet(sheet)]).toEqual([400, 350]);
});
