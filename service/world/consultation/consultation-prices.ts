import { PharmacyType } from "../../../src/data/goods/goods-types";
import { multiply } from "../../../src/data/goods/quantities";
import type { Json } from "../../http";
import { toCent, total } from "../../money";
import { isPrice, priceOfLine, priceSetOn, shareOut } from "../charge/bargains";
import { isSelfProvided } from "../charge/charge-sheets";
import { pharmacyOf, preparationFee, priceIn } from "../charge/outside-pharmacies";
import { processingFee } from "../charge/processing";
import type { Catalogue } from "../goods/goods";
import { goodsIdOf, isHerbal, type OrderedForm, orderedForms } from "./consultation-forms";

/** What a consultation sheet costs in a clinic: a copy of the sheet with all prices, bargained ones included. */
export function pricedSheet(catalogue: Catalogue, clinicId: string, sheet: Json): Json {
  const priced: Json = structuredClone(sheet);
  const forms = orderedForms(priced);
  for (const ordered of forms) priceForm(catalogue, clinicId, ordered);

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

function priceForm(catalogue: Catalogue, clinicId: string, ordered: OrderedForm): void {
  const { form, lines } = ordered;
  const doseCount = isHerbal(ordered) ? form.doseCount || 1 : 1;
  for (const line of lines) priceLine(catalogue, clinicId, line, doseCount, form);
  if (isHerbal(ordered)) form.processPrice = processPriceOf(ordered, doseCount);

  const medicines = total(lines.map(({ totalPrice }) => totalPrice));
  const regular = total([medicines, form.processPrice, form.ingredientPrice]);
  const isBargained = isPrice(form.expectedTotalPrice) && !lines.every(isSelfProvided);
  // the bargain was for the lines that were charged with it
  const later = lines.some(isCharged) ? lines.filter((line) => !isCharged(line)) : [];
  form.totalPrice = isBargained
    ? total([form.expectedTotalPrice, ...later.map(({ totalPrice }) => totalPrice)])
    : regular;
  spread(lines, "formFlatPrice", total([form.totalPrice, -regular]));
  if (isHerbal(ordered)) {
    const others = total([form.processPrice, form.ingredientPrice]);
    form.medicinePriceInfo = { ...form.medicinePriceInfo, totalPrice: total([form.totalPrice, -others]) };
  }
}

/** An outside pharmacy's own fee, or what the clinic takes for its work. */
function processPriceOf({ form, lines }: OrderedForm, doseCount: number): number | undefined {
  if (pharmacyOf(form)) return preparationFee(form, doseCount);
  if (!isOwn(form)) return form.processPrice;
  const { usageType: type, usageSubType: subType, processBagUnitCount, totalProcessCount } = form;
  const info = { type, subType, processBagUnitCount, totalProcessCount };
  return processingFee(info, lines, doseCount) || undefined;
}

/** The clinic prepares it itself. */
export const isOwn = ({ pharmacyType }: Json): boolean => !pharmacyType || pharmacyType === PharmacyType.normal;

function priceLine(catalogue: Catalogue, clinicId: string, line: Json, doseCount: number, form: Json): void {
  if (isCharged(line)) return;
  // granules that were prescribed by the weight of the herbs
  if (line.eqUnitCount && line.eqCoefficient) line.unitCount = toCent(line.eqUnitCount / line.eqCoefficient);
  // the prices of a pharmacy that isn't known are those that the client has
  const goods = isOwn(form) || pharmacyOf(form) ? catalogue.find(goodsIdOf(line)) : undefined;
  const quantity = { unit: line.unit, unitCount: Number(line.unitCount) || 0, doseCount };
  const regularPrice = goods ? priceIn(catalogue, clinicId, form, goods, quantity) : priceSetOn(line);
  const price = priceOfLine(regularPrice, multiply(quantity.unitCount, doseCount), line);
  Object.assign(line, price, { sourceUnitPrice: regularPrice, currentUnitPrice: price.unitPrice });
  if (isSelfProvided(line)) Object.assign(line, { totalPrice: 0, fractionPrice: 0 });
}

/** Each line's part of what was bargained on more than itself. */
function spread(lines: Json[], member: "formFlatPrice" | "sheetFlatPrice", amount: number): void {
  const shares = shareOut(
    amount,
    lines.map(({ totalPrice }) => totalPrice),
  );
  lines.forEach((line, index) => {
    line[member] = shares[index];
  });
}

/** What was charged keeps its price, also after a refund. */
export const isCharged = ({ chargeStatus }: Json): boolean => !!chargeStatus;
