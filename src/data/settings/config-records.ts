import { JsonProperty } from "@/common-base-module/json-mapper";

/** The chain's basic settings. */
export interface ChainBasic {
  /** decides the interface language */
  currencyType?: number;
  isEnableRegUpgrade?: number;
  enableEqCoefficient?: number;
  /** 1: who charges names a seller */
  chargeRequiredSeller?: number;
  outpatient?: {
    requiredPastHistory?: number;
    requiredPresentHistory?: number;
    requiredEpidemiologicalHistory?: number;
  };
}

export class ChainBasePropertyConfig {
  chainBasic?: ChainBasic;
}

export class CustomUsage {
  after?: number;
  /** the usage in Latin abbreviation */
  latin?: string;
  name?: string;
  type?: number;
}

/** Usages that the clinic has added to the usual ones. */
export class ClinicCustomUsagesConfig {
  @JsonProperty({ type: Array, clazz: CustomUsage })
  customUsages?: CustomUsage[];
  scope?: string;
  scopeId?: string;
}

/** How the clinic collects the trace codes of medicines. */
export class ClinicTraceCodeConfig {
  hospitalPharmacy?: number;
  collectionSwitch?: number;
  goodsCheck?: number;
  autoUseDecomposeTraceCode?: number;
  dispenseCollCheckStrictMode?: number;
  usableTraceCodeGoodsTypeIdList?: number[];
  goodsIn?: number;
  inventory?: number;
  collectionCheck?: number;
}
