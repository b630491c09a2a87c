/*
 * Draws rows for cards, for the services below a checked card, and for goods, and keeps the edited
 * lists in its own state until the panel closes. A tap or a new count builds a changed copy of the
 * record and goes through `choose`, which stores both lists and sends them to the trial pricing.
 * The answer arrives through the subscription made on mount and replaces both lists, so the
 * amounts shown come from the service and not from arithmetic here. Saving closes the panel with
 * the lists as they then stand.
 */
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { openLate } from "@/base-ui/toast/load-to-open";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { TextStyles } from "@/theme/text-styles";
import { ChargePromotionUseType } from "../data/charge-codes";
import {
  type DeductItem,
  PatientCardPromotion,
  PatientPointDeductProductPromotions,
  type ServiceDeductCollection,
} from "../data/promotion-records";
import { Chooser, OfferRow } from "./chooser";
import { CountRow, type SheetChooserProps } from "./coupon-chooser";
import { canDeduct, canUseCard } from "./promotion-summaries";
import { TrialPrices } from "./trial-prices";

interface Props extends SheetChooserProps {
  /** Whether goods that points can pay can be chosen too. */
  isAdoptLatestServiceDeduct: boolean;
}

/**
 * `cards` and `goods` carry selection, counts and amounts together in their records. `calculating`
 * is true from a change until the pricing answers, with or without a result.
 */
interface State {
  cards: readonly PatientCardPromotion[];
  goods: readonly PatientPointDeductProductPromotions[];
  calculating: boolean;
}

type Lists = Pick<State, "cards" | "goods">;

/**
 * Goods are blocked by exactly this value, so goods without a status can still be chosen.
 */
const { cannotUsed } = ChargePromotionUseType;

/**
 * Chooses the services and goods that are paid with cards and points. The service calculates the amounts. Answers with
 * a `ServiceDeductCollection` or only the cards; undefined when nothing was changed.
 */
export class CardChooser extends BaseComponent<Props, State> {
  private readonly prices = new TrialPrices(this.props.detailData);
  /**
   * Kept outside the state because nothing drawn depends on it; `save` alone reads it.
   */
  private isTouched = false;

  constructor(props: Props) {
    super(props);
    // The defaults stand in for undefined lists, so a sheet without offers still opens.
    const { patientCardPromotions = [], patientPointDeductProductPromotions: goods = [] } = props.detailData;
    // The records become class instances here, and `changed` later keeps their prototype, so
    // edited copies still have the methods of their class.
    this.state = {
      cards: patientCardPromotions.map((card) => JsonMapper.deserialize(PatientCardPromotion, card)),
      goods: goods.map((one) => JsonMapper.deserialize(PatientPointDeductProductPromotions, one)),
      calculating: false,
    };
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.prices.answers
      .subscribe((answer) => {
        // Without an answer only the busy mark ends. The selection stays on screen as the user
        // left it.
        if (!answer) {
          this.setState({ calculating: false });
          return;
        }
        // The answer replaces the lists as a whole: a list it lacks becomes empty, and its records
        // are new objects. Handlers must therefore work with records from the latest rendering.
        const { patientCardPromotions: cards = [], patientPointDeductProductPromotions: goods = [] } = answer;
        this.setState({ cards, goods, calculating: false });
      })
      .addToDisposableBag(this);
  }

  /**
   * Every edit ends here. `change` may hold one list; the other comes from the state, so ticking
   * goods also sends the cards as they stand and the service prices both together.
   */
  private choose(change: Partial<Lists>): void {
    const { cards, goods } = { ...this.state, ...change };
    this.isTouched = true;
    this.setState({ cards, goods, calculating: true });
    this.prices.with((trial) => Object.assign(trial, collectionOf({ cards, goods })));
  }

  /**
   * Finds the card by identity, so `card` must be an object from the current state; with an older
   * one the list would stay the same and still be priced again.
   */
  private changeCard(card: PatientCardPromotion, change: Partial<PatientCardPromotion>): void {
    this.choose({ cards: this.state.cards.map((one) => (one === card ? changed(card, change) : one)) });
  }

  /**
   * Works from the inside out: a copy of the service, a new service list, a copy of the card, a
   * new card list. `deductItems` must exist, which holds because the services drawn come from that
   * list.
   */
  private changeService(card: PatientCardPromotion, service: DeductItem, change: Partial<DeductItem>): void {
    const deductItems = card.deductItems!.map((one) => (one === service ? { ...one, ...change } : one));
    this.changeCard(card, { deductItems });
  }

  /**
   * Matches by `goodsId` instead of identity, so a handler made before an answer still finds its
   * goods. Rows that share an id would change together.
   */
  private changeGoods(
    { goodsId }: PatientPointDeductProductPromotions,
    change: Partial<PatientPointDeductProductPromotions>,
  ): void {
    this.choose({ goods: this.state.goods.map((one) => (one.goodsId === goodsId ? changed(one, change) : one)) });
  }

  /**
   * The page gets a copy of the current cards and returns the complete new list, which replaces
   * the old one. Leaving without a result changes nothing, while an empty list would remove all
   * cards.
   */
  private readonly searchCards = async (): Promise<void> => {
    const { patient } = this.props.detailData;
    const cards = await openLate(
      () => import("../patient-card/charge-patient-search-page"),
      ({ ChargePatientSearchPage }) =>
        ChargePatientSearchPage.show({ patient, patientCardPromotions: [...this.state.cards] }),
    );
    if (cards) this.choose({ cards });
  };

  /**
   * The shape of the result depends on `isAdoptLatestServiceDeduct`, so the caller has to expect
   * the matching one. Ticking a card and unticking it again still counts as a change and returns
   * the lists.
   */
  private readonly save = (): void => {
    const { cards, goods } = this.state;
    const choice = this.props.isAdoptLatestServiceDeduct ? collectionOf({ cards, goods }) : [...cards];
    KIVNavigator.pop(this.isTouched ? choice : undefined);
  };

  /**
   * A checked card that can no longer be used stays tappable, so that it can be removed; once
   * unchecked it can't be chosen again.
   */
  private renderCard(card: PatientCardPromotion): ReactNode {
    const { displayOnly, detailData } = this.props;
    const { checked = false, name, deductItems = [], patientId, patientName } = card;
    if (displayOnly && !checked) return null;
    const canUse = canUseCard(card);
    const isForeign = !!patientName && patientId !== detailData.patient?.id;
    const reason = card.isOutOfUseRangeCard ? "已过期" : "没有可抵扣的项目";
    // Parts that don't apply are false and drop out. An expired, unchecked card of another patient
    // named A gives "A的卡，已过期"; a usable card of the patient gives an empty text, for which the row
    // draws no second line.
    const detail = [isForeign && `${patientName}的卡`, !canUse && !checked && reason].filter(Boolean).join("，");
    return (
      <OfferRow
        key={card.id}
        name={name}
        check={displayOnly ? undefined : checked}
        detail={detail}
        amount={checked ? card.totalDeductPrice : undefined}
        onClick={!displayOnly && (canUse || checked) ? () => this.changeCard(card, { checked: !checked }) : undefined}
      >
        {checked && deductItems.map((service) => this.renderService(card, service))}
      </OfferRow>
    );
  }

  /**
   * Services that can't be deducted are left out unless checked. The count input needs at least
   * two possible uses: with 1 available it is hidden, with 2 it appears. Counts that aren't above
   * 0, such as an emptied field, are ignored.
   */
  private renderService(card: PatientCardPromotion, service: DeductItem): ReactNode {
    const { displayOnly } = this.props;
    const { checked = false, goodsName, checkedCount, leftCount = 0, availableDeductTotalCount = 0 } = service;
    if (!checked && (displayOnly || !canDeduct(service))) return null;
    return (
      <OfferRow
        key={service.id}
        isSub
        name={goodsName}
        check={displayOnly ? undefined : checked}
        detail={displayOnly ? `抵扣${checkedCount ?? 0}次` : `剩余${leftCount}次`}
        amount={checked ? service.deductPrice : undefined}
        onClick={displayOnly ? undefined : () => this.changeService(card, service, { checked: !checked })}
      >
        {checked && !displayOnly && availableDeductTotalCount > 1 && (
          <CountRow
            title="抵扣次数"
            count={checkedCount}
            most={availableDeductTotalCount}
            onChanged={(count) => count > 0 && this.changeService(card, service, { checkedCount: count })}
          />
        )}
      </OfferRow>
    );
  }

  /**
   * Unlike services, goods that can't be paid stay visible, without a tap action and with the note
   * "积分不足".
   */
  private renderGoods(goods: PatientPointDeductProductPromotions): ReactNode {
    const { displayOnly } = this.props;
    const { checked = false, goodsName, currentCount, maxDeductCount = 0, deductionUnitCount = 0 } = goods;
    if (displayOnly && !checked) return null;
    const canUse = goods.isCanBeUsed !== cannotUsed;
    return (
      <OfferRow
        key={goods.goodsId}
        name={goodsName}
        check={displayOnly ? undefined : checked}
        detail={`${deductionUnitCount}积分兑换1件${canUse ? "" : "，积分不足"}`}
        amount={checked ? goods.totalDeductPrice : undefined}
        onClick={!displayOnly && (canUse || checked) ? () => this.changeGoods(goods, { checked: !checked }) : undefined}
      >
        {checked && !displayOnly && maxDeductCount > 1 && (
          <CountRow
            title="兑换件数"
            count={currentCount}
            most={maxDeductCount}
            onChanged={(count) => count > 0 && this.changeGoods(goods, { currentCount: count })}
          />
        )}
      </OfferRow>
    );
  }

  override render(): ReactNode {
    const { displayOnly, isAdoptLatestServiceDeduct } = this.props;
    const { cards, goods, calculating } = this.state;
    return (
      <Chooser title="卡项抵扣" displayOnly={displayOnly} busy={calculating} onSave={this.save}>
        {cards.map((card) => this.renderCard(card))}
        {isAdoptLatestServiceDeduct && goods.map((one) => this.renderGoods(one))}
        {!displayOnly && (
          <ListSettingItem
            title="使用其他人的卡项"
            titleStyle={TextStyles.t16NM}
            itemStyle={ListSettingItemStyle.expandIcon}
            onClick={() => void this.searchCards()}
          />
        )}
      </Chooser>
    );
  }
}

/** Returns a changed copy, so that former states stay as they were. */
const changed = <T extends object>(record: T, change: Partial<T>): T =>
  Object.assign(Object.create(Object.getPrototypeOf(record)), record, change);

/**
 * Copies the arrays so that a receiver can reorder or extend them without touching the state. The
 * records inside are shared.
 */
const collectionOf = ({ cards, goods }: Lists): ServiceDeductCollection => ({
  patientCardPromotions: [...cards],
  patientPointDeductProductPromotions: [...goods],
});
