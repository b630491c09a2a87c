import { dataPermissionsOf } from "@service/areas/people/data-permissions";
import { Charges } from "@service/world/charge/charges";
import { Properties } from "@service/world/clinic/properties";
import { orderedForms } from "@service/world/consultation/consultation-forms";
import { Consultations } from "@service/world/consultation/consultations";
import { exampleClinics, examplePeople } from "@service/world/people/example-people";
import { Registrations } from "@service/world/registration/registrations";
import { ChainReviews } from "@service/world/stock/chain-reviews";
import { Pharmacies, type Pharmacy } from "@service/world/stock/pharmacies";
import { stockRules } from "@service/world/stock/stock";
import { vi } from "vitest";
import { ChargeRoundingType, ChargeSourceFormType, ExecuteInfusionSkinTestStatus } from "@/charge/data/charge-codes";
import { OutpatientDataPermissionHistoryPrescriptionType, PermittedTo } from "@/data/settings/setting-codes";
import {
  GENERATE_ORDER_NO_TIME_TYPE,
  PatientRegAuditStatus,
  RegistrationModeType,
  RegistrationsAppointmentServiceType,
  RegistrationTimeType,
  RegistrationType,
} from "@/registration/data/registration-codes";
import type { Clinic } from "./clinic";

type Setting = (clinic: Clinic) => void;

/** Properties of every clinic, and of its chain. */
const set =
  (properties: Record<string, unknown>): Setting =>
  ({ service: { world } }) => {
    for (const { clinicId, chainId } of Object.values(exampleClinics))
      for (const [key, value] of Object.entries(properties)) {
        const isOfChain = key.startsWith("chainBasic.");
        world.store(Properties).write(isOfChain ? "chain" : "clinic", isOfChain ? chainId : clinicId, key, value);
      }
  };

/** For the clinics with a single pharmacy, which all the days have. */
const pharmacy =
  (config: Partial<Pharmacy["externalPharmacyConfig"]>): Setting =>
  ({ service: { world } }) => {
    const [room] = world.store(Pharmacies).of(exampleClinics.riverside.clinicId);
    Object.assign(room!.externalPharmacyConfig, config);
  };

/** For rules that all days share: the next day has the usual one again. */
const rule = <Rules extends object>(rules: Rules, name: keyof Rules, value: unknown): void =>
  void vi.spyOn(rules, name as never, "get").mockReturnValue(value as never);

/** For what the development service knows no setting of. */
const answer =
  (path: string, data: object | null): Setting =>
  ({ service }) => {
    const { fetch } = service;
    service.fetch = async (request) =>
      new URL(request.url).pathname.endsWith(path) ? Response.json({ data }) : fetch(request);
  };

const { inventory, outpatient } = dataPermissionsOf(exampleClinics.riverside);

/** Settings that a clinic may have and the examples don't. Each day has some of them. */
export const settings: Record<string, Setting> = {
  "cashiers may not bargain": set({ "chargeConfig.singleBargainSwitch": 0 }),
  "doctors don't set the fee": set({ "chargeConfig.doctorRegisteredBargainSwitch": 0 }),
  "bills are rounded to whole yuan": set({ "chargeConfig.roundingType": ChargeRoundingType.roundToYuan }),
  "only whole bills are refunded": set({ "chargeConfig.openWholeSheetOperateEnable": 1 }),
  "only whole sheets are handed out": set({ "dispensing.showWholeSheetOperateEnable": 1 }),
  "treatments begin after the payment": set({ "clinicNurseSettings.onlyExecuteAfterPaid": 1 }),
  "nothing is prescribed after the visit": set({ "clinicBasic.outpatient.settings.isOpenEditPrescription": 0 }),
  "infusions need a skin test": ({ service: { world } }) => {
    const billed = world
      .store(Charges)
      .list(exampleClinics.riverside.clinicId, {})
      .flatMap(({ forms }) => forms)
      .filter(({ sourceFormType }) => sourceFormType === ChargeSourceFormType.infusionPrescription)
      .flatMap(({ chargeFormItems }) => chargeFormItems);
    const ordered = world
      .store(Consultations)
      .registered.flatMap(({ sheet: { prescriptionInfusionForms } }) => orderedForms({ prescriptionInfusionForms }))
      .flatMap(({ lines }) => lines);
    for (const line of [...billed, ...ordered]) line.ast = ExecuteInfusionSkinTestStatus.needSkin;
  },
  "prescriptions are checked before they go out": pharmacy({ forceOpenAuditAndCompound: 1 }),
  "cashiers don't hand out": pharmacy({ chargeDisableAutoDispense: 1 }),
  "every sale needs a seller": set({ "chainBasic.chargeRequiredSeller": 1 }),
  "registrations go by time": set({ "chainBasic.isEnableRegUpgrade": 1 }),
  "numbers are given at the sign-in": set({
    "chainBasic.isEnableRegUpgrade": 1,
    "registrationConfig.generateOrderNoTime": GENERATE_ORDER_NO_TIME_TYPE.SIGN_IN,
  }),
  "doctors are booked at any free time": set({
    "chainBasic.isEnableRegUpgrade": 1,
    "registrationConfig.modeType": RegistrationModeType.flexibleMode,
  }),
  "appointments have exact times": set({
    "registrationConfig.fixedOrderDisplayServiceType": RegistrationTimeType.ACCURATE,
    "appointmentConfig.serviceType": RegistrationsAppointmentServiceType.accurate,
  }),
  "the head office reviews all stock orders": ({ service }) => {
    const reviews = service.world.store(ChainReviews);
    for (const kind of Object.keys(reviews) as (keyof ChainReviews)[]) reviews[kind] = 1;
  },
  "nothing is ordered that isn't in stock": () => rule(stockRules, "disableNoStockGoods", 1),
  "nobody sees earlier prescriptions": () =>
    rule(outpatient, "historyPrescription", OutpatientDataPermissionHistoryPrescriptionType.notAllowed),
  "the stock keeper sets the prices, and managers all else of a goods": () => {
    const { id, name } = examplePeople.stockKeeper;
    rule(inventory.goodsAdjustPriceConfig, "goodsAdjustPrice", PermittedTo.mustReserveEmployee);
    rule(inventory.goodsAdjustPriceConfig, "employees", [{ id, name }]);
    rule(inventory.goodsArchivesConfig, "goodsArchives", PermittedTo.isManager);
  },
  "store rooms are only looked at": ({ service: { world } }) => {
    for (const { clinicId } of Object.values(exampleClinics))
      for (const room of world.store(Pharmacies).of(clinicId))
        Object.assign(room, { enableCheckInOnlyView: 1, enableLossOutInOnlyView: 1 });
  },
  "strong antibiotics are for senior doctors": set({
    antimicrobialDrugManagement: {
      enable: 1,
      rules: [
        { restrictedLevel: 0, availableBusiness: [0], availableTitles: ["232|副主任医师", "233|主治医师", "234|医师"] },
        { restrictedLevel: 1, availableBusiness: [0], availableTitles: ["232|副主任医师"] },
      ],
    },
  }),
  "nobody knows when therapists are free": (clinic) => {
    set({ "chainBasic.isEnableRegUpgrade": 1 })(clinic);
    answer("/shift-cells", null)(clinic);
  },
  "a patient asks for a therapy": ({ service: { world } }) => {
    const therapies = world
      .store(Registrations)
      .list(exampleClinics.riverside, { type: RegistrationType.therapyAppointment });
    therapies.find(({ order }) => order.patient.name === "吴桂芳")!.request = PatientRegAuditStatus.pending;
  },
  "somebody prepares herbs for the clinic": answer("/goods/virtual-pharmacy/config", { isVirtualPharmacyOpen: 1 }),
};
