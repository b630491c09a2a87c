/** How a parcel with medicines travelled. */
export class PrescriptionFormLogisticsTraceRsp {
  companyName?: string;
  /** the courier's number of the parcel */
  deliveryOrderNo?: string;
  /** the latest first */
  traces?: { time?: string; content?: string }[];
}
