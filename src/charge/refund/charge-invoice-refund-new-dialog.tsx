/*
 * Draws a bottom sheet on which the items, doses and amount of a refund are picked, and leaves
 * selection and prices to the bloc. A render reads bloc.currentState, groups the invoice's forms
 * into sections with refundSections and draws one card per section, followed by a card with the
 * sums. Taps and typed values aren't kept here: they go to the bloc as request calls and show up
 * again once its state reflects them. The bloc also ends the dialog, through the callback it gets
 * in the constructor.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseBlocComponent } from "@/base-ui/base-component";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { isWideScreen, SheetCard } from "@/base-ui/panel/sheet-card";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { MinMaxLimitFormat, NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { typedNumber } from "@/base-ui/text-input/typed-number";
import { Toast } from "@/base-ui/toast/toast";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargeCheckMark } from "@/views/charge/charge-medicine-list-item";
import type { ChargeForm, ChargeInvoiceDetailData } from "../data/charge-records";
import { restrictingSteps, restrictionHint } from "../data/payment/refund-restrictions";
import { MoneyRow } from "../pay/money-row";
import { isHerb } from "../utils/processing";
import { ChargeInvoiceRefundDialogBloc } from "./charge-invoice-refund-dialog-bloc";
import { ChargeMedicineRefundListItem } from "./refund-item-row";
import { billedItems, isFormula, type RefundSection, refundableItems, refundSections } from "./refund-lines";

interface ChargeInvoiceRefundDialogProps {
  /**
   * Only the bloc's starting value: renderContent draws from the detailData in the bloc's state,
   * not from this prop.
   */
  detailData: ChargeInvoiceDetailData;
  /** Whether sheets can only be refunded completely. */
  enableWholeChargeRefund: boolean;
  /** Whether it is a registration's fee, which needs no hint about medicines. */
  isFee?: boolean;
}

/**
 * Shown in the hint bar unless the state has an obstacle, which then takes its place. With isFee
 * the bar is left out altogether.
 */
const hint = "1、已发出的药品，需要在药房完成退药后才能退费 \n2、空中药房药品，需要在空中药房订单中完成退药后才能退费";

/**
 * Shared by the two tools a section header can have, the restriction tag and the select-all
 * button, so that both keep the same height and padding.
 */
const toolStyle = () => ({ ...KIVStyles.rowAlignCenter, height: Sizes.dp40, paddingLeft: Sizes.dp16 });

/** How many doses come back of the herb of which most do. */
const dosesOf = (formula: ChargeForm) =>
  Math.max(
    0,
    ...refundableItems([formula])
      .filter(isHerb)
      .map(({ doseCount = 0 }) => doseCount),
  );

/** Asks what is refunded of a paid sheet or a registration fee. */
export class ChargeInvoiceRefundNewDialog extends BaseBlocComponent<
  ChargeInvoiceRefundDialogBloc,
  ChargeInvoiceRefundDialogProps
> {
  constructor(props: ChargeInvoiceRefundDialogProps) {
    super(props);
    const { detailData, enableWholeChargeRefund } = props;
    // The bloc decides when the dialog is finished and closes it through this callback. The true
    // passed here is the answer that show() promises after a refund.
    this.bloc = new ChargeInvoiceRefundDialogBloc(detailData, enableWholeChargeRefund, () => closePageOf(this, true));
  }

  /** Answers true once something was refunded. */
  static show(options: ChargeInvoiceRefundDialogProps): Promise<boolean | undefined> {
    return showBottomPanel<boolean>(<ChargeInvoiceRefundNewDialog {...options} />, { topMaskHeight: Sizes.dp160 });
  }

  /**
   * An undefined realRefundFee is drawn as 0 in the tool bar, whereas the amount field in the sums
   * card stays empty for it. The retry bar appears for any calculateRefundFailed other than
   * undefined, and tapping it asks the bloc to calculate again.
   */
  override renderContent(): ReactNode {
    const { bloc } = this;
    const { detailData, calculateRefundFailed, calculatingRefund, realRefundFee, obstacle } = bloc.currentState;
    const sections = refundSections(detailData);
    return (
      <View style={{ flex: 1, backgroundColor: Colors.window_bg }}>
        {BottomSheetHelper.createTitleBar("选择退费项目")}
        <KivScrollView style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          {!this.props.isFee && <HintBar text={obstacle ?? hint} />}
          {sections.map((section) => this.renderSection(section))}
          {this._renderTotalChargeWidget()}
          <View style={{ height: Sizes.dp8 }} />
        </KivScrollView>
        {calculateRefundFailed !== undefined && (
          <KivView
            style={{ ...KIVStyles.centerChild, height: Sizes.dp44, backgroundColor: Colors.white }}
            onClick={() => bloc.requestReCalculatePrice()}
          >
            <KivText style={TextStyles.t14NR2}>计算费用失败，点击重试</KivText>
          </KivView>
        )}
        <ToolBar hideWhenKeyboardShow={!this.props.isFee}>
          <View style={{ flex: 1, paddingLeft: Sizes.dp8 }}>
            <KivText style={TextStyles.t12NT3}>实退</KivText>
            <TotalAmount amount={realRefundFee ?? 0} />
          </View>
          <ToolBarButtonStyle1
            text="退费"
            style={{ width: pxToDp(isWideScreen() ? 200 : 128) }}
            showIndicator={calculatingRefund}
            onClick={() => bloc.requestSubmit()}
          />
        </ToolBar>
        <SafeAreaBottomView />
      </View>
    );
  }

  private renderSection({ key, title, forms }: RefundSection): ReactNode {
    const { bloc } = this;
    const state = bloc.currentState;
    // Keeps each item with its own form, because a section may hold several forms and a row has to
    // know whether its form is a formula. Formula rows get no onChangeCount, since their quantity
    // is changed through the doses. The count of a row is the typed one, else the item's
    // unitCount, else 0.
    const items = forms.flatMap((form) => billedItems(form).map((item) => ({ form, item })));
    // The items that can still be refunded. The others are listed too, but their checkbox is
    // disabled. The select-all tool needs at least two of these and a sheet that isn't refunded
    // whole, since for a single item the row's own checkbox is enough.
    const free = refundableItems(forms);
    // The first form speaks for the section: its restriction replaces the select-all tool, and the
    // doses field edits this form alone. In an empty section it is undefined, which the optional
    // chaining and the check before renderDoses allow for.
    const [form] = forms;
    // Compared with undefined below rather than tested for truthiness, so a falsy restriction such
    // as 0 would still show the tag.
    const step = form?.refundRestriction;
    return (
      <SheetCard
        key={key}
        title={title}
        tools={
          step !== undefined ? (
            <KivView style={toolStyle()} onClick={() => void Toast.show(restrictionHint(step), { warning: true })}>
              <StatusTag text={`已${restrictingSteps[step]}`} color={Colors.Y2} />
            </KivView>
          ) : (
            free.length > 1 &&
            !state.isWhole && (
              <KivView
                airTestKey={`全选${title}`}
                style={toolStyle()}
                onClick={() => bloc.requestToggleChargeFormSelect(forms)}
              >
                <KivText style={TextStyles.t14NM}>{state.isChargeFormSelected(forms) ? "全不选" : "全选"}</KivText>
              </KivView>
            )
          )
        }
      >
        {form && free.some(isHerb) && isFormula(form) && this.renderDoses(form)}
        {items.map(({ form: own, item }) => (
          <ChargeMedicineRefundListItem
            key={item.compareKey()}
            item={item}
            isChecked={state.isChargeItemSelected(item)}
            isCanCheckbox={free.includes(item)}
            isWholeSheetOperateEnabled={state.isWhole}
            count={state.countInputItems.get(item) ?? item.unitCount ?? 0}
            doses={
              isFormula(own) && isHerb(item) && free.includes(item) && item.doseCount !== dosesOf(own)
                ? item.doseCount
                : undefined
            }
            onChangeCount={isFormula(own) ? undefined : (count) => bloc.requestUpdateItemInputCount(item, count)}
            onClick={() => bloc.requestToggleItemSelect(item)}
          />
        ))}
      </SheetCard>
    );
  }

  /** The number of doses to refund, because herbs are only refunded by the dose. */
  private renderDoses(form: ChargeForm): ReactNode {
    const { bloc } = this;
    const { isWhole } = bloc.currentState;
    // The upper limit of the field. At 0 the row is left out; at 1, or when the sheet is refunded
    // whole, there is nothing to choose and the doses are plain text. At 7 the text names 7 and
    // the field is limited to 0 to 7.
    const most = form.currentCanRefundDoseCount;
    // Herbs that differ from this maximum show their own number in their row: with refundable
    // herbs at 5, 5 and 3 doses, the field shows 5 and only the third row shows 3. Without any
    // refundable herb it is 0, because dosesOf adds a 0 to the values; Math.max() of nothing would
    // be -Infinity.
    const doses = dosesOf(form);
    if (most === 0) return null;
    return (
      <MoneyRow title="退费剂数">
        {most === 1 || isWhole ? (
          <KivText style={TextStyles.t16NT1}>{`${doses}剂`}</KivText>
        ) : (
          <>
            <KivText style={TextStyles.t14NT3}>{`可退${most}剂`}</KivText>
            <CustomInput
              value={String(doses)}
              unit="剂"
              selectTextOnFocus
              customKeyboardBuilder={new NumberKeyboardBuilder()}
              formatter={[NumberOnlyFormatter(), PrecisionLimitFormatter(0), MinMaxLimitFormat(0, most)]}
              style={{ width: pxToDp(88) }}
              onChange={(text) => {
                // Number("") is 0, so emptying the field to type another number sends nothing, and
                // neither does a typed 0. Typing 3 asks the bloc to set the whole formula to 3
                // doses.
                if (Number(text)) bloc.requestModifyAllDoseCount(form, Number(text));
              }}
            />
          </>
        )}
      </MoneyRow>
    );
  }

  /**
   * The amount due is shown even when it is 0, while the adjustment and the earlier owed refund
   * need an amount above 0. The field for the real refund exists only while something is due, so
   * there is nothing to edit before an amount has been calculated.
   */
  private _renderTotalChargeWidget(): ReactNode {
    const { bloc } = this;
    const state = bloc.currentState;
    // totalRefundFee is the amount due and realRefundFee the one that can be edited, with at most
    // two decimals. An undefined realRefundFee leaves the field empty with its placeholder, while
    // a 0 is written out as a price.
    const { netAdjustmentFee, owedRefundFee, totalRefundFee, realRefundFee } = state;
    return (
      <SheetCard>
        {netAdjustmentFee > 0 && (
          <View style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp48, gap: Sizes.dp12 }}>
            <ChargeCheckMark isChecked={state.adjustmentFeeCheck} isLocked />
            <KivText style={[TextStyles.t16NT1, { flex: 1 }]}>整单议价</KivText>
            <KivText style={TextStyles.t16NT1}>{KIVUtils.formatPrice(netAdjustmentFee)}</KivText>
          </View>
        )}
        {owedRefundFee > 0 && (
          <MoneyRow title="此前待退">
            <KivText style={TextStyles.t16NT1}>{KIVUtils.formatPrice(owedRefundFee)}</KivText>
          </MoneyRow>
        )}
        <MoneyRow title="应退">
          <KivText style={[TextStyles.t16NT1, { paddingRight: totalRefundFee > 0 ? Sizes.dp10 : 0 }]}>
            {KIVUtils.formatPrice(totalRefundFee)}
          </KivText>
        </MoneyRow>
        {totalRefundFee > 0 && (
          <MoneyRow title="实退">
            {state.realRefundFeeError && <KivText style={TextStyles.t14NR2}>{state.realRefundFeeError}</KivText>}
            <CustomInput
              value={realRefundFee === undefined ? "" : KIVUtils.formatPrice(realRefundFee)}
              placeholder="0.00"
              error={state.realRefundFeeError !== undefined}
              formatter={[NumberOnlyFormatter(), PrecisionLimitFormatter(2)]}
              selectTextOnFocus
              customKeyboardBuilder={new NumberKeyboardBuilder()}
              style={{ width: pxToDp(112) }}
              onChange={(text) => bloc.requestUpdateRealRefundFee(typedNumber(text))}
            />
          </MoneyRow>
        )}
      </SheetCard>
    );
  }
}
