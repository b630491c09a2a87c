import { fromJsonToDate, JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import { add, multiply, toPieces } from "@/data/goods/quantities";
import { InventoryInReq as GoodsInventoryInReq, InventoryInItem } from "@/data/goods/stock-in-request";
import type { SupplierItem } from "@/data/goods/supplier";
import type { TraceableCodeList } from "@/data/goods/trace-codes";
import { ExtendData, type InventoryExtendDataItem } from "@/inventory/data/purchase-extension";
import { InventoryInAndOutType, type InventoryInDetailStatus } from "./stock-in-codes";

/** Who receives the goods. */
export class InventoryInToOrgan {
  /** the chain's id when the head office receives */
  id?: string;
  name?: string;
  shortName?: string;

  get displayName(): string {
    return this.shortName || this.name || "";
  }
}

export class InventoryInListRows {
  id?: string;
  orderNo?: string;
  type?: InventoryInAndOutType;
  status?: InventoryInDetailStatus;
  isOnlineDraft?: boolean;
  /** of a draft on this device */
  __draftId?: string;
  kindCount?: number;
  /** including tax */
  amount?: number;
  @JsonProperty({ fromJson: fromJsonToDate })
  createdDate?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  lastModifiedDate?: Date;
  createdUser?: { id?: string; name?: string };
  supplier?: string;
  @JsonProperty({ type: InventoryInToOrgan })
  toOrgan?: InventoryInToOrgan;
  @JsonProperty({ type: PharmacyListItem })
  pharmacy?: PharmacyListItem;
}

/** Sums over all orders found. Counts are packages. */
export class InventoryInListStat {
  count?: number;
  amount?: number;
  inAmount?: number;
  inCount?: number;
  returnOutInAmount?: number;
  returnOutInCount?: number;
}

export class GetInventoryInRsp {
  count?: number;
  @JsonProperty({ type: Array, clazz: InventoryInListRows })
  rows?: InventoryInListRows[];
  @JsonProperty({ type: InventoryInListStat })
  stat?: InventoryInListStat;
  todoCount?: number;
}

export class InventoryInSheetPageDetailsItem {
  id?: string;
  @JsonProperty({ type: GoodsInfo })
  goods?: GoodsInfo;
  batchId?: string | number;
  /** the line's entry in the stock, from which it can go back */
  stock?: { id?: string };
  batchNo?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  expiryDate?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  productionDate?: Date;
  useUnit?: string;
  /** in `useUnit`, as the price */
  useCount?: number;
  useUnitCostPrice?: number;
  useTotalCostPrice?: number;
  /** absent: that of the goods */
  pieceNum?: number;
  packageCount?: number;
  pieceCount?: number;
  extendData?: InventoryExtendDataItem;
  traceableCodeList?: TraceableCodeList[];
  /** the line as the service has it, while this one is edited */
  stored?: InventoryInSheetPageDetailsItem;

  /** what can still go back to the supplier: herbs in pieces, all else in `useUnit` */
  returnLeft?: number;
  returnLeftPackageCount?: number;
  returnLeftPieceCount?: number;
  returnPackageCount?: number;
  returnPieceCount?: number;

  get countWithPackageUnit(): number {
    return packagesOf(this, this.goods);
  }

  get calCostPriceTotal(): number {
    const { useCount = 0, useUnitCostPrice = 0 } = this;
    if (Number.isInteger(useUnitCostPrice)) return multiply(useUnitCostPrice, useCount);
    return Math.round(multiply(useUnitCostPrice, 100_000, useCount)) / 100_000;
  }

  get currentStockDisplay(): string {
    return this.withUnits(this.packageCount, this.pieceCount);
  }

  get returnLeftStockDisplay(): string {
    const { returnLeftPackageCount, returnLeftPieceCount, goods } = this;
    return this.withUnits(returnLeftPackageCount, returnLeftPieceCount) || `0${goods?.packageUnit ?? ""}`;
  }

  get canReturn(): boolean {
    return (this.returnLeft ?? 0) > 0;
  }

  get returnUnit(): string | undefined {
    const { goods, useUnit = "", useCount, packageCount, pieceCount } = this;
    if (goods?.isChineseMedicine) return goods.pieceUnit;
    if (!goods || useUnit === goods.packageUnit || useUnit === goods.pieceUnit) return useUnit;
    // the unit has got another name since the delivery
    const isPiece = goods.pieceUnit && toPieces(packageCount, pieceCount, goods.pieceNum) === useCount;
    return isPiece ? goods.pieceUnit : goods.packageUnit;
  }

  /** What is chosen for return, in `returnUnit`. */
  get returnCount(): number | undefined {
    return this.returnPieceCount ?? this.returnPackageCount;
  }

  /**
   * Only one of the two counts is ever set, also where package and piece have the same unit. The service may have sent
   * both, with what went back earlier.
   */
  setReturnCount(count: number | undefined): void {
    const { goods, returnUnit } = this;
    const isPiece = returnUnit === goods?.pieceUnit;
    const isPackage = !isPiece && returnUnit === goods?.packageUnit;
    this.returnPieceCount = isPiece ? count : undefined;
    this.returnPackageCount = isPackage ? count : undefined;
  }

  /** Chooses all that is left for return. */
  countReturnLeft(): void {
    const { goods, returnLeft, returnUnit: unit } = this;
    this.setReturnCount(returnLeft);
    if (unit === goods?.pieceUnit) {
      this.returnLeftPackageCount = 0;
      this.returnLeftPieceCount = returnLeft;
    } else if (unit === goods?.packageUnit) {
      this.returnLeftPackageCount = returnLeft;
      this.returnLeftPieceCount = 0;
    }
  }

  private withUnits(packages: number | undefined, pieces: number | undefined): string {
    const { packageUnit, pieceUnit } = this.goods ?? {};
    const packageText = packages && packageUnit ? `${packages}${packageUnit}` : "";
    return packageText + (pieces && pieceUnit ? `${pieces}${pieceUnit}` : "");
  }
}

/** A step in an order's history. */
export class InventoryInSheetPageDetailsLogs {
  id?: string;
  action?: string;
  comment?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  createdDate?: Date;
  creator?: { id?: string; name?: string };
}

export class InventoryInUpdateItem extends InventoryInItem {
  id?: string;
}

/** What makes an order, or sends goods back to the supplier. */
export class InventoryInReq extends GoodsInventoryInReq {
  pharmacyType?: number;
  type?: InventoryInAndOutType;
  lastModifiedDate?: Date;
  /** the order whose goods go back */
  returnInOrderId?: string;
  /** 1: in spite of what the service objected */
  forceSubmit?: number;
}

/** The order as it was made. */
export interface InventoryInRsp {
  id: string;
  orderNo?: string;
  status?: InventoryInDetailStatus;
}

export class PutInStockOrderDetailReq extends InventoryInReq {
  id?: string;
  declare list?: InventoryInUpdateItem[];
}

/** An order as its own page shows it. */
export class InventoryInSheetPageDetails {
  id?: string;
  orderNo?: string;
  type?: InventoryInAndOutType;
  status?: InventoryInDetailStatus;
  toOrganId?: string;
  @JsonProperty({ type: InventoryInToOrgan })
  toOrgan?: InventoryInToOrgan;
  supplierId?: string;
  supplier?: string;
  /** of a draft: the one that was chosen here */
  supplierObj?: SupplierItem;
  outOrderNo?: string;
  comment?: string;
  /** looked the goods over */
  inspectUser?: { id?: string; name?: string };
  @JsonProperty({ type: ExtendData })
  extendData?: ExtendData;
  @JsonProperty({ type: PharmacyListItem })
  pharmacy?: PharmacyListItem;
  createdUser?: { id?: string; name?: string };
  @JsonProperty({ fromJson: fromJsonToDate })
  createdDate?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  lastModifiedDate?: Date;
  @JsonProperty({ type: Array, clazz: InventoryInSheetPageDetailsItem })
  list?: InventoryInSheetPageDetailsItem[];
  @JsonProperty({ type: Array, clazz: InventoryInSheetPageDetailsLogs })
  logs?: InventoryInSheetPageDetailsLogs[];
  kindCount?: number;
  sum?: number;
  amount?: number;
  /** what the goods will be sold for */
  totalPrice?: number;

  /** Not a return. */
  get isPurchaseWarehousing(): boolean {
    return this.type !== InventoryInAndOutType.returnGoodsForDelivery;
  }

  /** Corrections are made elsewhere. */
  get disableEditAmendmentOrder(): boolean {
    const { CORRECT_IN_ORDER_ADD_MORE, CORRECT_RETURN_OUT } = InventoryInAndOutType;
    return this.type === CORRECT_IN_ORDER_ADD_MORE || this.type === CORRECT_RETURN_OUT;
  }

  toPutInStockOrderDetailReq(): PutInStockOrderDetailReq {
    const { id, toOrgan, supplierId, outOrderNo, lastModifiedDate, list = [] } = this;
    return JsonMapper.deserialize(PutInStockOrderDetailReq, {
      id,
      clinicId: toOrgan?.id,
      supplierId,
      outOrderNo,
      lastModifiedDate,
      list: list.map((line) => {
        const { id, goods, batchId, batchNo, expiryDate, productionDate } = line;
        const { useUnit, useCount, useUnitCostPrice, useTotalCostPrice, packageCount, pieceCount } = line;
        const { extendData, traceableCodeList } = line;
        return JsonMapper.deserialize(InventoryInUpdateItem, {
          id,
          goodsId: goods?.id,
          batchId: batchId === undefined ? undefined : String(batchId),
          batchNo,
          expiryDate,
          productionDate,
          useUnit,
          useCount,
          useUnitCostPrice,
          useTotalCostPrice,
          packageCount,
          pieceCount,
          extendData,
          traceableCodeList,
        });
      }),
    });
  }
}

/** A line's count in packages. */
export function packagesOf(
  { useUnit, useCount = 0, pieceNum }: { useUnit?: string; useCount?: number; pieceNum?: number },
  goods: GoodsInfo | undefined,
): number {
  if (useUnit === goods?.packageUnit) return useCount;
  if (useUnit === goods?.pieceUnit) return useCount / (pieceNum || goods?.pieceNum || 1);
  return 0;
}

/** What lines cost together. */
export const costOf = (lines: readonly { useCount?: number; useUnitCostPrice?: number }[]): number =>
  add(...lines.map(({ useCount, useUnitCostPrice }) => multiply(useCount, useUnitCostPrice)));
