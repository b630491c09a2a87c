import { ChargePromotionUseType } from "../../../src/charge/data/charge-codes";
import { subtract } from "../../../src/data/goods/quantities";
import { type Json, ServiceError } from "../../http";
import { product, toCent, total } from "../../money";
import { goodsIdIn } from "../goods/example-goods";
import { Catalogue, type Goods, nameOf } from "../goods/goods";
import { examplePatients } from "../patients/example-patients";
import { MemberTypes } from "../patients/member-types";
import { type PatientCard, PatientCards } from "../patients/patient-cards";
import type { Membership, Patient } from "../patients/patients";
import { exampleClinics } from "../people/example-people";
import type { Clinic } from "../people/people";
import type { World } from "../world";
import { isPrice, shareOut } from "./bargains";
import type { ChargeLine, LineRefund } from "./charge-sheets";
import {
  type CouponKey,
  exampleCouponHolders,
  exampleCoupons,
  exampleDiscounts,
  exampleGifts,
  examplePointGoods,
  pointsForOneYuan,
} from "./example-offers";

/** A line while its sheet is priced. */
export interface PricedLine {
  line: ChargeLine;
  goods: Goods | undefined;
  /** Lines with a bargained price get no discounts. */
  isBargained: boolean;
  /** the price that is still to be paid */
  rest: number;
}

export interface Buyer {
  clinic: Clinic;
  patient: Patient | undefined;
  /** the patient whose member card is used */
  member: Patient | undefined;
}

const { canUsed, cannotUsed } = ChargePromotionUseType;
const usable = (isUsable: boolean) => (isUsable ? canUsed : cannotUsed);
const listOf = (value: unknown): Json[] => (Array.isArray(value) ? value : []);
const restOf = (lines: readonly PricedLine[]) => total(lines.map(({ rest }) => rest));

/**
 * Discounts, coupons, points and cards that make a charge sheet cheaper. They are sent in the client's form, and the
 * client returns them with the cashier's choices.
 */
export class Offers {
  private readonly coupons = new Map<Patient["id"], Map<CouponKey, number>>();

  constructor(private readonly world: World) {
    for (const { patient, coupon, count } of exampleCouponHolders) {
      this.couponsOf(examplePatients[patient].id).set(coupon, count);
    }
  }

  /** Subtracts the chosen offers from the lines, and returns all available offers. */
  apply(buyer: Buyer, lines: PricedLine[], choices: Json): Json {
    const points = { left: buyer.member?.membership?.points ?? 0 };
    const patientCardPromotions = this.deductByCards(buyer, lines, listOf(choices.patientCardPromotions));
    const patientPointDeductProductPromotions = this.deductByPoints(
      buyer,
      lines,
      listOf(choices.patientPointDeductProductPromotions),
      points,
    );
    const promotions = this.takeDiscounts(buyer, lines, listOf(choices.promotions));
    const giftRulePromotions = this.offerGifts(buyer, lines, listOf(choices.giftRulePromotions));
    const couponPromotions = this.takeCoupons(buyer, lines, listOf(choices.couponPromotions));
    const patientPointsInfo = takePoints(lines, choices.patientPointsInfo, points.left);
    return {
      promotions,
      giftRulePromotions,
      couponPromotions,
      ...(buyer.member?.membership && { patientPointsInfo }),
      patientCardPromotions,
      patientPointDeductProductPromotions,
    };
  }

  /** Refuses if a chosen card, coupon or the points were used up elsewhere since the sheet was priced. */
  requireLeft({ clinic, patient, member }: Buyer, offers: Json): void {
    const cards = this.world.store(PatientCards);
    const products = chosen(offers.patientPointDeductProductPromotions);
    const points = [
      pointsTaken(offers),
      ...products.map(({ currentCount, deductionUnitCount }) => currentCount * deductionUnitCount),
    ];
    const isLeft =
      total(points) <= (member?.membership?.points ?? 0) &&
      chosen(offers.couponPromotions).every(
        ({ key, currentCount }) => currentCount <= (this.couponsOf(patient!.id).get(key) ?? 0),
      ) &&
      chosen(offers.patientCardPromotions).every(({ id, deductItems }) =>
        chosen(deductItems).every(
          (item) => item.checkedCount <= (serviceOf(cards.find(clinic.chainId, id), item.id)?.left ?? 0),
        ),
      );
    if (!isLeft) throw new ServiceError(400, "所选优惠已被使用");
  }

  /** When the sheet is charged: uses up the chosen offers, and gives the patient the promised coupons. */
  redeem({ clinic, patient, member }: Buyer, offers: Json): void {
    this.settle(patient, offers, 1);
    if (member?.membership) member.membership.points -= pointsTaken(offers);
    for (const { id, deductItems } of chosen(offers.patientCardPromotions)) {
      const card = this.world.store(PatientCards).find(clinic.chainId, id);
      for (const item of chosen(deductItems)) serviceOf(card, item.id)!.left -= item.checkedCount;
    }
    for (const { currentCount, deductionUnitCount } of chosen(offers.patientPointDeductProductPromotions)) {
      member!.membership!.points -= currentCount * deductionUnitCount;
    }
  }

  /** When the whole sheet was refunded: returns its coupons and takes back those that it earned. */
  giveBack({ patient }: Buyer, offers: Json): void {
    this.settle(patient, offers, -1);
  }

  /** Returns the units and points of a refunded line to the card and the member that paid for them. */
  giveBackUnits({ clinic, member }: Buyer, { line, deducted, points }: LineRefund): void {
    if (member?.membership) member.membership.points += points;
    if (!deducted) return;
    const card = this.world.store(PatientCards).find(clinic.chainId, line.deductedBy.cardId);
    if (card) serviceOf(card, line.productId)!.left += deducted;
    else if (member?.membership) member.membership.points += deducted * line.deductedBy.points;
  }

  private settle(patient: Patient | undefined, offers: Json, sign: 1 | -1): void {
    if (!patient) return;
    const held = this.couponsOf(patient.id);
    const add = (key: CouponKey, count: number) => held.set(key, Math.max(0, (held.get(key) ?? 0) + count));
    for (const { key, currentCount } of chosen(offers.couponPromotions)) add(key, -sign * currentCount);
    for (const { giftCoupons } of chosen(offers.giftRulePromotions)) {
      for (const { key, count } of listOf(giftCoupons)) add(key, sign * count);
    }
  }

  private couponsOf(patientId: string): Map<CouponKey, number> {
    let coupons = this.coupons.get(patientId);
    if (!coupons) {
      coupons = new Map();
      this.coupons.set(patientId, coupons);
    }
    return coupons;
  }

  /** Uses the services on prepaid cards: the patient's own, and those of others that the cashier has added. */
  private deductByCards({ clinic, patient }: Buyer, lines: PricedLine[], choices: Json[]): Json[] {
    const cards = this.world.store(PatientCards);
    const added = choices.flatMap(({ id }) => cards.find(clinic.chainId, id) ?? []);
    return [...new Set([...(patient ? cards.of(patient) : []), ...added])].map((card) => {
      const choice = choices.find(({ id }) => id === card.id);
      const isUsed = !!choice?.checked && !cards.isExpired(card);
      const deductItems = card.services.map(({ goodsId, left }) => {
        const goods = this.world.store(Catalogue).find(goodsId)!;
        const entry = lines.find((one) => one.goods === goods && isCountable(one));
        const available = entry ? Math.min(left, entry.line.unitCount) : 0;
        const wish = listOf(choice?.deductItems).find(({ id }) => id === goodsId);
        const isWanted = isUsed && wish?.checked !== false;
        const checked = isWanted && available > 0;
        const checkedCount = checked ? within(wish?.checkedCount, available) : undefined;
        const deductPrice = checkedCount ? -deduct(entry!, checkedCount, { cardId: card.id }) : 0;
        return {
          id: goodsId,
          goodsName: nameOf(goods),
          // undefined if the card isn't used, so that choosing the card also chooses its services, and while there is
          // nothing to pay for, so that the service is used once there is
          ...(isUsed && checked === isWanted && { checked }),
          checkedCount: isWanted ? (checkedCount ?? wish?.checkedCount) : undefined,
          deductPrice,
          isCanDeduct: usable(available > 0),
          availableDeductTotalCount: available,
          leftCount: left,
        };
      });
      return {
        id: card.id,
        name: card.name,
        checked: isUsed,
        totalDeductPrice: total(deductItems.map(({ deductPrice }) => deductPrice)),
        patientId: card.patient.id,
        patientName: card.patient.name,
        patientMobile: card.patient.mobile,
        isOutOfUseRangeCard: cards.isExpired(card) ? 1 : 0,
        deductItems,
      };
    });
  }

  private deductByPoints({ clinic, member }: Buyer, lines: PricedLine[], choices: Json[], points: { left: number }) {
    if (!member?.membership) return [];
    return examplePointGoods.flatMap(({ goods: key, points: price }) => {
      const entry = lines.find(({ goods }) => goods?.id === goodsIdIn(clinic.chainId, key));
      if (!entry || !isCountable(entry)) return [];
      const maxDeductCount = Math.min(entry.line.unitCount, Math.floor(points.left / price));
      const choice = choices.find(({ goodsId }) => goodsId === entry.goods!.id);
      const checked = !!choice?.checked && maxDeductCount > 0;
      const currentCount = checked ? within(choice.currentCount, maxDeductCount) : 0;
      points.left -= currentCount * price;
      return {
        goodsId: entry.goods!.id,
        goodsName: nameOf(entry.goods!),
        checked,
        currentCount,
        maxDeductCount,
        deductionUnitCount: price,
        totalDeductPrice: currentCount ? -deduct(entry, currentCount, { points: price }) : 0,
        isCanBeUsed: usable(maxDeductCount > 0),
      };
    });
  }

  /** Gives each line the best of the chosen discounts. Discounts are chosen unless the cashier has refused them. */
  private takeDiscounts({ clinic, member }: Buyer, lines: PricedLine[], choices: Json[]): Json[] {
    // unusable discounts are sent as unchecked, but that doesn't mean that the cashier has refused them
    const refused = choices.filter(({ checked, isCannotBeUsed }) => checked === false && isCannotBeUsed !== cannotUsed);
    const discounts = [
      ...(member?.membership ? [this.memberDiscount(clinic, member, member.membership)] : []),
      ...exampleDiscounts
        .filter((discount) => exampleClinics[discount.clinic].clinicId === clinic.clinicId)
        .map(({ id, name, typeIds, factor }) => ({
          record: { id, name, type: 2 },
          factorFor: ({ typeId }: Goods) => (typeIds.includes(typeId) ? factor : 1),
        })),
    ].map((discount) => ({
      ...discount,
      checked: !refused.some(({ id }) => id === discount.record.id),
      productItems: [] as Json[],
      isUsable: false,
    }));
    for (const entry of lines) {
      const { line, goods, isBargained, rest } = entry;
      if (!goods || isBargained || !rest) continue;
      const fitting = discounts.map((discount) => ({ discount, factor: discount.factorFor(goods) }));
      for (const { discount, factor } of fitting) discount.isUsable ||= factor < 1;
      const best = fitting.filter(({ discount, factor }) => discount.checked && factor < 1);
      best.sort((one, other) => one.factor - other.factor);
      if (!best[0]) continue;
      entry.rest = product(rest, best[0].factor);
      const discountPrice = subtract(entry.rest, rest);
      best[0].discount.productItems.push({ id: line.id, name: line.name, discountPrice });
    }
    return discounts.map(({ record, checked, isUsable, productItems }) => ({
      ...record,
      checked: checked && isUsable,
      isCannotBeUsed: usable(isUsable),
      discountPrice: total(productItems.map(({ discountPrice }) => discountPrice)),
      productItems,
    }));
  }

  private memberDiscount({ clinicId }: Clinic, { id, name }: Patient, { type }: Membership) {
    const memberType = { id: type.id, name: type.name };
    const memberInfo = { patientId: id, patient: { id, name }, memberTypeId: type.id, memberType };
    return {
      record: { id: type.id, name: `${type.name}折扣`, type: 1, memberInfo } as Json,
      factorFor: (goods: Goods) => {
        const prices = this.world.store(Catalogue).pricesIn(clinicId, goods);
        return this.world.store(MemberTypes).termsFor(type.id, goods, prices).factor;
      },
    };
  }

  private offerGifts({ clinic, patient }: Buyer, lines: PricedLine[], choices: Json[]): Json[] {
    return exampleGifts
      .filter((gift) => patient && exampleClinics[gift.clinic].clinicId === clinic.clinicId)
      .map(({ id, name, threshold, coupon }) => {
        const isReached = restOf(lines) >= threshold;
        const expectedChecked = choices.find((choice) => choice.id === id)?.expectedChecked;
        return {
          id,
          name,
          orderThresholdPrice: threshold,
          discountPrice: 0,
          checked: isReached && expectedChecked !== false,
          expectedChecked,
          isCanBeUsed: usable(isReached),
          giftCoupons: [{ id: exampleCoupons[coupon].id, key: coupon, name: exampleCoupons[coupon].name, count: 1 }],
        };
      });
  }

  /** Uses the chosen coupons. Only one kind can be used on a sheet. */
  private takeCoupons({ patient }: Buyer, lines: PricedLine[], choices: Json[]): Json[] {
    const held = patient ? [...this.couponsOf(patient.id)].filter(([, count]) => count > 0) : [];
    const sum = restOf(lines);
    let isOneUsed = false;
    return held.map(([key, totalCount]) => {
      const { id, name, summary, threshold, amount } = exampleCoupons[key];
      const availableCount = Math.min(totalCount, Math.floor(sum / threshold));
      const choice = choices.find((one) => one.id === id);
      const checked = !isOneUsed && availableCount > 0 && !!choice?.expectedChecked;
      const currentCount = checked ? within(choice.currentCount, availableCount) : 0;
      isOneUsed ||= checked;
      return {
        id,
        key,
        couponId: id,
        name,
        checked,
        expectedChecked: choice?.expectedChecked,
        totalCount,
        availableCount,
        // the choice is kept while the sheet is too cheap for it
        currentCount: checked ? currentCount : (choice?.currentCount ?? 0),
        discountedPrice: amount,
        discountPrice: -currentCount * amount,
        isCanBeUsed: usable(availableCount > 0),
        productItems: checked ? takeOff(lines, currentCount * amount) : [],
        coupon: { id, name, summary, orderThresholdPrice: threshold, discountedPrice: amount },
      };
    });
  }
}

function pointsTaken({ patientPointsInfo }: Json): number {
  const { checked, checkedDeductionPrice } = patientPointsInfo ?? {};
  return checked ? Math.round(checkedDeductionPrice * pointsForOneYuan) : 0;
}

function takePoints(lines: PricedLine[], choice: Json | undefined, totalPoints: number): Json {
  const maxDeductionPrice = Math.min(restOf(lines), Math.floor(totalPoints / pointsForOneYuan));
  const checked = !!choice?.checked && maxDeductionPrice > 0;
  const wanted = isPrice(choice?.checkedDeductionPrice) ? toCent(choice.checkedDeductionPrice) : maxDeductionPrice;
  const checkedDeductionPrice = checked ? Math.min(wanted, maxDeductionPrice) : undefined;
  if (checkedDeductionPrice) {
    const before = lines.map(({ rest }) => rest);
    takeOff(lines, checkedDeductionPrice);
    lines.forEach(({ line, rest }, index) => {
      line.pointsTaken = Math.round(subtract(before[index], rest) * pointsForOneYuan);
    });
  }
  return { pointsDeductionRat: pointsForOneYuan, maxDeductionPrice, totalPoints, checked, checkedDeductionPrice };
}

/** Subtracts an amount from all lines in proportion to what is still to be paid. Returns the part of each line. */
export function takeOff(lines: readonly PricedLine[], amount: number): Json[] {
  const shares = shareOut(
    amount,
    lines.map(({ rest }) => rest),
  );
  return lines.flatMap((entry, index) => {
    entry.rest = total([entry.rest, -shares[index]!]);
    const { id, name } = entry.line;
    return shares[index] ? { id, name, discountPrice: -shares[index] } : [];
  });
}

const chosen = (list: unknown): Json[] => listOf(list).filter(({ checked }) => checked);
const within = (wanted: unknown, most: number) => Math.min(Math.max(1, Math.floor(Number(wanted)) || most), most);
const serviceOf = (card: PatientCard | undefined, goodsId: string) =>
  card?.services.find((service) => service.goodsId === goodsId);

/**
 * Whether units of the line can be paid by card or points: it is sold in whole units, and none of them is paid like
 * that yet.
 */
const isCountable = ({ line, isBargained }: PricedLine) =>
  line.doseCount === 1 && !line.useDismounting && !line.deductedCount && !isBargained;

/** Marks units of a line as paid by card or points. Returns their price. */
function deduct(entry: PricedLine, count: number, by: Json): number {
  const { line, rest } = entry;
  const price = product(rest, count / line.unitCount);
  Object.assign(line, { deductedCount: count, deductedBy: by });
  entry.rest = total([rest, -price]);
  return price;
}

/** The discounts of a sheet that is charged in parts: of the charged lines as before, of the others as `now`. */
export function discountsWith(before: readonly Json[], now: readonly Json[], charged: ReadonlySet<string>): Json[] {
  return now.map((discount) => {
    const known = before.find(({ id }) => id === discount.id);
    const settled = listOf(known?.productItems).filter(({ id }) => charged.has(id));
    const productItems = [...settled, ...listOf(discount.productItems)];
    return {
      ...discount,
      checked: discount.checked || settled.length > 0,
      isCannotBeUsed: settled.length > 0 ? canUsed : discount.isCannotBeUsed,
      productItems,
      discountPrice: total(productItems.map(({ discountPrice }) => discountPrice)),
    };
  });
}
