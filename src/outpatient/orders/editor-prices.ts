import { Subject } from "rxjs";
import { latestOnly } from "@/bloc/latest-only";
import type { DisposableBag } from "@/common-base-module/disposable";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { OutpatientAgent } from "../data/outpatient-agent";
import { takePrices } from "./calculated-prices";

interface PricedState {
  /** Whether prices are being calculated. */
  calculating?: boolean;
  /** Set if the last calculation has failed, so that the prices are out of date. */
  calculateFailed?: unknown;
}

/** An editor whose orders the service prices. */
interface Editor extends DisposableBag {
  update(): void;
}

/** Has the service calculate what the orders in an editor cost, as soon as the doctor pauses. */
export class EditorPrices {
  private readonly changes = new Subject<void>();

  constructor(
    private readonly editor: Editor,
    private readonly state: PricedState,
    /** the sheet with the orders as they are now; undefined if there are none */
    private readonly sheetNow: () => Promise<OutpatientInvoiceDetail | undefined>,
    private readonly take = (priced: OutpatientInvoiceDetail, sheet: OutpatientInvoiceDetail) =>
      takePrices(sheet, priced),
  ) {
    this.changes
      .pipe(latestOnly(() => this.calculate(), 300))
      .subscribe((apply) => {
        apply();
        state.calculating = false;
        editor.update();
      })
      .addToDisposableBag(editor);
  }

  /** Call it after each change on which prices depend. */
  ask(): void {
    this.state.calculating = true;
    this.editor.update();
    this.changes.next();
  }

  private async calculate(): Promise<() => void> {
    const { state } = this;
    state.calculateFailed = undefined;
    const sheet = await this.sheetNow();
    if (!sheet) return () => {};
    if (sheet.expectedTotalPrice != null) sheet.adjustmentFee = undefined;
    try {
      const priced = await OutpatientAgent.chargeCalculate(sheet);
      return () => this.take(priced, sheet);
    } catch (error) {
      return () => {
        state.calculateFailed = error;
      };
    }
  }
}
