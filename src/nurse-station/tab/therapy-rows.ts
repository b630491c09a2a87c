import type { Patient } from "@/data/patient/patient";
import { RegistrationStatusV2 } from "@/registration/data/registration-codes";
import { RegistrationFormItem } from "@/registration/data/registration-records";
import { registrationStatusColor } from "@/registration/tab/registration-rows";
import { TherapyRegistrationSignStatus } from "../data/nurse-codes";
import type { NormalTherapyRegistration, TherapyRegistrationItem } from "../data/nurse-lists";

/** A therapy appointment, of whichever kind of registration the clinic has. */
export interface TherapyRow {
  id: string | undefined;
  patient: Patient | undefined;
  description: string;
  time: string;
  statusName: string;
  color: string;
  /** The patient is here, and can be treated. */
  isSignedIn: boolean;
  /** for a sheet that is written for it */
  registrationDetail: RegistrationFormItem | undefined;
}

const { signed, waitingDiagnose, refunded } = RegistrationStatusV2;

const joined = (words: (string | undefined)[], mark: string): string => words.filter(Boolean).join(mark);
const period = (start: string | undefined, end: string | undefined): string => joined([start, end], "-");

export function upgradedRow({ id, patient, registrationFormItem: line }: TherapyRegistrationItem): TherapyRow {
  const { statusV2 = RegistrationStatusV2.unknown, statusName = "" } = line ?? {};
  return {
    ...{ id, patient, statusName },
    registrationDetail: line,
    description: joined([line?.displayOrderNumber, line?.doctorName, line?.registrationProductName], "，"),
    time: period(line?.reserveStart, line?.reserveEnd),
    color: registrationStatusColor(statusV2),
    isSignedIn: statusV2 === signed || (statusV2 >= waitingDiagnose && statusV2 < refunded),
  };
}

export function normalRow(registration: NormalTherapyRegistration): TherapyRow {
  const { id, patient, displayOrderNo, doctorName, reserveStart, reserveEnd, signInStatus } = registration;
  const { doctorId, reserveDate, orderNos } = registration;
  const isSignedIn = signInStatus !== TherapyRegistrationSignStatus.waitSign;
  return {
    ...{ id, patient, isSignedIn },
    registrationDetail: Object.assign(new RegistrationFormItem(), {
      ...{ doctorId, doctorName, reserveDate, reserveStart, reserveEnd },
      ...{ orderNo: orderNos?.[0], typeDisplayName: "理疗预约" },
    }),
    description: joined([displayOrderNo && `${displayOrderNo}号`, doctorName], "，"),
    time: period(reserveStart, reserveEnd),
    statusName: isSignedIn ? "已签到" : "待签到",
    color: registrationStatusColor(isSignedIn ? signed : RegistrationStatusV2.waitingSignIn),
  };
}
