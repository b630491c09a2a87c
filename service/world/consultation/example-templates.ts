/*
 * Supplies the sample data from which `Templates` fills its list at the start, and prepared advice
 * as pairs of name and text. Each template fills one of `herbs`, `western`, `points` and
 * `products`, and that choice decides the kind of form it becomes. Goods, clinics and people are
 * given by typed keys, which are resolved when the templates are built. The order of the entries
 * is the order in which the templates are created and listed.
 */
import {
  OutpatientTemplateType,
  PrescriptionTemplateSubType,
  PrescriptionTemplateType,
} from "../../../src/outpatient/data/reference/template-codes";
import type { Json } from "../../http";
import type { GoodsKey } from "../goods/example-goods";
import type { ClinicKey, PersonKey } from "../people/example-people";

/**
 * If several contents were filled, `exampleDetail` would use the first of herbs, western, points
 * and products and drop the others.
 */
export interface ExampleTemplate {
  name: string;
  /**
   * Created on first use, so entries of one category that repeat the name share a folder. Without
   * it the template is at the top level.
   */
  folder?: string;
  category: PrescriptionTemplateType;
  type?: OutpatientTemplateType;
  /**
   * Wins over the sub-type that is otherwise derived from the content.
   */
  subType?: PrescriptionTemplateSubType;
  /** the owner's clinic; undefined for templates of the system */
  clinic?: ClinicKey;
  /**
   * Has an effect only together with `clinic`. A clinic without a person is represented by the
   * first of its staff.
   */
  person?: PersonKey;
  source?: string;
  effect?: string;
  majorDisease?: string;
  revision?: string;
  /** names and grams of the herbs in one dose */
  herbs?: string;
  /**
   * Read for `herbs` only; 3 if left out.
   */
  doses?: number;
  western?: [goods: GoodsKey, unitCount: number, usage: Json][];
  /** names of the points, which are used on both sides in three sessions */
  points?: string;
  products?: [goods: GoodsKey, unitCount: number][];
}

const { personal, clinic, chain, system } = PrescriptionTemplateType;
const { classical, clinical } = PrescriptionTemplateSubType;
const diagnosisTreatment = { type: OutpatientTemplateType.diagnosisTreatment };
/**
 * `as const` keeps the literal types of the keys, which would otherwise widen to `string`.
 */
const ofDoctor = { category: personal, clinic: "riverside", person: "doctor" } as const;

/**
 * The dose is in grams but the quantity in boxes: amoxicillin with 2 and `tablet("0.5", "tid", 5)`
 * is two boxes, 0.5 g three times a day for five days.
 */
const tablet = (dosage: string, freq: string, days: number) => ({
  usage: "口服",
  dosage,
  dosageUnit: "g",
  freq,
  days,
  unit: "盒",
});

export const exampleTemplates: ExampleTemplate[] = [
  {
    name: "桂枝汤",
    folder: "解表剂",
    category: system,
    subType: classical,
    source: "《伤寒论》",
    effect: "解肌发表，调和营卫",
    majorDisease: "外感风寒表虚证：头痛发热，汗出恶风，鼻鸣干呕，苔白不渴，脉浮缓或浮弱",
    revision: "项背强者加葛根<br>喘者加厚朴、杏仁",
    herbs: "桂枝9 白芍9 炙甘草6 生姜9 大枣6",
  },
  {
    name: "小柴胡汤",
    folder: "和解剂",
    category: system,
    subType: classical,
    source: "《伤寒论》",
    effect: "和解少阳",
    majorDisease: "少阳证：往来寒热，胸胁苦满，不欲饮食，心烦喜呕，口苦咽干目眩，脉弦",
    herbs: "柴胡12 黄芩9 党参9 法半夏9 炙甘草5 生姜9 大枣6",
  },
  {
    name: "四君子汤",
    folder: "补益剂",
    category: system,
    subType: classical,
    source: "《太平惠民和剂局方》",
    effect: "益气健脾",
    majorDisease: "脾胃气虚证：面色萎白，语声低微，气短乏力，食少便溏，舌淡苔白，脉虚弱",
    herbs: "党参9 白术9 茯苓9 炙甘草6",
  },
  {
    name: "四物汤",
    folder: "补益剂",
    category: system,
    subType: classical,
    source: "《太平惠民和剂局方》",
    effect: "补血调血",
    majorDisease: "营血虚滞证：头晕目眩，心悸失眠，面色无华，月经量少或愆期，舌淡，脉细",
    herbs: "熟地黄12 当归9 白芍9 川芎6",
  },
  {
    name: "体虚易感方",
    category: chain,
    clinic: "riverside",
    subType: clinical,
    effect: "益气固表，健脾和中",
    majorDisease: "反复感冒，自汗乏力",
    herbs: "黄芪15 党参12 白术10 陈皮6 大枣10 炙甘草5",
    doses: 7,
  },
  {
    name: "失眠调理方",
    folder: "内科常用",
    ...ofDoctor,
    effect: "养血安神",
    herbs: "酸枣仁15 茯苓15 川芎6 当归10 甘草5",
    doses: 7,
  },
  {
    name: "上呼吸道感染",
    folder: "内科常用",
    ...ofDoctor,
    western: [
      ["amoxicillin", 2, tablet("0.5", "tid", 5)],
      ["ibuprofen", 1, tablet("0.3", "bid", 3)],
    ],
  },
  { name: "腰痛针刺方", category: clinic, clinic: "riverside", points: "肾俞 委中" },
  {
    name: "发热检查",
    ...diagnosisTreatment,
    ...ofDoctor,
    products: [
      ["bloodCount", 1],
      ["crp", 1],
    ],
  },
  {
    name: "颈椎病理疗",
    ...diagnosisTreatment,
    category: clinic,
    clinic: "riverside",
    products: [
      ["acupuncture", 5],
      ["massage", 5],
      ["electrotherapy", 5],
    ],
  },
];

/** Prepared advice for patients. */
export const exampleAdvice: [name: string, content: string][] = [
  ["感冒", "多饮温水，注意休息<br>饮食清淡，忌辛辣油腻<br>体温超过38.5℃或症状加重时及时就诊"],
  ["高血压", "低盐低脂饮食，戒烟限酒<br>每日早晚测量血压并记录<br>按时服药，不可自行停药"],
  ["糖尿病", "控制主食，少食多餐<br>餐后适量运动，随身携带糖果以防低血糖<br>定期监测血糖"],
  ["服用中药", "饭后半小时温服<br>服药期间忌生冷、浓茶<br>如有不适，停药并联系医生"],
  ["失眠", "按时作息，睡前不看手机<br>下午起不饮茶和咖啡"],
];
