/*
 * Draws one row of the chat. A row picks its look in a fixed order: a withdrawn message becomes a
 * notice, a system message shows just its card, and any other gets an avatar beside a card or a
 * bubble. Content such as text, picture and voice is read from the message itself, whereas values
 * that change in place come in as separate properties, so that the memo comparison notices them.
 * Menu, resend and re-edit fetch their actions through `getActions` at the moment of the press, so
 * a row that wasn't drawn again still gets what the function returns then.
 */
import { type HostNode, host, Image, type Style, View } from "@host";
import { memo, type ReactNode, useRef } from "react";
import { TouchArea } from "@/base-ui/buttons/touch-area";
import { UiUtils } from "@/base-ui/utils/ui-utils";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { LoadingView } from "@/base-ui/views/loading-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { type ChatMessage, ChatMessageStatus, type ChatUser } from "../data/chat-message";
import { displayText } from "../data/im-text";
import { AudioMessage } from "./audio-message";
import { type MessageActions, showMessageMenu } from "./message-menu";

interface BubbleProps {
  message: ChatMessage;
  /**
   * Handed on to voice messages alone; it may still be undefined when the row is drawn.
   */
  cacheDir: string | undefined;
  /** always the same function, so that rows aren't drawn again for it */
  getActions(): MessageActions;
  /**
   * Gets the picture's own address, the same one the thumbnail is drawn from.
   */
  onOpenImage(url: string): void;
}

/** Messages and their senders are changed in place. What a row shows of that are properties of their own. */
interface MessageViewProps extends BubbleProps {
  /** when it was written, above the first message after a pause */
  time: string | undefined;
  /**
   * A copy of the message's status taken when the list is drawn. Reading `message.status` in here
   * instead would leave the row stale, since the message object stays the same.
   */
  status: ChatMessageStatus;
  /**
   * Counts only while the status is `sending`.
   */
  sendFailed: boolean;
  /** The employee wrote it. */
  isMine: boolean;
  /**
   * Once set, a failed message can't be sent again and a withdrawn one can't be edited again.
   */
  isFinish: boolean;
  /**
   * Shown above a colleague's message and in the withdrawal notice. The patient's bubbles and the
   * employee's own carry no name.
   */
  senderName: string | undefined;
  /**
   * Takes precedence over the avatar inside the message's user. That object is shared by a
   * sender's messages and may be filled in later, which the memo comparison wouldn't see.
   */
  avatar: string | undefined;
  /** drawn in place of a bubble */
  card: ReactNode;
}

/**
 * A row of the chat: the patient's at the left, the staff's at the right, the service's in the middle. Memoised, because
 * the list is drawn again with each new message and each confirmation.
 */
export const MessageView = memo(function MessageView(props: MessageViewProps): ReactNode {
  const { message, time, status, isMine, senderName, avatar, card } = props;
  // Without a user the row lies on the staff's side, because each test for the patient's side is
  // then falsy.
  const { user, isSystemMsg } = message;
  return (
    <View style={{ gap: Sizes.dp12, paddingTop: Sizes.dp12, paddingHorizontal: Sizes.dp12 }}>
      {time && <KivText style={[TextStyles.t12NT3, { textAlign: "center" }]}>{time}</KivText>}
      {status === ChatMessageStatus.revoked ? (
        <RevokedLine {...props} />
      ) : isSystemMsg ? (
        card
      ) : (
        <View style={{ flexDirection: user?.otherSide ? "row" : "row-reverse", gap: Sizes.dp8 }}>
          <AvatarContainer user={{ ...user, avatar }} />
          <View style={{ flex: 1, gap: Sizes.dp4, alignItems: user?.otherSide ? "flex-start" : "flex-end" }}>
            {!user?.otherSide && senderName && !isMine ? (
              <KivText style={TextStyles.t12NT3}>{senderName}</KivText>
            ) : null}
            {card ?? (
              <View style={{ flexDirection: "row", alignItems: "flex-end", gap: Sizes.dp6 }}>
                {!user?.otherSide && <SendStatus {...props} />}
                <Bubble {...props} />
              </View>
            )}
          </View>
        </View>
      )}
    </View>
  );
});

/**
 * The caller's style is spread last, so it can override the size and the rounding. A missing user
 * leaves both the picture and its placeholder undefined.
 */
export function AvatarContainer({ user, style }: { user: ChatUser | undefined; style?: Style }): ReactNode {
  return (
    <AssetImageView
      src={user?.avatar}
      name={user?.avatarPlaceHolder}
      ignoreTheme={false}
      resizeMode="cover"
      style={{ width: Sizes.dp40, height: Sizes.dp40, borderRadius: Sizes.dp20, ...style }}
    />
  );
}

/**
 * A picture wins over voice, and voice over text, so a message with a picture and a text shows the
 * picture alone.
 */
function Bubble({ message, cacheDir, getActions, onOpenImage }: BubbleProps): ReactNode {
  const contentRef = useRef<HostNode>(null);
  const { text, image, imageSize, audio, user } = message;
  // The bubble is measured at the press and not when drawn, because scrolling moves it in the
  // window meanwhile.
  const onLongClick = async () =>
    showMessageMenu(message, getActions(), await UiUtils.measureInWindow(contentRef.current));
  // Has to contrast with the bubble's background below: white behind the patient's words, the main
  // colour behind the staff's. Change both together.
  const color = user?.otherSide ? Colors.T1 : Colors.white;
  return (
    <View
      ref={contentRef}
      style={{
        maxWidth: host.window.width * 0.6,
        borderRadius: Sizes.dp6,
        overflow: "hidden",
        backgroundColor: image ? Colors.D2 : user?.otherSide ? Colors.white : Colors.mainColor,
      }}
    >
      {image ? (
        <KivView airTestKey="图片消息" onClick={() => onOpenImage(image)} onLongClick={onLongClick}>
          <Image src={image} resizeMode="cover" style={thumbnailSize(imageSize)} />
        </KivView>
      ) : audio ? (
        <AudioMessage audio={audio} cacheDir={cacheDir} color={color} onLongClick={onLongClick} />
      ) : (
        <View style={{ paddingHorizontal: Sizes.dp12, paddingVertical: Sizes.dp9 }} onLongClick={onLongClick}>
          <KivText style={TextStyles.t16NT1.copyWith({ color })}>{displayText(text)}</KivText>
        </View>
      )}
    </View>
  );
}

/** In the picture's own shape, but never a strip too thin to hit. */
function thumbnailSize({ width, height } = { width: 1, height: 1 }): Style {
  // The longer side becomes 150, so small pictures grow as well. 1200 × 300 gives a scale of 0.125
  // and 150 × 37.5; the height is then raised to `Sizes.dp56` if that is more, and `cover` crops
  // what no longer fits. Without a size the default 1 × 1 makes a square of 150.
  const scale = 150 / Math.max(width, height);
  return { width: Math.max(width * scale, Sizes.dp56), height: Math.max(height * scale, Sizes.dp56) };
}

/**
 * Stands beside the staff's bubbles: a read mark once the service has the message, a spinner while
 * it is under way, and after a failure a line that sends it again.
 */
function SendStatus({ message, status, sendFailed, isFinish, getActions }: MessageViewProps): ReactNode {
  // Withdrawn messages don't get here, so what isn't read is unread. Testing the status first also
  // means that a failure flag left from an earlier attempt no longer shows.
  if (status !== ChatMessageStatus.sending)
    return <KivText style={TextStyles.t12NT3}>{status === ChatMessageStatus.read ? "已读" : "未读"}</KivText>;
  if (!sendFailed) return <LoadingView size={Sizes.dp14} color={Colors.T3} />;
  return (
    <KivView
      style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp2 }}
      onClick={isFinish ? undefined : () => getActions().onResendMessage(message)}
    >
      <TouchArea width={Sizes.dp44} height={Sizes.dp16} />
      <IconFontView name="Attention" size={Sizes.dp16} color={Colors.R2} />
      <KivText style={TextStyles.t12NR2}>{isFinish ? "未发送" : "点击重发"}</KivText>
    </KivView>
  );
}

/**
 * `||` and not `??`, so that an empty name also falls back to the general word for the other side.
 */
function RevokedLine({ message, senderName, isMine, isFinish, getActions }: MessageViewProps): ReactNode {
  // Editing again needs a text to put back, so a withdrawn message without one offers nothing.
  return (
    <View style={{ ...KIVStyles.rowAlignCenter, justifyContent: "center", gap: Sizes.dp8 }}>
      <KivText style={TextStyles.t12NT3}>{`${isMine ? "你" : senderName || "对方"}撤回了一条消息`}</KivText>
      {isMine && message.text && !isFinish ? (
        <KivView onClick={() => getActions().onRedoRevokeMessage(message)}>
          <TouchArea width={Sizes.dp44} height={Sizes.dp16} />
          <KivText style={TextStyles.t12NM}>重新编辑</KivText>
        </KivView>
      ) : null}
    </View>
  );
}
