/*
 * Finds the price of a visit in two steps: the unit prices come from the doctor list or, failing
 * that, from a request, and the doctor's fee rule for the category then decides how a revisit is
 * priced. A failed request is ignored, and without a unit price there is no result.
 */
import { RegistrationDataProvider } from "@/registration/data/doctor-list";
import type { RegistrationDoctorEnableCategories } from "@/registration/data/fee-records";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import { RegistrationCategory, type RegistrationRevisitStatus } from "@/registration/data/registration-codes";
import type { GetOutpatientRevisitStatusRsp } from "@/registration/data/registration-replies";
import { ownFeeRules, pricesOf, regularFee } from "@/registration/data/sheet-fee";

export interface PricedVisit {
  doctorId?: string | undefined;
  departmentId?: string | undefined;
  revisitStatus?: RegistrationRevisitStatus | undefined;
  registrationCategory?: RegistrationCategory | undefined;
  /** the day of the visit */
  day?: Date | undefined;
  /** the patient's last visit to the doctor, when there was one */
  history?: GetOutpatientRevisitStatusRsp | undefined;
}

/** The regular price of a visit; undefined if it can't be determined. */
export async function visitFee(
  visit: PricedVisit,
  categories: RegistrationDoctorEnableCategories | undefined,
): Promise<number | undefined> {
  const { doctorId = "", departmentId = "", registrationCategory = RegistrationCategory.ordinary } = visit;
  const departments = await RegistrationDataProvider.getDoctorList().catchIgnore();
  const department = departments?.find((one) => one.departmentId === departmentId);
  const doctor = department?.doctors?.find((one) => one.doctorId === doctorId);
  const fees =
    (doctor && pricesOf(doctor, registrationCategory)) ??
    (await RegistrationAgent.getRegistrationReturnVisitFee({ doctorId, departmentId }).catchIgnore());
  // A price of 0 passes, as a free visit is a valid result.
  if (fees?.regUnitPrice === undefined) return undefined;
  const rule = ownFeeRules(categories, visit).find(
    (entry) => (entry.registrationCategory ?? RegistrationCategory.ordinary) === registrationCategory,
  );
  // If there is a rule its days count, even when it sets none and 0 results; the days in fees
  // apply just without a rule.
  const effectiveDays = (rule ?? fees).revisitedFeeCustomUseRule?.effectiveDays ?? 0;
  // Without a history the last visit counts as long ago.
  const isLongAgo = visit.history?.isFirstRevisitWithinDays({ reserveDate: visit.day, effectiveDays }) ?? true;
  const { regUnitPrice, revisitedRegUnitPrice } = fees;
  // Spread after the rule, these prices win. A missing revisit price is left out, since an
  // undefined one would erase the rule's.
  const prices = { regUnitPrice, ...(revisitedRegUnitPrice !== undefined && { revisitedRegUnitPrice }) };
  return regularFee({ ...rule, ...prices }, visit.revisitStatus, isLongAgo);
}
