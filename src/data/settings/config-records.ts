import { JsonProperty } from "@/common-base-module/json-mapper";
import { isOn } from "./switches";

// The settings of clinics and chains. Unless a comment says otherwise, a number is a switch: 1 on, 0 or absent off.

/** The chain's basic settings. */
export interface ChainBasic {
  /** also decides the language of the interface */
  currencyType?: number;
  isEnableRegUpgrade?: number;
  enableEqCoefficient?: number;
  /** a seller must be chosen when charging */
  chargeRequiredSeller?: number;
  /** only the head office can buy from suppliers and return goods to them */
  disableSubClinicStockInReturnOut?: number;
  outpatient?: RequiredHistories;
}

/** Histories that all doctors of the chain must ask for. */
export interface RequiredHistories {
  requiredPastHistory?: number;
  requiredPresentHistory?: number;
  requiredEpidemiologicalHistory?: number;
}

export class ChainBasePropertyConfig {
  chainBasic?: ChainBasic;
}

/** Rules for online consultations. */
export class TreatRule {
  treatOnlineSwitch?: number;
  /** after this many hours without a reply the patient is refunded */
  refundTime?: number;
  /** after this many hours a consultation ends automatically */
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
  /** nurses may carry out what other clinics of the chain have ordered */
  enableCross?: number;
}

export class GetPatientSnEditConfig {
  /** patients' file numbers can't be changed */
  disablePatientSnEdit?: number;
  scope?: string;
  scopeId?: string;
}

export class ClinicBasicSettingOutpatient {
  /** how patients without an appointment get their numbers */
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
    /** for this many days after the visit, the record can be changed; 0 or absent means always */
    medicalRecordUpdateLimitTime?: number;
    /** the same for prescriptions */
    prescriptionUpdateLimitTime?: number;
    /** 0: the record can't be changed after the doctor has finished */
    isOpenEditMedicalRecord?: number;
    /** an `OutpatientLimitType`: how long after finishing it can be changed */
    medicalRecordUpdateLimit?: number;
    /** the same for prescriptions */
    isOpenEditPrescription?: number;
    prescriptionUpdateLimit?: number;
  };
}

/** The clinic's basic settings. */
export class GetClinicBasicSetting {
  /** documents are signed electronically */
  isEnableCA?: number;
  /** the clinic has settlement statements for the insurance */
  isEnableShebaoSettle?: number;
  isEnableReadSocialCard?: number;
  isEnableWuhanHealthyCard?: number;
  scanRegisterEpidemiological?: number;
  @JsonProperty({ type: ClinicBasicSettingOutpatient })
  outpatient?: ClinicBasicSettingOutpatient;
  charge?: {
    /** goods can be sold without a consultation */
    directSaleEnable?: number;
  };
  feeNameDisplay?: { registrationFee?: string };
  // only used by other clients
  template?: unknown;
  mall?: unknown;
  shenzhen?: unknown;
  hospital?: unknown;
  region?: unknown;
  crm?: unknown;

  /** the clinic's name for the registration fee */
  get registrationFeeStr(): string {
    return this.feeNameDisplay?.registrationFee ?? "";
  }
}

/** Settings for dispensing. */
export class PharmacyConfig {
  /** a sheet can only be dispensed as a whole */
  showWholeSheetOperateEnable?: number;
  /** 0: no prices, 1: totals, more: unit prices too */
  showPriceType?: number;
}

/** An area to which the clinic delivers. */
export class DistributionScope {
  province?: string;
  city?: string;
  district?: string;
}

/** How patients get the medicines of an online consultation. */
export class ClinicDispensingConfig {
  @JsonProperty({ type: DistributionScope })
  distributionScope?: DistributionScope;
  toHome?: number;
  isDecoction?: number;
  isTakeMedicationTime?: number;

  get isToHome(): boolean {
    return isOn(this.toHome);
  }

  /** Whether the patient enters when he will collect the medicines. */
  get isOpenTakeMedicationTime(): boolean {
    return isOn(this.isTakeMedicationTime);
  }
}

export class GetClinicDispensingConfigRsp {
  @JsonProperty({ type: ClinicDispensingConfig })
  dispensing?: ClinicDispensingConfig;
}

export class NurseStationConfig {
  /** what nurses may order besides treatments: 1 medicines, 2 goods and materials */
  canOpenGoodsTypes?: number[];
  /** above 0: nurses can create execution sheets themselves */
  enableOpenSheet?: number;
  onlyExecuteAfterPaid?: number;
  /** the types of items for which a sheet is in the nurses' list: a sum of `EnterListSettingsItemTypeEnum` */
  enterListSettings?: number;
  /** the types of items that nurses carry out: a sum of `EnableExecuteItemType` */
  enableExecuteItemType?: number;
  listDisplaySetting?: unknown;
  newListDisplaySetting?: unknown;
}

export class CustomUsage {
  after?: number;
  /** the Latin abbreviation of the usage */
  latin?: string;
  name?: string;
  type?: number;
}

/** Usages that the clinic has defined in addition to the standard ones. */
export class ClinicCustomUsagesConfig {
  @JsonProperty({ type: Array, clazz: CustomUsage })
  customUsages?: CustomUsage[];
  scope?: string;
  scopeId?: string;
}

/** Settings for collecting the trace codes of medicines. */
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
