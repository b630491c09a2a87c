/*
 * Draws the part of the product page in which the user searches: a row of category tags above an
 * area for what was found. Everything shown is read from the bloc's current state at drawing time;
 * nothing is kept here. Taps go back to the bloc as requests for another category, the next page
 * or a reload, except that a chosen product is handed to the caller. The result area shows rows, a
 * spinner or a line of text, one at a time.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { KivText } from "@/base-ui/views/kiv-text";
import { LoadingView } from "@/base-ui/views/loading-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { FoundGoodsRow } from "@/base-ui/widgets/medicine/medicine-search-rows";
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
  /** Called when a category is tapped, even if it is already shown. */
  onCategory?: () => void;
  onChoose: (goods: GoodsInfo) => void;
}

/** The search results, below the categories in which the user can search. */
export function ProductCatalogue(props: Props): ReactNode {
  // Centring is for the spinner or the message, which stand alone while there are no rows. With
  // rows the style is left out, so the list isn't centred.
  const isEmpty = props.bloc.currentState.searchList.length === 0;
  return (
    <View style={{ flex: 1, backgroundColor: Colors.white }}>
      <Categories {...props} />
      <View style={{ flex: 1, ...(isEmpty && KIVStyles.centerChild) }}>
        <Results {...props} />
      </View>
    </View>
  );
}

function Categories({ bloc, onCategory }: Props): ReactNode {
  const { medicineType } = bloc.currentState;
  const _onCategoryChanged = (id: MedicineAddType) => {
    onCategory?.();
    // Compares with the state at the time of the tap, not with the `medicineType` of the drawing.
    // Tapping the current category thus calls `onCategory` but starts no new search.
    if (id !== bloc.currentState.medicineType) bloc.requestUpdateSearchType(id);
  };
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
        <KivTag key={id} text={title} value={id} checked={id === medicineType} onClick={_onCategoryChanged} />
      ))}
    </KivScrollView>
  );
}

function Results({ bloc, onChoose }: Props): ReactNode {
  const { searchList, loading, loadError, hasMore, keyword, canCheckWithoutStock, showGoodPrice } = bloc.currentState;
  // Rows come before the loading check, so they stay visible while the next page is fetched. The
  // spinner below is only reached with an empty list.
  if (searchList.length > 0)
    return (
      <KivListView
        dataSource={searchList}
        loading={loading}
        getRowKey={(index) => searchList[index]!.scrollKey}
        renderRow={(goods) => (
          <FoundGoodsRow
            goods={goods}
            canCheckWithoutStock={canCheckWithoutStock}
            showPrice={showGoodPrice}
            onClick={() => onChoose(goods)}
          />
        )}
        onEndReached={hasMore ? () => bloc.requestLoadMoreData() : undefined}
      />
    );
  if (loading) return <LoadingView size={Sizes.dp20} color={Colors.T4} />;
  // Without a keyword the text speaks of no items in general. It is used only if `loadError` is
  // unset; otherwise the error is shown and a tap reloads.
  const nothing = keyword ? `没有找到“${keyword}”` : "暂无项目";
  return (
    <KivText style={TextStyles.t14NT3} onClick={loadError ? () => bloc.requestReloadData() : undefined}>
      {loadError ? `${errorSummary(loadError)}，点击重试` : nothing}
    </KivText>
  );
}
