/*
 * Puts a text input into the value area of a settings row. The props are handed on to
 * ListSettingItem, but the contentBuilder set here takes the place of its plain text, so content
 * and contentHint serve as the input's default value and placeholder.
 */
import type { StyleProp } from "@host";
import type { ReactNode } from "react";
import { flattenStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { KivTextInput, type KivTextInputProps } from "../text-input/kiv-text-input";
import { ListSettingItem, type ListSettingItemProps } from "./list-setting-item";

/**
 * Callers can't pass contentBuilder, since the component sets its own to draw the input.
 */
export interface ListSettingEditItemProps
  extends Omit<ListSettingItemProps, "contentBuilder" | "onClick">,
    Pick<
      KivTextInputProps,
      "editable" | "maxLength" | "keyboardType" | "formatter" | "customKeyboardBuilder" | "multiline"
    > {
  textInputStyle?: StyleProp;
  /** called with each change of the text */
  onChanged?: ((text: string) => void) | undefined;
}

/** A row with a text input. */
export function ListSettingEditItem(props: ListSettingEditItemProps): ReactNode {
  const { content, contentHint, editable, maxLength, keyboardType, formatter, textInputStyle, onChanged } = props;
  // A single-line input fills the row's full height. A multiline one gets no fixed height here and
  // has vertical padding instead.
  const size = props.multiline ? { paddingVertical: Sizes.dp13 } : { height: Sizes.listItemHeight };
  return (
    <ListSettingItem
      {...props}
      // no padding, so that the whole height of the row can be tapped
      contentStyle={{ paddingVertical: 0, ...flattenStyles(props.contentStyle) }}
      contentBuilder={() => (
        <KivTextInput
          defaultValue={content}
          placeholder={contentHint}
          editable={editable}
          maxLength={maxLength}
          keyboardType={keyboardType}
          formatter={formatter}
          customKeyboardBuilder={props.customKeyboardBuilder}
          multiline={props.multiline}
          style={{ ...size, ...flattenStyles(textInputStyle) }}
          onChangeText={onChanged}
        />
      )}
    />
  );
}
