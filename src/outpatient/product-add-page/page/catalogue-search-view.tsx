import { createRef, type ReactNode } from "react";
import { firstValueFrom } from "rxjs";
import { BaseComponent } from "@/base-ui/base-component";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { MedicineSearchInput } from "@/base-ui/widgets/medicine/medicine-search-input";
import { delayed } from "@/common-base-module/async";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { ProductAddPageBloc } from "../bloc/product-add-page-bloc";
import { ProductCatalogue } from "./product-catalogue";

interface Props {
  bloc: ProductAddPageBloc;
  autoFocus: boolean;
}

/** The field that adds products. While it is in use, the catalogue takes the place of the list above it. */
export class CatalogueSearchView extends BaseComponent<Props> {
  private readonly field = createRef<MedicineSearchInput>();

  get searchInput(): KivTextInput | null {
    return this.field.current?._textInput ?? null;
  }

  private readonly handleFocus = (): void => {
    const { bloc } = this.props;
    bloc.requestUpdateSearchFocus(true);
    if (bloc.currentState.currentFocusItem) bloc.requestContinueSearch(false);
  };

  private readonly handleBlur = async (): Promise<void> => {
    // a tap on the catalogue only takes the focus away for a moment
    await firstValueFrom(delayed(300));
    if (!this.searchInput?.focused) this.props.bloc.requestUpdateSearchFocus(false);
  };

  private readonly choose = (goods: GoodsInfo): void => {
    const { bloc } = this.props;
    this.searchInput?.clear();
    bloc.requestAddSelectList(goods);
    // close the catalogue, because it would hide the added product
    this.searchInput?.blur();
    bloc.requestUpdateSearchFocus(false);
  };

  override render(): ReactNode {
    const { bloc, autoFocus } = this.props;
    return (
      <>
        {bloc.currentState.isInSearchMode && (
          <ProductCatalogue bloc={bloc} onCategory={() => this.searchInput?.focus()} onChoose={this.choose} />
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
