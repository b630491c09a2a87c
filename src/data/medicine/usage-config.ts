import { MedicineScopeId, UsageScopeId } from "@/charge/data/air-pharmacy/air-pharmacy-codes";
import { JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import type { ChineseMedicineSpecType } from "@/data/goods/goods-types";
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
  /** what a new infusion group starts with */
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
  /** by `ChineseMedicineSpecType` */
  @JsonProperty({ type: Array, clazz: PrescriptionDefaultUsage })
  prescriptionDefaultValues: PrescriptionDefaultUsage[] = [];
  @JsonProperty({ type: Array, clazz: PrescriptionDefaultUsage })
  chinesePRUsageDefault: PrescriptionDefaultUsage[] = [];
}

/** The defaults are the caller's own copies, to lay its values over. */
export class ChineseMedicineConfigProvider {
  private static config?: ChineseMedicineConfig;

  static getConfig(): ChineseMedicineConfig {
    this.config ??= JsonMapper.deserialize(ChineseMedicineConfig, ChineseMedicine);
    return this.config;
  }

  /** `usage` may also be what an outside pharmacy calls its processing. */
  static getChinesePRWithUsage(usage: string): PrescriptionDefaultUsage | undefined {
    const defaults = this.getConfig().chinesePRUsageDefault.find((values) => values.usage === usage);
    return defaults && { ...defaults };
  }

  static getChinesePRWithSpecification(specification: ChineseMedicineSpecType): PrescriptionDefaultUsage {
    return { ...this.getConfig().prescriptionDefaultValues[specification] };
  }
}

/** What is taken in grams until it is used up, so that the days it lasts follow from its weight. */
const takenByWeight: Record<string, string> = {
  [UsageScopeId.zhiWan]: "制丸",
  [UsageScopeId.daFen]: "打粉",
  [MedicineScopeId.pingZhuang]: "制膏",
  [MedicineScopeId.daiZhuang]: "制膏",
};

export class ChineseMedicineUsageInfo {
  /**
   * How medicine of this processing or state is taken, where that says how long it lasts; nothing for what is taken by
   * the dose.
   */
  static GetChineseUsageParam(scopeId = ""): PrescriptionDefaultUsage | undefined {
    return ChineseMedicineConfigProvider.getChinesePRWithUsage(takenByWeight[scopeId] ?? "");
  }
}
