/*
 * Keeps the coupons and the selection apart: `promotions` holds the records with their amounts,
 * `choices` maps each coupon to whether it is selected and how many are used. A tap or a new count
 * produces a new map, which is stored and sent to the trial pricing; the answer refreshes the
 * records and leaves the selection alone. The selection rules are plain functions outside the
 * component, and saving checks them before the panel closes. `CountRow` and the props are shared
 * with the card chooser.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Toast } from "@/base-ui/toast/toast";
import { KivMap, Pair } from "@/base-ui/utils/collections";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { NumberStepperInputView } from "@/base-ui/widgets/medicine/number-stepper-input-view";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargePromotionUseType } from "../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import type { CouponPromotion } from "../data/promotion-records";
import { type CouponChoices, updatePromotions } from "../utils/promotion-choices";
import { Chooser, OfferRow, SubLine } from "./chooser";
import { couponsUsed } from "./promotion-summaries";
import { TrialPrices } from "./trial-prices";

export interface SheetChooserProps {
  detailData: ChargeInvoiceDetailData;
  displayOnly: boolean;
}

/**
 * Strict on purpose of preselection: a coupon without a status isn't usable here, although
 * `renderCoupon` still lets it be tapped.
 */
const isUsable = ({ isCanBeUsed }: CouponPromotion): boolean => isCanBeUsed === ChargePromotionUseType.canUsed;

/** The initial selection: earlier choices of the cashier are kept, but only for coupons that can be used. */
export function initialCouponChoices(coupons: readonly CouponPromotion[]): CouponChoices {
  // Coupons that aren't selected get an entry too, because drawing and checking read the entries
  // without testing for a missing one.
  return new KivMap(
    coupons.map((coupon) => {
      // `expectedChecked` wins whenever it is set, even as false: with `expectedChecked` false and
      // `checked` true the coupon starts unselected.
      const { expectedChecked, checked = false, currentCount = 0 } = coupon;
      return [coupon, new Pair(isUsable(coupon) && (expectedChecked ?? checked), currentCount)];
    }),
  );
}

/** Selects one kind of coupon instead of another. Tapping the selected one again removes the selection. */
export function toggleCoupon(choices: CouponChoices, coupon: CouponPromotion): CouponChoices {
  // With A selected twice and B at count 0, tapping B gives B selected with 1 and A unselected
  // with its 2 remembered. Tapping B again makes this false, so no coupon matches below and the
  // selection is empty.
  const isChosen = !choices.get(coupon)?.first;
  return new KivMap(
    choices.entries().map(([other, { second: count }]) => {
      const isOne = other.id === coupon.id && isChosen;
      // a selected coupon is used at least once
      return [other, new Pair(isOne, isOne ? count || 1 : count)];
    }),
  );
}

/**
 * The smaller limit counts: 3 available of 5 in total gives 3. A missing limit is infinite, so
 * with neither set there is no upper bound.
 */
const mostOf = ({ availableCount, totalCount }: CouponPromotion): number =>
  Math.min(availableCount ?? Number.POSITIVE_INFINITY, totalCount ?? Number.POSITIVE_INFINITY);

/** Why the selection isn't possible; undefined if it is. */
export function couponFault(coupons: readonly CouponPromotion[], choices: CouponChoices): string | undefined {
  // Stops at the first fault, in list order. Counts of unselected coupons aren't checked, since
  // they may be remembered from an earlier selection.
  for (const coupon of coupons) {
    const { first: isChosen, second: count } = choices.get(coupon)!;
    if (!isChosen) continue;
    // an emptied field is no number
    if (!(count > 0)) return `${coupon.name}使用张数至少1张`;
    // Selecting 4 where 3 are possible is reported; exactly 3 passes.
    if (count > mostOf(coupon)) return `${coupon.name}最多可以使用${mostOf(coupon)}张`;
  }
  // Reached with an empty selection as well, so using no coupon is a valid choice.
  return undefined;
}

interface State {
  promotions: readonly CouponPromotion[];
  choices: CouponChoices;
  priceCalculating: boolean;
  /** Whether the amounts were calculated for the current selection. */
  isPriced: boolean;
}

/** Chooses among the patient's coupons. Answers with the selection. */
export class CouponChooser extends BaseComponent<SheetChooserProps, State> {
  private readonly prices = new TrialPrices(this.props.detailData);

  constructor(props: SheetChooserProps) {
    super(props);
    const { couponPromotions: coupons = [] } = props.detailData;
    // A display-only panel lists just the coupons in use.
    const promotions = props.displayOnly ? coupons.filter(({ checked }) => checked) : coupons;
    // `isPriced` starts as true, so the amounts already in the sheet are shown until the first
    // change.
    this.state = { promotions, choices: initialCouponChoices(promotions), priceCalculating: false, isPriced: true };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.prices.answers
      .subscribe((answer) => {
        const { promotions } = this.state;
        // Records are matched by id, which keeps the order and number of rows. A coupon missing
        // from the answer keeps its former record, and without an answer `isPriced` stays false,
        // so the outdated amounts remain hidden.
        this.setState({
          promotions: promotions.map((one) => answer?.couponPromotions?.find(({ id }) => id === one.id) ?? one),
          priceCalculating: false,
          isPriced: !!answer,
        });
      })
      .addToDisposableBag(this);
  }

  /**
   * Clearing `isPriced` hides the amounts at once, as they belong to the former selection.
   */
  private choose(choices: CouponChoices): void {
    this.setState({ choices, priceCalculating: true, isPriced: false });
    this.prices.with((trial) => updatePromotions(trial, { selectCouponPromotions: choices }));
  }

  /**
   * Works on a copy of the map and carries the selected flag over, so a new count never selects a
   * coupon by itself. Zero or an emptied field is stored too and is reported on saving.
   */
  private changeCount(coupon: CouponPromotion, count: number): void {
    const { choices } = this.state;
    this.choose(new KivMap(choices.entries()).set(coupon, new Pair(!!choices.get(coupon)?.first, count)));
  }

  /**
   * With a fault the panel stays open and keeps the input for correction. Otherwise the selection
   * is returned, even if it wasn't changed.
   */
  private readonly save = (): void => {
    const { promotions, choices } = this.state;
    const fault = couponFault(promotions, choices);
    if (fault) void Toast.show(fault, { warning: true });
    else KIVNavigator.pop(choices);
  };

  private renderCoupon(coupon: CouponPromotion): ReactNode {
    const { displayOnly } = this.props;
    const { choices, isPriced } = this.state;
    const { first: isChosen, second: count } = choices.get(coupon)!;
    // Only an explicit `cannotUsed` blocks the tap. The count input below depends on this as well,
    // so it never appears in a display-only panel.
    const canChoose = !displayOnly && coupon.isCanBeUsed !== ChargePromotionUseType.cannotUsed;
    // Amount and detail button appear together: for the coupons in a display-only panel, otherwise
    // just for a selected coupon whose price is current.
    const hasAmount = displayOnly || (isChosen && isPriced);
    return (
      <OfferRow
        key={coupon.id}
        name={coupon.name}
        check={displayOnly ? undefined : isChosen}
        detail={detailOf(coupon, displayOnly)}
        amount={hasAmount ? coupon.discountPrice : undefined}
        onClick={canChoose ? () => this.choose(toggleCoupon(choices, coupon)) : undefined}
      >
        {hasAmount && !!coupon.productItems?.length && (
          <KivButton
            text="详情"
            textStyle={TextStyles.t14NM}
            style={{
              alignSelf: "flex-start",
              height: Sizes.dp36,
              padding: 0,
              marginLeft: displayOnly ? 0 : Sizes.dp32,
            }}
            onClick={() => void showCouponDetail(coupon)}
          />
        )}
        {isChosen && canChoose && (
          <CountRow
            title="使用张数"
            count={count}
            most={mostOf(coupon)}
            onChanged={(value) => this.changeCount(coupon, value)}
          />
        )}
      </OfferRow>
    );
  }

  override render(): ReactNode {
    const { promotions, priceCalculating } = this.state;
    return (
      <Chooser title="优惠券" displayOnly={this.props.displayOnly} busy={priceCalculating} onSave={this.save}>
        {promotions.map((coupon) => this.renderCoupon(coupon))}
      </Chooser>
    );
  }
}

/** Shows the discount that a coupon gives on each line of the sheet. */
const showCouponDetail = ({ name, productItems = [] }: CouponPromotion): Promise<void> =>
  showConfirmDialog(
    "详情",
    <View style={{ alignSelf: "stretch" }}>
      <KivText style={[TextStyles.t16MT1, { marginBottom: Sizes.dp16 }]}>{name}</KivText>
      {productItems.map(({ id, name = "", discountPrice }, line) => (
        <SubLine key={id ?? line} first={name} second={KIVUtils.formatSigned(discountPrice)} isFlush />
      ))}
    </View>,
    "我知道了",
  );

/**
 * A missing summary drops out together with its comma, so a coupon with `totalCount` 3 and no
 * summary reads "持有3张".
 */
function detailOf(coupon: CouponPromotion, displayOnly: boolean): string {
  const count = displayOnly ? `使用${couponsUsed(coupon)}张` : `持有${coupon.totalCount ?? 0}张`;
  return [coupon.coupon?.summary, count].filter(Boolean).join("，");
}

/**
 * `most` may be infinite, in which case the input gets no upper limit. `onChanged` passes on what
 * the input reports, so callers handle values that aren't above 0.
 */
interface CountRowProps {
  title: string;
  count: number | undefined;
  most: number;
  onChanged: (count: number) => void;
}

/** An input for how many of an offer are used. */
export const CountRow = ({ title, count, most, onChanged }: CountRowProps): ReactNode => (
  <View
    style={{
      ...KIVStyles.rowAlignCenter,
      gap: Sizes.dp12,
      paddingLeft: Sizes.dp32,
      paddingRight: Sizes.listHorizontalMargin,
      paddingBottom: Sizes.dp8,
    }}
  >
    <KivText style={[TextStyles.t14NT2, { flex: 1 }]}>{title}</KivText>
    <NumberStepperInputView
      value={count}
      minCount={1}
      maxCount={Number.isFinite(most) ? most : undefined}
      style={{ width: pxToDp(136) }}
      onChanged={onChanged}
    />
  </View>
);
