import { StringUtils } from "@/base-ui/utils/string-utils";
import { fromJsonToDate, JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { AttachmentItem } from "@/data/attachment-item";
import { infectiousDiseases } from "@/data/medicine/infectious-diseases";
import { MedicalRecordUtils } from "./medical-record-utils";
import {
  DentistryMedicalRecordItem,
  type DiagnosisInfo,
  EpidemiologicalHistoryObj,
  type EyeExaminationItem,
  InfectiousDiseases,
  type ObstetricalHistory,
} from "./record-parts";

/** What a doctor writes down about one visit. */
export class MedicalRecord {
  id?: string;
  chiefComplaint?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  symptomTime?: Date;
  presentHistory?: string;
  pastHistory?: string;
  familyHistory?: string;
  allergicHistory?: string;
  personalHistory?: string;
  birthHistory?: string;
  wearGlassesHistory?: string;
  /** the service may send the list as JSON text */
  obstetricalHistory?: (string | ObstetricalHistory)[] | string;
  /** JSON text of an `EpidemiologicalHistoryObj`; in older records of its questions alone, or free text */
  epidemiologicalHistory?: string;
  physicalExamination?: string;
  chineseExamination?: string;
  tongue?: string;
  pulse?: string;
  /** JSON text of a list */
  oralExamination?: string;
  eyeExamination?: { items?: EyeExaminationItem[] };
  diagnosis?: string;
  syndromeTreatment?: string;
  syndrome?: string;
  therapy?: string;
  chinesePrescription?: string;
  prognosis?: string;
  /** several advices are joined by "<br>" */
  doctorAdvice?: string;

  // rows with the teeth that they are about
  @JsonProperty({ type: Array, clazz: DentistryMedicalRecordItem })
  extendDiagnosisInfos?: DentistryMedicalRecordItem<DiagnosisInfo[]>[];
  @JsonProperty({ type: Array, clazz: DentistryMedicalRecordItem })
  dentistryExaminations?: DentistryMedicalRecordItem[];
  @JsonProperty({ type: Array, clazz: DentistryMedicalRecordItem })
  auxiliaryExaminations?: DentistryMedicalRecordItem[];
  @JsonProperty({ type: Array, clazz: DentistryMedicalRecordItem })
  treatmentPlans?: DentistryMedicalRecordItem[];
  @JsonProperty({ type: Array, clazz: DentistryMedicalRecordItem })
  disposals?: DentistryMedicalRecordItem[];

  @JsonProperty({ type: Array, clazz: AttachmentItem })
  attachments?: AttachmentItem[];
  /** taken at registration */
  @JsonProperty({ type: Array, clazz: AttachmentItem })
  preDiagnosisAttachments?: AttachmentItem[];

  // on the charge forms of an outside pharmacy
  doctorId?: string;
  doctorName?: string;
  comment?: string;

  get auxiliaryExamination(): string | undefined {
    return valuesText(this.auxiliaryExaminations);
  }

  get treatmentPlansStr(): string | undefined {
    return valuesText(this.treatmentPlans);
  }

  get disposalsStr(): string | undefined {
    return valuesText(this.disposals);
  }

  /** the diagnoses of all rows */
  get diagnosisInfos(): DiagnosisInfo[] {
    return (this.extendDiagnosisInfos ?? []).flatMap((row) => row?.value ?? []);
  }

  get showDentistryDiagnosisInfosText(): string {
    const names = (row: DentistryMedicalRecordItem<DiagnosisInfo[]>) => (row?.value ?? []).map(({ name }) => name);
    return (this.extendDiagnosisInfos ?? []).map((row) => names(row).filter(Boolean).join("、")).join(";");
  }

  get dentistryExaminationsStr(): string | undefined {
    return this.dentistryExaminations
      ?.map((row) => (row?.toothNos ?? []).join("、") + (row?.value ? ` ${row.value}` : ""))
      .join("");
  }

  get eyeExaminationStr(): string {
    return MedicalRecordUtils.getEyeExaminationStr(this.eyeExamination?.items);
  }

  /** The history as JSON text of a list of texts, the typed entries written out. */
  get obstetricalHistoryDisplay(): string | undefined {
    const history = this.obstetricalHistory;
    const entries = typeof history === "string" ? parseJson(history) : history;
    if (!Array.isArray(entries)) return typeof history === "string" ? history : undefined;
    const texts = entries.map((entry) => MedicalRecordUtils.transObstetricalHistory([entry])).filter(Boolean);
    return texts.length > 0 ? JSON.stringify(texts) : undefined;
  }

  get __EpidemiologicalHistoryObj(): EpidemiologicalHistoryObj | undefined {
    const text = this.epidemiologicalHistory;
    if (!text) return undefined;
    const history = { patientChecked: false, attendantChecked: false, suspiciousList: [], symptomList: [] };
    return JsonMapper.deserialize(EpidemiologicalHistoryObj, { ...history, ...epidemiologicalMembers(text) });
  }

  get displayEpidemiologicalHistory(): string {
    const text = this.epidemiologicalHistory ?? "";
    const stored = parseJson(text);
    if (stored === undefined) return text;
    if (!Array.isArray(stored))
      return MedicalRecordUtils.getEpidemiologicalHistoryStr(this.__EpidemiologicalHistoryObj);
    const answers: Record<number, string> = { 1: "（是）", 0: "（否）" };
    return stored.map((item) => (item?.label ?? "") + (answers[item?.value] ?? "")).join("；");
  }

  get includeInfectiousDiseasesList(): InfectiousDiseases {
    const diagnosed = new Set(this.diagnosisInfos.map(({ name }) => name));
    const found = new InfectiousDiseases();
    found.classA = infectiousDiseases.classA.filter((name) => diagnosed.has(name));
    found.classB = infectiousDiseases.classB.filter((name) => diagnosed.has(name));
    found.classC = infectiousDiseases.classC.filter((name) => diagnosed.has(name));
    return found;
  }

  /** What is written in the record's fields, without the empty ones. */
  get writtenFields(): { keyStr: string; content: string }[] {
    return MedicalRecordUtils.MedicalRecordKey.map(({ key, keyStr }) => ({
      keyStr,
      content: this.summaryOf(key) ?? "",
    })).filter(({ content }) => content);
  }

  /** The whole record in one line. */
  get medicalRecordDisplayName(): string {
    return this.writtenFields.map(({ keyStr, content }) => `[${keyStr}] ${content}`).join(",");
  }

  private summaryOf(key: (typeof MedicalRecordUtils.MedicalRecordKey)[number]["key"]): string | undefined {
    if (key === "obstetricalHistoryDisplay") return StringUtils.getObstetricalHistoryStr(this[key]);
    const isStructured = key === "epidemiologicalHistory";
    // advices are joined by markup, too
    return StringUtils.stringBr2N(
      isStructured ? MedicalRecordUtils.getEpidemiologicalHistoryStr(this.__EpidemiologicalHistoryObj) : this[key],
    );
  }
}

/** "1." before an entry, with the separators before it; 38.5 is no numbering. */
const numbering = /[,，、;]*\d+\.(?!\d)\s*/;

/** A diagnosis that is held as a list, as its JSON text or as a numbered text, as one text. */
export function diagnosisFromJson(value: unknown): string {
  const diagnosis = StringUtils.isJSON(value) ? JSON.parse(value) : value;
  const parts = typeof diagnosis === "string" ? diagnosis.split(numbering).filter(Boolean) : diagnosis;
  return Array.isArray(parts) ? parts.join(StringUtils.specialComma) : "";
}

function valuesText(rows: DentistryMedicalRecordItem[] | undefined): string | undefined {
  return rows
    ?.map((row) => row?.value)
    .filter(Boolean)
    .join(StringUtils.specialComma);
}

function epidemiologicalMembers(text: string): object {
  const stored = parseJson(text);
  // some clients let the doctor write freely
  if (stored === undefined) return { symptomList: [{ label: text }] };
  if (Array.isArray(stored)) return { symptomList: stored };
  return typeof stored === "object" ? { ...stored } : {};
}

/** Nothing when the text is no JSON. */
function parseJson(text: string | undefined): unknown {
  try {
    return JSON.parse(text ?? "");
  } catch {
    return undefined;
  }
}
