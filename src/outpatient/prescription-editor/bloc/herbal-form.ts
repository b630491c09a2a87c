import { bagsPerDose } from "@/charge/data/process-rules";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { MedicineScopeId } from "@/data/medicine/air-pharmacy-codes";
import { type BagCounts, bagsOfDose, bagsToBeginWith, countBags } from "@/outpatient/data/medicine/decoction-bags";
import {
  type ChinesePrescriptionProcessingInfoRsp,
  ChinesePrescriptionUsage,
  type PrescriptionChineseForm,
  type PrescriptionFormItem,
} from "@/outpatient/data/prescription/prescription-forms";
import { countHerb } from "../../utils/herb-counts";
import { findHerbs } from "../../utils/herb-lookup";
import { linesOfForm } from "../../utils/sheet-forms";
import { takeHerb } from "./editor-lines";
import type { State } from "./editor-state";

// Keeps the fields of a herbal prescription consistent.

const nameOf = (item: PrescriptionFormItem): string => item.displayName || item.goodsInfo?.displayName || "";

/** Without `process`, the herbs are handed out unprocessed. */
export function takeProcess(form: PrescriptionChineseForm, process?: ChinesePrescriptionProcessingInfoRsp): void {
  const { isDecoction, usageType, usageSubType, contactMobile, processName, processRemark } = process ?? {};
  const { processBagUnitCount, totalProcessCount } = process ?? {};
  const kind = { isDecoction, usageType, usageSubType, contactMobile, processName, processRemark };
  Object.assign(form, { ...kind, processBagUnitCount, totalProcessCount });
}

/** Sets the number of bags if it is missing, because an outside pharmacy that decocts the herbs needs it. */
export function completeBags(form: PrescriptionChineseForm): void {
  if (form.medicineStateScopeId !== MedicineScopeId.daiJian) return;
  Object.assign(form, bagsToBeginWith(form, ChinesePrescriptionUsage.fromPrescriptionForm(form)));
}

export type HerbalOrder = Pick<
  PrescriptionChineseForm,
  "doseCount" | "dailyDosage" | "freq" | "usageLevel" | "usageType" | "usageSubType" | keyof BagCounts
>;

/** What the fee for processing depends on. */
export const processOf = ({ usageType, usageSubType, totalProcessCount }: HerbalOrder): string =>
  [usageType, usageSubType, totalProcessCount].join();

/** Updates the number of bags, one for each intake. Numbers that were typed in the same change are kept. */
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
 * Replaces the herbs by those that another pharmacy supplies. The doctor's details are kept: herbs are matched by name,
 * or by position if the pharmacy uses another name.
 */
export function takeSupplied(form: PrescriptionChineseForm, supplied: readonly PrescriptionFormItem[]): void {
  const items = linesOfForm(form);
  // if a herb is supplied as two lines, only one of them takes over the doctor's details
  const written = new Set(items);
  const names = new Set(supplied.map(nameOf));
  form.prescriptionFormItems = supplied.map((line, index) => {
    const inPlace = items.slice(index, index + 1).filter((item) => !names.has(nameOf(item)));
    const candidates = [...written].filter((item) => item.keyId === line.keyId || nameOf(item) === nameOf(line));
    const same = [...candidates, ...inPlace].find((item) => written.delete(item));
    if (!same) return JsonMapper.copy(line);
    takeHerb(same, line.productInfo, form.specification);
    // the pharmacy's own price
    if (line.productInfo) same.unitPrice = line.unitPrice ?? same.unitPrice;
    return same;
  });
}

/** Replaces pieces by granules, or the reverse. Answers with true when it is done. */
export async function _trans(
  form: PrescriptionChineseForm,
  type: ChineseMedicineSpecType,
  pharmacyNo: number | undefined,
): Promise<boolean> {
  const found = await findHerbs(linesOfForm(form), form, { spec: type, pharmacyNo });
  form.specification = ChineseMedicineSpecType.fullNames()[type]!;
  for (const item of linesOfForm(form)) {
    // herbs added in the meantime already have the right kind
    if (!found.has(item.keyId)) continue;
    takeHerb(item, found.get(item.keyId), form.specification);
  }
  return true;
}

/** Counts granules as herbs, or as they are. */
export function recount(form: PrescriptionChineseForm, rule: ChineseMedicineSpecType): void {
  form.eqConversionRule = rule;
  for (const item of linesOfForm(form)) countHerb(form, item);
}

/** Granules are counted as herbs unless the doctor chooses otherwise. */
export function completeCounts({ chineseForm: form, canCountAsHerbs, items }: State): void {
  if (!form) return;
  if (canCountAsHerbs) form.eqConversionRule ??= ChineseMedicineSpecType.chinesePiece;
  for (const item of items) countHerb(form, item);
}
