/*
 * Checks who prepares each kind of form, and what follows for processing and delivery. Small JSON
 * builders make sheets, which go through `sheetToPay`, where left-out lines matter, or through
 * `dropIdleServices`, which changes the sheet itself.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsType, PharmacyType } from "@/data/goods/goods-types";
import { ChargeSourceFormType } from "./charge-codes";
import { ChargeInvoiceDetailData } from "./charge-records";
import { sheetToPay } from "./charge-requests";
import { dropIdleServices, isProcessedHere, Preparer, preparerOf } from "./form-preparer";

const {
  chinesePrescription,
  westernPrescription,
  airPharmacy,
  decoction,
  goods,
  treatment,
  package: deal,
} = ChargeSourceFormType;

/**
 * Goes through `JsonMapper` because `preparerOf` and `herbsFor` read members such as
 * `isDecoction`, which plain objects wouldn't have.
 */
const sheetOf = (chargeForms: object[], members: object = {}) =>
  JsonMapper.deserialize(ChargeInvoiceDetailData, { chargeForms, ...members });
/**
 * `members` comes last, so it can replace the chosen line with one that is left out.
 */
const herbs = (id: string, members: object = {}) => ({
  id,
  sourceFormType: chinesePrescription,
  chargeFormItems: [{ unitCount: 3 }],
  ...members,
});
const processingFor = (chargeFormId: string) => ({
  sourceFormType: decoction,
  processInfo: { chargeFormId, takeMedicationTime: "2026-12-28T01:30:00.000Z" },
  chargeFormItems: [{ unitCount: 1 }],
});
/**
 * The line's own type, a package, isn't stocked, so the type of the child decides.
 */
const dealOf = (type: GoodsType) => ({
  sourceFormType: deal,
  chargeFormItems: [{ productType: GoodsType.package, productInfo: { children: [{ type }] } }],
});
const parcel = { deliveryType__: 1, deliveryInfo: { addressDetail: "文一路1号" } };

test.each([
  [{ sourceFormType: chinesePrescription }, Preparer.clinic, true],
  [{ sourceFormType: chinesePrescription, pharmacyType: PharmacyType.virtual }, Preparer.pharmacy, false],
  [{ sourceFormType: chinesePrescription, pharmacyType: PharmacyType.coClinic }, Preparer.partner, false],
  [{ sourceFormType: westernPrescription, pharmacyType: PharmacyType.coClinic }, Preparer.partner, false],
  [{ sourceFormType: airPharmacy }, Preparer.pharmacy, false],
  [{ sourceFormType: goods }, Preparer.clinic, false],
  [{ sourceFormType: treatment }, undefined, false],
  [dealOf(GoodsType.medicine), Preparer.clinic, false],
  [dealOf(GoodsType.treatment), undefined, false],
])("%o is prepared by %s", (json, preparer, isProcessed) => {
  const [form] = sheetOf([json]).chargeForms!;
  expect([preparerOf(form!), isProcessedHere(form!)]).toEqual([preparer, isProcessed]);
});

test("herbs that are left out are neither processed nor sent", () => {
  const leftOut = { chargeFormItems: [{ checked: false }] };
  const forms = [herbs("1", leftOut), processingFor("1"), herbs("2"), processingFor("2")];
  const { chargeForms, deliveryInfo } = sheetToPay(sheetOf(forms, parcel));
  // The processing form has no id, so it is shown by the formula that it names: the two entries
  // are formula 2 and its processing.
  expect(chargeForms?.map(({ id, processInfo }) => id ?? processInfo?.chargeFormId)).toEqual(["2", "2"]);
  // 01:30 UTC is 09:30 at UTC+8, the local time that the request must contain.
  expect(chargeForms?.at(-1)?.processInfo?.takeMedicationTime).toBe("2026-12-28 09:30");
  expect(deliveryInfo).toBeDefined();
  // The only medicine from the clinic is left out, so there is nothing to send despite the
  // delivery type 1.
  expect(sheetToPay(sheetOf([herbs("1", leftOut)], parcel)).deliveryInfo).toBeUndefined();
});

test("the clinic's processing and delivery end with the last thing to process or to send", () => {
  // A virtual pharmacy prepares this formula, so the clinic has no processing to do for it, though
  // the formula itself stays on the sheet.
  const elsewhere = herbs("1", { pharmacyType: PharmacyType.virtual });
  const sheet = sheetOf([elsewhere, processingFor("1"), herbs("2"), processingFor("2")], parcel);
  dropIdleServices(sheet);
  expect(sheet.chargeForms!.map((form) => form.processInfo?.chargeFormId)).toEqual([undefined, undefined, "2"]);
  expect(sheet.deliveryType__).toBe(1);
  // Leaves processing that names a formula no longer on the sheet. It must go, too.
  sheet.chargeForms = sheet.chargeForms!.filter(({ id }) => id !== "2");
  dropIdleServices(sheet);
  // What remains is formula 1 from the outside pharmacy. No form is prepared by the clinic now, so
  // the delivery type falls back to 0.
  expect([sheet.chargeForms.length, sheet.deliveryType__]).toEqual([1, 0]);
});
