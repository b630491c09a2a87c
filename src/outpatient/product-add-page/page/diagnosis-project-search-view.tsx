/*
 * Wraps a search box around the product catalogue, which it supplies as the box's results. Typed
 * text goes to the bloc as a search, and the bloc's keyword comes back to the bar above the
 * catalogue. The bloc is also told whenever the results appear or disappear. A chosen product ends
 * the search first and is then handed to the bloc.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { BlocBuilder } from "@/bloc/bloc-builder";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { Colors } from "@/theme/colors";
import { KeywordBar, SearchBox } from "../../prescription-editor/page/search-box";
import type { ProductAddPageBloc } from "../bloc/product-add-page-bloc";
import { ProductCatalogue } from "./product-catalogue";

interface Props {
  bloc: ProductAddPageBloc;
  autoFocus: boolean;
}

/** The field that adds products. What it finds lies over the page, by categories. */
export class DiagnosisProjectSearchView extends BaseComponent<Props> {
  private readonly box = createRef<SearchBox>();

  /** Ends a search. Answers whether there was one. */
  handleResetSearchStatus(): boolean {
    // Before the box is mounted the ref is empty, so this answers false, the same as when no
    // search is going on.
    return !!this.box.current?.handleResetSearchStatus();
  }

  private readonly handleFocus = (): void => {
    const { bloc } = this.props;
    // Without an open product there is nothing to leave, so the request is skipped.
    if (bloc.currentState.currentFocusItem) bloc.requestContinueSearch(false);
  };

  private readonly choose = (goods: GoodsInfo): void => {
    this.handleResetSearchStatus();
    this.props.bloc.requestAddSelectList(goods);
  };

  private readonly renderResults = (): ReactNode => {
    const { bloc } = this.props;
    const goBack = () => this.box.current?.searchInput?.focus();
    // The keyword is read from the bloc's state and not from the box.
    return (
      <BlocBuilder
        bloc={bloc}
        build={({ keyword }) => (
          <View style={{ flex: 1, backgroundColor: Colors.white }}>
            <KeywordBar keyword={keyword} onClick={goBack} />
            <ProductCatalogue bloc={bloc} onChoose={this.choose} />
          </View>
        )}
      />
    );
  };

  override render(): ReactNode {
    const { bloc, autoFocus } = this.props;
    return (
      <SearchBox
        ref={this.box}
        placeholder="添加项目"
        maskText="添加项目"
        autoFocus={autoFocus}
        onFocus={this.handleFocus}
        onChange={(text) => bloc.requestSearchGoods(text)}
        renderResults={this.renderResults}
        onShown={(isShown) => bloc.requestUpdateSearchFocus(isShown)}
      />
    );
  }
}
