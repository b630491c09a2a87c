import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import type { PrescriptionTemplateInfo } from "../data/prescription/prescription-templates";
import { formLists, formsOf, linesOfForm, type SheetForm } from "../utils/sheet-forms";
import { canEdit, isSameForm } from "./sheet-orders";
import { writtenForm } from "./written-orders";

/**
 * The orders of a sheet upon those that the service has now. A prescription that the doctor has changed, added or removed
 * since he `found` the sheet stays so, unless it was paid meanwhile. `hasUndone`: that has undone a change.
 */
export function mergeOrders(
  sheet: OutpatientInvoiceDetail,
  stored: OutpatientInvoiceDetail,
  found: OutpatientInvoiceDetail,
): { orders: PrescriptionTemplateInfo; hasUndone: boolean } {
  const textOf = (form: SheetForm | undefined) => form && JSON.stringify(writtenForm(form));
  const former = formsOf(found);
  const isChanged = (form: SheetForm) => textOf(form) !== textOf(former.find((one) => isSameForm(one, form)));
  let hasUndone = false;
  const merge = (own: readonly SheetForm[], theirs: readonly SheetForm[]) => {
    const kept = theirs.flatMap((form) => {
      const mine = own.find((one) => isSameForm(one, form));
      const isOwn = mine ? isChanged(mine) : former.some((one) => isSameForm(one, form)) && !isChanged(form);
      if (!isOwn) return form;
      if (canEdit(form)) return mine ?? [];
      hasUndone ||= textOf(mine) !== textOf(form);
      return form;
    });
    const isGone = (form: SheetForm) => !theirs.some((one) => isSameForm(one, form));
    return [...kept, ...own.filter((form) => isGone(form) && isChanged(form)).map(asNew)];
  };
  const orders = Object.fromEntries(formLists.map((list) => [list, merge(sheet[list] ?? [], stored[list] ?? [])]));
  return { orders, hasUndone };
}

/** What was removed elsewhere, and changed here, is ordered anew. */
function asNew(form: SheetForm): SheetForm {
  for (const part of [form, ...linesOfForm(form)]) part.id = undefined;
  return form;
}
