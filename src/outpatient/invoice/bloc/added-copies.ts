/*
 * Puts the orders of a template or an earlier visit on the open sheet. Herbal forms are first
 * moved out of pharmacies that aren't open, then `copiedForms` makes the copy, which is completed
 * and rid of refused antibiotics before it touches the sheet. The sheet is changed in one step
 * after that awaited work, so a failure up to there leaves its orders as they were. Forms with
 * `isAirPharmacy` get their vendor last, when the lines are already shown.
 */
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { PharmacyQuery } from "@/outpatient/data/medicine/default-pharmacy";
import {
  type PrescriptionChineseForm,
  PrescriptionProductForm,
} from "@/outpatient/data/prescription/prescription-forms";
import type { PrescriptionTemplateInfo } from "@/outpatient/data/prescription/prescription-templates";
import { OutpatientContentRefKey } from "../../data/outpatient-constants";
import { chooseVendor } from "../../orders/air-pharmacy-vendor";
import { completeUsage, copiedForms, forgetPatient } from "../../orders/copied-forms";
import { addForms, changeOrders, keepLines } from "../../orders/sheet-orders";
import { refusesAntibiotic } from "../../prescription-editor/bloc/antibiotic-rights";
import { dispenseInClinic } from "../../prescription-editor/pharmacy/herbal-pharmacy";
import { formsOf, linesOfForm } from "../../utils/sheet-forms";
import type { State } from "./invoice-state";
import type { OpenVisit } from "./open-visit";

/** Adds the forms of a template, or of an earlier visit. */
export async function addCopies(
  visit: OpenVisit,
  source: Parameters<typeof copiedForms>[0],
  isTemplate: boolean,
): Promise<void> {
  const { state } = visit;
  const prescriptionChineseForms = (source.prescriptionChineseForms ?? []).map((form) => inOpenPharmacy(state, form));
  const forms = { ...source, prescriptionChineseForms };
  const pharmacyOf = isTemplate ? (query: PharmacyQuery) => pharmacyOfTemplate(state, query) : undefined;
  try {
    const copy = await visit.slowStep.run("正在加载", () => copiedForms(forms, visit.sheet.departmentId, pharmacyOf));
    // Without a copy the sheet stays as it is, and no message is shown.
    if (!copy) return;
    // A template serves many patients, so what its forms hold of a patient is dropped; forms of an
    // earlier visit skip this step.
    if (isTemplate) formsOf(copy).forEach(forgetPatient);
    copy.prescriptionChineseForms?.forEach(completeUsage);
    const allowed = await visit.allowedAntibiotics();
    // A line without `goodsInfo` stays, because there is nothing by which it could be refused.
    keepLines(copy, ({ goodsInfo }) => !goodsInfo || !refusesAntibiotic(goodsInfo, allowed));
    changeOrders(visit.sheet, () => addForms(visit.sheet, copy, isTemplate));
    visit.ordersChanged();
    showAdded(visit, copy);
    const orders = (copy.prescriptionChineseForms ?? []).filter(({ isAirPharmacy }) => isAirPharmacy);
    if (orders.length === 0) return;
    // The vendors come after the first `ordersChanged`, so the orders are announced once more when
    // they have been chosen.
    await Promise.all(orders.map(chooseVendor));
    visit.ordersChanged();
  } catch (error) {
    await showConfirmDialog("添加失败", errorSummary(error));
  }
}

/**
 * The pharmacy for a kind of goods in a template: the clinic's default, or else its first pharmacy, which has number 0.
 */
function pharmacyOfTemplate({ pharmacyInfoConfig: config }: State, { initGoodsTypeId, departmentId }: PharmacyQuery) {
  const defaults = config?.filterPharmacyListWithGoodsType(initGoodsTypeId, undefined, departmentId) ?? [];
  return defaults.length > 0 ? defaults[0] : config?.pharmacyList?.find(({ no }) => no === 0);
}

/** Herbs whose pharmacy the clinic doesn't work with any more are dispensed by the clinic. */
function inOpenPharmacy(state: State, form: PrescriptionChineseForm): PrescriptionChineseForm {
  // `dispenseInClinic` changes the form that it gets, so it works on a copy and the caller's
  // source keeps its pharmacy.
  const copy = JsonMapper.copy(form);
  if (!state.isPharmacyOpen(copy)) dispenseInClinic(copy);
  return copy;
}

/** Scrolls to the added lines, which may have joined an existing form. */
function showAdded(visit: OpenVisit, copy: PrescriptionTemplateInfo): void {
  // Lines are compared as objects, not by id: this finds the form only as long as `addForms` puts
  // the very lines of the copy on the sheet.
  const added = new Set(formsOf(copy).flatMap(linesOfForm));
  const form = formsOf(visit.sheet).find((one) => linesOfForm(one).some((line) => added.has(line)));
  visit.scrollTo(form instanceof PrescriptionProductForm ? OutpatientContentRefKey.products : form?.keyId);
}
