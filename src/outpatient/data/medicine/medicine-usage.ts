import type { DispensingFormItemsSourceItemType } from "@/charge/data/charge-codes";
import { JsonProperty } from "@/common-base-module/json-mapper";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { GoodsType, type PharmacyType } from "@/data/goods/goods-types";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import { dispensedOf } from "@/data/medicine/herb-amount";
import { ChineseUsageItemInfo, Freq, Usage } from "@/data/medicine/usage-records";
import { AcuPointsItem, acuPointsCount } from "../prescription/acupoints";
import { wishOf } from "../prescription/line-bargaining";
import type { PrescriptionFormItem } from "../prescription/prescription-form-item";
import { amountOfCourse, frequencyOf } from "./medicine-amount";

/** For one take. */
export class MedicineDosageUsage {
  count?: number;
  dosageUnit?: string;
}

/** From which the amount of a product follows. */
export class ProductSupportDays {
  dailyDosage?: number;
  days?: number;
  @JsonProperty({ type: Freq })
  freq?: Freq;
}

interface CourseOptions {
  goodsInfo: GoodsInfo;
  /** absent: this one */
  usage?: MedicineUsage;
  /** of the infusion, in place of the usage's own */
  freq?: Freq;
  days?: number;
}

/** How one goods of an editor is taken or carried out, and what it costs. */
export class MedicineUsage {
  unit?: string;
  unitCount?: number;
  /** grams of the herbs that granules stand for, when the amount was told so; `unitCount` is what that makes */
  eqUnitCount?: number;
  @JsonProperty({ type: MedicineDosageUsage })
  dosage?: MedicineDosageUsage;
  @JsonProperty({ type: Usage })
  usage?: Usage;
  @JsonProperty({ type: Freq })
  freq?: Freq;
  days?: number;
  /** skin test: of a `MedicineUsageAst` */
  ast?: number;
  astResult?: { result?: string; description?: string };
  /** the remark, or how a herb is decocted */
  @JsonProperty({ type: ChineseUsageItemInfo })
  specialRequirement?: ChineseUsageItemInfo;
  selfProvidedStatus?: DispensingFormItemsSourceItemType;
  @JsonProperty({ type: PharmacyListItem })
  pharmacyInfo?: PharmacyListItem;

  unitPrice?: number;
  totalPrice?: number;
  fractionPrice?: number;
  /** what was bargained: one of the three */
  expectedTotalPrice?: number;
  expectedTotalPriceRatio?: number;
  expectedUnitPrice?: number;

  @JsonProperty({ type: Array, clazz: AcuPointsItem })
  acuPoints?: AcuPointsItem[];
  toothNos?: number[];
  /** who carries it out; the empty text: nobody in particular */
  doctorId?: string;
  doctorName?: string;
  departmentId?: string;
  departmentName?: string;
  nurseId?: string;
  nurseName?: string;
  @JsonProperty({ type: ProductSupportDays })
  supportInputDays?: ProductSupportDays;

  _acuPointsCount(): number {
    return acuPointsCount(this.acuPoints);
  }

  /** Makes the amount last for the course. It stays as it is while the course is open. */
  computeUnitCount(options: CourseOptions): void {
    const { goodsInfo, usage = this, freq = usage.freq } = options;
    const { unit, dosage } = usage;
    // an infusion whose days were taken away has none, whatever the line had
    const days = "days" in options ? options.days : usage.days;
    const course = {
      usage: usage.usage?.name,
      dosage: dosage?.count,
      dosageUnit: dosage?.dosageUnit,
      freq,
      days,
      unit,
    };
    this.unitCount = amountOfCourse(goodsInfo, course) ?? this.unitCount;
  }

  static fromPrescriptionFormItem(item: PrescriptionFormItem): MedicineUsage {
    const { unit, eqUnitCount, days, ast, astResult, unitPrice, totalPrice, fractionPrice, expectedTotalPrice } = item;
    const { doctorId, doctorName, departmentId, departmentName, nurseId, nurseName, pharmacyNo, pharmacyType } = item;
    return Object.assign(new MedicineUsage(), {
      unit,
      unitCount: dispensedOf(item),
      eqUnitCount,
      dosage: { count: Number(item.dosage) || 0, dosageUnit: item.dosageUnit },
      usage: { name: item.usage },
      freq: frequencyOf(item.freq),
      days,
      ast,
      astResult,
      // a text of its own, which needn't stand in the list
      specialRequirement: { id: -1, name: item.specialRequirement || item.remark || "" },
      selfProvidedStatus: item.chargeType,
      pharmacyInfo: pharmacyNo === undefined ? undefined : pharmacyOf(pharmacyNo, pharmacyType),
      unitPrice,
      totalPrice,
      fractionPrice,
      expectedTotalPrice,
      expectedTotalPriceRatio: item.expectedTotalPriceRatio,
      expectedUnitPrice: wishOf(item).unitPrice,
      acuPoints: item.acupoints?.map((point) => ({ ...point })),
      toothNos: item.toothNos && [...item.toothNos],
      doctorId,
      doctorName,
      departmentId,
      departmentName,
      nurseId,
      nurseName,
      supportInputDays: courseOfProduct(item),
    });
  }
}

function pharmacyOf(no: number, type: PharmacyType | undefined): PharmacyListItem {
  return Object.assign(new PharmacyListItem(), { no, type });
}

/** A treatment has its daily amount where a medicine has the dose. */
function courseOfProduct({ type, dosage, days, freq }: PrescriptionFormItem): ProductSupportDays | undefined {
  if (type === GoodsType.medicine || !(dosage || days || freq)) return undefined;
  const course = { dailyDosage: Number(dosage) || undefined, days, freq: freq ? frequencyOf(freq) : undefined };
  return Object.assign(new ProductSupportDays(), course);
}
