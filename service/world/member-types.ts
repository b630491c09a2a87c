import { GoodsType } from "../../src/data/goods/goods-types";
import { exampleClinics } from "./example-people";

export interface MemberType {
  id: string;
  chainId: string;
  name: string;
  /** how many points a member needs to reach the level */
  points: number;
  /** What members pay of the price, by the goods' type: 0.9 is 90 %. Other types cost the full price. */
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

  /** The part of the price that members of a level pay for goods of a type. */
  discountOn(memberTypeId: string, goodsType: GoodsType): number {
    const discounts = this.types.find(({ id }) => id === memberTypeId)?.discounts;
    return discounts?.find((rule) => rule.goodsType === goodsType)?.discount ?? 1;
  }
}
