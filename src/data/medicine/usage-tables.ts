// The service imports this file too, so it must not import anything.

const named = (names: string) => names.split(" ").map((name) => ({ name }));

/** `id` is only the position in the list and is never stored. */
const options = (names: string) => names.split(" ").map((name, index) => ({ id: index + 1, name }));

const usages = (type: number, names: string) => names.split(" ").map((name) => ({ type, name }));

const freq = (en: string, name: string, time: number, hMultiple: number) => ({ id: en, en, name, time, hMultiple });

/** The options for infusions. */
export const InfusionMedicine = {
  usage: usages(
    1,
    "静脉滴注 静脉注射 肌内注射 腔内注射 雾化吸入 皮下注射 皮内注射 穴位注射 直肠滴注 椎管内注射 局部注射 局部麻醉 超声透药 入壶静滴 输液冲管 静脉泵入 封管 鼻饲 膀胱给药",
  ),
};

/** The options for prescribing western medicine, and the units of all goods. */
export const WesternMedicine = {
  /**
   * `type`: 1 infusions; 2 other usages that a nurse carries out; 3 usages without an exact amount; 0 all others. All
   * infusion routes are listed here, and those that are possible without an infusion have type 2.
   */
  usage: [
    ...usages(0, "口服 含服 舌下含服 嚼服 冲服 餐前口服 餐后口服"),
    ...usages(2, "肌内注射 皮下注射 皮内注射 静脉注射"),
    ...usages(1, "静脉滴注 入壶静滴 静脉泵入"),
    ...usages(2, "雾化吸入"),
    ...usages(3, "外用 滴眼 滴鼻 滴耳 涂眼 涂抹 喷鼻 喷喉 含漱 外洗 湿敷"),
    ...usages(0, "吸入 贴患处 直肠给药 阴道给药"),
    ...usages(2, "穴位注射 局部注射 腔内注射 椎管内注射 局部麻醉 超声透药 直肠滴注 灌肠 膀胱给药 鼻饲"),
    ...usages(1, "输液冲管 封管"),
  ],
  /** `time` is how many times in `hMultiple` hours. With 0 hours it is the total number; 0 times means when needed. */
  freq: [
    freq("qd", "每天1次", 1, 24),
    freq("bid", "每天2次", 2, 24),
    freq("tid", "每天3次", 3, 24),
    freq("qid", "每天4次", 4, 24),
    freq("qn", "每晚1次", 1, 24),
    freq("qm", "每早1次", 1, 24),
    freq("st", "立即使用", 1, 0),
    freq("once", "仅用1次", 1, 0),
    freq("prn", "必要时", 0, 0),
    freq("q12h", "每12小时1次", 1, 12),
    freq("q8h", "每8小时1次", 1, 8),
    freq("q6h", "每6小时1次", 1, 6),
    freq("q4h", "每4小时1次", 1, 4),
    freq("q2h", "每2小时1次", 1, 2),
    freq("qh", "每小时1次", 1, 1),
    freq("qod", "隔天1次", 1, 48),
    freq("qw", "每周1次", 1, 168),
    freq("biw", "每周2次", 2, 168),
    freq("tiw", "每周3次", 3, 168),
    freq("qow", "每2周1次", 1, 336),
  ],
  remarkList: named(
    "饭前服用 饭后服用 随餐服用 空腹服用 睡前服用 晨起服用 整片吞服 多饮水 发热时服用 疼痛时服用 避光使用",
  ),
  astList: [
    { value: 1, name: "皮试" },
    { value: 2, name: "续用" },
    { value: 3, name: "免试" },
  ],
  ivgtt: [20, 30, 40, 50, 60, 80],
  medicinePricingUnit: named("片 粒 丸 袋 支 瓶 贴 包 板 枚 颗 滴 g mg ml"),
  dosageUnit: named("片 粒 丸 袋 支 瓶 贴 包 滴 喷 揿 g mg ug kg ml L IU 万IU U 万U mmol"),
  medicineDosageFormUnit: named("片 粒 丸 袋 支 瓶 贴 包 枚 颗 块 条 管 滴 喷 揿 g mg ml"),
  materialUnit: named("盒 袋 包 瓶 支 个 箱 卷 把 套 件 桶 罐 副 台 张 片 根 条 捆"),
  materialDosageFormUnit: named("个 支 片 根 条 张 只 块 枚 副 把 套 件 卷 包 袋 盒 瓶 米 g ml"),
  dosageFormUnit: named("ml g mg ug IU 万IU U 万U 支 瓶 袋"),
  unit: named("盒 瓶 支 袋 片 粒 丸 贴 包"),
  materialAndCommodityUnit: named("盒 瓶 袋 包 支 个 片 贴 罐 箱 套 件 桶 提 板 卷 根 条"),
  prescriptionInfusionDefaultValues: { usage: "静脉滴注", freq: "qd", ivgtt: 60, ivgttUnit: "滴/分钟" },
};

/**
 * The options for prescribing herbs. How many days an outside pharmacy's medicine lasts is computed from these texts,
 * so keep forms such as "1日3次" and "每次10g".
 */
export const ChineseMedicine = {
  freq: options("1日1次 1日2次 1日3次 1日4次 2日1次 必要时"),
  dailyDosage: options("1日1剂 1日2剂 2日1剂 3日1剂"),
  /** how a single herb is decocted */
  specialRequirement: options("先煎 后下 包煎 另煎 烊化 冲服 兑服 捣碎 研末冲服 煎汤代水"),
  usages: options("煎服 冲服 制膏 制丸 打粉 代茶饮 含漱 外洗 外敷 熏蒸 泡脚 灌肠"),
  usageLevel: options(
    "每次50ml 每次100ml 每次150ml 每次200ml 每次250ml 每次1袋 每次2袋 每次3g 每次5g 每次6g 每次9g 每次10g 每次15g 适量",
  ),
  usageDays: options("约服3天 约服5天 约服7天 约服10天 约服14天 约服15天 约服20天 约服30天"),
  requirement: options(
    "饭前温服 饭后温服 空腹服用 睡前服用 早晚分服 少量频服 忌食辛辣 忌食生冷 忌食油腻 忌烟酒 忌浓茶",
  ),
  /** defaults of a new prescription: first for pieces, then for granules */
  prescriptionDefaultValues: [
    { usage: "煎服", dailyDosage: "1日1剂", freq: "1日3次", usageLevel: "每次150ml" },
    { usage: "冲服", dailyDosage: "1日1剂", freq: "1日2次", usageLevel: "每次1袋" },
  ],
  /**
   * Defaults by usage. Medicine made for many days has no daily dose; the empty text removes that of the previous
   * usage.
   */
  chinesePRUsageDefault: [
    { usage: "煎服", dailyDosage: "1日1剂", freq: "1日3次", usageLevel: "每次150ml" },
    { usage: "冲服", dailyDosage: "1日1剂", freq: "1日2次", usageLevel: "每次1袋" },
    { usage: "制膏", dailyDosage: "", freq: "1日2次", usageLevel: "每次15g" },
    { usage: "制丸", dailyDosage: "", freq: "1日3次", usageLevel: "每次9g" },
    { usage: "打粉", dailyDosage: "", freq: "1日3次", usageLevel: "每次3g" },
    { usage: "代茶饮", dailyDosage: "1日1剂", freq: "", usageLevel: "适量" },
    { usage: "含漱", dailyDosage: "1日1剂", freq: "1日3次", usageLevel: "适量" },
    { usage: "外洗", dailyDosage: "1日1剂", freq: "1日2次", usageLevel: "适量" },
    { usage: "外敷", dailyDosage: "1日1剂", freq: "1日1次", usageLevel: "适量" },
    { usage: "熏蒸", dailyDosage: "1日1剂", freq: "1日1次", usageLevel: "适量" },
    { usage: "泡脚", dailyDosage: "1日1剂", freq: "1日1次", usageLevel: "适量" },
    { usage: "灌肠", dailyDosage: "1日1剂", freq: "1日1次", usageLevel: "每次100ml" },
  ],
};
