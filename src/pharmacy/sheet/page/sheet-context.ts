import { useContext } from "react";
import { DrugInvoicePageBloc } from "../bloc/drug-invoice-page-bloc";

/** The BLoC of the sheet in which a view stands. The page renders its views anew with every state. */
export function useSheetBloc(): DrugInvoicePageBloc {
  return useContext(DrugInvoicePageBloc.Context);
}
