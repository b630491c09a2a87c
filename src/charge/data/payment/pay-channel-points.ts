/*
 * Holds fixed texts and pictures for promoting a payment channel, in the order of the array.
 * Nothing is computed or loaded here.
 */
import type { PictureName } from "@/theme/picture-names";

interface SellingPoint {
  /**
   * Can't be used to derive the advertisement's picture by adding a suffix: `jssk` goes with
   * `zdrz_ad`, and `yzs` with `mfkt_ad`.
   */
  iconName: PictureName;
  /** in the advertisement */
  adIconName: PictureName;
  title: string;
  description: string;
}

/** Advantages of the service's own payment channel, to show to clinics. */
export const payChannelPoints: readonly SellingPoint[] = [
  {
    iconName: "yhsq",
    adIconName: "yhsq_ad",
    title: "央行授权，安全可信",
    description: "对接联通支付、银联商务、央行授权支付通道，官方认证保障安全",
  },
  {
    iconName: "fld",
    adIconName: "fld_ad",
    title: "费率低，到账快",
    description: "费率低至0.33%，隔天自动到账，兼容主流支付方式",
  },
  {
    iconName: "jssk",
    adIconName: "zdrz_ad",
    title: "极速收款，自动入账",
    description: "线上线下支付、自助支付、为所有支付场景量身定制",
  },
  {
    iconName: "yzs",
    adIconName: "mfkt_ad",
    title: "一站式免费开通",
    description: "免费提供开通服务，并赠送支付所需所有支付硬件设备",
  },
];
