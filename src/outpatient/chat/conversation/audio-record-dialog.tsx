/*
 * Records a voice message while a dialog is shown and answers with the file and its length.
 * AudioRecordDialog owns the recorder and the timers and puts each change into the face subject,
 * from which VoiceRecordDialog draws. show starts record without waiting for it; hide then stops
 * the recorder, keeps or deletes the file and removes the route with the result, for which show is
 * waiting. The flag isOver lets only the first call of hide take effect.
 */
import { View } from "@host";
import { type ReactNode, useSyncExternalStore } from "react";
import { BehaviorSubject, interval, Subscription } from "rxjs";
import { AudioRecorder } from "@/base-business/native/audio";
import { Permission, PermissionStatus, PermissionType } from "@/base-business/native/permission";
import { showDialog } from "@/base-ui/dialog/dialog-builder";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { UniqueKey } from "@/base-ui/navigator/route";
import { Toast } from "@/base-ui/toast/toast";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { delayed } from "@/common-base-module/async";
import { FileUtils } from "@/common-base-module/file-utils";
import { LogUtils } from "@/common-base-module/log";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** The longest recording in seconds. It then ends by itself and is sent. */
const kMaxTime = 60;
/**
 * Bars of the progress row; at 60 seconds in all, each stands for 5.
 */
const blocks = 12;

/**
 * The file belongs to whoever receives this: hide deletes only the files it doesn't hand out.
 */
export interface Recording {
  path: string;
  /** in seconds */
  duration: number;
}

/**
 * What the dialog draws. Each change puts a new object into the subject, because
 * useSyncExternalStore compares by identity and would miss a change made in place.
 */
interface Face {
  /** whole seconds recorded; nothing until the microphone is on */
  progressTick?: number;
  /**
   * Also counts at the time limit: if set, the recording is then dropped instead of sent.
   */
  showCancelWhenTouchUp?: boolean;
  /** hides the dialog while the system asks for the permission to record */
  isLate?: boolean;
}

/** Records while it is shown. Use a new one for each recording. */
export class AudioRecordDialog {
  private readonly _voiceRecord = new AudioRecorder();
  private readonly face = new BehaviorSubject<Face>({});
  private readonly key = UniqueKey();
  private ticks: Subscription | undefined;
  /**
   * Never reset, which is why an instance serves for one recording only.
   */
  private isOver = false;

  /** Answers with the recording; undefined if it was cancelled or has failed. */
  async show(): Promise<Recording | undefined> {
    // A tap on the dialog itself cancels.
    const closed = showDialog<Recording>(<VoiceRecordDialog face={this.face} onClick={() => void this.hide(true)} />, {
      dialogMaskBg: Colors.transparent,
      _innerKey: this.key,
    });
    // Not awaited, because starting may take as long as the user needs to answer the permission
    // request, and hide may be called meanwhile.
    void this.record();
    const recording = await closed;
    // Also stops the timers if the dialog was closed in another way than by hide.
    this.end();
    this._voiceRecord.dispose();
    return recording;
  }

  setCanCancelWhenTouchUp(can: boolean): void {
    const { value } = this.face;
    // An unset flag counts as false, and a repeated value is dropped, so it causes no new drawing.
    if (can !== !!value.showCancelWhenTouchUp) this.face.next({ ...value, showCancelWhenTouchUp: can });
  }

  async hide(cancel: boolean): Promise<void> {
    // The time limit, a tap and the owner of the dialog can all call this; the first one decides.
    if (this.isOver) return;
    // Must come before the first await: it turns away further calls while the recorder stops, and
    // it freezes the duration read next.
    this.end();
    const { progressTick: duration } = this.face.value;
    // Without a duration the microphone was never reported on, so there is nothing to stop.
    const file = duration === undefined ? undefined : await this.stop();
    // The duration counts whole seconds: letting go after 0.8 seconds leaves 0, so the file is
    // deleted and the toast below appears. After 3.7 seconds it is 3 and the file is kept.
    const isKept = file && duration && !cancel;
    if (file && !isKept) await FileUtils.deleteFile(file.path).catchIgnore();
    await KIVNavigator.removeRoute(this.key, isKept ? { path: file.path, duration } : undefined);
    if (duration === 0 && !cancel) void Toast.show("说话时间太短", { warning: true });
  }

  private async record(): Promise<void> {
    try {
      const permission = await Permission.checkPermission(PermissionType.microphone, false).catchIgnore();
      // the system is still asking for the permission
      if (permission !== PermissionStatus.granted) this.face.next({ ...this.face.value, isLate: true });
      await this._voiceRecord.start();
    } catch (error) {
      // the host has told the user why
      LogUtils.w("AudioRecordDialog.record error = ", error);
      // progressTick is still undefined here, so hide neither stops the recorder nor shows the
      // toast.
      return this.hide(true);
    }
    // hide may have run while the start was pending. Timers created now would come after end and
    // have nobody to stop them.
    if (this.isOver) return;
    this.face.next({ ...this.face.value, progressTick: 0 });
    // Holds both timers, so that end stops them with one call.
    this.ticks = new Subscription();
    if (this.face.value.isLate)
      this.ticks.add(delayed(300).subscribe(() => this.face.next({ ...this.face.value, isLate: false })));
    // The interval counts from 0 and first fires after a second, so 0 becomes 1, and 59 becomes 60
    // and ends the recording.
    const ticks = interval(1000).subscribe((before) => {
      this.face.next({ ...this.face.value, progressTick: before + 1 });
      if (before + 1 >= kMaxTime) void this.hide(!!this.face.value.showCancelWhenTouchUp);
    });
    this.ticks.add(ticks);
  }

  /**
   * A failure becomes undefined instead of an exception, so that hide still goes on to close the
   * dialog.
   */
  private async stop(): Promise<{ path: string } | undefined> {
    try {
      return await this._voiceRecord.stop();
    } catch (error) {
      LogUtils.e("AudioRecordDialog.stop error = ", error);
      return undefined;
    }
  }

  /**
   * Runs in hide and once more in show; unsubscribing a second time does nothing.
   */
  private end(): void {
    this.isOver = true;
    this.ticks?.unsubscribe();
  }
}

function VoiceRecordDialog({ face, onClick }: { face: BehaviorSubject<Face>; onClick(): void }): ReactNode {
  const { progressTick, showCancelWhenTouchUp, isLate } = useSyncExternalStore(
    (changed) => {
      // The subject calls back at once with its current value. The snapshot is then still the same
      // object, so React doesn't draw again for it.
      const subscription = face.subscribe(changed);
      return () => subscription.unsubscribe();
    },
    () => face.value,
  );
  // only shown once the microphone is on, because anything said before would be lost
  if (progressTick === undefined || isLate) return <View />;
  return (
    <View
      style={{
        ...KIVStyles.centerChild,
        alignSelf: "center",
        gap: Sizes.dp12,
        width: 180,
        height: 180,
        borderRadius: Sizes.dp12,
        opacity: 0.9,
        backgroundColor: showCancelWhenTouchUp ? Colors.R2 : Colors.black,
      }}
      onClick={onClick}
    >
      {showCancelWhenTouchUp ? (
        <>
          <IconFontView name="cross_circle" size={Sizes.dp48} color={Colors.white} />
          <KivText style={TextStyles.t14NW}>松开手指 取消发送</KivText>
        </>
      ) : (
        <>
          <KivText style={TextStyles.t14NW}>{`${kMaxTime - progressTick}s`}</KivText>
          <IconFontView name="mic" size={Sizes.dp48} color={Colors.white} />
          <_ProgressIndicator progress={progressTick / kMaxTime} count={blocks} />
          <KivText style={[TextStyles.t14NW, { opacity: 0.7 }]}>上滑取消发送</KivText>
        </>
      )}
    </View>
  );
}

/**
 * Bars are rounded up: after 1 of 60 seconds 12 / 60 = 0.2 lights the first bar, after 31 seconds
 * 6.2 lights seven. At 0 all are dim.
 */
const _ProgressIndicator = ({ progress, count }: { progress: number; count: number }): ReactNode => (
  <View style={{ flexDirection: "row", height: Sizes.dp14 }}>
    {Array.from({ length: count }, (_, index) => (
      <View
        key={index}
        style={{
          width: Sizes.dp4,
          marginHorizontal: Sizes.dp3,
          backgroundColor: Colors.white,
          opacity: index < Math.ceil(progress * count) ? 1 : 0.25,
        }}
      />
    ))}
  </View>
);
