import { JsonMapper } from "@/common-base-module/json-mapper";
import { PsychotropicNarcoticEmployee } from "@/data/patient/patient";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { PrescriptionWesternForm } from "../data/prescription/prescription-forms";
import { formsOf, linesOfForm } from "../utils/sheet-forms";
import type { NarcoticInfo, NarcoticInfoOptions } from "./jing-ma-prescription-required-page-bloc";

/**
 * Whether the sheet has unpaid controlled medicines but doesn't name the people for them, or names those of another
 * patient.
 */
export function lacksNarcoticPeople(sheet: OutpatientInvoiceDetail): boolean {
  const { patient, psychotropicNarcoticEmployee: agent } = sheet;
  const isForAnother = !!agent?.patient?.id && agent.patient.id !== patient?.id;
  if (agent && !isForAnother) return false;
  return formsOf(sheet).some(
    (form) =>
      form instanceof PrescriptionWesternForm &&
      form.isNeedPsychotropicNarcoticEmployee &&
      linesOfForm(form).some(({ chargeStatus }) => !chargeStatus),
  );
}

/** Asks who takes a sheet's controlled medicines and who fetches them. False if the doctor cancels. */
export async function nameNarcoticPeople(
  sheet: OutpatientInvoiceDetail,
  ask: (options: NarcoticInfoOptions) => Promise<NarcoticInfo | undefined>,
): Promise<boolean> {
  const named = await ask({
    patientInfo: sheet.patient,
    agentInfo: sheet.psychotropicNarcoticEmployee,
    // the patient of a registered visit can't be changed
    canChangePatient: !sheet.patientOrderId,
  });
  if (!named) return false;
  const { patientInfo: patient, agentInfo } = named;
  const agent = JsonMapper.deserialize(PsychotropicNarcoticEmployee, agentInfo);
  Object.assign(sheet, { patient, psychotropicNarcoticEmployee: Object.assign(agent, { patient }) });
  return true;
}
