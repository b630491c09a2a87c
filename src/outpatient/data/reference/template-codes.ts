// The service imports this file too, so it must not import anything.

/** The owner of a template: `type` or `scope` of a search, `category` of the catalogue. */
export enum PrescriptionTemplateType {
  clinic = 1,
  /** the doctor himself */
  personal = 2,
  chain = 3,
  /** provided for everybody, mostly classical formulas */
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

/** The catalogue has a separate tree of folders for each owner. */
export const PrescriptionTemplateCategory = PrescriptionTemplateType;
export type PrescriptionTemplateCategory = PrescriptionTemplateType;

export enum PrescriptionTemplateSubType {
  western = 1,
  chinese = 2,
  /** formulas proven in practice (验方) */
  clinical = 3,
  /** formulas from the classical books (经方) */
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

/** The content of a template; also part of its address on the service. */
export enum OutpatientTemplateType {
  prescription = "prescription",
  /** treatments, examinations and other products */
  diagnosisTreatment = "diagnosis-treatment",
}
