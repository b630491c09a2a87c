import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { ChargeUsageInfo } from "@/charge/data/usage-info";
import { JsonProperty } from "@/common-base-module/json-mapper";
import { NumberUtils } from "@/common-base-module/number-utils";
import { GoodsInfo } from "@/data/goods/goods-info";
import { DispensingFormItemBatch } from "@/data/goods/goods-records";
import { StockInfo } from "@/data/goods/goods-stock";
import { GoodsType, type PharmacyType } from "@/data/goods/goods-types";
import { subtract } from "@/data/goods/quantities";
import config from "@/language/config";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { DispenseAlertBatchItem, type DispenseBatchItem } from "./dispense-batches";
import { DispensingStatus } from "./pharmacy-codes";

interface LineUsageOptions {
  ivgtt?: boolean;
  dosage?: boolean;
  separator?: string;
}

/** A medicine or product on a dispensing sheet. Returned goods have a line of their own. */
export class DispensingFormItem {
  id?: string;
  dispensingFormId?: string;
  /** for returned goods: the line on which they were dispensed */
  associateFormItemId?: string;
  productId?: string;
  productType?: GoodsType;
  name?: string;
  @JsonProperty({ type: GoodsInfo })
  productInfo?: GoodsInfo;
  /** the contents of a package deal */
  @JsonProperty({ type: Array, clazz: () => DispensingFormItem })
  composeChildren?: DispensingFormItem[];
  status?: DispensingStatus;

  unit?: string;
  /** the quantity for one dose that will be dispensed next, or was dispensed or returned */
  unitCount?: number;
  remainingUnitCount?: number;
  /** the number of doses of the whole line; read it with `doseCount` */
  __doseCount?: number;
  /** for a partly dispensed line: how many doses are still to be dispensed */
  remainingDoseCount?: number;
  /** how much of the returned quantity can be dispensed again */
  supportReDispense?: number;
  unitPrice?: number;
  totalPrice?: number;

  pharmacyType?: PharmacyType;
  @JsonProperty({ type: Array, clazz: DispensingFormItemBatch })
  dispensingFormItemBatches?: DispensingFormItemBatch[];
  /** what was dispensed and returned so far, as lines */
  operationLogs?: Record<string, any>[];
  @JsonProperty({ type: ChargeUsageInfo })
  usageInfo?: ChargeUsageInfo;
  /** lines with the same number make up one infusion */
  groupId?: number;
  /** how a herb is prepared, or what to pay attention to */
  specialRequirement?: string;
  isSelfProvided?: boolean;

  // set when the line is dispensed again
  reDispenseByOriginBatch?: boolean;
  dispenseBatches?: DispenseBatchItem[];
  @JsonProperty({ type: Array, clazz: DispenseAlertBatchItem })
  alternativeBatches?: DispenseAlertBatchItem[];

  // only used while a sheet is edited; the service never sends them
  checked__?: boolean;
  /**
   * Whether the line will be dispensed, on the sheet of an outside pharmacy. The clinic's stock doesn't matter there.
   */
  virtualChecked?: boolean;
  /** the quantity to return */
  count__?: number;
  /** the chosen batch, for goods managed by batches; its `__unitCount` is the quantity that was typed */
  __goodsBatchInfo?: DispensingFormItemBatch;

  /** Adds `doseCount`, since accessors aren't written to JSON. */
  toJSON(): object {
    const { __doseCount, ...members } = this;
    return { ...members, doseCount: __doseCount };
  }

  get displayName(): string {
    return this.productInfo?.displayName || this.name || "";
  }
  /** The doses that will be dispensed next. For a partly dispensed line never more than are still open. */
  get doseCount(): number | undefined {
    if (!this.isSectional || this.__doseCount === undefined) return this.__doseCount;
    return Math.min(this.__doseCount, this.remainingDoseCount ?? this.__doseCount);
  }
  set doseCount(count: number | undefined) {
    this.__doseCount = count;
  }

  get isWaiting(): boolean {
    return this.status === DispensingStatus.waiting;
  }
  get isDispensed(): boolean {
    return this.status === DispensingStatus.dispensed;
  }
  get isSectional(): boolean {
    return this.status === DispensingStatus.sectional;
  }
  get isUnDispensed(): boolean {
    return this.status === DispensingStatus.unDispensed;
  }
  get isCanceled(): boolean {
    return this.status === DispensingStatus.canceled;
  }
  get isPackage(): boolean {
    return this.productType === GoodsType.package;
  }

  /** Whether a quantity is still to be dispensed. */
  get canDispense(): boolean {
    return this.isWaiting || this.isSectional;
  }
  /** Whether the patient has a quantity that he can return. */
  get canRefund(): boolean {
    return this.isDispensed || this.isSectional;
  }
  get hasDispensingItem(): boolean {
    return this.canDispense || this.canRefund;
  }
  get canRefundDoseCount(): number {
    return this.isSectional ? subtract(this.__doseCount, this.remainingDoseCount) : (this.doseCount ?? 0);
  }

  /** Whether the line will be dispensed next. By default it is if the stock is enough. */
  get checked(): boolean {
    if (this.checked__ !== undefined) return this.checked__;
    // the contents of a package deal are dispensed one by one
    if (this.isPackage) return this.composeChildren?.some(({ checked }) => checked) ?? false;
    if (this.virtualChecked !== undefined) return this.virtualChecked;
    return this.canDispense && this.stockInfo.stockEnough;
  }

  get stockInfo(): StockInfo {
    if (this.isDispensed || this.isSelfProvided || this.virtualChecked !== undefined) return new StockInfo(true);
    const { productInfo: goods, unit, unitCount, doseCount, pharmacyType } = this;
    if (!goods) return new StockInfo(false, "不在库存中");
    const { availablePieceCount: pieces, availablePackageCount: packages } = goods;
    const batches = goods.lockBatchOps === 1 ? this.dispensingFormItemBatches : [];
    return goods.stockInfo(unit, unitCount, doseCount, pieces, packages, "库存不足，", pharmacyType, batches);
  }

  get priceSpec(): string {
    return `${config.t("¥")}${KIVUtils.formatPrice(this.unitPrice ?? 0)}/${this.unit || "次"}`;
  }

  displayUsageInfo({ ivgtt = true, dosage = true, separator = "，" }: LineUsageOptions = {}): string {
    const { usageInfo: taken } = this;
    if (!taken) return "";
    const parts = [
      taken.usage,
      taken.freq,
      dosage && !!taken.dosage && !!taken.dosageUnit && `每次${taken.dosage}${taken.dosageUnit}`,
      !!taken.days && `${taken.days}天`,
      // the unit itself contains "per minute"
      ivgtt && !!taken.ivgtt && !!taken.ivgttUnit && NumberUtils.formatMaxFixed(taken.ivgtt) + taken.ivgttUnit,
    ];
    return joinTexts(parts, separator);
  }
}
