import { StringUtils } from "@/base-ui/utils/string-utils";
import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Patient } from "@/data/patient/patient";
import type { RegistrationMoveReason, RegistrationStatusV2 } from "../data/registration-codes";
import type { TherapyStatus } from "../data/therapy-codes";

/** A number that is booked, with its time as "HH:mm". */
export interface TherapyAppointmentOrderNo {
  orderNo?: number | undefined;
  reserveStart?: string | undefined;
  reserveEnd?: string | undefined;
  timeOfDay?: string | undefined;
}

/** The time of an appointment before it was moved. */
export interface AppointmentOldSimpleInfo {
  /** as text, as the service sends it */
  reserveDate?: string;
  reserveStart?: string;
  reason?: RegistrationMoveReason;
}

/** The therapist and the time of an appointment. */
export class TherapyAppointmentRegistration {
  doctorId?: string;
  doctorName?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  reserveDate?: Date;
  /** "HH:mm" */
  reserveStart?: string;
  reserveEnd?: string;
  orderNos?: TherapyAppointmentOrderNo[];
  remark?: string;
  status?: TherapyStatus;
  statusName?: string;
  statusV2?: RegistrationStatusV2;
  oldSimpleInfo?: AppointmentOldSimpleInfo;

  /** The booked numbers, one for each cell. */
  get orderNoText(): string {
    const numbers = this.orderNos?.flatMap(({ orderNo }) => orderNo ?? []) ?? [];
    return numbers.map((orderNo) => `${StringUtils.zeroFill(orderNo, 2)}号`).join("、");
  }

  /** Undefined without a time. */
  get timeText(): string | undefined {
    const { reserveDate, reserveStart, reserveEnd } = this;
    const time = [reserveStart, reserveEnd].filter(Boolean).join("-");
    return reserveStart && [TimeUtils.formatDate(reserveDate), time].filter(Boolean).join(" ");
  }
}

export class TherapyAppointmentSheet {
  id?: string;
  patientOrderId?: string;
  @JsonProperty({ type: Patient })
  patient?: Patient;
  @JsonProperty({ type: TherapyAppointmentRegistration })
  therapyRegistration?: TherapyAppointmentRegistration;
}

/** The request for a new appointment. */
export interface TherapyDetailReq {
  patient: Patient;
  doctorId: string;
  doctorName?: string | undefined;
  reserveDate: Date;
  orderNos: TherapyAppointmentOrderNo[];
  remark?: string | undefined;
}

/** A period of a therapist's day that can only be booked as a whole. */
export class TherapyShiftCells {
  /** 1: free */
  isAvailable?: number;
  /** "HH:mm" */
  reserveStart?: string;
  reserveEnd?: string;
  restOrderNos?: number[];
  timeOfDay?: string;
  /** the longest therapy that can begin here, in minutes */
  serviceMaxMinutes?: number;
}

export class TherapyDoctorShiftsWithTime {
  doctorId?: string;
  doctorName?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  workingDate?: Date;
  dayOfWeek?: string;
  /** 1: the day can be booked */
  canReserve?: number;
  /** the number of free places; absent without a schedule */
  restCountToday?: number;
  serviceMinMinutes?: number;
  serviceMaxMinutes?: number;
  @JsonProperty({ type: Array, clazz: TherapyShiftCells })
  shiftCells?: TherapyShiftCells[];
}

/** The number of a therapist's appointments on one day, by status. */
export interface TherapyStatDetail {
  doctorId?: string;
  doctorName?: string;
  reservedCount?: number;
  waitingSignInCount?: number;
  hadSignInCount?: number;
}

export class GetTherapyStatRsp {
  rows?: TherapyStatDetail[];
  todayTotalCount?: number;
  tomorrowTotalCount?: number;
  dayAfterTomorrowTotalCount?: number;
  totalCount?: number;
  reservedCount?: number;
  waitingSignInCount?: number;
  hadSignInCount?: number;
}

export class GetTherapyDoctorShiftsListRsp {
  @JsonProperty({ type: Array, clazz: TherapyDoctorShiftsWithTime })
  rows?: TherapyDoctorShiftsWithTime[];
}
