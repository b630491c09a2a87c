import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import type { PayMethod } from "./charge-codes";

/** One payment or refund of a sheet. */
export class ChargeTransaction {
  id?: string;
  /** of the clinic's settings */
  payModeId?: string;
  payMode?: PayMethod;
  payModeName?: string;
  paySubMode?: number;
  paySubModeName?: string;
  payModeDisplayName?: string;
  amount?: number;
  refundedAmount?: number;
  /** of a card payment, the parts from gifts and from what the patient paid in */
  presentAmount?: number;
  principalAmount?: number;
  /** cash taken and given back */
  income?: number;
  change?: number;
  /** still to pay afterwards */
  needPay?: number;
  changePayMode?: PayMethod;
  changePayModeName?: string;
  paySource?: number;
  chargeType?: number;
  isPaidback?: number;
  isRefunded?: number;
  @JsonProperty({ fromJson: fromJsonToDate })
  created?: Date;
  thirdPartyPayTransactionId?: string;
  thirdPartyPayCardId?: string;
  thirdPartyPayInfo?: Record<string, unknown>;
}

/** What the line of a registration fee charges. */
export class ChargeRegistrationInfo {
  id?: string;
  registrationFormId?: string;
  registrationSheetId?: string;
  patientOrderId?: string;
  clinicId?: string;
  patientId?: string;
  doctorId?: string;
  doctorName?: string;
  departmentId?: string;
  departmentName?: string;
  consultingRoomId?: string;
  consultingRoomName?: string;
  fee?: number;
  costUnitPrice?: number;
  type?: number;
  status?: number;
  payStatus?: number;
  expire?: number;
  orderNo?: number;
  /** 1: an appointment */
  isReserved?: number;
  reserveDate?: string;
  reserveShift?: number;
  reserveStart?: string;
  reserveEnd?: string;
}
