/*
 * Turns a stored medical record into titled rows for reading. The written fields come first as a
 * list; eye findings are then put into it, and texts about single teeth replace the written rows
 * of the same title.
 */
import { StringUtils } from "@/base-ui/utils/string-utils";
import { TimeUtils } from "@/common-base-module/time-utils";
import { diagnosisNames } from "@/data/medical-record/diagnosis-names";
import type { MedicalRecord } from "@/data/medical-record/medical-record";
import type { DentistryMedicalRecordItem } from "@/data/medical-record/record-parts";

export interface PastRecordRow {
  title: string;
  content: string;
  /** shown instead of the content: texts about single teeth */
  teeth?: { toothNos: number[]; text: string }[];
}

const { readable } = StringUtils;

function toothRow<Value>(
  title: string,
  rows: DentistryMedicalRecordItem<Value>[] = [],
  textOf: (value: Value) => string,
): PastRecordRow[] {
  // Entries without a value, and those whose text turns out empty, drop out here; if none is left,
  // the title gets no row.
  const teeth = rows
    .map((row) => ({ toothNos: row?.toothNos ?? [], text: row?.value == null ? "" : readable(textOf(row.value)) }))
    .filter(({ text }) => text);
  return teeth.length > 0 ? [{ title, content: teeth.map(({ text }) => text).join("\n"), teeth }] : [];
}

/** The diagnoses of a dentist, each behind its teeth. */
export const toothDiagnoses = ({ extendDiagnosisInfos }: MedicalRecord): PastRecordRow[] =>
  toothRow("诊断", extendDiagnosisInfos, diagnosisNames);

/** The rows of a past visit's record, in the order in which it was written. Dentists' rows are about single teeth. */
export function pastRecordRows(record: MedicalRecord, isDentistry: boolean): PastRecordRow[] {
  const onset = TimeUtils.formatDate(record.symptomTime);
  const written = [
    ...(onset ? [{ title: "发病日期", content: onset }] : []),
    ...record.writtenFields.map(({ keyStr: title, content }) => ({ title, content: readable(content) })),
  ];
  const asWritten = (text: string) => text;
  const eyes = [
    { title: "眼部检查", content: record.eyeExaminationStr },
    { title: "戴镜史", content: readable(record.wearGlassesHistory) },
  ].filter(({ content }) => content);
  const diagnosis = written.findIndex(({ title }) => title === "诊断");
  // Without a diagnosis the index is -1, and the eye rows go to the end.
  written.splice(diagnosis < 0 ? written.length : diagnosis, 0, ...eyes);
  const byTooth = [
    ...toothRow("口腔检查", record.dentistryExaminations, asWritten),
    ...(isDentistry ? toothRow("辅助检查", record.auxiliaryExaminations, asWritten) : []),
    ...(isDentistry ? toothDiagnoses(record) : []),
    ...toothRow("治疗计划", record.treatmentPlans, asWritten),
    ...toothRow("处置", record.disposals, asWritten),
  ];
  // A title told by tooth must not appear twice. In a dental record with 主诉, 诊断 and 医嘱 and a
  // diagnosis by tooth, the written 诊断 is dropped and 主诉 and 医嘱 stay.
  const told = new Set(byTooth.map(({ title }) => title));
  const others = written.filter(({ title }) => !told.has(title));
  // Tooth rows go before the advice or prognosis, whichever comes first: with 主诉 and 医嘱 left, the
  // index is 1, so they land between the two.
  const end = others.findIndex(({ title }) => title === "医嘱" || title === "预后");
  return others.toSpliced(end < 0 ? others.length : end, 0, ...byTooth);
}
