/*
 * Lets the user change the clinics, rooms, lines and remark of a transfer. Each request is
 * dispatched as an event, and its handler asks the user, then changes the shared order through
 * `edit`. A change of side clears the stock figures that belonged to the old side before it loads
 * new ones. Adding goods and pressing a line both end in `editLine`, which opens the editor for
 * our role and puts the result into the order with `putLine`.
 */
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { InventoryMedicineSearchPage } from "@/inventory/inventory-goods/list/inventory-medicine-search-page";
import { pickClinic } from "@/inventory/orders/dialogs/pick-clinic";
import { OrderSheetBloc } from "@/inventory/orders/sheet/order-sheet-bloc";
import { userCenter } from "@/user-center/user-center";
import { InventoryTransUtils } from "../data/inventory-trans-utils";
import {
  InventoryTransMedicineDetail,
  type InventoryTransOrderDetail,
  type PharmacySide,
} from "../data/transfer-orders";
import { withBatches } from "../line-editor/batch-rules";
import { InventoryTransMedicineModifyDialog } from "../line-editor/inventory-trans-medicine-modify-dialog";
import { InventoryTransMedicineModifyPage } from "../line-editor/inventory-trans-medicine-modify-page";
import { anyRoom } from "../transfer-texts";
import { forgetBatches, loadStocks, putLine } from "./sheet-lines";
import type { TransferSheetState } from "./transfer-sheet-state";

class _EventAddGood extends BlocEvent {}
class _EventModifyOrgan extends BlocEvent {}
class _EventModifyPharmacy extends BlocEvent {
  constructor(readonly side: PharmacySide) {
    super();
  }
}
class _EventModifyComment extends BlocEvent {
  constructor(readonly text: string) {
    super();
  }
}
class _EventModifyMedicineTransInfo extends BlocEvent {
  constructor(readonly medicine: InventoryTransMedicineDetail) {
    super();
  }
}

/** Edits the sides, lines and remark of a transfer. */
export abstract class TransferEditBloc extends OrderSheetBloc<InventoryTransOrderDetail, TransferSheetState> {
  requestAddGood(): Promise<void> {
    return this.dispatch(new _EventAddGood());
  }
  /** Lets the user choose the other clinic. */
  requestModifyOrgan(): Promise<void> {
    return this.dispatch(new _EventModifyOrgan());
  }
  requestModifyPharmacy(side: PharmacySide): Promise<void> {
    return this.dispatch(new _EventModifyPharmacy(side));
  }
  requestModifyComment(text: string): Promise<void> {
    return this.dispatch(new _EventModifyComment(text));
  }
  /**
   * Pass the line object from the order's list, not a copy: `editLine` recognises a listed line by
   * identity and offers deletion only for such a line.
   */
  requestModifyMedicineTransInfo(medicine: InventoryTransMedicineDetail): Promise<void> {
    return this.dispatch(new _EventModifyMedicineTransInfo(medicine));
  }

  /**
   * True if our clinic is the side that gives the goods. This decides which clinic can be chosen,
   * whether goods without stock are accepted and which line editor opens.
   */
  protected get isIssuing(): boolean {
    return this.innerState.standpoint.isTransOut;
  }

  /**
   * `loadStocks` writes straight into the lines, so the page has to be updated afterwards.
   */
  protected async refreshStocks(): Promise<void> {
    await loadStocks(this.order, this.order.list ?? []);
    this.update();
  }

  @actionEvent(_EventModifyComment)
  protected async _mapEventModifyComment({ text }: _EventModifyComment): Promise<void> {
    // The remark is a list, of which the page shows the first entry; the whole list is replaced by
    // one entry.
    this.edit((order) => Object.assign(order, { comment: [{ content: text }] }), true);
  }

  /**
   * Our own clinic is fixed, so the choice is for the opposite side and leaves our clinic out.
   */
  @actionEvent(_EventModifyOrgan)
  protected async _mapEventModifyOrgan(): Promise<void> {
    const [side, title] = this.isIssuing
      ? (["toOrgan", "选择调入门店"] as const)
      : (["fromOrgan", "选择调出门店"] as const);
    const chosenId = this.order[side]?.id;
    const organ = await pickClinic({ title, chosenId, exceptId: userCenter.clinic?.clinicId });
    // Cancelling or choosing the same clinic again changes nothing, which keeps the chosen
    // batches.
    if (organ && organ.id !== chosenId)
      await this.changeSide(this.isIssuing ? "inPharmacy" : "outPharmacy", { [side]: organ });
  }

  @actionEvent(_EventModifyPharmacy)
  protected async _mapEventModifyPharmacy({ side }: _EventModifyPharmacy): Promise<void> {
    const { order, innerState: state } = this;
    // the clinic that was asked may take the goods from all of its rooms, or spread them; the author has named his room
    const rooms = order.isInStore
      ? state.rooms.beside(order[order.authorSide])
      : [...(side === order.authorSide ? [] : [undefined]), ...state.rooms.choicesFor("enableTransInOnlyView")];
    // The page checks this too, but the handler must hold the rule for any request that reaches
    // it.
    if (!state.canModifyPharmacy(side)) return;
    const chosen = await showOptionsBottomSheet({
      title: side === "outPharmacy" ? "选择调出库房" : "选择调入库房",
      options: rooms.map((room) => (room ? (room.name ?? "") : anyRoom[side])),
      initialSelectIndexes: rooms.flatMap((room, index) => (room?.no === order[side]?.no ? [index] : [])),
    });
    // The options are in the same order as `rooms`, so the index fits both. With `[undefined, A,
    // B]`, index 0 gives undefined, which is a real choice and means any room. Cancelling falls
    // back to the current room, so the comparison below finds no change.
    const room = chosen ? rooms[chosen[0]!] : order[side];
    if (room?.no !== order[side]?.no) await this.changeSide(side, { [side]: room });
  }

  @actionEvent(_EventAddGood)
  protected async _mapEventAddGood(): Promise<void> {
    // goods are searched for in the issuing side's stock, so this side must be chosen first
    if (!this.order.fromOrgan) await this._mapEventModifyOrgan();
    // Read only now, because the choice of clinic above may just have set `fromOrgan`. If the user
    // cancelled it, the clinic is still missing and adding ends here.
    const { fromOrgan, outPharmacy, list = [] } = this.order;
    if (!fromOrgan) return;
    const goods = await InventoryMedicineSearchPage.show({
      searchParams: { clinicId: fromOrgan.id, pharmacyNo: outPharmacy?.no, withStock: "1" },
      displayStock: true,
      // Goods without stock are refused only when we issue them; a clinic that requests goods may
      // still ask for them.
      objection: ({ hasInventoryStock }) =>
        hasInventoryStock || !this.isIssuing ? undefined : "当前药品库存为0，不可调出",
    });
    if (!goods) return;
    // Goods already in the order open their existing line, so its quantities are kept and no
    // second line arises.
    const line = list.find(({ goodsId }) => goodsId === goods.id) ?? (await this.lookUp(() => this.newLine(goods)));
    if (line) await this.editLine(line);
  }

  @actionEvent(_EventModifyMedicineTransInfo)
  protected async _mapEventModifyMedicineTransInfo({ medicine }: _EventModifyMedicineTransInfo): Promise<void> {
    if (this.innerState.canEditLines) await this.editLine(medicine);
  }

  /**
   * The new side is set first, so that the reload asks for the right stock. The old figures must
   * be cleared, because `loadStocks` keeps what is known when loading fails, and the stock of the
   * former room would stay. Batches belong to the issuing room, so only a change on that side
   * drops them: a line of 3 packages from two batches then becomes one batch of 3 without a stock
   * id.
   */
  private async changeSide(side: PharmacySide, members: Partial<InventoryTransOrderDetail>): Promise<void> {
    this.edit((order) => {
      Object.assign(order, members);
      if (side === "outPharmacy") forgetBatches(order);
      for (const line of order.list ?? []) line[side === "outPharmacy" ? "fromOrganStock" : "toOrganStock"] = undefined;
    });
    await this.refreshStocks();
  }

  /**
   * When we request goods, the line starts with a single batch that has an estimated cost price
   * but no stock id. When we issue them, no price is looked up here. The line is passed to
   * `loadStocks` by itself, since it isn't in the order's list yet.
   */
  private async newLine(goods: GoodsInfo): Promise<InventoryTransMedicineDetail> {
    const { fromOrgan, outPharmacy } = this.order;
    const line = JsonMapper.deserialize(InventoryTransMedicineDetail, { goodsId: goods.id, goods });
    const [stocks] = await Promise.all([
      this.isIssuing
        ? []
        : InventoryAgent.getGoodsInfoBatches(goods.id!, false, fromOrgan?.id, outPharmacy?.no).catchIgnore(),
      loadStocks(this.order, [line]),
    ]);
    return withBatches(line, [{ outPackageCostPrice: InventoryTransUtils.stocksCostPrice(stocks) }]);
  }

  /**
   * The issuing side gets the full page, which is told the clinic and room to take from; the
   * requesting side gets the smaller dialog.
   */
  private async editLine(detail: InventoryTransMedicineDetail): Promise<void> {
    const { canViewPrice, stockTransDiffPrice, isCreate } = this.innerState;
    const { fromOrgan, outPharmacy, list = [] } = this.order;
    const isListed = list.includes(detail);
    const edited = this.isIssuing
      ? await InventoryTransMedicineModifyPage.show({
          detail,
          clinicId: fromOrgan?.id,
          pharmacyNo: outPharmacy?.no,
          canViewPrice,
          stockTransDiffPrice,
          isCreate,
          canDelete: isListed,
        })
      : await InventoryTransMedicineModifyDialog.show({ detail, canDelete: isListed });
    // No result means that the editor was left without a change to save, so the order stays as it
    // is.
    if (!edited) return;
    this.edit((order) => putLine(order, edited));
    // `putLine` may have removed a line without batches, and then there is nothing to scroll to.
    if (edited.batchs?.length) this.scrollRequests.next(edited.goodsId!);
  }
}
