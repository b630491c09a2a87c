import { fromJsonToDate, JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import { stockText } from "@/data/goods/goods-stock";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import type { PackagesAndPieces } from "@/data/goods/quantities";
import type { Organ } from "@/inventory/orders/data/organ-name";
import { SheetOrder } from "@/inventory/orders/data/sheet-order";
import { InventoryTransUtils } from "./inventory-trans-utils";
import { InventoryTransMode, type InventoryTransStatusType, InventoryTransType } from "./transfer-codes";

/** What a line takes from one batch. */
export class InventoryTransBatch {
  /** of this entry, once the service has the order */
  id?: string;
  /** of the batch's entry in the issuing side's stock; absent: whatever expires first */
  stockId?: string;
  batchNo?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  expiryDate?: Date;
  packageCount?: number;
  pieceCount?: number;
  /** What a package costs the receiving side. Without a `stockId` an estimate. */
  outPackageCostPrice?: number;
  /** the same as the line came into the order */
  __outPackageCostPrice?: number;
  batTotalCostPrice?: number;
}

/** One goods of an order. */
export class InventoryTransMedicineDetail {
  goodsId?: string;
  @JsonProperty({ type: GoodsInfo })
  goods?: GoodsInfo;
  @JsonProperty({ type: Array, clazz: InventoryTransBatch })
  batchs?: InventoryTransBatch[];
  /** what was asked for */
  applicationPackageCount?: number;
  applicationPieceCount?: number;
  /** what is transferred */
  packageCount?: number;
  pieceCount?: number;
  outTotalCostPrice?: number;
  /** what can leave each side's store room; absent while that side isn't known */
  fromOrganStock?: Partial<PackagesAndPieces>;
  toOrganStock?: Partial<PackagesAndPieces>;

  get __fromOrganGoodsInfo(): GoodsInfo | undefined {
    return this.goodsWith(this.fromOrganStock);
  }

  get __toOrganGoodsInfo(): GoodsInfo | undefined {
    return this.goodsWith(this.toOrganStock);
  }

  get displayApplicationCountDisplay(): string {
    return this.countText(this.applicationPackageCount, this.applicationPieceCount);
  }

  get displayCountDisplay(): string {
    return this.countText(this.packageCount, this.pieceCount);
  }

  private goodsWith(stock: Partial<PackagesAndPieces> | undefined): GoodsInfo | undefined {
    if (!this.goods || !stock) return undefined;
    // the goods' own counts are those of wherever it was found
    const counts = { stockPackageCount: undefined, stockPieceCount: undefined, ...stock };
    return JsonMapper.deserialize(GoodsInfo, { ...this.goods, ...counts });
  }

  private countText(packageCount = 0, pieceCount = 0): string {
    return this.goods && (packageCount || pieceCount) ? stockText(this.goods, { packageCount, pieceCount }) : "";
  }
}

export class InventoryTransOrderLog {
  id?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  createdDate?: Date;
  action?: string;
  comment?: string;
  creator?: { id?: string; name?: string };
}

export type PharmacySide = "outPharmacy" | "inPharmacy";

/** An order or a draft. In a list it comes without lines and history. */
export class InventoryTransOrderDetail extends SheetOrder {
  orderNo?: string;
  declare status?: InventoryTransStatusType;
  type?: InventoryTransType;
  transType?: InventoryTransMode;
  fromOrgan?: Organ;
  toOrgan?: Organ;
  fromOrganId?: string;
  toOrganId?: string;
  /** absent: any store room of the issuing clinic */
  @JsonProperty({ type: PharmacyListItem })
  outPharmacy?: PharmacyListItem;
  /** absent: each goods goes where the receiving clinic keeps its kind */
  @JsonProperty({ type: PharmacyListItem })
  inPharmacy?: PharmacyListItem;
  @JsonProperty({ type: Array, clazz: InventoryTransMedicineDetail })
  list?: InventoryTransMedicineDetail[];
  @JsonProperty({ type: Array, clazz: InventoryTransOrderLog })
  logs?: InventoryTransOrderLog[];
  /** The first is the order's remark. */
  comment?: { content?: string }[];
  createdUser?: { id?: string; name?: string };
  @JsonProperty({ fromJson: fromJsonToDate })
  createdDate?: Date;
  /** at the transfer's cost */
  amount?: number;
  kindCount?: number;
  /** in packages, herbs in pieces */
  count?: number;

  override countSummary(): void {
    Object.assign(this, InventoryTransUtils.calculationTransDetail(this));
  }

  get isInStore(): boolean {
    return this.transType === InventoryTransMode.inStoreTransfer;
  }

  /** The side that has written the order. */
  get authorSide(): PharmacySide {
    return this.type === InventoryTransType.transIn ? "inPharmacy" : "outPharmacy";
  }
}

export class GetInventoryTransListRsp {
  /** of all pages */
  count?: number;
  @JsonProperty({ type: Array, clazz: InventoryTransOrderDetail })
  rows?: InventoryTransOrderDetail[];
  stat?: { count?: number; amount?: number };
  /** orders that wait for the clinic: for its stock-in, for its word as the issuing side, for its review */
  inTodoCount?: number;
  outTodoCount?: number;
  reviewTodoCount?: number;
}
