/*
 * Runs the sheet on which one employee counts goods, from the first line to submission, review,
 * revocation and renewed editing. Requests dispatch events; their handlers ask the employee, then
 * change the check through edit or call the service. Adding and modifying both go through count,
 * which replaces lines in the list. Finishing first refreshes the recorded stock, then settles
 * uncounted goods, and only then posts. The check carries two marks for this: a client key that is
 * renewed with each edit, and a note of what was sent, kept for when the answer is lost.
 */
import { errorToStr } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { UUIDGen } from "@/common-base-module/uuid";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { InventoryPharmacyAgent } from "@/data/goods/inventory-pharmacy-agent";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { InventoryApiErrorCode, InventoryCheckDetailStatus } from "@/inventory/data/inventory-codes";
import { nameBatches } from "@/inventory/orders/data/batch-names";
import { refusalCode } from "@/inventory/orders/data/order-calls";
import { findSent, type LatestQuery, noteMade, type SentOrder, sentNow } from "@/inventory/orders/data/sent-order";
import { showRefusal } from "@/inventory/orders/dialogs/order-refusal";
import { agreesToReplaceDraft, userAgrees } from "@/inventory/orders/sheet/order-requests";
import { OrderSheetBloc, type SheetSource } from "@/inventory/orders/sheet/order-sheet-bloc";
import { delivered, isRefused } from "@/net/refusal";
import { userCenter } from "@/user-center/user-center";
import type { CheckScope } from "../data/check-codes";
import { InventoryCheckDetail } from "../data/check-detail";
import { InventoryCheckDraftManage, onlineCheckDrafts } from "../data/check-drafts";
import { type CheckTaskGoodItem, withBooks, withLines, withoutLine } from "../data/check-task-good-item";
import { checkChanged, InventoryCheckAgent } from "../data/inventory-check-agent";
import { hasBookStock, linesToCount } from "../utils/batch-lines";
import { batchesOf, currentBooks, stockBeside } from "../utils/books";
import { choosePharmacy } from "../utils/choose-pharmacy";
import {
  agreesToDelete,
  agreesToLackReserved,
  agreesToMovedBooks,
  pickGoods,
  tellNeverStocked,
} from "../utils/count-steps";
import { InventoryCheckMultipleBatchDialog } from "../views/inventory-check-multiple-batch-dialog";
import { InventorySubTaskNotCheckDialog, settled } from "../views/inventory-sub-task-not-check-dialog";
import { CheckSheetState } from "./check-sheet-state";
import { InventoryCheckReviewDialog } from "./inventory-check-review-dialog";

export interface CheckSheetOptions extends SheetSource {
  /** for a new check: the goods that have to be counted */
  searchParams?: CheckScope | undefined;
  /** for a new check: the first goods to count */
  goodsInfo?: GoodsInfo | undefined;
  /** for a new check; undefined means the store room in which the employee works */
  pharmacy?: PharmacyListItem | undefined;
}

class _EventAddGood extends BlocEvent {
  constructor(readonly qrScan: boolean) {
    super();
  }
}
/**
 * Shared payload of the events that concern a single line of the check.
 */
class LineEvent extends BlocEvent {
  constructor(readonly line: CheckTaskGoodItem) {
    super();
  }
}
class _EventModifyMedicineCount extends LineEvent {}
class _EventDeleteMedicineCount extends LineEvent {}
class _EventChangeComment extends BlocEvent {
  constructor(readonly comment: string) {
    super();
  }
}
class _EventReviewCheckHandle extends BlocEvent {
  constructor(readonly pass: boolean) {
    super();
  }
}
class _EventSelectMultiplePharmacy extends BlocEvent {}
class _EventFinishCheck extends BlocEvent {}
class _EventEditCheckHandle extends BlocEvent {}

/** A stock check that one employee counts alone. */
export class InventoryCheckCreatePageBloc extends OrderSheetBloc<InventoryCheckDetail, CheckSheetState> {
  protected override readonly localDrafts = InventoryCheckDraftManage.inventoryCheckDraftManageInstance;
  protected override readonly onlineDrafts = onlineCheckDrafts;
  protected override readonly orderChanges = InventoryAgent.taskStatusPublisher;
  protected override readonly endStates = {
    refused: InventoryCheckDetailStatus.refused,
    revoked: InventoryCheckDetailStatus.revoke,
  };

  constructor(private readonly options: CheckSheetOptions) {
    super(new CheckSheetState(), options);
  }

  requestAddGood(qrScan: boolean): Promise<void> {
    return this.dispatch(new _EventAddGood(qrScan));
  }
  requestModifyCount(line: CheckTaskGoodItem): Promise<void> {
    return this.dispatch(new _EventModifyMedicineCount(line));
  }
  requestDeleteLine(line: CheckTaskGoodItem): Promise<void> {
    return this.dispatch(new _EventDeleteMedicineCount(line));
  }
  requestChangeComment(comment: string): Promise<void> {
    return this.dispatch(new _EventChangeComment(comment));
  }
  requestSelectPharmacy(): Promise<void> {
    return this.dispatch(new _EventSelectMultiplePharmacy());
  }
  requestFinishCheck(): Promise<void> {
    return this.dispatch(new _EventFinishCheck());
  }
  requestReview(pass: boolean): Promise<void> {
    return this.dispatch(new _EventReviewCheckHandle(pass));
  }
  requestEdit(): Promise<void> {
    return this.dispatch(new _EventEditCheckHandle());
  }

  /** The loaded check. Only use it once it is shown. */
  private get detail(): InventoryCheckDetail {
    return this.innerState.detail!;
  }

  protected override loadOrder(id: string): Promise<InventoryCheckDetail> {
    return InventoryAgent.getGoodsStocksCheckOrdersDetail({ id, batchs: 1 });
  }

  /**
   * The values are assigned to a real InventoryCheckDetail, so the new check is an instance of the
   * class like a loaded one. The scope from the options is stored on the check itself, where
   * counting and finishing look for it.
   */
  protected override newOrder(): InventoryCheckDetail {
    const { clinicId: id, name, shortName } = userCenter.clinic ?? {};
    return Object.assign(new InventoryCheckDetail(), {
      organ: { id, name, shortName },
      pharmacy: this.innerState.rooms.roomFor("enableCheckInOnlyView"),
      __searchParams: this.options.searchParams,
    });
  }

  /**
   * Drafts and submissions use the same body builder. Submitting passes its own lines as well,
   * because the settled ones aren't in the check's list.
   */
  protected override draftRequest(order: InventoryCheckDetail): object {
    return InventoryCheckDetail.PostCheckOrdersRep(order);
  }

  protected override revoke({ id }: InventoryCheckDetail): Promise<unknown> {
    return InventoryCheckAgent.putCheckOrderRevoke(id!);
  }

  /**
   * Runs once the sheet has its detail, and again after a refused or revoked check was turned into
   * a new one.
   */
  protected override async didOpen(): Promise<void> {
    const state = this.innerState;
    const { gspInstId, __searchParams } = this.detail;
    // Only a missing key is filled in. A draft that already has one keeps it, so reopening it
    // doesn't make it look like a different check.
    if (state.isCreate) this.detail.orderClientUniqKey ??= UUIDGen.generate();
    // With goods given, the employee goes straight to counting them, and the loading below is
    // skipped.
    if (this.options.goodsInfo) return this.count(this.options.goodsInfo);
    // Without this id the approval is set to undefined below. That also clears the old approval
    // when a new check takes the place of a submitted one.
    const approvalId = userCenter.clinic?.isDrumelo && gspInstId;
    // the check can be shown without these
    [state.approvalInstDetail] = await Promise.all([
      approvalId ? InventoryPharmacyAgent.getApprovalInstDetail(approvalId).catchIgnore() : undefined,
      __searchParams && GoodsAgent.getGoodsClassification().catchIgnore(),
      // drafts from the service already contain the current stock
      state.isCreate && !this.options.onlineDraftId ? this.refreshBooks() : this.nameBatches(),
    ]);
    this.update();
  }

  /**
   * Each change made through here gives the check a new client key, whereas a second attempt
   * without changes keeps the old one. Code that changes what was counted should therefore use
   * edit and not assign to the detail directly.
   */
  protected override edit(change: (order: InventoryCheckDetail) => void, isTyped?: boolean): void {
    super.edit((order) => {
      change(order);
      order.orderClientUniqKey = UUIDGen.generate();
    }, isTyped);
  }

  @actionEvent(_EventAddGood)
  protected async _mapEventAddGood({ qrScan }: _EventAddGood): Promise<void> {
    const goods = await pickGoods(qrScan, this.detail.__searchParams, this.detail.pharmacy?.no);
    if (goods) await this.count(goods);
  }

  @actionEvent(_EventModifyMedicineCount)
  protected async _mapEventModifyMedicineCount({ line }: LineEvent): Promise<void> {
    // The batch id lets the dialog start at the tapped batch, though it lists the other batches of
    // the goods too.
    if (line.goods) await this.count(line.goods, line.batchId);
  }

  @actionEvent(_EventDeleteMedicineCount)
  protected async _mapEventDeleteMedicineCount({ line }: LineEvent): Promise<void> {
    if (await agreesToDelete(line)) this.edit((order) => Object.assign(order, { list: withoutLine(order.list, line) }));
  }

  @actionEvent(_EventChangeComment)
  protected async _mapEventChangeComment({ comment }: _EventChangeComment): Promise<void> {
    // The comment is stored as a list with one entry, so each change replaces the whole text. The
    // last argument marks the edit as typed for the base class.
    this.edit((order) => Object.assign(order, { comment: [{ content: comment }] }), true);
  }

  @actionEvent(_EventSelectMultiplePharmacy)
  protected async _mapEventSelectMultiplePharmacy(): Promise<void> {
    const pharmacy = await choosePharmacy(this.innerState.pharmacies, this.detail.pharmacy);
    // The choices are empty as soon as the check has lines, so a count can't end up in a room
    // other than the one it was made in.
    if (pharmacy) this.edit((order) => Object.assign(order, { pharmacy }));
  }

  /**
   * The steps build on each other: refresh the stock and look for a faster colleague, confirm
   * moved stock, settle uncounted goods, confirm shortages against reservations, then post.
   * Backing out of any question returns before something is posted, and the counts stay on the
   * sheet.
   */
  @actionEvent(_EventFinishCheck)
  protected async _mapEventFinishCheck(): Promise<void> {
    const { detail } = this;
    // Also covers the repeated call further down, which comes after a dialog.
    if (this.isClosed) return;
    // Remembered so that the error branch can tell whether this attempt has changed the mark.
    const { __sent: earlier } = detail;
    this.keeper.flush();
    // Kept outside the closure because the load hands back only the uncounted goods.
    let isOvertaken = false;
    try {
      const goodsInfoList = await this.request.load("正在核对", async () => {
        // a submitted check doesn't name its draft, so this also tells whether a colleague was faster
        isOvertaken = await this.onlineDrafts.isOvertaken(detail);
        return this.findUncounted();
      });
      // Undefined means that the load gave no result. An empty list is a valid result and goes on,
      // since everything may have been counted.
      if (!goodsInfoList || (isOvertaken && !(await agreesToReplaceDraft()))) return;
      // By now findUncounted has replaced the list of this same detail object, so the lines hold
      // the stock as just read.
      if (!(await agreesToMovedBooks(detail.list))) return;
      const choice = await InventorySubTaskNotCheckDialog.show({ goodsInfoList });
      if (!choice) return;
      // The settled lines go into a separate variable and not into the detail. If the post fails,
      // the sheet still shows what the employee has counted, and the question about uncounted
      // goods is asked afresh next time.
      const lines = withLines(detail.list, settled(choice.action, goodsInfoList));
      if (!(await agreesToLackReserved(lines))) return;
      const body = InventoryCheckDetail.PostCheckOrdersRep(detail, lines);
      // Lines that were left uncounted are kept out of the note, so a later search compares only
      // counts.
      const sent = sentNow(lines.filter(({ isCounted }) => isCounted));
      // Looks for the order when the post brought no clear answer. The mark is cleared only after
      // the search has finished; if the search itself fails, the mark stays, because it is still
      // open whether the order exists.
      const lookUp = async () => {
        const made = await this.findMade(sent);
        detail.__sent = undefined;
        return made;
      };
      // The mark is set before the request leaves. Set afterwards, it would be missing in just the
      // case it is for, a lost answer.
      const post = () => {
        detail.__sent = sent;
        return delivered(() => InventoryCheckAgent.postCheckOrders(body), lookUp);
      };
      if (!(await this.request.complete("正在提交", post))) return;
      noteMade(sent, { changes: this.orderChanges });
      // The order exists at this point, so a draft that can't be removed must not turn the success
      // into an error.
      if (detail.__onlineDraft) await this.onlineDrafts.remove(detail.__onlineDraft.id).catchIgnore();
      await this.finish("提交成功");
    } catch (error) {
      // A refusal is a clear answer that nothing was created, so the mark can go. After other
      // errors it stays.
      if (isRefused(error)) detail.__sent = undefined;
      // Only a changed mark has to reach the draft. If a first attempt is refused, the mark is
      // undefined before and after, and nothing is touched; if the answer is lost and the search
      // fails, the mark is new and the keeper is told.
      if (detail.__sent !== earlier) this.keeper.touch();
      // If the employee agrees to go on, the whole procedure runs again with fresh stock and all
      // its questions, instead of just repeating the post.
      if (this.lacksDraft(error)) {
        if (await this.agreesToGoOn(error, "是否仍要提交？")) await this._mapEventFinishCheck();
        return;
      }
      await showRefusal(error);
      // an earlier request has arrived, but its answer was lost
      if (refusalCode(error) === InventoryApiErrorCode.submitted) await this.finish();
    }
  }

  /**
   * A check with a current approval task is answered through that task, any other check through
   * its own review call. Closing the dialog without a verdict changes nothing.
   */
  @actionEvent(_EventReviewCheckHandle)
  protected async _mapEventReviewCheckHandle({ pass }: _EventReviewCheckHandle): Promise<void> {
    const verdict = await InventoryCheckReviewDialog.show({ pass });
    if (!verdict) return;
    const { comment = "" } = verdict;
    const step = this.innerState.approvalInstDetail?.currentTask?.execTaskId;
    await this.decide(pass ? "passed" : "refused", () =>
      step
        ? checkChanged(InventoryPharmacyAgent.answerApprovalTask(step, pass, { comments: comment, variableUpdated: 0 }))
        : InventoryCheckAgent.putCheckOrderReview(this.detail.id!, pass, comment),
    );
  }

  /**
   * Replaces the base handler to ask a question worded for checks. The actual call still goes
   * through the revoke hook above.
   */
  protected override async _mapEventRevoke(): Promise<void> {
    if (await userAgrees("是否确认撤回该申请，撤回后单据将失效"))
      await this.decide("revoked", () => this.revoke(this.detail));
  }

  @actionEvent(_EventEditCheckHandle)
  protected async _mapEventEditCheckHandle(): Promise<void> {
    const { detail } = this;
    try {
      // The service has to agree first. Until then the submitted check stays on the sheet, and an
      // error is only shown.
      if (!(await this.request.complete("正在加载", () => InventoryCheckAgent.putCheckOrderEdit({ id: detail.id! }))))
        return;
    } catch (error) {
      await showConfirmDialog("提示", errorToStr(error));
      return;
    }
    // a refused check can't be changed, so its counts go into a new one
    this.innerState.detail = Object.assign(new InventoryCheckDetail(), {
      organ: detail.organ,
      pharmacy: detail.pharmacy,
      comment: detail.comment,
      __searchParams: detail.__searchParams,
      list: detail.list.map((line) => line.asNew()),
      __draftId: InventoryCheckDraftManage.generateDraftId(),
    });
    // The new check needs the same preparation as one that was just opened, such as a client key,
    // and must lose the approval of the old one.
    await this.didOpen();
  }

  /** Finds the order that was created from a submitted check, in case the answer was lost. */
  private async findMade(sent: SentOrder): Promise<InventoryCheckDetail | undefined> {
    const latest = (query: LatestQuery) => InventoryAgent.getGoodsStocksCheckOrders(query);
    // Gives undefined if none of the latest orders matches what was sent, so the caller can tell a
    // lost answer from a lost request.
    const made = await findSent(sent, { latest, load: (id) => this.loadOrder(id), changes: this.orderChanges });
    return made && checkChanged(Promise.resolve(made));
  }

  /**
   * Both adding and modifying end here. Without a result from the lookup nothing happens, while an
   * empty result means that the goods never had stock in this room, which the employee is told.
   */
  private async count(goods: GoodsInfo, currentSelectBatchId?: string): Promise<void> {
    const { pharmacy, list } = this.detail;
    const batches = await this.lookUp(() => batchesOf(goods, pharmacy?.no));
    if (!batches) return;
    if (batches.length === 0) return tellNeverStocked(pharmacy);
    const taskGoodItemList = linesToCount(goods, batches, list);
    const typed = (await InventoryCheckMultipleBatchDialog.show({ taskGoodItemList, currentSelectBatchId })) ?? [];
    // Keeps lines with a count, and uncounted ones only if they replace a listed line. Say batch A
    // is listed and B and C are not: if the employee clears A and counts 5 for B, then A and B are
    // kept and C is dropped.
    const changed = typed.filter((line) => line.isCounted || list.some((listed) => listed.overlaps(line)));
    if (changed.length === 0) return;
    // Set before the edit, so the page already knows where to scroll when the changed list is
    // drawn.
    this.innerState.focusKey = changed[0]?.compareKey();
    this.edit((order) => Object.assign(order, { list: withLines(order.list, changed) }));
  }

  /**
   * The call returns no names, so each line is passed along as entry for them to be filled in.
   */
  private nameBatches(): Promise<void> {
    const { list, organ, pharmacy } = this.detail;
    const batches = list.map((entry) => ({ goodsId: entry.goods?.id, id: entry.batchId, entry }));
    return nameBatches(batches, organ?.id, pharmacy?.no);
  }

  /** Updates the recorded stock of all lines. Returns the stock of their goods with all batches. */
  private async refreshBooks(): Promise<CheckTaskGoodItem[]> {
    // Held in a variable so that the result goes to the check it was read for, even if another
    // detail is put in place during the wait. The list is assigned without edit, because new stock
    // figures aren't a change by the employee and must not renew the client key.
    const { detail } = this;
    const books = await currentBooks(detail.list, detail.pharmacy?.no);
    detail.list = withBooks(detail.list, books);
    this.update();
    return books;
  }

  /** The lines without a count, and other goods in the check's scope that aren't listed yet. */
  private async findUncounted(): Promise<CheckTaskGoodItem[]> {
    // Has to come before the detail is read below, because it replaces the list.
    const books = await this.refreshBooks();
    const { list, __searchParams, pharmacy } = this.detail;
    // Only a check with a scope can miss goods. Without one, nothing beyond the listed lines is
    // expected.
    const expected = __searchParams
      ? [...books.filter(hasBookStock), ...(await stockBeside(list, __searchParams, pharmacy?.no))]
      : [];
    // Example: batch 1 is listed with a count and batch 2 without, and batches 1, 2 and 3 have
    // stock. Only batch 3 is missing, so the result is batch 2 followed by batch 3.
    const missing = expected.filter((line) => !list.some((listed) => listed.overlaps(line)));
    return [...list.filter(({ isCounted }) => !isCounted), ...missing];
  }
}
