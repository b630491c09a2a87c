import { errorToStr } from "@/base-business/error-text";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { isPage } from "@/base-ui/navigator/route-layers";
import { Toast } from "@/base-ui/toast/toast";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { leadsToWeb } from "@/url-dispatcher/url-router";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { mayCloseAllPages } from "@/user-center/first-page";
import { userCenter } from "@/user-center/user-center";
import { clinicChange } from "./change-clinic";

/** The user may tap a notification twice, or several that lead to the same list. */
const isOpenedLast = (url: string) => KIVNavigator.getAllRoutes().find(isPage)?.routeName === url;

/**
 * Opens a link, or goes back to the page that already shows what it names. If it belongs to another of the employee's
 * clinics, switches there first, because pages always show the current clinic.
 */
export async function openInClinic(url: string): Promise<void> {
  // its end closes all pages
  if (clinicChange.isRunning) return urlDispatcher.wait(url);
  const clinicId = leadsToWeb(url) ? undefined : UrlUtils.getUrlParams(url).get("clinicId");
  if (!clinicId || !userCenter.isLogin() || clinicId === userCenter.clinic?.clinicId) {
    const path = UrlUtils.getUrlPath(url).toLowerCase();
    if (path === URLProtocols.LOGIN && userCenter.isLogin())
      urlDispatcher.open(UrlUtils.textOf(url, "jumpUrl") ?? URLProtocols.KIVURL_HOME);
    // nothing leads back from home: pages below a second one could never be reached again
    else if (path === URLProtocols.KIVURL_HOME) (await mayCloseAllPages()) && void KIVNavigator.popUntil(path);
    else if (!(await urlDispatcher.isShown(url)) && !isOpenedLast(url)) void KIVNavigator.navigateToPage(url);
    return;
  }
  try {
    const clinic = (await ClinicAgent.getClinicList()).find((one) => one.clinicId === clinicId);
    if (!clinic) return void Toast.show("您没有加入这家门店，无法查看", { warning: true });
    const { ClinicChangeDialogWithCancel } = await import("./clinic-change-dialog");
    await ClinicChangeDialogWithCancel.show({ clinic, jumpUrl: url });
  } catch (error) {
    void Toast.show(errorToStr(error), { warning: true });
  }
}
