import { isSameDay } from "date-fns";
import { DoctorShiftsType, RegistrationType } from "../../../src/registration/data/registration-codes";
import { minutesOf, timeOf, timeOn } from "../../dates";
import { ServiceError } from "../../http";
import type { Clinic, Member } from "../people/people";
import type { World } from "../world";
import type { Registration } from "./registrations";
import { bookingRules, type Place, Schedules, type Shift } from "./schedules";

/** The wished time of a registration. */
export interface Wish {
  type: RegistrationType;
  clinic: Clinic;
  /** undefined means any doctor */
  doctor?: Member | undefined;
  departmentId?: string | undefined;
  day: Date;
  /** Whether it is an appointment; otherwise the patient is already here. */
  isReserved: boolean;
  orderNo?: number | undefined;
  timeOfDay?: string | undefined;
  /** "HH:mm" */
  start?: string | undefined;
  end?: string | undefined;
}

export type Offer = Pick<Registration, "orderNo" | "isAdditional" | "timeOfDay" | "start" | "end">;

const partsOfDay: [timeOfDay: string, start: string, end: string][] = [
  ["上午", "00:00", "12:00"],
  ["下午", "12:00", "18:00"],
  ["晚上", "18:00", "24:00"],
];

/** The part of the day with this name, or else the one that contains the time. */
export function partOfDay(time: string, name?: string): Pick<Offer, "timeOfDay" | "start" | "end"> {
  const named = partsOfDay.find(([one]) => one === name);
  const [timeOfDay, start, end] = named ?? partsOfDay.find((part) => time < part[2]) ?? partsOfDay[2]!;
  return { timeOfDay, start, end };
}

/** Whether a time is a whole part of the day, which patients outside the schedule get. */
export const isPartOfDay = (start: string, end: string): boolean =>
  partsOfDay.some((part) => part[1] === start && part[2] === end);

const noPlace = () => new ServiceError(400, "无可用号源");

/** The length of a booking that names no end, if places aren't fixed. */
const usualMinutes = 30;

/** Whether patients book a time instead of a numbered place. */
export const isFlexible = (world: World, clinic: Clinic, type: RegistrationType): boolean =>
  type === RegistrationType.therapyAppointment || bookingRules(world, clinic).isFlexible;

/** The free places of a doctor's day. `taken` are the existing registrations. */
export function freePlaces(
  world: World,
  shifts: readonly Shift[],
  day: Date,
  taken: readonly Registration[],
): Map<Place, Shift> {
  const now = world.now();
  const time = timeOn(now);
  // therapies can be of any length, so their time is compared and not their number
  const isTaken = (place: Place) =>
    taken.some((one) =>
      one.type === RegistrationType.therapyAppointment
        ? one.start < place.end && place.start < one.end
        : one.orderNo === place.orderNo,
    );
  const isToCome = ({ end }: Place) => day > now || (isSameDay(day, now) && end > time);
  const free = shifts.flatMap((shift): [Place, Shift][] => {
    const places = shift.isStopped ? [] : shift.places.filter((one) => !isTaken(one) && isToCome(one));
    // patients who only get a number when they arrive also need a place
    const waiting = taken.filter(({ orderNo, timeOfDay }) => !orderNo && timeOfDay === shift.timeOfDay).length;
    return places.slice(0, Math.max(0, places.length - waiting)).map((place) => [place, shift]);
  });
  return new Map(free);
}

/** The number and time for a wish. Refuses if the doctor has no free place then. */
export function offerFor(world: World, wish: Wish, taken: readonly Registration[]): Offer {
  const { type, clinic, doctor, day, isReserved } = wish;
  const next = Math.max(0, ...taken.map(({ orderNo = 0 }) => orderNo)) + 1;
  const shifts = doctor ? world.store(Schedules).of(doctor, day, wish.departmentId) : [];
  if (isFlexible(world, clinic, type)) {
    const time = anyTime(world, wish);
    if (isReserved && isSameDay(day, world.now()) && time.end <= timeOn(world.now()))
      throw new ServiceError(400, "该时间已过，请重新选择");
    // where places are fixed, a therapist has one patient at a time
    const isAlone = doctor && !bookingRules(world, clinic).isFlexible;
    if (isAlone && taken.some(({ start, end }) => start < time.end && time.start < end))
      throw new ServiceError(400, "该时间已被预约，请重新选择");
    // a therapy gets the number under which its time was offered
    const places = type === RegistrationType.therapyAppointment ? shifts.flatMap((shift) => shift.places) : [];
    const offered = places.find(({ start }) => start === time.start)?.orderNo;
    const isOffered = offered && taken.every(({ orderNo }) => orderNo !== offered);
    return { orderNo: isOffered ? offered : next, isAdditional: false, ...time };
  }

  const rules = bookingRules(world, clinic);
  const free = freePlaces(world, shifts, day, taken);
  const place = shifts.flatMap(({ places }) => places).find(({ orderNo }) => orderNo === wish.orderNo);
  if (place && isSameDay(day, world.now()) && place.end <= timeOn(world.now()))
    throw new ServiceError(400, "该号的时间已过，请重新选择");
  const chosen = doctor && choosePlace(free, wish);
  if (chosen) {
    const [{ orderNo, start, end }, { timeOfDay }] = chosen;
    const isLater = isReserved && rules.isNumberedAtSignIn;
    return { orderNo: isLater ? undefined : orderNo, isAdditional: false, timeOfDay, start, end };
  }
  if (shifts.length > 0 ? isReserved : !rules.isOpen) throw noPlace();
  // outside the schedule, the patient only gets a part of the day
  const part = partOfDay(wish.start ?? timeOn(world.now()), wish.timeOfDay);
  const last = Math.max(0, ...shifts.flatMap(({ places }) => places.map(({ orderNo }) => orderNo)));
  return { orderNo: Math.max(next, last + 1), isAdditional: !!doctor, ...part };
}

function choosePlace(free: Map<Place, Shift>, wish: Wish): [Place, Shift] | undefined {
  const { orderNo, timeOfDay, isReserved } = wish;
  if (orderNo) {
    const chosen = [...free].find(([place]) => place.orderNo === orderNo);
    if (!chosen) throw new ServiceError(400, "该号已被占用，请重新选择");
    return chosen;
  }
  const open = isReserved ? [DoctorShiftsType.normal] : [DoctorShiftsType.normal, DoctorShiftsType.forPatient];
  return [...free].find(
    ([{ type }, shift]) => open.includes(type) && (!isReserved || !timeOfDay || timeOfDay === shift.timeOfDay),
  );
}

function anyTime(world: World, wish: Wish): Pick<Offer, "timeOfDay" | "start" | "end"> {
  const start = wish.start ?? (wish.isReserved ? undefined : timeOn(world.now()));
  const from = minutesOf(start);
  if (start === undefined || from === undefined) throw new ServiceError(400, "请选择就诊时间");
  const end = wish.end ?? timeOf(Math.min(24 * 60, from + usualMinutes));
  if ((minutesOf(end) ?? 0) <= from) throw new ServiceError(400, "结束时间应晚于开始时间");
  return { timeOfDay: partOfDay(start).timeOfDay, start, end };
}
