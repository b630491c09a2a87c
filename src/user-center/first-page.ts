import { openWork } from "@/base-business/open-work";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Toast } from "@/base-ui/toast/toast";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { UrlUtils } from "@/url-dispatcher/url-utils";

/** The questions that are open. Who asks the same meanwhile, such as a link that is tapped twice, gets the same answer. */
const openQuestions = new Map<string, Promise<DialogIndex | undefined>>();

/**
 * Call it before all pages close. It has the drafts written, and asks if something would still be lost. Answers whether
 * they may close.
 */
export async function mayCloseAllPages(title = "放弃未保存的内容？", positive = "放弃"): Promise<boolean> {
  await openWork.writeDrafts();
  if (!openWork.isAtRisk()) return true;
  const ask = () => showQueryDialog(title, "打开的页面中有内容还没有保存，继续后将丢失", positive, "返回");
  const answer = openQuestions.get(title) ?? ask().finally(() => openQuestions.delete(title));
  openQuestions.set(title, answer);
  return (await answer) === DialogIndex.positive;
}

/**
 * Called after a sign-in or clinic switch: opens home, and above it the requested page, so that going back leads home.
 */
export function openHome(jumpUrl?: string): void {
  openFirst(URLProtocols.KIVURL_HOME);
  if (jumpUrl && UrlUtils.getUrlPath(jumpUrl) !== URLProtocols.KIVURL_HOME) void KIVNavigator.navigateToPage(jumpUrl);
}

/** Opens the sign-in page. `notice` tells the employee why, if he didn't sign out himself. */
export function openSignIn(notice?: string): void {
  // longer than usual, since he may be looking elsewhere
  if (openFirst(URLProtocols.LOGIN) && notice) void Toast.show(notice, { warning: true, duration: 6000 });
}

export function openClinicChoice(jumpUrl?: string): void {
  openFirst(URLProtocols.CLINIC_CHANGE + (jumpUrl ? `?jumpUrl=${encodeURIComponent(jumpUrl)}` : ""));
}

/**
 * Answers whether it has opened the page. While the application starts it doesn't, because the application chooses the
 * first page itself.
 */
function openFirst(url: string): boolean {
  if (KIVNavigator.getAllRoutes().length === 0) return false;
  void KIVNavigator.navigateToPage(url, { clearStack: true });
  return true;
}
