import { MedicalRecord } from "@/data/medical-record/medical-record";
import { Patient } from "@/data/patient/patient";
import { RegistrationRevisitStatus } from "@/registration/data/registration-codes";
import { userCenter } from "@/user-center/user-center";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import type { SheetDoctor } from "./invoice-state";

/**
 * A new sheet for a patient without registration. A doctor becomes its doctor, in the department of the last time. For
 * other employees it gets the doctor chosen last.
 */
export function newSheet(doctors: readonly SheetDoctor[], recent?: SheetDoctor): OutpatientInvoiceDetail {
  const own = doctors.filter(({ doctorId }) => doctorId === userCenter.employee?.id);
  const known = own.length > 0 ? own : doctors;
  const isRecent = ({ doctorId, departmentId }: SheetDoctor) =>
    doctorId === recent?.doctorId && departmentId === recent?.departmentId;
  const doctor = known.find(isRecent) ?? own[0];
  const { doctorId, doctorName, departmentId, departmentName } = doctor ?? {};
  return Object.assign(new OutpatientInvoiceDetail(), {
    clinicId: userCenter.clinic?.clinicId,
    doctorId,
    doctorName,
    departmentId,
    departmentName,
    patient: new Patient(),
    medicalRecord: new MedicalRecord(),
    revisitStatus: RegistrationRevisitStatus.first,
    registrationFee: 0,
    created: new Date(),
  });
}
