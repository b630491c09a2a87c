/*
 * Decides whether a request about prescriptions or products may go on, and dispatches an event if
 * so. Adding needs editable orders and no ban on new prescriptions; changing or deleting depends
 * on the charge status of the form instead. Requests that only show something, such as review
 * results or parcels, are passed on without a check. The editing itself happens in the handlers of
 * these events.
 */
import { ChargeFormStatus } from "@/charge/data/charge-codes";
import type {
  PrescriptionChineseForm,
  PrescriptionExternalForm,
  PrescriptionFormItem,
  PrescriptionWesternForm,
} from "../../data/prescription-forms";
import type { VerifyItemDetail } from "../../data/prescription-review";
import * as events from "./invoice-events";
import { RecordBloc } from "./record-bloc";

/** Prescriptions and products: what is ordered and will be charged. */
export abstract class PrescriptionBloc extends RecordBloc {
  requestAddPrescriptionWestern(): void {
    this.addPrescription(new events._EventAddPrescriptionWestern());
  }
  requestAddPrescriptionChinese(): void {
    this.addPrescription(new events._EventAddPrescriptionChinese());
  }
  requestAddPrescriptionInfusion(): void {
    this.addPrescription(new events._EventAddPrescriptionInfusion());
  }
  requestAddPrescriptionExternal(): void {
    this.addPrescription(new events._EventAddPrescriptionExternal());
  }
  /** The doctor chooses a template first. */
  requestInvoiceTemplate(): void {
    this.addPrescription(new events._EventInvoiceTemplate());
  }

  requestModifyWesternMedicine(
    form: PrescriptionWesternForm,
    item?: PrescriptionFormItem,
    showAstCheck?: boolean,
  ): void {
    // `item` is the line to start at; without it the editor opens on the form as a whole.
    if (this.canEdit(form)) void this.dispatch(new events._EventModifyWesternMedicine(form, item, showAstCheck));
  }
  requestModifyChineseMedicine(form: PrescriptionChineseForm, item?: PrescriptionFormItem): void {
    if (this.canEdit(form)) void this.dispatch(new events._EventModifyChineseMedicine(form, item));
  }
  requestModifyInfusionMedicine(form: PrescriptionWesternForm, item?: PrescriptionFormItem): void {
    if (this.canEdit(form)) void this.dispatch(new events._EventModifyInfusionMedicine(form, item));
  }
  requestModifyExternalMedicine(form: PrescriptionExternalForm, item?: PrescriptionFormItem): void {
    if (this.canEdit(form)) void this.dispatch(new events._EventModifyExternalMedicine(form, item));
  }
  requestDeletePrescription(form: PrescriptionWesternForm): void {
    if (this.canEdit(form)) void this.dispatch(new events._EventDeletePrescription(form));
  }
  /** Gives a prescription the type that its controlled medicines need. */
  requestChangePrescriptionType(detail: VerifyItemDetail): void {
    // Only the general condition can be checked, because `detail` names the form without holding
    // it. The handler finds the form and checks its charge status.
    if (this.canEditOrders) void this.dispatch(new events._EventChangePrescriptionType(detail));
  }

  /** Opens the products at the tapped line, or to add one. */
  requestAddProduct({ item, fromAddBtn }: { item?: PrescriptionFormItem; fromAddBtn?: boolean } = {}): void {
    if (!this.canEditOrders) return;
    if (this.innerState.disableAddPrescription) {
      // With new prescriptions banned, lines that exist can still be opened. The add button, a
      // sheet without product forms, or one form that is charged in full stops the request. If the
      // only form is partly charged, a tap on its line goes through.
      const forms = this.sheet.productForms;
      const isCharged = forms?.some((form) => form.chargeStatus === ChargeFormStatus.charged && !form.isPartChargeFee);
      if (fromAddBtn || isCharged || !forms) return;
    }
    void this.dispatch(new events._EventAddProductInfo(item));
  }

  /**
   * Not guarded, so that results can also be viewed on a sheet that is locked or only read.
   */
  requestViewAiVerifyResult(): void {
    void this.dispatch(new events._EventViewAiVerifyResult());
  }
  requestViewAiVerifyDoubleSignResult(confirmSign: boolean): void {
    void this.dispatch(new events._EventViewVerifyDoubleSignResult(confirmSign));
  }
  requestCheckExpressInfo(formId?: string, companyInfo?: { name?: string | undefined }): void {
    void this.dispatch(new events._EventCheckExpressInfo(formId, companyInfo));
  }

  /**
   * The ban on new prescriptions is checked here and not in `canEdit`, so prescriptions already on
   * the sheet stay editable under it.
   */
  private addPrescription(event: events._Event): void {
    if (this.canEditOrders && !this.innerState.disableAddPrescription) void this.dispatch(event);
  }

  /**
   * Both must hold: nobody blocks the orders as a whole, and the charge status of this form still
   * allows changes.
   */
  private canEdit(form: PrescriptionWesternForm): boolean {
    return this.canEditOrders && this.innerState.isItemCanEdit(form.chargeStatus);
  }
}
