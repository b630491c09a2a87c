import { JsonProperty } from "@/common-base-module/json-mapper";
import { isOn } from "./switches";

// The settings of clinics and chains. Unless told otherwise a number is a switch: 1 on, 0 or absent off.

/** The chain's basic settings. */
export interface ChainBasic {
  /** decides the interface language */
  currencyType?: number;
  isEnableRegUpgrade?: number;
  enableEqCoefficient?: number;
  /** who charges names a seller */
  chargeRequiredSeller?: number;
  /** only the head office buys from suppliers and sends goods back to them */
  disableSubClinicStockInReturnOut?: number;
  outpatient?: RequiredHistories;
}

/** What doctors of the chain always ask for. */
export interface RequiredHistories {
  requiredPastHistory?: number;
  requiredPresentHistory?: number;
  requiredEpidemiologicalHistory?: number;
}

export class ChainBasePropertyConfig {
  chainBasic?: ChainBasic;
}

/** Rules of the online consultation. */
export class TreatRule {
  treatOnlineSwitch?: number;
  /** hours without a reply after which the patient gets the money back */
  refundTime?: number;
  /** hours after which a consultation ends by itself */
  serviceTime?: number;
  serviceTel?: string;
}

export class ChainTreatOnlineRule {
  @JsonProperty({ type: TreatRule })
  treatRule?: TreatRule;
  scope?: string;
  scopeId?: string;
}

export class GetNurseExecuteCrossRsp {
  /** nurses execute what other clinics of the chain have ordered */
  enableCross?: number;
}

export class GetPatientSnEditConfig {
  /** the patients' record numbers stay as the service gave them */
  disablePatientSnEdit?: number;
  scope?: string;
  scopeId?: string;
}

export class ClinicBasicSettingOutpatient {
  /** how patients who walk in get their numbers */
  directRegOrderNoStrategy?: number;
  shareType?: number;
  settings?: {
    infusion?: number;
    nebulizer?: number;
    quickDiagnosis?: number;
    chinesePrescriptionSupportMix?: number;
    covid19Detection?: number;
    covid19Keyword?: string[];
    infectiousDiseases?: number;
    canChangeRevisited?: number;
    /** days after the visit during which its record may be changed; 0 or absent: always */
    medicalRecordUpdateLimitTime?: number;
    /** the same for its prescriptions */
    prescriptionUpdateLimitTime?: number;
    /** 0: once the doctor has finished, the record stays as it is */
    isOpenEditMedicalRecord?: number;
    /** an `OutpatientLimitType`: how long after that it can be changed */
    medicalRecordUpdateLimit?: number;
    /** the same for its prescriptions */
    isOpenEditPrescription?: number;
    prescriptionUpdateLimit?: number;
  };
}

/** The clinic's basic settings. */
export class GetClinicBasicSetting {
  /** documents carry an electronic signature */
  isEnableCA?: number;
  /** there are insurance settlement statements */
  isEnableShebaoSettle?: number;
  isEnableReadSocialCard?: number;
  isEnableWuhanHealthyCard?: number;
  scanRegisterEpidemiological?: number;
  @JsonProperty({ type: ClinicBasicSettingOutpatient })
  outpatient?: ClinicBasicSettingOutpatient;
  charge?: {
    /** goods are sold without a consultation */
    directSaleEnable?: number;
  };
  feeNameDisplay?: { registrationFee?: string };
  // sections that other clients read
  template?: unknown;
  mall?: unknown;
  shenzhen?: unknown;
  hospital?: unknown;
  region?: unknown;
  crm?: unknown;

  /** what the clinic calls its registration fee */
  get registrationFeeStr(): string {
    return this.feeNameDisplay?.registrationFee ?? "";
  }
}

/** How the pharmacy dispenses. */
export class PharmacyConfig {
  /** sheets are dispensed as a whole */
  showWholeSheetOperateEnable?: number;
  /** 0 no prices, 1 totals, more also unit prices */
  showPriceType?: number;
}

/** Where the clinic delivers to. */
export class DistributionScope {
  province?: string;
  city?: string;
  district?: string;
}

/** How medicines of an online consultation reach the patient. */
export class ClinicDispensingConfig {
  @JsonProperty({ type: DistributionScope })
  distributionScope?: DistributionScope;
  toHome?: number;
  isDecoction?: number;
  isTakeMedicationTime?: number;

  get isToHome(): boolean {
    return isOn(this.toHome);
  }

  /** The patient says when the medicines will be fetched. */
  get isOpenTakeMedicationTime(): boolean {
    return isOn(this.isTakeMedicationTime);
  }
}

export class GetClinicDispensingConfigRsp {
  @JsonProperty({ type: ClinicDispensingConfig })
  dispensing?: ClinicDispensingConfig;
}

export class NurseStationConfig {
  /** what nurses may order beside treatments: 1 medicines, 2 goods and materials */
  canOpenGoodsTypes?: number[];
  /** above 0 nurses open execution sheets of their own */
  enableOpenSheet?: number;
  onlyExecuteAfterPaid?: number;
  /** which items bring a sheet into the nurses' list: a sum of `EnterListSettingsItemTypeEnum` */
  enterListSettings?: number;
  /** which items are executed: a sum of `EnableExecuteItemType` */
  enableExecuteItemType?: number;
  listDisplaySetting?: unknown;
  newListDisplaySetting?: unknown;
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
