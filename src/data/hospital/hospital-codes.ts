// The service imports this file too, so it must not import anything.

export enum HospitalRegisterDetailStatus {
  none = 0,
  inpatient = 1,
  discharge = 2,
  cancel = 3,
}

/** How a patient came to the ward, such as on foot. */
export enum InpatientWayEnum {
  UNKNOWN = 0,
  BU_XING = 1,
  FU_ZHU = 2,
  LUN_YI = 3,
  PING_CHE = 4,
}

/** The kind of a doctor's order. */
export enum DiagnosisTreatmentTypeEnum {
  UN_KNOW = 0,
  MEDICINE = 1,
  INSPECTION = 10,
  ASSAY = 20,
  BLOOD_TRANSFUSION = 30,
  /** reserved; consultations have 100 */
  DOCTORS_CONSULTATION = 40,
  DIAGNOSIS = 50,
  NURSE = 60,
  SURGERY = 70,
  TRANSFER_DEPARTMENT = 80,
  DISCHARGE_HOSPITAL = 90,
  CONSULTATION = 100,
  MATERIALS = 110,
}

/** The page on which an order was written. */
export enum AdvicesCreatedFromEnum {
  OrderPage = 0,
  ConsultationPage = 1,
}

export enum AdviceRuleTypeEnum {
  /** includes Chinese patent medicines */
  medicineWestern = 0,
  medicineChinesePiece = 10,
  medicineChineseGranule = 20,
  examinationTest = 30,
  examination = 40,
  nurse = 50,
  nurseLeve = 51,
  treatment = 60,
  physiotherapy = 70,
  transfer = 80,
  hospitalDischarge = 90,
  hospitalTransfer = 91,
}

export enum AdviceAstFlagEnum {
  noSkin = 0,
  needSkin = 1,
  continuedUse = 2,
}

export enum AdviceMedicalFeeGrade {
  empty = 0,
  classA = 1,
  classB = 2,
  selPaid = 3,
}

export enum DoctorMedicalPrescriptionTypeEnum {
  NORMAL = 0,
  WRITTEN = 1,
}

export enum AdvicesStatusEnum {
  ISSUE = 0,
  VERIFIED = 10,
  EXECUTED = 20,
  STOPPED = 30,
  REVOKED = 90,
}

export enum HospitalDoctorDiagnosisTypeEnum {
  PRELIMINARY = 0,
  ADMISSION = 10,
  DISCHARGE = 20,
}
