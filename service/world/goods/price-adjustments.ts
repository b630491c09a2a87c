/*
 * Holds a fixed list of planned price changes, which can be looked up by the change's own id or by
 * the goods it concerns.
 */
import { PriceAdjustmentItemStatus } from "@/data/goods/stock-codes";
import { goodsId } from "./example-goods";

interface PriceAdjustment {
  itemId: string;
  orderNo: string;
  goodsId: string;
  status: PriceAdjustmentItemStatus;
  statusName: string;
  created: Date;
  beforePackagePrice: number;
  afterPackagePrice: number;
}

/** Price changes that the head office has planned. */
export class PriceAdjustments {
  private readonly adjustments: PriceAdjustment[] = [
    {
      itemId: "price-adjustment-ibuprofen",
      orderNo: "TJ240001",
      goodsId: goodsId("ibuprofen"),
      status: PriceAdjustmentItemStatus.REVIEW,
      statusName: "待审核",
      created: new Date("2024-06-03T02:00:00Z"),
      beforePackagePrice: 18.6,
      afterPackagePrice: 19.8,
    },
  ];

  find(itemId: string): PriceAdjustment | undefined {
    return this.adjustments.find((adjustment) => adjustment.itemId === itemId);
  }

  /**
   * Returns the first change of the goods whose status is GOODS_IN or lower, so the numeric order
   * of the status codes decides what still counts as pending. Inside the callback, goodsId is the
   * entry's field and hides the imported function.
   */
  pendingFor(id: string): PriceAdjustment | undefined {
    return this.adjustments.find(
      ({ goodsId, status }) => goodsId === id && status <= PriceAdjustmentItemStatus.GOODS_IN,
    );
  }
}
