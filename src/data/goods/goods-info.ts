import { session } from "@/base-business/session";
import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { BusinessScopeList } from "@/user-center/business-scope";
import {
  antibioticNames,
  baseMedicineTypeNames,
  deviceTypeNames,
  maintainTypeNames,
  otcTypeNames,
  priceTypeNames,
  profitCategoryTypeNames,
  SheBaoPayModeEnum,
  type SubClinicPricePriceMode,
  sheBaoPayModeNames,
  storageTypeNames,
} from "./goods-codes";
import { GoodsKind } from "./goods-kind";
import * as prices from "./goods-prices";
import {
  type DispensingFormItemBatch,
  GoodsInfoShebao,
  GoodsMultiPriceView,
  GoodsTag,
  PharmacyGoodsStockInfo,
} from "./goods-records";
import * as stock from "./goods-stock";
import * as texts from "./goods-texts";
import type { GoodsInfoV2DisableStatus, PharmacyType } from "./goods-types";
import * as units from "./goods-units";
import { SurgeryRequest } from "./surgery-request";

let madeRecords = 0;

/**
 * An item that a clinic sells, prescribes, carries out or keeps in stock. The fields are those that the service sends;
 * everything else is computed when read, by the functions in the files beside this one.
 */
export class GoodsInfo extends GoodsKind {
  id?: string;
  /** the goods' id in lines of older sheets */
  goodsId?: string;
  /** the key of the line that the goods is in; copied here by editors */
  keyId?: string;
  /** 1: in use */
  status?: number;
  customTypeId?: string;
  customTypeName?: string;
  /** the trade name */
  name?: string;
  /** the common name of a medicine */
  medicineCadn?: string;
  /** shown instead of the name that is made from the other names */
  _displayName?: string;
  shortId?: string;
  barCode?: string;
  v2DisableStatus?: GoodsInfoV2DisableStatus;
  isSell?: number;
  disableSell?: number;
  noStocks?: boolean;
  /** set for a registration fee */
  doctorId?: string;
  doctorName?: string;

  unit?: string;
  packageUnit?: string;
  pieceUnit?: string;
  pieceNum?: number;
  /** the dose contained in one piece */
  medicineDosageNum?: number;
  medicineDosageUnit?: string;
  componentContentNum?: number;
  componentContentUnit?: string;
  materialSpec?: string;
  /** the spec of a herb */
  extendSpec?: string;
  displaySpec?: string;
  specType?: number;
  medicineDosageForm?: string;
  /** grams of raw herb that correspond to one gram of granules */
  eqCoefficient?: number;
  /** only used on this device */
  __cMSpec?: string;

  packagePrice?: number;
  piecePrice?: number;
  minPackagePrice?: number;
  maxPackagePrice?: number;
  packageCostPrice?: number;
  minPackageCostPrice?: number;
  maxPackageCostPrice?: number;
  chainPackagePrice?: number;
  chainPiecePrice?: number;
  /** markup on the cost price, in percent */
  priceMakeupPercent?: number;
  priceType?: SubClinicPricePriceMode;
  @JsonProperty({ type: Array, clazz: GoodsMultiPriceView })
  multiPriceList?: GoodsMultiPriceView[];
  inTaxRat?: number;
  outTaxRat?: number;
  /** 1: use the default tax rates of the goods' type */
  defaultInOutTax?: number;
  feeTypeId?: string;
  feeTypeName?: string;

  packageCount?: number;
  pieceCount?: number;
  /** reserved by unfinished documents */
  lockingPackageCount?: number;
  lockingPieceCount?: number;
  availablePackageCount?: number;
  availablePieceCount?: number;
  /** the values of `outPackageCount` and `outPieceCount` that the service has sent */
  __apiOutPackageCount?: number;
  __apiOutPieceCount?: number;
  stockPackageCount?: number;
  stockPieceCount?: number;
  @JsonProperty({ type: Array, clazz: PharmacyGoodsStockInfo })
  pharmacyGoodsStockList?: PharmacyGoodsStockInfo[];
  pharmacyNo?: number;
  pharmacyName?: string;
  /** 1: only the batches reserved for the line may be dispensed */
  lockBatchOps?: number;
  smartDispense?: number;
  turnoverDaysWarnFlag?: number;

  /** the goods in a package deal */
  @JsonProperty({ type: Array, clazz: () => GoodsInfo })
  children?: GoodsInfo[];
  /** set in `children`; 1: counted in pieces */
  composeUseDismounting?: number;
  composePackageCount?: number;
  composePieceCount?: number;
  composeChildren?: unknown[];
  @JsonProperty({ type: SurgeryRequest })
  surgeryDetail?: SurgeryRequest;

  /** the approval number */
  medicineNmpn?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  medicineNmpnStartExpiryDate?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  medicineNmpnEndExpiryDate?: Date;
  manufacturer?: string;
  manufacturerFull?: string;
  /** the holder of the approval */
  mha?: string;
  /** "进口" (imported) or "国产" (domestic) */
  origin?: string;
  certificateName?: string;
  /** in months */
  shelfLife?: number;
  storage?: string;
  storageType?: number;
  maintainType?: number;
  deviceType?: number;
  baseMedicineType?: number;
  profitCategoryType?: number;
  otcType?: number;
  antibiotic?: number;
  /** the defined daily dose of an antibiotic */
  dddOfAntibiotic?: number;
  unitOfAntibiotic?: string;
  /** a sum of `IngredientEnum` values */
  dangerIngredient?: number;
  pharmacologicId?: string;
  pharmacologicsName?: string;
  @JsonProperty({ type: Array, clazz: BusinessScopeList })
  businessScopeList?: BusinessScopeList[];
  @JsonProperty({ type: GoodsInfoShebao })
  shebao?: GoodsInfoShebao;
  shebaoPayMode?: SheBaoPayModeEnum;
  @JsonProperty({ type: Array, clazz: GoodsTag })
  goodsTagList?: GoodsTag[];
  goodsTagIdList?: string[];
  /** the place in the store room */
  position?: string;
  remark?: string;
  /** set on this device to save a changed specification although the goods is already used */
  force?: boolean;

  /** Private, so that it is neither copied nor stored: each copy gets its own key. */
  readonly #scrollKey = `goods-${++madeRecords}`;

  /** Unique for this object. Used as the key of its row and to focus it. */
  get scrollKey(): string {
    return this.#scrollKey;
  }
  compareKey(): string {
    return this.keyId || this.scrollKey;
  }
  /** Whether both records belong to the same line. */
  equals(other: GoodsInfo | undefined): boolean {
    if (this === other) return true;
    if (this.keyId && other?.keyId) return this.keyId === other.keyId;
    return !!this.id && this.id === other?.id;
  }

  /** Whether the signed-in clinic runs the drugstore edition. */
  get isDrumelo(): boolean {
    return session.clinic?.isDrumelo ?? false;
  }
  /** Whether the medical insurance may pay for it. */
  get isSheBaoGoods(): boolean {
    return !!this.shebao?.nationalCode && this.shebaoPayMode !== SheBaoPayModeEnum.NO_USE;
  }

  // units and prices

  get unitPreferPackage(): string {
    return this.packageUnit || this.pieceUnit || "";
  }
  get sellUnits(): string[] {
    return units.sellUnits(this);
  }
  get usageUnits(): string[] {
    return units.usageUnits(this);
  }
  get stockInUnits(): string[] {
    return units.stockInUnits(this);
  }
  get canUseUnits(): string[] {
    return units.canUseUnits(this);
  }
  unitPriceWithUnit(unit?: string): number | undefined {
    return prices.unitPriceWithUnit(this, unit);
  }
  /** Removes the prices, because the goods isn't sold any more. */
  resetPrice(): void {
    this.packagePrice = undefined;
    this.piecePrice = undefined;
  }
  get priceSpec(): string {
    return prices.priceSpec(this);
  }
  purchasePriceRange(): prices.PriceRange {
    return prices.purchasePriceRange(this);
  }
  get retailPriceRangeStr(): string {
    const { minPackagePrice, maxPackagePrice } = this.purchasePriceRange();
    return prices.priceRangeText(minPackagePrice, maxPackagePrice, this.packageUnit);
  }
  get retailPricePureRange(): string {
    const { minPackagePrice, maxPackagePrice } = this.purchasePriceRange();
    return prices.pureRangeText(minPackagePrice, maxPackagePrice);
  }
  get dismountPriceRangeStr(): string {
    const { minPiecePrice, maxPiecePrice } = this.purchasePriceRange();
    return prices.priceRangeText(minPiecePrice, maxPiecePrice, this.pieceUnit);
  }

  // stock

  /** The packages of the stock that can be taken out; `outPieceCount` has the pieces beyond them. */
  get outPackageCount(): number {
    return stock.outPackageCount(this, this.availablePackageCount);
  }
  /** Stores the service's count, which the getter takes into account. */
  set outPackageCount(count: number) {
    this.__apiOutPackageCount = count;
  }
  get outPieceCount(): number {
    return stock.outPieceCount(this, this.availablePieceCount);
  }
  set outPieceCount(count: number) {
    this.__apiOutPieceCount = count;
  }
  get __outPackageCount(): number {
    return stock.outPackageCount(this, this.__apiOutPackageCount);
  }
  get __outPieceCount(): number {
    return stock.outPieceCount(this, this.__apiOutPieceCount);
  }
  getStockPackageCount(): number | undefined {
    return stock.sellableStock(this).packageCount;
  }
  getStockPieceCount(): number | undefined {
    return stock.sellableStock(this).pieceCount;
  }
  get stockCountWithPieceUnitPrefer(): number {
    return stock.countInSmallestUnit(this);
  }
  stockCountWithUnit(unit?: string): number {
    return stock.stockCountWithUnit(this, unit);
  }
  /** The largest quantity that a line can sell. */
  canSellCountWithUnit(unit?: string): number {
    return stock.needsNoStock(this) ? Number.POSITIVE_INFINITY : this.stockCountWithUnit(unit);
  }
  /** Whether selling in `unit` means opening packages. */
  useDismounting(unit?: string): boolean {
    return stock.countsPieces(this, unit);
  }
  /** Whether pickers show it as being in stock. */
  get inStock(): boolean {
    return stock.isInStock(this);
  }
  /** Whether there is anything to sell; services always can be sold. */
  get hasStock(): boolean {
    return stock.needsNoStock(this) || this.stockCountWithPieceUnitPrefer > 0;
  }
  /** Whether there is stock that can be taken out. */
  get hasInventoryStock(): boolean {
    return this.outPackageCount > 0 || this.outPieceCount > 0;
  }
  /** Whether the stock is enough for `unitCount` times `doseCount` in `unit`. */
  stockInfo(
    unit?: string,
    unitCount?: number,
    doseCount?: number,
    availablePieceCount?: number,
    availablePackageCount?: number,
    tipsPrefix?: string,
    pharmacyType?: PharmacyType,
    batches?: DispensingFormItemBatch[],
  ): stock.StockInfo {
    const isAvailableKnown = availablePackageCount != null || availablePieceCount != null;
    const available = isAvailableKnown
      ? { packageCount: availablePackageCount, pieceCount: availablePieceCount }
      : undefined;
    return stock.checkStock(this, { unit, unitCount, doseCount, available, tipsPrefix, pharmacyType, batches });
  }
  /** The same for this goods as part of a package deal that is sold `unitCount` times `doseCount` times. */
  stockInfoForPackageItem(unitCount?: number, doseCount?: number): stock.StockInfo {
    const inPieces = this.composeUseDismounting === 1;
    const unit = inPieces ? this.pieceUnit : this.packageUnit;
    const count = inPieces ? this.composePieceCount : this.composePackageCount;
    return this.stockInfo(unit, count, (doseCount || 1) * (unitCount || 1), undefined, undefined, "");
  }
  displayStockInfo(isInventory = false, canOut = false): string {
    if (stock.needsNoStock(this)) return "";
    if (!isInventory) return stock.stockText(this, stock.sellableStock(this));
    return stock.stockText(
      this,
      canOut ? { packageCount: this.outPackageCount, pieceCount: this.outPieceCount } : this,
    );
  }

  // texts

  get displayName(): string {
    return texts.displayName(this);
  }
  get displayTypeName(): string {
    return texts.displayTypeName(this);
  }
  get displayTypeShortName(): string {
    return texts.displayTypeShortName(this);
  }
  get displayTypeShortNameV2(): string {
    return texts.displayTypeShortNameV2(this);
  }
  get displayCMSpec(): string {
    return texts.displayCMSpec(this);
  }
  get packageSpec(): string {
    return texts.packageSpec(this);
  }
  get packageChildrenDisplay(): string {
    return texts.packageChildrenDisplay(this);
  }
  displayPharmacologicSource(): ReturnType<typeof texts.displayPharmacologicSource> {
    return texts.displayPharmacologicSource(this);
  }
  _pharmacologicDisplay(options: texts.PharmacologicOptions): string {
    return texts.pharmacologicDisplay(options);
  }
  /** The antibiotic level; for a package deal the levels of its contents. */
  get getAntibiotic(): number | number[] | undefined {
    return this.isPackage ? texts.antibioticLevels(this) : this.antibiotic;
  }
  get getIngredientArray(): number[] {
    return texts.ingredients(this);
  }
  get _antibioticListDisplay(): string {
    return texts.antibioticListDisplay(this);
  }
  get _ingredientDisplay(): string {
    return texts.ingredientDisplay(this);
  }
  get _businessScopeDisplayName(): string {
    const scope = this.businessScopeList?.[0];
    return scope?.displayName || scope?._displayName || scope?.name || "";
  }
  get _maintainTypeDisplay(): string {
    return nameOf(this.maintainType, maintainTypeNames);
  }
  get _storageTypeDisplay(): string {
    return nameOf(this.storageType, storageTypeNames);
  }
  get _deviceTypeDisplay(): string {
    return nameOf(this.deviceType, deviceTypeNames);
  }
  get _baseMedicineTypeDisplay(): string {
    return nameOf(this.baseMedicineType, baseMedicineTypeNames);
  }
  get _profitCategoryTypeDisplay(): string {
    return nameOf(this.profitCategoryType, profitCategoryTypeNames);
  }
  get _priceTypeDisplay(): string {
    return nameOf(this.priceType, priceTypeNames);
  }
  get _otcTypeDisplay(): string {
    return nameOf(this.otcType, otcTypeNames);
  }
  get _antibioticDisplay(): string {
    return nameOf(this.antibiotic, antibioticNames);
  }
  get displaySheBaoPayModeName(): string {
    return nameOf(this.shebaoPayMode, sheBaoPayModeNames);
  }
}

function nameOf(code: number | undefined, names: Readonly<Record<number, string | undefined>>): string {
  return (code !== undefined && names[code]) || "";
}
