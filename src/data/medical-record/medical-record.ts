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

/** What a doctor records about a visit. */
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
  /** JSON of an `EpidemiologicalHistoryObj`. In older records it is JSON of only its questions, or free text. */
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

  // entries with the teeth that they concern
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
  /** pictures taken at registration */
  @JsonProperty({ type: Array, clazz: AttachmentItem })
  preDiagnosisAttachments?: AttachmentItem[];

  // set on the charge forms of an outside pharmacy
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

  /** the diagnoses of all entries */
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

  /** The history as a list, without markup. In older records it is a single text. */
  get obstetricalEntries(): (string | ObstetricalHistory)[] {
    const history = this.obstetricalHistory ?? [];
    const stored = typeof history === "string" ? parseJson(history) : history;
    const entries: (string | ObstetricalHistory)[] = Array.isArray(stored) ? stored : [history as string];
    return entries.map((entry) => (typeof entry === "string" ? entry.replace(/<[^>]*>/g, "") : entry));
  }

  /** The history as JSON of a list of texts, with structured entries converted to text. */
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

  /** The fields that aren't empty, with their labels. */
  get writtenFields(): { keyStr: string; content: string }[] {
    return MedicalRecordUtils.MedicalRecordKey.map(({ key, keyStr }) => ({
      keyStr,
      content: this.summaryOf(key) ?? "",
    })).filter(({ content }) => content);
  }

  /** The whole record as a single line. */
  get medicalRecordDisplayName(): string {
    return this.writtenFields.map(({ keyStr, content }) => `[${keyStr}] ${content}`).join(",");
  }

  private summaryOf(key: (typeof MedicalRecordUtils.MedicalRecordKey)[number]["key"]): string | undefined {
    if (key === "obstetricalHistoryDisplay") return StringUtils.getObstetricalHistoryStr(this[key]);
    const isStructured = key === "epidemiologicalHistory";
    // several advices are separated by "<br>" tags
    return StringUtils.stringBr2N(
      isStructured ? MedicalRecordUtils.getEpidemiologicalHistoryStr(this.__EpidemiologicalHistoryObj) : this[key],
    );
  }
}

/** Matches a number such as "1." before an entry, with any separators in front of it, but not the decimal 38.5. */
const numbering = /[,，、;]*\d+\.(?!\d)\s*/;

/** Converts a diagnosis to plain text. It can be a list, JSON of a list, or a numbered text. */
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
  // some clients store free text here
  if (stored === undefined) return { symptomList: [{ label: text }] };
  if (Array.isArray(stored)) return { symptomList: stored };
  return typeof stored === "object" ? { ...stored } : {};
}

/** Undefined if the text isn't JSON. */
function parseJson(text: string | undefined): unknown {
  try {
    return JSON.parse(text ?? "");
  } catch {
    return undefined;
  }
}
