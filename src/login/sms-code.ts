/*
 * Checks the number, then has the service send a code for the given action; the callers pass
 * "login" or "resetPassword" and turn a rejection into their failed state.
 */
import { errorToStr } from "@/base-business/error-text";
import { Toast } from "@/base-ui/toast/toast";
import { ValidatorUtils } from "@/base-ui/utils/validator-utils";
import { ClinicAgent } from "@/user-center/clinic-agent";

/** Requests an SMS code. If this fails, shows the reason and rejects. */
export async function requestSmsCode(mobile: string, countryCode: string, action: string): Promise<void> {
  // The validator has already told the user, so this error isn't shown.
  if (!ValidatorUtils.validatePhoneNumber(mobile, false, countryCode)) throw new Error("no mobile number");
  try {
    await ClinicAgent.sendSMS(mobile, action, countryCode);
  } catch (error) {
    void Toast.show(errorToStr(error), { warning: true });
    throw error;
  }
}
