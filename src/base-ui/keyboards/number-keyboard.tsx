/*
 * Shows digits on the left, and units above a confirm key on the right. The builder hands its
 * options and the input to a memoised keyboard. Digits go straight to the input, while a tapped
 * unit is only reported through onChangeUnit: the keyboard keeps no choice of its own, so the new
 * unit is marked once it comes back as selectUnit.
 */
import { type ScrollHandle, ScrollView, View } from "@host";
import { createRef, memo, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../base-component";
import { KivButton } from "../buttons/kiv-button";
import type { KeyboardBuilder, KivTextInput } from "../text-input/kiv-text-input";
import { pxToDp } from "../utils/ui-utils";
import { GridView } from "../views/grid-view";
import { CharacterKey, DeleteKey, Key, keyHeight, keySpacing } from "./keys";

const rows = 4;
/**
 * There is a gap above the first row and below the last as well, so four rows have five gaps: 4 *
 * 44 + 5 * 6 = 206, before conversion by pxToDp.
 */
export const kKeyboardHeight = rows * keyHeight + (rows + 1) * keySpacing;

/** With more units than this the list scrolls. Half a key stays visible to show that there are more. */
const visibleUnits = 3;
/**
 * Two whole keys, two gaps and half of the third key: 2.5 * 44 + 2 * 6 = 122, before conversion by
 * pxToDp.
 */
const scrolledUnitsHeight = 2.5 * keyHeight + 2 * keySpacing;

export interface NumberKeyboardOptions {
  /** the chosen unit */
  selectUnit?: string | undefined;
  unitList?: string[] | undefined;
  onChangeUnit?: ((unit: string) => void) | undefined;
  /** Called when the user leaves the input by the confirm key, but not by a tap elsewhere. */
  onConfirm?: (() => void) | undefined;
}

/** A keyboard with digits, decimal point and units. The input's formatters decide what may be typed. */
export class NumberKeyboardBuilder implements KeyboardBuilder {
  constructor(private readonly options: NumberKeyboardOptions = {}) {}

  build(textInput: KivTextInput): ReactNode {
    return <KeptNumberKeyboard {...this.options} textInput={textInput} />;
  }

  keyboardHeight(): number {
    return kKeyboardHeight;
  }
}

/** The keyboard is drawn again when the unit changes, but not its keys. */
const NumberKeys = memo(({ textInput }: { textInput: KivTextInput }) => (
  <GridView
    style={{ flex: 1 }}
    crossAxisCount={3}
    itemHeight={keyHeight}
    crossAxisSpacing={keySpacing}
    mainAxisSpacing={keySpacing}
  >
    {[..."123456789.0"].map((character) => (
      <CharacterKey key={character} character={character} textInput={textInput} style={fillsCell} />
    ))}
    <DeleteKey textInput={textInput} style={fillsCell} />
  </GridView>
));

export class NumberKeyboard extends BaseComponent<NumberKeyboardOptions & { textInput: KivTextInput }> {
  private readonly units = createRef<ScrollHandle>();

  override componentDidMount(): void {
    super.componentDidMount();
    const { selectUnit } = this.props;
    // Runs only after mounting, so a unit chosen later does not move the list. The unit is found
    // by the scrollName of its key; without units there is no list and the ref is empty.
    if (selectUnit) this.units.current?.scrollChildToVisible(selectUnit, undefined, undefined, false);
  }

  private renderUnits(): ReactNode {
    const { unitList = [], selectUnit, onChangeUnit } = this.props;
    if (!unitList.length) return null;
    // Three units take their natural height, 3 * 44 + 2 * 6 = 144. A fourth fixes the height at
    // 122, and the confirm key, which fills the rest of the column, grows accordingly.
    const scrolls = unitList.length > visibleUnits;
    return (
      <ScrollView
        ref={this.units}
        showsVerticalScrollIndicator={false}
        style={{ flex: 0, height: scrolls ? scrolledUnitsHeight : undefined, marginBottom: keySpacing }}
        contentContainerStyle={{ gap: keySpacing }}
      >
        {unitList.map((unit) => {
          const selected = unit === selectUnit;
          return (
            <Key
              key={unit}
              scrollName={unit}
              text={unit}
              textStyle={selected ? TextStyles.t16NM : TextStyles.t16NT4}
              style={selected ? { ...unitKey, ...selectedUnitKey() } : unitKey}
              onClick={() => {
                // A tap on the chosen unit is ignored, so onChangeUnit hears only of a different
                // one.
                if (!selected) onChangeUnit?.(unit);
              }}
            />
          );
        })}
      </ScrollView>
    );
  }

  override render(): ReactNode {
    const { textInput } = this.props;
    return (
      <View
        accessibilityLabel="数字键盘"
        style={{
          flexDirection: "row",
          height: kKeyboardHeight,
          padding: keySpacing,
          backgroundColor: Colors.keyboardBg,
        }}
      >
        <NumberKeys textInput={textInput} />
        <View style={{ width: pxToDp(81), marginLeft: keySpacing }}>
          {this.renderUnits()}
          <KivButton
            text="确认"
            textStyle={TextStyles.t18MW}
            showShadow
            pressColor={Colors.mainColorPress}
            style={{ flex: 1, borderRadius: Sizes.dp4, backgroundColor: Colors.mainColor }}
            onClick={() => {
              // Editing is finished first, so onConfirm runs after the input has handled its end.
              textInput.finishEditing();
              this.props.onConfirm?.();
            }}
          />
        </View>
      </View>
    );
  }
}

/** A key changes nothing on the keyboard itself. */
const KeptNumberKeyboard = memo(NumberKeyboard);

/**
 * Made once for the module, so that the memoised keys get the same object at each drawing.
 */
const fillsCell = { flex: 1 };
const unitKey = { height: keyHeight };
/**
 * A function, so the colours are read when a unit is drawn and not when the module loads.
 */
const selectedUnitKey = () => ({
  borderWidth: Sizes.dp1,
  borderColor: Colors.mainColor,
  backgroundColor: Colors.mainColor_08,
});
