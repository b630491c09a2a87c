/*
 * Reads a dispensing sheet, keeps it current and holds what the pharmacist chooses and types on
 * it. Construction dispatches the init event, which starts reading the settings and then the
 * sheet; each later reload waits for the same settings. Two versions of the sheet are kept: the
 * one in the state is edited, and `received` stays as it was read, so that a reload can tell edits
 * from changes made elsewhere. If readings overlap, only the latest may touch the state. Refund
 * locks on the visit are followed too, and the end of one triggers a reload that keeps the
 * choices.
 */
import { type PatientOrderLockDetail, PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { Employee } from "@/data/employee";
import { VisitLocks } from "@/data/patient-order/visit-locks";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { ModuleIds } from "@/user-center/clinic";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import type { DispensingForm } from "../../data/dispensing-form";
import type { DispensingFormItem } from "../../data/dispensing-form-item";
import { DispensingSheet } from "../../data/dispensing-sheet";
import { PharmacyDataAgent } from "../../data/pharmacy-data-agent";
import { isChosen, isDispensable, keepChoices, setChosen, startCounts } from "./dispensing-choice";
import * as events from "./sheet-events";
import { ScrollToFocusItemState, State } from "./sheet-state";

/** The sheet at hand: how it is read, who keeps it locked, and what of it is handed over next. */
export abstract class SheetBloc extends DeferredUpdateBloc<State> {
  /**
   * A single mutable object for the life of the page. Handlers change it in place and then call
   * `update`, so a change without that call doesn't announce itself.
   */
  protected readonly innerState = new State();
  /**
   * Set once by the init event and awaited by each reload, so the sheet isn't prepared before the
   * settings are there.
   */
  private settings: Promise<void> | undefined;
  /**
   * The promise of the latest reading, used only as a token: a reload that finds another one here
   * after waiting has been overtaken and must leave the state alone.
   */
  private reading: unknown;
  /** as the service has sent it, while the pharmacist works on the one in the state */
  protected received: DispensingSheet | undefined;
  private readonly locks = new VisitLocks((key, lock) => this.followLock(key, lock));

  constructor(protected readonly invoiceId: string) {
    super();
    this.addDisposable(this.locks);
    // This must stay last: the handler needs `invoiceId`, the state and the locks, which are all
    // set by now. Fields of subclasses aren't set yet.
    void this.dispatch(new events._EventInit());
  }

  /**
   * Valid only once a sheet has been read. The `!` hides the undefined of the time before, so
   * callers must not run earlier.
   */
  protected get sheet(): DispensingSheet {
    return this.innerState.invoiceDetail!;
  }

  // ------------------------------------------------------------ reading

  /** Also after a failed load. */
  requestReload(): void {
    void this.dispatch(new events._EventReloadData());
  }

  @actionEvent(events._EventInit)
  protected async _mapEventInit(): Promise<void> {
    // Not awaited here, so that settings and sheet load side by side; `reload` waits for both.
    this.settings = this._initPageConfig();
    await this.reload();
  }

  @actionEvent(events._EventReloadData)
  protected async _mapEventReloadData(): Promise<void> {
    // Clearing the error along with setting `loading` lets the page show progress instead of the
    // old failure.
    Object.assign(this.innerState, { loading: true, loadError: undefined });
    this.update();
    await this.reload();
  }

  /** Each setting that can't be read leaves its field as it was: the patient is waiting. */
  private async _initPageConfig(): Promise<void> {
    const [pharmacyConfig, pharmacyInfoConfig, employeesMeConfig, pharmacists] = await Promise.all([
      OnlinePropertyConfigProvider.instance.getPharmacyConfig().catchIgnore(),
      userCenter.getInventoryChainConfig().catchIgnore(),
      ClinicAgent.getEmployeesMeConfig(true).catchIgnore(),
      ClinicAgent.getClinicEmployeesByModuleIds([ModuleIds.MODULE_ID_PHARMACY]).catchIgnore(),
    ]);
    // Employees without a status count as active, those with a status other than 1 are left out.
    // If the list can't be read, it is empty, and then no dispenser is preselected either.
    Object.assign(this.innerState, {
      ...{ pharmacyConfig, pharmacyInfoConfig, employeesMeConfig },
      drugDoctorList: pharmacists?.filter(({ status = 1 }) => status === 1) ?? [],
    });
  }

  /**
   * What was chosen and typed is lost, unless it is to be kept where nothing has changed. A sheet that can't be read any
   * more isn't shown either: others may have changed it.
   */
  protected async reload(keepsChoices = false): Promise<void> {
    const { innerState } = this;
    const reading = this.read();
    // Set before the first `await`, so a reload that starts later replaces it and this one gives
    // way.
    this.reading = reading;
    try {
      const [read] = await Promise.all([reading, this.settings]);
      if (this.reading !== reading) return;
      // The old sheet is picked up only now, so what was typed during the reading counts too. It
      // and `received` must be taken before the next two statements, which replace both.
      const { invoiceDetail: edited } = innerState;
      const { received } = this;
      Object.assign(innerState, read, { loadError: undefined });
      this.prepare();
      // Runs after `prepare`, which would otherwise overwrite the restored choices with its
      // starting counts. The first load has neither an edited nor a received sheet and skips this.
      if (keepsChoices && edited && received && !keepChoices(this.sheet, edited, received))
        void Toast.show("发药单已变化，请核对发药数量", { warning: true });
    } catch (error) {
      // A failure of an overtaken reading is ignored as well, or it would cover the result of the
      // newer one.
      if (this.reading !== reading) return;
      innerState.loadError = error;
    }
    innerState.loading = false;
    this.update();
    if (innerState.loadError) return;
    // The sheet is already on screen at this point; the visit's other sheets follow with a second
    // update. The token is tested again because a new reload may have begun in the meantime.
    const orderSheets = await this.readOrderSheets();
    if (this.reading !== reading) return;
    innerState.orderSheets = orderSheets;
    this.update();
  }

  private async read(): Promise<Pick<State, "invoiceDetail" | "operationRecords">> {
    // Only a failure to read the sheet itself rejects. Records that can't be read become an empty
    // list, so the sheet still opens.
    const [invoiceDetail, operationRecords = []] = await Promise.all([
      PharmacyDataAgent.getDispensingSheet(this.invoiceId),
      PharmacyDataAgent.getDrugOperationRecords(this.invoiceId).catchIgnore(),
    ]);
    return { invoiceDetail, operationRecords };
  }

  /** The visit's other sheets are no reason to wait for this one. */
  private async readOrderSheets(): Promise<DispensingSheet[]> {
    const { patientOrderId } = this.sheet;
    const rows =
      patientOrderId && (await PharmacyDataAgent.queryDispensingListByPatientOrderId(patientOrderId).catchIgnore());
    // A visit without an id and a failed query both end in an empty list. The rows are turned into
    // `DispensingSheet` objects because the state holds them as such.
    return (rows || []).map((row) => JsonMapper.deserialize(DispensingSheet, row));
  }

  private prepare(): void {
    const { sheet, innerState } = this;
    // The copy must be made before the counts are set and items are chosen, or `received` would
    // already contain changes made on this side.
    this.received = JsonMapper.copy(sheet);
    startCounts(sheet);
    // A sheet that is handed over only as a whole starts with its items chosen.
    if (innerState.isWholeSheetOperateEnabled) this.chooseAll(sheet.dispensingForms ?? [], true);
    innerState.selectDispenser = this.defaultDispensers();
    if (sheet.patientOrderId) void this.locks.follow(sheet.patientOrderId).catchIgnore();
  }

  /** Those who have begun to hand it over. */
  private defaultDispensers(): Employee[] {
    // If "a" and "b" have begun and the list holds "b" and "c", only "b" is preselected: whoever
    // isn't in the list of active employees is left out.
    const earlier = this.sheet.dispensedByEmployee?.map(({ id }) => id) ?? [];
    return this.innerState.drugDoctorList.filter(({ employeeId }) => employeeId && earlier.includes(employeeId));
  }

  /** Charging the patient is no reason to wait, giving him his money back is. */
  private followLock(key: PatientOrderLockType, lock: PatientOrderLockDetail | undefined): void {
    if (key !== PatientOrderLockType.chargeSheet) return;
    // A lock counts as held only with status 1 and an identity; a missing lock counts as released.
    const isHeld = lock?.status === 1 && !!lock.identity;
    if (isHeld && !lock.value?.chargeRefundOrder) return;
    // Must be read before `refundLock` is replaced in the next line. Example: a held refund lock
    // arrives and is stored; then one with another status arrives, `isHeld` is false while the
    // order was locking, so the lock is cleared and the sheet read again.
    const isOver = this.innerState.orderIsLocking && !isHeld;
    this.innerState.refundLock = isHeld ? lock : undefined;
    this.update();
    // what was refunded meanwhile must not be put together
    if (isOver) void this.reload(true);
  }

  // ------------------------------------------------------------ what is handed over next

  requestToggleItemSelect(item: DispensingFormItem): void {
    // Ignored without a message while the state doesn't allow choosing. The requests for counts
    // below have no such test.
    if (this.innerState.canChoose) void this.dispatch(new events._EventToggleItemSelect(item));
  }
  requestModifySelectAllStatus(forms: readonly DispensingForm[], status: boolean): void {
    if (this.innerState.canChoose) void this.dispatch(new events._EventModifySelectAllStatus(forms, status));
  }
  requestChangeMedicineCount(item: DispensingFormItem, count: number): void {
    void this.dispatch(new events._EventChangeMedicineCount(item, count));
  }
  requestChangeDoseCount(form: DispensingForm, count: number): void {
    void this.dispatch(new events._EventChangeDoseCount(form, count));
  }
  requestConfirmSelectDispenser(dispensers: readonly Employee[]): void {
    void this.dispatch(new events._EventConfirmSelectDispenser(dispensers));
  }

  @actionEvent(events._EventToggleItemSelect)
  protected _mapEventToggleItemSelect({ item }: events._EventToggleItemSelect): void {
    // The new value is worked out when the event is handled, not when it was requested, so two
    // quick taps cancel each other out.
    setChosen(item, !isChosen(item));
    this.update();
  }

  @actionEvent(events._EventModifySelectAllStatus)
  protected _mapEventModifySelectAllStatus({ forms, status }: events._EventModifySelectAllStatus): void {
    this.chooseAll(forms, status);
    this.update();
  }

  private chooseAll(forms: readonly DispensingForm[], isWanted: boolean): void {
    for (const item of forms.flatMap((form) => form.dispensingFormItems ?? [])) setChosen(item, isWanted);
  }

  @actionEvent(events._EventChangeMedicineCount)
  protected _mapEventChangeMedicineCount({ formItem, count }: events._EventChangeMedicineCount): void {
    formItem.unitCount = count;
    // whoever has typed an amount wants it
    setChosen(formItem, true);
    this.update();
  }

  @actionEvent(events._EventChangeDoseCount)
  protected _mapEventChangeDoseCount({ form, count }: events._EventChangeDoseCount): void {
    form.doseCount = count;
    // The dose count belongs to the form as a whole: entering 5 sets the form and its dispensable
    // items to 5, while the other items keep theirs. Unlike a typed amount, this doesn't choose
    // the items.
    for (const item of form.dispensingFormItems?.filter(isDispensable) ?? []) item.doseCount = count;
    this.update();
  }

  @actionEvent(events._EventConfirmSelectDispenser)
  protected _mapEventConfirmSelectDispenser({ data }: events._EventConfirmSelectDispenser): void {
    this.innerState.selectDispenser = data;
    this.update();
  }

  // ------------------------------------------------------------ what was done to the sheet

  requestChangeOperationRecordsStatus(isUnfolded: boolean): void {
    void this.dispatch(new events._EventChangeOperationRecordsStatus(isUnfolded));
  }

  @actionEvent(events._EventChangeOperationRecordsStatus)
  protected _mapChangeOperationRecordsStatus({ status }: events._EventChangeOperationRecordsStatus): void {
    this.innerState.operationRecordsSelected = status;
    // Emits a state of its own kind instead of calling `update`, so listeners can tell the folding
    // or unfolding of the records from an ordinary change.
    this.emitState(ScrollToFocusItemState.fromState(this.innerState));
  }
}
