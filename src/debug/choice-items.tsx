/*
 * Draws settings rows in which one option is chosen, from a sheet or with a switch. The rows don't
 * store the choice: the caller passes its index, gets the new one through `onChoose` and must draw
 * the row again with it.
 */
import type { ReactNode } from "react";
import { KivSwitch } from "@/base-ui/buttons/kiv-switch";
import { ListSettingItem, type ListSettingItemProps, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";

interface ChoiceProps extends Pick<ListSettingItemProps, "title" | "bottomLine"> {
  /** the index of the current option */
  current: number;
  /**
   * The result is ignored, so a callback that returns a promise must handle its own failures.
   */
  onChoose: (index: number) => unknown;
}

/** A row that offers its options in a sheet. */
export function ChoiceItem({ options, current, onChoose, ...row }: ChoiceProps & { options: string[] }): ReactNode {
  const choose = async () => {
    const sheet = { title: row.title, options, initialSelectIndexes: [current] };
    const [chosen] = (await showOptionsBottomSheet(sheet)) ?? [];
    // Compared with undefined because 0, the first option, is a valid choice.
    if (chosen !== undefined) onChoose(chosen);
  };
  return (
    <ListSettingItem {...row} content={options[current]} itemStyle={ListSettingItemStyle.expandIcon} onClick={choose} />
  );
}

/** A row with two options: 0 is off, 1 is on. */
export const SwitchItem = ({ current, onChoose, ...row }: ChoiceProps): ReactNode => (
  <ListSettingItem
    {...row}
    contentStyle={{ alignItems: "flex-end" }}
    contentBuilder={() => <KivSwitch checked={current === 1} onChange={(on) => onChoose(on ? 1 : 0)} />}
  />
);
