/*
 * Builds the sheet on which one registration is created, viewed or changed. The constructor makes
 * the bloc, and the render methods lay out the patient, the cards and the action bar from its
 * current state. Edits return to the bloc as requests, some from callbacks given here and some
 * from the cards, which get no props. After mounting, the page also listens to the stream of
 * states, where a `ScrollToErrorViewState` makes it scroll to the field that needs attention.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { BaseSheetPage } from "@/base-ui/pages/base-sheet-page";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { ChargeAbnormalTips } from "@/charge/pay/charge-abnormal-tips";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import { isOn } from "@/data/settings/switches";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { userCenter } from "@/user-center/user-center";
import { KivPatientCardInfoView } from "@/views/patient/patient-card";
import { RegistrationCategory } from "../data/registration-codes";
import { DentistryDoctorCard } from "./dentistry-doctor-card";
import { DentistryPreDiagnosisDialog } from "./dentistry-pre-diagnosis-dialog";
import { RegistrationActionBar } from "./registration-action-bar";
import { RegistrationFeeCard, RegistrationOffersCard } from "./registration-fee-card";
import { RegistrationInvoicePageBloc } from "./registration-invoice-page-bloc";
import { type RegistrationSheetOptions, RequiredField, ScrollToErrorViewState } from "./registration-sheet-state";

// first and last child of the content, between which the page looks for what it scrolls to
const start = "registration_start";
const end = "registration_end";

/** Registers a patient, or shows and changes a registration. Answers the saved one. */
export class DentistryInvoicePage extends BaseSheetPage<RegistrationInvoicePageBloc, RegistrationSheetOptions> {
  /**
   * Empty until the content is first rendered, which does not happen while the sheet is loading.
   * Whoever scrolls has to allow for that.
   */
  private readonly _scrollView = createRef<KivScrollView>();

  constructor(props: RegistrationSheetOptions) {
    super(props);
    this.bloc = new RegistrationInvoicePageBloc(props);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
    this.bloc.state
      .subscribe((state) => {
        // Other states pass through here without effect. The `focusKey` has to equal the
        // `scrollName` of a view inside the scroll view, such as `RequiredField.patient` here or
        // `RequiredField.doctor` in the doctor card.
        if (state instanceof ScrollToErrorViewState)
          this._scrollView.current?.scrollChildToVisible(state.focusKey, start, end);
      })
      .addToDisposableBag(this);
  }

  protected override isNamedBy(url: string): boolean {
    // Compares with the id the page was opened with, so a sheet opened without one passes
    // `undefined` even after its registration was saved.
    return UrlUtils.names(url, URLProtocols.REGISTRATION_DETAIL, [this.props.id]);
  }

  override pageName(): string {
    return "挂号单";
  }
  override getAppBarTitle(): string {
    const { isCreate, line } = this.bloc.currentState;
    // An id in the props decides at once, before the state is consulted. Without one, the neutral
    // title appears as soon as the state no longer counts as a creation.
    if (this.props.id || !isCreate) return "挂号单";
    // Only with `isAllowedRegUpgrade` is a new appointment titled as such. Without it, both kinds
    // are called "新增挂号".
    return line.isReserved && userCenter.isAllowedRegUpgrade ? "新增预约" : "新增挂号";
  }
  override getTouchEmptyBlurTextInput(): boolean {
    return true;
  }

  override getRightAppBarIcons(): ReactNode[] {
    const { isCreate, hasChange, loading, loadError } = this.bloc.currentState;
    // Before the data has arrived, or if it failed to, there is nothing that could be saved.
    if (loading || loadError) return [];
    // A request being accepted counts as new although `isCreate` may be false: its button reads
    // "完成" and works without any edit. An existing registration shows "保存", which has no handler
    // until `hasChange` is set.
    const isNew = isCreate || this.bloc.acceptsRequest;
    const finish = () => this.bloc.requestFinishRegistration();
    return [
      <AppBarButton key="finish" text={isNew ? "完成" : "保存"} onClick={isNew || hasChange ? finish : undefined} />,
    ];
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const state = bloc.currentState;
    if (state.loading) return null;
    const { detail, isCreate, hasChange, line, lockHint } = state;
    // Two things hide the pre-diagnosis: the convenience category and the clinic's switch. A
    // missing configuration does not stop the check, since the switch is read with `?.`.
    const showsRecord =
      line.registrationCategory !== RegistrationCategory.convenience &&
      !isOn(state.regAndTherapyConfig?.regsHiddenMedicalRecord);
    // The patient's id is the key of the patient card, so choosing another patient mounts a new
    // card and drops what the old one held. The patient can be switched only during creation. A
    // `lockHint` is shown at the top and also closes the pre-diagnosis to edits, even if
    // `disabledMR` is false.
    return (
      <>
        <HintBar text={lockHint} />
        {this._renderChargeAbnormalTips()}
        <KivScrollView ref={this._scrollView} style={KIVStyles.flex1} showsVerticalScrollIndicator={false}>
          <View scrollName={start} />
          <View scrollName={RequiredField.patient}>
            <KivPatientCardInfoView
              key={detail.patient?.id}
              patient={detail.patient}
              showErrorHint={state.showErrorHint}
              patientSwitchable={isCreate}
              diagnoseCount={state.diagnoseCount}
              canSeePatientMobileInRegister={state.canSeePatientPhone}
              hiddenDetails={state.regAndTherapyConfig?.hiddenDetails("regs")}
              type={HistoryPermissionModuleType.registration}
              onChange={(patient) => bloc.requestModifyRegistrationPatient(patient)}
            />
          </View>
          <DentistryDoctorCard />
          <RegistrationFeeCard />
          <RegistrationOffersCard />
          {showsRecord && (
            <DentistryPreDiagnosisDialog
              medicalRecord={detail.preDiagnosis}
              editable={!state.disabledMR && !lockHint}
              onChange={(record) => bloc.requestModifyMedicalRecordCard(record)}
            />
          )}
          <View scrollName={end} style={{ height: Sizes.dp8 }} />
        </KivScrollView>
        {/* only without changes, which have to be saved first */}
        {!isCreate && !hasChange && !bloc.acceptsRequest && <RegistrationActionBar />}
      </>
    );
  }

  private _renderChargeAbnormalTips(): ReactNode {
    // The two flags of the charge sheet are checked separately, so both tips can appear together.
    // The refund wording is limited to the 社保 tip, and the flag goes along with the tap so that
    // the bloc knows which of the two is meant.
    const { detail, shebaoRefundException } = this.bloc.currentState;
    const { chargeSheet } = detail;
    const tip = (isShebaoAbnormal: boolean) => (
      <ChargeAbnormalTips
        isShebaoAbnormal={isShebaoAbnormal}
        isRefund={isShebaoAbnormal && shebaoRefundException}
        onClick={() => this.bloc.requestHandleChargeAbnormal(isShebaoAbnormal)}
      />
    );
    return (
      <>
        {chargeSheet?.isSheBaoAbnormal && tip(true)}
        {chargeSheet?.isNotSheBaoAbnormal && tip(false)}
      </>
    );
  }
}
