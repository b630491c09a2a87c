import { ChargeFormItemStatus, ChargeRoundingType, ChargeSourceFormType } from "../../../src/charge/data/charge-codes";
import { GoodsType } from "../../../src/data/goods/goods-types";
import { multiply } from "../../../src/data/goods/quantities";
import { DeliveryPayType } from "../../../src/data/patient/patient-codes";
import { type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import { toCent, total } from "../../money";
import { Properties } from "../clinic/properties";
import { Catalogue, type Goods, nameOf } from "../goods/goods";
import type { Clinic } from "../people/people";
import type { World } from "../world";
import { isPrice, priceOfLine, priceSetOn, shareOut } from "./bargains";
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
import { deliveryFeeTo } from "./couriers";
import { pharmacyOf, preparationFee, priceIn } from "./outside-pharmacies";
import { processingFee } from "./processing";

export interface PricedForms {
  forms: ChargeForm[];
  offers: Json;
  markup: number;
  totals: SheetTotals;
}

/**
 * Works out what a sheet's forms cost, on a copy: each line's price, what was bargained on lines and forms, the offers
 * chosen, the clinic's rounding, and last what was bargained over all of it. What was charged before stays as it is.
 */
export function priceForms(world: World, buyer: Buyer, given: readonly ChargeForm[], choices: Json): PricedForms {
  const { clinic } = buyer;
  const forms = withDelivery(structuredClone([...given]), choices.deliveryInfo).map((one) =>
    withOrderFees(clinic, one),
  );
  const deliveryFee = deliveryFeeTo(clinic, choices.deliveryInfo);
  const lines = forms.flatMap((form) => priceForm(world, clinic.clinicId, form, forms, deliveryFee));
  const offers = world.store(Offers).apply(buyer, lines, choices);

  const sum = total(lines.map(({ rest }) => rest));
  const rounding = world.store(Properties).read("clinic", buyer.clinic.clinicId, "chargeConfig.roundingType");
  const rounded = roundedFee(sum, rounding as ChargeRoundingType);
  const adjustment = adjustmentOf(rounded, choices);
  // A raise is refunded apart from the lines. Once some of them are charged, it can only join the others.
  const isFirstCharge = linesOf({ forms }).every(isUncharged);
  const markup = isFirstCharge ? Math.max(0, adjustment) : 0;
  takeOff(lines, total([sum, -rounded, -adjustment, markup]));
  for (const { line, rest } of lines) line.receivableFee = rest;
  return { forms, offers, markup, totals: { sum, rounded, adjustment } };
}

/** A form of its own charges the delivery, for as long as there is one to pay. */
function withDelivery(forms: ChargeForm[], info: Json | undefined): ChargeForm[] {
  const isDelivery = (form: ChargeForm) => form.sourceFormType === ChargeSourceFormType.delivery;
  const others = forms.filter((form) => !isDelivery(form) || !form.chargeFormItems.every(isUncharged));
  if (!isPaidNow(info)) return others;
  const form =
    forms.find(isDelivery) ?? newForm(ChargeSourceFormType.delivery, [newLine(GoodsType.deliveryFee, "快递费")]);
  return others.includes(form) ? others : [...others, form];
}

/** An outside pharmacy's own fees stand on the form that it prepares. */
function withOrderFees(clinic: Clinic, form: ChargeForm): ChargeForm {
  if (!pharmacyOf(form) || !form.chargeFormItems.every(isUncharged)) return form;
  const isFee = ({ productType }: ChargeLine) => productType === decoctionFee || productType === deliveryFee;
  const medicines = form.chargeFormItems.filter((line) => !isFee(line));
  if (medicines.every(isTakenBack)) return { ...form, chargeFormItems: medicines };
  const known = (type: GoodsType) => form.chargeFormItems.find(({ productType }) => productType === type);
  const fees: [GoodsType, string, number][] = [
    [decoctionFee, "加工费", preparationFee(form, medicines[0]?.doseCount ?? 0)],
    [deliveryFee, "快递费", isPaidNow(form.deliveryInfo) ? deliveryFeeTo(clinic, form.deliveryInfo) : 0],
  ];
  const lines = fees.flatMap(([type, name, sourceUnitPrice]) =>
    sourceUnitPrice ? { ...newLine(type, name), ...known(type), sourceUnitPrice } : [],
  );
  return identified({ ...form, chargeFormItems: [...medicines, ...lines] });
}

const { decoctionFee, deliveryFee } = GoodsType;

const isPaidNow = (info: Json | undefined): boolean =>
  !!info && info.deliveryPayType !== DeliveryPayType.freightCollect;

export const newForm = (sourceFormType: ChargeSourceFormType, lines: Json[], members: Json = {}): ChargeForm =>
  identified({ ...members, sourceFormType, chargeFormItems: lines });

export const newLine = (productType: GoodsType, name: string, members: Json = {}): Json => ({
  productType,
  name,
  unitCount: 1,
  ...members,
});

/**
 * A form as a client sends it, complete. What was charged and refunded is never the client's to say; a new part is known
 * by the name that the client gave it.
 */
export function identified(form: Json): ChargeForm {
  const id = form.id || form.keyId || newId();
  const chargeFormItems = (form.chargeFormItems ?? []).map((line: Json): ChargeLine => {
    const lineId = line.id || line.keyId || newId();
    const { productInfo, chargeFormItemBatchInfos, ...members } = ownMembers(line);
    return {
      ...members,
      // goods are described by the catalogue
      ...(!line.productId && { productInfo }),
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

/** Names with two underscores, and what a device has ticked, are none of the service's business. */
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
    // granules whose amount was entered as that of the herbs
    if (goods?.eqCoefficient && line.eqUnitCount) line.unitCount = toCent(line.eqUnitCount / goods.eqCoefficient);
    const regularPrice = goods
      ? priceIn(catalogue, clinicId, form, goods, line)
      : feeOf(line, form, forms, deliveryFee);
    const { expectedUnitPrice, expectedTotalPrice, expectedTotalPriceRatio } = line;
    const price = priceOfLine(regularPrice, multiply(line.unitCount, line.doseCount), {
      isUnitPriceChanged: isPrice(expectedUnitPrice) ? 1 : 0,
      isTotalPriceChanged: 1,
      expectedUnitPrice,
      expectedTotalPrice,
      expectedTotalPriceRatio,
    });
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
  // a total that was charged is settled: what joins the form later costs its own price
  if (form.chargeFormItems.every(isUncharged))
    bargainForm(
      form,
      lines.filter(({ line }) => !isSelfProvided(line)),
    );
  for (const entry of lines) {
    entry.rest = entry.line.totalPrice;
    entry.line.receivableFee = 0;
  }
  return lines.filter(({ line }) => !line.isLeftOut);
}

/** Clients may name the goods by its id alone. */
function describe(line: ChargeLine, goods: Goods): void {
  line.name ||= nameOf(goods);
  line.productType ??= goods.type;
  line.productSubType ??= goods.subType;
}

/** What isn't in the catalogue: processing and delivery have their own prices, other fees are what they were set to. */
function feeOf(line: ChargeLine, form: ChargeForm, forms: readonly ChargeForm[], deliveryFee: number): number {
  const { processInfo } = form;
  const isOwnFee = !pharmacyOf(form);
  if (isOwnFee && line.productType === GoodsType.deliveryFee) return deliveryFee;
  if (!isOwnFee || line.productType !== GoodsType.decoctionFee) return priceSetOn(line);
  const herbs = forms.filter(({ sourceFormType }) => sourceFormType === ChargeSourceFormType.chinesePrescription);
  const processed = herbs.find(({ id }) => id === processInfo?.chargeFormId) ?? herbs[0];
  const wanted = processed?.chargeFormItems.filter((herb) => !isTakenBack(herb)) ?? [];
  return wanted[0] ? processingFee(processInfo, wanted, wanted[0].doseCount) : 0;
}

/**
 * The total that was asked for holds as long as the lines come to what they did then: `expectedPriceFlag` keeps that sum
 * for the next time.
 */
function bargainForm(form: ChargeForm, lines: PricedLine[]): void {
  const prices = lines.map(({ line }) => line.totalPrice);
  const regular = total(prices);
  if (!isPrice(form.expectedTotalPrice) || (form.expectedPriceFlag ?? regular) !== regular) {
    delete form.expectedTotalPrice;
    delete form.expectedPriceFlag;
    return;
  }
  form.expectedPriceFlag = regular;
  const shares = shareOut(total([form.expectedTotalPrice, -regular]), prices);
  lines.forEach((entry, index) => {
    entry.line.totalPrice = total([entry.line.totalPrice, shares[index]]);
    entry.isBargained = true;
  });
}

function adjustmentOf(fee: number, { expectedAdjustmentFee }: Json): number {
  const adjustment = total([Number(expectedAdjustmentFee) || 0]);
  if (fee + adjustment < 0) throw new ServiceError(400, "议价后的金额不能小于0");
  return adjustment;
}

/** The unit in cents, and the way. A cent more or less must not come from binary fractions. */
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
