import { FamilyRoleEnum, WxBindStatus } from "../../../src/data/patient/patient-codes";
import type { Patient } from "./patients";

/** Played: whoever has a mobile number of the mainland has bound his WeChat account. */
export const wxBindStatusOf = ({ mobile, countryCode = "86" }: Patient): WxBindStatus =>
  mobile && countryCode === "86" ? WxBindStatus.SUBSCRIBE_AND_BIND : WxBindStatus.NO_SUBSCRIBE;

/** by the patients' ids; the first holds the main card */
const families = [["patient-li", "patient-chen"]];

/** Nobody, for a patient on his own. */
export const familyOf = ({ id }: Patient): string[] => families.find((family) => family.includes(id)) ?? [];

export function familyRoleOf(patient: Patient): FamilyRoleEnum {
  const [holder] = familyOf(patient);
  if (!holder) return FamilyRoleEnum.SINGLE_FAMILY;
  return holder === patient.id ? FamilyRoleEnum.FAMILY_MAIN_CARD_MEMBER : FamilyRoleEnum.FAMILY_MEMBER;
}
