import { MemberPriceDiscountType } from "../../../src/data/goods/goods-codes";
import { GoodsType } from "../../../src/data/goods/goods-types";
import type { Json } from "../../http";
import type { Goods, Prices } from "../goods/goods";
import { exampleClinics } from "../people/example-people";

export interface MemberType {
  id: string;
  chainId: string;
  name: string;
  /** how many points a member needs to reach the level */
  points: number;
  /**
   * The share of the price that members pay, by type of goods: 0.9 means 90 %. For other types they pay the full price.
   */
  discounts: { goodsType: GoodsType; discount: number }[];
}

/** A chain's member levels, the lowest first. */
export class MemberTypes {
  readonly types: MemberType[] = [...new Set(Object.values(exampleClinics).map(({ chainId }) => chainId))].flatMap(
    (chainId) => [
      {
        id: `${chainId}-silver`,
        chainId,
        name: "银卡会员",
        points: 0,
        discounts: [{ goodsType: GoodsType.treatment, discount: 0.95 }],
      },
      {
        id: `${chainId}-gold`,
        chainId,
        name: "金卡会员",
        points: 5000,
        discounts: [
          { goodsType: GoodsType.treatment, discount: 0.85 },
          { goodsType: GoodsType.medicine, discount: 0.95 },
          { goodsType: GoodsType.goods, discount: 0.9 },
        ],
      },
    ],
  );

  of(chainId: string): MemberType[] {
    return this.types.filter((type) => type.chainId === chainId);
  }

  /** The conditions for a goods: its own, or the discount on its type. `factor` is the share of the price to pay. */
  termsFor(memberTypeId: string, goods: Goods, { piecePrice = 0, packagePrice = piecePrice }: Prices) {
    const own = goods.multiPriceList?.find((price: Json) => price.memberTypeId === memberTypeId);
    const discountType: MemberPriceDiscountType = own?.discountType ?? MemberPriceDiscountType.NoDiscount;
    const isOwn = discountType !== MemberPriceDiscountType.NoDiscount;
    const discountValue: number = isOwn ? own.discountValue : this.discountOn(memberTypeId, goods.type);
    // a special price applies to a package, or to a gram of herbs; pieces are reduced by the same percentage
    const isPrice = discountType === MemberPriceDiscountType.SpecialPrice;
    const factor = isPrice ? (packagePrice ? discountValue / packagePrice : 1) : discountValue;
    return { discountType, discountValue, isPrice, factor };
  }

  /** The part of the price that members of a level pay for goods of a type. */
  discountOn(memberTypeId: string, goodsType: GoodsType): number {
    const discounts = this.types.find(({ id }) => id === memberTypeId)?.discounts;
    return discounts?.find((rule) => rule.goodsType === goodsType)?.discount ?? 1;
  }
}
