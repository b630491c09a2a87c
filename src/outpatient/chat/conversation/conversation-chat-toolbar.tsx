/*
 * Takes the next message of a chat as text or voice and hands it to the page's onSend. Typed text
 * goes through sendText, a recording through sendVoice, which uploads it first; both ask
 * checkFinished before they reach send, which builds the ChatMessage. The text lives in the state
 * and is also stored per conversation, from where a new toolbar takes it up again. The panel with
 * the tools is open while state.panelHeight holds an animation, which the toolbar creates and has
 * to destroy.
 */
import { HostAnimation, View } from "@host";
import { createRef, type ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { uploadFile } from "@/base-business/oss/oss-upload";
import { clinicSharedPreferences } from "@/base-business/preferences";
import { BaseComponent } from "@/base-ui/base-component";
import { TouchArea } from "@/base-ui/buttons/touch-area";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { DeviceUtils } from "@/base-ui/utils/device-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { FileUtils } from "@/common-base-module/file-utils";
import { Colors } from "@/theme/colors";
import type { IconName } from "@/theme/icon-glyphs";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChatMessage, type ChatMessageOptions, type ChatUser } from "../data/chat-message";
import type { Recording } from "./audio-record-dialog";
import { chatFolder } from "./chat-folder";
import { kExpandPanelHeight } from "./chat-tool-box";
import { TalkArea } from "./talk-area";

const kTextInputMinHeight = Sizes.dp22;
/**
 * The input grows with its content up to four lines, 88 at 22 each.
 */
const kTextInputMaxHeight = 4 * kTextInputMinHeight;
const kExpandPanelAnimDuration = 150;

interface ToolbarProps {
  /**
   * Read only when the toolbar is created, so another conversation needs a new instance.
   */
  conversationId: string;
  user: ChatUser | undefined;
  isFinish?: boolean | undefined;
  onSend(message: ChatMessage): Promise<void>;
  onFocus?(): void;
  onPanelExpand?(): void;
  /**
   * Without it there is no button for the panel.
   */
  expandPanelBuilder?: (() => ReactNode) | undefined;
  /**
   * Drawn above the input row, whether or not the tools are open.
   */
  absolutPanelBuilder?: (() => ReactNode) | undefined;
}

interface ToolbarState {
  text: string;
  /** false: voice */
  textMode: boolean;
  /**
   * The measured height within the two limits; used only while there is text.
   */
  textInputHeight: number;
  /** exists while the tools are shown */
  panelHeight: HostAnimation | undefined;
}

/** Where a chat's next message is typed or spoken, with the page's tools below. */
export class ConversationChatToolbar extends BaseComponent<ToolbarProps, ToolbarState> {
  /**
   * Has to stand before the state, whose initial text is read with this key.
   */
  private readonly unsentKey = `unsent text ${this.props.conversationId}`;
  override state: ToolbarState = {
    text: clinicSharedPreferences.getString(this.unsentKey) ?? "",
    textMode: true,
    textInputHeight: kTextInputMinHeight,
    panelHeight: undefined,
  };
  private readonly _textInput = createRef<KivTextInput>();
  /**
   * The closing under way, shared by all calls that come before it ends.
   */
  private closing: Promise<void> | undefined;

  /**
   * Keeps what isn't sent yet for the employee's return: he may have to look something up, also in another clinic, and
   * the phone may close the application meanwhile.
   */
  override componentDidUpdate(_props: ToolbarProps, { text }: ToolbarState): void {
    // Other changes of state, such as the height, pass here too and need no writing.
    if (text !== this.state.text) clinicSharedPreferences.setString(this.unsentKey, this.state.text || undefined);
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // The animation would otherwise outlive the view that it drives.
    this.state.panelHeight?.destroy();
  }

  /** Puts a text into the input, so that the employee can continue writing it. */
  edit(text: string | undefined): void {
    // Nothing to edit leaves alone what is already typed.
    if (!text) return;
    // The input exists only in text mode. Coming from voice mode, the ref is set only after this
    // update, so value and focus have to wait for the callback.
    this.setState({ text, textMode: true }, () => {
      this._textInput.current?.setValue(text);
      this._textInput.current?.focus();
    });
  }

  /**
   * Ends when the panel is gone, or at once if none is open. The first call decides about the
   * animation: one without it that comes during the 150 ms waits for the running one.
   */
  async hideExpandPanel(animate = true): Promise<void> {
    const { panelHeight } = this.state;
    if (!panelHeight) return;
    this.closing ??= new Promise((closed) => {
      panelHeight.update({ toValue: 0, duration: animate ? kExpandPanelAnimDuration : 0 }, closed);
    });
    await this.closing;
    // Cleared so that the next panel gets a closing of its own instead of this finished one.
    this.closing = undefined;
    panelHeight.destroy();
    this.setState({ panelHeight: undefined });
  }

  private readonly togglePanel = (): void => {
    if (this.state.panelHeight) return void this.hideExpandPanel();
    // The keyboard has to go, because the tools open below the input row.
    focusedInput.current?.blur();
    const panelHeight = new HostAnimation({
      startValue: 1,
      toValue: kExpandPanelHeight,
      duration: kExpandPanelAnimDuration,
      timingFunction: "linear",
    });
    // Started from the callback, when the view whose height it drives has been drawn.
    this.setState({ panelHeight }, () => panelHeight.start(this.props.onPanelExpand));
  };

  /**
   * The text stays in the state while voice mode is on, so it is back in the input on return.
   */
  private readonly toggleMode = (): void => {
    focusedInput.current?.blur();
    void this.hideExpandPanel();
    this.setState({ textMode: !this.state.textMode });
  };

  /**
   * On iOS "ok" followed by return arrives as "ok\n" and is sent as "ok". Elsewhere the line break
   * remains part of the text.
   */
  private readonly onChangeText = (text: string): void => {
    // the return key is this keyboard's send key
    if (DeviceUtils.isIOS() && text.endsWith("\n")) this.sendText(text);
    else this.setState({ text });
  };

  private sendText(typed: string): void {
    // trim only tests for content: two spaces give an empty text, which isn't sent, while "  hi\n"
    // becomes "  hi" and keeps its leading spaces.
    const text = typed.trim() && typed.replace(/\n$/, "");
    // a text that can't be sent stays in the input, so that it can be copied
    const kept = text && this.checkFinished() ? text : "";
    // The state alone isn't enough. If "ok\n" is refused on iOS, the state already holds "ok" and
    // wouldn't change, so the line break would stay in the input.
    this._textInput.current?.setValue(kept);
    this.setState({ text: kept });
    if (text && !kept) void this.send({ text });
  }

  /**
   * Owns the recorded file and deletes it once it was sent, refused because the consultation is
   * over, or given up. Until then it is needed for another try.
   */
  private readonly sendVoice = async (recording: Recording): Promise<void> => {
    const { path, duration } = recording;
    try {
      const url =
        !this.checkFinished() && (await new OneRequest().run("正在发送", () => uploadFile(path, chatFolder())));
      // There is no url if the consultation has ended; the file is then deleted without being
      // sent.
      if (url) await this.send({ audio: { url, duration } });
    } catch (error) {
      // nobody wants to say all of it once more
      const answer = await showQueryDialog("语音发送失败", errorSummary(error), "重试", "放弃");
      // Starts again with the upload, even if only onSend had failed. Returning here leaves the
      // deletion to that call.
      if (answer === DialogIndex.positive) return this.sendVoice(recording);
    }
    await FileUtils.deleteFile(path).catchIgnore();
  };

  /**
   * Stamps the message when it goes out, so a voice message carries the time after its upload, not
   * that of the recording.
   */
  private send(content: ChatMessageOptions): Promise<void> {
    return this.props.onSend(new ChatMessage({ ...content, user: this.props.user, createdAt: new Date() }));
  }

  /**
   * Tells the user as well as the caller, so ask only when something is about to be sent. An unset
   * isFinish means that the chat goes on.
   */
  private checkFinished(): boolean {
    if (this.props.isFinish) void Toast.show("咨询已结束", { warning: true });
    return !!this.props.isFinish;
  }

  override render(): ReactNode {
    const { expandPanelBuilder, absolutPanelBuilder } = this.props;
    const { text, textMode, panelHeight } = this.state;
    return (
      <View>
        {absolutPanelBuilder?.()}
        <View
          style={{
            ...KIVStyles.topLine,
            flexDirection: "row",
            alignItems: "flex-end",
            paddingHorizontal: Sizes.dp4,
            paddingVertical: Sizes.dp8,
            backgroundColor: Colors.white,
          }}
        >
          <BarIcon name={textMode ? "mic" : "keyboard"} label={textMode ? "语音" : "键盘"} onClick={this.toggleMode} />
          {textMode ? this.renderInput() : <TalkArea onRecorded={this.sendVoice} />}
          {expandPanelBuilder && <BarIcon name="plus_circle_glyph" label="更多功能" onClick={this.togglePanel} />}
          {textMode && text !== "" && <SendButton onClick={() => this.sendText(text)} />}
        </View>
        {panelHeight && (
          <View style={{ height: panelHeight, overflow: "hidden", backgroundColor: Colors.white }}>
            {expandPanelBuilder?.()}
          </View>
        )}
      </View>
    );
  }

  private renderInput(): ReactNode {
    // The height is kept between one line and four: 10 becomes 22, 200 becomes 88. An empty input
    // takes one line whatever was measured last, so it shrinks at once after sending.
    const { text, textInputHeight } = this.state;
    return (
      <View
        style={{
          flex: 1,
          paddingHorizontal: Sizes.dp10,
          paddingVertical: Sizes.dp9,
          borderRadius: Sizes.dp4,
          backgroundColor: Colors.whiteSmoke,
        }}
        onClick={() => this._textInput.current?.focus()}
      >
        <KivTextInput
          ref={this._textInput}
          value={text}
          multiline
          numberOfLines={1}
          placeholder={this.props.isFinish ? "本次咨询已结束" : "输入消息"}
          returnKeyType={DeviceUtils.isIOS() ? "send" : undefined}
          style={{ height: text ? textInputHeight : kTextInputMinHeight }}
          onChangeText={this.onChangeText}
          onContentSizeChange={({ contentSize: { height } }) =>
            this.setState({ textInputHeight: Math.min(Math.max(height, kTextInputMinHeight), kTextInputMaxHeight) })
          }
          onFocus={() => {
            // Closes without the animation, so that the panel isn't still shrinking while the
            // keyboard comes up.
            void this.hideExpandPanel(false);
            this.props.onFocus?.();
          }}
        />
      </View>
    );
  }
}

/**
 * The label isn't displayed; it only names the button for airTestKey.
 */
const BarIcon = ({ name, label, onClick }: { name: IconName; label: string; onClick(): void }): ReactNode => (
  <KivView
    airTestKey={label}
    style={{ ...KIVStyles.centerChild, width: Sizes.dp44, height: Sizes.dp40 }}
    onClick={onClick}
  >
    <IconFontView name={name} size={Sizes.dp26} color={Colors.T1} />
  </KivView>
);

const SendButton = ({ onClick }: { onClick(): void }): ReactNode => (
  <KivView
    style={{
      ...KIVStyles.centerChild,
      width: Sizes.dp56,
      height: Sizes.dp40,
      marginRight: Sizes.dp8,
      borderRadius: Sizes.dp4,
      backgroundColor: Colors.mainColor,
    }}
    onClick={onClick}
  >
    <TouchArea width={Sizes.dp56} height={Sizes.dp40} />
    <KivText style={TextStyles.t16NW}>发送</KivText>
  </KivView>
);
