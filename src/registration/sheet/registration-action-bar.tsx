/*
 * The state of the sheet decides which actions a registration permits, and they are drawn in a
 * tool bar. They are gathered in a list whose order is the order on screen, with refund or
 * withdrawal first and sign-in last. Each one merely passes a request to the bloc from the
 * context, which does the work.
 */
import { type ReactNode, useContext } from "react";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { RegistrationStatusV2 } from "../data/registration-codes";
import { RegistrationInvoicePageBloc } from "./registration-invoice-page-bloc";

/** The actions for a saved registration. `children` are shown before them. */
export function RegistrationActionBar({ children }: { children?: ReactNode }): ReactNode {
  const bloc: RegistrationInvoicePageBloc = useContext(RegistrationInvoicePageBloc.Context);
  const state = bloc.currentState;
  const { line, canEdit, canSignIn, canBackDirectRegistration, canSettleFee, isPaymentPending } = state;
  // Depends on the order of the codes: refunded and all codes above it count as withdrawn. A
  // missing status counts as 0.
  const isWithdrawn = (line.statusV2 ?? 0) >= RegistrationStatusV2.refunded;
  const canWithdraw = canEdit && !isWithdrawn;
  const actions: { text: string; danger?: boolean; onClick: () => void }[] = [];
  // a fee can be given back after the visit, too, or when the patient hasn't come
  if (canSettleFee && state.isPaid && !isPaymentPending)
    actions.push({
      text: canWithdraw ? "退费退号" : "退费",
      danger: true,
      onClick: () => bloc.requestRefundedRegistrationFee(),
    });
  else if (canWithdraw && !state.isPaid && !isPaymentPending)
    actions.push({ text: "退号", danger: true, onClick: () => bloc.requestCancelRegistration() });
  if (canBackDirectRegistration) actions.push({ text: "回诊", onClick: () => bloc.requestContinueDiagnose() });
  // While a payment is pending this is the only action for the fee: both branches above demand
  // that none is pending, and charging is the alternative to this one.
  if (canSettleFee && isPaymentPending) actions.push({ text: "取消支付", onClick: () => bloc.requestCancelPayment() });
  else if (canSettleFee && !state.hasCharged)
    actions.push({
      text: state.hasPartedPaid ? "继续收费" : "收费",
      onClick: () => bloc.requestChargeRegistrationFee(),
    });
  if (canSignIn) actions.push({ text: "签到", onClick: () => bloc.requestSignIn() });
  // Children keep the bar alive even when there is no action.
  if (actions.length === 0 && !children) return null;
  // the most likely next step comes last
  const next = actions.at(-1);
  // An action marked as danger keeps the second style even if it is the last or the only one, so a
  // refund alone is not highlighted.
  return (
    <ToolBar>
      {children}
      {actions.map((action) =>
        action === next && !action.danger ? (
          <ToolBarButtonStyle1 key={action.text} {...action} />
        ) : (
          <ToolBarButtonStyle2 key={action.text} {...action} />
        ),
      )}
    </ToolBar>
  );
}
