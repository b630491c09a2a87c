import { host } from "@host";
import { Disposable } from "@/common-base-module/disposable";

/** The microphone. Its owner disposes it, which ends a recording that still runs. */
export class AudioRecorder extends Disposable {
  /** Settles once it records: the user may be asked first. */
  start(): Promise<void> {
    return host.call("AudioRecorder", "start");
  }

  /** Nothing when nothing was recorded. */
  stop(): Promise<{ path: string } | undefined> {
    return host.call("AudioRecorder", "stop");
  }

  override dispose(): void {
    super.dispose();
    void host.call("AudioRecorder", "release").catchIgnore();
  }
}

/** One sound at a time: the next one ends it. */
export class AudioPlayer {
  /** Settles when the sound has ended or was stopped. */
  static play(path: string): Promise<void> {
    return host.call("AudioPlayer", "play", { path });
  }

  static stop(): Promise<void> {
    return host.call("AudioPlayer", "stop");
  }
}
