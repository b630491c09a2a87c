import { host } from "@host";
import { exhaustMap, filter, merge, type Subscription } from "rxjs";
import { AppState } from "@/base-business/app-state";
import { kivNetDelegate } from "@/net/kiv-net-delegate";
import {
  type MaintenanceNoticeConfig,
  NotificationStatus,
  NotificationType,
  readAnnouncement,
} from "./service-announcement";

/** An outage of the medical insurance leaves the rest of the clinic's work possible. */
const stopsTheClinic = ({
  type = NotificationType.error,
  status = NotificationStatus.error,
}: MaintenanceNoticeConfig) =>
  type !== NotificationType.social && (status === NotificationStatus.error || status === NotificationStatus.pending);

/**
 * Looks for an announcement whenever the application comes to the foreground, at its start too, and when the service can't
 * be reached behind its gateway.
 */
export function watchForOutage(): Subscription | undefined {
  const url = host.settings.announcementUrl;
  if (!url) return undefined;
  return merge(AppState.foregroundState.pipe(filter(Boolean)), kivNetDelegate.unavailableObserver)
    .pipe(exhaustMap(() => readAnnouncement(url).catchIgnore()))
    .subscribe(async (config) => {
      if (!config || !stopsTheClinic(config)) return;
      const { ShutdownAnnouncementPage } = await import("./shutdown-announcement-page");
      if (!ShutdownAnnouncementPage.isShown) void ShutdownAnnouncementPage.show({ url });
    });
}
