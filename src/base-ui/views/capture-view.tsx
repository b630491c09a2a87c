import { type CaptureHandle, CaptureView as HostCaptureView, type StyleProp } from "@host";
import { Component, createRef, type ReactNode } from "react";
import { FileUtils } from "@/common-base-module/file-utils";

/** Draws its children into a picture on demand; a falsy answer means that no file was written. */
export class CaptureView extends Component<{ style?: StyleProp; children?: ReactNode }> {
  private readonly instance = createRef<CaptureHandle>();

  captureToFile(file: string): Promise<boolean> {
    return this.instance.current?.captureToFile(file) ?? Promise.resolve(false);
  }

  override render(): ReactNode {
    return <HostCaptureView {...this.props} ref={this.instance} />;
  }
}

/** The path of the view's picture in the temporary folder; nothing when none could be made. */
export async function captureToTmp(view: CaptureView | null, fileName: string): Promise<string | undefined> {
  const path = await FileUtils.getTmpDir(fileName);
  return (await view?.captureToFile(path).catchIgnore()) ? path : undefined;
}
