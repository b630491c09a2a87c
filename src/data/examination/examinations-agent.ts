/*
 * Loads the examinations of a visit from the service, either a page of all of them or those of its
 * consultation sheet. Both calls put the visit's id into the path and name the class into which
 * `KIVApiNetwork` reads the answer.
 */
import { JsonProperty } from "@/common-base-module/json-mapper";
import { ExamItems } from "@/data/medical-record/record-parts";
import { KIVApiNetwork } from "@/net/kiv-api-network";

/** One page of a visit's examinations. */
export class GetExaminationsListByPatientOrderIdRsp {
  keyword?: string;
  offset?: number;
  limit?: number;
  total?: number;
  /**
   * Types are gone at run time, so the class of the elements has to be named here for the mapper.
   */
  @JsonProperty({ type: Array, clazz: ExamItems })
  rows?: ExamItems[];
}

/** The examinations ordered on the visit's consultation sheet. */
export class GetOutpatientExaminationsListByPatientOrderIdRsp {
  patientOrderId?: string;
  @JsonProperty({ type: Array, clazz: ExamItems })
  examItems?: ExamItems[];
}

export class ExaminationsAgent {
  static getExaminationsListByPatientOrderId(
    patientOrderId: string,
    options: { keyword?: string; offset?: number; limit?: number } = {},
  ): Promise<GetExaminationsListByPatientOrderIdRsp | undefined> {
    // Without options this asks for the first 20 entries; a visit with 45 needs the offsets 0, 20
    // and 40.
    const { keyword, offset = 0, limit = 20 } = options;
    return KIVApiNetwork.get(`examinations/list/by-patient-order-id/${patientOrderId}`, {
      queryParameters: { keyword, offset, limit },
      clearUndefined: true,
      clazz: GetExaminationsListByPatientOrderIdRsp,
    });
  }

  static getOutpatientExaminationsListByPatientOrderId(
    patientOrderId: string,
  ): Promise<GetOutpatientExaminationsListByPatientOrderIdRsp | undefined> {
    return KIVApiNetwork.get(`examinations/outpatient/by-patient-order-id/${patientOrderId}`, {
      clazz: GetOutpatientExaminationsListByPatientOrderIdRsp,
    });
  }
}
