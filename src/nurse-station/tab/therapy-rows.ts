import { Patient } from "@/data/patient/patient";
import type { BookingRules } from "@/data/settings/dentistry-config";
import { RegistrationStatusV2 } from "@/registration/data/registration-codes";
import { RegistrationFormItem } from "@/registration/data/registration-records";
import { registrationStatusColor } from "@/registration/tab/registration-rows";
import { TherapyRegistrationSignStatus, TherapyRegistrationStatus } from "../data/nurse-codes";
import type { NormalTherapyRegistration, TherapyRegistrationItem } from "../data/nurse-lists";

/** A therapy appointment, of whichever kind of registration the clinic has. */
export interface TherapyRow {
  id: string | undefined;
  patient: Patient | undefined;
  description: string;
  time: string;
  statusName: string;
  color: string;
  /** Whether the patient has arrived. */
  isSignedIn: boolean;
  /** passed on to a new sheet for this appointment */
  registrationDetail: RegistrationFormItem | undefined;
}

const { signed, waitingSignIn, waitingDiagnose, refunded, canceled } = RegistrationStatusV2;

const joined = (words: (string | undefined)[], mark: string): string => words.filter(Boolean).join(mark);
const period = (start: string | undefined, end: string | undefined): string => joined([start, end], "-");

/** Converts an appointment of the upgraded registration. It has a number or a time. */
export function upgradedRow(row: TherapyRegistrationItem, rules?: Pick<BookingRules, "isFlexibleMode">): TherapyRow {
  const { id, patient, registrationFormItem: line } = row;
  const { statusV2 = RegistrationStatusV2.unknown, statusName = "" } = line ?? {};
  const time = period(line?.reserveStart, line?.reserveEnd);
  return {
    id,
    patient,
    statusName,
    registrationDetail: line,
    description: line?.registrationProductName ?? "",
    time: (!rules?.isFlexibleMode && line?.displayOrderNumber) || time,
    color: registrationStatusColor(statusV2),
    isSignedIn: statusV2 === signed || (statusV2 >= waitingDiagnose && statusV2 < refunded),
  };
}

/** The status of an appointment, combined from its own status and that of signing in. */
function progressOf({ status, signInStatus }: NormalTherapyRegistration): [string, RegistrationStatusV2] {
  if (status === TherapyRegistrationStatus.canceled) return ["已取消", canceled];
  if (signInStatus === TherapyRegistrationSignStatus.signed || status === TherapyRegistrationStatus.signed)
    return ["已签到", signed];
  if (signInStatus === TherapyRegistrationSignStatus.waitSign || status === TherapyRegistrationStatus.waitSign)
    return ["待签到", waitingSignIn];
  // this clinic doesn't sign patients in
  return ["已预约", waitingDiagnose];
}

/** Converts an appointment by order numbers. It only has the patient's id. */
export function normalRow(registration: NormalTherapyRegistration): TherapyRow {
  const { id, patientId, displayOrderNo, doctorName, reserveStart, reserveEnd } = registration;
  const { doctorId, reserveDate, orderNos } = registration;
  const [statusName, status] = progressOf(registration);
  return {
    id,
    statusName,
    patient: Object.assign(new Patient(), { id: patientId }),
    registrationDetail: Object.assign(new RegistrationFormItem(), {
      doctorId,
      doctorName,
      reserveDate,
      reserveStart,
      reserveEnd,
      orderNo: orderNos?.[0],
      typeDisplayName: "理疗预约",
    }),
    description: displayOrderNo ? `${displayOrderNo}号` : "",
    time: period(reserveStart, reserveEnd),
    color: registrationStatusColor(status),
    isSignedIn: status === signed || status === waitingDiagnose,
  };
}
