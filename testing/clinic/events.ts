import { Sessions } from "@service/world/people/sessions";
import type { Phone } from "./phone";

/** Leaves the client for another one, or comes back to it. */
export async function switchTo(state: "Background" | "Foreground", { client, clinic }: Phone): Promise<void> {
  client.emitHostEvent(`appEnter${state}`, {});
  await clinic.settle();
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
 * - `the phone is put aside` for a moment
 * - `the sign-in ends`, as after a new password
 * - `kiv://…`: a link arrives from outside the client
 */
export async function happen(event: string, phone: Phone): Promise<void> {
  const [, count = "1", kind, fate] = /^the next (?:(\d+) )?(read|change)s? (?:is|are) (\w+)$/.exec(event) ?? [];
  if (fate) phone.connection.spoil(Number(count), kind === "read", fate);
  else if (event === "the answers come") await phone.connection.mend();
  else if (event === "the sign-in ends") await endSignIn(phone);
  else if (event === "the phone is put aside") {
    await switchTo("Background", phone);
    await switchTo("Foreground", phone);
  } else {
    phone.client.emitHostEvent("ThirdCall", { action: event });
    await phone.clinic.settle();
  }
}
