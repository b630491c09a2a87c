import { errorToStr } from "@/base-business/error-text";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import type { Clinic } from "@/user-center/clinic";
import { openHome } from "@/user-center/first-page";
import { userCenter } from "@/user-center/user-center";

/** One for the whole client: each switch ends the token that the one before it has brought. */
const change = new OneRequest();

/** Goes on in the other clinic, on its home or the page asked for. Ends after a failure too, and has told it. */
export async function changeClinic(clinic: Clinic, jumpUrl?: string): Promise<void> {
  await change.run("正在切换", async () => {
    try {
      await userCenter.switchClinic(clinic);
      openHome(jumpUrl);
    } catch (error) {
      void Toast.show(errorToStr(error), { warning: true });
    }
  });
}
