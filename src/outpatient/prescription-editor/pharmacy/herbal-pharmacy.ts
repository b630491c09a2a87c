import { loadToOpen } from "@/base-ui/toast/load-to-open";
import type { AirPharmacyVendor, BusinessScopeConfig } from "@/charge/data/air-pharmacy/air-pharmacy-records";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import { ChineseMedicineConfigProvider } from "@/data/medicine/usage-config";
import type { PrescriptionDefaultUsage } from "@/data/medicine/usage-records";
import type {
  ChinesePrescriptionUsage,
  PrescriptionChineseForm,
} from "@/outpatient/data/prescription/prescription-forms";
import { AirPharmacyUtils } from "../../air-pharmacy/air-pharmacy-utils";
import { editorPages as pages } from "../bloc/editor-pages";
import type { AirPharmacyDetail } from "./pharmacy-choice";

// What depends on the pharmacy of a herbal prescription, for all editors.

/** Converts a chosen pharmacy to the fields of a form. */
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

/** Whether a pharmacy prepares it that is neither the clinic's own nor a partner's. */
export const isPreparedOutside = ({ pharmacyType }: Pick<PrescriptionChineseForm, "pharmacyType">): boolean =>
  pharmacyType === PharmacyType.air || pharmacyType === PharmacyType.virtual;

/**
 * Removes what an outside pharmacy gave the medicine: its bags, and the days for which it lasts. Call it before another
 * pharmacy takes over.
 */
export function leaveOutsidePharmacy(form: PrescriptionChineseForm): void {
  if (!isPreparedOutside(form)) return;
  Object.assign(form, { usageDays: undefined, processBagUnitCount: undefined, totalProcessCount: undefined });
}

/** Moves a copied prescription from another pharmacy to the clinic's own. */
export function dispenseInClinic(form: PrescriptionChineseForm): void {
  if (!form.pharmacyType) return;
  const usage = usageAfter({ pharmacyType: PharmacyType.normal }, form);
  leaveOutsidePharmacy(form);
  const fees = { processPrice: undefined, ingredientPrice: undefined };
  // these only apply to the former pharmacy
  const theirs = { vendor: undefined, deliveryInfo: undefined, eqConversionRule: undefined, ...fees };
  Object.assign(form, placeOf({ pharmacyType: PharmacyType.normal }), theirs, usage);
}

/** Whether medicine of this kind is made for many days, such as pills or powder, and so has no daily dose. */
export const lastsForDays = (usage = ""): boolean =>
  ChineseMedicineConfigProvider.getChinesePRWithUsage(usage)?.dailyDosage === "";

/**
 * The usage that fits after the choice, since granules and ready-made medicines are taken in other ways than a
 * decoction. Undefined if the present one still fits.
 */
export function usageAfter(
  chosen: AirPharmacyDetail,
  form: PrescriptionChineseForm,
): PrescriptionDefaultUsage | undefined {
  const made = ChineseMedicineConfigProvider.getChinesePRWithUsage(chosen.usageScopeName ?? "");
  const before = ChineseMedicineSpecType.typeFromName(form.specification);
  const { prescriptFormType: spec = before } = chosen;
  // pills that one pharmacy makes aren't made by the next
  const isUnmade = lastsForDays(form.usage) && (isPreparedOutside(form) || isPreparedOutside(chosen));
  if (made || (spec === before && !isUnmade)) return made;
  return ChineseMedicineConfigProvider.getChinesePRWithSpecification(spec);
}

type Course = Partial<Pick<PrescriptionDefaultUsage, "dailyDosage" | "freq" | "usageLevel">>;

/** Clears what an outside pharmacy doesn't offer, so that the doctor chooses it again. */
export function offeredCourse({ dailyDosage, freq, usageLevel }: Course, accepted: BusinessScopeConfig = {}): Course {
  const offered = (text = "", options: readonly { name?: string }[] = []) =>
    options.length === 0 || options.some(({ name }) => name === text) ? text : "";
  return {
    dailyDosage: offered(dailyDosage, accepted.dosageOptions),
    freq: offered(freq, accepted.freqOptions),
    usageLevel: offered(usageLevel, accepted.usageLevelOptions),
  };
}

/** Loads the terms of the form's outside pharmacy, such as the usages that it accepts. */
export async function _loadVendor(form: PrescriptionChineseForm): Promise<AirPharmacyVendor | undefined> {
  const { vendorId, vendorUsageScopeId, usageScopeId, medicineStateScopeId, specification } = form;
  const { doseCount, pharmacyNo } = form;
  if (!form.isAirPharmacy || !form.prescriptionFormItems?.length) return undefined;
  const offers = await ChargeAgent.getVendors({
    vendorId,
    pharmacyNo,
    usageScopeId,
    medicineStateScopeId,
    doseCount,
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
  const scopes = await loadToOpen(() => ChargeAgent.getUsageScopes(true));
  if (!scopes) return undefined;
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
