import { ShowInputDialog } from "@/base-ui/dialog/input-dialog";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { MinMaxLimitFormat, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import type { DispensingForm } from "../../data/dispensing-form";
import type { DispensingFormItem } from "../../data/dispensing-form-item";
import { isDispensable } from "../bloc/dispensing-choice";
import type { DrugInvoicePageBloc } from "../bloc/drug-invoice-page-bloc";

/** Never more than still waits. Nothing when it is closed, or left empty. */
async function askFor(title: string, now: number | undefined, most: number, decimals: number) {
  const typed = await ShowInputDialog.show({
    title: `${title}（最多${most}）`,
    value: String(now ?? ""),
    selectTextOnFocus: true,
    customKeyboardBuilder: new NumberKeyboardBuilder(),
    formatter: [PrecisionLimitFormatter(decimals), MinMaxLimitFormat(0, most)],
  });
  return Number(typed) || undefined;
}

export async function changeCount(bloc: DrugInvoicePageBloc, item: DispensingFormItem): Promise<void> {
  const count = await askFor("发药数量", item.unitCount, item.remainingUnitCount ?? 0, 2);
  if (count) bloc.requestChangeMedicineCount(item, count);
}

export async function changeDoses(bloc: DrugInvoicePageBloc, form: DispensingForm): Promise<void> {
  const awaited = form.dispensingFormItems?.filter(isDispensable).map((item) => item.remainingDoseCount ?? 1) ?? [];
  const count = await askFor("发药剂数", form.doseCount, Math.max(...awaited), 0);
  if (count) bloc.requestChangeDoseCount(form, count);
}
