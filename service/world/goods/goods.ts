import {
  GoodsSubType,
  GoodsType,
  type GoodsTypeId,
  goodsTypeIds,
  stockedTypes,
} from "../../../src/data/goods/goods-types";
import { multiply, splitPieces, toPieces } from "../../../src/data/goods/quantities";
import { ClinicNodeType } from "../../../src/user-center/clinic-codes";
import type { Json } from "../../http";
import { newId } from "../../ids";
import { product } from "../../money";
import { matches, type Searchable, withPinyin } from "../../pinyin";
import { exampleClinics } from "../people/example-people";
import { type Clinic, People } from "../people/people";
import type { World } from "../world";
import {
  type ExampleGoods,
  exampleBranchPrices,
  exampleCustomTypes,
  exampleGoods,
  goodsId,
  goodsIdIn,
} from "./example-goods";
import { derivedMembers, isPricedByMarkup, markupPrices, piecePriceOf } from "./goods-archive";

/** A goods of a chain. It keeps all members that the client has sent. */
export interface Goods extends Json {
  id: string;
  chainId: string;
  typeId: GoodsTypeId;
  type: GoodsType;
  subType?: GoodsSubType;
  cMSpec?: string;
  pieceNum: number;
}

export interface Prices {
  packagePrice?: number;
  piecePrice?: number;
  /** in percent of the cost, for goods that are priced so */
  priceMakeupPercent?: number;
}

export interface Quantity {
  /** the unit of the package or of the piece; undefined means the package */
  unit?: string | undefined;
  unitCount: number;
  /** for herbal prescriptions */
  doseCount?: number | undefined;
}

export interface GoodsCriteria {
  /** part of a name, its pinyin or initials, or a whole bar code */
  keyword?: string | undefined;
  types?: number[] | undefined;
  subTypes?: number[] | undefined;
  typeIds?: number[] | undefined;
  customTypeIds?: string[] | undefined;
  cMSpec?: string | undefined;
}

export const nameOf = ({ medicineCadn, name }: Json): string => medicineCadn || name || "";

/** Herbs are counted in grams and have no packages. */
export const isHerb = ({ subType }: Goods) => subType === GoodsSubType.medicineChinese;

/** Whether this type of goods is kept in stock. */
export const isStocked = ({ type }: Pick<Goods, "type">) => stockedTypes.includes(type);

/** What a piece was called before. Bills and orders keep the unit with which they were written. */
const formerPieceUnits = new WeakMap<Goods, string[]>();

const pieceUnitsOf = (goods: Goods): string[] => [goods.pieceUnit ?? [], formerPieceUnits.get(goods) ?? []].flat();

export const isCountedInPieces = (goods: Goods, unit: string | undefined) =>
  isHerb(goods) || (!!unit && unit !== goods.packageUnit && pieceUnitsOf(goods).includes(unit));

/** Converts a quantity to pieces, in which the stock is counted. */
export const piecesOf = (goods: Goods, { unit, unitCount, doseCount }: Quantity): number =>
  multiply(unitCount, doseCount ?? 1, isCountedInPieces(goods, unit) ? 1 : goods.pieceNum);

/** Converts packages and pieces to pieces. */
export const piecesIn = (goods: Goods, { packageCount, pieceCount }: Json): number =>
  toPieces(packageCount, pieceCount, goods.pieceNum);

/** The same with the pieces that were counted one by one, for what may be kept until a package's size is corrected. */
export const quantityOf = (goods: Goods, quantity: Quantity) => {
  const pieces = piecesOf(goods, quantity);
  return { pieces, loose: isCountedInPieces(goods, quantity.unit) ? pieces : 0 };
};

/** Converts pieces to packages and pieces, as the client expects them. */
export const countsOf = (goods: Goods, pieces: number) =>
  isHerb(goods) ? { packageCount: 0, pieceCount: pieces } : splitPieces(pieces, goods.pieceNum);

/** The goods of all chains and their prices in each clinic. */
export class Catalogue {
  readonly customTypes = exampleCustomTypes;
  private readonly goods = new Map<string, Goods>();
  private readonly names = new WeakMap<Goods, Searchable[]>();
  /** by goods id, then by clinic id */
  private readonly branchPrices = new Map<string, Map<string, Prices>>();

  constructor(world: World) {
    const examples = Object.entries<ExampleGoods>(exampleGoods).map(([key, example], index) => {
      return { key, example, number: index + 1, chain: example.clinic && exampleClinics[example.clinic].chainId };
    });
    for (const chainId of new Set(world.store(People).clinics.map((clinic) => clinic.chainId))) {
      // goods that only this clinic has come first
      const own = examples.filter(({ chain }) => chain === chainId);
      for (const { key, example, number } of [...own, ...examples.filter(({ chain }) => !chain)]) {
        const goods = exampleRecord(chainId, key, example, number);
        if (chainId !== exampleClinics.drugstore.chainId || isStocked(goods)) this.goods.set(goods.id, goods);
      }
    }
    for (const { clinic, goods, ...prices } of exampleBranchPrices) {
      this.branchPricesOf(goodsId(goods, clinic)).set(exampleClinics[clinic].clinicId, prices);
    }
  }

  /** of all chains */
  get all(): Iterable<Goods> {
    return this.goods.values();
  }

  find(id: string): Goods | undefined {
    return this.goods.get(id);
  }

  /** Finds goods. Names that begin with the keyword come first. */
  search(chainId: string, criteria: GoodsCriteria): Goods[] {
    const { types, subTypes, typeIds, customTypeIds, cMSpec } = criteria;
    const keyword = criteria.keyword?.trim().toLowerCase() ?? "";
    const isNamedSo = (goods: Goods) => this.namesOf(goods).some((name) => matches(keyword, name));
    const begins = (goods: Goods) =>
      this.namesOf(goods).some((name) => Object.values(name).some((text) => text.toLowerCase().startsWith(keyword)));
    const goods = [...this.goods.values()].filter(
      (goods) =>
        goods.chainId === chainId &&
        allows(types, goods.type) &&
        allows(subTypes, goods.subType) &&
        (!typeIds?.length || typeIds.some((id) => isOfType(goods, id))) &&
        allows(customTypeIds, goods.customTypeId) &&
        (!cMSpec || goods.cMSpec === cMSpec) &&
        (!keyword || goods.barCode === keyword || isNamedSo(goods)),
    );
    return keyword ? goods.sort((a, b) => Number(begins(b)) - Number(begins(a))) : goods;
  }

  /** Saves a new or changed goods. Members that the client no longer sends are removed. */
  save(clinic: Clinic, record: Json, id: string = newId()): Goods {
    const known = this.goods.get(id);
    const goods: Goods = {
      ...Object.fromEntries(Object.entries(record).filter(([name]) => !name.startsWith("_") && name !== "force")),
      ...kindOf(record),
      id,
      chainId: clinic.chainId,
      pieceNum: Number(record.pieceNum) || 1,
      status: 1,
    };
    Object.assign(goods, derivedMembers(goods, known));
    goods.shortId ||= known?.shortId ?? shortId(this.goods.size + 1);
    if (known) {
      this.sharePrices(clinic, known, goods);
      formerPieceUnits.set(goods, pieceUnitsOf(known));
    }
    this.goods.set(goods.id, goods);
    return goods;
  }

  pricesIn(clinicId: string, goods: Goods): Prices {
    const { packagePrice, piecePrice, priceMakeupPercent } = this.branchPrices.get(goods.id)?.get(clinicId) ?? goods;
    return { packagePrice, piecePrice, ...(priceMakeupPercent !== undefined && { priceMakeupPercent }) };
  }

  /** Calculates the prices that depend on the cost. Branches may have a markup of their own. */
  followCost(goods: Goods, packageCostPrice: number): void {
    Object.assign(goods, markupPrices(goods, packageCostPrice));
    for (const prices of this.branchPricesOf(goods.id).values())
      Object.assign(prices, markupPrices({ ...goods, ...prices }, packageCostPrice));
  }

  /** The price of a quantity in a clinic. Only the total is rounded. */
  priceOf(clinicId: string, goods: Goods, quantity: Quantity): { unitPrice: number; totalPrice: number } {
    const { packagePrice = 0, piecePrice } = this.pricesIn(clinicId, goods);
    const unitPrice = isCountedInPieces(goods, quantity.unit) ? (piecePrice ?? packagePrice) : packagePrice;
    return { unitPrice, totalPrice: product(unitPrice, quantity.unitCount, quantity.doseCount || 1) };
  }

  /**
   * Stores new prices. A branch only sets its own prices, and no tax rates. In the other clinics, the price of a piece
   * is adapted to that of the package.
   */
  private sharePrices({ clinicId, nodeType }: Clinic, known: Goods, goods: Goods): void {
    const ofBranches = this.branchPricesOf(goods.id);
    const follow = (prices: Prices) => {
      if (prices.packagePrice === undefined) return;
      // otherwise a piece would cost as much as a package
      if (goods.pieceNum !== known.pieceNum || (goods.dismounting && prices.piecePrice === undefined))
        prices.piecePrice = piecePriceOf(prices.packagePrice, goods.pieceNum);
    };
    for (const prices of ofBranches.values()) follow(prices);
    if (nodeType === ClinicNodeType.chainSub) {
      const { packagePrice, piecePrice, priceMakeupPercent } = goods;
      for (const member of chainMembers) goods[member] = known[member];
      if (isPricedByMarkup(goods)) {
        if (priceMakeupPercent === goods.priceMakeupPercent) ofBranches.delete(clinicId);
        else ofBranches.set(clinicId, { packagePrice, piecePrice, priceMakeupPercent });
        return;
      }
      follow(goods as Prices);
      const isOwnPrice = packagePrice !== goods.packagePrice || piecePrice !== goods.piecePrice;
      if (isOwnPrice && (packagePrice ?? piecePrice) != null) ofBranches.set(clinicId, { packagePrice, piecePrice });
      else ofBranches.delete(clinicId);
    }
    const isPricedAnew = goods.priceType !== known.priceType || goods.priceMakeupPercent !== known.priceMakeupPercent;
    if (isPricedAnew) ofBranches.clear();
  }

  private branchPricesOf(id: string): Map<string, Prices> {
    if (!this.branchPrices.has(id)) this.branchPrices.set(id, new Map());
    return this.branchPrices.get(id)!;
  }

  /** Calculated at the first search, because it takes time. */
  private namesOf(goods: Goods): Searchable[] {
    let names = this.names.get(goods);
    if (!names) {
      names = [goods.medicineCadn, goods.name].filter(Boolean).map((name) => withPinyin({ name }));
      this.names.set(goods, names);
    }
    return names;
  }
}

function exampleRecord(chainId: string, key: string, example: ExampleGoods, number: number): Goods {
  const { stock, cost, sold, contents, clinic, ...members } = example;
  const { packagePrice = 0, pieceNum = 1, dismounting, manufacturer } = members;
  return {
    shortId: shortId(number),
    barCode: barCode(number),
    status: 1,
    isSell: 1,
    dismounting: 0,
    v2DisableStatus: 0,
    manufacturerFull: manufacturer,
    ...(dismounting && { piecePrice: piecePriceOf(packagePrice, pieceNum) }),
    ...members,
    ...kindOf(members),
    id: goodsIdIn(chainId, key),
    chainId,
    pieceNum,
    children: contents?.map(({ goods, count }) => ({
      id: goodsIdIn(chainId, goods),
      composePackageCount: count,
      composeUseDismounting: 0,
    })),
  };
}

const shortId = (number: number) => `SP${String(number).padStart(4, "0")}`;

const chainMembers = ["packagePrice", "piecePrice", "priceMakeupPercent", "defaultInOutTax", "inTaxRat", "outTaxRat"];

const allows = <T>(wanted: T[] | undefined, value: T | undefined) =>
  !wanted?.length || (value !== undefined && wanted.includes(value));

/** Whether a goods has a type. Some type ids stand for all goods of a general type. */
function isOfType(goods: Goods, typeId: number): boolean {
  const entry = goodsTypeIds.find(({ id }) => id === typeId);
  return goods.typeId === typeId || (entry?.subType === 0 && entry.type === goods.type);
}

/** Completes the type of a goods: records may contain either `typeId` or `type`, `subType` and `cMSpec`. */
export function kindOf(record: Json): Pick<Goods, "typeId" | "type" | "subType" | "cMSpec"> {
  const typeId = record.typeId ?? GoodsType.GoodsTypeAndSubType2TypeId(record);
  const entry = goodsTypeIds.find(({ id }) => id === Number(typeId));
  if (!entry) return { typeId, type: record.type, subType: record.subType, cMSpec: record.cMSpec };
  return { typeId: entry.id, type: entry.type, subType: entry.subType || undefined, cMSpec: entry.cMSpec };
}

/** A bar code for an example goods. Codes that begin with 20 are reserved for shops, so no real product has them. */
function barCode(index: number): string {
  const digits = `20${String(index).padStart(10, "0")}`;
  const sum = [...digits].reduce((total, digit, place) => total + Number(digit) * (place % 2 ? 3 : 1), 0);
  return digits + ((10 - (sum % 10)) % 10);
}
