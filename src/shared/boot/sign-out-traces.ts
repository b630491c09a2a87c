import { KivPlatformMix } from "@/base-business/native/kiv-platform-mix";
import { LoginEventType, session } from "@/base-business/session";
import { FileUtils } from "@/common-base-module/file-utils";
import { LogLevel, LogUtils } from "@/common-base-module/log";
import { OutpatientConst } from "@/outpatient/data/outpatient-constants";

/**
 * Removes at each sign-out what the finder of the phone could read of patients: the kept log, and the copies of chats,
 * which the service has too. Drafts stay, since nobody else has them.
 */
export function removeTracesAtSignOut(): void {
  let chats: string | undefined;
  session.willLogoutListeners.add({
    onWillLogout: async () => {
      // only now: the folder belongs to the employee who leaves
      chats = await OutpatientConst.getChatDir().catchIgnore();
    },
  });
  session.loginObserver.subscribe(({ type }) => {
    if (type !== LoginEventType.loginOut) return;
    if (chats) FileUtils.deleteFile(chats).catchIgnore();
    chats = undefined;
    LogUtils.clearAllLogs();
    if (!LogUtils.isLogged(LogLevel.DEBUG)) return;
    LogUtils.setLogLevel(LogLevel.WARNING);
    KivPlatformMix.setLogDebugLevel(LogLevel.WARNING).catchIgnore();
  });
}
