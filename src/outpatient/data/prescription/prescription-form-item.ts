import type { ChargeFormItemStatus } from "@/charge/data/charge-codes";
import { DispensingFormItemsSourceItemType } from "@/charge/data/charge-codes";
import { ExternalGoodsItem } from "@/charge/data/external-goods-item";
import { JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import { FormItemBatchInfos } from "@/data/goods/goods-records";
import type { GoodsSubType, GoodsType, PharmacyType } from "@/data/goods/goods-types";
import { SurgeryRequest } from "@/data/goods/surgery-request";
import type { MedicineUsage } from "../medicine/medicine-usage-params";
import { externalUsageText, usageText } from "../medicine/usage-text";
import { selfProvidedRemark } from "../outpatient-codes";
import { AcuPointsItem } from "./acupoints";

/**
 * One line of a consultation sheet: a medicine, a herb, a treatment, an examination, a material ... Prices that the
 * service has worked out hold; this device only asks for others (`expected…`) and has the sheet calculated again.
 */
export class PrescriptionFormItem {
  id?: string;
  /** names the line on this device, in calculations and in findings about the sheet */
  keyId?: string;
  /** lines of one infusion share it; absent on a line of its own */
  groupId?: number;
  sort?: number;

  @JsonProperty({ type: GoodsInfo })
  productInfo?: GoodsInfo;
  goodsId?: string;
  productId?: string;
  type?: GoodsType;
  subType?: GoodsSubType;
  displayName?: string;
  // the goods once more, for lines without a `productInfo`
  medicineCadn?: string;
  manufacturer?: string;
  /** 中药饮片 or 中药颗粒 */
  cMSpec?: string;
  /** set on this device only */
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
  /** of a herb: for one dose */
  unitCount?: number;
  /** 1: sold by the piece, from an opened package */
  useDismounting?: number;
  /** grams of herbs that were prescribed as granules; `unitCount` is absent then, and the goods' coefficient stands here */
  eqUnitCount?: number;
  eqCoefficient?: number;

  usage?: string;
  /** the `en` of a `Freq` */
  freq?: string;
  /** for one take; of an external treatment: how often it is given */
  dosage?: string;
  dosageUnit?: string;
  days?: number;
  /** the drip rate of an infusion */
  ivgtt?: number;
  ivgttUnit?: string;
  /** of a `MedicineUsageAst` */
  ast?: number;
  astResult?: { result?: string; description?: string };
  /** the remark on a medicine, or how a herb is decocted */
  specialRequirement?: string;
  chargeType?: DispensingFormItemsSourceItemType;

  @JsonProperty({ type: Array, clazz: AcuPointsItem })
  acupoints?: AcuPointsItem[];
  /** pieces for one application */
  externalUnitCount?: number;
  /** 1: the amount was typed; else it follows from the acupoints */
  billingType?: number;
  @JsonProperty({ type: Array, clazz: ExternalGoodsItem })
  externalGoodsItems?: ExternalGoodsItem[];

  toothNos?: number[];
  /** on treatments, examinations and goods */
  remark?: string;
  @JsonProperty({ type: Array, clazz: GoodsInfo })
  children?: GoodsInfo[];
  /** what a package is made of */
  @JsonProperty({ type: Array, clazz: () => PrescriptionFormItem })
  composeChildren?: PrescriptionFormItem[];
  @JsonProperty({ type: SurgeryRequest })
  surgeryDetail?: SurgeryRequest;
  /** who carries it out */
  doctorId?: string;
  doctorName?: string;
  departmentId?: string;
  departmentName?: string;
  nurseId?: string;
  nurseName?: string;

  /** Whoever changes the pharmacy calls `resetStockByPharmacyNo()` next. */
  pharmacyNo?: number;
  pharmacyType?: PharmacyType;
  /** in that pharmacy */
  stockPackageCount?: number;
  stockPieceCount?: number;
  @JsonProperty({ type: Array, clazz: FormItemBatchInfos })
  batchInfos?: FormItemBatchInfos[];

  unitPrice?: number;
  /** before any bargaining */
  sourceUnitPrice?: number;
  /** after it */
  currentUnitPrice?: number;
  totalPrice?: number;
  totalPriceRatio?: number;
  /** what rounding adds to `unitCount` times `unitPrice` */
  fractionPrice?: number;
  expectedUnitPrice?: number;
  expectedTotalPrice?: number;
  /** 0.9 asks for 90 % of the price */
  expectedTotalPriceRatio?: number;
  /** 1: the expected unit price, or total, is in force */
  isUnitPriceChanged?: number;
  isTotalPriceChanged?: number;
  /** id of the employee who bargained last */
  unitAdjustmentFeeLastModifiedBy?: string;
  /** the line's share of what was bargained on its form, or on the sheet */
  formFlatPrice?: number;
  sheetFlatPrice?: number;
  chargeStatus?: ChargeFormItemStatus;

  /** Not a field: neither a copy nor the service gets what an editor works with. */
  #inputUsages?: MedicineUsage;

  /** The line as the editors show it, once one has opened it. */
  get inputUsages(): MedicineUsage | undefined {
    return this.#inputUsages;
  }
  set inputUsages(usage: MedicineUsage | undefined) {
    this.#inputUsages = usage;
  }

  /** The goods of the line. Lines of a template only have what the line itself says of them. */
  @JsonProperty({ type: GoodsInfo })
  get goodsInfo(): GoodsInfo | undefined {
    return this.productInfo ?? goodsOfLine(this);
  }
  set goodsInfo(goods: GoodsInfo | undefined) {
    this.productInfo = goods;
  }

  /** The patient brings it, so it costs nothing. */
  get isSelfProvided(): boolean {
    return (
      this.specialRequirement === selfProvidedRemark || this.chargeType === DispensingFormItemsSourceItemType.noCharge
    );
  }

  /** Takes the stock of the line's pharmacy, for the line and its goods. */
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
