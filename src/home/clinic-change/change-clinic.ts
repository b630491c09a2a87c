import { errorToStr } from "@/base-business/error-text";
import { OneRequest, stepsEnd } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import type { Clinic } from "@/user-center/clinic";
import { mayCloseAllPages, openHome } from "@/user-center/first-page";
import { userCenter } from "@/user-center/user-center";

/**
 * Shared by the whole client, because each switch invalidates the token of the one before. Nobody can work before it has
 * ended, since it closes all pages.
 */
export const clinicChange = new OneRequest(undefined, true);

/**
 * Waits for what is being sent, because its page deals with the answer in this clinic: it removes the draft, or looks up
 * what became of a request without an answer. Answers false if the user doesn't wait, or has been told of a failure.
 */
async function isAllSent(): Promise<boolean> {
  const waiting = new OneRequest();
  const isSent = await waiting.complete("正在保存", stepsEnd).catch(() => false);
  return isSent && waiting.isAwaited;
}

/**
 * Switches to another clinic and opens its home page or `jumpUrl`. Errors are shown to the user, not thrown. Answers false if
 * he would rather keep what isn't saved.
 */
export async function changeClinic(clinic: Clinic, jumpUrl?: string): Promise<boolean> {
  if (clinicChange.isRunning || !(await isAllSent()) || !(await mayCloseAllPages())) return false;
  await clinicChange.run("正在切换", async () => {
    try {
      await userCenter.switchClinic(clinic);
      openHome(jumpUrl);
    } catch (error) {
      void Toast.show(errorToStr(error), { warning: true });
    }
  });
  urlDispatcher.openWaiting();
  return true;
}
