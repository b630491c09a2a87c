import { FileUtils } from "@/common-base-module/file-utils";
import { UUIDGen } from "@/common-base-module/uuid";
import { KIVApiError } from "@/net/api-errors";
import { exchange } from "@/net/request";
import { OssTokenAgent } from "./oss-agents";

/** A photo over a weak connection takes longer than a normal request may. */
const UPLOAD_TIMEOUT = 120_000;

/** What the storage tells browsers when they read the file. */
const contentTypes: Record<string, string> = {
  ".jpg": "image/jpeg",
  ".jpeg": "image/jpeg",
  ".png": "image/png",
  ".m4a": "audio/mp4",
  ".webm": "audio/webm",
};

/**
 * Stores a file of this device for the clinic and answers its address. `folder` is the clinic's id, "/" and a value of
 * `OssUpdateModules`. Each upload gets a name of its own: pictures of two devices are often called the same.
 */
export async function uploadFile(path: string, folder: string): Promise<string> {
  const bytes = await FileUtils.readBytes(path);
  const extension = FileUtils.getFileExt(path)?.toLowerCase() ?? "";
  const storage = await OssTokenAgent.getOssProxyToken({ fileDir: folder });
  const key = `${storage.fileDir ?? folder}/${UUIDGen.generate()}${extension}`;
  const place = `${storage.endpoint}/${storage.bucket}`;
  const url = `${place}/${key}`;
  const rsp = await exchange({
    method: "PUT",
    url,
    headers: {
      "x-oss-security-token": storage.securityToken ?? "",
      "Content-Type": contentTypes[extension] ?? "application/octet-stream",
    },
    body: bytes,
    timeout: UPLOAD_TIMEOUT,
  });
  if (!rsp.ok) throw new KIVApiError(rsp.status, "文件上传失败", {}, url, "PUT");
  return `${storage.kivBaseUrlPrefix ?? place}/${key}`;
}
