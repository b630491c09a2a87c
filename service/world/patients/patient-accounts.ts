import { FamilyRoleEnum, WxBindStatus } from "../../../src/data/patient/patient-codes";
import type { Patient } from "./patients";

/**
 * Whether the patient has connected his WeChat account. Simulated: all patients with a mobile number of the mainland
 * have.
 */
export const wxBindStatusOf = ({ mobile, countryCode = "86" }: Patient): WxBindStatus =>
  mobile && countryCode === "86" ? WxBindStatus.SUBSCRIBE_AND_BIND : WxBindStatus.NO_SUBSCRIBE;

/** by patient id; the first member holds the family's main card */
const families = [["patient-li", "patient-chen"]];

/** The ids of the patient's family; empty if he has none. */
export const familyOf = ({ id }: Patient): string[] => families.find((family) => family.includes(id)) ?? [];

export function familyRoleOf(patient: Patient): FamilyRoleEnum {
  const [holder] = familyOf(patient);
  if (!holder) return FamilyRoleEnum.SINGLE_FAMILY;
  return holder === patient.id ? FamilyRoleEnum.FAMILY_MAIN_CARD_MEMBER : FamilyRoleEnum.FAMILY_MEMBER;
}
