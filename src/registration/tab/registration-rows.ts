import type { BookingRules } from "@/data/settings/dentistry-config";
import { Colors } from "@/theme/colors";
import { RegistrationStatusV2 } from "../data/registration-codes";
import type { RegistrationFormItem } from "../data/registration-records";

const { waitingSignInContacted, signed, diagnosed, continueDiagnose } = RegistrationStatusV2;

/** Amber: the front desk has something to do; green: the patient waits; grey: done. */
export function registrationStatusColor(status: RegistrationStatusV2 = RegistrationStatusV2.unknown): string {
  if (status === diagnosed || status > continueDiagnose) return Colors.T3;
  return status <= waitingSignInContacted && status !== signed ? Colors.Y2 : Colors.G2;
}

/** The number, department, doctor, treatments and remark. */
export function descriptionOf(line: RegistrationFormItem): string {
  const { displayOrderNumber, departmentName, doctorName, registrationProductName, visitSourceRemark } = line;
  const doctor = doctorName && [departmentName, doctorName].filter(Boolean).join("/");
  return [displayOrderNumber, doctor, registrationProductName, visitSourceRemark].filter(Boolean).join("，");
}

/** Whether places are shown with their exact time instead of the part of the day. */
export const isByMinute = (config: BookingRules | undefined): boolean =>
  !!config && (config.isFlexibleMode || config.isAccuratePart);

/** The time of a booking, or its part of the day. */
export const reserveTimeText = ({ reserveStart = "", timeOfDay = "" }: RegistrationFormItem, isByMinute: boolean) =>
  isByMinute ? reserveStart : timeOfDay;
