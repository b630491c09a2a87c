import { debounceTime, filter, Subject } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import type { OutpatientConfig } from "@/data/medical-record/field-config";
import { Patient } from "@/data/patient/patient";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { isOn } from "@/data/settings/switches";
import { OutpatientDraftManager } from "../../data/consultation-drafts";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { OutpatientPreference } from "../../doctor-picker/outpatient-preference";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { formsOf } from "../../utils/sheet-forms";
import { recordRows, shownRows } from "../page/record-rows";
import { ActionsBloc } from "./actions-bloc";
import { confirmSignature } from "./ca-signature";
import { sheetToSend } from "./copied-forms";
import * as events from "./invoice-events";
import { MedicalRecordCheckDialog } from "./medical-record-check-dialog";
import { newSheet } from "./new-sheet";
import { loadPageConfig } from "./page-config";
import { missingField, problemOfOrders } from "./sheet-check";
import { identify } from "./sheet-orders";

export { ScrollToFocusItemState, State } from "./invoice-state";

/** What is opened: a sheet handed over whole, a local draft, a sheet of the service, or, without any of them, a new one. */
export interface InvoiceOptions {
  detailData?: OutpatientInvoiceDetail | undefined;
  draftId?: string | undefined;
  outpatientId?: string | undefined;
  /** The page begins by asking what to add. */
  prescribe?: boolean | undefined;
}

const drafts = OutpatientDraftManager.clinicInstance;

/** The doctor's consultation sheet, from the moment it is opened until the visit ends or the page is left. */
export class OutPatientInvoicePageBloc extends ActionsBloc {
  private readonly edits = new Subject<void>();
  private isFinishing = false;

  constructor(private readonly options: InvoiceOptions = {}) {
    super();
    this.edits
      .pipe(debounceTime(500))
      .subscribe(() => this._saveDraft(false))
      .addToDisposableBag(this);
    onlineMessageManager.outpatientMsgObserver
      .pipe(filter(({ id }) => !!id && id === this.innerState.detailData?.id && !this.innerState.isEditing))
      .subscribe(() => void this._loadDataFromNetwork().catchIgnore())
      .addToDisposableBag(this);
    this.requestLoad();
  }

  /** Also after a failed load. */
  requestLoad(): void {
    void this.dispatch(new events._EventInit());
  }
  /** `needConform`: asks first when something was changed. */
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
    if (this.innerState.notLockingIsEditing && this.sheet.isWaitVisit)
      void this.dispatch(new events._EventPreOutpatient());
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
      const [sheet, recentDoctor] = await Promise.all([
        this.open(),
        OutpatientPreference.loadRecentSelectDoctor().catchIgnore(),
        loadPageConfig(this.innerState),
      ]);
      this.show(sheet ?? newSheet(this.innerState.canUseDoctorList, recentDoctor));
    } catch (error) {
      this.innerState.setLoadingError(error);
    }
    this.update();
  }

  /** Nothing for a new sheet. */
  private async open(): Promise<OutpatientInvoiceDetail | undefined> {
    const { detailData, draftId, outpatientId } = this.options;
    if (detailData) return detailData;
    const draft = draftId ? await drafts.loadOutpatientDraft(draftId).catchIgnore() : undefined;
    const id = outpatientId || draft?.id;
    if (!id) return draft;
    const stored = await OutpatientAgent.getOutpatientInvoiceDetail(id).catch((error) => {
      if (!draft) throw error;
    });
    if (!draft) return stored as OutpatientInvoiceDetail;
    if (!stored) return draft;
    // somebody has ended the visit on another device
    if (stored.isVisited) {
      void drafts.removeDraft(draftId!).catchIgnore();
      return stored;
    }
    const { patientOrderId, currentTime, created } = stored;
    return Object.assign(draft, { id, patientOrderId, currentTime, created });
  }

  private show(sheet: OutpatientInvoiceDetail, isEditing = sheet.isWaitVisit): void {
    identify(sheet);
    sheet.patient ??= new Patient();
    Object.assign(this.innerState, { detailData: sheet, isEditing, isMedicalChanged: false, showErrorHint: false });
    this.innerState.stopLoading();
    if (sheet.revisitStatus) this.setRevisitStatus(sheet.revisitStatus);
    this.hasChanged = false;
    if (sheet.patientOrderId) void this.enter(sheet.patientOrderId);
  }

  /** The queue shows that the visit has begun, and nobody else changes its sheet. */
  private async enter(patientOrderId: string): Promise<void> {
    await this.locks.follow(patientOrderId).catchIgnore();
    if (this.innerState.isEditing) await this.locks.take(PatientOrderLockType.outpatientSheet).catchIgnore();
  }

  protected override becameFree(): void {
    // the other has changed the sheet
    if (this.innerState.isEditing) this.requestFreshInit(true);
  }

  @actionEvent(events._EventFreshInit)
  protected async _mapEventFreshInit({ needConform }: events._EventFreshInit): Promise<void> {
    if (needConform && this.hasChanged) {
      const answer = await showQueryDialog("提示", "患者病历已发生修改，是否取消修改？");
      if (answer !== DialogIndex.positive) return;
    }
    const { draftId } = this.sheet;
    try {
      await this._loadDataFromNetwork();
      if (draftId) await drafts.removeDraft(draftId);
    } catch (error) {
      await showConfirmDialog("刷新失败", errorSummary(error));
    }
  }

  private async _loadDataFromNetwork(): Promise<void> {
    const { id } = this.sheet;
    if (!id) return;
    this.show(await OutpatientAgent.getOutpatientInvoiceDetail(id));
    this.update();
  }

  @actionEvent(events._EventModifyTap)
  protected async _mapEventModifyTap(): Promise<void> {
    const { id } = this.sheet;
    const { disableUpdateMedicalRecord, disableAddPrescription } = this.innerState;
    if (!id || (disableUpdateMedicalRecord && disableAddPrescription)) {
      void Toast.show("已超过可修改的时间", { warning: true });
      return;
    }
    try {
      await this.slowStep.run("正在打开", async () => {
        await this.locks.take(PatientOrderLockType.outpatientSheet);
        // nobody can change it from here on
        this.show(await OutpatientAgent.getOutpatientInvoiceDetail(id), true);
      });
      this.update();
    } catch (error) {
      await showConfirmDialog("暂不能修改", errorSummary(error));
    }
  }

  @actionEvent(events._EventChangeSetting)
  protected async _mapEventChangeSetting({ config }: events._EventChangeSetting): Promise<void> {
    this.innerState.outpatientConfig = config;
    this.update();
    await OnlinePropertyConfigProvider.instance.updateOutpatientConfig({ scope: "", config });
  }

  // ------------------------------------------------------------ drafts, and leaving the page

  protected override changed(): void {
    super.changed();
    this.edits.next();
  }

  /** Finished visits and those by chat are kept by the service alone. */
  private get canBeDraft(): boolean {
    return this.sheet.isWaitVisit && this.sheet.isOnline !== 1;
  }

  private _saveDraft(refreshList: boolean): void {
    if (!this.hasChanged || !this.canBeDraft) return;
    this.sheet.draftId ||= OutpatientDraftManager.generateDraftId();
    void drafts.saveDraft(this.sheet, refreshList).catchIgnore();
  }

  /** In whatever way the page closes, nothing is lost. */
  override dispose(): void {
    this._saveDraft(true);
    super.dispose();
  }

  @actionEvent(events._EventBack)
  protected async _mapEventBack(): Promise<void> {
    if (this.hasChanged && !this.canBeDraft) {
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
    await this.removeDraft();
    if (id) await OutpatientAgent.deleteOnlineDraft(id, 0);
    KIVNavigator.pop();
  }

  @actionEvent(events._EventDeleteDraft)
  protected async _mapEventDeleteDraft(): Promise<void> {
    this.hasChanged = false;
    await this.removeDraft();
    KIVNavigator.pop();
  }

  private async removeDraft(): Promise<void> {
    if (this.sheet.draftId) await drafts.removeDraft(this.sheet.draftId).catchIgnore();
  }

  // ------------------------------------------------------------ ending the visit

  @actionEvent(events._EventFinishTap)
  protected async _mapEventFinishTap(): Promise<void> {
    if (this.isFinishing) return;
    this.isFinishing = true;
    try {
      if (this._validateForm() && (await this.isConfirmed())) await this.finish();
    } finally {
      this.isFinishing = false;
    }
  }

  private async finish(): Promise<void> {
    const { isVisited } = this.sheet;
    // by which the service knows the sheet when the first answer gets lost
    this.sheet.draftId ||= OutpatientDraftManager.generateDraftId();
    const sent = sheetToSend(this.sheet);
    const stored = () => {
      this.hasChanged = false;
      return this.removeDraft();
    };
    try {
      const finished = await this.slowStep.run("正在提交", async () => {
        if (sent.id) await OutpatientAgent.updateOutpatientInvoice(sent, stored);
        else await OutpatientAgent.createOutpatientInvoice(sent).then(stored);
        return true;
      });
      if (!finished) return;
      KIVNavigator.pop(true);
      void Toast.show(isVisited ? "修改成功" : "接诊完成", { success: true });
    } catch (error) {
      await showConfirmDialog("提交失败", errorSummary(error));
    }
  }

  /** What is missing is told, and marked on the page. */
  private _validateForm(): boolean {
    const { sheet, innerState } = this;
    const config = innerState.outpatientConfig;
    const field = config && missingField(shownRows(recordRows(this, config, sheet.medicalRecord), config), config);
    const problem =
      (!sheet.patient?.name && "请选择患者") ||
      (!sheet.doctorId && "请选择医生") ||
      (!innerState.disableUpdateMedicalRecord && field && `请填写${field}`) ||
      problemOfOrders(sheet, innerState.canCheckWithoutStock);
    innerState.showErrorHint = !!problem;
    this.update();
    if (problem) void Toast.show(problem, { warning: true });
    return !problem;
  }

  /** Whatever the doctor is to think about once more. */
  private async isConfirmed(): Promise<boolean> {
    const { sheet, innerState } = this;
    const { clinicBasicSetting } = innerState;
    if (isOn(clinicBasicSetting?.outpatient?.settings?.covid19Detection)) {
      const answer = await MedicalRecordCheckDialog.show({ medicalRecord: sheet.medicalRecord });
      if (answer !== DialogIndex.negative) return false;
    }
    if (!OutpatientUtils.hasPrescription(sheet)) return true;
    await this.slowStep.run("正在审核处方", () => this.review());
    if (innerState.needDoubleSign && !(await this.signForRisks())) return false;
    return !isOn(clinicBasicSetting?.isEnableCA) || confirmSignature(sheet);
  }

  @actionEvent(events._EventSaveMedical)
  protected async _mapEventSaveMedical(): Promise<void> {
    if (!(await this.saveRecord())) return;
    this.hasChanged = false;
    this.innerState.isMedicalChanged = false;
    this.update();
    void Toast.show("病历已保存", { success: true });
  }

  @actionEvent(events._EventPreOutpatient)
  protected async _mapEventPreOutpatient(): Promise<void> {
    if (!(await this.saveRecord())) return;
    // prescriptions wait on this device until the visit ends
    if (formsOf(this.sheet).length === 0) {
      this.hasChanged = false;
      await this.removeDraft();
    }
    KIVNavigator.pop();
    void Toast.show("预诊已完成", { success: true });
  }

  private async saveRecord(): Promise<boolean> {
    const { medicalRecord } = this.sheet;
    const medicalRecordId = medicalRecord?.id;
    if (!medicalRecordId) {
      void Toast.show("患者尚未挂号，请直接完成接诊", { warning: true });
      return false;
    }
    try {
      const saved = await this.slowStep.run("正在保存", async () => {
        await OutpatientAgent.saveMedicalRecord({ medicalRecordId, medicalRecord });
        return true;
      });
      return !!saved;
    } catch (error) {
      await showConfirmDialog("保存失败", errorSummary(error));
      return false;
    }
  }
}
