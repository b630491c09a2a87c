import type { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { OneRequest } from "@/base-ui/toast/one-request";
import type { BlocEvent } from "@/bloc/bloc";
import type { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import { Completer } from "@/common-base-module/async";
import type { DisposableBag, DisposableLike } from "@/common-base-module/disposable";
import { countBags } from "@/outpatient/data/medicine/decoction-bags";
import { MedicineAddPageUtils } from "@/outpatient/data/medicine/medicine-add-page-utils";
import { expectPrice } from "@/outpatient/data/prescription/line-bargaining";
import type {
  PrescriptionChineseForm,
  PrescriptionFormItem,
  PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import { refreshUsageDays } from "../../air-pharmacy/usage-days";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import type { PrescriptionEditorOptions } from "../../invoice/bloc/sheet-pages";
import { EditorPrices } from "../../orders/editor-prices";
import { putPrescription } from "../../orders/sheet-orders";
import {
  checkPrescriptionFormItemHasExpected,
  clearLineExpected,
  clearPrescriptionFormExpected,
} from "../../utils/expected-prices";
import { linesOfForm, numberLines } from "../../utils/sheet-forms";
import { _loadVendor } from "../pharmacy/herbal-pharmacy";
import { takeOffered } from "../pharmacy/supplied-lines";
import { herbalPharmacy } from "./dispensing";
import { orderOf } from "./editor-lines";
import { ScrollToFocusItemState, State } from "./editor-state";
import { HerbSearch } from "./herb-search";
import { completeCounts, computedTisanesSack, type HerbalOrder, processOf } from "./herbal-form";
import { formListOf, writtenForm } from "./prescription-form";

/**
 * The prescription that an editor has open: its state, and what follows a change. All that the subjects of the editor
 * know of each other.
 */
export class OpenPrescription implements DisposableBag {
  /** Whether the doctor has changed the prescription. */
  hasChanged = false;
  readonly state: State;
  readonly slowStep = new OneRequest(this);
  readonly search: HerbSearch;
  /** the field that finds the next goods */
  searchInput: KivTextInput | undefined;
  private readonly prices: EditorPrices;
  private putWritten: ((form: PrescriptionWesternForm) => void) | undefined;

  constructor(
    private readonly page: DeferredUpdateBloc<State>,
    readonly options: PrescriptionEditorOptions<PrescriptionWesternForm>,
  ) {
    this.state = new State(options.type);
    this.prices = new EditorPrices(this, this.state, () => this.sheetToPrice());
    this.search = new HerbSearch(
      this.state,
      () => this.placeToSearch(),
      () => this.update(),
      options.outpatientSheetDetail.clinicId,
    );
    this.search.start().addToDisposableBag(this);
  }

  /** The sheet to which it belongs: a copy, for the service to calculate. */
  get sheet(): OutpatientInvoiceDetail {
    return this.options.outpatientSheetDetail;
  }

  /** What the opener takes over; undefined while the doctor has changed nothing. */
  get written(): PrescriptionWesternForm | undefined {
    const { formDetail } = this.state;
    if (!formDetail || !(this.hasChanged || this.putWritten)) return undefined;
    const form = writtenForm(this.state, formDetail);
    const before = JSON.stringify(form);
    this.putWritten?.(form);
    return this.hasChanged || JSON.stringify(form) !== before ? form : undefined;
  }

  /**
   * Waits for a dialog's answer. What is entered there counts as written meanwhile: `put` brings it into a copy of the
   * prescription.
   */
  whileWriting<Answer>(dialog: Promise<Answer>, put: (form: PrescriptionWesternForm) => void): Promise<Answer> {
    this.putWritten = put;
    return dialog.finally(() => {
      this.putWritten = undefined;
    });
  }

  get isDisposed(): boolean {
    return this.page.isDisposed;
  }

  get routeKey(): string {
    return this.page.routeKey;
  }

  addDisposable(item: DisposableLike): void {
    this.page.addDisposable(item);
  }

  /** Has an event handled, without waiting for it. */
  request(event: BlocEvent): void {
    void this.page.dispatch(event);
  }

  update(): void {
    this.page.update();
  }

  /** Brings a line into view, and has it take the input focus. */
  focus(item: PrescriptionFormItem): void {
    Object.assign(this.state, { currentFocusItem: item, pendingActiveFocusItem: new Completer() });
    this.page.emitState(ScrollToFocusItemState.fromState(this.state));
  }

  /** The clinic may keep pieces and granules in two pharmacies. */
  private placeToSearch(): Partial<PrescriptionChineseForm> {
    const { chineseForm, searchSpecType } = this.state;
    const { no: pharmacyNo = chineseForm?.pharmacyNo } = herbalPharmacy(this, searchSpecType) ?? {};
    return { ...chineseForm, pharmacyNo };
  }

  // ------------------------------------------------------------ what follows a change

  changed(): void {
    this.hasChanged = true;
    this.update();
  }

  /** Changes lines, and calculates their prices again if the change affects them. */
  edit(items: readonly PrescriptionFormItem[], change: (item: PrescriptionFormItem) => void): void {
    const before = items.map(orderOf);
    items.forEach(change);
    const ordered = items.filter((item, index) => orderOf(item) !== before[index]);
    if (ordered.length > 0) this.ordersChanged(ordered);
    else this.changed();
  }

  /** Changes lines, and calculates the amounts needed for the whole course. */
  editCourse(items: readonly PrescriptionFormItem[], change: Partial<PrescriptionFormItem>): void {
    this.edit(items, (item) => {
      Object.assign(item, change);
      MedicineAddPageUtils.computeMedicineUnitCount(item);
    });
  }

  /** Call it after lines were added, removed or moved. */
  linesChanged(): void {
    const { state } = this;
    state.computedPrescriptionItemListSort();
    completeCounts(state);
    if (state.chineseForm) refreshUsageDays(state.chineseForm);
    this.ordersChanged();
  }

  /** Call it after changes of how herbs are taken. Only changed doses and bags need new prices. */
  usageChanged(form: PrescriptionChineseForm, before: HerbalOrder): void {
    computedTisanesSack(form, before);
    refreshUsageDays(form);
    if (form.doseCount !== before.doseCount) this.ordersChanged(this.state.items);
    else if (processOf(form) !== processOf(before)) this.ordersChanged();
    else this.changed();
  }

  /** All prices are calculated again, because herbs are priced for all doses. */
  dosesChanged(form: PrescriptionChineseForm): void {
    countBags(form);
    refreshUsageDays(form);
    this.ordersChanged(this.state.items);
  }

  /** `items` are the lines whose prices have to be calculated again. */
  ordersChanged(items: readonly PrescriptionFormItem[] = []): void {
    const { formDetail } = this.state;
    // a bargained total was agreed for the former prescription, and is spread over its lines
    if (formDetail && (formDetail.expectedTotalPrice != null || formDetail.isTotalPriceChanged))
      clearPrescriptionFormExpected(formDetail);
    items.forEach(forgetPrice);
    this.hasChanged = true;
    this.prices.ask();
  }

  // ------------------------------------------------------------ prices

  /** Clears all bargained prices when a prescription is opened for editing. */
  forgetBargains(): void {
    const bargained = this.state.items.filter(checkPrescriptionFormItemHasExpected);
    for (const item of bargained) {
      forgetPrice(item);
      expectPrice(item, {});
    }
    if (bargained.length > 0) this.prices.ask();
  }

  /** Asks an outside pharmacy for its fees, which depend on the herbs and the doses. */
  async askOutsidePharmacy(): Promise<void> {
    const { chineseForm: form } = this.state;
    if (!form) return;
    const asked = offeredFor(form);
    const vendor = await _loadVendor(form);
    // the prescription has changed meanwhile, so another request follows
    if (!vendor || asked !== offeredFor(form)) return;
    const { processPrice, ingredientPrice } = vendor;
    Object.assign(form, { vendor, processPrice, ingredientPrice });
    takeOffered(form, vendor);
    refreshUsageDays(form);
    this.update();
  }

  /** The sheet with the prescription as it is now. */
  private async sheetToPrice(): Promise<OutpatientInvoiceDetail | undefined> {
    const { sheet, state } = this;
    const { formDetail: form, totalCount, isChinesePrescription } = state;
    if (!form || totalCount === 0) return undefined;
    await this.askOutsidePharmacy();
    if (isChinesePrescription) numberLines(form);
    putPrescription(sheet, formListOf(state), form);
    return sheet;
  }
}

/** All on which an outside pharmacy's offer depends. */
const offeredFor = (form: PrescriptionChineseForm): string =>
  [form.vendorId, form.doseCount, form.medicineStateScopeId, ...linesOfForm(form).map(orderOf)].join();

function forgetPrice(item: PrescriptionFormItem): void {
  clearLineExpected(item);
  item.totalPrice = undefined;
}
