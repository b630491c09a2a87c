import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";

/** What the clinic calls its registration fees. A report does without it when the setting fails to come. */
export const loadRegistrationFeeStr = async (): Promise<string | undefined> =>
  (await OnlinePropertyConfigProvider.instance.getClinicBasicSetting().catchIgnore())?.registrationFeeStr;
