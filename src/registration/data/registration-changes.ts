import { Subject } from "rxjs";
import type { RegistrationType } from "./registration-codes";
import type { RegistrationDetail } from "./registration-records";

/** Emits when a registration was created (with the new record) or changed. Lists and boards then reload. */
export const registrationChanges = new Subject<RegistrationDetail | undefined>();

/**
 * Reports a new registration to `registrationChanges`. Its type is taken from the request, since the answer doesn't
 * contain it.
 */
export function announced(
  saved: RegistrationDetail,
  { registrationType }: { registrationType?: RegistrationType },
): RegistrationDetail {
  if (saved && registrationType !== undefined) saved.registrationType = registrationType;
  registrationChanges.next(saved);
  return saved;
}

/** Makes a change and reports it. A refused one is reported too, because a colleague may have been faster. */
export async function reported<T>(change: () => Promise<T>): Promise<T> {
  try {
    return await change();
  } finally {
    registrationChanges.next(undefined);
  }
}
