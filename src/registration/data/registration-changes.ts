import { merge, Subject } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import type { RegistrationType } from "./registration-codes";
import type { RegistrationDetail } from "./registration-records";

/** Emits when a registration was created (with the new record) or changed. Lists and boards then reload. */
export const registrationChanges = new Subject<RegistrationDetail | undefined>();

/** All that tells of changes of registrations, here and elsewhere: a visit, its fee, and who works on it. */
export const registrationNews = merge(
  registrationChanges,
  onlineMessageManager.outpatientMsgObserver,
  onlineMessageManager.chargeMsgObserver,
  onlineMessageManager.patientOrderSheetLockMsgObserver,
);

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
