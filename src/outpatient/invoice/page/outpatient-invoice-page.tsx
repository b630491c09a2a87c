/*
 * Shows a visit sheet as a page and connects it with its bloc. The page creates the bloc from its
 * options and subscribes after mounting; each state then updates the loading status and may
 * trigger a scroll or, once, the opening of the add sheet. Drawing reads bloc.currentState afresh,
 * and so do the app bar and the menu. Changes go back as requests to the bloc, with one exception:
 * a patient who comes back from being written is put into the sheet that the bloc hands to the
 * callback.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { AppBarIcon, AppBarMenu } from "@/base-ui/buttons/app-bar-icon";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseSheetPage } from "@/base-ui/pages/base-sheet-page";
import { openLate } from "@/base-ui/toast/load-to-open";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { PushScanSceneType } from "@/charge/data/payment/push-scan-codes";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import type { Patient } from "@/data/patient/patient";
import { Sizes } from "@/theme/sizes";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { KivPatientCardInfoView } from "@/views/patient/patient-card";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientContentRefKey } from "../../data/outpatient-constants";
import { OutpatientSetting } from "../../settings/outpatient-setting";
import { type InvoiceOptions, OutPatientInvoicePageBloc, ScrollToFocusItemState, State } from "../bloc/invoice-bloc";
import { loadPageConfig } from "../bloc/page-config";
import { lacksAge } from "../bloc/sheet-check";
import { canAddTo, showAddSheet } from "./add-sheet";
import { BottomBar } from "./bottom-bar";
import { MedicalRecordGroup } from "./medical-record-group";
import {
  PrescriptionChineseFormViews,
  PrescriptionExternalFormView,
  PrescriptionInfusionFormViews,
  PrescriptionWesternFormViews,
} from "./prescription-sections";
import { ProductForms } from "./product-section";
import { AIJudge } from "./review-section";
import { menuOf, OutpatientMenuItemValue, titleOf } from "./sheet-bar";
import { VisitCard } from "./visit-card";

// first and last child of the content, between which the page looks for what it scrolls to
const kOutpatientStart = "outpatient_start";
const kOutpatientEnd = "outpatient_end";

/** The doctor's sheet of one visit. It answers true once the visit has ended. */
export class OutpatientInvoicePage extends BaseSheetPage<OutPatientInvoicePageBloc, InvoiceOptions> {
  /**
   * Empty until the sheet has loaded, since renderContent draws the scroll view only then; hence
   * the optional call when scrolling.
   */
  private readonly _pageContentRef = createRef<KivScrollView>();
  /**
   * A wish that is fulfilled once. Field initialisers run after super(props), so the props can
   * already be read here.
   */
  private isToPrescribe = !!this.props.prescribe;
  /**
   * The page starts out as loading because there is no sheet to draw before the first answer.
   */
  override contentStatus = KIVNetworkPageContentStatus.loading;

  /** Loads the settings in advance. Most of them are kept, so that the sheet opens faster. */
  static loadSettings(): Promise<void> {
    // The empty State only serves as something to load into and is dropped afterwards; no page and
    // no bloc are needed for this.
    return loadPageConfig(new State());
  }

  constructor(props: InvoiceOptions) {
    super(props);
    // The bloc gets a shallow copy, so that assigning to its options doesn't touch the props of
    // the component.
    this.bloc = new OutPatientInvoicePageBloc({ ...props });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // The subscription is put into the page's disposable bag, which ties it to the life of the
    // page.
    this.bloc.state.subscribe((state) => this.follow(state)).addToDisposableBag(this);
  }

  /**
   * Runs for each state the bloc emits. Loading comes first, then scrolling, then the one-time
   * wish to prescribe, which has to wait for a state that has a sheet.
   */
  private follow(state: State): void {
    this.followLoading(state.loading, state.loadError);
    // scroll after drawing, because the item may only appear with this state
    if (state instanceof ScrollToFocusItemState) this.setState({}, () => this.makeFocusItemVisible());
    if (this.isToPrescribe && state.detailData) {
      // Cleared before the call, not after it: prescribe may switch to editing, which can emit
      // further states while it is still waiting. With the flag still set, each of them would open
      // the add sheet again.
      this.isToPrescribe = false;
      void this.prescribe(state);
    }
  }

  private async prescribe({ isEditing, disableAddPrescription }: State): Promise<void> {
    // A sheet that is only being read is switched to editing first, unless prescriptions can't be
    // added anyway.
    if (!isEditing && !disableAddPrescription) await this.bloc.requestModifyTap();
    // Reads the current state again instead of using the parameters, which are from before the
    // switch to editing and may be out of date after the await.
    if (canAddTo(this.bloc.currentState)) await showAddSheet(this.bloc);
  }

  /** Opens the chat of an online consultation; undefined if the sheet was opened from that chat. */
  private chatOpener({ id, consultationSheet }: OutpatientInvoiceDetail): (() => void) | undefined {
    // Sheet data among the props means that the caller already had the sheet, as the chat does. A
    // visit without a consultation has no chat to open either.
    if (!consultationSheet || this.props.detailData) return undefined;
    return () => void KIVNavigator.navigateToPage(`${URLProtocols.OUTPATIENT_NETSHEET}?id=${id}`);
  }

  private makeFocusItemVisible(): void {
    // The key comes from the current state, because this runs after drawing and not at the moment
    // the state arrived.
    const { focusItemKey = "" } = this.bloc.currentState;
    this._pageContentRef.current?.scrollChildToVisible(focusItemKey, kOutpatientStart, kOutpatientEnd);
  }

  protected override isNamedBy(url: string): boolean {
    // A link may name the sheet by its own id or by that of its draft, so both are compared.
    // Before loading both are undefined.
    const { id, draftId } = this.bloc.currentState.detailData ?? {};
    return UrlUtils.names(url, URLProtocols.OUTPATIENT_SHEET, [id, draftId]);
  }

  override pageName(): string {
    return "门诊单";
  }
  override getAppBarTitle(): string {
    return titleOf(this.bloc.currentState);
  }
  override getTouchEmptyBlurTextInput(): boolean {
    return true;
  }

  override getRightAppBarIcons(): ReactNode[] {
    const state = this.bloc.currentState;
    // Without a patient id the first entry is a falsy value instead of an icon, which React skips.
    return [
      state.detailData?.patient?.id && (
        <AppBarIcon
          key="history"
          name="history"
          label="就诊历史"
          onClick={() => this.bloc.requestNavToHistoryDialog()}
        />
      ),
      <AppBarMenu key="menu" items={menuOf(state)} onChoose={this.choose} />,
    ];
  }

  /**
   * An arrow function in a field, because it is passed on as a bare callback and would lose its
   * this as a method.
   */
  private readonly choose = (choice: OutpatientMenuItemValue) => {
    const { bloc } = this;
    // The empty object stands in before the sheet has loaded; the five values are then undefined.
    const { patient, doctorId, departmentId, revisitStatus, patientOrderId } = bloc.currentState.detailData ?? {};
    switch (choice) {
      case OutpatientMenuItemValue.deleteSheet:
        return bloc.requestDeleteOutpatient();
      case OutpatientMenuItemValue.deleteDraft:
        return bloc.requestDeleteDraft();
      case OutpatientMenuItemValue.preview:
        return bloc.requestChargePreview();
      case OutpatientMenuItemValue.addPrescription:
        return void showAddSheet(bloc);
      case OutpatientMenuItemValue.preDiagnosisCancel:
        return bloc.requestPreOutpatientCancel();
      case OutpatientMenuItemValue.preDiagnosis:
        return bloc.requestPreOutpatient();
      case OutpatientMenuItemValue.visit:
        return bloc.requestRepeatAppointment({ patient, doctorId, departmentId, revisitStatus });
      case OutpatientMenuItemValue.pushPayment:
        return void this._onQuickScanPay(patientOrderId);
      case OutpatientMenuItemValue.setting:
        // The settings page shares this bloc, so both work on the same state.
        void KIVNavigator.navigateToPage(<OutpatientSetting bloc={bloc} />);
    }
  };

  private async _onQuickScanPay(patientOrderId: string | undefined): Promise<void> {
    // The payment dialog is imported only when it is asked for, which keeps its code out of the
    // loading of this page.
    await openLate(
      () => import("@/views/push-to-pay/push-to-pay-dialog"),
      ({ PushToPayDialog }) =>
        PushToPayDialog.show({
          patientOrderId,
          type: PushScanSceneType.outpatient,
          isShowSendBtn: this.bloc.currentState.canSendToPatient,
          // Sending goes through the bloc with the charge sheet id that the dialog supplies.
          pushToPatient: (chargeSheetId) => this.bloc.requestPushOrderToPatient(chargeSheetId),
          // Payment changes the sheet outside this page, so it is loaded afresh.
          onPaySuccess: () => this.bloc.requestFreshInit(),
        }),
    );
  }

  /**
   * Hands over the new patient and the one still in the sheet, so that the bloc can compare them.
   */
  private readonly changePatient = (patient: Patient): void =>
    this.bloc.requestEditPatientInfo(patient, this.bloc.currentState.detailData?.patient);

  /**
   * The callback works on the sheet it is given instead of on currentState. It fills in the
   * patient only if the sheet has none with an id.
   */
  private readonly whilePatientIsWritten = (open: () => Promise<Patient | undefined>): Promise<Patient | undefined> =>
    this.bloc.whileWriting(open, (sheet, patient) => {
      // in place of another one he would take over what belongs to that one
      if (!sheet.patient?.id) sheet.patient = patient;
    });

  override renderContent(): ReactNode {
    const state = this.bloc.currentState;
    // Drawing depends on this being there. For the patient card, the visit count includes the
    // present visit: with a diagnoseCount of 4, an unfinished visit shows 5 and a finished one
    // still 4, because it is already counted. A lock hint takes precedence over a window hint, as
    // they share one bar. Handlers for changing or clearing the patient are left out unless the
    // sheet is being edited. The two marker views must stay first and last in the scroll view,
    // since scrolling searches between them.
    const sheet = state.detailData;
    if (!sheet) return null;
    return (
      <>
        <HintBar text={state.lockHint || state.windowHint} />
        <HintBar text={state.draftFailed ? "草稿未能保存到本机，请完成接诊后再离开" : ""} isError />
        <KivScrollView ref={this._pageContentRef} style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          <View scrollName={kOutpatientStart} />
          <View scrollName={OutpatientContentRefKey.patient}>
            <KivPatientCardInfoView
              patient={sheet.patient}
              type={HistoryPermissionModuleType.outpatient}
              // the patient of a registered visit can't be changed
              patientSwitchable={state.isWalkIn || !sheet.patientOrderId}
              // this visit included
              diagnoseCount={(sheet.diagnoseCount ?? 0) + (sheet.isVisited ? 0 : 1)}
              onChat={this.chatOpener(sheet)}
              whileWriting={this.whilePatientIsWritten}
              showErrorHint={state.showErrorHint}
              lacksAge={lacksAge(sheet)}
              onChange={state.notLockingIsEditing ? this.changePatient : undefined}
              onClear={state.notLockingIsEditing ? () => this.bloc.requestClearPatient() : undefined}
            />
          </View>
          <MedicalRecordGroup />
          <PrescriptionWesternFormViews prescriptionWesternForms={sheet.prescriptionWesternForms} />
          <PrescriptionInfusionFormViews prescriptionInfusionForms={sheet.prescriptionInfusionForms} />
          <PrescriptionChineseFormViews prescriptionChineseForms={sheet.prescriptionChineseForms} />
          <PrescriptionExternalFormView prescriptionForms={sheet.prescriptionExternalForms} />
          <View scrollName={OutpatientContentRefKey.products}>
            <ProductForms forms={sheet.productForms} />
          </View>
          <AIJudge />
          <VisitCard />
          <View scrollName={kOutpatientEnd} style={{ height: Sizes.dp8 }} />
        </KivScrollView>
        <BottomBar />
      </>
    );
  }
}
