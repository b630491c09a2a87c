/*
 * Keeps the prices in step with the prescription. A change goes through ordersChanged, which
 * raises the calculating flag and feeds a stream; after a pause of 300 ms the stream asks the
 * service and applies the answer to the state. The batches are fetched apart from this, on
 * request, and shown on a page of their own.
 */
import { Subject, switchMap, timer } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { OneRequest } from "@/base-ui/toast/one-request";
import { actionEvent } from "@/bloc/bloc";
import type { MedicineUsage } from "../../data/medicine-usage-params";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { EditorBloc, type MedicineAddOptions } from "./editor-bloc";
import { editorPages as pages } from "./editor-pages";
import * as events from "./medicine-add-events";
import { batchesOf, wantedOf } from "./medicine-batches";
import { sheetWith, takePrices, toForm } from "./prescription-form";

/** What the prescription costs. Prices are the service's; this device only asks for others. */
export abstract class PriceBloc extends EditorBloc {
  protected readonly slowStep = new OneRequest();
  private readonly orderChanges = new Subject<void>();

  constructor(options: MedicineAddOptions) {
    super(options);
    // Changes at 0 and 200 ms lead to one request, at 500 ms. A change during a request doesn't
    // stop it, but its answer is no longer applied.
    this.orderChanges
      // an answer that a change has overtaken is dropped
      .pipe(switchMap(() => timer(300).pipe(switchMap(() => this._calculatePrice()))))
      .subscribe((apply) => {
        apply();
        this.innerState.calculating = false;
        this.update();
      })
      .addToDisposableBag(this);
  }

  /** Shows the batches from which the medicines come. */
  requestCheckGoodsBatchInfo(): void {
    void this.dispatch(new events._EventCheckGoodsBatchInfo());
  }

  /** Goods, amounts or pharmacies: the prices follow. */
  protected ordersChanged(): void {
    this.innerState.calculating = true;
    this.changed();
    this.orderChanges.next();
  }

  /**
   * Answers a function instead of writing the outcome itself, so that an overtaken request leaves
   * no prices or error behind.
   */
  private async _calculatePrice(): Promise<() => void> {
    const { innerState } = this;
    const form = toForm(innerState);
    innerState.calculateFailed = undefined;
    // The empty function still reaches the subscriber, which lowers the calculating flag.
    if (!form) return () => {};
    try {
      const priced = await OutpatientAgent.chargeCalculate(sheetWith(innerState, form, this.options.departmentId));
      return () => takePrices(innerState, priced);
    } catch (error) {
      // The failure is handed on as a value: an error in the stream would end the subscription,
      // and later changes would get no prices.
      return () => {
        innerState.calculateFailed = error;
      };
    }
  }

  /** A price that was bargained for another amount doesn't hold. */
  protected _clearAdjustmentFee(usage: MedicineUsage): void {
    Object.assign(usage, {
      unitPrice: undefined,
      totalPrice: undefined,
      fractionPrice: undefined,
      expectedTotalPrice: undefined,
    });
  }

  @actionEvent(events._EventCheckGoodsBatchInfo)
  protected async _mapEventCheckGoodsBatchInfo(): Promise<void> {
    try {
      const batches = await this.slowStep.run("正在加载", () => batchesOf(wantedOf(this.innerState)));
      if (batches && batches.length > 0) await pages.batches(batches);
    } catch (error) {
      await showConfirmDialog("加载失败", errorSummary(error));
    }
  }
}
