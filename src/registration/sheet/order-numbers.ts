import { DoctorShiftsType } from "../data/registration-codes";
import type { RegistrationDesignatedTimeScheduleInterval } from "../data/schedule-records";

/** A place that can be had. */
export interface AvailableOrderNo {
  orderNo: number | undefined;
  timeOfDay: string;
  /** "HH:mm": the place's own, or those of the whole stretch */
  start: string;
  end: string;
  type: DoctorShiftsType;
  /** free places of this kind in the same stretch */
  residueCount: number;
}

export interface NumberOptions {
  /** places are shown by the minute */
  isAccuratePart: boolean;
  /** Numbers are given at sign-in: each place has the next one then. */
  isSignInGetOrderNo: boolean;
  /** taken, but by the registration at hand */
  ownOrderNo?: number | undefined;
}

/** The free places of a stretch of a doctor's day. */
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
