import { host } from "@host";
import { exhaustMap, filter, merge, type Subscription } from "rxjs";
import { AppState } from "@/base-business/app-state";
import { openWork } from "@/base-business/open-work";
import { kivNetDelegate } from "@/net/kiv-net-delegate";
import {
  type MaintenanceNoticeConfig,
  NotificationStatus,
  NotificationType,
  readAnnouncement,
} from "./service-announcement";

/** Whether an announcement means that the service can't be used. Problems of the medical insurance don't. */
const stopsTheClinic = ({
  type = NotificationType.error,
  status = NotificationStatus.error,
}: MaintenanceNoticeConfig) =>
  type !== NotificationType.social && (status === NotificationStatus.error || status === NotificationStatus.pending);

/**
 * Looks for an announcement of an outage at the start, when the application returns to the foreground, and when the
 * service can't be reached.
 */
export function watchForOutage(): Subscription | undefined {
  const url = host.settings.announcementUrl;
  if (!url) return undefined;
  return merge(AppState.foregroundState.pipe(filter(Boolean)), kivNetDelegate.unavailableObserver)
    .pipe(exhaustMap(() => readAnnouncement(url).catchIgnore()))
    .subscribe(async (config) => {
      if (!config || !stopsTheClinic(config)) return;
      const { ShutdownAnnouncementPage } = await import("./shutdown-announcement-page");
      await openWork.writeDrafts();
      if (!ShutdownAnnouncementPage.isShown) void ShutdownAnnouncementPage.show({ url });
    });
}
