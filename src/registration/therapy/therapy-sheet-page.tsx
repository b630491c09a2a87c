/*
 * Draws an appointment as a scrolling column with the patient's card and a card supplied by the
 * subclass, above a tool bar with the actions that the state allows. A changed patient and taps on
 * the buttons go to the bloc as requests. State is used in two ways: drawing reads the current
 * one, while a subscription made after mounting watches for a focus key and scrolls to the view of
 * that name.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { BaseSheetPage } from "@/base-ui/pages/base-sheet-page";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { KivPatientCardInfoView } from "@/views/patient/patient-card";
import { RequiredField, type TherapySheetBloc, type TherapySheetState } from "./therapy-sheet-bloc";

// first and last child of the content, between which the page looks for what it scrolls to
const start = "appointment_start";
const end = "appointment_end";

/** The page of an appointment: the patient, the appointment and its actions. Answers with the saved appointment. */
export abstract class TherapySheetPage<SheetBloc extends TherapySheetBloc<any>, Props> extends BaseSheetPage<
  SheetBloc,
  Props
> {
  /**
   * Empty while the state is loading, since no scroll view is drawn then; a focus key that arrives
   * in that time scrolls nothing.
   */
  private readonly _scrollView = createRef<KivScrollView>();

  /**
   * The result is placed between the start and end markers, so views inside it can be scrolled to
   * as well.
   */
  protected abstract renderDoctorCard(): ReactNode;

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
    // The subscription goes into the page's disposable bag, which ties its life to the page.
    this.bloc.state
      .subscribe(({ focusKey }: TherapySheetState) => {
        // A state without a focus key leaves the scroll position as it is.
        if (focusKey) this._scrollView.current?.scrollChildToVisible(focusKey, start, end);
      })
      .addToDisposableBag(this);
  }

  protected override isNamedBy(url: string): boolean {
    const { detail }: TherapySheetState = this.bloc.currentState;
    return UrlUtils.names(url, URLProtocols.APPOINTMENT_DETAIL, [detail.id]);
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const state: TherapySheetState = bloc.currentState;
    if (state.loading) return null;
    const { patient } = state.detail;
    return (
      <>
        <KivScrollView ref={this._scrollView} style={KIVStyles.flex1} showsVerticalScrollIndicator={false}>
          <View scrollName={start} />
          <View scrollName={RequiredField.patient}>
            <KivPatientCardInfoView
              key={patient?.id}
              patient={patient}
              showErrorHint={state.showErrorHint}
              patientSwitchable={state.isCreate}
              diagnoseCount={state.diagnoseCount}
              canSeePatientMobileInRegister={state.canSeePatientPhone}
              hiddenDetails={state.regAndTherapyConfig?.hiddenDetails("therapy")}
              type={HistoryPermissionModuleType.registration}
              onChange={(chosen) => bloc.requestUpdatePatientInfo(chosen)}
            />
          </View>
          {this.renderDoctorCard()}
          <View scrollName={end} style={{ height: Sizes.dp8 }} />
        </KivScrollView>
        {this._renderBottomGroup(state)}
      </>
    );
  }

  private _renderBottomGroup({ isCreate, isCanSignIn, canWithdraw }: TherapySheetState): ReactNode {
    const { bloc } = this;
    // Without this an empty bar would stay below an appointment that offers no action. With
    // `isCanSignIn` and `canWithdraw` set but not `isCreate`, the bar shows withdrawal first, then
    // "签到".
    if (!isCreate && !isCanSignIn && !canWithdraw) return null;
    return (
      <ToolBar>
        {canWithdraw && (
          <ToolBarButtonStyle2 danger text={bloc.withdrawal} onClick={() => bloc.requestCancelPatientAppointment()} />
        )}
        {isCreate && <ToolBarButtonStyle1 text="完成预约" onClick={() => bloc.requestFinishTherapyAppointment()} />}
        {isCanSignIn && <ToolBarButtonStyle1 text="签到" onClick={() => bloc.requestSignInAppointment()} />}
      </ToolBar>
    );
  }
}
