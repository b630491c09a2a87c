import { BaseLoadingState } from "@/bloc/base-loading-state";
import type { GoodsFeeTypeListItem } from "@/data/goods/goods-agent";
import { GoodsInfo } from "@/data/goods/goods-info";
import type { InventoryClinicConfig } from "@/data/goods/inventory-clinic-config";
import type { GoodsPkgCostPriceMakeUpMinMaxItem } from "@/data/goods/price-rules";
import type { GoodsTagTypesItemListItem } from "../../../data/goods-options";
import type { MaxCostInfo } from "../../price/goods-price-utils";
import { SalePriceRules } from "../../price/sale-price-rules";
import { CreateDirectoryTypeEnum } from "../data/inventory-goods-bean";
import { feeGradeText, type SheBaoCodeSearchGoodsListItem } from "../data/shebao-codes";
import type { TaxRates } from "./archive-rules";

export interface ArchiveTitles {
  goodsTypeTitle: string;
  NameTitle: string;
  materialSpecTitle?: string;
  manufacturerFullTitle?: string;
}

/** The state that the forms for new and existing goods have in common. */
export abstract class ArchiveState extends BaseLoadingState {
  /** changes in place */
  goodsInfo = new GoodsInfo();
  createDirectoryType: CreateDirectoryTypeEnum | undefined;
  /** the entry in the insurance's catalogue that belongs to the goods */
  sheBaoCodeSearchGoodsSelectItem: SheBaoCodeSearchGoodsListItem | undefined;

  pharmacyInfoConfig: InventoryClinicConfig | undefined;
  feeTypesList: GoodsFeeTypeListItem[] = [];
  /** the clinic's tags */
  list: GoodsTagTypesItemListItem[] = [];
  maxCostInfo: MaxCostInfo | undefined;

  canEdit = true;
  hasChanged = false;
  isUploading = false;
  /** Set after a failed check: rows then show what is wrong. */
  showErrorHint = false;
  /** the title of the row with the fault */
  focusKey: string | undefined;
  /** only true in one state, in which the view scrolls to that row */
  scrollsToFocus = false;

  /** Whether the goods is new, so that its type can still be chosen. */
  abstract get isNew(): boolean;
  /** the clinic's own subtypes of the goods' type */
  abstract get secondaryClassification(): { id?: string; name?: string }[];
  abstract clone(): ArchiveState;

  scrollingCopy(): ArchiveState {
    return Object.assign(this.clone(), { scrollsToFocus: true });
  }

  get priceRules(): SalePriceRules {
    return new SalePriceRules(this.goodsInfo);
  }
  /** Whether the employee can set this goods' prices in this clinic. */
  get maySetPrices(): boolean {
    return this.canEdit && this.priceRules.isPriceEditable;
  }
  get canEditPrice(): boolean {
    return this.maySetPrices && this.canAdjustPrice;
  }
  /** false while a price change is waiting to take effect */
  get canAdjustPrice(): boolean {
    return true;
  }
  /** Whether prices were changed. Otherwise they aren't checked, so that other changes can be saved. */
  get hasNewPrices(): boolean {
    return true;
  }

  get inOutTaxList(): TaxRates {
    return this.pharmacyInfoConfig?.inOutTaxList ?? [];
  }

  medicineAdditionRateRange(typeId: number | string | undefined): GoodsPkgCostPriceMakeUpMinMaxItem | undefined {
    const ranges = this.pharmacyInfoConfig?.subClinicPrice?.priceModeMinMaxConfig;
    return ranges?.find((range) => Number(range.typeId) === Number(typeId));
  }

  get medicalFeeGradeStr(): string {
    return feeGradeText((this.sheBaoCodeSearchGoodsSelectItem ?? this.goodsInfo.shebao)?.medicalFeeGrade);
  }

  get createGoodsTypeSettingItemTitleStr(): ArchiveTitles {
    const manufacturerFullTitle = "生产厂家";
    switch (this.createDirectoryType) {
      case CreateDirectoryTypeEnum.CreateMedicine:
        return {
          goodsTypeTitle: "药品类型",
          NameTitle: "商品名",
          manufacturerFullTitle: this.goodsInfo.isMedicineWestAndChinesePatent ? "厂家" : "厂家/产地",
        };
      case CreateDirectoryTypeEnum.CreateSupplies:
        return { goodsTypeTitle: "类型", NameTitle: "通用名", materialSpecTitle: "物资规格", manufacturerFullTitle };
      case CreateDirectoryTypeEnum.CreateGoods:
        return {
          goodsTypeTitle: "商品类型",
          NameTitle: "商品名",
          materialSpecTitle: "商品规格",
          manufacturerFullTitle,
        };
      default:
        return { goodsTypeTitle: "", NameTitle: "" };
    }
  }
}
