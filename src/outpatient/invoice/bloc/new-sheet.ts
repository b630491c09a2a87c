import { MedicalRecord } from "@/data/medical-record/medical-record";
import { Patient } from "@/data/patient/patient";
import { RegistrationRevisitStatus } from "@/registration/data/registration-codes";
import { userCenter } from "@/user-center/user-center";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import type { SheetDoctor } from "./invoice-state";

/** A new sheet for a patient without registration. */
export const newSheet = (): OutpatientInvoiceDetail =>
  Object.assign(new OutpatientInvoiceDetail(), {
    clinicId: userCenter.clinic?.clinicId,
    patient: new Patient(),
    medicalRecord: new MedicalRecord(),
    revisitStatus: RegistrationRevisitStatus.first,
    registrationFee: 0,
    created: new Date(),
  });

/**
 * Who sees a patient without registration. A doctor does it himself, in the department of the last time. For other
 * employees it is the doctor chosen last.
 */
export function usualDoctor(doctors: readonly SheetDoctor[], recent?: SheetDoctor): SheetDoctor {
  const own = doctors.filter(({ doctorId }) => doctorId === userCenter.employee?.id);
  const known = own.length > 0 ? own : doctors;
  const isRecent = ({ doctorId, departmentId }: SheetDoctor) =>
    doctorId === recent?.doctorId && departmentId === recent?.departmentId;
  const { doctorId, departmentId } = known.find(isRecent) ?? own[0] ?? {};
  return { doctorId, departmentId };
}
