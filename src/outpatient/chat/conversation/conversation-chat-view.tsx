/*
 * Draws one chat: banners, load status, the message list and the bar for writing. It keeps no chat
 * data of its own but reads the bloc's published state and passes what the user does back as
 * requests. New content goes through `send` and `onSend` to the bloc, after which the list scrolls
 * to the newest row. Going back in time has two ways: reaching the end of the list loads older
 * pages of the same conversation, and once there are none, pulling loads the conversation before
 * it. The public methods serve the page and its tools.
 */
import { TouchListenerView, View } from "@host";
import { createRef, type ReactNode } from "react";
import { BaseBlocComponent } from "@/base-ui/base-component";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { LoadingView } from "@/base-ui/views/loading-view";
import { delayed } from "@/common-base-module/async";
import { ImagePicker } from "@/shared/image-picking/image-picker";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChatMessage, type ChatMessageOptions } from "../data/chat-message";
import { chatFolder } from "./chat-folder";
import { ChatMessageList } from "./chat-message-list";
import { ConversationChatToolbar } from "./conversation-chat-toolbar";
import type { ConversationChatViewBloc } from "./conversation-chat-view-bloc";
import { FetchDataState } from "./conversation-state";
import { QuietBanners } from "./quiet-banners";

/** milliseconds until the keyboard or a new row has reached its place */
const settlingTime = 300;

export interface ConversationChatViewProps {
  /** must not change while the view exists; the page disposes it */
  bloc: ConversationChatViewBloc;
  /** Nothing can be written or withdrawn any more. */
  isFinished?: boolean | undefined;
  /** the tools under the input row: a `ChatToolBox` */
  expandPanelBuilder?: (() => ReactNode) | undefined;
  /** stands above the input row */
  absolutPanelBuilder?: (() => ReactNode) | undefined;
  onAddImageToMedicalRecord?: ((url: string) => void) | undefined;
  /**
   * Without it, `menuOf` offers neither 撤回 nor 删除.
   */
  onRevokeMessage?: ((message: ChatMessage) => void) | undefined;
}

/** The messages of a conversation, and the bar in which the next one is written. */
export class ConversationChatView extends BaseBlocComponent<ConversationChatViewBloc, ConversationChatViewProps> {
  private readonly list = createRef<ChatMessageList>();
  private readonly toolbar = createRef<ConversationChatToolbar>();

  constructor(props: ConversationChatViewProps) {
    super(props);
    // Taken once, when the view is made, so a later change of the prop would have no effect.
    this.bloc = props.bloc;
  }

  override takeBlocOwnership(): boolean {
    // The page keeps the bloc and disposes it, so this view must not claim it.
    return false;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.bloc.state
      .subscribe((state) => {
        // This class is published only when an earlier conversation has been loaded, not for older
        // pages of the same one.
        const hasCome = state instanceof FetchDataState;
        // Both outcomes have to end the pull. Without this call the list would go on showing its
        // busy row and ignore further pulls.
        if (hasCome || state.loadMsgError) this.list.current?.refreshCompleted();
        // Shows where the earlier conversation begins. With 12 messages before, they fill the
        // indexes 0 to 11, and index 12 is the newest of the added ones. The delay gives the list
        // time to draw them; with none before, there is nothing to scroll past.
        if (hasCome && state.previousMessageCount) this.scrollLater(100, state.previousMessageCount, true);
      })
      .addToDisposableBag(this);
  }

  /** False when the employee picks none. Rejects when the picture can't be stored. */
  async requestSendImage(): Promise<boolean> {
    // The picture is uploaded before any message exists, so nothing appears in the chat until that
    // is done, and a failed upload leaves no message behind.
    const picture = await ImagePicker.pickImageAndUpload(undefined, chatFolder());
    // The empty text isn't sent: `toIMMsg` looks at the image first.
    if (picture) await this.send({ text: "", image: picture.url, imageSize: picture.size });
    return !!picture;
  }

  requestSendText(text: string): Promise<void> {
    return this.send({ text });
  }

  async hideExpandPanel(animation = true): Promise<void> {
    await this.toolbar.current?.hideExpandPanel(animation);
  }

  /**
   * Used by the toolbar as a bare callback and by `send`. The list is newest first, so index 0 is
   * the message just added, and the delay lets its row appear.
   */
  readonly onSend = async (message: ChatMessage): Promise<void> => {
    await this.bloc.requestSendMessage(message);
    this.scrollLater(settlingTime, 0, false);
  };

  private send(content: ChatMessageOptions): Promise<void> {
    // The sender has to be set here, because `toIMMsg` takes `fromUserId` from it, and the menu
    // recognises the employee's own messages by it.
    const user = this.bloc.currentState.currentChatUser;
    return this.onSend(new ChatMessage({ ...content, user, createdAt: new Date() }));
  }

  private scrollLater(delay: number, index: number, animated: boolean): void {
    // Disposed with the view, so a pending scroll ends when the user leaves. The list is looked up
    // only when the time has come, since it may be gone or new by then.
    this.addDisposable(delayed(delay).subscribe(() => this.list.current?.scrollToIndex(index, animated)));
  }

  /**
   * Touching the messages closes whatever covers them from below, be it the tools or the keyboard.
   */
  private readonly onMessageListTouchDown = (): void => {
    void this.hideExpandPanel();
    focusedInput.current?.blur();
  };

  private readonly onRefresh = (): void => {
    // If there is no earlier conversation, no state will arrive that could end the pull, so it is
    // ended here.
    if (this.bloc.innerState.hasPreConsultation()) void this.bloc.requestPreConversionMgs();
    else this.list.current?.refreshCompleted();
  };

  private readonly dragToRefreshView = (): ReactNode => (
    <StatusRow text={this.bloc.currentState.hasPreConsultation() ? "下拉查看上次咨询记录" : "没有更多咨询记录了"}>
      <AssetImageView name="direction_down" style={{ width: Sizes.dp14, height: Sizes.dp14 }} />
    </StatusRow>
  );

  /**
   * The two views for pulling are passed only when `hasMoreMessage` is false. Until then older
   * messages of the same conversation are missing, and an earlier conversation added now would
   * leave a gap between the two.
   */
  override renderContent(): ReactNode {
    const { isFinished, expandPanelBuilder, absolutPanelBuilder, onAddImageToMedicalRecord, onRevokeMessage } =
      this.props;
    const { messages, currentChatUser, chatMessageCacheDir, hasMoreMessage } = this.bloc.currentState;
    return (
      <View style={{ flex: 1, backgroundColor: Colors.window_bg }}>
        <QuietBanners conversationId={this.bloc.conversationId} onSeen={this.bloc.setSeen} />
        {this.renderLoadStatus()}
        <TouchListenerView style={KIVStyles.flex1} onTouchDown={this.onMessageListTouchDown}>
          <ChatMessageList
            ref={this.list}
            messages={messages}
            user={currentChatUser}
            cacheDir={chatMessageCacheDir}
            isFinish={isFinished}
            onReachEnd={() => void this.bloc.requestLoadMore()}
            onRefresh={this.onRefresh}
            dragToRefreshView={hasMoreMessage ? undefined : this.dragToRefreshView}
            refreshView={hasMoreMessage ? undefined : () => <BusyRow text="加载上次记录" />}
            onAddImageToMedicalRecord={onAddImageToMedicalRecord}
            onRevokeMessage={onRevokeMessage}
            onRedoRevokeMessage={({ obj }) => this.toolbar.current?.edit(obj?.body?.text)}
            onResendMessage={(message) => void this.bloc.requestSendMessage(message)}
          />
        </TouchListenerView>
        <ConversationChatToolbar
          ref={this.toolbar}
          conversationId={this.bloc.conversationId}
          user={currentChatUser}
          isFinish={isFinished}
          onSend={this.onSend}
          onFocus={() => this.scrollLater(settlingTime, 0, true)}
          onPanelExpand={() => this.list.current?.scrollToIndex(0, true)}
          expandPanelBuilder={expandPanelBuilder}
          absolutPanelBuilder={absolutPanelBuilder}
        />
      </View>
    );
  }

  private renderLoadStatus(): ReactNode {
    const { messages, loading, loadMsgError, hasMoreMessage } = this.bloc.currentState;
    // Only an empty chat shows that it is loading. With messages in place, the row would push them
    // down with each older page.
    if (loading && messages.length === 0) return <BusyRow text="加载中..." />;
    if (!loadMsgError) return null;
    // Tries again what failed. While `hasMoreMessage` is true, that was a page of the conversation
    // being read; otherwise it was the step to an earlier one. A failed load leaves the flag as it
    // was, so the choice still fits.
    const { bloc } = this;
    return (
      <KivView onClick={() => void (hasMoreMessage ? bloc.requestLoadMore() : bloc.requestPreConversionMgs())}>
        <StatusRow text="消息加载失败，点击重试" />
      </KivView>
    );
  }
}

/**
 * One fixed height for hints, progress and errors, so that replacing one with another moves
 * nothing.
 */
const StatusRow = ({ text, children }: { text: string; children?: ReactNode }): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenter, justifyContent: "center", gap: Sizes.dp4, height: Sizes.dp32 }}>
    {children}
    <KivText style={TextStyles.t12NT3}>{text}</KivText>
  </View>
);

const BusyRow = ({ text }: { text: string }): ReactNode => (
  <StatusRow text={text}>
    <LoadingView size={Sizes.dp14} color={Colors.T3} />
  </StatusRow>
);
