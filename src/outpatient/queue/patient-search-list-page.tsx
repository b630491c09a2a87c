import { createRef, type ReactNode } from "react";
import { debounceTime, distinctUntilChanged, Subject } from "rxjs";
import { BasePage } from "@/base-ui/pages/base-page";
import { AppSearchBar } from "@/base-ui/views/app-search-bar";
import { Colors } from "@/theme/colors";
import { OutpatientListView } from "./outpatient-list-view";

/** Finds consultation sheets of any day, visits and online ones alike. */
export class PatientSearchListPage extends BasePage<{ searchContent?: string | undefined }> {
  private readonly list = createRef<OutpatientListView>();
  private readonly typed = new Subject<string>();

  override pageName(): string {
    return "搜索门诊单";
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
        placeholder="姓名、手机号、就诊号"
        defaultValue={searchContent}
        autoFocus={!searchContent}
        onChangeText={(text) => this.typed.next(text.trim())}
      />
    );
  }

  override renderContent(): ReactNode {
    return <OutpatientListView ref={this.list} searchContent={this.props.searchContent ?? ""} />;
  }
}
