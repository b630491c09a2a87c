import { DisableRefundCode, PayMethod } from "../../../src/charge/data/charge-codes";
import { ClinicNodeType } from "../../../src/user-center/clinic-codes";
import { ServiceError } from "../../http";
import { product, total } from "../../money";
import { Properties } from "../clinic/properties";
import { PatientCards } from "../patients/patient-cards";
import { type Patient, Patients } from "../patients/patients";
import type { Clinic } from "../people/people";
import type { World } from "../world";
import type { Buyer } from "./charge-offers";
import type { Transaction } from "./charge-sheets";

/** The part of a payment or refund that uses one payment method. */
export interface PayItem {
  payMode: PayMethod;
  paySubMode?: number | undefined;
  amount: number;
  /** the card for `payThirdCardPay` */
  thirdPartyPayCardId?: string | undefined;
  /** the payment code scanned from the payer's phone */
  authCode?: string | undefined;
  /** needed if the chain protects its members' balances with a password */
  memberCardPassword?: string | undefined;
  /** the payments to which a refund should return */
  transactionIds?: string[] | undefined;
}

export const payModeNames: Record<PayMethod, string> = {
  [PayMethod.payCash]: "现金",
  [PayMethod.payWechat]: "微信",
  [PayMethod.payAli]: "支付宝",
  [PayMethod.payBankCard]: "银行卡",
  [PayMethod.payHealthCard]: "医保卡",
  [PayMethod.payMemberCard]: "会员卡",
  [PayMethod.payKIVPay]: "扫码支付",
  [PayMethod.payThirdCardPay]: "卡项",
  [PayMethod.payOwe]: "欠费",
};

export const isPayMode = (mode: unknown): mode is PayMethod => Object.hasOwn(payModeNames, String(mode));

/** In the examples, single clinics have no merchant account and no connection to the insurance. */
export const isOffered = ({ nodeType }: Clinic, mode: PayMethod): boolean =>
  nodeType !== ClinicNodeType.single || (mode !== PayMethod.payKIVPay && mode !== PayMethod.payHealthCard);

/** A patient's balance on a member card or prepaid card. */
interface Purse {
  principal: number;
  present: number;
}

export class PayModes {
  constructor(private readonly world: World) {}

  /** Checks that everything can be paid with the chosen methods. Doesn't move money yet. */
  require(buyer: Buyer, items: readonly PayItem[]): void {
    const spent = new Map<Purse, number>();
    for (const item of items) {
      if (!isPayMode(item.payMode) || !isOffered(buyer.clinic, item.payMode))
        throw new ServiceError(400, "不支持的收费方式");
      if (item.payMode === PayMethod.payOwe && !buyer.patient) throw new ServiceError(400, "欠费需要先登记患者");
      const purse = this.purseOf(buyer, item.payMode, item.thirdPartyPayCardId);
      if (!purse) continue;
      if (item.payMode === PayMethod.payMemberCard) this.requirePassword(buyer.member!, item.memberCardPassword);
      const sum = total([spent.get(purse), item.amount]);
      spent.set(purse, sum);
      if (sum > total([purse.principal, purse.present])) {
        throw new ServiceError(400, `${payModeNames[item.payMode]}余额不足`);
      }
    }
  }

  /** Refuses to put money on a card that isn't valid any more. */
  requireOpen(buyer: Buyer, mode: PayMethod, cardId: string | undefined): void {
    this.purseOf(buyer, mode, cardId);
  }

  /**
   * Whether a payment can be refunded to the patient by another method. Debts and the insurance's money can't. Money
   * from a card returns to it while the card is valid.
   */
  isForPatient(buyer: Buyer, { payMode, cardId }: Transaction): boolean {
    if (payMode === PayMethod.payOwe || payMode === PayMethod.payHealthCard) return false;
    const isCard = payMode === PayMethod.payMemberCard || payMode === PayMethod.payThirdCardPay;
    return !isCard || this.closedReason(buyer, payMode, cardId) !== undefined;
  }

  /** Why the card can't take money back, if it can't. */
  closedReason({ clinic, member }: Buyer, mode: PayMethod, cardId?: string): DisableRefundCode | undefined {
    if (mode === PayMethod.payMemberCard && !member?.membership) return DisableRefundCode.memberCard;
    if (mode !== PayMethod.payThirdCardPay) return undefined;
    const cards = this.world.store(PatientCards);
    const card = cards.find(clinic.chainId, cardId);
    return card && !cards.isExpired(card) ? undefined : DisableRefundCode.patientCard;
  }

  private requirePassword(member: Patient, password: string | undefined): void {
    const isProtected = this.world.store(Properties).read("chain", member.chainId, "crm.patient.enableMemberPassword");
    if (isProtected) this.world.store(Patients).requireMemberPassword(member, password);
  }

  /** Takes money from a card: first what the patient has paid in, then the bonus. */
  take(buyer: Buyer, { payMode, amount, thirdPartyPayCardId }: PayItem): Partial<Transaction> {
    const purse = this.purseOf(buyer, payMode, thirdPartyPayCardId);
    if (!purse) return {};
    const principalAmount = Math.min(amount, purse.principal);
    const presentAmount = total([amount, -principalAmount]);
    move(purse, -principalAmount, -presentAmount);
    return { principalAmount, presentAmount, cardId: thirdPartyPayCardId };
  }

  /**
   * Returns a part of a payment to its card, divided between paid-in money and bonus as it was when it was taken.
   * `before`: the earlier refunds of the payment, with which it adds up to the cent.
   */
  giveBack(buyer: Buyer, payment: Transaction, amount: number, before: readonly Transaction[]): Partial<Transaction> {
    const purse = this.purseOf(buyer, payment.payMode, payment.cardId);
    if (!purse) return {};
    const returned = total([amount, ...before.map((refund) => -refund.amount)]);
    const principalUntilNow = product(returned, (payment.principalAmount ?? 0) / payment.amount);
    const principal = total([principalUntilNow, ...before.map(({ principalAmount }) => principalAmount)]);
    const present = total([amount, -principal]);
    move(purse, principal, present);
    return { principalAmount: -principal, presentAmount: -present, cardId: payment.cardId };
  }

  private purseOf({ clinic, member }: Buyer, mode: PayMethod, cardId: string | undefined): Purse | undefined {
    if (mode === PayMethod.payMemberCard) {
      if (!member?.membership) throw new ServiceError(400, "患者不是会员");
      return member.membership;
    }
    if (mode !== PayMethod.payThirdCardPay) return undefined;
    const cards = this.world.store(PatientCards);
    const card = cards.find(clinic.chainId, cardId);
    if (!card) throw new ServiceError(400, "请选择卡项");
    if (cards.isExpired(card)) throw new ServiceError(400, "卡项已过期");
    return card;
  }
}

function move(purse: Purse, principal: number, present: number): void {
  purse.principal = total([purse.principal, principal]);
  purse.present = total([purse.present, present]);
}
