import { prepareZXingModule, readBarcodes } from "zxing-wasm/reader";
import reader from "zxing-wasm/reader/zxing_reader.wasm?url";

const PAUSE = 150;

/**
 * Shows the camera's picture and resolves with the first code found in it. Never settles after `signal` was aborted.
 */
export async function watchForCode(video: HTMLVideoElement, signal: AbortSignal, onReady: () => void): Promise<string> {
  const stream = await navigator.mediaDevices.getUserMedia({
    video: { facingMode: "environment", width: { ideal: 1280 } },
  });
  const stop = () => {
    for (const track of stream.getTracks()) track.stop();
  };
  if (signal.aborted) stop();
  signal.addEventListener("abort", stop);
  video.srcObject = stream;
  // otherwise the package would load this file from another company's server
  prepareZXingModule({ overrides: { locateFile: () => reader } });
  await video.play();
  onReady();

  const canvas = new OffscreenCanvas(video.videoWidth, video.videoHeight);
  const context = canvas.getContext("2d", { willReadFrequently: true })!;
  while (!signal.aborted) {
    context.drawImage(video, 0, 0);
    const [code] = await readBarcodes(context.getImageData(0, 0, canvas.width, canvas.height), {
      maxNumberOfSymbols: 1,
    });
    if (code?.text && !signal.aborted) return code.text;
    await new Promise((resolve) => setTimeout(resolve, PAUSE));
  }
  return new Promise(() => {});
}
