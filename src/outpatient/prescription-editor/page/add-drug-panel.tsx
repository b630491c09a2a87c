/*
 * Adds medicines to the prescription through one of two searches, chosen by whether the
 * prescription is a Chinese one. For western medicines and infusions the search view calls back
 * for its results; for herbs the bloc keeps the keyword and the results in its state, and this
 * panel draws them. Either way a chosen item goes to the bloc, which also receives the text input
 * when it is mounted. The page uses focus and closeResults from outside.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { MedicineSearchInput } from "@/base-ui/widgets/medicine/medicine-search-input";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { ChineseMedicineSpecType, GoodsSubType, GoodsType, PharmacyType } from "@/data/goods/goods-types";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { BaseMedicineAddPageBloc } from "../bloc/base-medicine-add-page-bloc";
import type { State } from "../bloc/editor-state";
import { MedicineSearchView, SearchStatusView } from "./medicine-search-view";

interface Props {
  bloc: BaseMedicineAddPageBloc;
  state: State;
  /** the infusion to which the chosen medicine is added */
  groupId: number | undefined;
}

/** The field at the foot of the editor that adds the next medicine or herb, with what was found above it. */
export class AddDrugPanel extends BaseComponent<Props> {
  /**
   * The input of whichever search is drawn; empty before mounting and after unmounting, hence the
   * optional calls.
   */
  private searchInput: KivTextInput | null | undefined;

  focus(): void {
    this.searchInput?.focus();
  }

  /** Ends a search. Answers whether there was one. */
  closeResults(): boolean {
    // The page's back button relies on the answer: true means that this press was used up by
    // closing the search. An empty field gives false and keeps its focus.
    const { searchInput } = this;
    if (!searchInput?.value) return false;
    searchInput.clear();
    searchInput.blur();
    return true;
  }

  private get autoFocus(): boolean {
    // An explicit autoFocus option wins, even false. Without one, the field takes the focus unless
    // a certain item is to be focused, from which it would otherwise take it away. The default
    // refers to currentFocusItem, which therefore has to be destructured first.
    const { currentFocusItem, autoFocus = !currentFocusItem } = this.props.bloc.options;
    return autoFocus;
  }

  private readonly addGoods = (goods: GoodsInfo): void =>
    this.props.bloc.requestAddMedicinePrescription(goods, this.props.groupId);

  /**
   * Empties the field after adding, so that the next herb can be typed straight away.
   */
  private readonly addHerb = (goods: GoodsInfo): void => {
    this.addGoods(goods);
    this.searchInput?.clear();
  };

  /**
   * The tap on the switch may take the focus from the field, so it is given back for further
   * typing.
   */
  private readonly switchSpec = (): void => {
    this.props.bloc.requestChineseSwitchType();
    this.focus();
  };

  /**
   * React calls a ref with null on unmounting. That clears the field here but isn't passed on, so
   * the bloc keeps the last input it was given.
   */
  private keepInput(input: KivTextInput | null | undefined): void {
    this.searchInput = input;
    if (input) this.props.bloc.requestCacheSearchInput(input);
  }
  /**
   * Both refs are fixed properties rather than inline functions; a new function on each render
   * would make React detach and attach the ref again, and the bloc would be handed the input every
   * time.
   */
  private readonly keepSearch = (view: MedicineSearchView | null): void => this.keepInput(view?.searchInput);
  private readonly keepHerbSearch = (view: MedicineSearchInput | null): void => this.keepInput(view?._textInput);

  /** For a partner drugstore, searches its own stock. */
  private readonly searchMedicines = (keyword: string): Promise<GoodsInfo[]> => {
    const { pharmacyType, formDetail, outpatientSheetDetail } = this.props.state;
    const { clinicId } = outpatientSheetDetail ?? {};
    const { pharmacyNo } = formDetail ?? {};
    // The stock search needs a pharmacy number, so without one the ordinary search is used even
    // for another type of pharmacy. Comparing with undefined lets the number 0 pass.
    if (pharmacyType === PharmacyType.normal || pharmacyNo === undefined)
      return GoodsAgent.searchWesternMedicine(keyword, clinicId);
    const jsonType = [
      { type: GoodsType.medicine, subType: [GoodsSubType.medicineWestern, GoodsSubType.medicineChinesePatent] },
    ];
    // Spreading a missing or empty clinicId adds nothing, so the key is left out of the query
    // altogether.
    return GoodsAgent.searchStockGoods({ keyword, jsonType, pharmacyNo, ...(clinicId && { clinicId }) });
  };

  override render(): ReactNode {
    return this.props.state.isChinesePrescription ? this.renderHerbSearch() : this.renderSearch();
  }

  private renderSearch(): ReactNode {
    const { state, groupId } = this.props;
    // The group is named when there is a choice between several. With two groups and groupId 2 the
    // hint reads 第2组，输入药品首字母; with one group it is just 输入药品首字母.
    const isOneOfMany = state.infusionFormUsageGroup.size > 1;
    return (
      <MedicineSearchView
        ref={this.keepSearch}
        placeholder={`${isOneOfMany ? `第${groupId}组，` : ""}输入药品首字母`}
        maskText={isOneOfMany ? `添加药品到第${groupId}组` : undefined}
        autoFocus={this.autoFocus}
        search={this.searchMedicines}
        showPrice={state.showGoodPrice}
        canCheckWithoutStock={state.canCheckWithoutStock}
        onChange={this.addGoods}
      />
    );
  }

  private renderHerbSearch(): ReactNode {
    const { bloc, state } = this.props;
    const { keyword, loading, loadError, searchInfo, searchListNoStock, canCheckWithoutStock } = state;
    // Counts both lists, so a keyword that finds nothing but herbs out of stock, say 0 + 2, still
    // reports 2 results.
    const count = searchInfo.length + searchListNoStock.length;
    return (
      <>
        {keyword !== "" && state.canSearchOtherSpec && (
          <SpecSwitch spec={state.searchSpecType} onClick={this.switchSpec} />
        )}
        <SearchStatusView
          keyword={keyword}
          loading={loading}
          count={count}
          error={loadError}
          onRetry={() => bloc.requestSearchGoods(keyword)}
        />
        <MedicineSearchInput
          ref={this.keepHerbSearch}
          placeholder="输入药品首字母"
          maskText="添加药品"
          autoFocus={this.autoFocus}
          medicineList={searchInfo}
          medicineNotStockList={searchListNoStock}
          showPrice={state.showGoodPrice}
          canCheckWithoutStock={canCheckWithoutStock}
          onSelectItem={this.addHerb}
          onChange={(text) => bloc.requestSearchGoods(text)}
        />
      </>
    );
  }
}

/** Shows which kind of herbs is searched, and a button for the other kind. */
function SpecSwitch({ spec, onClick }: { spec: ChineseMedicineSpecType; onClick: () => void }): ReactNode {
  // The names are indexed by the enum's value, so their order must match it. The button names the
  // first entry that isn't the current one, which is the other kind as long as there are two: 1
  // for 0, and 0 for 1.
  const names = ChineseMedicineSpecType.displayNames();
  return (
    <View
      style={{
        ...KIVStyles.rowAlignCenterSpaceBetween,
        ...KIVStyles.topLine,
        paddingLeft: Sizes.dp16,
        backgroundColor: Colors.white,
      }}
    >
      <KivText style={TextStyles.t14NT3}>{`在${names[spec]}中查找`}</KivText>
      <KivView
        style={{ ...KIVStyles.centerChild, height: Sizes.dp44, paddingHorizontal: Sizes.dp16 }}
        onClick={onClick}
      >
        <KivText style={TextStyles.t14NM}>{`改查${names.find((_, index) => index !== spec)}`}</KivText>
      </KivView>
    </View>
  );
}
