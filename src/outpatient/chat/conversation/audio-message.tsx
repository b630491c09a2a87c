/*
 * Shows a voice message as a bubble that fetches its audio when tapped and then plays it. A tap
 * runs onClick, which gets a local path from fetch and hands it to play. Progress is kept in
 * state.step, from which render chooses the spinner, the moving wave or a failure text. A failed
 * message can simply be tapped again, since onClick treats only downloading and playing
 * differently.
 */
import type { ReactNode } from "react";
import { interval } from "rxjs";
import { AudioPlayer } from "@/base-business/native/audio";
import { BaseComponent } from "@/base-ui/base-component";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { LoadingView } from "@/base-ui/views/loading-view";
import { FileUtils } from "@/common-base-module/file-utils";
import { LogUtils } from "@/common-base-module/log";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/**
 * Shown in this order while playing; the last one is also the picture at rest.
 */
const waves = ["voice_left1", "voice_left2", "voice_left3"] as const;

interface AudioMessageProps {
  audio: { url: string; duration: number };
  /**
   * If undefined, fetch uses the temporary directory.
   */
  cacheDir: string | undefined;
  /** of text and picture */
  color: string;
  onLongClick(): void;
}

interface AudioMessageState {
  step: "idle" | "downloading" | "playing" | "downloadError" | "playError";
  wave: number;
}

/** A voice message. A tap plays it, the next one stops it. */
export class AudioMessage extends BaseComponent<AudioMessageProps, AudioMessageState> {
  override state: AudioMessageState = { step: "idle", wave: 0 };
  /**
   * Set on unmount, so that a download which ends later doesn't begin to play.
   */
  private isGone = false;

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    this.isGone = true;
    // The player is shared by all messages, so one that isn't playing must leave it alone.
    if (this.state.step === "playing") void AudioPlayer.stop();
  }

  private readonly onClick = async (): Promise<void> => {
    if (this.state.step === "downloading") return;
    // The step isn't changed here: play does that once its wait for the player ends.
    if (this.state.step === "playing") return AudioPlayer.stop();
    this.setState({ step: "downloading" });
    // A failure is logged and leaves no path, which the next line turns into downloadError.
    const path = await this.fetch().catch((error) => LogUtils.w("AudioMessage.fetch error = ", error));
    if (!path) this.setState({ step: "downloadError" });
    else if (!this.isGone) await this.play(path);
  };

  private async fetch(): Promise<string> {
    const { audio, cacheDir = await FileUtils.getTmpDir() } = this.props;
    // the address is the sender's: no part of it may lead out of the directory
    const path = `${cacheDir}/audio-${FileUtils.fileNameFromURL(audio.url).replace(/[^\w.-]/g, "_")}`;
    // A file that is already there is reused, so playing again needs no second download.
    if (!(await FileUtils.fileExists(path))) await FileUtils.download(audio.url, path);
    return path;
  }

  private async play(path: string): Promise<void> {
    this.setState({ step: "playing", wave: 0 });
    // Wave 0 is already shown, so tick 0 gives 1, tick 1 gives 2 and tick 2 gives 3 % 3 = 0.
    const moving = interval(300).subscribe((tick) => this.setState({ wave: (tick + 1) % waves.length }));
    try {
      await AudioPlayer.play(path);
      this.setState({ step: "idle" });
    } catch (error) {
      LogUtils.w("AudioMessage.play error = ", error);
      this.setState({ step: "playError" });
    } finally {
      // Needed after success and failure alike, or the timer would go on changing the wave.
      moving.unsubscribe();
    }
  }

  override render(): ReactNode {
    const { audio, color, onLongClick } = this.props;
    const { step, wave } = this.state;
    // At least 1, so 0.3 reads as 1″. The number also sets the width: 10 seconds give 76 + 20 =
    // 96, and from 60 on it stays 196.
    const seconds = Math.max(1, Math.round(audio.duration));
    const failure = step === "downloadError" ? "下载失败" : step === "playError" ? "播放失败" : undefined;
    return (
      <KivView
        airTestKey="语音消息"
        style={{
          ...KIVStyles.rowAlignCenter,
          gap: Sizes.dp6,
          height: Sizes.dp40,
          minWidth: 76 + 2 * Math.min(seconds, 60),
          paddingHorizontal: Sizes.dp12,
        }}
        onClick={this.onClick}
        onLongClick={onLongClick}
      >
        {step === "downloading" ? (
          <LoadingView size={Sizes.dp20} color={color} />
        ) : (
          <AssetImageView
            name={step === "playing" ? waves[wave] : "voice_left3"}
            tintColor={color}
            style={{ width: Sizes.dp20, height: Sizes.dp20 }}
          />
        )}
        <KivText style={TextStyles.t16NT1.copyWith({ color })}>{failure ?? `${seconds}″`}</KivText>
      </KivView>
    );
  }
}
