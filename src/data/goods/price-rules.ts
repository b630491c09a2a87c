import { SubClinicPricePriceMode } from "@/data/goods/goods-codes";
import type { GoodsTypeId } from "@/data/goods/goods-types";
import type { Clinic } from "@/user-center/clinic";

/** The chain's prices can't be set as a markup on the cost. */
const fixedPricesOnly = 0x08;
/** Goods paid by the medical insurance must have a price. */
const nonZeroPrices = 0x80;

/** What needs the chain's approval, and how the chain sets prices. */
export class ChainReview {
  stockCheckChainReview?: number;
  stockInChainReview?: number;
  stockOutChainReview?: number;
  stockTransChainReview?: number;
  stockReceptionChainReview?: number;
  /** Whether a transfer may use another cost price than the stock's. */
  stockTransDiffPrice?: number;
  chainExternalFlag?: number;

  // if the chain hasn't set the flags, both getters are false

  get isSupportPriceMakeUpMode(): boolean {
    return this.chainExternalFlag != null && !this.has(fixedPricesOnly);
  }
  get isNotSupportPriceMakeUpMode(): boolean {
    return this.has(fixedPricesOnly);
  }
  get currentRegionPriceNonZero(): boolean {
    return this.has(nonZeroPrices);
  }

  private has(flag: number): boolean {
    return ((this.chainExternalFlag ?? 0) & flag) !== 0;
  }
}

/** The lowest and highest markup on the cost price for a type of goods, in percent. */
export interface GoodsPkgCostPriceMakeUpMinMaxItem {
  typeId?: GoodsTypeId;
  typeName?: string;
  min?: number;
  max?: number;
}

/** What branches of a chain may change about prices. */
export class SubClinicPrice {
  /** in percent of the chain's price */
  minPricePercent?: number;
  maxPricePercent?: number;
  subSetPrice?: number;
  subSetPriceAllClinics?: number;
  subSetPriceClinics?: { clinicId?: string }[];
  priceMode?: SubClinicPricePriceMode;
  priceModeMinMaxConfig?: GoodsPkgCostPriceMakeUpMinMaxItem[];

  /** Whether prices are set as a markup on the cost. */
  get isOpenPriceMakeUpMode(): boolean {
    return this.priceMode === SubClinicPricePriceMode.purchaseMarkup;
  }

  /** Whether a clinic can set its own prices. */
  allowsPricesOf(clinic: Clinic): boolean {
    if (!this.subSetPrice) return false;
    if (this.subSetPriceAllClinics || clinic.isChainAdminClinic) return true;
    return (this.subSetPriceClinics ?? []).some(({ clinicId }) => clinicId === clinic.clinicId);
  }
}
