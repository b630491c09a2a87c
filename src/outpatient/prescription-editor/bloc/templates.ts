/*
 * Saves the open prescription as a template, or copies a chosen template into it. Copying first
 * gathers everything: the template, the way of adding it, and copies of its forms with the
 * medicines of the pharmacy that dispenses. Only then does `take` change the shared state, so a
 * closed dialog or a failed request leaves the prescription as it was. Lines are added form by
 * form; the usage, processing and doses of a herbal formula come last, and only on a reset.
 */
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { PharmacyType } from "@/data/goods/goods-types";
import { MedicineAddPageUtils } from "@/outpatient/data/medicine/medicine-add-page-utils";
import {
  PrescriptionChineseForm,
  type PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import { OutpatientTemplateType } from "@/outpatient/data/prescription/prescription-templates";
import { sheetPages } from "../../invoice/bloc/sheet-pages";
import { copiedForms } from "../../orders/copied-forms";
import { linesOfForm } from "../../utils/sheet-forms";
import { MedicineTemplateAddType } from "../dialogs/medicine-template-add-type";
import { isPreparedOutside } from "../pharmacy/herbal-pharmacy";
import { linesFromClinic } from "../pharmacy/supplied-lines";
import { refusesAntibiotic } from "./antibiotic-rights";
import { pharmacyFor } from "./dispensing";
import * as events from "./editor-events";
import { dispense, dropEmptyInfusions, linesToAdd, numberInfusions } from "./editor-lines";
import { editorPages as pages } from "./editor-pages";
import type { State } from "./editor-state";
import { takeProcess } from "./herbal-form";
import { addLines } from "./lines-and-groups";
import type { OpenPrescription } from "./open-prescription";
import { formListOf, templateKindOf, templateWith } from "./prescription-form";

/** The prescription becomes a template, or takes one over. */
export class Templates {
  constructor(private readonly prescription: OpenPrescription) {}

  @actionEvent(events._EventSaveTemplate)
  async save(): Promise<void> {
    const { state } = this.prescription;
    const { formDetail, totalCount } = state;
    if (formDetail && totalCount > 0) {
      await pages.saveTemplate(templateWith(state, formDetail));
    } else void Toast.show("未添加任何项目", { warning: true });
  }

  @actionEvent(events._EventCopyTemplate)
  async choose(): Promise<void> {
    const { state, sheet, slowStep } = this.prescription;
    const template = await sheetPages.template({
      templateType: OutpatientTemplateType.prescription,
      ableUseAirPharmacy: state.ableUseAirPharmacy,
      filterType: templateKindOf(state),
    });
    if (!template) return;
    const isEmpty = state.totalCount === 0;
    // An empty prescription counts as a reset without asking, so it also takes over the usage and
    // doses of a herbal template.
    const how = isEmpty ? MedicineTemplateAddType.reset : await pages.templateAddType();
    if (!how) return;
    try {
      // One key picks the forms from the template and from its copy, so other kinds of forms in
      // the template are ignored.
      const list = formListOf(state);
      const { departmentId } = sheet;
      const forms = await slowStep.run("正在加载", async () => {
        const copy = await copiedForms({ [list]: template[list] }, departmentId);
        await supplyElsewhere(state, copy[list] ?? []);
        return copy[list] ?? [];
      });
      // An empty list still goes on to `take`, where a reset clears the lines; no result at all
      // changes nothing.
      if (forms) this.take(forms, how);
    } catch (error) {
      await showConfirmDialog("添加失败", errorSummary(error));
    }
  }

  private take(forms: readonly PrescriptionWesternForm[], how: MedicineTemplateAddType): void {
    const { prescription } = this;
    const { state, options } = prescription;
    const isReset = how === MedicineTemplateAddType.reset;
    // The old lines go before `linesToAdd` is given the state, which must already be that of the
    // reset prescription.
    if (isReset && state.formDetail) state.formDetail.prescriptionFormItems = [];
    dropEmptyInfusions(state);
    for (const form of forms) {
      // A line without `goodsInfo` can't be checked and stays. A refused antibiotic is left out,
      // and the rest of its form is still added.
      const allowed = linesOfForm(form).filter(
        ({ goodsInfo }) => !goodsInfo || !refusesAntibiotic(goodsInfo, options.allowAntibiotic),
      );
      const lines = linesToAdd(state, allowed);
      for (const line of lines)
        if (line.goodsInfo) dispense(line, pharmacyFor(prescription, line.goodsInfo), line.chargeType);
      addLines(prescription, lines);
      // Runs after each form instead of once at the end, so the next form meets infusions that are
      // already numbered.
      if (state.isInfusionPrescription) numberInfusions(state);
    }
    // a template that replaces everything also sets the usage, the processing and the doses
    if (isReset && forms[0] instanceof PrescriptionChineseForm) this.takeFormula(forms[0]);
  }

  private takeFormula(formula: PrescriptionChineseForm): void {
    const { usage, dailyDosage, freq, usageLevel, usageDays, requirement, processInfo } = formula;
    const { chineseForm: form } = this.prescription.state;
    if (!form) return;
    // The changes below are written into `form` itself, so `usageChanged` needs this copy to know
    // the earlier values.
    const before = { ...form };
    const wasMadeOutside = isPreparedOutside(formula);
    // an outside pharmacy makes what was ordered there
    if (usage && !(isPreparedOutside(form) && usage !== form.usage)) {
      // Days from a formula made outside aren't taken over: `undefined` then overwrites the form's
      // own days too.
      const days = wasMadeOutside ? undefined : usageDays;
      Object.assign(form, { usage, dailyDosage, freq, usageLevel, usageDays: days, requirement });
    }
    // The processing comes from the template, but the contact number stays that of the open form.
    if (processInfo.isDecoction && !wasMadeOutside && !isPreparedOutside(form))
      takeProcess(form, Object.assign(processInfo, { contactMobile: form.contactMobile }));
    // A count of 0 or none keeps the present one: 0 over 7 stays 7, 5 over 7 becomes 5.
    form.doseCount = formula.doseCount || form.doseCount;
    this.prescription.usageChanged(form, before);
  }
}

/** Replaces the clinic's medicines by those of the other pharmacy that dispenses this prescription. */
async function supplyElsewhere(state: State, forms: readonly PrescriptionWesternForm[]): Promise<void> {
  const { pharmacyType, formDetail, chineseMedicineSpecType: spec } = state;
  if (pharmacyType === PharmacyType.normal) return;
  const { pharmacyNo } = formDetail ?? {};
  // Changes the given forms in place: herbs get a new list of lines, other forms are handed over
  // with the pharmacy set on them. The caller therefore reads the same list again afterwards.
  for (const form of forms) {
    if (form instanceof PrescriptionChineseForm)
      form.prescriptionFormItems = await linesFromClinic(linesOfForm(form), spec, pharmacyNo);
    else
      await MedicineAddPageUtils.computeFormGoodsItemStockInfoWithPharmacy(
        Object.assign(form, { pharmacyType, pharmacyNo }),
      );
  }
}
