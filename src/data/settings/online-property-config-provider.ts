import { clinicMark, keptForChain, keptForClinic } from "@/base-business/clinic-cache";
import { type SessionClinic, session } from "@/base-business/session";
import { clinicScopeMemoryCache } from "@/common-base-module/memory-cache";
import { GetClinicMedicalRecordConfig, type OutpatientConfig } from "@/data/medical-record/field-config";
import { ChargeConfig } from "@/data/settings/charge-config";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { ApiMixService } from "./api-mix-service";
import {
  ChainBasePropertyConfig,
  ChainTreatOnlineRule,
  ClinicCustomUsagesConfig,
  type ClinicDispensingConfig,
  ClinicTraceCodeConfig,
  GetClinicBasicSetting,
  GetClinicDispensingConfigRsp,
  GetNurseExecuteCrossRsp,
  GetPatientSnEditConfig,
  NurseStationConfig,
  PharmacyConfig,
  type RequiredHistories,
  type TreatRule,
} from "./config-records";
import { DataPermission } from "./data-permission";
import { currentOutpatientConfig, savedOutpatientConfig, saveOutpatientConfig } from "./outpatient-config-store";
import { isOn } from "./switches";

const CHARGE_CONFIG = "chargeConfig";

/** The current clinic. Throws if there is none, because requests without a clinic would silently answer nothing. */
function currentClinic(): SessionClinic {
  if (!session.clinic) throw new Error("Nobody is signed in to a clinic: it has no settings");
  return session.clinic;
}

function outpatientSetting(name: string): Promise<any> {
  return ApiMixService.getPropertyV3("clinic", "", `clinicBasic.outpatient.settings.${name}`);
}

function treatOnlineRule(chainId: string): Promise<ChainTreatOnlineRule | undefined> {
  return ApiMixService.getProperty("chain", chainId, "treatOnline.treatRule", ChainTreatOnlineRule);
}

/**
 * Reads the settings of clinic and chain for all areas. Those that pages need often are cached until the clinic changes
 * or the employee signs out. Callers share the cached records, so they must copy them before changing them.
 */
export class OnlinePropertyConfigProvider {
  static readonly instance = new OnlinePropertyConfigProvider();

  // ------------------------------------------------------------ charging and dispensing

  getChargeConfig(cache = true): Promise<ChargeConfig | undefined> {
    return keptForClinic(CHARGE_CONFIG, cache, () =>
      KIVApiNetwork.get<ChargeConfig | undefined>("charge/config/available", { clazz: ChargeConfig }),
    );
  }

  /** The cached answer of `getChargeConfig`; undefined if it hasn't been loaded. */
  getChargeConfigSync(): ChargeConfig | undefined {
    return clinicScopeMemoryCache.get(CHARGE_CONFIG);
  }

  /** Whether a seller must be chosen when charging. */
  async getChargeRequiredSeller(): Promise<boolean> {
    const { chainId = "" } = currentClinic();
    const chain = await ApiMixService.getProperty("chain", chainId, "chainBasic.chargeRequiredSeller");
    return isOn(chain?.chargeRequiredSeller);
  }

  getClinicChargeShebaoAllRefundSetting(): Promise<number | undefined> {
    return ApiMixService.getPropertyV3("clinic", "", "clinicBasic.charge.shebao.allRefund");
  }

  /** Undefined if it can't be loaded. */
  async getPharmacyConfig(): Promise<PharmacyConfig | undefined> {
    const { clinicId = "" } = currentClinic();
    return keptForClinic("pharmacyConfig", true, () =>
      ApiMixService.getPropertyV3("clinic", clinicId, "dispensing", PharmacyConfig),
    ).catchIgnore();
  }

  getClinicTraceCodeConfig(): Promise<ClinicTraceCodeConfig | undefined> {
    return ApiMixService.getPropertyV3("clinic", "", "traceCodeConfig", ClinicTraceCodeConfig);
  }

  // ------------------------------------------------------------ clinic and chain

  getClinicBasicSetting(): Promise<GetClinicBasicSetting | undefined> {
    return ApiMixService.getPropertyV3("clinic", "", "clinicBasic", GetClinicBasicSetting);
  }

  getChainBasicPropertyConfig(): Promise<ChainBasePropertyConfig | undefined> {
    return ApiMixService.getProperty("chain", "", "chainBasic", ChainBasePropertyConfig);
  }

  /** Undefined if it can't be loaded. */
  getClinicDataPermission(): Promise<DataPermission | undefined> {
    return KIVApiNetwork.get<DataPermission | undefined>("clinics/data-permission", {
      clazz: DataPermission,
    }).catchIgnore();
  }

  /** 1: the clinic has settlement statements for the insurance */
  getSheBaoSettleConfig(): Promise<number | undefined> {
    return ApiMixService.getPropertyV3("clinic", "", "clinicBasic.isEnableShebaoSettle");
  }

  /** Whether patients' file numbers can be changed. */
  async getPatientSnCanEditStatus(cache = false): Promise<boolean> {
    const config = await keptForChain("patientSnEdit", cache, () =>
      ApiMixService.getProperty("chain", "", "crm.patient.disablePatientSnEdit", GetPatientSnEditConfig),
    );
    return !config?.disablePatientSnEdit;
  }

  // ------------------------------------------------------------ nurse station

  /** Undefined if it can't be loaded. */
  async getNurseStationConfig(): Promise<NurseStationConfig | undefined> {
    const { clinicId = "" } = currentClinic();
    const key = "clinicNurseSettings";
    return ApiMixService.getPropertyV3("clinic", clinicId, key, NurseStationConfig).catchIgnore();
  }

  /** Whether nurses may carry out what other clinics of the chain have ordered. */
  async getNurseExecuteCross(cache = false): Promise<boolean> {
    const config = await keptForChain("nurseExecute", cache, () =>
      ApiMixService.getPropertyV3("chain", "", "nurseExecute", GetNurseExecuteCrossRsp),
    );
    return isOn(config?.enableCross);
  }

  // ------------------------------------------------------------ online consultation

  getTreatRule(): Promise<TreatRule | undefined> {
    const { chainId = "" } = session.clinic ?? {};
    return keptForClinic("treatRule", true, async () => (await treatOnlineRule(chainId))?.treatRule);
  }

  getChainTreatOnlineRuleConfig(): Promise<ChainTreatOnlineRule | undefined> {
    return treatOnlineRule("");
  }

  async getClinicDispensingConfig(): Promise<ClinicDispensingConfig | undefined> {
    const { clinicId = "" } = currentClinic();
    const key = "treatOnline.dispensing";
    return (await ApiMixService.getProperty("clinic", clinicId, key, GetClinicDispensingConfigRsp))?.dispensing;
  }

  // ------------------------------------------------------------ consultation sheet

  getClinicOutpatientCovid19DetectionSetting(): Promise<number | undefined> {
    return outpatientSetting("covid19Detection");
  }

  getClinicOutpatientCovid19DetectionKeywords(): Promise<string[] | undefined> {
    return outpatientSetting("covid19Keyword");
  }

  getClinicOutpatientInfectiousDiseasesSetting(): Promise<number | undefined> {
    return outpatientSetting("infectiousDiseases");
  }

  getClinicOutpatientCanChangeRevisitedSetting(): Promise<number | undefined> {
    return outpatientSetting("canChangeRevisited");
  }

  getClinicCustomUsages(): Promise<ClinicCustomUsagesConfig | undefined> {
    return ApiMixService.getProperty("clinic", "", "outpatient.customUsages", ClinicCustomUsagesConfig);
  }

  getClinicMedicalRecordConfig(): Promise<GetClinicMedicalRecordConfig | undefined> {
    return ApiMixService.getPropertyV3("clinic", "", "field", GetClinicMedicalRecordConfig);
  }

  /**
   * The settings of the doctor's sheet, as a copy for the caller. If the clinic's rules can't be loaded they are
   * missing, since a doctor can work without them, and the next call tries again.
   */
  async getOutpatientConfig(): Promise<OutpatientConfig> {
    const config = currentOutpatientConfig();
    config.onlineConfig = await keptForClinic("fieldRules", true, () =>
      this.getClinicMedicalRecordConfig(),
    ).catchIgnore();
    return config;
  }

  /**
   * An empty `scope` changes the settings in use. With another one they are only stored, for `getLastOutpatientConfig`.
   */
  updateOutpatientConfig({ scope, config }: { scope: string; config: OutpatientConfig }): Promise<void> {
    return saveOutpatientConfig(scope, config);
  }

  getLastOutpatientConfig(type: string): OutpatientConfig | undefined {
    return savedOutpatientConfig(type);
  }

  /**
   * Loads the histories that doctors of the chain must ask for. Their sheets show these from now on, even if a doctor
   * has switched them off.
   */
  async getChainBasicOutpatientSetting(): Promise<{ outpatient?: RequiredHistories } | undefined> {
    const { chainId = "" } = currentClinic();
    const isSameClinic = clinicMark();
    const chain = await keptForClinic("chainOutpatient", true, () =>
      ApiMixService.getProperty("chain", chainId, "chainBasic.outpatient"),
    );
    // done at each call, because the doctor may have switched them off since
    if (isSameClinic()) this.showRequiredHistories(chain?.outpatient);
    return chain;
  }

  private showRequiredHistories(required: RequiredHistories | null | undefined): void {
    const config = currentOutpatientConfig();
    const fields = {
      ...(required?.requiredPastHistory && { pastHistory: 1 }),
      ...(required?.requiredPresentHistory && { presentHistory: 1 }),
      ...(required?.requiredEpidemiologicalHistory && { epidemiologicalHistory: 1 }),
    };
    const record = config.medicalRecord!;
    if (Object.keys(fields).every((field) => record[field as keyof typeof fields] === 1)) return;
    Object.assign(record, fields);
    this.updateOutpatientConfig({ scope: "", config }).catchIgnore();
  }
}
