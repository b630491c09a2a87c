/*
 * Lists the examinations of a visit as tappable rows in a block of the medical record. An effect
 * loads the list for the patient order and listens for messages about the sheet, so that new
 * orders can appear while the page is open. The result is kept in component state, and a tap
 * passes the row's id and type to the caller, which decides what to open.
 */
import { View } from "@host";
import { type ReactNode, useEffect, useState } from "react";
import { filter } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { readWithNews } from "@/bloc/page-news";
import { ExaminationsAgent } from "@/data/examination/examinations-agent";
import type { ExamItems } from "@/data/medical-record/record-parts";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";

interface Props {
  sheetId: string | undefined;
  patientOrderId: string | undefined;
  onOpen: (examinationSheetId: string | undefined, type: number | undefined) => void;
}

/** The examinations that were ordered on this visit, each with its report. A colleague may order more. */
export function InspectionReports({ sheetId, patientOrderId, onOpen }: Props): ReactNode {
  const [examinations, setExaminations] = useState<ExamItems[]>([]);
  useEffect(() => {
    // Empties the list, so that rows of a former visit don't remain when there is no order to ask
    // for.
    if (!patientOrderId) return setExaminations([]);
    const read = () => ExaminationsAgent.getOutpatientExaminationsListByPatientOrderId(patientOrderId);
    const orders = onlineMessageManager.outpatientMsgObserver.pipe(filter(({ id }) => id === sheetId));
    // A missing reply or one without examItems counts as an empty list.
    const subscription = readWithNews(read, orders).subscribe((reply) => setExaminations(reply?.examItems ?? []));
    // Runs on unmount and before the effect starts again, so a late reply for the former visit
    // can't overwrite the new list.
    return () => subscription.unsubscribe();
  }, [sheetId, patientOrderId]);
  // Must stay below the hooks, which React needs in the same order at each render.
  if (examinations.length === 0) return null;
  const reports = (
    <View style={{ marginVertical: -Sizes.dp7 }}>
      {examinations.map(({ examinationSheetId, examinationName, type }) => (
        <KivView
          key={examinationSheetId}
          style={{ ...KIVStyles.rowAlignCenterSpaceBetween, minHeight: Sizes.dp36 }}
          onClick={() => onOpen(examinationSheetId, type)}
        >
          <KivText style={TextStyles.t16NM}>{examinationName}</KivText>
          <RightArrowView />
        </KivView>
      ))}
    </View>
  );
  return <MedicalRecordItem title="检查报告" contentView={reports} />;
}
