/*
 * Wraps the service's `crm` addresses in static methods that each send one request and keep
 * nothing between calls. Where a `clazz` is passed, it names the class for the answer; the lists
 * of tags and levels are plain JSON that only interfaces describe. Failures aren't caught here, so
 * a rejected request reaches the caller, who decides what it means.
 */
import { JsonMapper } from "@/common-base-module/json-mapper";
import { Patient, PatientSource } from "@/data/patient/patient";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { CreateConversationRsp, GetOnlineChatPatientsBasicRsp } from "./online-chat-records";
import { PatientFamilyRelevanceDetail, PatientFamilyWxStatus } from "./patient-family";
import { GetPatientTraceRsp } from "./patient-traces";

/** A group of tags for patients. A patient's own tags refer to them by `tagId`. */
export interface PatientTagsTypeList {
  id?: string;
  name?: string;
  tags?: { id?: string; name?: string }[];
}

/** A member level of the chain. */
export interface PatientMemberTypeList {
  id?: string;
  name?: string;
  /** the points with which a member reaches this level */
  pointsAutoUpdate?: number;
}

/** The requests for patients' files. */
export class CrmAgent {
  /**
   * An empty answer becomes an empty list, so callers can iterate without a check. A failed
   * request still rejects.
   */
  static async getPatientTagsTypeList(): Promise<PatientTagsTypeList[]> {
    return (await KIVApiNetwork.get<PatientTagsTypeList[] | undefined>("crm/patients/tags/type")) ?? [];
  }

  /**
   * Loads one page of levels, by default the first ten. The `= {}` at the end allows a call
   * without an argument. Only the rows are returned, so further levels need another call with a
   * higher `offset`, such as 10 for the second page.
   */
  static async getPatientMemberTypeList({
    offset = 0,
    limit = 10,
    withDetail = 1,
  } = {}): Promise<PatientMemberTypeList[]> {
    const queryParameters = { offset, limit, withDetail };
    return (
      (
        await KIVApiNetwork.get<{ rows?: PatientMemberTypeList[] } | undefined>("crm/patients/member/type/list", {
          queryParameters,
        })
      )?.rows ?? []
    );
  }

  static getPatientById(patientId: string): Promise<Patient> {
    return KIVApiNetwork.get(`crm/patients/${patientId}`, { clazz: Patient });
  }

  /** A patient's history, latest first. */
  static getPatientsTrace(patientId: string, offset: number, limit = 30): Promise<GetPatientTraceRsp | undefined> {
    // `offset` counts entries, not pages: once 30 are loaded, the next call passes 30.
    const options = { queryParameters: { offset, limit }, clazz: GetPatientTraceRsp };
    return KIVApiNetwork.get(`crm/patients/${patientId}/trace`, options);
  }

  /**
   * The request names no `clazz`, so the plain objects are turned into `PatientSource` here, one
   * by one.
   */
  static async getPatientSourceTypes(): Promise<PatientSource[]> {
    const sources = await KIVApiNetwork.get<object[] | undefined>("crm/sources/type");
    return (sources ?? []).map((source) => JsonMapper.deserialize(PatientSource, source));
  }

  /** Finds only patients who can be reached by chat. */
  static getOnlineChatPatientsBasic(key: string): Promise<GetOnlineChatPatientsBasicRsp | undefined> {
    const options = { queryParameters: { key }, clazz: GetOnlineChatPatientsBasicRsp };
    return KIVApiNetwork.get("crm/online/chat/patients/basic/query", options);
  }

  static createChatConversation(patientId: string): Promise<CreateConversationRsp | undefined> {
    return KIVApiNetwork.post(`crm/online/chat/${patientId}/conversation`, { clazz: CreateConversationRsp });
  }

  /**
   * A single patient is passed as a list of one, as `isOnWeChat` does, which then reads the first
   * status of the answer.
   */
  static postPatientFamilyWxStatus(chainId: string, patientIds: string[]): Promise<PatientFamilyWxStatus> {
    const options = { body: { chainId, patientIds }, clazz: PatientFamilyWxStatus };
    return KIVApiNetwork.post("crm/patients/get/family/wx/status", options);
  }

  static getPatientFamilyRelevanceDetail(
    patientId: string,
    needWxBindStatus = true,
  ): Promise<PatientFamilyRelevanceDetail> {
    // `isPatientSubscribeAndBind` of the answer compares `wxBindStatus`; a card holder who comes
    // without that status counts as not reachable.
    const options = { queryParameters: { needWxBindStatus }, clazz: PatientFamilyRelevanceDetail };
    return KIVApiNetwork.get(`crm/patients/family/relevance/${patientId}`, options);
  }
}
