import { PharmacyType, stockedTypes } from "@/data/goods/goods-types";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "./charge-records";

/** Who prepares a form's medicine. The same one processes its herbs and sends it to the patient. */
export enum Preparer {
  /** for one fee for each formula, and one parcel for the whole sheet */
  clinic = 1,
  /** a partner drugstore, where the patient goes himself */
  partner = 2,
  /** an outside pharmacy, whose fees and address are on the form itself */
  pharmacy = 3,
}

const preparers: Record<PharmacyType, Preparer> = {
  [PharmacyType.normal]: Preparer.clinic,
  [PharmacyType.air]: Preparer.pharmacy,
  [PharmacyType.virtual]: Preparer.pharmacy,
  [PharmacyType.coClinic]: Preparer.partner,
  [PharmacyType.coItemPharmacy]: Preparer.partner,
};

/** Whether the line comes from a store room. A package deal may contain something that does. */
export const isStocked = ({ productType, goodsInfo }: ChargeFormItem): boolean =>
  [productType, ...(goodsInfo?.children ?? []).map(({ type }) => type)].some((type) => stockedTypes.includes(type!));

/** Undefined if there is nothing to take home. */
export function preparerOf(form: ChargeForm): Preparer | undefined {
  if (form.isAirPharmacy) return Preparer.pharmacy;
  const isTakenHome = form.isChinesePrescription || form.isWesternPrescription || form.isGoods || form.isMaterial;
  if (!isTakenHome && !(form.isPackage && form.chargeFormItems?.some(isStocked))) return undefined;
  return preparers[form.pharmacyType ?? PharmacyType.normal];
}

export const isProcessedHere = (form: ChargeForm): boolean =>
  form.isChinesePrescription && preparerOf(form) === Preparer.clinic;

/** Whether nothing of the form is charged now. Herbs that are left out aren't processed. */
export function isLeftOut(form: ChargeForm, forms: readonly ChargeForm[]): boolean {
  const herbs = herbsFor(form, forms);
  return !!form.chargeFormItems?.every(({ checked }) => checked === false) || (!!herbs && isLeftOut(herbs, forms));
}

/**
 * Processing that was left out with its herbs belongs to them again as soon as they are chosen, because it can't be chosen
 * by itself.
 */
export function letProcessingFollow({ chargeForms = [] }: ChargeInvoiceDetailData): void {
  for (const form of chargeForms) {
    const herbs = herbsFor(form, chargeForms);
    if (!herbs || !isLeftOut(herbs, chargeForms)) continue;
    for (const item of form.chargeFormItems ?? []) item.checked = true;
  }
}

/** The formula to which a processing form belongs. It may still be named by the key that it had before saving. */
export function herbsFor(
  { isDecoction, processInfo }: ChargeForm,
  forms: readonly ChargeForm[],
): ChargeForm | undefined {
  const { chargeFormId: name } = (isDecoction && processInfo) || {};
  return name ? forms.find((one) => !one.isDecoction && (one.id === name || one.keyId === name)) : undefined;
}

/** Whether the clinic sends a parcel: not if all medicines that it could contain are left out. */
export function hasParcel({ deliveryType__, chargeForms = [] }: ChargeInvoiceDetailData): boolean {
  const own = chargeForms.filter((form) => preparerOf(form) === Preparer.clinic);
  return deliveryType__ === 1 && (own.length === 0 || !own.every((form) => isLeftOut(form, chargeForms)));
}

/**
 * After lines were removed or herbs have got another pharmacy: removes the clinic's processing and delivery if they have
 * nothing left to do. The address is kept for further medicines.
 */
export function dropIdleServices(sheet: ChargeInvoiceDetailData): void {
  const { chargeForms = [] } = sheet;
  const isIdle = (form: ChargeForm) => {
    if (!form.isDecoction || form.status) return false;
    const herbs = herbsFor(form, chargeForms);
    return herbs ? !isProcessedHere(herbs) : !!form.processInfo?.chargeFormId || !chargeForms.some(isProcessedHere);
  };
  sheet.chargeForms = chargeForms.filter((form) => !isIdle(form));
  if (!chargeForms.some((form) => preparerOf(form) === Preparer.clinic)) sheet.deliveryType__ = 0;
}
