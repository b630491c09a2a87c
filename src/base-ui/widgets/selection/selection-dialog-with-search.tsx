import { View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { BaseComponent } from "../../base-component";
import { KIVNavigator } from "../../navigator/kiv-navigator";
import { BottomSheetHelper } from "../../sheet/sheet-bars";
import { SafeAreaBottomView } from "../../views/safe-area-view";
import { SearchableList } from "./searchable-list";
import { entryText, type SingleSelectionOptions } from "./single-selection-dialog";

export interface SelectionDialogWithSearchProps<T> extends Pick<SingleSelectionOptions<T>, "list" | "filed" | "title"> {
  /** the present choice */
  selectItem?: T | readonly T[] | undefined;
  /** "multiple": taps mark entries, and a button confirms them */
  selectionModel?: "single" | "multiple" | undefined;
}

/** Compares the content too, because the caller's record may be a copy of the one in the list. */
const isSame = (one: unknown, other: unknown) => one === other || JSON.stringify(one) === JSON.stringify(other);

/** A long list with a search field in a bottom panel. Answers with the chosen entry, or with a list of several. */
export class SelectionDialogWithSearch<T> extends BaseComponent<
  SelectionDialogWithSearchProps<T>,
  { currentSelectItem: readonly T[] }
> {
  override state = { currentSelectItem: [this.props.selectItem ?? []].flat() as T[] };

  private readonly choose = (entry: T): void => {
    if (this.props.selectionModel !== "multiple") {
      KIVNavigator.pop(entry);
      return;
    }
    this.setState(({ currentSelectItem: chosen }) => {
      const others = chosen.filter((other) => !isSame(other, entry));
      return { currentSelectItem: others.length < chosen.length ? others : [...chosen, entry] };
    });
  };

  override render(): ReactNode {
    const { list = [], filed, title = "", selectionModel } = this.props;
    const { currentSelectItem } = this.state;
    const text = (entry: T) => entryText(entry, filed);
    return (
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        {BottomSheetHelper.createTitleBar(`选择${title}`)}
        <SearchableList
          entries={list}
          placeholder={`搜索${title}`}
          searchTexts={(entry) => [text(entry)]}
          getKey={(entry) => list.indexOf(entry)}
          text={text}
          isChosen={(entry) => currentSelectItem.some((chosen) => isSame(chosen, entry))}
          onChoose={this.choose}
        />
        {selectionModel === "multiple" &&
          BottomSheetHelper.createBottomBar({
            hideWhenKeyboardShow: false,
            onClick: () => KIVNavigator.pop(currentSelectItem),
          })}
        <SafeAreaBottomView />
      </View>
    );
  }
}
