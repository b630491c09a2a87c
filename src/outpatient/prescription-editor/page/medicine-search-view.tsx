import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { Subject } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { BaseComponent } from "@/base-ui/base-component";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { KivText } from "@/base-ui/views/kiv-text";
import { LoadingView } from "@/base-ui/views/loading-view";
import { MedicineSearchInput, type MedicineSearchInputProps } from "@/base-ui/widgets/medicine/medicine-search-input";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { nothingSearched, searchAsTyped } from "./goods-search";

interface SearchStatus {
  keyword: string;
  loading: boolean;
  error?: unknown;
  /** how many were found */
  count: number;
}

/** Says why there are no results below the keyword. */
export const SearchStatusView = ({
  keyword,
  loading,
  error,
  count,
  onRetry,
}: SearchStatus & { onRetry: () => void }): ReactNode => {
  if (!keyword || count > 0) return null;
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

/** The field at the lower end of an editor that adds goods to it, with what was found above. */
export class MedicineSearchView extends BaseComponent<MedicineSearchViewProps> {
  private readonly field = createRef<MedicineSearchInput>();
  private readonly loadDataTrigger = new Subject<string>();
  private status = nothingSearched;

  get searchInput(): KivTextInput | null {
    return this.field.current?._textInput ?? null;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    searchAsTyped(this.loadDataTrigger, (keyword) => this.props.search(keyword))
      .subscribe((status) => {
        this.status = status;
        this.requestRender();
      })
      .addToDisposableBag(this);
  }

  private readonly handleChangeText = (keyword: string): void => this.loadDataTrigger.next(keyword);

  private readonly choose = (goods: GoodsInfo): void => {
    this.searchInput?.clear();
    this.props.onChange(goods);
  };

  override render(): ReactNode {
    const { search: _, placeholder = "输入首字母", maskText = "添加药品", ...field } = this.props;
    const { searchList, ...status } = this.status;
    return (
      <>
        <SearchStatusView {...status} count={searchList.length} onRetry={() => this.handleChangeText(status.keyword)} />
        <MedicineSearchInput
          {...field}
          ref={this.field}
          placeholder={placeholder}
          maskText={maskText}
          medicineList={searchList.filter(({ inStock }) => inStock)}
          medicineNotStockList={searchList.filter(({ inStock }) => !inStock)}
          onSelectItem={this.choose}
          onChange={this.handleChangeText}
        />
      </>
    );
  }
}
