/*
 * Reads the bill and its configuration together, refreshes the orders from outside pharmacies on
 * the new sheet, and only then shows it. Totals are calculated again if that refresh changed a
 * price or a delivery. An error is kept in the state for the page, and the loading flag is lowered
 * either way.
 */
import { mayDropChanges } from "@/base-ui/dialog/drop-changes";
import { actionEvent } from "@/bloc/bloc";
import { isGone } from "@/net/refusal";
import type { ChargeInvoiceDetailData } from "../../data/charge-records";
import { fixAirPharmacyMedicalState, refreshAirPharmacy } from "../../utils/air-pharmacy-orders";
import type { OpenBill } from "./open-bill";
import { _EventInit } from "./sheet-events";

/** The page is opened, tries again after a failure, or takes over what others have changed. */
export class BillLoading {
  constructor(private readonly bill: OpenBill) {}

  @actionEvent(_EventInit)
  async load(): Promise<void> {
    const { bill } = this;
    const { state } = bill;
    // Asked before any flag is touched, so a refusal leaves the page and its unsaved changes as
    // they were.
    if (state.hasChanged && !(await mayDropChanges())) return;
    Object.assign(state, { loadingDetailData: true, loadingDetailError: undefined, hasChanged: false });
    bill.update();
    try {
      const [sheet] = await Promise.all([bill.read(), bill.loadConfig()]);
      const isRepriced = await refreshOrders(sheet);
      bill.show(sheet);
      // Comes after `show`, because `calculate` is given no sheet.
      if (isRepriced) bill.calculate();
    } catch (error) {
      if (isGone(error)) bill.lose(error);
      state.loadingDetailError = error;
    }
    state.loadingDetailData = false;
    bill.update();
  }
}

/** Updates the prices of outside pharmacies. Answers whether the totals have to be calculated again. */
async function refreshOrders({ chargeForms, chargeSheetSummary }: ChargeInvoiceDetailData): Promise<boolean> {
  const [update] = await Promise.all([
    refreshAirPharmacy(chargeForms).catchIgnore(),
    fixAirPharmacyMedicalState(chargeForms).catchIgnore(),
  ]);
  // No answer from the refresh counts as no change.
  const isRepriced = !!update && (update.priceChanged || update.deliveryUpdate);
  if (isRepriced && chargeSheetSummary) chargeSheetSummary.expectedTotalPrice__ = undefined;
  return isRepriced;
}
