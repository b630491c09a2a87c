import type { Patient } from "@/data/patient/patient";
import { DEFAULT_DOCTOR_ID, RegistrationStatusV2, type RegistrationTabType } from "../data/registration-codes";
import type { RegistrationDetail, RegistrationFormItem } from "../data/registration-records";
import { bookedTime } from "../data/time-texts";
import { rowsOfTab } from "../tab/list-sources";

type Times = "timeOfDay" | "_registrationReserveTime" | "reserveTime" | "reserveStart" | "reserveEnd";

export interface WantedBooking extends Partial<Pick<RegistrationFormItem, "doctorId" | "reserveDate" | Times>> {
  patient?: Patient | undefined;
}

/** How long a request may be on its way, in milliseconds. */
const patience = 60_000;

/**
 * Looks for a booking made since `since` whose reply may have been lost. It compares how long ago something happened,
 * because this device's clock may be wrong.
 */
export async function findBooking(
  type: RegistrationTabType,
  { patient, doctorId, reserveDate: date = new Date(), ...times }: WantedBooking,
  since: Date,
): Promise<RegistrationDetail | undefined> {
  const { id, name, mobile = "" } = patient ?? {};
  // who books a number has chosen a part of the day, and the service may know its time better
  const timeOf = (line: typeof times) => (times.timeOfDay ? line.timeOfDay : bookedTime(line)?.start);
  const wantedTime = timeOf(times);
  const now = Date.now();
  const isWanted = ({ patient: other, registrationFormItem: line }: RegistrationDetail): boolean => {
    const isSamePatient = id ? other?.id === id : other?.name === name && (other?.mobile ?? "") === mobile;
    const isSameDoctor = (line?.doctorId || DEFAULT_DOCTOR_ID) === (doctorId || DEFAULT_DOCTOR_ID);
    // a colleague may have booked him at another time. Who is here already comes whenever he can
    const time = line?.isReserved ? timeOf(line) : undefined;
    const isSameTime = !time || !wantedTime || time === wantedTime;
    const age = line?.created ? (line.currentTime?.getTime() ?? now) - line.created.getTime() : 0;
    const stands = (line?.statusV2 ?? RegistrationStatusV2.unknown) < RegistrationStatusV2.refunded;
    return isSamePatient && isSameDoctor && isSameTime && stands && age <= now - since.getTime() + patience;
  };
  return (await rowsOfTab(type, { date, keyword: name })).rows?.find(isWanted);
}
