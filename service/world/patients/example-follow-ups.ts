/*
 * Example follow-ups and prepared result texts, as plain data. Days are relative to the start of
 * the service, so the mix of past, current and coming follow-ups stays the same whenever it
 * starts. Patients and people are named by key, which lets the compiler catch a key that doesn't
 * exist.
 */
import { ModifyRevisitCancelType, RevisitEnum, RevisitStatus } from "../../../src/data/revisit/revisit-codes";
import type { PersonKey } from "../people/example-people";
import type { PatientKey } from "./example-patients";

interface ExampleFollowUp {
  patient: PatientKey;
  executor: PersonKey;
  target: string;
  /** undefined: a follow-up of the last visit */
  type?: RevisitEnum;
  /** days from the day when the service starts */
  schedule: number;
  /**
   * Left out while the follow-up is open. In the rows below, visited comes with mode and result,
   * and stop with cancelType; the type doesn't enforce this pairing, so new rows have to keep to
   * it by hand.
   */
  closed?: {
    /**
     * Counted like schedule but independent of it: the namesake's follow-up was planned for day -6
     * and closed on day -5, one day late.
     */
    day: number;
    status: RevisitStatus.visited | RevisitStatus.stop;
    mode?: number;
    result?: string;
    cancelType?: ModifyRevisitCancelType;
  };
  /**
   * People besides the executor: the therapist carries out the worker's follow-up, and the doctor
   * is listed here.
   */
  notify?: PersonKey[];
}

/**
 * A schedule of 0 is the starting day, and 14 is two weeks later. The elder's row has -2 and no
 * closed part, so it is the one example that is still open after its day has passed.
 */
export const exampleFollowUps: ExampleFollowUp[] = [
  { patient: "hypertensive", executor: "doctor", target: "调整降压药后一周，了解晨起血压", schedule: 0 },
  {
    patient: "asthmatic",
    executor: "nurse",
    target: "指导吸入剂用法，询问夜间是否憋醒",
    type: RevisitEnum.CHRONIC_RECOVERY,
    schedule: 0,
  },
  { patient: "elder", executor: "doctor", target: "华法林剂量调整后，提醒复查凝血功能", schedule: -2 },
  {
    patient: "hypertensive",
    executor: "nurse",
    target: "出院后四个月，了解血压、血糖和用药",
    type: RevisitEnum.HOSPITAL_DISCHARGE,
    schedule: 14,
  },
  { patient: "member", executor: "doctor", target: "失眠用药两周，了解睡眠和白天精神", schedule: 3 },
  { patient: "pregnant", executor: "travellingDoctor", target: "提醒孕26周复查甲状腺功能", schedule: 12 },
  {
    patient: "worker",
    executor: "therapist",
    target: "腰部理疗一个疗程后，了解疼痛变化",
    schedule: 0,
    closed: { day: 0, status: RevisitStatus.visited, mode: 1, result: "腰痛明显减轻，久坐后仍有酸胀，已约下次理疗。" },
    notify: ["doctor"],
  },
  {
    patient: "child",
    executor: "nurse",
    target: "退热后第三天，了解体温和饮食",
    schedule: -4,
    closed: { day: -4, status: RevisitStatus.visited, mode: 1, result: "体温正常两天，食欲恢复，无需复诊。" },
  },
  {
    patient: "namesake",
    executor: "doctor",
    target: "痛风急性期后，提醒低嘌呤饮食",
    schedule: -6,
    closed: { day: -5, status: RevisitStatus.stop, cancelType: ModifyRevisitCancelType.notContact },
  },
  { patient: "lakeside", executor: "travellingDoctor", target: "甲氨蝶呤用药期间，提醒复查肝功能", schedule: 0 },
];

/** Prepared texts for the result of a follow-up. */
export const exampleTemplates: [name: string, content: string][] = [
  ["恢复良好", "症状已缓解，恢复良好，嘱按时服药，不适随诊。"],
  ["症状减轻", "症状较前减轻，继续目前治疗方案。"],
  ["症状无变化", "症状无明显变化，建议来院复诊。"],
  ["症状加重", "症状加重，已嘱尽快来院就诊。"],
  ["血压达标", "近一周血压控制达标，继续目前用药，每日监测。"],
  ["血压未达标", "血压仍高于目标值，建议复诊调整用药。"],
  ["血糖达标", "空腹及餐后血糖控制达标，继续饮食控制和运动。"],
  ["血糖未达标", "血糖控制不佳，建议复诊调整方案。"],
  ["已预约复诊", "患者已预约复诊时间。"],
  ["无不良反应", "用药后无不适，未见不良反应。"],
  ["出现不良反应", "用药后出现不适，已嘱停药并来院就诊。"],
  ["未接通", "电话未接通，择日再次联系。"],
];
