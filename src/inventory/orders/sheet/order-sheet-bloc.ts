import { debounceTime, filter, Subject } from "rxjs";
import { errorSummary, errorToStr } from "@/base-business/error-text";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { latestOnly } from "@/bloc/latest-only";
import { newsOf } from "@/bloc/page-news";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { DraftKeeper } from "@/data/drafts/draft-keeper";
import { ShownDraft } from "@/data/drafts/shown-draft";
import type { InventoryClinicConfig } from "@/data/goods/inventory-clinic-config";
import type { KIVApiError } from "@/net/api-errors";
import { delivered, isRefused } from "@/net/refusal";
import { ClinicSettingsAgent } from "@/user-center/clinic-settings-agent";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import { userCenter } from "@/user-center/user-center";
import { InventoryApiErrorCode } from "../../data/inventory-codes";
import { StoreRooms } from "../../data/store-rooms";
import type { OnlineDrafts } from "../data/online-drafts";
import { announced, refusalCode } from "../data/order-calls";
import { OrderDraftStore } from "../data/order-draft-store";
import {
  findSent,
  hasContent,
  isOthers,
  noteMade,
  type OrderLine,
  type OrdersOfKind,
  type SentOrder,
  sentNow,
} from "../data/sent-order";
import type { SheetOrder } from "../data/sheet-order";
import { showRefusal, userInsists, warningCodes } from "../dialogs/order-refusal";
import { insisting, mayReplaceDraft, OrderRequest, sendInsisting, tellMayBeMade, userAgrees } from "./order-requests";

/** The order to open. If all are undefined, a new one is created. */
export interface SheetSource {
  id?: string | undefined;
  draftId?: string | undefined;
  onlineDraftId?: string | undefined;
  /** the store room for which the employee acts; undefined means the one that he has chosen */
  pharmacy?: { no?: number } | undefined;
}

/** The source for opening a row of a list. */
export const sourceOf = ({ id, __draftId, isOnlineDraft }: SheetOrder): SheetSource =>
  isOnlineDraft ? { onlineDraftId: id } : __draftId ? { draftId: __draftId } : { id };

export class OrderSheetState<Order extends SheetOrder> extends BaseLoadingState {
  detail: Order | undefined;
  hasChange = false;
  /** Set when the user tries to submit: missing values are then marked. */
  showErrorHint = false;
  employeesMeConfig: EmployeesMeConfig | undefined;
  pharmacyInfoConfig: InventoryClinicConfig | undefined;
  rooms = new StoreRooms(undefined);

  clone(): this {
    return Object.assign(Object.create(Object.getPrototypeOf(this)), this);
  }

  /** Whether the order is new or a draft. */
  get isCreate(): boolean {
    return !!this.detail && !this.detail.id;
  }
}

export const typingPause = 300;

/** The possible results of a step. */
type Outcome = "passed" | "refused" | "revoked";

class _EventInit extends BlocEvent {}
class _EventBackPage extends BlocEvent {}
class _EventDeleteDraft extends BlocEvent {}
class _EventRevoke extends BlocEvent {}

/**
 * Shows and edits an order. While it isn't submitted, changes are stored on the device, and the user can save the draft
 * on the service when he leaves. The page closes after an accepted step.
 */
export abstract class OrderSheetBloc<
  Order extends SheetOrder & { list?: readonly OrderLine[] },
  State extends OrderSheetState<Order>,
> extends WorkingStateBloc<State> {
  /** emits the `scrollName` of a row to scroll to */
  readonly scrollRequests = new Subject<string>();
  protected readonly request = new OrderRequest();
  private readonly loading = new OneRequest(this);
  private readonly typed = new Subject<void>();
  protected readonly keeper: DraftKeeper<Order> = new DraftKeeper<Order>(
    this,
    () => (this.innerState.isCreate && !this.isClosed ? this.innerState.detail : undefined),
    (order, json) => this.localDrafts.keepDraft(order, json),
  );
  private readonly shownDraft = new ShownDraft(this, OrderDraftStore.removals, () => this.innerState.detail?.__draftId);
  /** the draft on the device when the page was opened */
  private openedDraft: Order | undefined;
  protected isClosed = false;

  protected abstract readonly localDrafts: OrderDraftStore<Order>;
  protected abstract readonly onlineDrafts: OnlineDrafts<Order>;
  /** notified when orders were created or changed */
  protected abstract readonly orderChanges: Subject<void>;
  /** the statuses of refused and revoked orders */
  protected abstract readonly endStates: Record<Exclude<Outcome, "passed">, number>;
  protected abstract loadOrder(id: string): Promise<Order>;
  /** Creates a new order. The settings are already in the state. */
  protected abstract newOrder(): Order;
  /** Converts the order to a draft for the service. */
  protected abstract draftRequest(order: Order): object;
  protected abstract revoke(order: Order): Promise<unknown>;

  constructor(
    protected readonly innerState: State,
    private readonly source: SheetSource,
  ) {
    super();
    this.typed
      .pipe(debounceTime(typingPause))
      .subscribe(() => this.update())
      .addToDisposableBag(this);
    newsOf()
      .pipe(
        filter(() => this.isFollowing),
        latestOnly(() => this.loadOrder(this.order.id!)),
        // while a step runs, its own answer counts
        filter(({ status }) => this.isFollowing && status !== this.order.status),
      )
      .subscribe(() => void this.requestReload())
      .addToDisposableBag(this);
    innerState.startLoading();
    void this.requestReload();
  }

  /** Whether the page shows an order about which a colleague may decide meanwhile. */
  private get isFollowing(): boolean {
    return !!this.innerState.detail?.id && !this.request.isRunning && !this.isClosed;
  }

  /** Whether the page was opened with a draft. */
  get hasDraft(): boolean {
    return !!(this.source.draftId ?? this.source.onlineDraftId);
  }

  requestReload(): Promise<void> {
    return this.dispatch(new _EventInit());
  }
  requestBackPage(): Promise<void> {
    return this.dispatch(new _EventBackPage());
  }
  requestDeleteDraft(): Promise<void> {
    return this.dispatch(new _EventDeleteDraft());
  }
  requestRevoke(): Promise<void> {
    return this.dispatch(new _EventRevoke());
  }

  /** Called after the order is shown. */
  protected async didOpen(): Promise<void> {}

  protected askToDeleteDraft(): Promise<boolean> {
    return userAgrees("是否删除草稿");
  }

  protected tellRevokeFailure(reason: string): void {
    void Toast.show(`撤回失败:${reason}`, { warning: true });
  }

  /**
   * Changes the order. All changes must be made here, so that they are stored. `isTyped`: the page is updated a moment
   * later, because the input already shows the text.
   */
  protected edit(change: (order: Order) => void, isTyped = false): void {
    const { detail, isCreate } = this.innerState;
    if (!detail || this.isClosed) return;
    change(detail);
    this.innerState.hasChange = true;
    if (isCreate) {
      detail.touch();
      this.keeper.touch();
    }
    if (isTyped) this.typed.next();
    else this.update();
  }

  /** The loaded order. Only use it once it is shown. */
  protected get order(): Order {
    return this.innerState.detail!;
  }

  /** Shows why the order can't be submitted, and scrolls to the row with the missing value. */
  protected tellMissing(text: string, scrollName: string): void {
    this.innerState.showErrorHint = true;
    this.update();
    this.scrollRequests.next(scrollName);
    void Toast.show(text, { warning: true });
  }

  /** Loads data for the next step. Returns undefined if that fails or the user has left in the meantime. */
  protected async lookUp<T>(load: () => Promise<T>): Promise<T | undefined> {
    return this.loading
      .load("正在加载", load)
      .catch((error) => void Toast.show(errorSummary(error), { warning: true }));
  }

  /**
   * Creates the order. If the service warns, or a colleague has deleted or submitted the draft, asks the user whether
   * to continue. `send` must read the draft's id from the order each time, because it may change.
   */
  protected async submit(
    send: (forceSubmit?: 1) => Promise<unknown>,
    { type, latest }: Pick<OrdersOfKind, "type" | "latest">,
  ): Promise<void> {
    if (this.isClosed || !(await this.shownDraft.isNeeded("是否仍要提交？"))) return;
    void this.keeper.flush();
    const { order, request, orderChanges: changes } = this;
    if (order.__onlineDraft && !(await mayReplaceDraft(request, () => this.onlineDrafts.isOvertaken(order)))) return;
    const orders = { type, latest, load: (id: string) => this.loadOrder(id), changes };
    request.sent ??= order.__sent;
    try {
      const note = () => this.noteTry();
      const attempt = (forceSubmit?: 1) => request.make(order.list, orders, () => send(forceSubmit), note);
      if (await insisting(attempt, warningCodes, userInsists)) await this.finish("创建成功");
    } catch (error) {
      if (this.lacksDraft(error)) {
        if (await this.agreesToGoOn(error, "是否仍要提交？")) await this.submit(send, { type, latest });
        return;
      }
      await showRefusal(error);
    }
  }

  /** Notes in the draft that it was sent, for the case that it is opened again without knowing the result. */
  private async noteTry(): Promise<void> {
    this.order.__sent = this.request.sent;
    // the service ends its own drafts
    if (!this.openedDraft && !this.innerState.hasChange) return;
    this.keeper.touch();
    await this.keeper.flush();
  }

  /** Sends a decision about the order and closes the page. */
  protected async decide(outcome: Outcome, send: () => Promise<unknown>): Promise<void> {
    if (this.isClosed) return;
    try {
      if (await this.sendOnce(outcome, send)) this.close();
    } catch (error) {
      await showConfirmDialog("提示", errorToStr(error));
      await this.reloadIfOvertaken(error);
    }
  }

  /**
   * Sends a step. If an earlier attempt lost its answer, checks the order's status first, so that the user isn't told
   * that the order has changed.
   */
  private async sendOnce(outcome: Outcome, send: () => Promise<unknown>): Promise<boolean> {
    const { id, status: before } = this.order;
    const { refused, revoked } = this.endStates;
    const lookUp = async () => {
      const order = await this.loadOrder(id!);
      const { status } = order;
      const isDone =
        outcome === "passed" ? ![before, refused, revoked].includes(status) : status === this.endStates[outcome];
      // a colleague may have decided the same, but with other quantities
      return isDone && !isOthers(order) ? announced(Promise.resolve(true), this.orderChanges) : undefined;
    };
    return !!(await this.request.once("正在提交", () => send().then(() => true), lookUp));
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const state = this.innerState;
    state.startLoading();
    this.update();
    try {
      [state.pharmacyInfoConfig, state.employeesMeConfig] = await Promise.all([
        userCenter.getInventoryChainConfig().catchIgnore(),
        ClinicSettingsAgent.getEmployeesMeConfig(true).catchIgnore(),
      ]);
      state.rooms = new StoreRooms(state.pharmacyInfoConfig, this.source.pharmacy?.no);
      state.detail = await this.open();
      state.hasChange = false;
      state.stopLoading();
    } catch (error) {
      state.setLoadingError(error);
    }
    this.update();
    if (!state.loadError && !this.isDisposed) await this.didOpen();
  }

  override get hasUnsavedWork(): boolean {
    return this.innerState.isCreate ? this.keeper.isBehind : this.innerState.hasChange;
  }

  override dispose(): void {
    void this.keeper.flush();
    super.dispose();
    if (this.innerState.isCreate && this.innerState.hasChange) void this.localDrafts.listDrafts().catchIgnore();
  }

  @actionEvent(_EventBackPage)
  protected async _mapEventBackPage(): Promise<void> {
    const { detail, hasChange, isCreate } = this.innerState;
    void this.keeper.flush();
    if (this.request.isRunning) return;
    if (!detail || !hasChange) return this.close();
    if (!isCreate) {
      if (await userAgrees("修改尚未提交，是否放弃？")) this.close();
      return;
    }
    if (!(await this.shownDraft.isNeeded("是否仍要保留？"))) return this.finish();
    if (detail.__sent) {
      this.close();
      return tellMayBeMade();
    }
    const answer = await showQueryDialog("", "是否保存为草稿？", "保存", "不保存");
    if (answer === DialogIndex.positive) await this.saveOnlineDraft(detail);
    else if (answer === DialogIndex.negative) await this.discardChanges();
  }

  @actionEvent(_EventDeleteDraft)
  protected async _mapEventDeleteDraft(): Promise<void> {
    const { onlineDraftId } = this.source;
    if (!(await this.askToDeleteDraft())) return;
    try {
      if (onlineDraftId) await this.onlineDrafts.remove(onlineDraftId);
      await this.finish();
    } catch (error) {
      await showConfirmDialog("提示", errorSummary(error));
      // a colleague was faster
      if (refusalCode(error) === InventoryApiErrorCode.deleted) await this.finish();
    }
  }

  @actionEvent(_EventRevoke)
  protected async _mapEventRevoke(): Promise<void> {
    const { detail } = this.innerState;
    if (!detail || !(await userAgrees("是否确认撤回该申请，撤回后单据将失效"))) return;
    try {
      if (await this.sendOnce("revoked", () => this.revoke(detail))) await this.finish("撤回成功", "success");
    } catch (error) {
      this.tellRevokeFailure(errorToStr(error));
      await this.reloadIfOvertaken(error);
    }
  }

  private async open(): Promise<Order> {
    const { id, draftId, onlineDraftId } = this.source;
    if (id) return this.loadOrder(id);
    if (draftId) {
      this.openedDraft = await this.localDrafts.load(draftId);
      if (!this.openedDraft) throw new Error("草稿不存在");
      return JsonMapper.copy(this.openedDraft);
    }
    const order = onlineDraftId ? await this.onlineDrafts.load(onlineDraftId) : this.newOrder();
    // the service keeps the lines of a draft, but may not add them up
    order.countSummary();
    order.__draftId = OrderDraftStore.generateDraftId();
    return order;
  }

  private async saveOnlineDraft(order: Order): Promise<void> {
    const sent = sentNow(order.list);
    let isKept = false;
    const save = async (forceSubmit?: 1) => {
      const write = () => this.onlineDrafts.save(order, this.draftRequest(order), forceSubmit);
      isKept = await delivered(write, () => this.findKept(order, sent));
    };
    // if the user prefers the colleague's version, his own draft is deleted
    const insists = async ({ msg }: KIVApiError) => {
      const answer = await showQueryDialog("", msg, "保存", "不保存");
      if (answer === DialogIndex.negative) await this.finish();
      return answer === DialogIndex.positive;
    };
    try {
      if (!(await sendInsisting(this.request, save, InventoryApiErrorCode.saved, insists))) return;
      if (!isKept) return this.close();
      if (!order.__onlineDraft) noteMade(sent, this.onlineDrafts);
      await this.finish();
    } catch (error) {
      if (this.lacksDraft(error) && (await this.agreesToGoOn(error, "是否另存为新草稿？")))
        return this.saveOnlineDraft(order);
      // only the answer may have been lost
      if (!isRefused(error)) this.onlineDrafts.changes.next();
      // so that the user can leave the page without saving again
      this.innerState.hasChange = false;
      await showConfirmDialog("保存失败", `${errorSummary(error)}，草稿已保留在本机`);
    }
  }

  /** Whether the service refused because a colleague has deleted or submitted the draft. */
  protected lacksDraft(error: unknown): boolean {
    return refusalCode(error) === InventoryApiErrorCode.deleted && !!this.order.__onlineDraft;
  }

  /** Asks whether to continue with this version. If so, it is no longer connected to the service's draft. */
  protected async agreesToGoOn(error: unknown, question: string): Promise<boolean> {
    if (!(await userAgrees(`${errorSummary(error)}，${question}`))) return false;
    delete this.order.__onlineDraft;
    return true;
  }

  /** Finds out whether the draft was saved although the answer was lost. */
  private async findKept({ __onlineDraft: earlier }: Order, sent: SentOrder): Promise<true | undefined> {
    const { onlineDrafts } = this;
    const load = (id: string) => onlineDrafts.load(id);
    const latest = async () => ({ rows: await onlineDrafts.list() });
    const draft = await (earlier
      ? load(earlier.id)
      : findSent(sent, { latest, load, changes: onlineDrafts.changes }, true));
    const isSaved = draft?.__onlineDraft?.lastModifiedDate !== earlier?.lastModifiedDate;
    if (!draft || !isSaved || !hasContent(sent, draft.list)) return undefined;
    onlineDrafts.changes.next();
    return true;
  }

  private async discardChanges(): Promise<void> {
    if (!this.openedDraft) return this.finish();
    await this.localDrafts.saveDraft(this.openedDraft).catchIgnore();
    this.close();
  }

  private async reloadIfOvertaken(error: unknown): Promise<void> {
    if (refusalCode(error) === InventoryApiErrorCode.alreadyUpdate) await this.requestReload();
  }

  /** Closes the page and deletes the draft on the device. */
  protected async finish(message?: string, result?: unknown): Promise<void> {
    const draftId = this.innerState.detail?.__draftId;
    // otherwise the list would show the draft until it is deleted, beside the order made of it
    this.innerState.hasChange = false;
    this.close(result);
    if (message) void Toast.show(message, { success: true });
    if (draftId) await this.localDrafts.removeDraft(draftId).catchIgnore();
  }

  private close(result?: unknown): void {
    if (!this.isClosed) closePageOf(this, result);
    this.isClosed = true;
  }
}
