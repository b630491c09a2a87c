import { createRef, type ReactNode } from "react";
import { firstValueFrom } from "rxjs";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import type { KivScrollView } from "@/base-ui/views/scroll-view";
import { commonToothWidth } from "@/base-ui/widgets/tooth/tooth-numbers";
import { delayed } from "@/common-base-module/async";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { Colors } from "@/theme/colors";
import type { ProductEditorOptions } from "../../invoice/bloc/sheet-pages";
import { ProductAddPageBloc, ScrollToFocusItemState, type State } from "../bloc/product-add-page-bloc";

/** What both layouts of the product editor share: the app bar, and a list that scrolls to the current product. */
export abstract class ProductListPage extends BaseBlocPage<ProductAddPageBloc, ProductEditorOptions> {
  protected readonly list = createRef<KivScrollView>();

  constructor(props: ProductEditorOptions) {
    super(props);
    this.bloc = new ProductAddPageBloc(props);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    let shown: GoodsInfo[] | undefined;
    this.bloc.state
      .subscribe((state) => {
        const added = shown && state.products.length > shown.length ? state.products.at(-1) : undefined;
        if (state.medicineType !== undefined) shown = [...state.products];
        const inUse = state instanceof ScrollToFocusItemState ? state.currentFocusItem : added;
        if (inUse) void this.bringIntoView(inUse);
      })
      .addToDisposableBag(this);
  }

  private async bringIntoView({ keyId = "" }: GoodsInfo): Promise<void> {
    // its card may be a new one, and the keyboard may still be on its way
    await firstValueFrom(delayed(300));
    this.list.current?.scrollChildToVisible(keyId);
  }

  override getAppBarTitle(): string {
    return this.props.params.title;
  }
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }
  override getTouchEmptyBlurTextInput(): boolean {
    return true;
  }
  override getRightAppBarIcons(): ReactNode[] {
    // no "完成" during a search, since it would end the editing
    if (this.bloc.currentState.isInSearchMode) return [];
    return [<AppBarButton key="finish" text="完成" onClick={() => this.bloc.requestSubmit()} />];
  }
  override onBackClick(): void {
    this.bloc.requestBackPage();
  }

  /** The tooth width that fits the widest entry, so that all rows are aligned. */
  protected toothWidth(state: State): number {
    return commonToothWidth(state.products.map((goods) => state.usageOf(goods)?.toothNos));
  }
}
