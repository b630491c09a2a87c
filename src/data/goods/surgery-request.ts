import { JsonProperty } from "@/common-base-module/json-mapper";

export class SurgeryArrangement {
  /** yyyy-MM-dd */
  surgeryDate?: string;
  operatingRoomId?: string;
  operatingRoomName?: string;
  anesthesiaDoctorId?: string;
  anesthesiaAssistantEmployeeIds?: string[];
  surgeryNurseEmployeeIds?: string[];
  circulatingNurseEmployeeIds?: string[];
  anesthesiaMethod?: string;
  /** physical status class of the American Society of Anesthesiologists */
  asaLevel?: string;
  preoperativeFastingFlag?: string;
}

/** The request for an operation, attached to a surgery line of a consultation sheet. */
export class SurgeryRequest {
  /** whether it is still to be filled in */
  isInit?: boolean;
  name?: string;
  surgeryDepartmentId?: string;
  surgeryDoctorId?: string;
  assistantEmployeeIds?: string[];
  preoperativeDiagnosis?: unknown[];
  intendedSurgeries?: unknown[];
  type?: string;
  /** 1: admission, operation and discharge within one working day */
  isDaytimeSurgery?: number;
  surgeryPosture?: string;
  /** "" until somebody has estimated it */
  estimateMinutes?: number | "";
  surgicalRequirements?: string;
  @JsonProperty({ type: SurgeryArrangement })
  surgeryArrangement?: SurgeryArrangement;
}
