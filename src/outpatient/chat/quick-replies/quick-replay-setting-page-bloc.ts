/*
 * Holds the state of the page for managing quick replies and carries out its actions. A request
 * method dispatches an event, and the handler registered for that event's class does the work and
 * publishes the new state. Adding, changing and deleting first wait for a dialog or the service,
 * so the records change only after a successful save. The category records are changed in place,
 * while the state object around them is replaced with every publish.
 */
import { errorSummary } from "@/base-business/error-text";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import type { CommonReplyMsgType } from "@/outpatient/data/online/im-codes";
import type { CommonReplyCategory, CommonReplyMsg } from "../data/common-reply";
import { ImAgent } from "../data/im-agent";
import { QuickReplayAddDialog, QuickReplayModifyDialog } from "./quick-replay-dialogs";

interface State {
  categories: CommonReplyCategory[];
  /** index of the category shown */
  currentSelect: number;
  /** Replies can be deleted. */
  editMode: boolean;
}

class _EventAddQuickReply extends BlocEvent {}
class _EventToggleEditMode extends BlocEvent {}
class _EventUpdateCategoryIndex extends BlocEvent {
  constructor(readonly index: number) {
    super();
  }
}
class _EventDeleteMsg extends BlocEvent {
  constructor(readonly message: CommonReplyMsg) {
    super();
  }
}
class _EventModifyMessage extends BlocEvent {
  constructor(readonly message: CommonReplyMsg) {
    super();
  }
}

/** Changes the records that it is given, so whoever opened the page has the new replies too. */
export class QuickReplaySettingPageBloc extends Bloc<State> {
  private innerState: State;
  private readonly request = new OneRequest(this);

  constructor(
    private readonly msgType: CommonReplyMsgType,
    categories: CommonReplyCategory[],
    currentSelect = 0,
  ) {
    super();
    this.innerState = { categories, currentSelect, editMode: false };
  }

  override initialState(): State {
    return this.innerState;
  }

  requestAddQuickReply(): Promise<void> {
    return this.dispatch(new _EventAddQuickReply());
  }
  requestUpdateCategoryIndex(index: number): Promise<void> {
    return this.dispatch(new _EventUpdateCategoryIndex(index));
  }
  requestToggleEditMode(): Promise<void> {
    return this.dispatch(new _EventToggleEditMode());
  }
  requestDeleteMsg(message: CommonReplyMsg): Promise<void> {
    return this.dispatch(new _EventDeleteMsg(message));
  }
  requestModifyMessage(message: CommonReplyMsg): Promise<void> {
    return this.dispatch(new _EventModifyMessage(message));
  }

  @actionEvent(_EventAddQuickReply)
  protected async _mapEventAddQuickReply(): Promise<void> {
    const { categories } = this.innerState;
    const added = await QuickReplayAddDialog.show(this.msgType, categories);
    // After a cancelled dialog `added?.type` is undefined, which could match a category without a
    // type. That is why `added` is checked as well as the index.
    const index = categories.findIndex(({ type }) => type === added?.type);
    if (!added || index < 0) return;
    categories[index]!.commonReplyMsgs = added.newMessages;
    // Shows the category that received the reply, which may differ from the one on screen: a reply
    // added to the second category while the first is shown sets the index to 1.
    this.publish({ currentSelect: index });
  }

  @actionEvent(_EventUpdateCategoryIndex)
  protected _mapEventUpdateCategoryIndex({ index: currentSelect }: _EventUpdateCategoryIndex): void {
    this.publish({ currentSelect });
  }

  @actionEvent(_EventToggleEditMode)
  protected _mapEventToggleEditMode(): void {
    this.publish({ editMode: !this.innerState.editMode });
  }

  @actionEvent(_EventDeleteMsg)
  protected async _mapEventDeleteMsg({ message }: _EventDeleteMsg): Promise<void> {
    const category = this.categoryOf(message);
    if (!category) return;
    // Compares ids, not objects, since the stored list may hold other objects for the same
    // replies. Deleting id 2 from 1, 2, 3 leaves 1, 3.
    const withoutMessage = (stored: CommonReplyMsg[]) => stored.filter(({ id }) => id !== message.id);
    try {
      const replies = await this.request.run("正在删除", () =>
        ImAgent.editCommonReplies(this.msgType, category.type!, withoutMessage),
      );
      // Without an answer the old list stays. An empty array is truthy, so deleting a category's
      // last reply does empty the list.
      if (replies) category.commonReplyMsgs = replies;
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
    this.publish({});
  }

  @actionEvent(_EventModifyMessage)
  protected async _mapEventModifyMessage({ message }: _EventModifyMessage): Promise<void> {
    const category = this.categoryOf(message);
    const changed = category && (await QuickReplayModifyDialog.show(category.type!, message));
    if (!changed) return;
    // Changing the record itself keeps its place in the list and lets `categoryOf` find it again.
    message.content = changed.content;
    this.publish({});
  }

  private categoryOf(message: CommonReplyMsg): CommonReplyCategory | undefined {
    // `includes` compares by identity, so the message must be an object from the current lists;
    // for a copy with the same id nothing is found and the handlers do nothing. The default covers
    // a category that has no list yet.
    return this.innerState.categories.find(({ commonReplyMsgs = [] }) => commonReplyMsgs.includes(message));
  }

  /**
   * Builds a new state object even for `{}`, which the handlers pass after changing a record in
   * place, to have the page drawn with the new contents.
   */
  private publish(members: Partial<State>): void {
    this.innerState = { ...this.innerState, ...members };
    this.emitState(this.innerState);
  }
}
