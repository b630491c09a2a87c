import { session } from "@/base-business/session";
import { add } from "@/data/goods/quantities";
import { ChargeAgent } from "../data/charge-agent";

/** Money that the payer has on cards of the clinic. */
export interface Purses {
  /** missing if the payer isn't a member */
  memberBalance?: number | undefined;
  /** prepaid cards */
  cards: { id: string; name: string; availableBalance: number }[];
}

export async function memberBalanceOf(memberId: string | undefined): Promise<number | undefined> {
  const { memberInfo } = (memberId && (await ChargeAgent.getMemberInfo(memberId))) || {};
  return memberInfo && add(memberInfo.principal, memberInfo.present);
}

export async function cardsFor(sheetId: string): Promise<Purses["cards"]> {
  const cards = await ChargeAgent.getChargePatientCard(sheetId);
  return cards.map(({ id = "", name = "", availableBalance = 0 }) => ({ id, name, availableBalance }));
}

/** The prepaid cards for a sale that the service doesn't know yet. */
export async function cardsOf(patientId: string): Promise<Purses["cards"]> {
  const cards = await ChargeAgent.getChargePatientCardList(session.clinic?.chainId ?? "", patientId);
  return cards.map(({ id = "", cardName: name = "", cardBalance = 0, isOutOfUseRangeCard }) => {
    return { id, name, availableBalance: isOutOfUseRangeCard ? 0 : cardBalance };
  });
}
