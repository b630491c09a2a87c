import { SubClinicPricePriceMode } from "@/data/goods/goods-codes";
import type { GoodsTypeId } from "@/data/goods/goods-types";
import type { Clinic } from "@/user-center/clinic";

/** The chain's prices don't follow what the goods cost. */
const fixedPricesOnly = 0x08;
/** What the medical insurance pays for must have a price. */
const nonZeroPrices = 0x80;

/** What a chain reviews before it takes effect, and how it makes its prices. */
export class ChainReview {
  stockCheckChainReview?: number;
  stockInChainReview?: number;
  stockOutChainReview?: number;
  stockTransChainReview?: number;
  stockReceptionChainReview?: number;
  /** A transfer may name another cost than the stock's. */
  stockTransDiffPrice?: number;
  chainExternalFlag?: number;

  // a chain that says nothing neither supports nor refuses it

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

/** How far the price of a goods type may lie above its cost, in percent. */
export interface GoodsPkgCostPriceMakeUpMinMaxItem {
  typeId?: GoodsTypeId;
  typeName?: string;
  min?: number;
  max?: number;
}

/** What the branches of a chain may do about their prices. */
export class SubClinicPrice {
  /** in percent of the chain's price */
  minPricePercent?: number;
  maxPricePercent?: number;
  subSetPrice?: number;
  subSetPriceAllClinics?: number;
  subSetPriceClinics?: { clinicId?: string }[];
  priceMode?: SubClinicPricePriceMode;
  priceModeMinMaxConfig?: GoodsPkgCostPriceMakeUpMinMaxItem[];

  /** Prices follow what the goods cost. */
  get isOpenPriceMakeUpMode(): boolean {
    return this.priceMode === SubClinicPricePriceMode.purchaseMarkup;
  }

  /** Whether a clinic sets prices of its own. */
  allowsPricesOf(clinic: Clinic): boolean {
    if (!this.subSetPrice) return false;
    if (this.subSetPriceAllClinics || clinic.isChainAdminClinic) return true;
    return (this.subSetPriceClinics ?? []).some(({ clinicId }) => clinicId === clinic.clinicId);
  }
}
