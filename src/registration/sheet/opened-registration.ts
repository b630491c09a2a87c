import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { bothOnTopOf, onTopOf } from "@/common-base-module/merge";
import { TimeUtils } from "@/common-base-module/time-utils";
import { DEFAULT_DOCTOR_ID, PayStatusV2, RegistrationStatusV2 } from "../data/registration-codes";
import type { RegistrationDetail, RegistrationFormItem } from "../data/registration-records";
import { bookedTime, isPast } from "../data/time-texts";
import { preDiagnosisOf } from "./sheet-requests";

const { diagnosed, continueDiagnose, refunded, canceled } = RegistrationStatusV2;

/** Whether the patient was seen or won't come. What was entered before doesn't apply any more. */
const isOver = ({ registrationFormItem: line }: RegistrationDetail): boolean =>
  [diagnosed, continueDiagnose, refunded, canceled].includes(line?.statusV2 ?? RegistrationStatusV2.unknown);

/** With whom and when a patient is booked. That is one thing, so it is never mixed from two versions. */
function bookingOf(line: RegistrationFormItem) {
  const { doctorId, departmentId, isReserved, reserveDate, timeOfDay, orderNo, orderNoStr, isAdditional } = line;
  const { reserveStart, reserveEnd, reserveTime, _registrationReserveTime } = line;
  const place = { doctorId, departmentId, isReserved, reserveDate, timeOfDay, orderNo, orderNoStr, isAdditional };
  return { ...place, reserveStart, reserveEnd, reserveTime, _registrationReserveTime };
}

const isSameBooking = (one: RegistrationFormItem, other: RegistrationFormItem) =>
  JSON.stringify(bookingOf(one)) === JSON.stringify(bookingOf(other));

/** Whether the service has stored what was edited. It writes times in other members, and chooses numbers. */
function isStoredAs(stored: RegistrationFormItem, edited: RegistrationFormItem): boolean {
  const wishOf = ({ doctorId, departmentId, reserveDate }: RegistrationFormItem) =>
    JSON.stringify([doctorId || DEFAULT_DOCTOR_ID, departmentId, TimeUtils.formatDate(reserveDate)]);
  if (wishOf(stored) !== wishOf(edited)) return false;
  if (stored.orderNo && edited.orderNo) return stored.orderNo === edited.orderNo;
  return bookedTime(stored)?.start === bookedTime(edited)?.start;
}

/** Whether a patient has asked for a time that is over by now. Then the user is told. */
export function isOverdue(line: RegistrationFormItem): boolean {
  const isOverdue = isPast(line.reserveDate, bookedTime(line)?.end);
  if (isOverdue) void Toast.show("申请的时间已过，请重新选择", { warning: true });
  return isOverdue;
}

interface Followed {
  detail: RegistrationDetail;
  /** to follow the next change from */
  opened: OpenedRegistration;
  /** Whether the user's edits were dropped. */
  isLost: boolean;
}

/** The version of a registration that the service had when the user began to edit it. */
export class OpenedRegistration {
  private readonly text: string;
  /** as it is now; the sheet changes its own record in place */
  readonly detail: RegistrationDetail;
  /** Whether a colleague has moved a booking that the user has moved too. */
  private isContested = false;

  constructor(stored: RegistrationDetail) {
    this.text = textOf(stored);
    this.detail = JsonMapper.copy(stored);
  }

  isCurrent(stored: RegistrationDetail): boolean {
    return textOf(stored) === this.text;
  }

  /** Whether a colleague has answered the patient's request for it, which changes its state. Then the user is told. */
  isAnswered(stored: RegistrationDetail): boolean {
    const isAnswered = stored.registrationFormItem?.statusV2 !== this.detail.registrationFormItem?.statusV2;
    if (isAnswered) void Toast.show("该预约申请已处理", { warning: true });
    return isAnswered;
  }

  /**
   * What a sheet shows after colleagues have changed the registration: their changes under the user's own, if it is
   * `edited`. Edits can't stand if the visit is over by now; then the user is told.
   */
  follow(stored: RegistrationDetail, edited: RegistrationDetail | undefined): Followed {
    const next = new OpenedRegistration(stored);
    const isLost = !!edited && isOver(stored) && !isOver(this.detail);
    if (isLost) {
      const { statusName = "" } = stored.registrationFormItem ?? {};
      void showConfirmDialog("修改未保存", `患者的状态在别处已变为“${statusName}”`);
    }
    if (!edited || isLost) return { detail: stored, opened: next, isLost };
    const [known, own, former] = [stored, edited, this.detail].map((one) => one.registrationFormItem!);
    const isMoved = !isSameBooking(own!, former!);
    const line = onTopOf(known!, own!, former!);
    const { doctorName, departmentName } = isMoved ? own! : known!;
    Object.assign(line, bookingOf(isMoved ? own! : known!), { doctorName, departmentName });
    next.isContested = this.isContested || (isMoved && !isSameBooking(known!, former!) && !isStoredAs(known!, own!));
    const detail = onTopOf(stored, edited, this.detail);
    detail.registrationFormItem = line;
    Object.assign(detail, bothOnTopOf(writtenIn(stored), writtenIn(edited), writtenIn(this.detail)));
    // the fee of a paid registration is as it is
    const isPaid = (line.payStatusV2 ?? PayStatusV2.notPaid) > PayStatusV2.notPaid;
    if (isPaid && stored.chargeSheet) detail.chargeSheet = stored.chargeSheet;
    return { detail, opened: next, isLost };
  }

  /** Asks before a booking is overwritten that somebody else has moved meanwhile, and before a cancelled one comes back. */
  async agreesToSave(): Promise<boolean> {
    const isCanceled = this.detail.registrationFormItem?.statusV2 === canceled;
    if (!isCanceled && !this.isContested) return true;
    const question: [string, string] = isCanceled
      ? ["该号已取消", "保存后将重新生效"]
      : ["预约已在别处修改", "继续保存将覆盖别处的修改"];
    return (await showQueryDialog(...question, "继续保存")) === DialogIndex.positive;
  }
}

/** The texts and pictures of a registration. */
const writtenIn = (detail: RegistrationDetail) => ({
  ...preDiagnosisOf(detail),
  ...(detail.visitSourceRemark !== undefined && { visitSourceRemark: detail.visitSourceRemark }),
});

/** Everything but the time of the reply. */
const textOf = (detail: RegistrationDetail): string =>
  JSON.stringify(detail, (name, value) => (name === "currentTime" ? undefined : value));
