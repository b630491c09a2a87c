/*
 * Handles the herbs of a prescription: their amounts and decoction, the number of doses, the
 * processing, and the change between specification types. The request methods only dispatch
 * events; the handlers bound by `actionEvent` do the work on the shared `innerState` and the
 * herbal usage. Dialogs work on copies, so closing one changes nothing. Whatever affects the doses
 * ends in `dosesChanged`, which brings the dependent values up to date.
 */
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { MedicineUsagePicker } from "@/base-ui/widgets/medicine/medicine-usage-picker";
import { actionEvent } from "@/bloc/bloc";
import { totalBags } from "@/charge/data/process-rules";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { ChineseMedicineConfigProvider } from "@/data/medicine/usage-config";
import { ChinesePrescriptionProcessingInfoRsp } from "../../data/prescription-forms";
import { editorPages as pages } from "./editor-pages";
import { _fillChineseUsage, _trans, computedAirPharmacyUSagDays } from "./herbs";
import * as events from "./medicine-add-events";
import { SearchBloc } from "./search-bloc";
import { typed } from "./usage-rules";

/** The herbs of a prescription, and how they are prepared and taken. */
export abstract class HerbalBloc extends SearchBloc {
  // ------------------------------------------------------------ a herb

  /** The empty text takes the amount away. */
  requestUpdateChineseMedicineAmount(medicine: GoodsInfo, unitCount: number | ""): void {
    // The event carries the group as it is at the time of the call, so its handler needn't look it
    // up later.
    void this.dispatch(new events._EventUpdateChineseMedicineAmount(this.herbs, medicine, unitCount));
  }
  /** Asks how the herb is decocted. */
  requestSelectChineseMedicineBoilMethod(medicine: GoodsInfo): void {
    void this.dispatch(new events._EventSelectChineseMedicineBoilMethod(this.herbs, medicine));
  }

  // ------------------------------------------------------------ the herbal prescription

  /** The number of doses. */
  requestUpdateChinesePrescriptionDosageAmount(dosageCount: number): void {
    void this.dispatch(new events._EventUpdateChinesePrescriptionDosageAmount(dosageCount));
  }
  /** Opens all of these fields in a dialog, at one of its tabs. */
  requestAddChineseMedicineUsage(tabType?: number): void {
    void this.dispatch(new events._EventAddChineseMedicineUsage(tabType));
  }
  /** Makes the prescription one of pieces or of granules. */
  requestChineseMedicineSpecType(type: ChineseMedicineSpecType): void {
    void this.dispatch(new events._EventChineseMedicineSpecType(type));
  }
  /** Asks how the herbs are processed. */
  requestModifyProcess(): void {
    void this.dispatch(new events._EventModifyProcess());
  }

  // ------------------------------------------------------------ handlers: herbs

  @actionEvent(events._EventSelectChineseMedicineBoilMethod)
  protected async _mapEventSelectChineseMedicineBoilMethod(event: events.LineEvent): Promise<void> {
    // A herb without a usage opens the picker with nothing chosen.
    const { specialRequirement } = event.group.inputUsages.get(event.medicine) ?? {};
    const chosen = await MedicineUsagePicker.chooseChineseSpecialRequirement(specialRequirement);
    // Only this one field is overwritten; the rest of the herb's usage stays.
    if (chosen) this.edit(event, (usage) => Object.assign(usage, { specialRequirement: chosen }));
  }

  /**
   * The bags per dose may stand in the processing record, in the herbal usage or in both, so each
   * gets its total from its own number and the common dose count. With 2 bags per dose and 7
   * doses, `totalBags` is given 2 and 7.
   */
  private countBags(): void {
    const { herbalUsage } = this;
    for (const record of [this.innerState.process, herbalUsage]) {
      // A missing or zero number leaves the former total as it is.
      if (!record?.processBagUnitCount || !herbalUsage.count) continue;
      record.totalProcessCount = totalBags(record.processBagUnitCount, herbalUsage.count);
    }
  }

  @actionEvent(events._EventUpdateChinesePrescriptionDosageAmount)
  protected _mapEventUpdateChinesePrescriptionDosageAmount(
    event: events._EventUpdateChinesePrescriptionDosageAmount,
  ): void {
    // The count must be stored before `dosesChanged`, because the bags are computed from it.
    Object.assign(this.herbalUsage, { count: typed(event.value) });
    this.dosesChanged();
  }

  /** Prices of herbs are for all doses. */
  private dosesChanged(): void {
    // Runs on values that are already stored, so callers assign first. `ordersChanged` comes last,
    // when bags, fees and days fit the new doses.
    this.countBags();
    for (const usage of this.herbs.inputUsages.values()) this._clearAdjustmentFee(usage);
    computedAirPharmacyUSagDays(this.herbs);
    this.ordersChanged();
  }

  @actionEvent(events._EventAddChineseMedicineUsage)
  protected async _mapEventAddChineseMedicineUsage({ value }: events._EventAddChineseMedicineUsage): Promise<void> {
    const { process } = this.innerState;
    const edited = await pages.chineseUsage({
      tabType: value,
      chinesePrescriptionUsage: JsonMapper.copy(this.herbalUsage),
      process: process && JsonMapper.copy(process),
      accepted: this.herbs.vendor?.businessScopeConfig,
    });
    if (!edited) return;
    // The answer replaces the whole usage object, so a reference taken before the dialog opened is
    // out of date from here on.
    this.herbs.chinesePrescriptionUsage = edited.medicine;
    // An answer without a processing record keeps the present one.
    if (edited.process) this.innerState.process = edited.process;
    this.dosesChanged();
  }

  @actionEvent(events._EventModifyProcess)
  protected async _mapEventModifyProcess(): Promise<void> {
    // A prescription without processing starts from an empty record, which enters the state only
    // if the dialog answers.
    const process = JsonMapper.copy(this.innerState.process ?? new ChinesePrescriptionProcessingInfoRsp());
    const edited = await pages.processing({
      chinesePrescriptionUsage: JsonMapper.copy(this.herbalUsage),
      process,
    });
    if (!edited) return;
    this.innerState.process = edited;
    // The doses are the same as before, so fees and days needn't be computed again.
    this.changed();
  }

  @actionEvent(events._EventChineseMedicineSpecType)
  protected async _EventChineseMedicineSpecType({ value }: events._EventChineseMedicineSpecType): Promise<void> {
    // Choosing the present type again would otherwise convert the herbs and clear their adjusted
    // fees for nothing.
    if (value === this.innerState.chineseMedicineSpecType) return;
    try {
      // The herbs are converted before any type is stored. If `_trans` answers nothing or throws,
      // the usage and the search keep their former type; an error is shown as well.
      if (!(await this.slowStep.run("正在转换", () => _trans(this.herbs, value)))) return;
    } catch (error) {
      await showConfirmDialog("转换失败", errorSummary(error));
      return;
    }
    this.herbalUsage.specificationType = value;
    this.innerState.searchSpecType = value;
    // The defaults are looked up for the new type, so that the usage is filled to match the
    // converted herbs.
    _fillChineseUsage(this.herbalUsage, ChineseMedicineConfigProvider.getChinesePRWithSpecification(value));
    this.dosesChanged();
    // Results found so far belong to the former type; `searchSpecType` is set above, before the
    // search is repeated.
    this.searchAgain();
    this._searchInput?.focus();
  }
}
