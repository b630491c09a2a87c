import { handlersOf } from "@/bloc/bloc";
import { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import type { Patient } from "@/data/patient/patient";
import type { ChargeForm, ChargeFormItem, ChargeFormMedicalRecord } from "../../data/charge-records";
import type { ServiceDeductCollection } from "../../data/promotion-records";
import type { SelectMemberInfo } from "../../data/select-member-info";
import type { PromotionChoice } from "../../utils/promotion-choices";
import { BillAdditions } from "./bill-additions";
import { BillClosing } from "./bill-closing";
import { BillEnd } from "./bill-end";
import { BillLines } from "./bill-lines";
import { BillLoading } from "./bill-loading";
import { BillOffers } from "./bill-offers";
import { BillPayment } from "./bill-payment";
import { BillPeople } from "./bill-people";
import { BillServices } from "./bill-services";
import { OpenBill } from "./open-bill";
import * as events from "./sheet-events";
import type { State } from "./sheet-state";

export { ScrollToErrorViewState, State } from "./sheet-state";

/**
 * The page of one charge sheet, as long as it is open. It has what the page can ask for; what then happens is in one
 * class for each subject, listed below.
 */
export class ChargeInvoicePageBloc extends DeferredUpdateBloc<State> {
  protected readonly bill: OpenBill;
  protected readonly innerState: State;

  /** `chargeId`: empty as long as the service doesn't know the sheet. `open` makes what this page has open. */
  constructor(chargeId: string, open = (page: DeferredUpdateBloc<State>) => new OpenBill(page, chargeId)) {
    super();
    this.bill = open(this);
    this.innerState = this.bill.state;
    this.requestLoad();
  }

  override createEventHandlers() {
    const { bill } = this;
    const subjects = [
      new BillLoading(bill),
      new BillLines(bill),
      new BillOffers(bill),
      new BillPeople(bill),
      new BillServices(bill),
      new BillPayment(bill),
      new BillClosing(bill),
      ...this.ownSubjects(),
    ];
    return handlersOf(...subjects);
  }

  /** Those that a sale has of its own. */
  protected ownSubjects(): object[] {
    return [new BillAdditions(this.bill), new BillEnd(this.bill)];
  }

  override get hasUnsavedWork(): boolean {
    return this.bill.hasUnsavedWork;
  }

  // ------------------------------------------------------------ the sheet

  /** Loads the page, also for another try after a failure. */
  requestLoad(): void {
    void this.dispatch(new events._EventInit());
  }
  requestBack(): void {
    void this.dispatch(new events._EventBack());
  }
  /** Saves the changes without charging the sheet. */
  requestSave(): void {
    void this.bill.operate(new events._EventSave(), true);
  }
  requestCloseChargeSheet(): void {
    void this.bill.operate(new events._EventCloseChargeSheet());
  }
  /** Deletes an unpaid sale completely. */
  requestDeleteDraft(): void {
    void this.bill.operate(new events._EventDeleteDraft());
  }

  // ------------------------------------------------------------ lines and offers

  /** Excludes the line from this payment, or includes it again. */
  requestToggleChargeItem(chargeForm: ChargeForm, chargeFormItem?: ChargeFormItem): void {
    this.bill.edit(new events._EventToggleChargeItem(chargeForm, chargeFormItem));
  }
  requestMedicineCountChange(formItem: ChargeFormItem, unitCount: number | undefined, unit?: string): void {
    this.bill.edit(new events._EventMedicineCountChange(formItem, unitCount, unit));
  }
  requestChangeDiscount(formItem: ChargeFormItem, discount: number): void {
    this.bill.edit(new events._EventChangeDiscount(formItem, discount));
  }
  requestChangeTotalPrice(formItem: ChargeFormItem, totalPrice: number): void {
    this.bill.edit(new events._EventChangeTotalPrice(formItem, totalPrice));
  }
  requestDeleteMedicine(formItem: ChargeFormItem): void {
    this.bill.edit(new events._EventDeleteMedicine(formItem));
  }
  requestChangeFocusMedicineItem(formItem: ChargeFormItem, focus: boolean): void {
    this.bill.edit(new events._EventChangeFocusMedicineItem(formItem, focus), true);
  }
  requestUpdateRemark(formItem: ChargeFormItem): void {
    this.bill.edit(new events._EventUpdateRemark(formItem));
  }
  requestDeleteRemark(formItem: ChargeFormItem): void {
    this.bill.edit(new events._EventDeleteRemark(formItem));
  }
  /** Asks which of the clinic's pharmacies the line comes from. */
  requestChangePharmacyType(formItem: ChargeFormItem): void {
    this.bill.edit(new events._EventChangePharmacyType(formItem));
  }
  requestChangeDosageCount(chargeForm: ChargeForm, dosageCount: number): void {
    this.bill.edit(new events._EventChangeDosageCount(chargeForm, dosageCount));
  }
  requestAddNewChargeItem(): void {
    this.bill.edit(new events._EventAddNewChargeItem());
  }
  requestCheckGoodsBatchInfo(chargeForm: ChargeForm | readonly ChargeForm[]): void {
    void this.dispatch(new events._EventCheckGoodsBatchInfo(chargeForm));
  }

  requestSingleBargain(): void {
    this.bill.edit(new events._EventSingleBargainTap());
  }
  requestCancelAdjustmentFee(): void {
    this.bill.edit(new events._EventCancelAdjustmentFee());
  }
  requestUpdatePromotions(choice: PromotionChoice): void {
    this.bill.edit(new events._EventUpdatePromotions(choice));
  }
  requestUpdateMemberCard(member: SelectMemberInfo): void {
    this.bill.edit(new events._EventUpdateMemberCard(member));
  }
  requestUpdateServiceDeductCollect(serviceDeductPromotion: ServiceDeductCollection): void {
    this.bill.edit(new events._EventUpdateServiceDeductCollect(serviceDeductPromotion));
  }

  /** Calculates the prices, also for another try after a failure. */
  requestCalculatePrice(): void {
    this.bill.calculate();
  }

  // ------------------------------------------------------------ people, processing and delivery

  /** Use it to open a patient's file. A sale's draft has what is written there. */
  whilePatientIsWritten(open: () => Promise<Patient | undefined>): Promise<Patient | undefined> {
    return this.bill.whileWriting(open, (sheet, patient) => {
      // in place of another one he would take over what belongs to that one
      if (!sheet.patient?.id) sheet.patient = patient;
    });
  }
  requestEditPatientInfo(patient: Patient): void {
    void this.dispatch(new events._EventEditPatientInfo(patient));
  }
  /** Asks for the doctor and the diagnosis, on sheets without a consultation. */
  requestChangeChargeDoctor(): void {
    this.bill.edit(new events._EventChangeChargeDoctor());
  }
  requestModifyConsultant(): void {
    this.bill.edit(new events._EventModifyConsultant());
  }
  /** Asks who has sold the goods. */
  requestSelectItemSeller(): void {
    this.bill.edit(new events._EventSelectItemSeller());
  }
  requestClearPatient(): void {
    this.bill.edit(new events._EventClearPatient());
  }
  /** Shows the patient's earlier visits. */
  requestShowHistory(): void {
    if (this.innerState.canSeePatientHistory) void this.dispatch(new events._EventShowHistory());
  }
  /** Changes the doctor of the registration fee. */
  requestUpdateDoctor(): void {
    this.bill.edit(new events._EventUpdateDoctor());
  }
  /** Asks for the doctors and nurses who carry out the treatments. */
  requestModifyProductEmployee(): void {
    this.bill.edit(new events._EventModifyProductEmployee());
  }

  /** Switches processing or delivery on or off. Switching it on asks for the details. */
  requestToggleDecoctionDelivery(change: events._EventToggleDecoctionDelivery["change"]): void {
    const { canEdit, canDeliver } = this.innerState;
    this.bill.edit(
      new events._EventToggleDecoctionDelivery(change),
      change.decoction === undefined ? canDeliver : canEdit,
    );
  }
  requestUpdateDeliveryInfo(chargeForm?: ChargeForm): void {
    this.bill.edit(new events._EventUpdateDeliveryInfo(chargeForm), this.innerState.canDeliver);
  }

  requestChangeMedicineState(chargeForm: ChargeForm, medicineStateId: string): void {
    this.bill.edit(new events._EventChangeMedicineState(chargeForm, medicineStateId));
  }
  requestUpdateMedicalRecord(chargeForm: ChargeForm, change: Partial<ChargeFormMedicalRecord>): void {
    this.bill.edit(new events._EventUpdateMedicalRecord(chargeForm, change));
  }
  requestCheckExpressInfo(chargeForm: ChargeForm): void {
    void this.dispatch(new events._EventCheckExpressInfo(chargeForm));
  }

  // ------------------------------------------------------------ money

  requestCharge(): void {
    void this.bill.operate(new events._EventChargeTap(), true);
  }
  requestRefund(): void {
    void this.bill.operate(new events._EventRefundTap());
  }
  /** Asks which debts the patient repays, on this sheet and others. */
  requestRePayment(): void {
    void this.bill.operate(new events._EventRePayment());
  }
  /** Cancels a payment that still waits for the payer. */
  requestCancelPayment(): void {
    void this.dispatch(new events._EventCancelPayment());
  }
  /** Charges a refunded sheet anew. */
  requestReCharge(): void {
    void this.bill.operate(new events._EventReChargeTap());
  }
  requestReOpenToCharge(): void {
    void this.bill.operate(new events._EventReOpenToCharge());
  }
  requestSendChargeInvoice(): void {
    void this.bill.operate(new events._EventSendChargeInvoice(), true);
  }
  /** Puts a sale on hold. */
  requestSavePendingOrder(): void {
    void this.bill.operate(new events._EventSavePendingOrder(), true);
  }
  requestHandleChargeAbnormal(isShebaoAbnormal: boolean): void {
    void this.dispatch(new events._EventHandleChargeAbnormal(isShebaoAbnormal));
  }
  requestShowDiscountSummaryDetail(): void {
    void this.dispatch(new events._EventShowDiscountSummaryDetail());
  }
}
