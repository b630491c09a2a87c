import { DoctorShiftsType } from "../data/registration-codes";
import type { RegistrationDesignatedTimeScheduleInterval } from "../data/schedule-records";

/** A place that can be had. */
export interface AvailableOrderNo {
  /** nothing where the patient gets a number only when he comes */
  orderNo: number | undefined;
  timeOfDay: string;
  /** "HH:mm": the place's own, or those of the whole stretch */
  start: string;
  end: string;
  type: DoctorShiftsType;
  /** free places of this kind in the same stretch */
  residueCount: number;
}

interface NumberOptions {
  /** places are shown by the minute */
  isAccuratePart: boolean;
  isSignInGetOrderNo: boolean;
}

/** The free places of a stretch of a doctor's day. Where numbers are given later, one stands for all. */
export function availableOrderNos(
  interval: RegistrationDesignatedTimeScheduleInterval,
  { isAccuratePart, isSignInGetOrderNo }: NumberOptions,
): AvailableOrderNo[] {
  const free = interval.list?.filter(({ available }) => available === 1) ?? [];
  const { timeOfDay = "" } = interval;
  const places = free.map(({ orderNo, type = DoctorShiftsType.normal, ...cell }) => {
    const { start = "", end = "" } = isAccuratePart ? cell : interval;
    const residueCount = free.filter((one) => (one.type ?? DoctorShiftsType.normal) === type).length;
    return { orderNo: isSignInGetOrderNo ? undefined : orderNo, timeOfDay, start, end, type, residueCount };
  });
  return isSignInGetOrderNo ? places.slice(0, 1) : places;
}
