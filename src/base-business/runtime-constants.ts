import { sharedPreferences } from "./preferences";

/** The words that screen texts use for the product and the place where it is used. These are the ones for clinics. */
export class ClinicRuntimeConstants {
  PRODUCT_NAME_THUMB = "诊所";
  PRODUCT_NAME = "Brisko";
  PRODUCT_NAME_FUll = "Velmor";
  PRODUCT_NAME_ONLINE = "Quorin";

  /** Changes the texts in place, so that everybody who holds this object sees the new ones. */
  setConstants(newConstants: ClinicRuntimeConstants): void {
    Object.assign(this, newConstants);
  }
}

export class HospitalRuntimeConstants extends ClinicRuntimeConstants {
  override PRODUCT_NAME_THUMB = "医院";
  override PRODUCT_NAME = "Halvane";
  override PRODUCT_NAME_FUll = "KIVHalvane";
  override PRODUCT_NAME_ONLINE = "Wenlo";
}

export enum RuntimeConstantsType {
  clinic = 0,
  hospital = 1,
}

export const runtimeConstants = new ClinicRuntimeConstants();

export const RUNTIME_PREF_INDEX = "runtime_constants_type";

export class RuntimeConstantsManager {
  static currentConstantsType: RuntimeConstantsType | undefined;

  /** restores the wording of the last run */
  static init(): void {
    const stored = sharedPreferences.getInt(RUNTIME_PREF_INDEX);
    if (stored !== undefined) RuntimeConstantsManager.setConstants(stored);
  }

  static setConstants(type: RuntimeConstantsType): void {
    if (type === RuntimeConstantsManager.currentConstantsType) return;
    sharedPreferences.setInt(RUNTIME_PREF_INDEX, type);
    if (type === RuntimeConstantsType.hospital) runtimeConstants.setConstants(new HospitalRuntimeConstants());
    else if (type === RuntimeConstantsType.clinic) runtimeConstants.setConstants(new ClinicRuntimeConstants());
    RuntimeConstantsManager.currentConstantsType = type;
  }
}
