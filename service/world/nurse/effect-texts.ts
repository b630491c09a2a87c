// Prepared texts for the effect of an execution.

const group = (texts: string) => ({ list: texts.split(" ") });

/**
 * The strings are split at every single space, so a text can't contain one: "酸 麻 胀" becomes three
 * choices. Each group is a list of its own within the field.
 */
export const effectTexts = {
  treatmentMethod: [group("针刺 电针 温针灸 艾灸 拔罐 刮痧 推拿 中频治疗"), group("留针20分钟 留针30分钟 闪罐 走罐")],
  treatmentSite: [group("颈部 肩部 腰部 膝部")],
  treatmentResponse: [group("酸 麻 胀 痛 发热"), group("皮肤潮红 出痧 罐印深 局部瘀青"), group("无不适 头晕 乏力")],
  etiologyPathogenesis: [group("风寒 风热 寒湿 湿热 痰湿"), group("气滞血瘀 气血两虚 肝肾不足 脾胃虚弱")],
  treatmentResult: [group("痊愈 显效 好转 无变化"), group("疼痛减轻 活动改善 睡眠改善")],
};

const site = (name: string, texts: string) => ({ name, ...group(texts) });

/**
 * Unlike the groups above, each of these also carries a name.
 */
export const treatmentSites = [
  site("身体部位", "头部 颈部 肩部 上臂 肘部 前臂 腕部 手部 胸部 腹部 背部 腰部 臀部 大腿 膝部 小腿 踝部 足部"),
  site("头颈部穴位", "百会 太阳 风池 风府 印堂 翳风 天柱"),
  site("躯干穴位", "大椎 肩井 肺俞 心俞 肝俞 脾俞 肾俞 大肠俞 膻中 中脘 关元 气海"),
  site("四肢穴位", "合谷 内关 外关 曲池 手三里 足三里 阳陵泉 三阴交 委中 承山 太冲 太溪"),
];
