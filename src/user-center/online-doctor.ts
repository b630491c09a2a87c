import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { isNotZero } from "@/data/settings/switches";

/** Adds missing seconds. Undefined for anything but a time of day. */
function toTimeOfDay(value: unknown): string | undefined {
  const [, minute, second = ":00"] = /^(\d\d:\d\d)(:\d\d)?$/.exec(String(value)) ?? [];
  return minute && minute + second;
}

/** A doctor's state for online consultations. Times of day are "HH:mm:ss". */
export class GetOnlineDoctorStatusRsp {
  /** 1: online */
  status?: number;
  /** 1: offers online consultations */
  isOnlineDoctor?: number;
  /** 1: goes online and offline automatically at the times below */
  autoOnlineEnable?: number;
  @JsonProperty({ fromJson: toTimeOfDay })
  autoOnlineStartTime?: string;
  @JsonProperty({ fromJson: toTimeOfDay })
  autoOnlineEndTime?: string;
  /** 1: online prescriptions carry the doctor's electronic signature */
  prescriptionUseCa?: number;

  get canPrescriptionUseCa(): boolean {
    return isNotZero(this.prescriptionUseCa);
  }
}

/** Tells when a doctor has read the terms of the electronic signature. */
export class GetIsCaSignatureReadRsp {
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;

  get isFirstOnlineConsultation(): boolean {
    return !this.created;
  }
}
