import type { Range } from "@/base-ui/utils/collections";
import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import type { RegistrationRevisitStatus, RegistrationType } from "./registration-codes";
import { RegistrationDetail } from "./registration-records";

/** A page of registrations or therapy appointments, with the counts of all pages. */
export class GetRegistrationListRsp {
  offset?: number;
  limit?: number;
  totalCount?: number;
  keyword?: string;
  @JsonProperty({ type: Array, clazz: RegistrationDetail })
  rows?: RegistrationDetail[];
  diagnosedCount?: number;
  hadSignInCount?: number;
  refundedCount?: number;
  waitingDiagnoseCount?: number;
  waitingSignInCount?: number;
}

interface RegistrationCounts {
  totalCount?: number;
  reservedCount?: number;
  restCount?: number;
  waitingSignInCount?: number;
  waitingDiagnoseCount?: number;
  diagnosedCount?: number;
  expiredCount?: number;
  refundedCount?: number;
}

export interface RegistrationsDoctorListItem extends RegistrationCounts {
  id?: string;
  name?: string;
  doctorId?: string;
  doctorName?: string;
  status?: number;
}

/** The doctors of a day with their registrations, and the totals. */
export class GetRegistrationsDoctorList implements RegistrationCounts {
  rows?: RegistrationsDoctorListItem[];
  today?: string;
  todayTotalCount?: number;
  tomorrowTotalCount?: number;
  dayAfterTomorrowTotalCount?: number;
  totalCount?: number;
  reservedCount?: number;
  restCount?: number;
  waitingSignInCount?: number;
  waitingDiagnoseCount?: number;
  diagnosedCount?: number;
  expiredCount?: number;
  refundedCount?: number;
}

/** The number and time that a registration would get. */
export class GetDoctorOrderNoRsp {
  orderNo?: number;
  timeOfDay?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  reserveDate?: Date;
  reserveTime?: Range<string>;
  isReserved?: number;
  isAdditional?: number;
  today?: string;
  /** the number of patients so far, by part of the day */
  timeOfDayTotalCountMap?: Record<string, number>;
}

const DAY = 86_400_000;
const startOfDay = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate()).getTime();

/** Whether the patient has seen the doctor before, and when. */
export class GetOutpatientRevisitStatusRsp {
  patientId?: string;
  doctorId?: string;
  revisitStatus?: RegistrationRevisitStatus;
  @JsonProperty({ fromJson: fromJsonToDate })
  lastDiagnosedTime?: Date;

  /**
   * Whether the visit costs as much as a first one: the patient has no earlier visit, or it is longer ago than
   * `effectiveDays`.
   */
  isFirstRevisitWithinDays(options: { reserveDate?: Date | string; effectiveDays: number }): boolean {
    if (!this.lastDiagnosedTime) return true;
    const day = startOfDay(options.reserveDate ? new Date(options.reserveDate) : new Date());
    // rounded, because days on which the clocks change are longer or shorter
    const distance = Math.round(Math.abs(day - startOfDay(this.lastDiagnosedTime)) / DAY);
    return distance + 1 > options.effectiveDays;
  }
}

/** A registration or therapy appointment that belongs to a visit. */
export interface PatientOrderRegistration {
  registrationType?: RegistrationType;
  doctorId?: string;
  registrationSheetId?: string;
  statusName?: string;
  statusV2Name?: string;
}
