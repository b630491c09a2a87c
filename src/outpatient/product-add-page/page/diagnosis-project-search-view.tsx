import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { firstValueFrom } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { BaseComponent } from "@/base-ui/base-component";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { LoadingView } from "@/base-ui/views/loading-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { MedicineSearchInput } from "@/base-ui/widgets/medicine/medicine-search-input";
import { MedicineNotStockRow, MedicineRow } from "@/base-ui/widgets/medicine/medicine-search-rows";
import { delayed } from "@/common-base-module/async";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import type { MedicineAddType } from "../../data/outpatient-constants";
import type { ProductAddPageBloc } from "../bloc/product-add-page-bloc";
import { categoriesOf } from "../bloc/product-categories";

interface Props {
  bloc: ProductAddPageBloc;
  autoFocus: boolean;
}

/** The field that adds products. While it is in use, the catalogue stands above it, by categories. */
export class DiagnosisProjectSearchView extends BaseComponent<Props, { open: boolean }> {
  override state = { open: false };
  private readonly field = createRef<MedicineSearchInput>();

  get searchInput(): KivTextInput | null {
    return this.field.current?._textInput ?? null;
  }

  private readonly handleFocus = (): void => {
    const { bloc } = this.props;
    this.setState({ open: true });
    if (bloc.currentState.currentFocusItem) bloc.requestContinueSearch(false);
  };

  private readonly handleBlur = async (): Promise<void> => {
    // a tap on the catalogue takes the focus away, and gives it back
    await firstValueFrom(delayed(300));
    if (!this.searchInput?.focused) this.setState({ open: false });
  };

  private readonly _onCategoryChanged = (id: MedicineAddType): void => {
    const { bloc } = this.props;
    this.searchInput?.focus();
    if (id !== bloc.currentState.medicineType) bloc.requestUpdateSearchType(id);
  };

  private choose(goods: GoodsInfo): void {
    this.searchInput?.focus();
    this.searchInput?.clear();
    this.props.bloc.requestAddSelectList(goods);
  }

  private renderRow(goods: GoodsInfo): ReactNode {
    const { canCheckWithoutStock, showGoodPrice } = this.props.bloc.currentState;
    const choose = () => this.choose(goods);
    if (goods.inStock) return <MedicineRow goods={goods} showPrice={showGoodPrice} onClick={choose} />;
    return <MedicineNotStockRow goods={goods} onClick={canCheckWithoutStock ? choose : undefined} />;
  }

  private renderCategories(): ReactNode {
    const { medicineType } = this.props.bloc.currentState;
    return (
      <KivScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        style={{ flex: 0, height: Sizes.dp48, ...KIVStyles.bottomLine }}
        contentContainerStyle={{
          ...KIVStyles.rowAlignCenter,
          gap: Sizes.dp8,
          paddingHorizontal: Sizes.listHorizontalMargin,
        }}
      >
        {categoriesOf(userCenter.clinic).map(({ id, title }) => (
          <KivTag key={id} text={title} value={id} checked={id === medicineType} onClick={this._onCategoryChanged} />
        ))}
      </KivScrollView>
    );
  }

  private renderCatalogue(): ReactNode {
    const { bloc } = this.props;
    const { searchList, loading, loadError, hasMore, keyword } = bloc.currentState;
    if (searchList.length > 0)
      return (
        <KivListView
          dataSource={searchList}
          loading={loading}
          getRowKey={(index) => searchList[index]!.scrollKey}
          renderRow={(goods) => this.renderRow(goods)}
          onEndReached={hasMore ? () => bloc.requestLoadMoreData() : undefined}
        />
      );
    if (loading) return <LoadingView size={Sizes.dp20} color={Colors.T4} />;
    const nothing = keyword ? `没有找到“${keyword}”` : "暂无项目";
    return (
      <KivText style={TextStyles.t14NT3} onClick={loadError ? () => bloc.requestReloadData() : undefined}>
        {loadError ? `${errorSummary(loadError)}，点击重试` : nothing}
      </KivText>
    );
  }

  override render(): ReactNode {
    const { bloc, autoFocus } = this.props;
    const { searchList, keyword } = bloc.currentState;
    const isOpen = this.state.open || keyword !== "";
    return (
      <>
        {isOpen && (
          <View style={{ ...KIVStyles.topLine, backgroundColor: Colors.white }}>
            {this.renderCategories()}
            <View
              style={{
                // half a row shows that there are more
                height: Math.min(Math.max(1, searchList.length) * Sizes.dp60, pxToDp(210)),
                ...(searchList.length === 0 && KIVStyles.centerChild),
              }}
            >
              {this.renderCatalogue()}
            </View>
          </View>
        )}
        <MedicineSearchInput
          ref={this.field}
          placeholder="输入项目拼音码"
          maskText="添加项目"
          autoFocus={autoFocus}
          onFocus={this.handleFocus}
          onBlur={() => void this.handleBlur()}
          onChange={(text) => bloc.requestSearchGoods(text)}
        />
      </>
    );
  }
}
