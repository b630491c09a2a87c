import { DoctorShiftsType } from "./registration-codes";
import type { RegistrationDesignatedTimeScheduleInterval } from "./schedule-records";

/** A place that can be booked. */
export interface AvailableOrderNo {
  orderNo: number | undefined;
  timeOfDay: string;
  /** "HH:mm": the time of the place, or else of its whole period */
  start: string;
  end: string;
  type: DoctorShiftsType;
  /** the number of free places of this kind in the same period */
  residueCount: number;
}

export interface NumberOptions {
  /** whether places are shown with their exact time */
  isAccuratePart: boolean;
  /** Whether numbers are only given when patients sign in. */
  isSignInGetOrderNo: boolean;
  /** the number of the current registration, which counts as free */
  ownOrderNo?: number | undefined;
}

/** The free places in one period of a doctor's day. */
export function availableOrderNos(
  interval: RegistrationDesignatedTimeScheduleInterval,
  { isAccuratePart, isSignInGetOrderNo, ownOrderNo }: NumberOptions,
): AvailableOrderNo[] {
  const isOwn = (orderNo: number | undefined) => !!orderNo && orderNo === ownOrderNo;
  const free = interval.list?.filter(({ available, orderNo }) => available === 1 || isOwn(orderNo)) ?? [];
  const { timeOfDay = "", signInTimeFirstEnableUseOrderNo: next } = interval;
  return free.map(({ orderNo, type = DoctorShiftsType.normal, ...cell }) => {
    const { start = "", end = "" } = isAccuratePart ? cell : interval;
    const residueCount = free.filter((one) => (one.type ?? DoctorShiftsType.normal) === type).length;
    return { orderNo: isSignInGetOrderNo ? next : orderNo, timeOfDay, start, end, type, residueCount };
  });
}
