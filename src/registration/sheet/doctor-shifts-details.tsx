/*
 * Draws one list row for a doctor's working day and reports a tap with the whole record. The
 * component holds no state and derives the hours and the colour of the count from that record at
 * each render.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { DoctorShiftsWithTime } from "../data/schedule-records";

interface DoctorShiftsDetailsProps {
  doctor: DoctorShiftsWithTime;
  /** shown instead of the doctor's name, in a list of one doctor's days */
  title?: string | undefined;
  onClick: (doctor: DoctorShiftsWithTime) => void;
}

/** A doctor's working day in a list, with the hours and the number of free places. */
export function DoctorShiftsDetails({ doctor, title, onClick }: DoctorShiftsDetailsProps): ReactNode {
  const { doctorName, departmentName, scheduleIntervals = [], canReserve, restCountToday = 0 } = doctor;
  // Morning hours from 08:00 to 12:00 become "上午 08:00-12:00". Without an end the result is "上午
  // 08:00", and without both times just "上午", because empty parts are dropped before each join.
  const hours = scheduleIntervals.map(({ timeOfDay, start, end }) =>
    [timeOfDay, [start, end].filter(Boolean).join("-")].filter(Boolean).join(" "),
  );
  // Decides the colour alone: the text comes from `displayRestCount`, and the row can be tapped
  // either way. A missing count is taken as 0 and is therefore not free.
  const isFree = !!canReserve && restCountToday > 0;
  // Without any intervals the joined hours are an empty string, so "未排班" is shown instead.
  return (
    <KivView
      style={{
        ...KIVStyles.rowAlignCenter,
        gap: Sizes.dp12,
        minHeight: Sizes.dp64,
        paddingHorizontal: Sizes.listHorizontalMargin,
        paddingVertical: Sizes.dp10,
        backgroundColor: Colors.white,
      }}
      onClick={() => onClick(doctor)}
    >
      <View style={{ flex: 1, gap: Sizes.dp2 }}>
        <View style={{ flexDirection: "row", alignItems: "baseline", gap: Sizes.dp8 }}>
          <KivText style={TextStyles.t16MT1}>{title ?? doctorName}</KivText>
          <KivText style={[TextStyles.t14NT3, { flexShrink: 1 }]}>{departmentName}</KivText>
        </View>
        <KivText style={TextStyles.t14NT2}>{hours.join("，") || "未排班"}</KivText>
      </View>
      <KivText style={TextStyles.t14NT3.copyWith({ color: isFree ? Colors.canAppointmentColor : Colors.T3 })}>
        {doctor.displayRestCount}
      </KivText>
    </KivView>
  );
}
