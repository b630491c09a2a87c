/*
 * Supplies the settings that hold until somebody changes them, as plain data grouped by scope. The
 * record type makes the compiler demand an entry for each scope, but the contents are loose JSON,
 * so a misspelt setting goes unnoticed. Switches such as enableMemberPassword are the numbers 0
 * and 1, not booleans, and a strict comparison with true would fail. Codes such as the rounding
 * type come from the client's own enums, which keeps both sides in step. Importers share this one
 * object, so changing it in place would change the defaults for all of them.
 */
import { ChargeRoundingType, RefundRestrictionStatus } from "../../../src/charge/data/charge-codes";
import { EnableExecuteItemType } from "../../../src/data/settings/setting-codes";
import {
  GENERATE_ORDER_NO_TIME_TYPE,
  RegistrationModeType,
  RegistrationsAppointmentServiceType,
  RegistrationTimeType,
} from "../../../src/registration/data/registration-codes";
import type { Json } from "../../http";
import type { PropertyScope } from "./properties";
import { regions } from "./regions";

/** The fields of a medical record, in the order of the sheet. */
const recordFields = [
  "chiefComplaint",
  "symptomTime",
  "presentHistory",
  "pastHistory",
  "familyHistory",
  "allergicHistory",
  "personalHistory",
  "obstetricalHistory",
  "birthHistory",
  "epidemiologicalHistory",
  "physicalExamination",
  "chineseExamination",
  "tongue",
  "pulse",
  "oralExamination",
  "dentistryExaminations",
  "wearGlassesHistory",
  "eyeExamination",
  "auxiliaryExaminations",
  "diagnosis",
  "syndromeTreatment",
  "syndrome",
  "therapy",
  "chinesePrescription",
  "treatmentPlans",
  "disposals",
  "doctorAdvice",
  "prognosis",
];

/**
 * Gives every record field a rule: required is 1 for the names passed in, and sort is the field's
 * place in the list above, counted from 1. With "chiefComplaint" and "diagnosis", the complaint
 * gets required 1 and sort 1, symptomTime gets 0 and 2, and the diagnosis gets 1 and 20. A name
 * that isn't in the list is ignored without an error, so a misspelt one leaves its field optional.
 * Inserting a field moves the sort numbers of those after it in all record types. Each call builds
 * new objects, so the record types don't share their rules.
 */
const fieldRules = (...required: string[]) =>
  Object.fromEntries(
    recordFields.map((field, index) => [
      field,
      { required: required.includes(field) ? 1 : 0, sort: index + 1, unmodifiable: 0 },
    ]),
  );

/** The settings before anybody has changed them. */
export const defaultProperties: Record<PropertyScope, Json> = {
  global: { address: { china: regions } },

  chain: {
    chainBasic: {
      currencyType: 0,
      isEnableRegUpgrade: 0,
      enableEqCoefficient: 1,
      chargeRequiredSeller: 0,
      disableSubClinicStockInReturnOut: 0,
      outpatient: { requiredPastHistory: 0, requiredPresentHistory: 0, requiredEpidemiologicalHistory: 0 },
    },
    treatOnline: { treatRule: { refundTime: 24, serviceTel: "0571-00000001", serviceTime: 48, treatOnlineSwitch: 1 } },
    crm: { patient: { disablePatientSnEdit: 0, enableMemberPassword: 0 } },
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
          isOpenEditMedicalRecord: 1,
          medicalRecordUpdateLimit: 0,
          isOpenEditPrescription: 1,
          prescriptionUpdateLimit: 0,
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
      enterListSettings: EnableExecuteItemType.All,
      enableExecuteItemType: EnableExecuteItemType.All,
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
    chargeConfig: {
      bargainSwitch: 1,
      singleBargainSwitch: 1,
      assignEmployeeBargain: 0,
      doctorBargainSwitch: 1,
      doctorSingleBargainSwitch: 1,
      doctorRegisteredBargainSwitch: 1,
      doctorAssignEmployeeBargain: 0,
      reservationRegisteredBargainSwitch: 1,
      openWholeSheetOperateEnable: 0,
      roundingType: ChargeRoundingType.keep,
      refundCheckSwitch: 0,
      refundRestriction: RefundRestrictionStatus.drugs,
    },
    bargainingRules: [],
    registrationConfig: {
      modeType: RegistrationModeType.fixedMode,
      fixedOrderDisplayServiceType: RegistrationTimeType.OTHER,
      generateOrderNoTime: GENERATE_ORDER_NO_TIME_TYPE.REGISTRATION,
      isOpenReserveProduct: 1,
      isEnableNoneScheduleRegistration: 1,
      isOpenContinueDiagnoseWithoutReg: 1,
    },
    appointmentConfig: {
      serviceType: RegistrationsAppointmentServiceType.defaultPart,
      enableLeaveForMember: 1,
      enableLeaveForPC: 1,
    },
  },

  cli_emp: { clinicEmployeeChargeSettings: { paid: { sameTimeDispensing: 0 } } },
};
