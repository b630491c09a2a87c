import { JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import type { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { MedicineScopeId, UsageScopeId } from "@/data/medicine/air-pharmacy-codes";
import { ChineseUsageItemInfo, Freq, PrescriptionDefaultUsage, Usage } from "./usage-records";
import { ChineseMedicine, WesternMedicine } from "./usage-tables";

interface Named {
  name: string;
}

export class WesternMedicineConfig {
  @JsonProperty({ type: Array, clazz: Usage })
  usage: Usage[] = [];
  @JsonProperty({ type: Array, clazz: Freq })
  freq: Freq[] = [];
  dosageUnit: Named[] = [];
  dosageFormUnit: Named[] = [];
  unit: Named[] = [];
  materialAndCommodityUnit: Named[] = [];
  ivgtt: number[] = [];
  /** default values of a new infusion group */
  prescriptionInfusionDefaultValues?: { usage: string; freq: string; ivgtt: number; ivgttUnit: string };

  get unitStringList(): string[] {
    return this.unit.map(({ name }) => name);
  }

  get dosageUnitStringList(): string[] {
    return this.dosageUnit.map(({ name }) => name);
  }
}

export class WesternMedicineConfigProvider {
  private static config?: WesternMedicineConfig;

  static getConfig(): WesternMedicineConfig {
    this.config ??= JsonMapper.deserialize(WesternMedicineConfig, WesternMedicine);
    return this.config;
  }
}

export class ChineseMedicineConfig {
  @JsonProperty({ type: Array, clazz: ChineseUsageItemInfo })
  freq: ChineseUsageItemInfo[] = [];
  @JsonProperty({ type: Array, clazz: ChineseUsageItemInfo })
  dailyDosage: ChineseUsageItemInfo[] = [];
  @JsonProperty({ type: Array, clazz: ChineseUsageItemInfo })
  specialRequirement: ChineseUsageItemInfo[] = [];
  @JsonProperty({ type: Array, clazz: ChineseUsageItemInfo })
  usages: ChineseUsageItemInfo[] = [];
  @JsonProperty({ type: Array, clazz: ChineseUsageItemInfo })
  usageLevel: ChineseUsageItemInfo[] = [];
  @JsonProperty({ type: Array, clazz: ChineseUsageItemInfo })
  requirement: ChineseUsageItemInfo[] = [];
  /** indexed by `ChineseMedicineSpecType` */
  @JsonProperty({ type: Array, clazz: PrescriptionDefaultUsage })
  prescriptionDefaultValues: PrescriptionDefaultUsage[] = [];
  @JsonProperty({ type: Array, clazz: PrescriptionDefaultUsage })
  chinesePRUsageDefault: PrescriptionDefaultUsage[] = [];
}

/** Provides default usages of herbal medicine. Each caller gets copies, which he may change. */
export class ChineseMedicineConfigProvider {
  private static config?: ChineseMedicineConfig;

  static getConfig(): ChineseMedicineConfig {
    this.config ??= JsonMapper.deserialize(ChineseMedicineConfig, ChineseMedicine);
    return this.config;
  }

  /** `usage` may also be the name that an outside pharmacy uses for its processing. */
  static getChinesePRWithUsage(usage: string): PrescriptionDefaultUsage | undefined {
    const defaults = this.getConfig().chinesePRUsageDefault.find((values) => values.usage === usage);
    return defaults && { ...defaults };
  }

  static getChinesePRWithSpecification(specification: ChineseMedicineSpecType): PrescriptionDefaultUsage {
    return { ...this.getConfig().prescriptionDefaultValues[specification] };
  }
}

/** Forms of medicine that are taken in grams until used up, so that the weight tells how many days they last. */
const takenByWeight: Record<string, string> = {
  [UsageScopeId.zhiWan]: "制丸",
  [UsageScopeId.daFen]: "打粉",
  [MedicineScopeId.pingZhuang]: "制膏",
  [MedicineScopeId.daiZhuang]: "制膏",
};

export class ChineseMedicineUsageInfo {
  /** The usual usage of medicine in this form, for forms taken by weight; undefined for others. */
  static GetChineseUsageParam(scopeId = ""): PrescriptionDefaultUsage | undefined {
    return ChineseMedicineConfigProvider.getChinesePRWithUsage(takenByWeight[scopeId] ?? "");
  }
}
