/*
 * Joins the search field of an editor to a page of results. SearchBox owns the field and draws the
 * results through renderResults; typed text goes from the box to the mounted results page, and
 * chosen goods come back through choose, which ends the search and passes them on.
 * SearchStatusView stands apart from this: it turns a plain status into a one-line strip.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { BaseComponent } from "@/base-ui/base-component";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { KivText } from "@/base-ui/views/kiv-text";
import { LoadingView } from "@/base-ui/views/loading-view";
import type { MedicineSearchInputProps } from "@/base-ui/widgets/medicine/medicine-search-input";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicineSearchPage } from "./medicine-search-page";
import { SearchBox } from "./search-box";

interface SearchStatus {
  keyword: string;
  loading: boolean;
  error?: unknown;
  /** how many were found */
  count: number;
}

/** Tells why there are no results for the keyword. */
export const SearchStatusView = ({
  keyword,
  loading,
  error,
  count,
  onRetry,
}: SearchStatus & { onRetry: () => void }): ReactNode => {
  // While a search runs with nothing found so far, the strip stays and shows the spinner in place
  // of the text.
  if (!keyword || count > 0) return null;
  // An error gives its summary and a hint to tap, and the strip then calls onRetry. Zero hits for
  // "gc" give 没有找到“gc”, and a tap does nothing.
  const text = error ? `${errorSummary(error)}，点击重试` : `没有找到“${keyword}”`;
  return (
    <View
      style={{ ...KIVStyles.centerChild, ...KIVStyles.topLine, height: Sizes.dp44, backgroundColor: Colors.white }}
      onClick={error ? onRetry : undefined}
    >
      {loading ? (
        <LoadingView size={Sizes.dp20} color={Colors.T4} />
      ) : (
        <KivText style={TextStyles.t14NT3}>{text}</KivText>
      )}
    </View>
  );
};

export interface MedicineSearchViewProps
  extends Pick<
    MedicineSearchInputProps,
    "placeholder" | "maskText" | "autoFocus" | "showPrice" | "canCheckWithoutStock" | "onFocus"
  > {
  search: (keyword: string) => Promise<GoodsInfo[]>;
  onChange: (goods: GoodsInfo) => void;
}

/** The field at the lower end of an editor that adds goods to it, with its own search. */
export class MedicineSearchView extends BaseComponent<MedicineSearchViewProps> {
  private readonly box = createRef<SearchBox>();
  /**
   * Filled by the ref in renderResults and null again once the page is unmounted, so text typed
   * while no results are drawn is not forwarded.
   */
  private _searchPage: MedicineSearchPage | null = null;

  get searchInput(): KivTextInput | null {
    return this.box.current?.searchInput ?? null;
  }

  /** Ends a search. Answers whether there was one. */
  handleResetSearchStatus(): boolean {
    // Before the box is mounted there is no search to end, and the answer is false.
    return !!this.box.current?.handleResetSearchStatus();
  }

  private readonly choose = (goods: GoodsInfo): void => {
    // The search is ended first, so the editor's handler runs after the box was told to reset.
    this.handleResetSearchStatus();
    this.props.onChange(goods);
  };

  /**
   * The page starts from the text already in the field, since what was typed before it was mounted
   * never reached it. Passing the field also makes the page leave out its own search bar.
   */
  private readonly renderResults = (): ReactNode => {
    const { search, showPrice, canCheckWithoutStock } = this.props;
    return (
      <MedicineSearchPage
        ref={(page) => {
          this._searchPage = page;
        }}
        search={search}
        showPrice={showPrice}
        canCheckWithoutStock={canCheckWithoutStock}
        keyword={this.searchInput?.value}
        searchInput={this.searchInput}
        onChange={this.choose}
      />
    );
  };

  override render(): ReactNode {
    const { placeholder = "输入首字母", maskText = "添加药品", autoFocus, onFocus } = this.props;
    return (
      <SearchBox
        ref={this.box}
        placeholder={placeholder}
        maskText={maskText}
        autoFocus={autoFocus}
        onFocus={onFocus}
        onChange={(keyword) => this._searchPage?.onChangeKeyword(keyword)}
        renderResults={this.renderResults}
      />
    );
  }
}
