import type { ChargeForm, ChargeFormItem } from "../data/charge-records";
import { ChargeInvoicePageBloc } from "../sheet/bloc/charge-invoice-page-bloc";
import * as events from "./edit-events";

/** What can be asked for on a sale beside what every charge sheet offers: the cashier enters the lines himself. */
export abstract class ChargeInvoiceEditViewBloc extends ChargeInvoicePageBloc {
  requestModifyGoodsToothNos(formItem: ChargeFormItem, teeth: number[]): void {
    this.bill.edit(new events._EventModifyGoodsToothNos(formItem, teeth));
  }
  /** Edits the herbs of a formula and its pharmacy. Without `chargeForm`, begins a new formula. */
  requestEditHerbs(chargeForm?: ChargeForm): void {
    this.bill.edit(new events._EventEditHerbs(chargeForm));
  }
  /** Adds an order for an outside pharmacy. */
  requestAddAirPharmacyPrescriptionForm(): void {
    this.bill.edit(new events._EventEditHerbs(undefined, true));
  }
  requestDeleteChargeForm(chargeForm: ChargeForm): void {
    this.bill.edit(new events._EventDeleteChargeForm(chargeForm));
  }
}
