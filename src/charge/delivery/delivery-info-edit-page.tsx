/*
 * Draws the form for address, courier, payment, parcel number and fee, and sends each input to the
 * bloc as a request. The bloc works on its own copy of the delivery, so rows read from
 * `currentState`, while the props only tell which kind of sheet or order is being edited. A new
 * address makes the bloc load couriers again, and the courier in turn determines the payment terms
 * and the fee, which is why the rows depend on each other from top to bottom. Saving closes the
 * page only when the required entries are there; otherwise the rows that lack them are marked.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { ListSettingEditItem } from "@/base-ui/settings/list-setting-edit-item";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { DeliveryPayType } from "@/data/patient/patient-codes";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { PriceInput } from "../bargain/price-input";
import { AddressText } from "./address-text";
import { getPrescriptionChineseIndex } from "./couriers";
import {
  type DeliveryInfoEditOptions,
  DeliveryInfoEditPageBloc,
  type DeliveryInfoEditResult,
  payTypeOf,
} from "./delivery-info-edit-page-bloc";

const { expandIcon, normal } = ListSettingItemStyle;
/**
 * Keyed by the two pay types, so a courier's own code has to pass through `payTypeOf` before it is
 * looked up here.
 */
const payTypeNames = { [DeliveryPayType.cashNow]: "寄付", [DeliveryPayType.freightCollect]: "到付" };

/** Asks where and how medicines are sent. */
export class DeliveryInfoEditPage extends BaseBlocPage<DeliveryInfoEditPageBloc, DeliveryInfoEditOptions> {
  constructor(props: DeliveryInfoEditOptions) {
    super(props);
    this.bloc = new DeliveryInfoEditPageBloc(props);
  }

  /** Answers nothing when all stays as it was. */
  static show(options: DeliveryInfoEditOptions): Promise<DeliveryInfoEditResult | undefined> {
    // An outside pharmacy's order can also get an answer when the user goes back, because the bloc
    // keeps its edits then.
    return KIVNavigator.navigateToPage(<DeliveryInfoEditPage {...options} />);
  }

  override getAppBarTitle(): string {
    return "快递信息";
  }
  override getTouchEmptyBlurTextInput(): boolean {
    return true;
  }
  override getRightAppBarIcons(): ReactNode[] {
    return [<AppBarButton key="save" text="保存" onClick={this.save} />];
  }
  override onBackClick(): void {
    // As with saving, the input is left first. For an outside pharmacy's order going back keeps
    // the entries, so a value still being typed has to reach the bloc before the request to close.
    KivTextInput.focusInput?.blur();
    void this.bloc.requestBack();
  }

  /** Leaves the input first, so that a fee that is being typed counts. */
  private readonly save = (): Promise<void> => {
    KivTextInput.focusInput?.blur();
    return this.bloc.requestSubmit();
  };

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { deliveryInfo: info, showErrorHint } = bloc.currentState;
    // Must stay the same condition as in the bloc's submit handler, otherwise saving could be
    // refused without a mark on this row. An outside pharmacy's order passes without
    // `addressDetail`.
    const hasAddress = !!info.displayAddress() && (!!info.addressDetail || !!this.props.chargeForm?.isAirPharmacy);
    return (
      <KivScrollView style={{ flex: 1 }}>
        <HintBar text={this.orderHint} />
        <ListSettingItem
          title="收货地址"
          style={{ marginTop: Sizes.dp8 }}
          contentHint="选择收货地址"
          contentBuilder={info.displayAddress() ? () => <AddressText info={info} /> : undefined}
          itemStyle={expandIcon}
          bottomLine
          showErrorBorder={showErrorHint && !hasAddress}
          onClick={() => bloc.requestSelectDeliveryAddress()}
        />
        {this.renderCourier()}
        {this.renderPayType()}
        <ListSettingEditItem
          title="快递单号"
          content={info.deliveryOrderNo}
          contentHint="请输入快递单号"
          maxLength={40}
          onChanged={(orderNo) => bloc.requestUpdateDeliveryNo(orderNo)}
        />
        {this.props.chargeData && this.renderFee()}
      </KivScrollView>
    );
  }

  /** A hint for an outside pharmacy's order. */
  private get orderHint(): string {
    const { chargeData, chargeForm } = this.props;
    if (!chargeForm) return "";
    // Only a loaded, empty list means that nobody delivers. While the list is still undefined, the
    // check fails and the other hint applies.
    if (this.bloc.currentState.deliveryCompanyList?.length === 0) return "该地址无法送达，请更换药房，或联系客服";
    const numbers = getPrescriptionChineseIndex(chargeData?.chargeForms ?? [], chargeForm);
    // The separator only occurs with two or more numbers. If the first and third outside orders
    // are sent together, both are named; an order sent alone gives one number and no hint.
    return numbers.includes("、") ? `空中药房处方${numbers}由同一药房发货` : "";
  }

  private renderCourier(): ReactNode {
    const { deliveryInfo, deliveryCompanyList: couriers, showErrorHint, loadError } = this.bloc.currentState;
    const { isCourierLost } = this.bloc.currentState;
    // Only attached as a click handler when the list has entries, which is what makes the non-null
    // assertions on `couriers` valid.
    const choose = async () => {
      // A courier without a name still gets an entry, because the index chosen in the sheet is
      // used to look up the same position in `couriers`.
      const options = couriers!.map(({ name = "" }) => name);
      const current = couriers!.findIndex(({ id }) => id === deliveryInfo.deliveryCompany?.id);
      const [chosen] =
        (await showOptionsBottomSheet({ title: "快递公司", options, initialSelectIndexes: [current] })) ?? [];
      // Compared with undefined because index 0 is a valid choice. A sheet closed without an
      // answer gives an empty array and so leaves `chosen` undefined.
      if (chosen !== undefined) this.bloc.requestSelectDeliveryCompany(couriers![chosen]!);
    };
    const content = deliveryInfo.deliveryCompany?.name;
    const row = { title: "快递公司", content, bottomLine: true, itemStyle: expandIcon };
    // A failed load comes before all other cases: the row then retries on a tap, even if couriers
    // from an earlier load are still in the state.
    if (loadError)
      return <ListSettingItem {...row} contentHint="加载失败，点击重试" onClick={() => this.bloc.requestLoad()} />;
    // An undefined list means that the couriers aren't known yet, so it must not be reported as
    // out of reach. The row can't be tapped in either case.
    const isOutOfReach = couriers?.length === 0;
    return (
      <ListSettingItem
        {...row}
        contentHint={isOutOfReach ? "该地址无法送达" : "选择快递公司"}
        contentHintTextStyle={isOutOfReach && TextStyles.t16NR2}
        showErrorBorder={(showErrorHint || isCourierLost) && !deliveryInfo.deliveryCompany}
        onClick={couriers?.length ? choose : undefined}
      />
    );
  }

  private renderPayType(): ReactNode {
    const { deliveryPayType: current, deliveryCompany } = this.bloc.currentState.deliveryInfo;
    const payTypes = deliveryCompany?.availablePayTypes ?? [];
    const choose = async () => {
      // Keeps the order of `payTypes`, since the chosen index is mapped back to it. Codes [3, 0]
      // are offered as 寄付 and 到付, and choosing index 1 requests payment on delivery.
      const options = payTypes.map((type) => payTypeNames[payTypeOf(type)]);
      const initialSelectIndexes = [payTypes.findIndex((type) => payTypeOf(type) === current)];
      const [chosen] = (await showOptionsBottomSheet({ title: "付款方式", options, initialSelectIndexes })) ?? [];
      if (chosen !== undefined) this.bloc.requestSelectPayType(payTypeOf(payTypes[chosen]!));
    };
    // With a single pay type there is nothing to choose, so the row then shows no arrow and
    // ignores taps, even if the caller allows changes.
    const canChoose = !!this.props.payTypeMutable && payTypes.length > 1;
    return (
      <ListSettingItem
        title="付款方式"
        content={current === undefined ? undefined : payTypeNames[payTypeOf(current)]}
        contentHint="选择付款方式"
        itemStyle={canChoose ? expandIcon : normal}
        bottomLine
        onClick={canChoose ? choose : undefined}
      />
    );
  }

  /**
   * A typed fee isn't shown directly. It goes to the bloc as the expected fee, a new calculation
   * starts, and the input then shows the fee from the answer.
   */
  private renderFee(): ReactNode {
    const { deliveryInfo, deliveryFee, calculateDeliveryFee, calculateDeliveryFeeFailed, ruleInfo } =
      this.bloc.currentState;
    const isCollect = deliveryInfo.deliveryPayType === DeliveryPayType.freightCollect;
    // The order matters: if the recipient pays, neither progress nor failure of the calculation is
    // of interest, and a running calculation hides the failure of the one before. An empty status
    // lets the input appear once a fee is known, and a fee of 0 counts as known.
    const status = isCollect
      ? "由收件人支付"
      : calculateDeliveryFee
        ? "正在计算"
        : calculateDeliveryFeeFailed
          ? "计算失败"
          : "";
    return (
      <ListSettingItem
        title="快递费"
        style={{ marginTop: Sizes.dp8 }}
        contentStyle={{ paddingVertical: Sizes.dp4 }}
        contentBuilder={() => (
          <>
            <View style={{ ...KIVStyles.rowAlignCenter, minHeight: Sizes.dp44, gap: Sizes.dp8 }}>
              {status || deliveryFee === undefined ? (
                <KivText style={calculateDeliveryFeeFailed ? TextStyles.t16NR2 : TextStyles.t16NT1}>{status}</KivText>
              ) : (
                <>
                  <PriceInput
                    label="快递费金额"
                    price={deliveryFee}
                    onChange={(fee) => this.bloc.requestUpdateDeliveryFee(fee)}
                  />
                  <KivText style={TextStyles.t16NT2}>元</KivText>
                </>
              )}
            </View>
            {ruleInfo && !isCollect && (
              <KivText style={[TextStyles.t14NT3, { marginBottom: Sizes.dp8 }]}>{ruleInfo}</KivText>
            )}
          </>
        )}
      />
    );
  }
}
