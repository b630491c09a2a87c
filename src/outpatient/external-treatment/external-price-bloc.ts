import { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { expectPrice } from "../data/prescription/line-bargaining";
import type { PrescriptionExternalForm, PrescriptionFormItem } from "../data/prescription/prescription-forms";
import type { ExternalEditorOptions } from "../invoice/bloc/sheet-pages";
import { EditorPrices } from "../orders/editor-prices";
import { linesOfForm } from "../utils/sheet-forms";
import { identify } from "./external-lines";
import { ScrollToViewState, State } from "./external-state";

/** The part of the editor that holds the form and has the service calculate its price. */
export abstract class ExternalPriceBloc extends DeferredUpdateBloc<State> {
  protected readonly innerState: State;
  protected hasChanged = false;
  protected readonly prices: EditorPrices;

  constructor(readonly pageProps: ExternalEditorOptions) {
    super();
    this.innerState = new State(pageProps.formDetail);
    this.prices = new EditorPrices(this, this.innerState, () => this.sheetToPrice());
  }

  /** Leaving the page hands the changes to the opener, but they would be lost if the host closes. */
  override get hasUnsavedWork(): boolean {
    return this.hasChanged;
  }

  override get written(): PrescriptionExternalForm | undefined {
    if (!this.hasChanged) return undefined;
    const form = JsonMapper.copy(this.innerState.formDetail);
    // herbs that were chosen before the type was changed
    if (!form.isSelfPrepared) for (const line of linesOfForm(form)) line.externalGoodsItems = undefined;
    return form;
  }

  protected showLine(line: PrescriptionFormItem): void {
    this.innerState.currentFocusItem = line;
    this.emitState(ScrollToViewState.fromState(this.innerState));
  }

  protected changed(): void {
    this.hasChanged = true;
    this.update();
  }

  /**
   * Call it after each change, with the lines whose prices have to be calculated again. It clears the bargained total,
   * which was agreed for other amounts.
   */
  protected ordersChanged(...items: PrescriptionFormItem[]): void {
    const { formDetail } = this.innerState;
    identify(formDetail);
    Object.assign(formDetail, { expectedTotalPrice: undefined, isTotalPriceChanged: undefined });
    for (const item of items) {
      expectPrice(item, {});
      // the bargained price of a unit still applies to another amount
      Object.assign(item, { totalPrice: undefined, expectedUnitPrice: item.unitPrice });
    }
    this.changed();
    this.prices.ask();
  }

  private async sheetToPrice(): Promise<OutpatientInvoiceDetail | undefined> {
    const { items, formDetail } = this.innerState;
    if (items.length === 0) return undefined;
    return Object.assign(this.pageProps.outpatientDetail, { prescriptionExternalForms: [formDetail] });
  }
}
