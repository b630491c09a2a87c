import { type HostRect, type HostView, host } from "@host";
import { AppInfo } from "@/base-business/app-info";
import { Const } from "@/base-ui/utils/const";
import { DeviceUtils } from "@/base-ui/utils/device-utils";

/** On tablets, sizes stop growing at this width of the shorter side. */
const maxScaledWidth = 525;
const notchedStripHeight = 32;
const minNavigationBarHeight = 40;

export class UiUtils {
  /** The length of the shorter side, whatever the orientation. */
  static getScreenWidth(): number {
    return Math.floor(Math.min(host.screen.width, host.screen.height));
  }

  static getScreenHeight(): number {
    return Math.floor(Math.max(host.screen.width, host.screen.height));
  }

  static isiPhoneX(): boolean {
    return host.platform !== "android" && host.window.height >= 812 && host.pixelRatio >= 2;
  }

  static safeAreaBottomHeight(): number {
    return UiUtils.isiPhoneX() ? notchedStripHeight : 0;
  }

  static safeStatusHeight(): number {
    return DeviceUtils.isIOS() || AppInfo.androidFullScreen ? (host.screen.statusBarHeight ?? 0) : 0;
  }

  static getSafeContentHeight(): number {
    return UiUtils.getScreenHeight() - UiUtils.safeStatusHeight() - UiUtils.safeAreaBottomHeight();
  }

  /** Devices without a navigation bar get the minimum height too. */
  static androidSafeAreaBottomHeight(): number {
    if (!DeviceUtils.isAndroid()) return 0;
    return Math.max(host.screen.height - host.window.height, minNavigationBarHeight);
  }

  static async measureInWindow(view: HostView): Promise<HostRect> {
    if (!view) throw "measureInWindow node不能为空";
    const layout = await host.measureInWindow(view);
    // the host measures from below the status bar, but a full-screen plugin begins at the top of the screen
    return AppInfo.androidFullScreen ? { ...layout, y: layout.y + (layout.statusBarHeight ?? 0) } : layout;
  }

  static async measureInAncestor(view: HostView, ancestor: HostView): Promise<HostRect> {
    if (!isDrawn(view)) throw new Error(`measureInAncestor cannot get nodeId for ref = ${view}`);
    if (!isDrawn(ancestor)) throw new Error(`measureInAncestor cannot get nodeId for ancestor = ${ancestor}`);
    return host.measureInAncestor(view, ancestor);
  }
}

function isDrawn(view: HostView): boolean {
  return !!(view && "hostNode" in view ? view.hostNode : view);
}

/** Computed once: sizes stay the same when the screen is rotated or resized. */
const kDesignScale = Math.min(UiUtils.getScreenWidth(), maxScaledWidth) / Const.designWidth;

/** Converts design pixels to layout units. */
export function pxToDp(px: number, fixedNum = 4): number {
  // hairlines are rounded more coarsely, so that all of them are equally thick
  return Number((px * kDesignScale).toFixed(px === 0.5 ? 1 : fixedNum));
}

export { UiUtils as UIUtils };
