/*
 * Draws the card selection and returns the result through the navigator. Text goes to the bloc
 * through `search`, and `follow` translates a state into what `showSearch` needs. The content has
 * two forms: the cards found for a complete mobile number, or else the cards at hand. Ticks are
 * kept in the bloc alone, so both forms and the confirm button agree on them. Card details are
 * loaded separately for a dialog and don't touch the selection.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivChoose } from "@/base-ui/settings/radio-box";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargeAgent } from "../data/charge-agent";
import type { PatientCardDetail } from "../data/payment/patient-cards";
import type { PatientCardPromotion } from "../data/promotion-records";
import { MobileSearchPage } from "../view/mobile-search-page";
import {
  type CardRow,
  type ChargePatientSearchOptions,
  ChargePatientSearchPageBloc,
  type State,
} from "./charge-patient-search-page-bloc";

/** Chooses the prepaid cards for a sheet: the patient's own, and those of others whose mobile number is known. */
export class ChargePatientSearchPage extends MobileSearchPage<ChargePatientSearchPageBloc, ChargePatientSearchOptions> {
  override contentStatus = KIVNetworkPageContentStatus.loading;
  /**
   * Creating the bloc already starts the first load, which is why the page begins as loading. It
   * is built once from the props, so later changes to them don't reach it.
   */
  override bloc = new ChargePatientSearchPageBloc(this.props);
  protected readonly placeholder = "请输入其他持卡人完整手机号";

  /** Answers nothing when the cashier leaves. */
  static show(options: ChargePatientSearchOptions): Promise<PatientCardPromotion[] | undefined> {
    return KIVNavigator.navigateToPage<PatientCardPromotion[]>(<ChargePatientSearchPage {...options} />);
  }

  protected search(text: string): void {
    // Incomplete text is passed on too. The bloc decides whether to search, and it needs the
    // partial text to leave the result list again.
    this.bloc.requestSearchPatientCardList(text);
  }

  protected follow(state: State): void {
    const { searching, searchError, patientCardList, otherPatientCardList, selectedOtherCard } = state;
    // Counts the cards of both forms. With two own cards and no hit for a number, the sum is 2, so
    // the page isn't empty and the list itself has to say that nothing was found.
    const isEmpty = patientCardList.length + otherPatientCardList.length + selectedOtherCard.length === 0;
    this.showSearch(searching, searchError, isEmpty);
  }

  override pageName(): string {
    return "选择卡项";
  }

  override emptyContent(): ReactNode {
    // A complete number means that the search had no hit; otherwise the patient simply has no
    // cards.
    return <KIVEmptyView tips={this.bloc.currentState.isShowOtherPatientCard ? "没有找到相关结果" : "患者没有卡项"} />;
  }

  /**
   * An arrow function, because the button gets it as a bare handler and a method would lose
   * `this`.
   */
  private readonly _onSaveClick = (): void => KIVNavigator.pop(this.bloc.chosenCards());

  private renderRow(card: CardRow, index: number, onClick: () => void): ReactNode {
    // The index stands in for a missing id. Keys only have to be unique within one list, and the
    // two lists of `renderCardsAtHand` are separate arrays to React.
    return <CardView key={card.id ?? index} card={card} onClick={onClick} />;
  }

  private _renderOtherPatientList(): ReactNode {
    const { otherPatientCardList, selectedOtherCard, patientCardList } = this.bloc.currentState;
    // Needed besides `emptyContent`, which doesn't apply while there are cards at hand.
    if (otherPatientCardList.length === 0) return <KIVEmptyView tips="没有找到相关结果" />;
    // The tick is looked up by id in the lists that hold the selection. A card that was ticked
    // earlier therefore shows its tick again when another search finds it.
    const isTicked = ({ id }: CardRow) =>
      [...patientCardList, ...selectedOtherCard].some((card) => card.id === id && card.checked);
    // The row draws a copy with the looked-up tick, but the click hands over the card as it was
    // found. The bloc tells by id whether to add or toggle it.
    return otherPatientCardList.map((card, index) =>
      this.renderRow({ ...card, checked: isTicked(card) }, index, () => this.bloc.requestSelectOtherCard(card)),
    );
  }

  private renderCardsAtHand(): ReactNode {
    // Other holders' cards stay listed here after they are unticked, so they can be ticked again
    // without a new search.
    const { patientCardList, selectedOtherCard } = this.bloc.currentState;
    return (
      <>
        {patientCardList.map((card, index) => this.renderRow(card, index, () => this.bloc.requestSelectOwnCard(card)))}
        {selectedOtherCard.map((card, index) =>
          this.renderRow(card, index, () => this.bloc.requestSelectOtherCard(card)),
        )}
      </>
    );
  }

  override renderContent(): ReactNode {
    return (
      <>
        <KivScrollView style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          {this.bloc.currentState.isShowOtherPatientCard ? this._renderOtherPatientList() : this.renderCardsAtHand()}
        </KivScrollView>
        <ToolBar hideWhenKeyboardShow={false}>
          <ToolBarButtonStyle1 text="确定" onClick={this._onSaveClick} />
        </ToolBar>
      </>
    );
  }
}

function CardView({ card, onClick }: { card: CardRow; onClick: () => void }): ReactNode {
  const { checked = false, isOutOfUseRangeCard, patientName, deductItems = [] } = card;
  const isExpired = !!isOutOfUseRangeCard;
  const services = deductItems.map(({ goodsName, leftCount = 0 }) => `${goodsName}剩${leftCount}次`);
  // Expiry takes the place of the services. A holder A with 3 left of X and no count for Y gives
  // "A，X剩3次、Y剩0次", and if expired "A，已过期". The filter drops empty parts, so no comma is left over.
  const facts = [patientName, isExpired ? "已过期" : services.join("、")].filter(Boolean).join("，");
  // An expired card can't be ticked, but one that is already ticked stays clickable so that it can
  // be removed; after that it is locked. The details link needs an id for its query and is left
  // out without one. The `!` is there because the check on `card.id` doesn't carry over into the
  // click handler.
  return (
    <View style={{ ...KIVStyles.rowAlignCenter, paddingLeft: Sizes.listHorizontalMargin, gap: Sizes.dp12 }}>
      <KivButton
        airTestKey={card.name ?? card.cardName}
        onClick={isExpired && !checked ? undefined : onClick}
        style={{
          ...KIVStyles.rowAlignCenter,
          ...KIVStyles.bottomLine,
          justifyContent: "flex-start",
          flex: 1,
          minHeight: Sizes.dp68,
          gap: Sizes.dp12,
          padding: 0,
          paddingVertical: Sizes.dp8,
          borderRadius: 0,
        }}
      >
        <KivChoose
          selected={checked}
          size={Math.round(Sizes.dp20)}
          backgroundColor={isExpired ? Colors.whiteSmoke : undefined}
        />
        <View style={{ flex: 1 }}>
          <KivText style={isExpired ? TextStyles.t16NT3 : TextStyles.t16MT1}>{card.name ?? card.cardName}</KivText>
          <KivText style={TextStyles.t14NT3}>{facts}</KivText>
        </View>
        {card.id !== undefined && (
          <KivView
            airTestKey="卡项详情"
            style={{ ...KIVStyles.centerChild, height: Sizes.dp44, paddingHorizontal: Sizes.listHorizontalMargin }}
            onClick={() => void showCardDialog(card.id!)}
          >
            <KivText style={TextStyles.t14NM}>详情</KivText>
          </KivView>
        )}
      </KivButton>
    </View>
  );
}

async function showCardDialog(id: string): Promise<void> {
  // The dialog opens with or without a detail; `patientCardDetailCont` has a text for a missing
  // one.
  const detail = await ChargeAgent.queryPatientCardDetailById(id).catchIgnore();
  await showConfirmDialog("", patientCardDetailCont(detail));
}

function patientCardDetailCont(detail: PatientCardDetail | undefined): ReactNode {
  if (!detail) return <KivText style={TextStyles.t16NT2}>暂时查不到卡项详情</KivText>;
  const { cardName, patientName, endDate, cardBalance, present, deductItems = [] } = detail;
  // Pairs of title and value. Balance and bonus are left out if they are zero or missing, but a
  // service with nothing left keeps its row. A card with a balance of 200, no bonus and one
  // service gives four rows.
  const rows = [
    ["持卡人", patientName],
    ["有效期至", endDate],
    ...(cardBalance ? [["余额", KIVUtils.formatPrice(cardBalance)]] : []),
    ...(present ? [["其中赠金", KIVUtils.formatPrice(present)]] : []),
    ...deductItems.map(({ goodsName, leftCount = 0 }) => [goodsName, `剩${leftCount}次`]),
  ];
  // The index is good enough as a key, since the rows are never reordered and hold no state.
  return (
    <View style={{ alignSelf: "stretch", gap: Sizes.dp8 }}>
      <KivText style={[TextStyles.t16MT1, { textAlign: "center" }]}>{cardName}</KivText>
      {rows.map(([title, value], index) => (
        <View key={index} style={{ ...KIVStyles.rowAlignCenterSpaceBetween, gap: Sizes.dp12 }}>
          <KivText style={TextStyles.t16NT2}>{title}</KivText>
          <KivText style={TextStyles.t16NT1}>{value}</KivText>
        </View>
      ))}
    </View>
  );
}
