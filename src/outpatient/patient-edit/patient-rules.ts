import { StringUtils } from "@/base-ui/utils/string-utils";
import { checkBirthday, checkParity, isCardNo, ValidatorUtils } from "@/base-ui/utils/validator-utils";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { Patient } from "@/data/patient/patient";
import { residentIdCard } from "./patient-options";

/** Details of a patient, to be changed together. The parts of the address are members of their own. */
export type PatientDetails = { [detail in keyof Patient]?: Patient[detail] | undefined };

/** A resident's number tells the birthday. */
export function detailsOfIdCard(idCard: string): PatientDetails {
  const birthday = ValidatorUtils.getBirthWithIdCard(idCard);
  return birthday ? { idCard, ...detailsOfBirthday(birthday) } : { idCard };
}

export function detailsOfBirthday(birthday: Date): PatientDetails {
  return { birthday: TimeUtils.formatDate(birthday), age: TimeUtils.birthday2age(birthday) };
}

/** File numbers count from 1; leading zeros are part of them. */
export function detailsOfFileNumber(text: string): PatientDetails {
  return { sn: StringUtils.parseInt(text) > 0 ? text : undefined };
}

export interface PatientErrors {
  name?: string;
  mobile?: string;
  idCard?: string;
}

/**
 * What prevents a patient from being saved. Unchanged numbers aren't checked, since the clinic may not know better
 * ones.
 */
export function errorsOf(patient: Patient, before: Patient): PatientErrors {
  const { name, mobile, countryCode, idCard, idCardType = residentIdCard } = patient;
  const hasChanged = (...details: (keyof Patient)[]) => details.some((detail) => patient[detail] !== before[detail]);
  const errors: PatientErrors = {};
  if (!name?.trim()) errors.name = "请输入姓名";
  if (mobile && hasChanged("mobile", "countryCode") && !StringUtils.validateMobile(mobile, countryCode))
    errors.mobile = "请输入正确的手机号";
  if (idCard && idCardType === residentIdCard && hasChanged("idCard", "idCardType") && !isResidentNumber(idCard))
    errors.idCard = "身份证号有误，请核对";
  return errors;
}

const isResidentNumber = (idCard: string) => isCardNo(idCard) && checkBirthday(idCard) && checkParity(idCard);
