/*
 * Turns a link into the launch of a mini program. Mounting starts the launch, which reads the
 * target from the `action` prop, hands it to `WxApi` and then closes the page. A failure at any of
 * these steps replaces the loading state with the error view.
 */
import type { ReactNode } from "react";
import { MiniProgramType, WxApi } from "@/base-business/native/wx-api";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { BaseNetworkPage } from "@/base-ui/pages/base-page";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { UrlUtils } from "@/url-dispatcher/url-utils";

/**
 * Reads a URL like `…?userName=gh_…&path=…` with escaped values. `miniProgramType` is only needed for unreleased
 * versions.
 */
function miniProgramOf(action: string) {
  const params = UrlUtils.getUrlParams(action);
  const text = (name: string) => decodeURIComponent(params.get(name) ?? "");
  const userName = text("userName");
  if (!userName) throw new Error("链接中没有指定小程序");
  const type = Number(text("miniProgramType"));
  // A text that is no number gives NaN, which is no key of the enum, so the release version is
  // taken.
  const miniProgramType = type in MiniProgramType ? type : MiniProgramType.WXMiniProgramTypeRelease;
  return { userName, path: text("path"), miniProgramType };
}

/** Opens a mini program and closes itself. The page only stays open to show an error. */
export class JumpLinkPage extends BaseNetworkPage<{ action: string }> {
  override contentStatus = KIVNetworkPageContentStatus.loading;

  override getAppBarTitle(): string {
    return "小程序";
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // `launch` is async, so the error that `miniProgramOf` throws without a `userName` is also a
    // rejection and ends here.
    this.launch().catch((error: unknown) => this.setContentStatus(KIVNetworkPageContentStatus.error, error));
  }

  override errorContent(): ReactNode {
    return <KivEmptyItemView tips="无法打开小程序" />;
  }

  private async launch(): Promise<void> {
    await WxApi.launchMiniProgram(miniProgramOf(this.props.action));
    await closePageOf(this, undefined, false);
  }
}
