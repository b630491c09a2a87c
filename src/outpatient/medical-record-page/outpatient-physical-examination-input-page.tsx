/*
 * Edits the findings as one text that grows with each tapped chip. Every section becomes a row of
 * its label and its chips, and a tap comes back with that label, by which the section and its
 * joining rules are found again.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import type { ChipTap } from "@/base-ui/widgets/kiv-intelligence-chip";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseMedicalRecordPage } from "./base-medical-record-page";
import { addFinding, type ChipSection, physicalExaminationSections } from "./physical-examination-findings";

export class OutpatientPhysicalExaminationInputPage extends BaseMedicalRecordPage<{ text?: string | undefined }> {
  override pageDisplayName = "体格检查";
  override inputValue = this.props.text ?? "";

  override handleSelectChip({ type, info }: ChipTap<string>): void {
    // The `!` holds as long as chips carry a label from `physicalExaminationSections` as their
    // type.
    const section = physicalExaminationSections.find(({ label }) => label === type)!;
    // With "血压80mmHg", a tap on 120 gives "血压120/80mmHg"; a third value starts the piece anew.
    this.setInputValue(addFinding(this.inputValue, section, info));
  }

  private _createItemWithLine({ label, value }: ChipSection): ReactNode {
    return (
      <View key={label} style={{ ...KIVStyles.bottomLine, flexDirection: "row", marginLeft: Sizes.dp16 }}>
        <KivText style={[TextStyles.t14NT2, { width: Sizes.dp48, paddingVertical: Sizes.dp14 }]}>{label}</KivText>
        <View style={KIVStyles.flex1}>{this._createItem(value, label)}</View>
      </View>
    );
  }

  protected override renderMedicalRecordContent(): ReactNode {
    return physicalExaminationSections.map((section) => this._createItemWithLine(section));
  }
}
