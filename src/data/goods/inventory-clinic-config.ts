import { JsonProperty } from "@/common-base-module/json-mapper";
import { type GoodsTypeId, PharmacyType } from "@/data/goods/goods-types";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import { isOn } from "@/data/settings/switches";
import { ChainReview, SubClinicPrice } from "./price-rules";

export enum PharmacyFlag {
  notOpenPharmacy = 0,
  singlePharmacy = 10,
  manyPharmacy = 20,
}

/** A way of processing; without `subType` all sub-types are meant. */
interface Processing {
  type?: number;
  subType?: number;
}

/**
 * A rule that tells which pharmacy dispenses certain types of goods for certain departments. An empty list means all.
 */
export class GoodsPharmacyConfigRuleList {
  id?: string;
  /** 1: active */
  status?: number;
  /** 1: the default rule, used if no other one applies */
  innerFlag?: number;
  sort?: number;
  /** `customTypes` limits the rule to these sub-types */
  goodsTypes?: { id?: string; customTypes?: { id?: string }[] }[];
  departments?: { id?: string }[];
  /** If there are some but no departments, the rule isn't for outpatients. */
  wardAreas?: { id?: string }[];
  /** Ways of processing herbs for which the rule applies. An empty list means all. */
  processInfos?: Processing[];
  pharmacy?: { no?: number; name?: string; pharmacyType?: PharmacyType };
}

export interface StockGoodsConfig {
  /** 1: goods that aren't in stock can't be prescribed */
  disableNoStockGoods?: number;
}

export interface DefaultPharmacyQuery {
  departmentId?: string | undefined;
  goodsInfo?: { typeId?: GoodsTypeId | undefined; customTypeId?: string | undefined };
  /** set for herbs that are processed */
  processInfo?: Processing | undefined;
}

/** The clinic's settings for stock, prices and pharmacies. */
export class InventoryClinicConfig {
  openPharmacyFlag?: PharmacyFlag;
  @JsonProperty({ type: Array, clazz: PharmacyListItem })
  pharmacyList?: PharmacyListItem[];
  @JsonProperty({ type: Array, clazz: GoodsPharmacyConfigRuleList })
  pharmacyRuleList?: GoodsPharmacyConfigRuleList[];
  stockGoodsConfig?: StockGoodsConfig;
  @JsonProperty({ type: ChainReview })
  chainReview?: ChainReview;
  @JsonProperty({ type: SubClinicPrice })
  subClinicPrice?: SubClinicPrice;
  /** the clinic's default tax rates */
  inOutTaxList?: { typeId?: GoodsTypeId; inTaxRat?: number; outTaxRat?: number }[];

  get isOpenMultiplePharmacy(): boolean {
    return this.openPharmacyFlag === PharmacyFlag.manyPharmacy;
  }
  /** The clinic's own store rooms that dispense to patients or supply departments. */
  get filterNormalPharmacyList(): PharmacyListItem[] {
    return this.pharmaciesInUse(PharmacyType.normal).filter(
      ({ enableDispense, enableDepartmentOut }) => isOn(enableDispense) || isOn(enableDepartmentOut),
    );
  }
  /** The partner drugstores. */
  get filterCoClinicNormalPharmacyList(): PharmacyListItem[] {
    return this.pharmaciesInUse(PharmacyType.coClinic);
  }

  get localPharmacyList(): PharmacyListItem[] {
    return (this.pharmacyList ?? []).filter(({ type }) => !type);
  }

  private pharmaciesInUse(type: PharmacyType): PharmacyListItem[] {
    return (this.pharmacyList ?? []).filter((pharmacy) => pharmacy.type === type && pharmacy.status === 1);
  }

  /** The pharmacy that the rules assign to a type of goods and a department. The most specific rule is used. */
  getDefaultPharmacy(query: DefaultPharmacyQuery): PharmacyListItem | undefined {
    const rules = (this.pharmacyRuleList ?? [])
      .filter((rule) => rule.status === 1 && rule.pharmacy && isFor(rule, query))
      .sort((a, b) => precision(b) - precision(a) || (a.sort ?? 0) - (b.sort ?? 0));
    const pharmacy = rules[0]?.pharmacy;
    if (!pharmacy) return undefined;
    const { no, name, pharmacyType: type } = pharmacy;
    const known = this.pharmacyList?.find((item) => item.no === no);
    return known ?? Object.assign(new PharmacyListItem(), { no, name, type });
  }

  /** The default pharmacy of each type; undefined for a type without one. */
  filterPharmacyListWithGoodsType(
    typeIds?: GoodsTypeId | readonly GoodsTypeId[],
    customTypeId?: string,
    departmentId?: string,
  ): (PharmacyListItem | undefined)[] {
    if (!typeIds) return (this.pharmacyList ?? []).filter(({ no }) => !no);
    return [typeIds]
      .flat()
      .map((typeId) => this.getDefaultPharmacy({ departmentId, goodsInfo: { typeId, customTypeId } }));
  }
}

function isFor(rule: GoodsPharmacyConfigRuleList, query: DefaultPharmacyQuery): boolean {
  const { departmentId, goodsInfo, processInfo } = query;
  const { goodsTypes = [], departments = [], wardAreas = [], processInfos = [] } = rule;
  const isForAll = departments.length === 0 && wardAreas.length === 0;
  const isForDepartment = isForAll || departments.some(({ id }) => id === departmentId);
  const isForType = goodsTypes.some(
    ({ id, customTypes = [] }) =>
      Number(id) === goodsInfo?.typeId &&
      (customTypes.length === 0 || customTypes.some((custom) => custom.id === goodsInfo?.customTypeId)),
  );
  const isForProcessing = processInfos.some(
    ({ type, subType }) => type === processInfo?.type && (subType === undefined || subType === processInfo?.subType),
  );
  return isForDepartment && (goodsTypes.length === 0 || isForType) && (processInfos.length === 0 || isForProcessing);
}

/**
 * How specific a rule is. The default rule is the least specific; processing counts more than a department, and a
 * department more than a type of goods.
 */
function precision({ innerFlag, goodsTypes, departments, processInfos }: GoodsPharmacyConfigRuleList): number {
  if (innerFlag === 1) return 0;
  return 1 + (goodsTypes?.length ? 1 : 0) + (departments?.length ? 2 : 0) + (processInfos?.length ? 4 : 0);
}

/** Whether goods that are out of stock can be ordered and sold. */
export const sellsWithoutStock = (config: InventoryClinicConfig | undefined): boolean =>
  config?.stockGoodsConfig?.disableNoStockGoods !== 1;
