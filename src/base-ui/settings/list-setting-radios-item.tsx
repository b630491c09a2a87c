/*
 * Places a group of radio buttons in the value area of a settings row; the owner holds the choice
 * and passes it back as check.
 */
import type { ReactNode } from "react";
import { ListSettingItem, type ListSettingItemProps } from "./list-setting-item";
import { RadioButtonGroup } from "./radio-box";

export interface ListSettingRadiosItemProps
  extends Pick<ListSettingItemProps, "title" | "starTitle" | "contentStyle" | "style" | "bottomLine"> {
  /**
   * Each text is label, key and reported value at once, so the options must differ from each
   * other.
   */
  options: string[];
  /** the chosen option */
  check?: string | undefined;
  /**
   * Undefined leaves the buttons enabled, through the default in RadioBox.
   */
  enable?: boolean | undefined;
  marginBetweenItem?: number | undefined;
  onChanged?: ((option: string) => void) | undefined;
}

/** A row with a few options side by side. */
export function ListSettingRadiosItem(props: ListSettingRadiosItemProps): ReactNode {
  const { options, check, enable, marginBetweenItem, onChanged, ...row } = props;
  return (
    <ListSettingItem
      {...row}
      contentBuilder={() => (
        <RadioButtonGroup
          labels={options}
          picked={check}
          enable={enable}
          marginBetweenItem={marginBetweenItem}
          onChanged={onChanged}
        />
      )}
    />
  );
}
