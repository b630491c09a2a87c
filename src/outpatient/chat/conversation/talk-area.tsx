/*
 * Turns a held press into a voice recording. Touching down starts a timer; when it fires, a dialog
 * opens whose promise later yields the recording for `onRecorded`. Moving the finger only tells
 * the dialog whether letting go would cancel. Lifting, a cancelled touch and unmounting all end in
 * `release`, which stops the timer and hides the dialog.
 */
import { type HostTouchEvent, View } from "@host";
import type { ReactNode } from "react";
import type { Subscription } from "rxjs";
import { BaseComponent } from "@/base-ui/base-component";
import { KivText } from "@/base-ui/views/kiv-text";
import { delayed } from "@/common-base-module/async";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { AudioRecordDialog, type Recording } from "./audio-record-dialog";

/** The shortest press that starts a recording, in milliseconds. */
const pressTime = 200;
/** The recording is cancelled if the finger moves further than this up or down. */
const kVoiceCancelDistance = 60;

/** Records as long as it is held. */
export class TalkArea extends BaseComponent<{ onRecorded(recording: Recording): void }, { pressed: boolean }> {
  override state = { pressed: false };
  /**
   * Where the finger came down; `cancels` measures from here.
   */
  private downY = 0;
  private _showRecordVoiceTimer: Subscription | undefined;
  private _voiceRecordDialog: AudioRecordDialog | undefined;

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    this.release(true);
  }

  private readonly onTouchDown = ({ page_y }: HostTouchEvent): void => {
    // Ends what an earlier press left, so that the fields hold one timer and one dialog at most.
    this.release(true);
    this.downY = page_y;
    this.setState({ pressed: true });
    this._showRecordVoiceTimer = delayed(pressTime).subscribe(async () => {
      this._voiceRecordDialog = new AudioRecordDialog();
      // `release` has usually cleared the field by the time this resolves. A result that is empty
      // is dropped.
      const recording = await this._voiceRecordDialog.show();
      if (recording) this.props.onRecorded(recording);
    });
  };

  private cancels({ page_y }: HostTouchEvent): boolean {
    // Exactly 60 still sends: from 300, lifting at 240 sends and at 239 cancels.
    return Math.abs(page_y - this.downY) > kVoiceCancelDistance;
  }

  private release(cancel: boolean): void {
    // A press shorter than `pressTime` ends here before a dialog exists, so nothing is recorded.
    this._showRecordVoiceTimer?.unsubscribe();
    void this._voiceRecordDialog?.hide(cancel);
    this._voiceRecordDialog = undefined;
    this.setState({ pressed: false });
  }

  override render(): ReactNode {
    const { pressed } = this.state;
    return (
      <View
        accessibilityLabel="按住说话"
        style={{
          ...KIVStyles.centerChild,
          flex: 1,
          height: Sizes.dp40,
          borderRadius: Sizes.dp4,
          backgroundColor: pressed ? Colors.buttonPressed : Colors.whiteSmoke,
        }}
        onTouchDown={this.onTouchDown}
        onTouchMove={(touch) => this._voiceRecordDialog?.setCanCancelWhenTouchUp(this.cancels(touch))}
        onTouchEnd={(touch) => {
          touch.consume();
          this.release(this.cancels(touch));
        }}
        onTouchCancel={() => this.release(true)}
      >
        <KivText style={TextStyles.t16MT1}>{pressed ? "松开 发送" : "按住 说话"}</KivText>
      </View>
    );
  }
}
