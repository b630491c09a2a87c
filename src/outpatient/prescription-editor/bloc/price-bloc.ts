import { EditorBloc } from "./editor-bloc";
import * as events from "./editor-events";

/** What the prescription costs. Prices are the service's. */
export abstract class PriceBloc extends EditorBloc {
  /** Shows the batches from which the medicines come. */
  requestCheckGoodsBatchInfo(): void {
    void this.dispatch(new events._EventCheckGoodsBatchInfo());
  }
}
