import { Age } from "@/base-ui/utils/age";
import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";

/** One visit of a patient, as the search by its number gives it. */
export class PatientOrdersInfo {
  id?: string;
  chainId?: string;
  clinicId?: string;
  patientId?: string;
  patientName?: string;
  patientSex?: string;
  patientMobile?: string;
  patientBirthday?: string;
  @JsonProperty({ type: Age })
  patientAge?: Age;
  isMember?: number;
  /** the number that people read and scan */
  no?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  reserveTime?: Date;
  @JsonProperty({ fromJson: fromJsonToDate })
  ageLockTime?: Date;
}
