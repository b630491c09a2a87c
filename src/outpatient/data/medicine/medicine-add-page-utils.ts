import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { GoodsInfo } from "@/data/goods/goods-info";
import { PharmacyType } from "@/data/goods/goods-types";
import { add, multiply } from "@/data/goods/quantities";
import {
  PrescriptionChineseForm,
  type PrescriptionFormItem,
  type PrescriptionWesternForm,
} from "../prescription/prescription-forms";
import { amountOfCourse, frequencyOf } from "./medicine-amount";

/** What a line costs at its goods' price, which no bargaining has touched. */
function listPrice({ unit, unitCount, fractionPrice, goodsInfo }: PrescriptionFormItem): number {
  return add(multiply(unitCount, goodsInfo?.unitPriceWithUnit(unit)), fractionPrice);
}

const isCounted = ({ unit, unitCount }: PrescriptionFormItem): boolean => unit != null && unitCount != null;

export class MedicineAddPageUtils {
  /** Makes a line's amount last for its course. It stays as it is while the course is open. */
  static computeMedicineUnitCount(item: PrescriptionFormItem): void {
    const { goodsInfo, usage, dosageUnit, days, unit } = item;
    if (!goodsInfo) return;
    const course = { usage, dosage: Number(item.dosage), dosageUnit, freq: frequencyOf(item.freq), days, unit };
    item.unitCount = amountOfCourse(goodsInfo, course) ?? item.unitCount;
  }

  /** The price of a line that is about to be bargained. */
  static computeMedicineSingleTotalPrice(item: PrescriptionFormItem): number {
    return isCounted(item) && !item.isSelfProvided ? listPrice(item) : 0;
  }

  /** The price of a form that is about to be bargained, with what is bargained on its lines. */
  static computeFormSingleTotalPrice(form: PrescriptionWesternForm): number {
    const doseCount = form instanceof PrescriptionChineseForm ? form.doseCount : 1;
    if (!doseCount) return 0;
    const counted = (form.prescriptionFormItems ?? []).filter(isCounted);
    // totals are for all doses, the goods' prices for one
    const priceOf = (item: PrescriptionFormItem) =>
      item.expectedTotalPrice ?? item.totalPrice ?? multiply(listPrice(item), doseCount);
    return add(...counted.map(priceOf));
  }

  /**
   * Moves a form's lines to the pharmacy that was chosen for it, with their stock there. An air pharmacy tells nobody its
   * stock.
   */
  static async computeFormGoodsItemStockInfoWithPharmacy(form: PrescriptionWesternForm): Promise<void> {
    const { pharmacyNo, pharmacyType, prescriptionFormItems: items = [] } = form;
    const goodsIds = items.flatMap(({ goodsInfo }) => goodsInfo?.id ?? []);
    if (pharmacyType === PharmacyType.air || goodsIds.length === 0) return;
    const found = await GoodsAgent.searchGoodsByIds({ goodsIds, pharmacyNo, pharmacyType });
    for (const item of items) {
      const goods = found.find(({ id }) => id === item.goodsInfo?.id);
      if (!goods) continue;
      const { stockPackageCount = 0, stockPieceCount = 0 } = goods;
      const productInfo = Object.assign(JsonMapper.deserialize(GoodsInfo, goods), { keyId: item.goodsInfo?.keyId });
      Object.assign(item, { productInfo, pharmacyNo, pharmacyType, stockPackageCount, stockPieceCount });
    }
  }
}
