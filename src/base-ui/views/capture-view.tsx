import { type CaptureHandle, CaptureView as HostCaptureView, type StyleProp } from "@host";
import { Component, createRef, type ReactNode } from "react";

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
