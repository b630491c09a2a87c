/*
 * Opens a consultation sheet, reloads it, or takes a finished one back into editing. Loading
 * gathers the service's version, a local draft and the page configuration, brings the draft up to
 * date, and then hands the chosen sheet to `showSheet`, which resets the state the visit shares. A
 * draft is shown first and merged with the service's version afterwards, so that what the doctor
 * wrote can be told from what he found.
 */
import { errorSummary } from "@/base-business/error-text";
import { PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { assignPresent } from "@/common-base-module/merge";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { userCenter } from "@/user-center/user-center";
import { OutpatientDraftManager } from "../../data/consultation-drafts";
import { type DispensingPlace, OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { untouchedVisits } from "../../data/untouched-visits";
import { OutpatientPreference } from "../../doctor-picker/outpatient-preference";
import { dispenseInClinic, isPreparedOutside } from "../../prescription-editor/pharmacy/herbal-pharmacy";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { formsOf, type SheetForm } from "../../utils/sheet-forms";
import * as events from "./invoice-events";
import type { SheetDoctor } from "./invoice-state";
import { newSheet, usualDoctor } from "./new-sheet";
import type { OpenVisit } from "./open-visit";
import { loadPageConfig } from "./page-config";
import type { RegularFee } from "./regular-fee";
import { asFound } from "./sheet-merge";
import { isWalkIn, loadStored, loadVersions, type SheetVersions } from "./sheet-versions";
import { enter, showSheet, takeStored } from "./shown-sheet";
import { isWritten } from "./written-record";

/** What is opened: a sheet handed over whole, a local draft, a sheet of the service, or, without any of them, a new one. */
export interface InvoiceOptions {
  /**
   * Takes precedence: when it is given, neither `outpatientId` nor `draftId` is looked up, and no
   * local draft is merged in.
   */
  detailData?: OutpatientInvoiceDetail | undefined;
  draftId?: string | undefined;
  /**
   * Enough to find a local draft of the same sheet, even without `draftId`.
   */
  outpatientId?: string | undefined;
  /** the registration by which the patient has come */
  registrationSheetId?: string | undefined;
  /** Whether the page first asks what to add. */
  prescribe?: boolean | undefined;
}

const drafts = OutpatientDraftManager.clinicInstance;

/** The sheet is opened, loaded again, or taken back into editing. */
export class SheetOpening {
  constructor(
    private readonly visit: OpenVisit,
    private readonly fee: RegularFee,
    private readonly options: InvoiceOptions,
  ) {}

  /**
   * Failures of the versions or the page configuration end as the loading error of the state,
   * whereas a failed look-up of the recent doctor merely leaves no suggestion.
   */
  @actionEvent(events._EventInit)
  async load(): Promise<void> {
    const { visit } = this;
    const { state } = visit;
    state.startLoading();
    visit.update();
    try {
      const { detailData, outpatientId, draftId } = this.options;
      const [versions, recentDoctor] = await Promise.all([
        detailData ? { stored: detailData, draft: undefined } : loadVersions(outpatientId, draftId),
        OutpatientPreference.loadRecentSelectDoctorV2().catchIgnore(),
        loadPageConfig(state),
      ]);
      // Has to wait for `loadPageConfig`, since the state is asked here which pharmacies are open.
      if (versions.draft) await this.bringUpToDate(versions.draft);
      this.open(versions, recentDoctor);
    } catch (error) {
      state.setLoadingError(error);
    }
    visit.update();
  }

  /** Updates the pharmacies and goods of a draft, which may be days old. Without the service its goods stay. */
  private async bringUpToDate(draft: OutpatientInvoiceDetail): Promise<void> {
    const { state } = this.visit;
    const herbal = draft.prescriptionChineseForms ?? [];
    // Noted before any form is moved: once `dispenseInClinic` has changed a form, its old pharmacy
    // can no longer be judged. With form A at an open pharmacy and form B at a closed one, `moved`
    // holds just B.
    const moved = new Set<DispensingPlace>(herbal.filter((form) => !state.isPharmacyOpen(form)));
    for (const form of herbal) if (moved.has(form)) dispenseInClinic(form);
    // A moved form fails this test even if its new pharmacy is open, because what its lines say
    // about pharmacies dates from the old one.
    draft.clearFormItemPharmacyInfo(undefined, (place) => !moved.has(place) && state.isPharmacyOpen(place));
    // Determined after the move, so a form that has just come to the clinic is judged by its new
    // place and not by its former one.
    const outside = new Set<SheetForm>(herbal.filter(isPreparedOutside));
    await OutpatientUtils.refreshGoodsInfo(formsOf(draft).filter((form) => !outside.has(form))).catchIgnore();
  }

  private open(versions: SheetVersions, recentDoctor: SheetDoctor | undefined): void {
    const { visit } = this;
    const { state } = visit;
    const { stored, draft } = versions;
    const { registrationSheetId } = this.options;
    const { canUseDoctorList } = state;
    Object.assign(state, { registrationSheetId, isWalkIn: isWalkIn(versions, registrationSheetId) });
    // Looks at the service's version before the draft is merged, so the doctor's own unsaved text
    // doesn't count as a pre-diagnosis.
    this.notePreDiagnosis(stored);
    if (draft) {
      const { found, begunAnswers = {}, ...members } = draft;
      visit.begunAnswers = begunAnswers;
      showSheet(visit, Object.assign(new OutpatientInvoiceDetail(), members));
      // `showSheet` has just recorded the draft itself as the found version. Without putting back
      // the draft's own `found`, the doctor's changes would look like stored content, and
      // `takeStored` would merge against the wrong base.
      visit.stored.found = asFound(found);
      // Skipped when the service couldn't be reached or the visit was withdrawn; the draft then
      // stands alone.
      if (stored) takeStored(visit, stored);
      visit.requestPrices();
      if (versions.isWithdrawn) {
        void Toast.show("原就诊单已删除，完成接诊时将新建", { warning: true });
        void this.fee.take();
      }
      return;
    }
    const sheet = stored ?? newSheet();
    // A walk-in is offered the recently chosen doctor, even in place of one already entered if the
    // visit is still untouched. A finished visit matches neither branch and keeps its doctor.
    if (state.isWalkIn && (!sheet.doctorId || untouchedVisits.has(sheet.id ?? "")))
      assignPresent(sheet, usualDoctor(canUseDoctorList, recentDoctor));
    // a doctor who calls a patient registered for any of them sees him
    else if (sheet.isWaitVisit && !sheet.doctorId)
      assignPresent(
        sheet,
        usualDoctor(canUseDoctorList, { doctorId: userCenter.employee?.id, departmentId: sheet.departmentId }),
      );
    showSheet(visit, sheet);
  }

  private notePreDiagnosis(stored: OutpatientInvoiceDetail | undefined): void {
    this.visit.state.hasPreDiagnosis = !!stored?.isWaitVisit && isWritten(stored.medicalRecord);
  }

  /**
   * Replaces the shown sheet with the service's version. The draft is removed after the new sheet
   * is shown, so a failed request leaves both the sheet and the draft as they were.
   */
  @actionEvent(events._EventFreshInit)
  async loadAgain({ needConform }: events._EventFreshInit): Promise<void> {
    const { visit } = this;
    // Read before `showSheet` puts another sheet in place, whose `draftId` has been cleared by
    // `loadStored`.
    const { id, draftId, patientOrderId } = visit.sheet;
    if (!id) return;
    if (needConform && (visit.hasChanged || draftId)) {
      const answer = await showQueryDialog("提示", "患者病历已发生修改，是否取消修改？");
      // Keeping the changes still enters the visit again, which follows its lock and, while
      // editing, takes it.
      if (answer !== DialogIndex.positive) return patientOrderId ? enter(visit, patientOrderId) : undefined;
    }
    try {
      const stored = await loadStored(id);
      this.notePreDiagnosis(stored);
      showSheet(visit, stored);
      visit.update();
      if (draftId) await drafts.removeDraft(draftId).catchIgnore();
    } catch (error) {
      await showConfirmDialog("刷新失败", errorSummary(error));
    }
  }

  @actionEvent(events._EventModifyTap)
  async modify(): Promise<void> {
    const { visit } = this;
    const { id } = visit.sheet;
    if (!id || !visit.state.canBeModified) {
      void Toast.show("已超过可修改的时间", { warning: true });
      return;
    }
    try {
      await visit.slowStep.run("正在打开", async () => {
        // The lock comes before the request: in the other order, a colleague could store a change
        // between loading and locking, and the doctor would edit an outdated sheet.
        await visit.locks.take(PatientOrderLockType.outpatientSheet);
        // nobody can change it from here on
        showSheet(visit, await loadStored(id), true);
      });
      visit.update();
    } catch (error) {
      // Loading can fail after the lock was taken; without this, colleagues would stay locked out
      // of a sheet that nobody is editing.
      visit.releaseLocks();
      await showConfirmDialog("暂不能修改", errorSummary(error));
    }
  }

  @actionEvent(events._EventChangeSetting)
  async changeSetting({ config }: events._EventChangeSetting): Promise<void> {
    const { state } = this.visit;
    // Compared before the new configuration replaces the old one, as afterwards both types would
    // be equal and the suggestions would not be renewed.
    const isOtherRecord = config.medicalRecord?.type !== state.outpatientConfig?.medicalRecord?.type;
    state.outpatientConfig = config;
    if (isOtherRecord) this.visit.suggestAgain();
    this.visit.update();
    // Saved after the page has been updated, so the setting applies at once and stays for this
    // visit even if saving fails.
    await OnlinePropertyConfigProvider.instance
      .updateOutpatientConfig({ scope: "", config })
      .catch(() => Toast.show("设置未能保存，仅本次接诊有效", { warning: true }));
  }
}
