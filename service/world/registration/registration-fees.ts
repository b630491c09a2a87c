import {
  DEFAULT_DOCTOR_ID,
  RegistrationCategory,
  RegistrationDiffForRevisitedType,
  RegistrationRevisitStatus,
} from "../../../src/registration/data/registration-codes";
import { examplePeople } from "../people/example-people";
import type { Department, Member } from "../people/people";

/** A doctor's fees for one category. */
export interface FeeRule {
  registrationCategory: RegistrationCategory;
  isDiffForRevisited: RegistrationDiffForRevisitedType;
  regUnitPrice: number;
  revisitedRegUnitPrice: number;
  /** patients who return within this number of days pay the second fee */
  revisitedFeeCustomUseRule?: { effectiveDays: number };
}

const { ordinary, expert, convenience } = RegistrationCategory;
const { feesUniform, feesDifferByVisit, shortRevisitsDifferent } = RegistrationDiffForRevisitedType;

const uniform = (registrationCategory: RegistrationCategory, price: number): FeeRule => ({
  registrationCategory,
  isDiffForRevisited: feesUniform,
  regUnitPrice: price,
  revisitedRegUnitPrice: price,
});

/**
 * The categories and fees of each doctor, the ordinary category first. All other doctors have the fee in `ofAnyDoctor`.
 */
const rules: Record<string, FeeRule[]> = {
  [examplePeople.doctor.id]: [uniform(ordinary, 15), uniform(expert, 30)],
  [examplePeople.travellingDoctor.id]: [
    {
      registrationCategory: ordinary,
      isDiffForRevisited: feesDifferByVisit,
      regUnitPrice: 20,
      revisitedRegUnitPrice: 15,
    },
  ],
  [examplePeople.owner.id]: [
    {
      registrationCategory: ordinary,
      isDiffForRevisited: shortRevisitsDifferent,
      regUnitPrice: 10,
      revisitedRegUnitPrice: 0,
      revisitedFeeCustomUseRule: { effectiveDays: 3 },
    },
    uniform(expert, 25),
    uniform(convenience, 2),
  ],
};
const ofAnyDoctor = [uniform(ordinary, 10)];

export const feeRulesOf = (doctor: Member | undefined): FeeRule[] => rules[doctor?.employee.id ?? ""] ?? ofAnyDoctor;

/** The regular fee of a visit. */
export function registrationFee(
  doctor: Member | undefined,
  category: RegistrationCategory,
  revisitStatus: RegistrationRevisitStatus,
): number {
  const all = feeRulesOf(doctor);
  const rule = all.find(({ registrationCategory }) => registrationCategory === category) ?? all[0]!;
  return revisitStatus === RegistrationRevisitStatus.again ? rule.revisitedRegUnitPrice : rule.regUnitPrice;
}

/** A doctor's fees in the client's form. */
export const feeRecords = (doctor: Member | undefined, department: Department | undefined) =>
  feeRulesOf(doctor).map((rule) => ({
    ...rule,
    doctorId: doctor?.employee.id ?? DEFAULT_DOCTOR_ID,
    departmentId: department?.id,
  }));
