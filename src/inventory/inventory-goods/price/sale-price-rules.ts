import Big from "big.js";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsSubType } from "@/data/goods/goods-types";
import { derivedPiecePrice } from "@/data/goods/piece-price";
import type { SubClinicPrice } from "@/data/goods/price-rules";
import { multiply } from "@/data/goods/quantities";
import { userCenter } from "@/user-center/user-center";
import { GoodsPriceUtils, type MaxCostInfo, type PriceBound, type Validate } from "./goods-price-utils";

type Limit = "maxPricePercent" | "minPricePercent";

/**
 * The rules for the prices of a goods that is being edited in this clinic. Always calculated from the current record.
 */
export class SalePriceRules {
  constructor(protected readonly goods: GoodsInfo) {}

  private get subClinicPrice(): SubClinicPrice | undefined {
    return userCenter.inventoryClinicConfig?.subClinicPrice;
  }

  /** Whether the clinic can set its own prices. */
  get showSubSetPrice(): boolean {
    const { clinic } = userCenter;
    return !!clinic && !!this.subClinicPrice?.allowsPricesOf(clinic);
  }

  get showTax(): boolean {
    const { clinic } = userCenter;
    return !!(clinic?.isChainAdminClinic || clinic?.isNormalClinic);
  }

  get isPriceEditable(): boolean {
    return !this.goods.v2DisableStatus && (!userCenter.clinic?.isChainSubClinic || this.showSubSetPrice);
  }

  /** Whether the medical insurance requires a price above 0. */
  isSheBaoNationalCodeGoods(): boolean {
    return !!userCenter.inventoryClinicConfig?.chainReview?.currentRegionPriceNonZero && this.goods.isSheBaoGoods;
  }

  // the price from which the limits for branches are calculated

  protected get packageBase(): number | undefined {
    return this.goods.packagePrice;
  }
  protected get pieceBase(): number | undefined {
    return this.goods.piecePrice;
  }

  get maxPackagePrice(): PriceBound {
    return this.bound(this.packageBase, "maxPricePercent");
  }
  get minPackagePrice(): PriceBound {
    return this.bound(this.packageBase, "minPricePercent");
  }
  get maxPiecePrice(): PriceBound {
    return this.hasPiecePrice ? this.bound(this.pieceBase, "maxPricePercent") : "";
  }
  get minPiecePrice(): PriceBound {
    return this.hasPiecePrice ? this.bound(this.pieceBase, "minPricePercent") : "";
  }

  // the limits for this clinic, from the chain's price

  get chainMaxPackagePrice(): PriceBound {
    return this.chainBound(this.goods.chainPackagePrice, "maxPricePercent");
  }
  get chainMinPackagePrice(): PriceBound {
    return this.chainBound(this.goods.chainPackagePrice, "minPricePercent");
  }
  get chainMaxPiecePrice(): PriceBound {
    return this.chainBound(this.goods.chainPiecePrice, "maxPricePercent");
  }
  get chainMinPiecePrice(): PriceBound {
    return this.chainBound(this.goods.chainPiecePrice, "minPricePercent");
  }

  get packagePriceLabel(): string {
    return rangeText(this.maxPackagePrice, this.minPackagePrice);
  }
  get piecePriceLabel(): string {
    return rangeText(this.maxPiecePrice, this.minPiecePrice);
  }
  get chainPackagePriceRange(): string {
    return rangeText(this.chainMaxPackagePrice, this.chainMinPackagePrice);
  }
  get chainPiecePriceRange(): string {
    return rangeText(this.chainMaxPiecePrice, this.chainMinPiecePrice);
  }

  /** at the end of the price's row */
  get packagePriceHint(): string {
    return this.hint(this.packagePriceLabel, this.chainPackagePriceRange);
  }
  get piecePriceHint(): string {
    return this.hint(this.piecePriceLabel, this.chainPiecePriceRange);
  }

  /**
   * The price of a piece, calculated from the package's price. If that one is within the limits, so is this one, even
   * where rounding would take it outside.
   */
  derivedPiecePrice(decimals = 2): number | undefined {
    const price = derivedPiecePrice(this.goods, decimals);
    const { packagePrice = 0 } = this.goods;
    const { chainMaxPackagePrice: highest, chainMinPackagePrice: lowest } = this;
    const isAllowed = !(highest && packagePrice > highest) && !(lowest && packagePrice < lowest);
    if (price === undefined || !isAllowed || !userCenter.clinic?.isChainSubClinic) return price;
    const { chainMaxPiecePrice: max, chainMinPiecePrice: min } = this;
    if (max && price > max) return new Big(max).round(decimals, Big.roundDown).toNumber();
    return min && price < min ? new Big(min).round(decimals, Big.roundUp).toNumber() : price;
  }

  /** Checks all prices of the goods. Returns the first problem. */
  validate(maxCostInfo?: MaxCostInfo): Validate {
    const { packagePrice, piecePrice, isChineseMedicine } = this.goods;
    // only branches have limits from their chain
    const isBound = !!userCenter.clinic?.isChainSubClinic;
    const check = (price: number | undefined, max: PriceBound, min: PriceBound, name: string) =>
      GoodsPriceUtils.validatePrice(
        price,
        isBound ? max : "",
        isBound ? min : "",
        name,
        this.isSheBaoNationalCodeGoods(),
      );
    const pieceName = isChineseMedicine ? "零售价" : "拆零价";
    const results = [
      !isChineseMedicine && check(packagePrice, this.chainMaxPackagePrice, this.chainMinPackagePrice, "零售价"),
      (isChineseMedicine || this.goods.canDismounting) &&
        check(piecePrice, this.chainMaxPiecePrice, this.chainMinPiecePrice, pieceName),
      GoodsPriceUtils.validatePriceWithCost(this.goods, maxCostInfo),
    ];
    return results.find((result) => result && !result.validate) || { validate: true };
  }

  private get hasPiecePrice(): boolean {
    return !!this.goods.dismounting || this.goods.subType === GoodsSubType.medicineChinese;
  }

  /**
   * Calculated exactly, because otherwise the price shown as the limit could be refused: 80 % of 18.6 would be
   * 14.880000000000003.
   */
  private bound(base: number | undefined, limit: Limit): PriceBound {
    const settings = this.subClinicPrice;
    return settings?.subSetPrice && typeof base === "number" ? multiply(base, settings[limit], 0.01) : "";
  }

  private chainBound(chainPrice: number | undefined, limit: Limit): PriceBound {
    return userCenter.clinic?.isChainAdminClinic ? "" : this.bound(chainPrice, limit);
  }

  private hint(ownRange: string, chainRange: string): string {
    const { clinic } = userCenter;
    if (clinic?.isNormalClinic) return "";
    if (!this.showSubSetPrice) return "不支持门店自主定价";
    const range = clinic?.isChainAdminClinic ? ownRange : chainRange;
    return range && `范围 ${range.trim()}`;
  }
}

/** The allowed prices as text, rounded so that both shown limits are allowed. A limit of 0 means no limit. */
function rangeText(max: PriceBound, min: PriceBound): string {
  const highest = max && new Big(max).round(2, Big.roundDown).toNumber();
  const lowest = min && new Big(min).round(2, Big.roundUp).toNumber();
  // for prices per gram, there may be no whole cent between the limits
  const [to, from] = max && highest < lowest ? [max, min] : [highest, lowest];
  return GoodsPriceUtils.priceRange(to || "", from || "");
}
