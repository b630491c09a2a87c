import { AppInfo } from "@/base-business/app-info";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { KivWebview } from "@/base-ui/host-views/kiv-webview";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { DeviceUtils } from "@/base-ui/utils/device-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { Version } from "@/base-ui/utils/version";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { leadsToWeb, UrlRouter } from "@/url-dispatcher/url-router";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { plainText } from "./plain-text";

/** Later ones can show web content inside a dialog. */
const lastHostWithoutWebDialogs = new Version("2.5.2.0100");

const showsWebContent = () =>
  DeviceUtils.isAndroid() || new Version(AppInfo.appVersion).compareTo(lastHostWithoutWebDialogs) > 0;

/** Shows a notice over whatever page is open. `content` is a fragment of HTML. */
export function showNotice(title = "", content = ""): Promise<void> {
  const body = showsWebContent() ? (
    <KivWebview source={{ html: content }} style={{ height: pxToDp(320) }} />
  ) : (
    plainText(content)
  );
  return showConfirmDialog(title, body, "我知道了");
}

/** Opens what a message of this clinic leads to: a page of the client or of the web. */
export function openLink(link: string, clinicId?: string): void {
  const url = /^https?:/i.test(link) ? `${URLProtocols.KIV_WEBVIEW}?url=${link}` : link;
  const isComplete = !clinicId || leadsToWeb(url) || UrlUtils.getUrlParams(url).has("clinicId");
  if (UrlRouter.hasPage(url))
    urlDispatcher.open(isComplete ? url : `${url}${url.includes("?") ? "&" : "?"}clinicId=${clinicId}`);
  // says that it isn't supported
  else void KIVNavigator.navigateToPage(url);
}
