/*
 * Shows goods that match a keyword, and searches again as the keyword changes. Keywords from the
 * page's own bar, from an outside field or from a retry all go through one subject, whose stream
 * answers with a status. That status sets the list and then decides between loading, error,
 * results and empty. A tapped row goes to onChange; when the page is opened through show, this
 * closes the panel with the goods as its answer.
 */
import type { ReactNode } from "react";
import { BehaviorSubject } from "rxjs";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseNetworkPage } from "@/base-ui/pages/base-page";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import type { MedicineSearchInputProps } from "@/base-ui/widgets/medicine/medicine-search-input";
import { FoundGoodsRow } from "@/base-ui/widgets/medicine/medicine-search-rows";
import { PinyinSearchBar } from "@/base-ui/widgets/medicine/pinyin-search-bar";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { Colors } from "@/theme/colors";
import { searchAsTyped } from "./goods-search";
import { KeywordBar } from "./search-box";

interface Props extends Pick<MedicineSearchInputProps, "placeholder" | "showPrice" | "canCheckWithoutStock"> {
  search: (keyword: string) => Promise<GoodsInfo[]>;
  onChange: (goods: GoodsInfo) => void;
  /** the first text to search for */
  keyword?: string | undefined;
  /** the field where the keyword is typed; by default, the page has its own */
  searchInput?: KivTextInput | null | undefined;
}

/** The results of a search for goods, above an editor or as a page for choosing one goods. */
export class MedicineSearchPage extends BaseNetworkPage<Props> {
  /**
   * Callers of show can't pass onChange, because here it is what closes the panel and settles the
   * promise.
   */
  static show(options: Omit<Props, "onChange">): Promise<GoodsInfo | undefined> {
    return showBottomPanel(<MedicineSearchPage {...options} onChange={(goods) => void KIVNavigator.pop(goods)} />);
  }

  /**
   * A BehaviorSubject hands its present value to a new subscriber, so the first keyword is
   * searched on mounting without any typing. It also remembers the last keyword for the app bar,
   * the empty text and reloadData.
   */
  private readonly loadDataTrigger = new BehaviorSubject(this.props.keyword ?? "");
  private searchList: GoodsInfo[] = [];

  override componentDidMount(): void {
    super.componentDidMount();
    const { empty, error, loading, show_data } = KIVNetworkPageContentStatus;
    searchAsTyped(this.loadDataTrigger, (keyword) => this.props.search(keyword))
      .subscribe((status) => {
        // Set before the content status, which depends on its length and makes renderContent draw
        // it.
        this.searchList = status.searchList;
        // Loading is checked before the error, so a status that carries both shows as loading.
        if (status.loading) this.setContentStatus(loading);
        else if (status.error) this.setContentStatus(error, status.error);
        else this.setContentStatus(this.searchList.length > 0 ? show_data : empty);
      })
      .addToDisposableBag(this);
  }

  /**
   * The outer editor calls this as well, through its reference to the page. Spaces at the ends are
   * dropped, so " gc " is searched as "gc".
   */
  readonly onChangeKeyword = (keyword: string): void => this.loadDataTrigger.next(keyword.trim());

  override reloadData(): void {
    this.onChangeKeyword(this.loadDataTrigger.value);
  }
  override getShowStatusBar(): boolean {
    return false;
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override getAppBar(): ReactNode {
    const { keyword, placeholder = "输入首字母", searchInput } = this.props;
    // With an outside field the page shows the keyword without an input of its own, and a tap
    // leads back to that field.
    if (searchInput) return <KeywordBar keyword={this.loadDataTrigger.value} onClick={() => searchInput.focus()} />;
    return <PinyinSearchBar placeholder={placeholder} defaultValue={keyword} onChangeText={this.onChangeKeyword} />;
  }

  override emptyContent(): ReactNode {
    // With no keyword there was nothing to find, so the page asks for a name where it would
    // otherwise report an empty result.
    if (this.loadDataTrigger.value) return super.emptyContent();
    return <KivEmptyItemView tips="请输入要添加的项目名称" style={{ paddingTop: 0, justifyContent: "center" }} />;
  }

  private renderListItemView(goods: GoodsInfo): ReactNode {
    const { showPrice, canCheckWithoutStock, onChange } = this.props;
    return (
      <FoundGoodsRow
        goods={goods}
        showPrice={showPrice}
        canCheckWithoutStock={canCheckWithoutStock}
        onClick={() => onChange(goods)}
      />
    );
  }

  override renderContent(): ReactNode {
    // Keeps rows and keys on the same array, even if a later status replaces the field.
    const { searchList } = this;
    return (
      <KivListView
        dataSource={searchList}
        scrollEventThrottle={300}
        getRowKey={(index) => searchList[index]!.scrollKey}
        renderRow={(goods) => this.renderListItemView(goods)}
      />
    );
  }
}
