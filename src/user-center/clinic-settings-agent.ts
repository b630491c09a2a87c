import { keptForClinic } from "@/base-business/clinic-cache";
import { session } from "@/base-business/session";
import { clinicScopeMemoryCache } from "@/common-base-module/memory-cache";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { ClinicDictionaryInfo } from "./business-scope";
import { EmployeesMeConfig } from "./employees-me-config";
import { GetIsCaSignatureReadRsp, GetOnlineDoctorStatusRsp } from "./online-doctor";
import { ClinicAirPharmacyConfig, ClinicVirtualPharmacyConfig } from "./pharmacy-settings";
import { RegAndTherapyConfig } from "./reg-and-therapy-config";

/** The settings among the calls of `ClinicAgent`: those of one employee, and those of the clinic that several areas ask for. */
export class ClinicSettingsAgent {
  /** Who is signed in, and what they may see and do here. */
  static getEmployeesMeConfig(withCache = false): Promise<EmployeesMeConfig | undefined> {
    return keptForClinic(employeesMeConfig, withCache, () =>
      KIVApiNetwork.get("clinics/employees/me", { clazz: EmployeesMeConfig }),
    );
  }

  /** What `getEmployeesMeConfig` answered last in this clinic, for views that can't wait. */
  static get keptEmployeesMeConfig(): EmployeesMeConfig | undefined {
    return clinicScopeMemoryCache.get(employeesMeConfig);
  }

  static getAirPharmacyConfig(withCache = false): Promise<ClinicAirPharmacyConfig | undefined> {
    return keptForClinic("airPharmacyConfig", withCache, () =>
      KIVApiNetwork.get("clinics/air-pharmacy/config", { clazz: ClinicAirPharmacyConfig }),
    );
  }

  static getVirtualPharmacyConfig(withCache = false): Promise<ClinicVirtualPharmacyConfig | undefined> {
    return keptForClinic("virtualPharmacyConfig", withCache, () =>
      KIVApiNetwork.get("goods/virtual-pharmacy/config", { clazz: ClinicVirtualPharmacyConfig }),
    );
  }

  static getRegAndTherapyConfig(): Promise<RegAndTherapyConfig | undefined> {
    return KIVApiNetwork.get("clinics/reg-and-therapy/config", { clazz: RegAndTherapyConfig });
  }

  static queryClinicDictionaryInfo(): Promise<ClinicDictionaryInfo | undefined> {
    return KIVApiNetwork.get("goods/dictionary-info", { clazz: ClinicDictionaryInfo });
  }

  /** How patients come to the clinic, each way with the people or choices behind it. */
  static getPatientRelativeAdvise(cache = true): Promise<PatientSourceNode[] | undefined> {
    return keptForClinic("patientRelativeAdvise", cache, () =>
      KIVApiNetwork.get("crm/patients/source/types/", { clearNulls: true }),
    );
  }

  // ------------------------------------------------------------ online consultations

  /** Nothing for whoever has no such state. */
  static async getOnlineDoctorStatus(
    doctorId = session.employeeId ?? "",
  ): Promise<GetOnlineDoctorStatusRsp | undefined> {
    const options = { queryParameters: { doctorId }, clazz: GetOnlineDoctorStatusRsp };
    const rsp = await KIVApiNetwork.get<GetOnlineDoctorStatusRsp | undefined>("clinics/online-doctors/status", options);
    return rsp?.status === undefined ? undefined : rsp;
  }

  static async updateOnlineDoctorStatus(on: boolean): Promise<boolean> {
    const data = await KIVApiNetwork.put("clinics/online-doctors/status", { body: { status: on ? 1 : 0 } });
    return data !== undefined;
  }

  /** Answers the doctor's new state. */
  static updateOnlineDoctorAutoConfig(options: {
    autoOnlineEnable: boolean;
    autoOnlineStartTime?: string | undefined;
    autoOnlineEndTime?: string | undefined;
  }): Promise<GetOnlineDoctorStatusRsp> {
    const body = { ...options, autoOnlineEnable: options.autoOnlineEnable ? 1 : 0 };
    const rest = { body, clearUndefined: true, clazz: GetOnlineDoctorStatusRsp };
    return KIVApiNetwork.put("clinics/online-doctors/auto/config", rest);
  }

  /** Whether the doctor's online prescriptions carry the electronic signature. */
  static async updateOnlineDoctorElectronicSignature(doctorId: string, prescriptionUseCa: boolean): Promise<boolean> {
    const body = { doctorId, prescriptionUseCa: prescriptionUseCa ? 1 : 0 };
    return (await KIVApiNetwork.put("clinics/online-doctors/prescription-use-ca", { body })) !== undefined;
  }

  /** Nothing as long as the employee hasn't read the terms of the electronic signature. */
  static async getIsCaSignatureRead(employeeId: string): Promise<GetIsCaSignatureReadRsp | undefined> {
    const options = { queryParameters: { employeeId }, clazz: GetIsCaSignatureReadRsp };
    return ifRead(await KIVApiNetwork.get<GetIsCaSignatureReadRsp | undefined>(caAgreementRead, options));
  }

  static async postCaSignatureRead(employeeId: string): Promise<GetIsCaSignatureReadRsp | undefined> {
    const options = { body: { employeeId }, clazz: GetIsCaSignatureReadRsp };
    return ifRead(await KIVApiNetwork.post<GetIsCaSignatureReadRsp | undefined>(caAgreementRead, options));
  }
}

const employeesMeConfig = "employeesMeConfig";
const caAgreementRead = "clinics/reminder/ca-service-agreement/read";
const ifRead = (rsp: GetIsCaSignatureReadRsp | undefined) => (rsp?.created ? rsp : undefined);

/** A way in which patients come, or a person or choice behind it. */
export interface PatientSourceNode {
  id: string;
  name: string;
  /** what kind of party the entry is; goes into the patient's source */
  relatedType?: number;
  /** of people */
  namePy?: string;
  namePyFirst?: string;
  children?: PatientSourceNode[];
}
