import type { KIVScanPayMethod, PayMethod } from "../charge-codes";

/** One pay mode's share of a payment or a refund. */
export class CombinedPayItem {
  constructor(
    readonly payMode?: PayMethod,
    readonly paySubMode?: KIVScanPayMethod,
    readonly amount?: number,
    /** the patient card, or whatever else the outside mode pays with */
    readonly thirdPartyPayCardId?: string,
    /** the payments that a refund goes back to */
    readonly transactionIds?: string[],
    /** the code that the cashier scanned from the payer's phone */
    readonly authCode?: string,
    readonly memberCardPassword?: string,
  ) {}
}
