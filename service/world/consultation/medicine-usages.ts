/*
 * Suggests how a patient usually takes a medicine. A constant table holds adult doses by common
 * name, with oral use as the default that `taken` fills in. `usualUsage` looks up a name, reduces
 * the dose for children and adds a drip rate for infusions; it returns a new object, so callers
 * can't alter the table's entries through it.
 */
import { toCent } from "../../money";

interface UsualUsage {
  usage: string;
  /** a single dose for an adult */
  dosage: number;
  dosageUnit: string;
  freq: string;
  days: number;
  specialRequirement?: string;
  /** 1: a skin test is needed first */
  ast?: number;
}

/**
 * `others` is spread last so that it can replace the oral default, as the infusions do.
 */
const taken = (dosage: number, dosageUnit: string, freq: string, days: number, others: Partial<UsualUsage> = {}) => ({
  usage: "口服",
  dosage,
  dosageUnit,
  freq,
  days,
  ...others,
});

/** The usual usage of the example clinics' medicines, by common name. */
const usages: Record<string, UsualUsage> = {
  阿莫西林胶囊: taken(0.5, "g", "tid", 5, { ast: 1 }),
  头孢克肟分散片: taken(0.1, "g", "bid", 5),
  阿奇霉素片: taken(0.5, "g", "qd", 3, { specialRequirement: "空腹服用" }),
  布洛芬缓释胶囊: taken(0.3, "g", "bid", 3, { specialRequirement: "饭后服用" }),
  对乙酰氨基酚片: taken(0.5, "g", "prn", 3, { specialRequirement: "发热时服用" }),
  氯雷他定片: taken(10, "mg", "qd", 7),
  蒙脱石散: taken(3, "g", "tid", 3, { specialRequirement: "空腹服用" }),
  奥美拉唑肠溶胶囊: taken(20, "mg", "qd", 14, { specialRequirement: "晨起服用" }),
  盐酸二甲双胍片: taken(0.5, "g", "bid", 30, { specialRequirement: "随餐服用" }),
  苯磺酸氨氯地平片: taken(5, "mg", "qd", 28),
  阿托伐他汀钙片: taken(20, "mg", "qn", 28),
  盐酸氨溴索口服溶液: taken(10, "ml", "bid", 5),
  吸入用布地奈德混悬液: taken(1, "mg", "bid", 3, { usage: "雾化吸入" }),
  "5%葡萄糖注射液": taken(250, "ml", "qd", 3, { usage: "静脉滴注" }),
  "0.9%氯化钠注射液": taken(250, "ml", "qd", 3, { usage: "静脉滴注" }),
  注射用头孢曲松钠: taken(2, "g", "qd", 3, { usage: "静脉滴注", ast: 1 }),
  地塞米松磷酸钠注射液: taken(5, "mg", "st", 1, { usage: "静脉注射" }),
  地西泮片: taken(2.5, "mg", "qn", 7, { specialRequirement: "睡前服用" }),
  盐酸曲马多缓释片: taken(0.1, "g", "bid", 3),
  复方盐酸伪麻黄碱缓释胶囊: taken(1, "粒", "bid", 4),
  板蓝根颗粒: taken(10, "g", "tid", 5, { usage: "冲服" }),
  藿香正气口服液: taken(10, "ml", "bid", 3),
  六味地黄丸: taken(8, "丸", "tid", 14),
  小柴胡颗粒: taken(10, "g", "tid", 3, { usage: "冲服" }),
  复方丹参片: taken(3, "片", "tid", 14),
};

export interface Person {
  /** years */
  age?: number | undefined;
  /** kilograms */
  weight?: number | undefined;
}

/**
 * Kilograms from which a child gets the full adult dose.
 */
const grownUp = 60;

/**
 * The usual usage of a medicine. Children's doses depend on the weight, which is estimated from the age if necessary.
 */
export function usualUsage(medicineCadn: string | undefined, { age, weight }: Person) {
  // `Object.hasOwn` keeps a name like "constructor" from finding a member of the prototype.
  const usual = Object.hasOwn(usages, medicineCadn ?? "") ? usages[medicineCadn!]! : undefined;
  if (!usual) return undefined;
  // `||` makes a weight of 0 count as unknown. A child of five is then taken to weigh 5 * 2 + 8 =
  // 18 kg.
  const kilograms = weight || (age ?? 18) * 2 + 8;
  const isChild = age !== undefined && age < 14;
  // Those 18 kg give a share of 18 / 60 = 0.3, so 0.5 g becomes 0.15 g. The cap keeps heavy
  // children from getting more than an adult. Without an age the patient counts as an adult,
  // whatever the weight.
  const share = isChild ? Math.min(1, kilograms / grownUp) : 1;
  return {
    medicineCadn,
    ...usual,
    dosage: String(toCent(usual.dosage * share)),
    ...(usual.usage === "静脉滴注" && { ivgtt: isChild ? 30 : 60, ivgttUnit: "滴/分钟" }),
  };
}
