/*
 * Shows one dispensing sheet as a scrolling page of cards and passes the user's wishes on to a
 * bloc that the page creates for itself. Each state the bloc publishes goes through follow, which
 * updates the loading display and, for the scrolling variant, brings the last section into view.
 * Drawing reads bloc.currentState, so the title, menu, cards and bottom colour work from the same
 * state. The content stays empty until that state holds a sheet.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { AppBarMenu } from "@/base-ui/buttons/app-bar-icon";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { TitleWithState } from "@/base-ui/views/app-bar";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { delayed } from "@/common-base-module/async";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { DispensingStatusView } from "../view/dispensing-status-view";
import { DrugInvoicePageBloc, ScrollToFocusItemState, type State } from "./bloc/drug-invoice-page-bloc";
import { BottomBar } from "./page/bottom-bar";
import { DeliverySection } from "./page/delivery-card";
import { HerbsCard } from "./page/herbs-card";
import { DispensingDrugWesternFormView } from "./page/medicines-card";
import { DoctorAdviceSection, OperationRecordsSection } from "./page/records-card";
import { _createMenuItemsList, hasActions, PharmacyMenuItemValue } from "./page/sheet-actions";
import { PatientSection, PharmaciesSection } from "./page/visit-cards";
import { WorkCard } from "./page/work-card";

// first and last child of the content, between which the page scrolls
const kFirstChild = "DrugInvoicePage.firstChild";
const kLastChild = "DrugInvoicePage.lastChild";

interface Props {
  /** id of the dispensing sheet, despite its name */
  chargeId: string;
}

/** The pharmacist's page of one dispensing sheet. */
export class DrugInvoicePage extends BaseBlocNetworkPage<DrugInvoicePageBloc, Props> {
  /**
   * Empty until renderContent has drawn a sheet, so a scroll request before that does nothing.
   */
  private readonly _scrollView = createRef<KivScrollView>();
  override contentStatus = KIVNetworkPageContentStatus.loading;

  constructor(props: Props) {
    super(props);
    // The bloc is created here and not on mounting, because the title, the menu and the bottom
    // colour read its current state while drawing.
    this.bloc = new DrugInvoicePageBloc(props.chargeId);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Both this subscription and the delayed scroll in follow go into the page's disposable bag,
    // which ties them to the life of the page.
    this.bloc.state.subscribe((state) => this.follow(state)).addToDisposableBag(this);
  }

  protected override isNamedBy(url: string): boolean {
    return UrlUtils.names(url, URLProtocols.DRUG_INVOICE, [this.props.chargeId]);
  }

  private follow(state: State): void {
    this.followLoading(state.loading, state.loadError);
    // The scrolling variant is a subclass of State with the same fields copied in, so the loading
    // display above handles it like any other state and the class alone asks for the scroll.
    if (state instanceof ScrollToFocusItemState) {
      // wait until the section has its new height
      delayed(0)
        .subscribe(() => this._makeFocusItemVisible())
        .addToDisposableBag(this);
    }
  }

  private _makeFocusItemVisible(): void {
    this._scrollView.current?.scrollChildToVisible(kLastChild, kFirstChild, kLastChild);
  }

  override pageName(): string {
    return "发药单";
  }
  override getAppBarTitle(): string {
    return "发药单";
  }
  /**
   * White continues the area of the buttons. Without actions BottomBar draws nothing, and the
   * window colour runs down to the edge.
   */
  override getBottomSafeAreaColor(): string {
    return hasActions(this.bloc.currentState) ? Colors.white : Colors.window_bg;
  }
  override reloadData(): void {
    this.bloc.requestReload();
  }

  override getAPPBarCustomTitle(): ReactNode {
    const { status, statusName } = this.bloc.currentState.invoiceDetail ?? {};
    return (
      <TitleWithState title={this.getAppBarTitle()}>
        <DispensingStatusView status={status} statusName={statusName} />
      </TitleWithState>
    );
  }

  override getRightAppBarIcons(): ReactNode[] {
    return [<AppBarMenu key="menu" items={_createMenuItemsList(this.bloc.currentState)} onChoose={this.choose} />];
  }

  /**
   * An arrow function in a field, because the menu receives it as a bare callback and it still
   * needs the page as its this.
   */
  private readonly choose = (choice: PharmacyMenuItemValue): void => {
    if (choice === PharmacyMenuItemValue.refund) this.bloc.requestRefundMedicine();
  };

  override renderContent(): ReactNode {
    const { invoiceDetail, lockHint } = this.bloc.currentState;
    if (!invoiceDetail) return null;
    // A sheet without forms counts as an empty list. Herbal prescriptions get a card each, while
    // the remaining forms share one view.
    const { dispensingForms: forms = [] } = invoiceDetail;
    // The hint and the bottom bar stand outside the scroll view, so they keep their place while
    // the cards move. The two named views must stay at the start and end, because
    // _makeFocusItemVisible finds them by these names.
    return (
      <>
        <HintBar text={lockHint} />
        <KivScrollView ref={this._scrollView} style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          <View scrollName={kFirstChild} />
          <PatientSection />
          <PharmaciesSection />
          {forms
            .filter((form) => form.isChinesePrescription)
            .map((form) => (
              <HerbsCard key={form.id} form={form} />
            ))}
          <DispensingDrugWesternFormView forms={forms.filter((form) => !form.isChinesePrescription)} />
          <WorkCard />
          <DeliverySection />
          <DoctorAdviceSection />
          <View scrollName={kLastChild} style={{ paddingBottom: Sizes.dp8 }}>
            <OperationRecordsSection />
          </View>
        </KivScrollView>
        <BottomBar />
      </>
    );
  }
}
