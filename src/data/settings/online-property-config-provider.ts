import { ApiMixService } from "./api-mix-service";
import { ChainBasePropertyConfig, ClinicCustomUsagesConfig, ClinicTraceCodeConfig } from "./config-records";

/** The settings of clinic and chain that the areas read. */
export class OnlinePropertyConfigProvider {
  static readonly instance = new OnlinePropertyConfigProvider();

  getChainBasicPropertyConfig(): Promise<ChainBasePropertyConfig | undefined> {
    return ApiMixService.getProperty("chain", "", "chainBasic", ChainBasePropertyConfig);
  }

  /** 1: the clinic settles insurance statements */
  getSheBaoSettleConfig(): Promise<number | undefined> {
    return ApiMixService.getPropertyV3("clinic", "", "clinicBasic.isEnableShebaoSettle");
  }

  getClinicCustomUsages(): Promise<ClinicCustomUsagesConfig | undefined> {
    return ApiMixService.getProperty("clinic", "", "outpatient.customUsages", ClinicCustomUsagesConfig);
  }

  getClinicTraceCodeConfig(): Promise<ClinicTraceCodeConfig | undefined> {
    return ApiMixService.getPropertyV3("clinic", "", "traceCodeConfig", ClinicTraceCodeConfig);
  }
}
