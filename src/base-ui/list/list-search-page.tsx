/*
 * Turns typing in the app bar into searches of a list that the subclass draws. Each text goes
 * through `typed`, and after a pause `search` is called on whatever view `list` holds. The text
 * given in the props takes another way: it goes straight to `renderList` and never through
 * `typed`.
 */
import { createRef, type ReactNode, type Ref } from "react";
import { debounceTime, distinctUntilChanged, Subject } from "rxjs";
import { Colors } from "@/theme/colors";
import { BasePage } from "../pages/base-page";
import { AppSearchBar } from "../views/app-search-bar";

interface SearchableView {
  search(keyword: string): void;
}

/** A page with a search field above a list of the results. */
export abstract class ListSearchPage<List extends SearchableView, P = object> extends BasePage<
  P & {
    /** the first search text */
    searchContent?: string | undefined;
  }
> {
  private readonly list = createRef<List>();
  private readonly typed = new Subject<string>();

  protected abstract readonly placeholder: string;
  protected abstract renderList(list: Ref<List>, searchContent: string): ReactNode;

  override getBackgroundColor(): string {
    return Colors.white;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Someone who types "a", adds "b" and deletes it again within 300 ms causes no second search
    // for "a". The order matters: `distinctUntilChanged` compares only texts that survived the
    // pause.
    this.typed
      .pipe(debounceTime(300), distinctUntilChanged())
      .subscribe((text) => this.list.current?.search(text))
      .addToDisposableBag(this);
  }

  override getAppBar(): ReactNode {
    const { searchContent } = this.props;
    return (
      <AppSearchBar
        placeholder={this.placeholder}
        defaultValue={searchContent}
        autoFocus={!searchContent}
        onChangeText={(text) => this.typed.next(text.trim())}
      />
    );
  }

  override renderContent(): ReactNode {
    return this.renderList(this.list, this.props.searchContent ?? "");
  }
}
