import type { PictureName } from "@/theme/picture-names";
import { PayMethod } from "../data/charge-codes";
import type { ChargePayModeConfigs } from "../data/charge-settings";
import { mixedMembersHint } from "./debts";
import type { Purses } from "./purses";

/** One payment or refund method, as shown to cashiers. */
export interface KIVPayMethod {
  method: PayMethod;
  title: string;
  /** id of a prepaid card, since the patient may have several */
  id?: string;
  /** the amount that can still be paid with a card */
  availableBalance?: number;
  /** Set if the method can't be chosen. It is empty if there is no reason to show. */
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

/** The picture of a payment method. Methods that a clinic has added share one. */
export const payMethodPicture = (method: PayMethod): PictureName => pictures[method] ?? "charge_pay_coupon";

export const isSamePayMethod = (one: KIVPayMethod | undefined, other: KIVPayMethod | undefined): boolean =>
  one?.method === other?.method && one?.id === other?.id;

export interface Payer extends Purses {
  /** Whether the patient may owe the money. */
  canOwe: boolean;
  /** Whether the debts used discounts of different member cards, so that no member card can pay them all. */
  hasMixedMembers: boolean;
}

const purse = (availableBalance: number): Pick<KIVPayMethod, "availableBalance" | "disabledReason"> =>
  availableBalance > 0 ? { availableBalance } : { availableBalance: 0, disabledReason: "" };

/** The payment methods that the clinic offers and this payer can use. */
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
