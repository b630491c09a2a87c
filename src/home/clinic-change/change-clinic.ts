import { errorToStr } from "@/base-business/error-text";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import type { Clinic } from "@/user-center/clinic";
import { mayCloseAllPages, openHome } from "@/user-center/first-page";
import { userCenter } from "@/user-center/user-center";
import { isAllSent } from "./all-sent";

/**
 * Shared by the whole client, because each switch invalidates the token of the one before. Nobody can work before it has
 * ended, since it closes all pages.
 */
export const clinicChange = new OneRequest(undefined, true);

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
