import { session } from "@/base-business/session";
import { JsonProperty } from "@/common-base-module/json-mapper";
import { isNotZero, isOn } from "@/data/settings/switches";

/** Which fields of the medical record are shown on the consultation sheet: 1 shown, 0 or absent hidden. */
export abstract class FieldSwitches {
  chiefComplaint?: number;
  symptomTime?: number;
  presentHistory?: number;
  pastHistory?: number;
  familyHistory?: number;
  allergicHistory?: number;
  personalHistory?: number;
  obstetricalHistory?: number;
  birthHistory?: number;
  epidemiologicalHistory?: number;
  physicalExamination?: number;
  chineseExamination?: number;
  tongue?: number;
  pulse?: number;
  oralExamination?: number;
  dentistryExaminations?: number;
  auxiliaryExaminations?: number;
  eyeExamination?: number;
  wearGlassesHistory?: number;
  diagnosis?: number;
  syndrome?: number;
  therapy?: number;
  syndromeTreatment?: number;
  prognosis?: number;
  chinesePrescription?: number;
  treatmentPlans?: number;
  disposals?: number;
  doctorAdvice?: number;
}

/** For all clinics but dental and eye clinics. */
export class MedicalRecordConfig extends FieldSwitches {
  /** the form of the record: 0 western, 1 Chinese medicine, 2 dental */
  type?: number;
  /** another name of `auxiliaryExaminations` in some records */
  auxiliaryExamination?: number;
}

export class DentistryMedicalRecordConfig extends FieldSwitches {}

export class OphthalmologyMedicalRecordConfig extends FieldSwitches {}

/** Which types of prescriptions are available. Unlike for fields, an absent switch means yes. */
export class PrescriptionConfig {
  chineseSwitch?: number;
  infusionSwitch?: number;
  westernSwitch?: number;
  externalSwitch?: number;

  get showChineseSwitch(): boolean {
    return isNotZero(this.chineseSwitch, 1);
  }

  get showInfusionSwitch(): boolean {
    return isNotZero(this.infusionSwitch, 1);
  }

  get showWesternSwitch(): boolean {
    return isNotZero(this.westernSwitch, 1);
  }

  get showExternalSwitch(): boolean {
    return isNotZero(this.externalSwitch, 1);
  }
}

/** What a doctor enters for the usage of a treatment. */
export enum TreatmentUsageMethod {
  NoUsage = 0,
  /** treatments a day, and days */
  DailyTreatment = 1,
  /** frequency, amount each time, and days */
  FullUsage = 2,
}

export class DiagnosisTreatmentConfig {
  supportInputDays?: TreatmentUsageMethod;
}

/** The clinic's rules for a field. */
export interface ClinicMedicalRecordConfigDetail {
  /** 1: required */
  required?: number;
  /** the field's position on the sheet, in ascending order */
  sort?: number;
  unmodifiable?: number;
}

/** Rules by type of medical record and then by field. */
type FieldRules = Record<string, Record<string, ClinicMedicalRecordConfigDetail> | undefined>;

export type ClinicMedicalRecordConfig = FieldRules &
  Partial<Record<"western" | "chinese" | "oral" | "ophthalmology" | "dentistry", FieldRules[string]>>;

export class GetClinicMedicalRecordConfig {
  medicalRecord?: ClinicMedicalRecordConfig;
  patient?: FieldRules;
  registration?: FieldRules;

  getMedicalRecordConfigDetail(options: { type?: string; field: string }): ClinicMedicalRecordConfigDetail | undefined {
    return this.getFieldConfigDetail({ sourceKey: "medicalRecord", type: "western", ...options });
  }

  getFieldConfigDetail(options: {
    sourceKey: "medicalRecord" | "patient" | "registration";
    type: string;
    field: string;
  }): ClinicMedicalRecordConfigDetail | undefined {
    return this[options.sourceKey]?.[options.type]?.[options.field];
  }
}

const ruleTypes = ["western", "chinese", "dentistry"];

/**
 * The settings of a doctor's consultation sheet. The doctor chooses the fields; the clinic decides which are required
 * and in what order they are shown.
 */
export class OutpatientConfig {
  @JsonProperty({ type: GetClinicMedicalRecordConfig })
  onlineConfig?: GetClinicMedicalRecordConfig;
  @JsonProperty({ type: MedicalRecordConfig })
  medicalRecord?: MedicalRecordConfig;
  /** the types of prescriptions on the sheet */
  @JsonProperty({ type: PrescriptionConfig })
  prescription?: PrescriptionConfig;
  /** the types of prescriptions with skin tests */
  @JsonProperty({ type: PrescriptionConfig })
  astPrescription?: PrescriptionConfig;
  @JsonProperty({ type: DentistryMedicalRecordConfig })
  dentistryMedicalRecord?: DentistryMedicalRecordConfig;
  /** 1 first visit, 2 revisit: dental clinics have separate settings for them */
  revisit = 1;
  @JsonProperty({ type: DentistryMedicalRecordConfig })
  dentistryMedicalRecordRevisit?: DentistryMedicalRecordConfig;
  @JsonProperty({ type: OphthalmologyMedicalRecordConfig })
  ophthalmologyMedicalRecord?: OphthalmologyMedicalRecordConfig;
  @JsonProperty({ type: DiagnosisTreatmentConfig })
  diagnosisTreatment?: DiagnosisTreatmentConfig;

  /** The switches that apply in the current clinic. */
  get currentMedicalRecordConfig(): FieldSwitches | undefined {
    if (session.clinic?.isDentistryClinic)
      return this.revisit === 1 ? this.dentistryMedicalRecord : this.dentistryMedicalRecordRevisit;
    return session.clinic?.isOphthalmologyClinic ? this.ophthalmologyMedicalRecord : this.medicalRecord;
  }

  /** Changes the given switches and keeps the others. */
  set currentMedicalRecordConfig(switches: Partial<FieldSwitches>) {
    Object.assign(this.currentMedicalRecordConfig!, switches);
  }

  getCurrentOnlineMedicalRecordConfig(field: string): ClinicMedicalRecordConfigDetail | undefined {
    return this.onlineConfig?.getMedicalRecordConfigDetail({ type: this.ruleType, field });
  }

  private get ruleType(): string {
    if (session.clinic?.isDentistryClinic) return "dentistry";
    if (session.clinic?.isOphthalmologyClinic) return "ophthalmology";
    return ruleTypes[this.medicalRecord?.type ?? 0] ?? "western";
  }

  /** Whether treatments have a number of days. */
  get supportInputDays(): boolean {
    return isNotZero(this.diagnosisTreatment?.supportInputDays);
  }

  get canAddMoreDisposals(): boolean {
    return this.showDisposals;
  }

  get showChiefComplaint(): boolean {
    return this.isShown("chiefComplaint");
  }

  get showOnsetTime(): boolean {
    return this.isShown("symptomTime");
  }

  get showPresentHistory(): boolean {
    return this.isShown("presentHistory");
  }

  get showPastHistory(): boolean {
    return this.isShown("pastHistory");
  }

  get showFamilyHistory(): boolean {
    return this.isShown("familyHistory");
  }

  get showAllergicHistory(): boolean {
    return this.isShown("allergicHistory");
  }

  get showPersonalHistory(): boolean {
    return this.isShown("personalHistory");
  }

  get showObstetricalHistory(): boolean {
    return this.isShown("obstetricalHistory");
  }

  get showEpidemiologicalHistory(): boolean {
    return this.isShown("epidemiologicalHistory");
  }

  get showPhysicalExamination(): boolean {
    return this.isShown("physicalExamination");
  }

  get showDiagnosis(): boolean {
    return this.isShown("diagnosis");
  }

  get showDisposals(): boolean {
    return this.isShown("disposals");
  }

  get showBirthHistory(): boolean {
    return this.isShown("birthHistory", MedicalRecordConfig, DentistryMedicalRecordConfig);
  }

  get showChineseExamination(): boolean {
    return this.isShown("chineseExamination", MedicalRecordConfig);
  }

  get showTongue(): boolean {
    return this.isShown("tongue", MedicalRecordConfig);
  }

  get showPulse(): boolean {
    return this.isShown("pulse", MedicalRecordConfig);
  }

  get showOralExamination(): boolean {
    return this.isShown("oralExamination", MedicalRecordConfig);
  }

  get showSyndrome(): boolean {
    return this.isShown("syndrome", MedicalRecordConfig);
  }

  get showTherapy(): boolean {
    return this.isShown("therapy", MedicalRecordConfig);
  }

  get showPrognosis(): boolean {
    return this.isShown("prognosis", MedicalRecordConfig);
  }

  get showChinesePrescriptionInfo(): boolean {
    return this.isShown("chinesePrescription", MedicalRecordConfig);
  }

  get showDialecticalTreatment(): boolean {
    return this.isShown("syndromeTreatment", MedicalRecordConfig);
  }

  get showTreatmentPlans(): boolean {
    return this.isShown("treatmentPlans", DentistryMedicalRecordConfig, OphthalmologyMedicalRecordConfig);
  }

  get showEyeExamination(): boolean {
    return this.isShown("eyeExamination", OphthalmologyMedicalRecordConfig);
  }

  get showWearGlassesHistory(): boolean {
    return this.isShown("wearGlassesHistory", OphthalmologyMedicalRecordConfig);
  }

  get dentistryExaminations(): boolean {
    return this.isShown("dentistryExaminations", DentistryMedicalRecordConfig);
  }

  get doctorAdvice(): boolean {
    return this.isShown("doctorAdvice", DentistryMedicalRecordConfig);
  }

  get showAuxiliaryExaminationInfo(): boolean {
    const config = this.currentMedicalRecordConfig;
    return (
      isOn(config?.auxiliaryExaminations) ||
      (config instanceof MedicalRecordConfig && isOn(config.auxiliaryExamination))
    );
  }

  /**
   * Whether a field is shown. With `kinds`, only if the record is of one of these types, since some fields exist only
   * there.
   */
  private isShown(field: keyof FieldSwitches, ...kinds: (typeof FieldSwitches)[]): boolean {
    const config = this.currentMedicalRecordConfig;
    return isNotZero(config?.[field]) && (!kinds.length || kinds.some((kind) => config instanceof kind));
  }
}
