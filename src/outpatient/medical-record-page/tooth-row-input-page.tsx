import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { KivToothView } from "@/base-ui/widgets/tooth/kiv-tooth-view";
import { DentistryMedicalRecordItem } from "@/data/medical-record/record-parts";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { userCenter } from "@/user-center/user-center";
import { BaseMedicalRecordPage } from "./base-medical-record-page";

export interface ToothRowProps {
  value: DentistryMedicalRecordItem;
}

/** Edits one row of a record that can be about certain teeth. Answers the row. */
export abstract class ToothRowInputPage extends BaseMedicalRecordPage<ToothRowProps> {
  static override topMaskHeight(): number {
    return Sizes.dp160;
  }

  override inputValue = StringUtils.stringBr2N(this.props.value.value);
  private toothNos: number[] = this.props.value.toothNos ?? [];
  private readonly showsTeeth = !!userCenter.clinic?.isDentistryClinic || this.toothNos.length > 0;

  override saveInputValue(): void {
    this.onBlur();
    const { toothNos } = this;
    const value = StringUtils.stringN2Br(this.inputValue.trim());
    KIVNavigator.pop(Object.assign(new DentistryMedicalRecordItem(), this.props.value, { toothNos, value }));
  }

  private readonly chooseTeeth = (toothNos: number[]): void => {
    this.toothNos = toothNos;
    this.requestRender();
  };

  protected override renderMedicalRecordInput(): ReactNode {
    if (!this.showsTeeth) return super.renderMedicalRecordInput();
    return (
      <>
        {this.renderTitleBar()}
        <View style={{ ...KIVStyles.listHorizontalMargin, alignItems: "flex-start", paddingBottom: Sizes.dp8 }}>
          <KivToothView toothNos={this.toothNos} onChange={this.chooseTeeth} />
        </View>
        {this.renderTextInput()}
      </>
    );
  }
}
