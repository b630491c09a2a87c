import { useContext } from "react";
import { ChargeInvoicePageBloc } from "../bloc/charge-invoice-page-bloc";

/** The BLoC of the sheet in which a view stands. The page renders its views anew with every state. */
export function useSheetBloc(): ChargeInvoicePageBloc {
  return useContext(ChargeInvoicePageBloc.Context);
}
