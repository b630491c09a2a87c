type PhoneLibrary = typeof import("libphonenumber-js/max");

let library: PhoneLibrary | undefined;
let loading: Promise<void> | undefined;

/**
 * Fetches the numbering plans of all countries. They weigh 49 KB, so they stay out of the first download; a form with
 * a calling code asks for them, and a number's test asks again when they are still missing.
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

/** Nothing when no plan answers; the caller then goes by the Chinese forms. */
export function isValidByPhonePlan(countryCode: string, mobile: string): boolean | undefined {
  if (library) return library.parsePhoneNumberFromString(`+${countryCode}${mobile}`)?.isValid();
  void loadPhonePlans();
  // better let a wrong foreign number through to the service than refuse a right one
  return chineseCallingCodes.includes(countryCode) ? undefined : /^\d[\d -]{3,14}$/.test(mobile);
}
