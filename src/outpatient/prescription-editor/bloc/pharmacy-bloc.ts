import type { DispensingFormItemsSourceItemType } from "@/charge/data/charge-codes";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { PrescriptionFormItem } from "../../data/prescription-forms";
import * as events from "./editor-events";
import { PriceBloc } from "./price-bloc";

/** Where the medicines come from, and who may fetch them. */
export abstract class PharmacyBloc extends PriceBloc {
  /** Asks where the prescription is dispensed. */
  requestNewModifyPharmacyType(): void {
    void this.dispatch(new events._EventModifyPharmacyType());
  }
  /** Asks in which state an outside pharmacy hands the medicine over, and in how many bags. */
  requestUpdateMedicineStateScopedId(): void {
    void this.dispatch(new events._EventUpdateMedicineStateScopedId());
  }
  /** Asks where an outside pharmacy sends the medicine. */
  requestSelectAirExpress(): void {
    void this.dispatch(new events._EventSelectAirExpress());
  }
  /** Has one line dispensed by another of the clinic's pharmacies. */
  requestModifyMedicinePharmacy(formItem: PrescriptionFormItem, pharmacy: PharmacyListItem): void {
    void this.dispatch(new events._EventModifyMedicinePharmacy(formItem, pharmacy));
  }
  requestModifyMedicineSelfProvidedStatus(
    formItem: PrescriptionFormItem,
    status: DispensingFormItemsSourceItemType,
  ): void {
    void this.dispatch(new events._EventModifyMedicineSelfProvidedStatus(formItem, status));
  }
  /** Asks for the type of the prescription: 普通, 儿科, 麻醉 ... */
  requestSelectPrescriptionType(): void {
    void this.dispatch(new events._EventModifyPrescriptionType());
  }
}
