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

/** The price of a line at the goods' normal price. */
function listPrice({ unit, unitCount, fractionPrice, goodsInfo }: PrescriptionFormItem): number {
  return add(multiply(unitCount, goodsInfo?.unitPriceWithUnit(unit)), fractionPrice);
}

const isCounted = ({ unit, unitCount }: PrescriptionFormItem): boolean => unit != null && unitCount != null;

export class MedicineAddPageUtils {
  /** Calculates how much of the medicine is needed for all days. Doesn't change the line if its usage is incomplete. */
  static computeMedicineUnitCount(item: PrescriptionFormItem): void {
    const { goodsInfo, usage, dosageUnit, days, unit } = item;
    if (!goodsInfo) return;
    const course = { usage, dosage: Number(item.dosage), dosageUnit, freq: frequencyOf(item.freq), days, unit };
    item.unitCount = amountOfCourse(goodsInfo, course) ?? item.unitCount;
  }

  /** The normal price of a line, as the starting point for a price change. */
  static computeMedicineSingleTotalPrice(item: PrescriptionFormItem): number {
    return isCounted(item) && !item.isSelfProvided ? listPrice(item) : 0;
  }

  /** The price of a form as the starting point for a price change; includes changed prices of its lines. */
  static computeFormSingleTotalPrice(form: PrescriptionWesternForm): number {
    const doseCount = form instanceof PrescriptionChineseForm ? form.doseCount : 1;
    if (!doseCount) return 0;
    const counted = (form.prescriptionFormItems ?? []).filter(isCounted);
    // `totalPrice` is for all doses, a price of the goods for one
    const priceOf = (item: PrescriptionFormItem) =>
      item.expectedTotalPrice ?? item.totalPrice ?? multiply(listPrice(item), doseCount);
    return add(...counted.map(priceOf));
  }

  /**
   * Changes the pharmacy of a form's lines to that of the form, and loads their stock there. The stock of outside
   * pharmacies is unknown.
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
