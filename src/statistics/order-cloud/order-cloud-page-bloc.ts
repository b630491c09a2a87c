/*
 * Holds the query and the three reports of the order cloud page, and decides which of them a
 * change loads again. The `request` methods dispatch events; a handler first writes the change to
 * the state and then fires triggers. That order matters, because a trigger loads with the state it
 * finds. Answers return to the state one report at a time.
 */
import { Subject, switchMap } from "rxjs";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { newsOf } from "@/bloc/page-news";
import { userCenter } from "@/user-center/user-center";
import { IncomeTrendStatType, type TrendPoint, trendPoints, trendQuery } from "../data/income-trend";
import { OrderCloudAgent } from "../data/order-cloud-agent";
import type { OrderCloudReq, OrderProductSale, OrderSummaryInfo } from "../data/order-cloud-records";
import { queryOf } from "../filter/stat-filter";
import { shopQueryOf } from "./order-cloud-filters";

/** One of the page's reports. Each has its own loading state and error. */
export interface Report<T> {
  /**
   * Kept while the report loads again, but gone after a failure, because the error replaces the
   * whole report.
   */
  data?: T | undefined;
  loading: boolean;
  error?: unknown;
}

interface Reports {
  orderSummaryData: Report<OrderSummaryInfo>;
  orderCloudSaleTopData: Report<OrderProductSale[]>;
  orderCloudDailyRevenueList: Report<TrendPoint[]>;
}

export interface State extends Reports {
  paramOptions: OrderCloudReq;
  incomeTrendLabelType: IncomeTrendStatType;
}

class _EventInit extends BlocEvent {}
class _EventUpdateIncomeTrendLabelType extends BlocEvent {
  constructor(readonly type: IncomeTrendStatType) {
    super();
  }
}
class _EventUpdateFilter extends BlocEvent {
  constructor(
    readonly filters: Filters,
    /** whether the platform or shop was changed, not the period */
    readonly isOtherFilter: boolean,
  ) {
    super();
  }
}

export class OrderCloudPageBloc extends Bloc<State> {
  private readonly _orderActualPriceTrend = this.triggerOf("orderCloudDailyRevenueList", async (state) => {
    const type = state.incomeTrendLabelType;
    // `trendQuery` is spread last so that its fields win over those of the page's query.
    return trendPoints(type, await OrderCloudAgent.getActualPriceTrend({ ...state.paramOptions, ...trendQuery(type) }));
  });
  private readonly _orderProductSaleTop = this.triggerOf("orderCloudSaleTopData", ({ paramOptions }) =>
    OrderCloudAgent.getProductSaleTop(paramOptions),
  );
  private readonly _orderSummary = this.triggerOf("orderSummaryData", ({ paramOptions }) =>
    OrderCloudAgent.getOrderSummary(paramOptions),
  );

  /** worked out for each load, because "today" has to be another day tomorrow */
  private period = () => {
    const { date = new Date() } = this.params;
    return { beginDate: date, endDate: date };
  };

  constructor(private readonly params: { date?: Date | undefined } = {}) {
    super();
    // News reloads the reports with the shop and period chosen so far. The subscription ends with
    // the bloc.
    newsOf()
      .subscribe(() => this.requestReload())
      .addToDisposableBag(this);
    // The initial state says "loading" but requests nothing, so without this call the cards would
    // wait forever.
    this.requestReload();
  }

  /**
   * Calls `period`, which is a field, so it must not run before the fields of this class are set.
   */
  override initialState(): State {
    const { clinic } = userCenter;
    // The clinic's own id is used unless one of the two flags is set. Without a clinic the id is
    // empty too.
    const clinicId = clinic?.isChainAdminClinic || clinic?.isNormalClinic ? "" : (clinic?.clinicId ?? "");
    return {
      paramOptions: { ...this.period(), clinicId },
      incomeTrendLabelType: IncomeTrendStatType.recentMonth,
      orderSummaryData: { loading: true },
      orderCloudSaleTopData: { loading: true },
      orderCloudDailyRevenueList: { loading: true },
    };
  }

  requestReload(): void {
    void this.dispatch(new _EventInit());
  }
  requestUpdateIncomeTrendLabelType(type: IncomeTrendStatType): void {
    void this.dispatch(new _EventUpdateIncomeTrendLabelType(type));
  }
  requestUpdateFilter(filters: Filters, isOtherFilter: boolean): void {
    void this.dispatch(new _EventUpdateFilter(filters, isOtherFilter));
  }

  /** Returns a trigger that loads a report. Answers to earlier requests are ignored. */
  private triggerOf<Name extends keyof Reports>(name: Name, load: (state: State) => Promise<Reports[Name]["data"]>) {
    // Reads the state when called, not when the load began. Otherwise a slow answer would undo
    // what the other reports have stored in the meantime.
    const show = (report: Report<unknown>) => this.emitState({ ...this.currentState, [name]: report });
    const trigger = new Subject<void>();
    trigger
      .pipe(
        switchMap(() => {
          // Carries the old data over, so that the figures don't disappear during a reload.
          show({ data: this.currentState[name].data, loading: true });
          // A rejection becomes an ordinary value here. As an error it would end the stream, and
          // later calls of `next` would load nothing.
          return load(this.currentState).then(
            (data) => ({ data, loading: false }),
            (error: unknown) => ({ error, loading: false }),
          );
        }),
      )
      .subscribe(show)
      .addToDisposableBag(this);
    return trigger;
  }

  @actionEvent(_EventInit)
  protected _mapEventInit(): void {
    // Renews just the dates; clinic, platform and shop stay as chosen.
    this.emitState({ ...this.currentState, paramOptions: { ...this.currentState.paramOptions, ...this.period() } });
    this._orderActualPriceTrend.next();
    this._orderProductSaleTop.next();
    this._orderSummary.next();
  }

  @actionEvent(_EventUpdateIncomeTrendLabelType)
  protected _mapEventUpdateIncomeTrendLabelType({ type }: _EventUpdateIncomeTrendLabelType): void {
    this.emitState({ ...this.currentState, incomeTrendLabelType: type });
    this._orderActualPriceTrend.next();
  }

  @actionEvent(_EventUpdateFilter)
  protected _mapEventUpdateFilter({ filters, isOtherFilter }: _EventUpdateFilter): void {
    // Replaces the function and not merely the dates, since a later reload calls `period` again
    // and would otherwise return to the initial day. Has to precede the next line, which already
    // uses it.
    if (!isOtherFilter) this.period = () => periodOf(filters);
    // A shop query contains both keys even if they are undefined. Going from shop "a" back to
    // "all" therefore overwrites `mallId` with undefined instead of leaving "a" in the query.
    const change = isOtherFilter ? shopQueryOf(filters) : this.period();
    this.emitState({ ...this.currentState, paramOptions: { ...this.currentState.paramOptions, ...change } });
    // the trend has a period of its own
    if (isOtherFilter) this._orderActualPriceTrend.next();
    this._orderProductSaleTop.next();
    this._orderSummary.next();
  }
}

function periodOf(selection: Filters): Pick<OrderCloudReq, "beginDate" | "endDate"> {
  // Without a range, or with one end missing, the current day fills the gap.
  const { start = new Date(), end = new Date() } = queryOf(selection).timeRange ?? {};
  return { beginDate: start, endDate: end };
}
