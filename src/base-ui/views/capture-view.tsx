import { type CaptureHandle, CaptureView as HostCaptureView, type StyleProp } from "@host";
import { Component, createRef, type ReactNode } from "react";
import { FileUtils } from "@/common-base-module/file-utils";

/** Can save its children as a picture. A falsy answer means that no file was written. */
export class CaptureView extends Component<{ style?: StyleProp; children?: ReactNode }> {
  private readonly instance = createRef<CaptureHandle>();

  captureToFile(file: string): Promise<boolean> {
    return this.instance.current?.captureToFile(file) ?? Promise.resolve(false);
  }

  override render(): ReactNode {
    return <HostCaptureView {...this.props} ref={this.instance} />;
  }
}

/** Saves the view as a picture in the temporary folder and answers its path, or undefined if that failed. */
export async function captureToTmp(view: CaptureView | null, fileName: string): Promise<string | undefined> {
  const path = await FileUtils.getTmpDir(fileName);
  return (await view?.captureToFile(path).catchIgnore()) ? path : undefined;
}
