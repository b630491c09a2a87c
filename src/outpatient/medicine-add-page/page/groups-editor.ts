/*
 * Lets the cells of a prescription form work on the groups of the medicine page. Reading
 * currentState turns the bloc's state into a form state and records for each line which group and
 * goods stand behind it. The request methods go the other way: they look up that record by keyId,
 * or a group by its number, and pass the call to the bloc. A line can therefore be edited only
 * after a read of currentState has recorded it.
 */
import { type DispensingFormItemsSourceItemType, maxGroupId } from "@/charge/data/charge-codes";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { MedicineAddGroup } from "../../data/medicine-usage-params";
import {
  InfusionPrescriptionUsage,
  PrescriptionChineseForm,
  type PrescriptionFormItem,
  PrescriptionWesternForm,
} from "../../data/prescription-forms";
import type { InfusionChange } from "../../prescription-editor/bloc/editor-events";
import { State as FormState } from "../../prescription-editor/bloc/editor-state";
import type { LineEditor } from "../../prescription-editor/cells/line-editor";
import type { MedicineAddPageBloc, State } from "../bloc/medicine-add-page-bloc";
import { toForm } from "../bloc/prescription-form";

/**
 * Ties the record that a cell holds to the group and goods by which the bloc knows the same line.
 */
interface Line {
  item: PrescriptionFormItem;
  group: MedicineAddGroup;
  goods: GoodsInfo;
}

/**
 * Number("") is 0, so the empty text is kept apart: "" takes the amount away, while "0" sets it to
 * 0.
 */
const amount = (text: string): number | "" => (text === "" ? "" : Number(text));

/**
 * Stands in while toForm has nothing to give, so the cells still have a form. For herbs the usage
 * is filled in after the process fields and wins where both set the same one.
 */
function formWithoutLines({ chinesePrescriptionUsage, process }: State): PrescriptionWesternForm {
  if (!chinesePrescriptionUsage) return new PrescriptionWesternForm();
  const form = Object.assign(new PrescriptionChineseForm(), process);
  chinesePrescriptionUsage.fillPrescriptionChineseForm(form);
  return form;
}

/** The groups of this editor as the cells of a prescription form know them: lines of one form, each with its goods. */
export class GroupsEditor implements LineEditor {
  readonly options = { showAstCheck: true };
  private readonly lines = new Map<string, Line>();
  /**
   * The last state and the form made from it. The comparison is by identity: repeated reads of one
   * state get the same form, and a change shows once the bloc holds another state object.
   */
  private read: { state: State; form: FormState } | undefined;

  constructor(private readonly bloc: MedicineAddPageBloc) {}

  get currentState(): FormState {
    const { currentState: state } = this.bloc;
    if (this.read?.state !== state) this.read = { state, form: this.formOf(state) };
    return this.read.form;
  }

  private formOf(state: State): FormState {
    const { keyword, loading, loadError, searchInfo, searchListNoStock } = state;
    const { arrangement, isEditGroup, calculateFailed, pendingActiveFocusItem } = state;
    const { pharmacyInfoConfig, employeesMeConfig } = state;
    const form = Object.assign(new FormState(state.medicineType!), {
      ...{ keyword, loading, loadError, searchInfo, searchListNoStock },
      ...{ arrangement, isEditGroup, calculateFailed, pendingActiveFocusItem, pharmacyInfoConfig, employeesMeConfig },
    });
    // The steps from here on depend on their order: items are read from the form once formDetail
    // is set, keepLines records them, and the lookups for the records and the focus follow.
    form.formDetail = toForm(state) ?? formWithoutLines(state);
    this.keepLines(form.items, state.groups);
    // Puts the lasting records in place of the ones that toForm has just made.
    form.formDetail.prescriptionFormItems = form.items.map((item) => this.lineOf(item).item);
    form.currentFocusItem = this.lines.get(state.currentFocusItem?.keyId ?? "")?.item;
    if (state.isInfusionPrescription) {
      // Goes through the state's groups and not the form's, because toForm leaves out a group
      // without medicines, whose usage has to be shown as well.
      for (const { groupId = maxGroupId, infusionPrescriptionUsage = new InfusionPrescriptionUsage() } of state.groups)
        form.infusionFormUsageGroup.set(groupId, infusionPrescriptionUsage);
    }
    return form;
  }

  /** Cells know their line by its record, which therefore is the same for as long as the line is there. */
  private keepLines(items: readonly PrescriptionFormItem[], groups: readonly MedicineAddGroup[]): void {
    const fresh = new Map(items.map((item) => [item.keyId, item]));
    for (const group of groups) {
      for (const goods of group.selectedMedicines) {
        const { keyId = "" } = goods;
        // Relies on toForm giving an item for each selected medicine, under the keyId of its
        // goods.
        const item = fresh.get(keyId)!;
        // A line seen before keeps its old record, which takes on the new values; a new line
        // brings its own. Group and goods are replaced each time, so a line that has moved to
        // another group is edited there.
        this.lines.set(keyId, { group, goods, item: Object.assign(this.lines.get(keyId)?.item ?? item, item) });
      }
    }
  }

  private lineOf({ keyId = "" }: PrescriptionFormItem): Line {
    // The item must come from a form that currentState has answered; for another one there is no
    // entry, and the callers fail when they take it apart.
    return this.lines.get(keyId)!;
  }

  private groupNumbered(groupId: number): MedicineAddGroup {
    return this.bloc.currentState.groups.find((group) => group.groupId === groupId)!;
  }

  // ------------------------------------------------------------ the line that is edited

  /** Without a group the medicine is a herb, or stands for itself. */
  requestAddMedicinePrescription(goods: GoodsInfo, groupId?: number): void {
    const { groups } = this.bloc.currentState;
    // Without a number the last group takes the medicine, so there has to be at least one.
    const group = groupId === undefined ? groups.at(-1)! : this.groupNumbered(groupId);
    this.bloc.requestAddMedicinePrescription(goods, group);
  }

  requestFocusItem(item: PrescriptionFormItem): void {
    const { group, goods } = this.lineOf(item);
    this.bloc.requestFocusItem(group, goods);
  }
  requestContinueSearch(focus: boolean): void {
    this.bloc.requestContinueSearch(focus);
  }
  requestDeleteMedicine(item: PrescriptionFormItem): void {
    const { group, goods } = this.lineOf(item);
    this.bloc.requestDeleteMedicine(group, goods);
  }
  requestSelectPrescriptionType(): void {
    this.bloc.requestSelectPrescriptionType();
  }
  requestUpdateWesternMedicineGroupIndex(item: PrescriptionFormItem): void {
    const { group, goods } = this.lineOf(item);
    this.bloc.requestUpdateWesternMedicineGroupIndex(group, goods);
  }

  // ------------------------------------------------------------ how it is taken

  requestUpdateWesternMedicineUsage(item: PrescriptionFormItem, usage: string): void {
    const { group, goods } = this.lineOf(item);
    this.bloc.requestUpdateWesternMedicineUsage(group, goods, usage);
  }
  requestUpdateWesternMedicineFreq(item: PrescriptionFormItem, freq: string): void {
    const { group, goods } = this.lineOf(item);
    this.bloc.requestUpdateWesternMedicineFreq(group, goods, freq);
  }
  requestUpdateWesternMedicineDays(item: PrescriptionFormItem, days: string): void {
    const { group, goods } = this.lineOf(item);
    // An empty field becomes 0 here, and the bloc's handler turns that into no days. The dosage
    // count takes the same path.
    this.bloc.requestUpdateWesternMedicineDays(group, goods, Number(days));
  }
  requestUpdateWesternDosageCount(item: PrescriptionFormItem, dosage: string): void {
    const { group, goods } = this.lineOf(item);
    this.bloc.requestUpdateWesternDosageCount(group, goods, Number(dosage));
  }
  requestUpdateDosageUnit(item: PrescriptionFormItem, unit: string): void {
    const { group, goods } = this.lineOf(item);
    this.bloc.requestUpdateDosageUnit(group, goods, unit);
  }
  requestUpdateWesternAmountUnitCount(item: PrescriptionFormItem, unitCount: string): void {
    const { group, goods } = this.lineOf(item);
    // Goes through amount and not Number, as the bloc tells an emptied field from a 0 here.
    this.bloc.requestUpdateWesternAmountUnitCount(group, goods, amount(unitCount));
  }
  requestUpdateWesternAmountUnit(item: PrescriptionFormItem, unit: string): void {
    const { group, goods } = this.lineOf(item);
    this.bloc.requestUpdateWesternAmountUnit(group, goods, unit);
  }
  requestUpdateWesternRemark(item: PrescriptionFormItem, remark: string): void {
    const { group, goods } = this.lineOf(item);
    this.bloc.requestUpdateWesternRemark(group, goods, remark);
  }
  requestDeleteWesternRemark(item: PrescriptionFormItem): void {
    const { group, goods } = this.lineOf(item);
    this.bloc.requestDeleteWesternRemark(group, goods);
  }
  requestUpdateWesternMedicineAst(item: PrescriptionFormItem, ast: number | undefined): void {
    const { group, goods } = this.lineOf(item);
    this.bloc.requestUpdateWesternMedicineAst(group, goods, ast);
  }
  requestUpdateChineseMedicineAmount(item: PrescriptionFormItem, unitCount: string): void {
    // The bloc gets the goods without their group, unlike for western medicines.
    this.bloc.requestUpdateChineseMedicineAmount(this.lineOf(item).goods, amount(unitCount));
  }
  requestSelectChineseMedicineBoilMethod(item: PrescriptionFormItem): void {
    this.bloc.requestSelectChineseMedicineBoilMethod(this.lineOf(item).goods);
  }

  // ------------------------------------------------------------ where it comes from

  requestModifyMedicinePharmacy(item: PrescriptionFormItem, pharmacy: PharmacyListItem): void {
    const { group, goods } = this.lineOf(item);
    this.bloc.requestModifyMedicinePharmacy(goods, pharmacy, group);
  }
  requestModifyMedicineSelfProvidedStatus(item: PrescriptionFormItem, status: DispensingFormItemsSourceItemType): void {
    const { group, goods } = this.lineOf(item);
    this.bloc.requestModifyMedicineSelfProvidedStatus(goods, status, group);
  }

  // ------------------------------------------------------------ an infusion

  requestUpdateInfusionPrescriptionUsage(groupId: number, change: InfusionChange): void {
    // Each field that the change carries becomes a request of its own, all for the group found
    // here.
    const group = this.groupNumbered(groupId);
    if (change.usage) this.bloc.requestSelectInfusionPrescriptionUsage(group, change.usage);
    if (change.freq) this.bloc.requestSelectInfusionPrescriptionFreq(group, change.freq);
    // The key alone counts: { days: undefined } sends 0, which clears the days, whereas a change
    // without the key leaves them. An empty usage or freq is passed over above.
    if ("days" in change) this.bloc.requestUpdateInfusionPrescriptionDays(group, change.days ?? 0);
  }
  requestUpdateInfusionPrescriptionIvgtt(groupId: number, ivgtt: number): void {
    this.bloc.requestUpdateInfusionPrescriptionIvgtt(this.groupNumbered(groupId), ivgtt);
  }
  requestDeleteGroup(groupId: number): void {
    this.bloc.requestDeleteGroup(this.groupNumbered(groupId));
  }
}
