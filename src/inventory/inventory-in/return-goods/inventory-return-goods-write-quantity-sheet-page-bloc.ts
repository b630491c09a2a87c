/*
 * Turns the chosen lines of a stock-in order into a return. The line objects hold the quantities:
 * the constructor presets them, edits write into them, and finishing filters, checks and sends
 * them over the given road. The state holds just the remark and the review flag, so a change to a
 * line needs a call of update before the page shows it. A refusal leads to a new look at what is
 * left, while success sets isMade and closes the page with true.
 */
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { isNotZero } from "@/data/settings/switches";
import { OrderRequest, userAgrees } from "@/inventory/orders/sheet/order-requests";
import { isRefused } from "@/net/refusal";
import { ClinicAgent } from "@/user-center/clinic-agent";
import type { InventoryInSheetPageDetails, InventoryInSheetPageDetailsItem } from "../data/stock-in-orders";
import { StockInBloc } from "../stock-in-bloc";
import { loadWhatIsLeft, type ReturnRoad } from "./return-road";

export interface ReturnOptions {
  inInfo: InventoryInSheetPageDetails;
  /** lines of `inInfo`; their counts change in place */
  selectList: readonly InventoryInSheetPageDetailsItem[];
  road: ReturnRoad;
}

export class State {
  /** Whether the head office has to approve its clinics' stock-out orders. */
  stockOutChainReview = false;
  comment: string | undefined;
}

/**
 * Missing values count as 0. Returning 5 of 5 is allowed, 6 of 5 is not, and 1 is too much if the
 * rest is unknown. The page uses the same check to mark a row.
 */
export const exceedsWhatIsLeft = ({ returnCount = 0, returnLeft = 0 }: InventoryInSheetPageDetailsItem): boolean =>
  returnCount > returnLeft;

class _EventInit extends BlocEvent {}
class _EventUpdatePackageCount extends BlocEvent {
  constructor(
    readonly medicine: InventoryInSheetPageDetailsItem,
    /** in the line's `returnUnit` */
    readonly count: number | undefined,
  ) {
    super();
  }
}
class _EventUpdateComment extends BlocEvent {
  constructor(readonly comment: string) {
    super();
  }
}
class _EventFinishInventoryOut extends BlocEvent {}
class _EventBackPage extends BlocEvent {}

/** Lets the user enter the quantities to return. At first, everything that is left is returned. */
export class InventoryReturnGoodsWriteQuantitySheetPagBloc extends StockInBloc<State> {
  protected readonly innerState = new State();
  private readonly request = new OrderRequest();
  /**
   * Set once the order exists. It blocks a second order and ends the unsaved work.
   */
  private isMade = false;

  constructor(private readonly options: ReturnOptions) {
    super();
    for (const line of options.selectList) line.countReturnLeft();
    void this.dispatch(new _EventInit());
  }

  requestUpdatePackageCount(line: InventoryInSheetPageDetailsItem, count: number | undefined): Promise<void> {
    return this.dispatch(new _EventUpdatePackageCount(line, count));
  }
  requestUpdateComment(comment: string): Promise<void> {
    return this.dispatch(new _EventUpdateComment(comment));
  }
  requestFinishInventoryOut(): Promise<void> {
    return this.dispatch(new _EventFinishInventoryOut());
  }
  requestBackPage(): Promise<void> {
    return this.dispatch(new _EventBackPage());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    // not the kept settings: the head office may have changed the rule today
    const config = await ClinicAgent.getInventoryChainConfig().catchIgnore();
    // The page takes its texts from this flag, but finishing doesn't read it, so a slow or failed
    // request for the settings doesn't hold up the return.
    this.innerState.stockOutChainReview = isNotZero(config?.chainReview?.stockOutChainReview);
    this.update();
  }

  @actionEvent(_EventUpdatePackageCount)
  protected _mapEventUpdatePackageCount({ medicine, count }: _EventUpdatePackageCount): void {
    medicine.setReturnCount(count);
    this.update();
  }

  @actionEvent(_EventUpdateComment)
  protected _mapEventUpdateComment({ comment }: _EventUpdateComment): void {
    this.innerState.comment = comment;
    this.update();
  }

  @actionEvent(_EventFinishInventoryOut)
  protected async _mapEventFinishInventoryOut(): Promise<void> {
    const { inInfo, selectList, road } = this.options;
    // Lines without a quantity are left out, not refused: 3, 0 and an empty field give an order
    // with one line.
    const lines = selectList.filter(({ returnCount }) => returnCount);
    if (this.isMade) return;
    // One line above its rest stops the whole order, so nothing is sent in part. The empty list
    // needs its own check, because some is false for it.
    if (lines.length === 0 || lines.some(exceedsWhatIsLeft)) {
      void Toast.show(lines.length === 0 ? "请填写退货数量" : "退货数量不能超过可退数量", { warning: true });
      return;
    }
    try {
      const returned = lines.map(({ goods, returnPackageCount: packageCount, returnPieceCount: pieceCount }) => ({
        goods,
        packageCount,
        pieceCount,
      }));
      // A function, so that the order isn't sent before make calls it. The remark is read at that
      // moment too.
      const send = () => road.send(inInfo, lines, this.innerState.comment);
      // Without a success the page stays open and keeps the quantities.
      if (!(await this.request.make(returned, road.orders, send))) return;
      this.finish();
      void Toast.show("创建成功", { success: true });
    } catch (error) {
      await showConfirmDialog("提示", errorSummary(error));
      // Other errors say nothing about the stock, so the lines are read again after a refusal
      // only.
      if (isRefused(error)) await this.readWhatIsLeft();
    }
  }

  /** A colleague may have taken some of the goods meanwhile. The quantities that the user has entered stay. */
  private async readWhatIsLeft(): Promise<void> {
    const { inInfo, selectList } = this.options;
    // If loading fails, the list is empty and the lines keep the rest they had.
    const { list = [] } = (await loadWhatIsLeft(inInfo.id!).catchIgnore()) ?? {};
    for (const line of selectList) {
      // Kept aside because countReturnLeft chooses the whole rest again. If the user entered 4 and
      // the rest fell from 5 to 3, the line gets its 4 back and exceeds the rest, so finishing is
      // stopped until the user lowers it.
      const { returnCount } = line;
      line.returnLeft = list.find(({ id }) => id === line.id)?.returnLeft ?? line.returnLeft;
      line.countReturnLeft();
      line.setReturnCount(returnCount);
    }
    this.update();
  }

  private finish(): void {
    // Must come before closing, so that hasUnsavedWork is already false by then.
    this.isMade = true;
    closePageOf(this, true);
  }

  /** The quantities count as unsaved work even if the user hasn't changed them. */
  override get hasUnsavedWork(): boolean {
    return !this.isMade;
  }

  @actionEvent(_EventBackPage)
  protected async _mapEventBackPage(): Promise<void> {
    // Leaving now would drop the page while its order may still be created, and the opener
    // wouldn't learn of it.
    if (this.request.isRunning) return;
    if (await userAgrees("返回上一步（选择出库药品/物资）,已填写的退货数量将清空")) closePageOf(this);
  }
}
