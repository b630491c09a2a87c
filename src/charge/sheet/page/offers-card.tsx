/*
 * Shows the discounts of the sheet and passes each choice on to the bloc, keeping no state of its
 * own; the choices can be changed only while the sheet can be edited, and nothing is drawn before
 * it is loaded.
 */
import type { ReactNode } from "react";
import { PromotionCardView } from "../../promotion/promotion-card-view";
import { useSheetBloc } from "./sheet-context";

/** The card with the sheet's discounts. */
export function OffersCard(): ReactNode {
  const bloc = useSheetBloc();
  const { detailData: sheet, canEdit } = bloc.currentState;
  // without lines there are no discounts
  if (!sheet?.chargeForms?.length) return null;
  return (
    <PromotionCardView
      detailData={sheet}
      canModify={canEdit}
      isAdoptLatestServiceDeduct
      onPromotionSelectChanged={(choice) => bloc.requestUpdatePromotions(choice)}
      onPromotionMemberCardChanged={(member) => bloc.requestUpdateMemberCard(member)}
      onServiceDeductCollectionChanged={(collection) => bloc.requestUpdateServiceDeductCollect(collection)}
    />
  );
}
