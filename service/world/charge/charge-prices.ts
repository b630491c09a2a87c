import { ChargeFormItemStatus, ChargeRoundingType, ChargeSourceFormType } from "../../../src/charge/data/charge-codes";
import { GoodsType } from "../../../src/data/goods/goods-types";
import { type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import { toCent, total } from "../../money";
import { Properties } from "../clinic/properties";
import { Catalogue, type Goods, nameOf } from "../goods/goods";
import type { Clinic } from "../people/people";
import type { World } from "../world";
import { priceOnBill, priceSetOn } from "./bargains";
import { type Buyer, Offers, type PricedLine, takeOff } from "./charge-offers";
import {
  type ChargeForm,
  type ChargeLine,
  isSelfProvided,
  isTakenBack,
  isUncharged,
  linesOf,
  type SheetTotals,
} from "./charge-sheets";
import { deliveryFeeTo, isPaidNow, orderDeliveryFee } from "./couriers";
import { FormBargains } from "./form-bargains";
import { isFee, pharmacyOf, preparationFee, priceIn } from "./outside-pharmacies";
import { processingFee } from "./processing";

export interface PricedForms {
  forms: ChargeForm[];
  offers: Json;
  markup: number;
  totals: SheetTotals;
}

/**
 * Calculates the prices of a sheet's forms, on a copy. The order matters: prices of lines, bargained prices of lines
 * and forms, chosen offers, the clinic's rounding, and last the bargained total. Charged lines keep their prices.
 */
export function priceForms(world: World, buyer: Buyer, given: readonly ChargeForm[], choices: Json): PricedForms {
  const { clinic } = buyer;
  const forms = withDelivery(structuredClone([...given]), choices.deliveryInfo).map((one) =>
    withOrderFees(clinic, one),
  );
  const deliveryFee = deliveryFeeTo(clinic, choices.deliveryInfo);
  const lines = forms.flatMap((form) => priceForm(world, clinic.clinicId, form, forms, deliveryFee));
  const offers = world.store(Offers).apply(buyer, lines, choices);
  for (const { line, rest } of lines) line.discountFee = total([rest, -line.totalPrice]);

  const sum = total(lines.map(({ rest }) => rest));
  const rounding = world.store(Properties).read("clinic", buyer.clinic.clinicId, "chargeConfig.roundingType");
  const rounded = roundedFee(sum, rounding as ChargeRoundingType);
  const adjustment = adjustmentOf(rounded, choices);
  // A surcharge is kept apart from the lines, because it is refunded separately. Once some lines are charged, it is
  // added to the remaining ones.
  const isFirstCharge = linesOf({ forms }).every(isUncharged);
  const markup = isFirstCharge ? Math.max(0, adjustment) : 0;
  takeOff(lines, total([sum, -rounded, -adjustment, markup]));
  for (const { line, rest } of lines) line.receivableFee = rest;
  return { forms, offers, markup, totals: { rounded, adjustment } };
}

/** A fee that was taken off and put back is a new one, beside which the former one is left out. */
const current = <T>(fees: readonly T[], isLeftOut: (fee: T) => boolean | undefined): T | undefined =>
  fees.find((fee) => !isLeftOut(fee)) ?? fees[0];

/** Adds the form with the delivery fee, or removes it if the fee isn't to be paid now. */
function withDelivery(forms: ChargeForm[], info: Json | undefined): ChargeForm[] {
  const isDelivery = (form: ChargeForm) => form.sourceFormType === ChargeSourceFormType.delivery;
  const others = forms.filter((form) => !isDelivery(form) || !form.chargeFormItems.every(isUncharged));
  if (!isPaidNow(info)) return others;
  const form =
    current(forms.filter(isDelivery), ({ chargeFormItems }) => chargeFormItems.every(({ isLeftOut }) => isLeftOut)) ??
    newForm(ChargeSourceFormType.delivery, [newLine(GoodsType.deliveryFee, "快递费")]);
  return others.includes(form) ? others : [...others, form];
}

/** Adds the fees of an outside pharmacy to the form that it prepares. One that the clinic prepares by now has none. */
function withOrderFees(clinic: Clinic, form: ChargeForm): ChargeForm {
  if (!isFormula(form) || !form.chargeFormItems.every(isUncharged)) return form;
  const medicines = form.chargeFormItems.filter((line) => !isFee(line));
  if (!pharmacyOf(form) || medicines.every(isTakenBack)) return { ...form, chargeFormItems: medicines };
  const known = (type: GoodsType) =>
    current(
      form.chargeFormItems.filter(({ productType }) => productType === type),
      ({ isLeftOut }) => isLeftOut,
    );
  const fees: [GoodsType, string, number][] = [
    [decoctionFee, "加工费", preparationFee(form, medicines[0]?.doseCount ?? 0)],
    [deliveryFee, "快递费", orderDeliveryFee(clinic, form)],
  ];
  const lines = fees.flatMap(([type, name, sourceUnitPrice]) =>
    sourceUnitPrice ? { ...newLine(type, name), ...known(type), sourceUnitPrice } : [],
  );
  return identified({ ...form, chargeFormItems: [...medicines, ...lines] });
}

const { decoctionFee, deliveryFee } = GoodsType;
export const isFormula = ({ sourceFormType }: Json) =>
  sourceFormType === ChargeSourceFormType.chinesePrescription || sourceFormType === ChargeSourceFormType.airPharmacy;

/** Whether the form is a formula without herbs. What its pharmacy has asked for it isn't due. */
export const isBare = (form: Json): boolean => isFormula(form) && form.chargeFormItems.every(isFee);

export const newForm = (sourceFormType: ChargeSourceFormType, lines: Json[], members: Json = {}): ChargeForm =>
  identified({ ...members, sourceFormType, chargeFormItems: lines });

export const newLine = (productType: GoodsType, name: string, members: Json = {}): Json => ({
  productType,
  name,
  unitCount: 1,
  ...members,
});

/**
 * Completes a form that a client has sent. What was charged and refunded is never taken from the client. New parts get
 * the client's `keyId` as their id.
 */
export function identified(form: Json): ChargeForm {
  const id = form.id || form.keyId || newId();
  const chargeFormItems = (form.chargeFormItems ?? []).map((line: Json): ChargeLine => {
    const lineId = line.id || line.keyId || newId();
    const { productInfo, chargeFormItemBatchInfos, ...members } = ownMembers(line);
    return {
      ...members,
      // the details of goods come from the catalogue
      ...(!line.productId && { productInfo }),
      ...(line.checked === false && { isLeftOut: true }),
      id: lineId,
      keyId: line.keyId || lineId,
      chargeFormId: id,
      status: ChargeFormItemStatus.unCharged,
      unitCount: amountOf(line.unitCount ?? 0),
      doseCount: amountOf(line.doseCount || 1),
      totalPrice: 0,
      receivableFee: 0,
      deductedCount: 0,
      dispensedCount: 0,
      refundedCount: 0,
      refundedFee: 0,
    };
  });
  const { sourceFormType } = form;
  return { ...ownMembers(form), id, keyId: form.keyId || id, sourceFormType, chargeFormItems };
}

/** Removes members that the client only uses itself. */
const ownMembers = ({ checked, localAdd, ...record }: Json): Json =>
  Object.fromEntries(Object.entries(record).filter(([name]) => !name.startsWith("__") && !name.endsWith("__")));

function amountOf(value: unknown): number {
  const amount = Number(value);
  if (!(amount >= 0 && amount < 1e6)) throw new ServiceError(400, "数量不正确");
  return amount;
}

function priceForm(
  world: World,
  clinicId: string,
  form: ChargeForm,
  forms: readonly ChargeForm[],
  deliveryFee: number,
): PricedLine[] {
  const catalogue = world.store(Catalogue);
  const lines = form.chargeFormItems.filter(isUncharged).map((line): PricedLine => {
    const goods = catalogue.find(line.productId);
    // for granules, the quantity may have been entered as that of the raw herbs
    if (goods?.eqCoefficient && line.eqUnitCount) line.unitCount = toCent(line.eqUnitCount / goods.eqCoefficient);
    const regularPrice = goods
      ? priceIn(catalogue, clinicId, form, goods, line)
      : feeOf(line, form, forms, deliveryFee);
    const price = priceOnBill(regularPrice, line);
    if (goods) describe(line, goods);
    Object.assign(line, price, {
      sourceUnitPrice: regularPrice,
      deductedCount: 0,
      deductedBy: undefined,
      pointsTaken: undefined,
      isCanAdjustment: !isSelfProvided(line),
    });
    if (isSelfProvided(line)) line.totalPrice = 0;
    return { line, goods, isBargained: price.totalPriceRatio !== 1, rest: 0 };
  });
  // once lines are charged, the form's bargained total no longer changes: lines added later have their own price
  if (form.chargeFormItems.every(isUncharged)) {
    const billed = lines.filter(({ line }) => !isSelfProvided(line) && !line.isLeftOut);
    const bargained = world.store(FormBargains).pricesOf(
      form,
      billed.map(({ line }) => line),
    );
    for (const entry of billed.filter(({ line }) => bargained.has(line.id))) {
      const { id, sourceUnitPrice, unitCount, doseCount } = entry.line;
      const expectedTotalPrice = bargained.get(id);
      Object.assign(entry.line, priceOnBill(sourceUnitPrice!, { unitCount, doseCount, expectedTotalPrice }));
      entry.isBargained = true;
    }
  }
  for (const entry of lines) {
    entry.rest = entry.line.totalPrice;
    entry.line.receivableFee = 0;
  }
  return lines.filter(({ line }) => !line.isLeftOut);
}

/** Completes a line with the goods' data, because clients may only send the id. */
function describe(line: ChargeLine, goods: Goods): void {
  line.name ||= nameOf(goods);
  line.productType ??= goods.type;
  line.productSubType ??= goods.subType;
}

/**
 * The price of a line that isn't in the catalogue. Processing and delivery have set prices, other fees come from the
 * client.
 */
function feeOf(line: ChargeLine, form: ChargeForm, forms: readonly ChargeForm[], deliveryFee: number): number {
  const { processInfo } = form;
  const isOwnFee = !pharmacyOf(form);
  if (isOwnFee && line.productType === GoodsType.deliveryFee) return deliveryFee;
  if (!isOwnFee || line.productType !== GoodsType.decoctionFee) return priceSetOn(line);
  const herbs = forms.filter(({ sourceFormType }) => sourceFormType === ChargeSourceFormType.chinesePrescription);
  const processed = herbs.find(({ id }) => id === processInfo?.chargeFormId);
  const wanted = processed?.chargeFormItems.filter((herb) => !isTakenBack(herb)) ?? [];
  return wanted[0] ? processingFee(processInfo, wanted, wanted[0].doseCount) : 0;
}

function adjustmentOf(fee: number, { expectedAdjustmentFee }: Json): number {
  const adjustment = total([Number(expectedAdjustmentFee) || 0]);
  if (fee + adjustment < 0) throw new ServiceError(400, "议价后的金额不能小于0");
  return adjustment;
}

/** For each kind of rounding, the unit in cents and the direction. Whole cents avoid errors from binary fractions. */
const roundings: Partial<Record<ChargeRoundingType, [cents: number, round: (value: number) => number]>> = {
  [ChargeRoundingType.upToJiao]: [10, Math.ceil],
  [ChargeRoundingType.upToYuan]: [100, Math.ceil],
  [ChargeRoundingType.downToJiao]: [10, Math.floor],
  [ChargeRoundingType.downToYuan]: [100, Math.floor],
  [ChargeRoundingType.roundToJiao]: [10, Math.round],
  [ChargeRoundingType.roundToYuan]: [100, Math.round],
};

export function roundedFee(fee: number, type: ChargeRoundingType): number {
  const rounding = roundings[type];
  if (!rounding) return fee;
  const [cents, round] = rounding;
  return (round(Math.round(fee * 100) / cents) * cents) / 100;
}
