import type { AirPharmacyVendor, BusinessScopeConfig } from "@/charge/data/air-pharmacy/air-pharmacy-records";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { type ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import { ChineseMedicineConfigProvider } from "@/data/medicine/usage-config";
import type { PrescriptionDefaultUsage } from "@/data/medicine/usage-records";
import type {
  ChinesePrescriptionUsage,
  PrescriptionChineseForm,
} from "@/outpatient/data/prescription/prescription-forms";
import { AirPharmacyUtils } from "../../air-pharmacy/air-pharmacy-utils";
import { editorPages as pages } from "../bloc/editor-pages";
import type { AirPharmacyDetail } from "./pharmacy-choice";

// What follows from where a herbal prescription is dispensed, for all editors.

/** Where a choice has the prescription dispensed, in the words of a form. */
export function placeOf(chosen: AirPharmacyDetail) {
  const { vendor, multiplePharmacyInfo: pharmacy } = chosen;
  const { medicineStateScopeId: state } = chosen;
  const states = vendor?.vendorAvailableMedicalStates;
  return {
    pharmacyType: chosen.pharmacyType ?? PharmacyType.normal,
    pharmacyNo: chosen.pharmacyNo ?? pharmacy?.no,
    pharmacyName: pharmacy?.name ?? vendor?.vendorName,
    vendorId: vendor?.vendorId,
    vendorName: vendor?.vendorName,
    vendorUsageScopeId: vendor?.vendorUsageScopeId,
    usageScopeId: chosen.usageScopeId,
    medicineStateScopeId: !states || states.some((one) => one === state) ? state : states[0],
  };
}

/** It is prepared by somebody who isn't of the clinic, nor its partner. */
export const isPreparedOutside = ({ pharmacyType }: PrescriptionChineseForm): boolean =>
  pharmacyType === PharmacyType.air || pharmacyType === PharmacyType.virtual;

/** For a copied prescription that was made for another pharmacy than the clinic's own. */
export function dispenseInClinic(form: PrescriptionChineseForm): void {
  if (!form.pharmacyType) return;
  const fees = { processPrice: undefined, ingredientPrice: undefined };
  // such pharmacies are told what to hand out, whatever the form says of its granules
  const theirs = { vendor: undefined, deliveryInfo: undefined, eqConversionRule: undefined, ...fees };
  Object.assign(form, placeOf({ pharmacyType: PharmacyType.normal }), theirs);
}

/** Granules are taken in other ways than a decoction, and so is what a pharmacy makes of the herbs. */
export function usageAfter(
  { prescriptFormType: spec, usageScopeName = "" }: AirPharmacyDetail,
  before: ChineseMedicineSpecType,
): PrescriptionDefaultUsage | undefined {
  const made = ChineseMedicineConfigProvider.getChinesePRWithUsage(usageScopeName);
  if (made || spec === undefined || spec === before) return made;
  return ChineseMedicineConfigProvider.getChinesePRWithSpecification(spec);
}

type Course = Partial<Pick<PrescriptionDefaultUsage, "dailyDosage" | "freq" | "usageLevel">>;

/** What an outside pharmacy doesn't offer of a course is left to the doctor. */
export function offeredCourse({ dailyDosage, freq, usageLevel }: Course, accepted: BusinessScopeConfig = {}): Course {
  const offered = (text = "", options: readonly { name?: string }[] = []) =>
    options.length === 0 || options.some(({ name }) => name === text) ? text : "";
  return {
    dailyDosage: offered(dailyDosage, accepted.dosageOptions),
    freq: offered(freq, accepted.freqOptions),
    usageLevel: offered(usageLevel, accepted.usageLevelOptions),
  };
}

/** The terms of the form's outside pharmacy: what it leaves of the herbs, and which usages it accepts. */
export async function _loadVendor(form: PrescriptionChineseForm): Promise<AirPharmacyVendor | undefined> {
  const { vendorId, vendorUsageScopeId, usageScopeId, medicineStateScopeId, specification } = form;
  const { doseCount, pharmacyNo } = form;
  if (!form.isAirPharmacy || !form.prescriptionFormItems?.length) return undefined;
  const offers = await ChargeAgent.getVendors({
    ...{ vendorId, pharmacyNo, usageScopeId, medicineStateScopeId, doseCount },
    airPharmacyFormItems: form.prescriptionFormItems,
    goodsTypeId: AirPharmacyUtils.specificationToType(specification),
  });
  return (
    offers.find((one) => one.vendorId === vendorId && one.vendorUsageScopeId === vendorUsageScopeId) ??
    offers.find((one) => one.vendorId === vendorId)
  );
}

/** Asks in which state the outside pharmacy hands the medicine over, and in how many bags. */
export async function chooseMedicineState(usage: ChinesePrescriptionUsage, offered?: readonly string[]) {
  const scopes = await ChargeAgent.getUsageScopes(true);
  const known = scopes.find(({ id }) => id === usage.usageScopeId)?.children ?? [];
  const states = offered ? known.filter(({ id = "" }) => offered.includes(id)) : known;
  const medicalStateList = states.map(({ id = "", name = "", moxDisplayName }) => ({
    medicalStatId: id,
    medicalStatName: moxDisplayName ?? name,
  }));
  const chosen = await pages.bags({ chinesePrescriptionUsage: JsonMapper.copy(usage), medicalStateList });
  if (!chosen) return undefined;
  const { selectIndex = -1, ...bags } = chosen;
  return { ...bags, medicineStateScopeId: medicalStateList[selectIndex]?.medicalStatId ?? usage.medicineStateScopeId };
}
