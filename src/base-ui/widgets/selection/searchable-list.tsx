import { View } from "@host";
import { type Key, type ReactNode, useState } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivListView } from "../../list/kiv-list-view";
import { AppSearchBar } from "../../views/app-search-bar";
import { KivEmptyItemView } from "../../views/empty-view";
import { PositiveSelectView } from "../../views/icon-font";
import { KivText } from "../../views/kiv-text";
import { KivView } from "../../views/kiv-view";

export interface SearchableListProps<T> {
  entries: readonly T[];
  /** stands before them, whatever is searched for */
  pinned?: T | undefined;
  placeholder: string;
  /** when nothing is found */
  emptyTips?: string;
  /** A search finds the entries that have it in one of these texts. */
  searchTexts(entry: T): (string | undefined)[];
  getKey(entry: T): Key;
  text(entry: T): string;
  /** at the end of the row */
  detail?(entry: T): string | undefined;
  isChosen(entry: T): boolean;
  onChoose(entry: T): void;
}

/** A list to choose from, and above it the field that shortens it. */
export function SearchableList<T>(props: SearchableListProps<T>): ReactNode {
  const { entries, placeholder, emptyTips = "没有找到", searchTexts, getKey, text, detail, isChosen, onChoose } = props;
  const [search, setSearch] = useState("");
  const wanted = search.trim().toLowerCase();
  const matches = entries.filter((entry) => searchTexts(entry).some((part) => part?.toLowerCase().includes(wanted)));
  const found = props.pinned === undefined ? matches : [props.pinned, ...matches];
  // then every row leaves room for the mark, so that the details end on one line
  const hasMarks = entries.some(isChosen);

  const renderRow = (entry: T, index: number) => (
    <KivView
      style={{
        ...KIVStyles.rowAlignCenter,
        ...KIVStyles.topLine,
        borderTopWidth: index > 0 ? Sizes.dpHalf : 0,
        gap: Sizes.dp12,
        minHeight: Sizes.listItemHeight,
      }}
      onClick={() => onChoose(entry)}
    >
      <KivText style={[isChosen(entry) ? TextStyles.t16NM : TextStyles.t16NT1, { flex: 1 }]}>{text(entry)}</KivText>
      {detail && <KivText style={TextStyles.t14NT3}>{detail(entry)}</KivText>}
      {hasMarks && (
        <View style={{ width: Sizes.dp16 }}>{isChosen(entry) && <PositiveSelectView size={Sizes.dp16} />}</View>
      )}
    </KivView>
  );
  return (
    <View style={{ flex: 1, backgroundColor: Colors.white }}>
      <AppSearchBar showBackIcon={false} placeholder={placeholder} onChangeText={setSearch} />
      <View accessibilityLabel="kiv-list-view" style={{ ...KIVStyles.listHorizontalMargin, flex: 1 }}>
        {found.length > 0 ? (
          <KivListView dataSource={found} renderRow={renderRow} getRowKey={(index) => getKey(found[index]!)} />
        ) : (
          <KivEmptyItemView type="search" tips={emptyTips} style={{ paddingTop: Sizes.dp64 }} />
        )}
      </View>
    </View>
  );
}
