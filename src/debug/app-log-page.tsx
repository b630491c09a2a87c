import type { ReactNode } from "react";
import { KivOverlay, OverlayViewKey } from "@/base-ui/navigator/kiv-overlay";
import { BasePage } from "@/base-ui/pages/base-page";
import { LogLevel, LogUtils } from "@/common-base-module/log";
import { Colors } from "@/theme/colors";
import { LivePanel } from "./live-panel";
import { NetworkLogView } from "./network-log-view";

/** The log of the client's requests and the answers. */
export class AppLogPage extends BasePage {
  /** Shows the log above all pages and updates it. */
  static show(): void {
    // turns on the log level that contains requests
    LogUtils.setLogLevel(LogLevel.DEBUG, true);
    const panel = <LivePanel title="网络日志" shortTitle="日志" place={0} build={() => <NetworkLogView />} />;
    KivOverlay.show(panel, OverlayViewKey.networkLog);
  }

  static hide(): void {
    KivOverlay.hide(OverlayViewKey.networkLog);
  }

  override getAppBarTitle(): string {
    return "网络日志";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }

  override renderContent(): ReactNode {
    return <NetworkLogView />;
  }
}
