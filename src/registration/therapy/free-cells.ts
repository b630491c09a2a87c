import type { Range } from "@/base-ui/utils/collections";
import {
  canStartAt,
  cellsTaken,
  endMinute,
  freeRanges,
  startMinute,
  type TimeCell,
} from "@/base-ui/widgets/time/free-time";
import type { TherapyAppointmentRegistration, TherapyDoctorShiftsWithTime, TherapyShiftCells } from "./therapy-records";

interface BookableCell extends TimeCell {
  cell: TherapyShiftCells;
}

/** A therapist's day, asked for therapies of some length in minutes. */
export class FreeCells {
  private readonly cells: BookableCell[];
  private readonly free: Range<number>[];
  readonly shortest: number;
  readonly longest: number;
  /** by how much a therapy grows: whole cells are booked */
  readonly step: number;

  constructor({ shiftCells = [], serviceMinMinutes, serviceMaxMinutes }: TherapyDoctorShiftsWithTime) {
    this.cells = shiftCells.map((cell) => ({
      ...{ cell, start: cell.reserveStart ?? "", end: cell.reserveEnd ?? "" },
      available: cell.isAvailable === 1,
    }));
    this.free = freeRanges(this.cells);
    this.shortest = serviceMinMinutes || 30;
    this.longest = serviceMaxMinutes || 240;
    const [first] = this.cells;
    this.step = first ? endMinute(first) - startMinute(first) : this.shortest;
  }

  /** Whether the therapy can begin with the cell and end before the next one does begin. */
  canStartAt(first: TherapyShiftCells, minutes: number): boolean {
    const found = this.find(first);
    if (!found?.available || (first.serviceMaxMinutes && first.serviceMaxMinutes < minutes)) return false;
    return canStartAt(found, minutes, this.free);
  }

  /** All that a therapy takes which begins with the cell. */
  takenFrom(first: TherapyShiftCells, minutes: number): TherapyShiftCells[] {
    const found = this.find(first);
    return found ? cellsTaken(this.cells, found, minutes).map(({ cell }) => cell) : [];
  }

  private find(wanted: TherapyShiftCells): BookableCell | undefined {
    return this.cells.find(({ cell }) => cell === wanted);
  }
}

/** Sets therapist and time. */
export function book(
  registration: TherapyAppointmentRegistration,
  { doctorId, doctorName, workingDate }: TherapyDoctorShiftsWithTime,
  cells: readonly TherapyShiftCells[],
): void {
  Object.assign(registration, {
    ...{ doctorId, doctorName, reserveDate: workingDate },
    ...{ reserveStart: cells[0]?.reserveStart, reserveEnd: cells.at(-1)?.reserveEnd },
    orderNos: cells.map(({ restOrderNos, timeOfDay, reserveStart, reserveEnd }) => ({
      ...{ orderNo: restOrderNos?.[0], timeOfDay, reserveStart, reserveEnd },
    })),
  });
}
