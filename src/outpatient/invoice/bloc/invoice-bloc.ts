import { debounceTime, filter, merge, Subject } from "rxjs";
import { AppState } from "@/base-business/app-state";
import { errorSummary } from "@/base-business/error-text";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { assignPresent } from "@/common-base-module/merge";
import type { OutpatientConfig } from "@/data/medical-record/field-config";
import { Patient } from "@/data/patient/patient";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { isOn } from "@/data/settings/switches";
import { userCenter } from "@/user-center/user-center";
import { type DraftSheet, OutpatientDraftManager, type SharedParts } from "../../data/consultation-drafts";
import type { DispensingPlace, OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { OutpatientContentRefKey } from "../../data/outpatient-constants";
import { untouchedVisits } from "../../data/untouched-visits";
import { OutpatientPreference } from "../../doctor-picker/outpatient-preference";
import { dispenseInClinic, isPreparedOutside } from "../../medicine-add-page/pharmacy/herbal-pharmacy";
import { lacksNarcoticPeople } from "../../narcotic-info/narcotic-people";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { formsOf, linesOfForm, type SheetForm } from "../../utils/sheet-forms";
import { recordRows, shownRows } from "../page/record-rows";
import { confirmSignature } from "./ca-signature";
import { sheetToSend } from "./copied-forms";
import * as events from "./invoice-events";
import type { SheetDoctor } from "./invoice-state";
import { MedicalRecordCheckDialog } from "./medical-record-check-dialog";
import { newSheet, usualDoctor } from "./new-sheet";
import { NewVisit } from "./new-visit";
import { OutpatientActionsBloc } from "./outpatient-actions-bloc";
import { loadPageConfig } from "./page-config";
import { lacksAge, missingField, problemOfOrders } from "./sheet-check";
import { identify, putPrescription, takePaidForms } from "./sheet-orders";
import {
  besideRecord,
  deleteIfEmpty,
  followWithdrawal,
  isWalkIn,
  loadStored,
  loadVersions,
  resumed,
  type SheetVersions,
  sharedParts,
  takeChanges,
} from "./sheet-versions";
import { OutdatedSheetError, StoredSheet } from "./stored-sheet";
import { emptied, isWritten } from "./written-record";

export { ScrollToFocusItemState, State } from "./invoice-state";

/** What is opened: a sheet handed over whole, a local draft, a sheet of the service, or, without any of them, a new one. */
export interface InvoiceOptions {
  detailData?: OutpatientInvoiceDetail | undefined;
  draftId?: string | undefined;
  outpatientId?: string | undefined;
  /** the registration by which the patient has come */
  registrationSheetId?: string | undefined;
  /** Whether the page first asks what to add. */
  prescribe?: boolean | undefined;
}

const drafts = OutpatientDraftManager.clinicInstance;
const workplace = (): string => `${userCenter.clinic?.clinicId} ${userCenter.employee?.id}`;

/**
 * The doctor's consultation sheet, from the moment it is opened until the visit ends or the page is left. Its chain,
 * one subject each: `OutpatientSheetBloc`, `OutpatientRecordBloc`, `OutpatientPrescriptionBloc`,
 * `OutpatientActionsBloc`.
 */
export class OutPatientInvoicePageBloc extends OutpatientActionsBloc {
  private readonly edits = new Subject<void>();
  private isFinishing = false;
  private readonly workplace = workplace();
  /** what `besideRecord` gives for the service's version of the sheet */
  private storedBesideRecord = "";
  /** what others may change, as it was when the doctor began */
  private found: SharedParts | undefined;
  private readonly stored = new StoredSheet();
  private readonly newVisit = new NewVisit(this.slowStep);

  constructor(private readonly options: InvoiceOptions = {}) {
    super();
    const leavesForeground = AppState.foregroundState.pipe(filter((isInForeground) => !isInForeground));
    merge(this.edits.pipe(debounceTime(500)), leavesForeground)
      .pipe(filter(() => !!this.innerState.detailData))
      .subscribe(() => void this.keepDraft())
      .addToDisposableBag(this);
    onlineMessageManager
      .follow(onlineMessageManager.outpatientMsgObserver, ({ id }) => id === this.innerState.detailData?.id)
      .pipe(filter(() => !!this.innerState.detailData?.id))
      .subscribe(() => void this.followOthers())
      .addToDisposableBag(this);
    this.requestLoad();
  }

  /** Loads the page, also for another try after a failure. */
  requestLoad(): void {
    void this.dispatch(new events._EventInit());
  }
  /** Loads the sheet again. With `needConform`, it asks first if there are unsaved changes. */
  requestFreshInit(needConform = false): void {
    void this.dispatch(new events._EventFreshInit(needConform));
  }
  requestChangeSetting(config: OutpatientConfig): void {
    void this.dispatch(new events._EventChangeSetting(config));
  }

  /** Takes a finished sheet back into editing. */
  requestModifyTap(): void {
    void this.dispatch(new events._EventModifyTap());
  }
  /** Leaves the page; a visit that has begun stays as a draft. */
  requestBack(): void {
    void this.dispatch(new events._EventBack());
  }
  /** Ends the visit. While the bill is being paid, only the medical record is stored. */
  submitChanges(): void {
    const { notLockingIsEditing, orderIsLocking, canEditMedical } = this.innerState;
    if (!notLockingIsEditing) return;
    const isRecordOnly = orderIsLocking && canEditMedical;
    void this.dispatch(isRecordOnly ? new events._EventSaveMedical() : new events._EventFinishTap());
  }
  /** Stores what an assistant has asked the patient; the patient goes on waiting for the doctor. */
  requestPreOutpatient(): void {
    if (this.innerState.notLockingIsEditing && this.sheet.isWaitVisit && this.sheet.patientOrderId)
      void this.dispatch(new events._EventPreOutpatient());
  }
  /** Takes back what was stored before the doctor saw the patient. */
  requestPreOutpatientCancel(): void {
    if (this.innerState.notLockingIsEditing && this.innerState.hasPreDiagnosis)
      void this.dispatch(new events._EventPreOutpatientCancel());
  }
  requestDeleteOutpatient(): void {
    if (this.innerState.notLockingIsEditing && this.sheet.isWaitVisit)
      void this.dispatch(new events._EventDeleteOutpatient());
  }
  requestDeleteDraft(): void {
    void this.dispatch(new events._EventDeleteDraft());
  }

  // ------------------------------------------------------------ opening

  @actionEvent(events._EventInit)
  protected async _mapEventInit(): Promise<void> {
    this.innerState.startLoading();
    this.update();
    try {
      const { detailData, outpatientId, draftId } = this.options;
      const [versions, recentDoctor] = await Promise.all([
        detailData ? { stored: detailData, draft: undefined } : loadVersions(outpatientId, draftId),
        OutpatientPreference.loadRecentSelectDoctorV2().catchIgnore(),
        loadPageConfig(this.innerState),
      ]);
      if (versions.draft) await this.bringUpToDate(versions.draft);
      this.open(versions, recentDoctor);
    } catch (error) {
      this.innerState.setLoadingError(error);
    }
    this.update();
  }

  /** Updates the pharmacies and goods of a draft, which may be days old. Without the service its goods stay. */
  private async bringUpToDate(draft: OutpatientInvoiceDetail): Promise<void> {
    const { innerState } = this;
    const herbal = draft.prescriptionChineseForms ?? [];
    const moved = new Set<DispensingPlace>(herbal.filter((form) => !innerState.isPharmacyOpen(form)));
    for (const form of herbal) if (moved.has(form)) dispenseInClinic(form);
    draft.clearFormItemPharmacyInfo(undefined, (place) => !moved.has(place) && innerState.isPharmacyOpen(place));
    const outside = new Set<SheetForm>(herbal.filter(isPreparedOutside));
    await OutpatientUtils.refreshGoodsInfo(formsOf(draft).filter((form) => !outside.has(form))).catchIgnore();
  }

  private open(versions: SheetVersions, recentDoctor: SheetDoctor | undefined): void {
    const { stored, draft } = versions;
    const { registrationSheetId } = this.options;
    const { canUseDoctorList, shouldRegisteredBargainSwitch } = this.innerState;
    Object.assign(this.innerState, { registrationSheetId, isWalkIn: isWalkIn(versions, registrationSheetId) });
    this.notePreDiagnosis(stored);
    if (draft && !stored?.isVisited) {
      this.show(resumed(draft, stored, this.innerState.isWalkIn || shouldRegisteredBargainSwitch));
      this.storedBesideRecord = stored ? besideRecord(stored) : "";
      this.found = stored ? sharedParts(stored) : draft.found;
      this.requestPrices();
      if (versions.isWithdrawn) void Toast.show("原就诊单已删除，完成接诊时将新建", { warning: true });
      return;
    }
    if (draft) {
      void drafts.removeDraft(draft.draftId!).catchIgnore();
      void Toast.show("接诊已在别处完成，本机草稿已作废", { warning: true });
    }
    const sheet = stored ?? newSheet();
    if (this.innerState.isWalkIn && (!sheet.doctorId || untouchedVisits.has(sheet.id ?? "")))
      assignPresent(sheet, usualDoctor(canUseDoctorList, recentDoctor));
    this.show(sheet);
  }

  private notePreDiagnosis(stored: OutpatientInvoiceDetail | undefined): void {
    this.innerState.hasPreDiagnosis = !!stored?.isWaitVisit && isWritten(stored.medicalRecord);
  }

  private show(sheet: OutpatientInvoiceDetail, isEditing = sheet.isWaitVisit): void {
    identify(sheet);
    sheet.patient ??= new Patient();
    Object.assign(this.innerState, { detailData: sheet, isEditing, isMedicalChanged: false, showErrorHint: false });
    // both belong to the former orders
    Object.assign(this.innerState, { aiVerify: undefined, calculateFailed: undefined });
    this.innerState.stopLoading();
    if (sheet.revisitStatus) this.setRevisitStatus(sheet.revisitStatus);
    this.hasChanged = false;
    this.storedBesideRecord = besideRecord(sheet);
    this.found = sharedParts(sheet);
    this.stored.opened(sheet);
    if (!isEditing) this.releaseLocks();
    if (sheet.patientOrderId) void this.enter(sheet.patientOrderId);
    if (sheet.isWaitVisit) void this.takePastHistory();
    this._getAIDiagnosisTrigger.next();
    void this.loadCategories();
    // in advance, so that the first editor opens at once
    if (isEditing) void this.allowedAntibiotics();
  }

  private releaseLocks(): void {
    this.locks.release(PatientOrderLockType.outpatientSheet);
    this.locks.release(PatientOrderLockType.chargeSheet);
  }

  /** The doctor is to know of allergies and lasting illnesses before prescribing. */
  private async takePastHistory(): Promise<void> {
    const { patient } = this.sheet;
    const isOpen = () => this.sheet.patient === patient && this.sheet.medicalRecord?.pastHistory == null;
    if (!patient?.id || !isOpen()) return;
    const pastHistory = await OutpatientAgent.getPastHistory(patient.id).catchIgnore();
    if (!pastHistory || !isOpen()) return;
    this.medicalRecord.pastHistory = pastHistory;
    this.update();
  }

  /** Locks the sheet for other employees, and so shows in the queue that the visit has begun. */
  private async enter(patientOrderId: string): Promise<void> {
    await this.locks.follow(patientOrderId).catchIgnore();
    if (this.innerState.isEditing) await this.locks.take(PatientOrderLockType.outpatientSheet).catchIgnore();
  }

  protected override becameFree(): void {
    // the employee who had locked the sheet may have changed it
    if (this.innerState.isEditing) this.requestFreshInit(true);
  }

  @actionEvent(events._EventFreshInit)
  protected async _mapEventFreshInit({ needConform }: events._EventFreshInit): Promise<void> {
    const { id, draftId, patientOrderId } = this.sheet;
    if (!id) return;
    if (needConform && (this.hasChanged || draftId)) {
      const answer = await showQueryDialog("提示", "患者病历已发生修改，是否取消修改？");
      if (answer !== DialogIndex.positive) return patientOrderId ? this.enter(patientOrderId) : undefined;
    }
    try {
      const stored = await loadStored(id);
      this.notePreDiagnosis(stored);
      this.show(stored);
      this.update();
      if (draftId) await drafts.removeDraft(draftId).catchIgnore();
    } catch (error) {
      await showConfirmDialog("刷新失败", errorSummary(error));
    }
  }

  private async followOthers(): Promise<void> {
    if (!this.innerState.isEditing) return this.followChange();
    if (!this.isBusy) await (this.sheet.isVisited ? this.followPayment() : this.followFrontDesk());
  }

  /** Whether the sheet is just being stored, which the service tells of as well. */
  private get isBusy(): boolean {
    return this.isFinishing || this.slowStep.isRunning;
  }

  /** Shows what others have changed, while the sheet is only read. */
  private async followChange(): Promise<void> {
    const stored = await loadStored(this.sheet.id!).catchIgnore();
    if (!stored || this.innerState.isEditing || this.slowStep.isRunning) return;
    this.show(stored);
    this.update();
  }

  /** What is paid can't be changed any more, also if it was paid while the doctor was changing the sheet. */
  protected override async followPayment(): Promise<void> {
    const { sheet } = this;
    if (!sheet.isVisited) return;
    if (!this.innerState.isEditing) return this.followChange();
    const stored = await loadStored(sheet.id!).catchIgnore();
    if (!stored || sheet !== this.sheet || !this.innerState.isEditing) return;
    if (takePaidForms(sheet, stored)) void Toast.show("已收费的项目不能修改，已恢复", { warning: true });
    Object.assign(sheet, { questionSheets: stored.questionSheets });
    identify(sheet);
    this.recheck();
    this.update();
  }

  /** The front desk may take the fee, or write down allergies, while the doctor has the sheet open. */
  private async followFrontDesk(): Promise<void> {
    const { sheet } = this;
    const stored = await loadStored(sheet.id!).catchIgnore();
    if (!stored || sheet !== this.sheet || this.isBusy) return;
    if (stored.isWaitVisit) return this.takeFrontDesk(stored);
    // finished on another device; if the doctor has written here too, he is asked when he submits it
    if (!this.hasChanged && !sheet.draftId) this.show(stored);
    this.update();
  }

  private takeFrontDesk(stored: OutpatientInvoiceDetail): void {
    const { sheet } = this;
    takeChanges(sheet, stored, this.found);
    if (sheet.revisitStatus) this.setRevisitStatus(sheet.revisitStatus);
    this.found = sharedParts(stored);
    this.storedBesideRecord = besideRecord(stored);
    this.recheck();
    this.update();
  }

  /** Call it before the visit ends: a phone that has just woken up may not have heard of all changes yet. */
  private async catchUp(): Promise<void> {
    const { id, isWaitVisit } = this.sheet;
    if (!id || !isWaitVisit) return;
    const stored = await this.slowStep.run("正在核对", () => loadStored(id)).catchIgnore();
    if (stored?.isWaitVisit) this.takeFrontDesk(stored);
  }

  @actionEvent(events._EventModifyTap)
  protected async _mapEventModifyTap(): Promise<void> {
    const { id } = this.sheet;
    if (!id || !this.innerState.canBeModified) {
      void Toast.show("已超过可修改的时间", { warning: true });
      return;
    }
    try {
      await this.slowStep.run("正在打开", async () => {
        await this.locks.take(PatientOrderLockType.outpatientSheet);
        // nobody can change it from here on
        this.show(await loadStored(id), true);
      });
      this.update();
    } catch (error) {
      this.releaseLocks();
      await showConfirmDialog("暂不能修改", errorSummary(error));
    }
  }

  @actionEvent(events._EventChangeSetting)
  protected async _mapEventChangeSetting({ config }: events._EventChangeSetting): Promise<void> {
    const isOtherRecord = config.medicalRecord?.type !== this.innerState.outpatientConfig?.medicalRecord?.type;
    this.innerState.outpatientConfig = config;
    if (isOtherRecord) this._getAIDiagnosisTrigger.next();
    this.update();
    await OnlinePropertyConfigProvider.instance
      .updateOutpatientConfig({ scope: "", config })
      .catch(() => Toast.show("设置未能保存，仅本次接诊有效", { warning: true }));
  }

  // ------------------------------------------------------------ drafts, and leaving the page

  protected override changed(): void {
    super.changed();
    untouchedVisits.delete(this.sheet.id ?? "");
    this.edits.next();
  }

  /** Only waiting visits have drafts. Finished and online visits are kept by the service alone. */
  private get canBeDraft(): boolean {
    return this.sheet.isWaitVisit && this.sheet.isOnline !== 1;
  }

  private async _saveDraft(refreshList: boolean): Promise<void> {
    const { inEditor } = this;
    const hasOpenPrescription = !!inEditor && linesOfForm(inEditor.form).length > 0;
    if (!(this.hasChanged || hasOpenPrescription) || !this.canBeDraft) return;
    // a switch to another clinic closes the sheet, whose draft is in the former one
    if (this.workplace !== workplace()) return;
    this.sheet.draftId ||= OutpatientDraftManager.generateDraftId();
    const draft = { ...this.sheet, found: this.found } as DraftSheet;
    if (hasOpenPrescription) {
      putPrescription(draft, inEditor.list, inEditor.form);
      inEditor.isKept = true;
    }
    await drafts.saveDraft(draft, refreshList);
  }

  private async keepDraft(): Promise<void> {
    const [{ status }] = await Promise.allSettled([this._saveDraft(false)]);
    this.innerState.draftFailed = status === "rejected";
    this.update();
  }

  /** Saves the draft however the page is closed, and tells the doctor if that fails. */
  override dispose(): void {
    const { outpatientId = "" } = this.options;
    if (untouchedVisits.delete(outpatientId)) void deleteIfEmpty(outpatientId).catchIgnore();
    this._saveDraft(true).catch(() => Toast.show("草稿保存失败", { warning: true }));
    super.dispose();
  }

  override get hasUnsavedWork(): boolean {
    return this.hasChanged && (!this.canBeDraft || !!this.innerState.draftFailed);
  }

  @actionEvent(events._EventBack)
  protected async _mapEventBack(): Promise<void> {
    if (this.hasUnsavedWork) {
      const answer = await showQueryDialog("提示", "门诊单已修改，离开后修改不会保存，确认离开？", "离开");
      if (answer !== DialogIndex.positive) return;
    }
    KIVNavigator.pop();
  }

  @actionEvent(events._EventDeleteOutpatient)
  protected async _mapEventDeleteOutpatient(): Promise<void> {
    const answer = await showQueryDialog("确认删除本次接诊？", "删除后不能恢复", "删除");
    if (answer !== DialogIndex.positive) return;
    const { id } = this.sheet;
    this.hasChanged = false;
    untouchedVisits.delete(id ?? "");
    await this.slowStep.run("正在删除", async () => {
      await this.removeDraft();
      if (id) await OutpatientAgent.deleteOnlineDraft(id, 0);
    });
    this.leave();
  }

  @actionEvent(events._EventDeleteDraft)
  protected async _mapEventDeleteDraft(): Promise<void> {
    this.hasChanged = false;
    await this.removeDraft();
    this.leave();
  }

  private async removeDraft(): Promise<void> {
    const { sheet } = this;
    if (!sheet.draftId) return;
    await drafts.removeDraft(sheet.draftId).catchIgnore();
    sheet.draftId = undefined;
  }

  /** Closes the page, unless the doctor has left it while a step was running. */
  private leave(result?: true): void {
    if (!this.isDisposed) KIVNavigator.pop(result);
  }

  // ------------------------------------------------------------ ending the visit

  @actionEvent(events._EventFinishTap)
  protected async _mapEventFinishTap(): Promise<void> {
    if (this.isFinishing) return;
    // while somebody works on the bill, only the medical record can be saved
    if (this.innerState.orderIsLocking && this.sheet.isVisited && !this.isChangedBesideRecord)
      return this._mapEventSaveMedical();
    this.isFinishing = true;
    try {
      if (!this._validateForm() || !(await this.hasNarcoticPeople())) return;
      await this.catchUp();
      await this.completeFee();
      if (await this.isConfirmed()) await this.finish();
    } finally {
      this.isFinishing = false;
    }
  }

  private async finish(): Promise<void> {
    const { isVisited } = this.sheet;
    // lets the service recognise the sheet if the answer is lost and it is sent again
    this.sheet.draftId ||= OutpatientDraftManager.generateDraftId();
    const sent = sheetToSend(this.sheet);
    const stored = () => {
      this.hasChanged = false;
      return this.removeDraft();
    };
    try {
      const finished = await (sent.id
        ? this.slowStep.complete("正在提交", async () => {
            const update = () => OutpatientAgent.updateOutpatientInvoice(sent, stored);
            if (await this.stored.change(sent.id, update)) return;
            await stored();
            OutpatientAgent.changeObserver.next(undefined);
          })
        : this.newVisit.create(sent));
      if (!finished) return;
      if (!sent.id) await stored();
      this.leave(true);
      void Toast.show(isVisited ? "修改成功" : "接诊完成", { success: true });
      if (!sent.id && !this.newVisit.isStoredAs(sent))
        await showConfirmDialog("提示", "此前提交的接诊单已保存，之后的修改未包含在内，请打开该接诊单补充");
    } catch (error) {
      if (!(await followWithdrawal(this.sheet))) {
        await this.tellFailure("提交失败", error);
        return this.followPayment();
      }
      this.innerState.isWalkIn = true;
      this.changed();
      await showConfirmDialog("提交失败", "原就诊单已删除，再次提交时将新建");
    }
  }

  protected override async storePrices(priced: OutpatientInvoiceDetail): Promise<void> {
    const id = priced.id!;
    try {
      await this.slowStep.run("正在保存", async () => {
        // the cashier waits meanwhile
        await this.locks.take(PatientOrderLockType.chargeSheet);
        await this.stored.change(id, () => OutpatientAgent.putOutpatientAdjustmentPrice(sheetToSend(priced)));
        this.show(await loadStored(id));
      });
      this.update();
      void Toast.show("议价已保存", { success: true });
    } catch (error) {
      this.releaseLocks();
      await this.tellFailure("保存失败", error);
    }
  }

  private async tellFailure(title: string, error: unknown): Promise<void> {
    await showConfirmDialog(title, errorSummary(error));
    if (error instanceof OutdatedSheetError) this.requestFreshInit(true);
  }

  /** Checks the sheet; tells what is missing and marks it on the page. */
  private _validateForm(): boolean {
    const { sheet, innerState } = this;
    const config = innerState.outpatientConfig;
    const row =
      config &&
      this.canEditRecord &&
      missingField(shownRows(recordRows(this, config, sheet.medicalRecord), config), config, sheet);
    const [problem, place] = !sheet.patient?.name
      ? ["请选择患者", OutpatientContentRefKey.patient]
      : !sheet.doctorId
        ? ["请选择医生", OutpatientContentRefKey.doctor]
        : row
          ? [`请填写${row.title}`, row.field]
          : [
              problemOfOrders(sheet, innerState.canCheckWithoutStock, (form) => innerState.isFormOpen(form)),
              lacksAge(sheet) ? OutpatientContentRefKey.patient : undefined,
            ];
    innerState.showErrorHint = !!problem;
    this.scrollTo(place);
    if (problem) void Toast.show(problem, { warning: true });
    return !problem;
  }

  /** Whether the people who take and fetch controlled medicines are named. If not, their page opens again. */
  private async hasNarcoticPeople(): Promise<boolean> {
    if (!lacksNarcoticPeople(this.sheet)) return true;
    const isNamed = await this.nameNarcoticPeople();
    if (!isNamed) void Toast.show("请完善精麻处方必填项", { warning: true });
    return isNamed;
  }

  /** Asks the doctor to confirm everything that needs a second look. */
  private async isConfirmed(): Promise<boolean> {
    const { sheet, innerState } = this;
    const { clinicBasicSetting } = innerState;
    if (isOn(clinicBasicSetting?.outpatient?.settings?.covid19Detection)) {
      const answer = await MedicalRecordCheckDialog.show({ medicalRecord: sheet.medicalRecord });
      if (answer === DialogIndex.positive) {
        this.scrollTo("chiefComplaint");
        return false;
      }
    }
    // what was confirmed when the visit ended isn't asked again for a change of the record
    if (!OutpatientUtils.hasPrescription(sheet) || (sheet.isVisited && !this.isChangedBesideRecord)) return true;
    if (!(await this.slowStep.complete("正在审核处方", () => this.review()))) return false;
    if (innerState.needDoubleSign && !(await this.signForRisks())) return false;
    return !isOn(clinicBasicSetting?.isEnableCA) || confirmSignature(sheet);
  }

  @actionEvent(events._EventSaveMedical)
  protected async _mapEventSaveMedical(): Promise<void> {
    if (!(await this.saveRecord())) return;
    this.innerState.isMedicalChanged = false;
    this.update();
    void Toast.show("病历已保存", { success: true });
  }

  @actionEvent(events._EventPreOutpatient)
  protected async _mapEventPreOutpatient(): Promise<void> {
    if (!(await this.saveRecord())) return;
    this.leave();
    void Toast.show("预诊已完成", { success: true });
  }

  @actionEvent(events._EventPreOutpatientCancel)
  protected async _mapEventPreOutpatientCancel(): Promise<void> {
    const answer = await showQueryDialog("确认取消预诊？", "已填写的病历会清空", "取消预诊");
    if (answer !== DialogIndex.positive) return;
    const before = this.sheet.medicalRecord;
    this.sheet.medicalRecord = emptied(before);
    if (!(await this.saveRecord())) {
      this.sheet.medicalRecord = before!;
      return;
    }
    this.innerState.hasPreDiagnosis = false;
    this._getAIDiagnosisTrigger.next();
    this.update();
    void this.takePastHistory();
    void Toast.show("预诊已取消", { success: true });
  }

  private get isChangedBesideRecord(): boolean {
    return besideRecord(this.sheet) !== this.storedBesideRecord;
  }

  /** Saves only the medical record, of a visit that the service knows. Other changes stay in the draft. */
  private async saveRecord(): Promise<boolean> {
    const { medicalRecord } = this;
    const { id } = this.sheet;
    const medicalRecordId = medicalRecord.id ?? "";
    try {
      const saved = await this.slowStep.run("正在保存", async () => {
        await this.stored.change(id, () => OutpatientAgent.saveMedicalRecord({ medicalRecordId, medicalRecord }));
        const stored = id && (await OutpatientAgent.getOutpatientInvoiceDetail(id).catchIgnore());
        if (stored) {
          this.stored.opened(stored);
          this.found = sharedParts(stored);
        }
        return true;
      });
      if (!saved) return false;
      this.hasChanged = this.isChangedBesideRecord;
      if (!this.hasChanged) await this.removeDraft();
      return true;
    } catch (error) {
      await this.tellFailure("保存失败", error);
      return false;
    }
  }
}
