import { FileUtils } from "@/common-base-module/file-utils";
import { UUIDGen } from "@/common-base-module/uuid";
import { KIVApiError } from "@/net/api-errors";
import { exchange } from "@/net/request";
import { OssTokenAgent } from "./oss-agents";

/** Milliseconds; a photo over a weak connection takes longer than a normal request may. */
const UPLOAD_TIMEOUT = 120_000;

/** The types that the storage reports when a file is read. */
const contentTypes: Record<string, string> = {
  ".jpg": "image/jpeg",
  ".jpeg": "image/jpeg",
  ".png": "image/png",
  ".m4a": "audio/mp4",
  ".webm": "audio/webm",
};

/**
 * Stores a file of this device for the clinic and answers its address. `folder` is the clinic's id, "/" and a value of
 * `OssUpdateModules`. Each upload gets a new name, since different devices often name their pictures alike.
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
