/*
 * Applies the doctor's changes to a herbal prescription: the amounts and decoction of single
 * herbs, then usage, doses, processing, kind and counting of the whole. Changes to single herbs go
 * through `prescription.edit`; the others alter the form in place and then tell the open
 * prescription what has changed, so that dependent values can follow. Where a page or sheet is
 * asked first, the form stays as it is until the answer arrives. Apart from the choice of
 * decoction, the handlers stop if the state has no herbal form.
 */
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { typedNumber } from "@/base-ui/text-input/typed-number";
import { MedicineUsagePicker } from "@/base-ui/widgets/medicine/medicine-usage-picker";
import { actionEvent } from "@/bloc/bloc";
import { ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import { writeAmount } from "@/data/medicine/herb-amount";
import { countBags } from "@/outpatient/data/medicine/decoction-bags";
import {
  ChinesePrescriptionUsage,
  type PrescriptionChineseForm,
} from "@/outpatient/data/prescription/prescription-forms";
import { refreshUsageDays } from "../../air-pharmacy/usage-days";
import { conversionTypeList } from "../../data/outpatient-constants";
import { measureIn } from "../../utils/herb-counts";
import type { HerbalUsage } from "../page/medicine-chinese-prescription-edit-page";
import { dispenseAnew, herbalPharmacy, takeSpec } from "./dispensing";
import * as events from "./editor-events";
import { editorPages as pages } from "./editor-pages";
import { _trans, completeCounts, recount, takeProcess } from "./herbal-form";
import type { OpenPrescription } from "./open-prescription";

/** The amounts of herbs, and how they are prepared and taken. */
export class Herbs {
  constructor(private readonly prescription: OpenPrescription) {}

  @actionEvent(events._EventUpdateChineseMedicineAmount)
  changeAmount({ formItem, value }: events._EventUpdateChineseMedicineAmount): void {
    const { chineseForm: form } = this.prescription.state;
    if (!form) return;
    // `undefined` when the text gives no number; the line's amount is then written as `undefined`
    // instead of as zero grams.
    const grams = typedNumber(value);
    this.prescription.edit([formItem], (item) => {
      const measure = measureIn(form, item);
      writeAmount(item, measure, grams === undefined ? undefined : { grams, measure });
    });
    // Comes after the edit, so that the days are worked out from the new amount.
    refreshUsageDays(form);
  }

  @actionEvent(events._EventSelectChineseMedicineBoilMethod)
  async chooseDecoction({ formItem }: events._EventSelectChineseMedicineBoilMethod): Promise<void> {
    const { specialRequirement: name = "" } = formItem;
    const chosen = await MedicineUsagePicker.chooseChineseSpecialRequirement({ name });
    if (chosen) this.prescription.edit([formItem], (item) => Object.assign(item, { specialRequirement: chosen.name }));
  }

  // ------------------------------------------------------------ the whole prescription

  @actionEvent(events._EventSelectChinesePrescriptionUsage)
  changeUsage({ value }: events._EventSelectChinesePrescriptionUsage): void {
    const { chineseForm: form } = this.prescription.state;
    if (!form) return;
    const { usage, dailyDosage, freq, usageLevel, usageDays, requirement } = value;
    // The form is changed in place, so the old values have to be copied first; otherwise
    // `usageChanged` would get the new usage on both sides.
    const before = { ...form };
    // Fields that `value` lacks are written as `undefined`: a usage without `freq` removes the
    // earlier `freq`.
    Object.assign(form, { usage, dailyDosage, freq, usageLevel, usageDays, requirement });
    this.prescription.usageChanged(form, before);
  }

  @actionEvent(events._EventUpdateChinesePrescriptionDosageAmount)
  changeDoses({ value }: events._EventUpdateChinesePrescriptionDosageAmount): void {
    const { chineseForm: form } = this.prescription.state;
    if (!form) return;
    // Zero doses are stored as a missing number, not as 0.
    Object.assign(form, { doseCount: value || undefined });
    this.prescription.dosesChanged(form);
  }

  @actionEvent(events._EventAddChineseMedicineUsage)
  async editUsage({ value }: events._EventAddChineseMedicineUsage): Promise<void> {
    const { state, options } = this.prescription;
    const { chineseForm: form, pharmacyType } = state;
    if (!form) return;
    const medicine = ChinesePrescriptionUsage.fromPrescriptionForm(form);
    // an outside pharmacy has its own ways of processing
    const process = pharmacyType === PharmacyType.normal && !options.isHideProcessInfo ? form.processInfo : undefined;
    const accepted = form.vendor?.businessScopeConfig;
    // The callback writes the same `medicine` and `process` objects that the page was given into
    // the form passed to it as `copy`. The real form is filled only once the page has answered.
    const edited = await this.prescription.whileWriting(
      pages.chineseUsage({ tabType: value, chinesePrescriptionUsage: medicine, process, accepted }),
      (copy) => takeUsage(copy as PrescriptionChineseForm, { medicine, process }),
    );
    if (!edited) return;
    // Copied after the wait, so that changes made to the form while the page was open count as the
    // old state.
    const before = { ...form };
    takeUsage(form, edited);
    this.prescription.usageChanged(form, before);
  }

  @actionEvent(events._EventModifyProcess)
  async changeProcess(): Promise<void> {
    const { chineseForm: form } = this.prescription.state;
    if (!form) return;
    const chinesePrescriptionUsage = ChinesePrescriptionUsage.fromPrescriptionForm(form);
    const edited = await pages.processing({ chinesePrescriptionUsage, process: form.processInfo });
    if (!edited) return;
    takeProcess(form, edited);
    // A total that came with the edited processing is kept; the bags are counted only if it is
    // missing or zero.
    if (!form.totalProcessCount) countBags(form);
    this.prescription.ordersChanged();
  }

  @actionEvent(events._EventChineseMedicineSpecType)
  async changeKind({ value }: events._EventChineseMedicineSpecType): Promise<void> {
    const { prescription } = this;
    const { state } = prescription;
    const { chineseForm: form, chineseMedicineSpecType } = state;
    if (!form || value === chineseMedicineSpecType) return;
    // Chosen for the new kind before the conversion, because the herbs are looked up with this
    // pharmacy's number.
    const pharmacy = herbalPharmacy(prescription, value);
    try {
      if (!(await prescription.slowStep.run("正在转换", () => _trans(form, value, pharmacy?.no)))) return;
    } catch (error) {
      // `_trans` waits for its lookup before it writes to the form, so a failed lookup leaves the
      // specification and herbs unconverted.
      await showConfirmDialog("转换失败", errorSummary(error));
      return;
    }
    // From here on the herbs are already converted. The form takes the new kind and pharmacy
    // first, then the lines are dispensed anew and counted, and only then do the doses follow. The
    // search is repeated last, since its list still shows what was found for the former kind.
    takeSpec(prescription, form, value, pharmacy);
    dispenseAnew(prescription, state.items);
    completeCounts(state);
    prescription.dosesChanged(form);
    prescription.search.again();
    prescription.searchInput?.focus();
  }

  @actionEvent(events._EventSelectChineseGranuleOptions)
  async changeCounting(): Promise<void> {
    const { state } = this.prescription;
    const { chineseForm: form } = state;
    // A form without a rule is treated as counting granules as they are. The sheet answers with a
    // position in `conversionTypeList`, which is used directly as the rule, so the order of that
    // list has to match the values of `ChineseMedicineSpecType`.
    const { eqConversionRule = ChineseMedicineSpecType.chineseGranule } = form ?? {};
    const [rule] =
      (await showOptionsBottomSheet({
        title: "颗粒用量",
        options: conversionTypeList.map(({ label }) => label),
        initialSelectIndexes: new Set([eqConversionRule]),
      })) ?? [];
    // Compared with `undefined` because position 0 is a valid choice.
    if (!form || rule === undefined || rule === eqConversionRule) return;
    recount(form, rule);
    this.prescription.ordersChanged(state.items);
  }
}

/**
 * Without `process`, the processing on the form stays untouched. Calling `takeProcess` with
 * `undefined` would clear it instead.
 */
function takeUsage(form: PrescriptionChineseForm, { medicine, process }: HerbalUsage): void {
  medicine.fillPrescriptionChineseForm(form);
  if (process) takeProcess(form, process);
}
