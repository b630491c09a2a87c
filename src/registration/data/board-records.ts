import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import {
  OrderNoType,
  type RegistrationCategory,
  registrationCategoryName,
  ScheduleSelfStatusEnum,
} from "./registration-codes";
import { RegistrationDetail } from "./registration-records";

/** Part of the remark if no additional patient may be booked at the same time. */
const NO_EXTRA_BOOKING = "【不可插约】";

/** The remark of a registration; rows of a board have it in `registrationFormItem`. */
export const remarkOf = ({ registrationFormItem, visitSourceRemark }: RegistrationDetail): string | undefined =>
  registrationFormItem?.visitSourceRemark || visitSourceRemark;

/** A numbered place in a doctor's schedule on the board. */
export class ScheduleDetailDepartmentCell {
  orderNo?: number;
  orderNoType?: OrderNoType;
  timeOfDay?: string;
  /** "HH:mm" */
  start?: string;
  end?: string;
  /** the registration that has this place */
  @JsonProperty({ type: RegistrationDetail })
  existedRegistration?: RegistrationDetail;
  scheduleSelfStatus?: ScheduleSelfStatusEnum;

  get isStopScheduleSelfStatus(): boolean {
    return this.scheduleSelfStatus === ScheduleSelfStatusEnum.STOP_DIAGNOSE;
  }
  get isOccupy(): boolean {
    return this.orderNoType === OrderNoType.OCCUPY;
  }
  get isVip(): boolean {
    return this.orderNoType === OrderNoType.VIP;
  }
  get isIrreducible(): boolean {
    return !!this.existedRegistration && !!remarkOf(this.existedRegistration)?.includes(NO_EXTRA_BOOKING);
  }
}

/** A part of a doctor's day on the board. */
export class ScheduleDetailDepartment {
  departmentId?: string;
  departmentName?: string;
  timeOfDay?: string;
  /** "HH:mm" */
  start?: string;
  end?: string;
  @JsonProperty({ type: Array, clazz: ScheduleDetailDepartmentCell })
  cells?: ScheduleDetailDepartmentCell[];
  /** the number of valid registrations */
  notRefundedCount?: number;
  restCount?: number;
  registrationCategory?: RegistrationCategory;

  get registrationCategoryDisplay(): string {
    return registrationCategoryName(this.registrationCategory);
  }
  get rangeDisplay(): string {
    return (this.start ? `${this.start}~` : "") + (this.end ?? "");
  }
}

/** A doctor's column of the board. */
export class RegistrationKanbanDailyEmployeeList {
  employeeId?: string;
  employeeName?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  reserveDate?: Date;
  @JsonProperty({ type: Array, clazz: ScheduleDetailDepartment })
  scheduleDetails?: ScheduleDetailDepartment[];
  /** working hours, if patients can be booked at any time */
  schedules?: { start?: string; end?: string }[];
  /** the booked patients, if patients can be booked at any time */
  @JsonProperty({ type: Array, clazz: RegistrationDetail })
  registrationList?: RegistrationDetail[];
}

export class RegistrationKanbanDailyViewDetail {
  @JsonProperty({ fromJson: fromJsonToDate })
  reserveDate?: Date;
  weekday?: string;
  @JsonProperty({ type: Array, clazz: RegistrationKanbanDailyEmployeeList })
  dailyEmployeeList?: RegistrationKanbanDailyEmployeeList[];

  get tableHeaderY(): string[] {
    return this.dailyEmployeeList?.[0]?.scheduleDetails?.map(({ timeOfDay }) => timeOfDay ?? "") ?? [];
  }
}

/** The board: for each day the doctors with their places. */
export class GetRegistrationKanbanDetailRsp {
  reserveTotalCount?: number;
  notRefundedCount?: number;
  hadSignInCount?: number;
  waitingSignInCount?: number;
  waitingDiagnoseCount?: number;
  diagnosedCount?: number;
  refundedCount?: number;
  @JsonProperty({ type: Array, clazz: RegistrationKanbanDailyViewDetail })
  dailyViews?: RegistrationKanbanDailyViewDetail[];
}
