/*
 * Adds and removes the lines of a prescription and sorts them into infusions or groups of western
 * medicines. Request methods dispatch events, and the handlers change the lines in the shared
 * state. Whatever adds or removes a line has to end in linesChanged, which sorts the lines,
 * completes the herb counts and then has prices calculated. A group number of maxGroupId means
 * that a line belongs to no group.
 */
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { actionEvent } from "@/bloc/bloc";
import { maxGroupId } from "@/charge/data/charge-codes";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import type { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { refreshUsageDays } from "../../air-pharmacy/usage-days";
import { groupOf, nextGroupId } from "../../utils/line-groups";
import { refusesAntibiotic } from "./antibiotic-rights";
import * as events from "./editor-events";
import { addInfusion, joinGroup, newItem, numberInfusions, sameMedicine } from "./editor-lines";
import { PrescriptionHerbalBloc } from "./prescription-herbal-bloc";

/** The part of the editor that adds, removes and groups medicines. */
export abstract class PrescriptionLinesBloc extends PrescriptionHerbalBloc {
  /** Adds a medicine; `group` is the number of its infusion. */
  requestAddMedicinePrescription(goodsInfo: GoodsInfo, group?: number): void {
    void this.dispatch(new events._EventAddMedicinePrescription(goodsInfo, group));
  }
  requestDeleteMedicine(formItem: PrescriptionFormItem): void {
    void this.dispatch(new events._EventDeleteMedicine(formItem));
  }
  /** Opens a line to be filled in. */
  requestFocusItem(formItem: PrescriptionFormItem): void {
    void this.dispatch(new events._EventFocusItem(formItem));
  }
  /** Adds an infusion. */
  requestAddMedicineGroup(): void {
    void this.dispatch(new events._EventAddMedicineGroup());
  }
  requestDeleteGroup(groupId: number): void {
    void this.dispatch(new events._EventDeleteGroup(groupId));
  }
  /** Starts or ends the mode in which western lines can be put into groups. */
  requestModifyEditGroupState(status: boolean): void {
    void this.dispatch(new events._EventModifyEditGroupState(status));
  }
  /** Asks to which group a western line belongs. */
  requestUpdateWesternMedicineGroupIndex(formItem: PrescriptionFormItem): void {
    void this.dispatch(new events._EventUpdateWesternMedicineGroupIndex(formItem));
  }
  /** Takes all western lines out of their groups. */
  requestDeleteWesternMedicineGroupIndex(): void {
    void this.dispatch(new events._EventDeleteWesternMedicineGroupIndex());
  }

  @actionEvent(events._EventAddMedicinePrescription)
  protected _mapEventAddMedicinePrescription({ goodsInfo, group }: events._EventAddMedicinePrescription): void {
    const { innerState } = this;
    if (refusesAntibiotic(goodsInfo, this.options.allowAntibiotic)) return;
    // With 3 entries in infusionFormUsageGroup and no group given, the medicine goes into group 3.
    // Outside infusions a given group is ignored.
    const groupId = innerState.isInfusionPrescription ? (group ?? innerState.infusionFormUsageGroup.size) : maxGroupId;
    // the same western medicine may be on the prescription twice, taken in two ways
    const mates = innerState.isWesternPrescription ? [] : innerState.getPrescriptionItemListWithGroupId(groupId);
    // Only lines of the same group are compared, so one medicine may be in two infusions. Within a
    // group a second request adds nothing and merely focuses the line that is there.
    const present = sameMedicine(mates, goodsInfo);
    const item = present ?? newItem(goodsInfo, this.pharmacyFor(goodsInfo), innerState.isInfusionPrescription);
    if (!present) {
      // The line gets its group before it enters the list, because addItems sorts the lines.
      joinGroup(innerState, item, groupId);
      this.addItems([item]);
    }
    this.focus(item);
  }

  protected addItems(added: readonly PrescriptionFormItem[]): void {
    const { formDetail, chineseForm, items } = this.innerState;
    if (!formDetail) return;
    // Only the first added line is read, and it counts only while the prescription is empty. A
    // granule added to a prescription that already has pieces doesn't switch its specification.
    const spec = ChineseMedicineSpecType.typeFromName(added[0]?.cMSpec);
    // the first herb decides whether the prescription consists of pieces or granules
    if (chineseForm && items.length === 0 && spec !== this.innerState.chineseMedicineSpecType) {
      this.takeSpec(chineseForm, spec);
    }
    formDetail.prescriptionFormItems = [...items, ...added];
    this.linesChanged();
  }

  /** Call it after lines were added, removed or moved. */
  protected linesChanged(): void {
    const { innerState } = this;
    innerState.computedPrescriptionItemListSort();
    // New herbs need their counts before usage days and prices are worked out from them.
    this.completeCounts();
    if (innerState.chineseForm) refreshUsageDays(innerState.chineseForm);
    this.ordersChanged();
  }

  @actionEvent(events._EventDeleteMedicine)
  protected _mapEventDeleteMedicine({ formItem }: events._EventDeleteMedicine): void {
    // Lines are compared by identity, so a second line with the same medicine stays.
    this.removeItems((item) => item === formItem);
    this.linesChanged();
  }

  /**
   * Refreshes nothing by itself: the caller must follow it with linesChanged.
   */
  private removeItems(isGone: (item: PrescriptionFormItem) => boolean): void {
    const { formDetail, items } = this.innerState;
    if (formDetail) formDetail.prescriptionFormItems = items.filter((item) => !isGone(item));
  }

  @actionEvent(events._EventFocusItem)
  protected _mapEventFocusItem({ formItem }: events._EventFocusItem): void {
    this.focus(formItem);
  }

  // ------------------------------------------------------------ infusions

  @actionEvent(events._EventAddMedicineGroup)
  protected _EventAddMedicineGroup(): void {
    focusedInput.current?.blur();
    addInfusion(this.innerState);
    // Sorting and prices wait until a medicine joins the infusion.
    this.changed();
  }

  @actionEvent(events._EventDeleteGroup)
  protected async _mapEventDeleteGroup({ value: groupId }: events._EventDeleteGroup): Promise<void> {
    const { innerState } = this;
    // An empty infusion is deleted without a question. With lines in it, any answer but the
    // positive one keeps it.
    if (innerState.getPrescriptionItemListWithGroupId(groupId).length > 0) {
      const answer = await showQueryDialog("确认删除该组？", "", "删除");
      if (answer !== DialogIndex.positive) return;
    }
    this.removeItems((item) => groupOf(item) === groupId);
    innerState.infusionFormUsageGroup.delete(groupId);
    // Runs once the lines and the usage entry are both gone. Adding a medicine takes the map's
    // size as the default group, so the numbers may have no gaps: with only 1 and 3 left, size 2
    // would name no infusion.
    numberInfusions(innerState);
    this.linesChanged();
  }

  // ------------------------------------------------------------ groups of western lines

  @actionEvent(events._EventModifyEditGroupState)
  protected _mapEventModifyEditGroupState({ value }: events._EventModifyEditGroupState): void {
    this.innerState.isEditGroup = value;
    // Switching the mode isn't a change to the prescription, so hasChanged stays untouched.
    this.update();
  }

  @actionEvent(events._EventUpdateWesternMedicineGroupIndex)
  protected async _mapEventUpdateWesternMedicineGroupIndex({
    formItem,
  }: events._EventUpdateWesternMedicineGroupIndex): Promise<void> {
    const { items } = this.innerState;
    const numbers = items.map(groupOf).filter((groupId) => groupId !== maxGroupId);
    // Lines in groups 1, 1 and 2 offer 1, 2, the number from nextGroupId and, last, no group. The
    // set drops repeated numbers.
    const choices = [...new Set([...numbers, nextGroupId(items), maxGroupId])];
    const [chosen] =
      (await showOptionsBottomSheet({
        title: "选择分组",
        options: choices.map((groupId) => (groupId === maxGroupId ? "不分组" : `第${groupId}组`)),
        initialSelectIndexes: new Set([choices.indexOf(groupOf(formItem))]),
      })) ?? [];
    // The sheet answers with a position, which is turned back into a group number. A dismissed
    // sheet or the line's present group changes nothing.
    const groupId = chosen === undefined ? undefined : choices[chosen];
    if (groupId === undefined || groupId === groupOf(formItem)) return;
    joinGroup(this.innerState, formItem, groupId);
    // Sorted before editCourse, so that it meets the lines in their new order; its change is empty
    // because joinGroup has already set the group.
    this.innerState.computedPrescriptionItemListSort();
    this.editCourse([formItem], {});
  }

  @actionEvent(events._EventDeleteWesternMedicineGroupIndex)
  protected _mapEventDeleteWesternMedicineGroupIndex(): void {
    // The lines keep their places, as nothing is sorted here.
    for (const item of this.innerState.items) item.groupId = undefined;
    this.innerState.isEditGroup = false;
    this.changed();
  }
}
