/*
 * Writes how western medicines and infusions are taken into the open prescription, and leaves it
 * to that prescription to find out what must be calculated again. Values that bear on the course
 * go through `editCourse`, which also computes the amount, while the rest go through `edit`, which
 * asks for new prices if the order of a line differs afterwards. Usage and frequency spread over
 * the group of a line; dose, days, amount and remark stay with the line itself. For an infusion,
 * the usage kept in the state per group is changed first and then copied into the lines.
 */
import { typedNumber } from "@/base-ui/text-input/typed-number";
import { actionEvent } from "@/bloc/bloc";
import { maxGroupId } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { MedicineAddPageUtils } from "@/outpatient/data/medicine/medicine-add-page-utils";
import { MedicineUsage } from "@/outpatient/data/medicine/medicine-usage";
import type { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { OutpatientConst } from "../../data/outpatient-constants";
import { fillPrescriptionFromItem } from "../../utils/line-conversion";
import { groupOf } from "../../utils/line-groups";
import { pharmacyFor } from "./dispensing";
import * as events from "./editor-events";
import { cataloguePrice, dispense, doseUnitOf } from "./editor-lines";
import { editorPages as pages } from "./editor-pages";
import type { OpenPrescription } from "./open-prescription";
import { freqNamed, givenBy } from "./usage-rules";

/** How western medicines and infusions are taken. */
export class MedicineUsages {
  constructor(private readonly prescription: OpenPrescription) {}

  /** The lines of the same group, which are all taken in the same way. */
  private linesWith(item: PrescriptionFormItem): PrescriptionFormItem[] {
    // Lines under `maxGroupId` don't belong together, so such a line is changed alone and its
    // neighbours under the same number stay as they are.
    const groupId = groupOf(item);
    return groupId === maxGroupId ? [item] : this.prescription.state.getPrescriptionItemListWithGroupId(groupId);
  }

  @actionEvent(events._EventUpdateWesternMedicineUsage)
  takeUsage({ formItem, value }: events._EventUpdateWesternMedicineUsage): void {
    this.changeUsage(formItem, value);
  }

  /** The amounts in a group are kept, because they hardly depend on how a medicine is given. */
  private changeUsage(item: PrescriptionFormItem, usage: string | undefined): void {
    const lines = this.linesWith(item);
    // A line on its own gets its amount computed again. In a real group `edit` assigns nothing but
    // the usage, so typed amounts survive.
    if (groupOf(item) === maxGroupId) this.prescription.editCourse(lines, { usage });
    else this.prescription.edit(lines, (line) => Object.assign(line, { usage }));
  }

  @actionEvent(events._EventUpdateWesternMedicineFreq)
  changeFrequency({ formItem, value }: events._EventUpdateWesternMedicineFreq): void {
    // A name that `freqNamed` doesn't know gives undefined and clears the frequency. Unlike a new
    // usage, a new frequency recalculates the amounts of a whole group.
    this.prescription.editCourse(this.linesWith(formItem), { freq: freqNamed(value)?.en });
  }

  @actionEvent(events._EventUpdateWesternDosageCount)
  changeDose({ formItem, value }: events._EventUpdateWesternDosageCount): void {
    const { dosageUnit, goodsInfo } = formItem;
    const isUnmeasured = dosageUnit === OutpatientConst.dosageUsageProperty;
    // Undefined if no number can be read, which clears the dose. Otherwise the text is kept and
    // not the number: ".5" becomes "0.5", and a trailing point is dropped.
    const dosage = doseText(value);
    // A number can't stand beside "适量", so the dose unit of the goods replaces it. An erased dose,
    // or a line without goods, keeps its unit.
    const measure = dosage && isUnmeasured && goodsInfo ? { dosageUnit: doseUnitOf(goodsInfo, false) } : {};
    this.prescription.editCourse([formItem], { dosage, ...measure });
  }

  @actionEvent(events._EventUpdateDosageUnit)
  changeDoseUnit({ formItem, value }: events._EventUpdateDosageUnit): void {
    // "适量" stands without a number
    const { dosage } = value === OutpatientConst.dosageUsageProperty ? {} : formItem;
    // `Object.assign` also copies undefined, so a switch to "适量" removes the former number. With
    // another unit the line gets its own dose back unchanged.
    this.prescription.editCourse([formItem], { dosage, dosageUnit: value });
  }

  @actionEvent(events._EventUpdateWesternMedicineDays)
  changeDays({ formItem, value }: events._EventUpdateWesternMedicineDays): void {
    // Zero days count as not stated, just like an erased field.
    this.prescription.editCourse([formItem], { days: typedNumber(value) || undefined });
  }

  @actionEvent(events._EventUpdateWesternAmountUnitCount)
  changeAmount({ formItem, value }: events._EventUpdateWesternAmountUnitCount): void {
    // This must not be `editCourse`, which would at once replace the typed amount by a computed
    // one. A typed 0 stays 0 here.
    this.prescription.edit([formItem], (item) => Object.assign(item, { unitCount: typedNumber(value) }));
  }

  @actionEvent(events._EventUpdateWesternAmountUnit)
  changeAmountUnit({ formItem, value: unit }: events._EventUpdateWesternAmountUnit): void {
    this.prescription.edit([formItem], (item) => {
      const { goodsInfo } = item;
      const useDismounting = goodsInfo?.useDismounting(unit) ? 1 : 0;
      // Unit, dismounting flag and price change in one step, because the catalogue price is looked
      // up for the unit. Without goods the flag is 0.
      Object.assign(item, { unit, useDismounting, ...cataloguePrice(goodsInfo, unit) });
    });
  }

  @actionEvent(events._EventUpdateWesternRemark)
  changeRemark({ formItem, value }: events._EventUpdateWesternRemark): void {
    // a text that was erased again must not leave its first letter
    this.prescription.edit([formItem], (item) => Object.assign(item, { specialRequirement: value || undefined }));
  }

  @actionEvent(events._EventDeleteWesternRemark)
  deleteRemark({ formItem }: events._EventDeleteWesternRemark): void {
    const { prescription } = this;
    prescription.edit([formItem], (item) => {
      // Noted before the line is changed. A line without goods is dispensed with no pharmacy.
      const isBrought = item.isSelfProvided;
      item.specialRequirement = undefined;
      // the remark also said that the patient brings the medicine
      if (isBrought) dispense(item, item.goodsInfo && pharmacyFor(prescription, item.goodsInfo));
    });
  }

  @actionEvent(events._EventUpdateWesternMedicineAst)
  changeSkinTest({ formItem, value }: events._EventUpdateWesternMedicineAst): void {
    this.prescription.edit([formItem], (item) => Object.assign(item, { ast: value }));
  }

  @actionEvent(events._EventModifyEditMedicineUsage)
  async editAll({ formItem }: events._EventModifyEditMedicineUsage): Promise<void> {
    const { prescription } = this;
    const { goodsInfo: medicine } = formItem;
    if (!medicine) return;
    const medicineUsage = MedicineUsage.fromPrescriptionFormItem(formItem);
    const { showAstCheck } = prescription.options;
    const edited = await pages.itemUsage(prescription.state.medicineType, { medicine, medicineUsage, showAstCheck });
    if (!edited) return;
    // The answer is filled into a copy, so `formItem` keeps its former values for the comparisons
    // below.
    const line = fillPrescriptionFromItem(JsonMapper.copy(formItem), medicine, edited);
    const { usage, freq, dosage, dosageUnit, days, ast, specialRequirement } = line;
    // a typed amount is kept unless the course changes
    const differs = (course: Partial<PrescriptionFormItem>) =>
      Object.entries(course).some(([field, value]) => value !== formItem[field as keyof PrescriptionFormItem]);
    // If just the days go from 3 to 5, this step alone runs and the rest of the group isn't
    // touched. A new usage or frequency does reach the group, in the two steps after it.
    if (differs({ dosage, dosageUnit, days })) prescription.editCourse([formItem], { dosage, dosageUnit, days });
    if (differs({ usage })) this.changeUsage(formItem, usage);
    if (differs({ freq })) prescription.editCourse(this.linesWith(formItem), { freq });
    // Runs even if nothing differs, so an answered dialog counts as a change of the prescription.
    prescription.edit([formItem], (item) => Object.assign(item, { ast, specialRequirement }));
  }

  // ------------------------------------------------------------ an infusion

  @actionEvent(events._EventModifyInfusionGroupUsage)
  async editInfusion({ value }: events._EventModifyInfusionGroupUsage): Promise<void> {
    const { state } = this.prescription;
    const usage = state.infusionFormUsageGroup.get(value);
    if (!usage) return;
    // Groups count from 1 and the dialog from 0, so group 2 is passed as index 1. Lines without
    // goods are left out, and the dialog works on a copy of the usage.
    const edited = await pages.infusionUsage({
      groupIndex: value - 1,
      selectGoodsInfo: state.getPrescriptionItemListWithGroupId(value).flatMap(({ goodsInfo }) => goodsInfo ?? []),
      infusionPrescriptionUsage: JsonMapper.copy(usage),
    });
    // The answer returns as an event, so `changeInfusion` remains the one place that writes it.
    if (edited) this.prescription.request(new events._EventUpdateInfusionPrescriptionUsage(value, edited));
  }

  @actionEvent(events._EventUpdateInfusionPrescriptionUsage)
  changeInfusion({ groupId, change }: events._EventUpdateInfusionPrescriptionUsage): void {
    const { state } = this.prescription;
    const usage = state.infusionFormUsageGroup.get(groupId);
    if (!usage) return;
    // A function, because `usage` is changed in place: it is called before the change and again
    // for the lines after it.
    const course = () => [usage.usage, usage.freq, usage.days].join();
    const before = course();
    // `in` also notices a usage that is set to undefined. `givenBy` still sees the former usage,
    // and `change` comes last, so its own fields win over those derived from the new usage.
    // Without a usage the argument is false, which `Object.assign` ignores.
    Object.assign(usage, "usage" in change && givenBy(change.usage, usage), change);
    // the change applies to all lines of the infusion
    this.prescription.edit(state.getPrescriptionItemListWithGroupId(groupId), (item) => {
      // The line must have the new course before its amount is computed from it.
      usage.fillPrescriptionInfusionFormItem(item);
      // the speed doesn't change the amount
      if (course() !== before) MedicineAddPageUtils.computeMedicineUnitCount(item);
    });
  }
}

/** A typed dose as it stands on the prescription, where ".5" could be read as 5. */
const doseText = (typed: string): string | undefined =>
  typedNumber(typed) === undefined ? undefined : typed.replace(/^\./, "0.").replace(/\.$/, "");
