/*
 * Gets the value of filter items that can't be applied by a tap alone. An item's own `asyncChange`
 * goes first; otherwise its id selects a day picker.
 */
import { TimePicker } from "@/base-ui/pickers/time-picker";
import { KivCalendar } from "../time/kiv-calendar";
import { CommonFilterId, type FilterItem } from "./filters";
import { shortDate } from "./time-filters";

type DayPicker = (item: FilterItem) => Promise<Date | undefined>;

/**
 * An id entered here also makes `needsValue` true for its items.
 */
const dayPickers: Record<number, DayPicker> = {
  [CommonFilterId.time]: ({ date, maxDate }) => TimePicker.show(date, { maxDate }),
  [CommonFilterId.timeWithCalendar]: ({ date, maxDate }) => KivCalendar.show({ initialDate: date, maxDate }),
};

/**
 * Writes the day into the item it is given, which is why `askForValue` hands it a copy. The id
 * must be a key of `dayPickers`, so callers check `needsValue` first.
 */
async function pickDay(item: FilterItem): Promise<FilterItem | undefined> {
  const date = await dayPickers[item.id!]!(item);
  return date && Object.assign(item, { date, title: shortDate(date) });
}

/**
 * A missing id becomes NaN, which is no key of `dayPickers`, so such an item needs a value only if
 * it has `asyncChange`.
 */
export const needsValue = ({ id, asyncChange }: FilterItem): boolean => !!asyncChange || Number(id) in dayPickers;

/** Asks the user for the item's value. Answers false, and leaves the item unchanged, if he cancels. */
export async function askForValue(item: FilterItem): Promise<boolean> {
  const picked = await (item.asyncChange ?? pickDay)(item.copy());
  if (picked) item.takeValue(picked);
  return !!picked;
}
