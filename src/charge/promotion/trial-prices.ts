import { catchError, defer, type Observable, of, Subject, switchMap } from "rxjs";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { ChargeCalculateRspData } from "../data/charge-calculation";
import type { ChargeInvoiceDetailData } from "../data/charge-records";
import { calculatingPrice } from "../utils/sheet-calculation";

/** Asks what a sheet would cost with other offers, and leaves the sheet alone. */
export class TrialPrices {
  private readonly trials = new Subject<ChargeInvoiceDetailData>();

  /**
   * The calculated prices; undefined after a failure. Answers are dropped if another calculation was started meanwhile.
   */
  readonly answers: Observable<ChargeCalculateRspData | undefined> = this.trials.pipe(
    switchMap((trial) => defer(() => calculatingPrice(trial)).pipe(catchError(() => of(undefined)))),
  );

  constructor(private readonly sheet: ChargeInvoiceDetailData) {}

  with(change: (trial: ChargeInvoiceDetailData) => void): void {
    const trial = JsonMapper.copy(this.sheet);
    change(trial);
    this.trials.next(trial);
  }
}
