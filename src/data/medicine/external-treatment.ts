// The service imports this file too, so it must not import anything.

/** `usageType` of an external prescription: an index into `UsageTypeOptions`. */
export enum ExternalPRUsageTypeEnum {
  tieFu = 0,
  zhenCi = 1,
  aiJiu = 2,
  baGuan = 3,
  guaSha = 4,
  tuiNa = 5,
}

/** `usageSubType` of a plaster. For all types, 0 means "no sub-type". */
export enum TieFuUsageSubTypeEnum {
  /** made from the herbs of the prescription */
  xianPeiTie = 1,
  chengPinTie = 2,
}

export interface ExternalTypeOption {
  value: number;
  label: string;
}

const numbered = (labels: string): ExternalTypeOption[] =>
  labels.split(" ").map((label, index) => ({ value: index + 1, label }));

export const TieFuSubOptions: readonly ExternalTypeOption[] = [
  { value: TieFuUsageSubTypeEnum.xianPeiTie, label: "现配贴" },
  { value: TieFuUsageSubTypeEnum.chengPinTie, label: "成品贴" },
];
export const ZhenCiSubOptions: readonly ExternalTypeOption[] = numbered("毫针 电针 温针 火针 耳针 揿针 三棱针 梅花针");
export const AiJiuSubOptions: readonly ExternalTypeOption[] = numbered("艾条灸 艾炷灸 隔物灸 艾盒灸 雷火灸 督灸");
export const BaGuanSubOptions: readonly ExternalTypeOption[] = numbered("留罐 闪罐 走罐 刺络拔罐 药罐");
export const TuiNaSubOptions: readonly ExternalTypeOption[] = numbered("成人推拿 小儿推拿 正骨");

export interface ExternalUsageTypeOption extends ExternalTypeOption {
  children: readonly ExternalTypeOption[];
}

export const UsageTypeOptions: readonly ExternalUsageTypeOption[] = [
  { value: ExternalPRUsageTypeEnum.tieFu, label: "贴敷", children: TieFuSubOptions },
  { value: ExternalPRUsageTypeEnum.zhenCi, label: "针刺", children: ZhenCiSubOptions },
  { value: ExternalPRUsageTypeEnum.aiJiu, label: "艾灸", children: AiJiuSubOptions },
  { value: ExternalPRUsageTypeEnum.baGuan, label: "拔罐", children: BaGuanSubOptions },
  { value: ExternalPRUsageTypeEnum.guaSha, label: "刮痧", children: [] },
  { value: ExternalPRUsageTypeEnum.tuiNa, label: "推拿", children: TuiNaSubOptions },
];

/** How often an external treatment is done, with the fields of `Freq`. */
export const ExternalFreqOptions = [
  { id: "qd", en: "qd", name: "1日1次", time: 1, hMultiple: 24 },
  { id: "bid", en: "bid", name: "1日2次", time: 2, hMultiple: 24 },
  { id: "qod", en: "qod", name: "2日1次", time: 1, hMultiple: 48 },
  { id: "q3d", en: "q3d", name: "3日1次", time: 1, hMultiple: 72 },
  { id: "qw", en: "qw", name: "1周1次", time: 1, hMultiple: 168 },
  { id: "biw", en: "biw", name: "1周2次", time: 2, hMultiple: 168 },
  { id: "tiw", en: "tiw", name: "1周3次", time: 3, hMultiple: 168 },
  { id: "qow", en: "qow", name: "2周1次", time: 1, hMultiple: 336 },
];

/** How long a plaster stays on. The text "贴敷" is shown before the label. */
export const ExternalConfig = {
  requirement: {
    list: ["30分钟", "1小时", "2小时", "4小时", "6小时", "8小时", "12小时", "24小时"].map((label) => ({ label })),
  },
};

export const ExternalZhenJiuRequirement = [
  "平补平泻",
  "补法",
  "泻法",
  "不留针",
  "留针15分钟",
  "留针20分钟",
  "留针30分钟",
  "出针后按压",
].map((name) => ({ name }));
