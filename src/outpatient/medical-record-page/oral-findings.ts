/**
 * Holds wordings of dental findings as lists, each written in one string and cut at every single
 * space, so a finding can't contain a space, and a doubled or trailing one would add an empty
 * finding.
 */
const list = (texts: string) => texts.split(" ");

/** for chosen teeth */
export const findingsOfTeeth = list(
  "龋坏 深龋 残根 残冠 缺失 松动Ⅰ度 松动Ⅱ度 松动Ⅲ度 叩痛 探痛 冷诊敏感 楔状缺损 牙体折裂 充填物 冠修复 阻生 牙龈退缩 牙周袋",
);

/** for the whole mouth, in groups */
export const findingTabs: readonly { title: string; groups: readonly (readonly string[])[] }[] = [
  {
    title: "牙周",
    groups: [
      list("牙龈色粉质韧 牙龈红肿 牙龈出血 牙龈退缩 牙龈增生"),
      list("牙石Ⅰ度 牙石Ⅱ度 牙石Ⅲ度 色素沉着 口腔卫生良好 口腔卫生差"),
    ],
  },
  {
    title: "黏膜",
    groups: [
      list("黏膜无异常 黏膜溃疡 黏膜糜烂 白色斑纹 假膜形成 疱疹"),
      list("舌体无异常 舌乳头萎缩 地图舌 舌系带过短 唇部干裂"),
    ],
  },
  {
    title: "颌面",
    groups: [
      list("面部对称 面部肿胀 张口度正常 张口受限 颌下淋巴结肿大"),
      list("关节弹响 关节压痛 咬合正常 深覆盖 反咬合 开咬合 牙列拥挤 牙列稀疏"),
    ],
  },
];
