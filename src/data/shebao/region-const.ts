// The service imports this file too, so it must not import anything.

/** Regions to whose medical insurance a clinic can be connected. */
export enum RegionConst {
  CHENG_DU = "sichuan_chengdu",
  BEI_JING = "beijing",
  LU_ZHOU = "luzhou",
  CHONG_QING = "chongqing",
  CHONG_QING_GB = "chongqing_gb",
  SHEN_ZHEN = "shenzhen",
  SHEN_ZHEN_GB = "shenzhen_gb",
  WU_HAN = "wuhan",
  NAN_CHANG = "nanchang",
  HANG_ZHOU = "hangzhou",
  QU_ZHOU = "quzhou",
  GUANG_ZHOU = "guangzhou",
  GUANG_ZHOU_GB = "guangzhou_gb",
  MAO_MING = "maoming",
  ZHAN_JIANG = "zhanjiang",
  FO_SHAN = "foshan",
  DONG_GUAN = "dongguan",
  QING_DAO = "qingdao",
  XI_AN = "xian",
  SHEN_YANG = "shenyang",
  NAN_JING = "nanjing",
  HE_ZHOU = "hezhou",
  NING_BO = "ningbo",
  MIAN_YANG = "mianyang",
  HAN_ZHONG = "hanzhong",
  /** no insurance is connected */
  NATIONAL_DEFAULT = "national-default",
  DA_LIAN = "dalian",
}
