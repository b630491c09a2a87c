/*
 * Draws a chat in a reversed list, where row 0 is the newest message, and turns a pull beyond the
 * oldest one into a refresh. The list reports the pull to onOverscroll, which moves the hint and,
 * on letting go, sets refreshing and calls onRefresh. The owner has to answer with
 * refreshCompleted, or no further refresh can start. Rows reach the owner's actions through
 * getActions, so they needn't be given new functions at each drawing.
 */
import { type ListHandle, ReverseList, View } from "@host";
import { Component, createRef, type ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ImageGalleryViewPage } from "@/base-ui/widgets/images/image-gallery-view-page";
import { TimeUtils } from "@/common-base-module/time-utils";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { type ChatMessage, ChatMessageStatus } from "../data/chat-message";
import { isWrittenBy, type MessageActions } from "./message-menu";
import { MessageView } from "./message-view";

/** how far the user pulls beyond the oldest message to see the hint, and to load more on letting go */
const hintDistance = 5;
/**
 * Has to be exceeded: letting go at exactly 50 loads nothing.
 */
const refreshDistance = 50;
/** After this many milliseconds without messages, the next one shows its time. */
const pause = 5 * 60_000;

interface ChatMessageListProps extends MessageActions {
  /** newest first */
  messages: readonly ChatMessage[];
  cacheDir: string | undefined;
  onReachEnd(): void;
  /** Without the two, a pull does nothing. */
  dragToRefreshView: (() => ReactNode) | undefined;
  refreshView: (() => ReactNode) | undefined;
  onRefresh(): void;
}

/** The messages of a chat, the newest lowest. */
export class ChatMessageList extends Component<ChatMessageListProps, { refreshing: boolean }> {
  /**
   * True from letting go until refreshCompleted. Nothing else resets it, so the owner must call
   * that after a failed load too.
   */
  override state = { refreshing: false };
  private readonly list = createRef<ListHandle>();
  private readonly hint = createRef<PullHint>();
  /**
   * The distance reported last. No drawing depends on it, so it isn't part of the state.
   */
  private pulled = 0;

  refreshCompleted(): void {
    this.setState({ refreshing: false });
  }

  scrollToIndex(index: number, animated: boolean): void {
    // Offset 0 is the end with the newest message, because the list is reversed.
    if (index === 0) this.list.current?.scrollTo(0, 0, animated);
    else this.list.current?.scrollToIndex(0, index, animated);
  }

  /**
   * Letting go is recognised by a fall straight to 0. Reports of 20, 60, 0 start a refresh; 20,
   * 60, 30, 0 don't, because the last distance before 0 was only 30.
   */
  private readonly onOverscroll = (distance: number): void => {
    const isReleased = distance === 0 && this.pulled > refreshDistance;
    this.pulled = distance;
    // Goes directly to the hint, which is absent during a refresh or without dragToRefreshView.
    this.hint.current?.setState({ distance });
    if (!isReleased || this.state.refreshing || !this.props.refreshView) return;
    this.setState({ refreshing: true });
    this.props.onRefresh();
  };

  private readonly openImage = (url: string): void => {
    // The gallery runs from old to new, the messages the other way, hence the reversal. With
    // pictures C, B and A, newest first, and B revoked, the gallery gets A and C, and a tap on C
    // opens page 1.
    const urls = this.props.messages
      .flatMap(({ image, status }) => (image && status !== ChatMessageStatus.revoked ? [image] : []))
      .reverse();
    void KIVNavigator.navigateToPage(
      <ImageGalleryViewPage images={urls.map((one) => ({ url: one }))} initialPage={urls.indexOf(url)} />,
    );
  };

  /**
   * Stays the same function between drawings, yet reads the current props when it is called.
   */
  private readonly getActions = (): MessageActions => this.props;

  private readonly renderRow = (index: number): ReactNode => {
    const { messages, cacheDir, user, isFinish = false } = this.props;
    const message = messages[index]!;
    // The next index is the older message. The oldest row has none and counts from 0, so it shows
    // its time if it has one.
    const before = messages[index + 1]?.createdAt?.getTime() ?? 0;
    // A message exactly 5 minutes after the one before shows no time, one after 6 minutes does. A
    // message without a date counts as 0 and never shows one.
    const isAfterPause = (message.createdAt?.getTime() ?? 0) - before > pause;
    return (
      <View style={{ paddingBottom: index === 0 ? Sizes.dp12 : 0 }}>
        <MessageView
          message={message}
          status={message.status}
          sendFailed={message.sendFailed}
          senderName={message.user?.name}
          avatar={message.user?.avatar}
          card={message.render()}
          isMine={isWrittenBy(message, user)}
          isFinish={isFinish}
          time={isAfterPause ? TimeUtils.formatDateTimeAsThreeDays(message.createdAt) : undefined}
          cacheDir={cacheDir}
          getActions={this.getActions}
          onOpenImage={this.openImage}
        />
      </View>
    );
  };

  /**
   * The refresh view takes the hint's place, so the two are never drawn together. A row's key is
   * the message's id, else its creation time, and only without both its index.
   */
  override render(): ReactNode {
    const { messages, dragToRefreshView, refreshView, onReachEnd } = this.props;
    const { refreshing } = this.state;
    return (
      <View style={{ flex: 1, overflow: "hidden" }}>
        {refreshing ? refreshView?.() : dragToRefreshView && <PullHint ref={this.hint} build={dragToRefreshView} />}
        <ReverseList
          ref={this.list}
          style={KIVStyles.flex1}
          numberOfRows={messages.length}
          renderRow={this.renderRow}
          getRowKey={(index) => messages[index]!.id ?? messages[index]!.createdAt?.getTime() ?? index}
          onEndReached={onReachEnd}
          onOverscroll={this.onOverscroll}
        />
      </View>
    );
  }
}

/** The hint in the gap that a pull opens. It has a state of its own, so that the rows aren't drawn again. */
class PullHint extends Component<{ build(): ReactNode }, { distance: number }> {
  override state = { distance: 0 };

  override render(): ReactNode {
    const { distance: height } = this.state;
    // Beyond this the view is as high as the pull, with its content at the lower edge, so the hint
    // moves along with the messages.
    if (height <= hintDistance) return null;
    return (
      <View style={{ position: "absolute", left: 0, right: 0, top: 0, height, justifyContent: "flex-end" }}>
        {this.props.build()}
      </View>
    );
  }
}
