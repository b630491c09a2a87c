import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { KivPopMenu } from "@/base-ui/menu/pop-menu";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { TreeDotView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocBuilder } from "@/bloc/bloc-builder";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { delayed } from "@/common-base-module/async";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { DispensingStatusView } from "../view/dispensing-status-view";
import { DrugInvoicePageBloc, ScrollToFocusItemState, type State } from "./bloc/drug-invoice-page-bloc";
import { BottomBar } from "./page/bottom-bar";
import { DeliverySection } from "./page/delivery-card";
import { HerbsCard } from "./page/herbs-card";
import { DispensingDrugWesternFormView } from "./page/medicines-card";
import { DoctorAdviceSection, OperationRecordsSection } from "./page/records-card";
import { hasActions, menuOf, PharmacyMenuItemValue } from "./page/sheet-actions";
import { PatientSection, PharmaciesSection } from "./page/visit-cards";
import { WorkCard } from "./page/work-card";

// first and last child of the content, between which the page scrolls
const kFirstChild = "DrugInvoicePage.firstChild";
const kLastChild = "DrugInvoicePage.lastChild";

interface Props {
  /** of the dispensing sheet */
  chargeId: string;
}

/** The pharmacist's page of one dispensing sheet. */
export class DrugInvoicePage extends BaseBlocNetworkPage<DrugInvoicePageBloc, Props> {
  private readonly _scrollView = createRef<KivScrollView>();
  override contentStatus = KIVNetworkPageContentStatus.loading;

  constructor(props: Props) {
    super(props);
    this.bloc = new DrugInvoicePageBloc(props.chargeId);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.bloc.state.subscribe((state) => this.follow(state)).addToDisposableBag(this);
  }

  private follow(state: State): void {
    const { loading, error, show_data } = KIVNetworkPageContentStatus;
    const status = state.loading ? loading : state.loadError ? error : show_data;
    if (status !== this.contentStatus || status === error) this.setContentStatus(status, state.loadError);
    if (state instanceof ScrollToFocusItemState) {
      // once the section has its new height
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
  override getBottomSafeAreaColor(): string {
    return hasActions(this.bloc.currentState) ? Colors.white : Colors.window_bg;
  }
  override reloadData(): void {
    this.bloc.requestReload();
  }

  override getAppBar(): ReactNode {
    return <BlocBuilder bloc={this.bloc} condition={() => true} build={() => super.getAppBar()} />;
  }

  /** The state hangs on the right of the title, which stays in the middle. */
  override getAPPBarCustomTitle(): ReactNode {
    const { status, statusName } = this.bloc.currentState.invoiceDetail ?? {};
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
          <DispensingStatusView status={status} statusName={statusName} />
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
        onClick={() => void this.openMenu()}
      >
        <TreeDotView size={Sizes.dp24} />
      </KivView>,
    ];
  }

  private async openMenu(): Promise<void> {
    const items = menuOf(this.bloc.currentState);
    const choice = await KivPopMenu.show(items, { x: Sizes.dp8, y: Sizes.dp44 }, { x: Sizes.dp22 });
    if (choice === PharmacyMenuItemValue.refund) this.bloc.requestRefundMedicine();
  }

  override renderContent(): ReactNode {
    const { invoiceDetail, lockHint } = this.bloc.currentState;
    if (!invoiceDetail) return null;
    const { dispensingForms: forms = [] } = invoiceDetail;
    return (
      <>
        {lockHint ? (
          <View style={{ paddingHorizontal: Sizes.dp20, paddingVertical: Sizes.dp8, backgroundColor: Colors.Y4 }}>
            <KivText style={TextStyles.t14NY1}>{lockHint}</KivText>
          </View>
        ) : null}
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
