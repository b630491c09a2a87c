/*
 * Holds the example patients and turns one of them into the fields a client would send. The table
 * stores what must stay stable, such as an age instead of a birthday, and detailsOf derives the
 * rest for a given day: first the birthday, then from it the id card number, along with the full
 * address and source fields. The keys of the table form PatientKey, with which other example data
 * points at a patient. References by id, as in source, are plain strings that the compiler doesn't
 * check.
 */
import { sub } from "date-fns";
import { toDay } from "../../dates";
import { regions } from "../clinic/regions";
import type { ClinicKey } from "../people/example-people";

export interface ExamplePatient {
  /**
   * Other patients may refer to this in their source, as the allergic patient does with
   * "patient-sun", so changing an id means searching for its uses.
   */
  id: string;
  /** the clinic that took the patient in; the whole chain knows them */
  clinic: ClinicKey;
  name: string;
  sex: "男" | "女";
  /** years and months on the day when the service starts, so that a baby stays one */
  age: [number, number];
  mobile: string;
  /**
   * Left out for numbers with code 86, which detailsOf fills in. Only the visitor sets another
   * one.
   */
  countryCode?: string;
  /**
   * Just a flag: the number is computed from the birthday, which moves with the starting day, so a
   * fixed number here would stop matching it.
   */
  hasIdCard?: boolean;
  /** chronic illness, operations and allergies */
  pastHistory: string;
  profession?: string;
  /** 1 single, 2 married, 4 widowed */
  marital?: number;
  weight?: string;
  company?: string;
  remark?: string;
  /** the id of the source, and of the person or choice that belongs to it */
  source?: [string, string?];
  /**
   * The district is a key of regions["330100"]. Province and city are fixed in detailsOf, so a
   * district of another city would end up without a name and under the wrong city.
   */
  home?: { district: string; detail: string };
  /**
   * Not part of what detailsOf returns, so code that needs the membership has to read it from the
   * table.
   */
  member?: { level: "silver" | "gold"; principal: number; present: number; points: number };
}

/** The patients that tests, demonstration and development share. */
export const examplePatients = {
  hypertensive: {
    id: "patient-sun",
    clinic: "riverside",
    name: "孙国强",
    sex: "男",
    age: [62, 3],
    mobile: "13900000001",
    hasIdCard: true,
    pastHistory: "高血压10年，服用氨氯地平；2型糖尿病5年，服用二甲双胍。",
    profession: "退休人员",
    marital: 2,
    weight: "78",
    home: { district: "330108", detail: "江畔路16号2幢301室" },
    member: { level: "gold", principal: 1200, present: 180, points: 6420 },
  },
  allergic: {
    id: "patient-li",
    clinic: "riverside",
    name: "李婉清",
    sex: "女",
    age: [34, 7],
    mobile: "13900000002",
    hasIdCard: true,
    pastHistory: "青霉素过敏（皮疹、喉头水肿）；海鲜过敏。",
    profession: "教师",
    marital: 2,
    company: "滨江实验小学",
    source: ["source-customer", "patient-sun"],
    home: { district: "330108", detail: "滨盛路88号" },
  },
  child: {
    id: "patient-wang",
    clinic: "riverside",
    name: "王小满",
    sex: "男",
    age: [4, 2],
    mobile: "13900000003",
    pastHistory: "1岁时热性惊厥一次；鸡蛋过敏。",
    profession: "学龄前儿童",
    weight: "16.5",
    remark: "妈妈陪诊，怕打针",
    home: { district: "330108", detail: "江陵路5号" },
  },
  baby: {
    id: "patient-chen",
    clinic: "riverside",
    name: "陈一诺",
    sex: "女",
    age: [0, 8],
    mobile: "13900000004",
    pastHistory: "足月顺产，按时接种疫苗。",
    weight: "8.6",
  },
  elder: {
    id: "patient-wu",
    clinic: "riverside",
    name: "吴桂芳",
    sex: "女",
    age: [83, 1],
    mobile: "13900000005",
    hasIdCard: true,
    pastHistory: "冠心病、房颤，长期服用华法林；左髋关节置换术后6年。",
    profession: "退休人员",
    marital: 4,
    weight: "51",
    remark: "听力差，请联系女儿",
    home: { district: "330102", detail: "清波街9号1单元102室" },
    member: { level: "silver", principal: 300, present: 0, points: 860 },
  },
  pregnant: {
    id: "patient-xu",
    clinic: "riverside",
    name: "徐静怡",
    sex: "女",
    age: [29, 5],
    mobile: "13900000006",
    hasIdCard: true,
    pastHistory: "妊娠24周，甲状腺功能减退，服用左甲状腺素。",
    profession: "职员",
    marital: 2,
    weight: "62",
    source: ["source-doctor", "employee-lin"],
    home: { district: "330109", detail: "市心路120号" },
  },
  asthmatic: {
    id: "patient-zheng",
    clinic: "riverside",
    name: "郑浩然",
    sex: "男",
    age: [17, 0],
    mobile: "13900000007",
    pastHistory: "支气管哮喘8年；头孢类过敏。",
    profession: "学生",
    weight: "60",
  },
  member: {
    id: "patient-he",
    clinic: "riverside",
    name: "何美玲",
    sex: "女",
    age: [46, 10],
    mobile: "13900000008",
    hasIdCard: true,
    pastHistory: "失眠3年，子宫肌瘤随访中。",
    profession: "个体经营者",
    marital: 2,
    source: ["source-online", "source-online-map"],
    home: { district: "330108", detail: "长河路200号" },
    member: { level: "silver", principal: 560.5, present: 60, points: 2310 },
  },
  /** has a namesake */
  worker: {
    id: "patient-zhang",
    clinic: "riverside",
    name: "张伟",
    sex: "男",
    age: [38, 4],
    mobile: "13900000009",
    hasIdCard: true,
    pastHistory: "腰椎间盘突出症；否认药物过敏。",
    profession: "工人",
    marital: 2,
    weight: "74",
    company: "钱江机械厂",
  },
  namesake: {
    id: "patient-zhang-2",
    clinic: "riverside",
    name: "张伟",
    sex: "男",
    age: [55, 11],
    mobile: "13900000010",
    pastHistory: "痛风，高尿酸血症；磺胺类过敏。",
    marital: 2,
  },
  /** her surname is pronounced differently from the same character in other words */
  visitor: {
    id: "patient-shan",
    clinic: "riverside",
    name: "单雨欣",
    sex: "女",
    age: [25, 6],
    mobile: "61234567",
    countryCode: "852",
    pastHistory: "",
    marital: 1,
    source: ["source-passing"],
  },
  /** registered in the chain's other clinic */
  lakeside: {
    id: "patient-lin",
    clinic: "lakeside",
    name: "林秀英",
    sex: "女",
    age: [58, 9],
    mobile: "13900000011",
    hasIdCard: true,
    pastHistory: "类风湿关节炎12年，服用甲氨蝶呤；慢性胃炎。",
    profession: "退休人员",
    marital: 2,
    home: { district: "330102", detail: "柳荫街35号" },
    member: { level: "gold", principal: 0, present: 0, points: 5100 },
  },
  single: {
    id: "patient-qian",
    clinic: "single",
    name: "钱志明",
    sex: "男",
    age: [49, 2],
    mobile: "13900000012",
    pastHistory: "慢性支气管炎；吸烟20年。",
    marital: 2,
    member: { level: "silver", principal: 200, present: 20, points: 150 },
  },
  dental: {
    id: "patient-feng",
    clinic: "dental",
    name: "冯嘉怡",
    sex: "女",
    age: [31, 8],
    mobile: "13900000013",
    pastHistory: "利多卡因过敏。",
    marital: 1,
  },
  customer: {
    id: "patient-luo",
    clinic: "drugstore",
    name: "罗秀英",
    sex: "女",
    age: [58, 5],
    mobile: "13900000030",
    pastHistory: "",
    member: { level: "silver", principal: 300, present: 30, points: 860 },
  },
  dentalChild: {
    id: "patient-tang",
    clinic: "dental",
    name: "唐子墨",
    sex: "男",
    age: [9, 4],
    mobile: "13900000014",
    pastHistory: "",
    profession: "学生",
  },
} satisfies Record<string, ExamplePatient>;

/**
 * These are the literal keys, because the table is checked with satisfies. Annotated as a
 * Record<string, ExamplePatient>, it would make this type plain string, and misspelt keys
 * elsewhere would compile.
 */
export type PatientKey = keyof typeof examplePatients;

/** The details of an example patient, as a client would send them. */
export function detailsOf({ age, hasIdCard, source, home, ...example }: ExamplePatient, today: Date) {
  // The id, clinic and member stay behind in example and don't reach the result.
  const { name, sex, mobile, countryCode = "86", pastHistory, profession, marital, weight, company, remark } = example;
  // Ten more days keep the birthday away from today, so the age in whole months is right on the
  // starting day and for weeks after. On 20 June, the baby of eight months gets 10 October as her
  // birthday and turns nine months on 10 July.
  const birthday = toDay(sub(today, { years: age[0], months: age[1], days: 10 }));
  // Id card, source and address are spread in only when the patient has them, so otherwise their
  // keys are missing altogether. Plain optional members such as weight are always there as keys,
  // with undefined as their value.
  return {
    name,
    sex,
    birthday,
    mobile,
    countryCode,
    pastHistory,
    profession,
    marital,
    weight,
    company,
    remark,
    ...(hasIdCard && { idCardType: "居民身份证", idCard: idCardOf(birthday) }),
    ...(source && { sourceId: source[0], sourceFrom: source[1] }),
    ...(home && {
      addressProvinceId: "330000",
      addressProvinceName: "浙江省",
      addressCityId: "330100",
      addressCityName: "杭州市",
      addressDistrictId: home.district,
      addressDistrictName: regions["330100"]![home.district],
      addressDetail: home.detail,
    }),
  };
}

/** A valid id card number that no real person has, because real ones don't use 000. */
function idCardOf(birthday: string): string {
  // Six digits of a district, eight of the birthday and 000 make the 17 that the weights below
  // need, so the birthday must have eight digits once its hyphens are gone. Nothing else goes in:
  // two card holders of the same age would get the same number, and the district stays the same
  // wherever the patient lives.
  const digits = `330108${birthday.replaceAll("-", "")}000`;
  const weights = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2];
  const sum = weights.reduce((total, weight, index) => total + weight * Number(digits[index]), 0);
  // The remainder picks the check character by position. For the birthday 1990-01-01 the weighted
  // sum is 164, and 164 % 11 is 10, which picks the last character, "2". A remainder of 2 picks
  // "X", so the number has to stay a string.
  return digits + "10X98765432"[sum % 11];
}

/** The ways in which patients find a clinic. The first four refer to people, the others at most to a choice. */
export const patientSources: { id: string; name: string; children?: { id: string; name: string }[] }[] = [
  {
    id: "source-referral",
    name: "转诊医生",
    children: [
      { id: "referral-gu", name: "顾明远" },
      { id: "referral-ye", name: "叶秋萍" },
    ],
  },
  { id: "source-doctor", name: "医生推荐" },
  { id: "source-staff", name: "员工推荐" },
  { id: "source-customer", name: "顾客推荐" },
  {
    id: "source-online",
    name: "网络平台",
    children: [
      { id: "source-online-map", name: "地图导航" },
      { id: "source-online-video", name: "短视频" },
    ],
  },
  { id: "source-passing", name: "路过" },
];
