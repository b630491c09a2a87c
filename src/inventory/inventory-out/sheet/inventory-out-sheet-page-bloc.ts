/*
 * Runs a stock-out order's sheet, from filling in a new order to having it confirmed, reviewed or
 * revoked. A request method wraps its arguments in an event, and the handler marked with that
 * event's class does the work on the shared `order`. Most handlers change the order through
 * `edit`, while finishing goes through `submit` and approval through `decide`, all inherited from
 * the base class. Adding goods, opening a line and starting with given goods meet in `editLine`,
 * which asks for the quantities in a dialog.
 */
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { DepartmentUserInfo } from "@/inventory/data/department-user-info";
import { InventoryMedicineSearchPage } from "@/inventory/inventory-goods/list/inventory-medicine-search-page";
import { type Organ, organName } from "@/inventory/orders/data/organ-name";
import type { InventoryOutSheetList } from "@/inventory/orders/data/take-out-order";
import { pickClinic } from "@/inventory/orders/dialogs/pick-clinic";
import { userAgrees } from "@/inventory/orders/sheet/order-requests";
import { OrderSheetBloc, type SheetSource } from "@/inventory/orders/sheet/order-sheet-bloc";
import { TakeOutDialog } from "@/inventory/orders/take-out/take-out-dialog";
import { userCenter } from "@/user-center/user-center";
import { lineRow, pickingUserRow, putLine, removeLine } from "../../orders/take-out/take-out-lines";
import { InventoryOutAgent } from "../data/inventory-out-agent";
import { InventoryOutDraftManage } from "../data/inventory-out-draft-manage";
import { InventoryOutStatus, InventoryOutType } from "../data/stock-out-codes";
import { InventoryOutSheetDetails } from "../data/stock-out-orders";
import { changedLineRequest, draftRequest, orderRequest, returnRequest } from "../data/stock-out-requests";
import { InventoryOutSheetState } from "./inventory-out-sheet-state";
import { InStockOutConformCancelDialog, InStockOutPassRefuseDialog } from "./review-dialogs";

/** The page's options. Besides the source, they are the initial values of a new order. */
export interface InventoryOutSheetOptions extends SheetSource {
  /**
   * When left out, `newOrder` makes a `frmLoss` order.
   */
  type?: InventoryOutType | undefined;
  /**
   * When given, `didOpen` opens the take-out dialog for these goods straight away.
   */
  goodsInfo?: GoodsInfo | undefined;
}

class _EventFinishInventoryOut extends BlocEvent {}
class _EventSelectClinics extends BlocEvent {}
class _EventAddInventoryOutGoods extends BlocEvent {}
class _EventChangeComment extends BlocEvent {
  constructor(readonly comment: string) {
    super();
  }
}
class _EventSelectPickingUser extends BlocEvent {
  constructor(readonly user: DepartmentUserInfo) {
    super();
  }
}
class _EventOpenItemTap extends BlocEvent {
  constructor(readonly item: InventoryOutSheetList) {
    super();
  }
}
class _EventConfirmInventoryOut extends BlocEvent {
  constructor(readonly pass: boolean) {
    super();
  }
}
/**
 * Carries the same `pass` flag as a confirmation, but has its own class because handlers are bound
 * to event classes, and a review calls another dialog and another request.
 */
class _EventReviewInventoryOut extends _EventConfirmInventoryOut {}

export class InventoryOutSheetPageBloc extends OrderSheetBloc<InventoryOutSheetDetails, InventoryOutSheetState> {
  protected override readonly localDrafts = InventoryOutDraftManage.inventoryOutDraftManageInstance;
  protected override readonly onlineDrafts = InventoryOutAgent.onlineDrafts;
  /**
   * Handed over as a bare function, so when it is called through this field `this` is not
   * `InventoryOutAgent`.
   */
  protected override readonly loadOrder = InventoryOutAgent.getInventoryOutSheetOrderDetails;
  protected override readonly draftRequest = draftRequest;
  protected override readonly orderChanges = InventoryOutAgent.inventoryOutStatusPublisher;
  protected override readonly endStates = { refused: InventoryOutStatus.refused, revoked: InventoryOutStatus.revoke };

  /**
   * `options` and the fields above are set only after `super` returns, so the base constructor
   * must not call `newOrder` or `didOpen`, which read them.
   */
  constructor(private readonly options: InventoryOutSheetOptions) {
    super(new InventoryOutSheetState(), options);
  }

  requestFinishInventoryOut(): Promise<void> {
    return this.dispatch(new _EventFinishInventoryOut());
  }
  requestSelectClinics(): Promise<void> {
    return this.dispatch(new _EventSelectClinics());
  }
  requestSelectPickingUser(user: DepartmentUserInfo): Promise<void> {
    return this.dispatch(new _EventSelectPickingUser(user));
  }
  requestChangeComment(text: string): Promise<void> {
    return this.dispatch(new _EventChangeComment(text));
  }
  requestAddGoods(): Promise<void> {
    return this.dispatch(new _EventAddInventoryOutGoods());
  }
  requestOpenItem(item: InventoryOutSheetList): Promise<void> {
    return this.dispatch(new _EventOpenItemTap(item));
  }
  /** The clinic confirms or cancels. */
  requestConfirm(pass: boolean): Promise<void> {
    return this.dispatch(new _EventConfirmInventoryOut(pass));
  }
  requestReview(pass: boolean): Promise<void> {
    return this.dispatch(new _EventReviewInventoryOut(pass));
  }

  /**
   * The order starts at the employee's own clinic. Without a clinic, the `?? {}` leaves the
   * organ's fields undefined instead of throwing, and `roomOf` then treats it like the own clinic.
   */
  protected override newOrder(): InventoryOutSheetDetails {
    const { clinicId: id, name, shortName } = userCenter.clinic ?? {};
    const { type = InventoryOutType.frmLoss } = this.options;
    const fromOrgan = { id, name, shortName };
    return Object.assign(new InventoryOutSheetDetails(), {
      type,
      fromOrgan,
      pharmacy: this.roomOf(fromOrgan),
      list: [],
    });
  }

  /** The store room for a new order. For another clinic it isn't known here, so the service chooses it. */
  private roomOf(organ: Organ | undefined): PharmacyListItem | undefined {
    // With own clinic c1, an organ c2 gives undefined, while c1, or an organ without an id, goes
    // on to the room lookup.
    if (organ?.id && organ.id !== userCenter.clinic?.clinicId) return undefined;
    return this.innerState.rooms.roomFor("enableLossOutInOnlyView");
  }

  /**
   * Settles the store room before the dialog opens, because `editLine` passes the room's number to
   * it. Orders that already exist keep the room they came with, and a new order keeps its room as
   * long as `rooms` still has it.
   */
  protected override async didOpen(): Promise<void> {
    const { isCreate, rooms } = this.innerState;
    const { pharmacy } = this.order;
    // a service may keep drafts without their store room
    if (isCreate && (!pharmacy || rooms.lacks(pharmacy.no))) {
      this.order.pharmacy = this.roomOf(this.order.fromOrgan);
      // The assignment doesn't go through `edit`, so the change has to be announced here.
      this.update();
    }
    if (this.options.goodsInfo) await this.editLine(this.options.goodsInfo);
  }

  protected override revoke({ id }: InventoryOutSheetDetails): Promise<unknown> {
    return InventoryOutAgent.putRevokeInventoryOutSheet(id!);
  }

  /**
   * Replaces only the first comment, the one that the page shows. With comments a and b, the text
   * x gives x and b, and an order without comments gets x alone.
   */
  @actionEvent(_EventChangeComment)
  protected async _mapEventChangeComment({ comment: content }: _EventChangeComment): Promise<void> {
    this.edit((order) => {
      order.comment = [{ content }, ...(order.comment ?? []).slice(1)];
    });
  }

  /**
   * Department and employee are set in one edit, so the order can't hold an employee together with
   * another one's department.
   */
  @actionEvent(_EventSelectPickingUser)
  protected async _mapEventSelectPickingUser({ user }: _EventSelectPickingUser): Promise<void> {
    this.edit((order) => {
      order.toOrgan = { id: user.departmentId, name: user.departmentName };
      order.toUser = { id: user.employeeId, name: user.employeeName };
    });
  }

  @actionEvent(_EventSelectClinics)
  protected async _mapEventSelectClinics(): Promise<void> {
    const { fromOrgan, list } = this.order;
    const chosen = await pickClinic({ chosenId: fromOrgan?.id });
    // Closing the dialog or choosing the same clinic again must not empty the list.
    if (!chosen || chosen.id === fromOrgan?.id) return;
    // counts and batches were chosen from the other clinic's stock
    if (list?.length && !(await userAgrees("更换门店后，已添加的药品将清空"))) return;
    // The store room changes together with the clinic, since a room belongs to one clinic. It
    // becomes undefined unless the choice is the employee's own clinic.
    const content = { fromOrgan: chosen, pharmacy: this.roomOf(chosen), list: [] };
    // `Object.assign` returns the order itself, so `countSummary` runs on it after the list has
    // been emptied.
    this.edit((order) => Object.assign(order, content).countSummary());
  }

  /**
   * Searches only the order's own clinic and room, so the stock on display is the stock that the
   * goods will leave. The choice goes to `editLine` without a line, which means adding.
   */
  @actionEvent(_EventAddInventoryOutGoods)
  protected async _mapEventAddInventoryOutGoods(): Promise<void> {
    const { fromOrgan, pharmacy } = this.order;
    const goods = await InventoryMedicineSearchPage.show({
      searchParams: { clinicId: fromOrgan?.id, pharmacyNo: pharmacy?.no, withStock: "1" },
      displayStock: true,
      // Undefined means that there is no objection to choosing the goods.
      objection: ({ hasInventoryStock }) => (hasInventoryStock ? undefined : "当前药品库存为0，不可出库"),
    });
    if (goods) await this.editLine(goods);
  }

  /**
   * Lines can be opened while creating or confirming, as `canEditLines` decides. A line without
   * goods has nothing to give the dialog and stays closed.
   */
  @actionEvent(_EventOpenItemTap)
  protected async _mapEventOpenItemTap({ item }: _EventOpenItemTap): Promise<void> {
    if (this.innerState.canEditLines && item.goods) await this.editLine(item.goods, item);
  }

  @actionEvent(_EventFinishInventoryOut)
  protected async _mapEventFinishInventoryOut(): Promise<void> {
    const { order, innerState, onlineDrafts } = this;
    // A receiver is required only for picking orders and is asked for before the goods. If a
    // picking order lacks both, the employee is told of the receiver first. With everything
    // present the expression is false and the order goes on.
    const missing =
      innerState.isPicking && !order.toUser?.id ? "请选择领用人" : !order.list?.length && "请添加出库药品";
    if (missing) return this.tellMissing(missing, pickingUserRow);
    // Built once, so sending again with `forceSubmit` set to 1 repeats the same request.
    const request = orderRequest(order);
    // The draft's id travels with the order, so only returns need to remove their online draft
    // afterwards. It is undefined if the order didn't come from one.
    const send = (forceSubmit?: 1) =>
      InventoryOutAgent.postInventoryOutSheet({ ...request, outOrderDraftId: order.__onlineDraft?.id, forceSubmit });
    const { type } = order;
    // A return goes out by `sendReturn`, which takes no `forceSubmit`. Its draft is removed only
    // once the sheet has closed, and a failed removal is ignored because the return itself already
    // exists.
    await this.submit(innerState.isReturn ? () => this.sendReturn() : send, {
      type,
      latest: (query) => InventoryOutAgent.getInventoryOutList({ ...query, type }),
    });
    // the service doesn't know the draft from which a return was made
    if (this.isClosed && innerState.isReturn && order.__onlineDraft)
      await onlineDrafts.remove(order.__onlineDraft.id).catchIgnore();
  }

  /**
   * The loaded draft isn't used. Loading matters for its failure, which ends the method before a
   * second return is posted.
   */
  private async sendReturn(): Promise<void> {
    const { order, onlineDrafts } = this;
    // refuses if a colleague has already submitted the draft
    if (order.__onlineDraft) await onlineDrafts.load(order.__onlineDraft.id);
    await InventoryOutAgent.postFinishRevert(returnRequest(order));
  }

  /**
   * Chooses among three requests. Cancelling sends no lines, even if quantities were corrected
   * before. Confirming an unchanged order sends only the decision, and confirming a changed one
   * sends its lines too.
   */
  @actionEvent(_EventConfirmInventoryOut)
  protected async _mapEventConfirmInventoryOut({ pass }: _EventConfirmInventoryOut): Promise<void> {
    const result = await InStockOutConformCancelDialog.show({ pass });
    if (!result) return;
    const { id = "", lastModifiedDate, list = [] } = this.order;
    const decision = { comment: result.comment ?? "", lastModifiedDate };
    await this.decide(pass ? "passed" : "refused", () => {
      if (!pass) return InventoryOutAgent.putCancelInventoryOutSheet(id, decision);
      if (!this.innerState.hasChange) return InventoryOutAgent.putConfirmInventoryOutSheet(id, decision);
      // Sends the whole list, including lines that were not corrected.
      return InventoryOutAgent.putConfirmModifyInventoryOutSheet(id, {
        ...decision,
        list: list.map(changedLineRequest),
      });
    });
  }

  @actionEvent(_EventReviewInventoryOut)
  protected async _mapEventReviewInventoryOut({ pass }: _EventReviewInventoryOut): Promise<void> {
    const { id = "", lastModifiedDate, list, fromOrgan } = this.order;
    const result = await InStockOutPassRefuseDialog.show({ pass, reviewOrgan: organName(fromOrgan) });
    if (!result) return;
    const verdict = { comment: result.comment ?? "", lastModifiedDate, list, pass };
    // Both verdicts use this request, whatever its name says. The `pass` flag inside `verdict`
    // tells them apart.
    await this.decide(pass ? "passed" : "refused", () => InventoryOutAgent.putRefuseInventoryOutSheet(id, verdict));
  }

  /**
   * Without `line` the dialog adds goods, with it the dialog changes that line. Someone confirming
   * an order can correct a quantity but can't delete the line or choose other batches. A return
   * keeps its batches even while it is being created.
   */
  private async editLine(goods: GoodsInfo, line?: InventoryOutSheetList): Promise<void> {
    const { isCreate, isReturn, canViewPrice } = this.innerState;
    const answer = await TakeOutDialog.show({
      title: "药品出库",
      goods,
      line,
      clinicId: this.order.fromOrgan?.id,
      pharmacyNo: this.order.pharmacy?.no,
      canModifyBatch: isCreate && !isReturn,
      isWriteOff: isCreate && this.order.type === InventoryOutType.frmLoss,
      canDelete: isCreate && !!line,
      canViewPrice,
    });
    // An empty answer means that the dialog was closed and changes nothing. After an addition or a
    // change, `putLine` yields the line's position, from which `lineRow` makes the row name to
    // scroll to.
    if (answer === "delete") this.edit((order) => removeLine(order, line));
    else if (answer) this.edit((order) => this.scrollRequests.next(lineRow(putLine(order, goods, answer, line))));
  }
}
