/*
 * Turns the charge forms of a sheet into titled cards of lines. sectionsOf first sets aside
 * service fees, empty forms and formulas, then takes one of two paths: a sale gets one list
 * followed by its formulas, while other sheets get treatments, numbered prescriptions and added
 * items. The remaining helpers count and name the medicines or add up a section for display.
 */
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { add } from "@/data/goods/quantities";
import { ChargeFormItemStatus, ChargeSourceFormType } from "../../data/charge-codes";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../../data/charge-records";
import { groupChargeForms } from "../../data/sheet-forms";
import { isHerb } from "../../utils/processing";
import { isSelected } from "../bloc/sheet-state";

// Arranges the lines of a charge sheet in sections.

export interface SheetLine {
  form: ChargeForm;
  item: ChargeFormItem;
}

export interface SheetSection {
  key: string;
  title: string;
  lines: SheetLine[];
  /** a formula, which is charged as one */
  herbs?: ChargeForm;
  /** how many medicines another kind of prescription has */
  kinds?: number;
}

const { westernPrescription, infusionPrescription, chinesePrescription, externalPrescription, airPharmacy } =
  ChargeSourceFormType;

/**
 * The order here is the order of the cards. isPrescribed reads this table too, so lines of a type
 * that isn't listed land in 诊疗项目.
 */
const prescriptions: [type: ChargeSourceFormType, title: string][] = [
  [westernPrescription, "西药处方"],
  [infusionPrescription, "输液处方"],
  [chinesePrescription, "中药处方"],
  [airPharmacy, "空中药房处方"],
  [externalPrescription, "外治处方"],
];

/** Whether it is a fee for processing or delivery, which has its own row. */
const isServiceFee = (form: ChargeForm): boolean => form.isDecoction || form.isDelivery;

/**
 * Keeps the form beside its item because the later split into treatments and prescriptions depends
 * on the form's type.
 */
const linesOf = (form: ChargeForm): SheetLine[] => (form.chargeFormItems ?? []).map((item) => ({ form, item }));

/** The sections of a sheet: treatments, then the prescriptions, and at last what the cashier has added. */
export function sectionsOf(sheet: ChargeInvoiceDetailData): SheetSection[] {
  const { chargeForms = [] } = sheet;
  const forms = chargeForms.filter((form) => !isServiceFee(form) && form.chargeFormItems?.length);
  // On a visit's bill, a formula made up wholly of added lines doesn't count as one, and its lines
  // go to 添加项目. In a sale it keeps its own card.
  const isFormula = (form: ChargeForm) =>
    (form.isChinesePrescription || form.isAirPharmacy) && (sheet.isSale || !isAddedForm(form));
  const formulas = forms.filter(isFormula);
  const lines = forms.filter((form) => !formulas.includes(form)).flatMap(linesOf);
  if (sheet.isSale) return [listOf("items", "收费项目", lines), ...formulasOf(formulas)].filter(hasLines);

  const isAdded = ({ item }: SheetLine) => !!item.localAdd;
  const isPrescribed = ({ form }: SheetLine) => prescriptions.some(([type]) => type === form.sourceFormType);
  const ordered = lines.filter((line) => !isAdded(line));
  // Groups the sheet's own forms rather than the filtered ones, as the numbering below needs the
  // empty prescriptions.
  const formsByType = groupChargeForms(sheet);
  return [
    listOf(
      "items",
      "诊疗项目",
      ordered.filter((line) => !isPrescribed(line)),
    ),
    ...prescriptions.flatMap(([type, title]) => {
      const ofType = formsByType.get(type) ?? [];
      const shown = ofType
        .map((form) => ({ form, lines: linesOf(form).filter((line) => !isAdded(line)) }))
        .filter(hasLines);
      // forms without lines are counted too, so that the others keep their numbers
      const empty = ofType.filter(({ chargeFormItems }) => !chargeFormItems?.length);
      // The index runs over the shown forms, the total includes empty ones. One empty and two
      // shown forms give a total of 3 and the numbers 一 and 二. Forms with nothing but added lines
      // count in neither.
      return shown.map(
        ({ form, lines: formLines }, index): SheetSection => ({
          ...listOf(form.compareKey(), KIVUtils.numbered(title, index, shown.length + empty.length), formLines),
          ...(formulas.includes(form) ? { herbs: form } : { kinds: kindsOf(formLines.map(({ item }) => item)) }),
        }),
      );
    }),
    listOf("added", "添加项目", lines.filter(isAdded)),
  ].filter(hasLines);
}

/**
 * every() is true for an empty list, but forms without lines were filtered out before this is
 * asked.
 */
const isAddedForm = ({ chargeFormItems = [] }: ChargeForm): boolean =>
  chargeFormItems.every(({ localAdd }) => localAdd);

const formulasOf = (forms: readonly ChargeForm[]): SheetSection[] =>
  forms.map((form, index) => ({
    ...listOf(form.compareKey(), KIVUtils.numbered("中药", index, forms.length), linesOf(form)),
    herbs: form,
  }));

const listOf = (key: string, title: string, lines: SheetLine[]): SheetSection => ({ key, title, lines });
/**
 * Asks for no more than lines, so it fits finished sections as well as the pairs of form and lines
 * made on the way.
 */
const hasLines = ({ lines }: { lines: SheetLine[] }): boolean => lines.length > 0;

/** What the chosen lines of a section cost before discounts. */
export function sumOf({ lines }: SheetSection): number {
  // Refunded lines still count; deselected and charged-back ones don't.
  const isCharged = ({ item }: SheetLine) => isSelected(item) && item.status !== ChargeFormItemStatus.chargeBack;
  return add(...lines.filter(isCharged).map(({ item }) => item.totalPrice));
}

/**
 * Lines without a productId are told apart by name. The IDs 1, 1 and 2 make 2 kinds.
 */
const kindsOf = (items: readonly ChargeFormItem[]): number =>
  new Set(items.map(({ productId, name }) => productId ?? name)).size;

/** 9味，5剂 */
export const herbsText = (form: ChargeForm): string =>
  `${kindsOf((form.chargeFormItems ?? []).filter(isHerb))}味，${form.doseCount ?? 1}剂`;

/**
 * Lines without a displayName are skipped, so no empty place appears between two 、. Unlike the
 * count in herbsText, a herb that stands twice is named twice.
 */
export const herbNames = (form: ChargeForm): string =>
  (form.chargeFormItems ?? [])
    .filter(isHerb)
    .flatMap(({ displayName }) => displayName || [])
    .join("、");
