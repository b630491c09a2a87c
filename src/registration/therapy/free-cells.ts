import type { Range } from "@/base-ui/utils/collections";
import {
  canStartAt,
  cellsTaken,
  endMinute,
  freeRanges,
  startMinute,
  type TimeCell,
} from "@/base-ui/widgets/time/free-time";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { RegistrationFormItem } from "../data/registration-records";
import type { TherapyAppointmentRegistration, TherapyDoctorShiftsWithTime, TherapyShiftCells } from "./therapy-records";

interface BookableCell extends TimeCell {
  cell: TherapyShiftCells;
  timeOfDay: string | undefined;
}

/** Finds out where therapies of a certain length fit into a therapist's day. Lengths are in minutes. */
export class FreeCells {
  readonly cells: BookableCell[];
  private readonly free: Range<number>[];
  readonly shortest: number;
  readonly longest: number;
  /** the difference between possible durations, because only whole cells are booked */
  readonly step: number;

  constructor({ shiftCells = [], serviceMinMinutes, serviceMaxMinutes }: TherapyDoctorShiftsWithTime) {
    this.cells = shiftCells.map((cell) => ({
      cell,
      start: cell.reserveStart ?? "",
      end: cell.reserveEnd ?? "",
      available: cell.isAvailable === 1,
      timeOfDay: cell.timeOfDay,
    }));
    this.free = freeRanges(this.cells);
    this.shortest = serviceMinMinutes || 30;
    this.longest = serviceMaxMinutes || 240;
    const [first] = this.cells;
    this.step = first ? endMinute(first) - startMinute(first) : this.shortest;
  }

  /** Whether a therapy can begin with this cell and end before the next booking. */
  canStartAt(first: TherapyShiftCells, minutes: number): boolean {
    const found = this.find(first);
    if (!found?.available || (first.serviceMaxMinutes && first.serviceMaxMinutes < minutes)) return false;
    return canStartAt(found, minutes, this.free);
  }

  /** The cells for a therapy that begins with this one. */
  takenFrom(first: TherapyShiftCells, minutes: number): TherapyShiftCells[] {
    const found = this.find(first);
    return found ? cellsTaken(this.cells, found, minutes).map(({ cell }) => cell) : [];
  }

  /** The cells for a therapy that begins at this time ("HH:mm"); empty if it doesn't fit. */
  takenAt(time: string | undefined, minutes: number): TherapyShiftCells[] {
    const first = time && this.cells.find(({ start, end }) => start <= time && time < end)?.cell;
    return first && this.canStartAt(first, minutes) ? this.takenFrom(first, minutes) : [];
  }

  /** The same, or else the first time of the day at which it fits. */
  takenAtOrFirst(time: string | undefined, minutes: number): TherapyShiftCells[] {
    const times = [time, ...this.cells.map(({ start }) => start)];
    return times.map((one) => this.takenAt(one, minutes)).find(({ length }) => length > 0) ?? [];
  }

  private find(wanted: TherapyShiftCells): BookableCell | undefined {
    return this.cells.find(({ cell }) => cell === wanted);
  }
}

/** Marks the cells of a booking as free, so that it can be moved within its own time. */
export function withoutBooking(
  day: TherapyDoctorShiftsWithTime,
  { doctorId, reserveDate, reserveStart = "", reserveEnd = "" }: Partial<RegistrationFormItem> = {},
): TherapyDoctorShiftsWithTime {
  if (doctorId !== day.doctorId || TimeUtils.formatDate(reserveDate) !== TimeUtils.formatDate(day.workingDate))
    return day;
  const isOwn = (cell: TherapyShiftCells) => cell.reserveStart! < reserveEnd && reserveStart < cell.reserveEnd!;
  return {
    ...day,
    shiftCells: day.shiftCells?.map((cell) => (isOwn(cell) ? { ...cell, isAvailable: 1 } : cell)) ?? [],
  };
}

/** Writes therapist and time to the appointment. */
export function book(
  registration: TherapyAppointmentRegistration,
  { doctorId, doctorName, workingDate }: TherapyDoctorShiftsWithTime,
  cells: readonly TherapyShiftCells[],
): void {
  Object.assign(registration, {
    doctorId,
    doctorName,
    reserveDate: workingDate,
    reserveStart: cells[0]?.reserveStart,
    reserveEnd: cells.at(-1)?.reserveEnd,
    orderNos: cells.map(({ restOrderNos, timeOfDay, reserveStart, reserveEnd }) => ({
      orderNo: restOrderNos?.[0],
      timeOfDay,
      reserveStart,
      reserveEnd,
    })),
  });
}
