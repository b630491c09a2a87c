/*
 * Runs the prescription editor from opening to closing: it fills one shared `innerState` with
 * copies of the caller's groups, lets templates add lines to them, and pops either a result or
 * nothing. Each request method only dispatches an event; the handler bound to that event changes
 * the state or leaves the page. The start handler has to finish first, because it sets the
 * medicine type and the groups that the others read. Lines taken from a template go through the
 * same completion step as the lines the editor opened with.
 */
import { errorSummary } from "@/base-business/error-text";
import { sharedPreferences } from "@/base-business/preferences";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { ChineseMedicineConfigProvider } from "@/data/medicine/usage-config";
import { CHINESE_ARRANGEMENT } from "../../data/outpatient-constants";
import {
  ChinesePrescriptionUsage,
  PrescriptionChineseForm,
  type PrescriptionWesternForm,
} from "../../data/prescription-forms";
import { OutpatientTemplateType } from "../../data/prescription-templates";
import { sheetPages } from "../../invoice/bloc/sheet-pages";
import { MedicineTemplateAddType } from "../dialogs/medicine-template-add-type";
import type { MedicineAddOptions } from "./editor-bloc";
import { loadConfig } from "./editor-config";
import { copyOf, removeLine } from "./editor-groups";
import { editorPages as pages } from "./editor-pages";
import { _fillChineseUsage } from "./herbs";
import { LinesBloc } from "./lines-bloc";
import * as events from "./medicine-add-events";
import { templateKindOf, templateWith, toForm, toResult } from "./prescription-form";
import { addForm, formsFrom } from "./template-lines";

export type { MedicineAddOptions } from "./editor-bloc";
export { ScrollToFocusItemState, State } from "./medicine-add-state";

/** Edits the lines of one prescription: western medicines, infusions or herbs. */
export class MedicineAddPageBloc extends LinesBloc {
  /**
   * The start runs unawaited, so a new bloc has no medicine type and no groups until the
   * configuration is loaded.
   */
  constructor(options: MedicineAddOptions) {
    super(options);
    void this.dispatch(new events._EventInit());
  }

  /** Closes the editor with a `MedicineUsageInput`. */
  requestSubmit(): void {
    void this.dispatch(new events._EventSubmit());
  }
  /** Leaves the editor without a result; asks first when something was changed. */
  requestBackPage(): void {
    void this.dispatch(new events._EventBackPage());
  }
  /** Has a template chosen, and adds its lines. */
  requestCopyTemplate(): void {
    void this.dispatch(new events._EventCopyTemplate());
  }
  requestSaveTemplate(): void {
    void this.dispatch(new events._EventSaveTemplate());
  }
  requestChangeArrangement(): void {
    void this.dispatch(new events._EventChangeArrangement());
  }

  @actionEvent(events._EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { innerState, options } = this;
    const { medicines = [], selectGroup, selectMedicine, ...params } = options.medicineUsageParams;
    await loadConfig(innerState);
    const { type: medicineType, psychotropicNarcoticType, patient, pharmacyInfo: selectPharmacyInfo } = params;
    // Keeps the order of the caller's groups; the focus lookup below relies on equal positions in
    // both arrays.
    const groups = medicines.map(copyOf);
    const { process } = options;
    Object.assign(innerState, { groups, medicineType, psychotropicNarcoticType, patient, selectPharmacyInfo, process });
    // Comes before the herbal part, which reads the first group without checking that there is
    // one.
    this.completeGroups();
    if (innerState.isChinesePrescription) {
      // A usage that came with the caller's group is kept; only a missing one is made new.
      this.herbs.chinesePrescriptionUsage ??= this.newHerbalUsage();
      innerState.searchSpecType = innerState.chineseMedicineSpecType;
      await this._loadVendor();
    }
    this.update();

    // `selectGroup` is one of the caller's objects, so its position finds the copy: the third of
    // `medicines` leads to `groups[2]`. A group that isn't found gives -1 and so no focus. Without
    // a `selectGroup` the first group is searched.
    const group = groups[selectGroup ? medicines.indexOf(selectGroup) : 0];
    const medicine = selectMedicine && group?.selectedMedicines.find((goods) => goods.equals(selectMedicine));
    if (group && medicine) this.focus(group, medicine);
  }

  /**
   * Starts with one dose of pieces at the pharmacy chosen for the prescription; with none chosen,
   * the three pharmacy fields are undefined.
   */
  private newHerbalUsage(): ChinesePrescriptionUsage {
    const specificationType = ChineseMedicineSpecType.chinesePiece;
    const { no: pharmacyNo, name: pharmacyName, type: pharmacyType } = this.innerState.selectPharmacyInfo ?? {};
    const usage = Object.assign(new ChinesePrescriptionUsage(), {
      ...{ specificationType, count: 1, pharmacyNo, pharmacyName, pharmacyType },
      prescriptionFormDelivery: this.options.medicineUsageParams.prescriptionFormDelivery,
    });
    _fillChineseUsage(usage, ChineseMedicineConfigProvider.getChinesePRWithSpecification(specificationType));
    return usage;
  }

  @actionEvent(events._EventSubmit)
  protected _mapEventSubmit(): void {
    KIVNavigator.pop(toResult(this.innerState));
  }

  @actionEvent(events._EventBackPage)
  protected async _mapEventBackPage(): Promise<void> {
    if (this.hasChanged) {
      const answer = await showQueryDialog("提示", "处方已修改，离开后修改不会保存，确认离开？", "离开");
      // Any answer but the confirming one keeps the editor open.
      if (answer !== DialogIndex.positive) return;
    }
    KIVNavigator.pop();
  }

  @actionEvent(events._EventChangeArrangement)
  protected _mapEventChangeArrangement(): void {
    this.innerState.arrangement = !this.innerState.arrangement;
    // Stored as a number: 0 for two columns, 1 for the other layout.
    sharedPreferences.setInt(CHINESE_ARRANGEMENT, this.innerState.arrangement ? 0 : 1);
    this.update();
  }

  // ------------------------------------------------------------ templates

  @actionEvent(events._EventSaveTemplate)
  protected async _mapEventSaveTemplate(): Promise<void> {
    const form = toForm(this.innerState);
    if (form) await pages.saveTemplate(templateWith(this.innerState, form));
    else void Toast.show("未添加任何项目", { warning: true });
  }

  @actionEvent(events._EventCopyTemplate)
  protected async _mapEventCopyTemplate(): Promise<void> {
    const { innerState } = this;
    const template = await sheetPages.template({
      templateType: OutpatientTemplateType.prescription,
      ableUseAirPharmacy: innerState.ableUseAirPharmacy,
      filterType: templateKindOf(innerState),
    });
    if (!template) return;
    // With no lines there is nothing to keep, so the question whether to add or replace is
    // skipped.
    const isEmpty = innerState.totalCount === 0;
    const how = isEmpty ? MedicineTemplateAddType.reset : await pages.templateAddType();
    if (!how) return;
    try {
      const forms = await this.slowStep.run("正在加载", () => formsFrom(template, innerState));
      if (forms) this.takeTemplate(forms, how);
    } catch (error) {
      await showConfirmDialog("添加失败", errorSummary(error));
    }
  }

  /**
   * Puts the template's lines into the state. In a herbal prescription the group stays and a reset
   * removes its herbs. Otherwise a reset drops every group, while adding drops only those without
   * lines: of groups with 3, 0 and 2 lines, the first and the last remain.
   */
  private takeTemplate(forms: readonly PrescriptionWesternForm[], how: MedicineTemplateAddType): void {
    const { innerState } = this;
    const isReset = how === MedicineTemplateAddType.reset;
    if (innerState.isChinesePrescription) {
      if (isReset) this.takeHerbalUsage(forms[0]);
    } else
      innerState.groups = innerState.groups.filter(({ selectedMedicines }) => !isReset && selectedMedicines.length);
    // `flatMap` finishes before the loop starts, so the lines of all forms are in the state before
    // the first pharmacy is set.
    for (const [goods, usage] of forms.flatMap((form) => addForm(innerState, form))) {
      usage.pharmacyInfo = this.pharmacyFor(goods);
    }
    // Needed again, as groups may have been dropped or added above.
    this.completeGroups();
    this.linesChanged();
  }

  /** The formula stands in place of the herbs, and is taken as it says. */
  private takeHerbalUsage(form: PrescriptionWesternForm | undefined): void {
    for (const goods of this.herbs.selectedMedicines) removeLine(this.herbs, goods);
    // Without a herbal form the usage stays as it was, though the herbs are already removed.
    if (!(form instanceof PrescriptionChineseForm)) return;
    _fillChineseUsage(this.herbalUsage, form);
    // A dose count of 0 or none keeps the count the usage has: 7 in the form gives 7, 0 leaves a
    // count of 3 at 3.
    this.herbalUsage.count = form.doseCount || this.herbalUsage.count;
  }
}
