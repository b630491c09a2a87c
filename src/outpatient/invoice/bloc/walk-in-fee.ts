import { RegistrationAgent } from "@/registration/data/registration-agent";
import { regularFee } from "@/registration/sheet/sheet-fee";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";

/** Nobody at the front desk has settled what the visit costs. */
export const isWalkIn = ({ registration, isOnline, isWaitVisit }: OutpatientInvoiceDetail): boolean =>
  isWaitVisit && !registration && isOnline !== 1;

/** What an ordinary registration with the sheet's doctor would cost. Nothing when that can't be told. */
export async function walkInFee(sheet: OutpatientInvoiceDetail): Promise<number | undefined> {
  const { doctorId, departmentId, revisitStatus, patient, created } = sheet;
  if (!doctorId || !patient?.name) return undefined;
  const patientId = patient.id;
  const [categories, revisit] = await Promise.all([
    RegistrationAgent.getRegistrationDoctorEnableCategories({ doctorId, departmentId }).catchIgnore(),
    patientId ? RegistrationAgent.getOutpatientRevisitStatus({ patientId, doctorId }).catchIgnore() : undefined,
  ]);
  const rule = categories?.registrationFees?.find(({ registrationCategory }) => !registrationCategory);
  if (!rule) return undefined;
  const effectiveDays = rule.revisitedFeeCustomUseRule?.effectiveDays ?? 0;
  const isLongAgo = revisit?.isFirstRevisitWithinDays({ reserveDate: created, effectiveDays }) ?? true;
  return regularFee(rule, revisitStatus, isLongAgo);
}
