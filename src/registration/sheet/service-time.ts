import { Range } from "@/base-ui/utils/collections";
import { DentistryAgent } from "../data/dentistry-agent";
import type { RegistrationType } from "../data/registration-codes";
import type { RegistrationFormItem, RegistrationProduct } from "../data/registration-records";
import { clockOf, minutesOf } from "../data/time-segments";
import { bookedTime } from "../data/time-texts";

const usualMinutes = 30;

const minutesFor = (products: readonly RegistrationProduct[] = []): number =>
  products.reduce((sum, { serviceDuration = 0 }) => sum + serviceDuration, 0);

/** The length of a booking: that of the treatments, but at least the doctor's shortest. */
export const serviceMinutes = (products: readonly RegistrationProduct[] | undefined, shortest = 0): number =>
  Math.max(shortest, minutesFor(products)) || usualMinutes;

/** The chosen time with the end that fits the treatments. It stays on the same day. */
export function timeForProducts(line: RegistrationFormItem): Range<string> | undefined {
  const time = bookedTime(line) as Range<string> | undefined;
  const start = minutesOf(time?.start);
  const minutes = minutesFor(line.registrationProducts);
  if (start === undefined || minutes === 0) return time;
  return new Range(clockOf(start), clockOf(Math.min(start + minutes, 24 * 60)));
}

/** Loads the options for choosing any time of the day. If the service fails, a time can be chosen without them. */
export async function timeRangeOptions(line: RegistrationFormItem, registrationType: RegistrationType) {
  const { doctorId, departmentId = "", reserveDate: day = new Date(), registrationProducts } = line;
  const reserveTime = bookedTime(line) as Range<string> | undefined;
  const [counts = [], service] = await Promise.all([
    DentistryAgent.queryLocalTimeCountByDoctorDepartment({
      doctorId,
      departmentId,
      registrationType,
      reserveDate: day,
      start: "06:00",
      end: "23:00",
    }).catchIgnore(),
    DentistryAgent.queryEmployeeServiceMinMinutes({
      employeeId: doctorId,
      departmentId,
      workingDate: day,
      registrationType,
    }).catchIgnore(),
  ]);
  return { day, reserveTime, counts, minutes: serviceMinutes(registrationProducts, service?.serviceMinMinutes) };
}
