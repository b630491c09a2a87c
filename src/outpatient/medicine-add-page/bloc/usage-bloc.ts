/*
 * Changes how medicines are taken and keeps amounts and prices in line with it. Each request
 * method wraps its arguments in an event, and the handler for that event changes the usages in the
 * group. Handlers for one line go through edit, those for an infusion through editInfusion, and
 * the two that may reach a whole group loop over linesWith. Where the amount depends on the
 * change, refreshAmount works it out before ordersChanged asks for prices.
 */
import { actionEvent } from "@/bloc/bloc";
import { maxGroupId } from "@/charge/data/charge-codes";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { ChineseUsageItemInfo } from "@/data/medicine/usage-records";
import { type MedicineAddGroup, MedicineDosageUsage, type MedicineUsage } from "../../data/medicine-usage-params";
import { InfusionPrescriptionUsage } from "../../data/prescription-forms";
import { computedAirPharmacyUSagDays, option } from "./herbs";
import * as events from "./medicine-add-events";
import { PharmacyBloc } from "./pharmacy-bloc";
import { freqNamed, takeUsageOf, typed } from "./usage-rules";

/** How western medicines and infusions are taken. */
export abstract class UsageBloc extends PharmacyBloc {
  // ------------------------------------------------------------ a line of a western prescription or an infusion

  /** Texts as the keyboards give them. In a numbered group they hold for all lines. */
  requestUpdateWesternMedicineUsage(group: MedicineAddGroup, medicine: GoodsInfo, usage: string): void {
    void this.dispatch(new events._EventUpdateWesternMedicineUsage(group, medicine, usage));
  }
  requestUpdateWesternMedicineFreq(group: MedicineAddGroup, medicine: GoodsInfo, freq: string): void {
    void this.dispatch(new events._EventUpdateWesternMedicineFreq(group, medicine, freq));
  }
  /**
   * A 0 or NaN ends up as no dosage count at all, since the handler passes it through typed.
   */
  requestUpdateWesternDosageCount(group: MedicineAddGroup, medicine: GoodsInfo, dosageCount: number): void {
    void this.dispatch(new events._EventUpdateWesternDosageCount(group, medicine, dosageCount));
  }
  requestUpdateDosageUnit(group: MedicineAddGroup, medicine: GoodsInfo, unit: string): void {
    void this.dispatch(new events._EventUpdateDosageUnit(group, medicine, unit));
  }
  requestUpdateWesternMedicineDays(group: MedicineAddGroup, medicine: GoodsInfo, days: number): void {
    void this.dispatch(new events._EventUpdateWesternMedicineDays(group, medicine, days));
  }
  /** The empty text takes the amount away. */
  requestUpdateWesternAmountUnitCount(group: MedicineAddGroup, medicine: GoodsInfo, unitCount: number | ""): void {
    void this.dispatch(new events._EventUpdateWesternAmountUnitCount(group, medicine, unitCount));
  }
  requestUpdateWesternAmountUnit(group: MedicineAddGroup, medicine: GoodsInfo, unit: string): void {
    void this.dispatch(new events._EventUpdateWesternAmountUnit(group, medicine, unit));
  }
  /**
   * An empty remark changes nothing; taking one away needs requestDeleteWesternRemark.
   */
  requestUpdateWesternRemark(group: MedicineAddGroup, medicine: GoodsInfo, remark: string): void {
    void this.dispatch(new events._EventUpdateWesternRemark(group, medicine, remark));
  }
  requestDeleteWesternRemark(group: MedicineAddGroup, medicine: GoodsInfo): void {
    void this.dispatch(new events._EventDeleteWesternRemark(group, medicine));
  }
  /** `ast`: the value of a `MedicineUsageAst`; nothing when the medicine isn't tried on the skin. */
  requestUpdateWesternMedicineAst(group: MedicineAddGroup, medicine: GoodsInfo, ast: number | undefined): void {
    void this.dispatch(new events._EventUpdateWesternMedicineAst(group, medicine, ast));
  }

  // ------------------------------------------------------------ an infusion

  requestSelectInfusionPrescriptionUsage(group: MedicineAddGroup, usage: string): void {
    void this.dispatch(new events._EventSelectInfusionPrescriptionUsage(group, usage));
  }
  requestSelectInfusionPrescriptionFreq(group: MedicineAddGroup, freq: string): void {
    void this.dispatch(new events._EventSelectInfusionPrescriptionFreq(group, freq));
  }
  requestUpdateInfusionPrescriptionDays(group: MedicineAddGroup, days: number): void {
    void this.dispatch(new events._EventUpdateInfusionPrescriptionDays(group, days));
  }
  requestUpdateInfusionPrescriptionIvgtt(group: MedicineAddGroup, ivgtt: number): void {
    void this.dispatch(new events._EventUpdateInfusionPrescriptionIvgtt(group, ivgtt));
  }

  // ------------------------------------------------------------ handlers: a line

  protected edit({ group, medicine }: events.LineEvent, change: (usage: MedicineUsage) => void): void {
    // A medicine without a usage in this group is passed over, and no prices are asked for.
    // Otherwise the change is complete before ordersChanged runs, so the form that is priced
    // already has it.
    const usage = group.inputUsages.get(medicine);
    if (!usage) return;
    change(usage);
    this.ordersChanged();
  }

  /** Makes the amount last for the course. A price that was bargained for another amount doesn't hold. */
  private refreshAmount(goodsInfo: GoodsInfo, usage: MedicineUsage): void {
    // Read before computeUnitCount overwrites it. If an amount of 2 comes out as 2 again, the
    // bargained price stays; if it comes out as 3, the price fields are cleared.
    const { unitCount } = usage;
    usage.computeUnitCount({ goodsInfo });
    if (usage.unitCount !== unitCount) this._clearAdjustmentFee(usage);
  }

  /** What is taken together is taken in the same way. */
  private linesWith({ group, medicine }: events.LineEvent): GoodsInfo[] {
    // maxGroupId marks the lines without a numbered group. They share that group but not their
    // usage, so a change there touches the one medicine alone.
    return group.groupId === maxGroupId ? [medicine] : group.selectedMedicines;
  }

  /**
   * Each line gets a usage object of its own, so a later change to one can't leak into another.
   * Amounts are worked out again just for a line without a numbered group. Prices are asked for
   * once, after the loop.
   */
  @actionEvent(events._EventUpdateWesternMedicineUsage)
  protected _mapEventUpdateWesternMedicineUsage(event: events._EventUpdateWesternMedicineUsage): void {
    for (const goods of this.linesWith(event)) {
      const usage = event.group.inputUsages.get(goods);
      if (!usage) continue;
      usage.usage = { name: event.value };
      if (event.group.groupId === maxGroupId) this.refreshAmount(goods, usage);
    }
    this.ordersChanged();
  }

  /**
   * Reaches the same lines as a change of usage, but here the amount of each one is worked out
   * again. freqNamed answers a new object per call, so the lines don't share one.
   */
  @actionEvent(events._EventUpdateWesternMedicineFreq)
  protected _mapEventUpdateWesternMedicineFreq(event: events._EventUpdateWesternMedicineFreq): void {
    for (const goods of this.linesWith(event)) {
      const usage = event.group.inputUsages.get(goods);
      if (!usage) continue;
      usage.freq = freqNamed(event.value);
      this.refreshAmount(goods, usage);
    }
    this.ordersChanged();
  }

  @actionEvent(events._EventUpdateWesternDosageCount)
  protected _mapEventUpdateWesternDosageCount(event: events._EventUpdateWesternDosageCount): void {
    this.edit(event, (usage) => {
      // The present dosage is extended, not replaced, so its unit survives: a count of 2 in mg
      // that becomes 3 is still in mg. The handler for the unit keeps the count in the same way.
      usage.dosage = Object.assign(usage.dosage ?? new MedicineDosageUsage(), { count: typed(event.value) });
      this.refreshAmount(event.medicine, usage);
    });
  }

  @actionEvent(events._EventUpdateDosageUnit)
  protected _mapEventUpdateDosageUnit(event: events._EventUpdateDosageUnit): void {
    this.edit(event, (usage) => {
      usage.dosage = Object.assign(usage.dosage ?? new MedicineDosageUsage(), { dosageUnit: event.value });
      this.refreshAmount(event.medicine, usage);
    });
  }

  /**
   * Days belong to the one line, even in a numbered group; for an infusion they are set through
   * editInfusion instead.
   */
  @actionEvent(events._EventUpdateWesternMedicineDays)
  protected _mapEventUpdateWesternMedicineDays(event: events._EventUpdateWesternMedicineDays): void {
    this.edit(event, (usage) => {
      usage.days = typed(event.value);
      this.refreshAmount(event.medicine, usage);
    });
  }

  @actionEvent(events._EventUpdateWesternAmountUnitCount)
  @actionEvent(events._EventUpdateChineseMedicineAmount)
  protected _mapEventUpdateWesternAmountUnitCount(event: events._EventUpdateWesternAmountUnitCount): void {
    this.edit(event, (usage) => {
      // The empty text and NaN take the amount away, but a 0 stays a 0, unlike in the fields that
      // go through typed.
      usage.unitCount = event.value === "" || Number.isNaN(event.value) ? undefined : event.value;
      // An amount entered by hand clears the price fields even if it equals the one before;
      // refreshAmount, by contrast, compares first.
      this._clearAdjustmentFee(usage);
      computedAirPharmacyUSagDays(event.group);
    });
  }

  @actionEvent(events._EventUpdateWesternAmountUnit)
  protected _mapEventUpdateWesternAmountUnit(event: events._EventUpdateWesternAmountUnit): void {
    // The number stays and now counts in the new unit, so the earlier price no longer fits.
    this.edit(event, (usage) => {
      usage.unit = event.value;
      this._clearAdjustmentFee(usage);
    });
  }

  @actionEvent(events._EventUpdateWesternRemark)
  protected _mapEventUpdateWesternRemark(event: events._EventUpdateWesternRemark): void {
    if (event.value) this.edit(event, (usage) => Object.assign(usage, { specialRequirement: option(event.value) }));
  }

  @actionEvent(events._EventDeleteWesternRemark)
  protected _mapEventDeleteWesternRemark(event: events._EventDeleteWesternRemark): void {
    // An empty record takes the place of the remark, so specialRequirement is still an object
    // afterwards.
    this.edit(event, (usage) => Object.assign(usage, { specialRequirement: new ChineseUsageItemInfo() }));
  }

  @actionEvent(events._EventUpdateWesternMedicineAst)
  protected _mapEventUpdateWesternMedicineAst(event: events._EventUpdateWesternMedicineAst): void {
    this.edit(event, (usage) => Object.assign(usage, { ast: event.value }));
  }

  // ------------------------------------------------------------ handlers: an infusion

  protected _initInfusionPrescriptionUsage(): InfusionPrescriptionUsage {
    // Without a configuration this is undefined, which Object.assign skips, and the usage starts
    // out bare.
    const defaults = this.innerState.westernMedicineConfig?.prescriptionInfusionDefaultValues;
    return Object.assign(new InfusionPrescriptionUsage(), defaults);
  }

  /**
   * Merges the change into the group's usage, carries it over to the lines and then asks for
   * prices. A field given as undefined overwrites the earlier value, which is how days are
   * cleared; a field left out of the change stays as it is.
   */
  private editInfusion(
    group: MedicineAddGroup,
    change: { [field in keyof InfusionPrescriptionUsage]?: InfusionPrescriptionUsage[field] | undefined },
  ): void {
    group.infusionPrescriptionUsage = Object.assign(
      group.infusionPrescriptionUsage ?? this._initInfusionPrescriptionUsage(),
      change,
    );
    this._refreshGroupMedicineAmount(group);
    this.ordersChanged();
  }

  /** All lines run in together. */
  private _refreshGroupMedicineAmount(group: MedicineAddGroup): void {
    for (const goods of group.selectedMedicines) {
      const usage = group.inputUsages.get(goods);
      if (!usage) continue;
      // The line takes the group's usage, freq and days first, so that computeUnitCount finds the
      // new values in it.
      takeUsageOf(group, usage);
      this.refreshAmount(goods, usage);
    }
  }

  @actionEvent(events._EventSelectInfusionPrescriptionUsage)
  protected _mapEventSelectInfusionPrescriptionUsage(event: events._EventSelectInfusionPrescriptionUsage): void {
    if (event.value) this.editInfusion(event.group, { usage: event.value });
  }

  @actionEvent(events._EventSelectInfusionPrescriptionFreq)
  protected _mapEventSelectInfusionPrescriptionFreq(event: events._EventSelectInfusionPrescriptionFreq): void {
    // A frequency chosen by name is stored by its code, which takeUsageOf turns back into a full
    // record for each line. Text that the configuration doesn't know serves as its own code; an
    // empty text changes nothing.
    const { en } = freqNamed(event.value) ?? {};
    if (en) this.editInfusion(event.group, { freq: en });
  }

  @actionEvent(events._EventUpdateInfusionPrescriptionDays)
  protected _mapEventUpdateInfusionPrescriptionDays(event: events._EventUpdateInfusionPrescriptionDays): void {
    this.editInfusion(event.group, { days: typed(event.value) });
  }

  @actionEvent(events._EventUpdateInfusionPrescriptionIvgtt)
  protected _mapEventUpdateInfusionPrescriptionIvgtt(event: events._EventUpdateInfusionPrescriptionIvgtt): void {
    // takeUsageOf doesn't hand ivgtt to the lines, so the value stays with the group.
    this.editInfusion(event.group, { ivgtt: typed(event.value) });
  }
}
