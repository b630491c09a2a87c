import { host } from "@host";
import { Disposable } from "@/common-base-module/disposable";

/** The microphone. Dispose it when done: that also ends a running recording. */
export class AudioRecorder extends Disposable {
  /** Resolves when the recording has begun; the user may be asked for permission first. */
  start(): Promise<void> {
    return host.call("AudioRecorder", "start");
  }

  /** Undefined when nothing was recorded. */
  stop(): Promise<{ path: string } | undefined> {
    return host.call("AudioRecorder", "stop");
  }

  override dispose(): void {
    super.dispose();
    void host.call("AudioRecorder", "release").catchIgnore();
  }
}

/** Plays one sound at a time: a new one ends the one before. */
export class AudioPlayer {
  /** Resolves when the sound has ended or was stopped. */
  static play(path: string): Promise<void> {
    return host.call("AudioPlayer", "play", { path });
  }

  static stop(): Promise<void> {
    return host.call("AudioPlayer", "stop");
  }
}
