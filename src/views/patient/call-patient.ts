/*
 * Dials a patient's mobile number, bare for country code 86 and otherwise with a plus and a code
 * in front, or shows a warning where calls aren't supported.
 */
import { urlLauncher } from "@/base-business/native/url-launcher";
import { Toast } from "@/base-ui/toast/toast";
import type { Patient } from "@/data/patient/patient";

/** Only numbers abroad need their country code. */
export const numberToDial = ({ countryCode, mobile = "" }: Patient): string =>
  countryCode === "86" ? mobile : `+${countryCode || "86"}${mobile}`;

export async function callPatient(patient: Patient): Promise<void> {
  if (urlLauncher.supportTel()) await urlLauncher.tel(numberToDial(patient));
  else void Toast.show("当前版本不支持拨打电话", { warning: true });
}
