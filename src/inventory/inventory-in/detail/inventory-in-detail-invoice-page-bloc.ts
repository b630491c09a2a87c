/*
 * Turns the taps on an order's page into dialogs, changes of a draft and calls to the stock-in
 * service. Every request method only dispatches an event; the handler mapped to it reads the
 * shared state and does the work. Changes to a draft stay in memory until it is submitted, and are
 * recorded in the state's hasChanged. Steps that write to the service go through send, which loads
 * the order again afterwards and tells the caller whether the step was accepted. Steps that move
 * the order to a new status pass through decide first, which can look the status up if the answer
 * was lost.
 */
import { errorToStr } from "@/base-business/error-text";
import { ShowInputDialog } from "@/base-ui/dialog/input-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { newsOf } from "@/bloc/page-news";
import { InventoryMedicineSearchPage } from "@/inventory/inventory-goods/list/inventory-medicine-search-page";
import { announced } from "@/inventory/orders/data/order-calls";
import { showRefusal, userInsists, warningCodes } from "@/inventory/orders/dialogs/order-refusal";
import { insisting, userAgrees } from "@/inventory/orders/sheet/order-requests";
import { delivered } from "@/net/refusal";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { chooseOne } from "../choose-one";
import { InventoryInAgent } from "../data/inventory-in-agent";
import { InventoryInDetailStatus as Status } from "../data/stock-in-codes";
import { InventoryMedicineItem } from "../data/stock-in-drafts";
import type { InventoryInSheetPageDetails, InventoryInSheetPageDetailsItem } from "../data/stock-in-orders";
import { InventoryInMedicineEditPage } from "../line-editor/inventory-in-medicine-edit-page";
import { receivableGoods } from "../receivable-goods";
import { InventoryReturnGoodsSelectMedicinePage } from "../return-goods/inventory-return-goods-select-medicine-page";
import { StockInOrderBloc } from "../stock-in-order-bloc";
import { SupplierSelectList } from "../supplier/supplier-select-list";
import { State } from "./detail-state";
import { countDetail, editedLine } from "./draft-lines";
import { InStockConformDialog, InStockReviewDialog } from "./review-dialogs";

class _EventModifySupplier extends BlocEvent {}
class _EventModifyOutOrderNo extends BlocEvent {}
class _EventSelectMultiplePharmacy extends BlocEvent {}
/**
 * The flag tells approval (true) from refusal (false), so both buttons share one handler.
 */
class _EventReviewOrderPrev extends BlocEvent {
  constructor(readonly pass: boolean) {
    super();
  }
}
/**
 * Inherits the flag, but is a class of its own so that confirming gets a different handler from
 * reviewing.
 */
class _EventConfirmOrderPrev extends _EventReviewOrderPrev {}
class _EventRevokeOrder extends BlocEvent {}
class _EventQuickSkipReturnGoods extends BlocEvent {}
class _EventModifyInventoryInItem extends BlocEvent {
  constructor(readonly item: InventoryInSheetPageDetailsItem) {
    super();
  }
}
class _EventAddMedicine extends BlocEvent {}
class _EventModifyComment extends BlocEvent {
  constructor(readonly text: string) {
    super();
  }
}
class _EventSubmit extends BlocEvent {}
class _EventBackPage extends BlocEvent {}

/** Shows an order that was submitted or saved on the service. */
export class InventoryInDetailInvoicePageBloc extends StockInOrderBloc<State> {
  /**
   * The handlers change this one object in place, so each change has to be followed by update() to
   * be shown.
   */
  protected readonly innerState = new State();
  private readonly request = new OneRequest(this);

  constructor(private readonly orderId: string) {
    super();
    // a colleague may decide about the order meanwhile
    newsOf()
      .subscribe(() => void this.requestReload())
      .addToDisposableBag(this);
  }

  requestModifySupplier(): Promise<void> {
    return this.dispatch(new _EventModifySupplier());
  }
  requestModifyOutOrderNo(): Promise<void> {
    return this.dispatch(new _EventModifyOutOrderNo());
  }
  requestSelectMultiplePharmacy(): Promise<void> {
    return this.dispatch(new _EventSelectMultiplePharmacy());
  }
  requestReviewOrder(pass: boolean): Promise<void> {
    return this.dispatch(new _EventReviewOrderPrev(pass));
  }
  requestConfirmOrder(pass: boolean): Promise<void> {
    return this.dispatch(new _EventConfirmOrderPrev(pass));
  }
  requestRevokeOrder(): Promise<void> {
    return this.dispatch(new _EventRevokeOrder());
  }
  /** Some of the goods go back to the supplier. */
  requestQuickSkipReturnGoods(): Promise<void> {
    return this.dispatch(new _EventQuickSkipReturnGoods());
  }

  /** Opens a line: to be changed in a draft, else to be read. */
  requestModifyInventoryInItem(item: InventoryInSheetPageDetailsItem): Promise<void> {
    return this.dispatch(new _EventModifyInventoryInItem(item));
  }
  requestAddMedicine(): Promise<void> {
    return this.dispatch(new _EventAddMedicine());
  }
  requestModifyComment(text: string): Promise<void> {
    return this.dispatch(new _EventModifyComment(text));
  }
  /** Sends a draft as an order. */
  requestSubmit(): Promise<void> {
    return this.dispatch(new _EventSubmit());
  }
  requestBackPage(): Promise<void> {
    return this.dispatch(new _EventBackPage());
  }

  /**
   * Both requests run at the same time. If the order can't be loaded the whole call fails, while a
   * failure of the settings is ignored. The settings are stored before the order is returned,
   * because the rights in the state are worked out from both.
   */
  protected async loadOrder(): Promise<InventoryInSheetPageDetails> {
    const [order, config] = await Promise.all([
      InventoryInAgent.getInventoryInSheetDetails({ id: this.orderId }),
      // not the kept settings: the head office may have changed today who reviews orders
      ClinicAgent.getInventoryChainConfig().catchIgnore(),
    ]);
    // Falls back to the kept settings if no fresh ones arrived. With neither, stockInChainReview
    // is undefined and canUpdate stays false.
    this.innerState.pharmacyInfoConfig = config ?? userCenter.inventoryClinicConfig;
    return order;
  }

  @actionEvent(_EventModifySupplier)
  protected async _mapEventModifySupplier(): Promise<void> {
    // These are getters, so destructuring fixes their values before the dialog opens. Whether the
    // change stays in the draft or goes to the service is thus decided by the state at the tap.
    const { detail, canUpdate, canAddMoreMedicine } = this.innerState;
    if (!detail || !(canUpdate || canAddMoreMedicine)) return;
    const supplier = await SupplierSelectList.show({
      supplier: { id: detail.supplierId, name: detail.supplier },
      pharmacyType: detail.pharmacy?.type ?? 0,
      showConfirmBtn: true,
    });
    // Picking the same supplier again ends here too; otherwise a draft would count as changed
    // without a difference.
    if (!supplier || supplier.id === detail.supplierId) return;
    const { id: supplierId, name } = supplier;
    // The three members must change together: submitting checks supplierId, while the page shows
    // the name in supplier.
    if (canAddMoreMedicine) return this.changeDraft({ supplierId, supplier: name, supplierObj: supplier });
    await this.putRight({ supplierId });
  }

  @actionEvent(_EventModifyOutOrderNo)
  protected async _mapEventModifyOutOrderNo(): Promise<void> {
    const { detail, canAddMoreMedicine } = this.innerState;
    const value = detail?.outOrderNo;
    const outOrderNo = await ShowInputDialog.show({ title: "随货单号", value, placeholder: "请填写", maxLength: 50 });
    // Compares with undefined instead of testing for a truthy value, so an empty text counts as an
    // input and can clear an existing number.
    if (outOrderNo === undefined || outOrderNo === value) return;
    if (canAddMoreMedicine) return this.changeDraft({ outOrderNo });
    await this.putRight({ outOrderNo });
  }

  @actionEvent(_EventSelectMultiplePharmacy)
  protected async _mapEventSelectMultiplePharmacy(): Promise<void> {
    const state = this.innerState;
    // An earlier choice wins over the room in the order, so opening the list again marks what was
    // picked last.
    const current = state.entryPharmacy ?? state.detail?.pharmacy;
    const chosen = await chooseOne("入库库房", state.pharmacyList, ({ no }) => no === current?.no);
    // The choice is only remembered here and travels with the confirmation. Leaving the list
    // without choosing keeps the earlier one.
    if (chosen) state.entryPharmacy = chosen;
    this.update();
  }

  @actionEvent(_EventReviewOrderPrev)
  protected async _mapEventReviewOrderPrev({ pass }: _EventReviewOrderPrev): Promise<void> {
    const verdict = await InStockReviewDialog.show({ pass, content: this.innerState.operation });
    if (!verdict) return;
    // The first argument is the status expected afterwards: refusing sends false and expects
    // Status.refused. It matters only if the answer gets lost.
    await this.decide(pass ? Status.pass : Status.refused, () =>
      InventoryInAgent.reviewStockInOrder(this.orderId, pass, verdict.comment),
    );
  }

  @actionEvent(_EventConfirmOrderPrev)
  protected async _mapEventConfirmOrderPrev({ pass }: _EventConfirmOrderPrev): Promise<void> {
    // The room is read before the dialog opens. If none was chosen, entryPharmacy is undefined and
    // no room number is passed on.
    const { operation, entryPharmacy } = this.innerState;
    const verdict = await InStockConformDialog.show({ pass, content: operation });
    if (!verdict) return;
    await this.decide(pass ? Status.pass : Status.refused, () =>
      InventoryInAgent.confirmStockInOrder(this.orderId, pass, verdict.comment, entryPharmacy?.no),
    );
  }

  @actionEvent(_EventRevokeOrder)
  protected async _mapEventRevokeOrder(): Promise<void> {
    if (!(await userAgrees("是否确认撤回该申请，撤回后单据将失效"))) return;
    // A revocation that wasn't accepted ends here, so the page stays open and no success is
    // reported.
    if (!(await this.decide(Status.revoke, () => InventoryInAgent.putInStockOrderRevoke(this.orderId)))) return;
    closePageOf(this);
    void Toast.show("撤回成功", { success: true });
  }

  @actionEvent(_EventQuickSkipReturnGoods)
  protected async _mapEventQuickSkipReturnGoods(): Promise<void> {
    // The reload isn't awaited, so the goods are selected from the order as it is in the state
    // now.
    void this.requestReload();
    const { detail } = this.innerState;
    if (detail) await InventoryReturnGoodsSelectMedicinePage.show(detail);
  }

  @actionEvent(_EventModifyInventoryInItem)
  protected async _mapEventModifyInventoryInItem({ item }: _EventModifyInventoryInItem): Promise<void> {
    const { detail, canAddMoreMedicine } = this.innerState;
    const line = InventoryMedicineItem.fromOrderLine(item);
    const isYiBaoCollect = detail?.extendData?.isYiBaoCollect;
    const result = await InventoryInMedicineEditPage.editItem(line, {
      isEditOnline: !canAddMoreMedicine,
      isYiBaoCollect,
    });
    if (!result) return;
    // A result without newItem means that the line was deleted. The empty array makes flatMap drop
    // it: of the lines a, b, c, deleting b leaves a, c, and editing b gives a, the new b, c. The
    // line is found by identity, so the event has to carry the very object from detail.list.
    const replaced = result.newItem ? [editedLine(result.newItem, item)] : [];
    this.changeDraft({ list: (detail?.list ?? []).flatMap((one) => (one === item ? replaced : one)) });
  }

  @actionEvent(_EventAddMedicine)
  protected async _mapEventAddMedicine(): Promise<void> {
    const { detail } = this.innerState;
    // Limits the search to goods that can be received, in the store room of the order.
    const searchParams = { ...receivableGoods, pharmacyNo: detail?.pharmacy?.no };
    const goodsInfo = await InventoryMedicineSearchPage.show({ searchParams });
    if (!goodsInfo) return;
    const line = Object.assign(new InventoryMedicineItem(), { goodsInfo });
    const isYiBaoCollect = detail?.extendData?.isYiBaoCollect;
    const result = await InventoryInMedicineEditPage.editItem(line, { isYiBaoCollect });
    // editedLine gets no previous line here, so the new one has no stored version and changesOf
    // reports no changes for it.
    if (result?.newItem) this.changeDraft({ list: [...(detail?.list ?? []), editedLine(result.newItem)] });
  }

  @actionEvent(_EventModifyComment)
  protected _mapEventModifyComment({ text }: _EventModifyComment): void {
    // The comment is kept beside the loaded order instead of in it. The flag hasChangeComment
    // tells a comment that was emptied from one that was never touched.
    Object.assign(this.innerState, { comment: text, hasChangeComment: true, hasChanged: true });
    this.update();
  }

  @actionEvent(_EventSubmit)
  protected async _mapEventSubmit(): Promise<void> {
    const { detail, comment, hasChangeComment, canAddMoreMedicine } = this.innerState;
    if (!detail || !canAddMoreMedicine) return;
    // Only the first fault is shown, the missing supplier before the missing lines.
    const fault = (!detail.supplierId && "请选择供应商") || (!detail.list?.length && "请添加入库药品");
    if (fault) return void Toast.show(fault, { warning: true });
    // If the comment wasn't touched, Object.assign receives false and adds nothing, so the request
    // keeps what toPutInStockOrderDetailReq put there.
    const order = Object.assign(detail.toPutInStockOrderDetailReq(), hasChangeComment && { comment });
    // A second attempt reuses the same request object and only sets forceSubmit on it.
    const send = (forceSubmit?: 1) => InventoryInAgent.putInStockOrderDetail(Object.assign(order, { forceSubmit }));
    if (!(await this.send(send, warningCodes))) return;
    closePageOf(this);
    void Toast.show("提交成功", { success: true });
  }

  override get hasUnsavedWork(): boolean {
    return this.innerState.hasChanged;
  }

  @actionEvent(_EventBackPage)
  protected async _mapEventBackPage(): Promise<void> {
    // Without changes the page closes at once; if the user declines, it stays open with the draft
    // intact.
    if (this.hasUnsavedWork && !(await userAgrees("返回后，未提交的修改将丢失"))) return;
    closePageOf(this);
  }

  /**
   * Corrects the supplier or the delivery note. The service always needs both, and a colleague may have corrected the
   * other one meanwhile.
   */
  private putRight(correction: Pick<InventoryInSheetPageDetails, "supplierId" | "outOrderNo">): Promise<boolean> {
    const { orderId: id } = this;
    return this.send(async () => {
      // The correction is spread last so that it wins over the values just read. If the service
      // holds supplier A and note 12, a correction of the note to 13 sends A and 13.
      const { supplierId, outOrderNo } = await InventoryInAgent.getInventoryInSheetDetails({ id });
      await InventoryInAgent.updateInventoryInOrderInfo({ id, supplierId, outOrderNo, ...correction });
    });
  }

  private changeDraft(changes: Partial<InventoryInSheetPageDetails>): void {
    const state = this.innerState;
    if (!state.detail) return;
    // Changes the loaded order itself, so the totals have to be counted again whenever the lines
    // are replaced. Two lines costing 12.5 and 7.5 give an amount of 20; without the recount the
    // page would keep the old sum. Callers must therefore pass a new list instead of altering the
    // present one.
    Object.assign(state.detail, changes);
    if (changes.list) countDetail(state.detail);
    state.hasChanged = true;
    this.update();
  }

  /** Sends a step that gives the order a new status. If the answer gets lost, the status tells whether it was done. */
  private decide(reached: Status, step: () => Promise<unknown>): Promise<boolean> {
    // Asks the service for the present status. Undefined means that the expected status wasn't
    // found, so the step can't be taken as done.
    const lookUp = async () => {
      const { status } = await InventoryInAgent.getInventoryInSheetDetails({ id: this.orderId });
      if (status !== reached) return undefined;
      return announced(Promise.resolve(true), InventoryInAgent.InventoryInPublisher);
    };
    // The service's own answer is replaced by true, so that a normal answer and a successful
    // look-up give the same result.
    return this.send(() => delivered(() => step().then(() => true), lookUp));
  }

  /**
   * Sends a step and returns whether it was accepted. The order is always loaded again, because a colleague may have
   * changed it. `warnings`: codes of refusals that the user can ignore.
   */
  private async send(step: (forceSubmit?: 1) => Promise<unknown>, warnings: readonly number[] = []): Promise<boolean> {
    // The reload follows success and failure alike. Since finally waits for the promise it gets,
    // the attempt ends only when the reload has ended, and callers go on after that.
    const attempt = (forceSubmit?: 1) =>
      this.request.complete("正在提交", () => step(forceSubmit).finally(() => this.requestReload()));
    try {
      // The await is needed: without it a rejection would leave the method past the catch below,
      // and callers would get an error instead of false.
      return await insisting(attempt, warnings, userInsists);
    } catch (error) {
      await showRefusal(error, errorToStr);
      return false;
    }
  }
}
