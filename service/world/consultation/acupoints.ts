import { withPinyin } from "../../pinyin";

// The tree of acupuncture points that can be prescribed.

interface Point {
  id: string;
  name: string;
  namePy?: string;
  namePyFirst?: string;
  type: 0 | 1;
  children: Point[];
}

/** Points that can be used several times on a patient. The client identifies them by these ids. */
const numberedPoints: Record<string, string> = { 阿是穴: "21561066", 夹脊: "2635358615162660400" };

/** The common name of a point, in which 俞 is written as 输. */
const spoken = (name: string) => (/\((.*?)\)/.exec(name)?.[1] ?? name).replace("俞", "输");

/** Points marked with "*" lie in the middle of the body; all others exist on both sides. */
const points = (names: string): Point[] =>
  names.split(" ").map((name) => {
    const plain = name.replace("*", "");
    const id = numberedPoints[plain] ?? `point-${plain}`;
    const { namePy, namePyFirst } = withPinyin({ name: spoken(plain) });
    return { id, name: plain, namePy, namePyFirst, type: plain === name ? 1 : 0, children: [] };
  });

const group = (name: string, children: Point[]): Point => ({ id: `group-${name}`, name, type: 0, children });

export const acupuncture = [
  group("手太阴肺经", points("中府 尺泽 孔最 列缺 太渊 鱼际 少商")),
  group("手阳明大肠经", points("商阳 合谷 阳溪 手三里 曲池 肩髃 迎香")),
  group("足阳明胃经", points("四白 地仓 颊车 下关 头维 天枢 梁丘 足三里 丰隆 内庭")),
  group("足太阴脾经", points("隐白 太白 公孙 三阴交 阴陵泉 血海")),
  group("手少阴心经", points("少海 通里 神门 少冲")),
  group("手太阳小肠经", points("后溪 天宗 听宫")),
  group("足太阳膀胱经", points("睛明 攒竹 风门 肺俞 心俞 膈俞 肝俞 脾俞 胃俞 肾俞 大肠俞 委中 承山 昆仑 至阴")),
  group("足少阴肾经", points("涌泉 太溪 照海")),
  group("手厥阴心包经", points("曲泽 内关 大陵 劳宫")),
  group("手少阳三焦经", points("外关 支沟 翳风")),
  group("足少阳胆经", points("率谷 阳白 风池 肩井 环跳 阳陵泉 悬钟")),
  group("足厥阴肝经", points("行间 太冲 期门")),
  group("督脉", points("腰阳关* 命门* 大椎* 风府* 百会* 水沟*")),
  group("任脉", points("中极* 关元* 气海* 神阙* 中脘* 膻中* 天突*")),
  group("经外奇穴", points("阿是穴* 太阳 印堂* 四神聪* 夹脊 定喘 阑尾 十宣")),
];

/** The points of several schools of acupuncture, with the common name in brackets. */
export const schoolAcupuncture = [
  group("头针", points("顶中线(百会)* 额中线(神庭)* 颞前线(率谷)")),
  group("腹针", points("引气归元(中脘)* 腹四关(天枢) 气旁(气海)*")),
];

export const bodyPosition = group("部位选穴", [
  group("头颈部", points("百会* 太阳 印堂* 风池 迎香 翳风")),
  group("胸腹部", points("膻中* 中脘* 神阙* 气海* 关元* 天枢")),
  group("腰背部", points("大椎* 肺俞 脾俞 肾俞 大肠俞 命门*")),
  group("上肢", points("肩髃 曲池 手三里 外关 内关 合谷")),
  group("下肢", points("血海 足三里 阳陵泉 委中 三阴交 太冲")),
]);
