/*
 * Checks the prescriptions of a sheet against small built-in rules and returns findings for
 * display. `reviewOf` flattens the forms into one list of medicines, each with its place; rules
 * about a single medicine then run on each entry, and rules about pairs on the whole list, so a
 * pair is also found across two prescriptions. Controlled substances are recognised by flags of
 * the goods, everything else by parts of names. Nothing is kept between calls.
 */
import { ChargeSourceFormType } from "../../../src/charge/data/charge-codes";
import { PsychotropicNarcoticTypeEnum } from "../../../src/data/clinical-codes";
import { IngredientEnum } from "../../../src/data/goods/goods-codes";
import { controlledSubstancesRule, VerifyLevel } from "../../../src/outpatient/data/reference/cdss-codes";
import type { Json } from "../../http";
import { type Catalogue, type Goods, nameOf } from "../goods/goods";
import { goodsIdOf, isHerbal, orderedForms } from "./consultation-forms";

export interface Finding {
  name: string;
  cnName: string;
  level: VerifyLevel;
  detail: Json;
}

/** A medicine on the sheet and its position. */
interface Prescribed {
  goods: Goods;
  name: string;
  line: Json;
  form: Json;
  /**
   * `index` counts from 0 among the prescriptions of the same name.
   */
  place: { prescriptionName: string; index: number };
}

const prescriptionNames: Partial<Record<ChargeSourceFormType, string>> = {
  [ChargeSourceFormType.westernPrescription]: "中西成药处方",
  [ChargeSourceFormType.infusionPrescription]: "输注处方",
  [ChargeSourceFormType.chinesePrescription]: "中药处方",
  [ChargeSourceFormType.externalPrescription]: "外治处方",
};

/** A stand-in for a real knowledge base: a few rules for what the example clinics sell. */
const allergies = [
  { allergy: "青霉素", medicines: ["阿莫西林"] },
  { allergy: "头孢", medicines: ["头孢"] },
];
/**
 * `{A}` and `{B}` are passed on unfilled, next to the names as `medicineA` and `medicineB`. The
 * order in `medicines` decides which is which, so it must suit the text.
 */
const interactions = [
  {
    medicines: ["曲马多", "地西泮"],
    innComponents: ["曲马多", "地西泮"],
    level: VerifyLevel.forbid,
    influence: "{A}与{B}合用可加重中枢抑制，有呼吸抑制的风险",
    mechanism: "两者均抑制中枢神经系统。",
    measures: "避免合用；确需合用时减量并密切观察。",
  },
  {
    medicines: ["布洛芬", "氨氯地平"],
    innComponents: ["布洛芬", "氨氯地平"],
    level: VerifyLevel.caution,
    influence: "{A}可减弱{B}的降压作用",
    mechanism: "抑制前列腺素合成，引起水钠潴留。",
    measures: "监测血压，必要时换用对乙酰氨基酚。",
  },
];
/** some of the eighteen incompatible pairs of Chinese medicine */
const incompatibleHerbs = [["附子", "半夏"]];
/**
 * Parts of names: 布洛芬 also covers 布洛芬缓释胶囊.
 */
const unsafeInPregnancy = ["附子", "布洛芬", "三七"];

/**
 * The type of prescription that each ingredient flag calls for. The first match wins, so the order
 * counts for goods with several flags.
 */
const controlled: [IngredientEnum, PsychotropicNarcoticTypeEnum][] = [
  [IngredientEnum.JING_1, PsychotropicNarcoticTypeEnum.JING1],
  [IngredientEnum.JING_2, PsychotropicNarcoticTypeEnum.JING2],
  [IngredientEnum.MA, PsychotropicNarcoticTypeEnum.MAZUI],
  [IngredientEnum.DU, PsychotropicNarcoticTypeEnum.DU],
];

/** Problems of a sheet's prescriptions, the worst first. `about`: the patient's known conditions. */
export function reviewOf(catalogue: Catalogue, sheet: Json, about: string, onlyControlled = false): Finding[] {
  const medicines = prescribedIn(catalogue, sheet);
  const findings = medicines.flatMap(controlledSubstance);
  if (!onlyControlled) {
    findings.push(
      ...medicines.flatMap((medicine) => personalRisks(medicine, about)),
      ...interactions.flatMap((interaction) => interactionOf(medicines, interaction)),
      ...incompatibleHerbs.flatMap((pair) => incompatibility(medicines, pair)),
    );
  }
  // The sort is stable: findings of equal level stay in the order in which the rules ran,
  // controlled substances first.
  return findings.sort((one, other) => other.level - one.level);
}

function prescribedIn(catalogue: Catalogue, sheet: Json): Prescribed[] {
  const counts = new Map<string, number>();
  return orderedForms(sheet).flatMap((ordered) => {
    // Herbal forms count as Chinese prescriptions, whatever their own type says.
    const type = isHerbal(ordered) ? ChargeSourceFormType.chinesePrescription : ordered.sourceFormType;
    const prescriptionName = prescriptionNames[type];
    // Forms of other types, such as those for products, are no prescriptions and aren't checked.
    if (!prescriptionName) return [];
    const index = counts.get(prescriptionName) ?? 0;
    // Counted before the lines are looked up, so a form without known goods still takes a number.
    // Two western forms and a Chinese one get 0, 1 and 0.
    counts.set(prescriptionName, index + 1);
    return ordered.lines.flatMap((line) => {
      const goods = catalogue.find(goodsIdOf(line));
      const place = { prescriptionName, index };
      return goods ? [{ goods, name: nameOf(goods), line, form: ordered.form, place }] : [];
    });
  });
}

const placed = ({ goods, name, line, place }: Prescribed, reason: string) => ({
  cadn: name,
  goodsId: goods.id,
  keyId: line.keyId,
  reason,
  ...place,
});

/**
 * Reports every controlled medicine, even on the right type of prescription, because pages use this to recognise them.
 */
function controlledSubstance(medicine: Prescribed): Finding[] {
  const { goods, name, form } = medicine;
  // `dangerIngredient` is a set of bits. Without it, or without a match, the empty array leaves
  // both names undefined and nothing is reported.
  const [ingredient, type] = controlled.find(([bit]) => (goods.dangerIngredient ?? 0) & bit) ?? [];
  if (!ingredient) return [];
  const isRight = form.psychotropicNarcoticType === type;
  const reason = isRight ? `${name}属于管制药品` : `${name}属于管制药品，请使用对应类型的处方`;
  const detail = { ...placed(medicine, reason), prescriptionType: [ingredient] };
  const level = isRight ? VerifyLevel.tips : VerifyLevel.forbid;
  return [{ name: controlledSubstancesRule, cnName: "管制药品", level, detail }];
}

function personalRisks(medicine: Prescribed, about: string): Finding[] {
  const { name } = medicine;
  const isOneOf = (names: string[]) => names.some((part) => name.includes(part));
  // Up to three characters may stand between the allergen and 过敏, and 否认 directly before the
  // allergen rules it out: 青霉素过敏 and 青霉素类过敏 match, 否认青霉素过敏 doesn't.
  const findings = allergies
    .filter(({ allergy, medicines }) => new RegExp(`(?<!否认)${allergy}\\S{0,3}过敏`).test(about) && isOneOf(medicines))
    .map(({ allergy }) => {
      const detail = placed(medicine, `患者对${allergy}过敏，禁用${name}`);
      return { name: "ALLERGY", cnName: "过敏史", level: VerifyLevel.forbid, detail };
    });
  // 妊娠 alone isn't enough; a number of weeks must follow, as in 妊娠12周.
  if (/妊娠\d+周|已怀孕|孕\d+周/.test(about) && isOneOf(unsafeInPregnancy)) {
    const detail = placed(medicine, `孕期慎用${name}`);
    findings.push({ name: "PREGNANCY", cnName: "特殊人群", level: VerifyLevel.caution, detail });
  }
  return findings;
}

function interactionOf(medicines: Prescribed[], interaction: (typeof interactions)[number]): Finding[] {
  const { medicines: names, innComponents, level, ...explanation } = interaction;
  // Takes the first medicine that matches each name, so a rule yields at most one finding, even if
  // several medicines on the sheet match.
  const [one, other] = names.map((name) => medicines.find((medicine) => medicine.name.includes(name)));
  if (!one || !other) return [];
  const western = { medicineA: one.name, medicineB: other.name, level, ...explanation };
  const [innComponentA, innComponentB] = innComponents;
  const detail = {
    western: { ...western, innComponentA, innComponentB },
    goodsId1: one.goods.id,
    goodsId2: other.goods.id,
  };
  return [{ name: "INTERACTION", cnName: "药物相互作用", level, detail }];
}

function incompatibility(medicines: Prescribed[], pair: string[]): Finding[] {
  // Searches as `interactionOf` does; 半夏 also finds 法半夏.
  const [one, other] = pair.map((name) => medicines.find((medicine) => medicine.name.includes(name)));
  if (!one || !other) return [];
  const detail = {
    chinese: [{ reason: `${one.name}反${other.name}，属于十八反` }],
    goodsId1: one.goods.id,
    goodsId2: other.goods.id,
  };
  return [{ name: "INCOMPATIBLE_HERBS", cnName: "配伍禁忌", level: VerifyLevel.forbid, detail }];
}
