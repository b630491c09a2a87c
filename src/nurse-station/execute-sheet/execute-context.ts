import { useContext } from "react";
import { ExecuteInvoicePageBloc } from "./execute-invoice-page-bloc";

/** The BLoC of the sheet in which a view stands. The page renders its views anew with every state. */
export function useExecuteBloc(): ExecuteInvoicePageBloc {
  return useContext(ExecuteInvoicePageBloc.Context);
}
