import { JsonMapper } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import type { PrescriptionFormItem } from "../data/prescription/prescription-forms";
import type { PrescriptionTemplateInfo } from "../data/prescription/prescription-templates";
import { formLists, formsOf, linesOfForm, type SheetForm } from "../utils/sheet-forms";
import { canEdit, isSameForm, setLines } from "./sheet-orders";
import { writtenForm } from "./written-orders";

/**
 * The orders of a sheet upon those that the service has now. A prescription that the doctor has changed, added or removed
 * since he `found` the sheet stays so, unless it was paid meanwhile. `hasUndone`: that has undone a change. What he has
 * added to what was paid is a new order, if it can stand by itself.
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
  const merge = (list: (typeof formLists)[number]) => {
    const [own, theirs]: SheetForm[][] = [sheet[list] ?? [], stored[list] ?? []];
    const kept = theirs.flatMap((form) => {
      const mine = own.find((one) => isSameForm(one, form));
      const isOwn = mine ? isChanged(mine) : former.some((one) => isSameForm(one, form)) && !isChanged(form);
      if (!isOwn) return form;
      if (canEdit(form)) return mine ?? [];
      const added = mine && addedTo(mine, list);
      hasUndone ||= textOf(added && mine ? partOf(mine, isStored) : mine) !== textOf(form);
      return added ? [form, added] : form;
    });
    const isGone = (form: SheetForm) => !theirs.some((one) => isSameForm(one, form));
    return [...kept, ...own.filter((form) => isGone(form) && isChanged(form)).map(asNew)];
  };
  const orders = Object.fromEntries(formLists.map((list) => [list, merge(list)]));
  return { orders, hasUndone };
}

/**
 * A new order of what the doctor has added to one that was paid meanwhile, if there is anything that can stand by itself.
 */
export function addedTo<Form extends SheetForm>(form: Form, list: (typeof formLists)[number]): Form | undefined {
  // the herbs of a formula belong together, and so does what is infused together
  if (list === "prescriptionChineseForms" || list === "prescriptionInfusionForms") return undefined;
  const added = partOf(form, (line) => !isStored(line));
  if (linesOfForm(added).length === 0) return undefined;
  return Object.assign(added, { id: undefined, keyId: UUIDGen.generate(), totalPrice: undefined });
}

const isStored = ({ id }: PrescriptionFormItem) => !!id;

function partOf<Form extends SheetForm>(form: Form, isMeant: (line: PrescriptionFormItem) => boolean): Form {
  const part = JsonMapper.copy(form);
  setLines(part, linesOfForm(part).filter(isMeant));
  return part;
}

/** What was removed elsewhere, and changed here, is ordered anew. */
function asNew(form: SheetForm): SheetForm {
  for (const part of [form, ...linesOfForm(form)]) part.id = undefined;
  return form;
}
