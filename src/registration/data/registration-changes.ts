import { Subject } from "rxjs";
import type { RegistrationDetail } from "./registration-records";

/** A registration was made (it comes along), or one was changed: lists and boards load anew. */
export const registrationChanges = new Subject<RegistrationDetail | undefined>();
