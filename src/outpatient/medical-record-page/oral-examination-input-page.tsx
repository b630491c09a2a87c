/*
 * Lets findings be picked from a keyboard for each subject, besides being typed. The page draws a
 * section for each option group and a FindingField for each of its rows; tapping a field focuses
 * its hidden input, which brings up an OralCavityKeyboard with the columns of that row. A pick
 * travels back from the keyboard through the field to the page, which works it into the text. That
 * text is the one place where findings are kept: a field knows just whether it has the focus.
 */
import { View } from "@host";
import { Component, createRef, type ReactNode } from "react";
import { keyHeight, keySpacing } from "@/base-ui/keyboards/keys";
import { type KeyboardBuilder, KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { TagPanel } from "@/base-ui/widgets/medicine/tag-panel";
import { namedOption } from "@/base-ui/widgets/medicine/usage-options";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { addFinding, DentistryRecordOptions } from "./dentistry-record-options";
import { joinPieces, splitPieces } from "./record-pieces";
import { ToothRowInputPage } from "./tooth-row-input-page";

/** What was found on certain teeth. Findings are chosen subject by subject, or typed. */
export class OralExaminationInputPage extends ToothRowInputPage {
  override pageDisplayName = "口腔检查";

  protected override renderMedicalRecordContent(): ReactNode {
    return DentistryRecordOptions.oralOptions.map(({ label: title, children }) => (
      <View key={title}>
        {this.renderMedicalRecordSubTitle(title)}
        <View style={{ flexDirection: "row", flexWrap: "wrap", gap: Sizes.dp8, padding: Sizes.dp16 }}>
          {children.map((row) => (
            <FindingField
              key={row.label}
              label={row.label}
              columns={row.columns}
              onPick={(picked) => {
                this.hasChanged = true;
                // The text is read when a finding is picked, not when the row is drawn, so a pick
                // builds on what the text says by then. It is split for `addFinding`, which also
                // gets the row to know the subject, and joined again.
                this.setInputValue(joinPieces(addFinding(splitPieces(this.inputValue), row, picked)));
              }}
            />
          ))}
        </View>
      </View>
    ));
  }
}

interface FindingFieldProps {
  label: string;
  /**
   * Each inner array becomes a column of its own on the keyboard, side by side with the others.
   */
  columns: readonly (readonly string[])[];
  onPick: (picked: string) => void;
}

/** A field for one subject. Its findings are chosen on a keyboard. */
class FindingField extends Component<FindingFieldProps, { selected: boolean }> {
  /**
   * Follows the focus of the hidden input and serves the highlight alone. It doesn't tell whether
   * a finding was picked.
   */
  override state = { selected: false };
  private readonly input = createRef<KivTextInput>();
  /**
   * Built once with the field, so columns passed later don't reach it. The arrow function looks up
   * `onPick` at each pick and thus calls the callback of the latest render.
   */
  private readonly keyboard = new OralCavityKeyboard(this.props.columns, (picked) => this.props.onPick(picked));

  /**
   * The hidden input covers the whole field but ignores pointers, so a tap reaches the outer view,
   * whose handler focuses the input. Without `pointerEvents: "none"` the input would take the taps
   * itself.
   */
  override render(): ReactNode {
    const { selected } = this.state;
    return (
      <KivView
        style={{
          ...KIVStyles.rowAlignCenter,
          gap: Sizes.dp4,
          height: Sizes.dp32,
          paddingHorizontal: Sizes.dp12,
          borderRadius: Sizes.dp4,
          borderWidth: Sizes.dp1,
          borderColor: selected ? Colors.mainColor : Colors.P1,
          backgroundColor: selected ? Colors.mainColor_08 : Colors.white,
        }}
        onClick={() => this.input.current?.focus()}
      >
        <KivText style={selected ? TextStyles.t16NM : TextStyles.t16NT1}>{this.props.label}</KivText>
        <IconFontView name="arrow_down" size={Sizes.dp12} color={selected ? Colors.mainColor : Colors.T3} />
        {/* nothing can be typed here: the focus opens the keyboard */}
        <KivTextInput
          ref={this.input}
          maxLength={0}
          enableDefaultToolBar
          customKeyboardBuilder={this.keyboard}
          onFocus={() => this.setState({ selected: true })}
          onBlur={() => this.setState({ selected: false })}
          style={{ ...KIVStyles.absoluteFill, opacity: 0, pointerEvents: "none" }}
        />
      </KivView>
    );
  }
}

/** A keyboard with the findings of one subject. It stays open, so that several can be chosen. */
class OralCavityKeyboard implements KeyboardBuilder {
  constructor(
    private readonly columns: readonly (readonly string[])[],
    private readonly onPick: (picked: string) => void,
  ) {}

  /**
   * Makes room for the column with the most rows, plus a fixed margin. Two columns of 7 and 4
   * findings have 2 keys a row, so 4 and 2 rows, and the height is that of 4. A single column of 7
   * has 3 keys a row and needs 3 rows. There must be at least one column, as `Math.max` of nothing
   * is -Infinity.
   */
  keyboardHeight(): number {
    const keysPerRow = this.columns.length > 1 ? 2 : 3;
    const rows = Math.max(...this.columns.map((values) => Math.ceil(values.length / keysPerRow)));
    return Sizes.dp24 + rows * (keyHeight + keySpacing);
  }

  build(): ReactNode {
    const { columns, onPick } = this;
    // Has to be the same rule as in `keyboardHeight`, or the keys would need more or fewer rows
    // than the height allows for. Several columns share the width, hence fewer keys in each.
    const keysPerRow = columns.length > 1 ? 2 : 3;
    return (
      <View style={{ flexDirection: "row", height: "100%", backgroundColor: Colors.keyboardBg }}>
        {columns.map((values, index) => (
          <View key={index} style={KIVStyles.flex1}>
            {TagPanel.createTagPanel(values.map(namedOption), keysPerRow, undefined, "", {
              onChoose: ({ name = "" }) => onPick(name),
            })}
          </View>
        ))}
      </View>
    );
  }
}
