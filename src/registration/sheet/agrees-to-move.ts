import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { DEFAULT_DOCTOR_ID } from "../data/registration-codes";
import type { RegistrationFormItem } from "../data/registration-records";

type Place = Partial<RegistrationFormItem> | undefined;

/** With whom a patient is booked, and when. */
const placeOf = ({ doctorId, departmentId, reserveDate, reserveStart, orderNo }: NonNullable<Place> = {}) =>
  JSON.stringify([doctorId || DEFAULT_DOCTOR_ID, departmentId, reserveDate, reserveStart, orderNo]);

/** A booking is stored whole: asks first where a colleague has moved it since it was `opened`. */
export async function agreesToMove(stored: Place, opened: Place): Promise<boolean> {
  if (placeOf(stored) === placeOf(opened)) return true;
  const answer = await showQueryDialog("预约已在别处修改", "继续保存将覆盖别处的修改", "继续保存");
  return answer === DialogIndex.positive;
}
