/** The stations of a parcel with medicines. */
export class PrescriptionFormLogisticsTraceRsp {
  companyName?: string;
  /** the courier's tracking number */
  deliveryOrderNo?: string;
  /** latest first */
  traces?: { time?: string; content?: string }[];
}
