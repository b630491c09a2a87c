import { ExternalGoodsItem } from "@/charge/data/external-goods-item";
import { JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import { DecoctionProductInfo, IngredientProductInfo } from "@/data/goods/fee-products";
import { GoodsInfo } from "@/data/goods/goods-info";
import { FormItemBatchInfos } from "@/data/goods/goods-records";
import type { StockInfo } from "@/data/goods/goods-stock";
import { GoodsSubType, GoodsType, type PharmacyType } from "@/data/goods/goods-types";
import { multiply } from "@/data/goods/quantities";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import { selfProvidedRemark } from "@/outpatient/data/outpatient-codes";
import type { AcuPointsItem } from "@/outpatient/data/prescription/acupoints";
import {
  type CalculateLockFlag,
  type ChargeFormItemStatus,
  type ChargeSourceFormType,
  DispensingFormItemsSourceItemType,
} from "./charge-codes";
import * as rules from "./charge-rules";
import { ChargeRegistrationInfo } from "./payment/payment-records";
import { ChargeUsageInfo } from "./usage-info";

/** What a line charges. */
export type ChargeProductInfo =
  GoodsInfo | ChargeRegistrationInfo | DeliveryInfo | DecoctionProductInfo | IngredientProductInfo;

/** Reads a line's `productInfo`, whose kind follows from the line. */
export function toProductionInfo(json: object | undefined, item: ChargeFormItem): ChargeProductInfo | undefined {
  if ((json as ChargeRegistrationInfo | undefined)?.registrationFormId) {
    return JsonMapper.deserialize(ChargeRegistrationInfo, json);
  }
  if (item.isDelivery) return JsonMapper.deserialize(DeliveryInfo, json);
  if (item.isDecoction) return JsonMapper.deserialize(DecoctionProductInfo, json);
  if (item.isIngredient) return JsonMapper.deserialize(IngredientProductInfo, json);
  return JsonMapper.deserialize(GoodsInfo, json);
}

/**
 * One charged line. Prices and totals are the service's; this device only asks for others (`expected…`, one of the three
 * at a time) and has the sheet calculated again.
 */
export class ChargeFormItem {
  /** absent on a line that was added on this device */
  id?: string;
  /** names the line on this device and in calculations */
  keyId?: string;
  chargeFormId?: string;
  name?: string;
  status?: ChargeFormItemStatus;
  /** chosen for charging, unless it is false */
  checked?: boolean;
  /** added on this device and not yet known to the service */
  localAdd?: boolean;
  /** kept where lines are listed without their forms */
  sourceFormType__?: ChargeSourceFormType;
  chargeType?: DispensingFormItemsSourceItemType;

  productId?: string;
  productType?: GoodsType;
  productSubType?: GoodsSubType;
  @JsonProperty({ fromJson: toProductionInfo })
  productInfo?: ChargeProductInfo;
  manufacturer?: string;
  /** what a package is made of */
  @JsonProperty({ type: Array, clazz: () => ChargeFormItem })
  composeChildren?: ChargeFormItem[];

  unit?: string;
  /** for one dose */
  unitCount?: number;
  /** of a herbal prescription; 1 on every other line */
  doseCount?: number;
  /** 1: sold by the piece */
  useDismounting?: number;
  /** the grams of herbs that were entered for granules; `unitCount` then stays as it is */
  eqUnitCount?: number;

  unitPrice?: number;
  /** before any discount */
  sourceUnitPrice?: number;
  totalPrice?: number;
  expectedUnitPrice?: number;
  expectedTotalPrice?: number;
  /** 0.9 asks for 90 % of the price */
  expectedTotalPriceRatio?: number;
  totalPriceRatio?: number;
  /** id of the employee who asked for another price last */
  unitAdjustmentFeeLastModifiedBy?: string;
  isCanAdjustment?: boolean;
  isFixedData?: CalculateLockFlag;

  canRefundUnitCount?: number;
  canRefundDoseCount?: number;
  /** what was paid by card deductions */
  canRefundDeductCount?: number;
  isShowDeductTag?: boolean;
  /** set on this device: the doses of the whole form that can be refunded */
  __allCanRefundDoseCount?: number;

  /** above 0: the nurse station carries it out */
  needExecutive?: number;
  /** 2: done */
  executeStatus?: number;
  executedUnitCount?: number;
  /** an `ExecuteInfusionSkinTestStatus` */
  ast?: number;
  /** of the skin test: 阴性 or 阳性 */
  astResult?: { result?: string; description?: string };

  @JsonProperty({ type: ChargeUsageInfo })
  usageInfo?: ChargeUsageInfo;
  /** of the infusion */
  groupId?: number;
  toothNos?: number[];
  acupoints?: AcuPointsItem[];
  /** the herbs of a plaster that is freshly prepared */
  @JsonProperty({ type: Array, clazz: ExternalGoodsItem })
  externalGoodsItems?: ExternalGoodsItem[];
  remark?: string;
  /** the remark of western and infusion prescriptions */
  specialRequirement?: string;

  pharmacyType?: PharmacyType;
  pharmacyNo?: number;
  pharmacyName?: string;
  isCanSpecifyPharmacy?: boolean;
  /** in that pharmacy */
  stockPackageCount?: number;
  stockPieceCount?: number;
  @JsonProperty({ type: Array, clazz: FormItemBatchInfos })
  chargeFormItemBatchInfos?: FormItemBatchInfos[];

  /** who ordered it and who carries it out */
  doctorId?: string;
  doctorName?: string;
  nurseId?: string;
  nurseName?: string;
  departmentId?: string;
  departmentName?: string;
  /** the cashier chose another doctor, and so another registration fee */
  registrationLocalModified?: boolean;

  /** Tells the line from the sheet's others for as long as the sheet is edited. */
  compareKey(): string {
    const key = this.keyId || this.id;
    if (key) return key;
    this.keyId = UUIDGen.generate();
    return this.keyId;
  }

  get goodsInfo(): GoodsInfo | undefined {
    return this.productInfo instanceof GoodsInfo ? this.productInfo : undefined;
  }

  get isRegistration(): boolean {
    return this.productType === GoodsType.registration;
  }
  get isDelivery(): boolean {
    return this.productType === GoodsType.deliveryFee;
  }
  get isDecoction(): boolean {
    return this.productType === GoodsType.decoctionFee;
  }
  get isIngredient(): boolean {
    return this.productType === GoodsType.ingredient;
  }
  get isFamilyDoctorSign(): boolean {
    return this.productType === GoodsType.familyDoctorFee;
  }
  get isPhysiotherapy(): boolean {
    return this.productType === GoodsType.treatment && this.productSubType === GoodsSubType.treatmentPhysiotherapy;
  }
  get isTreatment(): boolean {
    return this.productType === GoodsType.treatment && !this.isPhysiotherapy;
  }
  /** an examination (检查) */
  get isExaminationTest(): boolean {
    return this.productType === GoodsType.examination && this.productSubType === GoodsSubType.examinationTest;
  }
  /** a laboratory test (检验) */
  get isExamination(): boolean {
    return this.productType === GoodsType.examination && !this.isExaminationTest;
  }
  get isNurseProductFee(): boolean {
    return this.productType === GoodsType.nurseProduct;
  }
  get isPackage(): boolean {
    return this.productType === GoodsType.package;
  }
  get isChineseMedicine(): boolean {
    return this.productType === GoodsType.medicine && this.productSubType === GoodsSubType.medicineChinese;
  }
  /** The patient brings it. */
  get isSelfProvided(): boolean {
    return (
      this.specialRequirement === selfProvidedRemark || this.chargeType === DispensingFormItemsSourceItemType.noCharge
    );
  }
  get itemIsExcuted(): boolean {
    return (this.executedUnitCount ?? 0) > 0;
  }

  get displayName(): string {
    return rules.itemName(this);
  }
  get displayUnit(): string {
    return this.unit || this.goodsInfo?.unitPreferPackage || "";
  }
  get priceSpec(): string {
    return rules.priceSpec(this);
  }
  get _displayTotalPrice(): number {
    return rules.displayTotalPrice(this);
  }
  get totalPriceRatioPercent(): number | undefined {
    return this.totalPriceRatio === undefined ? undefined : multiply(this.totalPriceRatio, 100);
  }
  displayUsageInfo(noIvgtt = false, separator = "，", noDosage = false): string {
    return rules.itemUsageInfo(this, noIvgtt, separator, noDosage);
  }

  /** Takes the goods' price for the unit, too. */
  setUnit(unit: string): void {
    rules.setUnit(this, unit);
  }
  /** Whether there is enough of it. */
  stockInfo(pharmacyType?: PharmacyType): StockInfo {
    return rules.stockInfo(this, pharmacyType);
  }
  /** Takes the stock of the line's pharmacy. */
  resetStockByPharmacyNo(): void {
    rules.resetStockByPharmacyNo(this);
  }
  get canRefund(): boolean {
    return rules.canRefund(this);
  }

  /** A point on both sides of the body counts twice. */
  get acuPointsCount(): number {
    return rules.acuPointsCount(this);
  }
  get externalPrescriptionUnitCount(): number {
    return rules.externalPrescriptionUnitCount(this);
  }
  get drugsCanExecutive(): boolean {
    return rules.drugsCanExecutive(this);
  }
  get drugsUsageExecutive(): boolean {
    return rules.drugsUsageExecutive(this);
  }
  get drugsExecutiveCount(): boolean {
    return rules.drugsExecutiveCount(this);
  }
  get drugsHasBeenExecuted(): boolean {
    return rules.drugsHasBeenExecuted(this);
  }
}
