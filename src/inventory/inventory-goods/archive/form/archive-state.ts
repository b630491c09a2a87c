import { BaseLoadingState } from "@/bloc/base-loading-state";
import type { GoodsFeeTypeListItem } from "@/data/goods/goods-agent";
import { GoodsInfo } from "@/data/goods/goods-info";
import type { GoodsTagTypesItemListItem } from "../../../data/goods-options";
import type { InventoryClinicConfig } from "../../../data/inventory-clinic-config";
import type { GoodsPkgCostPriceMakeUpMinMaxItem } from "../../../data/price-rules";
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

/** What the form for a new goods and that for an existing one both know. */
export abstract class ArchiveState extends BaseLoadingState {
  /** changes in place */
  goodsInfo = new GoodsInfo();
  createDirectoryType: CreateDirectoryTypeEnum | undefined;
  /** the entry of the insurance's dictionary that the goods is matched to */
  sheBaoCodeSearchGoodsSelectItem: SheBaoCodeSearchGoodsListItem | undefined;

  pharmacyInfoConfig: InventoryClinicConfig | undefined;
  feeTypesList: GoodsFeeTypeListItem[] = [];
  /** the clinic's tags */
  list: GoodsTagTypesItemListItem[] = [];
  maxCostInfo: MaxCostInfo | undefined;

  canEdit = true;
  hasChanged = false;
  isUploading = false;
  /** A check has failed: from now on the rows show what is wrong with them. */
  showErrorHint = false;
  /** the title of the row that is wrong */
  focusKey: string | undefined;
  /** for one state only: the view brings that row into sight */
  scrollsToFocus = false;

  /** The goods is being made: its type can still be chosen. */
  abstract get isNew(): boolean;
  /** the clinic's own divisions of the goods' type */
  abstract get secondaryClassification(): { id?: string; name?: string }[];
  abstract clone(): ArchiveState;

  scrollingCopy(): ArchiveState {
    return Object.assign(this.clone(), { scrollsToFocus: true });
  }

  get priceRules(): SalePriceRules {
    return new SalePriceRules(this.goodsInfo);
  }
  /** The employee may set the prices of this goods in this clinic. */
  get maySetPrices(): boolean {
    return this.canEdit && this.priceRules.isPriceEditable;
  }
  get canEditPrice(): boolean {
    return this.maySetPrices && this.canAdjustPrice;
  }
  /** false while an adjustment of the price is pending */
  get canAdjustPrice(): boolean {
    return true;
  }
  /** Prices that nobody has touched stand in the way of no other change. */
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
