import { Subject } from "rxjs";
import type { RegistrationType } from "./registration-codes";
import type { RegistrationDetail } from "./registration-records";

/** A registration was made (it comes along), or one was changed: lists and boards load anew. */
export const registrationChanges = new Subject<RegistrationDetail | undefined>();

/** A new registration tells of itself. Its kind is known to who has made it, the service's answer doesn't name it. */
export function announced(
  saved: RegistrationDetail,
  { registrationType }: { registrationType?: RegistrationType },
): RegistrationDetail {
  if (saved && registrationType !== undefined) saved.registrationType = registrationType;
  registrationChanges.next(saved);
  return saved;
}
