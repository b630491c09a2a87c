/*
 * Draws the medical record of a past visit as a card of titled rows, or nothing when there is
 * nothing to show. `pastRecordRows` turns the record into rows of text or of tooth entries, and
 * the oral examination, questionnaires and pictures follow them. Tooth entries share one column
 * width that is worked out here and passed down.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { ImageUpdateView } from "@/base-ui/widgets/images/image-update-view";
import { commonToothWidth } from "@/base-ui/widgets/tooth/tooth-numbers";
import { AttachmentItem } from "@/data/attachment-item";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { Sizes } from "@/theme/sizes";
import { userCenter } from "@/user-center/user-center";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { hasContent } from "../invoice/bloc/written-record";
import { QuestionSheetChip } from "../invoice/page/medical-record-group";
import { OralExamination } from "../invoice/page/oral-examination";
import { DentistryMedicalRecordItem } from "../invoice/page/record-cells";
import { type PastRecordRow, pastRecordRows } from "./record-rows";

/** The medical record of a past visit, with its pictures and questionnaires. */
export function PastMedicalRecord({ sheet }: { sheet: OutpatientInvoiceDetail }): ReactNode {
  // The defaults let a sheet without a record pass through the same code; it can still have
  // questionnaires to show.
  const { medicalRecord: record = new MedicalRecord(), questionSheets = [] } = sheet;
  const { attachments = [], oralExamination } = record;
  const rows = pastRecordRows(record, !!userCenter.clinic?.isDentistryClinic);
  // The lengths are added to test three lists at once. The oral examination isn't in any of them
  // and needs its own check, or a record holding nothing else would disappear.
  if (rows.length + attachments.length + questionSheets.length === 0 && !hasContent(oralExamination)) return null;
  const teeth = rows.flatMap((row) => row.teeth ?? []);
  // Measured over the teeth of all rows together, so that texts line up across rows and not just
  // within one.
  const width = commonToothWidth(teeth.map(({ toothNos }) => toothNos));
  return (
    <SheetCard title="病历">
      {rows.map((row) => (
        <MedicalRecordItem
          key={row.title}
          title={row.title}
          content={row.content}
          contentView={row.teeth && <Teeth teeth={row.teeth} width={width} />}
        />
      ))}
      {!!oralExamination && hasContent(oralExamination) && (
        <MedicalRecordItem title="口腔检查" contentView={<OralExamination text={oralExamination} />} />
      )}
      {questionSheets.length > 0 && <MedicalRecordItem title="问诊单" contentView={questionSheetChips(sheet)} />}
      {attachments.length > 0 && (
        <MedicalRecordItem
          title="附件"
          contentView={
            <ImageUpdateView
              imageList={attachments.map((attachment) => attachment ?? new AttachmentItem())}
              imageSize={Sizes.dp46}
            />
          }
        />
      )}
    </SheetCard>
  );
}

/**
 * Outside dental clinics an entry without tooth numbers gets undefined instead of an empty list;
 * in a dental clinic the empty list is passed on as it is.
 */
const Teeth = ({ teeth, width }: { teeth: NonNullable<PastRecordRow["teeth"]>; width: number }): ReactNode =>
  teeth.map(({ toothNos, text }, index) => (
    <DentistryMedicalRecordItem
      key={index}
      toothNos={toothNos.length > 0 || userCenter.clinic?.isDentistryClinic ? toothNos : undefined}
      content={text}
      width={width}
    />
  ));

/**
 * Called as a plain function with the sheet, after the caller has made sure there is at least one
 * questionnaire.
 */
const questionSheetChips = ({ questionSheets = [] }: OutpatientInvoiceDetail): ReactNode => (
  <View style={{ flexDirection: "row", flexWrap: "wrap", gap: Sizes.dp8 }}>
    {questionSheets.map(({ id, name }) => (
      <QuestionSheetChip key={id} name={name} />
    ))}
  </View>
);
