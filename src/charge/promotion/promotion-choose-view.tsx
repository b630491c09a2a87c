/*
 * Wraps each chooser in a bottom panel and gives callers a typed promise of its answer. Each
 * method picks what its chooser needs from the sheet, and `open` shows it. The chooser itself
 * closes the panel with a value, and that value settles the promise.
 */
import type { ReactElement } from "react";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import type { PatientCardPromotion, PatientPointsInfo, ServiceDeductCollection } from "../data/promotion-records";
import type { CouponChoices } from "../utils/promotion-choices";
import { CardChooser } from "./card-chooser";
import { CouponChooser, type SheetChooserProps } from "./coupon-chooser";
import { DiscountChooser } from "./discount-chooser";
import { PointsChooser } from "./points-chooser";

/**
 * `T` is only a promise to the compiler. It has to match what the chooser passes to
 * `KIVNavigator.pop`, because nothing checks it when the panel closes.
 */
const open = <T,>(chooser: ReactElement): Promise<T | undefined> =>
  showBottomPanel<T>(chooser, { topMaskHeight: pxToDp(160) });

/** Opens the panels for a sheet's offers. They don't change the sheet, and answer undefined when closed. */
export class PromotionChooseView {
  /** Answers positions in the sheet's list. */
  static promotionShow({ detailData, displayOnly }: SheetChooserProps): Promise<number[] | undefined> {
    // Positions only make sense for this list in this order, so the caller has to apply them
    // before the list is replaced or sorted.
    const { promotions = [] } = detailData;
    return open(<DiscountChooser title="折扣优惠" offers={promotions} displayOnly={displayOnly} />);
  }

  static giftPromotionShow({ detailData, displayOnly }: SheetChooserProps): Promise<number[] | undefined> {
    // These must be real `GiftPromotion` instances. The chooser tells the kinds apart with
    // `instanceof` and would read the wrong field of a plain object.
    const { giftRulePromotions = [] } = detailData;
    return open(<DiscountChooser title="满额赠送" offers={giftRulePromotions} displayOnly={displayOnly} />);
  }

  static couponPromotionShow(options: SheetChooserProps): Promise<CouponChoices | undefined> {
    return open(<CouponChooser {...options} />);
  }

  /** For a sheet with `patientPointsInfo`. */
  static memberPointPromotion(options: SheetChooserProps): Promise<PatientPointsInfo | undefined> {
    // `PointsChooser` reads the points while it is being created and throws if the sheet has none.
    return open(<PointsChooser {...options} />);
  }

  /**
   * The two overloads tie the flag to the type of the answer, so callers needn't cast.
   */
  static patientCardPromotion(
    options: SheetChooserProps & { isAdoptLatestServiceDeduct: true },
  ): Promise<ServiceDeductCollection | undefined>;
  static patientCardPromotion(
    options: SheetChooserProps & { isAdoptLatestServiceDeduct?: false },
  ): Promise<PatientCardPromotion[] | undefined>;
  /**
   * Callers can't see this signature. It answers `unknown` because the type depends on the flag.
   */
  static patientCardPromotion({
    isAdoptLatestServiceDeduct = false,
    ...options
  }: SheetChooserProps & { isAdoptLatestServiceDeduct?: boolean }): Promise<unknown> {
    return open(<CardChooser {...options} isAdoptLatestServiceDeduct={isAdoptLatestServiceDeduct} />);
  }
}
