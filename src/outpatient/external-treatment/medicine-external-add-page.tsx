/*
 * Draws the editor of an external treatment and passes what the doctor does on to its bloc. The
 * page keeps no form data of its own: it renders from `bloc.currentState`, and taps and typed text
 * go back as requests. The middle scrolls through a card for each line and a summary, while the
 * search at the lower end is for goods or for the points or herbs of one line, depending on
 * `searchMode`. Two things come from outside the rendering: a `ScrollToViewState` brings a card
 * into view, and the keyboard going away ends the search for a line.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { firstValueFrom } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { keyboardPutAway } from "@/base-business/native/keyboard-listener";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { DeviceUtils } from "@/base-ui/utils/device-utils";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { MedicineSearchInput } from "@/base-ui/widgets/medicine/medicine-search-input";
import { delayed } from "@/common-base-module/async";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { GoodsTypeFilter } from "@/data/goods/goods-search-agent";
import { GoodsSubType, GoodsType } from "@/data/goods/goods-types";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { PrescriptionExternalForm } from "../data/prescription/prescription-forms";
import type { AcupunctureNode } from "../data/reference/cdss-records";
import type { ExternalEditorOptions } from "../invoice/bloc/sheet-pages";
import { MedicineSearchView, SearchStatusView } from "../prescription-editor/page/medicine-search-view";
import {
  type PrescriptionAction,
  PrescriptionActiveGroupView,
} from "../prescription-editor/page/prescription-active-group-view";
import { PsychotropicNarcoticTypeView } from "../prescription-editor/page/psychotropic-narcotic-type-view";
import { MedicineAddPageExternalFormCardView } from "./external-form-card";
import { MedicineExternalAddPageBloc, ScrollToViewState, SearchMode } from "./medicine-external-add-page-bloc";

/** The kinds of goods to search for: treatments and what is used for them. */
const kinds: GoodsTypeFilter[] = [
  { type: GoodsType.treatment },
  { type: GoodsType.material, subType: [GoodsSubType.materialMedical] },
  { type: GoodsType.goods },
];

/** Writes an external treatment of a consultation sheet. */
export class MedicineExternalAddPage extends BaseBlocPage<MedicineExternalAddPageBloc, ExternalEditorOptions> {
  /** Answers the edited form; nothing when nothing was changed. */
  static show(options: ExternalEditorOptions): Promise<PrescriptionExternalForm | undefined> {
    // The promise settles with what the page is closed with, which is the form the bloc hands to
    // `closePageOf`.
    return KIVNavigator.navigateToPage(<MedicineExternalAddPage {...options} />);
  }

  private readonly _scrollViewRef = createRef<KivScrollView>();
  /**
   * Null while the search for goods isn't on the screen; `onBackClick` relies on that to know
   * whether there is a search to reset.
   */
  private goodsSearch: MedicineSearchView | null = null;

  constructor(props: ExternalEditorOptions) {
    super(props);
    // Made here and not on mounting, because the first render already reads `bloc.currentState`.
    this.bloc = new MedicineExternalAddPageBloc(props);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Other states pass by here; only a `ScrollToViewState` moves the list. Both subscriptions go
    // into the page's bag, so they end with the page.
    this.bloc.state
      .subscribe((state) => {
        if (state instanceof ScrollToViewState) void this.bringIntoView(state.currentFocusItem?.keyId);
      })
      .addToDisposableBag(this);
    keyboardPutAway.subscribe(this.endSearch).addToDisposableBag(this);
  }

  /** Once the doctor has done with a line, the field at the lower end is for the next treatment again. */
  private readonly endSearch = (): void => {
    // While an input still has the focus the doctor may only have moved from one field to another,
    // so the mode stays. An arrow function, since it is handed to `subscribe` without its object.
    const isSearching = this.bloc.currentState.searchMode !== SearchMode.goods;
    if (isSearching && !focusedInput.current) this.bloc.requestChangeToAddGoods();
  };

  private async bringIntoView(keyId = ""): Promise<void> {
    // the card may be a new one, and the keyboard may still be on its way
    await firstValueFrom(delayed(300));
    // The page may have been left during the wait, and the ref is null then.
    this._scrollViewRef.current?.scrollChildToVisible(keyId);
  }

  override pageName(): string {
    return "外治处方";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }
  override getTouchEmptyBlurTextInput(): boolean {
    return true;
  }
  /** What was entered stays, also when the page is left with the back button. */
  override onBackClick(): void {
    // The search for goods gets the first chance to use the back button. Only if it had nothing to
    // reset, or isn't shown at all, does the page close; this way skips the check for missing
    // amounts.
    if (!this.goodsSearch?.handleResetSearchStatus()) this.bloc.requestBackPage();
  }

  /**
   * The title is also the button for the type, so a type can still be changed after the first
   * choice.
   */
  override getAPPBarCustomTitle(): ReactNode {
    return (
      <KivView
        airTestKey="切换类别"
        style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp44, maxWidth: "100%", gap: Sizes.dp4 }}
        onClick={() => this.bloc.requestChangeExternalType()}
      >
        <KivText style={[TextStyles.t18MT1, { flexShrink: 1 }]} numberOfLines={1}>
          {this.bloc.currentState.title}
        </KivText>
        <IconFontView name="arrow_down" size={Sizes.dp14} color={Colors.T4} />
      </KivView>
    );
  }

  override getRightAppBarIcons(): ReactNode[] {
    // Unlike the back button, this one stops at a missing type or amount and leaves the editor
    // open.
    return [<AppBarButton key="finish" text="完成" onClick={() => this.bloc.requestSubmit()} />];
  }

  override renderContent(): ReactNode {
    // Passed on to each card as well, since the cards have their own ways to add something. The
    // summary scrolls with the cards; the search stands outside the scroll view and stays in its
    // place.
    const { disableAddPrescription } = this.props;
    return (
      <>
        <PrescriptionActiveGroupView list={this.activeBtnGroup()} />
        <KivScrollView ref={this._scrollViewRef} style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          {this.bloc.currentState.items.map((item) => (
            <MedicineAddPageExternalFormCardView
              key={item.keyId}
              formItem={item}
              disableAddPrescription={disableAddPrescription}
            />
          ))}
          {this.renderSummary()}
        </KivScrollView>
        {this.renderSearch()}
      </>
    );
  }

  private activeBtnGroup(): PrescriptionAction[] {
    const { bloc } = this;
    // Saving adds nothing to the form, so it is offered even when `disableAddPrescription` leaves
    // out the other two.
    const save: PrescriptionAction = {
      icon: "save",
      text: "保存模板",
      onClick: () => bloc.requestSaveTemplate(),
    };
    if (this.props.disableAddPrescription) return [save];
    return [
      { icon: "template", text: "处方模板", onClick: () => bloc.requestUseTemplate() },
      save,
      { icon: "group", text: "加一组", onClick: () => bloc.requestAddGroup() },
    ];
  }

  private renderSummary(): ReactNode {
    const { bloc } = this;
    const { items, formDetail, totalPrice, showTotalPrice, calculateFailed } = bloc.currentState;
    if (items.length === 0) return null;
    // Empty when the price may not be shown, so three lines then read 共3项 with nothing after it.
    const price = showTotalPrice ? `，${KIVUtils.formatAmount(totalPrice)}` : "";
    // The text in the middle takes up the free width even when empty, which keeps the count at the
    // right end. A failed calculation is told there, beside a total that may be out of date.
    return (
      <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp12, paddingHorizontal: Sizes.dp20 }}>
        <PsychotropicNarcoticTypeView form={formDetail} onClick={() => bloc.requestSelectPrescriptionLabel()} />
        <KivText style={[TextStyles.t14NY1, { flex: 1 }]} numberOfLines={1}>
          {calculateFailed === undefined ? "" : `价格未更新：${errorSummary(calculateFailed)}`}
        </KivText>
        <KivText style={TextStyles.t14NT2}>{`共${items.length}项${price}`}</KivText>
      </View>
    );
  }

  // ------------------------------------------------------------ the search at the lower end

  private renderSearch(): ReactNode {
    const { searchMode } = this.bloc.currentState;
    // `disableAddPrescription` hides only the search for goods. A search for a line is shown
    // whenever the mode asks for it.
    if (searchMode !== SearchMode.goods) return this.renderLineSearch();
    return this.props.disableAddPrescription ? null : this.renderGoodsSearch();
  }

  /**
   * The form is read at each search, so a change of type counts from the next keyword on: three
   * kinds of goods as a rule, four for a form with `isTieFu`.
   */
  private readonly searchGoods = (keyword: string): Promise<GoodsInfo[]> => {
    // ready-made plasters are medicines
    const others = this.bloc.currentState.formDetail.isTieFu ? [{ type: GoodsType.medicine }] : [];
    return GoodsAgent.searchStockGoods({ keyword, jsonType: [...kinds, ...others] });
  };

  private renderGoodsSearch(): ReactNode {
    const { bloc } = this;
    const { formDetail, usageTypeDisplay, showItemPrice, canCheckWithoutStock, items } = bloc.currentState;
    // Serves as the key, too. When a type is chosen, the key goes from 项目 to the type's name,
    // React mounts a new search, and `autoFocus` is looked at afresh. It is true only for a form
    // with a type and no lines yet, so the keyboard doesn't cover an existing list.
    const kind = formDetail.usageType === undefined ? "项目" : usageTypeDisplay;
    return (
      <MedicineSearchView
        // takes the focus once the type is chosen
        key={kind}
        ref={this.keepGoodsSearch}
        placeholder={`输入${kind}名或拼音码`}
        maskText={`添加${kind}`}
        autoFocus={items.length === 0 && formDetail.usageType !== undefined && !DeviceUtils.isOhos()}
        search={this.searchGoods}
        showPrice={showItemPrice}
        canCheckWithoutStock={canCheckWithoutStock}
        onChange={(goods) => bloc.requestAddSelectGoods(goods)}
      />
    );
  }

  /** The search for points, or for a plaster's herbs. */
  private renderLineSearch(): ReactNode {
    const { bloc } = this;
    // A rest pattern takes over own properties only, not getters of a class. Read a value that may
    // be computed from `bloc.currentState`, as the input below does for `showItemPrice`.
    const { searchMode, keyword, loading, loadError, ...state } = bloc.currentState;
    const { searchInfo, searchListNoStock, searchAcuPointsList } = state;
    const isForPoints = searchMode === SearchMode.acuPoints;
    // Herbs out of stock count as found: 4 in stock and 2 without give 6, and the status doesn't
    // say that nothing was found.
    const found = isForPoints ? searchAcuPointsList : [...searchInfo, ...searchListNoStock];
    // The mode is the input's key, so going from points to herbs mounts a new input and no text
    // typed for the one is left in the other. Points aren't goods with a stock, so they can always
    // be chosen.
    return (
      <>
        <SearchStatusView
          keyword={keyword}
          loading={loading}
          count={found.length}
          error={loadError}
          onRetry={() => bloc.requestSearchGoodsList(keyword)}
        />
        <MedicineSearchInput
          key={searchMode}
          ref={this.keepSearch}
          placeholder={isForPoints ? "输入穴位名或拼音码" : "输入药材首字母"}
          {...(isForPoints
            ? { acuPointsList: searchAcuPointsList }
            : { medicineList: searchInfo, medicineNotStockList: searchListNoStock })}
          showPrice={bloc.currentState.showItemPrice}
          canCheckWithoutStock={isForPoints || bloc.currentState.canCheckWithoutStock}
          onSelectItem={(goods) => bloc.requestAddSelectMedicine(goods)}
          onSelectAcuItem={(point) => bloc.requestAddSelectAcuPoint(point as AcupunctureNode)}
          onChange={(text) => bloc.requestSearchGoodsList(text)}
        />
      </>
    );
  }

  /**
   * A field and not an inline function, because React would otherwise call it with null and then
   * the view again at each render. When one search replaces another, React detaches the old ref
   * before it attaches the new one, so the bloc ends up with the new input.
   */
  private readonly keepGoodsSearch = (view: MedicineSearchView | null): void => {
    this.goodsSearch = view;
    this.bloc.requestCacheSearchInput(view?.searchInput ?? undefined);
  };

  /**
   * Follows the same path, but `goodsSearch` stays null, so the back button closes the page during
   * a search for a line.
   */
  private readonly keepSearch = (view: MedicineSearchInput | null): void =>
    this.bloc.requestCacheSearchInput(view?._textInput ?? undefined);
}
