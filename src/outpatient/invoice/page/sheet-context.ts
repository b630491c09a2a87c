import { useContext } from "react";
import { OutPatientInvoicePageBloc } from "../bloc/invoice-bloc";

/** The BLoC of the sheet in which a view stands. The page renders its views anew with every state. */
export function useSheetBloc(): OutPatientInvoicePageBloc {
  return useContext(OutPatientInvoicePageBloc.Context);
}
