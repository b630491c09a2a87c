import { ChargeInvoiceEditViewBloc } from "../retail-editor/charge-invoice-edit-view-bloc";
import { SaleLines } from "../retail-editor/sale-lines";
import { OpenSale, type SaleOptions } from "./open-sale";
import { SaleEnd } from "./sale-end";

export type { SaleOptions } from "./open-sale";

/**
 * The page of a sale without a consultation. It has the subjects of a bill in `../sheet/bloc`, such as `BillLines` for
 * amounts and prices, and a few of its own. Rules that differ from those of a bill are in `OpenSale`.
 */
export class DirectChargeInvoicePageBloc extends ChargeInvoiceEditViewBloc {
  declare protected readonly bill: OpenSale;

  constructor(options: SaleOptions) {
    super(options.networkDraftChargeId ?? "", (page) => new OpenSale(page, options));
  }

  protected override ownSubjects(): object[] {
    return [new SaleLines(this.bill), new SaleEnd(this.bill)];
  }
}
