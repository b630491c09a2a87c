import type { DispensingFormItemsSourceItemType } from "@/charge/data/charge-codes";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { MedicineAddGroup } from "../../data/medicine-usage-params";
import { EditorBloc } from "./editor-bloc";
import * as events from "./medicine-add-events";

/** Where the medicines come from, what they cost, and who may fetch them. */
export abstract class PharmacyBloc extends EditorBloc {
  /** Asks where the herbs are dispensed. */
  requestModifyPharmacyType(): void {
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
  requestModifyMedicinePharmacy(medicine: GoodsInfo, pharmacy: PharmacyListItem, group: MedicineAddGroup): void {
    void this.dispatch(new events._EventModifyMedicinePharmacy(group, medicine, pharmacy));
  }
  /** Back to the pharmacy that the clinic's rules say; the patient doesn't bring the medicine any more. */
  requestDeletePharmacyInfo(group: MedicineAddGroup, medicine: GoodsInfo): void {
    void this.dispatch(new events._EventDeletePharmacyInfo(group, medicine));
  }
  requestModifyMedicineSelfProvidedStatus(
    medicine: GoodsInfo,
    status: DispensingFormItemsSourceItemType,
    group: MedicineAddGroup,
  ): void {
    void this.dispatch(new events._EventModifyMedicineSelfProvidedStatus(group, medicine, status));
  }
  /** Asks for the type of the prescription: 普通, 儿科, 麻醉 ... */
  requestSelectPrescriptionType(): void {
    void this.dispatch(new events._EventModifyPrescriptionType());
  }

  /** 85 asks for 85 % of the price. */
  requestAdjustDiscount(group: MedicineAddGroup, medicine: GoodsInfo, discount: number): void {
    void this.dispatch(new events._EventAdjustDiscount(group, medicine, discount));
  }
  requestAdjustTotalPrice(group: MedicineAddGroup, medicine: GoodsInfo, totalPrice: number): void {
    void this.dispatch(new events._EventAdjustTotalPrice(group, medicine, totalPrice));
  }
  /** Shows the batches from which the medicines come. */
  requestCheckGoodsBatchInfo(): void {
    void this.dispatch(new events._EventCheckGoodsBatchInfo());
  }
}
