/*
 * Changes which lines a prescription has and how they are grouped, for infusions as well as for
 * western lines. Lines are added through `addLines` and taken away through `remove`; both put a
 * new array on the form, and `linesChanged` follows once the change is complete. Group numbers
 * carry two meanings: on an infusion they name the infusion a medicine belongs to, elsewhere
 * `maxGroupId` marks a line without a group. The usage of infusions is kept apart from the lines,
 * in `infusionFormUsageGroup`, so deleting an infusion has to clear both.
 */
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { actionEvent } from "@/bloc/bloc";
import { maxGroupId } from "@/charge/data/charge-codes";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import type { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { groupOf, nextGroupId } from "../../utils/line-groups";
import { refusesAntibiotic } from "./antibiotic-rights";
import { pharmacyFor, takeSpec } from "./dispensing";
import * as events from "./editor-events";
import { addInfusion, joinGroup, newItem, numberInfusions, sameMedicine } from "./editor-lines";
import type { OpenPrescription } from "./open-prescription";

/** Medicines are added, removed and grouped. */
export class LinesAndGroups {
  constructor(private readonly prescription: OpenPrescription) {}

  @actionEvent(events._EventAddMedicinePrescription)
  add({ goodsInfo, group }: events._EventAddMedicinePrescription): void {
    const { prescription } = this;
    const { state } = prescription;
    if (refusesAntibiotic(goodsInfo, prescription.options.allowAntibiotic)) return;
    // Without a given group the medicine joins the last infusion: with three of them, `size` is 3
    // and so is the group. This holds as long as infusions are numbered from 1 without gaps.
    const groupId = state.isInfusionPrescription ? (group ?? state.infusionFormUsageGroup.size) : maxGroupId;
    // the same western medicine may be on the prescription twice, taken in two ways
    const mates = state.isWesternPrescription ? [] : state.getPrescriptionItemListWithGroupId(groupId);
    // Outside western prescriptions, a medicine already in the same group isn't added again; its
    // existing line gets the focus instead.
    const present = sameMedicine(mates, goodsInfo);
    const item = present ?? newItem(goodsInfo, pharmacyFor(prescription, goodsInfo), state.isInfusionPrescription);
    if (!present) {
      // The group is set before the line is added, so that `linesChanged` already sees the line in
      // its place.
      joinGroup(state, item, groupId);
      addLines(prescription, [item]);
    }
    prescription.focus(item);
  }

  @actionEvent(events._EventDeleteMedicine)
  delete({ formItem }: events._EventDeleteMedicine): void {
    // Compares the object itself, so a second line with the same medicine stays.
    this.remove((item) => item === formItem);
    this.prescription.linesChanged();
  }

  private remove(isGone: (item: PrescriptionFormItem) => boolean): void {
    const { formDetail, items } = this.prescription.state;
    if (formDetail) formDetail.prescriptionFormItems = items.filter((item) => !isGone(item));
  }

  @actionEvent(events._EventFocusItem)
  focus({ formItem }: events._EventFocusItem): void {
    this.prescription.focus(formItem);
  }

  // ------------------------------------------------------------ infusions

  @actionEvent(events._EventAddMedicineGroup)
  addInfusion(): void {
    focusedInput.current?.blur();
    addInfusion(this.prescription.state);
    this.prescription.changed();
  }

  @actionEvent(events._EventDeleteGroup)
  async deleteInfusion({ value: groupId }: events._EventDeleteGroup): Promise<void> {
    const { state } = this.prescription;
    // An infusion without medicines is deleted without asking.
    if (state.getPrescriptionItemListWithGroupId(groupId).length > 0) {
      const answer = await showQueryDialog("确认删除该组？", "", "删除");
      if (answer !== DialogIndex.positive) return;
    }
    this.remove((item) => groupOf(item) === groupId);
    // The usage has to go before the infusions are renumbered, or the deleted one would still be
    // counted among them.
    state.infusionFormUsageGroup.delete(groupId);
    numberInfusions(state);
    this.prescription.linesChanged();
  }

  // ------------------------------------------------------------ groups of western lines

  @actionEvent(events._EventModifyEditGroupState)
  changeMode({ value }: events._EventModifyEditGroupState): void {
    this.prescription.state.isEditGroup = value;
    this.prescription.update();
  }

  @actionEvent(events._EventUpdateWesternMedicineGroupIndex)
  async chooseGroup({ formItem }: events._EventUpdateWesternMedicineGroupIndex): Promise<void> {
    const { state } = this.prescription;
    const { items } = state;
    // Offers the groups in use, a new one and no group. Lines in groups 1, 1 and 2 plus an
    // ungrouped line give 1, 1, 2; if the next number is 3, the choices are 1, 2, 3 and
    // `maxGroupId`. The Set drops repeats and keeps the order of first appearance.
    const numbers = items.map(groupOf).filter((groupId) => groupId !== maxGroupId);
    const choices = [...new Set([...numbers, nextGroupId(items), maxGroupId])];
    const [chosen] =
      (await showOptionsBottomSheet({
        title: "选择分组",
        options: choices.map((groupId) => (groupId === maxGroupId ? "不分组" : `第${groupId}组`)),
        initialSelectIndexes: new Set([choices.indexOf(groupOf(formItem))]),
      })) ?? [];
    // The sheet answers with a position in `choices`, not with a group number: in a list of 1, 2,
    // 3, position 0 means group 1.
    const groupId = chosen === undefined ? undefined : choices[chosen];
    if (groupId === undefined || groupId === groupOf(formItem)) return;
    // Joined before sorting, so that the sort works with the new group.
    joinGroup(state, formItem, groupId);
    state.computedPrescriptionItemListSort();
    this.prescription.editCourse([formItem], {});
  }

  @actionEvent(events._EventDeleteWesternMedicineGroupIndex)
  dissolveGroups(): void {
    const { state } = this.prescription;
    for (const item of state.items) item.groupId = undefined;
    state.isEditGroup = false;
    this.prescription.changed();
  }
}

/**
 * Appends lines that are ready to use: `add` has set the group beforehand. Without a form, nothing
 * is added and the caller isn't told.
 */
export function addLines(prescription: OpenPrescription, added: readonly PrescriptionFormItem[]): void {
  const { formDetail, chineseForm, items, chineseMedicineSpecType } = prescription.state;
  if (!formDetail) return;
  // Only the first of the added lines is looked at, so herbs added together should be of one kind.
  const spec = ChineseMedicineSpecType.typeFromName(added[0]?.cMSpec);
  // the first herb decides whether the prescription consists of pieces or granules
  if (chineseForm && items.length === 0 && spec !== chineseMedicineSpecType) takeSpec(prescription, chineseForm, spec);
  formDetail.prescriptionFormItems = [...items, ...added];
  prescription.linesChanged();
}
