/*
 * Decides whether a clinic may save a changed record of a goods, and throws a ServiceError if it
 * may not. The stored goods and the new record are both reduced to comparable terms, and only
 * terms that differ count as a price change. Such a change must then pass checks on the employee's
 * right, the state of the goods and pending adjustments, and for branches also a range around the
 * chain's price. Nothing is written here, and the comparison needs the goods as they were before
 * the change.
 */
import { MemberPriceDiscountType, SubClinicPricePriceMode } from "../../../src/data/goods/goods-codes";
import { GoodsTypeId } from "../../../src/data/goods/goods-types";
import { multiply } from "../../../src/data/goods/quantities";
import { ClinicNodeType } from "../../../src/user-center/clinic-codes";
import { type Json, ServiceError } from "../../http";
import type { Clinic } from "../people/people";
import type { World } from "../world";
import { Catalogue, type Goods, isHerb } from "./goods";
import { isPricedByMarkup, piecePriceOf } from "./goods-archive";
import { PriceAdjustments } from "./price-adjustments";

const highestPrice = 9_999_999;

/** Checks whether a clinic may change the prices of a goods. */
export class PriceChanges {
  /** what branches may set themselves */
  readonly subClinicPrice = {
    subSetPrice: 1,
    subSetPriceAllClinics: 1,
    minPricePercent: 80,
    maxPricePercent: 120,
    priceMode: SubClinicPricePriceMode.sellingPrice,
    priceModeMinMaxConfig: [{ typeId: GoodsTypeId.medicineWest, typeName: "西药", min: 0, max: 150 }],
  };

  constructor(private readonly world: World) {}

  /** Refuses changed prices if the clinic or the employee may not set them. Other changes are allowed. */
  requireAllowed(clinic: Clinic, hasPriceRight: boolean, known: Goods, record: Json): void {
    const changed = this.changedTerms(clinic, known, record);
    // Changes that leave the terms alone end here, so they pass even for a disabled goods or an
    // employee without the price right.
    if (changed.length === 0) return;
    if (!hasPriceRight) throw new ServiceError(403, "您没有修改价格的权限");
    if (known.v2DisableStatus) throw new ServiceError(400, "商品已停用，不能修改价格");
    if (known.gspModifyStatus) throw new ServiceError(400, "修改档案审批中，暂不能改价");
    if (this.world.store(PriceAdjustments).pendingFor(known.id))
      throw new ServiceError(400, "有未完成的调价单，暂不能改价");

    const isBranch = clinic.nodeType === ClinicNodeType.chainSub;
    if (isBranch && !this.subClinicPrice.subSetPrice) throw new ServiceError(403, "不支持门店自主定价");
    if (changed.includes("markup")) {
      // The markup is undefined for fixed prices, so a switch of the mode also appears as a markup
      // change. A branch may alter the percentage but not the mode.
      const hasNewMode = isPricedByMarkup(known) !== isPricedByMarkup(record);
      if (isBranch && hasNewMode) throw new ServiceError(403, "定价模式只能由总部修改");
      // The type is taken from the stored goods because it selects the permitted range, and the
      // record could carry a different one.
      this.requireMarkupInRange({ ...record, typeId: known.typeId });
    }
    if (record.isSell === 0 || isPricedByMarkup(record)) return;
    const terms = termsOf(known, record);
    // After a change of the pack size, the chain's old piece price is no longer comparable, so it
    // is derived again from the chain's package price. If a package cost 24 with 12 pieces and now
    // holds 24, the new piece price comes from piecePriceOf(24, 24).
    const chainPrices: Json = { ...known, piecePrice: repackedPiecePrice(known, known, record) ?? known.piecePrice };
    for (const member of ["packagePrice", "piecePrice"] as const) {
      const isSoldSo = member === "packagePrice" ? !isHerb(known) : isHerb(known) || terms.dismounting;
      const name = member === "piecePrice" && !isHerb(known) ? "拆零价" : "零售价";
      const price = terms[member];
      if (!isSoldSo) continue;
      // This also catches a price that was never entered, for instance when dismounting is
      // switched on without a piece price.
      if (price === undefined) throw new ServiceError(400, `请输入${name}`);
      if (!changed.includes(member) || clinic.nodeType === ClinicNodeType.chainAdmin) continue;
      if (price > highestPrice) throw new ServiceError(400, `${name}最多7位数`);
      if (isBranch) this.requireInBounds(name, price, chainPrices[member]);
    }
  }

  requireMarkupInRange(record: Json): void {
    if (!isPricedByMarkup(record)) return;
    const range = this.subClinicPrice.priceModeMinMaxConfig.find(({ typeId }) => typeId === Number(record.typeId));
    // Types without an entry of their own get the wide range; western medicine is limited to 0 to
    // 150 %.
    const { min, max } = range ?? { min: 0, max: 99_999 };
    const percent = Number(record.priceMakeupPercent ?? 0);
    // The negated form also refuses NaN, which would slip through a test for "too low or too
    // high".
    if (!(percent >= min && percent <= max)) throw new ServiceError(400, `加成率应在${min}%至${max}%之间`);
  }

  private requireInBounds(name: string, price: number, chainPrice: number | undefined): void {
    if (!chainPrice) return;
    // Both limits are themselves allowed: a chain price of 10 permits 8 to 12. Without a chain
    // price, or with one of 0, there is no range.
    const max = multiply(chainPrice, this.subClinicPrice.maxPricePercent, 0.01);
    const min = multiply(chainPrice, this.subClinicPrice.minPricePercent, 0.01);
    if (price > max) throw new ServiceError(400, `${name}不能高于最高售价 (￥${max})`);
    if (price < min) throw new ServiceError(400, `${name}不能低于最低售价 (￥${min})`);
  }

  private changedTerms({ clinicId }: Clinic, known: Goods, record: Json): string[] {
    // The clinic's own prices replace those of the chain, so a branch is compared with what it
    // charges now.
    const current = { ...known, ...this.world.store(Catalogue).pricesIn(clinicId, known) };
    const before: Json = termsOf(known, current);
    // A piece price that merely follows a new pack size isn't a price change. It must equal the
    // value derived from the clinic's current package price, otherwise it counts as set by hand.
    const followsPackage = repackedPiecePrice(known, current, record);
    return Object.entries(termsOf(known, record))
      .filter(([name, value]) => value !== before[name])
      .filter(([name, value]) => !(name === "piecePrice" && followsPackage !== undefined && value === followsPackage))
      .map(([name]) => name);
  }
}

/** The new price of a piece when the number of pieces in a package changes; undefined if it doesn't. */
function repackedPiecePrice(known: Goods, { packagePrice }: Json, record: Json): number | undefined {
  const pieceNum = Number(record.pieceNum) || 1;
  return pieceNum === known.pieceNum || packagePrice === undefined ? undefined : piecePriceOf(packagePrice, pieceNum);
}

/**
 * Everything that determines the price for buyers, in a form that can be compared. If the price depends on the cost,
 * the calculated prices are left out.
 */
function termsOf(known: Goods, record: Json) {
  // The terms are compared with !==, so each must be a primitive value; an array or object would
  // always look changed.
  const isFixed = !isPricedByMarkup(record);
  const dismounting = !!record.dismounting;
  const price = (member: string): number | undefined => (isFixed ? (record[member] ?? undefined) : undefined);
  // Entries without a discount are dropped and the rest sorted and joined below, so neither their
  // order nor an added NoDiscount entry counts as a change.
  const memberPrices = ((record.multiPriceList ?? []) as Json[])
    .filter(({ discountType }) => discountType !== MemberPriceDiscountType.NoDiscount)
    .map(({ memberTypeId, discountType, discountValue }) => [memberTypeId, discountType, discountValue].join());
  return {
    isSell: record.isSell !== 0,
    dismounting,
    markup: isFixed ? undefined : Number(record.priceMakeupPercent ?? 0),
    packagePrice: isHerb(known) ? undefined : price("packagePrice"),
    piecePrice: isHerb(known) || dismounting ? price("piecePrice") : undefined,
    memberPrices: memberPrices.sort().join(" "),
  };
}
