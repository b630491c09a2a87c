import type { Range } from "@/base-ui/utils/collections";
import { TimeUtils } from "@/common-base-module/time-utils";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import type { DentistryRemarkInfo } from "../data/dentistry-agent";
import type { RegistrationQuery } from "../data/registration-agent";
import { registrationChanges } from "../data/registration-changes";
import { GetRegistrationListRsp } from "../data/registration-replies";
import { TherapyStatus } from "./therapy-codes";
import {
  GetTherapyDoctorShiftsListRsp,
  GetTherapyStatRsp,
  TherapyAppointmentSheet,
  type TherapyDetailReq,
  TherapyDoctorShiftsWithTime,
} from "./therapy-records";

/** Therapists' days, and the appointments on them. `DentistryAgent` signs in and withdraws them like registrations. */
export class TherapyAppointmentAgent {
  static readonly changeObserver = registrationChanges;

  /** The days of a week, each therapist's as one of its own. */
  static getTherapyDoctorShiftsList(departmentId = "", start = new Date()): Promise<TherapyDoctorShiftsWithTime[]> {
    return getDays("nurse/therapy-schedules/doctors-week", { departmentId, start: TimeUtils.formatDate(start) });
  }

  static getTherapyDoctorShiftsListForApp(
    doctorId: string,
    { start, end }: Range<Date>,
  ): Promise<TherapyDoctorShiftsWithTime[]> {
    const days = { start: TimeUtils.formatDate(start), end: TimeUtils.formatDate(end) };
    return getDays(`nurse/therapy-schedules/${doctorId}/shifts/for-app`, days);
  }

  static getDesignatedTherapyDoctorShiftsList(
    doctorId: string,
    workingDate = new Date(),
  ): Promise<TherapyDoctorShiftsWithTime> {
    const queryParameters = { doctorId, workingDate: TimeUtils.formatDate(workingDate) };
    const options = { queryParameters, clazz: TherapyDoctorShiftsWithTime };
    return KIVApiNetwork.get(`nurse/therapy-schedules/${doctorId}/shift-cells`, options);
  }

  /** The appointments of one day. */
  static getTherapyPatientList({
    date,
    end: _,
    displayStatus,
    ...filter
  }: Omit<RegistrationQuery, "displayStatus"> & {
    displayStatus?: TherapyStatus | undefined;
  }): Promise<GetRegistrationListRsp> {
    const queryParameters = {
      ...{ offset: 0, limit: 20, date: TimeUtils.formatDate(date) },
      displayStatus: displayStatus === TherapyStatus.all ? undefined : displayStatus,
      ...filter,
    };
    const options = { queryParameters, clearUndefined: true, clazz: GetRegistrationListRsp };
    return KIVApiNetwork.get("nurse/therapy-registrations", options);
  }

  /** All therapists of a day, with how many patients each has. */
  static getTherapyDoctorList(date = new Date()): Promise<GetTherapyStatRsp> {
    const queryParameters = { date: TimeUtils.formatDate(date), limit: 99999, offset: 0 };
    return KIVApiNetwork.get("nurse/therapy-doctors/registration-stat", { queryParameters, clazz: GetTherapyStatRsp });
  }

  static async getTherapyRegistrationRemarkList(): Promise<DentistryRemarkInfo[]> {
    return (
      (await KIVApiNetwork.get<{ rows?: DentistryRemarkInfo[] } | undefined>("nurse/remark-templates"))?.rows ?? []
    );
  }

  static getTherapyDetail(id: string): Promise<TherapyAppointmentSheet> {
    return KIVApiNetwork.get(`nurse/therapy-registrations/${id}`, { clazz: TherapyAppointmentSheet });
  }

  static async createTherapySheet({ reserveDate, ...params }: TherapyDetailReq): Promise<TherapyAppointmentSheet> {
    const body = { ...params, reserveDate: TimeUtils.formatDate(reserveDate) };
    const options = { body, clazz: TherapyAppointmentSheet };
    const saved = await KIVApiNetwork.post<TherapyAppointmentSheet>("nurse/therapy-registrations", options);
    registrationChanges.next(undefined);
    return saved;
  }
}

async function getDays(path: string, queryParameters: object): Promise<TherapyDoctorShiftsWithTime[]> {
  const options = { queryParameters: { ...queryParameters }, clazz: GetTherapyDoctorShiftsListRsp };
  return (await KIVApiNetwork.get<GetTherapyDoctorShiftsListRsp | undefined>(path, options))?.rows ?? [];
}
