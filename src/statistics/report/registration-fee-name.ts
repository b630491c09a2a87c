import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";

/** Loads the clinic's name for registration fees. Undefined if this fails; reports also work without it. */
export const loadRegistrationFeeStr = async (): Promise<string | undefined> =>
  (await OnlinePropertyConfigProvider.instance.getClinicBasicSetting().catchIgnore())?.registrationFeeStr;
