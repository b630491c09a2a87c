import { host } from "@host";

export class ZipUtils {
  /** Unpacks everything or nothing. Fails when an entry's path would lie outside the folder. */
  static async unzip(zipFile: string, folder: string): Promise<void> {
    await host.call("Zip", "unzip", { path: zipFile, target: folder });
  }
}
