/*
 * Turns each question about a stay or a visit into one GET request through `KIVApiNetwork` and
 * keeps no state between calls. Where a class is given as `clazz`, the reply becomes an instance
 * of it, with dates and derived members filled in by its converters. Diagnoses and orders are
 * passed on as plain JSON, so their times remain texts. The methods don't catch failures, so a
 * rejected request reaches the caller.
 */
import { KIVApiNetwork } from "@/net/kiv-api-network";
import {
  type HospitalAdvice,
  HospitalCumulativePreview,
  type HospitalDoctorDiagnosisDetail,
  HospitalizationInformationDetail,
  HospitalRegisterDetail,
  OutpatientControllerInformationDetail,
} from "./hospital-records";

/** Reads patients' hospital stays and long-term care, to show them beside their visits. */
export class HospitalAgent {
  static getHospitalRegDetail(orderId: string): Promise<HospitalRegisterDetail> {
    return KIVApiNetwork.get(`patientorders/hospital/${orderId}`, { clazz: HospitalRegisterDetail });
  }

  /**
   * Despite the parameter's name, the path takes a patient's id, for callers that don't know the
   * order yet.
   */
  static getOutpatientHospitalRegDetail(detailId: string): Promise<HospitalRegisterDetail> {
    return KIVApiNetwork.get(`patientorders/hospital/patient/${detailId}`, { clazz: HospitalRegisterDetail });
  }

  static getDoctorList(): Promise<unknown> {
    return KIVApiNetwork.get("clinics/employees?isDoctor=1");
  }

  static getHospitalCumulativePreviewInfo(hospitalSheetId: string): Promise<HospitalCumulativePreview> {
    return KIVApiNetwork.get(`charge/hospital/${hospitalSheetId}`, { clazz: HospitalCumulativePreview });
  }

  /**
   * `withAllDiagnosis` is sent with every request, as 1 unless the caller gives another number.
   */
  static getHospitalizationInformation(id: string, withAllDiagnosis = 1): Promise<HospitalizationInformationDetail> {
    const options = { queryParameters: { withAllDiagnosis }, clazz: HospitalizationInformationDetail };
    return KIVApiNetwork.get(`patientorders/his/${id}/hospital`, options);
  }

  static getOutpatientControllerInformation(id: string): Promise<OutpatientControllerInformationDetail> {
    return KIVApiNetwork.get(`outpatients/${id}/abstract`, { clazz: OutpatientControllerInformationDetail });
  }

  /**
   * Either id may identify the diagnoses; `clearUndefined` is set because callers usually have
   * just one of them.
   */
  static getHospitalDoctorDiagnosisDetail(options: {
    patientOrderId?: string | undefined;
    outpatientOrderId?: string | undefined;
  }): Promise<HospitalDoctorDiagnosisDetail[]> {
    const { patientOrderId, outpatientOrderId } = options;
    const query = { queryParameters: { patientOrderId, outpatientOrderId }, clearUndefined: true };
    return KIVApiNetwork.get("emr/diagnosis/list-patient-diagnosis", query);
  }

  /** The doctors' orders of a stay, as the service sends them. */
  static async getHospitalDoctorAdviceDetail(options: {
    patientOrderId: string;
    diagnosisTreatmentType?: number | undefined;
    reqStatus?: number | undefined;
    type?: number | undefined;
  }): Promise<HospitalAdvice[]> {
    // The order's id belongs in the path, and what remains of the options becomes the query. A
    // filter added to the options is therefore sent under its own name without further code.
    const { patientOrderId, ...queryParameters } = options;
    const path = `advice/advices/patient-order/${patientOrderId}`;
    const rsp = await KIVApiNetwork.get<{ rows?: HospitalAdvice[] } | undefined>(path, {
      queryParameters,
      clearUndefined: true,
    });
    // A reply that is absent or has no rows gives an empty list, so callers needn't check for
    // undefined.
    return rsp?.rows ?? [];
  }
}
