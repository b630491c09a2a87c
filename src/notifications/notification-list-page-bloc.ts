/*
 * Keeps the list of messages of one category and loads it page by page. Events enter through
 * dispatch; their handlers change the one innerState and yield clones of it for display. The first
 * load, loading more and retrying all run through load, which repeats loadPage while nothing can
 * be shown, whereas news is fetched separately and merged at the top. The loading flag keeps these
 * paths apart, and lastResult records where the next page starts.
 */
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { newsOf } from "@/bloc/page-news";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { TimeUtils } from "@/common-base-module/time-utils";
import { type MsgCategory, MsgType } from "@/data/notifications/message-codes";
import type { GetNewMsgListRsp, MessageListItem } from "@/data/notifications/messages";
import { NotificationDataManager } from "@/data/notifications/notification-data-manager";

export class State extends BaseLoadingState {
  /**
   * True from the start, so a request to load more that comes before the first load has begun is
   * ignored.
   */
  override loading = true;
  lastResult: GetNewMsgListRsp | undefined;
  /** the messages to show, newest first */
  detailInfo: readonly MessageListItem[] = [];

  get hasMore(): boolean {
    if (!this.lastResult) return true;
    const { messageList = [], limit, total = 0 } = this.lastResult;
    // Compares the last page alone, as the service sent it: 30 entries with limit 30 and total 31
    // mean there is more, 30 of 30 or a page of 1 do not.
    return messageList.length === limit && messageList.length < total;
  }

  get isEmpty(): boolean {
    return this.detailInfo.length === 0;
  }

  clone(): State {
    // A shallow copy is enough, because the arrays are replaced on change and not modified in
    // place.
    return Object.assign(new State(), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventLoadMore extends BlocEvent {}
class _EventRetryLoad extends BlocEvent {}
class _EventNews extends BlocEvent {}

export class NotificationListPageBloc extends WorkingStateBloc<State> {
  protected readonly innerState = new State();

  constructor(readonly msgType: MsgCategory) {
    super();
    void this.dispatch(new _EventInit());
    newsOf(onlineMessageManager.systemMessageNotifyObserver)
      .subscribe(() => this.dispatch(new _EventNews()))
      .addToDisposableBag(this);
  }

  requestLoadMore(): Promise<void> {
    return this.dispatch(new _EventLoadMore());
  }
  requestRetryLoad(): Promise<void> {
    return this.dispatch(new _EventRetryLoad());
  }

  @actionEvent(_EventLoadMore)
  protected async *_mapEventLoadMore(): AsyncGenerator<State> {
    const { loading, hasMore } = this.innerState;
    if (!loading && hasMore) yield* this.load();
  }

  @actionEvent(_EventRetryLoad)
  protected async *_mapEventRetryLoad(): AsyncGenerator<State> {
    if (this.innerState.loading) return;
    // Clearing lastResult sends the next request back to offset 0 and makes loadPage treat its
    // page as the first again.
    Object.assign(this.innerState, { lastResult: undefined, detailInfo: [] });
    yield* this.load();
  }

  /** Adds what has come since. The rest stays, and with it the user's place in the list. */
  @actionEvent(_EventNews)
  protected async *_mapEventNews(): AsyncGenerator<State> {
    const state = this.innerState;
    // During a load, or before a first result exists, there is nothing reliable to merge into.
    if (state.loading || !state.lastResult) return;
    const page = await NotificationDataManager.getNewMsgList({ category: this.msgType }).catchIgnore();
    // Checked a second time because a load may have started during the request, and both would
    // then write detailInfo.
    if (!page || state.loading) return;
    const { messageList = [] } = page;
    const ids = new Set(messageList.map(({ id }) => id));
    // Known messages that are also on the new page are taken from that page, so they appear once
    // and in their newer form.
    const older = state.detailInfo.filter(({ id }) => !ids.has(id));
    // without a known one among them, others may lie between
    const isGap = older.length === state.detailInfo.length;
    // After a gap, paging continues from this page and fetches the older messages again. Otherwise
    // lastResult stays, and loadPage skips the entries that have shifted. An empty list also
    // counts as a gap.
    if (isGap) state.lastResult = page;
    state.detailInfo = [...messageList, ...(isGap ? [] : older)].filter((item) => this.isMeetShowTimeCondition(item));
    this.markAsRead();
    yield state.clone();
  }

  @actionEvent(_EventInit)
  protected async *load(): AsyncGenerator<State> {
    const state = this.innerState;
    state.startLoading();
    yield state.clone();
    try {
      // continues if a page only contains outdated messages
      do await this.loadPage();
      while (state.isEmpty && state.hasMore);
      state.stopLoading();
    } catch (error) {
      // Pages loaded before the failure stay in place along with lastResult, so the next attempt
      // asks for the same offset again.
      state.setLoadingError(error);
    }
    yield state.clone();
  }

  private async loadPage(): Promise<void> {
    const { msgType, innerState: state } = this;
    // Counts what the service sent, not what is shown; using the filtered list would request some
    // messages twice. Offset 30 with 30 entries leads to 60.
    const { offset = 0, messageList: before = [] } = state.lastResult ?? {};
    const page = await NotificationDataManager.getNewMsgList({ category: msgType, offset: offset + before.length });
    // Has to come before the assignment below, since a missing lastResult is what identifies the
    // first page. A failed request never gets here, so the category stays unread.
    if (!state.lastResult) this.markAsRead();
    // A missing page is stored as an empty one without a limit. This makes hasMore false and ends
    // the loop in load; undefined would keep it asking.
    state.lastResult = page ?? { messageList: [] };
    // new messages move the others to later positions, so the page may begin with known ones
    const known = new Set(state.detailInfo.map(({ id }) => id));
    const added = page?.messageList?.filter((item) => !known.has(item.id) && this.isMeetShowTimeCondition(item)) ?? [];
    state.detailInfo = [...state.detailInfo, ...added];
  }

  private markAsRead(): void {
    // the employee left before the messages came
    if (this.isDisposed) return;
    // The local read time is updated first, without waiting for the request, whose failure is
    // ignored.
    NotificationDataManager.updateCategoryReadTime(this.msgType);
    NotificationDataManager.markAllNotificationDataAsRead(this.msgType).catchIgnore();
  }

  /** Whether a message is still current. Reports about stock are only useful on the same day. */
  isMeetShowTimeCondition(item: MessageListItem | undefined): boolean {
    const { msgType, date } = item?.messageBody?.data ?? {};
    // Messages of other types pass regardless of date, and a missing item gives false.
    if (!item || msgType !== MsgType.inventoryWarning) return !!item;
    const day = TimeUtils.formatTimeForDateParse(date);
    // A stock warning whose date is missing or can't be parsed counts as outdated.
    return !!day && TimeUtils.isToday(day);
  }
}
