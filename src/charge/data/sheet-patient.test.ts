/*
 * Checks what a sheet loses when its patient or its member card changes. `his` holds one example
 * of what belongs to a patient, at the level of the sheet and of its forms, and `chosen` is the
 * part that depends on the member alone. The sheets are made from these objects by `JsonMapper`.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { Patient } from "@/data/patient/patient";
import { ChargeInvoiceDetailData } from "./charge-records";
import { SelectMemberInfo } from "./select-member-info";
import { changeSheetPatient } from "./sheet-patient";

const address = { deliveryName: "何美玲", addressDetail: "西湖路1号" };
const chosen = {
  memberId: "1",
  patientPointsInfo: { checked: true },
  patientPointDeductProductPromotions: [{ checked: true }],
};
const his = {
  ...chosen,
  patientCardPromotions: [{ id: "card" }],
  couponPromotions: [{ id: "coupon", expectedChecked: true }],
  contactMobile: "13900000008",
  deliveryInfo: address,
  chargeForms: [{ deliveryInfo: address }, { processInfo: { type: 1, contactMobile: "13900000008" } }],
};
const sheetOf = (members: object) => JsonMapper.deserialize(ChargeInvoiceDetailData, members);
const patient = (id: string) => Object.assign(new Patient(), { id });

test("nothing of a former patient stays on a sheet; what was entered before there was one does", () => {
  const sheet = sheetOf({ patientId: "1", ...his });
  changeSheetPatient(sheet, patient("2"));
  // Stringifying omits members that were set to undefined, so this lists exactly what remains. The
  // forms and the processing type stay; only the address and the phone number inside them go.
  expect(JSON.parse(JSON.stringify(sheet))).toEqual({
    patient: { id: "2" },
    patientId: "2",
    chargeForms: [{}, { processInfo: { type: 1 } }],
  });

  // This sheet has neither a `patientId` nor a `patient`, so there is no former patient and
  // `changeSheetPatient` returns before it clears the address.
  const walkIn = sheetOf({ deliveryInfo: address });
  changeSheetPatient(walkIn, patient("2"));
  expect(walkIn.deliveryInfo).toMatchObject(address);
});

test("points are spent from the card for which they were chosen", () => {
  const sheet = sheetOf(chosen);
  // The id equals the sheet's `memberId`, so the chosen points survive. With "2" below, both the
  // points and the products paid with them are cleared.
  SelectMemberInfo.updateChargeDetail(sheet, { id: "1" });
  expect(sheet.patientPointsInfo?.checked).toBe(true);
  SelectMemberInfo.updateChargeDetail(sheet, { id: "2" });
  expect([sheet.patientPointsInfo, sheet.patientPointDeductProductPromotions]).toEqual([undefined, undefined]);
});
