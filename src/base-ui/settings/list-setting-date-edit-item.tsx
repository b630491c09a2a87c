import type { ReactNode } from "react";
import { TimeUtils } from "@/common-base-module/time-utils";
import { TimePicker } from "../pickers/time-picker";
import { ListSettingItem, type ListSettingItemProps } from "./list-setting-item";

export interface ListSettingDateEditItemProps extends Omit<ListSettingItemProps, "content" | "onClick"> {
  date?: Date | undefined;
  editable?: boolean | undefined;
  /** The row shows the new day only after its owner has passed it. */
  onChanged?: ((date: Date) => void) | undefined;
}

/** A row with a date. */
export function ListSettingDateEditItem(props: ListSettingDateEditItemProps): ReactNode {
  const { date, editable = true, onChanged, ...row } = props;
  const choose = async () => {
    const chosen = await TimePicker.show(date);
    if (chosen) onChanged?.(chosen);
  };
  return <ListSettingItem {...row} content={TimeUtils.formatDate(date)} onClick={editable ? choose : undefined} />;
}
