/*
 * Lets the user choose or take a picture, scales it down to the given limits and stores it under a
 * new temporary path. Cancelling ends this before anything is written. The size returned is that
 * of the stored picture, not of the chosen one.
 */
import { files, temporaryPath } from "./files/files";
import type { HostModule } from "./module";
import { unavailable } from "./notices";

interface PickOptions {
  source: "camera" | "gallery";
  maxWidth?: number;
  maxHeight?: number;
  /** 0 to 100 */
  imageQuality?: number;
}

export const imagePicker: HostModule = {
  /** Undefined when the user cancels. */
  async pickImage(options: PickOptions): Promise<{ path: string; width: number; height: number } | undefined> {
    const file = await chooseFile(options.source);
    if (!file) return undefined;
    const { picture, width, height } = await shrink(file, options);
    const path = temporaryPath(picture.type === "image/png" ? "png" : "jpg");
    await files.write(path, picture);
    return { path, width, height };
  },
};

function chooseFile(source: PickOptions["source"]): Promise<File | undefined> {
  // without a recent tap the browser silently refuses to open the file dialog
  if (!navigator.userActivation.isActive) unavailable("浏览器没有打开选择框，请再点一次");
  const input = document.createElement("input");
  input.type = "file";
  input.accept = "image/*";
  // A hint to open the rear camera; browsers that don't support it show the usual file dialog.
  if (source === "camera") input.setAttribute("capture", "environment");
  return new Promise((resolve) => {
    input.onchange = () => resolve(input.files?.[0]);
    input.oncancel = () => resolve(undefined);
    input.click();
  });
}

async function shrink(file: File, { maxWidth = Infinity, maxHeight = Infinity, imageQuality = 90 }: PickOptions) {
  const bitmap = await createImageBitmap(file).catch(() => unavailable("无法读取这张图片"));
  // The 1 prevents enlarging, and the smallest ratio keeps the proportions within both limits:
  // 4000 by 3000 with limits of 1000 gives 0.25 and 0.33, so 1000 by 750. A missing limit is
  // infinite and never the smallest.
  const scale = Math.min(1, maxWidth / bitmap.width, maxHeight / bitmap.height);
  const width = Math.round(bitmap.width * scale);
  const height = Math.round(bitmap.height * scale);
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext("2d")!.drawImage(bitmap, 0, 0, width, height);
  // Frees the decoded pixels now instead of at some later garbage collection.
  bitmap.close();
  // only PNG keeps transparency
  const type = file.type === "image/png" ? "image/png" : "image/jpeg";
  // The canvas expects a quality from 0 to 1, so 90 becomes 0.9; for PNG it has no effect.
  return { picture: await canvas.convertToBlob({ type, quality: imageQuality / 100 }), width, height };
}
