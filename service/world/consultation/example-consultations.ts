/*
 * Turns a table of example visits into full consultation data with times relative to the world's
 * clock. An entry's keys are resolved to patient, doctor and goods, and its short notation is
 * expanded into the forms of a consultation sheet. Paid chats are then added as visits, and
 * everything is sorted by start. Registration numbers come last, because they are handed out in
 * that order and written into the finished sheets. The lookups assume that a key is found, so an
 * entry with a wrong combination of clinic and person fails while the visits are built.
 */
import { addDays, addHours, addMinutes, differenceInMinutes, startOfDay, subMinutes } from "date-fns";
import { ChargeSourceFormType } from "../../../src/charge/data/charge-codes";
import { GoodsType } from "../../../src/data/goods/goods-types";
import { ExternalPRUsageTypeEnum } from "../../../src/data/medicine/external-treatment";
import { IMSceneType } from "../../../src/outpatient/data/online/im-codes";
import { OutpatientConsultationStatus } from "../../../src/outpatient/data/outpatient-codes";
import { minutesOf, timeOn, toDay } from "../../dates";
import type { Json } from "../../http";
import { newId } from "../../ids";
import { Conversations } from "../chat/conversations";
import { type GoodsKey, goodsId } from "../goods/example-goods";
import { Catalogue } from "../goods/goods";
import { examplePatients, type PatientKey } from "../patients/example-patients";
import { HospitalStays } from "../patients/hospital-stays";
import { type Patient, Patients } from "../patients/patients";
import { type ClinicKey, exampleClinics, examplePeople, type PersonKey } from "../people/example-people";
import { type Member, People } from "../people/people";
import { type Place, Schedules } from "../registration/schedules";
import type { World } from "../world";
import { lineOf } from "./consultation-forms";

/**
 * One visit in short notation. Members left out have a meaning: without a fee there is no
 * registration, and without medicines or herbs the sheet has no such form.
 */
interface ExampleConsultation {
  patient: PatientKey;
  doctor: PersonKey;
  /**
   * Decides more than the place: the patient is looked up in this clinic's chain, the doctor among
   * its members, and the goods under its own ids.
   */
  clinic: ClinicKey;
  /** minutes ago for today's visits, days ago for earlier ones */
  arrived: { minutes: number } | { days: number };
  /** minutes after the arrival; undefined if the patient is still waiting */
  ended?: number;
  /**
   * Any fee other than zero also gives the visit a registration number.
   */
  registrationFee?: number;
  /**
   * Becomes the sheet's medical record unchanged, so its members must already have the names used
   * there.
   */
  record?: Json;
  western?: Medicine[];
  infusion?: Medicine[];
  /**
   * The grams are passed on as they are, not multiplied by the doses. The text after them is a
   * special requirement for that herb, such as "先煎". Members of usage replace the defaults for
   * decoctions.
   */
  herbs?: { doses: number; granules?: boolean; usage?: Json; grams: [GoodsKey, number, string?][] };
  /**
   * Points are separated by spaces, and the last character of a point is its position: 百会单 is the
   * point 百会 with the position 单. An empty text means that there are no points, as for massage.
   */
  external?: { type: ExternalPRUsageTypeEnum; goods: GoodsKey; points: string; times: number }[];
  products?: [GoodsKey, number][];
}

/** A prescribed medicine: single dose, frequency, days, and the number of packages or pieces needed. */
type Medicine = [goods: GoodsKey, dose: string, freq: string, days: number, count: string, others?: Json];

/**
 * Called while the examples below are being built, so it has to stay above them.
 */
const pressure = (text: string) => `体温36.5℃，心率72次/分，血压${text}mmHg`;

/**
 * The order here is free, since the visits are sorted by start later. The largest number of
 * minutes among these entries, 190, sets how far today's visits are squeezed together shortly
 * after midnight.
 */
const examples: ExampleConsultation[] = [
  // today in the example clinic: waiting patients, then patients who were seen
  { patient: "allergic", doctor: "doctor", clinic: "riverside", arrived: { minutes: 34 }, registrationFee: 15 },
  { patient: "worker", doctor: "doctor", clinic: "riverside", arrived: { minutes: 21 }, registrationFee: 15 },
  { patient: "pregnant", doctor: "doctor", clinic: "riverside", arrived: { minutes: 9 }, registrationFee: 15 },
  { patient: "namesake", doctor: "travellingDoctor", clinic: "riverside", arrived: { minutes: 16 } },
  {
    patient: "hypertensive",
    doctor: "doctor",
    clinic: "riverside",
    arrived: { minutes: 120 },
    ended: 25,
    registrationFee: 15,
    record: {
      chiefComplaint: "高血压复诊，偶有头晕1周",
      presentHistory: "规律服药，家庭自测血压140～150/85～95mmHg，晨起偏高，无胸闷胸痛。",
      pastHistory: "高血压10年，2型糖尿病5年",
      physicalExamination: pressure("148/92"),
      diagnosis: "高血压病，2型糖尿病",
      doctorAdvice: "低盐低脂饮食<br>每日早晚测血压并记录<br>两周后复诊",
    },
    western: [
      ["amlodipine", "5mg", "qd", 28, "4盒"],
      ["metformin", "0.5g", "bid", 30, "3盒", { specialRequirement: "随餐服用" }],
      ["atorvastatin", "20mg", "qn", 14, "2盒"],
    ],
    products: [["bloodSugar", 1]],
  },
  {
    patient: "child",
    doctor: "doctor",
    clinic: "riverside",
    arrived: { minutes: 80 },
    ended: 18,
    registrationFee: 15,
    record: {
      chiefComplaint: "发热伴咳嗽2天",
      presentHistory: "最高体温38.9℃，咳嗽有痰，精神可，进食减少。",
      pastHistory: "热性惊厥一次",
      allergicHistory: "鸡蛋过敏",
      physicalExamination: "体温38.2℃，咽充血，双肺呼吸音粗",
      diagnosis: "急性支气管炎",
      doctorAdvice: "多饮水，体温超过38.5℃时服退热药<br>再次惊厥立即就诊",
    },
    western: [
      ["ambroxol", "5ml", "bid", 5, "1瓶"],
      ["bupleurumGranules", "5g", "tid", 3, "5袋", { usage: "冲服" }],
    ],
    infusion: [
      ["saline", "2ml", "bid", 3, "1瓶", { usage: "雾化吸入", groupId: 1 }],
      ["budesonide", "1mg", "bid", 3, "6支", { usage: "雾化吸入", groupId: 1 }],
    ],
    products: [
      ["bloodCount", 1],
      ["crp", 1],
      ["nebulization", 6],
    ],
  },
  {
    patient: "member",
    doctor: "doctor",
    clinic: "riverside",
    arrived: { minutes: 95 },
    ended: 40,
    registrationFee: 15,
    record: {
      chiefComplaint: "入睡困难3年，加重1月",
      presentHistory: "入睡需1～2小时，多梦易醒，白天疲倦，心烦。",
      pastHistory: "子宫肌瘤",
      tongue: "舌淡红，苔薄白",
      pulse: "脉弦细",
      diagnosis: "失眠",
      syndrome: "心脾两虚证",
      therapy: "补益心脾，养血安神",
    },
    herbs: {
      doses: 7,
      grams: [
        ["sourJujubeSeed", 5, "捣碎"],
        ["poria", 15],
        ["angelica", 10],
        ["codonopsis", 15],
        ["astragalus", 15],
        ["atractylodes", 10],
        ["friedLiquorice", 6],
        ["jujube", 10],
      ],
    },
    external: [{ type: ExternalPRUsageTypeEnum.zhenCi, goods: "acupuncture", points: "百会单", times: 5 }],
  },

  // patients who were seen today, have paid and are waiting at the pharmacy
  {
    patient: "elder",
    doctor: "doctor",
    clinic: "riverside",
    arrived: { minutes: 190 },
    ended: 25,
    registrationFee: 15,
    record: {
      chiefComplaint: "乏力、食欲不振2周",
      pastHistory: "冠心病、房颤，长期服用华法林",
      tongue: "舌淡胖，苔白",
      pulse: "脉细弱",
      diagnosis: "脾气虚证",
      syndrome: "脾胃气虚证",
      therapy: "益气健脾",
      doctorAdvice: "饭后半小时温服<br>按时复查凝血功能",
    },
    herbs: {
      doses: 7,
      usage: { usageType: 1, usageSubType: 1, processBagUnitCount: 2, processName: "机器煎药" },
      grams: [
        ["astragalus", 15],
        ["codonopsis", 12],
        ["atractylodes", 10],
        ["poria", 12],
        ["tangerinePeel", 6, "后下"],
        ["friedLiquorice", 6],
        ["jujube", 10],
      ],
    },
  },
  {
    patient: "visitor",
    doctor: "doctor",
    clinic: "riverside",
    arrived: { minutes: 170 },
    ended: 15,
    registrationFee: 15,
    record: {
      chiefComplaint: "咳嗽、鼻塞1周",
      physicalExamination: "体温36.8℃，双肺呼吸音粗",
      diagnosis: "急性支气管炎，过敏性鼻炎",
    },
    western: [
      ["loratadine", "10mg", "qn", 6, "1盒"],
      ["ambroxol", "10ml", "bid", 5, "2瓶"],
    ],
    infusion: [
      ["saline", "2ml", "bid", 3, "1瓶", { usage: "雾化吸入", groupId: 1 }],
      ["budesonide", "1mg", "bid", 3, "6支", { usage: "雾化吸入", groupId: 1 }],
    ],
  },
  {
    patient: "baby",
    doctor: "doctor",
    clinic: "riverside",
    arrived: { minutes: 150 },
    ended: 12,
    registrationFee: 15,
    record: {
      chiefComplaint: "腹泻2天",
      diagnosis: "婴儿腹泻",
      doctorAdvice: "少量多次喂水<br>尿少或精神差时立即就诊",
    },
    western: [["smectite", "1g", "tid", 3, "3袋", { usage: "冲服" }]],
  },
  {
    patient: "lakeside",
    doctor: "travellingDoctor",
    clinic: "lakeside",
    arrived: { minutes: 140 },
    ended: 30,
    registrationFee: 20,
    record: { chiefComplaint: "双手关节晨僵", diagnosis: "类风湿关节炎", syndrome: "寒湿痹阻证" },
    western: [["omeprazole", "20mg", "qd", 14, "1瓶"]],
    herbs: {
      doses: 7,
      grams: [
        ["cinnamonTwig", 10],
        ["whitePeony", 12],
        ["ligusticum", 10],
        ["liquorice", 6],
      ],
    },
  },

  // earlier visits
  {
    patient: "hypertensive",
    doctor: "doctor",
    clinic: "riverside",
    arrived: { days: 28 },
    ended: 20,
    record: {
      chiefComplaint: "高血压、糖尿病随诊",
      physicalExamination: pressure("138/86"),
      diagnosis: "高血压病，2型糖尿病",
    },
    western: [
      ["amlodipine", "5mg", "qd", 28, "4盒"],
      ["metformin", "0.5g", "bid", 30, "3盒"],
    ],
  },
  {
    patient: "hypertensive",
    doctor: "travellingDoctor",
    clinic: "lakeside",
    arrived: { days: 75 },
    ended: 30,
    record: { chiefComplaint: "右肩疼痛2周", diagnosis: "肩周炎", syndrome: "风寒湿痹证" },
    external: [{ type: ExternalPRUsageTypeEnum.tieFu, goods: "herbalPatch", points: "肩髃单 肩井单 曲池单", times: 6 }],
    products: [["cupping", 2]],
  },
  {
    patient: "allergic",
    doctor: "doctor",
    clinic: "riverside",
    arrived: { days: 6 },
    ended: 22,
    record: {
      chiefComplaint: "咽痛、咳嗽3天",
      allergicHistory: "青霉素过敏",
      physicalExamination: "体温37.6℃，咽部充血，扁桃体Ⅰ度肿大",
      diagnosis: "急性上呼吸道感染",
    },
    western: [
      ["azithromycin", "0.5g", "qd", 3, "1盒"],
      ["isatis", "10g", "tid", 5, "15袋", { usage: "冲服" }],
    ],
  },
  {
    patient: "worker",
    doctor: "travellingDoctor",
    clinic: "riverside",
    arrived: { days: 12 },
    ended: 35,
    record: {
      chiefComplaint: "腰痛伴左下肢麻木1月",
      physicalExamination: "腰部活动受限，左侧直腿抬高试验阳性",
      diagnosis: "腰椎间盘突出",
    },
    western: [["ibuprofen", "0.3g", "bid", 7, "1盒", { specialRequirement: "饭后服用" }]],
    external: [
      { type: ExternalPRUsageTypeEnum.zhenCi, goods: "acupuncture", points: "阿是穴1", times: 5 },
      { type: ExternalPRUsageTypeEnum.tuiNa, goods: "massage", points: "", times: 3 },
    ],
    products: [["electrotherapy", 5]],
  },
  {
    patient: "elder",
    doctor: "doctor",
    clinic: "riverside",
    arrived: { days: 3 },
    ended: 25,
    record: {
      chiefComplaint: "双下肢水肿1周",
      pastHistory: "冠心病、房颤，长期服用华法林",
      physicalExamination: pressure("132/70"),
      diagnosis: "冠心病，心房颤动",
    },
    products: [
      ["ecg", 1],
      ["bloodCount", 1],
    ],
  },
  {
    patient: "member",
    doctor: "doctor",
    clinic: "riverside",
    arrived: { days: 15 },
    ended: 30,
    record: { chiefComplaint: "失眠多梦", diagnosis: "失眠", syndrome: "肝郁脾虚证" },
    herbs: {
      doses: 7,
      granules: true,
      usage: { usage: "冲服", dailyDosage: "1日1剂", freq: "1日2次", usageLevel: "每次1袋" },
      grams: [
        ["bupleurumGranule", 2],
        ["angelicaGranule", 3],
        ["poriaGranule", 1.5],
        ["liquoriceGranule", 1],
      ],
    },
  },

  // the other clinics
  {
    patient: "lakeside",
    doctor: "travellingDoctor",
    clinic: "lakeside",
    arrived: { minutes: 18 },
    registrationFee: 15,
  },
  {
    patient: "lakeside",
    doctor: "travellingDoctor",
    clinic: "lakeside",
    arrived: { days: 30 },
    ended: 30,
    record: { chiefComplaint: "双手关节肿痛", diagnosis: "类风湿关节炎", syndrome: "寒湿痹阻证" },
    herbs: {
      doses: 14,
      grams: [
        ["aconite", 6, "先煎"],
        ["cinnamonTwig", 10],
        ["whitePeony", 12],
        ["liquorice", 6],
      ],
    },
  },
  { patient: "single", doctor: "owner", clinic: "single", arrived: { minutes: 12 }, registrationFee: 10 },
  { patient: "dentalChild", doctor: "dentist", clinic: "dental", arrived: { minutes: 14 }, registrationFee: 10 },
  {
    patient: "dental",
    doctor: "dentist",
    clinic: "dental",
    arrived: { minutes: 50 },
    ended: 30,
    record: {
      chiefComplaint: "右下后牙冷热刺激痛1周",
      allergicHistory: "利多卡因过敏",
      extendDiagnosisInfos: [{ toothNos: [46], value: [{ code: "K02.9", name: "龋病" }] }],
      dentistryExaminations: [{ toothNos: [46], value: "咬合面深龋，探痛，叩痛（-）" }],
      treatmentPlans: [{ toothNos: [46], value: "去腐后充填" }],
    },
  },
];

interface Visit {
  patient: Patient;
  doctor: Member;
  started: Date;
  /**
   * Missing while the patient is waiting, and for visits by chat.
   */
  ended?: Date;
  sheet: Json;
}

/** The visits of the examples, the oldest first. */
/** how many minutes ago the first of today's patients came */
const longestAgo = Math.max(...examples.map(({ arrived }) => ("minutes" in arrived ? arrived.minutes : 0)));

export function exampleConsultations(world: World): Visit[] {
  // Read once, so that the times of the example entries are measured from the same moment.
  const now = world.now();
  // if the service starts soon after midnight, today's visits follow each other more quickly
  const pace = Math.min(1, differenceInMinutes(now, startOfDay(now)) / longestAgo);
  const visits = examples.map((example): Visit => {
    const { clinicId, chainId } = exampleClinics[example.clinic];
    // The chain matters here, not the clinic, so the same patient can have visits in two clinics
    // of a chain, as "hypertensive" does.
    const patient = world.store(Patients).find(chainId, examplePatients[example.patient].id)!;
    const { arrived, ended } = example;
    // Earlier visits start at ten o'clock on their day, whatever the time is now, and the pace
    // does not touch them. Rounding the minutes down keeps today's visits from starting before
    // midnight.
    const started =
      "days" in arrived
        ? addHours(startOfDay(addDays(now, -arrived.days)), 10)
        : subMinutes(now, Math.floor(arrived.minutes * pace));
    const doctor = world.store(People).member(examplePeople[example.doctor].id, clinicId)!;
    // The first department is used; a doctor without departments leaves both department members of
    // the sheet undefined.
    const [department] = doctor.departments;
    return {
      patient,
      doctor,
      started,
      ...(ended && { ended: addMinutes(started, "days" in arrived ? ended : Math.ceil(ended * pace)) }),
      sheet: {
        ...sheetOf(world, example, patient),
        departmentId: department?.id,
        departmentName: department?.name,
      },
    };
  });
  // Sorting has to come before the numbering, so that whoever came first also chooses first among
  // the free numbers.
  const all = [...visits, ...chats(world)].sort((one, other) => one.started.getTime() - other.started.getTime());
  // Changes the sheets in place, so the returned visits already carry their registrations.
  numberRegistered(world, all);
  return all;
}

/** Gives patients who paid a registration fee the free number that is closest to their arrival. */
function numberRegistered(world: World, visits: readonly Visit[]): void {
  // Lives for one call and covers all visits, so a number given to one patient is gone for the
  // next.
  const taken = new Set<string>();
  const numberOf = (doctor: Member, started: Date): number => {
    // Numbers are unique for a doctor in one clinic on one day. A doctor who works in two clinics
    // can therefore give out number 1 in both.
    const key = (orderNo: number) => [doctor.employee.id, doctor.clinic.clinicId, toDay(started), orderNo].join("/");
    // Compares times of day in minutes, so a place before the arrival counts as much as one after
    // it.
    const distance = ({ start }: Place) => Math.abs(minutesOf(start)! - minutesOf(timeOn(started))!);
    const free = world
      .store(Schedules)
      .of(doctor, started)
      .flatMap(({ places }) => places.filter(({ orderNo }) => !taken.has(key(orderNo))));
    // With places at 9:00 and 9:10, an arrival at 9:07 is 7 and 3 minutes away and gets the
    // second. If that is taken, it gets the first. At equal distance the place listed first wins.
    const [closest] = free.sort((one, other) => distance(one) - distance(other));
    // Without a free place, counting starts at 1 and goes up to the first number not yet given: if
    // 1 to 3 are taken, the patient gets 4. A number from a free place passes the loop unchanged.
    let orderNo = closest?.orderNo ?? 1;
    while (taken.has(key(orderNo))) orderNo++;
    taken.add(key(orderNo));
    return orderNo;
  };
  // Chats and the earlier visits in the table have no fee, so they get no number.
  for (const { doctor, started, sheet } of visits)
    if (sheet.registrationFee)
      sheet.registration = { registrationSheetId: newId(), orderNo: numberOf(doctor, started) };
}

/** The visits of paid consultations by chat. */
function chats(world: World): Visit[] {
  // Conversations of other scenes are left out, since they are not consultations.
  const paid = world.store(Conversations).conversations.filter(({ scene }) => scene === IMSceneType.onlineOutpatient);
  return paid.map(({ id: conversationId, clinic, patient, doctor, messages }) => {
    // The visit starts with the first message, so a paid conversation must have at least one. It
    // must also have a doctor, whose id is used below.
    const startTime = messages[0]!.created;
    const { consulting: status } = OutpatientConsultationStatus;
    const consultationSheet = { id: newId(), conversationId, doctorId: doctor!.id, status, startTime };
    // There is no end, in keeping with the status "consulting", and the sheet has neither a
    // medical record nor prescriptions yet.
    return {
      patient,
      doctor: world.store(People).member(doctor!.id, clinic.clinicId)!,
      started: startTime,
      sheet: { isOnline: 1, consultationSheet },
    };
  });
}

/**
 * Expands the short notation into the structure of a consultation sheet. Western medicines,
 * infusions and herbs go into one form for each kind, whereas external treatments and products get
 * a form of their own for each entry.
 */
function sheetOf(world: World, example: ExampleConsultation, patient: Patient): Json {
  // The empty defaults matter: forms for external treatments and products are always arrays, even
  // without entries, while the other kinds are left out.
  const { clinic, registrationFee, record, western, infusion, herbs, external = [], products = [] } = example;
  const line = (key: GoodsKey, members: Json) =>
    lineOf(world.store(Catalogue).find(goodsId(key, clinic))!, { ...members });
  // "5mg" becomes dosage "5" with unit "mg", and "4盒" becomes the number 4 with unit "盒". The
  // dosage stays text. The entry's own members come last, so "雾化吸入" replaces the default usage
  // "口服".
  const medicine = ([key, dose, freq, days, count, others]: Medicine) => {
    const [dosage, dosageUnit] = amountOf(dose);
    const [unitCount, unit] = amountOf(count);
    return line(key, { usage: "口服", dosage, dosageUnit, freq, days, unit, unitCount: Number(unitCount), ...others });
  };
  // The items come last, so the other members can replace the pharmacy type but not the lines.
  const form = (lines: Json[], others: Json = {}) => ({ pharmacyType: 0, ...others, prescriptionFormItems: lines });
  // Depends on the patient alone, so earlier visits of someone who is in hospital now are marked
  // as well. After a discharge the marks are left out.
  const stay = world.store(HospitalStays).of(patient)[0];
  return {
    registrationFee,
    medicalRecord: record,
    ...(stay && !stay.discharged && { isHospitalizationSheet: true, hospitalPatientOrderId: stay.order.id }),
    ...(western && { prescriptionWesternForms: [form(western.map(medicine))] }),
    ...(infusion && { prescriptionInfusionForms: [form(infusion.map(medicine))] }),
    ...(herbs && {
      prescriptionChineseForms: [
        form(
          herbs.grams.map(([key, unitCount, specialRequirement]) =>
            line(key, { unit: "g", unitCount, specialRequirement }),
          ),
          {
            doseCount: herbs.doses,
            specification: herbs.granules ? "中药颗粒" : "中药饮片",
            usage: "煎服",
            dailyDosage: "1日1剂",
            freq: "1日3次",
            usageLevel: "每次150ml",
            ...herbs.usage,
          },
        ),
      ],
    }),
    prescriptionExternalForms: external.map(({ type: usageType, goods, points, times }) => {
      // An empty text splits into one empty word. Without the filter, massage would get a point
      // with no name.
      const acupoints = points
        .split(" ")
        .filter(Boolean)
        .map((point) => ({ name: point.slice(0, -1), position: point.slice(-1), type: point.endsWith("双") ? 1 : 0 }));
      // A point on both sides, marked 双, counts twice and any other once. Without points the sum
      // is 0, and the 1 in its place keeps the treatment from being ordered zero times.
      const perTime = acupoints.reduce((sum, { position }) => sum + (position === "双" ? 2 : 1), 0) || 1;
      const { packageUnit: unit } = world.store(Catalogue).find(goodsId(goods, clinic))!;
      // The count covers the whole course: 肩髃单 肩井单 曲池单 is 3 a time, and 6 times make 18. Massage
      // without points makes 1 × 3 = 3. The number of times itself goes into the dosage, as text.
      const others = { unit, unitCount: perTime * times, dosage: String(times), freq: "qd", acupoints };
      return form([line(goods, others)], { usageType });
    }),
    productForms: products.map(([key, unitCount]) => {
      const ordered = line(key, { unit: "次", unitCount });
      // The type is read from the finished line, so the table need not say whether a product is an
      // examination. What is not one is charged as a treatment.
      const isExamination = ordered.type === GoodsType.examination;
      const sourceFormType = isExamination ? ChargeSourceFormType.examination : ChargeSourceFormType.treatment;
      return { sourceFormType, productFormItems: [ordered] };
    }),
  };
}

/** Splits a text like "0.5g" into number and unit. */
const amountOf = (text: string): [string, string] => {
  // The number must come first and may have a decimal point; everything after it is the unit. A
  // text that does not start this way gives two empty texts instead of an error.
  const [, count = "", unit = ""] = /^([\d.]+)(.*)$/.exec(text) ?? [];
  return [count, unit];
};
