// Shared with the service, so this file imports nothing.

/** Whose a template is: `type` or `scope` of a search, `category` of the catalogue. */
export enum PrescriptionTemplateType {
  clinic = 1,
  /** the doctor's own */
  personal = 2,
  chain = 3,
  /** everybody's, classical formulas for the most part */
  system = 4,
}

export namespace PrescriptionTemplateType {
  export const all: readonly PrescriptionTemplateType[] = [
    PrescriptionTemplateType.personal,
    PrescriptionTemplateType.clinic,
    PrescriptionTemplateType.chain,
    PrescriptionTemplateType.system,
  ];
}

/** The catalogue keeps the folders of each in a tree of their own. */
export const PrescriptionTemplateCategory = PrescriptionTemplateType;
export type PrescriptionTemplateCategory = PrescriptionTemplateType;

export enum PrescriptionTemplateSubType {
  western = 1,
  chinese = 2,
  /** 验方: formulas proven in practice */
  clinical = 3,
  /** 经方: formulas of the classical books */
  classical = 4,
}

export namespace PrescriptionTemplateSubType {
  export const all: readonly PrescriptionTemplateSubType[] = [
    PrescriptionTemplateSubType.western,
    PrescriptionTemplateSubType.chinese,
    PrescriptionTemplateSubType.clinical,
    PrescriptionTemplateSubType.classical,
  ];
}

/** What a template holds; part of its address on the service. */
export enum OutpatientTemplateType {
  prescription = "prescription",
  /** treatments, examinations and other products */
  diagnosisTreatment = "diagnosis-treatment",
}
