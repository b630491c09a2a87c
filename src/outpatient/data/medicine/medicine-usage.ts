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

/** The dose for one intake. */
export class MedicineDosageUsage {
  count?: number;
  dosageUnit?: string;
}

/** The data from which the quantity of a treatment is calculated. */
export class ProductSupportDays {
  dailyDosage?: number;
  days?: number;
  @JsonProperty({ type: Freq })
  freq?: Freq;
}

interface CourseOptions {
  goodsInfo: GoodsInfo;
  /** by default this usage */
  usage?: MedicineUsage;
  /** for lines of an infusion: its frequency and days, used instead of the line's own */
  freq?: Freq;
  days?: number;
}

/** The usage, quantity and price of a goods in an editor. */
export class MedicineUsage {
  unit?: string;
  unitCount?: number;
  /** for granules given by the weight of the raw herb: that weight in grams; `unitCount` is the resulting quantity */
  eqUnitCount?: number;
  @JsonProperty({ type: MedicineDosageUsage })
  dosage?: MedicineDosageUsage;
  @JsonProperty({ type: Usage })
  usage?: Usage;
  @JsonProperty({ type: Freq })
  freq?: Freq;
  days?: number;
  /** `value` of a `MedicineUsageAst`, for the skin test */
  ast?: number;
  astResult?: { result?: string; description?: string };
  /** the remark; for herbs, how it is decocted */
  @JsonProperty({ type: ChineseUsageItemInfo })
  specialRequirement?: ChineseUsageItemInfo;
  selfProvidedStatus?: DispensingFormItemsSourceItemType;
  @JsonProperty({ type: PharmacyListItem })
  pharmacyInfo?: PharmacyListItem;

  unitPrice?: number;
  totalPrice?: number;
  fractionPrice?: number;
  /** a requested price; only one of the three is set */
  expectedTotalPrice?: number;
  expectedTotalPriceRatio?: number;
  expectedUnitPrice?: number;

  @JsonProperty({ type: Array, clazz: AcuPointsItem })
  acuPoints?: AcuPointsItem[];
  toothNos?: number[];
  /** the person who carries it out; "" if it is nobody in particular */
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

  /** Calculates the quantity needed for all days. Doesn't change it if the usage is incomplete. */
  computeUnitCount(options: CourseOptions): void {
    const { goodsInfo, usage = this, freq = usage.freq } = options;
    const { unit, dosage } = usage;
    // if the infusion's days were removed, ignore those of the line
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
      // may be typed text, which isn't in the list of options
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

/** The usage of a treatment, whose `dosage` is the quantity for one day. */
function courseOfProduct({ type, dosage, days, freq }: PrescriptionFormItem): ProductSupportDays | undefined {
  if (type === GoodsType.medicine || !(dosage || days || freq)) return undefined;
  const course = { dailyDosage: Number(dosage) || undefined, days, freq: freq ? frequencyOf(freq) : undefined };
  return Object.assign(new ProductSupportDays(), course);
}
