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

export interface NumberOptions {
  /** places are shown by the minute */
  isAccuratePart: boolean;
  isSignInGetOrderNo: boolean;
  /** The patient is here: where numbers are given at sign-in, he gets the next one. */
  isWalkIn?: boolean;
  /** taken, but by the registration at hand */
  ownOrderNo?: number | undefined;
}

/** The free places of a stretch of a doctor's day. Where numbers are given at sign-in, one stands for all. */
export function availableOrderNos(
  interval: RegistrationDesignatedTimeScheduleInterval,
  { isAccuratePart, isSignInGetOrderNo, isWalkIn, ownOrderNo }: NumberOptions,
): AvailableOrderNo[] {
  const isOwn = (orderNo: number | undefined) => !!orderNo && orderNo === ownOrderNo;
  const free = interval.list?.filter(({ available, orderNo }) => available === 1 || isOwn(orderNo)) ?? [];
  const { timeOfDay = "", signInTimeFirstEnableUseOrderNo: next } = interval;
  const places = free.map(({ orderNo, type = DoctorShiftsType.normal, ...cell }) => {
    const { start = "", end = "" } = isAccuratePart ? cell : interval;
    const residueCount = free.filter((one) => (one.type ?? DoctorShiftsType.normal) === type).length;
    return { orderNo, timeOfDay, start, end, type, residueCount };
  });
  if (!isSignInGetOrderNo) return places;
  const own = places.find(({ orderNo }) => isOwn(orderNo));
  return own ? [own] : places.slice(0, 1).map((place) => ({ ...place, orderNo: isWalkIn ? next : undefined }));
}
