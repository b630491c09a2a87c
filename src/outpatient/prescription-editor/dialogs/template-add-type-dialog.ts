/*
 * Builds a dialog with three buttons, each of which closes it with its own enum value. The caller
 * acts on the answer; nothing on the prescription is changed here.
 */
import { DialogBuilder } from "@/base-ui/dialog/dialog-builder";
import { DialogButtonBuilder } from "@/base-ui/dialog/dialog-buttons";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { TextStyles } from "@/theme/text-styles";
import { MedicineTemplateAddType } from "./medicine-template-add-type";

/** Asks what becomes of the medicines that are on the prescription already. */
export function askTemplateAddType(): Promise<MedicineTemplateAddType | undefined> {
  const { cancel, push, reset } = MedicineTemplateAddType;
  // Returns a handler instead of popping directly, so that the dialog closes on the click and not
  // while the buttons are being built.
  const answer = (type: MedicineTemplateAddType) => () => KIVNavigator.pop(type);
  const button = new DialogButtonBuilder()
    .appendButton({ text: "取消", textStyle: TextStyles.t16NT6, onClick: answer(cancel) })
    .appendButton({ text: "覆盖", textStyle: TextStyles.t16NR2, onClick: answer(reset) })
    .appendButton({ text: "追加", onClick: answer(push) });
  const content = "模板的药品追加在后，还是覆盖？";
  return Object.assign(new DialogBuilder(), { title: "处方中已有药品", content, button }).show();
}
