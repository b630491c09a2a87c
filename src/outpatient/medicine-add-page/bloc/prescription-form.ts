/*
 * Carries the editor's state out to a result, a form, a sheet to be priced and a template, and
 * brings prices back in. toResult drops the groups without medicines, and toForm builds the form
 * from what is left. formListOf picks the list under which sheetWith and templateWith file that
 * form. takePrices goes the other way and writes into the usages that the state holds, so its
 * caller has to publish the change.
 */
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { MedicineUsageInput } from "../../data/medicine-usage-params";
import type { PrescriptionWesternForm } from "../../data/prescription-forms";
import { PrescriptionTemplateInfo } from "../../data/prescription-templates";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { formsOf, linesOfForm } from "../../utils/sheet-forms";
import type { State } from "./medicine-add-state";

// The prescription in the forms in which others know it.

/** What the editor hands back. */
export function toResult(state: State): MedicineUsageInput {
  const { groups, process, psychotropicNarcoticType, selectPharmacyInfo, patient, psychotropicNarcoticEmployee } =
    state;
  // The array is new but the groups in it are the state's own, so a change to one of them shows in
  // both.
  return Object.assign(new MedicineUsageInput(), {
    medicines: groups.filter(({ selectedMedicines }) => selectedMedicines.length > 0),
    pharmacyInfo: selectPharmacyInfo,
    ...{ process, psychotropicNarcoticType, patient, psychotropicNarcoticEmployee },
  });
}

/** Nothing while the prescription is empty. */
export function toForm(state: State): PrescriptionWesternForm | undefined {
  const result = toResult(state);
  return state.isChinesePrescription
    ? OutpatientUtils.createPrescriptionChineseForm(result)
    : OutpatientUtils.createPrescriptionWesternForm(result);
}

type PrescriptionKind = Pick<State, "isChinesePrescription" | "isInfusionPrescription">;

/**
 * The Chinese flag is asked first and wins if both are set; with neither set the prescription
 * counts as western. The answer is used as a property name on sheets and templates.
 */
export function formListOf(state: PrescriptionKind) {
  if (state.isChinesePrescription) return "prescriptionChineseForms";
  return state.isInfusionPrescription ? "prescriptionInfusionForms" : "prescriptionWesternForms";
}

export function templateKindOf(state: PrescriptionKind) {
  if (state.isChinesePrescription) return "chinese";
  return state.isInfusionPrescription ? "infusion" : "western";
}

/** A sheet with this prescription alone, which the service can price. */
export function sheetWith(state: State, form: PrescriptionWesternForm, departmentId?: string): OutpatientInvoiceDetail {
  return Object.assign(new OutpatientInvoiceDetail(), {
    ...{ departmentId, patient: state.patient },
    [formListOf(state)]: [form],
  });
}

export function templateWith(state: PrescriptionKind, form: PrescriptionWesternForm): PrescriptionTemplateInfo {
  return Object.assign(new PrescriptionTemplateInfo(), { [formListOf(state)]: [form] });
}

/** Takes over what the service has worked out. */
export function takePrices(state: State, sheet: OutpatientInvoiceDetail): void {
  // Lines are matched by keyId, not by position, so the sheet may list them in another order. Of
  // two lines with one keyId the later counts.
  const lines = new Map(
    formsOf(sheet)
      .flatMap(linesOfForm)
      .map((line) => [line.keyId, line]),
  );
  for (const { selectedMedicines, inputUsages } of state.groups) {
    for (const goods of selectedMedicines) {
      const line = lines.get(goods.keyId);
      const usage = inputUsages.get(goods);
      // Goods without a line in the sheet keep the total they had.
      if (line && usage) usage.totalPrice = line.totalPrice;
    }
  }
  const { vendor } = state.groups[0] ?? {};
  // A sheet without a Chinese form sets the fee to undefined, so no earlier one lingers.
  if (vendor) vendor.processPrice = sheet.prescriptionChineseForms?.[0]?.processPrice;
}
