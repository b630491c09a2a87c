import { keptForClinic } from "@/base-business/clinic-cache";
import { session } from "@/base-business/session";
import { JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { clinicScopeMemoryCache } from "@/common-base-module/memory-cache";
import { GoodsInventoryInfo } from "@/data/goods/goods-inventory-info";
import { InventoryGoodsAdjustInfo } from "@/data/goods/price-adjustment";
import type { CreateGoodsScene } from "@/data/goods/stock-codes";
import { SupplierItem } from "@/data/goods/supplier";
import { TraceCodeCollectRsp, type TraceCodeReq } from "@/data/goods/trace-code-records";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { GoodsInfo } from "./goods-info";
import { GoodsMultiPriceView } from "./goods-records";
import { GoodsSearchAgent } from "./goods-search-agent";
import { type GoodsSubType, type GoodsType, GoodsTypeId, type PharmacyType } from "./goods-types";
import { mergedGoods } from "./merged-goods";
import { GetClinicListByPharmacyTypeRsp, GetPharmacyListRsp } from "./pharmacy";
import { GoodsPurchaseInfo } from "./purchase-info";

/** A type of goods with the sub-types that the clinic has defined. */
export interface GoodsTypesItem {
  id: GoodsTypeId;
  name: string;
  customTypes?: { id: string; name: string }[];
  goodsType?: GoodsType;
  goodsSubType?: GoodsSubType;
  goodsCMSpec?: string;
  /** how many goods of the type are in stock; only set by `getGoodsClassificationWithStock` */
  count?: number;
}

/** The category under which a price is listed on bills. */
export interface GoodsFeeTypeListItem {
  feeTypeId: string;
  name: string;
  /** where it may be used, as a sum: 1 goods, 2 fee items, 4 registration fee, 8 processing and delivery */
  scopeId: number;
  scopeName: string;
  disable: number;
  innerFlag: boolean;
  sort: number;
}

export interface OnlineTreatmentUnits {
  rows?: { id: string; name: string }[];
}

/** Looks up herbs or medicines of which only the name is known. Each answer has the key of its line. */
export interface FindMedicinesByNameReq {
  /** `cMSpec`: the wanted form of a herb; `goodsId`: the preferred goods if several have the name */
  list: { keyId?: string; medicineCadn?: string; cMSpec?: string; goodsId?: string }[];
  typeId?: GoodsTypeId;
  pharmacyNo?: number;
}

export class PostGoodsFindMedicinesByNameInfoOptionsListItem {
  medicineCadn?: string;
  /** 0: the clinic has no goods with this name */
  resultType?: number;
  keyId?: string;
  @JsonProperty({ type: GoodsInfo })
  goods?: GoodsInfo;
}

export class PostGoodsFindMedicinesByNameInfoOptionsRsp {
  @JsonProperty({ type: Array, clazz: PostGoodsFindMedicinesByNameInfoOptionsListItem })
  list?: PostGoodsFindMedicinesByNameInfoOptionsListItem[];
}

export interface SurgeryFormQuery {
  id: string;
  withStock?: number;
  feeComposeType?: number;
  sceneType?: number;
  departmentId?: string;
}

export interface GoodsTypeMemberPriceReq {
  memberTypeId?: string;
  goodsType?: GoodsType;
  goodsSubType?: GoodsSubType;
  goodsCMSpec?: string;
  customTypeId?: string;
}

const CLASSIFICATION = "goodsClassification";
const CLASSIFICATION_WITH_STOCK = "goodsClassificationWithStock";

/** The requests about goods that several areas use. */
export class GoodsAgent extends GoodsSearchAgent {
  static createGoods(goods: GoodsInfo, createGoodsScene: CreateGoodsScene): Promise<GoodsInfo | undefined> {
    return KIVApiNetwork.post("goods/", { body: { ...goodsBody(goods), createGoodsScene }, clazz: GoodsInfo });
  }

  /**
   * Saves an edited goods. The service replaces the whole record, so with `opened`, the record before editing, changes
   * that colleagues have made meanwhile are kept.
   */
  static async updateGoodsInfo(edited: GoodsInfo, opened?: GoodsInfo): Promise<GoodsInfo | undefined> {
    const stored = opened && (await GoodsAgent.getGoodsInfo(opened.id!));
    const goods = stored ? mergedGoods(stored, edited, opened) : edited;
    goods.manufacturerFull ??= goods.manufacturer;
    return KIVApiNetwork.put(`goods/${goods.id}`, { body: goodsBody(goods), clazz: GoodsInfo });
  }

  static getGoodsInfo(id: string, params?: Record<string, unknown>): Promise<GoodsInventoryInfo | undefined> {
    const withMemberTypeInfo = session.clinic?.isDrumelo ? 1 : undefined;
    return KIVApiNetwork.get(`goods/${id}`, {
      queryParameters: { withShebaoCode: 1, withMemberTypeInfo, ...params },
      clearUndefined: true,
      clazz: GoodsInventoryInfo,
    });
  }

  static querySurgeryApplicationForm(query: SurgeryFormQuery): Promise<GoodsInfo | undefined> {
    const { id, withStock = 1, feeComposeType, sceneType = 1, departmentId } = query;
    const queryParameters = { withStock, feeComposeType, sceneType, departmentId };
    return KIVApiNetwork.get(`goods/${id}`, { queryParameters, clearUndefined: true, clazz: GoodsInfo });
  }

  /** The highest purchase price of a package, and the clinic that paid it; both missing without stock. */
  static getGoodsInfoMaxCost(id: string): Promise<{ packageCostPrice?: number; clinicName?: string }> {
    return KIVApiNetwork.get(`goods/${id}/stocks/maxcost`);
  }

  /** Answers an empty record if the figures can't be loaded, since pages can do without them. */
  static getGoodsInfoPurchaseInfo(
    id: string,
    clinicId?: string,
    pharmacyNo?: number,
  ): Promise<GoodsPurchaseInfo | undefined> {
    return KIVApiNetwork.get<GoodsPurchaseInfo | undefined>(`goods/${id}/purchase-warn-info`, {
      queryParameters: { clinicId, pharmacyNo },
      clearUndefined: true,
      clazz: GoodsPurchaseInfo,
    }).catch(() => new GoodsPurchaseInfo());
  }

  static async getSupplierList(clinicId: string): Promise<SupplierItem[]> {
    const queryParameters = { clinicId, keyword: "", offset: "", limit: "", status: "" };
    const found = await KIVApiNetwork.get<{ rows?: object[] } | undefined>("goods/supplier/search", {
      queryParameters,
    });
    return (found?.rows ?? []).map((supplier) => JsonMapper.deserialize(SupplierItem, supplier));
  }

  static getGoodsClassification(useCache = true): Promise<GoodsTypesItem[]> {
    return classification(CLASSIFICATION, "goods/sys/types", useCache);
  }

  static getGoodsClassificationWithStock(useCache = true): Promise<GoodsTypesItem[]> {
    return classification(CLASSIFICATION_WITH_STOCK, "goods/sys/types/with-stock", useCache);
  }

  /** Sets the name by which drugstores call herbal pieces. Changes the list itself. */
  static updateGoodsClassificationNames(types: GoodsTypesItem[]): GoodsTypesItem[] {
    if (session.clinic?.isDrumelo) {
      for (const type of types) if (type.id === GoodsTypeId.medicineChinesePiece) type.name = "配方饮片";
    }
    return types;
  }

  /**
   * The names of the chosen types, such as "西药，中成药，针灸等5种类型". Undefined if none is found, also when the classification
   * hasn't been loaded.
   */
  static transGoodsClassifyName(chosen: { typeId?: string[]; customTypeId?: string[] }): string | undefined {
    const types: GoodsTypesItem[] =
      clinicScopeMemoryCache.get(CLASSIFICATION) ?? clinicScopeMemoryCache.get(CLASSIFICATION_WITH_STOCK) ?? [];
    const isChosen = (ids: string[] = [], { id }: { id: string | number }) => ids.map(String).includes(String(id));
    const names = types.flatMap((type) => [
      ...(isChosen(chosen.typeId, type) ? [type.name] : []),
      ...(type.customTypes ?? []).filter((custom) => isChosen(chosen.customTypeId, custom)).map(({ name }) => name),
    ]);
    if (names.length > 3) return `${names.slice(0, 3).join("，")}等${names.length}种类型`;
    return names.filter(Boolean).join("，") || undefined;
  }

  /** The units in which treatments are counted; undefined if they can't be loaded. */
  static getGoodsCustomUnit(useCache = true): Promise<OnlineTreatmentUnits | undefined> {
    return keptForClinic("treatmentUnits", useCache, () =>
      KIVApiNetwork.get<OnlineTreatmentUnits | undefined>("goods/custom-unit/3"),
    ).catchIgnore();
  }

  static getPharmacyList(): Promise<GetPharmacyListRsp | undefined> {
    return KIVApiNetwork.get("goods/pharmacy", { clazz: GetPharmacyListRsp });
  }

  /** The chain's clinics that have a pharmacy of this type. */
  static getClinicListByPharmacyType(query: {
    pharmacyType?: PharmacyType;
  }): Promise<GetClinicListByPharmacyTypeRsp | undefined> {
    return KIVApiNetwork.get("goods/pharmacy/find-clinics-by-pharmacy-type", {
      queryParameters: query,
      clearUndefined: true,
      clazz: GetClinicListByPharmacyTypeRsp,
    });
  }

  /** The clinic's examinations and treatments. */
  static async getClinicExamTreatList(clinicId: string): Promise<GoodsInfo[]> {
    const rsp = await KIVApiNetwork.get("goods/query/exam-treat", {
      queryParameters: { clinicId },
      clazz: GetClinicExamTreatListRsp,
    });
    return rsp?.rows ?? [];
  }

  static async getGoodsFeeTypeList(query: { scopeId?: number } = {}): Promise<GoodsFeeTypeListItem[]> {
    const found = await KIVApiNetwork.get<{ rows?: GoodsFeeTypeListItem[] } | undefined>("goods/fee-types", {
      queryParameters: query,
      clearUndefined: true,
    });
    return found?.rows ?? [];
  }

  static postGoodsBizExtensionsInfo(request: { goodsIds?: string[] }): Promise<any> {
    return KIVApiNetwork.post("goods/biz-extensions", { body: request });
  }

  static postGoodsFindMedicinesByNameInfo(
    request: FindMedicinesByNameReq,
  ): Promise<PostGoodsFindMedicinesByNameInfoOptionsRsp | undefined> {
    return KIVApiNetwork.post("goods/find-medicines-by-name", {
      body: request,
      clazz: PostGoodsFindMedicinesByNameInfoOptionsRsp,
    });
  }

  /** The prices that members of certain levels pay for goods. */
  static async calculateGoodsMemberPrice(
    list: { goodsId?: string; memberTypeId?: string }[],
  ): Promise<GoodsMultiPriceView[]> {
    const rsp = await postForList("goods/calculate-goods-member-price", { list });
    return rsp.map((price) => JsonMapper.deserialize(GoodsMultiPriceView, price));
  }

  /** The discount for members of a level on a type of goods. */
  static calculateGoodsTypeMemberPrice(
    request: GoodsTypeMemberPriceReq,
  ): Promise<{ discountValue?: number } | undefined> {
    return KIVApiNetwork.post("goods/calculate-goods-type-member-price", { body: request });
  }

  static fetchPriceItemInfo(orderItemId: string): Promise<InventoryGoodsAdjustInfo | undefined> {
    return KIVApiNetwork.get(`goods/prices/tips-items/${orderItemId}`, { clazz: InventoryGoodsAdjustInfo });
  }

  /** How many trace codes must be collected for each line. */
  static async getCollectCodeCountList(request: TraceCodeReq): Promise<TraceCodeCollectRsp[]> {
    const rsp = await postForList("goods/calculate/traceable-code-count", request);
    return rsp.map((line) => JsonMapper.deserialize(TraceCodeCollectRsp, line));
  }
}

class GetClinicExamTreatListRsp {
  @JsonProperty({ type: Array, clazz: GoodsInfo })
  rows?: GoodsInfo[];
}

/** The body for saving a goods: sends the two dates of the approval number as days without a time. */
function goodsBody(goods: GoodsInfo): object {
  const { medicineNmpnStartExpiryDate: start, medicineNmpnEndExpiryDate: end, ...others } = goods;
  return {
    medicineNmpnStartExpiryDate: start?.format("yyyy-MM-dd"),
    medicineNmpnEndExpiryDate: end?.format("yyyy-MM-dd"),
    ...others,
  };
}

async function classification(key: string, path: string, useCache: boolean): Promise<GoodsTypesItem[]> {
  const types = await keptForClinic(key, useCache, async () => {
    const queryParameters = { needCustomType: 1 };
    const options = { queryParameters };
    const { list = [] } = await KIVApiNetwork.get<{ list?: GoodsTypesItem[] }>(path, options);
    // don't cache an empty list, so that the next call asks again
    return list.length > 0 ? GoodsAgent.updateGoodsClassificationNames(list) : undefined;
  });
  return types ?? [];
}

async function postForList(path: string, body: object): Promise<any[]> {
  const rsp = await KIVApiNetwork.post<{ list?: any[] } | undefined>(path, { body });
  return rsp?.list ?? [];
}
