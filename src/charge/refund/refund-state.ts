import { add } from "@/data/goods/quantities";
import { ChargeCalculateRspData } from "../data/charge-calculation";
import { ChargeFormItemStatus } from "../data/charge-codes";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";
import { billedItems, mostOf, obstacleToWhole, refundableItems } from "./refund-lines";

/** What the cashier has chosen to refund, and what it comes to. */
export class State {
  readonly selects = new Set<ChargeFormItem>();
  readonly countInputItems = new Map<ChargeFormItem, number>();
  /** lines of which the patient has got a part already */
  readonly handedOut = new Set<ChargeFormItem>();
  calculateRspData = new ChargeCalculateRspData();
  /** the amount that is refunded now; the rest remains owed to the patient */
  realRefundFee: number | undefined;
  calculatingRefund = false;
  calculateRefundFailed: unknown;

  constructor(
    readonly detailData: ChargeInvoiceDetailData,
    /** Whether the sheet can only be refunded completely. */
    readonly isWhole: boolean,
  ) {}

  /** Why nothing can be refunded now, if the sheet can only be refunded completely. */
  get obstacle(): string | undefined {
    return this.isWhole ? obstacleToWhole(this.detailData) : undefined;
  }
  /** The amount for lines that were refunded before, but not paid out yet. */
  get owedRefundFee(): number {
    return this.detailData.chargeSheetSummary?.owedRefundFee ?? 0;
  }
  get totalRefundFee(): number {
    return add(this.calculateRspData.needRefundFee, this.owedRefundFee);
  }
  /** The amount by which bargaining has raised the price of the sheet. */
  get netAdjustmentFee(): number {
    return Math.max(0, this.detailData.chargeSheetSummary?.netAdjustmentFee ?? 0);
  }
  /** Whether the bargained change of the total is refunded too, which happens with the last of the lines. */
  get adjustmentFeeCheck(): boolean {
    const { detailData, selects, countInputItems, handedOut } = this;
    const isGone = (item: ChargeFormItem) => {
      if (item.status === ChargeFormItemStatus.refunded) return true;
      const isAll = countInputItems.get(item) === mostOf(item) && item.doseCount === item.__allCanRefundDoseCount;
      return selects.has(item) && isAll && !handedOut.has(item);
    };
    const items = (detailData.chargeForms ?? []).flatMap(billedItems);
    return items.length > 0 && items.every(isGone);
  }
  get refundAdjustmentFee(): number {
    return this.adjustmentFeeCheck ? this.netAdjustmentFee : 0;
  }
  /** Whether lines are refunded, and not only money that is owed for earlier refunds. */
  get isRefund(): boolean {
    return this.selects.size > 0 || this.refundAdjustmentFee > 0;
  }
  get realRefundFeeError(): string | undefined {
    return (this.realRefundFee ?? 0) > this.totalRefundFee ? "超过应退金额" : undefined;
  }

  isChargeItemSelected(item: ChargeFormItem): boolean {
    return this.selects.has(item);
  }
  /** Whether a group counts as selected. This depends on its first line of which anything can be refunded. */
  isChargeFormSelected(forms: readonly ChargeForm[]): boolean {
    const first = refundableItems(forms).find((item) => this.selects.has(item) || this.countInputItems.get(item));
    return !!first && this.selects.has(first);
  }
  clone(): State {
    return Object.assign(Object.create(State.prototype) as State, this);
  }
}
