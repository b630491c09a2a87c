import { keptForClinic } from "@/base-business/clinic-cache";
import { session } from "@/base-business/session";
import { clinicScopeMemoryCache } from "@/common-base-module/memory-cache";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { delivered } from "@/net/refusal";
import { ClinicDictionaryInfo } from "./business-scope";
import { EmployeesMeConfig } from "./employees-me-config";
import { GetIsCaSignatureReadRsp, GetOnlineDoctorStatusRsp } from "./online-doctor";
import { ClinicAirPharmacyConfig, ClinicVirtualPharmacyConfig } from "./pharmacy-settings";
import { RegAndTherapyConfig } from "./reg-and-therapy-config";

/**
 * The part of `ClinicAgent` that reads and writes settings: those of an employee, and those of the clinic that several
 * areas use.
 */
export class ClinicSettingsAgent {
  /** The signed-in employee, with what he may see and do in this clinic. */
  static getEmployeesMeConfig(withCache = false): Promise<EmployeesMeConfig | undefined> {
    return keptForClinic(employeesMeConfig, withCache, () =>
      KIVApiNetwork.get("clinics/employees/me", { clazz: EmployeesMeConfig }),
    );
  }

  /** The last answer of `getEmployeesMeConfig` in this clinic, for views that can't wait for a request. */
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

  /** The ways in which patients find the clinic, each with the people or options that belong to it. */
  static getPatientRelativeAdvise(cache = true): Promise<PatientSourceNode[] | undefined> {
    return keptForClinic("patientRelativeAdvise", cache, () => KIVApiNetwork.get("crm/patients/source/types/"));
  }

  // ------------------------------------------------------------ online consultations

  /** Undefined for employees who don't consult online. */
  static async getOnlineDoctorStatus(
    doctorId = session.employeeId ?? "",
  ): Promise<GetOnlineDoctorStatusRsp | undefined> {
    const options = { queryParameters: { doctorId }, clazz: GetOnlineDoctorStatusRsp };
    const rsp = await KIVApiNetwork.get<GetOnlineDoctorStatusRsp | undefined>("clinics/online-doctors/status", options);
    return rsp?.status === undefined ? undefined : rsp;
  }

  /** Looks up what has become of a change whose answer is lost: patients may be waiting for the doctor. */
  static updateOnlineDoctorStatus(on: boolean): Promise<boolean> {
    const status = on ? 1 : 0;
    const write = () => KIVApiNetwork.put("clinics/online-doctors/status", { body: { status } });
    const isChanged = async () => (await ClinicSettingsAgent.getOnlineDoctorStatus())?.status === status || undefined;
    return delivered(async () => (await write()) !== undefined, isChanged);
  }

  /** Answers the doctor's new status. */
  static updateOnlineDoctorAutoConfig(options: {
    autoOnlineEnable: boolean;
    autoOnlineStartTime?: string | undefined;
    autoOnlineEndTime?: string | undefined;
  }): Promise<GetOnlineDoctorStatusRsp> {
    const body = { ...options, autoOnlineEnable: options.autoOnlineEnable ? 1 : 0 };
    const rest = { body, clearUndefined: true, clazz: GetOnlineDoctorStatusRsp };
    return KIVApiNetwork.put("clinics/online-doctors/auto/config", rest);
  }

  /** Sets whether the doctor's online prescriptions carry the electronic signature. */
  static async updateOnlineDoctorElectronicSignature(doctorId: string, prescriptionUseCa: boolean): Promise<boolean> {
    const body = { doctorId, prescriptionUseCa: prescriptionUseCa ? 1 : 0 };
    return (await KIVApiNetwork.put("clinics/online-doctors/prescription-use-ca", { body })) !== undefined;
  }

  /** Undefined until the employee has read the terms of the electronic signature. */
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

/** A way in which patients find the clinic, or a person or option that belongs to it. */
export interface PatientSourceNode {
  id: string;
  name: string;
  /** the kind of person or option; stored in the patient's source */
  relatedType?: number;
  /** for people: the name in pinyin */
  namePy?: string;
  namePyFirst?: string;
  children?: PatientSourceNode[];
}
