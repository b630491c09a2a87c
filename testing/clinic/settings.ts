/*
 * Makes functions that change a simulated clinic before or during a story. Most write properties
 * or configuration into the clinic's own world; one replaces a getter on the shared stock rules
 * instead, and one wraps the fetch of the service. The keys of `settings` double as text: rollDay
 * picks entries at random and records the key as what was done, and tests use the same words as
 * lines of a story, so a renamed key has to be changed there too.
 */
import { Properties } from "@service/world/clinic/properties";
import { exampleClinics } from "@service/world/people/example-people";
import { ChainReviews } from "@service/world/stock/chain-reviews";
import { Pharmacies, type Pharmacy } from "@service/world/stock/pharmacies";
import { stockRules } from "@service/world/stock/stock";
import { vi } from "vitest";
import { ChargeRoundingType } from "@/charge/data/charge-codes";
import { GENERATE_ORDER_NO_TIME_TYPE, RegistrationModeType } from "@/registration/data/registration-codes";
import type { Clinic } from "./clinic";

/**
 * Has to do its work at once: callers don't await it, so the next step of a story may begin before
 * anything asynchronous has finished.
 */
export type Setting = (clinic: Clinic) => void;

/** Properties of every clinic, and of its chain. */
export const set =
  (properties: Record<string, unknown>): Setting =>
  ({ service: { world } }) => {
    for (const { clinicId, chainId } of Object.values(exampleClinics))
      for (const [key, value] of Object.entries(properties)) {
        // The prefix decides the owner: `chainBasic.chargeRequiredSeller` is written under the
        // chain's id, `chargeConfig.roundingType` under the clinic's. The key keeps its prefix in
        // both cases. Clinics that share a chain write the same chain value once more.
        const isOfChain = key.startsWith("chainBasic.");
        world.store(Properties).write(isOfChain ? "chain" : "clinic", isOfChain ? chainId : clinicId, key, value);
      }
  };

/** For the clinics with a single pharmacy. */
const pharmacy =
  (config: Partial<Pharmacy["externalPharmacyConfig"]>): Setting =>
  ({ service: { world } }) =>
    Object.assign(world.store(Pharmacies).of(exampleClinics.riverside.clinicId)[0]!.externalPharmacyConfig, config);

/** How clinics differ. Each day has some of these settings, which the examples don't have. */
export const settings: Record<string, Setting> = {
  "cashiers may not bargain": set({ "chargeConfig.singleBargainSwitch": 0 }),
  "doctors don't set the fee": set({ "chargeConfig.doctorRegisteredBargainSwitch": 0 }),
  "bills are rounded to whole yuan": set({ "chargeConfig.roundingType": ChargeRoundingType.roundToYuan }),
  "only whole bills are refunded": set({ "chargeConfig.openWholeSheetOperateEnable": 1 }),
  "only whole sheets are handed out": set({ "dispensing.showWholeSheetOperateEnable": 1 }),
  "treatments begin after the payment": set({ "clinicNurseSettings.onlyExecuteAfterPaid": 1 }),
  "nothing is prescribed after the visit": set({ "clinicBasic.outpatient.settings.isOpenEditPrescription": 0 }),
  "prescriptions are checked before they go out": pharmacy({ forceOpenAuditAndCompound: 1 }),
  "cashiers don't hand out": pharmacy({ chargeDisableAutoDispense: 1 }),
  "every sale needs a seller": set({ "chainBasic.chargeRequiredSeller": 1 }),
  "numbers are given at the sign-in": set({
    "chainBasic.isEnableRegUpgrade": 1,
    "registrationConfig.generateOrderNoTime": GENERATE_ORDER_NO_TIME_TYPE.SIGN_IN,
  }),
  "doctors are booked at any free time": set({
    "chainBasic.isEnableRegUpgrade": 1,
    "registrationConfig.modeType": RegistrationModeType.flexibleMode,
  }),
  "the head office reviews all stock orders": ({ service }) => {
    // Sets whatever kinds the store already lists; the loop adds no new ones.
    const reviews = service.world.store(ChainReviews);
    for (const kind in reviews) reviews[kind as keyof ChainReviews] = 1;
  },
  // all days share this rule: the next day has the usual one again
  "nothing is ordered that isn't in stock": () =>
    void vi.spyOn(stockRules, "disableNoStockGoods", "get").mockReturnValue(1),
  "somebody prepares herbs for the clinic": ({ service }) => {
    // Keeps the fetch that was there, so that other requests still reach it. The address is
    // compared by its end, so a request with a query after `config` is passed on as well.
    const { fetch } = service;
    service.fetch = async (request) =>
      request.url.endsWith("/goods/virtual-pharmacy/config")
        ? Response.json({ data: { isVirtualPharmacyOpen: 1 } })
        : fetch(request);
  },
};
