/*
 * Shows a therapy appointment in a dialog, with buttons for its next steps. The constructor makes
 * the bloc from the id, the base class has it load, and the content is drawn from the bloc's
 * current state. The rows come from appointmentLines, while taps on the buttons and changes of the
 * patient go back to the bloc as requests.
 */
import type { ReactNode } from "react";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { DentistryTherapyAppointmentInvoicePageBloc } from "../therapy/dentistry-therapy-appointment-invoice-page-bloc";
import { appointmentLines } from "./appointment-summary-rows";
import { SummaryDialog } from "./summary-dialog";
import { SummaryPlaceholder, SummarySheet, SummaryTextRow, showSummary } from "./summary-sheet";

interface SummaryOptions {
  id: string;
  /** the status from the list */
  statusName?: string | undefined;
}

/** A summary of a therapy appointment, with the next steps. */
export class AppointmentInvoiceSummaryDialog extends SummaryDialog<
  DentistryTherapyAppointmentInvoicePageBloc,
  SummaryOptions
> {
  static show(options: SummaryOptions): Promise<void> {
    return showSummary(<AppointmentInvoiceSummaryDialog {...options} />);
  }

  /**
   * Only the id goes to the bloc. The status name stays in the props, where renderContent uses it
   * as a fallback.
   */
  constructor(props: SummaryOptions) {
    super(props);
    this.bloc = new DentistryTherapyAppointmentInvoicePageBloc({ id: props.id });
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const state = bloc.currentState;
    // The placeholder comes first, so detail and line are read only once loading is over.
    if (state.loading) return <SummaryPlaceholder />;
    const { detail, diagnoseCount, canSeePatientPhone } = state;
    // The name from the list fills in only while the loaded line has none (undefined); a loaded
    // name wins.
    const { statusName = this.props.statusName, statusV2 } = state.line;
    return (
      <SummarySheet
        title="预约单"
        statusName={statusName}
        statusV2={statusV2}
        patient={detail.patient}
        canSeePatientPhone={canSeePatientPhone}
        diagnoseCount={diagnoseCount}
        onChangePatient={(patient) => bloc.requestUpdatePatientInfo(patient)}
        actions={this._renderBottomGroup()}
      >
        {appointmentLines(state).map((one) => (
          <SummaryTextRow key={one.title} {...one} />
        ))}
      </SummarySheet>
    );
  }

  /**
   * Details can be opened in any state; withdrawing and signing in depend on flags of the state.
   * The bloc also words the withdraw button.
   */
  private _renderBottomGroup(): ReactNode {
    const { bloc } = this;
    const { canWithdraw, isCanSignIn } = bloc.currentState;
    return (
      <ToolBar>
        <ToolBarButtonStyle2 text="详情" onClick={() => bloc.requestUpdateAppointmentInfo()} />
        {canWithdraw && (
          <ToolBarButtonStyle2 danger text={bloc.withdrawal} onClick={() => bloc.requestCancelPatientAppointment()} />
        )}
        {isCanSignIn && <ToolBarButtonStyle1 text="签到" onClick={() => bloc.requestSignInAppointment()} />}
      </ToolBar>
    );
  }
}
