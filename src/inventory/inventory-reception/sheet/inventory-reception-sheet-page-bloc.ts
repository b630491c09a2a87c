/*
 * Runs the sheet of one stock order: it starts or loads the order, changes its two store rooms,
 * receiver and lines, submits it, and passes or refuses its later steps. The page calls a request
 * method, which either edits the order at once or dispatches an event to a handler. A handler
 * typically asks the user through a sheet, dialog or page, stops if there is no answer, and writes
 * the answer back through the inherited edit. The order and the state are shared with
 * OrderSheetBloc, which calls the overridden hooks and provides the submit and decide steps.
 */
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { DepartmentUserInfo } from "@/inventory/data/department-user-info";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { InventoryMedicineSearchPage } from "@/inventory/inventory-goods/list/inventory-medicine-search-page";
import { InventoryOutAgent } from "@/inventory/inventory-out/data/inventory-out-agent";
import { DepartmentAgent } from "@/inventory/orders/data/department-agent";
import type { Organ } from "@/inventory/orders/data/organ-name";
import { userAgrees } from "@/inventory/orders/sheet/order-requests";
import { OrderSheetBloc, type SheetSource } from "@/inventory/orders/sheet/order-sheet-bloc";
import { TakeOutDialog } from "@/inventory/orders/take-out/take-out-dialog";
import { lineRow, pickingUserRow, putLine, removeLine } from "@/inventory/orders/take-out/take-out-lines";
import { inUnits, piecesOfAll } from "@/inventory/orders/take-out/take-out-rules";
import { userCenter } from "@/user-center/user-center";
import { InventoryReceptionAgent } from "../data/inventory-reception-agent";
import { InventoryReceptionDraftManage } from "../data/inventory-reception-draft-manage";
import { InventoryReceptionOrderStatus, InventoryReceptionOrderType, isWrittenByGiver } from "../data/reception-codes";
import { InventoryReceptionOrderDetail, type InventoryReceptionOrderLine } from "../data/reception-orders";
import { mergedLines, orderRequest } from "../data/reception-requests";
import { InventoryReceptionRevertSelectMedicinePage } from "../revert/inventory-reception-revert-select-medicine-page";
import { BatchChoice } from "./batch-choice";
import { InventoryReceptionMedicineBatchPage } from "./inventory-reception-medicine-batch-page";
import { InventoryReceptionSheetState } from "./inventory-reception-sheet-state";
import {
  ReceptionReviewDialog,
  ReceptionStockInPassDialog,
  ReceptionStockOutPassDialog,
  ReceptionStockOutRefuseDialog,
} from "./review-dialogs";

/**
 * Both fields are fallbacks: type is read only when a new order is made, and organ only when a
 * loaded order comes without its own.
 */
export interface InventoryReceptionSheetOptions extends SheetSource {
  /** the type of a new order */
  type?: InventoryReceptionOrderType | undefined;
  /** the clinic of an order, as the list has it */
  organ?: Organ | undefined;
}

/**
 * With receiveIn the user's own room takes goods in from another room; with receiveOut it hands
 * goods out to another room or straight to a department.
 */
const { receiveIn, receiveOut } = InventoryReceptionOrderType;

/**
 * Stands for an order without a receiving room. The page shows the same text in its row, so the
 * picker and the row agree.
 */
export const toDepartment = "不入库，直接发给领用人";

/**
 * Each event class only selects a handler, the one whose actionEvent decorator names it; the two
 * with a constructor also carry the argument of the request.
 */
class _EventFinishInventoryOut extends BlocEvent {}
class _EventModifyPharmacy extends BlocEvent {}
class _EventModifyReceiveDepartment extends BlocEvent {}
class _EventAddInventoryOutGoods extends BlocEvent {}
class _EventQuickSkipReturn extends BlocEvent {}
class _EventOpenItemTap extends BlocEvent {
  constructor(readonly item: InventoryReceptionOrderLine) {
    super();
  }
}
class _EventDecide extends BlocEvent {
  constructor(readonly pass: boolean) {
    super();
  }
}

export class InventoryReceptionSheetPageBloc extends OrderSheetBloc<
  InventoryReceptionOrderDetail,
  InventoryReceptionSheetState
> {
  protected override readonly localDrafts = InventoryReceptionDraftManage.inventoryReceptionDraftManageInstance;
  protected override readonly onlineDrafts = InventoryReceptionAgent.onlineDrafts;
  /**
   * The same function builds the body of a submitted order, so a change to it affects drafts and
   * submissions alike.
   */
  protected override readonly draftRequest = orderRequest;
  protected override readonly orderChanges = InventoryOutAgent.inventoryOutStatusPublisher;
  protected override readonly endStates = {
    refused: InventoryReceptionOrderStatus.refused,
    revoked: InventoryReceptionOrderStatus.revoke,
  };

  constructor(private readonly options: InventoryReceptionSheetOptions) {
    super(new InventoryReceptionSheetState(), options);
  }

  /**
   * The remark is kept as a list with a single entry, because the page reads comment[0]. Each
   * change replaces the whole list.
   */
  requestChangeComment(content: string): void {
    this.edit((order) => Object.assign(order, { comment: [{ content }] }), true);
  }
  /**
   * Department and person are set in one edit so that they can't drift apart. The ids matter
   * beyond display: toUserId is what submitting checks, and receiveDepartmentId marks the current
   * entry in the department picker.
   */
  requestSelectPickingUser({ departmentId, departmentName, employeeId, employeeName }: DepartmentUserInfo): void {
    this.edit((order) => {
      order.toUser = { id: employeeId, name: employeeName };
      order.toUserId = employeeId;
      order.receiveDepartment = { name: departmentName };
      order.receiveDepartmentId = departmentId;
    });
  }
  requestFinishInventoryOut(): Promise<void> {
    return this.dispatch(new _EventFinishInventoryOut());
  }
  /** Chooses the other side of the order. */
  requestModifyPharmacy(): Promise<void> {
    return this.dispatch(new _EventModifyPharmacy());
  }
  requestModifyReceiveDepartment(): Promise<void> {
    return this.dispatch(new _EventModifyReceiveDepartment());
  }
  requestAddGoods(): Promise<void> {
    return this.dispatch(new _EventAddInventoryOutGoods());
  }
  requestOpenItem(item: InventoryReceptionOrderLine): Promise<void> {
    return this.dispatch(new _EventOpenItemTap(item));
  }
  /** Approves or refuses the step that the order is waiting for. */
  requestDecide(pass: boolean): Promise<void> {
    return this.dispatch(new _EventDecide(pass));
  }
  requestQuickSkipReturn(): Promise<void> {
    return this.dispatch(new _EventQuickSkipReturn());
  }

  /**
   * Also fetches a second, fresh copy for returning goods, so it must not touch the order that is
   * on the page.
   */
  protected override async loadOrder(id: string): Promise<InventoryReceptionOrderDetail> {
    const order = await InventoryReceptionAgent.getInventoryReceptionDetail(id);
    order.organ ??= this.options.organ;
    // Fills in the requested counts for display. A line of 2 packages and 5 pieces with no
    // requested counts gets 2 and 5 as requested; if either requested count is already above zero,
    // both stay as they are.
    for (const line of order.list ?? []) {
      const { packageCount, pieceCount, applicationPackageCount, applicationPieceCount } = line;
      // as long as nothing else is handed out, that is what was asked for
      if (!applicationPackageCount && !applicationPieceCount)
        Object.assign(line, { applicationPackageCount: packageCount, applicationPieceCount: pieceCount });
    }
    return order;
  }

  /**
   * Puts the user's own room on the side that the type dictates. A receiveIn order also gets the
   * first other room as its source, or undefined if there is none. A receiveOut order starts
   * without a receiving room, which means direct issue to a person and makes the picking user
   * mandatory.
   */
  protected override newOrder(): InventoryReceptionOrderDetail {
    const { type = receiveOut } = this.options;
    const own = this.ownRoom;
    const sides =
      type === receiveIn
        ? { inPharmacy: own, outPharmacy: this.innerState.rooms.beside(own)[0] }
        : { outPharmacy: own };
    const createdBy = { id: userCenter.employee?.id };
    return Object.assign(new InventoryReceptionOrderDetail(), { type, createdBy, ...sides, list: [] });
  }

  private get ownRoom(): PharmacyListItem | undefined {
    const { rooms } = this.innerState;
    // a requisition also names the clinic's only store room
    return rooms.roomFor("enablePharmacyTransInOnlyView") ?? rooms.here;
  }

  /**
   * Repairs an order under creation whose own room is not among the rooms at hand, as can happen
   * when its contents were stored earlier. Saved orders keep their rooms untouched.
   */
  protected override async didOpen(): Promise<void> {
    const { order } = this;
    const { isCreate, rooms } = this.innerState;
    if (!isCreate || !rooms.lacks(order.ownPharmacy?.no)) return;
    const { ownRoom } = this;
    // Only the writer's side is replaced: the issuing room if the giver writes the order, the
    // receiving room otherwise.
    Object.assign(order, isWrittenByGiver(order.type) ? { outPharmacy: ownRoom } : { inPharmacy: ownRoom });
    this.update();
  }

  protected override revoke({ id, list }: InventoryReceptionOrderDetail): Promise<unknown> {
    return InventoryReceptionAgent.putRevokeInventoryReceptionSheet(id!, { list: mergedLines(list) });
  }

  /**
   * Lets the user pick the room opposite their own: the source for an applicant, the destination
   * for an issuer.
   */
  @actionEvent(_EventModifyPharmacy)
  protected async _mapEventModifyPharmacy(): Promise<void> {
    const { type, ownPharmacy, inPharmacy, outPharmacy, list } = this.order;
    const isApplicant = type === receiveIn;
    // Only an issuer gets the extra undefined entry, shown as direct issue. With other rooms A and
    // B the list is [undefined, A, B], so an order going to A has index 1, and choosing index 0
    // clears the receiving room.
    const rooms = [...(isApplicant ? [] : [undefined]), ...this.innerState.rooms.beside(ownPharmacy)];
    const current = rooms.findIndex((room) => room?.no === (isApplicant ? outPharmacy : inPharmacy)?.no);
    // A closed sheet gives no index, so the default makes it equal to current and the check below
    // returns. This also holds when current is -1, so rooms is never read at -1.
    const [index = current] =
      (await showOptionsBottomSheet({
        title: isApplicant ? "出库库房" : "入库库房",
        options: rooms.map((room) => room?.name ?? toDepartment),
        initialSelectIndexes: [current],
      })) ?? [];
    if (index === current) return;
    // The destination has no bearing on the issuing stock, so the lines stay and no consent is
    // needed.
    if (!isApplicant) return this.edit((order) => Object.assign(order, { inPharmacy: rooms[index] }));
    // counts were chosen from the other store room's stock
    if (list?.length && !(await userAgrees("更换出库库房后，已添加的药品将清空"))) return;
    // Room and lines change in the same edit, and the summary is counted after the list is
    // emptied, so the totals don't keep the old lines.
    this.edit((order) => Object.assign(order, { outPharmacy: rooms[index], list: [] }).countSummary());
  }

  /** Lets the user choose the department. An employee isn't required. */
  @actionEvent(_EventModifyReceiveDepartment)
  protected async _mapEventModifyReceiveDepartment(): Promise<void> {
    // A null answer becomes an empty list, so the sheet still opens and shows its empty text. Only
    // a lookup without a result ends the handler.
    const departments = await this.lookUp(
      async () => (await DepartmentAgent.getInventoryReceptionDepartmentList()) ?? [],
    );
    if (!departments) return;
    const current = departments.findIndex(({ id }) => id === this.order.receiveDepartmentId);
    const [index = current] =
      (await showOptionsBottomSheet({
        title: "选择领用科室",
        options: departments.map(({ name = "" }) => name),
        initialSelectIndexes: [current],
        emptyText: "没有可选的科室",
      })) ?? [];
    if (index === current) return;
    const { id, name } = departments[index]!;
    // The person was chosen together with the former department, so both user fields are cleared.
    // An order without a receiving room then needs a new person before it can be submitted.
    const receiver = { receiveDepartment: { name }, receiveDepartmentId: id, toUser: undefined, toUserId: undefined };
    this.edit((order) => Object.assign(order, receiver));
  }

  /**
   * Searches the stock of the issuing room only, and goods without stock are turned down with a
   * message. The chosen goods go to editLine without a line, which makes it add one.
   */
  @actionEvent(_EventAddInventoryOutGoods)
  protected async _mapEventAddInventoryOutGoods(): Promise<void> {
    const goods = await InventoryMedicineSearchPage.show({
      searchParams: { clinicId: userCenter.clinic?.clinicId, pharmacyNo: this.order.outPharmacy?.no, withStock: "1" },
      displayStock: true,
      objection: ({ hasInventoryStock }) => (hasInventoryStock ? undefined : "当前药品库存为0，不可领用"),
    });
    if (goods) await this.editLine(goods);
  }

  /**
   * The same tap has two meanings: while the order is being created it edits the line, and on a
   * saved order it assigns batches if the state permits that. Otherwise, or for a line without
   * goods, nothing happens.
   */
  @actionEvent(_EventOpenItemTap)
  protected async _mapEventOpenItemTap({ item }: _EventOpenItemTap): Promise<void> {
    if (!item.goods) return;
    if (this.innerState.isCreate) await this.editLine(item.goods, item);
    else if (this.innerState.canSelectBatch) await this.selectBatches(item.goods, item);
  }

  @actionEvent(_EventFinishInventoryOut)
  protected async _mapEventFinishInventoryOut(): Promise<void> {
    const { order } = this;
    // A picking user is required only when no room receives the goods, and that is checked before
    // the lines. With a room and at least one line the expression ends as false, so submitting
    // goes on.
    const missing = !order.inPharmacy && !order.toUserId ? "请选择领用人" : !order.list?.length && "请添加领用药品";
    if (missing) return this.tellMissing(missing, pickingUserRow);
    // Built once outside the callback, which adds only the online draft's id and the forceSubmit
    // flag it is called with.
    const request = orderRequest(order);
    const type = String(order.type);
    await this.submit(
      (forceSubmit) =>
        InventoryReceptionAgent.postInventoryReceptionDetail({
          ...request,
          receptionOrderDraftId: order.__onlineDraft?.id,
          forceSubmit,
        }),
      { type, latest: (query) => InventoryReceptionAgent.getInventoryReceptionList({ ...query, type }) },
    );
  }

  /**
   * Serves each approval step; stepOf supplies the dialog and the request that fit the status.
   * Closing the dialog sends nothing. The lines go along with the verdict, so batches assigned on
   * this page reach the service with it.
   */
  @actionEvent(_EventDecide)
  protected async _mapEventDecide({ pass }: _EventDecide): Promise<void> {
    const { id = "", lastModified, list } = this.order;
    const { ask, send } = stepOf(this.order, pass);
    const result = await ask();
    if (!result) return;
    const verdict = { pass, comment: result.comment ?? "", lastModified, list: mergedLines(list) };
    await this.decide(pass ? "passed" : "refused", () => send(id, verdict));
  }

  @actionEvent(_EventQuickSkipReturn)
  protected async _mapEventQuickSkipReturn(): Promise<void> {
    // others may have given goods back since the page was opened
    const inInfo = await this.lookUp(() => this.loadOrder(this.order.id!));
    // Nothing is left to give back, or the lookup had no result, so the selection page isn't
    // opened.
    if (!inInfo?.list?.length) return;
    const { rooms, canViewPrice } = this.innerState;
    const { here: pharmacy } = rooms;
    if (await InventoryReceptionRevertSelectMedicinePage.show({ inInfo, pharmacy, canViewPrice }))
      await this.requestReload();
  }

  /**
   * Adds a line when none is passed and changes the given one otherwise; deleting is offered only
   * in the second case.
   */
  private async editLine(goods: GoodsInfo, line?: InventoryReceptionOrderLine): Promise<void> {
    const { type, outPharmacy, inPharmacy } = this.order;
    const answer = await TakeOutDialog.show({
      title: "药品领用",
      goods,
      line,
      clinicId: userCenter.clinic?.clinicId,
      pharmacyNo: outPharmacy?.no,
      receivingRoom: inPharmacy,
      // in a request, the issuing side chooses the batches
      canModifyBatch: type === receiveOut,
      canDelete: !!line,
      canViewPrice: this.innerState.canViewPrice,
    });
    // A closed dialog gives no answer and leaves the order alone. Otherwise putLine runs first,
    // and the row of the line it returns is scrolled into view.
    if (answer === "delete") this.edit((order) => removeLine(order, line));
    else if (answer) this.edit((order) => this.scrollRequests.next(lineRow(putLine(order, goods, answer, line))));
  }

  /**
   * Assigns batches to a line of a saved order. The stock is read for the clinic and issuing room
   * of the order, and the choice object converts the picked entries into the form that the order
   * keeps.
   */
  private async selectBatches(goods: GoodsInfo, line: InventoryReceptionOrderLine): Promise<void> {
    const { organ, outPharmacy } = this.order;
    const stock = await this.lookUp(
      async () => (await InventoryAgent.getGoodsInfoBatches(goods.id!, false, organ?.id, outPharmacy?.no)) ?? [],
    );
    if (!stock) return;
    const choice = new BatchChoice(goods, line, stock);
    const chosen = await InventoryReceptionMedicineBatchPage.show({
      choice,
      canViewPrice: this.innerState.canViewPrice,
    });
    if (!chosen) return;
    const batchs = chosen.map((entry) => choice.toOrderBatch(entry));
    this.edit((order) => {
      // The counts of the line are derived from the chosen batches, so the two always agree after
      // this edit. The summary has to follow, since it would otherwise be counted from the old
      // amounts.
      Object.assign(line, { batchs }, inUnits(goods, piecesOfAll(goods, batchs)));
      order.countSummary();
    });
  }
}

/** The dialog and the request for the step that an order is waiting for. */
function stepOf({ status, inPharmacy }: InventoryReceptionOrderDetail, pass: boolean) {
  // The send functions are passed on without their agent, so they have to work without relying on
  // this.
  switch (status) {
    case InventoryReceptionOrderStatus.waitOutConfirm:
      return {
        ask: () => ReceptionStockOutPassDialog.show({ pass, inPharmacyName: inPharmacy?.name }),
        send: InventoryReceptionAgent.putConfirmInventoryReceptionOutSheet,
      };
    case InventoryReceptionOrderStatus.waitInConfirmed:
      return {
        // Passing and refusing use different dialogs here, while the other steps use one dialog
        // that is told the verdict.
        ask: () => (pass ? ReceptionStockInPassDialog.show({ pass }) : ReceptionStockOutRefuseDialog.show({ pass })),
        send: InventoryReceptionAgent.putConfirmInventoryReceptionInSheet,
      };
    // Takes every remaining status, not just the one awaiting review, so callers must first make
    // sure that a decision is due. The page does so by offering the buttons only with canDecide.
    default:
      return {
        ask: () => ReceptionReviewDialog.show({ pass }),
        send: InventoryReceptionAgent.reviewReceptionOrdersByReceptionOrderId,
      };
  }
}
