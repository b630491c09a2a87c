/*
 * Shows the selected products as a list under a bar with their number and total price. While the
 * state is in search mode the list is left out and the search view draws the catalogue in its
 * place. Bar, list and search view all follow the same bloc state, so a product chosen in the
 * catalogue turns up as a card once the search mode ends.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { NumberUtils } from "@/common-base-module/number-utils";
import type { GoodsInfo } from "@/data/goods/goods-info";
import config from "@/language/config";
import type { MedicineUsageInput } from "@/outpatient/data/medicine/medicine-usage-params";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { ProductEditorOptions } from "../../invoice/bloc/sheet-pages";
import type { State } from "../bloc/product-add-state";
import { acrossAllTypes } from "../bloc/product-categories";
import { CatalogueSearchView } from "./catalogue-search-view";
import { ProductAddCardPage } from "./product-add-card";
import { ProductListPage } from "./product-list-page";

/** The product editor as a plain list, without templates and executors. While one searches, the catalogue takes its place. */
export class ProductAddPage extends ProductListPage {
  /** Answers the edited list; nothing when the page is left without a change. */
  static show(options: ProductEditorOptions): Promise<MedicineUsageInput | undefined> {
    return KIVNavigator.navigateToPage(<ProductAddPage {...options} />);
  }

  constructor(props: ProductEditorOptions) {
    // The base class works with the options as acrossAllTypes returns them, not with those passed
    // to show.
    super(acrossAllTypes(props));
  }

  /**
   * Being a field, this callback stays the same between renders, so React doesn't detach and
   * reattach the ref each time. React calls it with null on unmounting, which the check filters
   * out. The inner refs are attached before this one, so searchInput can already be read here.
   */
  private readonly keepSearch = (view: CatalogueSearchView | null): void => {
    if (view?.searchInput) this.bloc.requestCacheSearchInput(view.searchInput);
  };

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { currentState: state } = bloc;
    const { disableAddPrescription, params } = this.props;
    if (state.medicineType === undefined) return null;
    // A hidden list leaves `false` in its place, so the search view keeps its position among the
    // children. React then keeps it mounted, and its text and focus survive the switch.
    return (
      <>
        <CountBar state={state} />
        {!state.isInSearchMode && this.renderSelected(state)}
        {!disableAddPrescription && (
          <CatalogueSearchView ref={this.keepSearch} bloc={bloc} autoFocus={!params.selectMedicine} />
        )}
      </>
    );
  }

  private renderSelected(state: State): ReactNode {
    // One width for all cards, taken from the whole state.
    const toothWidth = this.toothWidth(state);
    return (
      <KivScrollView
        ref={this.list}
        style={{ flex: 1 }}
        contentContainerStyle={{ paddingBottom: Sizes.dp10 }}
        showsVerticalScrollIndicator={false}
        onScrollBeginDrag={() => focusedInput.current?.blur()}
      >
        {state.products.map((goods) => (
          <ProductInfoCell
            key={goods.keyId}
            goodInfo={goods}
            select={goods === state.currentFocusItem}
            toothWidth={toothWidth}
          />
        ))}
      </KivScrollView>
    );
  }
}

function CountBar({
  state: { productCount, totalPrice, showTotalPrice, calculateFailed },
}: {
  state: State;
}): ReactNode {
  // A missing total and a total of 0 both read "0.00".
  const total = totalPrice ? NumberUtils.formatMaxFixed(totalPrice, 2) : "0.00";
  // Three products read "3种", followed by the total only if showTotalPrice is set. The notice on
  // the right appears for any calculateFailed other than undefined.
  return (
    <View
      style={{
        ...KIVStyles.rowAlignCenterSpaceBetween,
        ...KIVStyles.bottomLine,
        height: Sizes.dp30,
        paddingHorizontal: Sizes.listHorizontalMargin,
        backgroundColor: Colors.mainColor,
      }}
    >
      <KivText
        style={TextStyles.t14NW}
      >{`${productCount}种${showTotalPrice ? `，${config.t("¥")}${total}` : ""}`}</KivText>
      {calculateFailed !== undefined && <KivText style={TextStyles.t14NW}>价格未更新</KivText>}
    </View>
  );
}

/** A product from edge to edge. A stripe marks the one that is being filled in. */
function ProductInfoCell(props: { goodInfo: GoodsInfo; select: boolean; toothWidth: number }): ReactNode {
  // The stripe is always laid out and merely turns white when not selected, so the content doesn't
  // shift sideways when a product is opened.
  return (
    <View style={{ flexDirection: "row", backgroundColor: Colors.white }}>
      <View style={{ width: Sizes.dp3, backgroundColor: props.select ? Colors.mainColor : Colors.white }} />
      <View style={{ flex: 1, paddingLeft: Sizes.dp12, paddingRight: Sizes.listHorizontalMargin }}>
        <ProductAddCardPage medicine={props.goodInfo} toothWidth={props.toothWidth} />
      </View>
    </View>
  );
}
