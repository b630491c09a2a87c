type PhoneLibrary = typeof import("libphonenumber-js/max");

let library: PhoneLibrary | undefined;
let loading: Promise<void> | undefined;

/**
 * Loads the phone number rules of all countries. Their 49 KB aren't part of the first download: forms with a calling
 * code load them, and checking a number loads them if they are still missing.
 */
export function loadPhonePlans(): Promise<void> {
  loading ??= import("libphonenumber-js/max").then(
    (loaded) => {
      library = loaded;
    },
    () => {
      loading = undefined;
    },
  );
  return loading;
}

const chineseCallingCodes = ["86", "852", "853", "886"];

/** Undefined while the rules aren't loaded; the caller then checks the Chinese forms. */
export function isValidByPhonePlan(countryCode: string, mobile: string): boolean | undefined {
  if (library) return library.parsePhoneNumberFromString(`+${countryCode}${mobile}`)?.isValid();
  void loadPhonePlans();
  // until then accept any foreign number: the service can still refuse a wrong one
  return chineseCallingCodes.includes(countryCode) ? undefined : /^\d[\d -]{3,14}$/.test(mobile);
}
