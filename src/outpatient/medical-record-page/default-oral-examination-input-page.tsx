/*
 * Records an oral examination as entries, each with teeth and findings, plus a free text. The
 * entries live in a mutable object outside React's state, so edits to them run through one method
 * that also updates the chart and renders again. Chips go to the current entry or to the text,
 * depending on the tab they come from. Confirming turns entries and text into one JSON answer.
 */
import { View } from "@host";
import { createRef, Fragment, type ReactNode } from "react";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { Tab, Tabs } from "@/base-ui/list/tabs";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { DividerLine } from "@/base-ui/views/dividers";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import type { ChipTap } from "@/base-ui/widgets/kiv-intelligence-chip";
import { ToothCross } from "@/base-ui/widgets/tooth/tooth-cross";
import { commonToothWidth } from "@/base-ui/widgets/tooth/tooth-numbers";
import { KivToothPanelView } from "@/base-ui/widgets/tooth/tooth-panel";
import type { OralExaminationItem } from "@/data/medical-record/record-parts";
import { toothNosOf } from "@/data/medical-record/tooth-positions";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseMedicalRecordPage } from "./base-medical-record-page";
import { OralExamination } from "./oral-examination";
import { findingsOfTeeth, findingTabs } from "./oral-findings";
import { addPiece } from "./record-pieces";

export interface DefaultOralExaminationProps {
  oralExamination?: OralExaminationItem[] | undefined;
}

/** Findings on teeth, chosen on a chart, and others as text. Answers with their list as JSON text. */
export class DefaultOralExaminationInputPage extends BaseMedicalRecordPage<DefaultOralExaminationProps> {
  static override topMaskHeight(): number {
    return Sizes.dp130;
  }

  /**
   * Has to stay above inputValue, whose initial value is read from it; fields are initialised from
   * top to bottom.
   */
  private readonly examination = new OralExamination(this.props.oralExamination);
  private readonly findings = createRef<KivScrollView>();
  private readonly toothPanel = createRef<KivToothPanelView>();

  override pageDisplayName = "口腔检查";
  override inputValue = this.examination.text;

  protected override answer(): unknown {
    // The base class uses this both for confirming and for unsaved work, so both have the same
    // JSON form. The text is passed in because the input's value is kept by the page, not by the
    // examination.
    return this.examination.toJson(this.inputValue);
  }

  override handleSelectChip({ type, info }: ChipTap<string>): void {
    // Only chips under the chart have the type "tooth". They describe the current entry; with no
    // entry selected they fall through to the text, like the chips of the other tabs.
    if (type === "tooth" && this.examination.current) this.change(() => this.examination.describe(info));
    else {
      this.setInputValue(addPiece(this.inputValue, info));
      // The text stands below the entries and may be out of sight, so it is scrolled into view to
      // show what the chip has added.
      this.findings.current?.scrollChildToVisible("text");
    }
  }

  /** The chart keeps showing the teeth of all entries. */
  private change(edit: () => void): void {
    // Taps on the chart and on entries don't come through the chip handler of the base class, so
    // the change has to be noted here for the question on leaving.
    this.hasChanged = true;
    edit();
    // Must follow the edit, as it reads the teeth that result from it.
    this.toothPanel.current?.asyncToothList(this.examination.allToothNos);
    // The empty state only forces a render. Scrolling waits for the callback, because the name
    // "current" moves to the newly selected row with that render.
    this.setState({}, () => this.findings.current?.scrollChildToVisible("current"));
  }

  private async handleDeleteAllTooth(): Promise<void> {
    const answer = await showQueryDialog("清空全部牙位？", "", "清空");
    // Any answer but the positive one leaves the entries as they are.
    if (answer === DialogIndex.positive) this.change(() => this.examination.clear());
  }

  override renderContent(): ReactNode {
    // Unlike in the base class, the area below the line doesn't scroll as a whole. Each tab
    // scrolls its own chips, so the chart stays in place above the findings.
    return (
      <View style={KIVStyles.flex1}>
        {this.renderMedicalRecordInput()}
        <DividerLine style={KIVStyles.listHorizontalMargin} />
        <View style={{ flexGrow: 1, flexShrink: 1, flexBasis: pxToDp(410) }}>
          <Tabs scrollEnabled={false} scrollBeginDragInputBlur tabsStyle={{ justifyContent: "space-around" }}>
            <Tab title="牙齿">{this.renderToothTab()}</Tab>
            {findingTabs.map(({ title, groups }) => (
              <Tab key={title} title={title}>
                {this.createNormalTab(groups, title)}
              </Tab>
            ))}
          </Tabs>
        </View>
      </View>
    );
  }

  protected override renderMedicalRecordInput(): ReactNode {
    const { entries } = this.examination;
    // One width for the tooth crosses of all entries, so that the descriptions beside them start
    // at the same place.
    const toothWidth = commonToothWidth(entries.map((entry) => toothNosOf(entry)));
    return (
      <>
        {this.renderTitleBar()}
        {/* as high without entries, so that the chart keeps its place; on a small screen it shrinks in favour of
            the chart */}
        <KivScrollView
          ref={this.findings}
          style={{ flexGrow: 0, flexShrink: 100, flexBasis: Sizes.dp132, minHeight: Sizes.dp66 }}
        >
          {entries.map((entry, index) => this.renderEntry(entry, index, toothWidth))}
          <View scrollName="text" style={{ paddingTop: Sizes.dp8 }}>
            {this.renderTextInput()}
          </View>
        </KivScrollView>
      </>
    );
  }

  private renderEntry(entry: OralExaminationItem, index: number, toothWidth: number): ReactNode {
    // An entry without findings joins to an empty string, so the row shows the prompt 选择检查所见
    // instead, in another text style.
    const { describes = [] } = entry;
    // Compares the objects themselves, not their contents: two entries with equal teeth and
    // findings still count as different, and one row at most is highlighted unless the same object
    // is listed twice.
    const isCurrent = entry === this.examination.current;
    return (
      <KivView
        key={index}
        scrollName={isCurrent ? "current" : undefined}
        style={{
          ...KIVStyles.rowAlignCenter,
          minHeight: Sizes.dp44,
          paddingLeft: Sizes.dp12,
          backgroundColor: isCurrent ? Colors.mainColor_08 : undefined,
        }}
        onClick={() => this.change(() => this.examination.select(entry))}
      >
        <ToothCross toothNos={toothNosOf(entry)} width={toothWidth} />
        <KivText
          style={[describes.length > 0 ? TextStyles.t16NT1 : TextStyles.t16NT3, { flex: 1, marginLeft: Sizes.dp4 }]}
        >
          {describes.join("，") || "选择检查所见"}
        </KivText>
        <KivView
          airTestKey="删除"
          style={{ ...KIVStyles.centerChild, width: Sizes.dp48, height: Sizes.dp44 }}
          onClick={() => this.change(() => this.examination.remove(entry))}
        >
          <IconFontView name="cross_small" size={Sizes.dp16} color={Colors.T3} />
        </KivView>
      </KivView>
    );
  }

  /**
   * The button 清空 appears from two entries on; a single one can be removed with the cross in its
   * row. The chart gets the teeth of all entries, not just those of the current one.
   */
  private renderToothTab(): ReactNode {
    return (
      <View style={KIVStyles.flex1}>
        <View>
          <KivToothPanelView
            ref={this.toothPanel}
            toothNos={this.examination.allToothNos}
            hiddenTopPanel
            permanentOnly
            backgroundColor={Colors.white}
            style={{ height: undefined, paddingTop: Sizes.dp8, paddingBottom: 0 }}
            onChange={(toothNos) => this.change(() => this.examination.choose(toothNos))}
          />
          {this.examination.entries.length > 1 && (
            <KivView
              style={{ position: "absolute", right: 0, bottom: 0, padding: Sizes.dp12 }}
              onClick={() => void this.handleDeleteAllTooth()}
            >
              <KivText style={TextStyles.t14NM}>清空</KivText>
            </KivView>
          )}
        </View>
        {this.createNormalTab([findingsOfTeeth], "tooth")}
      </View>
    );
  }

  /**
   * The type travels with each chip back to handleSelectChip. The tooth tab passes "tooth", the
   * others their title, so a tab titled "tooth" would send its chips to the entries. Lines stand
   * only between groups: three groups get two.
   */
  private createNormalTab(groups: readonly (readonly string[])[], type: string): ReactNode {
    return (
      <KivScrollView showsVerticalScrollIndicator={false} style={KIVStyles.flex1}>
        {groups.map((texts, index) => (
          <Fragment key={index}>
            {index > 0 && <DividerLine style={KIVStyles.listHorizontalMargin} />}
            {this._createItem(texts, type)}
          </Fragment>
        ))}
      </KivScrollView>
    );
  }
}
