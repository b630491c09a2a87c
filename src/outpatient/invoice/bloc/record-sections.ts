/*
 * Maps each event class for editing the record to a section, that is, to a function that opens a
 * page and one that writes its answer. The builders cover the common cases: textSection for plain
 * texts, rowSection for lists edited row by row, and section for the rest. Opening only reads the
 * record, and the answer reaches it through write alone. The two are separate so that a caller can
 * apply one answer to more than one record.
 */
import { TimePicker } from "@/base-ui/pickers/time-picker";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { diagnosesOf } from "@/data/medical-record/diagnosis-names";
import { diagnosisFromJson, type MedicalRecord } from "@/data/medical-record/medical-record";
import {
  DentistryMedicalRecordItem,
  type DiagnosisInfo,
  type OralExaminationItem,
} from "@/data/medical-record/record-parts";
import { addPiece } from "../../medical-record-page/record-pieces";
import * as events from "./invoice-events";
import { recordPages as pages } from "./record-pages";
import type { ToothField } from "./shared-teeth";

/** How a section of the medical record is edited. */
export interface Section {
  /** the list, where the section is edited row by row */
  toothField?: ToothField;
  /** nothing when the doctor closes the page */
  open(record: MedicalRecord, event: any): Promise<any>;
  /**
   * Must change nothing but the given record, which may be a copy. It is called only with an
   * answer, never for a closed page.
   */
  write(record: MedicalRecord, value: any, event: any): void;
}

/**
 * For sections that don't need the event. The type parameter makes sure that write takes what open
 * answers, which the "any" in Section no longer checks.
 */
function section<Value>(
  open: (record: MedicalRecord) => Promise<Value | undefined>,
  write: (record: MedicalRecord, value: Value) => void,
): Section {
  return { open, write };
}

type TextField =
  | ("chiefComplaint" | "presentHistory" | "pastHistory" | "familyHistory" | "allergicHistory" | "personalHistory")
  | ("physicalExamination" | "chineseExamination" | "tongue" | "pulse" | "syndrome" | "therapy")
  | ("syndromeTreatment" | "chinesePrescription" | "prognosis");

/** Line breaks are stored as marks, since other programs show the record as HTML. */
function textSection(field: TextField, open: (text: string) => Promise<string | undefined>): Section {
  // Both directions belong together: the page gets text without the marks, and the answer gets
  // them again before it is stored.
  return section(
    (record) => open(StringUtils.readable(record[field])),
    (record, text) => {
      record[field] = StringUtils.stringN2Br(text);
    },
  );
}

type Row<Value = string> = DentistryMedicalRecordItem<Value>;
type RowField = "auxiliaryExaminations" | "treatmentPlans" | "disposals" | "dentistryExaminations";

/**
 * The condition on Value ties the field to its content: rows of text fit the four row fields, and
 * rows of diagnoses only extendDiagnosisInfos.
 */
function rowSection<Value extends string | DiagnosisInfo[] = string>(
  field: Value extends string ? RowField : "extendDiagnosisInfos",
  open: (row: Row<Value>) => Promise<Row<Value> | undefined>,
): Section {
  return {
    toothField: field,
    // a copy: the sheet's own row stays as it is until the page is confirmed
    open: (_, { item }: events._EventSaveRow<Value>) =>
      open(Object.assign(new DentistryMedicalRecordItem<Value>(), item, { toothNos: [...(item?.toothNos ?? [])] })),
    write(record, row: Row<Value>, { index }: events._EventSaveRow<Value>) {
      const rows = (record[field] ?? []) as Row<Value>[];
      // A row with teeth but no text is kept. Only when both are missing does it count as empty.
      const isEmpty = !row.value?.length && !row.toothNos?.length;
      // Replaces, adds or removes, without changing the old list. With rows [a, b], index 1 and a
      // filled row c give [a, c]; an empty row at index 1 gives [a]. Without an index the start is
      // 2, where nothing is left to delete, so c is added: [a, b, c]. An empty new row changes
      // nothing.
      const next = rows.toSpliced(index ?? rows.length, 1, ...(isEmpty ? [] : [row]));
      Object.assign(record, { [field]: next });
    },
  };
}

/** Also writes the list of single diagnoses, by which other programs count them. */
export function writeDiagnosis(record: MedicalRecord, diagnosis: string): void {
  record.diagnosis = diagnosis;
  // doctors may number them: "1.感冒 2.咳嗽"
  const value = diagnosesOf(diagnosisFromJson(diagnosis), record.diagnosisInfos);
  // One row without teeth takes the place of all former rows. The value is worked out before this,
  // while record.diagnosisInfos can still be read in its former state.
  record.extendDiagnosisInfos = [{ toothNos: [], value }];
}

/** Adds a diagnosis to the others. */
export function takeDiagnosis(record: MedicalRecord, name: string): void {
  // Goes through writeDiagnosis so that the text and the list of single diagnoses stay in step. A
  // missing diagnosis counts as an empty text.
  writeDiagnosis(record, addPiece(record.diagnosis ?? "", name, StringUtils.specialComma));
}

/**
 * The keys are the classes themselves, and RecordEditing registers its handler for all of them. An
 * entry added here is therefore handled without further wiring. Each class can stand only once, as
 * a later entry would replace the earlier one.
 */
export const recordSections = new Map<typeof events._EventSaveSection, Section>([
  [events._EventSaveChiefComplaintInfo, textSection("chiefComplaint", pages.chiefComplaint)],
  [events._EventSavePresentHistoryInfo, textSection("presentHistory", (text) => pages.text("现病史", text))],
  [events._EventSavePastHistoryInfo, textSection("pastHistory", pages.pastHistory)],
  [events._EventSaveAllergicHistoryInfo, textSection("allergicHistory", pages.allergicHistory)],
  [events._EventPersonalHistoryInfo, textSection("personalHistory", pages.personalHistory)],
  [events._EventSaveFamilyHistoryInfo, textSection("familyHistory", (text) => pages.text("家族史", text))],
  [events._EventSavePhysicalExaminationInfo, textSection("physicalExamination", pages.physicalExamination)],
  [events._EventSaveChineseExaminationInfo, textSection("chineseExamination", (text) => pages.text("望闻切诊", text))],
  [events._EventSaveTongueInfo, textSection("tongue", (text) => pages.text("舌象", text))],
  [events._EventSavePulseInfo, textSection("pulse", (text) => pages.text("脉象", text))],
  [events._EventSaveSyndromeInfo, textSection("syndrome", pages.syndrome)],
  [events._EventSaveTherapyInfo, textSection("therapy", pages.therapy)],
  [events._EventSaveSyndromeTreatmentInfo, textSection("syndromeTreatment", (text) => pages.text("辨证论治", text))],
  [events._EventSaveChinesePrescriptionInfo, textSection("chinesePrescription", pages.chinesePrescription)],
  [events._EventSavePrognosisInfo, textSection("prognosis", (text) => pages.text("预后", text))],

  [
    events._EventSaveDentistryDiagnosisInfo,
    rowSection<DiagnosisInfo[]>("extendDiagnosisInfos", pages.dentistryDiagnosis),
  ],
  [events._EventSaveOralExaminationInfo, rowSection("dentistryExaminations", pages.dentistryExamination)],
  [events._EventSaveAuxiliaryExaminationInfo, rowSection("auxiliaryExaminations", pages.auxiliaryExamination)],
  [events._EventSaveTreatmentPlansInfo, rowSection("treatmentPlans", pages.treatmentPlan)],
  [events._EventSaveDisposalsInfo, rowSection("disposals", pages.disposal)],

  [events._EventSaveDiagnosisInfo, section(({ diagnosis }) => pages.diagnosis(diagnosis), writeDiagnosis)],
  [
    events._EventChangeOnsetTimeInfo,
    section(
      ({ symptomTime }) => TimePicker.show(symptomTime, { maxDate: new Date() }),
      (record, symptomTime) => {
        // The latest date is made anew each time the picker opens. Made once for the whole table,
        // it would stay at the time when this module was loaded.
        record.symptomTime = symptomTime;
      },
    ),
  ],
  [
    events._EventSaveObstetricalHistoryInfo,
    section(
      ({ obstetricalEntries }) => pages.obstetricalHistory(obstetricalEntries),
      (record, history) => {
        // The page starts from obstetricalEntries, but the answer is stored in obstetricalHistory.
        record.obstetricalHistory = history;
      },
    ),
  ],
  [
    events._EventSaveEpidemiologicalHistoryInfo,
    section(
      (record) => pages.epidemiologicalHistory(record.__EpidemiologicalHistoryObj),
      (record, history) => {
        // The answer is already JSON text and is stored without marks for line breaks. The page
        // was given the object form.
        record.epidemiologicalHistory = history;
      },
    ),
  ],
  [
    events._EventSaveDefaultOralExaminationInfo,
    section(
      ({ oralExamination }) => pages.oralExamination(StringUtils.jsonList<OralExaminationItem>(oralExamination)),
      (record, findings) => {
        // Stored as the JSON text that the page answers. When the page opens, jsonList makes a
        // list of it.
        record.oralExamination = findings;
      },
    ),
  ],
  [
    events._EventUpdateDoctorAdvices,
    section(
      ({ doctorAdvice }) => pages.doctorAdvice(StringUtils.readable(doctorAdvice)),
      (record, advice) => {
        // Joining first and replacing afterwards also catches line breaks inside an entry: ["a",
        // "b\nc"] becomes "a<br>b<br>c".
        record.doctorAdvice = advice.join("\n").replaceAll("\n", "<br>");
      },
    ),
  ],
]);
