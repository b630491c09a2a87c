import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { URLProtocols } from "@/url-dispatcher/url-protocols";

/** After a sign-in and a clinic switch: home, and above it the page that was asked for, so that back leads home. */
export function openHome(jumpUrl?: string): void {
  openFirst(URLProtocols.KIVURL_HOME);
  if (jumpUrl) void KIVNavigator.navigateToPage(jumpUrl);
}

export function openSignIn(): void {
  openFirst(URLProtocols.LOGIN);
}

export function openClinicChoice(jumpUrl?: string): void {
  openFirst(URLProtocols.CLINIC_CHANGE + (jumpUrl ? `?jumpUrl=${encodeURIComponent(jumpUrl)}` : ""));
}

function openFirst(url: string): void {
  // while the application starts there is no navigator, and the application chooses the first page
  if (KIVNavigator.getAllRoutes().length > 0) void KIVNavigator.navigateToPage(url, { clearStack: true });
}
