/*
 * Lets the user edit who comes, to which doctor, when, for what and from which source. A request
 * method dispatches an event; its handler asks through a sheet, dialog or page where a choice is
 * needed, writes to line or detail, and reports an edit with changed(). The choices depend on one
 * another: a new department may change the doctor, and a new doctor resets category, time and
 * terms. In flexible mode the time is a freely chosen range; otherwise it is a numbered place,
 * with chosenPart holding the part of the day that was picked.
 */
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { openLate } from "@/base-ui/toast/load-to-open";
import { Toast } from "@/base-ui/toast/toast";
import { Range } from "@/base-ui/utils/collections";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { actionEvent } from "@/bloc/bloc";
import { changeSheetPatient } from "@/charge/data/sheet-patient";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { MedicalRecord } from "@/data/medical-record/medical-record";
import type { Patient } from "@/data/patient/patient";
import type { AvailableOrderNo } from "../data/order-numbers";
import { RegistrationAgent } from "../data/registration-agent";
import {
  DEFAULT_DOCTOR_ID,
  NO_DOCTOR_NAME,
  type RegistrationCategory,
  RegistrationRevisitStatus,
  RegistrationType,
  registrationCategoryName,
} from "../data/registration-codes";
import { RegistrationFormItem } from "../data/registration-records";
import type { GetDoctorOrderNoRsp } from "../data/registration-replies";
import { pricesOf } from "../data/sheet-fee";
import { bookedTime } from "../data/time-texts";
import { partsToChoose } from "../data/visit-time";
import { RegistrationSheetBloc } from "./registration-sheet-bloc";
import { timeForProducts, timeRangeOptions } from "./service-time";
import * as events from "./sheet-events";

const registrationType = RegistrationType.outpatientRegistration;

/** The part of the registration for the patient, the doctor, the time and the treatments. */
export abstract class RegistrationLineBloc extends RegistrationSheetBloc {
  /** Changes the patient. An existing registration keeps the patient, and only the details change. */
  requestModifyRegistrationPatient(patient: Patient): void {
    void this.dispatch(new events._EventModifyRegistrationPatient(patient));
  }
  requestModifyRegistrationType(isReserved: boolean): void {
    void this.dispatch(new events._EventModifyRegistrationType(isReserved));
  }
  requestModifyRegistrationDepartment(): void {
    void this.dispatch(new events._EventModifyRegistrationDepartment());
  }
  requestModifyRegistrationDoctor(): void {
    void this.dispatch(new events._EventModifyRegistrationDoctor());
  }
  requestModifyRegistrationCategory(): void {
    void this.dispatch(new events._EventModifyRegistrationCategory());
  }
  requestModifyRevisitStatus(): void {
    void this.dispatch(new events._EventModifyRevisitStatus());
  }
  requestChooseShift(): void {
    void this.dispatch(new events._EventChooseShift());
  }
  requestModifyReserveDate(): void {
    void this.dispatch(new events._EventModifyReserveDate());
  }
  requestModifyReserveTime(): void {
    void this.dispatch(new events._EventModifyReserveTime());
  }
  requestModifyTimeOfDay(): void {
    void this.dispatch(new events._EventModifyTimeOfDay());
  }
  requestSearchProduct(): void {
    void this.dispatch(new events._EventSearchProduct());
  }
  requestModifyRegistrationVisitSource(): void {
    void this.dispatch(new events._EventModifyRegistrationVisitSource());
  }
  requestModifyRegistrationVisitSourceRemark(): void {
    void this.dispatch(new events._EventModifyRegistrationVisitSourceRemark());
  }
  requestModifyMedicalRecordCard(medicalRecord: MedicalRecord): void {
    void this.dispatch(new events._EventModifyMedicalRecordCard(medicalRecord));
  }

  // ------------------------------------------------------------ who

  @actionEvent(events._EventModifyRegistrationPatient)
  protected async _mapEventModifyRegistrationPatient(event: events._EventModifyRegistrationPatient): Promise<void> {
    const { detail, isCreate } = this.innerState;
    const { patient } = event;
    // Needs an id: two patients without one would both give undefined and pass for the same
    // person.
    const isSame = !!patient.id && patient.id === detail.patient?.id;
    // For an existing registration this lets through new details of the same patient and drops a
    // choice of someone else.
    if (!isSame && !isCreate) return;
    detail.patient = patient;
    if (detail.chargeSheet && !isSame) changeSheetPatient(detail.chargeSheet, patient);
    if (!isSame) {
      this.refreshTerms();
      void this.countVisits();
    }
    // the file is already stored, so there is nothing to save
    if (isSame) this.update();
    else this.changed();
  }

  @actionEvent(events._EventModifyRegistrationType)
  protected async _mapEventModifyRegistrationType({ isReserved }: events._EventModifyRegistrationType): Promise<void> {
    // The line holds isReserved as a number, so it is turned into a boolean first: 0 against false
    // counts as the same choice and keeps the time.
    if (isReserved === !!this.line.isReserved) return;
    // Date and chosen part belong to the former kind of visit. Both are cleared before the time is
    // reset, so the reset can't start from them.
    Object.assign(this.line, { isReserved: isReserved ? 1 : 0, reserveDate: undefined });
    this.chosenPart = undefined;
    this.resetRegistrationTime();
    this.takeRegularFee();
    this.changed();
  }

  @actionEvent(events._EventModifyRegistrationDepartment)
  protected async _mapEventModifyRegistrationDepartment(): Promise<void> {
    const { departments } = this.innerState;
    const chosen = await showOptionsBottomSheet({
      title: "选择科室",
      options: departments.map(({ departmentName = "" }) => departmentName),
      initialSelectIndexes: [departments.findIndex(({ departmentId }) => departmentId === this.line.departmentId)],
    });
    const department = chosen && departments[chosen[0]!];
    if (!department || department.departmentId === this.line.departmentId) return;
    const { departmentId, departmentName } = department;
    Object.assign(this.line, { departmentId, departmentName });
    this.followDepartment();
  }

  /** Keeps the doctor after a change of department if he works there too. */
  private followDepartment(): void {
    // currentDepartmentDoctors must already speak of the new department, so callers change the
    // line first.
    const isThere = this.innerState.currentDepartmentDoctors.some(({ doctorId }) => doctorId === this.line.doctorId);
    // Passing undefined makes setDoctor use its default, DEFAULT_DOCTOR_ID, and the name is then
    // ignored. Even a doctor who stays goes through setDoctor, so time and category are reset for
    // the new department.
    this.setDoctor(isThere ? this.line.doctorId : undefined, this.line.doctorName);
  }

  @actionEvent(events._EventModifyRegistrationDoctor)
  protected async _mapEventModifyRegistrationDoctor(): Promise<void> {
    // Doctors are listed by department, so that is asked for first, by a direct call that can be
    // awaited. If it is dismissed the line still has none, and the handler ends.
    if (!this.line.departmentId) await this._mapEventModifyRegistrationDepartment();
    if (!this.line.departmentId) return;
    const { currentDepartmentDoctors: doctors } = this.innerState;
    const current = this.line.doctorId ?? DEFAULT_DOCTOR_ID;
    const chosen = await showOptionsBottomSheet({
      title: "选择医生",
      options: doctors.map(({ doctorName = "" }) => doctorName),
      optionDescs: doctors.map(({ fee, isScheduled, doctorId }) => {
        // the fee of the entry for any doctor is only known once it is chosen
        const isAnybody = doctorId === DEFAULT_DOCTOR_ID && current !== DEFAULT_DOCTOR_ID;
        // Being off duty today matters to a walk-in; for an appointment the note is left out,
        // since another day can be chosen.
        const isOff = !isScheduled && doctorId !== DEFAULT_DOCTOR_ID && !this.line.isReserved;
        // A part that doesn't apply is false and gets filtered out, so a doctor without a known
        // fee who is off today shows just 今日未排班, without a comma.
        const texts = [fee !== undefined && !isAnybody && `挂号费${KIVUtils.formatAmount(fee)}`, isOff && "今日未排班"];
        return texts.filter(Boolean).join("，");
      }),
      initialSelectIndexes: [doctors.findIndex(({ doctorId }) => doctorId === current)],
      emptyText: "今日没有出诊的医生",
    });
    const doctor = chosen && doctors[chosen[0]!];
    if (doctor && doctor.doctorId !== current) this.setDoctor(doctor.doctorId, doctor.doctorName);
  }

  /** Sets the doctor. Time and fee depend on him, so they are reset. */
  private setDoctor(doctorId = DEFAULT_DOCTOR_ID, doctorName: string | undefined): void {
    const isNobody = doctorId === DEFAULT_DOCTOR_ID;
    // A warning, not a refusal: the doctor still changes. The category handler, in contrast, stops
    // when the fee is paid.
    if (this.innerState.isPaid) void Toast.show("挂号费已收，不随医生调整", { warning: true });
    // The category goes back to 0, because the former doctor's categories needn't exist for this
    // one.
    Object.assign(this.line, { doctorId, doctorName: isNobody ? NO_DOCTOR_NAME : doctorName, registrationCategory: 0 });
    // Runs once the new doctor is in the line, since time and terms are worked out for him.
    this.resetRegistrationTime();
    this.refreshTerms();
    this.changed();
  }

  @actionEvent(events._EventModifyRegistrationCategory)
  protected async _mapEventModifyRegistrationCategory(): Promise<void> {
    if (this.innerState.isPaid) return void Toast.show("挂号费已收，退费后才能更换号种", { warning: true });
    const { doctorRegistrationCategoriesList: rules, currentSelectedDoctor: doctor } = this.innerState;
    const priceOf = (category: RegistrationCategory | undefined) => doctor && pricesOf(doctor, category)?.regUnitPrice;
    const prices = rules.map(({ registrationCategory }) => priceOf(registrationCategory));
    const chosen = await showOptionsBottomSheet({
      title: "选择号种",
      options: rules.map(({ registrationCategory }) => registrationCategoryName(registrationCategory)),
      optionDescs: prices.map((price) => (price === undefined ? "" : `挂号费${KIVUtils.formatAmount(price)}`)),
      initialSelectIndexes: [
        rules.findIndex(({ registrationCategory }) => registrationCategory === this.line.registrationCategory),
      ],
    });
    const rule = chosen && rules[chosen[0]!];
    if (!rule) return;
    // A rule without a category counts as 0. There is no comparison with the current category, so
    // choosing it again also runs takeRegularFee.
    this.line.registrationCategory = rule.registrationCategory ?? 0;
    this.takeRegularFee();
    this.changed();
  }

  @actionEvent(events._EventModifyRevisitStatus)
  protected async _mapEventModifyRevisitStatus(): Promise<void> {
    const { detail, disabledEditRevisitStatus } = this.innerState;
    if (disabledEditRevisitStatus) return;
    // Must stay in the order of the two option texts, because the chosen index is looked up here.
    const visits = [RegistrationRevisitStatus.first, RegistrationRevisitStatus.again];
    const chosen = await showOptionsBottomSheet({
      title: "选择初诊/复诊",
      options: ["初诊", "复诊"],
      initialSelectIndexes: [visits.indexOf(detail.revisitStatus!)],
    });
    const visit = chosen && visits[chosen[0]!];
    if (!visit || visit === detail.revisitStatus) return;
    detail.revisitStatus = visit;
    this.takeRegularFee();
    this.changed();
  }

  // ------------------------------------------------------------ when

  @actionEvent(events._EventChooseShift)
  protected async _mapEventChooseShift(): Promise<void> {
    // Kept because the page gets the line itself and may change its department, even if it is left
    // without a choice. Then the doctor has to be checked against the new department.
    const { departmentId: before } = this.line;
    const chosen = await openLate(
      () => import("../doctor-shifts/registration-appointment-doctor-list-page"),
      ({ RegistrationAppointmentDoctorListPage }) => RegistrationAppointmentDoctorListPage.show(this.line),
    );
    if (!chosen) {
      if (this.line.departmentId !== before) this.followDepartment();
      return;
    }
    const { doctorId, doctorName, departmentId, departmentName, workingDate: reserveDate } = chosen.doctor;
    const doctor = { doctorId, doctorName, departmentId, departmentName };
    // The choice brings doctor, department and day together, so setDoctor isn't used. Its reset of
    // the time isn't needed either, as takePlace sets the time next.
    Object.assign(this.line, { ...doctor, reserveDate, registrationCategory: 0 });
    this.takePlace(chosen.result);
    this.refreshTerms();
    this.changed();
  }

  @actionEvent(events._EventModifyReserveDate)
  protected async _mapEventModifyReserveDate(): Promise<void> {
    const { line, innerState } = this;
    const date = await openLate(
      () => import("./reserve-date"),
      ({ chooseReserveDate }) => chooseReserveDate({ line, revisitStatus: innerState.detail.revisitStatus }),
    );
    if (!date) return;
    // Without a booked time there is no place to keep, so choosing the same day again isn't
    // skipped and the time is worked out once more.
    const reserveTime = bookedTime(line) as Range<string> | undefined;
    // the same day was chosen again, so the place is kept
    if (reserveTime && TimeUtils.formatDate(date) === TimeUtils.formatDate(line.reserveDate)) return;
    line.reserveDate = date;
    // where any time can be booked, the time is kept on another day
    if (innerState.isFlexibleMode) this.setTime({ timeOfDay: line.timeOfDay, reserveTime });
    else this.resetRegistrationTime();
    if (innerState.isShortRevisitsDifferent) this.takeRegularFee();
    this.changed();
  }

  @actionEvent(events._EventModifyReserveTime)
  protected async _mapEventModifyReserveTime(): Promise<void> {
    // Three ways to a time: a free range in flexible mode, the part of the day where the lookup
    // gives an empty list, and the dialog with its intervals otherwise.
    if (this.innerState.isFlexibleMode) return this.chooseTimeRange();
    const { line } = this;
    const intervals = await this.lookUp("正在查询号源", () => this.scheduleIntervals());
    // Stops if the lookup brought no answer, which differs from an empty list: that one leads on
    // to the part of the day.
    if (!intervals) return;
    if (intervals.length === 0) return this._mapEventModifyTimeOfDay();
    const { isSignInGetOrderNo, isAccuratePart, ownOrderNo } = this.innerState;
    const place = await openLate(
      () => import("./register-time-dialog"),
      ({ RegisterTimeDialog }) =>
        RegisterTimeDialog.show({
          title: line.doctorName ?? "",
          date: line.reserveDate ?? new Date(),
          intervals,
          orderNo: line.orderNo,
          isAccuratePart,
          isSignInGetOrderNo,
          ownOrderNo,
        }),
    );
    if (!place) return;
    this.takePlace(place);
    this.changed();
  }

  /**
   * Records a place from the time dialog or the shift page. isAdditional is written as 0
   * explicitly, so a former value can't remain.
   */
  private takePlace({ orderNo, timeOfDay, start, end }: AvailableOrderNo): void {
    this.chosenPart = timeOfDay;
    this.setTime({ timeOfDay, orderNo, isAdditional: 0, reserveTime: new Range(start, end) });
  }

  /** Asks for the part of the day. The service then suggests a place in it. */
  @actionEvent(events._EventModifyTimeOfDay)
  protected async _mapEventModifyTimeOfDay(): Promise<void> {
    // The counts and the day's intervals are extras, so a failure of either is ignored, and the
    // choice can be made without them.
    const known = await this.lookUp("正在查询", () =>
      Promise.all([this.patientsByPartOfDay().catchIgnore(), this.scheduleIntervals().catchIgnore()]),
    );
    if (!known) return;
    const [counts, day] = known;
    // With a count of 3 for 上午 the option ends in (共3号); a count of 0 or none at all adds nothing.
    const countOf = (timeOfDay: string) => (counts?.[timeOfDay] ? ` (共${counts[timeOfDay]}号)` : "");
    const parts = partsToChoose(day);
    const chosen = await showOptionsBottomSheet({
      title: "选择时段",
      options: parts.map(({ timeOfDay, range }) => `${timeOfDay} ${range.start}-${range.end}${countOf(timeOfDay)}`),
      initialSelectIndexes: [parts.findIndex(({ timeOfDay }) => timeOfDay === this.line.timeOfDay)],
    });
    if (!chosen) return;
    // chosenPart and the line's time are both set before calculateOrderNo, which is to find a
    // place in that part.
    this.chosenPart = parts[chosen[0]!]!.timeOfDay;
    this.setTime({ timeOfDay: this.chosenPart }, day);
    this.calculateOrderNo();
    this.changed();
  }

  private async patientsByPartOfDay(): Promise<GetDoctorOrderNoRsp["timeOfDayTotalCountMap"]> {
    const wish = Object.assign(new RegistrationFormItem(), this.line);
    const offer: GetDoctorOrderNoRsp = await RegistrationAgent.getDoctorOrderNo(wish);
    return offer.timeOfDayTotalCountMap;
  }

  /** Asks for a time of the day, and shows how many patients are booked at each. */
  private async chooseTimeRange(): Promise<void> {
    const options = await this.lookUp("正在查询", () => timeRangeOptions(this.line, registrationType));
    if (!options) return;
    const range = await openLate(
      () => import("./registration-time-range-dialog"),
      ({ RegistrationTimeRangeDialog }) => RegistrationTimeRangeDialog.choose(options),
    );
    // Goes through an event even if the dialog was dismissed; its handler ignores an undefined
    // range.
    await this.dispatch(new events._EventSelectTimeRange(range));
  }

  @actionEvent(events._EventSelectTimeRange)
  protected async _mapEventSelectTimeRange({ range }: events._EventSelectTimeRange): Promise<void> {
    if (!range) return;
    const clock = (time: Date | undefined) => TimeUtils.formatDate(time, "HH:mm");
    const reserveTime = new Range(clock(range.start), clock(range.end));
    this.setTime({ timeOfDay: this.line.timeOfDay, reserveTime });
    this.changed();
  }

  // ------------------------------------------------------------ for what, and how the patient came

  @actionEvent(events._EventSearchProduct)
  protected async _mapEventSearchProduct(): Promise<void> {
    const { doctorId, registrationProducts: defaultProducts } = this.line;
    const products = await openLate(
      () => import("./dentistry-search-project"),
      ({ DentistrySearchProject }) => DentistrySearchProject.show({ doctorId, defaultProducts, registrationType }),
    );
    if (!products) return;
    // Read once more, because news may have replaced the detail, and its line, while the search
    // page was open.
    const { line } = this;
    line.registrationProducts = products;
    // Comes after the products are in the line, since timeForProducts is given that line. Outside
    // flexible mode the time belongs to the place, so new products leave it alone.
    if (this.innerState.isFlexibleMode) this.setTime({ timeOfDay: line.timeOfDay, reserveTime: timeForProducts(line) });
    this.changed();
  }

  @actionEvent(events._EventModifyRegistrationVisitSource)
  protected async _mapEventModifyRegistrationVisitSource(): Promise<void> {
    const { detail } = this.innerState;
    const source = await openLate(
      () => import("./visit-source-choice"),
      ({ chooseVisitSource }) => chooseVisitSource(detail),
    );
    if (!source) return;
    Object.assign(detail, source);
    this.changed();
  }

  @actionEvent(events._EventModifyRegistrationVisitSourceRemark)
  protected async _mapEventModifyRegistrationVisitSourceRemark(): Promise<void> {
    const { detail } = this.innerState;
    const remark = await openLate(
      () => import("./dentistry-remark-input-page"),
      ({ DentistryRemarkInputPage }) =>
        DentistryRemarkInputPage.show({ remark: detail.visitSourceRemark, registrationType }),
    );
    // undefined is a dismissal, an empty text a cleared remark. Clearing 电话 is a change; leaving a
    // remark empty that was missing before isn't, because both sides are then an empty string.
    if (remark === undefined || remark === (detail.visitSourceRemark ?? "")) return;
    detail.visitSourceRemark = remark;
    this.changed();
  }

  @actionEvent(events._EventModifyMedicalRecordCard)
  protected async _mapEventModifyMedicalRecordCard(event: events._EventModifyMedicalRecordCard): Promise<void> {
    const { chiefComplaint, presentHistory, pastHistory, physicalExamination, epidemiologicalHistory } =
      event.medicalRecord;
    // These values overwrite the old ones even if undefined, so the event has to carry the full
    // pre-diagnosis, not just the edited part.
    Object.assign(this.innerState.detail, {
      chiefComplaint,
      presentHistory,
      pastHistory,
      physicalExamination,
      epidemiologicalHistory,
      preDiagnosisAttachments: event.medicalRecord.preDiagnosisAttachments,
    });
    // saveChanges reads this to decide on the extra request. A new registration doesn't depend on
    // the flag; savePictures goes by the attachments.
    this.hasChangedRecord = true;
    this.changed();
  }

  /** whether the pre-diagnosis has changed, which is saved with a request of its own */
  protected hasChangedRecord = false;
}
