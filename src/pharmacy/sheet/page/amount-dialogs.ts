/*
 * Lets the pharmacist type how much to hand out, either of one line or in doses of a herbal
 * prescription. Both dialogs go through askFor, which limits the typed number, and a usable answer
 * becomes a request to the bloc. Nothing is sent when the answer is missing or zero.
 */
import { ShowInputDialog } from "@/base-ui/dialog/input-dialog";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { MinMaxLimitFormat } from "@/base-ui/text-input/formatters";
import { Toast } from "@/base-ui/toast/toast";
import { type Counted, canExist, countFormat } from "@/data/goods/quantities";
import type { DispensingForm } from "../../data/dispensing-form";
import type { DispensingFormItem } from "../../data/dispensing-form-item";
import { isDispensable } from "../bloc/dispensing-choice";
import type { DrugInvoicePageBloc } from "../bloc/drug-invoice-page-bloc";

/** Asks for a quantity, up to `most`. Undefined if the dialog is closed or the field is empty. */
async function askFor(title: string, now: number | undefined, most: number, counted: Counted) {
  const typed = await ShowInputDialog.show({
    title: `${title}（最多${most}）`,
    value: String(now ?? ""),
    selectTextOnFocus: true,
    customKeyboardBuilder: new NumberKeyboardBuilder(),
    formatter: [countFormat(counted), MinMaxLimitFormat(0, most)],
  });
  // A closed dialog gives NaN, an empty field or a typed 0 gives 0, and all of them end up as
  // undefined.
  return Number(typed) || undefined;
}

export async function changeCount(bloc: DrugInvoicePageBloc, item: DispensingFormItem): Promise<void> {
  const { productInfo: goods, unit, unitCount, remainingUnitCount: held = 0 } = item;
  const counted = { goods, unit, held };
  // The limit is what is still to be handed out. If that is unknown it counts as 0, so no count
  // can result.
  const count = await askFor("发药数量", unitCount, held, counted);
  if (count && !canExist(count, counted))
    void Toast.show(`${item.displayName}只能按最小单位的整数倍发药`, { warning: true });
  else if (count) bloc.requestChangeMedicineCount(item, count);
}

export async function changeDoses(bloc: DrugInvoicePageBloc, form: DispensingForm): Promise<void> {
  // The line with the most doses left sets the limit: 3, 5 and an unknown count, taken as 1, allow
  // up to 5. At least one line must be dispensable, since Math.max of nothing is -Infinity;
  // HerbsCard offers the dialog only in that case.
  const awaited = form.dispensingFormItems?.filter(isDispensable).map((item) => item.remainingDoseCount ?? 1) ?? [];
  const count = await askFor("发药剂数", form.doseCount, Math.max(...awaited), {});
  if (count) bloc.requestChangeDoseCount(form, count);
}
