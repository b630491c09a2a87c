/*
 * Joins the sale's bloc to the shared bill page by handing the page's props to the bloc as its
 * options.
 */
import type { ReactNode } from "react";
import { ChargeInvoiceEditView } from "../retail-editor/charge-invoice-edit-view";
import { ChargeInvoicePage, type ChargeInvoicePageProps } from "../sheet/charge-invoice-page";
import { DirectChargeInvoicePageBloc, type SaleOptions } from "./direct-charge-invoice-page-bloc";

/** A sale without a consultation, from its first line to the payment. */
export class DirectChargeInvoicePage extends ChargeInvoicePage<ChargeInvoicePageProps & SaleOptions> {
  protected override createBloc(): DirectChargeInvoicePageBloc {
    return new DirectChargeInvoicePageBloc(this.props);
  }

  protected override renderLines(): ReactNode {
    // Decided at each render, so a sale that can no longer be edited falls back to the lines of
    // the inherited page.
    return this.bloc.currentState.canEdit ? <ChargeInvoiceEditView /> : super.renderLines();
  }
}
