import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { handlersOf } from "@/bloc/bloc";
import { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import type { DispensingFormItemsSourceItemType } from "@/charge/data/charge-codes";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { PrescriptionFormItem, PrescriptionWesternForm } from "@/outpatient/data/prescription/prescription-forms";
import type { PrescriptionEditorOptions } from "../../invoice/bloc/sheet-pages";
import { BargainsAndBatches } from "./bargains-and-batches";
import * as events from "./editor-events";
import type { State } from "./editor-state";
import { Herbs } from "./herbs";
import { LinesAndGroups } from "./lines-and-groups";
import { MedicineUsages } from "./medicine-usages";
import { OpenPrescription } from "./open-prescription";
import { OpeningAndLeaving } from "./opening-and-leaving";
import { PharmacyAndPeople } from "./pharmacy-and-people";
import { SearchField } from "./search-field";
import { Templates } from "./templates";

export { ScrollToFocusItemState, State } from "./editor-state";

/**
 * Edits one prescription of a consultation sheet: western medicines, infusions or herbs. It has what the editor can ask
 * for; what then happens is in one class for each subject, listed below.
 */
export class BaseMedicineAddPageBloc extends DeferredUpdateBloc<State> {
  private readonly prescription: OpenPrescription;
  protected readonly innerState: State;

  constructor(readonly options: PrescriptionEditorOptions<PrescriptionWesternForm>) {
    super();
    this.prescription = new OpenPrescription(this, options);
    this.innerState = this.prescription.state;
    this.prescription.request(new events._EventInit());
  }

  override createEventHandlers() {
    const { prescription } = this;
    const subjects = [
      new OpeningAndLeaving(prescription),
      new LinesAndGroups(prescription),
      new SearchField(prescription),
      new MedicineUsages(prescription),
      new Herbs(prescription),
      new PharmacyAndPeople(prescription),
      new BargainsAndBatches(prescription),
      new Templates(prescription),
    ];
    return handlersOf(...subjects);
  }

  override get hasUnsavedWork(): boolean {
    return this.prescription.written !== undefined;
  }

  override get written(): PrescriptionWesternForm | undefined {
    return this.prescription.written;
  }

  // ------------------------------------------------------------ the editor

  /** Closes the editor with the edited form. */
  requestSubmit(): void {
    this.prescription.request(new events._EventSubmit());
  }
  /** Leaves the editor without a result; asks first when something was changed. */
  requestBackPage(): void {
    this.prescription.request(new events._EventBackPage());
  }
  /** Lets the doctor choose a template, and adds its lines. */
  requestCopyTemplate(): void {
    this.prescription.request(new events._EventCopyTemplate());
  }
  requestSaveTemplate(): void {
    this.prescription.request(new events._EventSaveTemplate());
  }
  requestChangeArrangement(): void {
    this.prescription.request(new events._EventChangeArrangement());
  }

  // ------------------------------------------------------------ lines and groups

  /** Adds a medicine; `group` is the number of its infusion. */
  requestAddMedicinePrescription(goodsInfo: GoodsInfo, group?: number): void {
    this.prescription.request(new events._EventAddMedicinePrescription(goodsInfo, group));
  }
  requestDeleteMedicine(formItem: PrescriptionFormItem): void {
    this.prescription.request(new events._EventDeleteMedicine(formItem));
  }
  /** Opens a line to be filled in. */
  requestFocusItem(formItem: PrescriptionFormItem): void {
    this.prescription.request(new events._EventFocusItem(formItem));
  }
  /** Adds an infusion. */
  requestAddMedicineGroup(): void {
    this.prescription.request(new events._EventAddMedicineGroup());
  }
  requestDeleteGroup(groupId: number): void {
    this.prescription.request(new events._EventDeleteGroup(groupId));
  }
  /** Starts or ends the mode in which western lines can be put into groups. */
  requestModifyEditGroupState(status: boolean): void {
    this.prescription.request(new events._EventModifyEditGroupState(status));
  }
  /** Asks to which group a western line belongs. */
  requestUpdateWesternMedicineGroupIndex(formItem: PrescriptionFormItem): void {
    this.prescription.request(new events._EventUpdateWesternMedicineGroupIndex(formItem));
  }
  /** Takes all western lines out of their groups. */
  requestDeleteWesternMedicineGroupIndex(): void {
    this.prescription.request(new events._EventDeleteWesternMedicineGroupIndex());
  }

  // ------------------------------------------------------------ the search

  /** Searches for herbs. The results are in `searchInfo` and `searchListNoStock`. */
  requestSearchGoods(keyword: string): void {
    this.prescription.request(new events._EventSearchGoods(keyword));
  }
  /** Searches among granules in place of pieces, or the reverse. */
  requestChineseSwitchType(): void {
    this.prescription.request(new events._EventChineseSwitchType());
  }
  /** Registers the search field, which gets the focus whenever the next goods can be added. */
  requestCacheSearchInput(searchInput: KivTextInput): void {
    this.prescription.request(new events._EventCacheSearchInput(searchInput));
  }
  /** Call it after a line was filled in. With `focus`, the search field gets the focus. */
  requestContinueSearch(focus: boolean): void {
    this.prescription.request(new events._EventContinueSearch(focus));
  }

  // ------------------------------------------------------------ a line; texts as the keyboards give them

  /** Usage and frequency apply to all lines of a numbered group. */
  requestUpdateWesternMedicineUsage(formItem: PrescriptionFormItem, usage: string): void {
    this.prescription.request(new events._EventUpdateWesternMedicineUsage(formItem, usage));
  }
  requestUpdateWesternMedicineFreq(formItem: PrescriptionFormItem, freq: string): void {
    this.prescription.request(new events._EventUpdateWesternMedicineFreq(formItem, freq));
  }
  requestUpdateWesternDosageCount(formItem: PrescriptionFormItem, dosage: string): void {
    this.prescription.request(new events._EventUpdateWesternDosageCount(formItem, dosage));
  }
  requestUpdateDosageUnit(formItem: PrescriptionFormItem, unit: string): void {
    this.prescription.request(new events._EventUpdateDosageUnit(formItem, unit));
  }
  requestUpdateWesternMedicineDays(formItem: PrescriptionFormItem, days: string): void {
    this.prescription.request(new events._EventUpdateWesternMedicineDays(formItem, days));
  }
  requestUpdateWesternAmountUnitCount(formItem: PrescriptionFormItem, unitCount: string): void {
    this.prescription.request(new events._EventUpdateWesternAmountUnitCount(formItem, unitCount));
  }
  requestUpdateWesternAmountUnit(formItem: PrescriptionFormItem, unit: string): void {
    this.prescription.request(new events._EventUpdateWesternAmountUnit(formItem, unit));
  }
  requestUpdateWesternRemark(formItem: PrescriptionFormItem, remark: string): void {
    this.prescription.request(new events._EventUpdateWesternRemark(formItem, remark));
  }
  /** Clears the remark; for a herb, how it is decocted. */
  requestDeleteWesternRemark(formItem: PrescriptionFormItem): void {
    this.prescription.request(new events._EventDeleteWesternRemark(formItem));
  }
  /** `ast` is the value of a `MedicineUsageAst`; undefined if no skin test is needed. */
  requestUpdateWesternMedicineAst(formItem: PrescriptionFormItem, ast: number | undefined): void {
    this.prescription.request(new events._EventUpdateWesternMedicineAst(formItem, ast));
  }

  /** Opens a panel that guides through the whole usage of a line. */
  requestModifyEditMedicineUsage(formItem: PrescriptionFormItem): void {
    this.prescription.request(new events._EventModifyEditMedicineUsage(formItem));
  }

  // ------------------------------------------------------------ an infusion

  /** Opens a panel that guides through what the lines of an infusion have in common. */
  requestModifyInfusionGroupUsage(groupId: number): void {
    this.prescription.request(new events._EventModifyInfusionGroupUsage(groupId));
  }
  requestUpdateInfusionPrescriptionUsage(groupId: number, change: events.InfusionChange): void {
    this.prescription.request(new events._EventUpdateInfusionPrescriptionUsage(groupId, change));
  }
  /** 0 removes the speed. */
  requestUpdateInfusionPrescriptionIvgtt(groupId: number, ivgtt: number): void {
    this.requestUpdateInfusionPrescriptionUsage(groupId, { ivgtt });
  }

  // ------------------------------------------------------------ herbs

  /** Changes the amount for one dose; `amount` is the typed text. */
  requestUpdateChineseMedicineAmount(formItem: PrescriptionFormItem, amount: string): void {
    this.prescription.request(new events._EventUpdateChineseMedicineAmount(formItem, amount));
  }
  /** Asks how the herb is decocted. */
  requestSelectChineseMedicineBoilMethod(formItem: PrescriptionFormItem): void {
    this.prescription.request(new events._EventSelectChineseMedicineBoilMethod(formItem));
  }

  /** Replaces the whole usage: fields missing in `usage` are cleared. */
  requestSelectChinesePrescriptionUsage(usage: events.ChineseUsage): void {
    this.prescription.request(new events._EventSelectChinesePrescriptionUsage(usage));
  }
  requestUpdateChinesePrescriptionDosageAmount(doseCount: number): void {
    this.prescription.request(new events._EventUpdateChinesePrescriptionDosageAmount(doseCount));
  }
  /** Opens usage, doses and processing in a sheet, at one of its tabs (`MedicineChinesePanelType`). */
  requestAddChineseMedicineUsage(tabType?: number): void {
    this.prescription.request(new events._EventAddChineseMedicineUsage(tabType));
  }
  /** Asks how the herbs are processed. */
  requestModifyProcess(): void {
    this.prescription.request(new events._EventModifyProcess());
  }
  /** Makes the prescription one of pieces or of granules. */
  requestChineseMedicineSpecType(type: ChineseMedicineSpecType): void {
    this.prescription.request(new events._EventChineseMedicineSpecType(type));
  }
  /** Asks how granules are counted: as the herbs that they stand for, or as they are. */
  requestSelectChineseGranuleOptions(): void {
    this.prescription.request(new events._EventSelectChineseGranuleOptions());
  }

  // ------------------------------------------------------------ pharmacy, people and prices

  /** Asks where the prescription is dispensed. */
  requestNewModifyPharmacyType(): void {
    this.prescription.request(new events._EventModifyPharmacyType());
  }
  /** Asks in which state an outside pharmacy hands the medicine over, and in how many bags. */
  requestUpdateMedicineStateScopedId(): void {
    this.prescription.request(new events._EventUpdateMedicineStateScopedId());
  }
  /** Asks where an outside pharmacy sends the medicine. */
  requestSelectAirExpress(): void {
    this.prescription.request(new events._EventSelectAirExpress());
  }
  /** Has one line dispensed by another of the clinic's pharmacies. */
  requestModifyMedicinePharmacy(formItem: PrescriptionFormItem, pharmacy: PharmacyListItem): void {
    this.prescription.request(new events._EventModifyMedicinePharmacy(formItem, pharmacy));
  }
  requestModifyMedicineSelfProvidedStatus(
    formItem: PrescriptionFormItem,
    status: DispensingFormItemsSourceItemType,
  ): void {
    this.prescription.request(new events._EventModifyMedicineSelfProvidedStatus(formItem, status));
  }
  /** Asks for the type of the prescription: 普通, 儿科, 麻醉 ... */
  requestSelectPrescriptionType(): void {
    this.prescription.request(new events._EventModifyPrescriptionType());
  }

  /** Shows the batches from which the medicines come. */
  requestCheckGoodsBatchInfo(): void {
    this.prescription.request(new events._EventCheckGoodsBatchInfo());
  }

  /** Requests a discount for a line: 85 means 85 % of its price. */
  requestAdjustDiscount(formItem: PrescriptionFormItem, discount: number): void {
    this.prescription.request(new events._EventAdjustDiscount(formItem, discount));
  }
  /** Requests a price for a line. Without a price, the regular one applies. */
  requestAdjustTotalPrice(formItem: PrescriptionFormItem, totalPrice: number | undefined): void {
    this.prescription.request(new events._EventAdjustTotalPrice(formItem, totalPrice));
  }
}
