/*
 * Lets the user pick one goods by typing or scanning, and returns it to whoever opened the page.
 * The search bar sends its text and the scan button its request to the bloc, which does the
 * searching; the page draws the list it finds there. A tap on a row goes back to the bloc, which
 * either refuses it with a message or closes the page with the goods. The helpers at the end build
 * the second line of a row and the row itself.
 */
import type { ReactNode } from "react";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { AppSearchBar } from "@/base-ui/views/app-search-bar";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { GoodsSearchOptions } from "@/data/goods/goods-search-agent";
import { kindText } from "@/data/goods/goods-texts";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { InventoryMedicineSearchPageBloc } from "./inventory-medicine-search-page-bloc";

interface Props {
  placeholder?: string;
  /** other search options, for example the pharmacy or only goods in stock */
  searchParams?: GoodsSearchOptions;
  /** whether to show the available stock of each goods */
  displayStock?: boolean;
  /** The reason why a goods can't be picked, if there is one. It is shown and the page stays open. */
  objection?: (goods: GoodsInfo) => string | undefined;
}

/** Picks one of the clinic's goods, by its name, its bar code or the camera. */
export class InventoryMedicineSearchPage extends BaseBlocNetworkPage<InventoryMedicineSearchPageBloc, Props> {
  /**
   * The options are read once, when the page is created; props that change later don't reach the
   * bloc.
   */
  override bloc = new InventoryMedicineSearchPageBloc(this.props.searchParams, this.props.objection);

  /** Returns undefined if the user leaves without picking a goods. */
  static show(options: Props = {}): Promise<GoodsInfo | undefined> {
    // The promise gets the goods that the bloc's `pick` closes the page with, whether it was
    // tapped or scanned.
    return KIVNavigator.navigateToPage<GoodsInfo>(<InventoryMedicineSearchPage {...options} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  override pageName(): string {
    return "搜索药品";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }
  override reloadData(): void {
    // Repeats the last keyword the bloc was given, after the same short wait as for typing.
    // Without a keyword it just clears the list.
    this.bloc.requestReload();
  }

  /**
   * The text is passed on with each change and as it was typed, because the bloc itself trims it
   * and waits for a pause. The scan button doesn't touch the text field or the keyword.
   */
  override getAppBar(): ReactNode {
    return (
      <AppSearchBar
        autoFocus
        placeholder={this.props.placeholder ?? "输入药品名称/条形码搜索"}
        onChangeText={(text) => this.bloc.requestChangeKeyword(text)}
        rightPart={
          <KivView
            airTestKey="扫码"
            style={{ ...KIVStyles.centerChild, width: Sizes.dp52, height: "100%" }}
            onClick={() => void this.bloc.requestScanQRCode()}
          >
            <IconFontView name="scan" size={Sizes.dp20} color={Colors.T2} />
          </KivView>
        }
      />
    );
  }

  override renderContent(): ReactNode {
    const { list } = this.bloc.currentState;
    // There is no list before the first search, while one is running, after it failed and when the
    // text is blank. Nothing is drawn then, so that "没有找到药品" appears only after a search that
    // really came back empty.
    if (!list) return null;
    if (list.length === 0) return <KivEmptyItemView type="search" tips="没有找到药品" />;
    // A tapped row goes through `pick`, the same way as a scanned goods, so the objection is
    // checked in both cases.
    return (
      <KivListView
        dataSource={list}
        getRowKey={(index) => list[index]?.id ?? ""}
        renderRow={(goods) => (
          <GoodsRow
            name={goods.displayName}
            facts={factsOf(goods, this.props.displayStock)}
            onClick={() => this.bloc.pick(goods)}
          />
        )}
      />
    );
  }
}

/**
 * Joins the kind, the stock and the manufacturer, and skips what is missing. With `displayStock`
 * and a stock text of "3盒", the middle part is "库存3盒"; without it, only the kind and the
 * manufacturer are left. If these are empty too, the result is an empty string.
 */
function factsOf(goods: GoodsInfo, displayStock = false): string {
  return [kindText(goods), displayStock && `库存${goods.displayStockInfo(true, true)}`, goods.manufacturer]
    .filter(Boolean)
    .join("，");
}

/**
 * A long name may take two lines, while the facts are cut after one and left out if empty. The
 * minimum height and the centring keep a row with nothing but a short name from becoming too low.
 */
function GoodsRow({ name, facts, onClick }: { name: string; facts: string; onClick: () => void }): ReactNode {
  return (
    <KivView
      airTestKey={name}
      style={{
        ...KIVStyles.bottomLine,
        justifyContent: "center",
        minHeight: Sizes.dp60,
        marginLeft: Sizes.listHorizontalMargin,
        paddingRight: Sizes.listHorizontalMargin,
        paddingVertical: Sizes.dp8,
      }}
      onClick={onClick}
    >
      <KivText style={TextStyles.t16NT1} numberOfLines={2}>
        {name}
      </KivText>
      {!!facts && (
        <KivText style={TextStyles.t14NT3} numberOfLines={1}>
          {facts}
        </KivText>
      )}
    </KivView>
  );
}
