/*
 * Saves picture and video files through one host method, which gets the file as `path` beside an
 * optional album name.
 */
import { host } from "@host";

export class GallerySaver {
  static saveImage(file: string, albumName?: string): Promise<boolean> {
    return host.call("Gallery", "saveImage", { path: file, albumName });
  }

  /** The host's method "saveImage" takes videos too. */
  static saveVideo(file: string, albumName?: string): Promise<boolean> {
    return host.call("Gallery", "saveImage", { path: file, albumName });
  }
}
