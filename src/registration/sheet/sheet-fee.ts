import { ChargeSourceFormType } from "@/charge/data/charge-codes";
import { ChargeForm, ChargeFormItem } from "@/charge/data/charge-records";
import { SelectMemberInfo } from "@/charge/promotion/select-member-info";
import { GoodsType } from "@/data/goods/goods-types";
import type { Patient } from "@/data/patient/patient";
import type { Doctor } from "../data/doctor-list";
import type { RegistrationDoctorEnableCategories, RegistrationFeeRule } from "../data/fee-records";
import {
  RegistrationCategory,
  RegistrationDiffForRevisitedType,
  RegistrationRevisitStatus,
} from "../data/registration-codes";
import { RegistrationChargeInvoiceDetailData } from "../data/registration-records";
import type { RegistrationPay } from "../data/registration-requests";

// The registration fee is the first line of the first form of a charge sheet, which a new registration makes itself.

export function newFeeSheet(patient: Patient | undefined): RegistrationChargeInvoiceDetailData {
  const item = new ChargeFormItem();
  Object.assign(item, { productType: GoodsType.registration, name: "挂号费", unitCount: 1, checked: true });
  const form = new ChargeForm();
  Object.assign(form, { sourceFormType: ChargeSourceFormType.registration, chargeFormItems: [item] });
  const sheet = new RegistrationChargeInvoiceDetailData();
  sheet.chargeForms = [form];
  setFeePatient(sheet, patient);
  return sheet;
}

/** Offers depend on the patient. */
export function setFeePatient(sheet: RegistrationChargeInvoiceDetailData, patient: Patient | undefined): void {
  Object.assign(sheet, { patient, patientId: patient?.id });
  SelectMemberInfo.updateChargeDetail(sheet, {});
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

/** The rules by which a doctor's fee is found, or the clinic's. The convenience clinic takes no appointments. */
export function feeRulesFor(
  categories: RegistrationDoctorEnableCategories | undefined,
  isReserved: boolean,
): RegistrationFeeRule[] {
  const rules = categories?.registrationFees ?? [];
  return isReserved
    ? rules.filter(({ registrationCategory }) => registrationCategory !== RegistrationCategory.convenience)
    : rules;
}

/** Those of one doctor in one department: an answer may tell of others, too. */
export function ownFeeRules(
  categories: RegistrationDoctorEnableCategories | undefined,
  { doctorId, departmentId }: Pick<RegistrationFeeRule, "doctorId" | "departmentId">,
): RegistrationFeeRule[] {
  const rules = categories?.registrationFees ?? [];
  return rules.filter((one) => one.doctorId === doctorId && (!departmentId || one.departmentId === departmentId));
}

/** What a doctor's visits cost in one category; nothing when the doctor's record doesn't tell. */
export function pricesOf(
  { registrationCategoryPatientRegFees: fees = [] }: Doctor,
  category: RegistrationCategory = RegistrationCategory.ordinary,
): RegistrationFeeRule | undefined {
  return fees.find((one) => (one.registrationCategory ?? RegistrationCategory.ordinary) === category);
}

/** What a visit regularly costs. `isLongAgo`: the last one lies back so far that this one costs as much as the first. */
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
