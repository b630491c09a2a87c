/*
 * Draws a bottom panel in which the lines of a charge sheet, its fees, the subtotals of herbal
 * formulas and the total each show a price. The component keeps no prices of its own: it reads the
 * sheet from the bloc's state whenever it renders. An edit travels the other way, from a price
 * input through a bloc request. Saving is left to the bloc, while the button of a read-only panel
 * just closes it.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseBlocComponent } from "@/base-ui/base-component";
import { AccessibilityLabelType } from "@/base-ui/host-views/accessibility-label-type";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { NumberUtils } from "@/common-base-module/number-utils";
import { add, subtract } from "@/data/goods/quantities";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";
import { isSelected } from "../sheet/bloc/sheet-state";
import { type SheetSection, sectionsOf, sumOf } from "../sheet/page/sheet-sections";
import { calculateGrossProfitRate, costOf, isNegotiable, reductionOf } from "./bargain-wishes";
import { PriceInput, priceWidth } from "./price-input";
import { SingleBargainDialogBloc, type SingleBargainResult } from "./single-bargain-dialog-bloc";

export interface SingleBargainOptions {
  detailData: ChargeInvoiceDetailData;
  /** false: the prices are only shown */
  editable?: boolean;
  /** Whether the total is shown without discounts. */
  useNonDiscountTotalPrice?: boolean;
  /**
   * Falls back to "整单议价" when missing; an empty text would be kept. The page's accessibility label
   * stays the same whatever the title is.
   */
  title?: string;
  /** Whether the employee may see what the clinic has paid for the goods. */
  allowViewMedicinePrice?: boolean;
}

/** The prices of a sheet, line by line, which the cashier can change. */
export class SingleBargainDialog extends BaseBlocComponent<SingleBargainDialogBloc, SingleBargainOptions> {
  constructor(props: SingleBargainOptions) {
    super(props);
    // The sheet and `editable` are handed over once, here. Later changes to these two props don't
    // reach the bloc, whereas the title and the two display flags are read from the props at each
    // render.
    this.bloc = new SingleBargainDialogBloc(props.detailData, props.editable);
  }

  /** Answers a copy of the sheet with the new prices; nothing when it is closed without them. */
  static show(options: SingleBargainOptions): Promise<SingleBargainResult | undefined> {
    // A tap beside the panel doesn't close it, so a stray touch can't throw away prices already
    // entered.
    return showBottomPanel<SingleBargainResult>(<SingleBargainDialog {...options} />, {
      dismissWhenTouchOutside: false,
    });
  }

  override renderContent(): ReactNode {
    const { detailData, hint } = this.bloc.currentState;
    return (
      <View
        style={{ flex: 1, backgroundColor: Colors.window_bg }}
        accessibilityLabel={`${AccessibilityLabelType.PAGE}-整单议价`}
      >
        {BottomSheetHelper.createTitleBar(this.props.title ?? "整单议价")}
        <HintBar text={hint} />
        <KivScrollView style={{ flex: 1 }}>
          {sectionsOf(detailData).map((section) => {
            // prices can only be changed for lines that are charged now
            const lines = section.lines.filter(({ item }) => isSelected(item));
            // The spread makes a new section holding just the charged lines, so the subtotal in
            // `renderFormTotal` is computed from the same lines that are drawn. A section with
            // none left yields false, which React draws as nothing.
            return lines.length > 0 && this.renderSection({ ...section, lines });
          })}
          {this.renderFees(detailData)}
          <View style={{ height: Sizes.dp8 }} />
        </KivScrollView>
        {this._renderBottomToolBar(detailData)}
      </View>
    );
  }

  private renderSection(section: SheetSection): ReactNode {
    const { key, title, lines, herbs } = section;
    // The index restarts in each card, so its first row has no line above it. Only a section with
    // a herbal form gets a subtotal.
    return (
      <SheetCard key={key} title={title} tools={columnTitles()}>
        {lines.map(({ item }, index) => this.renderItem(item, index))}
        {herbs && this.renderFormTotal(section, herbs)}
      </SheetCard>
    );
  }

  /** The fees for processing and delivery. */
  private renderFees({ chargeForms = [] }: ChargeInvoiceDetailData): ReactNode {
    const forms = chargeForms.filter((form) => form.isDecoction || form.isDelivery);
    const items = forms.flatMap(({ chargeFormItems = [] }) => chargeFormItems);
    // The comparison matters: a bare `items.length` would put the number 0 on the page when there
    // are no fees.
    return (
      items.length > 0 && (
        <SheetCard title="其他费用" tools={columnTitles()}>
          {items.map((item, index) => this.renderItem(item, index))}
        </SheetCard>
      )
    );
  }

  private renderItem(item: ChargeFormItem, index: number): ReactNode {
    const { bloc } = this;
    // A missing count is taken as 0 and a missing dose count as 1. For example, 10 units in 7
    // doses are shown as a quantity of 70. A missing or empty unit becomes "次".
    const { displayName: name, unitCount = 0, doseCount = 1, displayUnit } = item;
    const isOpen = bloc.currentState.canChange(item);
    // The requested unit price wins over the regular one, even when it is 0, because `??` skips
    // only null and undefined. Lines the patient provides show a total of 0. A line that can't be
    // changed passes no `onChange`, so no request can start from it.
    return (
      <Row key={item.compareKey()} hasLine={index > 0}>
        <View style={{ flex: 1 }}>
          <KivText style={TextStyles.t16NT1} numberOfLines={1}>
            {name}
          </KivText>
          <KivText style={TextStyles.t14NT3}>
            {joinTexts([NumberUtils.formatMaxFixed(unitCount * doseCount) + (displayUnit || "次"), item.teethText])}
          </KivText>
        </View>
        <PriceInput
          label={`${name}单价`}
          price={item.expectedUnitPrice ?? item.unitPrice}
          decimals={4}
          onChange={isOpen ? (price) => bloc.requestChangeItemUnitPrice(item, price) : undefined}
        />
        <PriceInput
          label={`${name}总价`}
          price={item.isSelfProvided ? 0 : item._displayTotalPrice}
          onChange={isOpen ? (price) => bloc.requestChangeItemTotalPrice(item, price) : undefined}
        />
      </Row>
    );
  }

  /** The price of a whole herbal formula, which can be changed as one. */
  private renderFormTotal(section: SheetSection, form: ChargeForm): ReactNode {
    const items = section.lines.map(({ item }) => item).filter(({ isSelfProvided }) => !isSelfProvided);
    // the lines have the requested total once the service has calculated them
    const wish = form.expectedPriceFlag === undefined ? form.expectedTotalPrice : undefined;
    // One line that isn't negotiable blocks the whole formula: with three herbs, two negotiable,
    // the subtotal stays closed. If the patient provides every herb the list is empty; `every`
    // would then be true, and it is `some` that keeps the subtotal closed.
    const isOpen = items.some((item) => this.bloc.currentState.canChange(item)) && items.every(isNegotiable);
    // A requested total of 0 is still shown as the wish; the sum of the lines appears only when
    // there is no wish.
    return (
      <Row hasLine>
        <KivText style={[TextStyles.t16MT1, { flex: 1 }]}>小计</KivText>
        <PriceInput
          label={`${section.title}小计`}
          price={wish ?? sumOf(section)}
          onChange={isOpen ? (wish) => this.bloc.requestUpdateChargeFormPrice(form, wish) : undefined}
        />
      </Row>
    );
  }

  private _renderBottomToolBar(sheet: ChargeInvoiceDetailData): ReactNode {
    const { calculating, calculateFailed, canChangeTotal, editable } = this.bloc.currentState;
    const { useNonDiscountTotalPrice, allowViewMedicinePrice } = this.props;
    // Without a requested total, the amount to pay stands in for it.
    const { totalFee, needPayFee, expectedTotalPrice__ = needPayFee } = sheet.chargeSheetSummary ?? {};
    const reduction = useNonDiscountTotalPrice ? reductionOf(sheet) : 0;
    // What is subtracted for display is added back before a new total is requested, so both must
    // use the same `reduction`. With an expected total of 90 and a reduction of -10 the field
    // shows 100, and entering 95 requests 85.
    const price = subtract(expectedTotalPrice__, reduction);
    // An adjustment of 0 counts as none, so "恢复" is offered only after a real change and while the
    // total can be changed.
    const isBargained = canChangeTotal && !!sheet.chargeSheetSummary?.draftAdjustmentFee;
    // Undefined, not 0, stands for a cost that isn't shown; a cost of 0 still appears with its
    // margin.
    const cost = allowViewMedicinePrice ? costOf(sheet) : undefined;
    const facts =
      cost === undefined
        ? `合计${KIVUtils.formatPrice(totalFee)}`
        : `成本${KIVUtils.formatPrice(cost)}，毛利率${calculateGrossProfitRate(price, cost)}%`;
    // A failed calculation takes precedence over a running one, and the figures appear only when
    // neither applies. The bar stays visible above the keyboard, so this status can be read while
    // a price is typed.
    return (
      <ToolBar hideWhenKeyboardShow={false}>
        <View style={{ flex: 1 }}>
          <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}>
            <KivText style={TextStyles.t16MT1}>整单价</KivText>
            {isBargained && (
              <KivText style={TextStyles.t14NM} onClick={() => this.bloc.requestBargainReduction()}>
                恢复
              </KivText>
            )}
          </View>
          <KivText style={calculateFailed ? TextStyles.t12NR2 : TextStyles.t12NT3} numberOfLines={1}>
            {calculateFailed ? "价格未更新" : calculating ? "正在计算" : facts}
          </KivText>
        </View>
        <PriceInput
          label="整单价"
          width={pxToDp(104)}
          price={price}
          isAlwaysAsked
          onChange={canChangeTotal ? (wish) => this.bloc.requestUpdateTotalPrice(add(wish, reduction)) : undefined}
        />
        <ToolBarButtonStyle1
          text={editable ? "保存" : "关闭"}
          style={{ width: pxToDp(88) }}
          onClick={() => (editable ? this.save() : KIVNavigator.pop())}
        />
      </ToolBar>
    );
  }

  /** Leaves the input first, so that a price that is being typed counts. */
  private save(): void {
    KivTextInput.focusInput?.blur();
    void this.bloc.requestSave();
  }
}

/**
 * Uses `priceWidth` and the same gap as `Row`, so that the titles stand above the price columns.
 * Change them together.
 */
const columnTitles = (): ReactNode => (
  <View style={{ flexDirection: "row", gap: Sizes.dp8 }}>
    {["单价", "总价"].map((title) => (
      <KivText key={title} style={[TextStyles.t14NT3, { width: priceWidth, textAlign: "right" }]}>
        {title}
      </KivText>
    ))}
  </View>
);

/**
 * When `hasLine` is false, the spread adds nothing to the style.
 */
const Row = ({ hasLine, children }: { hasLine: boolean; children: ReactNode }): ReactNode => (
  <View
    style={{ ...KIVStyles.rowAlignCenter, ...(hasLine && KIVStyles.topLine), minHeight: Sizes.dp56, gap: Sizes.dp8 }}
  >
    {children}
  </View>
);
