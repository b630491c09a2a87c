import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import { KivPatientCardInfoView } from "@/outpatient/patient-views/patient-card";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import {
  type AppointmentSheetOptions,
  RequiredField,
  ScrollToErrorViewState,
  TherapyAppointmentInvoicePageBloc,
} from "./therapy-appointment-invoice-page-bloc";
import { TherapyDoctorCard } from "./therapy-doctor-card";

// first and last child of the content, between which the page looks for what it scrolls to
const start = "appointment_start";
const end = "appointment_end";

/** Makes a therapy appointment, or shows one. Answers the one that was made. */
export class AppointmentInvoicePage extends BaseBlocNetworkPage<
  TherapyAppointmentInvoicePageBloc,
  AppointmentSheetOptions
> {
  private readonly _scrollView = createRef<KivScrollView>();

  constructor(props: AppointmentSheetOptions) {
    super(props);
    this.bloc = new TherapyAppointmentInvoicePageBloc(props);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
    this.bloc.state
      .subscribe((state) => {
        if (state instanceof ScrollToErrorViewState)
          this._scrollView.current?.scrollChildToVisible(state.focusKey, start, end);
      })
      .addToDisposableBag(this);
  }

  override getAppBarTitle(): string {
    return this.props.id ? "预约单" : "新增预约";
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

  override renderContent(): ReactNode {
    const { bloc } = this;
    const state = bloc.currentState;
    const { loading, detail, therapyRegistration, isCreate, showErrorHint } = state;
    if (loading) return null;
    return (
      <>
        <KivScrollView ref={this._scrollView} style={KIVStyles.flex1} showsVerticalScrollIndicator={false}>
          <View scrollName={start} />
          <View scrollName={RequiredField.patient}>
            <KivPatientCardInfoView
              key={detail.patient?.id}
              patient={detail.patient}
              showErrorHint={showErrorHint}
              patientSwitchable={isCreate}
              diagnoseCount={state.diagnoseCount}
              canSeePatientMobileInRegister={state.canSeePatientPhone}
              type={HistoryPermissionModuleType.registration}
              onChange={(patient) => bloc.requestModifyAppointmentPatient(patient)}
            />
          </View>
          <TherapyDoctorCard
            therapyRegistration={therapyRegistration}
            isEditing={isCreate}
            showErrorHint={showErrorHint}
            onChangeTime={() => bloc.requestModifyAppointmentTime()}
            onModifyRemark={() => bloc.requestModifyRemark()}
          />
          <View scrollName={end} style={{ height: Sizes.dp8 }} />
        </KivScrollView>
        {this._renderBottomGroup()}
      </>
    );
  }

  private _renderBottomGroup(): ReactNode {
    const { bloc } = this;
    const { isCreate, isCanSignIn, isCanCanceled } = bloc.currentState;
    if (isCreate)
      return (
        <ToolBar>
          <ToolBarButtonStyle1 text="完成预约" onClick={() => bloc.requestFinishTherapyAppointment()} />
        </ToolBar>
      );
    if (!isCanSignIn && !isCanCanceled) return null;
    const withdraw = () => bloc.requestCancelPatientAppointment();
    return (
      <ToolBar>
        {isCanCanceled && (
          <ToolBarButtonStyle2 text="退号" style={isCanSignIn ? { width: Sizes.dp78 } : {}} onClick={withdraw} />
        )}
        {isCanSignIn && <ToolBarButtonStyle1 text="签到" onClick={() => bloc.requestSignInAppointment()} />}
      </ToolBar>
    );
  }
}
