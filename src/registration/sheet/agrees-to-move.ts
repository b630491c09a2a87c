import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { DEFAULT_DOCTOR_ID } from "../data/registration-codes";
import type { RegistrationFormItem } from "../data/registration-records";

type Place = Partial<RegistrationFormItem> | undefined;

/** The doctor and the time of a booking, as a text to compare. */
const placeOf = ({ doctorId, departmentId, reserveDate, reserveStart, orderNo }: NonNullable<Place> = {}) =>
  JSON.stringify([doctorId || DEFAULT_DOCTOR_ID, departmentId, reserveDate, reserveStart, orderNo]);

/** Asks before a booking is overwritten that somebody else has moved since it was `opened`. */
export async function agreesToMove(stored: Place, opened: Place): Promise<boolean> {
  if (placeOf(stored) === placeOf(opened)) return true;
  const answer = await showQueryDialog("预约已在别处修改", "继续保存将覆盖别处的修改", "继续保存");
  return answer === DialogIndex.positive;
}
