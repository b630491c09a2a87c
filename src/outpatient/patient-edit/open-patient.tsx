import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { loadToOpen } from "@/base-ui/toast/load-to-open";
import { mergePresent } from "@/common-base-module/merge";
import { isNobody, type Patient } from "@/data/patient/patient";
import { CrmAgent } from "@/patients/data/crm-agent";
import { PatientDetailEditPage } from "./patient-detail-edit-page";
import type { PatientEditOptions } from "./patient-edit-page-bloc";
import { PatientSearchPage } from "./patient-search-page";

/**
 * Opens the current file of a sheet's patient, or the search if the sheet has no patient. Answers with the patient to
 * use from now on; undefined if the sheet keeps its own.
 */
export async function openPatient(
  patient: Patient | undefined,
  options: Omit<PatientEditOptions, "patient">,
): Promise<Patient | undefined> {
  if (!patient || isNobody(patient)) return PatientSearchPage.show(options);
  const current = await latest(patient);
  return current && KIVNavigator.navigateToPage(<PatientDetailEditPage {...options} patient={current} />);
}

/** Loads the file again, because others may have changed it since the sheet was opened. */
async function latest(patient: Patient): Promise<Patient | undefined> {
  const { id } = patient;
  if (!id) return patient;
  const file = await loadToOpen(() => CrmAgent.getPatientById(id));
  return file && mergePresent(patient, file);
}
