/*
 * Turns edits of how western medicines and infusions are taken into changes of the prescription's
 * lines. The request methods lead to events, whose handlers pass the affected lines to the
 * inherited `edit`; it compares the lines before and after, and asks for new prices if their order
 * differs. Changes of dose, frequency or days go through `editCourse`, which also computes the
 * amount. The two panel handlers wait for the user's answer and then apply it along the same paths
 * as direct edits. What an infusion's lines share is kept per group in `infusionFormUsageGroup`
 * and copied from there to the lines.
 */
import { typedNumber } from "@/base-ui/text-input/typed-number";
import { actionEvent } from "@/bloc/bloc";
import { maxGroupId } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { MedicineAddPageUtils, MedicineUsage } from "@/outpatient/data/medicine/medicine-usage-params";
import type { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { OutpatientConst } from "../../data/outpatient-constants";
import { editorPages as pages } from "../../medicine-add-page/editor/editor-pages";
import { freqNamed } from "../../medicine-add-page/editor/usage-rules";
import { fillPrescriptionFromItem } from "../../utils/line-conversion";
import { groupOf } from "../../utils/line-groups";
import * as events from "./editor-events";
import { cataloguePrice, dispense, doseUnitOf } from "./editor-lines";
import { PrescriptionPharmacyBloc } from "./prescription-pharmacy-bloc";

/** The part of the editor for how western medicines and infusions are taken. */
export abstract class PrescriptionUsageBloc extends PrescriptionPharmacyBloc {
  // ------------------------------------------------------------ a line; texts as the keyboards give them

  /** Usage and frequency apply to all lines of a numbered group. */
  requestUpdateWesternMedicineUsage(formItem: PrescriptionFormItem, usage: string): void {
    void this.dispatch(new events._EventUpdateWesternMedicineUsage(formItem, usage));
  }
  /**
   * The text is looked up among the known frequencies; one that isn't found clears the frequency.
   */
  requestUpdateWesternMedicineFreq(formItem: PrescriptionFormItem, freq: string): void {
    void this.dispatch(new events._EventUpdateWesternMedicineFreq(formItem, freq));
  }
  /**
   * Affects this line alone, even inside a group. A text that isn't a number clears the dose.
   */
  requestUpdateWesternDosageCount(formItem: PrescriptionFormItem, dosage: string): void {
    void this.dispatch(new events._EventUpdateWesternDosageCount(formItem, dosage));
  }
  requestUpdateDosageUnit(formItem: PrescriptionFormItem, unit: string): void {
    void this.dispatch(new events._EventUpdateDosageUnit(formItem, unit));
  }
  /**
   * An empty text or 0 clears the days.
   */
  requestUpdateWesternMedicineDays(formItem: PrescriptionFormItem, days: string): void {
    void this.dispatch(new events._EventUpdateWesternMedicineDays(formItem, days));
  }
  /**
   * Sets the amount by hand. It lasts until a later change of the course computes the amount
   * again.
   */
  requestUpdateWesternAmountUnitCount(formItem: PrescriptionFormItem, unitCount: string): void {
    void this.dispatch(new events._EventUpdateWesternAmountUnitCount(formItem, unitCount));
  }
  requestUpdateWesternAmountUnit(formItem: PrescriptionFormItem, unit: string): void {
    void this.dispatch(new events._EventUpdateWesternAmountUnit(formItem, unit));
  }
  requestUpdateWesternRemark(formItem: PrescriptionFormItem, remark: string): void {
    void this.dispatch(new events._EventUpdateWesternRemark(formItem, remark));
  }
  /** Clears the remark; for a herb, how it is decocted. */
  requestDeleteWesternRemark(formItem: PrescriptionFormItem): void {
    void this.dispatch(new events._EventDeleteWesternRemark(formItem));
  }
  /** `ast` is the value of a `MedicineUsageAst`; undefined if no skin test is needed. */
  requestUpdateWesternMedicineAst(formItem: PrescriptionFormItem, ast: number | undefined): void {
    void this.dispatch(new events._EventUpdateWesternMedicineAst(formItem, ast));
  }

  /** Opens a panel that guides through the whole usage of a line. */
  requestModifyEditMedicineUsage(formItem: PrescriptionFormItem): void {
    void this.dispatch(new events._EventModifyEditMedicineUsage(formItem));
  }

  // ------------------------------------------------------------ an infusion

  /** Opens a panel that guides through what the lines of an infusion have in common. */
  requestModifyInfusionGroupUsage(groupId: number): void {
    void this.dispatch(new events._EventModifyInfusionGroupUsage(groupId));
  }
  /**
   * `change` is merged into the group's usage, so fields left out of it keep their values.
   */
  requestUpdateInfusionPrescriptionUsage(groupId: number, change: events.InfusionChange): void {
    void this.dispatch(new events._EventUpdateInfusionPrescriptionUsage(groupId, change));
  }
  /** 0 removes the speed. */
  requestUpdateInfusionPrescriptionIvgtt(groupId: number, ivgtt: number): void {
    // Takes the general path, whose handler copies the speed to the lines without computing
    // amounts again.
    this.requestUpdateInfusionPrescriptionUsage(groupId, { ivgtt });
  }

  // ------------------------------------------------------------ handlers: a line

  /** Changes lines, and calculates the amounts needed for the whole course. */
  protected editCourse(items: readonly PrescriptionFormItem[], change: Partial<PrescriptionFormItem>): void {
    // Both steps belong in one callback, because `edit` compares the order before and after it:
    // the new amount must be in place by then, or a changed amount would not lead to new prices.
    this.edit(items, (item) => {
      // A field given as undefined is copied too, so `{ days: undefined }` clears the days, while
      // a missing field stays as it was.
      Object.assign(item, change);
      MedicineAddPageUtils.computeMedicineUnitCount(item);
    });
  }

  /** The lines of the same group, which are all taken in the same way. */
  private linesWith(item: PrescriptionFormItem): PrescriptionFormItem[] {
    const groupId = groupOf(item);
    // `maxGroupId` marks a line without a numbered group. It has to stand alone here, otherwise a
    // change to it would spread to the other ungrouped lines.
    return groupId === maxGroupId ? [item] : this.innerState.getPrescriptionItemListWithGroupId(groupId);
  }

  @actionEvent(events._EventUpdateWesternMedicineUsage)
  protected _mapEventUpdateWesternMedicineUsage(event: events._EventUpdateWesternMedicineUsage): void {
    this.changeUsage(event.formItem, event.value);
  }

  /** The amounts in a group are kept, because they hardly depend on how a medicine is given. */
  private changeUsage(item: PrescriptionFormItem, usage: string | undefined): void {
    const lines = this.linesWith(item);
    if (groupOf(item) === maxGroupId) this.editCourse(lines, { usage });
    else this.edit(lines, (line) => Object.assign(line, { usage }));
  }

  @actionEvent(events._EventUpdateWesternMedicineFreq)
  protected _mapEventUpdateWesternMedicineFreq(event: events._EventUpdateWesternMedicineFreq): void {
    this.editCourse(this.linesWith(event.formItem), { freq: freqNamed(event.value)?.en });
  }

  @actionEvent(events._EventUpdateWesternDosageCount)
  protected _mapEventUpdateWesternDosageCount({ formItem, value }: events._EventUpdateWesternDosageCount): void {
    const { dosageUnit, goodsInfo } = formItem;
    const isUnmeasured = dosageUnit === OutpatientConst.dosageUsageProperty;
    const dosage = doseText(value);
    // A number makes no sense beside "适量", so typing "2" there also switches to a unit of the
    // medicine. If the text is no number or the goods are unknown, the empty object leaves the
    // unit alone.
    const measure = dosage && isUnmeasured && goodsInfo ? { dosageUnit: doseUnitOf(goodsInfo, false) } : {};
    this.editCourse([formItem], { dosage, ...measure });
  }

  @actionEvent(events._EventUpdateDosageUnit)
  protected _mapEventUpdateDosageUnit({ formItem, value }: events._EventUpdateDosageUnit): void {
    // "适量" stands without a number
    const { dosage } = value === OutpatientConst.dosageUsageProperty ? {} : formItem;
    // With "适量" the dosage is passed as undefined, which clears it. For another unit the number
    // stays and is not converted: a dose of "2" remains "2" in the new unit.
    this.editCourse([formItem], { dosage, dosageUnit: value });
  }

  @actionEvent(events._EventUpdateWesternMedicineDays)
  protected _mapEventUpdateWesternMedicineDays({ formItem, value }: events._EventUpdateWesternMedicineDays): void {
    this.editCourse([formItem], { days: typedNumber(value) || undefined });
  }

  @actionEvent(events._EventUpdateWesternAmountUnitCount)
  protected _mapEventUpdateWesternAmountUnitCount(event: events._EventUpdateWesternAmountUnitCount): void {
    // Uses `edit` and not `editCourse`, which would replace the typed amount by the computed one.
    this.edit([event.formItem], (item) => Object.assign(item, { unitCount: typedNumber(event.value) }));
  }

  @actionEvent(events._EventUpdateWesternAmountUnit)
  protected _mapEventUpdateWesternAmountUnit({ formItem, value: unit }: events._EventUpdateWesternAmountUnit): void {
    this.edit([formItem], (item) => {
      const { goodsInfo } = item;
      const useDismounting = goodsInfo?.useDismounting(unit) ? 1 : 0;
      // The price belongs to the unit, so both change together. The count is left as it is.
      Object.assign(item, { unit, useDismounting, ...cataloguePrice(goodsInfo, unit) });
    });
  }

  @actionEvent(events._EventUpdateWesternRemark)
  protected _mapEventUpdateWesternRemark({ formItem, value }: events._EventUpdateWesternRemark): void {
    // a text that was erased again must not leave its first letter
    this.edit([formItem], (item) => Object.assign(item, { specialRequirement: value || undefined }));
  }

  @actionEvent(events._EventDeleteWesternRemark)
  protected _mapEventDeleteWesternRemark({ formItem }: events._EventDeleteWesternRemark): void {
    this.edit([formItem], (item) => {
      // Remembered before the remark is cleared, so that the decision below rests on the line as
      // it stood.
      const isBrought = item.isSelfProvided;
      item.specialRequirement = undefined;
      // the remark also said that the patient brings the medicine
      if (isBrought) dispense(item, item.goodsInfo && this.pharmacyFor(item.goodsInfo));
    });
  }

  @actionEvent(events._EventUpdateWesternMedicineAst)
  protected _mapEventUpdateWesternMedicineAst({ formItem, value }: events._EventUpdateWesternMedicineAst): void {
    this.edit([formItem], (item) => Object.assign(item, { ast: value }));
  }

  @actionEvent(events._EventModifyEditMedicineUsage)
  protected async _mapEventModifyEditMedicineUsage({ formItem }: events._EventModifyEditMedicineUsage): Promise<void> {
    const { goodsInfo: medicine } = formItem;
    if (!medicine) return;
    const medicineUsage = MedicineUsage.fromPrescriptionFormItem(formItem);
    const { showAstCheck } = this.options;
    const edited = await pages.itemUsage(this.innerState.medicineType, { medicine, medicineUsage, showAstCheck });
    if (!edited) return;
    // The answer is filled into a copy, so that `formItem` keeps its old values for the
    // comparisons below and changes reach it through the edit methods.
    const line = fillPrescriptionFromItem(JsonMapper.copy(formItem), medicine, edited);
    const { usage, freq, dosage, dosageUnit, days, ast, specialRequirement } = line;
    // a typed amount is kept unless the course changes
    const differs = (course: Partial<PrescriptionFormItem>) =>
      Object.entries(course).some(([field, value]) => value !== formItem[field as keyof PrescriptionFormItem]);
    // If the user typed an amount of 20 and changes just the remark in the panel, no comparison
    // finds a difference and 20 stays. Changing the days from 3 to 5 computes it again.
    if (differs({ dosage, dosageUnit, days })) this.editCourse([formItem], { dosage, dosageUnit, days });
    if (differs({ usage })) this.changeUsage(formItem, usage);
    // Comes after the dose and days are stored, so the amount is computed from the complete new
    // course. The other lines of the group get the frequency too.
    if (differs({ freq })) this.editCourse(this.linesWith(formItem), { freq });
    // Skin test and remark concern this line alone, so they are not spread over the group.
    this.edit([formItem], (item) => Object.assign(item, { ast, specialRequirement }));
  }

  // ------------------------------------------------------------ handlers: an infusion

  @actionEvent(events._EventModifyInfusionGroupUsage)
  protected async _mapEventModifyInfusionGroupUsage({ value }: events._EventModifyInfusionGroupUsage): Promise<void> {
    const usage = this.innerState.infusionFormUsageGroup.get(value);
    if (!usage) return;
    // Group ids start at 1 and the panel's index at 0, so group 1 is passed as 0. Lines without
    // goods drop out, and the panel gets a copy of the usage, so leaving it without an answer
    // changes nothing.
    const edited = await pages.infusionUsage({
      groupIndex: value - 1,
      selectGoodsInfo: this.innerState
        .getPrescriptionItemListWithGroupId(value)
        .flatMap(({ goodsInfo }) => goodsInfo ?? []),
      infusionPrescriptionUsage: JsonMapper.copy(usage),
    });
    if (edited) this.requestUpdateInfusionPrescriptionUsage(value, edited);
  }

  @actionEvent(events._EventUpdateInfusionPrescriptionUsage)
  protected _mapEventUpdateInfusionPrescriptionUsage(event: events._EventUpdateInfusionPrescriptionUsage): void {
    const usage = this.innerState.infusionFormUsageGroup.get(event.groupId);
    if (!usage) return;
    // A function, because it is read again after the change. Going from 3 to 5 days alters the
    // joined text; a new speed does not.
    const course = () => [usage.usage, usage.freq, usage.days].join();
    // Must be taken before the next line, which changes `usage` in place.
    const before = course();
    Object.assign(usage, event.change);
    // the change applies to all lines of the infusion
    this.edit(this.innerState.getPrescriptionItemListWithGroupId(event.groupId), (item) => {
      // Has to precede the computation of the amount, which needs the new frequency and days on
      // the line.
      usage.fillPrescriptionInfusionFormItem(item);
      // the speed doesn't change the amount
      if (course() !== before) MedicineAddPageUtils.computeMedicineUnitCount(item);
    });
  }
}

/** A typed dose as it stands on the prescription, where ".5" could be read as 5. */
const doseText = (typed: string): string | undefined =>
  typedNumber(typed) === undefined ? undefined : typed.replace(/^\./, "0.").replace(/\.$/, "");
