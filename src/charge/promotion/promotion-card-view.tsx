/*
 * Shows a sheet's member card and its five kinds of discount as rows, and opens a panel when a row
 * is tapped. Each row is built from names, an amount and a hint, and rows with nothing to say are
 * filtered out. A tap loads the panels, passes them the sheet and waits for an answer, which goes
 * to one of the owner's callbacks. The view keeps no state, so a change shows once the owner
 * passes a new sheet.
 */
import type { ReactNode } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { loadToOpen, openLate } from "@/base-ui/toast/load-to-open";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { add } from "@/data/goods/quantities";
import { Colors } from "@/theme/colors";
import { TextStyles } from "@/theme/text-styles";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import {
  computedDiscountPricce,
  computedPointDeductProductInfo,
  computedTotalDeductPrice,
  type PatientCardPromotion,
  type ServiceDeductCollection,
} from "../data/promotion-records";
import { SelectMemberInfo } from "../data/select-member-info";
import type { PromotionChoice } from "../utils/promotion-choices";
import {
  canUseCard,
  filterCouponPromotionName,
  filterGiftRulePromotionName,
  filterPromotionName,
  memberTextOf,
  pointsUsed,
} from "./promotion-summaries";

interface PromotionCardViewProps {
  /** never changed here */
  detailData: ChargeInvoiceDetailData;
  /**
   * When false, chosen offers are still listed and can be opened, but the panels only display them
   * and no callback is called.
   */
  canModify: boolean;
  /** called with the kind of offer that was changed */
  onPromotionSelectChanged?: ((choice: PromotionChoice) => void) | undefined;
  /**
   * Receives the member found by the search, as a new record with the id, mobile and level name.
   */
  onPromotionMemberCardChanged?: ((memberInfo: SelectMemberInfo) => void) | undefined;
  /**
   * Called for the card row unless `isAdoptLatestServiceDeduct` is set.
   */
  onPatientCardPromotionChanged?: ((cards: PatientCardPromotion[]) => void) | undefined;
  /**
   * Takes the place of `onPatientCardPromotionChanged` when `isAdoptLatestServiceDeduct` is set.
   */
  onServiceDeductCollectionChanged?: ((collection: ServiceDeductCollection) => void) | undefined;
  /** Whether the owner also accepts goods that points can pay. */
  isAdoptLatestServiceDeduct?: boolean | undefined;
}

/** The discounts of a sheet. The service calculates the amounts, and every change is passed to the owner. */
export function PromotionCardView(props: PromotionCardViewProps): ReactNode {
  const { detailData: sheet, canModify } = props;
  const { promotions = [], giftRulePromotions = [], couponPromotions = [], patientPointsInfo: points } = sheet;
  const { promotionNames, isCanPromotion } = filterPromotionName(promotions);
  const { giftNames, isCanGift } = filterGiftRulePromotionName(giftRulePromotions);
  const { couponNames } = filterCouponPromotionName(couponPromotions);
  // The sum over all kinds of coupon: kinds with 2 and 3 available read "5张可用".
  const usableCoupons = add(...couponPromotions.map(({ availableCount }) => availableCount));
  const cards = computedTotalDeductPrice(sheet);
  const goods = computedPointDeductProductInfo(sheet);
  // One row covers both what cards pay and goods that are paid with points, so their names are
  // joined here and their amounts are added below.
  const cardNames = [...cards.serviceDeductName, ...goods.pointDeductProductName];
  const memberText = memberTextOf(sheet);

  // The order here is the order on screen. A hint of false means that this kind has nothing to
  // choose.
  const rows: OfferEntryProps[] = [
    {
      title: "折扣优惠",
      names: promotionNames,
      amount: computedDiscountPricce(promotions),
      hint: isCanPromotion && "不使用",
      onClick: () => void choosePromotions(props),
    },
    {
      title: "满额赠送",
      names: giftNames,
      amount: computedDiscountPricce(giftRulePromotions),
      hint: isCanGift && "不使用",
      onClick: () => void chooseGifts(props),
    },
    {
      title: "优惠券",
      names: couponNames,
      amount: computedDiscountPricce(couponPromotions),
      hint: couponPromotions.length > 0 && (usableCoupons ? `${usableCoupons}张可用` : "暂不可用"),
      // Coupons of which none is available keep their row with "暂不可用", so they can still be opened
      // and looked at.
      onClick: () => void chooseCoupons(props),
    },
    {
      title: "积分抵扣",
      names: points?.checked ? [`${pointsUsed(points)}积分`] : [],
      amount: points?.checked ? -(points.checkedDeductionPrice ?? 0) : 0,
      hint: !!points?.maxDeductionPrice && `可抵${KIVUtils.formatSigned(points.maxDeductionPrice)}元`,
      // Without `patientPointsInfo` both the names are empty and the hint is false, so the row is
      // filtered out. The points panel depends on that, because it reads the record without a
      // check.
      onClick: () => void choosePoints(props),
    },
    {
      title: "卡项抵扣",
      names: cardNames,
      amount: add(cards.totalDeductPrice, goods.pointTotalDeductPrice),
      hint: canUseCards(sheet) || goods.hasPointDeduct ? "可抵扣" : "没有可抵扣的项目",
      // This hint is never false, so the row is always shown while the sheet can be modified.
      onClick: () => void chooseCards(props),
    },
  ];
  // Chosen offers are shown in either mode, while hints are only of use to somebody who can still
  // choose.
  const shown = rows.filter(({ names, hint }) => names.length > 0 || (canModify && hint !== false));
  // Avoids an empty card on a sheet without a member or discounts.
  if (!canModify && !memberText && shown.length === 0) return null;
  return (
    <SheetCard>
      {(canModify || memberText) && (
        <MedicalRecordItem
          title="会员卡"
          contentView={
            <KivText style={canModify ? TextStyles.t16NM : TextStyles.t16NT2}>{memberText ?? "选择会员"}</KivText>
          }
          onClick={canModify ? () => void switchMember(props) : undefined}
        />
      )}
      {shown.map((row) => (
        <OfferEntry key={row.title} {...row} />
      ))}
    </SheetCard>
  );
}

interface OfferEntryProps {
  title: string;
  /** names of the selected offers */
  names: readonly string[];
  /**
   * Shown with its sign behind the names; for 0 nothing is shown.
   */
  amount: number;
  /** shown when nothing is selected; false if there is nothing to select */
  hint: string | false;
  onClick: () => void;
}

/**
 * Names push the hint aside. The hint has a paler colour, so that it isn't taken for a choice.
 */
const OfferEntry = ({ title, names, amount, hint, onClick }: OfferEntryProps): ReactNode => (
  <MedicalRecordItem
    title={title}
    content={names.length > 0 ? names.join("、") : hint || ""}
    contentColor={names.length > 0 ? undefined : Colors.T3}
    afterContent={amount ? <KivText style={TextStyles.t16NT1}>{KIVUtils.formatSigned(amount)}</KivText> : null}
    onClick={onClick}
  />
);

const canUseCards = ({ patientCardPromotions = [] }: ChargeInvoiceDetailData): boolean =>
  patientCardPromotions.some(canUseCard);

// ------------------------------------------------------------ what the rows open

/** They load with their first use. */
const choosers = async () => (await loadToOpen(() => import("./promotion-choose-view")))?.PromotionChooseView;

/**
 * The panels ask the opposite question, so `canModify` is inverted here for all of them.
 */
const optionsOf = ({ detailData, canModify }: PromotionCardViewProps) => ({ detailData, displayOnly: !canModify });

/** Passes a selection to the owner, unless the offers were only shown. */
function select<K extends keyof PromotionChoice>(
  { canModify, onPromotionSelectChanged }: PromotionCardViewProps,
  kind: K,
  choice: PromotionChoice[K] | undefined,
): void {
  // A closed panel answers undefined and is ignored. An empty list is truthy and is passed on,
  // which is how the owner learns that all offers were deselected. Positions [0, 2] of discounts
  // arrive as `{ selectPromotions: [0, 2] }`.
  if (canModify && choice) onPromotionSelectChanged?.({ [kind]: choice });
}

async function choosePromotions(props: PromotionCardViewProps): Promise<void> {
  // If `choosers` has no answer, `?.` turns the whole expression into undefined, and `select` does
  // nothing.
  select(props, "selectPromotions", await (await choosers())?.promotionShow(optionsOf(props)));
}

async function chooseGifts(props: PromotionCardViewProps): Promise<void> {
  select(props, "selectGiftPromotions", await (await choosers())?.giftPromotionShow(optionsOf(props)));
}

async function chooseCoupons(props: PromotionCardViewProps): Promise<void> {
  select(props, "selectCouponPromotions", await (await choosers())?.couponPromotionShow(optionsOf(props)));
}

async function choosePoints(props: PromotionCardViewProps): Promise<void> {
  // The points panel also answers undefined when it was saved without a change, so the owner isn't
  // bothered then.
  select(props, "selectMemberPointPromotion", await (await choosers())?.memberPointPromotion(optionsOf(props)));
}

async function chooseCards(props: PromotionCardViewProps): Promise<void> {
  const { canModify, isAdoptLatestServiceDeduct } = props;
  const views = await choosers();
  // The branches look alike, but the flag decides which overload is called, and so whether the
  // answer is a collection or a list of cards. Each type has its own callback.
  if (isAdoptLatestServiceDeduct) {
    const collection = await views?.patientCardPromotion({ ...optionsOf(props), isAdoptLatestServiceDeduct });
    if (canModify && collection) props.onServiceDeductCollectionChanged?.(collection);
  } else {
    const cards = await views?.patientCardPromotion(optionsOf(props));
    if (canModify && cards) props.onPatientCardPromotionChanged?.(cards);
  }
}

/**
 * There is no check of `canModify`, because the row only gets this handler when the sheet can be
 * modified.
 */
async function switchMember({ onPromotionMemberCardChanged }: PromotionCardViewProps): Promise<void> {
  const row = await openLate(
    () => import("./clinic-member-search-page"),
    ({ ClinicMemberSearchPage }) => ClinicMemberSearchPage.show(),
  );
  if (!row) return;
  const { id, mobile, memberTypeName: memberType } = row;
  // The search calls the level `memberTypeName`, while the record calls it `memberType`. Building
  // a record here also leaves out the other fields of the row.
  onPromotionMemberCardChanged?.(Object.assign(new SelectMemberInfo(), { id, mobile, memberType }));
}
