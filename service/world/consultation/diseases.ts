/*
 * Parses a catalogue text once, while loading, into entries that can be searched, then answers
 * lookups by keyword or by exact name with fresh plain records.
 */
import { matches, withPinyin } from "../../pinyin";

/** The insurance's disease catalogue, with the international classification's codes. */
const catalogue = `
J06.9 急性上呼吸道感染;J02.9 急性咽炎;J03.9 急性扁桃体炎;J04.0 急性喉炎;J20.9 急性支气管炎;J42 慢性支气管炎;J18.9 肺炎;J45.9 支气管哮喘;J11.1 流行性感冒
J30.4 过敏性鼻炎;J31.0 慢性鼻炎;J01.9 急性鼻窦炎;J31.2 慢性咽炎;R05 咳嗽;R50.9 发热;R51 头痛;R42 眩晕;G43.9 偏头痛;G47.0 失眠;G51.0 面神经麻痹;R56.0 热性惊厥
I10 高血压病;I25.1 冠心病;I48 心房颤动;I49.9 心律失常;I63.9 脑梗死;E78.5 高脂血症;E11.9 2型糖尿病;E03.9 甲状腺功能减退症;E05.9 甲状腺功能亢进症;M10.9 痛风;E79.0 高尿酸血症
K29.5 慢性胃炎;K25.9 胃溃疡;K21.9 胃食管反流病;K30 功能性消化不良;A09 急性胃肠炎;K59.0 便秘;K76.0 脂肪肝;K80.2 胆囊结石;N20.0 肾结石;N39.0 尿路感染;D50.9 缺铁性贫血
N94.6 痛经;N92.6 月经不调;N76.0 阴道炎;D25.9 子宫肌瘤;M54.5 腰痛;M51.2 腰椎间盘突出;M75.0 肩周炎;M17.9 膝骨关节炎;M06.9 类风湿关节炎;M81.9 骨质疏松;S93.4 踝关节扭伤
L30.9 湿疹;L50.9 荨麻疹;L70.9 痤疮;L28.0 神经性皮炎;B02.9 带状疱疹;H10.9 结膜炎;H66.9 中耳炎
K02.9 龋病;K04.0 牙髓炎;K05.1 慢性牙龈炎;K05.3 慢性牙周炎;K05.2 智齿冠周炎;K12.0 口腔溃疡
A15.0 肺结核;B08.4 手足口病;B01.9 水痘;B05.9 麻疹;B26.9 流行性腮腺炎;A38 猩红热;B18.1 乙型病毒性肝炎`;

/**
 * Without the trim, the line break after the opening quote would make a first entry that has no
 * name.
 */
const diseases = catalogue
  .trim()
  .split(/[;\n]/)
  .map((entry) => {
    const [code, name] = entry.split(" ");
    return withPinyin({ code: code!, name: name! });
  });

const record = ({ code, name }: { code: string; name: string }) => ({ code, name, hint: "", type: 0 });

export const searchDiseases = (keyword: string | undefined) =>
  diseases.filter((disease) => matches(keyword, disease, disease.code)).map(record);

/**
 * Results follow the catalogue's order, not that of the names; unknown names are left out and
 * repeated ones give one record.
 */
export const diseasesNamed = (names: unknown[]) => diseases.filter(({ name }) => names.includes(name)).map(record);
