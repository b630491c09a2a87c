/*
 * Draws what the scan bloc has found and turns taps into requests to it. Each render reads the
 * bloc's current state, in which the outcome of the search decides between a spinner, an error, an
 * empty view and a card with the goods. From the card, changes of count and unit go to the bloc
 * and come back with the next state. There are two ways out: finishing closes the page through the
 * bloc with the collected goods, while going back may ask first and closes it without an answer.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { KIVNetworkErrorView } from "@/base-ui/pages/network-view";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { ListSettingItem } from "@/base-ui/settings/list-setting-item";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { Const } from "@/base-ui/utils/const";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { LoadingView } from "@/base-ui/views/loading-view";
import { NumberStepperInputView } from "@/base-ui/widgets/medicine/number-stepper-input-view";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { shortSpec } from "@/data/goods/goods-texts";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicineSellUnitSelectButton } from "@/views/charge/medicine-sell-unit-select-button";
import type { DirectChargeMedicineAddInfo } from "../data/picked-goods";
import { DirectChargeAddGoodsQRScanPageBloc } from "./direct-charge-add-goods-qrscan-page-bloc";

interface Props {
  /** what the sale has already */
  chosen: DirectChargeMedicineAddInfo;
}

/** Scans the bar codes of several goods for a sale. */
export class DirectChargeAddGoodsQrscanPage extends BaseBlocPage<DirectChargeAddGoodsQRScanPageBloc, Props> {
  /** Nothing when the employee leaves. */
  static show(props: Props): Promise<DirectChargeMedicineAddInfo | undefined> {
    // The bloc passes its collection when it closes the page on finishing. Leaving passes nothing,
    // so undefined tells the caller to keep the sale as it is.
    return KIVNavigator.navigateToPage(<DirectChargeAddGoodsQrscanPage {...props} />);
  }

  constructor(props: Props) {
    super(props);
    // Creating the bloc opens the scanner at once. What the sale has already only serves to fill
    // in the unit and count of goods scanned again; the answer holds just the goods of this visit.
    this.bloc = new DirectChargeAddGoodsQRScanPageBloc(props.chosen);
  }

  override getAppBarTitle(): string {
    return "添加药品";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }
  override getTouchEmptyBlurTextInput(): boolean {
    return true;
  }

  override renderContent(): ReactNode {
    // The number in the tool bar leaves out the goods on the screen. After a first successful scan
    // it is still absent, and it shows one kind when the next code is being looked up.
    const { confirmGoods } = this.bloc.currentState;
    return (
      <>
        <View style={{ flex: 1 }}>{this.renderFound()}</View>
        <ToolBar>
          <KivText style={[TextStyles.t14NT2, { flex: 1, paddingLeft: Sizes.dp8 }]}>
            {confirmGoods.goods.length > 0 && `已加${confirmGoods.goods.length}种`}
          </KivText>
          <ToolBarButtonStyle2
            text="扫下一个"
            style={{ width: pxToDp(100) }}
            onClick={() => void this.bloc.requestScanNext()}
          />
          <ToolBarButtonStyle1
            text="完成"
            style={{ width: pxToDp(128) }}
            onClick={() => void this.bloc.requestFinish()}
          />
        </ToolBar>
      </>
    );
  }

  /**
   * Checks the outcomes of a search one by one. If none applies and there are no goods, nothing is
   * drawn.
   */
  private renderFound(): ReactNode {
    const { loading, loadError, notFound, qrcode, goodsInfo } = this.bloc.currentState;
    if (loading)
      return (
        <View style={{ ...KIVStyles.centerChild, flex: 1 }}>
          <LoadingView color={Colors.mainColor} />
        </View>
      );
    // A tap anywhere in this area repeats the search, so the user needn't scan the code again.
    if (loadError !== undefined)
      return (
        <KivView style={{ flex: 1 }} onClick={() => void this.bloc.requestSearch()}>
          <KIVNetworkErrorView error={loadError} canRefresh />
        </KivView>
      );
    // Naming the code lets the user compare it with the one printed on the package.
    if (notFound) return <KIVEmptyView tips={`没有编码为${qrcode}的商品`} />;
    return goodsInfo && this.renderGoods(goodsInfo);
  }

  /**
   * For goods out of stock, the card has only the stock row, and a note follows below it. Price
   * and amount are left out because such goods can't be collected.
   */
  private renderGoods(goods: GoodsInfo): ReactNode {
    // The price and the largest count both depend on the unit, so choosing another unit changes
    // both rows at once.
    const { unit, count } = this.bloc.currentState;
    // Shared by all rows of the card. Without the const assertion, alignItems would widen to a
    // plain string.
    const row = {
      style: { paddingHorizontal: 0 },
      contentStyle: { alignItems: "flex-end", paddingVertical: 0 },
    } as const;
    // An empty stock text is shown as unlimited. The stepper allows decimals for Chinese medicines
    // and whole numbers for other goods, between 0 and what the stock yields in the chosen unit.
    return (
      <>
        <SheetCard title={goods.displayName} caption={goods.isChineseMedicine ? goods.cMSpec : shortSpec(goods)}>
          <ListSettingItem
            {...row}
            title="库存"
            content={goods.displayStockInfo() || "不限"}
            contentTextStyle={goods.hasStock ? undefined : TextStyles.t16NT1.copyWith({ color: Colors.Y2 })}
          />
          {goods.hasStock && (
            <ListSettingItem {...row} title="单价" content={KIVUtils.formatPrice(goods.unitPriceWithUnit(unit))} />
          )}
          {goods.hasStock && (
            <ListSettingItem
              {...row}
              title="数量"
              contentBuilder={() => (
                <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}>
                  <NumberStepperInputView
                    style={{ width: pxToDp(140) }}
                    value={count}
                    minCount={0}
                    maxCount={goods.canSellCountWithUnit(unit)}
                    floatPrecisionLength={goods.isChineseMedicine ? Const.chineseMedicineSellPrecision : 0}
                    onChanged={(value) => void this.bloc.requestUpdateSellCount(value)}
                  />
                  <MedicineSellUnitSelectButton
                    unit={unit}
                    units={goods.sellUnits}
                    onUnitSelected={(chosen) => void this.bloc.requestUpdateSellUnit(chosen)}
                  />
                </View>
              )}
            />
          )}
        </SheetCard>
        {!goods.hasStock && this._renderNoStockView()}
      </>
    );
  }

  /**
   * Stands below the card instead of replacing it, so the user still sees which goods has run out.
   */
  private _renderNoStockView(): ReactNode {
    return <KIVEmptyView tips="该药品无库存，无法进行销售" style={{ alignItems: "center", paddingTop: Sizes.dp64 }} />;
  }

  /** Asks before scanned goods are lost. */
  override onBackClick(): void {
    void this.leave();
  }

  private async leave(): Promise<void> {
    // A single scanned goods in stock is enough for the question. After nothing but unknown codes
    // or goods out of stock, the page closes at once.
    if (this.bloc.hasUnsavedWork) {
      const answer = await showQueryDialog("放弃添加？", "扫到的药品不会加入收费单", "放弃");
      // Any other answer keeps the page open with everything that was scanned.
      if (answer !== DialogIndex.positive) return;
    }
    // Closes without a result, so the collected goods are dropped along with the bloc.
    closePageOf(this);
  }
}
