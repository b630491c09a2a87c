import Big from "big.js";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { subtract } from "@/data/goods/quantities";

export class State {
  /** the price before any change */
  receivablePrice = 0;
  /** the price of now, or the one typed last; none while its field is empty */
  baseComputeValue: number | undefined = 0;
  /** in percent of `baseComputeValue`: 90 means 90 % of it */
  discount?: number | undefined;
  useDiscount = false;

  get feeAfterAdjust(): number | undefined {
    const { baseComputeValue, discount = 100, useDiscount } = this;
    if (baseComputeValue === undefined || !useDiscount) return baseComputeValue;
    return new Big(baseComputeValue).times(discount).div(100).round(2).toNumber();
  }

  get adjustFee(): number | undefined {
    const { feeAfterAdjust } = this;
    return feeAfterAdjust === undefined ? undefined : subtract(feeAfterAdjust, this.receivablePrice);
  }

  clone(): State {
    return Object.assign(new State(), this);
  }
}

class _EventUpdateFee extends BlocEvent {
  constructor(readonly fee: number | undefined) {
    super();
  }
}
class _EventUpdateDiscount extends BlocEvent {
  constructor(readonly discount: number | undefined) {
    super();
  }
}

export class ChargePayAdjustFeeDialogBloc extends WorkingStateBloc<State> {
  protected readonly innerState = new State();

  /** The state must be complete from the start, because an input with the focus doesn't show later prices. */
  constructor(receivableSrcPrice: number, currentPrice: number) {
    super();
    this.innerState.receivablePrice = receivableSrcPrice;
    this.innerState.baseComputeValue = currentPrice;
  }

  requestUpdateFee(fee: number | undefined) {
    return this.dispatch(new _EventUpdateFee(fee));
  }
  requestUpdateDiscount(discount: number | undefined) {
    return this.dispatch(new _EventUpdateDiscount(discount));
  }

  private async *change(values: Partial<State>): AsyncIterable<State> {
    yield Object.assign(this.innerState, values).clone();
  }

  @actionEvent(_EventUpdateFee)
  protected _mapEventUpdateFee({ fee }: _EventUpdateFee) {
    return this.change({ baseComputeValue: fee, discount: undefined, useDiscount: false });
  }

  @actionEvent(_EventUpdateDiscount)
  protected _mapEventUpdateDiscount({ discount }: _EventUpdateDiscount) {
    return this.change({ discount, useDiscount: true });
  }
}
