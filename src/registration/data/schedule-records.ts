import { Range } from "@/base-ui/utils/collections";
import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import type { BookingRules } from "@/data/settings/dentistry-config";
import {
  type DoctorShiftsType,
  type RegistrationCategory,
  type RegistrationReserveStatus,
  RegistrationsAppointmentServiceType,
  type ScheduleSelfStatusEnum,
} from "./registration-codes";

/** The settings for booking doctors in clinics that use order numbers. */
export class RegistrationsAppointmentConfig implements BookingRules {
  serviceType?: RegistrationsAppointmentServiceType;
  /** 1: places are reserved for members, or for patients booked at the clinic's desk */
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

/** The parts of the day, unless the clinic has defined its own. */
export const DefaultRegistrationTimeOptions: readonly { timeOfDay: string; range: Range<string> }[] = [
  { timeOfDay: "上午", range: new Range("00:00", "12:00") },
  { timeOfDay: "下午", range: new Range("12:00", "18:00") },
  { timeOfDay: "晚上", range: new Range("18:00", "24:00") },
];

/** A numbered place in a schedule. */
export class RegistrationDesignatedTimeItem {
  orderNo?: number;
  /** 1: still free */
  available?: number;
  type?: DoctorShiftsType;
  /** "HH:mm" */
  start?: string;
  end?: string;
  timeOfDay?: string;
  restCount?: number;
  scheduleSelfStatus?: ScheduleSelfStatusEnum;
}

/** A part of a doctor's day with its places. */
export class RegistrationDesignatedTimeScheduleInterval {
  timeOfDay?: string;
  /** "HH:mm" */
  start?: string;
  end?: string;
  @JsonProperty({ type: Array, clazz: RegistrationDesignatedTimeItem })
  list?: RegistrationDesignatedTimeItem[];
  /** where numbers are given on arrival: the next number for a patient who arrives now */
  signInTimeFirstEnableUseOrderNo?: number;
  signInTimeFirstEnableUseOrderNoTimeOfDay?: string;
  availableCellTypes?: DoctorShiftsType[];
  isStopDiagnose?: boolean;
}

export class RegistrationDesignatedTimeCategoryScheduleIntervals {
  registrationCategory?: RegistrationCategory;
  @JsonProperty({ type: Array, clazz: RegistrationDesignatedTimeScheduleInterval })
  scheduleIntervals?: RegistrationDesignatedTimeScheduleInterval[];
  /** the longest booking in minutes */
  serviceMaxMinutes?: number;
  serviceMinMinutes?: number;
}

/** A doctor's day in one department, for the requested category of registration. */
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
  /** 1: can be booked */
  canReserve?: number;
  /** free places; absent if there is no schedule */
  restCountToday?: number;
  /** from when the day can be booked */
  @JsonProperty({ fromJson: fromJsonToDate })
  registerStartTime?: Date;
  @JsonProperty({ type: Array, clazz: RegistrationDesignatedTimeScheduleInterval })
  scheduleIntervals?: RegistrationDesignatedTimeScheduleInterval[];
}

/** A working day with its doctor, for lists of a single day. */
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

/** A doctor with his working days. */
export class DoctorShiftsListItem {
  doctorId?: string;
  doctorName?: string;
  registrationFee?: number;
  revisitedRegistrationFee?: number;
  @JsonProperty({ type: Array, clazz: DoctorShifts })
  shifts?: DoctorShifts[];
}

/** The doctors of a department with their working days. */
export class GetDoctorShiftsListRsp {
  departmentId?: string;
  departmentName?: string;
  serviceType?: RegistrationsAppointmentServiceType;
  today?: string;
  @JsonProperty({ type: Array, clazz: DoctorShiftsListItem })
  rows?: DoctorShiftsListItem[];
}

/** Whether a doctor works on a day, and which others do. */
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

/** The booking status of a day in the calendar. */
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

/** How many patients are booked at a time. */
export interface RegistrationLocalTimeCountRsp {
  /** "HH:mm" */
  localTime?: string;
  count?: number;
  isStopDiagnose?: boolean;
}
