import { Subject } from "rxjs";
import type { Age } from "@/base-ui/utils/age";
import { JsonProperty } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { DeliveryInfo } from "./delivery-info";
import { type MemberInfo, Patient } from "./patient";

/** The request to create or change a patient. */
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
  /** sent with the other details; `of` only sets it if the patient has it */
  pastHistory?: string;
  marital?: number;
  weight?: string;
  visitReason?: string;
  ethnicity?: string;

  /**
   * The details to send for a patient. The service keeps details that a request leaves out. So one that was cleared,
   * which `before` (the patient before editing) still has, is sent as null.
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

/** Reads and saves patients, their membership and delivery addresses. */
export class PatientAgent {
  /** Emits a patient after each change, so that lists can update him. */
  static readonly changeObserver = new Subject<Patient>();

  static async getMemberInfoById(memberId: string): Promise<MemberInfo | undefined> {
    const path = `patients/${memberId}/member`;
    return (await KIVApiNetwork.get<Patient | undefined>(path, { clazz: Patient }))?.memberInfo;
  }

  /** Searches by name, pinyin, mobile or file number. */
  static async queryPatients(key: string): Promise<PatientsList> {
    const options = { queryParameters: { key }, clazz: PatientsList };
    return (await KIVApiNetwork.get<PatientsList | undefined>("patients/query", options)) ?? new PatientsList();
  }

  static createPatient(request: UpdatePatientByIdReq): Promise<Patient> {
    return KIVApiNetwork.post("patients", { body: request, clazz: Patient });
  }

  static async updatePatientById(patientId: string, request: UpdatePatientByIdReq): Promise<Patient | undefined> {
    const patient = await KIVApiNetwork.put<Patient | undefined>(`patients/${patientId}`, {
      body: request,
      clazz: Patient,
    });
    if (patient) PatientAgent.changeObserver.next(patient);
    return patient;
  }

  /** Also sets the chain in `info` itself. */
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
