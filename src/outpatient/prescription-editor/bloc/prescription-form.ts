/*
 * Prepares the edited prescription for storage by working on copies, so the form in the editor
 * keeps its group numbers and goods ids while the copy is stripped. The same two flags pick the
 * list name and the template kind; the herbal flag is tested first, and western is what remains
 * when neither is set.
 */
import { maxGroupId } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { PrescriptionWesternForm } from "@/outpatient/data/prescription/prescription-forms";
import { PrescriptionTemplateInfo } from "@/outpatient/data/prescription/prescription-templates";
import { forgetPatient } from "../../orders/copied-forms";
import { linesOfForm } from "../../utils/sheet-forms";
import type { State } from "./editor-state";

// Converts a prescription for its place in a sheet or template.

type PrescriptionKind = Pick<State, "isChinesePrescription" | "isInfusionPrescription">;

export function formListOf(state: PrescriptionKind) {
  if (state.isChinesePrescription) return "prescriptionChineseForms";
  return state.isInfusionPrescription ? "prescriptionInfusionForms" : "prescriptionWesternForms";
}

/** The prescription as it goes onto the sheet. */
export function writtenForm({ isChinesePrescription }: PrescriptionKind, form: PrescriptionWesternForm) {
  const written = JsonMapper.copy(form);
  for (const line of linesOfForm(written)) {
    // maxGroupId marks a line outside any group and isn't written: group 2 stays 2, an ungrouped
    // line ends up with undefined.
    if (line.groupId === maxGroupId) line.groupId = undefined;
    // a medicine that the clinic doesn't have is ordered by its name
    if (!line.productInfo) line.goodsId = undefined;
  }
  // Fills in a missing or empty specification only; one that is already set stays.
  if (isChinesePrescription) written.specification ||= "中药饮片";
  return written;
}

export function templateKindOf(state: PrescriptionKind) {
  if (state.isChinesePrescription) return "chinese";
  return state.isInfusionPrescription ? "infusion" : "western";
}

export function templateWith(state: PrescriptionKind, form: PrescriptionWesternForm): PrescriptionTemplateInfo {
  const copy = JsonMapper.copy(form);
  forgetPatient(copy);
  // The list name serves as the key, so an infusion gives a template whose
  // prescriptionInfusionForms holds just this copy.
  return Object.assign(new PrescriptionTemplateInfo(), { [formListOf(state)]: [copy] });
}
