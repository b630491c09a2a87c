import { fromJsonToDate, JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import type { PharmacyType } from "@/data/goods/goods-types";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import { add, multiply } from "@/data/goods/quantities";
import { InventoryInItem, InventoryInReq } from "@/data/goods/stock-in-request";
import { SupplierItem } from "@/data/goods/supplier";
import type { TraceableCodeList } from "@/data/goods/trace-codes";
import { ExtendData, type InventoryExtendDataItem } from "@/inventory/data/purchase-extension";
import type { OrderLine, SentOrder } from "@/inventory/orders/data/sent-order";
import { userCenter } from "@/user-center/user-center";
import { InventoryInDetailStatus } from "./stock-in-codes";
import { costOf, InventoryInListRows, InventoryInToOrgan, packagesOf } from "./stock-in-orders";

/** A line while an order is being written. */
export class InventoryMedicineItem {
  id?: string;
  @JsonProperty({ type: GoodsInfo })
  goodsInfo?: GoodsInfo;
  qrcode?: string;
  dosageNum?: number;
  dosageUnit?: string;
  /** in a package */
  pieceNum?: number;
  pieceUnit?: string;
  westernMedicine?: boolean;
  /** may be sold by the piece */
  dismounting?: boolean;
  v2DisableStatus?: number;
  /** how much comes into stock */
  addInventory?: number;
  useUnit?: string;
  /** in `useUnit`, as the price */
  useCount?: number;
  useUnitCostPrice?: number;
  @JsonProperty({ fromJson: fromJsonToDate })
  expiredTime?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  productionDate?: Date;
  batchNumber?: string;
  traceableCodeList?: TraceableCodeList[];
  extendData?: InventoryExtendDataItem;

  static fromOrderLine({ goods, batchNo, expiryDate, ...same }: InventoryInDraftDetailItem): InventoryMedicineItem {
    const renamed = { goodsInfo: goods, batchNumber: batchNo, expiredTime: expiryDate };
    return Object.assign(new InventoryMedicineItem(), same, renamed);
  }

  /** In the units by which stock is counted; herbs kept in grams may come in kilograms. */
  get quantity(): OrderLine {
    const { goodsInfo: goods, useUnit, useCount } = this;
    if (useUnit === "Kg" && goods?.pieceUnit === "g") return { goods, pieceCount: multiply(useCount, 1000) };
    const isPiece = useUnit === goods?.pieceUnit && useUnit !== goods?.packageUnit;
    return isPiece ? { goods, pieceCount: useCount } : { goods, packageCount: useCount };
  }

  toInventoryInItem(): InventoryInItem {
    const { goodsInfo, useUnit, useCount, useUnitCostPrice, traceableCodeList, extendData } = this;
    return JsonMapper.deserialize(InventoryInItem, {
      goodsId: goodsInfo?.id,
      useUnit,
      useCount,
      useUnitCostPrice,
      useTotalCostPrice: multiply(useUnitCostPrice, useCount),
      batchNo: this.batchNumber,
      expiryDate: this.expiredTime,
      productionDate: this.productionDate,
      traceableCodeList,
      extendData,
    });
  }
}

/** An order while it is being written; it may wait on this device to be finished. */
export class InventoryDraft {
  __draftId?: string;
  /** It was submitted before, and nobody knows whether that arrived. */
  __sent?: SentOrder | undefined;
  /** when the service's draft was last saved before it was opened, so that a colleague's later changes are noticed */
  @JsonProperty({ fromJson: fromJsonToDate })
  __savedAt?: Date;
  /** `onlineDraft` also marks the unsaved changes of such a draft, which are kept on this device */
  status?: InventoryInDetailStatus;
  @JsonProperty({ type: Array, clazz: InventoryMedicineItem })
  medicines: InventoryMedicineItem[] = [];
  @JsonProperty({ fromJson: fromJsonToDate })
  lastModifyTime?: Date;
  @JsonProperty({ type: SupplierItem })
  supplier?: SupplierItem;
  /** looked the goods over */
  inspectUser?: { id?: string; name?: string };
  clinicId?: string;
  comment?: string;
  outOrderNo?: string;
  hasChanged?: boolean;
  @JsonProperty({ type: InventoryInToOrgan })
  toOrgan?: InventoryInToOrgan;
  @JsonProperty({ type: PharmacyListItem })
  pharmacy?: PharmacyListItem;
  @JsonProperty({ type: ExtendData })
  extendData?: ExtendData;

  get totalCost(): number {
    return costOf(this.medicines);
  }

  get kindCount(): number {
    return new Set(this.medicines.map(({ goodsInfo }) => goodsInfo?.id)).size;
  }

  get quantities(): OrderLine[] {
    return this.medicines.map(({ quantity }) => quantity);
  }

  /** Nothing worth keeping has been written. */
  get isBlank(): boolean {
    const { medicines, supplier, outOrderNo, comment, inspectUser, extendData } = this;
    return medicines.length === 0 && ![supplier, outOrderNo, comment, inspectUser, extendData].some(Boolean);
  }

  /** `isOnlineDraft`: the order completes a draft of the service. */
  toInventoryReq(isOnlineDraft: boolean): InventoryInReq {
    const { medicines, supplier, clinicId, comment, outOrderNo, inspectUser, extendData, __draftId } = this;
    return JsonMapper.deserialize(InventoryInReq, {
      list: medicines.map((line) => line.toInventoryInItem()),
      supplierId: supplier?.supplierId ?? supplier?.id,
      clinicId,
      comment,
      outOrderNo,
      inspectBy: inspectUser?.id,
      extendData,
      ...(isOnlineDraft && { inOrderDraftId: __draftId }),
    });
  }

  /** What the service keeps of it as a draft. */
  toInventoryOnlineDraftReq(): InventoryInDraftReq {
    const { pharmacy, totalCost: amount, kindCount, medicines } = this;
    const { list = [], clinicId: toOrganId, ...request } = this.toInventoryReq(false);
    return {
      ...request,
      list,
      amount,
      kindCount,
      toOrganId,
      clinicId: userCenter.clinic?.clinicId,
      count: add(...medicines.map((line) => packagesOf(line, line.goodsInfo))),
      pharmacyNo: pharmacy?.no,
      pharmacyType: pharmacy?.type,
    };
  }

  toInventoryInListRows(): InventoryInListRows {
    const { id, name } = userCenter.employee ?? {};
    return JsonMapper.deserialize(InventoryInListRows, {
      status: this.status ?? InventoryInDetailStatus.onlineDraft,
      __draftId: this.__draftId,
      kindCount: this.kindCount,
      amount: this.totalCost,
      lastModifiedDate: this.lastModifyTime,
      createdUser: { id, name },
      supplier: this.supplier?.name,
      toOrgan: this.toOrgan,
      pharmacy: this.pharmacy,
    });
  }
}

export interface InventoryInDraftReq extends Omit<InventoryInReq, "list"> {
  /** who keeps the draft */
  clinicId?: string | undefined;
  /** who receives the goods */
  toOrganId?: string | undefined;
  list: InventoryInItem[];
  /** what the list of drafts shows */
  amount?: number;
  kindCount?: number;
  /** in packages */
  count?: number;
  /** as it was read: a later change is replaced only with `forceSubmit` */
  lastModified?: Date | undefined;
  forceSubmit?: number | undefined;
  pharmacyType?: number | undefined;
  pharmacyNo?: number | undefined;
}

/** A line of a draft that the service keeps. */
export class InventoryInDraftDetailItem {
  id?: string;
  goodsId?: string;
  @JsonProperty({ type: GoodsInfo })
  goods?: GoodsInfo;
  batchNo?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  expiryDate?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  productionDate?: Date;
  useUnit?: string;
  useCount?: number;
  useUnitCostPrice?: number;
  traceableCodeList?: TraceableCodeList[];
  extendData?: InventoryExtendDataItem;
}

/** A draft that the service keeps. */
export class InventoryInDraftDetail {
  id?: string;
  /** who keeps it */
  clinicId?: string;
  /** who receives the goods */
  toOrganId?: string;
  comment?: string;
  outOrderNo?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  lastModified?: Date;
  @JsonProperty({ type: Array, clazz: InventoryInDraftDetailItem })
  list?: InventoryInDraftDetailItem[];
  @JsonProperty({ type: PharmacyListItem })
  pharmacy?: PharmacyListItem;
  pharmacyNo?: number;
  pharmacyType?: PharmacyType;
  supplierId?: string;
  /** the whole record, or only its name */
  @JsonProperty({ type: SupplierItem })
  supplier?: SupplierItem | string;
  @JsonProperty({ type: InventoryInToOrgan })
  toOrgan?: InventoryInToOrgan;
  inspectBy?: string;
  inspectUser?: { id?: string; name?: string };
  @JsonProperty({ type: ExtendData })
  extendData?: ExtendData;

  /** To go on writing it. */
  toInventoryDraft(): InventoryDraft {
    const { id, lastModified, list = [], supplier, supplierId, inspectUser, inspectBy, toOrganId, ...others } = this;
    const { pharmacyNo: no, pharmacyType: type, ...same } = others;
    const named = supplierId ? { id: supplierId, name: supplier } : undefined;
    return JsonMapper.deserialize(InventoryDraft, {
      ...same,
      pharmacy: same.pharmacy ?? (no == null ? undefined : { no, type }),
      clinicId: toOrganId ?? same.toOrgan?.id ?? same.clinicId,
      supplier: typeof supplier === "object" ? supplier : named,
      inspectUser: inspectUser ?? (inspectBy ? { id: inspectBy } : undefined),
      __draftId: id,
      status: InventoryInDetailStatus.onlineDraft,
      lastModifyTime: lastModified,
      __savedAt: lastModified,
      medicines: list.map(InventoryMedicineItem.fromOrderLine),
    });
  }
}
