import type { PictureName } from "@/theme/picture-names";
import { PayMethod } from "../data/charge-codes";
import type { ChargePayModeConfigs } from "../data/charge-settings";
import { mixedMembersHint } from "./debts";
import type { Purses } from "./purses";

/** One way in which money comes in or goes back, as cashiers choose it. */
export interface KIVPayMethod {
  method: PayMethod;
  title: string;
  /** of a prepaid card: the patient may have several */
  id?: string;
  /** what a card can still pay */
  availableBalance?: number;
  /** It can't be chosen, for this reason; empty when there is none to tell. */
  disabledReason?: string;
}

const pictures: Partial<Record<PayMethod, PictureName>> = {
  [PayMethod.payCash]: "charge_pay_cash_active",
  [PayMethod.payWechat]: "charge_pay_wechat_active",
  [PayMethod.payAli]: "charge_pay_alipay_active",
  [PayMethod.payBankCard]: "charge_pay_bank_card_active",
  [PayMethod.payHealthCard]: "charge_pay_health_card_active",
  [PayMethod.payMemberCard]: "charge_pay_vip_card_active",
  [PayMethod.payKIVPay]: "charge_pay_shouqian",
  [PayMethod.payThirdCardPay]: "charge_pay_coupon",
  [PayMethod.payOwe]: "charge_pay_fubei",
};

/** Clinics add ways to pay of their own. */
export const payMethodPicture = (method: PayMethod): PictureName => pictures[method] ?? "charge_pay_coupon";

export const isSamePayMethod = (one: KIVPayMethod | undefined, other: KIVPayMethod | undefined): boolean =>
  one?.method === other?.method && one?.id === other?.id;

export interface Payer extends Purses {
  /** He can owe the money. */
  canOwe: boolean;
  /** He repays debts with the discounts of different member cards: none of them can pay for all. */
  hasMixedMembers: boolean;
}

const purse = (availableBalance: number): Pick<KIVPayMethod, "availableBalance" | "disabledReason"> =>
  availableBalance > 0 ? { availableBalance } : { availableBalance: 0, disabledReason: "" };

/** In what ways somebody can pay, out of those that the clinic offers. */
export function payMethodsOf(
  modes: readonly ChargePayModeConfigs[],
  { memberBalance, cards, canOwe, hasMixedMembers }: Payer,
): KIVPayMethod[] {
  return modes.flatMap(({ type: method, name: title = "" }): KIVPayMethod | KIVPayMethod[] => {
    switch (method) {
      case undefined:
        return [];
      case PayMethod.payHealthCard:
        return { method, title, disabledReason: "医保卡需要在电脑端读卡收费" };
      case PayMethod.payMemberCard: {
        if (memberBalance === undefined) return [];
        const mixed = hasMixedMembers && { disabledReason: mixedMembersHint };
        return { method, title, ...purse(memberBalance), ...mixed };
      }
      case PayMethod.payThirdCardPay:
        return cards.map(({ id, name, availableBalance }) => ({ method, id, title: name, ...purse(availableBalance) }));
      case PayMethod.payOwe:
        return canOwe ? { method, title } : [];
      default:
        return { method, title };
    }
  });
}
