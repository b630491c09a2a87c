import { NumberUtils } from "@/common-base-module/number-utils";
import { GoodsType } from "@/data/goods/goods-types";
import { bagsOfDose } from "@/outpatient/data/medicine/decoction-bags";
import type { ChargeForm, ChargeInvoiceDetailData } from "../data/charge-records";
import { ProcessInfo, type ProcessRule } from "../data/charge-settings";
import { chooseProcessType, totalBags } from "../data/process-rules";
import { computePrescriptionDosageUnitWeight } from "../utils/herbal-forms";
import { getProcessRule, herbsId, processingOf } from "../utils/processing";

// The cashier's choices for processing the herbs of a sheet.

/** The formulas that can be processed here. Outside pharmacies do their own processing. */
export const herbsOf = ({ chargeForms = [] }: ChargeInvoiceDetailData): ChargeForm[] =>
  chargeForms.filter((form) => form.isChinesePrescription && form.isLocalPharmacy);

/** For example "共7剂，1剂9味/85g", for the herbs that are charged. */
export function describeHerbs({ doseCount = 1, chargeFormItems = [] }: ChargeForm): string {
  const herbs = chargeFormItems.filter(({ checked }) => checked !== false);
  const grams = computePrescriptionDosageUnitWeight({ chargeFormItems: herbs });
  return `共${doseCount}剂，1剂${herbs.length}味/${NumberUtils.formatMaxFixed(grams)}g`;
}

/** Nothing is known before `prepareProcessing`, but the page draws already. */
export const processInfoOf = (sheet: ChargeInvoiceDetailData, herbs: ChargeForm): ProcessInfo =>
  processingOf(sheet, herbs)?.processInfo ?? new ProcessInfo();

/**
 * Gives each formula a record for its processing. The clinic's first way is suggested, unless some formulas on the
 * sheet are already processed.
 */
export function prepareProcessing(sheet: ChargeInvoiceDetailData, rules: readonly ProcessRule[]): void {
  sheet.fillKeyIds();
  const isNew = !sheet.chargeForms?.some((form) => form.isDecoction);
  for (const herbs of herbsOf(sheet)) {
    const known = processingOf(sheet, herbs)?.processInfo;
    const info = known ?? sheet.getProcessInfo(herbsId(herbs));
    info.checked ??= !!known || isNew;
    info.isNeedAssignmentTime = true;
    if (info.type === undefined && rules[0]?.type !== undefined) chooseProcessType(info, rules[0].type, rules);
    nameProcessing(info, rules);
    if (info.processBagUnitCount || info.totalProcessCount) continue;
    const bags = bagsOfDose(herbs.usageInfo ?? {}) ?? 1;
    Object.assign(info, { processBagUnitCount: bags, totalProcessCount: totalBags(bags, herbs.doseCount ?? 1) });
  }
}

export function nameProcessing(info: ProcessInfo, rules: readonly ProcessRule[]): void {
  info.name = getProcessRule(rules, info.type, info.subType)?.name ?? getProcessRule(rules, info.type)?.name;
}

/** Removes a bargained fee, which doesn't apply to another way of processing. */
export function forgetFeeBargain(sheet: ChargeInvoiceDetailData, herbs: ChargeForm): void {
  const fee = processingOf(sheet, herbs)?.getFormItem(GoodsType.decoctionFee);
  if (fee) Object.assign(fee, { expectedTotalPrice: undefined, expectedUnitPrice: undefined });
}

/** Tells what is missing. */
export function missingForProcessing(sheet: ChargeInvoiceDetailData): string | undefined {
  const infos = herbsOf(sheet).map((herbs) => processInfoOf(sheet, herbs));
  const chosen = infos.filter(({ checked }) => checked);
  if (chosen.some(({ type }) => type === undefined)) return "请选择加工方式";
  const hasNoBags = chosen.some(
    ({ processBagUnitCount, totalProcessCount }) => !processBagUnitCount || !totalProcessCount,
  );
  return hasNoBags ? "请填写袋数" : undefined;
}

/** The forms without processing that wasn't chosen. */
export const chosenForms = ({ chargeForms = [] }: ChargeInvoiceDetailData): ChargeForm[] =>
  chargeForms.filter(({ isDecoction, processInfo }) => !isDecoction || processInfo?.checked !== false);
