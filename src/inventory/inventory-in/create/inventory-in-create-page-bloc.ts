/*
 * Runs the page on which a new stock-in order is written. Requests become events, and their
 * handlers work on the one draft in the state. The user's edits are merged in one place, which
 * marks the draft as changed and has the keeper store it. Loading must set the store rooms before
 * the draft can be completed, and submitting checks the room, the values and competing changes
 * before it sends. Successful endings close the page first and then delete the copy on the device;
 * once closed, the draft accepts no more edits.
 */
import { debounceTime, Subject } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { Toast } from "@/base-ui/toast/toast";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { DraftKeeper } from "@/data/drafts/draft-keeper";
import { ShownDraft } from "@/data/drafts/shown-draft";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { InventoryApiErrorCode } from "@/inventory/data/inventory-codes";
import { StoreRooms } from "@/inventory/data/store-rooms";
import { InventoryMedicineSearchPage } from "@/inventory/inventory-goods/list/inventory-medicine-search-page";
import { refusalCode } from "@/inventory/orders/data/order-calls";
import { OrderDraftStore } from "@/inventory/orders/data/order-draft-store";
import { hasContent, type OrdersOfKind, sentNow } from "@/inventory/orders/data/sent-order";
import {
  mayReplaceDraft,
  OrderRequest,
  sendInsisting,
  tellMayBeMade,
  userAgrees,
} from "@/inventory/orders/sheet/order-requests";
import { typingPause } from "@/inventory/orders/sheet/order-sheet-bloc";
import { delivered } from "@/net/refusal";
import { userCenter } from "@/user-center/user-center";
import { InventoryInAgent } from "../data/inventory-in-agent";
import { InventoryInDraftManage, inventoryInTypeScanDraftFileName } from "../data/inventory-in-draft-manage";
import { InventoryInAndOutType, InventoryInDetailStatus, InventoryInType } from "../data/stock-in-codes";
import { InventoryDraft, type InventoryInDraftDetail, InventoryMedicineItem } from "../data/stock-in-drafts";
import { InventoryInMedicineEditPage } from "../line-editor/inventory-in-medicine-edit-page";
import { receivableGoods } from "../receivable-goods";
import { InventoryInQrcodeScanPage } from "../scan/inventory-in-qrcode-scan-page";
import { StockInBloc } from "../stock-in-bloc";
import { disableSubClinicStockInReturnOut, purchases as purchaseOrders } from "../stock-in-rights";
import { completeDraft, refreshGoods } from "./complete-draft";
import { type HeadChoice, headChoices } from "./head-choices";
import { orderFault, submitOrder } from "./submit-order";

export interface CreateOptions {
  /** undefined: goods are added by scanning */
  createType?: InventoryInType | undefined;
  /** the id of a draft on this device, or on the service if `onlineDraft` is set */
  draftId?: string | undefined;
  /** undefined means the store room in which the employee works */
  pharmacyNo?: number | undefined;
}

/**
 * The draft is a blank placeholder until loading has replaced it, so code that outlives a load
 * must read it from here again and not keep a reference.
 */
export class State extends BaseLoadingState {
  override loading = true;
  draft = new InventoryDraft();
  storeRooms = new StoreRooms(undefined);
  /** Set when the user tries to submit: missing values are then marked. */
  showErrorHint = false;

  /** The store rooms to choose from; empty if there is only one. */
  get rooms(): PharmacyListItem[] {
    return this.storeRooms.choicesFor(purchaseOrders);
  }

  /** Why no order can be written here. A head office can still choose another clinic. */
  get obstacle(): string | undefined {
    // Comes first because it holds whatever rooms the employee has.
    if (disableSubClinicStockInReturnOut()) return "采购入库由总部统一办理";
    // A missing room is no obstacle to opening the page for a head office, but submitting checks
    // `missingRoom` again for an order that stays in its own clinic.
    return userCenter.clinic?.isChainAdminClinic ? undefined : this.missingRoom;
  }

  /** What to tell an employee who belongs to none of the clinic's store rooms that receive goods. */
  get missingRoom(): string | undefined {
    const { clinicId, pharmacy } = this.draft;
    const isOurs = clinicId === userCenter.clinic?.clinicId;
    // A room already in the draft is enough, even if the list offers none that can be written to.
    const hasRoom = !!pharmacy || this.storeRooms.writable(purchaseOrders).length > 0;
    return isOurs && !hasRoom ? "您没有可以入库的库房，请联系管理员" : undefined;
  }
}

/** Whether a colleague has saved the service's draft since it was read for this order. */
const isSavedSince = ({ __savedAt }: InventoryDraft, { lastModified }: InventoryInDraftDetail): boolean =>
  lastModified?.getTime() !== __savedAt?.getTime();

/** where to look for an order after a lost answer */
const purchases: OrdersOfKind = {
  latest: (query) => InventoryInAgent.getInventoryIn({ ...query, type: InventoryInAndOutType.purchaseWarehousing }),
  load: (id) => InventoryInAgent.getInventoryInSheetDetails({ id }),
  changes: InventoryInAgent.InventoryInPublisher,
};

/** where to look for a draft on the service after a lost answer */
const keptDrafts: OrdersOfKind = {
  latest: async () => {
    const rows = await InventoryInAgent.getStockInDrafts();
    return { rows: rows.map(({ id, lastModifiedDate, createdUser }) => ({ id, lastModifiedDate, createdUser })) };
  },
  load: async (id) => {
    // Quantities serve as the content to compare, in the same form in which the draft passes them
    // to the request.
    const { lastModifyTime: lastModifiedDate, quantities: list } = (
      await InventoryInAgent.getStockInDraftDetail(id)
    ).toInventoryDraft();
    return { lastModifiedDate, list };
  },
  changes: InventoryInDraftManage.inventoryInDraftManageInstance.draftObserver,
};

/**
 * The values that are typed, for which the page is updated with a delay.
 */
type Texts = Pick<InventoryDraft, "outOrderNo" | "comment">;

class _EventInit extends BlocEvent {}
class _EventChoose extends BlocEvent {
  constructor(readonly choice: HeadChoice) {
    super();
  }
}
class _EventUpdateTexts extends BlocEvent {
  constructor(readonly texts: Texts) {
    super();
  }
}
class _EventInputAdd extends BlocEvent {}
class _EventScanToInventory extends BlocEvent {}
class _EventOpenItemTap extends BlocEvent {
  constructor(readonly item: InventoryMedicineItem) {
    super();
  }
}
class _EventClear extends BlocEvent {}
class _EventDeleteDraft extends BlocEvent {}
class _EventSaveOnlineDraft extends BlocEvent {}
class _EventSubmit extends BlocEvent {}
class _EventBackPage extends BlocEvent {}

/**
 * Edits a new stock-in order. Changes are stored on the device immediately; those of the service's drafts only until the
 * user leaves and saves them there.
 */
export class InventoryInCreatePageBloc extends StockInBloc<State> {
  protected readonly innerState = new State();
  private readonly draftManager = InventoryInDraftManage.inventoryInDraftManageInstance;
  /**
   * Shared by submitting and by saving a new draft on the service. Its `sent` mark is copied into
   * the draft, and leaving the page is refused while it is running.
   */
  private readonly request = new OrderRequest();
  /** Updates the page a moment after the user has typed something. The input itself is always up to date. */
  private readonly typed = new Subject<void>();
  /**
   * Reads the draft only when it stores, because loading replaces the object. After closing it
   * gets undefined, so a late write can't bring back a draft that was just deleted.
   */
  private readonly keeper: DraftKeeper<InventoryDraft> = new DraftKeeper<InventoryDraft>(
    this,
    () => (this.isClosed ? undefined : this.innerState.draft),
    (draft, json) => this.draftManager.keepDraft(draft, json),
  );
  /**
   * Asks for the id at the time of use, since the placeholder's draft is replaced by the loaded
   * one.
   */
  private readonly shownDraft = new ShownDraft(this, OrderDraftStore.removals, () => this.innerState.draft.__draftId);
  private isClosed = false;

  constructor(private readonly options: CreateOptions = {}) {
    super();
    this.typed
      .pipe(debounceTime(typingPause))
      .subscribe(() => this.update())
      .addToDisposableBag(this);
    void this.requestReload();
  }

  get createType(): InventoryInType {
    // The file name of the scanned draft outweighs the given type: opened from a list with that
    // id, the order is still continued as a scanned one.
    const { draftId, createType = InventoryInType.scan } = this.options;
    return draftId === inventoryInTypeScanDraftFileName ? InventoryInType.scan : createType;
  }
  /**
   * Judged by the loaded draft and not by the options, so it tells nothing useful before the draft
   * is in the state.
   */
  private get isOnlineDraft(): boolean {
    return this.innerState.draft.status === InventoryInDetailStatus.onlineDraft;
  }

  requestReload(): Promise<void> {
    return this.dispatch(new _EventInit());
  }
  requestChoose(choice: HeadChoice): Promise<void> {
    return this.dispatch(new _EventChoose(choice));
  }
  requestUpdateTexts(texts: Texts): Promise<void> {
    return this.dispatch(new _EventUpdateTexts(texts));
  }
  requestInputAdd(): Promise<void> {
    return this.dispatch(new _EventInputAdd());
  }
  requestScanToInventory(): Promise<void> {
    return this.dispatch(new _EventScanToInventory());
  }
  requestOpenItem(item: InventoryMedicineItem): Promise<void> {
    return this.dispatch(new _EventOpenItemTap(item));
  }
  requestClear(): Promise<void> {
    return this.dispatch(new _EventClear());
  }
  requestDeleteDraft(): Promise<void> {
    return this.dispatch(new _EventDeleteDraft());
  }
  /** Hands the draft to the service, for colleagues to finish. */
  requestSaveOnlineDraft(): Promise<void> {
    return this.dispatch(new _EventSaveOnlineDraft());
  }
  requestSubmit(): Promise<void> {
    return this.dispatch(new _EventSubmit());
  }
  requestBackPage(): Promise<void> {
    return this.dispatch(new _EventBackPage());
  }

  /**
   * Loads the settings and the draft side by side, then completes the draft before the page gets
   * to see it. If a step fails, the state keeps its former draft and shows the error.
   */
  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    const state = this.innerState;
    state.startLoading();
    this.update();
    try {
      // Only the store room settings may fail without stopping the load. The rooms then remain
      // unknown, and submitting loads them again.
      const [config, opened] = await Promise.all([
        userCenter.getInventoryChainConfig().catchIgnore(),
        this.openDraft(),
        // tells whether only the head office may buy
        userCenter.getClinicChainBasicConfig(),
      ]);
      // Has to be set before the next line, which compares the draft's room with these rooms.
      state.storeRooms = new StoreRooms(config, this.options.pharmacyNo);
      const draft = this.isLeftElsewhere(opened) ? this.newDraft() : opened;
      await completeDraft(draft, state.storeRooms);
      state.draft = draft;
      // changes that the service's draft lacks are still to be saved there
      if (!this.isOnlineDraft) draft.hasChanged = false;
      state.stopLoading();
    } catch (error) {
      state.setLoadingError(error);
    }
    this.update();
    // Scanning opens by itself only for an order that wasn't picked by its id, and only if the
    // page loaded and an order can be written here.
    const beginsScanning = this.createType === InventoryInType.scan && !this.options.draftId;
    if (beginsScanning && !state.loadError && !state.obstacle) void this.requestScanToInventory();
  }

  @actionEvent(_EventChoose)
  protected async _mapEventChoose({ choice }: _EventChoose): Promise<void> {
    const { draft, rooms } = this.innerState;
    try {
      // The choice only reads the draft; its changes are merged afterwards, so a cancelled or
      // failed choice leaves nothing half done.
      const changes = await headChoices[choice](draft, rooms);
      if (changes) this.edit(changes);
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
  }

  @actionEvent(_EventUpdateTexts)
  protected _mapEventUpdateTexts({ texts }: _EventUpdateTexts): void {
    // The text is in the draft at once, while the page follows after the typing pause. Submitting
    // in between therefore still sends the latest text.
    this.change(texts);
    this.typed.next();
  }

  @actionEvent(_EventInputAdd)
  protected async _mapEventInputAdd(): Promise<void> {
    const searchParams = { ...receivableGoods, pharmacyNo: this.innerState.draft.pharmacy?.no };
    const goodsInfo = await InventoryMedicineSearchPage.show({ searchParams });
    // The new line stays outside the draft until the editor returns it, so cancelling leaves no
    // empty line behind.
    const result = goodsInfo && (await this.editLine(Object.assign(new InventoryMedicineItem(), { goodsInfo })));
    if (result?.newItem) this.addLine(result.newItem);
  }

  @actionEvent(_EventScanToInventory)
  protected _mapEventScanToInventory(): Promise<void> {
    const detail = this.innerState.draft;
    // Lines arrive one by one while the scanner is open, so each is stored without waiting for the
    // scan page to close.
    const onOneItemAdded = (line: InventoryMedicineItem) => this.addLine(line);
    return InventoryInQrcodeScanPage.show({ detail, pharmacyNo: detail.pharmacy?.no, onOneItemAdded });
  }

  @actionEvent(_EventOpenItemTap)
  protected async _mapEventOpenItemTap({ item }: _EventOpenItemTap): Promise<void> {
    const result = await this.editLine(item);
    if (!result) return;
    const { medicines } = this.innerState.draft;
    // A result without `newItem` removes the line: from lines a, b, c, opening b that way leaves
    // a, c. Lines are compared by identity, so the item must be the very object from the draft.
    this.edit({ medicines: medicines.flatMap((line) => (line === item ? (result.newItem ?? []) : line)) });
  }

  @actionEvent(_EventClear)
  protected async _mapEventClear(): Promise<void> {
    // Only the lines go; supplier, store room and texts remain.
    if (await userAgrees("确认清空入库单？")) this.edit({ medicines: [] });
  }

  @actionEvent(_EventDeleteDraft)
  protected async _mapEventDeleteDraft(): Promise<void> {
    if (!(await userAgrees("是否删除该入库单？"))) return;
    try {
      // The service comes first. If it refuses, the page and the copy on the device are still
      // there.
      if (this.isOnlineDraft) await InventoryInAgent.deleteStockInDraft(this.innerState.draft.__draftId!);
      await this.finish();
    } catch (error) {
      await showConfirmDialog("提示", errorSummary(error));
      // a colleague was faster
      if (refusalCode(error) === InventoryApiErrorCode.deleted) await this.finish();
    }
  }

  /**
   * Replaces the service's draft or creates one there, depending on where this one came from. If
   * that fails, the draft is kept on the device instead.
   */
  @actionEvent(_EventSaveOnlineDraft)
  protected async _mapEventSaveOnlineDraft(): Promise<void> {
    const { draft } = this.innerState;
    // A draft that was already sent as an order may have become one, so it isn't stored as a draft
    // beside it.
    if (draft.__sent) return tellMayBeMade();
    const body = draft.toInventoryOnlineDraftReq();
    const replace = (forceSubmit?: number) => {
      // `lastModified` is the time at which this page read the draft, not the time of the last
      // edit here.
      const { __savedAt: lastModified, __draftId: id = "" } = draft;
      const write = () => InventoryInAgent.putStockInDraftDetail(id, { ...body, lastModified, forceSubmit });
      return delivered(write, async () => {
        const stored = await InventoryInAgent.getStockInDraftDetail(id);
        // Compared as numbers, because two Date objects with the same time are still unequal. If
        // both times are absent, NaN differs from NaN and the content alone decides.
        const isSaved = Number(stored.lastModified) !== Number(lastModified);
        // The time alone proves nothing, since a colleague's save changes it too. Only together
        // with equal quantities does the stored draft count as this one.
        const isOurs = hasContent(sentNow(draft.quantities), stored.toInventoryDraft().quantities);
        return isSaved && isOurs ? stored : undefined;
      });
    };
    const create = () =>
      this.request.make(draft.quantities, keptDrafts, () => InventoryInAgent.createStockInDraft(body));
    const change = () =>
      sendInsisting(this.request, replace, InventoryApiErrorCode.saved).catch(async (error) => {
        // Only a deleted draft can be saved as a new one. Other errors go on to the handler below,
        // and if the user declines, the result is false and the page stays open.
        if (refusalCode(error) !== InventoryApiErrorCode.deleted) throw error;
        return (await userAgrees(`${errorSummary(error)}，是否另存为新草稿？`)) && create();
      });
    const save = () => (this.isOnlineDraft ? change() : create());
    try {
      if (this.isClosed || !(await save())) return;
      this.draftManager.draftObserver.next();
      await this.finish("保存成功");
    } catch (error) {
      // Both outcomes become a boolean, so a full device can't hide the service's error, which the
      // dialog still has to show.
      const isKept = await this.draftManager.saveDraft(draft).then(
        () => true,
        () => false,
      );
      // then the user can leave the page without saving again
      draft.hasChanged = !isKept;
      await showConfirmDialog("保存失败", `${errorSummary(error)}${isKept ? "，草稿已保留在本机" : ""}`);
    }
  }

  /**
   * Sends the order after a chain of checks, each of which can end the attempt with the page still
   * open. The checks that need only this page come before those that ask the user or the service.
   */
  @actionEvent(_EventSubmit)
  protected async _mapEventSubmit(): Promise<void> {
    const { draft } = this.innerState;
    // Must run before the faults are looked for, because it may fill in the store room that they
    // would miss.
    if (this.isClosed || (await this.isRoomNew())) return;
    const fault = this.innerState.missingRoom ?? orderFault(draft);
    if (fault) {
      this.innerState.showErrorHint = true;
      this.update();
      void Toast.show(fault, { warning: true });
      return;
    }
    if (!(await this.shownDraft.isNeeded("是否仍要提交？"))) return;
    // Not awaited: the order is sent from memory, and the copy on the device only has to catch up.
    void this.keeper.flush();
    const isOvertaken = async () => isSavedSince(draft, await InventoryInAgent.getStockInDraftDetail(draft.__draftId!));
    // Only a draft of the service can have been changed by a colleague. The stored time is fetched
    // when needed and compared with the one this draft was read with.
    if (this.isOnlineDraft && !(await mayReplaceDraft(this.request, isOvertaken))) return;
    const outcome = await submitOrder((forceSubmit) => this.make(draft, forceSubmit));
    // "made" closes with a result for the page that opened this one, "dropped" closes silently,
    // and "open" leaves the order to be corrected. Other outcomes change nothing.
    if (outcome === "made") await this.finish("创建成功", true);
    if (outcome === "dropped") await this.finish();
    if (outcome !== "open") return;
    // what the service objects to may be new to this page
    await refreshGoods(draft.medicines);
    this.update();
  }

  /**
   * Sends the order once. It can be called again with `forceSubmit` for the same draft when the
   * user insists.
   */
  private make(draft: InventoryDraft, forceSubmit?: 1): Promise<boolean> {
    const { pharmacy, quantities } = draft;
    // An order for another clinic has no room, so 0 is sent as its number. The room is spread
    // after the draft's own values and therefore wins over them.
    const room = { pharmacyNo: pharmacy?.no ?? 0, pharmacyType: pharmacy?.type };
    const order = { ...draft.toInventoryReq(this.isOnlineDraft), ...room, forceSubmit };
    // Takes over the mark of an earlier session only if this page has none yet. A reopened draft
    // is thus known to have been sent before.
    this.request.sent ??= draft.__sent;
    const send = () => InventoryInAgent.addInventory(order);
    return this.request.make(quantities, purchases, send, () => this.noteTry());
  }

  /** Notes in the draft that it was sent, for the case that it is opened again without knowing the result. */
  private async noteTry(): Promise<void> {
    const { draft } = this.innerState;
    draft.__sent = this.request.sent;
    // the service ends its own drafts
    if (this.isOnlineDraft && !draft.hasChanged) return;
    this.keeper.touch();
    // Awaited, unlike the flush at submitting, because the mark is of use only if it is on the
    // device when the page is lost.
    await this.keeper.flush();
  }

  /**
   * After closing, nothing counts as unsaved, as the draft was then stored, deleted or given up on
   * purpose.
   */
  override get hasUnsavedWork(): boolean {
    return !this.isClosed && this.keeper.isBehind;
  }

  override dispose(): void {
    // If the page goes away without having been closed, `isClosed` is still false, so the keeper
    // gets the draft and can write the last edits.
    void this.keeper.flush();
    super.dispose();
    // Ending the order clears `hasChanged`, so this runs only when a changed draft was left
    // behind.
    if (this.innerState.draft.hasChanged) void this.draftManager.listDrafts().catchIgnore();
  }

  /**
   * Decides what becomes of the draft when the user leaves. Unchanged drafts just close, blank
   * ones are deleted, those of the service are saved there or dropped, and others stay on the
   * device.
   */
  @actionEvent(_EventBackPage)
  protected async _mapEventBackPage(): Promise<void> {
    const { draft } = this.innerState;
    // Leaving now would lose the answer to the request, so the tap is ignored.
    if (this.request.isRunning) return;
    if (!draft.hasChanged) return this.close();
    if (!(await this.shownDraft.isNeeded("是否仍要保留？"))) return this.finish();
    // A draft that was already sent can't be saved on the service, so it falls through and is kept
    // on the device with its mark.
    if (this.isOnlineDraft && !draft.__sent) {
      const answer = await showQueryDialog("", "是否保存对草稿的修改？", "保存", "不保存");
      // If saving fails, the page stays open. The draft is then usually on the device and no
      // longer marked as changed, so going back again simply closes.
      if (answer === DialogIndex.positive) await this._mapEventSaveOnlineDraft();
      // Dismissing the question matches neither answer and keeps the page open with its changes.
      if (answer === DialogIndex.negative) await this.finish();
      return;
    }
    if (draft.isBlank) return this.finish();
    try {
      // Stored before closing, so that a failure can still be reported and the user can stay.
      await this.draftManager.saveDraft(draft);
      this.close();
      void Toast.show("已保存为本地草稿");
    } catch {
      if (await userAgrees("草稿无法保存到本机，仍要离开？")) this.close();
    }
  }

  /** Makes up for settings that couldn't be loaded. Returns whether the user has to look at the store room first. */
  private async isRoomNew(): Promise<boolean> {
    const state = this.innerState;
    if (state.storeRooms.isKnown) return false;
    // A failure isn't swallowed here as it is at loading: without the rooms, the order must not be
    // sent.
    state.storeRooms = new StoreRooms(await userCenter.getInventoryChainConfig(), this.options.pharmacyNo);
    await completeDraft(state.draft, state.storeRooms);
    this.update();
    // With rooms to tell apart, the one just filled in may be wrong, so this attempt ends. The
    // next one finds the rooms known and goes on.
    if (!state.storeRooms.isSplit) return false;
    void Toast.show("请核对入库库房", { warning: true });
    return true;
  }

  /**
   * Scanned orders have one fixed file, so an unfinished one is continued. Otherwise the copy on
   * the device is looked up first, since its status can show that the draft belongs to the
   * service.
   */
  private async openDraft(): Promise<InventoryDraft> {
    const { draftId } = this.options;
    if (this.createType === InventoryInType.scan)
      return this.draftManager.loadInventoryInDraft(inventoryInTypeScanDraftFileName);
    if (!draftId) return this.newDraft();
    const known = await this.draftManager.load(draftId);
    const isOnline =
      this.createType === InventoryInType.onlineDraft || known?.status === InventoryInDetailStatus.onlineDraft;
    return isOnline ? this.openOnlineDraft(draftId, known) : (known ?? this.newDraft());
  }

  /** Opens a draft of the service, or what was left unsaved of it here. If a colleague has changed it too, asks which. */
  private async openOnlineDraft(id: string, unsaved: InventoryDraft | undefined): Promise<InventoryDraft> {
    const load = () => InventoryInAgent.getStockInDraftDetail(id);
    if (!unsaved) return (await load()).toInventoryDraft();
    // With unsaved work at hand, a failed load is no reason to stop: the local version opens.
    // Without it, the error above goes to the page.
    const saved = await load().catchIgnore();
    if (!saved || !isSavedSince(unsaved, saved)) return unsaved;
    // The version kept still has its old `__savedAt`, so submitting notices the colleague's change
    // again.
    if (await userAgrees("该草稿已被同事修改，是否继续编辑您未保存的版本？")) return unsaved;
    // Otherwise the rejected version would be found again the next time the draft is opened.
    await this.draftManager.removeDraft(id);
    return saved.toInventoryDraft();
  }

  private newDraft(): InventoryDraft {
    // The id is given at once, because storing and deleting on the device both go by it.
    return Object.assign(new InventoryDraft(), { __draftId: InventoryInDraftManage.generateDraftId() });
  }

  /** Whether the order on this device was started for another store room. It isn't continued here then. */
  private isLeftElsewhere({ pharmacy }: InventoryDraft): boolean {
    const { storeRooms: rooms } = this.innerState;
    // A draft picked by its id is opened whatever its room. A room that the list lacks doesn't
    // count as elsewhere either; completing the draft then looks for another.
    if (this.options.draftId || !rooms.here || !pharmacy || rooms.lacks(pharmacy.no)) return false;
    // For example, an order begun in room 2 isn't continued by someone working in room 1, who gets
    // a new one.
    return pharmacy.no !== rooms.here.no;
  }

  private editLine(line: InventoryMedicineItem) {
    const isYiBaoCollect = this.innerState.draft.extendData?.isYiBaoCollect;
    return InventoryInMedicineEditPage.editItem(line, { isYiBaoCollect });
  }

  private addLine(line: InventoryMedicineItem): void {
    this.edit({ medicines: [...this.innerState.draft.medicines, line] });
  }

  /**
   * For changes that the page must show at once; typed texts use `change` directly and update
   * later.
   */
  private edit(changes: Partial<InventoryDraft>): void {
    this.change(changes);
    this.update();
  }

  /** Changes the order. All changes must be made here, so that they are stored. */
  private change(changes: Partial<InventoryDraft>): void {
    // A choice or scan may still return after the page was closed, and must not revive the deleted
    // draft.
    if (this.isClosed) return;
    // The draft is changed in place, so a handler that holds it while waiting sees the new values
    // too. `hasChanged` comes last and can't be overwritten by the changes.
    Object.assign(this.innerState.draft, changes, { hasChanged: true, lastModifyTime: new Date() });
    this.keeper.touch();
  }

  /** Closes the page and deletes the draft on the device. */
  private async finish(message?: string, result?: true): Promise<void> {
    // otherwise the list would show the draft until it is deleted, beside the order made of it
    this.innerState.draft.hasChanged = false;
    // Closing comes before deleting, so the keeper has nothing left to write when the file is
    // removed.
    this.close(result);
    if (message) void Toast.show(message, { success: true });
    await this.draftManager.removeDraft(this.innerState.draft.__draftId!).catchIgnore();
  }

  /**
   * Only the first call closes the page; later ones do nothing, so two endings can't close the
   * page beneath as well.
   */
  private close(result?: true): void {
    if (!this.isClosed) closePageOf(this, result);
    this.isClosed = true;
  }
}
