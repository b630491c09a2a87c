/*
 * Loads a stored registration or sets up a new one, then takes it through saving, charging,
 * sign-in, cancelling and the return to the doctor. The request methods dispatch events, and the
 * handlers marked with actionEvent do the work on innerState. The loaded version is kept in opened
 * as the base of the user's edits; takeNews measures later versions from the service against it,
 * then shows them afresh or merges the edits into them. News is followed once something is opened,
 * pauses while a step runs, and ends when changes are stored. Saving an existing registration
 * begins by fetching the service's version.
 */
import { filter } from "rxjs";
import { AppState } from "@/base-business/app-state";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { TransitionType } from "@/base-ui/navigator/route";
import { latePage } from "@/base-ui/pages/late-page";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { latestOnly } from "@/bloc/latest-only";
import { newsOf } from "@/bloc/page-news";
import { lockOfOthers } from "@/charge/sheet/bloc/sheet-state";
import { assignPresent } from "@/common-base-module/merge";
import { TimeUtils } from "@/common-base-module/time-utils";
import { DentistryConfig } from "@/data/settings/dentistry-config";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { isOn } from "@/data/settings/switches";
import { KIVApiError } from "@/net/api-errors";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { loadBookingRules } from "../data/booking-rules";
import { DentistryAgent } from "../data/dentistry-agent";
import { RegistrationDataProvider } from "../data/doctor-list";
import { RegistrationAgent } from "../data/registration-agent";
import { announced, registrationNews } from "../data/registration-changes";
import {
  DEFAULT_DOCTOR_ID,
  NO_DOCTOR_NAME,
  PatientRegAuditStatus,
  RegistrationInvoiceType,
  RegistrationPageSourceType,
  RegistrationRevisitStatus,
  RegistrationStatusV2,
  RegistrationTabType,
  RegistrationType,
} from "../data/registration-codes";
import { RegistrationDetail, RegistrationFormItem } from "../data/registration-records";
import { requireStored } from "../data/registration-requests";
import { newFeeSheet, payOf } from "../data/sheet-fee";
import { signInQuestion } from "../data/time-texts";
import {
  RegistrationSuccessDialog,
  RegistrationSuccessDialogType,
  successTitle,
} from "../summary/registration-success-dialog";
import { findBooking } from "./find-booking";
import { isOverdue, OpenedRegistration } from "./opened-registration";
import { RegistrationFeeBloc } from "./registration-fee-bloc";
import { type RegistrationSheetOptions, RequiredField, ScrollToErrorViewState } from "./registration-sheet-state";
import * as events from "./sheet-events";
import {
  auditRequest,
  detailRequest,
  entranceRequest,
  missingFields,
  modifyRequest,
  preDiagnosisOf,
} from "./sheet-requests";

export { ScrollToErrorViewState, State } from "./registration-sheet-state";

/** Creates a registration, or changes an existing one, with its fee. */
export class RegistrationInvoicePageBloc extends RegistrationFeeBloc {
  constructor(options: RegistrationSheetOptions) {
    super(options);
    // News arrives independently of the page's own events. So isFollowing is asked before the
    // request, which needs the id of an opened registration, and again after it, since a step may
    // have begun while the answer was under way.
    newsOf(registrationNews)
      .pipe(
        filter(() => this.isFollowing),
        latestOnly(() => RegistrationAgent.getRegistrationDetail(this.innerState.detail.id!)),
        // while a step runs, its own answer counts
        filter(() => this.isFollowing),
      )
      .subscribe((stored) => {
        this.takeNews(stored);
        void this.countVisits();
      })
      .addToDisposableBag(this);
    AppState.returnObserver
      .pipe(filter(() => this.hasPlaceOfYesterday))
      .subscribe(() => this.resetRegistrationTime())
      .addToDisposableBag(this);
    void this.dispatch(new events._EventInit());
  }

  /** Whoever is here without an appointment comes today, also if the page was opened before midnight. */
  private get hasPlaceOfYesterday(): boolean {
    const { isReserved, reserveDate } = this.line;
    // A walk-in dated Monday gives true when the page comes back on Tuesday, and the time is then
    // worked out anew. An appointment for Friday gives false, and so does a line without a date.
    return this.innerState.isCreate && !isReserved && !!reserveDate && !TimeUtils.isToday(reserveDate);
  }

  /**
   * News counts while there is an opened version to compare it with, no step is under way, and
   * saveChanges hasn't finished. A new registration has no opened version, so this stays false for
   * it.
   */
  private get isFollowing(): boolean {
    return !!this.opened && !this.slowStep.isRunning && !this.isStored;
  }

  /** Whether the patient has requested it in a chat, and still waits for an answer. Then saving accepts the request. */
  acceptsRequest = !!this.options.id && this.options.source === RegistrationPageSourceType.patientChat;

  /** Loads the page, also for another try after a failure. */
  requestLoad(): void {
    void this.dispatch(new events._EventInit());
  }
  requestBack(): void {
    void this.dispatch(new events._EventBack());
  }
  requestFinishRegistration(): void {
    void this.dispatch(new events._EventSaveRegistration());
  }

  /** Signs the patient in. */
  requestSignIn(): void {
    void this.dispatch(new events._EventSignIn());
  }
  /** Cancels a registration whose fee isn't paid. */
  requestCancelRegistration(): void {
    void this.dispatch(new events._EventChangeStatus(RegistrationStatusV2.canceled));
  }
  /** Sends the patient back to the doctor with the same registration. */
  requestContinueDiagnose(): void {
    void this.dispatch(new events._EventChangeStatus(RegistrationStatusV2.continueDiagnose));
  }
  requestUpdateRegistrationInfo(): void {
    void this.dispatch(new events._EventUpdateRegistrationInfo());
  }

  // ------------------------------------------------------------ loading

  @actionEvent(events._EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { innerState } = this;
    const { id, type } = this.options;
    innerState.startLoading();
    this.update();
    try {
      // The three run side by side, and one rejection sends the whole load to the catch block.
      // Waiting for _initPageConfig here means that show and begin find the settings in place.
      const [detail, departments] = await Promise.all([
        id ? RegistrationAgent.getRegistrationDetail(id) : undefined,
        type === RegistrationInvoiceType.dialog ? [] : RegistrationDataProvider.getDoctorList(),
        this._initPageConfig(),
      ]);
      innerState.departments = departments;
      innerState.stopLoading();
      if (detail) this.show(detail);
      else this.begin();
    } catch (error) {
      innerState.setLoadingError(error);
      this.update();
    }
  }

  /** Loads the settings. Only the clinic's booking rules are essential; other settings may fail to load. */
  private async _initPageConfig(): Promise<void> {
    const provider = OnlinePropertyConfigProvider.instance;
    const isShownOnly = this.options.type === RegistrationInvoiceType.dialog;
    const [bookingRules, regAndTherapyConfig, chargeConfig, employeesMeConfig, dataPermission, revisit] =
      await Promise.all([
        isShownOnly ? loadBookingRules().catchIgnore() : loadBookingRules(),
        ClinicAgent.getRegAndTherapyConfig().catchIgnore(),
        provider.getChargeConfig().catchIgnore(),
        ClinicAgent.getEmployeesMeConfig(true).catchIgnore(),
        provider.getClinicDataPermission().catchIgnore(),
        provider.getClinicOutpatientCanChangeRevisitedSetting().catchIgnore(),
      ]);
    // The booking rules double as registrationConfig when they are a DentistryConfig; otherwise,
    // also after an ignored failure, userCenter is asked. That request has no catchIgnore, so its
    // failure makes the load fail.
    Object.assign(this.innerState, {
      bookingRules,
      regAndTherapyConfig,
      chargeConfig,
      employeesMeConfig,
      dataPermission,
      registrationConfig:
        bookingRules instanceof DentistryConfig ? bookingRules : await userCenter.getDentistryConfig(),
      isEnableEditRevisitStatus: isOn(revisit),
    });
  }

  /** Begins a new registration. */
  private begin(): void {
    const { innerState, options } = this;
    const { patient, doctorId, departmentId, source, place, assistantList = [] } = options;
    const isNextVisit = source === RegistrationPageSourceType.again;
    // Must come before departments is read below, because offerOnly replaces the list in
    // innerState.
    if (isNextVisit && assistantList.length > 0) this.offerOnly(assistantList);
    const { departments } = innerState;
    const hasDoctor = (one: (typeof departments)[number]) =>
      one.doctors?.some((doctor) => doctor.doctorId === doctorId);
    // The given department wins, then the first one where the given doctor works, then the sole
    // department if there is just one. With departments 1 and 2, doctor 7 working in 2 and no
    // departmentId, the result is 2. With neither id given and two departments it stays undefined.
    const department =
      departments.find((one) => one.departmentId === departmentId) ??
      departments.find((one) => doctorId && hasDoctor(one)) ??
      (departments.length === 1 ? departments[0] : undefined);
    const doctor = department?.doctors?.find((one) => one.doctorId === doctorId);
    const detail = new RegistrationDetail();
    Object.assign(detail, {
      ...(patient && { patient }),
      revisitStatus: RegistrationRevisitStatus.first,
      chargeSheet: newFeeSheet(patient),
    });
    innerState.detail = detail;
    // A next visit and a given place both make this an appointment: isReserved is 1 for a next
    // visit even without a place, and 0 where both are lacking. A doctor not found in the
    // department becomes the default entry.
    Object.assign(this.line, {
      departmentId: department?.departmentId,
      departmentName: department?.departmentName,
      doctorId: doctor?.doctorId ?? DEFAULT_DOCTOR_ID,
      doctorName: doctor?.doctorName ?? NO_DOCTOR_NAME,
      isReserved: isNextVisit || place ? 1 : 0,
      reserveDate: place?.reserveDate,
    });
    this.chosenPart = place?.timeOfDay;
    this.setTime({ ...place });
    if (!place?.orderNo) this.calculateOrderNo();
    this.refreshTerms();
    void this.countVisits();
    this.update();
  }

  private offerOnly(doctorIds: readonly string[]): void {
    // The entry for any doctor passes the filter, but a department where nobody else is left is
    // dropped. With 7 as the sole offered id, a department with the default entry and 7 stays, and
    // one with the default entry and 9 goes. Mapping builds new objects, so the department objects
    // that were loaded aren't changed.
    const { innerState } = this;
    const isOffered = ({ doctorId = "" }) => doctorId === DEFAULT_DOCTOR_ID || doctorIds.includes(doctorId);
    innerState.departments = innerState.departments
      .map((one) => ({ ...one, doctors: one.doctors?.filter(isOffered) ?? [] }))
      .filter(({ doctors }) => doctors.some(({ doctorId }) => doctorId !== DEFAULT_DOCTOR_ID));
  }

  /** the version that the user's edits are based on */
  private opened: OpenedRegistration | undefined;

  /** Completes the service's version of the registration with what the list has told. */
  private complete(detail: RegistrationDetail): RegistrationDetail {
    // Changes the given object itself. takeNews relies on this, as it goes on with stored after
    // the comparison, and show may complete the same object a second time, so the steps here must
    // bear repeating.
    const { oldReserveInfo, statusName } = this.options;
    const { registrationFormItem: line, chargeSheet } = detail;
    // the employee's own locks don't prevent anything
    if (chargeSheet) chargeSheet.copyPatientOrderLocks = chargeSheet.copyPatientOrderLocks?.flatMap(lockOfOthers) ?? [];
    if (line) {
      if (!line.doctorId || line.doctorName === NO_DOCTOR_NAME) line.doctorId = DEFAULT_DOCTOR_ID;
      // The copy of the line is taken before the call writes to it and goes last, so that the
      // service's own values are put back over those from the list.
      assignPresent(line, { oldReserveInfo, statusName }, { ...line });
    }
    return detail;
  }

  private show(stored: RegistrationDetail): void {
    // Puts the stored version in place of whatever the page holds, so unsaved edits are dropped.
    // It serves after loading, after a step that has stored something, and when edits can't be
    // kept.
    const { innerState } = this;
    const detail = this.complete(stored);
    const noHints = { showErrorHint: false, showStopDiagnose: false, isPlaceAwaited: false };
    Object.assign(innerState, { detail, hasChange: false, ...noHints });
    this.setOpened(new OpenedRegistration(detail));
    this.chosenPart = detail.registrationFormItem?.timeOfDay;
    // The pre-diagnosis now equals the stored one, so the next save needn't send it.
    this.hasChangedRecord = false;
    const { chargeSheet } = detail;
    innerState.pay = chargeSheet ? payOf(chargeSheet) : {};
    this.refreshTerms(true);
    if (chargeSheet?.patientOrderId) void this.locks.follow(chargeSheet.patientOrderId).catchIgnore();
    void this.countVisits();
    void this._initVisitSource();
    void this.getShebaoSettlementExceptionList();
    this.update();
  }

  private async _initVisitSource(): Promise<void> {
    const { detail } = this.innerState;
    if (!detail.visitSourceId || detail.visitSourceName) return;
    const { formatVisitSource } = await import("./visit-source-choice");
    // Goes into the detail read at the start. If news has put another one in innerState meanwhile,
    // that one isn't touched.
    assignPresent(detail, (await formatVisitSource(detail).catchIgnore()) as Partial<RegistrationDetail>);
    this.update();
  }

  /** Shows what colleagues have changed meanwhile. Answers false if the user's edits can't stand any more. */
  private takeNews(stored: RegistrationDetail): boolean {
    // Three outcomes: an unchanged version leaves the page alone; without edits, or if they are
    // lost, the stored version is shown; otherwise the edits are merged and the base moves on.
    const { innerState, opened } = this;
    if (opened!.isCurrent(this.complete(stored))) return true;
    if (this.acceptsRequest) this.acceptsRequest = !opened!.isAnswered(stored);
    const { isLost, ...next } = opened!.follow(stored, innerState.hasChange ? innerState.detail : undefined);
    if (isLost || !innerState.hasChange) this.show(stored);
    else {
      innerState.detail = next.detail;
      const { chargeSheet } = stored;
      // An identical sheet object means that the service's fee was taken over, so the payment
      // details are rebuilt from it. Otherwise another sheet stays in the detail, and the payment
      // details on the page stay with it.
      if (chargeSheet && next.detail.chargeSheet === chargeSheet) innerState.pay = payOf(chargeSheet);
      // The next news is measured against this version, or the same change would be taken for a
      // new one.
      this.setOpened(next.opened);
      this.update();
    }
    return !isLost;
  }

  private setOpened(opened: OpenedRegistration): void {
    this.opened = opened;
    this.innerState.savedLine = opened.detail.registrationFormItem;
  }

  /** Loads the registration after a failed step, which may have worked although its reply was lost. */
  private async reloadQuietly(): Promise<void> {
    const detail = await RegistrationAgent.getRegistrationDetail(this.innerState.detail.id!).catchIgnore();
    if (detail) this.show(detail);
  }

  protected async reload(): Promise<void> {
    const id = this.innerState.detail.id!;
    const detail = await this.step("正在刷新", () => RegistrationAgent.getRegistrationDetail(id));
    if (detail) this.show(detail);
  }

  // ------------------------------------------------------------ saving

  @actionEvent(events._EventSaveRegistration)
  protected async _mapEventSaveRegistration(): Promise<void> {
    const { innerState } = this;
    if (this.slowStep.isRunning) return;
    const [missing] = missingFields(innerState);
    if (missing) {
      innerState.showErrorHint = true;
      this.emitState(ScrollToErrorViewState.fromState(innerState, missing));
      // Both texts explain a missing time that the user can't simply fill in: no place left, or a
      // doctor not on duty for a walk-in. For other fields the hint has to do.
      if (missing === RequiredField.time && innerState.showStopDiagnose)
        void Toast.show("无可用号源，请选择其他时段、日期或医生", { warning: true });
      else if (missing === RequiredField.time && !innerState.line.isReserved)
        void Toast.show("医生当前时段未出诊，请选择其他医生", { warning: true });
      return;
    }
    this.isSaving = true;
    // The flag is cleared in finally, so a save that throws doesn't leave the back event without
    // effect.
    await (innerState.isCreate ? this.saveNew() : this.saveChanges()).finally(() => {
      this.isSaving = false;
    });
  }

  private async saveNew(): Promise<void> {
    const { innerState } = this;
    // create may be answered without a registration, which is then searched for. If that finds
    // nothing either, the page's own detail serves, and as it may lack an id, the code below
    // checks for one.
    const saved = await this.telling(() =>
      this.slowStep.once(
        "正在保存",
        async () => (await this.create()) ?? (await this.findCreated()) ?? innerState.detail,
        () => this.findCreated(),
      ),
    );
    if (!saved) {
      await this.replaceLostPlace();
      return;
    }
    // Must run before innerState.detail is replaced below, because savePictures reads the
    // attachments from there.
    if (saved.id) await this.savePictures(saved.id);
    // the registration is saved, so there are no changes any more
    Object.assign(innerState, { detail: saved, hasChange: false });
    // An appointment follows reservedFeeChargeNow and a walk-in regFeeChargeNow, so a clinic can
    // take one fee at once and leave the other for later.
    const { regFeeChargeNow, reservedFeeChargeNow } = innerState.regAndTherapyConfig ?? {};
    const isChargedNow = isOn(saved.registrationFormItem?.isReserved ? reservedFeeChargeNow : regFeeChargeNow);
    const detail = isChargedNow ? await this.charged(saved) : saved;
    closePageOf(this, detail);
    await this.tellDone(detail, RegistrationSuccessDialogType.finish);
  }

  /** Takes the fee. That may last, so a colleague may have changed the registration meanwhile. */
  private async charged(saved: RegistrationDetail): Promise<RegistrationDetail> {
    await this.charge(saved);
    // Without an id, or if the reload fails, the version from before the fee is returned, so the
    // caller still has a registration to go on with.
    return (saved.id && (await RegistrationAgent.getRegistrationDetail(saved.id).catchIgnore())) || saved;
  }

  private async tellDone(detail: RegistrationDetail, type: RegistrationSuccessDialogType): Promise<void> {
    const isWithdrawn = (detail.registrationFormItem?.statusV2 ?? 0) >= RegistrationStatusV2.refunded;
    if (isWithdrawn) void Toast.show("该号已在别处退号", { warning: true });
    else if (this.slowStep.isAwaited) await RegistrationSuccessDialog.show({ detail, type });
    else void Toast.show(successTitle({ detail, type }), { success: true });
  }

  private async create(): Promise<RegistrationDetail | undefined> {
    const { innerState } = this;
    // Runs before sentAt is set. If it rejects on the first try, nothing has been sent, and
    // findCreated ends without a search.
    await this.requireCurrentFee();
    // Keeps the time of the first try. If that was at 9:00 and its reply got lost, a second try at
    // 9:02 still hands 9:00 to findBooking, so the booking of the first try isn't ruled out.
    this.sentAt ??= new Date();
    return userCenter.isAllowedRegUpgrade
      ? DentistryAgent.saveRegistrationManage(entranceRequest(innerState))
      : RegistrationAgent.createRegistration(detailRequest(innerState));
  }

  /** when this registration was first sent */
  private sentAt: Date | undefined;

  private async findCreated(): Promise<RegistrationDetail | undefined> {
    if (!this.sentAt) return undefined;
    const wanted = { ...this.line, patient: this.innerState.detail.patient };
    const found = await findBooking(RegistrationTabType.registration, wanted, this.sentAt);
    if (!found) return undefined;
    const registrationType = RegistrationType.outpatientRegistration;
    return announced(await RegistrationAgent.getRegistrationDetail(found.id!), { registrationType });
  }

  /** Saves the pictures with a request of their own, after a new registration. */
  private async savePictures(id: string): Promise<void> {
    const { preDiagnosisAttachments } = this.innerState.detail;
    if (!preDiagnosisAttachments?.length) return;
    const record = preDiagnosisOf(this.innerState.detail);
    await this.step("正在保存图片", async () =>
      requireStored(await DentistryAgent.modifyRegistrationPreDiagnosis(id, record)),
    );
  }

  /**
   * Looks for another place if somebody else has taken this one. A free place is kept, because the patient knows its
   * time.
   */
  private async replaceLostPlace(): Promise<void> {
    if (this.innerState.isFlexibleMode || !this.line.orderNo) return;
    const wish = Object.assign(new RegistrationFormItem(), this.line);
    try {
      await RegistrationAgent.getDoctorOrderNo(wish, true, undefined, false);
    } catch (error) {
      // A KIVApiError is taken as the service's refusal of the place. Other errors tell nothing
      // about the place itself, so it stays.
      if (error instanceof KIVApiError) this.resetRegistrationTime();
    }
  }

  /**
   * Spans the whole save, including the question put to the user between its steps. The back event
   * is ignored as long as it is set.
   */
  private isSaving = false;
  /** Whether everything is saved, and the page is closing. */
  private isStored = false;

  private async saveChanges(): Promise<void> {
    const { innerState } = this;
    const id = innerState.detail.id!;
    // Remembered because takeNews may clear acceptsRequest; the two together show that a colleague
    // has answered in the meantime.
    const wasRequest = this.acceptsRequest;
    // Fetches the service's version first, so that edits aren't sent over a change that this page
    // hasn't seen.
    const known = await this.step("正在核对", () => RegistrationAgent.getRegistrationDetail(id));
    if (!known || !this.takeNews(known)) return;
    // nothing is left to do
    if (wasRequest && !this.acceptsRequest && !innerState.hasChange) return;
    if (this.acceptsRequest && isOverdue(this.line)) return;
    if (!(await this.opened!.agreesToSave())) return;
    const saved = await this.change("正在保存", async () => {
      // Comes ahead of the writes, so a rejection here leaves the registration untouched.
      await this.requireCurrentFee();
      if (this.hasChangedRecord)
        requireStored(await DentistryAgent.modifyRegistrationPreDiagnosis(id, preDiagnosisOf(innerState.detail)));
      if (this.acceptsRequest) {
        // Accepting takes the place of the ordinary change: the answer is built from innerState
        // and sent in one request.
        const answer = { ...auditRequest(innerState), auditStatus: PatientRegAuditStatus.processed };
        await RegistrationAgent.putRegistrationPatientManageAudit(id, answer);
      } else if (innerState.canModifyRegistration) {
        if (userCenter.isAllowedRegUpgrade)
          requireStored(await DentistryAgent.modifyRegistrationManage(id, modifyRequest(innerState)));
        else await RegistrationAgent.updateRegistration(id, detailRequest(innerState));
      }
      // The replies to the writes aren't used as the result; the stored version is read back,
      // since it is handed on when the page closes.
      return RegistrationAgent.getRegistrationDetail(id);
    });
    if (!saved) {
      // the change may have been saved, so compare the next try with what the service has
      const stored = await RegistrationAgent.getRegistrationDetail(id).catchIgnore();
      if (stored) this.takeNews(stored);
      return;
    }
    // Makes isFollowing false, so that late news can't alter the page while it closes.
    this.isStored = true;
    void Toast.show(this.acceptsRequest ? "预约成功" : "保存成功", { success: true });
    closePageOf(this, saved);
  }

  // ------------------------------------------------------------ what becomes of it

  @actionEvent(events._EventSignIn)
  protected async _mapEventSignIn(): Promise<void> {
    const { id } = this.innerState.detail;
    const question = signInQuestion(this.line.reserveDate);
    if (question && !(await this.confirms(...question))) return;
    const saved = await this.step("正在签到", () => DentistryAgent.completeSignInRegistration(id!));
    if (!saved) return this.reloadQuietly();
    this.show(saved);
    // Read after show, so isFeeOpen speaks of the registration as it is after sign-in.
    const { regAndTherapyConfig, isFeeOpen } = this.innerState;
    // Charges right away if the clinic wants it, the fee is open and the sheet isn't closed. A
    // missing sheet doesn't count as closed.
    const isChargedNow = isOn(regAndTherapyConfig?.signInChargeNow) && isFeeOpen && !saved.chargeSheet?.isClosed;
    const detail = isChargedNow ? await this.charged(saved) : saved;
    if (isChargedNow) this.show(detail);
    await this.tellDone(detail, RegistrationSuccessDialogType.signIn);
  }

  @actionEvent(events._EventChangeStatus)
  protected async _mapEventChangeStatus({ status }: events._EventChangeStatus): Promise<void> {
    const { detail } = this.innerState;
    const name = detail.patient?.name ?? "患者";
    // This page requests two statuses: continueDiagnose, and canceled, which gets the texts of the
    // other case. A third status would need its own question and message.
    const isBack = status === RegistrationStatusV2.continueDiagnose;
    const isConfirmed = isBack
      ? await this.confirms("确认回诊？", `${name}将重新进入医生的候诊队列`, "回诊")
      : await this.confirms("确认退号？", `退号后${name}需要重新挂号`, "退号");
    if (!isConfirmed) return;
    const saved = await this.step("正在提交", () => DentistryAgent.putManageRegistrationStatus(detail.id!, status));
    if (!saved) return this.reloadQuietly();
    this.show(saved);
    void Toast.show(isBack ? "已回诊" : "已退号", { success: true });
  }

  @actionEvent(events._EventUpdateRegistrationInfo)
  protected async _mapEventUpdateRegistrationInfo(): Promise<void> {
    const { id, doctorId } = this.options;
    if (await urlDispatcher.isShown(`${URLProtocols.REGISTRATION_DETAIL}?id=${id}`)) return;
    const page = latePage(() => import("./dentistry-invoice-page"), "DentistryInvoicePage", { id, doctorId });
    const saved = await KIVNavigator.navigateToPage<RegistrationDetail>(page, {
      transitionType: TransitionType.inFromBottom,
    });
    if (saved) this.show(saved);
  }

  override get hasUnsavedWork(): boolean {
    return this.innerState.hasChange;
  }

  @actionEvent(events._EventBack)
  protected async _mapEventBack(): Promise<void> {
    if (this.isSaving) return;
    const isSure = () => this.confirms("确认退出编辑吗？", "你的修改内容还未保存，确定要离开 ？", "离开");
    // After show or a finished save hasChange is false, so leaving raises no question then.
    if (this.hasUnsavedWork && !(await isSure())) return;
    closePageOf(this);
  }
}
