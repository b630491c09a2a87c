import type { PayMethod } from "../../../src/charge/data/charge-codes";
import type { Clinic } from "../people/people";

// What reports are made of. Entries know no sheets, so that years whose sheets are gone read like today.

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
  /** the patient's id; of a buyer without a name the bill's */
  customer: string;
  /** the doctor, or who has made the sale */
  biller?: Person | undefined;
  /** who has entered it in the biller's name */
  writer?: Person | undefined;
  department?: string | undefined;
  /** the visit, whose registration fee may have a bill of its own */
  orderId?: string | undefined;
}

export interface BilledLine {
  goodsId: string;
  name: string;
  unit: string | undefined;
  /** what the patient has kept */
  count: number;
  feeType: string;
}

export const registrationFee = "挂号费";

/** What a payment has brought in for one line of its bill. Of a refund it is negative. */
export interface Earning extends Entry {
  bill: Bill;
  line: BilledLine;
  amount: number;
  payMode: PayMethod;
  cashier?: Person | undefined;
  /** of a member's card: how much of 1 came from what the clinic had added as a gift */
  giftShare: number;
  /** one of the two sides of a debt that was repaid: they add up to nothing */
  isRepayment?: boolean | undefined;
}

/** Somebody was seen by a doctor, has bought something, has left a ward, or was examined. */
export interface Custom extends Entry {
  bill: Bill;
  isReturnVisit?: boolean;
  prescriptionCount?: number;
  /** a check-up that an employer has booked */
  isOfGroup?: boolean;
}

/** A place with a doctor. */
export interface Booking extends Entry {
  doctorId: string | undefined;
  state: "waiting" | "seen" | "returned" | "lapsed";
  fee: number;
}

/** One goods that went over the pharmacy's counter. */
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

/** A patient has come to a ward. */
export interface Admission extends Entry {
  ward: string;
  /** absent: he is still there */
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
