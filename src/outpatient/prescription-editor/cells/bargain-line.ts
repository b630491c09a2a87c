/*
 * Lets the user bargain over one line: a sheet offers the ways, a dialog asks for the number, and
 * the editor gets the request. Nothing is calculated here, and closing either of them sends
 * nothing.
 */
import { ShowInputDialog } from "@/base-ui/dialog/input-dialog";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { Toast } from "@/base-ui/toast/toast";
import type { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { checkPrescriptionFormItemHasExpected } from "../../utils/expected-prices";

interface Editor<Subject> {
  requestAdjustDiscount(subject: Subject, discount: number): void;
  /**
   * `undefined` takes the bargained price back; 0 is a price like others.
   */
  requestAdjustTotalPrice(subject: Subject, totalPrice: number | undefined): void;
}

/** Asks for the price of a line. `subject` identifies the line in the editor. */
export async function bargainLine<Subject>(
  bloc: Editor<Subject>,
  line: PrescriptionFormItem,
  subject: Subject,
): Promise<void> {
  const byDiscount = async () => {
    const discount = await askNumber("折扣（%）", "如85，即八五折", 0);
    if (discount === undefined) return;
    // The percentage is what remains to be paid, so 85 is passed on as 85, and 100 is still
    // accepted.
    if (discount > 100) void Toast.show("折扣不能超过100%", { warning: true });
    else bloc.requestAdjustDiscount(subject, discount);
  };
  const byTotal = async () => {
    const totalPrice = await askNumber("金额", "这一项的总价", 2);
    if (totalPrice !== undefined) bloc.requestAdjustTotalPrice(subject, totalPrice);
  };
  const ways = [
    { name: "打折", take: byDiscount },
    { name: "修改金额", take: byTotal },
    ...(checkPrescriptionFormItemHasExpected(line)
      ? [{ name: "恢复原价", take: async () => bloc.requestAdjustTotalPrice(subject, undefined) }]
      : []),
  ];
  // The sheet answers with positions, which fit `ways` because the names come from that same array
  // in the same order.
  const [chosen] = (await showOptionsBottomSheet({ title: "议价", options: ways.map(({ name }) => name) })) ?? [];
  if (chosen !== undefined) await ways[chosen]?.take();
}

async function askNumber(title: string, placeholder: string, decimals: number): Promise<number | undefined> {
  const text = await ShowInputDialog.show({
    title,
    placeholder,
    maxLength: 9,
    customKeyboardBuilder: new NumberKeyboardBuilder(),
    formatter: [NumberOnlyFormatter(), PrecisionLimitFormatter(decimals)],
  });
  // A cancelled dialog and an empty text both give NaN and thus `undefined`, whereas "0" gives 0.
  const number = Number.parseFloat(text ?? "");
  return Number.isNaN(number) ? undefined : number;
}
