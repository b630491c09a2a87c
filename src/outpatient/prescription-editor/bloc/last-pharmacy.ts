import { clinicSharedPreferences } from "@/base-business/preferences";
import { PharmacyType } from "@/data/goods/goods-types";
import { isOn } from "@/data/settings/switches";
import type { PrescriptionChineseForm } from "@/outpatient/data/prescription/prescription-forms";
import { SharedReferenceConstants } from "../../data/outpatient-constants";
import { isPreparedOutside } from "../pharmacy/herbal-pharmacy";
import type { State } from "./editor-state";

/** The fields that say where a prescription is dispensed, and whether that is as pieces or granules. */
const placeFields = [
  "specification",
  "pharmacyType",
  "pharmacyNo",
  "pharmacyName",
  "vendorId",
  "vendorName",
  "vendorUsageScopeId",
  "usageScopeId",
  "medicineStateScopeId",
] as const;

/** Fields that depend on what an outside pharmacy makes of the herbs. */
const madeFields = ["usage", "dailyDosage", "freq", "usageLevel"] as const;

type Place = Pick<PrescriptionChineseForm, (typeof placeFields)[number] | (typeof madeFields)[number]>;

// Remembers the last pharmacy for each kind of prescription, since doctors mostly use the same one.

export function rememberPharmacy(state: State): void {
  const form: Place = state.formDetail ?? {};
  const fields = isPreparedOutside(form) ? [...placeFields, ...madeFields] : placeFields;
  const place: Place = Object.fromEntries(fields.map((field) => [field, form[field]]));
  clinicSharedPreferences.setObject(clinicSharedPreferencesKey(state), place);
}

/** Gives a new prescription the pharmacy of the last one, where the clinic still works with it. */
export function takeLastPharmacy(state: State): void {
  const { formDetail } = state;
  const last = clinicSharedPreferences.getObject<Place>(clinicSharedPreferencesKey(state));
  if (!formDetail || !last || !isOffered(state, last)) return;
  // the clinic has both kinds, so that of the sheet's other herbs is kept
  const { specification = last.specification } = formDetail;
  Object.assign(formDetail, last, !isPreparedOutside(last) && { specification });
}

function clinicSharedPreferencesKey(state: State): string {
  if (state.isWesternPrescription) return SharedReferenceConstants.LAST_SELECT_PHARMACY_INFO_WESTERN;
  return state.isInfusionPrescription
    ? SharedReferenceConstants.LAST_SELECT_PHARMACY_INFO_INFUSION
    : SharedReferenceConstants.LAST_SELECT_VENDOR_INFO;
}

function isOffered(state: State, { pharmacyType, pharmacyNo }: Place): boolean {
  const { pharmacyInfoConfig, airPharmacyConfig, virtualPharmacyConfig } = state;
  if (pharmacyType === PharmacyType.air) return !!airPharmacyConfig?.canUseAirPharmacy;
  if (pharmacyType === PharmacyType.virtual) return isOn(virtualPharmacyConfig?.isVirtualPharmacyOpen);
  const { filterCoClinicNormalPharmacyList = [], filterNormalPharmacyList = [] } = pharmacyInfoConfig ?? {};
  const pharmacies = state.isOpenCoClinic
    ? [...filterNormalPharmacyList, ...filterCoClinicNormalPharmacyList]
    : filterNormalPharmacyList;
  return pharmacies.some(({ no, type }) => no === pharmacyNo && type === pharmacyType);
}
