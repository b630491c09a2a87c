import { MedicalRecordUtils } from "@/data/medical-record/medical-record-utils";
import type { EpidemiologicalHistoryObj, EpidemiologicalListItem } from "@/data/medical-record/record-parts";

export interface AnswerGroup {
  title: string;
  labels: readonly string[];
  yes: string;
  no: string;
  /** answers the whole group with `no` */
  noToAll: string;
  /** where a record holds the answers */
  list: "suspiciousList" | "symptomList";
}

export const suspiciousSymptoms: AnswerGroup = {
  title: "可疑症状",
  labels: ["发热", "干咳", "乏力", "鼻塞", "流涕", "咽痛", "肌痛", "腹泻", "结膜炎", "嗅觉味觉减退"],
  yes: "有",
  no: "无",
  noToAll: "确认全无",
  list: "suspiciousList",
};

export const screeningQuestions: AnswerGroup = {
  title: "流行病学筛查",
  labels: [
    "14天内是否有发热、干咳、乏力、鼻塞、流涕、咽痛、肌痛、腹泻、结膜炎、嗅觉和味觉减退等症状（有任一症状即选择“是”）",
    "14天内是否有高/中风险地区，境外或其他有病例报告社区的旅行史或居住史",
    "14天内是否接触过来自高/中风险地区，或来自有病例报告社区的疑似症状患者",
    "14天内是否有与新冠病毒感染者（核酸检测阳性）的接触史",
    "14天内您生活或工作的地方是否存在聚集性发病（2例或以上）",
    "是否从事接触进口冷冻食品的相关职业",
  ],
  yes: "是",
  no: "否",
  noToAll: "确认全否",
  list: "symptomList",
};

/** Older records hold 1 and 0. */
const olderAnswers: Record<string, string> = { "1": "是", "0": "否" };

/** The oldest records hold their answers in one text, which comes as a single item. Free text stays as it is. */
function withAnswersRead(history: EpidemiologicalHistoryObj): EpidemiologicalHistoryObj {
  const [only, ...more] = history.symptomList ?? [];
  if (!only?.label || only.value || more.length > 0) return history;
  if (!MedicalRecordUtils.getListStructObj(only.label).value) return history;
  const { symptomList = [], suspiciousList = [] } = MedicalRecordUtils.getEpidemiologicalHistoryObj(only.label);
  // puts a question together again that was split at its comma
  const whole: EpidemiologicalListItem[] = [];
  for (const item of symptomList) {
    const label = `${whole.at(-1)?.label}，${item.label}`;
    if (screeningQuestions.labels.includes(label)) whole.splice(-1, 1, { ...item, label });
    else whole.push(item);
  }
  return { ...history, symptomList: whole, suspiciousList };
}

/** What is answered in one screening, and whom it is about. */
export class EpidemiologicalAnswers {
  private readonly history: EpidemiologicalHistoryObj &
    Required<Pick<EpidemiologicalHistoryObj, "suspiciousList" | "symptomList">>;

  /** Works on a copy. */
  constructor(stored: EpidemiologicalHistoryObj = { patientChecked: true, attendantChecked: false }) {
    const copy = withAnswersRead(JSON.parse(JSON.stringify(stored)));
    this.history = { ...copy, suspiciousList: copy.suspiciousList ?? [], symptomList: copy.symptomList ?? [] };
    for (const item of this.history.symptomList) item.value = olderAnswers[item.value!] ?? item.value;
  }

  get patientChecked(): boolean {
    return !!this.history.patientChecked;
  }

  get attendantChecked(): boolean {
    return !!this.history.attendantChecked;
  }

  choosePersons(persons: { patientChecked?: boolean; attendantChecked?: boolean }): void {
    Object.assign(this.history, persons);
    this.suspiciousEntry().label = this.personsLabel();
  }

  /** Entries of older records whose questions aren't asked any more. */
  get others(): EpidemiologicalListItem[] {
    const { symptomList } = this.history;
    return symptomList.filter((item) => !item.isSuspicious && !screeningQuestions.labels.includes(item.label ?? ""));
  }

  remove(item: EpidemiologicalListItem): void {
    this.history.symptomList = this.history.symptomList.filter((other) => other !== item);
  }

  answerTo({ list }: AnswerGroup, label: string): string | undefined {
    return this.history[list].find((item) => item.label === label)?.value as string | undefined;
  }

  /** Sets an answer, or removes it if there is no `value`. */
  answer({ list, labels }: AnswerGroup, label: string, value?: string): void {
    if (list === "suspiciousList") this.suspiciousEntry();
    const others = this.history[list].filter((item) => item.label !== label);
    const items = value ? [...others, { label, value }] : others;
    const place = (item: EpidemiologicalListItem) => labels.indexOf(item.label ?? "");
    this.history[list] = items.toSorted((one, other) => place(one) - place(other));
  }

  isNoToAll(group: AnswerGroup): boolean {
    return group.labels.every((label) => this.answerTo(group, label) === group.no);
  }

  answerNoToAll(group: AnswerGroup): void {
    // older records may name further symptoms, which the page doesn't show
    if (group === suspiciousSymptoms) this.history.suspiciousList = [];
    for (const label of group.labels) this.answer(group, label, group.no);
  }

  /** As the record stores it; empty when nothing is answered. */
  toText(): string {
    const { suspiciousList, symptomList } = this.history;
    const isAnswered = suspiciousList.length > 0 || symptomList.some((item) => !item.isSuspicious);
    return isAnswered ? JSON.stringify(this.history) : "";
  }

  /** The entry that names the persons in the record's text, before their symptoms. */
  private suspiciousEntry(): EpidemiologicalListItem {
    const { symptomList } = this.history;
    const entry = symptomList.find((item) => item.isSuspicious);
    if (entry) return entry;
    const added = { label: this.personsLabel(), isSuspicious: true };
    symptomList.unshift(added);
    return added;
  }

  private personsLabel(): string {
    if (!this.attendantChecked) return "";
    return this.patientChecked ? "患者（及陪同者）" : "陪同者";
  }
}
