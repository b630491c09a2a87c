/*
 * Shows a bottom sheet with a patient's debts and answers with the ticked ones; no money moves
 * here. The selection lives in the `checked__` flags of the caller's own objects, not in component
 * state. Each handler therefore changes flags and then asks for a render, in which the warning,
 * the total and the checkbox are worked out again from the flags. Confirming pops the sheet with
 * the chosen debts as its answer.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { IndeterminateCheckboxStatus, KivIndeterminateCheckbox } from "@/base-ui/buttons/kiv-checkbox";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { Toast } from "@/base-ui/toast/toast";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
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
import type { ChargeOweSheets } from "../data/arrears-records";
import { hasMixedMembers, mixedMembersHint, sumOfDebts } from "./debts";

interface ChargeRepaymentDialogProps {
  /** the patient's debts; selected ones are marked in place */
  oweList: ChargeOweSheets[];
  /** the sheet from which the dialog was opened */
  chargeSheetId: string;
}

/** Asks which of a patient's debts are repaid. */
export class ChargeRepaymentDialog extends BaseComponent<ChargeRepaymentDialogProps> {
  /** Answers with the selected debts. */
  static show(options: ChargeRepaymentDialogProps): Promise<ChargeOweSheets[] | undefined> {
    // Only the first debt of the opening sheet is ticked in advance; if there is none, nothing is
    // added. Flags left on the same objects by an earlier opening are not cleared, so those debts
    // appear ticked again.
    const own = options.oweList.find(({ chargeSheetId }) => chargeSheetId === options.chargeSheetId);
    if (own) own.checked__ = true;
    return showBottomSheet<ChargeOweSheets[]>(<ChargeRepaymentDialog {...options} />);
  }

  /**
   * Filtered anew on each access, so it cannot lag behind the flags. It keeps the order of
   * `oweList`, which matters to DebtsBill, since that reads member and sheet from the first entry
   * of such a list.
   */
  private get chosen(): ChargeOweSheets[] {
    return this.props.oweList.filter(({ checked__ }) => checked__);
  }

  _onSelectRepaymentItem(debt: ChargeOweSheets, isTicked: boolean): void {
    debt.checked__ = isTicked;
    // Changing a flag on a prop object is invisible to React, so without this call the row and the
    // total would keep their old look.
    this.requestRender();
  }

  /** Inverts the selection, except for the sheet from which the dialog was opened. */
  readonly _onSelectAllRepaymentItem = (): void => {
    // Debts of the opening sheet keep their flag here, though a tap on their own row can still
    // change it.
    const others = this.props.oweList.filter(({ chargeSheetId }) => chargeSheetId !== this.props.chargeSheetId);
    for (const debt of others) debt.checked__ = !debt.checked__;
    this.requestRender();
  };

  readonly _onConfirmRepaymentItem = (): void => {
    const { chosen } = this;
    // An empty selection leaves the sheet open with a warning, so a confirmed answer has at least
    // one debt. Mixed members are not checked here: the notice in `render` informs but does not
    // block.
    if (chosen.length > 0) KIVNavigator.pop(chosen);
    else void Toast.show("请至少选择一项进行还款", { warning: true });
  };

  override render(): ReactNode {
    const { oweList } = this.props;
    // Both the sheet and the list may shrink, so a long list scrolls between the title and the
    // bottom bar instead of pushing the bar out of view.
    return (
      <View
        style={{
          flexShrink: 1,
          overflow: "hidden",
          backgroundColor: Colors.white,
          ...KIVStyles.dialogBaseTopRadius,
        }}
      >
        {BottomSheetHelper.createTitleBar("选择欠费单")}
        {hasMixedMembers(this.chosen) && (
          <KivText
            style={[
              TextStyles.t14NY1,
              { paddingHorizontal: Sizes.dp16, paddingVertical: Sizes.dp8, backgroundColor: Colors.Y4 },
            ]}
          >
            {mixedMembersHint}
          </KivText>
        )}
        <KivScrollView style={{ flexShrink: 1 }}>{oweList.map((debt) => this.renderDebt(debt))}</KivScrollView>
        {this.renderBottomBar()}
        <SafeAreaBottomView />
      </View>
    );
  }

  private renderDebt(debt: ChargeOweSheets): ReactNode {
    // A debt that was never touched has no flag and counts as unticked, so the first tap sets it
    // to true.
    const { id, chargeSheetId, created, totalPrice, needPay, checked__: isTicked = false, memberInfo } = debt;
    // Dropping empty entries before the join avoids a trailing comma: a debt without a member type
    // shows only its total.
    const facts = [`合计${KIVUtils.formatPrice(totalPrice)}`, memberInfo?.memberType?.name].filter(Boolean);
    return (
      <KivView
        key={id}
        airTestKey={created?.format("yyyy-MM-dd")}
        style={{ ...KIVStyles.rowAlignCenter, height: pxToDp(68), gap: Sizes.dp12, paddingHorizontal: Sizes.dp16 }}
        onClick={() => this._onSelectRepaymentItem(debt, !isTicked)}
      >
        <ChargeCheckMark isChecked={isTicked} isLocked={false} />
        <View style={{ flex: 1 }}>
          <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}>
            <KivText style={TextStyles.t16NT1}>{created?.format("yyyy-MM-dd")}</KivText>
            {chargeSheetId === this.props.chargeSheetId && <StatusTag text="本单" />}
          </View>
          <KivText style={TextStyles.t14NT3}>{facts.join("，")}</KivText>
        </View>
        <KivText style={TextStyles.t16NT1}>{KIVUtils.formatPrice(needPay)}</KivText>
      </KivView>
    );
  }

  private renderBottomBar(): ReactNode {
    const { chosen } = this;
    const { none, some, all } = IndeterminateCheckboxStatus;
    // Of three debts, none ticked gives `none`, one or two give `some`, and three give `all`. The
    // full case has to be tested first, because it also satisfies the test for `some`.
    const isAll = chosen.length === this.props.oweList.length;
    return (
      <ToolBar>
        <KivIndeterminateCheckbox
          text="全选"
          size={Sizes.dp18}
          check={chosen.length > 0}
          checkStatus={isAll ? all : chosen.length > 0 ? some : none}
          onChange={this._onSelectAllRepaymentItem}
        />
        <View style={{ flex: 1, alignItems: "flex-end", paddingRight: Sizes.dp8 }}>
          <KivText style={TextStyles.t12NT3}>还款</KivText>
          <TotalAmount amount={sumOfDebts(chosen)} />
        </View>
        <ToolBarButtonStyle1 text="去还款" style={{ width: pxToDp(128) }} onClick={this._onConfirmRepaymentItem} />
      </ToolBar>
    );
  }
}
