import { Subject } from "rxjs";
import type { Age } from "@/base-ui/utils/age";
import { JsonProperty } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { DeliveryInfo } from "./delivery-info";
import { type MemberInfo, Patient } from "./patient";

/** What the service takes to create or change a patient. */
export class UpdatePatientByIdReq {
  name?: string;
  birthday?: string;
  sex?: string;
  age?: Age;
  countryCode?: string;
  mobile?: string;
  idCard?: string;
  idCardType?: string;
  addressProvinceId?: string;
  addressProvinceName?: string;
  addressCityId?: string;
  addressCityName?: string;
  addressDistrictId?: string;
  addressDistrictName?: string;
  addressDetail?: string;
  addressGeo?: string;
  sourceId?: string;
  sourceFrom?: string;
  remark?: string;
  sn?: string;
  profession?: string;
  company?: string;
  /** goes along with the patient; `of` has it only where the patient does */
  pastHistory?: string;
  marital?: number;
  weight?: string;
  visitReason?: string;
  ethnicity?: string;

  /**
   * The details of a patient. The service keeps what a request leaves out, so a detail that `before`, the patient as it
   * was before editing, has and `patient` lacks goes out as null.
   */
  static of(patient: Patient, before?: Patient): UpdatePatientByIdReq {
    const details = valuesOf(patient);
    const old = before && valuesOf(before);
    const request: Record<string, any> = new UpdatePatientByIdReq();
    for (const name of Object.keys(request)) request[name] = details[name] ?? (old?.[name] == null ? undefined : null);
    return request;
  }
}

const valuesOf = (patient: Patient): Record<string, unknown> => ({
  ...patient,
  ...patient.address,
  sourceId: patient.patientSource?.id,
  sourceFrom: patient.patientSource?.sourceFrom,
});

export class PatientsList {
  @JsonProperty({ type: Array, clazz: Patient })
  rows?: Patient[];
}

/** Patients, their membership and the addresses to which medicines are sent. */
export class PatientAgent {
  /** A patient as he is after a change. Lists that show him take it over. */
  static readonly changeObserver = new Subject<Patient>();

  static async getMemberInfoById(memberId: string): Promise<MemberInfo | undefined> {
    const path = `patients/${memberId}/member`;
    return (await KIVApiNetwork.get<Patient | undefined>(path, { clazz: Patient }))?.memberInfo;
  }

  /** Name, pinyin, mobile or file number. */
  static async queryPatients(key: string): Promise<PatientsList> {
    const options = { queryParameters: { key }, clazz: PatientsList };
    return (await KIVApiNetwork.get<PatientsList | undefined>("patients/query", options)) ?? new PatientsList();
  }

  static createPatient(request: UpdatePatientByIdReq): Promise<Patient> {
    return KIVApiNetwork.post("patients", { body: request, clazz: Patient });
  }

  static async updatePatientById(patientId: string, request: UpdatePatientByIdReq): Promise<Patient> {
    const patient = await KIVApiNetwork.put(`patients/${patientId}`, { body: request, clazz: Patient });
    PatientAgent.changeObserver.next(patient);
    return patient;
  }

  /** `info` itself takes on the chain. */
  static createDeliverInfo(patientId: string, info: DeliveryInfo, chainId?: string): Promise<DeliveryInfo> {
    info.chainId = chainId ?? "";
    return KIVApiNetwork.post(`patients/${patientId}/deliveryInfo`, { body: info, clazz: DeliveryInfo });
  }

  static updateDeliverInfo(patientId: string, info: DeliveryInfo): Promise<DeliveryInfo> {
    return KIVApiNetwork.put(`patients/${patientId}/deliveryInfo/${info.id}`, { body: info, clazz: DeliveryInfo });
  }

  static deleteDeliverInfo(patientId: string, deliverId: string): Promise<DeliveryInfo> {
    return KIVApiNetwork.delete(`patients/${patientId}/deliveryInfo/${deliverId}`, { clazz: DeliveryInfo });
  }
}
