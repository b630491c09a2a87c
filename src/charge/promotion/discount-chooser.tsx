/*
 * Lets the cashier tick offers in a panel and closes it with the positions of the ticked ones. The
 * ticks are a list of booleans parallel to `offers`, so one index means the same offer in the
 * props, the state and the answer. A tap on a row flips one entry, and saving turns the list into
 * positions; the records themselves are never changed.
 */
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { ChargePromotionUseType } from "../data/charge-codes";
import { GiftPromotion, type Promotion } from "../data/promotion-records";
import { Chooser, OfferRow, SubLine } from "./chooser";

type Offer = Promotion | GiftPromotion;

interface Props {
  title: string;
  offers: readonly Offer[];
  displayOnly: boolean;
}

/**
 * The two kinds keep their use type in different fields. Despite its name, `isCannotBeUsed` holds
 * a use type and not a yes or no, so both are compared with the same code.
 */
const isUsable = (offer: Offer): boolean =>
  (offer instanceof GiftPromotion ? offer.isCanBeUsed : offer.isCannotBeUsed) !== ChargePromotionUseType.cannotUsed;

/** Chooses discounts or gift promotions. Answers with the positions of the selected ones. */
export class DiscountChooser extends BaseComponent<Props, { checked: readonly boolean[] }> {
  override state = { checked: this.props.offers.map((offer) => !!offer.checked) };

  private toggle(index: number): void {
    // `with` returns a new array, so the list in the present state isn't altered.
    this.setState({ checked: this.state.checked.with(index, !this.state.checked[index]) });
  }

  private readonly save = (): void => {
    const { checked } = this.state;
    // Ticks of [true, false, true] give [0, 2]. With no ticks the answer is an empty list, which
    // is a real choice, unlike the undefined of a closed panel.
    KIVNavigator.pop([...checked.keys()].filter((index) => checked[index]));
  };

  private renderOffer(offer: Offer, index: number): ReactNode {
    const { displayOnly } = this.props;
    const checked = !!this.state.checked[index];
    // The position in the list still counts when rows are left out, because `index` comes from the
    // full list of offers.
    if (displayOnly && !checked) return null;
    const canChoose = !displayOnly && isUsable(offer);
    // the amount is only known for offers that were included in the last calculation
    const isApplied = checked && !!offer.checked;
    return (
      <OfferRow
        key={offer.id ?? index}
        name={offer.name}
        check={displayOnly ? undefined : checked}
        detail={isUsable(offer) ? undefined : unusableText(offer)}
        amount={isApplied ? offer.discountPrice : undefined}
        onClick={canChoose ? () => this.toggle(index) : undefined}
      >
        {isApplied &&
          offer.productItems?.map(({ id, name = "", discountPrice }, line) => (
            <SubLine key={id ?? line} first={name} second={KIVUtils.formatSigned(discountPrice)} />
          ))}
      </OfferRow>
    );
  }

  override render(): ReactNode {
    const { title, offers, displayOnly } = this.props;
    return (
      <Chooser title={title} displayOnly={displayOnly} onSave={this.save}>
        {offers.map((offer, index) => this.renderOffer(offer, index))}
      </Chooser>
    );
  }
}

const unusableText = (offer: Offer): string =>
  offer instanceof GiftPromotion ? `未满${offer.orderThresholdPrice ?? 0}元` : "没有适用的项目";
