/*
 * Changes the herbs of a prescription, its dose count, usage and processing, and switches it
 * between pieces and granules. The request methods only dispatch events; the handlers marked with
 * actionEvent then change the herbal form in the shared state in place. Derived values such as
 * bags and usage days are brought up to date before prices are calculated, so that order must be
 * kept. A dismissed sheet leaves the form as it was.
 */
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { typedNumber } from "@/base-ui/text-input/typed-number";
import { MedicineUsagePicker } from "@/base-ui/widgets/medicine/medicine-usage-picker";
import { actionEvent } from "@/bloc/bloc";
import { ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import { writeAmount } from "@/data/medicine/herb-amount";
import { ChineseMedicineConfigProvider } from "@/data/medicine/usage-config";
import {
  ChinesePrescriptionUsage,
  type PrescriptionChineseForm,
  type PrescriptionFormItem,
} from "@/outpatient/data/prescription/prescription-forms";
import { refreshUsageDays } from "../../air-pharmacy/usage-days";
import { conversionTypeList } from "../../data/outpatient-constants";
import { editorPages as pages } from "../../medicine-add-page/editor/editor-pages";
import { measureIn } from "../../utils/herb-counts";
import * as events from "./editor-events";
import {
  _trans,
  computedTisanesSack,
  countBags,
  type HerbalOrder,
  processOf,
  recount,
  takeProcess,
} from "./herbal-form";
import { PrescriptionSearchBloc } from "./prescription-search-bloc";

/** The part of the editor that changes the herbs, and how they are prepared and taken. */
export abstract class PrescriptionHerbalBloc extends PrescriptionSearchBloc {
  /** Changes the amount for one dose; `amount` is the typed text. */
  requestUpdateChineseMedicineAmount(formItem: PrescriptionFormItem, amount: string): void {
    void this.dispatch(new events._EventUpdateChineseMedicineAmount(formItem, amount));
  }
  /** Asks how the herb is decocted. */
  requestSelectChineseMedicineBoilMethod(formItem: PrescriptionFormItem): void {
    void this.dispatch(new events._EventSelectChineseMedicineBoilMethod(formItem));
  }

  /** Replaces the whole usage: fields missing in `usage` are cleared. */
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

  // ------------------------------------------------------------ handlers: herbs

  @actionEvent(events._EventUpdateChineseMedicineAmount)
  protected _mapEventUpdateChineseMedicineAmount(event: events._EventUpdateChineseMedicineAmount): void {
    const { chineseForm: form } = this.innerState;
    if (!form) return;
    const grams = typedNumber(event.value);
    this.edit([event.formItem], (item) => {
      const measure = measureIn(form, item);
      // Text from which typedNumber reads no number hands undefined to writeAmount, not an amount
      // of zero grams.
      writeAmount(item, measure, grams === undefined ? undefined : { grams, measure });
    });
    // Runs after the edit, so that it works with the new amount.
    refreshUsageDays(form);
  }

  @actionEvent(events._EventSelectChineseMedicineBoilMethod)
  protected async _mapEventSelectChineseMedicineBoilMethod({
    formItem,
  }: events._EventSelectChineseMedicineBoilMethod): Promise<void> {
    const { specialRequirement: name = "" } = formItem;
    const chosen = await MedicineUsagePicker.chooseChineseSpecialRequirement({ name });
    // Closing the picker without a choice keeps the present requirement.
    if (chosen) this.edit([formItem], (item) => Object.assign(item, { specialRequirement: chosen.name }));
  }

  // ------------------------------------------------------------ handlers: the herbal prescription

  @actionEvent(events._EventSelectChinesePrescriptionUsage)
  protected _mapEventSelectChinesePrescriptionUsage({ value }: events._EventSelectChinesePrescriptionUsage): void {
    const { chineseForm: form } = this.innerState;
    if (!form) return;
    const { usage, dailyDosage, freq, usageLevel, usageDays, requirement } = value;
    // The form is changed in place, so its old values must be copied first; otherwise usageChanged
    // would compare the form with itself and find no difference.
    const before = { ...form };
    // A field missing in the event is destructured as undefined and still assigned, which is what
    // clears it. Assigning the event's value directly would leave the old entry standing.
    Object.assign(form, { usage, dailyDosage, freq, usageLevel, usageDays, requirement });
    this.usageChanged(form, before);
  }

  /** Only changed doses and bags need new prices. */
  protected usageChanged(form: PrescriptionChineseForm, before: HerbalOrder): void {
    // Both derived values are refreshed before the comparison, so that it sees the form in its
    // final state.
    computedTisanesSack(form, before);
    refreshUsageDays(form);
    // Going from 5 to 7 doses hands over all lines, because every herb's price depends on the
    // doses. If only the processing differs, no lines are passed. If neither differs, the
    // prescription is just marked as changed and shown again.
    if (form.doseCount !== before.doseCount) this.ordersChanged(this.innerState.items);
    else if (processOf(form) !== processOf(before)) this.ordersChanged();
    else this.changed();
  }

  @actionEvent(events._EventUpdateChinesePrescriptionDosageAmount)
  protected _mapEventUpdateChinesePrescriptionDosageAmount({
    value,
  }: events._EventUpdateChinesePrescriptionDosageAmount): void {
    const { chineseForm: form } = this.innerState;
    if (!form) return;
    // A dose count of 0 is stored as undefined, so the form never holds a zero here; 7 stays 7.
    Object.assign(form, { doseCount: value || undefined });
    this.dosesChanged(form);
  }

  /** All prices are calculated again, because herbs are priced for all doses. */
  private dosesChanged(form: PrescriptionChineseForm): void {
    // Bags are counted before ordersChanged, because the prices depend on them too.
    countBags(form);
    refreshUsageDays(form);
    this.ordersChanged(this.innerState.items);
  }

  @actionEvent(events._EventAddChineseMedicineUsage)
  protected async _mapEventAddChineseMedicineUsage({ value }: events._EventAddChineseMedicineUsage): Promise<void> {
    const { chineseForm: form, pharmacyType } = this.innerState;
    if (!form) return;
    const edited = await pages.chineseUsage({
      tabType: value,
      chinesePrescriptionUsage: ChinesePrescriptionUsage.fromPrescriptionForm(form),
      // an outside pharmacy has its own ways of processing
      process: pharmacyType === PharmacyType.normal && !this.options.isHideProcessInfo ? form.processInfo : undefined,
      accepted: form.vendor?.businessScopeConfig,
    });
    if (!edited) return;
    // Copied only after the sheet has closed, so the comparison starts from the form as it is at
    // that moment.
    const before = { ...form };
    edited.medicine.fillPrescriptionChineseForm(form);
    // Without a process in the answer the form keeps its own. Passing undefined on would remove
    // it, as takeSpec does for granules.
    if (edited.process) takeProcess(form, edited.process);
    this.usageChanged(form, before);
  }

  @actionEvent(events._EventModifyProcess)
  protected async _mapEventModifyProcess(): Promise<void> {
    const { chineseForm: form } = this.innerState;
    if (!form) return;
    const chinesePrescriptionUsage = ChinesePrescriptionUsage.fromPrescriptionForm(form);
    const edited = await pages.processing({ chinesePrescriptionUsage, process: form.processInfo });
    if (!edited) return;
    takeProcess(form, edited);
    // A count that is already there is kept; only a missing or zero one is worked out.
    if (!form.totalProcessCount) countBags(form);
    this.ordersChanged();
  }

  /**
   * Converts the herbs to the other kind and then moves the whole prescription over. The form
   * takes its new specification only after _trans has succeeded.
   */
  @actionEvent(events._EventChineseMedicineSpecType)
  protected async _mapEventChineseMedicineSpecType({ value }: events._EventChineseMedicineSpecType): Promise<void> {
    const { chineseForm: form, chineseMedicineSpecType } = this.innerState;
    if (!form || value === chineseMedicineSpecType) return;
    // Looked up while the state still holds the old kind: herbalPharmacy compares the wanted kind
    // with the present one to decide whether the pharmacy has to change.
    const pharmacy = this.herbalPharmacy(value);
    try {
      // A falsy result ends the switch silently, an error ends it with a dialog. Either way
      // takeSpec isn't reached, so specification and selected pharmacy stay as they were.
      if (!(await this.slowStep.run("正在转换", () => _trans(form, value, pharmacy?.no)))) return;
    } catch (error) {
      await showConfirmDialog("转换失败", errorSummary(error));
      return;
    }
    // The order matters: dispenseAnew asks pharmacyFor, which reads the pharmacy set here, and the
    // counts must be complete before dosesChanged has the prices calculated.
    this.takeSpec(form, value, pharmacy);
    this.dispenseAnew(this.innerState.items);
    this.completeCounts();
    this.dosesChanged(form);
    // takeSpec has changed searchSpecType, so results found for the former kind no longer fit.
    this.search.again();
    this._searchInput?.focus();
  }

  /** Also sets the usual usage, because granules are taken in other ways than a decoction. */
  protected takeSpec(
    form: PrescriptionChineseForm,
    spec: ChineseMedicineSpecType,
    pharmacy = this.herbalPharmacy(spec),
  ): void {
    // If no pharmacy is found for this kind, the one selected before stays.
    if (pharmacy) this.innerState.selectPharmacyInfo = pharmacy;
    form.specification = ChineseMedicineSpecType.fullNames()[spec];
    // granules are ready to take
    if (spec === ChineseMedicineSpecType.chineseGranule) takeProcess(form, undefined);
    // Replaces whatever the doctor had entered in the fields that the configuration supplies;
    // fields that it leaves out stay.
    Object.assign(form, ChineseMedicineConfigProvider.getChinesePRWithSpecification(spec));
    this.innerState.searchSpecType = spec;
  }

  @actionEvent(events._EventSelectChineseGranuleOptions)
  protected async _mapEventSelectChineseGranuleOptions(): Promise<void> {
    const { chineseForm: form } = this.innerState;
    const { eqConversionRule = ChineseMedicineSpecType.chineseGranule } = form ?? {};
    // A rule's number doubles as its position in the sheet, both for the preselected option and
    // for the answer. The order of conversionTypeList must therefore match the values of the
    // rules.
    const [rule] =
      (await showOptionsBottomSheet({
        title: "颗粒用量",
        options: conversionTypeList.map(({ label }) => label),
        initialSelectIndexes: new Set([eqConversionRule]),
      })) ?? [];
    // Compared with undefined because position 0 is a valid choice. Picking the present rule again
    // costs no recount.
    if (!form || rule === undefined || rule === eqConversionRule) return;
    recount(form, rule);
    this.ordersChanged(this.innerState.items);
  }
}
