import type { PrescriptionFormItem } from "../../data/prescription-forms";
import * as events from "./editor-events";
import { PharmacyBloc } from "./pharmacy-bloc";

/** How western medicines and infusions are taken. */
export abstract class UsageBloc extends PharmacyBloc {
  // ------------------------------------------------------------ a line; texts as the keyboards give them

  /** Holds for all lines of a numbered group, as does the frequency. */
  requestUpdateWesternMedicineUsage(formItem: PrescriptionFormItem, usage: string): void {
    void this.dispatch(new events._EventUpdateWesternMedicineUsage(formItem, usage));
  }
  requestUpdateWesternMedicineFreq(formItem: PrescriptionFormItem, freq: string): void {
    void this.dispatch(new events._EventUpdateWesternMedicineFreq(formItem, freq));
  }
  requestUpdateWesternDosageCount(formItem: PrescriptionFormItem, dosage: string): void {
    void this.dispatch(new events._EventUpdateWesternDosageCount(formItem, dosage));
  }
  requestUpdateDosageUnit(formItem: PrescriptionFormItem, unit: string): void {
    void this.dispatch(new events._EventUpdateDosageUnit(formItem, unit));
  }
  requestUpdateWesternMedicineDays(formItem: PrescriptionFormItem, days: string): void {
    void this.dispatch(new events._EventUpdateWesternMedicineDays(formItem, days));
  }
  requestUpdateWesternAmountUnitCount(formItem: PrescriptionFormItem, unitCount: string): void {
    void this.dispatch(new events._EventUpdateWesternAmountUnitCount(formItem, unitCount));
  }
  requestUpdateWesternAmountUnit(formItem: PrescriptionFormItem, unit: string): void {
    void this.dispatch(new events._EventUpdateWesternAmountUnit(formItem, unit));
  }
  requestUpdateWesternRemark(formItem: PrescriptionFormItem, remark: string): void {
    void this.dispatch(new events._EventUpdateWesternRemark(formItem, remark));
  }
  /** Of a herb: how it is decocted. */
  requestDeleteWesternRemark(formItem: PrescriptionFormItem): void {
    void this.dispatch(new events._EventDeleteWesternRemark(formItem));
  }
  /** `ast`: the value of a `MedicineUsageAst`; nothing when the medicine isn't tried on the skin. */
  requestUpdateWesternMedicineAst(formItem: PrescriptionFormItem, ast: number | undefined): void {
    void this.dispatch(new events._EventUpdateWesternMedicineAst(formItem, ast));
  }

  // ------------------------------------------------------------ an infusion

  requestUpdateInfusionPrescriptionUsage(groupId: number, change: events.InfusionChange): void {
    void this.dispatch(new events._EventUpdateInfusionPrescriptionUsage(groupId, change));
  }
  requestUpdateInfusionPrescriptionIvgtt(groupId: number, ivgtt: number): void {
    this.requestUpdateInfusionPrescriptionUsage(groupId, { ivgtt });
  }
}
