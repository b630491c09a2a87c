import { JsonMapper } from "@/common-base-module/json-mapper";
import { isMixed, onTopOf, type Whole } from "@/common-base-module/merge";
import { UUIDGen } from "@/common-base-module/uuid";
import { refreshUsageDays } from "../air-pharmacy/usage-days";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { countBags } from "../data/medicine/decoction-bags";
import { wishOf } from "../data/prescription/line-bargaining";
import {
  PrescriptionChineseForm,
  type PrescriptionFormItem,
  PrescriptionProductForm,
} from "../data/prescription/prescription-forms";
import type { PrescriptionTemplateInfo } from "../data/prescription/prescription-templates";
import { takeProcess } from "../prescription-editor/bloc/herbal-form";
import { clearLineExpected, clearPrescriptionFormExpected, isOpenLine } from "../utils/expected-prices";
import { formsOf, linesOfForm, prescriptionLists, type SheetForm } from "../utils/sheet-forms";
import { givenTogether, isPartOf, numberedAsBefore } from "./merged-groups";
import { goodsOf, keyOf, mergeLines, textOfLine } from "./merged-lines";
import {
  addForms,
  canEdit,
  changeOrders,
  isSameForm,
  orderOf,
  type PrescriptionList,
  setLines,
  takeIds,
} from "./sheet-orders";
import { writtenForm, writtenLine, writtenOrders } from "./written-orders";

/**
 * The orders of a sheet upon those that the service has now. What the doctor has changed, added or removed since he `found`
 * the sheet stays so, unless it was paid meanwhile. `hasUndone`: that has undone a change. What he has added to what was
 * paid is a new order, if it can stand by itself.
 */
export function mergeOrders(
  sheet: OutpatientInvoiceDetail,
  stored: OutpatientInvoiceDetail,
  found: OutpatientInvoiceDetail,
): { orders: PrescriptionTemplateInfo; hasUndone: boolean } {
  takeIds(sheet, stored);
  let hasUndone = false;
  const merge = (list: PrescriptionList) => {
    const [written, theirs, former]: SheetForm[][] = [sheet[list] ?? [], stored[list] ?? [], found[list] ?? []];
    const sameIn = (forms: SheetForm[], form: SheetForm) => forms.find((one) => isSameForm(one, form));
    for (const form of written.filter((one) => !sameIn([...theirs, ...former], one))) {
      const twin = theirs.find((one) => !sameIn([...written, ...former], one) && isTwin(list, one, form));
      if (twin) Object.assign(form, { id: twin.id, keyId: twin.keyId });
    }
    const kept = theirs.flatMap((form) => {
      const [mine, was] = [sameIn(written, form), sameIn(former, form)];
      if (canEdit(form)) return mergeForm(list, form, mine, was) ?? [];
      if (textOf(mine) === textOf(was)) return form;
      const added = mine && addedTo(mine, list);
      // the price agreed for the rest went only because more was added
      const { expectedTotalPrice } = form;
      const changed = textOf(added ? Object.assign(partOf(mine, isStored), { expectedTotalPrice }) : mine);
      hasUndone ||= changed !== textOf(was) && changed !== textOf(form);
      return added ? [form, added] : form;
    });
    const others = written.filter((form) => !sameIn(theirs, form));
    const left = others.flatMap((form) => mergeForm(list, undefined, form, sameIn(former, form)) ?? []);
    const merged = [...kept, ...left.map(asNew)];
    return belongsTogether(list) ? merged : orderedOnce(merged, theirs, former);
  };
  const prescriptions = Object.fromEntries(prescriptionLists.map((list) => [list, merge(list)]));
  const products = mergeProducts(sheet.productForms, stored.productForms, found.productForms);
  return { orders: { ...prescriptions, ...products.orders }, hasUndone: hasUndone || products.hasUndone };
}

/**
 * Whether the same was ordered anew on both phones: the same formula or infusion, which may be unfinished on one of them, or some
 * of the same medicines.
 */
function isTwin(list: PrescriptionList, ...forms: [SheetForm, SheetForm]): boolean {
  const [one, other] = forms.map(linesOfForm);
  if (belongsTogether(list)) return isPartOf(one!, other!) || isPartOf(other!, one!);
  return one!.some((line) => isPartOf([line], other!));
}

/** Leaves out what was added here to one order and on the other phone to another one. */
function orderedOnce(merged: SheetForm[], theirs: SheetForm[], former: SheetForm[]): SheetForm[] {
  const before = new Set(former.flatMap(linesOfForm).map(keyOf));
  const added = theirs.flatMap(linesOfForm).filter((line) => !before.has(keyOf(line)));
  const known = new Set([...before, ...added.map(keyOf)]);
  const parts = merged.map((form) => {
    const own = new Set(linesOfForm(form).map(keyOf));
    const elsewhere = new Set(added.filter((line) => !own.has(keyOf(line))).map(goodsOf));
    return partOf(form, (line) => known.has(keyOf(line)) || !elsewhere.has(goodsOf(line)));
  });
  return parts.filter((form) => linesOfForm(form).length > 0);
}

/** Products are merged one by one: which of them share a form depends on who has stored them last. */
function mergeProducts(
  own: PrescriptionProductForm[] = [],
  theirs: PrescriptionProductForm[] = [],
  found: PrescriptionProductForm[] = [],
): ReturnType<typeof mergeOrders> {
  const [mine, present, former] = [own, theirs, found].map((forms) => forms.flatMap(linesOfForm));
  const merged = new Map(mergeLines("productForms", present!, mine!, former!).map((line) => [keyOf(line), line]));
  const withLines = (form: PrescriptionProductForm, productFormItems: PrescriptionFormItem[]) =>
    Object.assign(new PrescriptionProductForm(), form, { productFormItems });
  let hasUndone = false;
  const kept = theirs.map((form) => {
    const lines = linesOfForm(form).flatMap((line) => {
      const next = merged.get(keyOf(line));
      if (isOpenLine(form, line)) return next ?? [];
      hasUndone ||= textOfLine(next) !== textOfLine(line);
      return line;
    });
    return withLines(form, lines);
  });
  for (const line of present!) merged.delete(keyOf(line));
  const added = own.map((form) => {
    const lines = linesOfForm(form).filter((line) => merged.has(keyOf(line)));
    return asNew(Object.assign(withLines(form, lines), { keyId: UUIDGen.generate() }));
  });
  const orders: PrescriptionTemplateInfo = { productForms: kept };
  addForms(orders, { productForms: added }, false);
  const productForms = (orders.productForms ?? []).filter((form) => linesOfForm(form).length > 0);
  return { orders: { productForms }, hasUndone };
}

/** Whether nobody has changed the orders since the sheet was as `opened`, and nothing of them was paid. */
export function areOrdersSame(sheet: OutpatientInvoiceDetail, opened: OutpatientInvoiceDetail): boolean {
  const [now, then] = [sheet, opened].map((one) => JSON.stringify([writtenOrders(one), formsOf(one).map(canEdit)]));
  return now === then;
}

/**
 * Makes a change of the orders that the doctor has begun when the sheet was as `opened`. What has been changed on the sheet
 * since stays. Answers whether some of the change was left out, because its orders were paid meanwhile.
 */
export function changeSince(
  sheet: OutpatientInvoiceDetail,
  opened: OutpatientInvoiceDetail,
  change: (sheet: OutpatientInvoiceDetail) => void,
): boolean {
  if (areOrdersSame(sheet, opened)) {
    changeOrders(sheet, () => change(sheet));
    return false;
  }
  const edited = JsonMapper.copy(opened);
  changeOrders(edited, () => change(edited));
  const { orders, hasUndone } = mergeOrders(edited, sheet, opened);
  changeOrders(sheet, () => Object.assign(sheet, orders));
  return hasUndone;
}

/**
 * What two have made of one order: each detail of its lines, and of what holds for all of them, is as the one left it who has
 * changed it, or as the doctor did if both have. Nothing if it was removed.
 */
function mergeForm(
  list: PrescriptionList,
  theirs: SheetForm | undefined,
  mine: SheetForm | undefined,
  found: SheetForm | undefined,
): SheetForm | undefined {
  if (textOf(mine) === textOf(found)) return theirs;
  if (textOf(theirs) === textOf(found)) return mine;
  if (theirs && mine) return mergeChanged(list, theirs, mine, found ?? partOf(theirs, () => false));
  const left = theirs ?? mine;
  if (!left || !found) return left;
  // one has removed it. What the other has added stays, and a formula can't stand without the rest
  const known = new Set(linesOfForm(found).map(keyOf));
  const added = partOf(left, (line) => !known.has(keyOf(line)));
  if (linesOfForm(added).length === 0) return undefined;
  return belongsTogether(list) ? left : added;
}

function mergeChanged(
  list: PrescriptionList,
  theirs: SheetForm,
  mine: SheetForm,
  former: SheetForm,
): SheetForm | undefined {
  const before = linesOfForm(former);
  const present = numberedAsBefore(linesOfForm(theirs), before);
  const own = numberedAsBefore(linesOfForm(mine), before, present);
  // the herbs of one pharmacy can't be ordered from another one
  const isApart = sourceOf(theirs) !== sourceOf(mine) && herbsOf(mine) !== herbsOf(former);
  const lines = isApart ? own : mergeLines(list, present, own, before);
  const known = new Set(present.map(keyOf));
  for (const line of lines) if (!known.has(keyOf(line))) line.id = undefined;
  const isMoved = isApart && sourceOf(theirs) !== sourceOf(former);
  const merged = isMoved ? mine : onTopOf<SheetForm>(theirs, mine, former, wholes as Whole<SheetForm>[]);
  // what is stored stays as it is
  setLines(
    merged,
    givenTogether(list, lines, before).map((line) => JsonMapper.copy(line)),
  );
  if (merged instanceof PrescriptionChineseForm) {
    // each pharmacy has its own ways to process herbs, and granules are ready to take
    const source = [mine, theirs].find((form) => sourceOf(form) === sourceOf(merged));
    if (sourceOf(theirs) !== sourceOf(mine)) takeProcess(merged, source as PrescriptionChineseForm);
    if (isMixed<SheetForm>(merged, [theirs, mine], bagsOf)) countBags(merged);
    refreshUsageDays(merged);
  }
  if (merged.expectedTotalPrice != null && isMixed(merged, [theirs, mine], bargainOf))
    clearPrescriptionFormExpected(merged);
  // a herb's price was agreed on for so many doses
  for (const line of linesOfForm(merged))
    if (isMixed(merged, [theirs, mine], (form) => priceInDoses(form, line))) clearLineExpected(line);
  return lines.length > 0 ? merged : undefined;
}

/** How herbs are processed. */
const wholes: Whole<PrescriptionChineseForm>[] = [
  { written: ["usageType", "usageSubType"], others: ["isDecoction", "processName"] },
];

/** Which pharmacy an order goes to, and for which kind of herbs. */
function sourceOf(form: SheetForm): string {
  const { specification, pharmacyType, pharmacyNo, vendorId } = form as PrescriptionChineseForm;
  return [specification, pharmacyType, pharmacyNo, vendorId].join();
}

const herbsOf = (form: SheetForm) => JSON.stringify([sourceOf(form), linesOfForm(form).map(writtenLine)]);

function bagsOf(form: SheetForm): unknown[] {
  const { doseCount, processBagUnitCount, totalProcessCount } = form as PrescriptionChineseForm;
  return [doseCount, processBagUnitCount, totalProcessCount];
}

function priceInDoses(form: SheetForm, { id, keyId }: PrescriptionFormItem): unknown[] {
  const line = linesOfForm(form).find((one) => (id ? one.id === id : one.keyId === keyId));
  const wish = line && Object.values(wishOf(line)).some((price) => price != null) && wishOf(line);
  return wish ? [wish, (form as PrescriptionChineseForm).doseCount] : [];
}

/** A price for the whole order, and all for which it was agreed on. */
const bargainOf = (form: SheetForm) => [form.expectedTotalPrice, orderOf(form)];

/**
 * A new order of what the doctor has added to one that was paid meanwhile, if there is anything that can stand by itself.
 */
export function addedTo<Form extends SheetForm>(form: Form, list: PrescriptionList): Form | undefined {
  if (belongsTogether(list)) return undefined;
  const added = partOf(form, (line) => !isStored(line));
  if (linesOfForm(added).length === 0) return undefined;
  return Object.assign(added, { id: undefined, keyId: UUIDGen.generate(), totalPrice: undefined });
}

/** The herbs of a formula, and what is infused together. */
const belongsTogether = (list: PrescriptionList) =>
  list === "prescriptionChineseForms" || list === "prescriptionInfusionForms";

const textOf = (form: SheetForm | undefined) => form && JSON.stringify(writtenForm(form));

const isStored = ({ id }: PrescriptionFormItem) => !!id;

function partOf<Form extends SheetForm>(form: Form, isMeant: (line: PrescriptionFormItem) => boolean): Form {
  const part = JsonMapper.copy(form);
  const lines = linesOfForm(part).filter(isMeant);
  if (lines.length === linesOfForm(part).length) return part;
  setLines(part, lines);
  // it was agreed on for the whole
  if (part.expectedTotalPrice != null) clearPrescriptionFormExpected(part);
  return part;
}

/** What was removed elsewhere, and changed here, is ordered anew. */
function asNew<Form extends SheetForm>(form: Form): Form {
  for (const part of [form, ...linesOfForm(form)]) part.id = undefined;
  return form;
}
