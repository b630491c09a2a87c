/*
 * Holds the settings tree with which each property scope starts. The Record type demands an entry
 * for every PropertyScope, so a new scope does not compile until it has a tree here. The trees are
 * built once, when the module loads, and everyone who imports them gets the same object: writing
 * into it would change the defaults for all of them. Switches are mostly the numbers 0 and 1, not
 * booleans, and the rules for the medical record kinds come from fieldRules.
 */
import type { Json } from "../http";
import type { PropertyScope } from "./properties";
import { regions } from "./regions";

/**
 * Builds the rules for one kind of medical record, with a fresh object for each call. The
 * arguments only mark fields as required; a name that is not in the list below is ignored without
 * an error, so a misspelt one leaves its field optional.
 */
const fieldRules = (...required: string[]) => {
  // The position in this list becomes the sort number, so a field inserted in the middle moves all
  // later ones down.
  const fields = [
    "chiefComplaint",
    "presentHistory",
    "pastHistory",
    "physicalExamination",
    "diagnosis",
    "doctorAdvice",
  ];
  // Sort numbers start at 1: diagnosis, fifth in the list, gets sort 5, with required 1 where it
  // was passed in and 0 where it was not, as for dentistry.
  return Object.fromEntries(
    fields.map((field, index) => [
      field,
      { required: required.includes(field) ? 1 : 0, sort: index + 1, unmodifiable: 0 },
    ]),
  );
};

/** What every owner's tree holds before anybody has changed a setting. */
export const defaultProperties: Record<PropertyScope, Json> = {
  global: { address: { china: regions } },

  chain: {
    chainBasic: {
      currencyType: 0,
      isEnableRegUpgrade: 0,
      enableEqCoefficient: 1,
      chargeRequiredSeller: 0,
      outpatient: { requiredPastHistory: 0, requiredPresentHistory: 0, requiredEpidemiologicalHistory: 0 },
    },
    treatOnline: { treatRule: { refundTime: 24, serviceTel: "0571-00000001", serviceTime: 48, treatOnlineSwitch: 1 } },
    crm: { patient: { disablePatientSnEdit: 0 } },
    nurseExecute: { enableCross: 0 },
  },

  clinic: {
    clinicBasic: {
      isEnableCA: 0,
      isEnableWuhanHealthyCard: 0,
      isEnableReadSocialCard: 0,
      isEnableShebaoSettle: 0,
      outpatient: {
        settings: {
          infusion: 1,
          nebulizer: 1,
          quickDiagnosis: 1,
          chinesePrescriptionSupportMix: 1,
          covid19Detection: 0,
          covid19Keyword: [],
          infectiousDiseases: 1,
          canChangeRevisited: 1,
          medicalRecordUpdateLimitTime: 0,
          prescriptionUpdateLimitTime: 0,
        },
      },
      charge: { directSaleEnable: 1, shebao: { allRefund: 0 } },
      feeNameDisplay: { registrationFee: "挂号费" },
    },
    field: {
      medicalRecord: {
        western: fieldRules("chiefComplaint", "diagnosis"),
        chinese: fieldRules("chiefComplaint", "diagnosis"),
        oral: fieldRules("chiefComplaint", "diagnosis"),
        ophthalmology: fieldRules("chiefComplaint", "diagnosis"),
        dentistry: fieldRules("chiefComplaint"),
      },
      patient: {},
      registration: {},
    },
    dispensing: { showWholeSheetOperateEnable: 0, showPriceType: 2 },
    treatOnline: {
      dispensing: {
        distributionScope: { province: "浙江省", city: "杭州市", district: "" },
        toHome: 1,
        isDecoction: 1,
        isTakeMedicationTime: 0,
      },
    },
    clinicNurseSettings: {
      canOpenGoodsTypes: [1, 2],
      // all kinds of items
      enterListSettings: 63,
      enableExecuteItemType: 0,
      onlyExecuteAfterPaid: 0,
      enableOpenSheet: 1,
    },
    outpatient: { customUsages: [{ name: "睡前口服", latin: "h.s. p.o.", type: 0, after: 0 }] },
    traceCodeConfig: {
      collectionSwitch: 0,
      goodsCheck: 0,
      usableTraceCodeGoodsTypeIdList: [12, 16],
      goodsIn: 0,
      inventory: 0,
    },
    antimicrobialDrugManagement: { enable: 0, rules: [] },
  },

  cli_emp: { clinicEmployeeChargeSettings: { paid: { sameTimeDispensing: 0 } } },
};
