import { StringUtils } from "@/base-ui/utils/string-utils";
import { alarm, readAnswer, readEpidemiologicalHistory } from "./epidemiological-history-text";
import type { MedicalRecord } from "./medical-record";
import { obstetricalHistoryText, readObstetricalHistory } from "./obstetrical-history-text";
import type {
  EpidemiologicalHistoryObj,
  EpidemiologicalListItem,
  EyeExaminationItem,
  ObstetricalHistory,
} from "./record-parts";

/**
 * Converts structured parts of a medical record to texts and back. These texts are also stored, so their separators
 * must not change.
 */
export class MedicalRecordUtils {
  /** The fields that a record's summary lists, with their labels. All of them are text members of `MedicalRecord`. */
  static readonly MedicalRecordKey = [
    { key: "chiefComplaint", keyStr: "主诉" },
    { key: "presentHistory", keyStr: "现病史" },
    { key: "pastHistory", keyStr: "既往史" },
    { key: "allergicHistory", keyStr: "过敏史" },
    { key: "familyHistory", keyStr: "家族史" },
    { key: "personalHistory", keyStr: "个人史" },
    { key: "birthHistory", keyStr: "出生史" },
    { key: "obstetricalHistoryDisplay", keyStr: "月经婚育史" },
    { key: "epidemiologicalHistory", keyStr: "流行病史" },
    { key: "physicalExamination", keyStr: "体格检查" },
    { key: "chineseExamination", keyStr: "望闻切诊" },
    { key: "tongue", keyStr: "舌象" },
    { key: "pulse", keyStr: "脉象" },
    { key: "auxiliaryExamination", keyStr: "辅助检查" },
    { key: "diagnosis", keyStr: "诊断" },
    { key: "syndromeTreatment", keyStr: "辨证论治" },
    { key: "syndrome", keyStr: "辨证" },
    { key: "therapy", keyStr: "治法" },
    { key: "chinesePrescription", keyStr: "方药" },
    { key: "doctorAdvice", keyStr: "医嘱" },
    { key: "prognosis", keyStr: "预后" },
  ] as const;

  /** Finds typical symptoms of the novel coronavirus, except where the text says that the patient doesn't have them. */
  static readonly warnSymptoms =
    /(?<!(?:无|未见|否认|没有)(?:[^，。；,;、\s]+、)*)(?:发热|干咳|乏力|呼吸困难|[嗅味]觉(?:减退|丧失)|新冠|新型冠状病毒)/;

  /**
   * The fields in which such symptoms are mentioned. The epidemiological history is left out, because it asks about
   * them anyway.
   */
  static fieldsWithWarnSymptoms(record: MedicalRecord | undefined): { keyStr: string; text: string }[] {
    return MedicalRecordUtils.MedicalRecordKey.flatMap(({ key, keyStr }) => {
      const value = (key !== "epidemiologicalHistory" && record?.[key]) || "";
      if (!MedicalRecordUtils.warnSymptoms.test(value)) return [];
      return [
        { keyStr, text: (key === "obstetricalHistoryDisplay" && StringUtils.getObstetricalHistoryStr(value)) || value },
      ];
    });
  }

  static checkMedicalRecordHasWarn(record: MedicalRecord | undefined): boolean {
    return MedicalRecordUtils.fieldsWithWarnSymptoms(record).length > 0;
  }

  static transObstetricalHistory(entries: readonly (string | ObstetricalHistory)[] | undefined): string {
    return obstetricalHistoryText(entries);
  }

  /** Converts the text back to entries. */
  static transStringToObstetricalHistory(text: string | undefined): (string | ObstetricalHistory)[] {
    return readObstetricalHistory(text);
  }

  static getEpidemiologicalHistoryStr(history: EpidemiologicalHistoryObj | undefined): string {
    let text = "";
    for (const item of history?.symptomList ?? []) {
      text += item.label ?? "";
      text += item.isSuspicious ? suspiciousText(item, history?.suspiciousList ?? []) : answerText(item, text);
    }
    return text;
  }

  /** Reads the plain texts of older records, which don't tell whether the patient or a companion is meant. */
  static getEpidemiologicalHistoryObj(text: string | undefined): EpidemiologicalHistoryObj {
    return readEpidemiologicalHistory(text);
  }

  static getListStructObj(text: string): EpidemiologicalListItem {
    return readAnswer(text);
  }

  static getEyeExaminationStr(items: readonly EyeExaminationItem[] | undefined): string {
    const lines = (items ?? []).flatMap(({ name, rightEyeValue, leftEyeValue }) => {
      const eyes = [rightEyeValue && `右眼（OD）${rightEyeValue}`, leftEyeValue && `左眼（OS）${leftEyeValue}`].filter(
        Boolean,
      );
      return eyes.length > 0 ? [(name ? `${name}：` : "") + eyes.join("；")] : [];
    });
    return StringUtils.htmlDecode(lines.join("\n"));
  }
}

function suspiciousText({ label }: EpidemiologicalListItem, symptoms: readonly EpidemiologicalListItem[]): string {
  if (symptoms.length === 0) return label ? "：" : "";
  const answers = symptoms.map((symptom) => `${symptom.label ?? ""}（${symptom.value ?? ""}）`).join("，");
  const isAlarming = symptoms.some(({ value }) => value === "有");
  return `${answers}${isAlarming ? `，${alarm}` : ""}。`;
}

function answerText({ value }: EpidemiologicalListItem, textSoFar: string): string {
  if (value === undefined || value === null || value === "") return /[^；;]$/.test(textSoFar) ? "；" : "";
  const answer = { "1": "是", "0": "否" }[String(value)] ?? value;
  return `（${answer}）；`;
}
