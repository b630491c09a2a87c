import { View } from "@host";
import { type Key, type ReactNode, useState } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivListView } from "../../list/kiv-list-view";
import { isFoundIn } from "../../utils/text-search";
import { AppSearchBar } from "../../views/app-search-bar";
import { KivEmptyItemView } from "../../views/empty-view";
import { PositiveSelectView } from "../../views/icon-font";
import { KivText } from "../../views/kiv-text";
import { KivView } from "../../views/kiv-view";

interface ChoiceListProps<T> {
  entries: readonly T[];
  getKey(entry: T): Key;
  text(entry: T): string;
  /** at the end of the row */
  detail?(entry: T): string | undefined;
  isChosen?(entry: T): boolean;
  /** Every row leaves room for the mark of the chosen one, so that the details end on one line. */
  hasMarks?: boolean;
  onChoose(entry: T): void;
}

/** A list to choose from. */
export function ChoiceList<T>(props: ChoiceListProps<T>): ReactNode {
  const { entries, getKey, text, detail, isChosen = () => false, hasMarks, onChoose } = props;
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
  return <KivListView dataSource={entries} renderRow={renderRow} getRowKey={(index) => getKey(entries[index]!)} />;
}

export interface SearchableListProps<T> extends Omit<ChoiceListProps<T>, "hasMarks"> {
  /** stands before the entries, whatever is searched for */
  pinned?: T | undefined;
  placeholder: string;
  /** when nothing is found */
  emptyTips?: string;
  /** A search finds the entries that have it in one of these texts. */
  searchTexts(entry: T): (string | undefined)[];
  isChosen(entry: T): boolean;
}

/** The same below the field that shortens it. */
export function SearchableList<T>(props: SearchableListProps<T>): ReactNode {
  const { entries, pinned, placeholder, emptyTips = "没有找到", searchTexts, ...list } = props;
  const [search, setSearch] = useState("");
  const matches = entries.filter((entry) => isFoundIn(searchTexts(entry), search));
  const found = pinned === undefined ? matches : [pinned, ...matches];
  return (
    <View style={{ flex: 1, backgroundColor: Colors.white }}>
      <AppSearchBar showBackIcon={false} placeholder={placeholder} onChangeText={setSearch} />
      <View accessibilityLabel="kiv-list-view" style={{ ...KIVStyles.listHorizontalMargin, flex: 1 }}>
        {found.length > 0 ? (
          <ChoiceList {...list} entries={found} hasMarks={entries.some(list.isChosen)} />
        ) : (
          <KivEmptyItemView type="search" tips={emptyTips} style={{ paddingTop: Sizes.dp64 }} />
        )}
      </View>
    </View>
  );
}
