/*
 * Keeps the list of patient conversations and hands it to the page as state. The list is loaded on
 * creation and follows three message streams until the bloc is disposed.
 */
import { merge } from "rxjs";
import { Bloc } from "@/bloc/bloc";
import { type ListPage, PagedList } from "@/bloc/paged-list";
import { ImAgent } from "@/outpatient/chat/data/im-agent";
import type { ConversationGroupItem } from "@/outpatient/chat/data/im-conversation";
import { IMSceneType } from "@/outpatient/data/online/im-codes";
import { imService } from "@/outpatient/data/online/im-service";

export type ConversationRow = ConversationGroupItem & { id?: string | undefined };

interface State {
  conversations: PagedList<ConversationRow>;
}

/** The clinic's conversations with patients, the latest first. */
export class OnlineConversationListPageBloc extends Bloc<State> {
  /**
   * The state always wraps this same list. Its changes are announced by emitting a new wrapper,
   * not by copying the rows.
   */
  private readonly conversations = new PagedList<ConversationRow>(query, () => this.emitState(this.initialState()));

  constructor() {
    super();
    const { allNewMessageObserver, ctrlMsgObserver, unReadPatientRevisitMsgObserver } = imService;
    this.conversations
      .follow(merge(allNewMessageObserver, ctrlMsgObserver, unReadPatientRevisitMsgObserver))
      .addToDisposableBag(this);
    void this.conversations.reload();
  }

  override initialState(): State {
    return { conversations: this.conversations };
  }
}

/** The service sends all conversations at once, without pages. */
async function query(): Promise<ListPage<ConversationRow>> {
  const { rows = [] } = await ImAgent.getConversationGroupsList(0, undefined, IMSceneType.patientConsultation);
  // The id is set after the spread, so it wins over an id that the row may bring. The total is the
  // number of rows received: 12 rows give 12.
  return { rows: rows.map((row) => ({ ...row, id: row.conversationId })), totalCount: rows.length };
}
