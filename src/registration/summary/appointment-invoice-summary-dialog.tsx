import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkView } from "@/base-ui/pages/network-view";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { BlocHelper } from "@/bloc/bloc-helper";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { TherapyAppointmentInvoicePageBloc } from "../therapy/therapy-appointment-invoice-page-bloc";
import { SummaryPlaceholder, SummarySheet, SummaryTextRow, showSummary } from "./summary-sheet";

interface SummaryOptions {
  id: string;
}

/** A therapy appointment at a glance, with what comes next for its patient. */
export class AppointmentInvoiceSummaryDialog extends BaseBlocNetworkView<
  TherapyAppointmentInvoicePageBloc,
  SummaryOptions
> {
  static show(options: SummaryOptions): Promise<void> {
    return showSummary(<AppointmentInvoiceSummaryDialog {...options} />);
  }

  constructor(props: SummaryOptions) {
    super(props);
    this.bloc = new TherapyAppointmentInvoicePageBloc(props);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  override reloadData(): void {
    this.bloc.requestLoad();
  }

  private readonly openSheet = async (): Promise<void> => {
    await KIVNavigator.navigateToPage(`${URLProtocols.APPOINTMENT_DETAIL}?id=${this.props.id}`);
    this.reloadData();
  };

  override errorContent(): ReactNode {
    return <SummaryPlaceholder>{super.errorContent()}</SummaryPlaceholder>;
  }

  override renderContent(): ReactNode {
    const { loading, detail, therapyRegistration, diagnoseCount, canSeePatientPhone } = this.bloc.currentState;
    if (loading) return <SummaryPlaceholder />;
    const { doctorName, timeText, remark, statusName, statusV2 } = therapyRegistration;
    return (
      <SummarySheet
        title="预约单"
        {...{ statusName, statusV2, patient: detail.patient, canSeePatientPhone, diagnoseCount }}
        actions={this._renderBottomGroup()}
      >
        <SummaryTextRow title="医生" text={doctorName || "不指定理疗师"} />
        {!!timeText && <SummaryTextRow title="时间" text={timeText} />}
        {!!remark && <SummaryTextRow title="备注" text={remark} />}
      </SummarySheet>
    );
  }

  private _renderBottomGroup(): ReactNode {
    const { bloc } = this;
    const { isCanCanceled, isCanSignIn } = bloc.currentState;
    return (
      <ToolBar>
        <ToolBarButtonStyle2 text="详情" onClick={this.openSheet} />
        {isCanCanceled && <ToolBarButtonStyle2 text="退号" onClick={() => bloc.requestCancelPatientAppointment()} />}
        {isCanSignIn && <ToolBarButtonStyle1 text="签到" onClick={() => bloc.requestSignInAppointment()} />}
      </ToolBar>
    );
  }
}
