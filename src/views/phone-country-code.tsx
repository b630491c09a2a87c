/*
 * Shows the country code of a mobile number and lets the user choose another one from a wheel in a
 * bottom sheet. A tap opens `PhoneCountryPicker`, which keeps the selected code in its state and
 * pops it when the choice is confirmed in the title bar. The popped value settles the promise of
 * `showPhoneCountryPicker`, and from there it reaches the owner through `onChange`.
 */
import { type ReactNode, useEffect } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { TouchArea } from "@/base-ui/buttons/touch-area";
import { Wheel } from "@/base-ui/host-views/wheel";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { AgeWheelHelper, PickerSheet, WheelRow } from "@/base-ui/pickers/wheel-sheet";
import { loadPhonePlans } from "@/base-ui/utils/phone-plans";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { COUNTRY_CODE_LIST } from "@/data/country-codes";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

const defaultCode = "86";

/** The country code beside a mobile number. The owner has to store the chosen code and pass it back. */
export function PhoneCountryCodeSelectView({
  code = defaultCode,
  disabled = false,
  onChange,
}: {
  code?: string | undefined;
  disabled?: boolean | undefined;
  onChange?: ((code: string) => void) | undefined;
}): ReactNode {
  // loaded early, to check the number by the rules of its country
  useEffect(() => void loadPhonePlans(), []);
  const choose = async () => {
    const chosen = await showPhoneCountryPicker({ code });
    // A closed sheet gives undefined, and the owner then hears nothing. Confirming the code that
    // was already set does call `onChange`, with the same value.
    if (chosen) onChange?.(chosen);
  };
  return (
    <KivView
      accessibilityLabel="国家或地区代码"
      style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp4 }}
      onClick={disabled ? undefined : choose}
    >
      <TouchArea width={Sizes.dp44} height={Sizes.dp22} />
      <KivText style={TextStyles.t16NT2}>{`+${code}`}</KivText>
      <IconFontView name="arrow_down" size={Sizes.dp16} color={Colors.P1} />
    </KivView>
  );
}

export default PhoneCountryCodeSelectView;

/** Returns the chosen code, or undefined if the sheet is closed. */
export function showPhoneCountryPicker(options: { code: string }): Promise<string | undefined> {
  return KIVNavigator.showBottomSheet<string>(<PhoneCountryPicker {...options} />);
}

/**
 * Has to keep the order and length of `COUNTRY_CODE_LIST`: the wheel reports an index into these
 * texts, and the picker uses it to look up the code in that list. Filtering or sorting only one of
 * them would return the wrong country.
 */
const items = COUNTRY_CODE_LIST.map(({ name, code }) => `${name}+${code}`);

export class PhoneCountryPicker extends BaseComponent<{ code: string }, { code: string }> {
  /**
   * Read from the props once, when the picker is created. Starting with the current code lets the
   * user confirm without turning the wheel.
   */
  override state = { code: this.props.code };

  override render(): ReactNode {
    // The title bar's callback captures this value, so each selection has to go through
    // `setState`: the new render is what gives the callback the new code.
    const { code } = this.state;
    return (
      <PickerSheet height={pxToDp(358)}>
        {AgeWheelHelper.creatTitleBar(() => KIVNavigator.pop(code))}
        <WheelRow>
          <Wheel
            style={{ flex: 1, height: "auto" }}
            items={items}
            // stored codes may be numbers
            initialIndex={COUNTRY_CODE_LIST.findIndex((entry) => entry.code === String(code))}
            onSelectChanged={(index) => this.setState({ code: COUNTRY_CODE_LIST[index]!.code })}
          />
        </WheelRow>
      </PickerSheet>
    );
  }
}
