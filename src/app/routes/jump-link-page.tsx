import type { ReactNode } from "react";
import { MiniProgramType, WxApi } from "@/base-business/native/wx-api";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseNetworkPage } from "@/base-ui/pages/base-page";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { UrlUtils } from "@/url-dispatcher/url-utils";

/** `…?userName=gh_…&path=…`, both escaped; `miniProgramType` names a build other than the released one. */
function miniProgramOf(action: string) {
  const params = UrlUtils.getUrlParams(action);
  const text = (name: string) => decodeURIComponent(params.get(name) ?? "");
  const userName = text("userName");
  if (!userName) throw new Error("链接中没有指定小程序");
  const type = Number(text("miniProgramType"));
  const miniProgramType = type in MiniProgramType ? type : MiniProgramType.WXMiniProgramTypeRelease;
  return { userName, path: text("path"), miniProgramType };
}

/** Every URL leads to a page. This one hands over to a mini program and closes; it stays only to tell of a failure. */
export class JumpLinkPage extends BaseNetworkPage<{ action: string }> {
  override contentStatus = KIVNetworkPageContentStatus.loading;
  private routeKey = "";

  override getAppBarTitle(): string {
    return "小程序";
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // it has just been put on top; by the time of the answer another page may cover it
    this.routeKey = KIVNavigator.getAllRoutes().find((route) => !route.passThrough)?._innerKey ?? "";
    this.launch().catch((error: unknown) => this.setContentStatus(KIVNetworkPageContentStatus.error, error));
  }

  override errorContent(): ReactNode {
    return <KivEmptyItemView tips="无法打开小程序" />;
  }

  private async launch(): Promise<void> {
    await WxApi.launchMiniProgram(miniProgramOf(this.props.action));
    await KIVNavigator.removeRoute(this.routeKey, undefined, false);
  }
}
