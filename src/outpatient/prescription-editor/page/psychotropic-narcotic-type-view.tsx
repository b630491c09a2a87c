import type { ReactNode } from "react";
import { DropdownArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import type { PrescriptionWesternForm } from "@/outpatient/data/prescription/prescription-forms";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { prescriptionTypeText } from "../../orders/line-texts";

interface Props {
  form: PrescriptionWesternForm;
  /** Asks for another type. Without it the type is only shown, and only if it isn't the ordinary one. */
  onClick?: (() => void) | undefined;
}

/** The type of a prescription: 普通, 儿科, 麻醉 ... */
export function PsychotropicNarcoticTypeView({ form, onClick }: Props): ReactNode {
  const type = prescriptionTypeText(form);
  const color = form.isNeedPsychotropicNarcoticEmployee ? Colors.Y2 : undefined;
  if (!onClick) return type ? <StatusTag text={type} color={color} /> : null;
  return (
    <KivView
      airTestKey="处方类型"
      style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp44, gap: Sizes.dp2 }}
      onClick={onClick}
    >
      <KivText style={color ? TextStyles.t14NY1 : TextStyles.t14NT2}>{type || "普通"}处方</KivText>
      <DropdownArrowView />
    </KivView>
  );
}
