import { clinicMark } from "@/base-business/clinic-cache";
import { environment } from "@/base-business/environment";
import type { InventoryClinicConfig } from "@/data/goods/inventory-clinic-config";
import type { ApprovalSettingItem } from "@/data/goods/inventory-pharmacy-agent";
import type {
  ChainBasePropertyConfig,
  ClinicCustomUsagesConfig,
  ClinicTraceCodeConfig,
} from "@/data/settings/config-records";
import type { DentistryConfig } from "@/data/settings/dentistry-config";
import type { EcAuthBindListRsp } from "@/data/settings/ec-auth-bind";
import type { ClinicShebaoConfig } from "@/data/shebao/clinic-shebao-config";
import language, { LangTypeEnum } from "@/language/config";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import type { ClinicDictionaryInfo } from "./business-scope";
import type { Clinic } from "./clinic";
import { ClinicAgent } from "./clinic-agent";
import type { ClinicConfig } from "./staff-records";

type SettingsClients = typeof import("./settings-clients");

/** The employee's latest order in the supplies mall, as the mall sends it. */
export type MallOrderDetailRsp = Record<string, any>;

class LoadedConfigurations {
  clinicConfig?: ClinicConfig | undefined;
  inventoryClinicConfig?: InventoryClinicConfig | undefined;
  clinicDictionaryInfo?: ClinicDictionaryInfo | undefined;
  dentistryConfig?: DentistryConfig | undefined;
  clinicChainConfig?: ChainBasePropertyConfig | undefined;
  ecAuthBindList?: EcAuthBindListRsp | undefined;
  mallOrderDetailRsp?: MallOrderDetailRsp | undefined;
  approvalSettingList?: ApprovalSettingItem[] | undefined;
  shebaoConfig?: ClinicShebaoConfig | undefined;
  customUsagesConfig?: ClinicCustomUsagesConfig | undefined;
  clinicTraceCodeConfig?: ClinicTraceCodeConfig | undefined;
}

/**
 * The current clinic's settings, kept for screens that can't wait for a request. Each is undefined until it has loaded,
 * and after a failed load. The REST clients are imported late, because they use the user center.
 */
export abstract class ClinicConfigurations extends LoadedConfigurations {
  private readonly underWay = new Map<keyof LoadedConfigurations, Promise<any>>();

  abstract get clinic(): Clinic | undefined;

  /** Whether the clinic uses the new version of registration and appointments. */
  get isAllowedRegUpgrade(): boolean {
    return !!this.clinic?.isDentistryClinic || !!this.clinicChainConfig?.chainBasic?.isEnableRegUpgrade;
  }

  /**
   * Like `isAllowedRegUpgrade`, but loads the chain's settings first if they are missing. For pages that can open
   * before that, such as by a link.
   */
  async askRegUpgrade(): Promise<boolean> {
    if (!this.isAllowedRegUpgrade) await this.getClinicChainBasicConfig();
    return this.isAllowedRegUpgrade;
  }

  /** Whether granules dosed in grams are converted to the weight of the raw herb. */
  get enableEqCoefficient(): boolean {
    return !!this.clinicChainConfig?.chainBasic?.enableEqCoefficient;
  }

  async getClinicConfig(cache = true): Promise<ClinicConfig | undefined> {
    // the global host has no clinics
    if (environment.isGlobalEnv) return undefined;
    return this.load("clinicConfig", cache, () => ClinicAgent.getClinicConfig());
  }

  getInventoryChainConfig(cache = true): Promise<InventoryClinicConfig | undefined> {
    return this.load("inventoryClinicConfig", cache, () => ClinicAgent.getInventoryChainConfig());
  }

  getClinicDictionaryInfo(cache = true): Promise<ClinicDictionaryInfo | undefined> {
    return this.load("clinicDictionaryInfo", cache, () => ClinicAgent.queryClinicDictionaryInfo());
  }

  getDentistryConfig(cache = true): Promise<DentistryConfig | undefined> {
    return this.load("dentistryConfig", cache, ({ AppointmentSettingsAgent }) =>
      AppointmentSettingsAgent.queryDentistryRegistrationConfig(),
    );
  }

  /** Also switches the interface to the language that belongs to the chain's currency. */
  getClinicChainBasicConfig(cache = true): Promise<ChainBasePropertyConfig | undefined> {
    return this.load("clinicChainConfig", cache, async ({ OnlinePropertyConfigProvider }) => {
      const isSameClinic = clinicMark();
      const chain = await OnlinePropertyConfigProvider.instance.getChainBasicPropertyConfig();
      if (isSameClinic()) language.changeLangType(LangTypeEnum[chain?.chainBasic?.currencyType ?? 0]);
      return chain;
    });
  }

  getEcAuthBindList(cache = true): Promise<EcAuthBindListRsp | undefined> {
    return this.load("ecAuthBindList", cache, async () => {
      const { OrderCloudAgent } = await import("@/statistics/data/order-cloud-agent");
      return OrderCloudAgent.getEcAuthBindList(1);
    });
  }

  /**
   * Unlike the others it rejects on failure and keeps the earlier value, because a failure of the mall says nothing
   * about the clinic.
   */
  async getLastOrderDetail(cache = true): Promise<MallOrderDetailRsp | undefined> {
    if ((cache && this.mallOrderDetailRsp) || !environment.mallHostname) return this.mallOrderDetailRsp;
    const isSameClinic = clinicMark();
    const url = `https://${environment.mallHostname}/api/mall/orders/getLastOrderDetail`;
    const order = await KIVApiNetwork.get<MallOrderDetailRsp | undefined>(url);
    if (isSameClinic()) this.mallOrderDetailRsp = order;
    return order;
  }

  getApprovalSettingList(cache = true): Promise<ApprovalSettingItem[] | undefined> {
    return this.load("approvalSettingList", cache, ({ InventoryPharmacyAgent }) =>
      InventoryPharmacyAgent.getApprovalSettingList(),
    );
  }

  getSheBaoClinicConfig(cache = true): Promise<ClinicShebaoConfig | undefined> {
    return this.load("shebaoConfig", cache, async ({ ShebaoAgent, OnlinePropertyConfigProvider }) => {
      const shebao = await ShebaoAgent.getClinicShebaoConfig(false);
      if (shebao?.isChengdu) {
        const isSettling = OnlinePropertyConfigProvider.instance.getSheBaoSettleConfig();
        shebao._isEnableShebaoSettle = await isSettling.catchIgnore();
      }
      return shebao;
    });
  }

  getClinicCustomUsagesConfig(cache = true): Promise<ClinicCustomUsagesConfig | undefined> {
    const isLoaded = !!this.customUsagesConfig?.customUsages;
    return this.load("customUsagesConfig", cache && isLoaded, ({ OnlinePropertyConfigProvider }) =>
      OnlinePropertyConfigProvider.instance.getClinicCustomUsages(),
    );
  }

  getClinicTraceCodeConfig(cache = true): Promise<ClinicTraceCodeConfig | undefined> {
    return this.load("clinicTraceCodeConfig", cache, ({ OnlinePropertyConfigProvider }) =>
      OnlinePropertyConfigProvider.instance.getClinicTraceCodeConfig(),
    );
  }

  /** Starts loading all settings, without waiting for them. */
  _initModuleConfig(): void {
    const loads = [
      this.getClinicConfig(),
      this.getInventoryChainConfig(),
      this.getDentistryConfig(false),
      this.getClinicChainBasicConfig(false),
      this.getClinicDictionaryInfo(false),
      this.getEcAuthBindList(false),
      this.getLastOrderDetail(false),
      this.clinic?.isDrumelo && this.getApprovalSettingList(false),
      this.getSheBaoClinicConfig(false),
      this.getClinicCustomUsagesConfig(),
      this.getClinicTraceCodeConfig(false),
    ];
    for (const load of loads) if (load) load.catchIgnore();
  }

  protected dropConfigurations(): void {
    Object.assign(this, new LoadedConfigurations());
    this.underWay.clear();
  }

  /** Loads a setting. With `cache`, answers the loaded value or joins a load that is under way. */
  private async load<K extends keyof LoadedConfigurations>(
    name: K,
    cache: boolean,
    request: (clients: SettingsClients) => Promise<LoadedConfigurations[K]>,
  ): Promise<LoadedConfigurations[K]> {
    const kept = cache ? ((this as LoadedConfigurations)[name] ?? this.underWay.get(name)) : undefined;
    if (kept) return kept;
    const answer = this.read(name, request);
    this.underWay.set(name, answer);
    await answer;
    if (this.underWay.get(name) === answer) this.underWay.delete(name);
    return answer;
  }

  /** A failed load leaves the setting undefined. An answer for an earlier clinic is only passed to the caller. */
  private async read<K extends keyof LoadedConfigurations>(
    name: K,
    request: (clients: SettingsClients) => Promise<LoadedConfigurations[K]>,
  ): Promise<LoadedConfigurations[K]> {
    const isSameClinic = clinicMark();
    const answer = await import("./settings-clients").then(request).catchIgnore();
    if (isSameClinic()) (this as LoadedConfigurations)[name] = answer;
    return answer;
  }
}
