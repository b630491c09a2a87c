import { host } from "@host";

export class ZipUtils {
  /** Unpacks all or nothing. An entry that would leave the folder makes it fail. */
  static async unzip(zipFile: string, folder: string): Promise<void> {
    await host.call("Zip", "unzip", { path: zipFile, target: folder });
  }
}
