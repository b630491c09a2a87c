/*
 * Opens, submits and decides a transfer between two clinics or between two store rooms of one
 * clinic. An order is either built by `newOrder` from the page's options or fetched by
 * `loadOrder`; `didOpen` then fills in sides and room before it loads stocks and batch names,
 * which depend on them. Submitting checks the order, asks about shortages and posts it. Deciding
 * takes the awaited step from the standpoint in the state, asks for the verdict in that step's
 * dialog and sends it with the order's content. The order is shared with the inherited editing
 * methods, which change it in place.
 */
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { nameBatches } from "@/inventory/orders/data/batch-names";
import { type Organ, organName } from "@/inventory/orders/data/organ-name";
import type { SheetSource } from "@/inventory/orders/sheet/order-sheet-bloc";
import { userCenter } from "@/user-center/user-center";
import { InventoryDraftManage } from "../data/inventory-draft-manage";
import { InventoryTransAgent } from "../data/inventory-trans-agent";
import { InventoryTransMode, InventoryTransStatusType, InventoryTransType } from "../data/transfer-codes";
import { InventoryTransOrderDetail } from "../data/transfer-orders";
import { orderContent, orderRequest } from "../data/transfer-requests";
import { TransConfirmDialog, TransConfirmInStockDialog, TransReviewDialog } from "./review-dialogs";
import { shortageTexts } from "./sheet-lines";
import { TransferEditBloc } from "./transfer-edit-bloc";
import { TransferSheetState } from "./transfer-sheet-state";

/** The page's options. Besides the source, they are the initial values of a new order. */
export interface TransferSheetProps extends SheetSource {
  transType?: InventoryTransMode | undefined;
  type?: InventoryTransType | undefined;
  /** the clinic's own store room; undefined means the one in which the employee works */
  pharmacyNo?: number | undefined;
  /** the other store room, for transfers within a clinic */
  otherPharmacyNo?: number | undefined;
}

function ownOrgan(): Organ {
  const { clinicId: id, name, shortName } = userCenter.clinic ?? {};
  return { id, name, shortName };
}

class _EventSubmitDetail extends BlocEvent {}
class _EventDecide extends BlocEvent {
  constructor(readonly pass: boolean) {
    super();
  }
}

/** Creates a transfer and sends its steps. */
export class InventoryTransDetailInvoiceBloc extends TransferEditBloc {
  /**
   * Field initialisers of a subclass run after `super()` returns, so the base constructor can't
   * read these members yet.
   */
  protected override readonly localDrafts = InventoryDraftManage.clinicInstance;
  protected override readonly onlineDrafts = InventoryTransAgent.onlineDrafts;
  protected override readonly draftRequest = orderRequest;
  protected override readonly orderChanges = InventoryTransAgent.InventoryTransPublisher;
  protected override readonly endStates = {
    refused: InventoryTransStatusType.refuse,
    revoked: InventoryTransStatusType.withDraw,
  };

  /**
   * `props` is assigned only after `super()` has returned. `newOrder` reads it, so the base
   * constructor must not call that method directly.
   */
  constructor(private readonly props: TransferSheetProps) {
    super(new TransferSheetState(), { ...props, pharmacy: { no: props.pharmacyNo } });
  }

  requestSubmitDetail(): Promise<void> {
    return this.dispatch(new _EventSubmitDetail());
  }
  /** Approves or refuses the step that the order is waiting for. */
  requestDecide(pass: boolean): Promise<void> {
    return this.dispatch(new _EventDecide(pass));
  }

  protected override async loadOrder(id: string): Promise<InventoryTransOrderDetail> {
    const order = await InventoryTransAgent.getTransOrderDetail(id);
    // A count of 0 from the service is kept; the totals are calculated here only if the count is
    // absent.
    if (order.count === undefined) order.countSummary();
    return order;
  }

  /**
   * Puts our clinic on one side and leaves the other open unless both belong to it. Without
   * options, the order is an outgoing transfer between clinics: `from` is ours, while `toOrgan`
   * and `inPharmacy` stay undefined until the user chooses. With `inStoreTransfer` and
   * `otherPharmacyNo` 2, both organs are our clinic, the goods leave our own room and `inPharmacy`
   * is room 2, or undefined if the configuration has no such room.
   */
  protected override newOrder(): InventoryTransOrderDetail {
    const {
      transType = InventoryTransMode.interStoreTransfer,
      type = InventoryTransType.transOut,
      otherPharmacyNo,
    } = this.props;
    const { pharmacyInfoConfig, rooms } = this.innerState;
    const own = rooms.roomFor("enableTransInOnlyView");
    const ours = { organ: ownOrgan(), pharmacy: own };
    const otherRoom = pharmacyInfoConfig?.localPharmacyList.find(({ no }) => no === otherPharmacyNo);
    const theirs = transType === InventoryTransMode.inStoreTransfer ? { ...ours, pharmacy: otherRoom } : undefined;
    const [from, to] = type === InventoryTransType.transOut ? [ours, theirs] : [theirs, ours];
    const sides = { fromOrgan: from?.organ, outPharmacy: from?.pharmacy, toOrgan: to?.organ, inPharmacy: to?.pharmacy };
    // Deserialising gives an instance of the class, so that methods such as `countSummary`, which
    // `putLine` calls, exist on a new order too.
    return JsonMapper.deserialize(InventoryTransOrderDetail, { transType, type, ...sides, list: [] });
  }

  protected override async didOpen(): Promise<void> {
    const { order } = this;
    // within a clinic, the service may name only the store rooms
    if (order.isInStore) for (const side of ["fromOrgan", "toOrgan"] as const) order[side] ??= ownOrgan();
    const { isCreate, rooms } = this.innerState;
    // The room may not be among those in `rooms`, and is then replaced. This must happen before
    // `refreshStocks`, which asks for the stock of the rooms named in the order.
    if (isCreate && rooms.lacks(order[order.authorSide]?.no)) {
      order[order.authorSide] = rooms.roomFor("enableTransInOnlyView");
      this.update();
    }
    const { list = [], fromOrgan, outPharmacy } = order;
    // Flattens the lines to one item per batch, each with its line's goods id: a line with two
    // batches gives two items, a line without batches none.
    const batches = list.flatMap(({ goodsId, batchs = [] }) =>
      batchs.map((entry) => ({ goodsId, id: entry.stockId, entry })),
    );
    // Stocks and names don't depend on each other, so they load side by side. An order without
    // lines needs neither.
    if (list.length > 0)
      await Promise.all([this.refreshStocks(), nameBatches(batches, fromOrgan?.id, outPharmacy?.no)]);
    // `refreshStocks` has its own update, but the names may arrive after it.
    this.update();
  }

  protected override revoke({ id, transType }: InventoryTransOrderDetail): Promise<unknown> {
    return InventoryTransAgent.putRevokeTransOrder(id!, transType);
  }

  protected override tellRevokeFailure(reason: string): void {
    void showConfirmDialog("提示", reason);
  }

  /**
   * Closing the dialog in another way than with the positive button keeps the draft.
   */
  protected override async askToDeleteDraft(): Promise<boolean> {
    return (await showQueryDialog("提示", "是否要删除此草稿？")) === DialogIndex.positive;
  }

  @actionEvent(_EventSubmitDetail)
  protected async _mapEventSubmitDetail(): Promise<void> {
    const { order } = this;
    // The first gap found gives the message, in the order issuing clinic, receiving clinic, lines.
    // If nothing is missing, the chain ends in a falsy value and submitting goes on.
    const missing =
      (!order.fromOrgan && "请选择调出门店") ||
      (!order.toOrgan && "请选择调入门店") ||
      (!order.list?.length && "请添加调拨药品");
    if (missing) return this.tellMissing(missing, "fromOrgan");
    const shortages = shortageTexts(order);
    // a request can be submitted without enough stock, because the issuing side decides
    const insists = shortages.length > 0 && !this.isIssuing ? 1 : undefined;
    if (
      shortages.length > 0 &&
      (await showQueryDialog("调出方库存不足", shortages.join("\n"), "继续提交")) !== DialogIndex.positive
    )
      return;
    // Built once, before `submit`, so that a repeated call of the callback sends the same request.
    // `insists` is merely the default of `forceSubmit`: a value passed by `submit` takes
    // precedence over it.
    const request = orderRequest(order);
    await this.submit(
      (forceSubmit = insists) =>
        InventoryTransAgent.postTransOrder({ ...request, transOrderDraftId: order.__onlineDraft?.id, forceSubmit }),
      {
        type: order.transType,
        latest: (query) => InventoryTransAgent.getTransOrderList({ ...query, transType: order.transType! }),
      },
    );
  }

  /**
   * Picks the step before the dialog opens, so the verdict goes to the step the user was asked
   * about. If no step is awaited or the dialog gives no result, nothing is sent.
   */
  @actionEvent(_EventDecide)
  protected async _mapEventDecide({ pass }: _EventDecide): Promise<void> {
    const { order } = this;
    const step = this.awaitedStep(pass);
    const result = await step?.ask();
    if (!step || !result) return;
    const body = {
      ...orderContent(order),
      pass,
      comment: result.comment ?? "",
      lastModifiedDate: order.lastModifiedDate,
    };
    await this.decide(pass ? "passed" : "refused", () => step.send(order.id!, body));
  }

  /**
   * Pairs the dialog of the awaited step with the service call that belongs to it, so the two
   * can't be mixed up. The conditions are tested from top to bottom and the first that holds wins.
   * `ask` is a function, so no dialog opens until the caller runs it.
   */
  private awaitedStep(pass: boolean) {
    const { canConfirmOut, canReview, canConfirmIn } = this.innerState.standpoint;
    const reviewOrgan = `审核通过后，由${organName(this.order.toOrgan)}确认入库`;
    if (canConfirmOut)
      return { ask: () => TransConfirmDialog.show({ pass }), send: InventoryTransAgent.putConfirmTransOrderOut };
    if (canReview)
      return {
        ask: () => TransReviewDialog.show({ pass, reviewOrgan }),
        send: InventoryTransAgent.putReviewTransOrder,
      };
    if (canConfirmIn)
      return { ask: () => TransConfirmInStockDialog.show({ pass }), send: InventoryTransAgent.putConfirmTransOrderIn };
    return undefined;
  }
}
