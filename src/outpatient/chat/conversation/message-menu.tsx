/*
 * Decides what can be done with a chat message, shows these entries in a bubble beside it and
 * carries out the chosen one. `menuOf` makes the decision from the message and the page's
 * callbacks alone, so it can be tested without a view. `showMessageMenu` waits until the bubble is
 * gone before it acts, and reports a failure as a toast.
 */
import { type HostRect, View } from "@host";
import { errorToStr } from "@/base-business/error-text";
import { Clipboard } from "@/base-business/native/clipboard";
import { GallerySaver } from "@/base-business/native/gallery-saver";
import { OverlayTips } from "@/base-ui/toast/overlay-tips";
import { Toast } from "@/base-ui/toast/toast";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { type ChatMessage, ChatMessageStatus, type ChatUser } from "../data/chat-message";
import { ReportOfViolationsView } from "./report-of-violations-view";

/** What can be done with the messages of a chat, and by whom. */
export interface MessageActions {
  user: ChatUser | undefined;
  isFinish?: boolean | undefined;
  onRevokeMessage?: ((message: ChatMessage) => void) | undefined;
  onAddImageToMedicalRecord?: ((url: string) => void) | undefined;
  /** Puts a withdrawn text back into the input. */
  onRedoRevokeMessage(message: ChatMessage): void;
  onResendMessage(message: ChatMessage): void;
}

interface MenuEntry {
  title: string;
  act(): unknown;
}

/**
 * Compares ids, not records, and answers false while the employee isn't known, so that nothing can
 * be withdrawn by mistake.
 */
export const isWrittenBy = (message: ChatMessage, user: ChatUser | undefined): boolean =>
  !!user && message.user?.uid === user.uid;

/**
 * The entries appear in the order in which they are added. Titles must differ within a menu,
 * because they serve as keys when it is drawn.
 */
export function menuOf(message: ChatMessage, actions: MessageActions): MenuEntry[] {
  const { text, image, status, sendFailed } = message;
  const { user, isFinish, onRevokeMessage, onAddImageToMedicalRecord } = actions;
  const isMine = isWrittenBy(message, user);
  const entries: MenuEntry[] = [];
  if (text) entries.push({ title: "复制", act: () => copyText(text) });
  if (image && onAddImageToMedicalRecord)
    entries.push({ title: "添加到病历", act: () => onAddImageToMedicalRecord(image) });
  if (image) entries.push({ title: "保存图片", act: () => save(image) });
  // A message still on its way can't be withdrawn, and after the end of the consultation none can.
  if (isMine && onRevokeMessage && !isFinish && status !== ChatMessageStatus.sending)
    entries.push({ title: "撤回", act: () => onRevokeMessage(message) });
  // Uses the same callback as 撤回, but needs the opposite status, so the two never appear together.
  // It is offered even after the consultation has ended. While a message is on its way and hasn't
  // failed, neither is there.
  if (isMine && onRevokeMessage && sendFailed && status === ChatMessageStatus.sending)
    entries.push({ title: "删除", act: () => onRevokeMessage(message) });
  if (text && !isMine) entries.push({ title: "举报", act: () => ReportOfViolationsView.show() });
  return entries;
}

/** `anchor` is where the message lies in the window. */
export async function showMessageMenu(message: ChatMessage, actions: MessageActions, anchor: HostRect): Promise<void> {
  const entries = menuOf(message, actions);
  // An empty bubble would be of no use, as for a colleague's recording.
  if (entries.length === 0) return;
  // Stays undefined when the bubble is closed without a choice, and then nothing is done.
  let chosen: MenuEntry | undefined;
  const choose = (entry: MenuEntry) => {
    chosen = entry;
    void OverlayTips.currentInstance?.hide(true);
  };
  const menu = () => (
    <View style={{ flexDirection: "row", paddingHorizontal: Sizes.dp4 }}>
      {entries.map((entry) => (
        <KivView key={entry.title} style={{ padding: Sizes.dp12 }} onClick={() => choose(entry)}>
          <KivText style={TextStyles.t14NW}>{entry.title}</KivText>
        </KivView>
      ))}
    </View>
  );
  // The choice is carried out only after this, so that a toast or page it opens doesn't meet the
  // bubble.
  await OverlayTips.show(menu, anchor, { arrowSize: Sizes.dp14 });
  try {
    // Awaited inside the `try`, so that an error thrown at once and a promise rejected later both
    // end in the toast.
    await chosen?.act();
  } catch (error) {
    void Toast.show(errorToStr(error), { warning: true });
  }
}

export async function copyText(text: string): Promise<void> {
  // If this fails, the success toast is skipped and the error goes to the caller, which for the
  // menu is `showMessageMenu`.
  await Clipboard.setText(text);
  void Toast.show("已复制到剪切板", { success: true });
}

async function save(image: string): Promise<void> {
  // A result of false is reported here, while an error goes on to `showMessageMenu`, which shows
  // its text.
  const success = await GallerySaver.saveImage(image);
  void Toast.show(success ? "保存成功" : "保存失败", { success, warning: !success });
}
