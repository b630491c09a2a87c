/*
 * Estimates the registration fee for a doctor the patient might change to. Revisit status and day
 * come from the bill's existing registration, the history from the patient's earlier visits to
 * that doctor, and visitFee combines them with the doctor's categories.
 */
import { visitFee } from "@/outpatient/doctor-picker/visit-fee";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import type { ChargeInvoiceDetailData } from "../../data/charge-records";

/** What the patient would pay if this visit were to another doctor: who comes again may pay less. */
export async function visitPrice(
  { patientOrderId, patient }: ChargeInvoiceDetailData,
  doctor: { doctorId: string; departmentId: string },
): Promise<number> {
  const [registration, history, categories] = await Promise.all([
    patientOrderId ? registrationOf(patientOrderId).catchIgnore() : undefined,
    patient?.id
      ? RegistrationAgent.getOutpatientRevisitStatus({ patientId: patient.id, doctorId: doctor.doctorId }).catchIgnore()
      : undefined,
    RegistrationAgent.getRegistrationDoctorEnableCategories(doctor).catchIgnore(),
  ]);
  const { revisitStatus, registrationFormItem } = registration ?? {};
  // Without a registration, revisitStatus and day are undefined and the fee is worked out from the
  // rest.
  const visit = { ...doctor, revisitStatus, history, day: registrationFormItem?.reserveDate };
  const price = await visitFee(visit, categories);
  // Only undefined counts as failure; a fee of 0 is returned as a price.
  if (price === undefined) throw new Error("查不到该医生的挂号费");
  return price;
}

async function registrationOf(patientOrderId: string) {
  // Only the first registration in the list is used.
  const [registration] = await RegistrationAgent.queryRegistrationListByPatientOrderId(patientOrderId);
  const id = registration?.registrationSheetId;
  return id ? RegistrationAgent.getRegistrationDetail(id) : undefined;
}
