/**
 * Holds the fixed choices offered for a patient's document, profession, marital status and
 * ethnicity. The texts are split at single spaces, so no choice may contain one, and a doubled
 * space would add an empty choice.
 */
const list = (texts: string) => texts.split(" ");

/** Also assumed for a document without a kind. */
export const residentIdCard = "居民身份证";

export const idCardTypes = [
  residentIdCard,
  ...list("户口簿 出生医学证明 护照 港澳居民来往内地通行证 台湾居民来往大陆通行证 外国人永久居留身份证 军官证 其他"),
];

export const professions = list(
  "学龄前儿童 学生 教师 医务人员 公务员 职员 工人 农民 商业服务人员 餐饮从业人员 个体经营者 自由职业者 军人 家务及待业 退休人员 其他",
);

export const maritalOptions = [
  { label: "未婚", value: 1 },
  { label: "已婚", value: 2 },
  { label: "离异", value: 3 },
  { label: "丧偶", value: 4 },
];

/**
 * The pieces are joined before the split, so each piece but the last must end with a space, or two
 * names would merge.
 */
export const ethnicities = list(
  "汉族 壮族 满族 回族 苗族 维吾尔族 土家族 彝族 蒙古族 藏族 布依族 侗族 瑶族 朝鲜族 白族 哈尼族 哈萨克族 黎族 傣族 畲族 " +
    "傈僳族 仡佬族 东乡族 高山族 拉祜族 水族 佤族 纳西族 羌族 土族 仫佬族 锡伯族 柯尔克孜族 达斡尔族 景颇族 毛南族 撒拉族 " +
    "布朗族 塔吉克族 阿昌族 普米族 鄂温克族 怒族 京族 基诺族 德昂族 保安族 俄罗斯族 裕固族 乌孜别克族 门巴族 鄂伦春族 独龙族 " +
    "塔塔尔族 赫哲族 珞巴族",
);
