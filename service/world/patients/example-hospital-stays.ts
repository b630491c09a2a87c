/*
 * Two example hospital stays as plain data, one still running and one ended, with their diagnoses,
 * advices, fees and payments. Days are relative to the start of the service, so the lengths of the
 * stays don't depend on the date. The enum members are unpacked above the table because its rows
 * use them while the module loads.
 */
import {
  AdvicesStatusEnum,
  DiagnosisTreatmentTypeEnum,
  HospitalDoctorDiagnosisTypeEnum,
} from "../../../src/data/hospital/hospital-codes";
import type { PersonKey } from "../people/example-people";
import type { PatientKey } from "./example-patients";

export interface Diagnosis {
  type: HospitalDoctorDiagnosisTypeEnum;
  diseaseName: string;
  isPrimary: boolean;
}

export interface Advice {
  diagnosisTreatmentType: DiagnosisTreatmentTypeEnum;
  status: AdvicesStatusEnum;
  name: string;
  usage: string;
}

interface ExampleStay {
  patient: PatientKey;
  doctor: PersonKey;
  /** days from the day when the service starts */
  registered: number;
  /**
   * Left out while the patient is still in hospital. The day counts from the same start as
   * registered, so -120 to -106 is a stay of 14 days.
   */
  discharged?: { day: number; reason: string };
  diagnoses: Diagnosis[];
  advices: Advice[];
  /**
   * Prices are for one day. The ended stay costs 45 + 30 = 75 a day, and 14 days make 1050,
   * exactly what was paid. Changing a price or a day there upsets this balance.
   */
  dailyFees: [name: string, price: number][];
  /**
   * One sum for the whole stay, not per day. The running stay costs 113.60 a day, so 4000 covers
   * 35 full days of the 46 since registration.
   */
  paid: number;
}

const { ADMISSION, DISCHARGE } = HospitalDoctorDiagnosisTypeEnum;
const { MEDICINE, NURSE } = DiagnosisTreatmentTypeEnum;
const { EXECUTED, STOPPED } = AdvicesStatusEnum;

export const exampleStays: ExampleStay[] = [
  {
    patient: "elder",
    doctor: "doctor",
    registered: -46,
    diagnoses: [
      { type: ADMISSION, diseaseName: "冠心病", isPrimary: true },
      { type: ADMISSION, diseaseName: "心房颤动", isPrimary: false },
    ],
    advices: [
      { diagnosisTreatmentType: NURSE, status: EXECUTED, name: "二级护理", usage: "每日巡视4次" },
      { diagnosisTreatmentType: MEDICINE, status: EXECUTED, name: "华法林钠片", usage: "口服，每日1次，每次2.5mg" },
      { diagnosisTreatmentType: NURSE, status: EXECUTED, name: "翻身拍背", usage: "每2小时1次" },
    ],
    dailyFees: [
      ["床位费", 45],
      ["护理费", 60],
      ["药品费", 8.6],
    ],
    paid: 4000,
  },
  {
    patient: "hypertensive",
    doctor: "doctor",
    registered: -120,
    discharged: { day: -106, reason: "好转出院" },
    diagnoses: [
      { type: DISCHARGE, diseaseName: "高血压病", isPrimary: true },
      { type: DISCHARGE, diseaseName: "2型糖尿病", isPrimary: false },
    ],
    advices: [
      { diagnosisTreatmentType: MEDICINE, status: STOPPED, name: "苯磺酸氨氯地平片", usage: "口服，每日1次，每次5mg" },
    ],
    dailyFees: [
      ["床位费", 45],
      ["护理费", 30],
    ],
    paid: 1050,
  },
];
