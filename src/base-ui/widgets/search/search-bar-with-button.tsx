/*
 * Draws a search row whose text is held by the parent. Typed text leaves through `onChange` and
 * has to come back as `value`, which also decides whether the button is there. A tap on the button
 * reports an empty text.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { SearchInput } from "@/base-ui/views/search-input";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

export interface SearchBarWithButtonProps {
  placeholder?: string | undefined;
  /**
   * Undefined and "" both hide the button.
   */
  value?: string | undefined;
  /**
   * Gets "" from the button too, so a parent can't tell it from a field that was emptied by hand.
   */
  onChange: (text: string) => void;
}

/** A search field that covers other content. The button beside it closes the search. */
export const SearchBarWithButton = ({ placeholder, value, onChange }: SearchBarWithButtonProps): ReactNode => (
  <View
    style={{
      ...KIVStyles.rowAlignCenter,
      height: Sizes.dp52,
      paddingHorizontal: Sizes.listHorizontalMargin,
      backgroundColor: Colors.white,
    }}
  >
    <SearchInput placeholder={placeholder} value={value} onChange={onChange} />
    {!!value && (
      <KivView
        blurTextInputWhenClick
        style={{ ...KIVStyles.centerChild, height: "100%", paddingLeft: Sizes.dp16 }}
        onClick={() => onChange("")}
      >
        <KivText style={TextStyles.t16NM}>取消</KivText>
      </KivView>
    )}
  </View>
);
