/*
 * Shows who a sheet is for and who ordered it, and lets the user change the patient, the doctor
 * and the diagnosis. The values come from the bloc's current state, which must already have
 * `detailData`. A row opens a page to choose or type, waits for its answer and then sends a
 * request to the bloc.
 */
import type { ReactNode } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { openLate } from "@/base-ui/toast/load-to-open";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { recordPages } from "@/outpatient/invoice/bloc/record-pages";
import { userCenter } from "@/user-center/user-center";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import { PatientCardContent } from "@/views/patient/patient-card";
import { VisitHistoryItem } from "@/views/patient/visit-history-item";
import type { ExecuteCreateSheetBloc } from "./execute-create-sheet-bloc";

/** The card with the patient, the doctor, the diagnosis and the seller. */
export function PeopleCard({ bloc }: { bloc: ExecuteCreateSheetBloc }): ReactNode {
  const { detailData, patientSwitchable, showErrorHint, canViewDiagnoseHistory, diagnoseCount } = bloc.currentState;
  // These defaults apply to `undefined` alone: the signed-in employee stands in for a missing
  // seller, and below, the sheet's own diagnosis for one missing in the therapy sheet.
  const { patient, therapySheet, sellerName = userCenter.employee?.name } = detailData!;
  const { doctorId, doctorName, departmentId, departmentName, diagnosis = detailData!.diagnosis } = therapySheet ?? {};

  const chooseDoctor = async () => {
    const searchHint = "输入开单人姓名或姓名字母搜索";
    const doctor = await openLate(
      () => import("@/charge/employee-search/employee-search-page"),
      ({ EmployeeSearchPage }) => EmployeeSearchPage.show({ searchHint, employeeId: doctorId, departmentId }),
    );
    // Without a chosen doctor, the present one stays.
    if (doctor) await bloc.requestUpdateDoctor(doctor);
  };
  const enterDiagnosis = async () => {
    const text = await recordPages.diagnosis(diagnosis);
    // Compared with `undefined` rather than tested for truth, so that an empty text still goes
    // through and clears the diagnosis.
    if (text !== undefined) await bloc.requestUpdateDiagnosis(text);
  };

  // The seller's name is shown if doctor and department give no text. The visit history needs a
  // patient with an id, so it is absent for one who was just typed in.
  return (
    <SheetCard>
      <PatientCardContent
        patient={patient}
        patientSwitchable={patientSwitchable}
        showErrorHint={showErrorHint}
        type={HistoryPermissionModuleType.execution}
        onChange={(chosen) => bloc.requestUpdatePatient(chosen)}
      />
      <MedicalRecordItem
        title="开单人"
        content={joinTexts([doctorName, departmentName], " ") || sellerName}
        onClick={chooseDoctor}
      />
      <MedicalRecordItem title="诊断" content={diagnosis} onClick={enterDiagnosis} />
      {canViewDiagnoseHistory && patient?.id && <VisitHistoryItem patient={patient} count={diagnoseCount} />}
    </SheetCard>
  );
}
