import { JsonProperty } from "@/common-base-module/json-mapper";

/** A doctor's signing certificate. */
export class SupervisionSccaDoctorCaInfoBody {
  doctorId?: string;
  /** 0 normal, 1 cancelled */
  status?: number;
  /** number of the doctor's identity card */
  cardNumber?: string;
  caBeginDate?: string;
  caEndDate?: string;
  validDays?: number;
  certBase64?: string;
  certP7?: string;
  certSerialnumber?: string;

  get isExpired(): boolean {
    return (this.validDays ?? 0) <= 0;
  }
}

/** The answer of the regulator's certificate service about a doctor. */
export class SupervisionSccaDoctorCaInfoRsp {
  @JsonProperty({ type: SupervisionSccaDoctorCaInfoBody })
  body?: SupervisionSccaDoctorCaInfoBody;
  /** 0 bound, 1 expired or invalid, absent when no certificate is bound */
  resultCode?: number;
  resultMsg?: string;
  success?: boolean;

  get isAlreadyBound(): boolean {
    return this.resultCode === 0;
  }
  get isExpired(): boolean {
    return this.resultCode === 1;
  }
  get isUnbound(): boolean {
    return this.resultCode === undefined;
  }
}
