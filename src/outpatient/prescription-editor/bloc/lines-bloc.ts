import type { GoodsInfo } from "@/data/goods/goods-info";
import type { PrescriptionFormItem } from "../../data/prescription-forms";
import * as events from "./editor-events";
import { HerbalBloc } from "./herbal-bloc";

/** Which medicines are on the prescription, and which of them belong together. */
export abstract class LinesBloc extends HerbalBloc {
  /** `group`: the infusion's number. */
  requestAddMedicinePrescription(goodsInfo: GoodsInfo, group?: number): void {
    void this.dispatch(new events._EventAddMedicinePrescription(goodsInfo, group));
  }
  requestDeleteMedicine(formItem: PrescriptionFormItem): void {
    void this.dispatch(new events._EventDeleteMedicine(formItem));
  }
  /** Adds an infusion. */
  requestAddMedicineGroup(): void {
    void this.dispatch(new events._EventAddMedicineGroup());
  }
  requestDeleteGroup(groupId: number): void {
    void this.dispatch(new events._EventDeleteGroup(groupId));
  }
  /** `status`: western lines can be put into groups. */
  requestModifyEditGroupState(status: boolean): void {
    void this.dispatch(new events._EventModifyEditGroupState(status));
  }
  /** Asks to which group a western line belongs. */
  requestUpdateWesternMedicineGroupIndex(formItem: PrescriptionFormItem): void {
    void this.dispatch(new events._EventUpdateWesternMedicineGroupIndex(formItem));
  }
  /** Takes all western lines out of their groups. */
  requestDeleteWesternMedicineGroupIndex(): void {
    void this.dispatch(new events._EventDeleteWesternMedicineGroupIndex());
  }
}
