/*
 * Lets the user edit the retail price, the price of a single piece and the tax rates of one goods
 * in a bottom sheet. The edits go into a copy made when the sheet is created, so the opener's
 * object stays as it was until the opener uses the result. The price rules hold that same copy,
 * which is why hints, limits and derived prices follow what has just been typed. Each edit ends in
 * a merge into the copy and a new render. Saving validates the copy and pops the sheet with it; a
 * failed check leaves the sheet open.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { timer } from "rxjs";
import { BaseComponent } from "@/base-ui/base-component";
import { KivSwitch } from "@/base-ui/buttons/kiv-switch";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ListSettingItem } from "@/base-ui/settings/list-setting-item";
import { ListSettingNumberItem } from "@/base-ui/settings/list-setting-number-item";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { MinMaxLimitFormat, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { Toast } from "@/base-ui/toast/toast";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { NumberUtils } from "@/common-base-module/number-utils";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { followRetailPrice, retailPriceOf } from "@/data/goods/member-discounts";
import { KIVStyles } from "@/theme/kiv-styles";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import {
  GoodsPriceUtils,
  isPricedByMarkup,
  type MaxCostInfo,
  priceDecimals,
  pricesText,
  pricesWithPiece,
} from "./goods-price-utils";
import { KivFlexInputPrice } from "./kiv-flex-input-price";
import { SalePriceRules } from "./sale-price-rules";

interface Props {
  goodsInfo: GoodsInfo;
  /** If true, the prices can't be changed. */
  disable?: boolean | undefined;
  /** the reason, if it isn't a missing right */
  disableReason?: string | undefined;
}

/**
 * What renderPrice needs for one input row. The rows for package and piece share it and differ
 * only in unit, price, hint and the handler that takes the text.
 */
interface PriceRow {
  title: string;
  unit: string | undefined;
  price: number | undefined;
  hint: string;
  onChangeText(text: string): void;
}

/** the time until the sheet has stopped moving */
const focusDelay = 500;

/** Edits the prices and tax rates of a goods. The caller has to save them. */
export class InventoryChangePriceDialog extends BaseComponent<Props> {
  /**
   * Field initializers run in the order they are written, and the rules and the scale both need
   * this copy, so it has to stay first.
   */
  private readonly goodsInfo = JsonMapper.copy(this.props.goodsInfo);
  private readonly rules = new SalePriceRules(this.goodsInfo);
  /**
   * The number of decimals that the price inputs accept and to which the piece price is derived.
   */
  private readonly _scale = priceDecimals(this.goodsInfo);
  /**
   * Undefined until the request in componentDidMount has answered. Validation takes it as an
   * optional argument.
   */
  private maxCostInfo: MaxCostInfo | undefined;
  /**
   * The price input that was mounted first. It gets the focus when the sheet has opened.
   */
  private _flexInputPrice: KivFlexInputPrice | null = null;

  constructor(props: Props) {
    super(props);
    const goods = this.goodsInfo;
    // Only goods sold by the piece need this price. A stored one is kept, even if it is 0, because
    // ??= fills in only null and undefined.
    if (goods.canDismounting || goods.isChineseMedicine) goods.piecePrice ??= this.rules.derivedPiecePrice(this._scale);
  }

  /** Returns the edited copy of the goods, or undefined if the sheet was closed. */
  static show(options: Props): Promise<GoodsInfo | undefined> {
    return showBottomSheet(<InventoryChangePriceDialog {...options} />);
  }

  /**
   * The timer is started before the request is awaited, so the focus doesn't wait for the network.
   * The disposable bag ends it together with the component.
   */
  override async componentDidMount(): Promise<void> {
    if (this.isEditable)
      timer(focusDelay)
        .subscribe(() => this._flexInputPrice?.textInput?.focus())
        .addToDisposableBag(this);
    // No render is requested afterwards, because the cost is never drawn: only the check on saving
    // reads it.
    this.maxCostInfo = await GoodsAgent.getGoodsInfoMaxCost(this.goodsInfo.id!).catchIgnore();
  }

  /**
   * Needs both that nothing locks this goods and that the rules allow this clinic to set prices.
   * The focus, the price inputs, the switch, the tax rows and the save button all depend on it.
   */
  private get isEditable(): boolean {
    return !this.lockReason && this.rules.isPriceEditable;
  }

  /**
   * The reason why prices can't be changed, if there is one. For branches without the right it is next to the price
   * instead.
   */
  private get lockReason(): string {
    // The first match wins: a stopped goods says so even if the opener has disabled the sheet as
    // well. An empty result means that there is no lock, and isEditable relies on that.
    const { disable, disableReason } = this.props;
    if (this.goodsInfo.v2DisableStatus) return "商品已停用，不能修改价格";
    if (disable) return disableReason || "您没有修改价格的权限";
    // the service calculates the price, so an entered one would be lost
    return isPricedByMarkup(this.goodsInfo) ? "售价按进价加成计算，请在基本信息中修改加成率" : "";
  }

  /**
   * Object.assign also copies fields that are undefined, so a caller that has no new value must
   * pass the old one to keep it.
   */
  private change(fields: Partial<GoodsInfo>): void {
    Object.assign(this.goodsInfo, fields);
    this.requestRender();
  }

  /**
   * Expects the new package price or dismounting status to be in the copy already. If no piece
   * price can be derived, the present one is passed again, as undefined would erase it.
   */
  private followPackagePrice(): void {
    this.change({ piecePrice: this.rules.derivedPiecePrice(this._scale) ?? this.goodsInfo.piecePrice });
  }

  /**
   * Typing 10 for a package of 3 pieces sets the package price first and then gives a piece price
   * of 3.33.
   */
  private readonly _modifyPackagePrice = (text: string): void => {
    this.goodsInfo.packagePrice = GoodsPriceUtils.readPrice(text);
    this.followPackagePrice();
  };

  /**
   * The goods stores the status as a number, so true becomes 1 and false becomes 0.
   */
  private readonly _modifyDismountingStatus = (status: boolean): void => {
    this.goodsInfo.dismounting = Number(status);
    this.followPackagePrice();
  };

  /**
   * Starts from the goods as it was opened, not from the copy, so a keystroke doesn't build on the
   * result of the one before.
   */
  private readonly _modifyPiecePrice = (text: string): void => {
    this.change(pricesWithPiece(this.props.goodsInfo, GoodsPriceUtils.readPrice(text)));
  };

  /**
   * The former retail price has to come from the props, since the copy already holds the new one.
   * This step must come before the pop, which hands the copy to whoever awaits show.
   */
  private readonly _saveGoodsInfo = (): void => {
    const { validate, message = "" } = this.rules.validate(this.maxCostInfo);
    if (!validate) return void Toast.show(message, { warning: true });
    followRetailPrice(this.goodsInfo, retailPriceOf(this.props.goodsInfo));
    KIVNavigator.pop(this.goodsInfo);
  };

  override render(): ReactNode {
    return (
      <View style={{ ...KIVStyles.panelTopStyle, flexShrink: 1, overflow: "hidden" }}>
        {BottomSheetHelper.createTitleBar("修改价格")}
        <HintBar text={this.lockReason} />
        <KivScrollView>
          {this._renderChainPriceView()}
          {this._renderPriceDetail()}
          {this.rules.showTax && this._renderTaxView()}
        </KivScrollView>
        <ToolBar>
          <ToolBarButtonStyle1 text="保存" onClick={this.isEditable ? this._saveGoodsInfo : undefined} />
        </ToolBar>
        <SafeAreaBottomView />
      </View>
    );
  }

  /**
   * Shown only in a branch of a chain, and only if there is a price to show. It reads the opener's
   * goods, so typing doesn't affect it.
   */
  private _renderChainPriceView(): ReactNode {
    const { goodsInfo } = this.props;
    const text = pricesText(goodsInfo, goodsInfo.chainPackagePrice, goodsInfo.chainPiecePrice);
    if (!userCenter.clinic?.isChainSubClinic || !text) return null;
    return <ListSettingItem title="总部定价" content={text} contentTextStyle={TextStyles.t16NT2} bottomLine />;
  }

  /**
   * Chinese medicine has a single row, the price of a piece, with "g" if no unit is set. Other
   * goods show the package price, then the switch if they have a piece unit, and the piece price
   * only while dismounting is allowed.
   */
  private _renderPriceDetail(): ReactNode {
    const { packageUnit, pieceUnit, packagePrice, piecePrice, isChineseMedicine, canDismounting } = this.goodsInfo;
    const { packagePriceHint, piecePriceHint, showSubSetPrice } = this.rules;
    const piece = { unit: pieceUnit, price: piecePrice, hint: piecePriceHint, onChangeText: this._modifyPiecePrice };
    if (isChineseMedicine) return this.renderPrice({ ...piece, title: "零售价", unit: pieceUnit || "g" });
    const whole = { unit: packageUnit, price: packagePrice, hint: packagePriceHint };
    return (
      <>
        {this.renderPrice({ ...whole, title: "零售价", onChangeText: this._modifyPackagePrice })}
        {!!pieceUnit && (
          <ListSettingItem
            title="允许拆零"
            endIcon={() => (
              <KivSwitch checked={canDismounting} disable={!this.isEditable} onChange={this._modifyDismountingStatus} />
            )}
            bottomLine
          />
        )}
        {canDismounting && this.renderPrice({ ...piece, title: "拆零价", hint: showSubSetPrice ? piecePriceHint : "" })}
      </>
    );
  }

  private renderPrice({ title, unit, price, hint, onChangeText }: PriceRow): ReactNode {
    return (
      <ListSettingItem
        title={title}
        contentBuilder={() => (
          <KivFlexInputPrice
            ref={(input) => {
              // React calls this with null when it detaches the ref. Because of ??= neither that
              // nor a later row replaces the first input, so the focus goes to the retail price
              // and not to the piece price.
              this._flexInputPrice ??= input;
            }}
            defaultValue={NumberUtils.toFixedWithoutZero(price, this._scale)}
            unit={unit}
            editable={this.isEditable}
            formatter={PrecisionLimitFormatter(this._scale)}
            syncTextOnBlur
            onChangeText={onChangeText}
          />
        )}
        endIcon={() => <KivText style={TextStyles.t12NT2}>{hint}</KivText>}
        bottomLine
      />
    );
  }

  private _renderTaxView(): ReactNode {
    const rates = [
      ["进项税率", "inTaxRat"],
      ["销项税率", "outTaxRat"],
    ] as const;
    // The field name serves as key, as index into the goods and as the property to change, so each
    // title must stay paired with its field.
    return rates.map(([title, field]) => {
      const rate = this.goodsInfo[field];
      // Compares with null so that a rate of 0 is shown as "0%" and only a missing one as "-".
      if (!this.isEditable)
        return <ListSettingItem key={field} title={title} content={rate == null ? "-" : `${rate}%`} bottomLine />;
      // Entering either rate also sets defaultInOutTax to 0 in the same change. The formatters
      // keep the input to two decimals between 0 and 100.
      return (
        <ListSettingNumberItem
          key={field}
          title={title}
          value={rate}
          unit="%"
          placeholder="点击输入"
          formatter={[PrecisionLimitFormatter(2), MinMaxLimitFormat(0, 100)]}
          onChanged={(value) => this.change({ [field]: value, defaultInOutTax: 0 })}
          bottomLine
        />
      );
    });
  }
}
