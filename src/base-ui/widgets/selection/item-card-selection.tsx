import type { ReactNode } from "react";
import { ListSettingItem, ListSettingItemStyle } from "../../settings/list-setting-item";
import { showBottomPanel } from "../../sheet/bottom-panel";
import { SelectionDialogWithSearch } from "./selection-dialog-with-search";
import { entryText, SingleSelectionDialog } from "./single-selection-dialog";

export enum CardItemType {
  SingleSelection = 1,
  SelectWithSearch = 2,
}

export interface ItemCardSelectionProps<T> {
  /** whether the list is short or has a search field */
  type: CardItemType;
  title: string;
  list: readonly T[];
  /** the member of an entry to show; by default the entry itself */
  filed?: keyof T | undefined;
  selectItem?: T | undefined;
  onSelected(entry: T): void;
}

/** A row of a card whose value is chosen from a list. */
export function ItemCardSelection<T>(props: ItemCardSelectionProps<T>): ReactNode {
  const { type, title, list, filed, selectItem, onSelected } = props;
  const value = selectItem === undefined ? "" : entryText(selectItem, filed);

  const choose = async () => {
    if (type === CardItemType.SingleSelection) {
      const initIndex = list.findIndex((entry) => entryText(entry, filed) === value);
      await SingleSelectionDialog({ list, filed, title, initIndex, onSelected: (index) => onSelected(list[index]!) });
      return;
    }
    const entry = await showBottomPanel<T>(
      <SelectionDialogWithSearch list={list} filed={filed} title={title} selectItem={selectItem} />,
    );
    if (entry !== undefined) onSelected(entry);
  };
  return (
    <ListSettingItem
      title={title}
      content={value}
      contentHint="请选择"
      itemStyle={ListSettingItemStyle.expandIcon}
      onClick={choose}
    />
  );
}
