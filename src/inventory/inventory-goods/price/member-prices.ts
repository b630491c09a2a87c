import Big from "big.js";
import { MemberPriceDiscountType } from "@/data/goods/goods-codes";
import { GoodsMultiPriceView } from "@/data/goods/goods-records";
import { discounted } from "@/data/goods/member-discounts";
import { multiply } from "@/data/goods/quantities";
import type { PatientMemberTypeList } from "@/patients/data/crm-agent";
import { userCenter } from "@/user-center/user-center";
import { GoodsPriceUtils } from "./goods-price-utils";

const { Discount, SpecialPrice, NoDiscount } = MemberPriceDiscountType;

export const specialMethodList = [
  { label: "单独设置折扣", value: Discount },
  { label: "单独设置特价", value: SpecialPrice },
  { label: "跟随分类折扣", value: NoDiscount },
];

/** The price for a member level. Branches may have one beside that of their head office, and theirs counts there. */
export function priceForLevel(
  prices: GoodsMultiPriceView[],
  level: string | undefined,
): GoodsMultiPriceView | undefined {
  const ownType = userCenter.clinic?.isChainAdminClinic ? 1 : 0;
  const ofLevel = prices.filter(({ memberTypeId }) => memberTypeId === level);
  return ofLevel.find((price) => price.ownType === ownType) ?? ofLevel[0];
}

/** One entry for each member level: a copy of the goods' own price, or else the discount on its category. */
export function memberEntries(types: PatientMemberTypeList[], own: GoodsMultiPriceView[]): GoodsMultiPriceView[] {
  return types.map(({ id, name }) =>
    Object.assign(new GoodsMultiPriceView(), { discountType: NoDiscount }, priceForLevel(own, id), {
      memberTypeId: id,
      memberCardName: name,
    }),
  );
}

/** Stores an entered value. Discounts are entered as in 9折: 9 means 90 % of the price. */
export function takeTypedValue(entry: GoodsMultiPriceView, text: string | undefined, retailPrice = 0): void {
  const typed = GoodsPriceUtils.readPrice(text);
  if (entry.discountType !== Discount) {
    entry.discountValue = typed;
    entry.packagePrice = typed;
    return;
  }
  entry.discountValue = typed === undefined ? undefined : new Big(typed).div(10).round(3).toNumber();
  entry.packagePrice = discounted(retailPrice, entry.discountValue);
}

/** The value as it is typed. */
export function typedValueOf({ discountType, discountValue }: GoodsMultiPriceView): number | undefined {
  return discountValue == null ? undefined : multiply(discountValue, discountType === SpecialPrice ? 1 : 10);
}

/** The reason why an entry can't be saved, if there is one. */
export function faultOf(
  { discountType, discountValue }: GoodsMultiPriceView,
  retailPrice?: number,
): string | undefined {
  if (discountType === NoDiscount) return undefined;
  if (discountValue == null) return discountType === Discount ? "请输入折扣" : "请输入特价";
  if (discountType === Discount) return discountValue > 1 ? "不能超过10折" : undefined;
  return retailPrice != null && discountValue > retailPrice ? "不能高于零售价" : undefined;
}
