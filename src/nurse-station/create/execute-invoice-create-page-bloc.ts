/*
 * Carries a nurse's sheet from opening to its end: it is read from the service, from a draft or
 * from the options, then edited, and finally submitted, saved, deleted or left. Each request
 * method dispatches an event, and its handler works on the state that the page shows. Submitting
 * creates a sheet and saving changes a stored one, but both end in `send`, which validates, blocks
 * a second run and closes the page after a success. Meanwhile the keeper stores drafts as the
 * state changes, and `shownDraft` knows whether the draft was deleted elsewhere. For sheets on the
 * service, `dataSignature` tells whether somebody else has changed them since loading.
 */
import { catchError, defer, EMPTY, filter, map, Subject, switchMap } from "rxjs";
import { errorSummary, errorToStr } from "@/base-business/error-text";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { mayDropChanges, mayOverwrite } from "@/base-ui/dialog/drop-changes";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { newsOf } from "@/bloc/page-news";
import { type ChargeInvoiceDetailData, TherapySheet } from "@/charge/data/charge-records";
import { firstUnfilled } from "@/charge/retail-editor/sale-rules";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { DraftKeeper } from "@/data/drafts/draft-keeper";
import { ShownDraft } from "@/data/drafts/shown-draft";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { refusesAntibiotic } from "@/outpatient/prescription-editor/bloc/antibiotic-rights";
import { RegistrationChargeInvoiceDetailData } from "@/registration/data/registration-records";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { ExecuteCreateEventDelete, ExecuteInvoiceDraftManager } from "../data/execute-drafts";
import { ExecuteTabType } from "../data/nurse-codes";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";
import { deleteExecuteSheet, removeFromService } from "../execute-sheet/delete-execute-sheet";
import { executeSheetCanModified } from "../execute-sheet/execute-rules";
import * as events from "./create-events";
import type { CreateOptions } from "./create-state";
import { ExecuteCreateLinesBloc } from "./execute-create-lines-bloc";

const unchangeable = "执行单已收费或已执行，不能修改";

/**
 * A sheet that a nurse writes. It is kept on this device until it is finished, and after that changed on the service.
 * Its chain, one subject each: `ExecuteCreateSheetBloc`, `ExecuteCreateLinesBloc`.
 */
export class ExecuteInvoiceCreatePageBloc extends ExecuteCreateLinesBloc {
  private readonly drafts = ExecuteInvoiceDraftManager.instance;
  private readonly slowStep = new SureRequest(this);
  /** The ids of the nurse's sheets before this one was first sent, to recognise it if the reply is lost. */
  private earlierSheets: Set<string | undefined> | undefined;
  /** the sheet as it was sent last */
  private sent = "";
  /** emits after a failed try, because a colleague may have changed the sheet */
  private readonly failures = new Subject<void>();
  /**
   * The first function picks what is to be stored, and undefined means nothing. It reads
   * `shownDraft`, a field that is set up further down, so it must not run before the fields are
   * complete.
   */
  private readonly keeper = new DraftKeeper<ChargeInvoiceDetailData>(
    this,
    (isWriting) => {
      const { detailData: sheet, hasChanged } = this.innerState;
      // A draft that is gone must not be stored, as that would bring back a sheet that was already
      // submitted or deleted.
      const isKept = sheet?.isLocalDraft && !this.shownDraft.isGone;
      // While something is being written the sheet is kept even if it hasn't changed yet.
      return isKept && (hasChanged || isWriting) ? sheet : undefined;
    },
    (sheet) => this.drafts.saveDraft(sheet),
  );
  /**
   * Reads `this.drafts` at once, so it has to stay below that field. The id is fetched by a
   * function because no sheet is loaded yet at this point.
   */
  private readonly shownDraft = new ShownDraft(
    this,
    this.drafts.changeListener.pipe(
      filter((event) => event instanceof ExecuteCreateEventDelete),
      map(({ localDraftId }) => localDraftId),
    ),
    () => this.innerState.detailData?.localDraftId,
  );

  constructor(private readonly options: CreateOptions) {
    super();
    this.state.subscribe(this.keeper.touch).addToDisposableBag(this);
    // Without an id on the service the sheet is a draft. It is a new one only if no `draftId` is
    // given either.
    this.innerState.isEditDraft = !options.chargeSheetId;
    this.innerState.newLocalDraft = !options.chargeSheetId && !options.draftId;
    this.innerState.startLoading();
    void this.requestReload();
    this.followColleagues();
  }

  /** The nurse decides when to load what others have made of the sheet, since that drops her changes. */
  private followColleagues(): void {
    const { chargeSheetId: id } = this.options;
    // A draft exists on this device alone, so there are no messages to follow.
    if (!id) return;
    const changes = onlineMessageManager.chargeMsgObserver.pipe(filter(({ chargeSheetId }) => chargeSheetId === id));
    // A newer message replaces a reply that is still awaited. The error is caught inside
    // `switchMap`, because in the outer stream it would end the subscription and later changes
    // would go unnoticed.
    newsOf(changes, this.failures)
      .pipe(
        filter(() => !!this.innerState.detailData),
        switchMap(() => defer(() => PatientOrderDataAgent.getPatientOrderDetailInfo(id)).pipe(catchError(() => EMPTY))),
      )
      .subscribe((sheet) => {
        // An equal signature isn't enough: a sheet that may no longer be modified counts as
        // outdated too. The flag is only ever raised here, and loading the sheet again clears it.
        const isOutdated = sheet.dataSignature !== this.sheet.dataSignature || !executeSheetCanModified(sheet);
        if (isOutdated) this.update({ isOutdated });
      })
      .addToDisposableBag(this);
  }

  requestReload(): Promise<void> {
    return this.dispatch(new events._EventInit());
  }
  requestSubmit(): Promise<void> {
    return this.dispatch(new events._EventSubmit());
  }
  requestSaveEditDetail(): Promise<void> {
    return this.dispatch(new events._EventSaveEditDetail());
  }
  requestDelete(): Promise<void> {
    return this.dispatch(new events._EventDelete());
  }
  requestBack(): Promise<void> {
    return this.dispatch(new events._EventBack());
  }

  // ------------------------------------------------------------ loading

  /** Loads the sheet and the settings. Settings that can't be loaded are ignored. */
  @actionEvent(events._EventInit)
  protected async _mapEventInit(): Promise<void> {
    // Asked before the state is touched, so that a refusal leaves the page as it was.
    if (this.innerState.hasChanged && !(await mayDropChanges())) return;
    this.update({ loading: true, loadError: undefined });
    try {
      // If `readSheet` rejects, the whole step ends in `loadError`. The last two calls may fail
      // without that effect.
      const [sheet, nurseStationConfig, antimicrobialDrugConfig, employeesMeConfig] = await Promise.all([
        this.readSheet(),
        OnlinePropertyConfigProvider.instance.getNurseStationConfig(),
        OutpatientAgent.getAntimicrobialDrugConfig(),
        ClinicAgent.getEmployeesMeConfig().catchIgnore(),
        userCenter.getInventoryChainConfig().catchIgnore(),
      ]);
      // Brings all sources to the same class, so that a draft's nested values, such as the date of
      // the appointment, have their proper types again.
      const detailData = JsonMapper.deserialize(RegistrationChargeInvoiceDetailData, sheet);
      const settings = { nurseStationConfig, antimicrobialDrugConfig, employeesMeConfig };
      this.update({ loading: false, detailData, ...settings, hasChanged: false, isOutdated: false });
    } catch (loadError) {
      return this.update({ loading: false, loadError });
    }
    // The sheet may have been charged or executed since the nurse chose it. The page then closes,
    // as her changes could not be saved.
    if (this.options.chargeSheetId && !executeSheetCanModified(this.sheet)) {
      closePageOf(this);
      return void Toast.show(unchangeable, { warning: true });
    }
    // prices may have changed since the sheet was saved
    this.requestCalculatePrice();
    this._getHistoryListTrigger.next();
    await this.loadDoctor();
  }

  /**
   * The first source given wins: the id on the service, then the draft, then a new sheet.
   * `mayReplaceStored` calls this again to compare with the service, so it must not touch the
   * state.
   */
  private async readSheet(): Promise<ChargeInvoiceDetailData> {
    const { chargeSheetId, draftId, patient, registrationId, registrationDetail } = this.options;
    if (chargeSheetId) return PatientOrderDataAgent.getPatientOrderDetailInfo(chargeSheetId);
    if (draftId) return this.drafts.loadDraftChargeDetailData(draftId);
    // `Object.assign` skips an undefined source, so without a patient the new draft stays as it
    // is.
    const sheet = Object.assign(this.drafts.createDraft(), patient && { patient });
    if (!registrationDetail) return sheet;
    const { doctorId, doctorName, departmentId, departmentName } = registrationDetail;
    // The therapist of the appointment becomes the doctor of the sheet, so the nurse needn't
    // choose one.
    return Object.assign(sheet, {
      registrationId__: registrationId,
      registrationDetail__: registrationDetail,
      therapySheet: Object.assign(new TherapySheet(), { doctorId, doctorName, departmentId, departmentName }),
    });
  }

  // ------------------------------------------------------------ the end

  /** Whether the sheet is complete. If not, shows the nurse what is missing. */
  private validate(): boolean {
    const { sheet, innerState: state } = this;
    const unfilled = firstUnfilled(sheet);
    // Only the first gap is named, in the order patient, items, amounts. A row of 黄芪 with a dose
    // count of 0 gives "请填写黄芪的剂数"; other gaps ask for the "数量".
    const missing =
      (!sheet.patient?.name && "请选择患者") ||
      (state.items.length === 0 && "请添加项目") ||
      (unfilled && `请填写${unfilled.displayName}的${unfilled.doseCount === 0 ? "剂数" : "数量"}`);
    // the doctor may have been changed after an antibiotic was added
    if (!missing)
      return !state.items.some(({ goodsInfo: goods }) => goods && refusesAntibiotic(goods, state.allowAntibioticList));
    void Toast.show(missing, { warning: true });
    // The row gets the focus only if the patient is known and its amount is missing. With 10 units
    // and 0 doses there is a message but no focus.
    const currentFocusItem = sheet.patient?.name && !unfilled?.unitCount ? unfilled : undefined;
    this.update({ showErrorHint: true, needContinueAddMedicine: false, currentFocusItem });
    return false;
  }

  /** Sends the sheet. If an earlier try has arrived although its reply was lost, that sheet is updated instead. */
  @actionEvent(events._EventSubmit)
  protected async _mapEventSubmit(): Promise<void> {
    if (!(await this.shownDraft.isNeeded("是否仍要提交？"))) return;
    const { sheet } = this;
    // Taken before sending, so that a later try can tell whether the sheet was changed in between.
    const content = JSON.stringify(sheet);
    const write = async () => {
      // Noted before the request, because a request that fails here may still have reached the
      // service.
      this.sent = content;
      await PatientOrderDataAgent.createExecuteInvoice(sheet);
      return true;
    };
    // Looks for the sheet of an earlier try. The result is true if it is there and up to date, and
    // undefined if it isn't there or couldn't be updated.
    const lookUp = async () => {
      const { id, name } = sheet.patient ?? {};
      // Matches by the patient's id, or by name if there is none, and passes over sheets that
      // existed before the first try.
      const found = (await readOwnSheets()).find(
        ({ id: sheetId, patient }) =>
          !this.earlierSheets?.has(sheetId) && (id ? patient?.id === id : patient?.name === name),
      );
      if (!found || content === this.sent) return !!found || undefined;
      // The copy takes the id of the stored sheet, while the sheet on the page remains a draft.
      const changed = Object.assign(JsonMapper.copy(sheet), { id: found.id });
      return (await PatientOrderDataAgent.modifyExecuteInvoice(changed)) || undefined;
    };
    return this.send("开单成功", async () => {
      // Read once and kept over all tries. Read anew at a second try, the set would contain the
      // sheet whose reply was lost, and `lookUp` would pass over it.
      this.earlierSheets ??= new Set((await readOwnSheets()).map(({ id }) => id));
      const isDone = await this.slowStep.once("正在保存", write, lookUp);
      // The sheet is on the service by now, so a draft that can't be removed must not turn the
      // success into a failure.
      if (isDone) await this.removeDraft().catchIgnore();
      return isDone;
    });
  }

  @actionEvent(events._EventSaveEditDetail)
  protected async _mapEventSaveEditDetail(): Promise<void> {
    // Checked here as well as in `send`, so that no comparison or question starts while a save is
    // running.
    if (this.innerState.submitting || !(await this.mayReplaceStored())) return;
    const save = () => PatientOrderDataAgent.modifyExecuteInvoice(this.sheet);
    return this.send("保存成功", () => this.slowStep.run("正在保存", save));
  }

  /** Asks before the sheet takes the place of what a colleague has made of it, which this phone may not know yet. */
  private async mayReplaceStored(): Promise<boolean> {
    try {
      const stored = await this.slowStep.run("正在核对", () => this.readSheet());
      // Without a stored sheet to compare, nothing is saved. An equal signature means that nobody
      // else has changed it, so no question is needed.
      if (!stored || stored.dataSignature === this.sheet.dataSignature) return !!stored;
      // Set before the question, so the hint to refresh also shows if the nurse decides against
      // overwriting.
      this.update({ isOutdated: true });
      if (executeSheetCanModified(stored)) return await mayOverwrite("执行单");
      void Toast.show(unchangeable, { warning: true });
      return false;
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
      return false;
    }
  }

  private async send(success: string, step: () => Promise<boolean | undefined>): Promise<void> {
    // There is no await between this check and setting the flag, so two taps can't both get
    // through.
    if (this.innerState.submitting || !this.validate()) return;
    this.update({ submitting: true });
    // Becomes false on success, "保存失败" if the step returned false or undefined, and the error's
    // text if it was rejected.
    const failure = await step().then((done) => !done && "保存失败", errorToStr);
    // Compared with `false` itself, so that an empty error text still counts as a failure. Only a
    // failure resets `submitting`; after a success it stays set while the page closes.
    if (failure !== false) {
      this.update({ submitting: false });
      this.failures.next();
      return void Toast.show(failure, { warning: true });
    }
    closePageOf(this);
    void Toast.show(success, { success: true });
    PatientOrderDataAgent.patientOrderExecuteInvoicePublisher.next();
  }

  protected override whileWriting<Answer>(
    open: () => Promise<Answer | undefined>,
    put: (sheet: ChargeInvoiceDetailData, answer: Answer) => void,
  ): Promise<Answer | undefined> {
    return this.keeper.whileWriting(open, put, async () => {
      // an older draft stays as it was
      if (this.options.draftId) return this.drafts.saveDraft(this.sheet);
      // Removing the draft raises the same event as a deletion elsewhere, and `shownDraft` listens
      // to it. The flag is therefore taken back afterwards, or this page would treat its own sheet
      // as deleted.
      await this.drafts.removeDraft(this.sheet.localDraftId!);
      this.shownDraft.isGone = false;
    });
  }

  private async removeDraft(): Promise<void> {
    // The keeper stops first, as a later change of state could otherwise store the draft again. No
    // more drafts are kept after this, so call it only when the sheet is finished.
    this.keeper.dispose();
    const { localDraftId } = this.sheet;
    if (localDraftId) await this.drafts.removeDraft(localDraftId);
  }

  @actionEvent(events._EventDelete)
  protected async _mapEventDelete(): Promise<void> {
    const { isEditDraft } = this.innerState;
    const remove = () => (isEditDraft ? this.removeDraft() : removeFromService(this.sheet.id!));
    // The page stays open unless the sheet was really deleted.
    if (await deleteExecuteSheet(remove, this.slowStep)) closePageOf(this, "deleted");
  }

  override get hasUnsavedWork(): boolean {
    const { detailData: sheet, hasChanged } = this.innerState;
    // A draft counts as unsaved only until the keeper has caught up. A sheet on the service has no
    // such copy, so any change counts.
    return hasChanged && (!sheet?.isLocalDraft || this.keeper.isBehind);
  }

  /** Leaves the page. Drafts are saved without asking; unsaved changes of a sheet on the service are dropped. */
  @actionEvent(events._EventBack)
  protected async _mapEventBack(): Promise<void> {
    const { detailData: sheet, hasChanged, submitting } = this.innerState;
    // While the sheet is being sent its outcome is open, so the page can't be left.
    if (submitting) return;
    try {
      if (sheet?.isLocalDraft && hasChanged) {
        // If the draft was deleted elsewhere the nurse is asked, and without her consent it is
        // removed for good. Otherwise it is saved right here, without relying on the keeper having
        // caught up.
        if (await this.shownDraft.isNeeded("是否仍要保留？")) await this.drafts.saveDraft(sheet);
        else await this.removeDraft();
      }
    } catch (error) {
      // Leaving would now lose the sheet, so anything but a clear yes keeps the page open.
      const answer = await showQueryDialog("草稿保存失败，仍然离开？", errorSummary(error), "离开");
      if (answer !== DialogIndex.positive) return;
    }
    closePageOf(this);
  }
}

/** The latest sheets that this nurse has written. */
async function readOwnSheets(): Promise<readonly ChargeInvoiceDetailData[]> {
  // A missing result counts as no sheets, but a rejection is passed on, so a failed read isn't
  // taken for an empty list.
  return (await PatientOrderDataAgent.getPatientOrderList({ tab: ExecuteTabType.myBill })).result ?? [];
}
