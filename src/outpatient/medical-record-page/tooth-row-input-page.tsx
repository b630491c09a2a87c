/*
 * Lets a doctor edit the text of a record row together with the teeth it is about. The row comes
 * in through the props, text and teeth are then kept apart on the page, and `answer` puts them
 * together again as a new row. Subclasses with many phrases lay them out with `renderInTabs`,
 * which brings the same input along.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { Tab, Tabs } from "@/base-ui/list/tabs";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { DividerLine } from "@/base-ui/views/dividers";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KivToothView } from "@/base-ui/widgets/tooth/kiv-tooth-view";
import { DentistryMedicalRecordItem } from "@/data/medical-record/record-parts";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { userCenter } from "@/user-center/user-center";
import { OutpatientUtils } from "../utils/outpatient-utils";
import { BaseMedicalRecordPage } from "./base-medical-record-page";

export interface ToothRowProps {
  value: DentistryMedicalRecordItem;
}

interface RowTeethProps {
  toothNos: number[];
  onChange: (toothNos: number[]) => void;
}

/** The teeth that a row is about. */
export const RowTeeth = ({ toothNos, onChange }: RowTeethProps): ReactNode => (
  <View style={{ ...KIVStyles.listHorizontalMargin, alignItems: "flex-start", paddingBottom: Sizes.dp8 }}>
    <KivToothView toothNos={toothNos} onChange={onChange} />
  </View>
);

/** Edits one row of a record that can be about certain teeth. Answers the row. */
export abstract class ToothRowInputPage extends BaseMedicalRecordPage<ToothRowProps> {
  static override topMaskHeight(): number {
    return Sizes.dp160;
  }

  override inputValue = StringUtils.readable(this.props.value.value);
  private toothNos: number[] = this.props.value.toothNos ?? [];
  /**
   * Decided once, when the page is created, so the picker stays even if the last tooth is
   * deselected. It reads `toothNos` and must therefore stand below it.
   */
  private readonly showsTeeth = !!userCenter.clinic?.isDentistryClinic || this.toothNos.length > 0;

  override componentDidMount(): void {
    super.componentDidMount();
    OutpatientUtils.asyncOutpatientMedicineRecordTooth.subscribe(() => this.requestRender()).addToDisposableBag(this);
  }

  protected override answer(): unknown {
    const { toothNos } = this;
    const value = StringUtils.stringN2Br(this.inputValue.trim());
    // Later sources win: the row's other fields are kept, while teeth and text come from the page.
    // Copying into a new item leaves the row in the props unchanged.
    return Object.assign(new DentistryMedicalRecordItem(), this.props.value, { toothNos, value });
  }

  private readonly chooseTeeth = (toothNos: number[]): void => {
    // Choosing teeth doesn't pass through the text input, so the change has to be noted here.
    this.hasChanged = true;
    this.toothNos = toothNos;
    this.requestRender();
  };

  protected override renderMedicalRecordInput(): ReactNode {
    // Without teeth the inherited input is used as it is; otherwise its title bar and text field
    // are drawn separately to make room for the picker between them.
    if (!this.showsTeeth) return super.renderMedicalRecordInput();
    return (
      <>
        {this.renderTitleBar()}
        <RowTeeth toothNos={this.toothNos} onChange={this.chooseTeeth} />
        {this.renderTextInput()}
      </>
    );
  }

  /** For pages with more phrases than one can scroll through. */
  protected renderInTabs(tabs: readonly { title: string; content: ReactNode }[]): ReactNode {
    // The input is drawn here already, so content passed in as tabs shouldn't contain it again.
    // Titles serve as keys and must differ.
    return (
      <View style={KIVStyles.flex1}>
        {this.renderMedicalRecordInput()}
        <DividerLine style={KIVStyles.listHorizontalMargin} />
        <Tabs scrollBeginDragInputBlur tabsStyle={{ justifyContent: "space-around" }}>
          {tabs.map(({ title, content }) => (
            <Tab key={title} title={title}>
              <KivScrollView showsVerticalScrollIndicator={false} style={KIVStyles.flex1}>
                {content}
              </KivScrollView>
            </Tab>
          ))}
        </Tabs>
      </View>
    );
  }
}
