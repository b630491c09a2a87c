import { ChargeSourceFormType } from "@/charge/data/charge-codes";
import { ChargeForm, ChargeFormItem } from "@/charge/data/charge-records";
import { changeSheetPatient } from "@/charge/data/sheet-patient";
import { GoodsType } from "@/data/goods/goods-types";
import type { Patient } from "@/data/patient/patient";
import type { Doctor } from "./doctor-list";
import type { RegistrationDoctorEnableCategories, RegistrationFeeRule } from "./fee-records";
import {
  RegistrationCategory,
  RegistrationDiffForRevisitedType,
  RegistrationRevisitStatus,
} from "./registration-codes";
import { RegistrationChargeInvoiceDetailData } from "./registration-records";
import type { RegistrationPay } from "./registration-requests";

// The registration fee is the first line of the first form of a charge sheet. A new registration creates that sheet
// itself.

export function newFeeSheet(patient: Patient | undefined): RegistrationChargeInvoiceDetailData {
  const item = new ChargeFormItem();
  Object.assign(item, { productType: GoodsType.registration, name: "挂号费", unitCount: 1, checked: true });
  const form = new ChargeForm();
  Object.assign(form, { sourceFormType: ChargeSourceFormType.registration, chargeFormItems: [item] });
  const sheet = new RegistrationChargeInvoiceDetailData();
  sheet.chargeForms = [form];
  changeSheetPatient(sheet, patient);
  return sheet;
}

export function setFee(sheet: RegistrationChargeInvoiceDetailData, fee: number): void {
  const item = sheet.chargeForms?.[0]?.chargeFormItems?.[0];
  if (item) Object.assign(item, { sourceUnitPrice: fee, unitPrice: fee, expectedUnitPrice: fee });
}

/** The fee as last calculated. */
export function payOf({ chargeForms, memberId }: RegistrationChargeInvoiceDetailData): Required<RegistrationPay> {
  const { totalPrice = 0, totalRealPayPrice = 0 } = chargeForms?.[0] ?? {};
  return { fee: totalPrice, memberId: memberId ?? "", receivable: totalRealPayPrice };
}

/**
 * The rules for the fee, of a doctor or the clinic. The convenience clinic has no appointments, so its rules are left
 * out for them.
 */
export function feeRulesFor(
  categories: RegistrationDoctorEnableCategories | undefined,
  isReserved: boolean,
): RegistrationFeeRule[] {
  const rules = categories?.registrationFees ?? [];
  return isReserved
    ? rules.filter(({ registrationCategory }) => registrationCategory !== RegistrationCategory.convenience)
    : rules;
}

/** The rules of one doctor in one department, since the reply may include others. */
export function ownFeeRules(
  categories: RegistrationDoctorEnableCategories | undefined,
  { doctorId, departmentId }: Pick<RegistrationFeeRule, "doctorId" | "departmentId">,
): RegistrationFeeRule[] {
  const rules = categories?.registrationFees ?? [];
  return rules.filter((one) => one.doctorId === doctorId && (!departmentId || one.departmentId === departmentId));
}

/** The doctor's fees in one category; undefined if the doctor's record has none. */
export function pricesOf(
  { registrationCategoryPatientRegFees: fees = [] }: Doctor,
  category: RegistrationCategory = RegistrationCategory.ordinary,
): RegistrationFeeRule | undefined {
  return fees.find((one) => (one.registrationCategory ?? RegistrationCategory.ordinary) === category);
}

/** The regular fee of a visit. `isLongAgo`: the last visit was so long ago that this one costs as much as the first. */
export function regularFee(
  rule: {
    [Member in "isDiffForRevisited" | "regUnitPrice" | "revisitedRegUnitPrice"]?:
      | RegistrationFeeRule[Member]
      | undefined;
  },
  revisitStatus: RegistrationRevisitStatus | undefined,
  isLongAgo: boolean,
): number {
  const { feesDifferByVisit, shortRevisitsDifferent } = RegistrationDiffForRevisitedType;
  const { isDiffForRevisited, regUnitPrice = 0, revisitedRegUnitPrice = regUnitPrice } = rule;
  const isRevisit = revisitStatus === RegistrationRevisitStatus.again;
  const isCheaper =
    isDiffForRevisited === feesDifferByVisit || (isDiffForRevisited === shortRevisitsDifferent && !isLongAgo);
  return isRevisit && isCheaper ? revisitedRegUnitPrice : regUnitPrice;
}
