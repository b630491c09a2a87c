import { workplace } from "@service/areas/people/people-records";
import { signIn } from "@service/testing";
import type { ClinicKey, PersonKey } from "@service/world/people/example-people";
import { Sessions } from "@service/world/people/sessions";
import { environment } from "@/base-business/environment";
import { loadScopedPreferences, sharedPreferences } from "@/base-business/preferences";
import { LoginEvent, session } from "@/base-business/session";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { kivNetDelegate } from "@/net/kiv-net-delegate";
import { Clinic, ClinicEmployee } from "@/user-center/clinic";
import { userCenter } from "@/user-center/user-center";
import { developmentService } from "./toolkit";

/**
 * Signs in as an example person, in the given clinic or else the first one. Can be called again to switch. Returns a
 * client for direct calls to the service. The clinic's settings aren't loaded; tests that need them await
 * `userCenter.getInventoryChainConfig()` and similar methods.
 */
export async function signInAs(person: PersonKey, clinic?: ClinicKey) {
  await sharedPreferences.load();
  await environment.init();
  const service = await developmentService();
  const line = signIn(service, person, clinic);
  const { member } = service.world.store(Sessions).require(line.token);
  const current = workplace(member!);
  userCenter._sveAppToken(line.token);
  userCenter._changeWorkplace(
    JsonMapper.deserialize(Clinic, current.clinic),
    JsonMapper.deserialize(ClinicEmployee, current.clinicEmployee),
  );
  kivNetDelegate.clearDeviceLoginStatusForClinicSwitch();
  await loadScopedPreferences();
  return line;
}

export async function signOut(): Promise<void> {
  userCenter._sveAppToken();
  userCenter._changeWorkplace(undefined, undefined);
  await loadScopedPreferences();
  session.loginObserver.next(new LoginEvent(LoginEvent.loginOut));
}
