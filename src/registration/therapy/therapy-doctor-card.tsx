/*
 * Shows the therapist, time, order numbers and remark of an appointment as rows of one card. For a
 * new appointment the rows of therapist and time both open the same choice, since the two are
 * picked together. An existing appointment is only displayed, with its status and, if it was
 * moved, a mark beside the time.
 */
import type { ReactNode } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { Range } from "@/base-ui/utils/collections";
import { StatusPill } from "@/base-ui/views/status-mark";
import { SheetRow } from "@/views/sheet-row";
import { movedTimeOf } from "../data/time-texts";
import { MovedTimeMark } from "../sheet/moved-time-mark";
import { registrationStatusColor } from "../tab/registration-rows";
import type { TherapyAppointmentRegistration } from "./therapy-records";
import { RequiredField } from "./therapy-sheet-bloc";

interface TherapyDoctorCardProps {
  therapyRegistration: TherapyAppointmentRegistration;
  /** whether it is a new appointment, which can be edited */
  isEditing: boolean;
  /**
   * Set once the user has tried to finish with a field missing; until then empty rows aren't
   * marked as errors.
   */
  showErrorHint: boolean;
  onChangeTime: () => void;
  onModifyRemark: () => void;
}

/** The card with the therapist and the time. */
export function TherapyDoctorCard({ therapyRegistration, isEditing, ...props }: TherapyDoctorCardProps): ReactNode {
  const { doctorName, timeText: time, orderNoText, remark, statusName, statusV2 } = therapyRegistration;
  // Without a handler a row can't be tapped, which is how an existing appointment is kept from
  // being edited here.
  const whenEditing = (edit: () => void) => (isEditing ? edit : undefined);
  const state = statusName && <StatusPill text={statusName} color={registrationStatusColor(statusV2)} />;
  // Only the time row has a scroll name, because a missing therapist isn't reported as a field of
  // its own: RequiredField.time stands for both. The remark row is left out if it is empty and
  // can't be edited.
  return (
    <SheetCard title="预约信息" tools={state}>
      <SheetRow
        title="理疗师"
        content={doctorName}
        hint="请选择"
        hasError={props.showErrorHint && !doctorName}
        onClick={whenEditing(props.onChangeTime)}
      />
      <SheetRow
        title="时间"
        content={time}
        hint="请选择"
        hasError={props.showErrorHint && !time}
        scrollName={RequiredField.time}
        onClick={whenEditing(props.onChangeTime)}
        mark={time && <MovedMark therapyRegistration={therapyRegistration} />}
      />
      {!!orderNoText && <SheetRow title="号数" content={orderNoText} />}
      {(isEditing || !!remark) && (
        <SheetRow title="备注" content={remark} onClick={whenEditing(props.onModifyRemark)} />
      )}
    </SheetCard>
  );
}

function MovedMark({ therapyRegistration }: Pick<TherapyDoctorCardProps, "therapyRegistration">): ReactNode {
  const { oldSimpleInfo: oldReserveInfo, reserveDate, reserveStart } = therapyRegistration;
  // Needs both the old time and the present date; if either is missing, movedTimeOf isn't called
  // and nothing is drawn.
  const moved =
    oldReserveInfo &&
    reserveDate &&
    movedTimeOf({ oldReserveInfo, reserveDate, reserveTime: new Range(reserveStart) }, "理疗");
  return moved && <MovedTimeMark {...moved} />;
}
