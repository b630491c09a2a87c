/*
 * Describes answers to the chat requests of `CrmAgent`; the decorators name the classes of nested
 * values, since TypeScript's types don't exist at run time.
 */
import { JsonProperty } from "@/common-base-module/json-mapper";
import { Patient } from "@/data/patient/patient";

export class OnlineChatPatientBasic {
  @JsonProperty({ type: Patient })
  patient?: Patient;
}

export class GetOnlineChatPatientsBasicRsp {
  @JsonProperty({ type: Array, clazz: OnlineChatPatientBasic })
  rows?: OnlineChatPatientBasic[];
  total?: number;
}

export class CreateConversationRsp {
  /** id of the conversation */
  id?: string;
}
