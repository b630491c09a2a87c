import { JsonMapper } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import type { PrescriptionFormItem } from "../data/prescription/prescription-forms";
import type { PrescriptionTemplateInfo } from "../data/prescription/prescription-templates";
import { clearPrescriptionFormExpected, isOpenLine } from "../utils/expected-prices";
import { formLists, formsOf, linesOfForm, type SheetForm } from "../utils/sheet-forms";
import { orderTexts } from "./line-texts";
import { canEdit, changeOrders, identify, setLines, takeIds } from "./sheet-orders";
import { writtenForm, writtenLine, writtenOrders } from "./written-orders";

type List = (typeof formLists)[number];

const titles: Record<List, string> = {
  prescriptionWesternForms: "西药处方",
  prescriptionInfusionForms: "输注处方",
  prescriptionChineseForms: "中药处方",
  prescriptionExternalForms: "外治处方",
  productForms: "诊疗项目",
};

/**
 * The orders of a sheet upon those that the service has now. Medicines of two versions are never mixed: all prescriptions of
 * one kind, and all products, come from the side that has changed them since the doctor `found` the sheet. If both have, they
 * stay as he has written them here, unless he has changed what is paid. `news`: what he is to know, with all that gave way.
 */
export function mergeOrders(
  sheet: OutpatientInvoiceDetail,
  stored: OutpatientInvoiceDetail,
  found: OutpatientInvoiceDetail,
): { orders: PrescriptionTemplateInfo; news: string[] } {
  identify(stored);
  takeIds(sheet, stored);
  const news: string[] = [];
  const merge = (list: List) => {
    const [mine = [], theirs = [], former = []]: (SheetForm[] | undefined)[] = [sheet[list], stored[list], found[list]];
    const [own, present, before] = [mine, theirs, former].map((forms) => textOf(list, forms));
    if (own === before || own === present) return theirs;
    const paid = theirs.flatMap((form) => partOf(form, (line) => isPaid(list, form, line)));
    const others = besidePaid(list, mine, paid);
    if (!others) news.push(toldOf(`${titles[list]}已收费，本机的修改未保留。本机写的是`, mine));
    else if (present !== before) news.push(toldOf(`${titles[list]}在别处也有修改，已保留本机写的。别处写的是`, theirs));
    return others ? [...paid, ...others] : theirs;
  };
  const orders: PrescriptionTemplateInfo = Object.fromEntries(formLists.map((list) => [list, merge(list)]));
  const known = new Set(partsOf(stored).map(({ id }) => id));
  // what was removed elsewhere is ordered anew
  for (const part of partsOf(orders)) if (!known.has(part.id)) part.id = undefined;
  return { orders, news };
}

/** What the doctor has written beside what is paid. Nothing if he has changed that: he would order it once more. */
function besidePaid(list: List, mine: SheetForm[], paid: SheetForm[]): SheetForm[] | undefined {
  const keys = new Set(paid.flatMap(linesOfForm).map(keyOf));
  const kept = mine.flatMap((form) => partOf(form, (line) => keys.has(keyOf(line))));
  const others = mine.flatMap((form) => partOf(form, (line) => !keys.has(keyOf(line))));
  const sameIn = (forms: SheetForm[], { keyId }: SheetForm) => forms.find((one) => one.keyId === keyId);
  const added = others.filter((form) => sameIn(paid, form));
  // the herbs of a formula, and what is infused together, can't be ordered apart
  if (added.length > 0 && (list === "prescriptionChineseForms" || list === "prescriptionInfusionForms"))
    return undefined;
  for (const form of added) {
    // a price agreed for the whole has gone only because more was added
    Object.assign(sameIn(kept, form) ?? {}, { expectedTotalPrice: sameIn(paid, form)!.expectedTotalPrice });
    Object.assign(form, { id: undefined, keyId: UUIDGen.generate(), totalPrice: undefined });
  }
  return textOf(list, kept) === textOf(list, paid) ? others : undefined;
}

/** Products are paid one by one. */
const isPaid = (list: List, form: SheetForm, line: PrescriptionFormItem): boolean =>
  list === "productForms" ? !isOpenLine(form, line) : !canEdit(form);

const keyOf = ({ id, keyId }: PrescriptionFormItem) => id ?? keyId;

/** What was written. Which products share a form depends on who has stored them last. */
function textOf(list: List, forms: SheetForm[]): string {
  if (list !== "productForms") return JSON.stringify(forms.map(writtenForm));
  const lines = forms.flatMap(linesOfForm).map((line) => JSON.stringify(writtenLine(line)));
  return lines.toSorted().join("\n");
}

const toldOf = (title: string, forms: SheetForm[]): string =>
  `${title}：\n${forms.flatMap(orderTexts).join("\n") || "（已删除）"}`;

const partsOf = (orders: PrescriptionTemplateInfo) => formsOf(orders).flatMap((form) => [form, ...linesOfForm(form)]);

/** A copy of the form with some of its lines; nothing if it has none of them. */
function partOf(form: SheetForm, isMeant: (line: PrescriptionFormItem) => boolean): SheetForm[] {
  const part = JsonMapper.copy(form);
  const lines = linesOfForm(part).filter(isMeant);
  if (lines.length === 0) return [];
  // the price was agreed on for the whole
  if (lines.length < linesOfForm(part).length && part.expectedTotalPrice != null) clearPrescriptionFormExpected(part);
  setLines(part, lines);
  return [part];
}

/** Whether nobody has changed the orders since the sheet was as `opened`, and nothing of them was paid. */
export function areOrdersSame(sheet: OutpatientInvoiceDetail, opened: OutpatientInvoiceDetail): boolean {
  const [now, then] = [sheet, opened].map((one) => JSON.stringify([writtenOrders(one), formsOf(one).map(canEdit)]));
  return now === then;
}

/** Makes a change of the orders that the doctor has begun when the sheet was as `opened`, and may have changed since. */
export function changeSince(
  sheet: OutpatientInvoiceDetail,
  opened: OutpatientInvoiceDetail,
  change: (sheet: OutpatientInvoiceDetail) => void,
): string[] {
  if (areOrdersSame(sheet, opened)) {
    changeOrders(sheet, () => change(sheet));
    return [];
  }
  const edited = JsonMapper.copy(opened);
  changeOrders(edited, () => change(edited));
  const { orders, news } = mergeOrders(edited, sheet, opened);
  changeOrders(sheet, () => Object.assign(sheet, orders));
  return news;
}
