import { type HostNode, View } from "@host";
import { type ReactNode, useRef } from "react";
import { OverlayTips } from "@/base-ui/toast/overlay-tips";
import { UiUtils } from "@/base-ui/utils/ui-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusPill } from "@/base-ui/views/status-mark";
import { TimeUtils } from "@/common-base-module/time-utils";
import { SheetCard } from "@/outpatient/invoice/page/sheet-card";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { SheetRow } from "../sheet/dentistry-doctor-card";
import { registrationStatusColor } from "../tab/registration-rows";
import { RequiredField } from "./therapy-appointment-invoice-page-bloc";
import { TherapyMoveReason } from "./therapy-codes";
import type { TherapyAppointmentRegistration } from "./therapy-records";

interface TherapyDoctorCardProps {
  therapyRegistration: TherapyAppointmentRegistration;
  /** a new appointment */
  isEditing: boolean;
  showErrorHint: boolean;
  onChangeTime: () => void;
  onModifyRemark: () => void;
}

const reasonTexts: Record<TherapyMoveReason, string> = {
  [TherapyMoveReason.signedInEarlier]: "提前签到",
  [TherapyMoveReason.signedInLater]: "延后签到",
  [TherapyMoveReason.earlier]: "提前理疗",
  [TherapyMoveReason.later]: "延后理疗",
};

/** By whom the patient is treated, and when. */
export function TherapyDoctorCard({ therapyRegistration, isEditing, ...props }: TherapyDoctorCardProps): ReactNode {
  const { doctorName, timeText: time, remark, statusName, statusV2 } = therapyRegistration;
  const whenEditing = (edit: () => void) => (isEditing ? edit : undefined);
  const state = statusName && <StatusPill text={statusName} color={registrationStatusColor(statusV2)} />;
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
      >
        {therapyRegistration.oldSimpleInfo && time && (
          <MovedTime therapyRegistration={therapyRegistration} time={time} />
        )}
      </SheetRow>
      {(isEditing || !!remark) && (
        <SheetRow title="备注" content={remark} onClick={whenEditing(props.onModifyRemark)} />
      )}
    </SheetCard>
  );
}

/** The time of an appointment that was for another one. */
function MovedTime({
  therapyRegistration,
  time,
}: Pick<TherapyDoctorCardProps, "therapyRegistration"> & { time: string }) {
  const icon = useRef<HostNode>(null);
  const { oldSimpleInfo = {}, reserveDate, reserveStart } = therapyRegistration;
  const showTip = async () => {
    const planned = `预计理疗时间：${oldSimpleInfo.reserveDate} ${oldSimpleInfo.reserveStart}`;
    const actual = `实际理疗时间：${TimeUtils.formatDate(reserveDate)} ${reserveStart}`;
    const look = { backgroundColor: Colors.black, hideBorder: true, textStyle: TextStyles.t14NW };
    await OverlayTips.show(`${planned}\n${actual}`, await UiUtils.measureInWindow(icon.current), look);
  };
  return (
    <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}>
      <KivText style={TextStyles.t16NT1}>{time}</KivText>
      <KivView
        airTestKey="改期说明"
        style={{
          ...KIVStyles.rowAlignCenter,
          gap: Sizes.dp4,
          paddingVertical: Sizes.dp12,
          marginVertical: -Sizes.dp12,
        }}
        onClick={() => void showTip()}
      >
        <KivText style={TextStyles.t14NY1}>{reasonTexts[oldSimpleInfo.reason!]}</KivText>
        <View ref={icon}>
          <IconFontView name="info" size={Sizes.dp16} color={Colors.mainColor} />
        </View>
      </KivView>
    </View>
  );
}
