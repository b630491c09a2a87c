/*
 * Shows a registration in a dialog: state, patient, rows of detail, fee and the buttons for what
 * comes next. The constructor makes the sheet's own bloc in its dialog form, the base class has it
 * load, and each drawing reads the bloc's current state. Rows come from summaryLines; the fee is
 * drawn here because it needs tags and a tap. Taps go back to the bloc as requests.
 */
import type { ReactNode } from "react";
import { ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import { hasAvailableDiscount } from "@/charge/promotion/promotion-summaries";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { RegistrationInvoiceType } from "../data/registration-codes";
import { RegistrationActionBar } from "../sheet/registration-action-bar";
import { PayStatusTag } from "../sheet/registration-fee-card";
import { RegistrationInvoicePageBloc } from "../sheet/registration-invoice-page-bloc";
import type { RegistrationSheetOptions } from "../sheet/registration-sheet-state";
import { summaryLines } from "./registration-summary-rows";
import { SummaryDialog } from "./summary-dialog";
import {
  SummaryPlaceholder,
  SummaryRow,
  SummarySheet,
  SummaryTextRow,
  showSummary,
  summaryValueStyle,
} from "./summary-sheet";

/**
 * What the caller already knows about the registration travels along with the id to the bloc.
 */
interface SummaryOptions extends Pick<RegistrationSheetOptions, "doctorId" | "oldReserveInfo" | "statusName"> {
  id: string;
  /** hides all actions that change the registration */
  viewOnly?: boolean;
}

/** A summary of a registration, with the next steps. */
export class RegistrationInvoiceSummaryDialog extends SummaryDialog<RegistrationInvoicePageBloc, SummaryOptions> {
  static show(options: SummaryOptions): Promise<void> {
    return showSummary(<RegistrationInvoiceSummaryDialog {...options} />);
  }

  /**
   * All options are passed on, and the type tells the bloc that it serves a dialog.
   */
  constructor(props: SummaryOptions) {
    super(props);
    this.bloc = new RegistrationInvoicePageBloc({ ...props, type: RegistrationInvoiceType.dialog });
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { loading, detail, diagnoseCount, canSeePatientPhone } = bloc.currentState;
    if (loading) return <SummaryPlaceholder />;
    // A detail may come without a registration form item; the empty object then leaves both values
    // undefined.
    const { statusName, statusV2 } = detail.registrationFormItem ?? {};
    return (
      <SummarySheet
        title="挂号单"
        statusName={statusName}
        statusV2={statusV2}
        patient={detail.patient}
        canSeePatientPhone={canSeePatientPhone}
        diagnoseCount={diagnoseCount}
        actions={
          !this.props.viewOnly && (
            <RegistrationActionBar>
              <ToolBarButtonStyle2 text="详情" onClick={() => bloc.requestUpdateRegistrationInfo()} />
            </RegistrationActionBar>
          )
        }
      >
        {this._renderRegistrationDetail()}
      </SummarySheet>
    );
  }

  private _renderRegistrationDetail(): ReactNode {
    const state = this.bloc.currentState;
    const { registrationFormItem: line } = state.detail;
    // Without a form item there is no fee row either, so the sheet has no rows at all.
    if (!line) return null;
    return (
      <>
        {summaryLines(state).map((one) => (
          <SummaryTextRow key={one.title} {...one} />
        ))}
        {this._renderFeeView()}
        {line.created && <SummaryTextRow title="创建" text={line.created.format("yyyy-MM-dd HH:mm")} />}
      </>
    );
  }

  /**
   * The whole value can be tapped to open the fee's detail, not just the icon at its end.
   */
  private _renderFeeView(): ReactNode {
    const { pay, detail, disabledEditCharge } = this.bloc.currentState;
    // The receivable amount falls back to the fee, and the fee to 0, so fee has to be read first.
    // With a fee of 20 alone 20 is shown, with a receivable of 15 as well it is 15, and with
    // neither 0. A receivable of 0 stays 0, as defaults replace only undefined.
    const { fee = 0, receivable = fee } = pay;
    // The hint appears only while the charge can still be edited and there is a charge sheet to
    // look for discounts in.
    const hasOffer = !disabledEditCharge && !!detail.chargeSheet && hasAvailableDiscount(detail.chargeSheet);
    return (
      <SummaryRow title="费用">
        <KivView
          airTestKey="费用说明"
          style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}
          onClick={() => this.bloc.requestShowFeeDetail()}
        >
          <KivText style={summaryValueStyle()}>{KIVUtils.formatAmount(receivable)}</KivText>
          <PayStatusTag />
          {hasOffer && <StatusTag text="有可用优惠" color={Colors.mainColor} />}
          <IconFontView name="info" size={Sizes.dp16} color={Colors.T3} />
        </KivView>
      </SummaryRow>
    );
  }
}
