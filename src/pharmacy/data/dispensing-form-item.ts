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

/** One medicine or product of a dispensing sheet. What the patient has brought back stands on a line of its own. */
export class DispensingFormItem {
  id?: string;
  dispensingFormId?: string;
  /** on what came back: the line on which it was handed over */
  associateFormItemId?: string;
  productId?: string;
  productType?: GoodsType;
  name?: string;
  @JsonProperty({ type: GoodsInfo })
  productInfo?: GoodsInfo;
  /** the parts of a package */
  @JsonProperty({ type: Array, clazz: () => DispensingFormItem })
  composeChildren?: DispensingFormItem[];
  status?: DispensingStatus;

  unit?: string;
  /** for one dose: what is handed over next, or was handed over or brought back */
  unitCount?: number;
  remainingUnitCount?: number;
  /** of the line as a whole; `doseCount` reads it */
  __doseCount?: number;
  /** what still waits of a line that was dispensed in part */
  remainingDoseCount?: number;
  /** so much of what came back can go out again */
  supportReDispense?: number;
  unitPrice?: number;
  totalPrice?: number;

  pharmacyType?: PharmacyType;
  @JsonProperty({ type: Array, clazz: DispensingFormItemBatch })
  dispensingFormItemBatches?: DispensingFormItemBatch[];
  /** what was handed over and brought back so far, as lines */
  operationLogs?: Record<string, any>[];
  @JsonProperty({ type: ChargeUsageInfo })
  usageInfo?: ChargeUsageInfo;
  /** lines with the same number make up one infusion */
  groupId?: number;
  /** how a herb is prepared, or what to mind */
  specialRequirement?: string;
  isSelfProvided?: boolean;

  // when it goes out again
  reDispenseByOriginBatch?: boolean;
  dispenseBatches?: DispenseBatchItem[];
  @JsonProperty({ type: Array, clazz: DispenseAlertBatchItem })
  alternativeBatches?: DispenseAlertBatchItem[];

  // set while a sheet is edited, never by the service
  checked__?: boolean;
  /** On the sheet of an outside pharmacy, whose stock is none of the clinic's: the line goes out. */
  virtualChecked?: boolean;
  /** the quantity that comes back */
  count__?: number;
  /** of goods that are kept by batch: its `__unitCount` is the quantity that was typed */
  __goodsBatchInfo?: DispensingFormItemBatch;

  /** The accessor's value goes along with the others. */
  toJSON(): object {
    const { __doseCount, ...members } = this;
    return { ...members, doseCount: __doseCount };
  }

  get displayName(): string {
    return this.productInfo?.displayName || this.name || "";
  }
  /** The doses that are handed over next. Of a line that was dispensed in part never more than still wait. */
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

  /** Something of it still waits for the patient. */
  get canDispense(): boolean {
    return this.isWaiting || this.isSectional;
  }
  /** The patient has something of it that he can bring back. */
  get canRefund(): boolean {
    return this.isDispensed || this.isSectional;
  }
  get hasDispensingItem(): boolean {
    return this.canDispense || this.canRefund;
  }
  get canRefundDoseCount(): number {
    return this.isSectional ? subtract(this.__doseCount, this.remainingDoseCount) : (this.doseCount ?? 0);
  }

  /** Whether it is handed over with the next press, unless somebody has said otherwise: what there is enough of. */
  get checked(): boolean {
    if (this.checked__ !== undefined) return this.checked__;
    // the parts of a package go out one by one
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
      // the unit says "a minute" itself
      ivgtt && !!taken.ivgtt && !!taken.ivgttUnit && NumberUtils.formatMaxFixed(taken.ivgtt) + taken.ivgttUnit,
    ];
    return joinTexts(parts, separator);
  }
}
