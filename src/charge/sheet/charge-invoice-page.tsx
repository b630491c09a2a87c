import { View, WillPopListener } from "@host";
import { createRef, type ReactNode } from "react";
import { KivPopMenu } from "@/base-ui/menu/pop-menu";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { TreeDotView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocBuilder } from "@/bloc/bloc-builder";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargeStatusTextView } from "../view/charge-status-text-view";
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
export class ChargeInvoicePage<P extends ChargeInvoicePageProps = ChargeInvoicePageProps> extends BaseBlocNetworkPage<
  ChargeInvoicePageBloc,
  P
> {
  private readonly _scrollView = createRef<KivScrollView>();
  override contentStatus = KIVNetworkPageContentStatus.loading;

  constructor(props: P) {
    super(props);
    this.bloc = this.createBloc();
  }

  protected createBloc(): ChargeInvoicePageBloc {
    return new ChargeInvoicePageBloc(this.props.chargeId ?? "");
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.bloc.state.subscribe((state) => this.follow(state)).addToDisposableBag(this);
  }

  private follow(state: State): void {
    const { loading, error, show_data } = KIVNetworkPageContentStatus;
    const status = state.loadingDetailData ? loading : state.loadingDetailError ? error : show_data;
    if (status !== this.contentStatus || status === error) this.setContentStatus(status, state.loadingDetailError);
    if (state instanceof ScrollToErrorViewState) {
      this._scrollView.current?.scrollChildToVisible(state.focusErrorViewKey, start, end);
    }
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
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }
  override reloadData(): void {
    this.bloc.requestLoad();
  }
  override onBackClick(): void {
    this.bloc.requestBack();
  }

  override getAppBar(): ReactNode {
    return (
      <>
        <WillPopListener onWillPop={() => this.onBackClick()} />
        <BlocBuilder bloc={this.bloc} condition={() => true} build={() => super.getAppBar()} />
      </>
    );
  }

  /** The state hangs on the right of the title, which stays in the middle. */
  override getAPPBarCustomTitle(): ReactNode {
    const { status, isClosed, isFromOweList } = this.bloc.currentState.detailData ?? {};
    return (
      <View>
        <KivText style={TextStyles.t18MT1}>{this.getAppBarTitle()}</KivText>
        <View
          style={{
            ...KIVStyles.rowAlignCenter,
            ...KIVStyles.absoluteFill,
            left: "100%",
            right: -Sizes.dp80,
            paddingLeft: Sizes.dp8,
          }}
        >
          <ChargeStatusTextView chargeStatus={status} isClosed={isClosed} isOweList={isFromOweList} />
        </View>
      </View>
    );
  }

  override getRightAppBarIcons(): ReactNode[] {
    if (menuOf(this.bloc.currentState).length === 0) return [];
    return [
      <KivView
        key="menu"
        airTestKey="更多"
        style={{ ...KIVStyles.centerChild, width: Sizes.dp44, height: Sizes.dp44 }}
        onClick={() => void this.operateSettingIcon()}
      >
        <TreeDotView size={Sizes.dp24} />
      </KivView>,
    ];
  }

  private async operateSettingIcon(): Promise<void> {
    const { bloc } = this;
    const choice = await KivPopMenu.show(menuOf(bloc.currentState), { x: Sizes.dp8, y: Sizes.dp44 }, { x: Sizes.dp22 });
    const sheet = bloc.currentState.detailData!;
    switch (choice) {
      case ChargeMenuItemValue.addNewChargeItem:
        return bloc.requestAddNewChargeItem();
      case ChargeMenuItemValue.shareCharge:
        return bloc.requestSavePendingOrder();
      case ChargeMenuItemValue.closeChargeSheet:
        return bloc.requestCloseChargeSheet();
      case ChargeMenuItemValue.send:
        return bloc.requestSendChargeInvoice();
      case ChargeMenuItemValue.save:
        return bloc.requestSave();
      case ChargeMenuItemValue.decoction:
        return bloc.requestToggleDecoctionDelivery({ decoction: !isProcessed(sheet) });
      case ChargeMenuItemValue.delivery:
        return bloc.requestToggleDecoctionDelivery({ delivery: !isSent(sheet) });
    }
  }

  protected renderLines(): ReactNode {
    return <SectionCards />;
  }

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
