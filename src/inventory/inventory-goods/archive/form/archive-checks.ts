/*
 * Finds what keeps a goods from being saved, without changing the state. Each helper looks at one
 * group of rows and gives faults or falsy values, and `faultsOf` joins them and drops the falsy
 * ones. The form finds the row to mark by the title in the fault, so a title changed here must be
 * changed there too.
 */
import { JsonMapper } from "@/common-base-module/json-mapper";
import { isPricedByMarkup } from "../../price/goods-price-utils";
import { SalePriceRules } from "../../price/sale-price-rules";
import { isArticle, isForSale, SpecType } from "./archive-rules";
import type { ArchiveState } from "./archive-state";

/** A reason why the goods can't be saved, and the title of the row to correct. */
export interface Fault {
  row: string;
  message: string;
}

type Finding = Fault | false | undefined;

/**
 * Gives false for a sound value, so checks can be chained with ||: the second runs only if the
 * first found nothing, and the row gets one message.
 */
const unless = (isSound: unknown, row: string, message: string): Finding => !isSound && { row, message };

/** All faults, in the order of the rows. */
export function faultsOf(state: ArchiveState): Fault[] {
  return [nameFault(state), ...specFaults(state), priceFault(state), ...taxFaults(state)].filter((fault) => !!fault);
}

function nameFault({ goodsInfo: goods, createGoodsTypeSettingItemTitleStr: titles }: ArchiveState): Finding {
  // A name made only of spaces counts as missing.
  const [name, row] = isArticle(goods) ? [goods.name, titles.NameTitle] : [goods.medicineCadn, "通用名"];
  return unless(name?.trim(), row, `请填写${row}`);
}

function specFaults({ goodsInfo: goods }: ArchiveState): Finding[] {
  const { pieceNum, pieceUnit, packageUnit, medicineDosageNum, componentContentNum } = goods;
  if (goods.isChineseMedicine) return [unless(pieceUnit, "计价单位", "请选择计价单位")];
  const isByVolume = goods.specType === SpecType.volume;
  const [count, unit] = isArticle(goods) ? ["包装数量", "最小单位"] : ["制剂数量", "制剂单位"];
  // With 12 pieces both units are needed and must differ. With 1 piece that isn't sold singly, the
  // smaller unit may be missing or equal to the package unit. A count of 0 is treated as missing.
  return [
    unless(!medicineDosageNum || goods.medicineDosageUnit, isByVolume ? "容量" : "剂量", "请选择单位"),
    isByVolume && unless(!componentContentNum || goods.componentContentUnit, "成分含量", "请选择单位"),
    unless(pieceNum, count, `请填写${count}`) ||
      // a package with one piece needs no second unit, unless it is sold by the piece
      unless(pieceUnit || (pieceNum === 1 && !goods.dismounting), count, `请选择${unit}`),
    unless(packageUnit, "包装单位", "请选择包装单位") ||
      // otherwise packages and pieces couldn't be told apart by their unit
      unless(packageUnit !== pieceUnit || pieceNum === 1, "包装单位", `包装单位不能与${unit}相同`),
  ];
}

function priceFault(state: ArchiveState): Finding {
  const { goodsInfo: goods, maxCostInfo } = state;
  if (!isForSale(goods) || goods.isSell === 0 || !state.canEditPrice || !state.hasNewPrices) return undefined;
  if (isPricedByMarkup(goods)) return markupFault(state);
  // Dismounting is switched off on a copy, so the goods being edited stays as it is. This tests
  // the package price alone. Only if it passes are the full rules asked, so a failure then belongs
  // to the piece price.
  const inPackages = Object.assign(JsonMapper.copy(goods), { dismounting: 0 });
  const whole = new SalePriceRules(inPackages).validate(maxCostInfo);
  const { validate, message = "" } = whole.validate ? state.priceRules.validate() : whole;
  return unless(validate, whole.validate ? "拆零价" : "零售价", message);
}

export function markupFault(state: ArchiveState): Finding {
  const { typeId, priceMakeupPercent = 0 } = state.goodsInfo;
  // Both limits are allowed: with 10 to 30, a rate of 30 passes and 31 fails. An empty rate counts
  // as 0 and fails too. A type without a range gets 0 to 99999.
  const { min = 0, max = 99_999 } = state.medicineAdditionRateRange(typeId) ?? {};
  return unless(priceMakeupPercent >= min && priceMakeupPercent <= max, "加成率", `加成率应在${min}%至${max}%之间`);
}

function taxFaults({ goodsInfo: { inTaxRat = 0, outTaxRat = 0 } }: ArchiveState): Finding[] {
  const message = "税率不能超过100%";
  return [unless(inTaxRat <= 100, "进项税率", message), unless(outTaxRat <= 100, "销项税率", message)];
}
