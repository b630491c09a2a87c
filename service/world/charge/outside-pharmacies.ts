import { ChineseGoodType, GoodsType, PharmacyType } from "../../../src/data/goods/goods-types";
import { MedicineScopeId, UsageScopeId } from "../../../src/data/medicine/air-pharmacy-codes";
import type { Json } from "../../http";
import { product } from "../../money";
import type { Catalogue, Goods, Quantity } from "../goods/goods";

// Pharmacies outside the clinics. They offer the chains' herbs at their own prices, prepare them and send them to
// patients.

/** The state in which the medicine is delivered, and the cost of preparing one dose. */
interface MedicineState {
  id: MedicineScopeId;
  name: string;
  fee: number;
}

/** A product that can be made from the herbs. */
interface UsageScope {
  id: MedicineScopeId | UsageScopeId;
  name: string;
  states: MedicineState[];
  goodsType: "中药饮片" | "中药颗粒";
  /** the share of the herbs' weight that is left */
  finishedRate?: number;
  /** the smallest quantity that is processed, in grams */
  minimum?: number;
  usageLevels: string[];
}

export interface OutsidePharmacy {
  id: string;
  name: string;
  type: PharmacyType.air | PharmacyType.virtual;
  scopeIds: UsageScope["id"][];
  /** multiplies the clinic's price */
  priceFactor: number;
  tags: string[];
}

const { jianYao, zhiGao, chineseMedicineGranule } = MedicineScopeId;
const { daFen, zhiWan } = UsageScopeId;

export const usageScopes: UsageScope[] = [
  {
    id: jianYao,
    name: "煎药",
    goodsType: "中药饮片",
    states: [
      { id: MedicineScopeId.daiJian, name: "代煎", fee: 3 },
      { id: MedicineScopeId.zhiJian, name: "自煎", fee: 0 },
    ],
    usageLevels: ["每次150ml", "每次200ml"],
  },
  {
    id: chineseMedicineGranule,
    name: "颗粒",
    goodsType: "中药颗粒",
    states: [{ id: MedicineScopeId.keLi, name: "颗粒", fee: 0 }],
    usageLevels: ["每次1袋"],
  },
  {
    id: zhiGao,
    name: "制膏",
    goodsType: "中药饮片",
    states: [
      { id: MedicineScopeId.pingZhuang, name: "瓶装", fee: 20 },
      { id: MedicineScopeId.daiZhuang, name: "袋装", fee: 24 },
    ],
    finishedRate: 0.6,
    minimum: 500,
    usageLevels: ["每次15g", "每次20g"],
  },
  {
    id: daFen,
    name: "打粉",
    goodsType: "中药饮片",
    states: [
      { id: MedicineScopeId.puTongDaFen, name: "普通打粉", fee: 2 },
      { id: MedicineScopeId.jingPinDaFen, name: "精品打粉", fee: 5 },
    ],
    finishedRate: 0.95,
    usageLevels: ["每次3g", "每次6g"],
  },
  {
    id: zhiWan,
    name: "制丸",
    goodsType: "中药饮片",
    states: [
      { id: MedicineScopeId.shuiWan, name: "水丸", fee: 8 },
      { id: MedicineScopeId.daMiWan, name: "大蜜丸", fee: 12 },
    ],
    finishedRate: 0.85,
    minimum: 300,
    usageLevels: ["每次6g", "每次9g"],
  },
];

const pharmacies: OutsidePharmacy[] = [
  {
    id: "pharmacy-yunling",
    name: "云岭中药",
    type: PharmacyType.air,
    scopeIds: [jianYao, zhiGao, daFen, zhiWan],
    priceFactor: 1.1,
    tags: ["48小时发货"],
  },
  {
    id: "pharmacy-nanpu",
    name: "南浦药房",
    type: PharmacyType.air,
    scopeIds: [jianYao, chineseMedicineGranule],
    priceFactor: 1.2,
    tags: ["当日发货"],
  },
  {
    id: "pharmacy-city",
    name: "同城代煎中心",
    type: PharmacyType.virtual,
    scopeIds: [jianYao],
    priceFactor: 1,
    tags: ["同城配送"],
  },
];

export const pharmaciesOf = (type: OutsidePharmacy["type"]) => pharmacies.filter((pharmacy) => pharmacy.type === type);

/** The outside pharmacy that prepares a form; undefined if the clinic does it itself. */
export const pharmacyOf = ({ vendorId, pharmacyType = PharmacyType.air }: Json): OutsidePharmacy | undefined =>
  pharmacies.find(({ id, type }) => id === vendorId && type === pharmacyType);

/** The product and state of a form. If they are unknown, the first ones are used. */
export function preparationOf({ usageScopeId, medicineStateScopeId }: Json): {
  scope: UsageScope;
  state: MedicineState;
} {
  const scope = usageScopes.find(({ id }) => id === usageScopeId) ?? usageScopes[0]!;
  return { scope, state: scope.states.find(({ id }) => id === medicineStateScopeId) ?? scope.states[0]! };
}

/** Whether the product can be made from a type of goods; undefined means any type. */
export const isMadeOf = ({ goodsType }: UsageScope, goodsTypeId: number | undefined): boolean =>
  !goodsTypeId || (goodsType === "中药颗粒") === (goodsTypeId === ChineseGoodType.chineseGranule);

/** The price of a goods at the pharmacy that prepares the form. */
export function priceIn(catalogue: Catalogue, clinicId: string, form: Json, goods: Goods, quantity: Quantity): number {
  const { unitPrice } = catalogue.priceOf(clinicId, goods, quantity);
  const pharmacy = pharmacyOf(form);
  return pharmacy ? product(unitPrice, pharmacy.priceFactor) : unitPrice;
}

/** Whether a line is what the preparation or the delivery of a form costs. */
export const isFee = ({ productType }: Json): boolean =>
  productType === GoodsType.decoctionFee || productType === GoodsType.deliveryFee;

export const preparationFee = (form: Json, doseCount: number): number =>
  pharmacyOf(form) ? product(preparationOf(form).state.fee, doseCount) : 0;
