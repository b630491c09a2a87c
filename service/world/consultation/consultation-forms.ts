import { ChargeSourceFormType } from "../../../src/charge/data/charge-codes";
import { PharmacyType } from "../../../src/data/goods/goods-types";
import type { Json } from "../../http";
import { type Goods, nameOf } from "../goods/goods";

/** One prescription, or one kind of treatments and goods, of a consultation sheet. */
export interface OrderedForm {
  sourceFormType: ChargeSourceFormType;
  form: Json;
  lines: Json[];
}

export const prescriptions: [list: string, type: ChargeSourceFormType][] = [
  ["prescriptionWesternForms", ChargeSourceFormType.westernPrescription],
  ["prescriptionInfusionForms", ChargeSourceFormType.infusionPrescription],
  ["prescriptionChineseForms", ChargeSourceFormType.chinesePrescription],
  ["prescriptionExternalForms", ChargeSourceFormType.externalPrescription],
];

/** Everything that a sheet orders, in the order on the screen. Returns the sheet's own forms and lines, not copies. */
export function orderedForms(sheet: Json): OrderedForm[] {
  const ordered = prescriptions.flatMap(([list, type]) =>
    listOf(sheet[list]).map((form) => ({
      sourceFormType: form.pharmacyType === PharmacyType.air ? ChargeSourceFormType.airPharmacy : type,
      form,
      lines: listOf(form.prescriptionFormItems),
    })),
  );
  const products = listOf(sheet.productForms).map((form) => ({
    sourceFormType: form.sourceFormType,
    form,
    lines: listOf(form.productFormItems),
  }));
  return [...ordered, ...products];
}

/** A line for a goods, as clients would send it. */
export function lineOf(goods: Goods, members: Json): Json {
  const { id, type, subType, cMSpec, manufacturer, medicineCadn } = goods;
  const names = { displayName: nameOf(goods), medicineCadn, manufacturer, cMSpec };
  return { goodsId: id, productId: id, type, subType, ...names, ...members };
}

export const isHerbal = ({ sourceFormType }: OrderedForm) =>
  sourceFormType === ChargeSourceFormType.chinesePrescription || sourceFormType === ChargeSourceFormType.airPharmacy;

export const goodsIdOf = ({ goodsId, productId, productInfo }: Json): string => goodsId || productId || productInfo?.id;

const listOf = (value: unknown): Json[] => (Array.isArray(value) ? value : []);

/** The forms and lines of a sheet by their ids. */
export const partsOf = (sheet: Json): Map<string, Json> =>
  new Map(orderedForms(sheet).flatMap(({ form, lines }) => [form, ...lines].map((part) => [part.id, part])));
