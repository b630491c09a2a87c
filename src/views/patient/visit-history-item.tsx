import type { ReactNode } from "react";
import { openLate } from "@/base-ui/toast/load-to-open";
import type { Patient } from "@/data/patient/patient";
import { MedicalRecordItem } from "./medical-record-item";

interface Props {
  patient: Patient;
  /** how often the patient has been here */
  count?: number | undefined;
}

/** A row of a sheet that leads to the patient's earlier visits. */
export const VisitHistoryItem = ({ patient, count }: Props): ReactNode => (
  <MedicalRecordItem
    title="就诊历史"
    content={count === undefined ? undefined : `${count}次`}
    onClick={() => void show(patient)}
  />
);

async function show(patient: Patient): Promise<void> {
  await openLate(
    () => import("@/outpatient/invoice/bloc/sheet-pages"),
    ({ sheetPages }) => sheetPages.history({ patient, viewOnly: true }),
  );
}
