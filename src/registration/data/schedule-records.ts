import { Range } from "@/base-ui/utils/collections";
import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import type { BookingRules } from "./dentistry-config";
import {
  type DoctorShiftsType,
  type RegistrationCategory,
  type RegistrationReserveStatus,
  RegistrationsAppointmentServiceType,
  type ScheduleSelfStatusEnum,
} from "./registration-codes";

/** How the doctors are booked where patients are registered by order numbers. */
export class RegistrationsAppointmentConfig implements BookingRules {
  serviceType?: RegistrationsAppointmentServiceType;
  /** 1: places are kept back for members, and for who books at the clinic's own desk */
  enableLeaveForMember?: number;
  enableLeaveForPC?: number;

  get isFlexibleMode(): boolean {
    return false;
  }
  get isSignInGetOrderNo(): boolean {
    return false;
  }
  get isDefaultPart(): boolean {
    return this.serviceType === RegistrationsAppointmentServiceType.defaultPart;
  }
  get isAccuratePart(): boolean {
    return this.serviceType === RegistrationsAppointmentServiceType.accurate;
  }
  get isCustomPart(): boolean {
    return this.serviceType === RegistrationsAppointmentServiceType.customPart;
  }
}

/** The parts of a day where the clinic hasn't named its own. */
export const DefaultRegistrationTimeOptions: readonly { timeOfDay: string; range: Range<string> }[] = [
  { timeOfDay: "上午", range: new Range("00:00", "12:00") },
  { timeOfDay: "下午", range: new Range("12:00", "18:00") },
  { timeOfDay: "晚上", range: new Range("18:00", "24:00") },
];

/** A numbered place of a schedule. */
export class RegistrationDesignatedTimeItem {
  orderNo?: number;
  /** 1: nobody has it yet */
  available?: number;
  type?: DoctorShiftsType;
  /** "HH:mm" */
  start?: string;
  end?: string;
  timeOfDay?: string;
  restCount?: number;
  scheduleSelfStatus?: ScheduleSelfStatusEnum;
}

/** A stretch of a doctor's day, with its places. */
export class RegistrationDesignatedTimeScheduleInterval {
  timeOfDay?: string;
  /** "HH:mm" */
  start?: string;
  end?: string;
  @JsonProperty({ type: Array, clazz: RegistrationDesignatedTimeItem })
  list?: RegistrationDesignatedTimeItem[];
  /** the next number for a patient who signs in now, where numbers are given then */
  signInTimeFirstEnableUseOrderNo?: number;
  signInTimeFirstEnableUseOrderNoTimeOfDay?: string;
  availableCellTypes?: DoctorShiftsType[];
  isStopDiagnose?: boolean;
}

export class RegistrationDesignatedTimeCategoryScheduleIntervals {
  registrationCategory?: RegistrationCategory;
  @JsonProperty({ type: Array, clazz: RegistrationDesignatedTimeScheduleInterval })
  scheduleIntervals?: RegistrationDesignatedTimeScheduleInterval[];
  /** how long a booking may be */
  serviceMaxMinutes?: number;
  serviceMinMinutes?: number;
}

/** A doctor's day in one department, for the registration category that was asked for. */
export class RegistrationDesignatedTime {
  @JsonProperty({ type: Array, clazz: RegistrationDesignatedTimeCategoryScheduleIntervals })
  categoryScheduleIntervals?: RegistrationDesignatedTimeCategoryScheduleIntervals[];

  getScheduleIntervals(): RegistrationDesignatedTimeScheduleInterval[] | undefined {
    return this.categoryScheduleIntervals?.[0]?.scheduleIntervals;
  }
}

/** One working day of a doctor. */
export class DoctorShifts {
  @JsonProperty({ fromJson: fromJsonToDate })
  workingDate?: Date;
  dayOfWeek?: string;
  /** 1: the day can be booked */
  canReserve?: number;
  /** free places; absent without a schedule */
  restCountToday?: number;
  /** from when on the day can be booked */
  @JsonProperty({ fromJson: fromJsonToDate })
  registerStartTime?: Date;
  @JsonProperty({ type: Array, clazz: RegistrationDesignatedTimeScheduleInterval })
  scheduleIntervals?: RegistrationDesignatedTimeScheduleInterval[];
}

/** The same with its doctor, for lists of one day. */
export class DoctorShiftsWithTime extends DoctorShifts {
  doctorId?: string;
  doctorName?: string;
  departmentId?: string;
  departmentName?: string;
  registrationFee?: number;
  revisitedRegistrationFee?: number;

  get displayRestCount(): string {
    return this.canReserve ? `余${this.restCountToday ?? 0}号` : "";
  }
}

/** A doctor's working days. */
export class DoctorShiftsListItem {
  doctorId?: string;
  doctorName?: string;
  registrationFee?: number;
  revisitedRegistrationFee?: number;
  @JsonProperty({ type: Array, clazz: DoctorShifts })
  shifts?: DoctorShifts[];
}

/** A department's doctors with their working days. */
export class GetDoctorShiftsListRsp {
  departmentId?: string;
  departmentName?: string;
  serviceType?: RegistrationsAppointmentServiceType;
  today?: string;
  @JsonProperty({ type: Array, clazz: DoctorShiftsListItem })
  rows?: DoctorShiftsListItem[];
}

/** Whether a doctor works on a day, and who else does. */
export class RegistrationDoctorSchedule {
  doctors?: RegistrationsDoctorScheduleDoctors[];
}

export interface RegistrationsDoctorScheduleDoctors {
  doctorId?: string;
  doctorName?: string;
  departmentId?: string;
  departmentName?: string;
  canReserve?: number;
  isDefault?: number;
  onSchedule?: number;
  restCount?: number;
  schedulePeriods?: { timeOfDay?: string; start?: string; end?: string }[];
  type?: DoctorShiftsType;
}

/** What a calendar says of a day. */
export class RegistrationDailyReserveStatusRsp {
  @JsonProperty({ fromJson: fromJsonToDate })
  date?: Date;
  dayOfWeek?: string;
  status?: RegistrationReserveStatus;
  statusName?: string;
}

export class QueryDailyReserveStatusByDoctorDepartmentRsp {
  @JsonProperty({ type: Array, clazz: RegistrationDailyReserveStatusRsp })
  rows?: RegistrationDailyReserveStatusRsp[];
}

/** How many patients are booked for a time of day. */
export interface RegistrationLocalTimeCountRsp {
  /** "HH:mm" */
  localTime?: string;
  count?: number;
  isStopDiagnose?: boolean;
}
