/*
 * Draws a search bar, a column of categories, a paged list of goods and a bar with what is chosen,
 * all from the bloc's currentState. The page holds no choice itself: each tap or typed text
 * becomes a request to the bloc, and the next drawing shows the outcome. Finishing goes through
 * save, which either asks the bloc to save or opens the list of chosen goods. That list works on
 * the same bloc, so both show the same amounts.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { AppSearchBar } from "@/base-ui/views/app-search-bar";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { NumberUtils } from "@/common-base-module/number-utils";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { DirectChargeMedicineAddInfo } from "../data/picked-goods";
import {
  DirectChargeMedicineAddPageBloc,
  type DirectChargeMedicineInvokeParams,
} from "./direct-charge-medicine-add-page-bloc";
import { allGoods, type DirectChargeMedicineAddPageCategoryItem } from "./goods-categories";
import { GoodsPickRow } from "./goods-pick-row";
import { ShoppingCarBar } from "./shopping-car-bar";
import { ShoppingCardExpandDialog } from "./shopping-card-expand-dialog";

/** Lets the cashier choose goods and services to sell. */
export class DirectChargeMedicineAddPage extends BaseBlocPage<
  DirectChargeMedicineAddPageBloc,
  DirectChargeMedicineInvokeParams
> {
  /**
   * Needed to empty the visible text when a search is ended from onBackClick, as the bar gets no
   * text through its props.
   */
  private readonly searchBar = createRef<AppSearchBar>();

  /** Answers with all chosen goods; undefined when the page is left without saving. */
  static show(params: DirectChargeMedicineInvokeParams = {}): Promise<DirectChargeMedicineAddInfo | undefined> {
    // The params become the page's props, and the constructor hands the same object to the bloc.
    return KIVNavigator.navigateToPage(<DirectChargeMedicineAddPage {...params} />);
  }

  constructor(props: DirectChargeMedicineInvokeParams) {
    super(props);
    this.bloc = new DirectChargeMedicineAddPageBloc(props);
  }

  override pageName(): string {
    return "添加收费项";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }

  /** During a search, going back only ends the search. */
  override onBackClick(): void {
    if (!this.bloc.currentState.isInSearchMode) {
      super.onBackClick();
      return;
    }
    // The input loses focus before its text is cleared, so that the cashier is no longer typing
    // when the categories come back.
    focusedInput.current?.blur();
    this.searchBar.current?.setSearchText("");
    // The bloc is told directly, so ending the search doesn't depend on whether setSearchText
    // reports the change through onChangeText.
    this.bloc.requestUpdateSearchText("");
  }

  override getAppBar(): ReactNode {
    // The text is trimmed before it reaches the bloc, so blanks alone count as an empty keyword.
    // The bar's back button takes the same path as onBackClick and first ends a search.
    return (
      <AppSearchBar
        ref={this.searchBar}
        placeholder="输入项目全称或拼音首字母"
        autoFocus={this.props.autoFocusSearch}
        onChangeText={(text) => this.bloc.requestUpdateSearchText(text.trim())}
        onBackClick={() => this.onBackClick()}
        rightPart={this.renderScanButton()}
      />
    );
  }

  protected renderScanButton(): ReactNode {
    return (
      <KivView
        airTestKey="扫码添加"
        style={{ ...KIVStyles.centerChild, width: Sizes.dp48, height: Sizes.dp44 }}
        onClick={() => this.bloc.requestAddGoodsFromQRScan()}
      >
        <IconFontView name="scan" size={Sizes.dp24} color={Colors.black} />
      </KivView>
    );
  }

  /**
   * Kept in a field because GoodsPickRow is wrapped in memo: a function made anew on each drawing
   * would make all rows differ and draw again.
   */
  private readonly toggle = (goods: GoodsInfo): void => void this.bloc.requestToggleMedicineSelectState(goods);

  /**
   * The dialog answers with true only after its own validateForSave has passed, so the check isn't
   * repeated here. If it is dismissed, nothing is saved, but amounts changed in it remain in the
   * bloc.
   */
  private readonly openCar = async (): Promise<void> => {
    if (await ShoppingCardExpandDialog.show(this.bloc)) this.bloc.requestSave();
  };

  /**
   * When the check fails, the list of chosen goods opens instead, where amounts and units can be
   * changed. Its button checks again, and openCar then saves.
   */
  private readonly save = (): void => {
    if (this.bloc.validateForSave()) this.bloc.requestSave();
    else void this.openCar();
  };

  /**
   * The list gets one lasting function, and renderGoods is looked up at each call, so an override
   * in a subclass takes effect.
   */
  private readonly renderRow = (goods: GoodsInfo): ReactNode => this.renderGoods(goods);

  protected renderGoods(goods: GoodsInfo): ReactNode {
    const { currentState: state } = this.bloc;
    // The usage is looked up with the chosen goods, not with the row's own object. For a row that
    // isn't chosen, both unit and count stay undefined.
    const pick = state.pickOf(goods);
    const { unit, count } = (pick && state.usageOf(pick)) ?? {};
    // A count of 2 with the unit 盒 gives 2盒, and without a unit 2次. A count of 0 shows no amount,
    // though the row keeps its mark. Goods out of stock stay enabled once chosen, because a
    // disabled row ignores taps and could not be unchosen here.
    return (
      <GoodsPickRow
        goods={goods}
        isPicked={pick !== undefined}
        amount={count ? NumberUtils.formatMaxFixed(count) + (unit || "次") : undefined}
        isDisabled={!goods.hasStock && !state.allowZeroStockGoods && !pick}
        onClick={this.toggle}
      />
    );
  }

  protected renderBar(): ReactNode {
    return <ShoppingCarBar state={this.bloc.currentState} onSave={this.save} onOpen={() => void this.openCar()} />;
  }

  override renderContent(): ReactNode {
    const { currentState: state } = this.bloc;
    const { list, keyword, isInSearchMode, category } = state;
    // name the category, because the categories are hidden during a search
    const place = category && category.id !== allGoods ? `${category.title}中` : "";
    // The categories appear unless showCategorySearchNavi is exactly false, so leaving it out
    // shows them. The empty text depends on the keyword: for 感冒 within 西药 it reads 西药中没有找到“感冒”,
    // within all goods just 没有找到“感冒”, and without a keyword 暂无项目.
    return (
      <>
        <View style={{ flex: 1, flexDirection: "row" }}>
          {!isInSearchMode && this.props.showCategorySearchNavi !== false && (
            <CategoryPicker
              categories={state.categories}
              current={state.goodsType}
              onChanged={(id) => this.bloc.requestUpdateGoodsType(id)}
            />
          )}
          <View style={{ flex: 1 }}>
            <PagedListView
              list={list}
              // a new array, because the rows also show what is chosen
              rows={[...list.rows]}
              renderRow={this.renderRow}
              keyOf={({ id = "" }) => id}
              emptyText={keyword ? `${place}没有找到“${keyword}”` : "暂无项目"}
            />
          </View>
        </View>
        {this.renderBar()}
      </>
    );
  }
}

interface CategoryPickerProps {
  categories: readonly DirectChargeMedicineAddPageCategoryItem[];
  /**
   * Compared with the id of each category; if none has it, no entry is highlighted.
   */
  current: string;
  onChanged: (id: string) => void;
}

/**
 * The column neither grows nor shrinks, so the list beside it gets all the remaining width.
 * Entries have a minimum height instead of a fixed one, since a title can be a name that the
 * clinic has chosen and may need several lines.
 */
const CategoryPicker = ({ categories, current, onChanged }: CategoryPickerProps): ReactNode => (
  <KivScrollView
    style={{ flexGrow: 0, flexShrink: 0, width: pxToDp(92), backgroundColor: Colors.window_bg }}
    showsVerticalScrollIndicator={false}
  >
    {categories.map(({ id, title }) => {
      const isCurrent = id === current;
      // The current entry has no onClick, so tapping it again sends no request.
      return (
        <KivView
          key={id}
          style={{
            justifyContent: "center",
            minHeight: Sizes.dp48,
            paddingHorizontal: Sizes.dp12,
            paddingVertical: Sizes.dp8,
            backgroundColor: isCurrent ? Colors.white : Colors.transparent,
          }}
          onClick={isCurrent ? undefined : () => onChanged(id)}
        >
          <KivText style={isCurrent ? TextStyles.t16NM : TextStyles.t16NT2}>{title}</KivText>
        </KivView>
      );
    })}
  </KivScrollView>
);
