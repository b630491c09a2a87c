import type { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import type { PrescriptionFormItem } from "../../data/prescription-forms";
import * as events from "./editor-events";
import { SearchBloc } from "./search-bloc";

/** The herbs of a prescription, and how they are prepared and taken. */
export abstract class HerbalBloc extends SearchBloc {
  /** For one dose, as it was typed. */
  requestUpdateChineseMedicineAmount(formItem: PrescriptionFormItem, amount: string): void {
    void this.dispatch(new events._EventUpdateChineseMedicineAmount(formItem, amount));
  }
  /** Asks how the herb is decocted. */
  requestSelectChineseMedicineBoilMethod(formItem: PrescriptionFormItem): void {
    void this.dispatch(new events._EventSelectChineseMedicineBoilMethod(formItem));
  }

  /** Takes the place of the usage until now: what `usage` lacks is taken away. */
  requestSelectChinesePrescriptionUsage(usage: events.ChineseUsage): void {
    void this.dispatch(new events._EventSelectChinesePrescriptionUsage(usage));
  }
  requestUpdateChinesePrescriptionDosageAmount(doseCount: number): void {
    void this.dispatch(new events._EventUpdateChinesePrescriptionDosageAmount(doseCount));
  }
  /** Opens usage, doses and processing in a sheet, at one of its tabs (`MedicineChinesePanelType`). */
  requestAddChineseMedicineUsage(tabType?: number): void {
    void this.dispatch(new events._EventAddChineseMedicineUsage(tabType));
  }
  /** Asks how the herbs are processed. */
  requestModifyProcess(): void {
    void this.dispatch(new events._EventModifyProcess());
  }
  /** Makes the prescription one of pieces or of granules. */
  requestChineseMedicineSpecType(type: ChineseMedicineSpecType): void {
    void this.dispatch(new events._EventChineseMedicineSpecType(type));
  }
  /** Asks how granules are counted: as the herbs that they stand for, or as they are. */
  requestSelectChineseGranuleOptions(): void {
    void this.dispatch(new events._EventSelectChineseGranuleOptions());
  }
}
