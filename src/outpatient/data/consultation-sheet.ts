import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { GoodsType, GoodsTypeId, PharmacyType } from "@/data/goods/goods-types";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { Patient, PatientGuardianDetail, PsychotropicNarcoticEmployee } from "@/data/patient/patient";
import { RegistrationRevisitStatus } from "@/registration/data/registration-codes";
import { initPrescriptionPharmacyInfo, type PharmacyQuery } from "./medicine/default-pharmacy";
import { ConsultationSheet } from "./online/online-consultation";
import { OutpatientInvoiceStatus } from "./outpatient-codes";
import { DentistryMedicalRecordKey } from "./outpatient-constants";
import {
  PrescriptionChineseForm,
  PrescriptionExternalForm,
  type PrescriptionFormItem,
  PrescriptionProductForm,
  PrescriptionWesternForm,
} from "./prescription/prescription-forms";
import { Attachment } from "./sheet-records";

/**
 * A visit: the patient, the medical record and all prescriptions. The service calculates the prices. The sheet's page,
 * editors and dialogs share one record and change it in place.
 */
export class OutpatientInvoiceDetail {
  /** absent if the service doesn't have the sheet yet */
  id?: string;
  /** id of the local draft */
  draftId?: string;
  clinicId?: string;
  patientOrderId?: string;
  doctorId?: string;
  departmentId?: string;
  // only known of visits in a patient's history
  doctorName?: string;
  departmentName?: string;

  @JsonProperty({ type: Patient })
  patient?: Patient;
  @JsonProperty({ type: PatientGuardianDetail })
  patientGuardian?: PatientGuardianDetail;
  /** the person who collects controlled medicines */
  @JsonProperty({ type: PsychotropicNarcoticEmployee })
  psychotropicNarcoticEmployee?: PsychotropicNarcoticEmployee;
  /** the number of the patient's visits */
  diagnoseCount?: number;
  revisitStatus?: RegistrationRevisitStatus;
  status?: OutpatientInvoiceStatus;

  @JsonProperty({ type: MedicalRecord })
  medicalRecord?: MedicalRecord;
  @JsonProperty({ type: Array, clazz: PrescriptionWesternForm })
  prescriptionWesternForms?: PrescriptionWesternForm[];
  @JsonProperty({ type: Array, clazz: PrescriptionWesternForm })
  prescriptionInfusionForms?: PrescriptionWesternForm[];
  @JsonProperty({ type: Array, clazz: PrescriptionChineseForm })
  prescriptionChineseForms?: PrescriptionChineseForm[];
  @JsonProperty({ type: Array, clazz: PrescriptionExternalForm })
  prescriptionExternalForms?: PrescriptionExternalForm[];
  @JsonProperty({ type: Array, clazz: PrescriptionProductForm })
  productForms?: PrescriptionProductForm[];
  @JsonProperty({ type: Array, clazz: Attachment })
  prescriptionAttachments?: Attachment[];
  /** the questionnaires filled in for the visit */
  questionSheets?: { id?: string; name?: string }[];

  /** 1: an online consultation, see `consultationSheet` */
  isOnline?: number;
  @JsonProperty({ type: ConsultationSheet })
  consultationSheet?: ConsultationSheet;

  registrationFee?: number;
  /** the requested total price, and the resulting difference */
  expectedTotalPrice?: number;
  adjustmentFee?: number;

  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  /** the time when the visit was completed */
  @JsonProperty({ fromJson: fromJsonToDate })
  diagnosedDate?: Date;
  /** the service's time when it sent the sheet */
  @JsonProperty({ fromJson: fromJsonToDate })
  currentTime?: Date;

  /** whether it belongs to the hospital stay `hospitalPatientOrderId` */
  isHospitalizationSheet?: boolean;
  hospitalPatientOrderId?: string;

  get isLocalDraft(): boolean {
    return !!this.draftId && !this.id;
  }
  /** Also true for a new sheet, which has no status yet. */
  get isWaitVisit(): boolean {
    return (this.status ?? OutpatientInvoiceStatus.waitVisit) === OutpatientInvoiceStatus.waitVisit;
  }
  get isVisited(): boolean {
    return this.status === OutpatientInvoiceStatus.visited;
  }

  get getRevisitStatusName(): string {
    const names = { [RegistrationRevisitStatus.first]: "初诊", [RegistrationRevisitStatus.again]: "复诊" };
    return (this.revisitStatus && names[this.revisitStatus]) ?? "";
  }

  /** Whether the patient is at most 14 years old; false if the age is unknown. */
  get isChildren(): boolean {
    const { year, month, day } = this.patient?.age ?? {};
    return year ? year <= 14 : !!month || !!day;
  }

  /** The pharmacy for a new line or form. */
  initPrescriptionPharmacyInfo(params: PharmacyQuery): PharmacyListItem | undefined {
    return initPrescriptionPharmacyInfo(params);
  }

  /** Resets what the clinic dispenses itself to the default pharmacies. Where `isKept`, the pharmacy stays. */
  clearFormItemPharmacyInfo(
    pharmacyFor = initPrescriptionPharmacyInfo,
    isKept: (place: DispensingPlace) => boolean = () => false,
  ): void {
    const reset = (form: PrescriptionWesternForm, pharmacy: PharmacyListItem | undefined) => {
      if (!isKept(form)) return moveForm(form, pharmacy);
      for (const item of form.prescriptionFormItems ?? []) if (!isKept(item)) moveLine(item, pharmacy);
    };
    for (const item of this.productItems) {
      if (isKept(item)) continue;
      const { departmentId } = this;
      const initGoodsTypeId = GoodsType.GoodsTypeAndSubType2TypeId(item.productInfo ?? item);
      moveLine(item, pharmacyFor({ initGoodsTypeId, departmentId }));
    }
    for (const form of [...(this.prescriptionWesternForms ?? []), ...(this.prescriptionInfusionForms ?? [])]) {
      reset(form, pharmacyFor({ initGoodsTypeId: GoodsTypeId.medicineWest }));
    }
    for (const form of this.prescriptionChineseForms ?? []) {
      if ((form.pharmacyType ?? PharmacyType.normal) !== PharmacyType.normal) continue;
      const isGranule = !!form.specification?.endsWith("颗粒");
      const initGoodsTypeId = isGranule ? GoodsTypeId.medicineChineseGranule : GoodsTypeId.medicineChinesePiece;
      reset(form, pharmacyFor({ initGoodsTypeId }));
    }
  }

  /** The different tooth positions on the sheet, which can be chosen for other entries. */
  get canCopyToothList(): number[][] {
    const recordRows = DentistryMedicalRecordKey.flatMap((key): { toothNos?: number[] }[] => {
      return this.medicalRecord?.[key] ?? [];
    });
    const lists = [...recordRows, ...this.productItems]
      .map((row) => (row?.toothNos ?? []).map(Number).sort((a, b) => a - b))
      .filter((toothNos) => toothNos.length > 0);
    return [...new Map(lists.map((toothNos) => [toothNos.join(), toothNos])).values()];
  }

  private get productItems(): PrescriptionFormItem[] {
    return (this.productForms ?? []).flatMap((form) => form.productFormItems ?? []);
  }
}

/** Which pharmacy dispenses a form or a line. */
export type DispensingPlace = Pick<PrescriptionFormItem, "pharmacyType" | "pharmacyNo">;

function moveForm(form: PrescriptionWesternForm, pharmacy: PharmacyListItem | undefined): void {
  form.pharmacyType = pharmacy?.type;
  form.pharmacyNo = pharmacy?.no;
  form.pharmacyName = pharmacy?.name;
  form.pharmacyInfo = pharmacy;
  for (const item of form.prescriptionFormItems ?? []) moveLine(item, pharmacy);
}

function moveLine(item: PrescriptionFormItem, pharmacy: PharmacyListItem | undefined): void {
  item.pharmacyType = pharmacy?.type;
  item.pharmacyNo = pharmacy?.no;
  item.resetStockByPharmacyNo();
}
