import type { PayMethod } from "../../../src/charge/data/charge-codes";
import type { Clinic } from "../people/people";

// The entries from which reports are made. They don't refer to sheets, so that earlier years can be reported without
// them.

export interface Person {
  id: string;
  name: string;
}

export interface Entry {
  clinic: Clinic;
  /** "yyyy-MM-dd" */
  day: string;
}

export type BillKind = "visit" | "sale" | "stay" | "check-up" | "other";

export interface Bill {
  id: string;
  kind: BillKind;
  /** the patient's id; for buyers without a name, that of the bill */
  customer: string;
  /** the doctor or the seller */
  biller?: Person | undefined;
  /** the employee who entered it for the biller */
  writer?: Person | undefined;
  department?: string | undefined;
  /** the visit, because its registration fee may be on another bill */
  orderId?: string | undefined;
}

export interface BilledLine {
  goodsId: string;
  name: string;
  unit: string | undefined;
  /** without refunded units */
  count: number;
  feeType: string;
}

export const registrationFee = "挂号费";

/** The part of a payment that belongs to one line of the bill; negative for refunds. */
export interface Earning extends Entry {
  bill: Bill;
  line: BilledLine;
  amount: number;
  payMode: PayMethod;
  cashier?: Person | undefined;
  /** for payments by member card: the share that came from bonus money */
  giftShare: number;
  /** one of the two entries for the repayment of a debt, which add up to 0 */
  isRepayment?: boolean | undefined;
}

/** A customer's visit, purchase, discharge or check-up. */
export interface Custom extends Entry {
  bill: Bill;
  isReturnVisit?: boolean;
  prescriptionCount?: number;
  /** a check-up that an employer has booked */
  isOfGroup?: boolean;
}

/** A registration. */
export interface Booking extends Entry {
  doctorId: string | undefined;
  state: "waiting" | "seen" | "returned" | "lapsed";
  fee: number;
}

/** A goods that a pharmacy has handed out. */
export interface HandedGoods extends Entry {
  employee: Person;
  sheetId: string;
  formId: string;
  goodsId: string;
  feeType: string;
}

export interface Treatment extends Entry {
  executorIds: string[];
  customer: string;
  goodsId: string;
  name: string;
  unit: string | undefined;
  count: number;
  amount: number;
}

/** A patient's admission to a ward. */
export interface Admission extends Entry {
  ward: string;
  /** undefined while he is still there */
  dischargeDay?: string | undefined;
  days: number;
}

export interface Book {
  earnings: Earning[];
  customs: Custom[];
  bookings: Booking[];
  handedGoods: HandedGoods[];
  treatments: Treatment[];
  admissions: Admission[];
}
