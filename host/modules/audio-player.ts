/*
 * Plays a stored file or any other address the browser can load. `play` first calls `player.stop`,
 * which is replaced for each sound.
 */
import { files, isStoredPath } from "./files/files";
import type { HostModule } from "./module";

const player = { stop() {} };

export const audioPlayer: HostModule = {
  /** Resolves when the sound has ended or was stopped. */
  async play({ path }: { path: string }) {
    player.stop();
    const address = isStoredPath(path) ? await files.address(path) : path;
    if (!address) throw new Error(`文件不存在：${path}`);
    const audio = new Audio(address);
    await new Promise<void>((resolve, reject) => {
      // Pausing fires no `ended` event, so without `resolve` the caller of `play` would wait
      // forever.
      player.stop = () => {
        audio.pause();
        resolve();
      };
      audio.onended = () => resolve();
      audio.onerror = () => reject(new Error("无法播放这段录音"));
      audio.play().catch(reject);
    });
  },

  stop: () => player.stop(),
};
