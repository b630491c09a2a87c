import type { KIVScanPayMethod, PayMethod } from "../charge-codes";

/** The part of a payment or refund that uses one payment method. */
export class CombinedPayItem {
  constructor(
    readonly payMode?: PayMethod,
    readonly paySubMode?: KIVScanPayMethod,
    readonly amount?: number,
    /** the patient's card, or what else an outside payment method requires */
    readonly thirdPartyPayCardId?: string,
    /** the payments to which a refund goes back */
    readonly transactionIds?: string[],
    /** the payment code scanned from the payer's phone */
    readonly authCode?: string,
    readonly memberCardPassword?: string,
  ) {}
}
