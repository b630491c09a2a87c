import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { NumberUtils } from "@/common-base-module/number-utils";
import { PsychotropicNarcoticTypeEnum } from "@/data/clinical-codes";
import { UsageTypeOptions } from "@/data/medicine/external-treatment";
import { WesternMedicine } from "@/data/medicine/usage-tables";
import config from "@/language/config";
import { frequencyOf } from "@/outpatient/data/medicine/medicine-amount";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { acuPointsCount } from "@/outpatient/data/prescription/acupoints";
import {
  PrescriptionChineseForm,
  PrescriptionExternalForm,
  type PrescriptionFormItem,
  PrescriptionProductForm,
  type PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { OutpatientConst, PsychotropicNarcoticTypeList } from "../data/outpatient-constants";
import { getUnitCountField } from "../utils/herb-counts";
import { bargainOf, linesOfForm, parcelFeeOf, type SheetForm } from "../utils/sheet-forms";

// What the lines of a prescription say, on the sheet and wherever a prescription is only read.

const comma = "，";

export const nameOf = (line: PrescriptionFormItem): string => line.displayName || line.goodsInfo?.displayName || "";

const count = (amount: number | undefined, unit = ""): string =>
  amount == null ? "" : NumberUtils.formatMaxFixed(Number(amount)) + unit;

export const amountOf = (line: PrescriptionFormItem): string => count(line.unitCount, line.unit);

/** Whether the dose is complete. With some units it needs no number. */
const isDosed = ({ dosage, dosageUnit }: PrescriptionFormItem): boolean =>
  !!dosageUnit && ((!!dosage && Number(dosage) !== 0) || dosageUnit === OutpatientConst.dosageUsageProperty);

/** What is missing on a western medicine. Nothing for paid lines, which can't be changed any more. */
export function missingParts(line: PrescriptionFormItem): string[] {
  if (line.chargeStatus) return [];
  const parts = [
    !line.usage && "用法",
    !line.freq && "频次",
    !isDosed(line) && "用量",
    !(line.unitCount && line.unit) && "数量",
  ];
  return parts.filter((part) => part !== false);
}

function doseText(line: PrescriptionFormItem): string | false {
  return isDosed(line) && (line.dosage ? `每次${line.dosage}${line.dosageUnit}` : line.dosageUnit!);
}

const frequencyText = (code: string | undefined): string | undefined => frequencyOf(code).name ?? code;

const daysText = (days: number | undefined): string | false => !!days && `${days}天`;

/** 口服，每天3次，每次0.5g，5天，饭后服用 */
export function medicineUsageText(line: PrescriptionFormItem): string {
  const { usage, freq, days, specialRequirement } = line;
  return joinTexts([usage, frequencyText(freq), doseText(line), daysText(days), specialRequirement], comma);
}

/** What the medicines of one infusion have in common. */
export function infusionUsageText({ usage, freq, days, ivgtt, ivgttUnit }: PrescriptionFormItem): string {
  const rate = ivgtt != null && !!ivgttUnit && count(ivgtt, ivgttUnit);
  return joinTexts([usage, frequencyText(freq), daysText(days), rate], comma);
}

export const infusedMedicineText = (line: PrescriptionFormItem): string =>
  joinTexts([doseText(line), line.specialRequirement], comma);

export const missingHerb = "无此药";

/** Whether a herb was written by its name alone, for example by a template. The bill can't charge it. */
export const isMissing = ({ isSelfProvided, goodsInfo, goodsId, chargeStatus }: PrescriptionFormItem): boolean =>
  !isSelfProvided && !chargeStatus && !goodsInfo?.id && !goodsId;

/** Whether the form, or the line's group in it, contains the same medicine twice. */
export function isRepeated(line: PrescriptionFormItem, lines: readonly PrescriptionFormItem[]): boolean {
  const isSame = (other: PrescriptionFormItem) =>
    line.id && other.id ? line.id === other.id : nameOf(line) === nameOf(other);
  return lines.filter((other) => other.groupId === line.groupId && isSame(other)).length > 1;
}

/** Lines that are given together, in the order of the form. A line without a group is a group of its own. */
export function groupsOf(lines: readonly PrescriptionFormItem[]): PrescriptionFormItem[][] {
  const groups = new Map<unknown, PrescriptionFormItem[]>();
  for (const line of lines) {
    const key = line.groupId ?? line;
    groups.set(key, [...(groups.get(key) ?? []), line]);
  }
  return [...groups.values()];
}

export function skinTestText({ ast, astResult }: PrescriptionFormItem): string {
  const name = WesternMedicine.astList.find(({ value }) => value === ast)?.name;
  return name ? name + (astResult?.result ?? "") : "";
}

export const herbAmountOf = (form: PrescriptionChineseForm, line: PrescriptionFormItem): string =>
  count(line[getUnitCountField(form, line)] ?? line.unitCount, line.unit);

export function herbalUsageText(form: PrescriptionChineseForm): string {
  return joinTexts([form.usageInfoDisplay, form.requirement], comma);
}

/** 机器煎药，1剂2袋，共10袋；nothing for herbs that are handed out as they are */
export function processingText(form: PrescriptionChineseForm): string {
  const { isDecoction, usageType, processBagUnitCount, processBagUnit = "袋", totalProcessCount } = form;
  if (!(isDecoction ?? !!usageType)) return "";
  const name = form.processName || form.processUsage || "加工";
  const perDose = !!processBagUnitCount && `1剂${count(processBagUnitCount, processBagUnit)}`;
  const inAll = !!totalProcessCount && `共${count(totalProcessCount, processBagUnit)}`;
  return joinTexts([name, perDose, inAll, form.processRemark], comma);
}

/** What is charged beside the herbs. */
export function extraFees(form: PrescriptionChineseForm): [name: string, fee: number][] {
  const known: [string, number | undefined][] = [
    ["加工费", form.processPrice],
    ["辅料费", form.ingredientPrice],
    ["快递费", parcelFeeOf(form)],
  ];
  return known.flatMap(([name, fee]) => (fee ? [[name, fee]] : []));
}

export const extraFeeTexts = (form: PrescriptionChineseForm): string[] =>
  extraFees(form).map(([name, fee]) => `${name}${config.t("¥")}${fee.toFixed(2)}`);

/** Several prescriptions of one kind are numbered. */
export const formTitle = (kind: string, index: number, totalCount: number): string =>
  totalCount > 1 ? `${kind}${index + 1}` : kind;

/** By how much the total that was agreed on differs from what is listed, such as −¥7.10; empty if it doesn't. */
export function bargainText(sheet: OutpatientInvoiceDetail): string {
  const bargain = bargainOf(sheet);
  return bargain ? (bargain > 0 ? "+" : "") + KIVUtils.formatAmount(bargain) : "";
}

/** The type of a prescription; empty for an ordinary one. */
export function prescriptionTypeText({ psychotropicNarcoticType: type }: PrescriptionWesternForm): string {
  if (type === PsychotropicNarcoticTypeEnum.PUTONG) return "";
  return PsychotropicNarcoticTypeList.find(({ value }) => value === type)?.label ?? "";
}

/** 饮片，9味 */
export function herbalCaption({ specification, prescriptionFormItems = [] }: PrescriptionChineseForm): string {
  return joinTexts([specification?.replace(/^中药/, ""), `${prescriptionFormItems.length}味`], comma);
}

/** 针刺，毫针 */
export function externalCaption({ usageType, usageSubType, specification }: PrescriptionExternalForm): string {
  const kind = UsageTypeOptions.find(({ value }) => value === usageType);
  const subKind = kind?.children.find(({ value }) => value === usageSubType);
  return joinTexts([kind?.label, subKind?.label, specification?.replace(/^中药/, "")], comma);
}

/** 5穴，共3次，每天1次，留针30分钟 */
export function externalUsageText(line: PrescriptionFormItem): string {
  const { acupoints, dosage, freq, specialRequirement } = line;
  const points = !!acupoints?.some(({ name }) => name) && `${acuPointsCount(acupoints)}穴`;
  const times = !!Number(dosage) && `共${dosage}次`;
  return joinTexts([points, times, frequencyText(freq), specialRequirement], comma);
}

/** The herbs of a plaster that is freshly prepared. */
export function plasterHerbsText({
  externalGoodsItems = [],
}: Pick<PrescriptionFormItem, "externalGoodsItems">): string {
  return externalGoodsItems.map((herb) => (herb.displayName ?? "") + count(herb.unitCount, herb.unit)).join("、");
}

/** 2次/天，5天，避开伤口 */
export function productNoteText(line: PrescriptionFormItem): string {
  const { dosage, unit = "次", freq, days, remark, specialRequirement } = line;
  const daily = !!Number(dosage) && `每天${dosage}${unit}`;
  const people = joinTexts([line.doctorName, line.nurseName], "、");
  return joinTexts([freq ? frequencyText(freq) : daily, daysText(days), people, remark || specialRequirement], comma);
}

/** All that is ordered by a form: each medicine or treatment, or a whole formula, in one text. */
export function orderTexts(form: SheetForm): string[] {
  const lines = linesOfForm(form);
  if (form instanceof PrescriptionChineseForm) {
    const herbs = lines.map((line) => nameOf(line) + herbAmountOf(form, line)).join("、");
    return [joinTexts([herbs, herbalUsageText(form), processingText(form)], "；")];
  }
  return lines.map((line) => {
    const usage =
      form instanceof PrescriptionProductForm
        ? productNoteText(line)
        : form instanceof PrescriptionExternalForm
          ? externalUsageText(line)
          : joinTexts([infusionUsageText(line), infusedMedicineText(line)], comma);
    return joinTexts([`${nameOf(line)} ${amountOf(line)}`, usage], comma);
  });
}
