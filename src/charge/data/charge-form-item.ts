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
import { teethText } from "@/outpatient/data/medicine/usage-text";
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

/** The `productInfo` of a line, which depends on its type. */
export type ChargeProductInfo =
  GoodsInfo | ChargeRegistrationInfo | DeliveryInfo | DecoctionProductInfo | IngredientProductInfo;

/** Converts a line's `productInfo` to the right record for the line. */
export function toProductionInfo(json: object | undefined, item: ChargeFormItem): ChargeProductInfo | undefined {
  if ((json as ChargeRegistrationInfo | undefined)?.registrationFormId) {
    return JsonMapper.deserialize(ChargeRegistrationInfo, json);
  }
  if (item.isDelivery) return JsonMapper.deserialize(DeliveryInfo, json);
  if (item.isDecoction) return JsonMapper.deserialize(DecoctionProductInfo, json);
  if (item.isIngredient) return JsonMapper.deserialize(IngredientProductInfo, json);
  return JsonMapper.deserialize(GoodsInfo, json);
}

export interface SkinTest {
  /** "阴性" (negative) or "阳性" (positive) */
  result?: string;
  /** who has done it, and when */
  description?: string;
}

/**
 * A line of a charge sheet. The service calculates prices and totals. This device can only ask for other prices by one
 * of the members `expected…`, and then has the sheet calculated again.
 */
export class ChargeFormItem {
  /** absent for a line that was added on this device */
  id?: string;
  /** identifies the line on this device and in calculations */
  keyId?: string;
  chargeFormId?: string;
  name?: string;
  status?: ChargeFormItemStatus;
  /** anything but `false` means chosen for charging */
  checked?: boolean;
  /** whether it was added on this device and the service doesn't know it yet */
  localAdd?: boolean;
  /** the form's type, for lists of lines without their forms */
  sourceFormType__?: ChargeSourceFormType;
  chargeType?: DispensingFormItemsSourceItemType;

  productId?: string;
  productType?: GoodsType;
  productSubType?: GoodsSubType;
  @JsonProperty({ fromJson: toProductionInfo })
  productInfo?: ChargeProductInfo;
  manufacturer?: string;
  /** the contents of a package deal */
  @JsonProperty({ type: Array, clazz: () => ChargeFormItem })
  composeChildren?: ChargeFormItem[];

  unit?: string;
  /** the quantity for one dose */
  unitCount?: number;
  /** the doses of a herbal prescription; 1 for all other lines */
  doseCount?: number;
  /** 1: sold by the piece */
  useDismounting?: number;
  /** for granules entered by the weight of the raw herb: that weight; `unitCount` doesn't change then */
  eqUnitCount?: number;

  unitPrice?: number;
  /** the price before discounts */
  sourceUnitPrice?: number;
  totalPrice?: number;
  expectedUnitPrice?: number;
  expectedTotalPrice?: number;
  /** 0.9 requests 90 % of the price */
  expectedTotalPriceRatio?: number;
  totalPriceRatio?: number;
  /** id of the employee who last requested another price */
  unitAdjustmentFeeLastModifiedBy?: string;
  isCanAdjustment?: boolean;
  isFixedData?: CalculateLockFlag;

  canRefundUnitCount?: number;
  canRefundDoseCount?: number;
  /** the quantity paid by card deductions */
  canRefundDeductCount?: number;
  isShowDeductTag?: boolean;
  /** how many doses of the whole form can be refunded; only used on this device */
  __allCanRefundDoseCount?: number;

  /** above 0: carried out by nurses */
  needExecutive?: number;
  /** 2: carried out */
  executeStatus?: number;
  executedUnitCount?: number;
  /** an `ExecuteInfusionSkinTestStatus` */
  ast?: number;
  astResult?: SkinTest;

  @JsonProperty({ type: ChargeUsageInfo })
  usageInfo?: ChargeUsageInfo;
  /** lines with the same number belong to one infusion */
  groupId?: number;
  toothNos?: number[];
  acupoints?: AcuPointsItem[];
  /** the herbs of a freshly prepared plaster */
  @JsonProperty({ type: Array, clazz: ExternalGoodsItem })
  externalGoodsItems?: ExternalGoodsItem[];
  remark?: string;
  /** the remark in western and infusion prescriptions */
  specialRequirement?: string;

  pharmacyType?: PharmacyType;
  pharmacyNo?: number;
  pharmacyName?: string;
  isCanSpecifyPharmacy?: boolean;
  /** the stock of the line's pharmacy */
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
  /** whether the cashier has changed the doctor, and so the registration fee */
  registrationLocalModified?: boolean;

  /** Identifies the line while the sheet is edited. */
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
  /** Whether the patient brings the medicine himself. */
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
  get teethText(): string {
    return teethText(this.toothNos);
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

  /** Changes the unit, and sets the goods' price for it. */
  setUnit(unit: string): void {
    rules.setUnit(this, unit);
  }
  /** Whether the stock is enough. */
  stockInfo(pharmacyType?: PharmacyType): StockInfo {
    return rules.stockInfo(this, pharmacyType);
  }
  /** Copies the stock of the line's pharmacy into the line and its goods. */
  resetStockByPharmacyNo(): void {
    rules.resetStockByPharmacyNo(this);
  }
  get canRefund(): boolean {
    return rules.canRefund(this);
  }

  /** The number of acupuncture points; one on both sides of the body counts twice. */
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
