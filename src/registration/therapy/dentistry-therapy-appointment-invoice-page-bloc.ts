/*
 * Keeps the state behind a form that books a therapy or changes a booked one. Public request
 * methods only dispatch events; the handlers open a sheet or dialog, write the answer into the
 * appointment line of the shared `State`, and report the change. Where only free places can be
 * booked, a new therapist, day or duration also leads to a fresh lookup of free cells, which may
 * move the chosen time. For a stored appointment, `opened` holds the version that the edits
 * started from, and `mayStore` compares it with the server's current one. After a stored
 * appointment is saved, it is read again, so that this basis moves on too.
 */
import { differenceInCalendarDays } from "date-fns";
import { filter } from "rxjs";
import { AppState } from "@/base-business/app-state";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { TransitionType } from "@/base-ui/navigator/route";
import { latePage } from "@/base-ui/pages/late-page";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { openLate } from "@/base-ui/toast/load-to-open";
import { Toast } from "@/base-ui/toast/toast";
import { Range } from "@/base-ui/utils/collections";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { TimeUtils } from "@/common-base-module/time-utils";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { DentistryAgent } from "../data/dentistry-agent";
import { RegistrationDataProvider } from "../data/doctor-list";
import { RegistrationAgent } from "../data/registration-agent";
import {
  DEFAULT_DOCTOR_ID,
  PatientRegAuditStatus,
  RegistrationPageSourceType,
  RegistrationType,
} from "../data/registration-codes";
import type { RegistrationDetail, RegistrationFormItem } from "../data/registration-records";
import { requireStored } from "../data/registration-requests";
import { bookedTime } from "../data/time-texts";
import { visitTime } from "../data/visit-time";
import { isOverdue, OpenedRegistration } from "../sheet/opened-registration";
import { serviceMinutes, timeForProducts, timeRangeOptions } from "../sheet/service-time";
import { auditItem } from "../sheet/sheet-requests";
import { State, type Therapist } from "./dentistry-therapy-sheet-state";
import { FreeCells, withoutBooking } from "./free-cells";
import { TherapyAppointmentAgent } from "./therapy-appointment-agent";
import { TherapyDoctorShiftsWithTime } from "./therapy-records";
import { TherapySheetBloc } from "./therapy-sheet-bloc";

export interface DentistryAppointmentOptions {
  /** missing for a new appointment */
  id?: string | undefined;
  source?: RegistrationPageSourceType | undefined;
  /** for a new appointment: the place chosen on the board */
  registrationFormItem?: Partial<RegistrationFormItem> | undefined;
}

/**
 * Passed to the configuration, the therapist list, the sheets and the creation of an appointment,
 * so that all of them work on the same kind of booking.
 */
const registrationType = RegistrationType.therapyAppointment;

class _EventModifyAppointmentDoctor extends BlocEvent {}
class _EventModifyDate extends BlocEvent {}
class _EventModifyTime extends BlocEvent {}
class _EventSearchProduct extends BlocEvent {}
class _EventModifyRegistrationVisitSourceRemark extends BlocEvent {}
class _EventUpdateAppointmentInfo extends BlocEvent {}
class _EventMoveToToday extends BlocEvent {}

/** Creates or changes a therapy appointment in clinics with the upgraded registration. */
export class DentistryTherapyAppointmentInvoicePageBloc extends TherapySheetBloc<State> {
  readonly withdrawal = "取消预约";
  /** the version that the user's edits are based on */
  private opened: OpenedRegistration | undefined;

  constructor(private readonly options: DentistryAppointmentOptions) {
    super(new State());
    const { id, source } = options;
    // Both conditions are needed: a new appointment opened from a patient chat has no `id` and so
    // isn't a request. `save` answers a request through the audit call instead of the ordinary
    // change.
    this.innerState.isRequest = !!id && source === RegistrationPageSourceType.patientChat;
    // The filter is evaluated at each return to the app, not once here. A draft for 10 March that
    // is seen again on 11 March moves to the 11th, while a stored appointment keeps its date. The
    // disposable bag ties the subscription to the life of this bloc.
    AppState.returnObserver
      .pipe(filter(() => this.isForYesterday))
      .subscribe(() => this.dispatch(new _EventMoveToToday()))
      .addToDisposableBag(this);
    this.requestLoad();
  }

  requestModifyAppointmentDoctor(): void {
    void this.dispatch(new _EventModifyAppointmentDoctor());
  }
  requestModifyDate(): void {
    void this.dispatch(new _EventModifyDate());
  }
  requestModifyTime(): void {
    void this.dispatch(new _EventModifyTime());
  }
  requestSearchProduct(): void {
    void this.dispatch(new _EventSearchProduct());
  }
  requestModifyRegistrationVisitSourceRemark(): void {
    void this.dispatch(new _EventModifyRegistrationVisitSourceRemark());
  }
  /** Opens the whole appointment from its summary. */
  requestUpdateAppointmentInfo(): void {
    void this.dispatch(new _EventUpdateAppointmentInfo());
  }

  /**
   * Points into the current `detail`. Read it again after `load` or `takeNews` has replaced the
   * detail, because a reference kept from before would change an object that is no longer shown.
   */
  private get line(): RegistrationFormItem {
    return this.innerState.line;
  }

  // ------------------------------------------------------------ loading and saving

  protected async load(): Promise<void> {
    const { innerState } = this;
    const { id, registrationFormItem } = this.options;
    // The three requests run side by side. The therapist list may fail, which leaves `departments`
    // empty, but a failure of one of the other two rejects the whole load.
    const [detail, registrationConfig, departments = []] = await Promise.all([
      id ? this.fetchDetail(id) : innerState.detail,
      DentistryAgent.queryDentistryRegistrationConfig(registrationType),
      RegistrationDataProvider.getDoctorList({ registrationType }).catchIgnore(),
    ]);
    // Has to come before the next steps: `listedTherapist` searches the departments for the id in
    // the line, and `isFixedMode` reads the configuration.
    Object.assign(innerState, { detail, registrationConfig, departments });
    // take the name from the departments, which have the current one
    if (departments.length > 0) this.line.doctorName = innerState.listedTherapist?.doctorName;
    // A stored appointment keeps its therapist and time. What follows only prepares a new one.
    if (id) return;
    // Later sources win, so the place chosen on the board replaces the default of today.
    Object.assign(this.line, { isReserved: 1, reserveDate: new Date() }, registrationFormItem);
    // Completes the line with the name and department that belong to the `doctorId` from the
    // board. The lookup is repeated because the line has only just received that id.
    if (innerState.listedTherapist) this.setTherapist(innerState.listedTherapist);
    if (!innerState.isFixedMode) return;
    this.takeFreeTime(await this.freeCells());
    // Taken from the options because `takeFreeTime` has already overwritten the time in the line.
    // A wish for 10:15 inside a free cell from 10:00 to 10:30 becomes 10:00, so the warning
    // appears; it also does if nothing is free.
    const wish = registrationFormItem?.reserveTime?.start;
    if (wish && wish !== bookedTime(this.line)?.start)
      void Toast.show("该时间已不可约，请确认新的时间", { warning: true });
  }

  /**
   * Renews `opened` together with the detail. Use `read` where the stored version is only to be
   * compared, as in `mayStore`; otherwise the basis of the edits would be lost before the
   * comparison.
   */
  protected async fetchDetail(id: string): Promise<RegistrationDetail> {
    const detail = await this.read(id);
    this.opened = new OpenedRegistration(detail);
    return detail;
  }

  protected override read(id: string): Promise<RegistrationDetail> {
    return RegistrationAgent.getRegistrationDetail(id);
  }

  /**
   * Brings a newer stored version into the state and returns whether the user's work still stands.
   * It is true if nothing was opened or nothing has changed, and false if the edits were lost.
   */
  protected override takeNews(stored: RegistrationDetail): boolean {
    const { innerState, opened } = this;
    if (!opened || opened.isCurrent(stored)) return true;
    // Compared with the old `opened`, so this must happen before `opened` is replaced below.
    if (innerState.isRequest) innerState.isRequest = !opened.isAnswered(stored);
    // The edited detail is handed over only if there are edits. Without them, there is nothing to
    // carry over to the stored version.
    const { isLost, ...next } = opened.follow(stored, innerState.hasChange ? innerState.detail : undefined);
    this.opened = next.opened;
    Object.assign(innerState, { detail: next.detail, hasChange: innerState.hasChange && !isLost });
    this.update();
    return !isLost;
  }

  protected override async mayStore(): Promise<boolean> {
    // Needs an appointment that has an id. Without a result from this step, the answer is false
    // and nothing is stored.
    const known = await this.step("正在核对", () => this.read(this.innerState.detail.id!));
    if (!known || !this.takeNews(known)) return false;
    // Read only now, because `takeNews` may just have changed both flags. A request can be
    // accepted without any edit, but not once it is overdue; another appointment needs a change.
    const { isRequest, hasChange } = this.innerState;
    // without any, a colleague has just agreed to the patient's request
    if (isRequest ? isOverdue(this.line) : !hasChange) return false;
    return !!(await this.opened?.agreesToSave());
  }

  /**
   * Takes one of three ways: without an id the appointment is created, a patient's request is
   * marked as processed along with the booking, and another stored appointment is modified.
   */
  protected async save(): Promise<RegistrationDetail> {
    const { id, patient, visitSourceRemark = "" } = this.innerState.detail;
    const booking = { registrationFormItem: this.line, visitSourceRemark };
    if (!id) return DentistryAgent.saveRegistrationManage({ ...booking, registrationType, patient: patient! });
    if (this.innerState.isRequest) {
      const answer = { visitSourceRemark, auditStatus: PatientRegAuditStatus.processed };
      await RegistrationAgent.putRegistrationPatientManageAudit(id, {
        ...answer,
        registrationFormItem: auditItem(this.line),
      });
    } else requireStored(await DentistryAgent.modifyRegistrationManage(id, booking));
    // Reads the result back through `fetchDetail`, so that further edits are compared with what
    // has just been stored.
    return this.fetchDetail(id);
  }

  /** Loads the appointment again however the page is closed, because it may have been signed in or cancelled there. */
  @actionEvent(_EventUpdateAppointmentInfo)
  protected async _mapEventUpdateAppointmentInfo(): Promise<void> {
    const load = () => import("./dentistry-appointment-invoice-page");
    // If the detail of this appointment is already shown, a second page isn't opened on top of it,
    // and no reload follows.
    if (await urlDispatcher.isShown(`${URLProtocols.APPOINTMENT_DETAIL}?id=${this.options.id}`)) return;
    const page = latePage(load, "DentistryAppointmentInvoicePage", { id: this.options.id });
    await KIVNavigator.navigateToPage(page, { transitionType: TransitionType.inFromBottom });
    this.requestLoad();
  }

  // ------------------------------------------------------------ with whom, and for what

  @actionEvent(_EventModifyAppointmentDoctor)
  protected async _mapEventModifyAppointmentDoctor(): Promise<void> {
    const { currentDepartmentDoctors: therapists, therapistId } = this.innerState;
    // For any therapist, `therapistId` is undefined and so is the `doctorId` of the first entry,
    // which gives index 0. A therapist who isn't listed gives -1.
    const current = therapists.findIndex(({ doctorId }) => doctorId === therapistId);
    // Both option lists are built from `therapists` in the same order, so the chosen index can be
    // used on that array directly.
    const chosen = await showOptionsBottomSheet({
      title: "选择理疗师",
      options: therapists.map(({ doctorName = "" }) => doctorName),
      optionDescs: therapists.map(({ departmentName = "" }) => departmentName),
      initialSelectIndexes: [current],
    });
    // Choosing the same therapist again ends here, so the time isn't looked up anew and no change
    // is reported.
    if (!chosen || chosen[0] === current) return;
    this.setTherapist(therapists[chosen[0]!]!);
    await this.fitTime();
  }

  /**
   * The entry for any therapist has just a name. Its id becomes the default one, and the missing
   * department fields are written as undefined, which clears those of the therapist chosen before.
   */
  private setTherapist({ doctorId = DEFAULT_DOCTOR_ID, doctorName, departmentId, departmentName }: Therapist): void {
    Object.assign(this.line, { doctorId, doctorName, departmentId, departmentName });
  }

  @actionEvent(_EventSearchProduct)
  protected async _mapEventSearchProduct(): Promise<void> {
    const { doctorId, registrationProducts: defaultProducts } = this.line;
    const products = await openLate(
      () => import("../sheet/dentistry-search-project"),
      ({ DentistrySearchProject }) => DentistrySearchProject.show({ doctorId, defaultProducts, registrationType }),
    );
    // Only a sheet closed without an answer stops here. An empty list passes and removes the
    // products.
    if (!products) return;
    this.line.registrationProducts = products;
    // Applies the new duration to the present time, which is all that happens where any time can
    // be booked. In fixed mode, `fitTime` then replaces it with whole free cells, from the same
    // start if they fit.
    this.setTime(timeForProducts(this.line));
    await this.fitTime();
  }

  @actionEvent(_EventModifyRegistrationVisitSourceRemark)
  protected async _mapEventModifyRegistrationVisitSourceRemark(): Promise<void> {
    const { detail } = this.innerState;
    const remark = await openLate(
      () => import("../sheet/dentistry-remark-input-page"),
      ({ DentistryRemarkInputPage }) =>
        DentistryRemarkInputPage.show({ remark: detail.visitSourceRemark, registrationType }),
    );
    // A missing remark counts as an empty one, so confirming an empty field isn't a change,
    // whereas emptying an existing remark is.
    if (remark === undefined || remark === (detail.visitSourceRemark ?? "")) return;
    detail.visitSourceRemark = remark;
    this.changed();
  }

  // ------------------------------------------------------------ when

  /** Whether a new appointment is for a day that has passed since the page was opened. */
  private get isForYesterday(): boolean {
    const { isCreate } = this.innerState;
    const { reserveDate } = this.line;
    // Counts calendar days, not spans of 24 hours: from 23:50 to 00:10 of the next day the
    // difference is -1, although only 20 minutes have passed.
    return isCreate && !!reserveDate && differenceInCalendarDays(reserveDate, new Date()) < 0;
  }

  /**
   * Uses `lookForTime` and `update` rather than `fitTime`, so that a move which the user didn't
   * make isn't passed to `changed`.
   */
  @actionEvent(_EventMoveToToday)
  protected async _mapEventMoveToToday(): Promise<void> {
    this.line.reserveDate = new Date();
    await this.lookForTime();
    this.update();
  }

  @actionEvent(_EventModifyDate)
  protected async _mapEventModifyDate(): Promise<void> {
    const day = await openLate(
      () => import("../sheet/reserve-date"),
      ({ chooseReserveDate }) => chooseReserveDate({ line: this.line, revisitStatus: undefined, registrationType }),
    );
    if (!day) return;
    this.line.reserveDate = day;
    await this.fitTime();
  }

  @actionEvent(_EventModifyTime)
  protected async _mapEventModifyTime(): Promise<void> {
    // Both ways answer with a `date` range and a `timeOfDay`, or with nothing if the user gave up
    // or there was nothing to choose from.
    const chosen = await (this.innerState.isFixedMode ? this.chooseCells() : this.chooseAnyTime());
    if (!chosen) return;
    // The dialogs answer with `Date` objects, but the line keeps its times as "HH:mm" texts.
    const clock = (time: Date | undefined) => TimeUtils.formatDate(time, "HH:mm");
    this.setTime(new Range(clock(chosen.date.start), clock(chosen.date.end)), chosen.timeOfDay);
    this.changed();
  }

  private async chooseAnyTime() {
    const options = await this.lookUp("正在查询", () => timeRangeOptions(this.line, registrationType));
    const date =
      options &&
      (await openLate(
        () => import("../sheet/registration-time-range-dialog"),
        ({ RegistrationTimeRangeDialog }) => RegistrationTimeRangeDialog.choose(options),
      ));
    return date && { date, timeOfDay: undefined };
  }

  private async chooseCells() {
    const free = await this.lookUp("正在查询号源", () => this.freeCells());
    if (!free) return undefined;
    // This concerns a day without any cells. If there are cells but all are booked, the dialog
    // still opens. The `void` makes the result undefined, so the caller changes nothing.
    if (free.cells.length === 0) return void Toast.show("理疗师当天没有排班", { warning: true });
    return openLate(
      () => import("@/base-ui/widgets/time/therapy-time-picker-dialog"),
      ({ TherapyTimePickerDialog }) =>
        TherapyTimePickerDialog.show({ timeRangeList: free.cells, serviceTime: this.minutesIn(free) }),
    );
  }

  /**
   * Call it after the therapist, the day or the duration has changed. Where any time can be booked, the chosen one is
   * kept.
   */
  private async fitTime(): Promise<void> {
    // The lookup has to finish first, so that `changed` is called with the new time already in the
    // line.
    await this.lookForTime();
    this.changed();
  }

  private async lookForTime(): Promise<void> {
    // If the lookup brings no result, `takeFreeTime` gets undefined and clears the time. The old
    // one hasn't been checked against the new therapist or day.
    if (this.innerState.isFixedMode) this.takeFreeTime(await this.step("正在查询号源", () => this.freeCells()));
  }

  /** Keeps the chosen time if it is free, or else takes the first free one. */
  private takeFreeTime(free: FreeCells | undefined): void {
    // The booked time spans whole cells: 45 minutes from 09:00 in half-hour cells take two of them
    // and give 09:00 to 10:00. If nothing fits, the list is empty and the time is cleared.
    const taken = free?.takenAtOrFirst(bookedTime(this.line)?.start, this.minutesIn(free)) ?? [];
    const [first] = taken;
    this.setTime(first && new Range(first.reserveStart, taken.at(-1)!.reserveEnd), first?.timeOfDay);
  }

  /** A therapist's time is never a whole part of the day, which is only known where his places are fixed. */
  private setTime(reserveTime: Range<string> | undefined, timeOfDay = this.line.timeOfDay): void {
    // Passing undefined as `timeOfDay` triggers the parameter's default, so a time from
    // `chooseAnyTime` keeps the part of the day that the line already has.
    const rules = { isReserved: true, isUpgraded: true, isFlexibleMode: true, isSignInGetOrderNo: false };
    Object.assign(this.line, visitTime({ timeOfDay, reserveTime }, rules));
  }

  /**
   * Needs the looked-up day, whose shortest bookable length goes into the calculation. `FreeCells`
   * sets that to 30 minutes if the day gives none.
   */
  private minutesIn({ shortest }: FreeCells): number {
    return serviceMinutes(this.line.registrationProducts, shortest);
  }

  private async freeCells(): Promise<FreeCells> {
    const { therapistId = DEFAULT_DOCTOR_ID } = this.innerState;
    // The request starts here but is awaited below, where its failure is ignored only if no
    // therapist is named. The day then has no cells, so no time can be taken.
    const cells = TherapyAppointmentAgent.getDesignatedTherapyDoctorShiftsList(therapistId, this.line.reserveDate);
    // not every service knows when anybody is free; then a therapist has to be named
    const day =
      (await (this.innerState.therapistId ? cells : cells.catchIgnore())) ?? new TherapyDoctorShiftsWithTime();
    // Wraps the stored version, not the edited one, because the stored booking is what occupies
    // the cells. With 10:00 to 11:00 stored, both halves count as free, so the therapy can move to
    // 10:30. A withdrawn booking no longer holds its cells, and somebody else may have them, so it
    // is left out.
    const stored = this.opened && Object.assign(new State(), { detail: this.opened.detail });
    return new FreeCells(withoutBooking(day, stored?.isWithdrawn ? undefined : stored?.line));
  }
}
