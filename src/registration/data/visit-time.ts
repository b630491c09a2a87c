import { Range } from "@/base-ui/utils/collections";
import type { RegistrationFormItem } from "./registration-records";
import { DefaultRegistrationTimeOptions, type RegistrationDesignatedTimeScheduleInterval } from "./schedule-records";

/** What was chosen, or what the service has offered. */
export interface ChosenTime {
  timeOfDay?: string | undefined;
  /** the time of the place, or else its whole part of the day */
  reserveTime?: Range<string> | undefined;
  orderNo?: number | undefined;
  isAdditional?: number | undefined;
  /** the time that the service names with a number, where the sheet keeps its own */
  offeredTime?: Range<string> | undefined;
}

export interface VisitRules {
  isReserved: boolean;
  isUpgraded: boolean;
  /** any time can be booked, instead of numbered places */
  isFlexibleMode: boolean;
  isSignInGetOrderNo: boolean;
}

interface PartOfDay {
  timeOfDay: string;
  range: Range<string>;
}

type Day = readonly RegistrationDesignatedTimeScheduleInterval[];

const named = (parts: readonly PartOfDay[], name: string | undefined) =>
  parts.find(({ timeOfDay }) => timeOfDay === name);

/** The parts of a doctor's day, which a clinic may define itself. Without a schedule they are the usual ones. */
export function partsToChoose(day: Day = []): readonly PartOfDay[] {
  const parts: PartOfDay[] = [];
  for (const { timeOfDay = "", start = "", end = "" } of day)
    if (!named(parts, timeOfDay))
      parts.push(named(DefaultRegistrationTimeOptions, timeOfDay) ?? { timeOfDay, range: new Range(start, end) });
  return parts.length > 0 ? parts : DefaultRegistrationTimeOptions;
}

/**
 * When a patient comes: all members of a registration's line that tell it, from the clinic's rules, what was chosen and
 * the doctor's day, as far as it is known. They only make sense together, so nothing of a former choice is kept.
 */
export function visitTime(
  { timeOfDay, reserveTime, orderNo, isAdditional, offeredTime }: ChosenTime,
  { isReserved, isUpgraded, isFlexibleMode, isSignInGetOrderNo }: VisitRules,
  day?: Day,
) {
  const hour = new Date().getHours();
  const present = DefaultRegistrationTimeOptions[hour < 12 ? 0 : hour < 18 ? 1 : 2];
  // by order numbers, patients who are already here have no time; otherwise only they come now
  const hasPart = !isFlexibleMode && (isReserved || isUpgraded);
  const part = timeOfDay
    ? named([...DefaultRegistrationTimeOptions, ...partsToChoose(day)], timeOfDay)
    : isReserved && isUpgraded
      ? undefined
      : present;
  return {
    timeOfDay,
    reserveTime: reserveTime ?? (hasPart ? part?.range : undefined),
    // appointments may get their number when the patient arrives
    orderNo: isSignInGetOrderNo && isReserved ? undefined : orderNo,
    isAdditional,
    _registrationReserveTime: offeredTime,
    // the service's own version of all this
    orderNoStr: undefined,
    reserveStart: undefined,
    reserveEnd: undefined,
  } satisfies { [Member in keyof RegistrationFormItem]?: RegistrationFormItem[Member] | undefined };
}
