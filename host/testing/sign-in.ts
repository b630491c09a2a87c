import { environment } from "@/base-business/environment";
import { loadScopedPreferences, sharedPreferences } from "@/base-business/preferences";
import { LoginEvent, LoginEventType, session } from "@/base-business/session";
import { kivNetDelegate, kPreferencesGetTokenDate } from "@/net/kiv-net-delegate";
import { signIn } from "../../service/testing";
import type { ClinicKey, PersonKey } from "../../service/world/example-people";
import { Sessions } from "../../service/world/sessions";
import { developmentService } from "./toolkit";

/**
 * Signs one of the example people in, to the first of their clinics or the one named, or switches to it. Answers the
 * same person's direct line to the service.
 */
export async function signInAs(person: PersonKey, clinic?: ClinicKey) {
  await sharedPreferences.load();
  await environment.init();
  const service = await developmentService();
  const line = signIn(service, person, clinic);
  const { employee, clinic: workplace } = service.world.store(Sessions).require(line.token);
  sharedPreferences.setString(kPreferencesGetTokenDate, String(new Date()));
  session.appToken = line.token;
  session.isGlobalToken = false;
  session.employee = employee;
  session.clinic = workplace;
  kivNetDelegate.clearDeviceLoginStatusForClinicSwitch();
  await loadScopedPreferences();
  return line;
}

export async function signOut(): Promise<void> {
  session.appToken = session.employee = session.clinic = undefined;
  await loadScopedPreferences();
  session.loginObserver.next(new LoginEvent(LoginEventType.loginOut));
}
