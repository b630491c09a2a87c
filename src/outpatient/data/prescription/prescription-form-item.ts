import type { ChargeFormItemStatus } from "@/charge/data/charge-codes";
import { DispensingFormItemsSourceItemType } from "@/charge/data/charge-codes";
import { ExternalGoodsItem } from "@/charge/data/external-goods-item";
import { JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import { FormItemBatchInfos } from "@/data/goods/goods-records";
import type { GoodsSubType, GoodsType, PharmacyType } from "@/data/goods/goods-types";
import { SurgeryRequest } from "@/data/goods/surgery-request";
import type { MedicineUsage } from "../medicine/medicine-usage";
import { externalUsageText, usageText } from "../medicine/usage-text";
import { selfProvidedRemark } from "../outpatient-codes";
import { AcuPointsItem } from "./acupoints";

/**
 * A line of a consultation sheet, such as a medicine, treatment or examination. The service calculates the prices. This
 * device can only request others by the members `expected…`, and then has the sheet calculated again.
 */
export class PrescriptionFormItem {
  id?: string;
  /** identifies the line on this device, in calculations and in results of the prescription review */
  keyId?: string;
  /** lines with the same number belong to one infusion; absent for other lines */
  groupId?: number;
  sort?: number;

  @JsonProperty({ type: GoodsInfo })
  productInfo?: GoodsInfo;
  goodsId?: string;
  productId?: string;
  type?: GoodsType;
  subType?: GoodsSubType;
  displayName?: string;
  // the goods' data, for lines without `productInfo`
  medicineCadn?: string;
  manufacturer?: string;
  /** "中药饮片" or "中药颗粒" */
  cMSpec?: string;
  /** only used on this device */
  __cMSpec?: string;
  materialSpec?: string;
  extendSpec?: string;
  packageUnit?: string;
  pieceUnit?: string;
  pieceNum?: number;
  packagePrice?: number;
  piecePrice?: number;
  packageCostPrice?: number;

  unit?: string;
  /** for herbs the quantity for one dose */
  unitCount?: number;
  /** 1: sold by the piece, from an opened package */
  useDismounting?: number;
  /**
   * for granules prescribed by the weight of the raw herb: that weight in grams. `unitCount` is then absent, and
   * `eqCoefficient` is the goods' coefficient.
   */
  eqUnitCount?: number;
  eqCoefficient?: number;

  usage?: string;
  /** `en` of a `Freq` */
  freq?: string;
  /** the dose for one intake; for an external treatment, how many times it is given */
  dosage?: string;
  dosageUnit?: string;
  days?: number;
  /** the speed of an infusion */
  ivgtt?: number;
  ivgttUnit?: string;
  /** `value` of a `MedicineUsageAst` */
  ast?: number;
  astResult?: { result?: string; description?: string };
  /** the remark; for herbs, how it is decocted */
  specialRequirement?: string;
  chargeType?: DispensingFormItemsSourceItemType;

  @JsonProperty({ type: Array, clazz: AcuPointsItem })
  acupoints?: AcuPointsItem[];
  /** the quantity for one application */
  externalUnitCount?: number;
  /** 1: the quantity was typed; otherwise it is calculated from the acupuncture points */
  billingType?: number;
  @JsonProperty({ type: Array, clazz: ExternalGoodsItem })
  externalGoodsItems?: ExternalGoodsItem[];

  toothNos?: number[];
  /** for treatments, examinations and goods */
  remark?: string;
  @JsonProperty({ type: Array, clazz: GoodsInfo })
  children?: GoodsInfo[];
  /** the contents of a package deal */
  @JsonProperty({ type: Array, clazz: () => PrescriptionFormItem })
  composeChildren?: PrescriptionFormItem[];
  @JsonProperty({ type: SurgeryRequest })
  surgeryDetail?: SurgeryRequest;
  /** the person who carries it out */
  doctorId?: string;
  doctorName?: string;
  departmentId?: string;
  departmentName?: string;
  nurseId?: string;
  nurseName?: string;

  /** After changing the pharmacy, call `resetStockByPharmacyNo()`. */
  pharmacyNo?: number;
  pharmacyType?: PharmacyType;
  /** the stock in that pharmacy */
  stockPackageCount?: number;
  stockPieceCount?: number;
  @JsonProperty({ type: Array, clazz: FormItemBatchInfos })
  batchInfos?: FormItemBatchInfos[];

  unitPrice?: number;
  /** before any price change */
  sourceUnitPrice?: number;
  /** after price changes */
  currentUnitPrice?: number;
  totalPrice?: number;
  totalPriceRatio?: number;
  /** the rounding difference between the total and `unitCount` times `unitPrice` */
  fractionPrice?: number;
  expectedUnitPrice?: number;
  expectedTotalPrice?: number;
  /** 0.9 requests 90 % of the price */
  expectedTotalPriceRatio?: number;
  /** 1: the requested unit price, or total price, is in use */
  isUnitPriceChanged?: number;
  isTotalPriceChanged?: number;
  /** id of the employee who last requested another price */
  unitAdjustmentFeeLastModifiedBy?: string;
  /** the line's share of a price change for the form or the whole sheet */
  formFlatPrice?: number;
  sheetFlatPrice?: number;
  chargeStatus?: ChargeFormItemStatus;

  /** Private, so that it is neither copied nor sent. */
  #inputUsages?: MedicineUsage;

  /** The usage as the editors use it; undefined until an editor has opened the line. */
  get inputUsages(): MedicineUsage | undefined {
    return this.#inputUsages;
  }
  set inputUsages(usage: MedicineUsage | undefined) {
    this.#inputUsages = usage;
  }

  /** The line's goods. For lines of templates it is made from the line's own members. */
  @JsonProperty({ type: GoodsInfo })
  get goodsInfo(): GoodsInfo | undefined {
    return this.productInfo ?? goodsOfLine(this);
  }
  set goodsInfo(goods: GoodsInfo | undefined) {
    this.productInfo = goods;
  }

  /** Whether the patient brings it himself, so that it isn't charged. */
  get isSelfProvided(): boolean {
    return (
      this.specialRequirement === selfProvidedRemark || this.chargeType === DispensingFormItemsSourceItemType.noCharge
    );
  }

  /** Copies the stock of the line's pharmacy into the line and its goods. */
  resetStockByPharmacyNo(): void {
    const goods = this.productInfo;
    if (!goods) return;
    const stock = goods.pharmacyGoodsStockList?.find(({ pharmacyNo }) => pharmacyNo === this.pharmacyNo);
    this.stockPackageCount = goods.stockPackageCount = stock?.stockPackageCount ?? 0;
    this.stockPieceCount = goods.stockPieceCount = stock?.stockPieceCount ?? 0;
    goods.pharmacyName = stock?.pharmacyName ?? "";
    goods.pharmacyNo = this.pharmacyNo;
  }

  displayUsageInfo(noIvgtt = false, separator = "，"): string {
    return usageText(this, { noIvgtt, separator });
  }
  get externalUsageDisplay(): string | undefined {
    return externalUsageText(this);
  }
}

function goodsOfLine(line: PrescriptionFormItem): GoodsInfo | undefined {
  const id = line.goodsId || line.productId;
  if (!id && !line.medicineCadn) return undefined;
  const { keyId, type, subType, medicineCadn, manufacturer, cMSpec, materialSpec, extendSpec } = line;
  const { packageUnit, pieceUnit, pieceNum, packagePrice, piecePrice } = line;
  return JsonMapper.deserialize(GoodsInfo, {
    id,
    keyId,
    type,
    subType,
    medicineCadn: medicineCadn || line.displayName,
    manufacturer,
    cMSpec,
    materialSpec,
    extendSpec,
    packageUnit,
    pieceUnit,
    pieceNum,
    packagePrice,
    piecePrice,
  });
}
