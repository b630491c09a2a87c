import { PharmacyType } from "../../../src/data/goods/goods-types";
import { multiply } from "../../../src/data/goods/quantities";
import type { Json } from "../../http";
import { toCent, total } from "../../money";
import { isPrice, priceOfLine, priceSetOn, shareOut } from "../charge/bargains";
import { isSelfProvided } from "../charge/charge-sheets";
import { orderDeliveryFee } from "../charge/couriers";
import { pharmacyOf, preparationFee, priceIn } from "../charge/outside-pharmacies";
import { processingFee } from "../charge/processing";
import type { Catalogue } from "../goods/goods";
import type { Clinic } from "../people/people";
import { goodsIdOf, isHerbal, type OrderedForm, orderedForms } from "./consultation-forms";

/** A copy of a consultation sheet with all prices in a clinic, including bargained ones. */
export function pricedSheet(catalogue: Catalogue, clinic: Clinic, sheet: Json): Json {
  const priced: Json = structuredClone(sheet);
  const forms = orderedForms(priced);
  for (const ordered of forms) priceForm(catalogue, clinic, ordered);

  const registrationFee = isPrice(priced.registrationFee) ? priced.registrationFee : 0;
  const regular = total([registrationFee, ...forms.map(({ form }) => form.totalPrice)]);
  priced.totalPrice = isPrice(priced.expectedTotalPrice) ? priced.expectedTotalPrice : regular;
  priced.adjustmentFee = total([priced.totalPrice, -regular]);
  const shares = shareOut(
    priced.adjustmentFee,
    forms.map(({ form }) => form.totalPrice),
  );
  forms.forEach(({ form, lines }, index) => {
    form.sheetFlatPrice = shares[index];
    spread(lines, "sheetFlatPrice", shares[index]!);
  });
  return priced;
}

function priceForm(catalogue: Catalogue, clinic: Clinic, ordered: OrderedForm): void {
  const { form, lines } = ordered;
  const doseCount = isHerbal(ordered) ? form.doseCount || 1 : 1;
  for (const line of lines) priceLine(catalogue, clinic.clinicId, line, doseCount, form);
  if (isHerbal(ordered)) form.processPrice = processPriceOf(ordered, doseCount);

  const medicines = total(lines.map(({ totalPrice }) => totalPrice));
  const others = total([form.processPrice, form.ingredientPrice, pharmacyOf(form) && orderDeliveryFee(clinic, form)]);
  const regular = total([medicines, others]);
  const isBargained = isPrice(form.expectedTotalPrice) && !lines.every(isSelfProvided);
  // the bargained price only applies to the lines that were charged with it
  const later = lines.some(isCharged) ? lines.filter((line) => !isCharged(line)) : [];
  form.totalPrice = isBargained
    ? total([form.expectedTotalPrice, ...later.map(({ totalPrice }) => totalPrice)])
    : regular;
  spread(lines, "formFlatPrice", total([form.totalPrice, -regular]));
  if (isHerbal(ordered))
    form.medicinePriceInfo = { ...form.medicinePriceInfo, totalPrice: total([form.totalPrice, -others]) };
}

/** The fee for processing herbs, at an outside pharmacy or in the clinic. */
function processPriceOf({ form, lines }: OrderedForm, doseCount: number): number | undefined {
  if (pharmacyOf(form)) return preparationFee(form, doseCount);
  if (!isOwn(form)) return form.processPrice;
  const { usageType: type, usageSubType: subType, processBagUnitCount, totalProcessCount } = form;
  const info = { type, subType, processBagUnitCount, totalProcessCount };
  return processingFee(info, lines, doseCount) || undefined;
}

/** Whether the clinic prepares the form itself. */
export const isOwn = ({ pharmacyType }: Json): boolean => !pharmacyType || pharmacyType === PharmacyType.normal;

function priceLine(catalogue: Catalogue, clinicId: string, line: Json, doseCount: number, form: Json): void {
  if (isCharged(line)) return;
  // for granules, the quantity may have been prescribed as that of the raw herbs
  if (line.eqUnitCount && line.eqCoefficient) line.unitCount = toCent(line.eqUnitCount / line.eqCoefficient);
  // for an unknown pharmacy, the client's prices are used
  const goods = isOwn(form) || pharmacyOf(form) ? catalogue.find(goodsIdOf(line)) : undefined;
  const quantity = { unit: line.unit, unitCount: Number(line.unitCount) || 0, doseCount };
  const regularPrice = goods ? priceIn(catalogue, clinicId, form, goods, quantity) : priceSetOn(line);
  const price = priceOfLine(regularPrice, multiply(quantity.unitCount, doseCount), line);
  Object.assign(line, price, { sourceUnitPrice: regularPrice, currentUnitPrice: price.unitPrice });
  if (isSelfProvided(line)) Object.assign(line, { totalPrice: 0, fractionPrice: 0 });
}

/** Splits an amount that was bargained for several lines between them. */
function spread(lines: Json[], member: "formFlatPrice" | "sheetFlatPrice", amount: number): void {
  const shares = shareOut(
    amount,
    lines.map(({ totalPrice }) => totalPrice ?? 0),
  );
  lines.forEach((line, index) => {
    line[member] = shares[index];
  });
}

/** Whether a line was charged. Charged lines keep their price, even after a refund. */
export const isCharged = ({ chargeStatus }: Json): boolean => !!chargeStatus;
