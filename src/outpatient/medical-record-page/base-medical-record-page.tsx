import { View } from "@host";
import { createElement, createRef, type ReactNode } from "react";
import { keyboardPutAway } from "@/base-business/native/keyboard-listener";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import type { TextFormatter } from "@/base-ui/text-input/formatters";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { UiUtils } from "@/base-ui/utils/ui-utils";
import { DividerLine } from "@/base-ui/views/dividers";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { type ChipTap, KivIntelligenceChip } from "@/base-ui/widgets/kiv-intelligence-chip";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { splitAtAnySeparator } from "./record-pieces";

/** Keeps a text on one line. */
export const withoutLineFeeds: TextFormatter = (_, text) => text.replaceAll("\n", "");

/** A chip whose tap hands back more than its text. */
export interface InfoChip {
  text: string;
  info: unknown;
}

/**
 * Edits one field of a medical record, in a panel over the page that shows the record. It works on a copy and answers
 * with the new value once that is confirmed.
 */
export class BaseMedicalRecordPage<P = object> extends BasePage<P> {
  /** height of what stays visible of the page below */
  static topMaskHeight(): number {
    return UiUtils.getScreenHeight() * 0.2;
  }

  /** Answers with the text, or whatever else the page edits; with nothing when it is closed without confirming. */
  static show<P extends object>(
    this: (new (props: P) => BaseMedicalRecordPage<P>) & { topMaskHeight(): number },
    options: NoInfer<P>,
  ): Promise<any> {
    const page = createRef<BaseMedicalRecordPage<P>>();
    return showBottomPanel(createElement(this, { ...options, ref: page }), {
      topMaskHeight: this.topMaskHeight(),
      dismissWhenTouchOutside: () => page.current?.onBackClick(),
    });
  }

  pageDisplayName = "";
  inputValue = "";
  formatter: TextFormatter | undefined;
  protected readonly maxLength: number = 500;
  /** for pages on which one can only type */
  protected readonly autoFocus: boolean = false;
  protected readonly _textInputRef = createRef<KivTextInput>();
  /** Set it with every change that the user makes. */
  protected hasChanged = false;

  override componentDidMount(): void {
    super.componentDidMount();
    // some phones put the keyboard away without taking the focus from the input
    keyboardPutAway.subscribe(() => this._textInputRef.current?.blur()).addToDisposableBag(this);
  }

  override pageName(): string {
    return this.pageDisplayName;
  }
  override getAppBar(): ReactNode {
    return null;
  }
  override getShowStatusBar(): boolean {
    return false;
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override hasUnsavedWork(): boolean {
    return this.hasChanged;
  }

  override onBackClick(): void {
    void this.leave();
  }

  private async leave(): Promise<void> {
    if (this.hasChanged) {
      const answer = await showQueryDialog("放弃修改？", "填写的内容还没有保存", "放弃");
      if (answer !== DialogIndex.positive) return;
    }
    closePageOf(this);
  }

  /** The user has typed. */
  handleChangeInputValue(text: string): void {
    this.inputValue = text;
  }

  /** Replaces the text, in the input too. */
  protected setInputValue(text: string): void {
    this.inputValue = text;
    this._textInputRef.current?.setValue(text);
  }

  onFocus(): void {}
  onBlur(): void {}

  handleSelectChip(_chip: ChipTap): void {}

  protected _splitString(text: string): string[] {
    return splitAtAnySeparator(text);
  }

  /** What the page answers if it is confirmed now. */
  protected answer(): unknown {
    return this.inputValue;
  }

  override written(): unknown {
    return this.hasChanged ? this.answer() : undefined;
  }

  /** Closes the page with the answer, after `onBlur` has tidied it. */
  saveInputValue(): void {
    this.onBlur();
    KIVNavigator.pop(this.answer());
  }

  override renderContent(): ReactNode {
    return (
      <View style={KIVStyles.flex1}>
        {this.renderMedicalRecordInput()}
        <DividerLine style={KIVStyles.listHorizontalMargin} />
        <KivScrollView showsVerticalScrollIndicator={false} style={KIVStyles.flex1}>
          {this.renderMedicalRecordContent()}
        </KivScrollView>
      </View>
    );
  }

  protected renderMedicalRecordInput(): ReactNode {
    return (
      <>
        {this.renderTitleBar()}
        {this.renderTextInput()}
      </>
    );
  }

  protected renderTitleBar(): ReactNode {
    return (
      <View style={{ ...KIVStyles.rowAlignCenterSpaceBetween, height: Sizes.dp52, paddingLeft: Sizes.dp16 }}>
        <KivText style={TextStyles.t18MT1}>{this.pageDisplayName}</KivText>
        <KivView style={{ padding: Sizes.dp16 }} onClick={() => this.saveInputValue()}>
          <KivText style={TextStyles.t16NM}>确定</KivText>
        </KivView>
      </View>
    );
  }

  protected renderTextInput(): ReactNode {
    return (
      <KivTextInput
        ref={this._textInputRef}
        multiline
        autoFocus={this.autoFocus}
        defaultValue={this.inputValue}
        placeholder={`请输入${this.pageDisplayName}`}
        maxLength={this.maxLength}
        formatter={this.formatter}
        onChangeText={(text) => {
          this.hasChanged = true;
          this.handleChangeInputValue(text);
        }}
        onFocus={() => this.onFocus()}
        onBlur={() => this.onBlur()}
        style={{
          ...KIVStyles.listHorizontalMargin,
          minHeight: Sizes.dp66,
          maxHeight: Sizes.dp132,
          marginBottom: Sizes.dp12,
        }}
      />
    );
  }

  protected renderMedicalRecordContent(): ReactNode {
    return null;
  }

  /** The heading of a group of chips. */
  protected renderMedicalRecordSubTitle(title: string): ReactNode {
    return (
      <KivText
        numberOfLines={1}
        style={[TextStyles.subTitleStyle2, { paddingHorizontal: Sizes.dp16, paddingTop: Sizes.dp16 }]}
      >
        {title}
      </KivText>
    );
  }

  /** A group of chips. */
  protected _createItem(chips: readonly (string | InfoChip)[], type: string): ReactNode {
    return (
      <View
        style={{
          flexDirection: "row",
          flexWrap: "wrap",
          gap: Sizes.dp8,
          paddingHorizontal: Sizes.dp16,
          paddingVertical: Sizes.dp8,
        }}
      >
        {chips.map((chip) => {
          const { text, info } = typeof chip === "string" ? { text: chip, info: chip } : chip;
          return <KivIntelligenceChip key={text} text={text} info={info} type={type} onClick={this.selectChip} />;
        })}
      </View>
    );
  }

  private readonly selectChip = (chip: ChipTap): void => {
    this._textInputRef.current?.blur();
    this.hasChanged = true;
    this.handleSelectChip(chip);
  };
}
