/*
 * Loads one therapist's appointments for one day and turns both kinds of registration into the
 * same rows. The bloc keeps the chosen day and therapist in its state; its event handlers change
 * one of them and then restart the list, whose loader reads both from there. So a choice must be
 * stored before the restart. The loader also fetches the therapists when needed, updates the
 * counts for the named days and fills in patients' names.
 */
import { addDays, differenceInCalendarDays } from "date-fns";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { type ListPage, PagedList } from "@/bloc/paged-list";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { CrmAgent } from "@/patients/data/crm-agent";
import { loadBookingRules } from "@/registration/data/booking-rules";
import { type Doctor, RegistrationDataProvider } from "@/registration/data/doctor-list";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import { RegistrationType } from "@/registration/data/registration-codes";
import { userCenter } from "@/user-center/user-center";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";
import { normalRow, type TherapyRow, upgradedRow } from "./therapy-rows";

/** The therapists who can be booked, without repetition. */
export async function getTherapists(): Promise<Doctor[]> {
  const registrationType = RegistrationType.therapyAppointment;
  const departments = await RegistrationDataProvider.getDoctorList({ registrationType });
  const doctors = departments.flatMap((department) => department.doctors ?? []);
  // Entries without an id are dropped. For a repeated id the map keeps the first position but the
  // last record: A1, B, A2 with A1 and A2 sharing an id gives A2, B.
  return [...new Map(doctors.filter(({ doctorId }) => doctorId).map((one) => [one.doctorId, one])).values()];
}

/** The therapist who is shown first: the current employee if he is one, or else the first of the list. */
export const ownOrFirst = (therapists: readonly Doctor[]): Doctor | undefined =>
  therapists.find(({ doctorId }) => doctorId === userCenter.employee?.id) ?? therapists[0];

/** Loads a therapist's appointments. The request depends on the clinic's kind of registration. */
export async function getTherapyDay({ doctorId = "" }: Doctor, date: Date) {
  if (await userCenter.askRegUpgrade()) {
    // Both requests run side by side. Without the rules the appointments still appear, with the
    // number preferred to the time; a failure of the appointments themselves goes to the caller.
    const [{ rows = [], ...counts }, rules] = await Promise.all([
      PatientOrderDataAgent.getTherapyRegistrations(doctorId, date),
      loadBookingRules(RegistrationType.therapyAppointment).catchIgnore(),
    ]);
    // The arrow function is needed: given directly to map, upgradedRow would get the row's index
    // as its rules.
    return { ...counts, rows: rows.map((row) => upgradedRow(row, rules)) };
  }
  const { rows = [], ...counts } = await PatientOrderDataAgent.getNormalTherapyRegistrations(doctorId, date);
  return { ...counts, rows: rows.map(normalRow) };
}

/** Adds patients' names from their files where appointments only have the id. */
export const withPatients = (rows: readonly TherapyRow[]): Promise<TherapyRow[]> =>
  Promise.all(
    rows.map(async (row) => {
      const { id, name } = row.patient ?? {};
      // One request for each row that has an id but no name. If it fails, the row stays as it was,
      // so one missing file doesn't spoil the day.
      const file = id && !name ? await CrmAgent.getPatientById(id).catchIgnore() : undefined;
      return file ? { ...row, patient: file } : row;
    }),
  );

/** today and what follows */
export const namedDays = ["今天", "明天", "后天"];

export class State {
  /** The chosen day. One that has a name is counted from today, because the page may stay open overnight. */
  day: Date | number = 0;
  doctors: Doctor[] = [];
  doctor: Doctor | undefined;
  /** the number of appointments on each of the named days */
  counts: (number | undefined)[] = [];

  constructor(readonly list: PagedList<TherapyRow>) {}

  /**
   * The copy shares the list. The date isn't copied, as it is a getter on the prototype and is
   * worked out anew from the day.
   */
  clone(): State {
    return Object.assign(new State(this.list), this);
  }

  get date(): Date {
    return typeof this.day === "number" ? addDays(new Date(), this.day) : this.day;
  }
}

class _EventInit extends BlocEvent {}
class _EventUpdateSearchDate extends BlocEvent {
  constructor(readonly newDate: Date) {
    super();
  }
}
class _EventSwitchDoctor extends BlocEvent {
  constructor(readonly doctor: Doctor) {
    super();
  }
}

/** Loads a therapist's appointments of one day. */
export class TherapyRegistrationPageBloc extends WorkingStateBloc<State> {
  /**
   * The callbacks are arrow functions because innerState doesn't exist yet while the list is
   * built; they read it when they are called.
   */
  protected readonly innerState = new State(
    new PagedList(
      () => this.query(),
      () => this.update(),
    ),
  );

  constructor() {
    super();
    void this.dispatch(new _EventInit());
  }

  requestUpdateSearchDate(newDate: Date): Promise<void> {
    return this.dispatch(new _EventUpdateSearchDate(newDate));
  }
  requestSwitchDoctor(doctor: Doctor): Promise<void> {
    return this.dispatch(new _EventSwitchDoctor(doctor));
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { list } = this.innerState;
    // Following starts before the first load, so changes during that load aren't missed. The
    // subscription ends with the bloc.
    list.follow(RegistrationAgent.changeObserver).addToDisposableBag(this);
    await list.reload();
  }

  @actionEvent(_EventUpdateSearchDate)
  protected async _mapEventUpdateSearchDate({ newDate }: _EventUpdateSearchDate): Promise<void> {
    // Counts calendar days, not spans of 24 hours: at 23:00, 01:00 of the next day is already 1.
    // Differences 0 to 2 are stored as numbers; 3 or -1 keeps the date itself.
    const days = differenceInCalendarDays(newDate, new Date());
    this.innerState.day = days >= 0 && days < namedDays.length ? days : newDate;
    await this.innerState.list.restart();
  }

  @actionEvent(_EventSwitchDoctor)
  protected async _mapEventSwitchDoctor({ doctor }: _EventSwitchDoctor): Promise<void> {
    this.innerState.doctor = doctor;
    await this.innerState.list.restart();
  }

  /** Loads the whole day at once. */
  private async query(): Promise<ListPage<TherapyRow>> {
    const { innerState } = this;
    // The therapists are kept after the first load. An empty answer is asked for again with the
    // next query.
    if (innerState.doctors.length === 0) innerState.doctors = await getTherapists();
    innerState.doctor ??= ownOrFirst(innerState.doctors);
    const { doctor, date } = innerState;
    if (!doctor) return { rows: [], totalCount: 0 };
    const day = await getTherapyDay(doctor, date);
    const { todayTotalCount, tomorrowTotalCount, dayAfterTomorrowTotalCount, rows } = day;
    // The therapist may have been switched during the request. Then the counts belong to the
    // former one and mustn't replace those of the new one.
    if (doctor === innerState.doctor)
      innerState.counts = [todayTotalCount, tomorrowTotalCount, dayAfterTomorrowTotalCount];
    // The total equals the rows returned, so no further page is due.
    return { rows: await withPatients(rows), totalCount: rows.length };
  }
}
