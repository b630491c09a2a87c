/*
 * Shows one goods: a summary and a link to its base information, followed by its stock batches in
 * a single scrolling list, with a bar of actions below. The page creates the bloc from its props
 * and draws what the bloc's state holds; taps go back to the bloc as requests. The entry point is
 * `show`, which picks a reduced variant of the page for drugstores.
 */
import type { ReactNode } from "react";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { ToolBar } from "@/base-ui/tool-bar/tool-bar";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import type { PictureName } from "@/theme/picture-names";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { TitleWithPlace } from "../../orders/list/list-bars";
import { goodsWord } from "../goods-word";
import { GoodsBatchDetailView } from "./goods-batch-detail-view";
import { GoodsSummaryView } from "./goods-summary-view";
import {
  type BatchRow,
  type GoodsDetailOptions,
  InventoryMedicineInvoiceBloc,
} from "./inventory-medicine-invoice-bloc";

/** The details above the batches, as a row so that they scroll too. */
const headRow: BatchRow = { id: "head" };

/** A goods in stock. */
export class InventoryMedicineInvoice extends BaseBlocPage<InventoryMedicineInvoiceBloc, GoodsDetailOptions> {
  /**
   * Creating the bloc already starts the loading, so the page has nothing to trigger itself.
   */
  override bloc = new InventoryMedicineInvoiceBloc(this.props);

  static show(options: GoodsDetailOptions): Promise<void> {
    // The drugstore class is declared further down. That works because this line runs when a page
    // is opened, after the module has been evaluated.
    const Page = userCenter.clinic?.isDrumelo ? DrugstoreInventoryMedicineInvoice : InventoryMedicineInvoice;
    return KIVNavigator.navigateToPage(<Page {...options} />);
  }

  override getAppBarTitle(): string {
    return `${goodsWord()}详情`;
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override getAPPBarCustomTitle(): ReactNode {
    // There is no place to name if the goods is shown across the chain, belongs to another clinic,
    // or the clinic has one room. The page then supplies no title of its own here.
    const place = this.bloc.currentState.placeName;
    return place ? <TitleWithPlace title={this.getAppBarTitle()} place={place} /> : undefined;
  }

  override renderContent(): ReactNode {
    const state = this.bloc.currentState;
    // Until the goods has arrived the list gets no rows at all, even if batches are there, because
    // the head needs the goods' figures. Afterwards the head comes first: 3 batches make 4 rows.
    const { goodsDetail, batches, pendingChange, rights } = state;
    // Costs stay hidden as long as the rights aren't loaded.
    const showsCost = !!rights?.isCanSeeGoodsCost;
    // A row is recognised as the head by its missing batch. Its key "head" can't clash with those
    // of the batches, which contain slashes between clinic, room and batch.
    return (
      <>
        <HintBar text={pendingChange} />
        <PagedListView
          list={batches}
          rows={goodsDetail ? [headRow, ...batches.rows] : []}
          renderRow={({ batch }) =>
            batch ? (
              <GoodsBatchDetailView batch={batch} place={state.placeOf(batch)} showsCost={showsCost} />
            ) : (
              this.renderHead()
            )
          }
          keyOf={({ id }) => id!}
        />
        {this._renderBottomGroup()}
      </>
    );
  }

  private renderHead(): ReactNode {
    const state = this.bloc.currentState;
    // The note that nothing was ever stocked needs all three values: an empty list may also mean
    // that loading is still going on or has failed.
    const { rows, loading, error } = state.batches;
    const titleStyle = {
      ...KIVStyles.listHorizontalPadding,
      paddingTop: Sizes.dp12,
      paddingBottom: Sizes.dp6,
      backgroundColor: Colors.window_bg,
    };
    return (
      <>
        <GoodsSummaryView state={state} isShowPosition={this.props.isShowPosition} />
        <ListSettingItem
          title="基本信息"
          itemStyle={ListSettingItemStyle.expandIcon}
          style={KIVStyles.topLine}
          onClick={() => void this.bloc.requestModifyGoodsBaseInfo()}
        />
        <KivText style={[TextStyles.subTitleStyle2, titleStyle]}>库存批次</KivText>
        {rows.length === 0 && !loading && !error && (
          <KivText style={[TextStyles.t14NT3, { textAlign: "center", padding: Sizes.dp32 }]}>还没有入过库</KivText>
        )}
      </>
    );
  }

  protected _renderBottomGroup(): ReactNode {
    const { bloc } = this;
    // The price button follows `canEdit`, not `canEditPrice`. So a locked price can still be
    // looked at, and the dialog tells why it is locked.
    const { canCheck, canTakeOut, canEdit } = bloc.currentState;
    // Each `&&` below yields either false or a function, which is the form `_renderBottomItem`
    // expects.
    return (
      <ToolBar>
        {_renderBottomItem("盘点", "inventory_storage_check", canCheck && (() => bloc.requestTemporaryCheck()))}
        {/* not available on the phone, so it is grey */}
        {_renderBottomItem("采购", "inventory_purchase", false)}
        {_renderBottomItem("出库", "inventory_storage_out", canTakeOut && (() => bloc.requestInventoryOut()))}
        {_renderBottomItem("改价", "change_price", canEdit && (() => bloc.requestModifyGoodsPrice()))}
      </ToolBar>
    );
  }
}

/** In drugstores, the page has no actions. */
class DrugstoreInventoryMedicineInvoice extends InventoryMedicineInvoice {
  /**
   * Leaves out the store room even where the state has a name for it, so the title is the plain
   * one.
   */
  override getAPPBarCustomTitle(): ReactNode {
    return undefined;
  }
  /**
   * Without the bar, checking, taking out and changing prices can't be started from this page. The
   * link to the base information is part of the head and remains.
   */
  protected override _renderBottomGroup(): ReactNode {
    return null;
  }
}

/** A button of the bottom bar. It is grey if it has no action. */
function _renderBottomItem(text: string, iconName: PictureName, action: (() => unknown) | false): ReactNode {
  // Whether there is an action decides three things together: the tap handler, the icon's opacity
  // (1 or 0.5) and the colour of the text. A `false` becomes undefined, so the view gets no
  // handler.
  return (
    <KivView
      style={{ ...KIVStyles.centerChild, flex: 1, flexDirection: "row", gap: Sizes.dp6, height: Sizes.dp44 }}
      onClick={action || undefined}
    >
      <AssetImageView
        name={iconName}
        ignoreTheme={false}
        style={{ width: Sizes.dp24, height: Sizes.dp24, opacity: action ? 1 : 0.5 }}
      />
      <KivText style={[TextStyles.t16NT1, !action && { color: Colors.bdColor }]}>{text}</KivText>
    </KivView>
  );
}
