/*
 * Describes everyday business as fixed tables: baskets of goods grouped by kind of care, daily
 * numbers for some of the clinics, and a weighted list of payment methods. The clinic table is
 * assembled from the baskets, and naming a list twice there gives it more weight. The baskets are
 * shared objects rather than copies, so a changed basket changes for every clinic that uses it.
 */
import { PayMethod } from "../../../src/charge/data/charge-codes";
import type { GoodsKey } from "../goods/example-goods";
import type { ClinicKey } from "../people/example-people";

/** The quantity of each goods, in packages, grams or sessions. */
export type Order = Partial<Record<GoodsKey, number>>;

/** A clinic's typical business. The numbers are for an ordinary day. */
export interface Trade {
  visits: number;
  sales: number;
  /**
   * Empty only for the drugstore, which has no visits, so a choice from this list has to be
   * skipped when it is empty.
   */
  orders: Order[];
  /** only in hospitals */
  admissions?: number;
  checkUps?: number;
}

const general: Order[] = [
  { amoxicillin: 2, ibuprofen: 1, bloodCount: 1 },
  { cefixime: 2, ambroxol: 1, crp: 1, nebulization: 2 },
  { amlodipine: 4, atorvastatin: 4, ecg: 1 },
  { metformin: 4, bloodSugar: 1 },
  { omeprazole: 2, smectite: 1, patchouli: 1 },
  { ceftriaxone: 3, saline: 3, infusion: 3 },
  { loratadine: 2, isatis: 1 },
];

const chinese: Order[] = [
  { astragalus: 210, codonopsis: 105, atractylodes: 84, poria: 105, friedLiquorice: 42 },
  { bupleurum: 70, whitePeony: 105, angelica: 84, sourJujubeSeed: 105 },
  { astragalusGranule: 42, poriaGranule: 28, angelicaGranule: 28, moxibustion: 1 },
  { acupuncture: 2, massage: 1, salvia: 2 },
  { acupuncture: 1, cupping: 1, electrotherapy: 2 },
];

const dental: Order[] = [
  { scaling: 1 },
  { filling: 2, dentalFilm: 1 },
  { rootCanal: 1, dentalFilm: 2, ibuprofen: 1 },
  { extraction: 1, amoxicillin: 1 },
  { fissureSealing: 4 },
];

/**
 * Clinics may be absent, so a lookup can give undefined. Riverside names the Chinese baskets
 * twice: of its 7 + 5 + 5 = 17 entries 10 are Chinese, which an even choice would hit in 10 of 17
 * cases.
 */
export const trades: Partial<Record<ClinicKey, Trade>> = {
  riverside: { visits: 13, sales: 5, orders: [...general, ...chinese, ...chinese] },
  lakeside: { visits: 7, sales: 3, orders: chinese },
  single: { visits: 9, sales: 4, orders: general },
  dental: { visits: 6, sales: 1, orders: dental },
  hospital: { visits: 20, sales: 4, orders: [...general, ...chinese], admissions: 2, checkUps: 5 },
  drugstore: { visits: 0, sales: 24, orders: [] },
};

export const counterSales: Order[] = [
  { isatis: 2 },
  { pearSyrup: 1, mask: 1 },
  { vitaminTablets: 1 },
  { footBath: 2 },
  { ibuprofen: 1, swabs: 1 },
  { rehmanniaPills: 2 },
];

export const checkUp: Order = { bloodCount: 1, urinalysis: 1, bloodSugar: 1, ecg: 1, ultrasound: 1 };

export const wards = ["一病区", "二病区", "康复病区"];
export const dayOnWard: Order = { nursing: 2, ceftriaxone: 2, glucose: 2, infusion: 1, electrotherapy: 1 };

/**
 * The list below has 11 entries, so an even choice gives payWechat in 4 of 11 cases and payCash in
 * 1 of 11.
 */
const { payWechat, payAli, payCash, payBankCard, payHealthCard, payMemberCard } = PayMethod;

/** Each payment method is listed as often as it is used, for a random choice. */
export const payModes = [
  ...[payWechat, payWechat, payWechat, payWechat, payAli, payAli],
  ...[payHealthCard, payHealthCard, payCash, payMemberCard, payBankCard],
];
