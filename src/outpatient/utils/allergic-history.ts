// An allergic history needs no warning if it only says that there is no allergy. Everything that these patterns don't
// recognise counts as an allergy.

const no = "(?:患者|既往)?(?:否认|暂无|没有|未发现|未见|无)";
const allergens = "(?:药物?|食物|花粉|接触物|其他|其它)";
const allergy = `(?:明显|明确|已知|特殊)?(?:${allergens}(?:[、及和与或]?${allergens})*)?过敏(?:史|物|反应)?`;
const separator = "[，,、；;。\\s]";

/** not filled in: only dashes, full stops and the like */
export const regex1 = /^[\s\-—/\\，,、；;。.]+$/;
/** 无, 否认, 无特殊 */
export const regex2 = new RegExp(`^${no}(?:特殊|殊|异常)?${separator}*$`);
/** 否认药物及食物过敏史, also several of the kind in a row */
export const regex3 = new RegExp(`^(?:${no}${allergy}(?:${separator}+|$))+$`);
/** 过敏史：无 */
export const regex4 = new RegExp(`^${allergy}[：:]?(?:${no}|阴性|[(（]-[)）])${separator}*$`);

export function allergicHistoryWaring(text?: string): boolean {
  if (!text || text === "否认药物过敏史" || text === "否认食物过敏史") return false;
  return ![regex1, regex2, regex3, regex4].some((pattern) => pattern.test(text));
}
