import { filter } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { type PatientOrderLockDetail, PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { newsOf } from "@/bloc/page-news";
import { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { Employee } from "@/data/employee";
import { VisitLocks } from "@/data/patient-order/visit-locks";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { isRefused } from "@/net/refusal";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { ModuleIds } from "@/user-center/clinic-codes";
import { userCenter } from "@/user-center/user-center";
import type { DispensingForm } from "../../data/dispensing-form";
import type { DispensingFormItem } from "../../data/dispensing-form-item";
import { DispensingSheet } from "../../data/dispensing-sheet";
import type { DrugOperationRecord } from "../../data/operation-records";
import { PharmacyDataAgent } from "../../data/pharmacy-data-agent";
import { isChosen, isDispensable, keepChoices, setChosen, startCounts } from "./dispensing-choice";
import * as events from "./sheet-events";
import { ScrollToFocusItemState, State } from "./sheet-state";

/** Whether this employee has done something to the sheet since its records were `known`. */
export const hasOwnStep = (records: readonly DrugOperationRecord[], known: readonly DrugOperationRecord[]): boolean =>
  known.length > 0 &&
  records.some(
    ({ id, operatorId }) => operatorId === userCenter.employee?.id && !known.some((record) => record.id === id),
  );

/** The part of the sheet's BLoC that loads it, follows its locks, and holds the choice of what is handed out next. */
export abstract class DispensingSheetBloc extends DeferredUpdateBloc<State> {
  protected readonly innerState = new State();
  private settings: Promise<void> | undefined;
  private reading: Promise<void> | undefined;
  /** Whether the next sheet is shown without the choices that were made on the old one. */
  private beginsAnew = true;
  /** the sheet as the service has sent it, without the pharmacist's changes */
  protected received: DispensingSheet | undefined;
  private readonly locks = new VisitLocks((key, lock) => this.followLock(key, lock));

  constructor(protected readonly invoiceId: string) {
    super();
    this.addDisposable(this.locks);
    // colleagues charge, refund and hand out meanwhile; a sale without a registered patient belongs to no visit
    const { chargeMsgObserver } = onlineMessageManager;
    newsOf(chargeMsgObserver.pipe(filter((bill) => bill.patientOrderId === this.received?.patientOrderId)))
      .pipe(filter(() => !!this.received))
      .subscribe(() => void this.reload(true))
      .addToDisposableBag(this);
    void this.dispatch(new events._EventInit());
  }

  protected get sheet(): DispensingSheet {
    return this.innerState.invoiceDetail!;
  }

  // ------------------------------------------------------------ reading

  /** Loads the page, also for another try after a failure. */
  requestReload(): void {
    void this.dispatch(new events._EventReloadData());
  }

  @actionEvent(events._EventInit)
  protected async _mapEventInit(): Promise<void> {
    this.settings = this._initPageConfig();
    await this.reload();
  }

  @actionEvent(events._EventReloadData)
  protected async _mapEventReloadData(): Promise<void> {
    Object.assign(this.innerState, { loading: true, loadError: undefined });
    this.update();
    await this.reload();
  }

  /** Loads the settings. One that can't be loaded keeps its value, so that the patient doesn't have to wait. */
  private async _initPageConfig(): Promise<void> {
    const [pharmacyConfig, pharmacyInfoConfig, employeesMeConfig, pharmacists] = await Promise.all([
      OnlinePropertyConfigProvider.instance.getPharmacyConfig().catchIgnore(),
      userCenter.getInventoryChainConfig().catchIgnore(),
      ClinicAgent.getEmployeesMeConfig(true).catchIgnore(),
      ClinicAgent.getClinicEmployeesByModuleIds([ModuleIds.MODULE_ID_PHARMACY]).catchIgnore(),
    ]);
    Object.assign(this.innerState, {
      pharmacyConfig,
      pharmacyInfoConfig,
      employeesMeConfig,
      drugDoctorList: pharmacists?.filter(({ status = 1 }) => status === 1) ?? [],
    });
  }

  /**
   * Loads the sheet again. With `keepsChoices`, choices and quantities are kept for lines that haven't changed, and the
   * old sheet stays if no answer comes: the service refuses what has changed. Otherwise it isn't shown any more.
   */
  protected reload(keepsChoices = false): Promise<void> {
    this.beginsAnew ||= !keepsChoices;
    const reading = this.replace(() => this.reading === reading);
    this.reading = reading;
    return reading;
  }

  private async replace(isLatest: () => boolean): Promise<void> {
    const { innerState } = this;
    try {
      const [read] = await Promise.all([this.read(), this.settings]);
      // whoever waits for this waits for the newer one
      if (!isLatest()) return this.reading;
      const { invoiceDetail: edited, operationRecords: known } = innerState;
      const { received } = this;
      Object.assign(innerState, read, { loadError: undefined });
      this.prepare();
      const isSame = this.beginsAnew || !edited || !received || keepChoices(this.sheet, edited, received);
      if (!isSame && !hasOwnStep(innerState.operationRecords, known))
        void Toast.show("发药单已变化，请核对", { warning: true });
    } catch (error) {
      if (!isLatest()) return this.reading;
      if (!this.beginsAnew && !isRefused(error)) return;
      innerState.loadError = error;
    }
    this.beginsAnew = false;
    innerState.loading = false;
    this.update();
    if (innerState.loadError) return;
    const orderSheets = await this.readOrderSheets();
    if (!isLatest()) return;
    innerState.orderSheets = orderSheets;
    this.update();
  }

  private async read(): Promise<Pick<State, "invoiceDetail" | "operationRecords">> {
    const [invoiceDetail, operationRecords = []] = await Promise.all([
      PharmacyDataAgent.getDispensingSheet(this.invoiceId),
      PharmacyDataAgent.getDrugOperationRecords(this.invoiceId).catchIgnore(),
    ]);
    return { invoiceDetail, operationRecords };
  }

  /** Loads the visit's other sheets. A failure is ignored, because they aren't essential. */
  private async readOrderSheets(): Promise<DispensingSheet[]> {
    const { patientOrderId } = this.sheet;
    const rows =
      patientOrderId && (await PharmacyDataAgent.queryDispensingListByPatientOrderId(patientOrderId).catchIgnore());
    return (rows || []).map((row) => JsonMapper.deserialize(DispensingSheet, row));
  }

  private prepare(): void {
    const { sheet, innerState } = this;
    this.received = JsonMapper.copy(sheet);
    startCounts(sheet);
    if (innerState.isWholeSheetOperateEnabled) this.chooseAll(sheet.dispensingForms ?? [], true);
    if (this.beginsAnew) innerState.selectDispenser = this.defaultDispensers();
    if (sheet.patientOrderId) void this.locks.follow(sheet.patientOrderId).catchIgnore();
  }

  /** The employees who have already handed out a part of the sheet. */
  private defaultDispensers(): Employee[] {
    const earlier = this.sheet.dispensedByEmployee?.map(({ id }) => id) ?? [];
    return this.innerState.drugDoctorList.filter(({ employeeId }) => employeeId && earlier.includes(employeeId));
  }

  /** Locks the sheet while the patient gets a refund. Other operations on the bill don't matter here. */
  private followLock(key: PatientOrderLockType, lock: PatientOrderLockDetail | undefined): void {
    if (key !== PatientOrderLockType.chargeSheet) return;
    const isHeld = lock?.status === 1 && !!lock.identity;
    if (isHeld && !lock.value?.chargeRefundOrder) return;
    const isOver = this.innerState.orderIsLocking && !isHeld;
    this.innerState.refundLock = isHeld ? lock : undefined;
    this.update();
    // load the sheet again, because refunded medicines must not be handed out
    if (isOver) void this.reload(true);
  }

  // ------------------------------------------------------------ what is handed over next

  requestToggleItemSelect(item: DispensingFormItem): void {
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
    const line = this.lineOf(item);
    setChosen(line, !isChosen(line));
    this.update();
  }

  @actionEvent(events._EventModifySelectAllStatus)
  protected _mapEventModifySelectAllStatus({ forms, status }: events._EventModifySelectAllStatus): void {
    this.chooseAll(
      forms.map((form) => this.formOf(form)),
      status,
    );
    this.update();
  }

  private chooseAll(forms: readonly DispensingForm[], isWanted: boolean): void {
    for (const item of forms.flatMap((form) => form.dispensingFormItems ?? [])) setChosen(item, isWanted);
  }

  @actionEvent(events._EventChangeMedicineCount)
  protected _mapEventChangeMedicineCount({ formItem, count }: events._EventChangeMedicineCount): void {
    const line = this.lineOf(formItem);
    line.unitCount = count;
    // typing a quantity also selects the line
    setChosen(line, true);
    this.update();
  }

  @actionEvent(events._EventChangeDoseCount)
  protected _mapEventChangeDoseCount({ form: shown, count }: events._EventChangeDoseCount): void {
    const form = this.formOf(shown);
    form.doseCount = count;
    for (const item of form.dispensingFormItems?.filter(isDispensable) ?? []) item.doseCount = count;
    this.update();
  }

  @actionEvent(events._EventConfirmSelectDispenser)
  protected _mapEventConfirmSelectDispenser({ data }: events._EventConfirmSelectDispenser): void {
    this.innerState.selectDispenser = data;
    this.update();
  }

  // The sheet may have been loaded again since the pharmacist began to type.

  private formOf(shown: DispensingForm): DispensingForm {
    return this.sheet.dispensingForms?.find(({ id }) => id === shown.id) ?? shown;
  }

  private lineOf(shown: DispensingFormItem): DispensingFormItem {
    const lines = this.sheet.dispensingForms?.flatMap((form) => form.dispensingFormItems ?? []);
    return lines?.find(({ id }) => id === shown.id) ?? shown;
  }

  // ------------------------------------------------------------ what was done to the sheet

  requestChangeOperationRecordsStatus(isUnfolded: boolean): void {
    void this.dispatch(new events._EventChangeOperationRecordsStatus(isUnfolded));
  }

  @actionEvent(events._EventChangeOperationRecordsStatus)
  protected _mapChangeOperationRecordsStatus({ status }: events._EventChangeOperationRecordsStatus): void {
    this.innerState.operationRecordsSelected = status;
    this.emitState(ScrollToFocusItemState.fromState(this.innerState));
  }
}
