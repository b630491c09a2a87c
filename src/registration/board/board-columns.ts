import { TimeUtils } from "@/common-base-module/time-utils";
import type { GetRegistrationKanbanDetailRsp, RegistrationKanbanDailyEmployeeList } from "../data/board-records";
import type { RegistrationFormItem } from "../data/registration-records";
import type { BoardColumn } from "./day-board";

/** One doctor's day. */
export interface DoctorColumn extends BoardColumn {
  employee: RegistrationKanbanDailyEmployeeList;
}

/** The place that was chosen by tapping on the board. */
export type ChosenPlace = Pick<
  RegistrationFormItem,
  "doctorId" | "departmentId" | "reserveDate" | "reserveTime" | "timeOfDay" | "orderNo"
>;

/** One column for each doctor and day. The title is the doctor, or the day on a board with a single doctor. */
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

/** Whether the first column shows today. */
export const beginsToday = ([first]: readonly DoctorColumn[]): boolean =>
  !!first?.employee.reserveDate && TimeUtils.isToday(first.employee.reserveDate);
