import { GoodsTypeId } from "../../../src/data/goods/goods-types";
import type { GoodsKey } from "../goods/example-goods";
import type { PatientKey } from "../patients/example-patients";
import type { ClinicKey } from "../people/example-people";

/** Discounts for everybody on some types of goods: 0.9 means 90 % of the price. */
export const exampleDiscounts: {
  id: string;
  clinic: ClinicKey;
  name: string;
  typeIds: GoodsTypeId[];
  factor: number;
}[] = [
  {
    id: "discount-herbs",
    clinic: "riverside",
    name: "养生季饮片9折",
    typeIds: [GoodsTypeId.medicineChinesePiece],
    factor: 0.9,
  },
  {
    id: "discount-foods",
    clinic: "single",
    name: "保健食品8折",
    typeIds: [GoodsTypeId.goodsHealthFood],
    factor: 0.8,
  },
];

/** Each takes `amount` off a sheet of `threshold` or more. */
export const exampleCoupons = {
  treatment: { id: "coupon-treatment", name: "理疗体验券", summary: "满100元减20元", threshold: 100, amount: 20 },
  health: { id: "coupon-health", name: "健康代金券", summary: "满200元减50元", threshold: 200, amount: 50 },
} as const;
export type CouponKey = keyof typeof exampleCoupons;

export const exampleCouponHolders: { patient: PatientKey; coupon: CouponKey; count: number }[] = [
  { patient: "hypertensive", coupon: "health", count: 2 },
  { patient: "hypertensive", coupon: "treatment", count: 1 },
  { patient: "worker", coupon: "treatment", count: 3 },
  { patient: "single", coupon: "treatment", count: 1 },
];

/** Coupons for the next visit, given to patients who pay at least `threshold`. */
export const exampleGifts: { id: string; clinic: ClinicKey; name: string; threshold: number; coupon: CouponKey }[] = [
  { id: "gift-treatment", clinic: "riverside", name: "满300元赠理疗体验券", threshold: 300, coupon: "treatment" },
];

/** The number of points that are worth one yuan. */
export const pointsForOneYuan = 100;

/** Goods that members can have for points. */
export const examplePointGoods: { goods: GoodsKey; points: number }[] = [
  { goods: "mask", points: 600 },
  { goods: "footBath", points: 3000 },
];

/** Prepaid cards with money and with services that are paid for by the unit. */
export const exampleCards: {
  id: string;
  patient: PatientKey;
  name: string;
  principal: number;
  present: number;
  /** from today; negative if the card has expired */
  monthsLeft: number;
  services: { goods: GoodsKey; total: number; left: number }[];
}[] = [
  {
    id: "card-acupuncture",
    patient: "hypertensive",
    name: "针灸调理次卡",
    principal: 400,
    present: 50,
    monthsLeft: 8,
    services: [
      { goods: "acupuncture", total: 10, left: 6 },
      { goods: "moxibustion", total: 5, left: 5 },
    ],
  },
  {
    id: "card-massage",
    patient: "worker",
    name: "推拿次卡",
    principal: 0,
    present: 0,
    monthsLeft: 3,
    services: [{ goods: "massage", total: 6, left: 2 }],
  },
  {
    id: "card-expired",
    patient: "elder",
    name: "理疗储值卡",
    principal: 120,
    present: 0,
    monthsLeft: -1,
    services: [],
  },
];
