/*
 * Edits a single text, with optional groups of phrases below the input that can be tapped instead
 * of typed. The title, the starting text and the phrases come from the props, while the base page
 * holds the input value. A tapped phrase is appended to whatever the input contains at that
 * moment, so typed text is kept.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import type { ChipTap } from "@/base-ui/widgets/kiv-intelligence-chip";
import { BaseMedicalRecordPage } from "@/outpatient/medical-record-page/base-medical-record-page";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";

interface TreatmentInfoProps {
  title: string;
  text?: string | undefined;
  /** phrases in groups; a tap adds one to the text */
  labels?: readonly (readonly string[])[] | undefined;
}

const separator = "，";

/**
 * Appends the phrase after a separator, or returns it alone for an empty text: "A，B" and "C" give
 * "A，B，C". A phrase that is already there is added again.
 */
export const withPhrase = (text: string, phrase: string): string =>
  [...(text === "" ? [] : text.trim().split(separator)), phrase].join(separator);

/** Edits one text about an execution: the effect of the treatment, or a remark. */
export class TreatmentInfoInputPage extends BaseMedicalRecordPage<TreatmentInfoProps> {
  static override topMaskHeight(): number {
    return Sizes.dp160;
  }

  override pageDisplayName = this.props.title;
  override inputValue = this.props.text ?? "";
  /**
   * The input takes the focus at once if there are no phrases; otherwise it waits, which leaves
   * the phrases in view.
   */
  protected override readonly autoFocus = !this.props.labels?.length;

  override handleSelectChip({ info }: ChipTap<string>): void {
    this.setInputValue(withPhrase(this.inputValue, info));
  }

  protected override renderMedicalRecordContent(): ReactNode {
    const { labels = [] } = this.props;
    return labels.map((group, index) => (
      <View key={index} style={[{ paddingVertical: Sizes.dp4 }, index < labels.length - 1 && KIVStyles.bottomLine]}>
        {this._createItem(group, String(index))}
      </View>
    ));
  }
}
