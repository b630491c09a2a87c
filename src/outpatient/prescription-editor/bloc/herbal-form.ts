import { bagsPerDose, totalBags } from "@/charge/data/process-rules";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { type BagCounts, bagsOfDose } from "@/outpatient/data/medicine/decoction-bags";
import type {
  ChinesePrescriptionProcessingInfoRsp,
  PrescriptionChineseForm,
  PrescriptionFormItem,
} from "@/outpatient/data/prescription/prescription-forms";
import { countHerb, countsAsHerb, weightAs } from "../../utils/herb-counts";
import { linesOfForm } from "../../utils/sheet-forms";
import { takeGoods } from "./editor-lines";

// What follows from one another in a herbal prescription.

const nameOf = (item: PrescriptionFormItem): string => item.displayName || item.goodsInfo?.displayName || "";

/** Nothing: the herbs are handed out as they are. */
export function takeProcess(form: PrescriptionChineseForm, process?: ChinesePrescriptionProcessingInfoRsp): void {
  const { isDecoction, usageType, usageSubType, contactMobile, processName, processRemark } = process ?? {};
  const { processBagUnitCount, totalProcessCount } = process ?? {};
  const kind = { isDecoction, usageType, usageSubType, contactMobile, processName, processRemark };
  Object.assign(form, { ...kind, processBagUnitCount, totalProcessCount });
}

export function countBags(form: PrescriptionChineseForm): void {
  const { processBagUnitCount, doseCount } = form;
  if (processBagUnitCount && doseCount) form.totalProcessCount = totalBags(processBagUnitCount, doseCount);
}

export type HerbalOrder = Pick<
  PrescriptionChineseForm,
  "doseCount" | "dailyDosage" | "freq" | "usageLevel" | "usageType" | "usageSubType" | keyof BagCounts
>;

/** What the fee for processing depends on. */
export const processOf = ({ usageType, usageSubType, totalProcessCount }: HerbalOrder): string =>
  [usageType, usageSubType, totalProcessCount].join();

/** Each take of a decoction is in a bag of its own. Counts that were typed along with the change stay as they are. */
export function computedTisanesSack(form: PrescriptionChineseForm, before: HerbalOrder): void {
  const isTyped =
    form.processBagUnitCount !== before.processBagUnitCount || form.totalProcessCount !== before.totalProcessCount;
  const bags = bagsOfDose(form);
  const followsUsage = !isTyped && !!form.processBagUnitCount && !!bags && bags !== bagsOfDose(before);
  if (followsUsage) form.processBagUnitCount = bags;
  const { processBagUnitCount, totalProcessCount, doseCount } = form;
  const isInStep = totalProcessCount && doseCount && bagsPerDose(totalProcessCount, doseCount) === processBagUnitCount;
  if (!isInStep) countBags(form);
}

/**
 * The herbs as another pharmacy supplies them. What the doctor wrote goes along: by name and, where the pharmacy has
 * another name for a herb, by its place.
 */
export function takeSupplied(form: PrescriptionChineseForm, supplied: readonly PrescriptionFormItem[]): void {
  const items = linesOfForm(form);
  // a herb that comes as two lines is not taken twice
  const written = new Set(items);
  const names = new Set(supplied.map(nameOf));
  form.prescriptionFormItems = supplied.map((line, index) => {
    const inPlace = items.slice(index, index + 1).filter((item) => !names.has(nameOf(item)));
    const candidates = [...written].filter((item) => item.keyId === line.keyId || nameOf(item) === nameOf(line));
    const same = [...candidates, ...inPlace].find((item) => written.delete(item));
    if (!same) return JsonMapper.copy(line);
    takeGoods(same, line.productInfo);
    return same;
  });
}

/** Pieces in place of granules, or the reverse. Answers whether it is done. */
export async function _trans(form: PrescriptionChineseForm, type: ChineseMedicineSpecType): Promise<boolean> {
  const cMSpec = ChineseMedicineSpecType.fullNames()[type]!;
  const list = linesOfForm(form).map(({ keyId, displayName, manufacturer, pieceUnit, goodsInfo }) => ({
    ...{ keyId: keyId!, cMSpec, manufacturer, pieceUnit, extendSpec: goodsInfo?.extendSpec },
    medicineCadn: displayName || goodsInfo?.displayName || "",
  }));
  const { pharmacyNo } = form;
  const request = { list, ...(pharmacyNo !== undefined && { pharmacyNo }) };
  const answer = list.length > 0 ? await GoodsAgent.postGoodsFindMedicinesByNameInfo(request) : undefined;
  const found = new Map(answer?.list?.map(({ keyId, goods }) => [keyId, goods]));
  // amounts of granules mean herbs from here on
  recount(form, ChineseMedicineSpecType.chinesePiece);
  form.specification = cMSpec;
  for (const item of linesOfForm(form)) {
    // a herb that came meanwhile is what was asked for
    if (!found.has(item.keyId)) continue;
    takeGoods(item, found.get(item.keyId));
    item.cMSpec = cMSpec;
    countHerb(form, item);
  }
  return true;
}

/** Has granules counted as herbs, or as they are. The patient gets as much as before. */
export function recount(form: PrescriptionChineseForm, rule: ChineseMedicineSpecType): void {
  const before = new Map(linesOfForm(form).map((item) => [item, countsAsHerb(form, item)]));
  form.eqConversionRule = rule;
  for (const [item, wasHerb] of before) {
    const amount = item.eqUnitCount ?? item.unitCount;
    const coefficient = item.goodsInfo?.eqCoefficient;
    if (amount !== undefined && coefficient && wasHerb !== countsAsHerb(form, item)) {
      const unitCount = wasHerb ? weightAs(amount, undefined, coefficient) : weightAs(amount, coefficient, undefined);
      Object.assign(item, { eqUnitCount: undefined, unitCount });
    }
    countHerb(form, item);
  }
}
