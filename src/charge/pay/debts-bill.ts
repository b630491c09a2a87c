/*
 * Lets debts be repaid as a Bill: it supplies the amount due, sends the payment and judges
 * afterwards whether the money arrived. The amount, member and sheet all derive from the current
 * list of debts, which `reload` replaces. Order matters, because `purses` stores the sheet and
 * `pay` the amount that `hasReceived` later compares with.
 */
import { subtract } from "@/data/goods/quantities";
import type { ChargeOweSheets } from "../data/arrears-records";
import { ChargeAgent } from "../data/charge-agent";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import { isChangedByOthers } from "../data/payment/lost-payments";
import { Bill, type Payment, type PaymentReply } from "./bill";
import { hasMixedMembers, sumOfDebts } from "./debts";
import { cardsFor, memberBalanceOf, type Purses } from "./purses";

/** What a patient owes on one or more sheets. */
export class DebtsBill extends Bill {
  readonly title = "还款";
  readonly canOwe = false;

  private sent = 0;
  /** the sheet that is repaid first, as it was before */
  private sheet: ChargeInvoiceDetailData | undefined;

  constructor(private debts: readonly ChargeOweSheets[]) {
    super();
  }

  get due(): number {
    return sumOfDebts(this.debts);
  }
  get memberId(): string | undefined {
    return this.debts[0]?.memberId;
  }
  get sheetId(): string | undefined {
    return this.debts[0]?.chargeSheetId;
  }

  get hasMixedMembers(): boolean {
    return hasMixedMembers(this.debts);
  }

  async purses(): Promise<Purses> {
    const id = this.sheetId!;
    // A sheet that fails to load does not hold up the purses; `hasReceived` then goes without its
    // comparison.
    const [memberBalance, cards, sheet] = await Promise.all([
      memberBalanceOf(this.memberId),
      cardsFor(id),
      ChargeAgent.getChargeInvoiceDetail(id).catchIgnore(),
    ]);
    this.sheet = sheet;
    return { memberBalance, cards };
  }

  async pay({ item, comment: chargeComment }: Payment): Promise<PaymentReply> {
    const { patientId } = this.debts[0]!;
    // Noted before the request, so the amount is known even if no reply comes.
    this.sent = item?.amount ?? 0;
    const body = { oweSheetItems: [...this.debts], patientId, memberId: this.memberId, payItem: item, chargeComment };
    const { payStatus, combineOrderPayTransactionId: waitingId } = await (this.debts.length > 1
      ? ChargeAgent.postChargeOweCombinePaid(body)
      : ChargeAgent.putChargeOwePaid(body));
    return { payStatus, waitingId };
  }

  protected readonly statusOf = ChargeAgent.queryCombineOrderPayStatus;

  async reload(): Promise<void> {
    this.debts = await this.stillOwed();
  }

  /** Loads these debts again, without those that are repaid by now. */
  private async stillOwed(): Promise<ChargeOweSheets[]> {
    const { rows = [] } = (await ChargeAgent.getOweStayPaidList(this.debts[0]!.patientId!)) ?? {};
    return rows.filter(({ id }) => this.debts.some((debt) => debt.id === id));
  }

  /** A colleague may have taken money for it, or taken goods back. */
  override async isOutdated(): Promise<boolean> {
    return sumOfDebts(await this.stillOwed()) !== this.due;
  }

  protected async hasReceived(now: ChargeInvoiceDetailData): Promise<boolean> {
    // After a change by others, a smaller debt proves nothing about this payment.
    if (this.sheet && isChangedByOthers(this.sheet, now)) return false;
    // With 100 due and 60 sent, at most 40 may still be owed. `due` must date from before the
    // payment, so `reload` may only come afterwards.
    return sumOfDebts(await this.stillOwed()) <= subtract(this.due, this.sent);
  }
}
