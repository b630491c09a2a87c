/*
 * Records from the microphone into a temporary file. `start` and `stop` share the promise
 * `current`, and `release` clears it and turns the microphone off, whether or not anything is
 * saved.
 */
import { files, temporaryPath } from "./files/files";
import type { HostModule } from "./module";
import { unavailable } from "./notices";

/**
 * The recording started last. It is set before the browser has granted the microphone, so that a release can end it
 * even then.
 */
let current: Promise<MediaRecorder> | undefined;

export const audioRecorder: HostModule = {
  async start() {
    await release();
    const started = record();
    current = started;
    await started;
  },

  /** Undefined when nothing was recorded. */
  async stop(): Promise<{ path: string } | undefined> {
    const recorder = await current;
    if (!recorder) return undefined;
    const content = new Promise<Blob>((resolve) => {
      // Set before `recorder.stop()`, which delivers the whole sound in one event, since the
      // recorder was started without a time slice.
      recorder.ondataavailable = ({ data }) => resolve(data);
    });
    recorder.stop();
    await release();
    const sound = await content;
    if (!sound.size) return undefined;
    const path = temporaryPath(sound.type.includes("mp4") ? "m4a" : "webm");
    await files.write(path, sound);
    return { path };
  },

  release,
};

async function record(): Promise<MediaRecorder> {
  if (!navigator.mediaDevices) unavailable("此页面不是安全连接，无法录音");
  const microphone = await navigator.mediaDevices
    .getUserMedia({ audio: true })
    .catch(() => unavailable("无法使用麦克风"));
  const recorder = new MediaRecorder(microphone);
  recorder.start();
  return recorder;
}

async function release(): Promise<void> {
  const ended = current;
  // Cleared before the wait, so that a recording started in the meantime isn't forgotten.
  current = undefined;
  // A recording that failed to start has no tracks to stop, so its error is dropped here; `start`
  // still reports it.
  const recorder = await ended?.catch(() => undefined);
  for (const track of recorder?.stream.getTracks() ?? []) track.stop();
}
