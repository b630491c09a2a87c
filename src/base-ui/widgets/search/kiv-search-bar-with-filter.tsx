import { type ScrollHandle, ScrollView, View } from "@host";
import { createRef, type ReactNode } from "react";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { DropdownArrowView } from "@/base-ui/views/icon-font";
import { Sizes } from "@/theme/sizes";
import { askForValue, needsValue } from "../filter/ask-for-value";
import type { FilterItem, Filters } from "../filter/filters";
import { SearchBarWithFilter } from "./search-bar-with-filter";

/** A search bar that shows the first filter group, the times, as buttons below the field. */
export class KivSearchBarWithFilter extends SearchBarWithFilter {
  private readonly times = createRef<ScrollHandle>();

  protected override changeFilter(selection: Filters): void {
    super.changeFilter(selection);
    const chosen = this.props.filters?.filters[0]?.filters.find(({ select }) => select);
    // a chosen range makes its button longer, and the button that clears it takes room
    if (chosen) this.forceUpdate(() => this.times.current?.scrollChildToVisible(String(chosen.id)));
  }

  private async choose(filters: Filters, chosen: FilterItem): Promise<void> {
    const choice = filters.copy();
    const item = choice.getFilterItemById(chosen.id!)!;
    if (needsValue(item) && !(await askForValue(item))) return;
    choice.check(item);
    this.changeFilter(choice.getSelection());
  }

  protected override renderFilters(filters: Filters): ReactNode {
    return (
      <View style={{ flexDirection: "row" }}>
        {this.renderTimes(filters)}
        {this.renderClearButton(filters)}
      </View>
    );
  }

  private renderTimes(filters: Filters): ReactNode {
    return (
      <ScrollView
        ref={this.times}
        horizontal
        showsHorizontalScrollIndicator={false}
        // extends the buttons' tap area up to the search field, because thumbs tend to tap too high
        style={{ flex: 1, height: Sizes.dp52, marginTop: -Sizes.dp6 }}
        contentContainerStyle={{
          flexDirection: "row",
          alignItems: "flex-start",
          paddingTop: Sizes.dp6,
          gap: Sizes.dp8,
          paddingHorizontal: Sizes.listHorizontalMargin,
        }}
      >
        {filters.filters[0]?.filters.map((item) => (
          <KivTag
            key={item.id}
            scrollName={String(item.id)}
            text={item.displayTitle}
            checked={item.select}
            onClick={() => void this.choose(filters, item)}
          >
            {needsValue(item) && <DropdownArrowView />}
          </KivTag>
        ))}
      </ScrollView>
    );
  }
}
