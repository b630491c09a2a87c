import { type ReactNode, useContext } from "react";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { RegistrationStatusV2 } from "../data/registration-codes";
import { RegistrationInvoicePageBloc } from "./registration-invoice-page-bloc";

/** What can be done with a registration that stands; `children` are further buttons before these. */
export function RegistrationActionBar({ children }: { children?: ReactNode }): ReactNode {
  const bloc: RegistrationInvoicePageBloc = useContext(RegistrationInvoicePageBloc.Context);
  const state = bloc.currentState;
  const { line, canEdit, canSignIn, canBackDirectRegistration } = state;
  const isWithdrawn = (line.statusV2 ?? 0) >= RegistrationStatusV2.refunded;
  const canWithdraw = canEdit && !isWithdrawn;
  const actions: { text: string; onClick: () => void }[] = [];
  if (canWithdraw && state.isPaid)
    actions.push({ text: "退费退号", onClick: () => bloc.requestRefundedRegistrationFee() });
  else if (canWithdraw) actions.push({ text: "退号", onClick: () => bloc.requestCancelRegistration() });
  if (canBackDirectRegistration) actions.push({ text: "回诊", onClick: () => bloc.requestContinueDiagnose() });
  if (!state.hasCharged)
    actions.push({
      text: state.hasPartedPaid ? "继续收费" : "收费",
      onClick: () => bloc.requestChargeRegistrationFee(),
    });
  if (canSignIn) actions.push({ text: "签到", onClick: () => bloc.requestSignIn() });
  if (actions.length === 0 && !children) return null;
  const canWithdrawOnly = canWithdraw && actions.length === 1;
  // what most likely comes next stands last
  const next = actions.at(-1);
  return (
    <ToolBar>
      {children}
      {actions.map((action) =>
        action === next && !canWithdrawOnly ? (
          <ToolBarButtonStyle1 key={action.text} {...action} />
        ) : (
          <ToolBarButtonStyle2 key={action.text} {...action} />
        ),
      )}
    </ToolBar>
  );
}
