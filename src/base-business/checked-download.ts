import { type DownloadProgress, FileUtils } from "@/common-base-module/file-utils";
import { environment } from "./environment";
import { MD5 } from "./native/kiv-platform-mix";

/**
 * Downloads a file that will be run or installed, and checks it against the digest that the service announced. Without
 * a digest, or with another one, it fails and leaves no file. It also has to come by https, unless the service itself
 * speaks plain http, as the development service does.
 */
export async function downloadChecked(
  { url, md5 }: { url?: string | undefined; md5?: string | undefined },
  path: string,
  onProgress?: DownloadProgress,
): Promise<void> {
  if (!url || !md5) throw new Error(`The download ${url} is announced without its address or digest`);
  if (environment.serverHostScheme === "https" && !/^https:/i.test(url))
    throw new Error(`The download ${url} doesn't come by https`);
  await FileUtils.download(url, path, onProgress);
  const digest = await MD5.md5WithFile(path);
  if (digest.toLowerCase() === md5.toLowerCase()) return;
  await FileUtils.deleteFile(path);
  throw new Error(`The download ${url} has the digest ${digest} in place of ${md5}`);
}
