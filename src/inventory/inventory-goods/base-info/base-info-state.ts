/*
 * Holds what the page of an existing goods shows and edits, and derives which prices may be
 * changed and whether a save brings new ones. The loaded goods stays in _detail while edits go to
 * goodsInfo, and comparing the two reveals changed prices. Naming a branch swaps in price rules
 * that start from the chain's prices.
 */
import type { GoodsTypesItem } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { GoodsInventoryInfo } from "@/data/goods/goods-inventory-info";
import type { InventoryGoodsAdjustInfo } from "@/data/goods/price-adjustment";
import { ArchiveState } from "../archive/form/archive-state";
import { SalePriceRules } from "../price/sale-price-rules";

const pricing = ["packagePrice", "piecePrice", "priceType", "priceMakeupPercent", "isSell", "dismounting"] as const;

/** A head office sees the range that a branch has, which belongs to the chain's price. */
class BranchPriceRules extends SalePriceRules {
  /**
   * With a chain price of 12.8 the range is 10.24 to 15.36, even if the branch itself sells at
   * 13.8.
   */
  protected override get packageBase(): number | undefined {
    return this.goods.chainPackagePrice;
  }
  protected override get pieceBase(): number | undefined {
    return this.goods.chainPiecePrice;
  }
}

export class State extends ArchiveState {
  branchId: string | undefined;
  /** the goods as it was loaded */
  _detail: GoodsInventoryInfo | undefined;
  adjustPriceInfo: InventoryGoodsAdjustInfo | undefined;
  primaryClassification: GoodsTypesItem[] = [];
  hasPriceRight = true;

  get detail(): GoodsInfo {
    return this.goodsInfo;
  }
  get isNew(): boolean {
    return false;
  }

  /** Whether a change of the goods is waiting for approval. */
  get isGspWaitVerifyStatus(): boolean {
    return !!this._detail?.gspModifyStatus;
  }

  override get priceRules(): SalePriceRules {
    return this.branchId ? new BranchPriceRules(this.detail) : super.priceRules;
  }
  override get maySetPrices(): boolean {
    return super.maySetPrices && this.hasPriceRight && !this.isGspWaitVerifyStatus;
  }

  override get canAdjustPrice(): boolean {
    // A missing adjustment counts as none pending.
    return !this.adjustPriceInfo?.isPending;
  }

  override get hasNewPrices(): boolean {
    const { detail, _detail } = this;
    const needsPriceNow = this.priceRules.isSheBaoNationalCodeGoods() && !_detail?.isSheBaoGoods;
    // A goods that only now falls under the national code rule needs a price even if no price
    // member was touched. Otherwise one differing member is enough.
    return needsPriceNow || pricing.some((member) => detail[member] !== _detail?.[member]);
  }

  get secondaryClassification(): { id: string; name: string }[] {
    const { type, subType, cMSpec } = this.detail;
    // Type and subtype are compared as numbers, so "1" matches 1. A goods without cMSpec matches
    // only an entry whose goodsCMSpec is the empty string.
    const entry = this.primaryClassification.find(
      ({ goodsType, goodsSubType, goodsCMSpec }) =>
        Number(goodsType) === Number(type) &&
        Number(goodsSubType) === Number(subType) &&
        goodsCMSpec === (cMSpec ?? ""),
    );
    return entry?.customTypes ?? [];
  }

  /**
   * The copy is shallow: clones share detail and _detail, so an edit made in place shows in
   * earlier clones too.
   */
  clone(): State {
    return Object.assign(new State(), this);
  }
}
