/*
 * Holds the settings that make the example clinics differ from each other. Each entry is a partial
 * tree under a key of scope and owner id, and the settings store lays it over the defaults of that
 * scope when the owner's settings are first read or written. Branches are merged name by name, so
 * an entry lists only what changes, but a list such as canOpenGoodsTypes replaces the default list
 * as a whole. An owner without an entry gets the plain defaults.
 */
import { ChargeRoundingType, RefundRestrictionStatus } from "../../../src/charge/data/charge-codes";
import { EnableExecuteItemType } from "../../../src/data/settings/setting-codes";
import { OutpatientLimitType } from "../../../src/outpatient/data/outpatient-codes";
import {
  GENERATE_ORDER_NO_TIME_TYPE,
  RegistrationModeType,
  RegistrationsAppointmentServiceType,
  RegistrationTimeType,
} from "../../../src/registration/data/registration-codes";
import type { Json } from "../../http";
import { exampleClinics, examplePeople } from "../people/example-people";

/**
 * The keys are built from these clinics' ids when the module loads. Chain settings need the
 * chainId and clinic settings the clinicId; with the wrong one, the entry is never found and the
 * owner silently keeps the defaults. Two entries that came to the same key would not be merged:
 * the later one would replace the earlier.
 */
const { headOffice, lakeside, single, dental, hospital, drugstore } = exampleClinics;

/**
 * Three employees share this object. That doesn't tie their settings together, because merging
 * builds new branches for each owner, so a later write for one leaves the others as they are. The
 * settings belong to an employee in one clinic: the owner id in these keys is the clinic's id and
 * the employee's id, joined by a slash.
 */
const handsOutWhenPaid = { clinicEmployeeChargeSettings: { paid: { sameTimeDispensing: 1 } } };

/**
 * Settings of the examples that differ from the defaults, by scope and id. The riverside clinic uses the defaults; the
 * others show pages with opposite settings.
 */
export const exampleProperties: Record<string, Json | undefined> = {
  [`chain/${headOffice.chainId}`]: { nurseExecute: { enableCross: 1 } },

  [`clinic/${lakeside.clinicId}`]: {
    clinicBasic: {
      isEnableCA: 1,
      isEnableShebaoSettle: 1,
      outpatient: {
        settings: {
          medicalRecordUpdateLimitTime: 30,
          medicalRecordUpdateLimit: OutpatientLimitType.withTheLastSevenDays,
          prescriptionUpdateLimit: OutpatientLimitType.withTheDay,
        },
      },
      charge: { directSaleEnable: 0 },
    },
    chargeConfig: {
      singleBargainSwitch: 0,
      doctorBargainSwitch: 0,
      doctorSingleBargainSwitch: 0,
      doctorRegisteredBargainSwitch: 0,
      openWholeSheetOperateEnable: 1,
      roundingType: ChargeRoundingType.roundToJiao,
      refundCheckSwitch: 1,
      refundRestriction: RefundRestrictionStatus.deployment,
    },
    dispensing: { showWholeSheetOperateEnable: 1, showPriceType: 1 },
    clinicNurseSettings: {
      canOpenGoodsTypes: [2],
      enterListSettings: EnableExecuteItemType.NURSE + EnableExecuteItemType.PI_SHI,
      onlyExecuteAfterPaid: 1,
    },
    traceCodeConfig: { collectionSwitch: 1, dispenseCollCheckStrictMode: 1, goodsIn: 1 },
    appointmentConfig: {
      serviceType: RegistrationsAppointmentServiceType.accurate,
      enableLeaveForMember: 0,
      enableLeaveForPC: 0,
    },
  },
  [`cli_emp/${lakeside.clinicId}/${examplePeople.manager.id}`]: handsOutWhenPaid,

  [`chain/${single.chainId}`]: {
    chainBasic: {
      isEnableRegUpgrade: 1,
      chargeRequiredSeller: 1,
      outpatient: { requiredPastHistory: 1, requiredEpidemiologicalHistory: 1 },
    },
    treatOnline: { treatRule: { treatOnlineSwitch: 0 } },
    crm: { patient: { disablePatientSnEdit: 1, enableMemberPassword: 1 } },
  },
  [`clinic/${single.clinicId}`]: {
    clinicBasic: { outpatient: { settings: { quickDiagnosis: 0 } }, feeNameDisplay: { registrationFee: "诊查费" } },
    clinicNurseSettings: { enableOpenSheet: 0 },
    treatOnline: { dispensing: { toHome: 0, isTakeMedicationTime: 1 } },
    registrationConfig: { fixedOrderDisplayServiceType: RegistrationTimeType.ACCURATE },
  },

  [`clinic/${dental.clinicId}`]: {
    clinicBasic: { outpatient: { settings: { infusion: 0, nebulizer: 0, chinesePrescriptionSupportMix: 0 } } },
    registrationConfig: { modeType: RegistrationModeType.flexibleMode },
  },

  [`chain/${hospital.chainId}`]: { chainBasic: { isEnableRegUpgrade: 1 } },
  [`clinic/${hospital.clinicId}`]: {
    registrationConfig: {
      generateOrderNoTime: GENERATE_ORDER_NO_TIME_TYPE.SIGN_IN,
      isEnableNoneScheduleRegistration: 0,
      isOpenContinueDiagnoseWithoutReg: 0,
    },
    appointmentConfig: { enableLeaveForMember: 0, enableLeaveForPC: 0 },
  },

  // a drugstore hands out goods as soon as they are paid
  [`cli_emp/${drugstore.clinicId}/${examplePeople.shopkeeper.id}`]: handsOutWhenPaid,
  [`cli_emp/${drugstore.clinicId}/${examplePeople.shopAssistant.id}`]: handsOutWhenPaid,
};
