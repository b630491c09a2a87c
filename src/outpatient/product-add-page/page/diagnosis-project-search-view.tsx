import { createRef, type ReactNode } from "react";
import { firstValueFrom } from "rxjs";
import { BaseComponent } from "@/base-ui/base-component";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { MedicineSearchInput } from "@/base-ui/widgets/medicine/medicine-search-input";
import { delayed } from "@/common-base-module/async";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { Sizes } from "@/theme/sizes";
import type { ProductAddPageBloc } from "../bloc/product-add-page-bloc";
import { ProductCatalogue } from "./product-catalogue";

interface Props {
  bloc: ProductAddPageBloc;
  autoFocus: boolean;
  /** The catalogue takes all the room that the page leaves it. */
  fillsPage?: boolean;
}

/** The field that adds products. While it is in use, the catalogue stands above it, by categories. */
export class DiagnosisProjectSearchView extends BaseComponent<Props> {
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
    // a tap on the catalogue takes the focus away, and gives it back
    await firstValueFrom(delayed(300));
    if (!this.searchInput?.focused) this.props.bloc.requestUpdateSearchFocus(false);
  };

  private readonly choose = (goods: GoodsInfo): void => {
    const { bloc, fillsPage } = this.props;
    this.searchInput?.focus();
    this.searchInput?.clear();
    bloc.requestAddSelectList(goods);
    if (!fillsPage) return;
    // the catalogue would hide what was added
    this.searchInput?.blur();
    bloc.requestUpdateSearchFocus(false);
  };

  override render(): ReactNode {
    const { bloc, autoFocus, fillsPage } = this.props;
    const { searchList, isInSearchMode } = bloc.currentState;
    // half a row shows that there are more
    const height = Math.min(Math.max(1, searchList.length) * Sizes.dp60, pxToDp(210));
    return (
      <>
        {isInSearchMode && (
          <ProductCatalogue
            bloc={bloc}
            height={fillsPage ? undefined : height}
            onCategory={() => this.searchInput?.focus()}
            onChoose={this.choose}
          />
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
