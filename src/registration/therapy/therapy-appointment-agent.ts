/*
 * Wraps the requests for therapists' schedules and therapy appointments, turning dates into day
 * texts and replies into records. Schedule lists go through `getDays` and new bookings through
 * `book`, which also tells subscribers about the change. The appointment lists are delegated to
 * `RegistrationAgent`, because therapies are listed there along with their filters.
 */
import type { Range } from "@/base-ui/utils/collections";
import type { RecordClass } from "@/common-base-module/json-mapper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import type { DentistryRemarkInfo } from "../data/dentistry-agent";
import { RegistrationAgent, type TherapyQuery } from "../data/registration-agent";
import { registrationChanges } from "../data/registration-changes";
import { RegistrationDetail } from "../data/registration-records";
import type { GetRegistrationListRsp } from "../data/registration-replies";
import { TherapyStatus } from "../data/therapy-codes";
import {
  GetTherapyDoctorShiftsListRsp,
  GetTherapyStatRsp,
  TherapyAppointmentSheet,
  type TherapyDetailReq,
  TherapyDoctorShiftsWithTime,
} from "./therapy-records";

/**
 * Requests about therapists' schedules and appointments. Signing in and cancelling are in `DentistryAgent`, as for
 * registrations.
 */
export class TherapyAppointmentAgent {
  /**
   * The same subject that `book` fires, so subscribers hear of bookings made here without a
   * separate stream for therapies.
   */
  static readonly changeObserver = registrationChanges;

  /** The working days of one week, one record for each therapist and day. */
  static getTherapyDoctorShiftsList(departmentId = "", start = new Date()): Promise<TherapyDoctorShiftsWithTime[]> {
    return getDays("nurse/therapy-schedules/doctors-week", { departmentId, start: TimeUtils.formatDate(start) });
  }

  static getTherapyDoctorShiftsListForApp(
    doctorId: string,
    { start, end }: Range<Date>,
  ): Promise<TherapyDoctorShiftsWithTime[]> {
    // Only the days are sent; the time of day in the two dates has no effect.
    const days = { start: TimeUtils.formatDate(start), end: TimeUtils.formatDate(end) };
    return getDays(`nurse/therapy-schedules/${doctorId}/shifts/for-app`, days);
  }

  static getDesignatedTherapyDoctorShiftsList(
    doctorId: string,
    workingDate = new Date(),
  ): Promise<TherapyDoctorShiftsWithTime> {
    // An omitted day means today, through the parameter's default. The default covers undefined
    // only, not null.
    const queryParameters = { doctorId, workingDate: TimeUtils.formatDate(workingDate) };
    const options = { queryParameters, clazz: TherapyDoctorShiftsWithTime };
    return KIVApiNetwork.get(`nurse/therapy-schedules/${doctorId}/shift-cells`, options);
  }

  /** The appointments of one day; without a `date` those of all days. */
  static getTherapyPatientList({
    date = null,
    displayStatus,
    ...filter
  }: TherapyQuery): Promise<GetRegistrationListRsp> {
    // An omitted `date` is sent as null, which asks for all days. `offset` stands before the
    // filter, so a caller can replace it, whereas `displayStatus` stands last. The value for all
    // states is dropped, because it means that no state is filtered.
    return RegistrationAgent.getTherapyRegistrationList({
      offset: 0,
      date,
      ...filter,
      displayStatus: displayStatus === TherapyStatus.all ? undefined : displayStatus,
    });
  }

  /** The appointments of a day, as rows. */
  static async getAppointmentDoctorShifts(query?: TherapyQuery): Promise<NonNullable<GetRegistrationListRsp["rows"]>> {
    // Unlike `getTherapyPatientList`, it passes the query on as it is, so one without a date lists
    // today's appointments. A missing reply gives an empty list.
    return (await RegistrationAgent.getTherapyRegistrationList(query))?.rows ?? [];
  }

  /** All therapists of a day, with how many patients each has. */
  static getTherapyDoctorList(date = new Date()): Promise<GetTherapyStatRsp> {
    // The high limit asks for all therapists in a single page, so callers needn't fetch further
    // ones.
    const queryParameters = { date: TimeUtils.formatDate(date), limit: 99999, offset: 0 };
    return KIVApiNetwork.get("nurse/therapy-doctors/registration-stat", { queryParameters, clazz: GetTherapyStatRsp });
  }

  static async getTherapyRegistrationRemarkList(): Promise<DentistryRemarkInfo[]> {
    // No record class is given here, and a missing reply or missing rows become an empty list.
    return (
      (await KIVApiNetwork.get<{ rows?: DentistryRemarkInfo[] } | undefined>("nurse/remark-templates"))?.rows ?? []
    );
  }

  static getTherapyDetail(id: string): Promise<TherapyAppointmentSheet> {
    return KIVApiNetwork.get(`nurse/therapy-registrations/${id}`, { clazz: TherapyAppointmentSheet });
  }

  static createTherapySheet({ reserveDate, ...params }: TherapyDetailReq): Promise<TherapyAppointmentSheet> {
    // The appointment's fields form the body directly, and the caller has to choose the day.
    return book({ ...params, reserveDate: TimeUtils.formatDate(reserveDate) }, TherapyAppointmentSheet);
  }

  /** Books an appointment, by default for today. Answers with it as a registration. */
  static getFinishTherapyAppointmentSheet({
    reserveDate = new Date(),
    ...params
  }: Omit<TherapyDetailReq, "reserveDate"> & { reserveDate?: Date | undefined }): Promise<RegistrationDetail> {
    // Goes to the same address as `createTherapySheet`, but nests the fields under
    // `therapyRegistration` and reads the reply as a registration.
    const therapyRegistration = { ...params, reserveDate: TimeUtils.formatDate(reserveDate) };
    return book({ therapyRegistration }, RegistrationDetail);
  }
}

async function book<Saved extends object>(body: object, clazz: RecordClass<Saved>): Promise<Saved> {
  const saved = await KIVApiNetwork.post<Saved>("nurse/therapy-registrations", { body, clazz });
  // Reached only after the request has succeeded, so a refused booking notifies nobody, and
  // subscribers that reload find the new appointment already stored.
  registrationChanges.next(undefined);
  return saved;
}

async function getDays(path: string, queryParameters: object): Promise<TherapyDoctorShiftsWithTime[]> {
  const options = { queryParameters: { ...queryParameters }, clazz: GetTherapyDoctorShiftsListRsp };
  // Callers can rely on an array, even if the reply or its rows are missing. A failed request
  // still rejects.
  return (await KIVApiNetwork.get<GetTherapyDoctorShiftsListRsp | undefined>(path, options))?.rows ?? [];
}
