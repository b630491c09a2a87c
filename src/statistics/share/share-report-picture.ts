import { WxApi, WxShareScene, WxShareTransactionType } from "@/base-business/native/wx-api";
import { Toast } from "@/base-ui/toast/toast";
import { type CaptureView, captureToTmp } from "@/base-ui/views/capture-view";

/** Sends a report to a WeChat contact as a picture, so that the receiver needs no account. */
export async function shareReportPicture({
  isComplete,
  report,
  icon,
  ...texts
}: {
  title: string;
  description?: string;
  /** whether everything in the picture is loaded */
  isComplete: boolean;
  report: CaptureView | null;
  /** the part that is shown as preview in the chat */
  icon: CaptureView | null;
}): Promise<void> {
  if (!isComplete) return void Toast.show("报表尚未加载完成", { warning: true });
  const path = await captureToTmp(report, "shared_report.png");
  if (!path) return void Toast.show("报表图片生成失败，请重试", { warning: true });
  const thumbPath = await captureToTmp(icon, "app_icon_thumb.png");
  const content = { type: WxShareTransactionType.img, scene: WxShareScene.session, ...texts, path };
  WxApi.share({ ...content, ...(thumbPath && { thumbPath }) }).catchIgnore();
}
