import { Sessions } from "@service/world/people/sessions";
import { vi } from "vitest";
import type { Clinic } from "./clinic";
import type { Phone } from "./phone";

/** Leaves the client for another one, or comes back to it. */
async function switchTo(state: "Background" | "Foreground", { client, clinic }: Phone): Promise<void> {
  client.emitHostEvent(`appEnter${state}`, {});
  await clinic.settle();
}

/** Everybody puts his phone aside until the next morning. A phone that sleeps runs no timers. */
async function sleep({ phones }: Clinic): Promise<void> {
  for (const phone of phones.values()) await switchTo("Background", phone);
  vi.setSystemTime(new Date().setHours(32, 0));
  for (const phone of phones.values()) await switchTo("Foreground", phone);
}

/** He signs in again if nothing would be lost. */
async function endSignIn(phone: Phone): Promise<void> {
  const { clinic, client } = phone;
  await phone.calm();
  const sessions = clinic.service.world.store(Sessions);
  sessions.end(sessions.require(client.userCenter.appToken()));
  await Promise.all([client.userCenter.updateUserInfo().catch(() => {}), clinic.settle()]);
  if (!client.userCenter.isLogin()) await phone.signIn();
}

/**
 * What happens to somebody while he works:
 *
 * - `the next change is lost`, `the next 3 reads are late`, or `refused`, and at last `the answers come`
 * - `the phone is put aside` for a moment, `the night passes` for everybody
 * - `the sign-in ends`, as after a new password
 * - `kiv://…`: a link arrives from outside the client
 */
export async function happen(event: string, phone: Phone): Promise<void> {
  const [, count = "1", kind, fate] = /^the next (?:(\d+) )?(read|change)s? (?:is|are) (\w+)$/.exec(event) ?? [];
  if (fate) phone.connection.spoil(Number(count), kind === "read", fate);
  else if (event === "the answers come") await phone.connection.mend();
  else if (event === "the sign-in ends") await endSignIn(phone);
  else if (event === "the night passes") await sleep(phone.clinic);
  else if (event === "the phone is put aside") {
    await switchTo("Background", phone);
    await switchTo("Foreground", phone);
  } else {
    phone.client.emitHostEvent("ThirdCall", { action: event });
    await phone.clinic.settle();
  }
}
