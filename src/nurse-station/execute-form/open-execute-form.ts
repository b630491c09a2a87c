/*
 * Opens the execution form for a sheet, passing the sheet's data and the execution to record or
 * change on to the page.
 */
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";
import type { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import type { ExecuteFormOptions } from "./form-state";

/** Opens the execution form. Changes are published by the agent, so nothing is returned. */
export function openExecuteForm(
  { id = "", patient, isHospitalizationSheet }: ChargeInvoiceDetailData,
  subject: Pick<ExecuteFormOptions, "mode" | "executeProductMap" | "executeDetailInfo">,
): void {
  const options: ExecuteFormOptions = { detailDataId: id, patient, isHospitalizationSheet, ...subject };
  // import() loads the page's code only when the form is opened; `void` because nobody waits for
  // the page.
  void KIVNavigator.navigateToPage(
    latePage(() => import("./patient-order-execute-page"), "PatientOrderExecutePage", options),
  );
}
