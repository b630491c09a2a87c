import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Toast } from "@/base-ui/toast/toast";
import { URLProtocols } from "@/url-dispatcher/url-protocols";

/** After a sign-in and a clinic switch: home, and above it the page that was asked for, so that back leads home. */
export function openHome(jumpUrl?: string): void {
  openFirst(URLProtocols.KIVURL_HOME);
  if (jumpUrl) void KIVNavigator.navigateToPage(jumpUrl);
}

/** The notice tells an employee who didn't ask for it why the work ends here. */
export function openSignIn(notice?: string): void {
  if (openFirst(URLProtocols.LOGIN) && notice) void Toast.show(notice, { warning: true });
}

export function openClinicChoice(jumpUrl?: string): void {
  openFirst(URLProtocols.CLINIC_CHANGE + (jumpUrl ? `?jumpUrl=${encodeURIComponent(jumpUrl)}` : ""));
}

/** Answers whether it opens the page: while the application starts, the application chooses the first one. */
function openFirst(url: string): boolean {
  if (KIVNavigator.getAllRoutes().length === 0) return false;
  void KIVNavigator.navigateToPage(url, { clearStack: true });
  return true;
}
