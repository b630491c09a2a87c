import type { GoodsInfo } from "@/data/goods/goods-info";
import type { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import type { MedicineAddGroup } from "../../data/medicine-usage-params";
import * as events from "./medicine-add-events";
import { PharmacyBloc } from "./pharmacy-bloc";

/** How the medicines are taken. */
export abstract class UsageBloc extends PharmacyBloc {
  // ------------------------------------------------------------ a line of a western prescription or an infusion

  /** Texts as the keyboards give them. In a numbered group they hold for all lines. */
  requestUpdateWesternMedicineUsage(group: MedicineAddGroup, medicine: GoodsInfo, usage: string): void {
    void this.dispatch(new events._EventUpdateWesternMedicineUsage(group, medicine, usage));
  }
  requestUpdateWesternMedicineFreq(group: MedicineAddGroup, medicine: GoodsInfo, freq: string): void {
    void this.dispatch(new events._EventUpdateWesternMedicineFreq(group, medicine, freq));
  }
  requestUpdateWesternDosageCount(group: MedicineAddGroup, medicine: GoodsInfo, dosageCount: number): void {
    void this.dispatch(new events._EventUpdateWesternDosageCount(group, medicine, dosageCount));
  }
  requestUpdateDosageUnit(group: MedicineAddGroup, medicine: GoodsInfo, unit: string): void {
    void this.dispatch(new events._EventUpdateDosageUnit(group, medicine, unit));
  }
  requestUpdateWesternMedicineDays(group: MedicineAddGroup, medicine: GoodsInfo, days: number): void {
    void this.dispatch(new events._EventUpdateWesternMedicineDays(group, medicine, days));
  }
  /** The empty text takes the amount away. */
  requestUpdateWesternAmountUnitCount(group: MedicineAddGroup, medicine: GoodsInfo, unitCount: number | ""): void {
    void this.dispatch(new events._EventUpdateWesternAmountUnitCount(group, medicine, unitCount));
  }
  requestUpdateWesternAmountUnit(group: MedicineAddGroup, medicine: GoodsInfo, unit: string): void {
    void this.dispatch(new events._EventUpdateWesternAmountUnit(group, medicine, unit));
  }
  requestUpdateWesternRemark(group: MedicineAddGroup, medicine: GoodsInfo, remark: string): void {
    void this.dispatch(new events._EventUpdateWesternRemark(group, medicine, remark));
  }
  requestDeleteWesternRemark(group: MedicineAddGroup, medicine: GoodsInfo): void {
    void this.dispatch(new events._EventDeleteWesternRemark(group, medicine));
  }
  /** `ast`: the value of a `MedicineUsageAst`; nothing when the medicine isn't tried on the skin. */
  requestUpdateWesternMedicineAst(group: MedicineAddGroup, medicine: GoodsInfo, ast: number | undefined): void {
    void this.dispatch(new events._EventUpdateWesternMedicineAst(group, medicine, ast));
  }
  /** Opens all fields of the line in a dialog. */
  requestModifyEditMedicineUsage(group: MedicineAddGroup, medicine: GoodsInfo): void {
    void this.dispatch(new events._EventModifyEditMedicineUsage(group, medicine));
  }

  // ------------------------------------------------------------ an infusion

  requestSelectInfusionPrescriptionUsage(group: MedicineAddGroup, usage: string): void {
    void this.dispatch(new events._EventSelectInfusionPrescriptionUsage(group, usage));
  }
  requestSelectInfusionPrescriptionFreq(group: MedicineAddGroup, freq: string): void {
    void this.dispatch(new events._EventSelectInfusionPrescriptionFreq(group, freq));
  }
  requestUpdateInfusionPrescriptionDays(group: MedicineAddGroup, days: number): void {
    void this.dispatch(new events._EventUpdateInfusionPrescriptionDays(group, days));
  }
  requestUpdateInfusionPrescriptionIvgtt(group: MedicineAddGroup, ivgtt: number): void {
    void this.dispatch(new events._EventUpdateInfusionPrescriptionIvgtt(group, ivgtt));
  }
  /** Opens all fields of the infusion in a dialog. */
  requestModifyInfusionGroupUsage(group: MedicineAddGroup): void {
    void this.dispatch(new events._EventModifyInfusionGroupUsage(group));
  }

  // ------------------------------------------------------------ a herb

  /** The empty text takes the amount away. */
  requestUpdateChineseMedicineAmount(medicine: GoodsInfo, unitCount: number | ""): void {
    void this.dispatch(new events._EventUpdateChineseMedicineAmount(this.herbs, medicine, unitCount));
  }
  /** Asks how the herb is decocted. */
  requestSelectChineseMedicineBoilMethod(medicine: GoodsInfo): void {
    void this.dispatch(new events._EventSelectChineseMedicineBoilMethod(this.herbs, medicine));
  }
  requestDeleteChineseMedicineBoilMethod(medicine: GoodsInfo): void {
    void this.dispatch(new events._EventDeleteChineseMedicineBoilMethod(this.herbs, medicine));
  }

  protected get herbs(): MedicineAddGroup {
    return this.innerState.groups[0]!;
  }

  // ------------------------------------------------------------ the herbal prescription

  /** Texts as the lists have them; the empty text for none. */
  requestSelectChinesePrescriptionUsage(usage: string): void {
    void this.dispatch(new events._EventSelectChinesePrescriptionUsage(usage));
  }
  requestSelectChinesePrescriptionDailyDosage(dailyDosage: string): void {
    void this.dispatch(new events._EventSelectChinesePrescriptionDailyDosage(dailyDosage));
  }
  requestSelectChinesePrescriptionFreq(freq: string): void {
    void this.dispatch(new events._EventSelectChinesePrescriptionFreq(freq));
  }
  requestSelectChinesePrescriptionUsageLevel(usageLevel: string): void {
    void this.dispatch(new events._EventSelectChinesePrescriptionUsageLevel(usageLevel));
  }
  requestSelectChinesePrescriptionUsageUsageDays(usageDays: string): void {
    void this.dispatch(new events._EventSelectChinesePrescriptionUsageUsageDays(usageDays));
  }
  requestUpdateChinesePrescriptionRequirement(requirement: string): void {
    void this.dispatch(new events._EventUpdateChinesePrescriptionRequirement(requirement));
  }
  /** The number of doses. */
  requestUpdateChinesePrescriptionDosageAmount(dosageCount: number): void {
    void this.dispatch(new events._EventUpdateChinesePrescriptionDosageAmount(dosageCount));
  }
  /** Opens all of these fields in a dialog, at one of its tabs. */
  requestAddChineseMedicineUsage(tabType?: number): void {
    void this.dispatch(new events._EventAddChineseMedicineUsage(tabType));
  }
  /** Makes the prescription one of pieces or of granules. */
  requestChineseMedicineSpecType(type: ChineseMedicineSpecType): void {
    void this.dispatch(new events._EventChineseMedicineSpecType(type));
  }
  /** Asks how the herbs are processed. */
  requestModifyProcess(): void {
    void this.dispatch(new events._EventModifyProcess());
  }
}
