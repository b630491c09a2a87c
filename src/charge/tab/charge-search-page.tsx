import { createRef, type ReactNode } from "react";
import { debounceTime, distinctUntilChanged, Subject } from "rxjs";
import { BasePage } from "@/base-ui/pages/base-page";
import { AppSearchBar } from "@/base-ui/views/app-search-bar";
import { Colors } from "@/theme/colors";
import { ChargeListView } from "./charge-list-view";

/** Finds charge sheets of any day and state. */
export class ChargeSearchPage extends BasePage<{ searchContent?: string | undefined }> {
  private readonly list = createRef<ChargeListView>();
  private readonly typed = new Subject<string>();

  override pageName(): string {
    return "搜索收费单";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.typed
      .pipe(debounceTime(300), distinctUntilChanged())
      .subscribe((text) => this.list.current?.search(text))
      .addToDisposableBag(this);
  }

  override getAppBar(): ReactNode {
    const { searchContent } = this.props;
    return (
      <AppSearchBar
        placeholder="姓名/手机/项目/诊号"
        defaultValue={searchContent}
        autoFocus={!searchContent}
        onChangeText={(text) => this.typed.next(text.trim())}
      />
    );
  }

  override renderContent(): ReactNode {
    return <ChargeListView ref={this.list} searchContent={this.props.searchContent ?? ""} />;
  }
}
