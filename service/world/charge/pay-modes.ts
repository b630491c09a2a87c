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

/** One mode's share of a payment or refund. */
export interface PayItem {
  payMode: PayMethod;
  paySubMode?: number | undefined;
  amount: number;
  /** of `payThirdCardPay` */
  thirdPartyPayCardId?: string | undefined;
  /** what the cashier scanned from the payer's phone */
  authCode?: string | undefined;
  /** asked for where the chain protects its members' money so */
  memberCardPassword?: string | undefined;
  /** the payments that a refund is to go back to */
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

/** Of the examples, the single clinics have neither a merchant account nor a connection to the insurance. */
export const isOffered = ({ nodeType }: Clinic, mode: PayMethod): boolean =>
  nodeType !== ClinicNodeType.single || (mode !== PayMethod.payKIVPay && mode !== PayMethod.payHealthCard);

/** Money that the clinic itself keeps for its patients. */
interface Purse {
  principal: number;
  present: number;
}

export class PayModes {
  constructor(private readonly world: World) {}

  /** Refuses what can't be paid so. No money moves yet. */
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
        throw new ServiceError(409, `${payModeNames[item.payMode]}余额不足`);
      }
    }
  }

  /** Refuses to put money on a card that isn't valid any more. */
  requireOpen(buyer: Buyer, mode: PayMethod, cardId: string | undefined): void {
    this.purseOf(buyer, mode, cardId);
  }

  /**
   * Whether the patient can have a payment's money by another mode. A debt and the insurance's money are not his, and what
   * came from a card goes back there for as long as the card is open.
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

  /** What the patient has paid in is spent first. */
  take(buyer: Buyer, { payMode, amount, thirdPartyPayCardId }: PayItem): Partial<Transaction> {
    const purse = this.purseOf(buyer, payMode, thirdPartyPayCardId);
    if (!purse) return {};
    const principalAmount = Math.min(amount, purse.principal);
    const presentAmount = total([amount, -principalAmount]);
    move(purse, -principalAmount, -presentAmount);
    return { principalAmount, presentAmount, cardId: thirdPartyPayCardId };
  }

  /** Returns a part of such a payment, in the proportion in which it was taken. */
  giveBack(buyer: Buyer, payment: Transaction, amount: number): Partial<Transaction> {
    const purse = this.purseOf(buyer, payment.payMode, payment.cardId);
    if (!purse) return {};
    const principal = product(amount, (payment.principalAmount ?? 0) / payment.amount);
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
    if (cards.isExpired(card)) throw new ServiceError(409, "卡项已过期");
    return card;
  }
}

function move(purse: Purse, principal: number, present: number): void {
  purse.principal = total([purse.principal, principal]);
  purse.present = total([purse.present, present]);
}
