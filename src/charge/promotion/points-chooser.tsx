/*
 * Switches payment by points on or off, takes the amount, and closes the panel with a changed copy
 * of the points record. `initialPoints` supplies the starting selection, which is kept twice:
 * untouched as `initialState` and edited as the state. Saving compares the two to find out whether
 * there is anything to answer. When it is only displayed, the panel shows the points and the
 * amount used, without an input.
 */
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ListSettingNumberItem } from "@/base-ui/settings/list-setting-number-item";
import { MinMaxLimitFormat, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { Toast } from "@/base-ui/toast/toast";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { PatientPointsInfo } from "../data/promotion-records";
import { Chooser, OfferRow } from "./chooser";
import type { SheetChooserProps } from "./coupon-chooser";
import { pointsUsed } from "./promotion-summaries";

interface State {
  checked: boolean;
  checkedDeductionPrice: number | undefined;
}

/** The initial selection. By default, the points pay as much as possible. */
export function initialPoints(points: PatientPointsInfo): State {
  // An amount that is already on the record wins, even 0, because `??` only skips null and
  // undefined. Otherwise the smaller of the cap and the worth of the points is taken: 500 points
  // at 100 per yuan with a cap of 8 give 5.
  const { checked = false, checkedDeductionPrice, maxDeductionPrice = 0 } = points;
  const { totalPoints = 0, pointsDeductionRat = 1 } = points;
  return {
    checked,
    checkedDeductionPrice: checkedDeductionPrice ?? Math.min(maxDeductionPrice, totalPoints / pointsDeductionRat),
  };
}

/**
 * Chooses how much is paid with the member's points. Answers with the changed points; undefined if nothing was changed.
 */
export class PointsChooser extends BaseComponent<SheetChooserProps, State> {
  /**
   * These three fields are initialised from top to bottom and each one reads the one before, so
   * their order matters. The sheet must have `patientPointsInfo`.
   */
  private readonly points = this.props.detailData.patientPointsInfo!;
  private readonly initialState = initialPoints(this.points);
  override state: State = { ...this.initialState };

  private readonly save = (): void => {
    const { checked, checkedDeductionPrice } = this.state;
    // Without a usable number the panel stays open, so the entry can be completed.
    if (checkedDeductionPrice === undefined || Number.isNaN(checkedDeductionPrice)) {
      void Toast.show("积分不能为空", { warning: true });
      return;
    }
    const { initialState } = this;
    // The state keeps the unrounded amount until the input reports a value. A start of 1000 / 300
    // is shown as 3.33 but still counts as unchanged.
    const isSame = checked === initialState.checked && checkedDeductionPrice === initialState.checkedDeductionPrice;
    // The copy keeps the sheet's own record as it was; the two chosen values come last and so
    // replace the old ones.
    const choice = Object.assign(new PatientPointsInfo(), this.points, { checked, checkedDeductionPrice });
    KIVNavigator.pop(isSame ? undefined : choice);
  };

  /**
   * The input works in whole cents, rounded down so that it doesn't exceed what the points pay.
   * The small addend in `wholeCents` makes up for binary fractions: 1.15 * 100 is slightly below
   * 115 and would otherwise become 1.14.
   */
  override render(): ReactNode {
    const { displayOnly } = this.props;
    const { checked, checkedDeductionPrice } = this.state;
    const { totalPoints = 0, pointsDeductionRat, maxDeductionPrice = 0 } = this.points;
    // If nothing can be deducted, points can't be switched on, but points that are already on can
    // still be switched off.
    const canPay = maxDeductionPrice > 0;
    return (
      <Chooser title="积分" displayOnly={displayOnly} keepButton onSave={this.save}>
        <OfferRow
          name="使用积分抵扣"
          check={displayOnly ? undefined : checked}
          detail={
            displayOnly
              ? `使用${pointsUsed(this.points)}积分`
              : `共${totalPoints}积分，${pointsDeductionRat}积分抵1元，最多抵${KIVUtils.formatPrice(maxDeductionPrice)}元`
          }
          amount={displayOnly && checked ? -(checkedDeductionPrice ?? 0) : undefined}
          onClick={!displayOnly && (canPay || checked) ? () => this.setState({ checked: !checked }) : undefined}
        />
        {checked && !displayOnly && (
          <ListSettingNumberItem
            title="抵扣金额"
            unit="元"
            value={checkedDeductionPrice && wholeCents(checkedDeductionPrice)}
            formatter={[PrecisionLimitFormatter(2), MinMaxLimitFormat(0, wholeCents(maxDeductionPrice))]}
            onChanged={(value) => this.setState({ checkedDeductionPrice: value })}
          />
        )}
      </Chooser>
    );
  }
}

/** Points may be worth fractions of a cent. */
const wholeCents = (price: number): number => Math.floor(price * 100 + 1e-6) / 100;
