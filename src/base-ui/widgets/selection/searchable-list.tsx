/*
 * Draws rows to choose from, either as a plain list or below a search field that narrows them. The
 * search text is the only state kept here: which entry counts as chosen is asked of the caller
 * through `isChosen`, and taps go back through `onChoose`. `SearchableList` filters the entries,
 * puts the pinned one in front and hands its remaining props on to `ChoiceList`, which draws the
 * rows.
 */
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
  /**
   * Becomes the key of the row, so it has to differ between the entries shown, a pinned one
   * included.
   */
  getKey(entry: T): Key;
  text(entry: T): string;
  /** shown at the end of the row */
  detail?(entry: T): string | undefined;
  /**
   * Without it no row counts as chosen.
   */
  isChosen?(entry: T): boolean;
  /** Whether every row leaves space for the check mark, so that the details line up. */
  hasMarks?: boolean;
  onChoose(entry: T): void;
}

/** A list to choose an entry from. */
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
  // The list view asks for a key by index, so the index must refer to the same array that is
  // passed as its data source.
  return <KivListView dataSource={entries} renderRow={renderRow} getRowKey={(index) => getKey(entries[index]!)} />;
}

export interface SearchableListProps<T> extends Omit<ChoiceListProps<T>, "hasMarks"> {
  /** an entry that is always first, whatever is searched for */
  pinned?: T | undefined;
  placeholder: string;
  /** shown when nothing is found */
  emptyTips?: string;
  /** The texts of an entry that are searched. */
  searchTexts(entry: T): (string | undefined)[];
  /**
   * Required here, because it also decides whether the rows leave space for check marks.
   */
  isChosen(entry: T): boolean;
}

/** A `ChoiceList` below a search field. */
export function SearchableList<T>(props: SearchableListProps<T>): ReactNode {
  const { entries, pinned, placeholder, emptyTips = "没有找到", searchTexts, ...list } = props;
  const [search, setSearch] = useState("");
  // The pinned entry is added after filtering, so it stays when nothing matches, and the empty
  // view can then not appear.
  const matches = entries.filter((entry) => isFoundIn(searchTexts(entry), search));
  const found = pinned === undefined ? matches : [pinned, ...matches];
  // `hasMarks` looks at all entries and not just at the matches, so the column for the check mark
  // doesn't vanish while a search hides the chosen row.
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
