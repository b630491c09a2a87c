import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { subtract } from "@/data/goods/quantities";
import { isOn } from "@/data/settings/switches";
import { isRefused, unlessGone } from "@/net/refusal";
import { ChargeAgent } from "../data/charge-agent";
import { CalculateLockFlag, ChargeFormItemStatus, ChargeStatus } from "../data/charge-codes";
import type { ChargeFormItem } from "../data/charge-form-item";
import { type ChargeInvoiceDetailData, ChargeSheetSummary } from "../data/charge-records";
import { isStocked, Preparer, preparerOf } from "../data/form-preparer";
import { hasArrived } from "../data/payment/lost-payments";
import type { ChargePayData } from "../data/payment/payment-records";
import type { ChargeRepaidRsp } from "../data/payment/payment-replies";
import { executionsOf, takeExecutions } from "../sheet/bloc/sheet-rules";
import { isSelected } from "../sheet/bloc/sheet-state";
import { calculatingPrice, syncChargeInvoiceDetail } from "../utils/sheet-calculation";
import { unpaidExecutions } from "../utils/unpaid-executions";
import { Bill, type Payment, type PaymentReply, type WaitingPayment } from "./bill";
import { cardsFor, cardsOf, memberBalanceOf, type Purses } from "./purses";

/** What the clinic itself hands out, and from which of its pharmacies. */
const ownMedicines = ({ chargeForms = [] }: ChargeInvoiceDetailData) =>
  chargeForms
    .filter((form) => (preparerOf(form) ?? Preparer.clinic) === Preparer.clinic)
    .flatMap(({ chargeFormItems = [], ...form }) =>
      chargeFormItems.map((item) => ({ item, pharmacyNo: item.pharmacyNo ?? form.pharmacyNo ?? 0 })),
    )
    .filter(({ item }) => isStocked(item) && !isGivenUp(item));

const isGivenUp = ({ status }: ChargeFormItem): boolean =>
  status === ChargeFormItemStatus.chargeBack || status === ChargeFormItemStatus.refunded;

/** Whether the patient has it already: then it can't be refunded. */
const isOut = ({ status, canRefund }: ChargeFormItem): boolean => !!status && !canRefund;

/** Whether something is due that an outside pharmacy sends. Its address is in the form itself. */
const hasNewOrder = ({ chargeForms = [] }: ChargeInvoiceDetailData) =>
  chargeForms.some((form) => preparerOf(form) === Preparer.pharmacy && !form.status);

/** One charge sheet, or a sale that only this device knows. */
export class SheetBill extends Bill {
  readonly title = "收费";
  readonly hasMixedMembers = false;
  due: number;
  private sheet: ChargeInvoiceDetailData;
  private readonly isSale: boolean;
  /** the medicines that were paid before: the pharmacy may have taken them back, and won't hand them out again */
  private readonly paidBefore: ReadonlySet<string | undefined>;
  private sent: Payment["item"];
  /** id of the sheet that the service has made of a sale */
  private saleId: string | undefined;

  constructor({ chargeInvoiceDetailData, receivableFee = 0, directCharge = false }: ChargePayData) {
    super();
    this.sheet = chargeInvoiceDetailData!;
    this.due = receivableFee;
    this.isSale = directCharge || !this.sheet.id;
    this.paidBefore = new Set(ownMedicines(this.sheet).flatMap(({ item }) => (item.status ? item.id : [])));
  }

  private get patientId(): string | undefined {
    return this.sheet.patient ? this.sheet.patient.id : this.sheet.patientId;
  }
  get canOwe(): boolean {
    return !!(this.patientId || this.sheet.patient?.name);
  }
  get memberId(): string | undefined {
    return this.sheet.memberId || this.patientId;
  }
  get sheetId(): string | undefined {
    return this.sheet.id ?? this.saleId;
  }

  /** Whether anything on it comes from one of the clinic's pharmacies from which the cashier may hand out. */
  hasMedicinesFrom(pharmacies: readonly PharmacyListItem[]): boolean {
    const isClosed = (pharmacyNo: number) =>
      isOn(pharmacies.find(({ no }) => no === pharmacyNo)?.externalPharmacyConfig?.chargeDisableAutoDispense);
    return ownMedicines(this.sheet).some(
      ({ item, pharmacyNo }) => item.checked !== false && !isOut(item) && !isClosed(pharmacyNo),
    );
  }

  async purses(): Promise<Purses> {
    const { sheetId, patientId } = this;
    const cards = sheetId ? cardsFor(sheetId) : patientId ? cardsOf(patientId) : Promise.resolve([]);
    const [memberBalance, known = []] = await Promise.all([memberBalanceOf(this.memberId), cards]);
    return { memberBalance, cards: known };
  }

  // ------------------------------------------------------------ bargaining

  /** Prices can't be changed after a part was paid. */
  get isBargainable(): boolean {
    return this.sheet.status !== ChargeStatus.partCharged;
  }

  /** the price without the bargained change of the total */
  get regularPrice(): number {
    return subtract(this.due, this.sheet.chargeSheetSummary?.draftAdjustmentFee);
  }

  /** Requests a total price. The service may round it. */
  async bargain(price: number): Promise<void> {
    const { sheet } = this;
    sheet.chargeSheetSummary ??= new ChargeSheetSummary();
    const before = sheet.chargeSheetSummary.expectedTotalPrice__;
    Object.assign(sheet.chargeSheetSummary, { expectedTotalPrice__: price });
    this._calculateDesignationBatch(true);
    try {
      syncChargeInvoiceDetail(sheet, await calculatingPrice(sheet));
    } catch (error) {
      Object.assign(sheet.chargeSheetSummary, { expectedTotalPrice__: before });
      throw error;
    } finally {
      this._calculateDesignationBatch(false);
    }
    this.due = sheet.chargeSheetSummary.needPayFee ?? 0;
  }

  /** Keeps the chosen batches while another price is calculated, or releases them. */
  private _calculateDesignationBatch(isFixedData: boolean): void {
    const flag = isFixedData ? CalculateLockFlag.lock : CalculateLockFlag.unlock;
    const lines = this.sheet.chargeForms?.flatMap(({ chargeFormItems = [] }) => chargeFormItems) ?? [];
    for (const line of lines.flatMap((item) => [item, ...(item.composeChildren ?? [])])) line.isFixedData = flag;
  }

  // ------------------------------------------------------------ paying

  async pay(payment: Payment): Promise<PaymentReply> {
    this.sent = payment.item;
    try {
      const { id, payStatus, chargePayTransactionId } = await this.send(payment);
      this.saleId = id;
      return { payStatus, waitingId: chargePayTransactionId };
    } catch (error) {
      // when a payment fails because the payer lacks the money, the service puts the sale on hold
      if (!this.sheetId && isRefused(error)) this.saleId = await this.findSale().catchIgnore();
      throw error;
    }
  }

  private send({ item, comment: chargeComment, dispensing }: Payment): Promise<ChargeRepaidRsp> {
    const { sheet, due: receivableFee } = this;
    const common = { receivableFee, chargeComment, dispensing: dispensing ? 1 : 0 };
    // the call for the rest of a bill carries no forms
    if (sheet.status === ChargeStatus.partCharged && !hasNewOrder(sheet)) {
      const { deliveryInfo, deliveryType__: deliveryType, dataSignature } = sheet;
      return ChargeAgent.putChargeInvoiceRepaid({
        ...common,
        chargeId: sheet.id!,
        payMethod: item!.payMode!,
        amount: item!.amount!,
        thirdPartyPayCardId: item!.thirdPartyPayCardId,
        authCode: item!.authCode,
        memberPassword: item!.memberCardPassword,
        deliveryInfo: deliveryType === 1 ? deliveryInfo : undefined,
        deliveryType,
        dataSignature,
      });
    }
    const options = { sheet, combinedPayItems: item ? [item] : [], ...common };
    if (this.isSale) return ChargeAgent.postChargeInvoiceDirectPaid(options);
    return sheet.reCharge__
      ? ChargeAgent.putChargeInvoiceRenewpaid(options)
      : ChargeAgent.putChargeInvoicePaid(options);
  }

  protected readonly statusOf = ChargeAgent.checkChargePayStatus;

  override waiting(id: string | undefined): WaitingPayment {
    const payment = super.waiting(id);
    if (!id) return payment;
    const transaction = {
      renew: () => ChargeAgent.putChargeLockRenew(id),
      cancel: () => ChargeAgent.putChargeUnlock(id),
    };
    return { ...payment, ...transaction };
  }

  /** Whether the medicines that are paid now were handed out. If there are none, tells whether all others were. */
  async isDispensed(): Promise<boolean> {
    const medicines = ownMedicines(await ChargeAgent.getChargeInvoiceDetail(this.sheetId!));
    const paidNow = medicines.filter(({ item }) => !this.paidBefore.has(item.id));
    return (paidNow.length > 0 ? paidNow : medicines).every(
      ({ item }) => item.status !== ChargeFormItemStatus.charged || isOut(item),
    );
  }

  async reload(): Promise<void> {
    this.sheet = await ChargeAgent.getChargeInvoiceDetail(this.sheetId!);
    this.due = this.sheet.chargeSheetSummary?.needPayFee ?? 0;
  }

  override async isOutdated(): Promise<boolean> {
    const { id, dataSignature } = this.sheet;
    // nobody else has a sale that is still a draft
    if (!id) return false;
    // the fee of a registration that was withdrawn has no bill any more
    const stored = await ChargeAgent.getChargeInvoiceDetail(id).catch(unlessGone);
    return stored?.dataSignature !== dataSignature;
  }

  override async leavesOutWork(): Promise<boolean> {
    const { sheet } = this;
    if (!sheet.id) return false;
    const stored = await ChargeAgent.getChargeInvoiceDetail(sheet.id);
    const executed = takeExecutions(sheet, executionsOf(sheet), executionsOf(stored));
    return executed.some(
      (item) => !item || unpaidExecutions(item, isSelected(item) ? (item.unitCount ?? 0) : 0).length > 0,
    );
  }

  override async reprice(): Promise<boolean> {
    if (this.saleId) return false;
    const priced = await calculatingPrice(this.sheet);
    const { needPayFee = 0, draftAdjustmentFee } = priced.chargeSheetSummary ?? {};
    const { expectedTotalPrice__: agreed, draftAdjustmentFee: before } = this.sheet.chargeSheetSummary ?? {};
    const isAgreedAnew = agreed !== undefined && subtract(draftAdjustmentFee, before) !== 0;
    if (needPayFee === this.due && !isAgreedAnew) return false;
    syncChargeInvoiceDetail(this.sheet, priced);
    this.due = needPayFee;
    return true;
  }

  override async outcome(): ReturnType<Bill["outcome"]> {
    this.saleId ??= this.sheet.id ?? (await this.findSale());
    return super.outcome();
  }

  /** Looks for the sheet that the service made of a draft. It must be among the newest ones. */
  private async findSale(): Promise<string | undefined> {
    const { result = [] } = await ChargeAgent.getChargeInvoiceList();
    return result.find(({ localDraftId }) => localDraftId === this.sheet.localDraftId)?.id;
  }

  protected hasReceived(now: ChargeInvoiceDetailData): boolean {
    const { sheet, sent } = this;
    if (sent) return hasArrived(sheet, now, sent.payMode, sent.amount!);
    return now.status === ChargeStatus.charged && sheet.status !== ChargeStatus.charged;
  }
}
