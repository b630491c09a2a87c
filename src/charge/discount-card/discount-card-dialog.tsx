/*
 * Shows the discounts of a sheet in a bottom panel and keeps the amount due up to date. A choice
 * in the card view is written to the sheet at once, then `calculate` triggers a request for new
 * prices. The answer is synced into the same sheet object, and the footer is drawn from that.
 * Since the opener shares the sheet, closing the panel returns no value, and leaving it undoes
 * nothing.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { catchError, from, of, Subject, switchMap } from "rxjs";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import { SelectMemberInfo } from "../data/select-member-info";
import { PromotionCardView } from "../promotion/promotion-card-view";
import { updatePromotions } from "../utils/promotion-choices";
import { calculatingPrice, syncChargeInvoiceDetail } from "../utils/sheet-calculation";

export interface DiscountCardOptions {
  /** changed in place, with its prices */
  detailData: ChargeInvoiceDetailData;
  canModify: boolean;
}

/** The discounts of a sheet, for openers that don't calculate the prices themselves. */
export class DiscountCardDialog extends BaseComponent<DiscountCardOptions> {
  /**
   * Carries no value: the calculation reads the choices from the sheet itself at the moment of the
   * trigger.
   */
  private readonly _calculatePriceTrigger = new Subject<void>();
  /**
   * Empty while the shown price fits the choices. Otherwise the text takes the place of the label
   * 应收 in the footer.
   */
  private status: "" | "正在计算" | "价格未更新" = "";

  static show(options: DiscountCardOptions): Promise<void> {
    return showBottomPanel(<DiscountCardDialog {...options} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    const { detailData } = this.props;
    // The error is caught within the single request, which then yields `undefined`. Caught after
    // `switchMap`, the first failure would end the whole stream, and later choices would no longer
    // be calculated.
    this._calculatePriceTrigger
      .pipe(
        // drops an answer if another choice was made meanwhile
        switchMap(() => from(calculatingPrice(detailData)).pipe(catchError(() => of(undefined)))),
      )
      .subscribe((calculated) => {
        // After a failure the sheet keeps its former prices along with the new choice, so the
        // footer has to say that the price wasn't updated. With 100 due and an answer of 80, the
        // sheet changes to 80; with an error it stays at 100.
        if (calculated) syncChargeInvoiceDetail(detailData, calculated);
        this.status = calculated ? "" : "价格未更新";
        this.requestRender();
      })
      .addToDisposableBag(this);
  }

  /**
   * Call this after the sheet has been changed, because `next` starts the calculation immediately.
   * The status is set before that, so that the old amount isn't shown as the current one during
   * the request.
   */
  private calculate(): void {
    this.status = "正在计算";
    this.requestRender();
    this._calculatePriceTrigger.next();
  }

  override render(): ReactNode {
    const { detailData: sheet, canModify } = this.props;
    return (
      <View style={{ flex: 1, backgroundColor: Colors.window_bg }}>
        {BottomSheetHelper.createTitleBar("优惠")}
        <KivScrollView style={{ flex: 1 }}>
          <PromotionCardView
            detailData={sheet}
            canModify={canModify}
            isAdoptLatestServiceDeduct
            onPromotionSelectChanged={(choice) => {
              updatePromotions(sheet, choice);
              this.calculate();
            }}
            onPromotionMemberCardChanged={(member) => {
              SelectMemberInfo.updateChargeDetail(sheet, member);
              this.calculate();
            }}
            onServiceDeductCollectionChanged={({ patientCardPromotions, patientPointDeductProductPromotions }) => {
              // Both lists are replaced, not merged. A list that is `undefined` in the event also
              // becomes `undefined` on the sheet.
              Object.assign(sheet, { patientCardPromotions, patientPointDeductProductPromotions });
              this.calculate();
            }}
          />
        </KivScrollView>
        <ToolBar>
          <View style={{ flex: 1, paddingLeft: Sizes.dp8 }}>
            <KivText style={TextStyles.t12NT3}>{this.status || "应收"}</KivText>
            <TotalAmount amount={sheet.chargeSheetSummary?.needPayFee ?? 0} />
          </View>
          <ToolBarButtonStyle1 text="完成" style={{ width: pxToDp(120) }} onClick={() => KIVNavigator.pop()} />
        </ToolBar>
      </View>
    );
  }
}
