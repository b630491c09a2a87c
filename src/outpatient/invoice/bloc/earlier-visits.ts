/*
 * Opens the patient's earlier visits and takes over what the doctor picks there. Prescriptions go
 * to `addCopies`, any other choice copies the medical record. A record is merged field by field
 * into the open one, after a question if it would replace text that is already written.
 */
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { actionEvent } from "@/bloc/bloc";
import type { MedicalRecord } from "@/data/medical-record/medical-record";
import { OutpatientHistoryDialogAction } from "../../data/history-choice";
import { OutpatientHistoryPagType } from "../../visit-history/history-kind";
import { addCopies } from "./added-copies";
import * as events from "./invoice-events";
import type { OpenVisit } from "./open-visit";
import { writeDiagnosis } from "./record-sections";
import { sheetPages as pages } from "./sheet-pages";
import { contentsOf, replacesContents } from "./written-record";

/** What was written or prescribed earlier is taken over. */
export class EarlierVisits {
  constructor(private readonly visit: OpenVisit) {}

  @actionEvent(events._EventNavToHistoryDialog)
  async choose(): Promise<void> {
    const { visit } = this;
    const { patient, getRevisitStatusName, isOnline } = visit.sheet;
    // A patient without an id has no earlier visits that could be looked up.
    if (!patient?.id) return;
    const { caseHistory, visitHistory } = OutpatientHistoryPagType;
    const chosen = await pages.history({
      type: isOnline === 1 ? caseHistory : visitHistory,
      patient,
      revisitStatusName: getRevisitStatusName,
      disableAddPrescription: !visit.canEditOrders || visit.state.disableAddPrescription,
      disableUpdateMedicalRecord: !visit.canEditRecord,
    });
    if (!chosen?.outpatientData) return;
    if (chosen.action === OutpatientHistoryDialogAction.copyPrescription)
      return addCopies(visit, chosen.outpatientData, false);
    await this.copyRecord(chosen.outpatientData.medicalRecord);
  }

  private async copyRecord(past: MedicalRecord | undefined): Promise<void> {
    const { visit } = this;
    if (!past || !visit.canEditRecord) return;
    const contents = contentsOf(past);
    // today more may be known of allergies and lasting illnesses than then
    for (const field of ["pastHistory", "allergicHistory"] as const)
      if (visit.medicalRecord[field]) delete contents[field];
    if (replacesContents(visit.medicalRecord, contents)) {
      const answer = await showQueryDialog("替换已填写的病历？", "填写的内容将被所选病历替换", "替换");
      // The right to edit is checked again, because it may have been lost while the question was
      // open.
      if (answer !== DialogIndex.positive || !visit.canEditRecord) return;
    }
    // Fields that `contents` doesn't have keep today's text.
    Object.assign(visit.medicalRecord, contents);
    // older records have no list of their diagnoses
    if (contents.diagnosis && !contents.extendDiagnosisInfos) writeDiagnosis(visit.medicalRecord, contents.diagnosis);
    visit.recordChanged();
  }
}
