/*
 * Keeps the list of medicines and its groups in step with what the doctor does. Requests dispatch
 * an event with the group and goods it concerns, and the handler tied to that event class changes
 * `innerState`. Handlers that add, remove or move goods end in `linesChanged`, which tidies the
 * groups before it works out what depends on them. Western groups are told apart by `groupId`:
 * `maxGroupId` marks the loose lines that belong to no group, other numbers are real groups.
 */
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { actionEvent } from "@/bloc/bloc";
import { maxGroupId } from "@/charge/data/charge-codes";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { type MedicineAddGroup, MedicineDosageUsage, MedicineUsage } from "../../data/medicine-usage-params";
import { addLine, moveLine, newGroup, nextGroupId, ordered, removeLine, sameMedicine } from "./editor-groups";
import { HerbalBloc } from "./herbal-bloc";
import { computedAirPharmacyUSagDays } from "./herbs";
import * as events from "./medicine-add-events";
import { takeUsageOf } from "./usage-rules";

/** Which medicines are on the prescription, and which of them belong together. */
export abstract class LinesBloc extends HerbalBloc {
  /** Adds a herb. */
  requestAddSelectList(medicine: GoodsInfo): void {
    this.requestAddMedicinePrescription(medicine, this.herbs);
  }
  requestAddMedicinePrescription(medicine: GoodsInfo, group: MedicineAddGroup): void {
    void this.dispatch(new events._EventAddMedicinePrescription(group, medicine));
  }
  /** Without a group it is a herb. */
  requestDeleteMedicine(group: MedicineAddGroup | undefined, medicine: GoodsInfo): void {
    void this.dispatch(new events._EventDeleteMedicine(group ?? this.herbs, medicine));
  }
  requestFocusItem(group: MedicineAddGroup, medicine: GoodsInfo): void {
    void this.dispatch(new events._EventFocusItem(group, medicine));
  }
  /** Adds an infusion. */
  requestAddMedicineGroup(): void {
    void this.dispatch(new events._EventAddMedicineGroup());
  }
  requestDeleteGroup(group: MedicineAddGroup): void {
    void this.dispatch(new events._EventDeleteGroup(group));
  }
  /** `status`: western lines can be put into groups. */
  requestModifyEditGroupState(status: boolean): void {
    void this.dispatch(new events._EventModifyEditGroupState(status));
  }
  /** Asks to which group a western line belongs. */
  requestUpdateWesternMedicineGroupIndex(group: MedicineAddGroup, medicine: GoodsInfo): void {
    void this.dispatch(new events._EventUpdateWesternMedicineGroupIndex(group, medicine));
  }
  /** Takes all western lines out of their groups. */
  requestDeleteWesternMedicineGroupIndex(): void {
    void this.dispatch(new events._EventDeleteWesternMedicineGroupIndex());
  }

  @actionEvent(events._EventAddMedicinePrescription)
  protected _mapEventAddMedicinePrescription({ group, medicine }: events._EventAddMedicinePrescription): void {
    // the same western medicine may be taken in two ways
    const present = this.innerState.isWesternPrescription ? undefined : sameMedicine(group, medicine);
    // A herb or infusion medicine that is already there is only focused, so its usage and amount
    // stay as they were.
    const goods = present ?? addLine(group, medicine, this.newUsage(group, medicine));
    if (!present) this.linesChanged();
    this.focus(group, goods);
  }

  /**
   * The line starts in the first unit of sale. Herbs stop there; other lines also get a dosage
   * unit and follow the usage of the group they join.
   */
  private newUsage(group: MedicineAddGroup, goods: GoodsInfo): MedicineUsage {
    const usage = new MedicineUsage();
    usage.unit = goods.sellUnits[0];
    usage.pharmacyInfo = this.pharmacyFor(goods);
    if (!this.innerState.isChinesePrescription) {
      usage.dosage = Object.assign(new MedicineDosageUsage(), { dosageUnit: goods.usageUnits[0] });
      takeUsageOf(group, usage);
    }
    return usage;
  }

  /** Adds and removes goods, so that all that follows from them is worked out anew. */
  protected linesChanged(): void {
    const { innerState } = this;
    // a numbered group without lines is none
    if (innerState.isWesternPrescription) {
      // Deleting the last line of group 1 removes group 1, while the loose group stays even when
      // empty, because other handlers look it up without a check.
      innerState.groups = ordered(
        innerState.groups.filter(
          ({ groupId, selectedMedicines }) => groupId === maxGroupId || selectedMedicines.length,
        ),
      );
    }
    // The days depend on the summed weight of the herbs, so they are stale once a herb comes or
    // goes. For a pharmacy type other than `air` the call returns at once.
    if (innerState.isChinesePrescription) computedAirPharmacyUSagDays(this.herbs);
    this.ordersChanged();
  }

  @actionEvent(events._EventDeleteMedicine)
  protected _mapEventDeleteMedicine({ group, medicine }: events._EventDeleteMedicine): void {
    removeLine(group, medicine);
    this.linesChanged();
  }

  @actionEvent(events._EventFocusItem)
  protected _mapEventFocusItem({ group, medicine }: events._EventFocusItem): void {
    this.focus(group, medicine);
  }

  // ------------------------------------------------------------ infusions

  @actionEvent(events._EventAddMedicineGroup)
  protected _EventAddMedicineGroup(): void {
    focusedInput.current?.blur();
    const group = newGroup();
    // The group gets its usage before it enters the state, so that lines added to it have
    // something to follow.
    this._initMedicineGroup(group);
    this.innerState.groups.push(group);
    this.changed();
  }

  protected _initMedicineGroup(group: MedicineAddGroup): void {
    // A usage that is already set stays, so this can run over old and new groups alike.
    group.infusionPrescriptionUsage ??= this._initInfusionPrescriptionUsage();
  }

  @actionEvent(events._EventDeleteGroup)
  protected async _mapEventDeleteGroup({ group }: events._EventDeleteGroup): Promise<void> {
    // An empty group goes without a question. With lines in it, closing the dialog in another way
    // than by its positive button keeps the group.
    if (group.selectedMedicines.length > 0) {
      const answer = await showQueryDialog("确认删除该组？", "", "删除");
      if (answer !== DialogIndex.positive) return;
    }
    // Filters the list as it is after the answer, so a group that was added or deleted while the
    // dialog was open is respected.
    this.innerState.groups = this.innerState.groups.filter((one) => one !== group);
    // Must come before `linesChanged`: deleting the last group would otherwise leave none to add
    // to.
    this.completeGroups();
    this.linesChanged();
  }

  /** There always is a group into which goods can be added. */
  protected completeGroups(): void {
    const { innerState } = this;
    const { groups } = innerState;
    if (innerState.isWesternPrescription) {
      // every line has its own, whatever the first one says
      for (const group of groups) group.infusionPrescriptionUsage = undefined;
      const hasLoose = groups.some(({ groupId }) => groupId === maxGroupId);
      // A western prescription needs the loose group in particular; numbered groups alone are not
      // enough.
      innerState.groups = ordered(hasLoose ? groups : [...groups, newGroup(maxGroupId)]);
    } else if (groups.length === 0) groups.push(newGroup());
    // Covers the group that may just have been pushed above.
    if (innerState.isInfusionPrescription) for (const group of groups) this._initMedicineGroup(group);
  }

  // ------------------------------------------------------------ groups of western lines

  @actionEvent(events._EventModifyEditGroupState)
  protected _mapEventModifyEditGroupState({ value }: events._EventModifyEditGroupState): void {
    this.innerState.isEditGroup = value;
    this.update();
  }

  @actionEvent(events._EventUpdateWesternMedicineGroupIndex)
  protected async _mapEventUpdateWesternMedicineGroupIndex({ group, medicine }: events.LineEvent): Promise<void> {
    const { groups } = this.innerState;
    const numbered = groups.filter(({ groupId }) => groupId !== maxGroupId);
    // Existing groups come first, then one new group, then the loose one. With only loose lines
    // the sheet offers 第1组 and 不分组. The order matters, since the answer is an index into this
    // list.
    const choices = [...numbered, newGroup(nextGroupId(groups)), groups.find(({ groupId }) => groupId === maxGroupId)!];
    const chosen = await showOptionsBottomSheet({
      title: "选择分组",
      options: choices.map(({ groupId }) => (groupId === maxGroupId ? "不分组" : `第${groupId}组`)),
      initialSelectIndexes: new Set([choices.indexOf(group)]),
    });
    // No choice gives no target, and choosing the present group changes nothing.
    const target = chosen && choices[chosen[0]!];
    if (!target || target === group) return;
    // The new group was only an offer until now; it joins the list once it is chosen.
    if (!groups.includes(target)) groups.push(target);
    const usage = group.inputUsages.get(medicine);
    // The line takes over how the target group is taken before it moves there, so the group stays
    // uniform.
    if (usage) takeUsageOf(target, usage);
    moveLine(medicine, group, target);
    // Also drops the group that the line has left, if that was its last line.
    this.linesChanged();
  }

  @actionEvent(events._EventDeleteWesternMedicineGroupIndex)
  protected _mapEventDeleteWesternMedicineGroupIndex(): void {
    const { groups } = this.innerState;
    const loose = groups.find(({ groupId }) => groupId === maxGroupId)!;
    for (const group of groups) {
      // No usage is taken over here: lines that shared a frequency keep it, but from now on they
      // change separately.
      if (group !== loose) for (const goods of group.selectedMedicines) moveLine(goods, group, loose);
    }
    this.innerState.isEditGroup = false;
    // The numbered groups are empty by now and are filtered out.
    this.linesChanged();
  }
}
