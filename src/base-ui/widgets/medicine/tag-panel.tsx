/*
 * Draws phrases as a grid of buttons and passes on the one that the user taps. Where it goes
 * depends on the settings: into `textInput` if there is one, else to `onChoose`, else to the page
 * around the panel, which closes with it. A tap enters at `choose`; without an input it ends in
 * `answer`, by way of `askForOther` when the user wants to type a value. The panel keeps no
 * selection of its own: the highlight and the first scroll position both follow from the `initial`
 * prop.
 */
import { View } from "@host";
import { createRef, type ReactElement, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../../base-component";
import { KivButton } from "../../buttons/kiv-button";
import { ShowInputDialog } from "../../dialog/input-dialog";
import { keyHeight, keySpacing } from "../../keyboards/keys";
import { closePageOf } from "../../navigator/close-page-of";
import type { KivTextInput } from "../../text-input/kiv-text-input";
import { GridView } from "../../views/grid-view";
import { KivText } from "../../views/kiv-text";
import { KivScrollView } from "../../views/scroll-view";
import { namedOption, otherOption, type UsageOption } from "./usage-options";

export interface TagPanelSettings {
  /** When given, the panel is this input's keyboard. */
  textInput?: KivTextInput | undefined;
  /** When given, the panel is part of a page and stays open after a choice. */
  onChoose?: ((option: UsageOption) => void) | undefined;
  /** the greatest length of a typed value */
  maxLength?: number | undefined;
  /** set it for a panel on a white background */
  tagBgColor?: string | undefined;
  /** shows the title above a keyboard or in a page too, not only in a sheet */
  isShowTitle?: boolean | undefined;
}

interface TagPanelProps extends TagPanelSettings {
  /**
   * The names must differ from each other, since `renderTag` uses them as React keys and as scroll
   * targets.
   */
  options: readonly UsageOption[];
  columns: number;
  /** the present value */
  initial: string;
  /**
   * An empty title draws no heading and leaves the accessibility label unset.
   */
  title: string;
}

/** Phrases to choose one from. The panel can be in a sheet, in a page, or serve as the keyboard of an input. */
export class TagPanel extends BaseComponent<TagPanelProps> {
  /** The panel as the content of a sheet, which answers with the chosen phrase. */
  static createTagPanel(
    options: readonly UsageOption[],
    columns: number,
    initial: UsageOption | string | undefined,
    title: string,
    settings: TagPanelSettings = {},
  ): ReactElement {
    // A missing value and an option without a name both become "", which `isChosen` treats as
    // nothing chosen yet.
    const value = (typeof initial === "string" ? initial : initial?.name) ?? "";
    return <TagPanel {...settings} options={options} columns={columns} initial={value} title={title} />;
  }

  private readonly tags = createRef<KivScrollView>();

  override componentDidMount(): void {
    super.componentDidMount();
    const chosen = this.props.options.find((option) => this.isChosen(option));
    // The name works as a target because `renderTag` sets it as the button's `scrollName`; the two
    // have to stay the same.
    if (chosen?.name) this.tags.current?.scrollChildToVisible(chosen.name, undefined, undefined, false);
  }

  /**
   * The option for typed values counts as chosen if there is a value that no option has. With the
   * options 口服, 外用 and 其他, the value "含服" highlights 其他, "口服" highlights its own button, and ""
   * highlights none.
   */
  private isChosen({ name }: UsageOption): boolean {
    const { options, initial } = this.props;
    if (name === otherOption) return initial !== "" && !options.some((option) => option.name === initial);
    return name === initial;
  }

  private choose(option: UsageOption): void {
    const { textInput, maxLength } = this.props;
    const isOther = option.name === otherOption;
    // The input is checked first, so `onChoose` isn't called when both are given.
    if (!textInput) {
      if (isOther) void this.askForOther(option);
      else this.answer(option);
    } else if (isOther) void textInput.typeFreely(maxLength);
    else {
      // The value goes in before the editing ends, so the input already holds the phrase when it
      // finishes.
      textInput.setValue(option.name ?? "", { shouldChange: true });
      textInput.finishEditing();
    }
  }

  private async askForOther(other: UsageOption): Promise<void> {
    const { title, initial, maxLength } = this.props;
    // The dialog starts with the present value only if that was a typed one. "含服" from the example
    // at `isChosen` can be edited further, while after "口服" the dialog starts empty.
    const value = this.isChosen(other) ? initial : "";
    const name = await ShowInputDialog.show({ title, value, maxLength });
    // No answer and an empty text both end here, so the present value stays as it is and nothing
    // is closed.
    if (name) this.answer(namedOption(name));
  }

  private answer(option: UsageOption): void {
    // The default applies only when `onChoose` is undefined. A caller that gives the callback has
    // to close the panel itself if it should go away.
    const { onChoose = (chosen: UsageOption) => closePageOf(this, chosen) } = this.props;
    onChoose(option);
  }

  /**
   * A title that isn't empty is drawn in a sheet, where neither `textInput` nor `onChoose` is
   * given, and elsewhere only with `isShowTitle`.
   */
  override render(): ReactNode {
    const { options, columns, title, textInput, onChoose, isShowTitle } = this.props;
    return (
      <View
        accessibilityLabel={title || undefined}
        style={{ flexShrink: 1, ...(textInput && { height: "100%", backgroundColor: Colors.keyboardBg }) }}
      >
        {title !== "" && (!(textInput || onChoose) || isShowTitle) && (
          <KivText style={[TextStyles.subTitleStyle2, { paddingTop: Sizes.dp12, paddingHorizontal: Sizes.dp12 }]}>
            {title}
          </KivText>
        )}
        <KivScrollView ref={this.tags} showsVerticalScrollIndicator={false}>
          <GridView
            crossAxisCount={columns}
            crossAxisSpacing={keySpacing}
            mainAxisSpacing={keySpacing}
            style={{ padding: textInput ? keySpacing : Sizes.dp12 }}
          >
            {options.map((option) => this.renderTag(option))}
          </GridView>
        </KivScrollView>
      </View>
    );
  }

  private renderTag(option: UsageOption): ReactNode {
    const { tagBgColor = Colors.white, textInput } = this.props;
    const chosen = this.isChosen(option);
    return (
      <KivButton
        key={option.name}
        scrollName={option.name}
        text={option.name ?? ""}
        textStyle={chosen ? TextStyles.t16NM : TextStyles.t16NT1}
        pressColor={Colors.buttonPressed}
        showShadow={!!textInput}
        style={{
          ...KIVStyles.centerChild,
          height: keyHeight,
          padding: 0,
          borderRadius: Sizes.dp4,
          borderWidth: Sizes.dp1,
          borderColor: chosen ? Colors.mainColor : Colors.transparent,
          backgroundColor: chosen ? Colors.mainColor_08 : tagBgColor,
        }}
        onClick={() => this.choose(option)}
      />
    );
  }
}
