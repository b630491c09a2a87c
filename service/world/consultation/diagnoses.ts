/*
 * Suggests diagnoses for a free text by comparing it with a fixed table of example entries. Two
 * small helpers build that table from space-separated words and herb lists while the module loads,
 * and nothing changes it here afterwards. A lookup weighs the entries by plain substring search,
 * drops those that fit neither the text nor the patient's sex, and returns the rest by falling
 * weight.
 */
import type { GoodsKey } from "../goods/example-goods";

interface Formula {
  /**
   * Also searched for in the text, where a hit weighs as much as the diagnosis's own name.
   */
  syndrome: string;
  herbs: readonly [goods: GoodsKey, grams: number][];
}

interface PossibleDiagnosis {
  name: string;
  /** words in the complaint that suggest this diagnosis */
  complaints: readonly string[];
  /**
   * Unset fits everyone. "female" also leaves the diagnosis out when the patient's sex is
   * undefined.
   */
  sex?: "female";
  isSerious?: boolean;
  /** other symptoms to ask about */
  symptoms: readonly string[];
  physical: readonly string[];
  tests: readonly string[];
  treatment: readonly string[];
  formulas: readonly Formula[];
}

/**
 * Splits at single spaces. A doubled space would yield an empty word, which every text contains,
 * so that diagnosis would match everything. For the same reason an empty list is written as [] and
 * not as words("").
 */
const words = (text: string) => text.split(" ");
const formula = (syndrome: string, ...herbs: [GoodsKey, number][]): Formula => ({ syndrome, herbs });

/**
 * Shared by two diagnoses: a text with 痰热壅肺证 gives both 急性支气管炎 and 肺炎 a weight of 2, and a changed
 * dose applies to both.
 */
const bronchitis = formula("痰热壅肺证", ["scutellaria", 10], ["pinellia", 9], ["tangerinePeel", 9], ["liquorice", 6]);
const windCold = formula("风寒束表证", ["cinnamonTwig", 9], ["whitePeony", 9], ["liquorice", 6], ["jujube", 10]);
const windHeat = formula("风热犯表证", ["honeysuckle", 15], ["scutellaria", 10], ["bupleurum", 12], ["liquorice", 6]);
const weakSpleen = formula(
  "脾胃虚弱证",
  ["codonopsis", 15],
  ["atractylodes", 10],
  ["poria", 15],
  ["friedLiquorice", 6],
);

/** Diagnoses for the example patients. They only show how suggestions look and are no help for real patients. */
const diagnoses: readonly PossibleDiagnosis[] = [
  {
    name: "急性上呼吸道感染",
    complaints: words("发热 咽痛 流涕 鼻塞 咳嗽 头痛"),
    symptoms: words("怕冷 全身酸痛 咽干"),
    physical: words("体温 咽部检查"),
    tests: words("血常规 C反应蛋白"),
    treatment: words("多饮水 休息"),
    formulas: [windCold, windHeat],
  },
  {
    name: "急性支气管炎",
    complaints: words("咳嗽 咳痰 气喘 发热"),
    symptoms: words("痰的颜色 胸闷"),
    physical: words("肺部听诊 体温"),
    tests: words("血常规 胸片"),
    treatment: words("雾化吸入"),
    formulas: [bronchitis],
  },
  {
    name: "肺炎",
    complaints: words("高热 胸痛 气促"),
    isSerious: true,
    symptoms: words("铁锈色痰 寒战"),
    physical: words("肺部听诊 血氧饱和度"),
    tests: words("血常规 胸片"),
    treatment: words("住院治疗"),
    formulas: [bronchitis],
  },
  {
    name: "急性胃肠炎",
    complaints: words("腹泻 呕吐 腹痛 恶心"),
    symptoms: words("大便性状 口渴"),
    physical: words("腹部触诊 脱水程度"),
    tests: words("血常规 大便常规"),
    treatment: words("补液"),
    formulas: [weakSpleen],
  },
  {
    name: "慢性胃炎",
    complaints: words("胃痛 胃胀 反酸 嗳气"),
    symptoms: words("与进食的关系 黑便"),
    physical: words("腹部触诊"),
    tests: words("胃镜 幽门螺杆菌检测"),
    treatment: words("规律饮食"),
    formulas: [weakSpleen],
  },
  {
    name: "高血压病",
    complaints: words("头晕 头胀 血压高"),
    symptoms: words("胸闷 视物模糊"),
    physical: words("血压 心脏听诊"),
    tests: words("心电图 血脂"),
    treatment: words("低盐饮食"),
    formulas: [],
  },
  {
    name: "失眠",
    complaints: words("失眠 入睡困难 多梦 早醒"),
    symptoms: words("心烦 白天疲倦"),
    physical: words("舌象 脉象"),
    tests: [],
    treatment: words("睡前放松 针刺治疗"),
    formulas: [
      formula(
        "心脾两虚证",
        ["sourJujubeSeed", 15],
        ["poria", 15],
        ["angelica", 10],
        ["astragalus", 15],
        ["jujube", 10],
      ),
    ],
  },
  {
    name: "腰椎间盘突出",
    complaints: words("腰痛 下肢麻木 腿麻"),
    symptoms: words("大小便异常 夜间痛"),
    physical: words("直腿抬高试验 腰部活动度"),
    tests: words("腰椎磁共振"),
    treatment: words("推拿治疗 针刺治疗"),
    formulas: [formula("气滞血瘀证", ["angelica", 12], ["ligusticum", 10], ["whitePeony", 15], ["liquorice", 6])],
  },
  {
    name: "痛经",
    complaints: words("痛经 经期腹痛 小腹痛"),
    sex: "female",
    symptoms: words("月经量 血块"),
    physical: words("腹部触诊"),
    tests: words("妇科彩超"),
    treatment: words("艾灸"),
    formulas: [formula("寒凝血瘀证", ["angelica", 12], ["ligusticum", 9], ["cinnamonTwig", 9], ["whitePeony", 12])],
  },
];

/** The diagnoses that match a text, the best match first. `text`: complaint, diagnosis or syndrome. */
export function possibleDiagnoses(text: string, sex: string | undefined): PossibleDiagnosis[] {
  // A complaint counts 1, a name or syndrome 2. "痛经" gives the diagnosis 痛经 1 + 2 = 3, while
  // "经期腹痛" gives it 1 and also gives 急性胃肠炎 1, through 腹痛.
  const weightOf = ({ name, complaints, formulas }: PossibleDiagnosis) =>
    complaints.filter((complaint) => text.includes(complaint)).length +
    [name, ...formulas.map(({ syndrome }) => syndrome)].filter((known) => text.includes(known)).length * 2;
  // The filter makes a new array, so sorting leaves the table's order alone. Equal weights keep
  // that order. The entries themselves are the shared ones, so callers must not change them.
  return diagnoses
    .filter((diagnosis) => weightOf(diagnosis) > 0 && (!diagnosis.sex || diagnosis.sex === sex))
    .sort((one, other) => weightOf(other) - weightOf(one));
}
