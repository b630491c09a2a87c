/*
 * Lays out the page of one charge sheet and hands the cashier's choices to the bloc. The
 * constructor creates the bloc, whose current state supplies the title, the status and the menu.
 * From mounting on, a subscription to its states drives the loading display and the scrolling.
 * Menu choices go back to the bloc as requests, and a subclass can swap the bloc or the lines
 * while keeping the rest.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { AppBarMenu } from "@/base-ui/buttons/app-bar-icon";
import { BaseSheetPage } from "@/base-ui/pages/base-sheet-page";
import { TitleWithState } from "@/base-ui/views/app-bar";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { Sizes } from "@/theme/sizes";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { ChargeStatusTextView } from "@/views/charge/charge-status-text-view";
import { ChargeInvoicePageBloc, ScrollToErrorViewState, type State } from "./bloc/charge-invoice-page-bloc";
import { BottomBar } from "./page/bottom-bar";
import { OffersCard } from "./page/offers-card";
import { PeopleCard } from "./page/people-card";
import { SectionCards } from "./page/section-cards";
import { ServicesCard } from "./page/services-card";
import { ChargeMenuItemValue, isProcessed, isSent, menuOf, titleOf } from "./page/sheet-bar";
import { SheetHints } from "./page/sheet-hints";
import { TotalsCard } from "./page/totals-card";

// first and last child of the content, between which the page looks for what it scrolls to
const start = "charge_start";
const end = "charge_end";

export interface ChargeInvoicePageProps {
  /** absent as long as the service doesn't know the sheet */
  chargeId?: string | undefined;
}

/** The cashier's page of one charge sheet. */
export class ChargeInvoicePage<P extends ChargeInvoicePageProps = ChargeInvoicePageProps> extends BaseSheetPage<
  ChargeInvoicePageBloc,
  P
> {
  /**
   * Empty until the content is drawn, so a request to scroll before that has no effect.
   */
  private readonly _scrollView = createRef<KivScrollView>();
  override contentStatus = KIVNetworkPageContentStatus.loading;

  /**
   * createBloc runs here, before the fields of a subclass are initialised, so an override may rely
   * on the props but not on its own fields.
   */
  constructor(props: P) {
    super(props);
    this.bloc = this.createBloc();
  }

  /**
   * An absent chargeId reaches the bloc as an empty string.
   */
  protected createBloc(): ChargeInvoicePageBloc {
    return new ChargeInvoicePageBloc(this.props.chargeId ?? "");
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.bloc.state.subscribe((state) => this.follow(state)).addToDisposableBag(this);
  }

  /**
   * The scroll request arrives as a special kind of state, so it needs no channel of its own.
   * Loading is followed first, for this kind of state too.
   */
  private follow(state: State): void {
    this.followLoading(state.loadingDetailData, state.loadingDetailError);
    if (state instanceof ScrollToErrorViewState) {
      this._scrollView.current?.scrollChildToVisible(state.focusErrorViewKey, start, end);
    }
  }

  /**
   * The sheet answers to its id and to its localDraftId, so a link made with either one finds this
   * page. Before the sheet is loaded, both are undefined.
   */
  protected override isNamedBy(url: string): boolean {
    const { id, localDraftId } = this.bloc.currentState.detailData ?? {};
    return UrlUtils.names(url, URLProtocols.CHARGE_SHEET, [id, localDraftId]);
  }

  override pageName(): string {
    return "收费单";
  }
  override getAppBarTitle(): string {
    return titleOf(this.bloc.currentState);
  }
  override getTouchEmptyBlurTextInput(): boolean {
    return true;
  }

  /**
   * The status is left out for an owed long-term care visit, which canHospitalDischarge singles
   * out.
   */
  override getAPPBarCustomTitle(): ReactNode {
    const { detailData, canHospitalDischarge } = this.bloc.currentState;
    const { status, isClosed, isFromOweList } = detailData ?? {};
    return (
      <TitleWithState title={this.getAppBarTitle()}>
        {!canHospitalDischarge && (
          <ChargeStatusTextView chargeStatus={status} isClosed={isClosed} isOweList={isFromOweList} />
        )}
      </TitleWithState>
    );
  }

  override getRightAppBarIcons(): ReactNode[] {
    return [<AppBarMenu key="menu" items={menuOf(this.bloc.currentState)} onChoose={this.operateSettingIcon} />];
  }

  /**
   * An arrow function, because it is passed on as a callback and needs its own page as this.
   */
  private readonly operateSettingIcon = (choice: ChargeMenuItemValue) => {
    const { bloc } = this;
    // Only the last two cases read the sheet, so menuOf must offer them only when detailData is
    // there.
    const sheet = bloc.currentState.detailData!;
    switch (choice) {
      case ChargeMenuItemValue.addNewChargeItem:
        return bloc.requestAddNewChargeItem();
      case ChargeMenuItemValue.shareCharge:
        return bloc.requestSavePendingOrder();
      case ChargeMenuItemValue.closeChargeSheet:
        return bloc.requestCloseChargeSheet();
      case ChargeMenuItemValue.deleteDraft:
        return bloc.requestDeleteDraft();
      case ChargeMenuItemValue.clearPatient:
        return bloc.requestClearPatient();
      case ChargeMenuItemValue.registrationDoctor:
        return bloc.requestUpdateDoctor();
      case ChargeMenuItemValue.executors:
        return bloc.requestModifyProductEmployee();
      case ChargeMenuItemValue.send:
        return bloc.requestSendChargeInvoice();
      case ChargeMenuItemValue.save:
        return bloc.requestSave();
      case ChargeMenuItemValue.decoction:
        // Asks for the opposite of the present setting: if the sheet is processed already,
        // decoction is sent as false. The delivery setting isn't mentioned in this request, just
        // as the next case leaves out decoction.
        return bloc.requestToggleDecoctionDelivery({ decoction: !isProcessed(sheet) });
      case ChargeMenuItemValue.delivery:
        return bloc.requestToggleDecoctionDelivery({ delivery: !isSent(sheet) });
    }
  };

  /**
   * The part between the people and the services that a subclass can replace.
   */
  protected renderLines(): ReactNode {
    return <SectionCards />;
  }

  /**
   * The hints and the bottom bar stand outside the scroll view, so they stay in place while the
   * cards move.
   */
  override renderContent(): ReactNode {
    return (
      <>
        <SheetHints />
        <KivScrollView ref={this._scrollView} style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          <View scrollName={start} />
          <PeopleCard />
          {this.renderLines()}
          <ServicesCard />
          <OffersCard />
          <TotalsCard />
          <View scrollName={end} style={{ height: Sizes.dp8 }} />
        </KivScrollView>
        <BottomBar />
      </>
    );
  }
}
