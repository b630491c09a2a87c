/*
 * Checks what a bill contains after the cashier and the doctor have both changed the same visit.
 * Each case in the table goes one way: the cashier's change is saved first, the doctor's second,
 * and then the bill is read again and compared with the expected values. The change functions edit
 * a freshly read sheet in place, and `cashier` and `doctor` do the reading and saving around them.
 * The service holds the state between these steps, so their order decides the result.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsType } from "@/data/goods/goods-types";
import type { OutpatientInvoiceDetail } from "@/outpatient/data/consultation-sheet";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { ChargeAgent } from "./charge-agent";
import { ChargeSourceFormType } from "./charge-codes";
import { ChargeForm, type ChargeInvoiceDetailData } from "./charge-records";

// The cashier and the doctor work on the same bill, each with the client.

beforeEach(resetHost);
afterEach(signOut);

/**
 * Signs in by itself, because it is also called right after `doctor`, which leaves the doctor
 * signed in. Rows without a `patientOrderId` are passed over; the patient must have a row with
 * one.
 */
const billOf = async (patient: string): Promise<ChargeInvoiceDetailData> => {
  await signInAs("cashier");
  const { result = [] } = await ChargeAgent.getChargeInvoiceList({ keyword: patient });
  return ChargeAgent.getChargeInvoiceDetail(result.find(({ patientOrderId }) => patientOrderId)!.id!);
};
/**
 * Gives undefined if no line has the name, so a test can expect that a line is gone. It returns
 * the bill's own line, not a copy, so assigning to it changes the bill that will be saved.
 */
const lineOf = (bill: ChargeInvoiceDetailData, name: string) =>
  bill.chargeForms!.flatMap((form) => form.chargeFormItems!).find((line) => line.displayName === name);
const herbsOf = ({ chargeForms = [] }: ChargeInvoiceDetailData) =>
  chargeForms.filter((form) => form.isChinesePrescription);

/**
 * The result is ignored; only what the function does to its argument counts. That is why an
 * `Object.assign` can be the whole body.
 */
type CashierChange = (bill: ChargeInvoiceDetailData) => unknown;
type DoctorChange = (sheet: OutpatientInvoiceDetail) => unknown;

/**
 * Reads the bill anew for each change, since the service refuses to save a bill that has changed
 * after it was read.
 */
async function cashier(patient: string, change: CashierChange): Promise<void> {
  const bill = await billOf(patient);
  change(bill);
  await ChargeAgent.saveChargeInvoice(bill);
}
/**
 * Takes the first visit found for the patient and leaves the doctor signed in.
 */
async function doctor(patient: string, change: DoctorChange): Promise<void> {
  await signInAs("doctor");
  const { result = [] } = (await OutpatientAgent.getOutpatientList({ keyword: patient }))!;
  const sheet = await OutpatientAgent.getOutpatientInvoiceDetail(result[0]!.id!);
  change(sheet);
  await OutpatientAgent.updateOutpatientInvoice(sheet);
}

/** Five doses, three bags of each. */
const process: CashierChange = (bill) => {
  // Precondition: the bill already has a form of herbs, which the new processing form refers to by
  // `chargeFormId`.
  const [herbs] = herbsOf(bill);
  const form = JsonMapper.deserialize(ChargeForm, {
    sourceFormType: ChargeSourceFormType.decoction,
    processInfo: { chargeFormId: herbs!.id, type: 1, subType: 1, processBagUnitCount: 3, totalProcessCount: 15 },
    chargeFormItems: [{ productType: GoodsType.decoctionFee, name: "加工费", unitCount: 1 }],
  });
  // The lines must have the same number of doses as the processing form counts on: 5 doses of 3
  // bags are the 15 in `totalProcessCount`.
  for (const line of herbs!.chargeFormItems!) line.doseCount = 5;
  bill.chargeForms!.push(form);
};
/**
 * One box for 70 yuan. When the doctor then orders three, the price per box is kept and the line
 * costs 3 × 70 = 210.
 */
const bargain: CashierChange = (bill) =>
  Object.assign(lineOf(bill, "阿托伐他汀钙片")!, { unitCount: 1, expectedTotalPrice: 70 });
/**
 * Touches only the medical record and no order, so nothing that has a price changes.
 */
const advise: DoctorChange = (sheet) =>
  Object.assign(sheet.medicalRecord!, { doctorAdvice: "多喝水", diagnosis: "感冒" });
/**
 * Changes the doses but no bag count: with the 3 bags per dose from `process`, 9 doses must give
 * 27 bags.
 */
const dosesTo =
  (doseCount: number): DoctorChange =>
  (sheet) =>
    Object.assign(sheet.prescriptionChineseForms![0]!, { doseCount });

/**
 * The price of the whole line, not of one box.
 */
const priceOf = (name: string) => (bill: ChargeInvoiceDetailData) => lineOf(bill, name)?.totalPrice;
const countOf = (name: string) => (bill: ChargeInvoiceDetailData) => lineOf(bill, name)?.unitCount;
/**
 * Gives one number for each processing form. So [27] also proves that there is a single such form,
 * and [] that there is none left.
 */
const bags = (bill: ChargeInvoiceDetailData) =>
  bill.chargeForms!.flatMap(({ isDecoction, processInfo }) => (isDecoction ? processInfo!.totalProcessCount! : []));

// The pairs at the end of a case are a reader and the value it must find on the final bill. Agreed
// prices are carried over per unit: 50 for the doctor's two boxes makes 25 for the one sold. Bags
// follow the doses sold: the doctor's 2 bags per dose and the cashier's 5 doses make 10, not the
// 14 on the doctor's sheet.
test.each<
  [what: string, patient: string, CashierChange, DoctorChange, [(bill: ChargeInvoiceDetailData) => unknown, unknown][]]
>([
  [
    "the cashier's count and price stay when the doctor changes other orders",
    "孙国强",
    bargain,
    (sheet) => Object.assign(sheet.prescriptionWesternForms![0]!.prescriptionFormItems![0]!, { unitCount: 2 }),
    [
      [countOf("阿托伐他汀钙片"), 1],
      [priceOf("阿托伐他汀钙片"), 70],
      [countOf("苯磺酸氨氯地平片"), 2],
    ],
  ],
  [
    "a price that the cashier has agreed on for one box holds for the three that the doctor orders",
    "孙国强",
    bargain,
    (sheet) => Object.assign(sheet.prescriptionWesternForms![0]!.prescriptionFormItems![2]!, { unitCount: 3 }),
    [
      [countOf("阿托伐他汀钙片"), 3],
      [priceOf("阿托伐他汀钙片"), 210],
    ],
  ],
  [
    "a price that the doctor agrees on for two boxes holds for the one that the cashier sells",
    "孙国强",
    (bill) => Object.assign(lineOf(bill, "阿托伐他汀钙片")!, { unitCount: 1 }),
    (sheet) =>
      Object.assign(sheet.prescriptionWesternForms![0]!.prescriptionFormItems![2]!, {
        isTotalPriceChanged: 1,
        expectedTotalPrice: 50,
      }),
    [
      [countOf("阿托伐他汀钙片"), 1],
      [priceOf("阿托伐他汀钙片"), 25],
    ],
  ],
  [
    "a discount that the doctor gives on his orders is one on the fewer that the cashier sells, too",
    "孙国强",
    (bill) => Object.assign(lineOf(bill, "苯磺酸氨氯地平片")!, { unitCount: 2 }),
    (sheet) => Object.assign(sheet, { expectedTotalPrice: 140 }),
    [[({ chargeSheetSummary }) => chargeSheetSummary!.needPayFee, 118.23]],
  ],
  [
    "a doctor who gives a discount on a prescription takes it off what the cashier has made cheaper before",
    "孙国强",
    (bill) => Object.assign(lineOf(bill, "苯磺酸氨氯地平片")!, { expectedTotalPriceRatio: 0.5 }),
    (sheet) => Object.assign(sheet.prescriptionWesternForms![0]!, { expectedTotalPrice: 116.48 }),
    [[({ chargeSheetSummary }) => chargeSheetSummary!.needPayFee, 118.36]],
  ],
  [
    "what the cashier has taken off comes back when the doctor orders another amount, not for another usage",
    "孙国强",
    ({ chargeForms = [] }) => {
      const [form] = chargeForms.filter((one) => one.isWesternPrescription);
      // Takes the first two medicines off the bill in place; the third stays.
      form!.chargeFormItems!.splice(0, 2);
    },
    (sheet) => {
      // The same two medicines that the cashier has removed, by their position in the
      // prescription.
      const [amlodipine, metformin] = sheet.prescriptionWesternForms![0]!.prescriptionFormItems!;
      // Another usage leaves the amount as it was, so this line must stay off the bill.
      amlodipine!.usage = "嚼服";
      // Another amount is a new order, so this line must return, with the new count of 1.
      metformin!.unitCount = 1;
    },
    [
      [countOf("苯磺酸氨氯地平片"), undefined],
      [countOf("盐酸二甲双胍片"), 1],
    ],
  ],
  ["herbs for more doses need more bags", "何美玲", process, dosesTo(9), [[bags, [27]]]],
  [
    "herbs are processed once, as the doctor says, for as many doses as the cashier sells",
    "何美玲",
    process,
    (sheet) =>
      Object.assign(sheet.prescriptionChineseForms![0]!, {
        ...{ usageType: 1, usageSubType: 1, processBagUnitCount: 2, totalProcessCount: 14 },
      }),
    [[bags, [10]]],
  ],
  [
    "herbs that aren't wanted any more aren't processed",
    "何美玲",
    process,
    (sheet) => Object.assign(sheet, { prescriptionChineseForms: [] }),
    [[bags, []]],
  ],
])("%s", async (_, patient, cashierChange, doctorChange, expected) => {
  // The cashier has to save first: the cases are about what the doctor's later save does to the
  // cashier's changes.
  await cashier(patient, cashierChange);
  await doctor(patient, doctorChange);
  const bill = await billOf(patient);
  // Compares the values as one list, so a failure shows each of them at once.
  expect(expected.map(([read]) => read(bill))).toEqual(expected.map(([, value]) => value));
});

test("a changed record is on the bill, which the cashier needn't read again for it", async () => {
  await cashier("孙国强", bargain);
  // Read after the cashier's own save, so that only the doctor's change lies between the two
  // signatures.
  const before = await billOf("孙国强");
  await doctor("孙国强", advise);
  const after = await billOf("孙国强");
  // The service refuses outdated bills, so an equal signature means that a bill opened before the
  // doctor's change can still be saved.
  expect(after).toMatchObject({ dataSignature: before.dataSignature, diagnosis: "感冒" });
  expect(priceOf("阿托伐他汀钙片")(after)).toBe(70);
});
