import { TimeUtils } from "@/common-base-module/time-utils";
import type { GetRegistrationKanbanDetailRsp, RegistrationKanbanDailyEmployeeList } from "../data/board-records";
import type { RegistrationFormItem } from "../data/registration-records";
import type { BoardColumn } from "./day-board";

/** One doctor's day. */
export interface DoctorColumn extends BoardColumn {
  employee: RegistrationKanbanDailyEmployeeList;
}

/** What a tap on a free place has chosen. */
export type ChosenPlace = Pick<
  RegistrationFormItem,
  "doctorId" | "departmentId" | "reserveDate" | "reserveTime" | "timeOfDay" | "orderNo"
>;

/** Columns are named by what tells them apart: the doctor, or on the board of one doctor the day. */
export function columnsOf({ dailyViews = [] }: GetRegistrationKanbanDetailRsp): DoctorColumn[] {
  return dailyViews.flatMap(({ reserveDate, weekday, dailyEmployeeList = [] }) =>
    dailyEmployeeList.map((employee) => ({
      employee,
      key: `${TimeUtils.formatDate(reserveDate)} ${employee.employeeId}`,
      title:
        dailyViews.length > 1
          ? [TimeUtils.formatDate(reserveDate, "MM-dd"), weekday].filter(Boolean).join(" ")
          : (employee.employeeName ?? ""),
    })),
  );
}

/** Nobody can be booked for a time that has passed. */
export function isPast(day: Date | undefined, clock = "23:59"): boolean {
  return new Date(`${TimeUtils.formatDate(day)}T${clock}`) < new Date();
}

/** whether the board begins with the present day */
export const beginsToday = ([first]: readonly DoctorColumn[]): boolean =>
  !!first?.employee.reserveDate && TimeUtils.isToday(first.employee.reserveDate);
