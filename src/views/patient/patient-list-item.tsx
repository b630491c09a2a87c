/*
 * Draws one entry of a patient list: a round portrait with a badge, two lines about the patient,
 * and the time above the status on the right. Everything is worked out from the props, and nothing
 * is kept between renders. `PatientListItemView` hands all its props on to `Face`, which picks the
 * portrait, and gets the color of the status from `patientStatusColor`.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { Badge } from "@/base-ui/views/badge";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusPill } from "@/base-ui/views/status-mark";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { Patient } from "@/data/patient/patient";
import { KIVStyles } from "@/theme/kiv-styles";
import type { PictureName } from "@/theme/picture-names";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { type PatientListItemStatusTextStyle, patientStatusColor } from "./patient-status";

export interface PatientListItemProps {
  /**
   * Without a patient the row is still drawn, with the neutral face and a fallback name; sex and
   * age stay blank and the member mark is left out.
   */
  patient?: Patient | undefined;
  /** of a patient without a name */
  anonymousName?: string | undefined;
  patientHeadImgUrl?: string | undefined;
  /** the number of unread messages */
  redPointText?: number | string | undefined;
  /** the second line */
  description?: string | undefined;
  /** a text is shown as it is */
  time?: Date | string | undefined;
  status?: string | undefined;
  /**
   * Sets only the color of the pill, so it has no effect without `status` or when `statusView`
   * takes the pill's place. If it is missing, `patientStatusColor` falls back to `Colors.T3`.
   */
  statusTextStyle?: PatientListItemStatusTextStyle | undefined;
  /** in place of the pill that names the status */
  statusView?: ReactNode;
  onClick?: (() => void) | undefined;
}

/**
 * The keys are the values of `patient.sex` as they are stored, so they must not be translated. A
 * sex that isn't listed, or none, makes `Face` use `user_avatar`.
 */
const faces: Record<string, PictureName | undefined> = { 男: "user_avatar_male", 女: "user_avatar_female" };

function Face({ patient, patientHeadImgUrl, redPointText }: PatientListItemProps): ReactNode {
  // Width, height and radius all derive from this one value; a radius of half the side is what
  // makes the picture a circle.
  const size = Sizes.dp40;
  return (
    <Badge value={redPointText}>
      <AssetImageView
        name={faces[patient?.sex ?? ""] ?? "user_avatar"}
        src={patientHeadImgUrl}
        ignoreTheme={false}
        style={{ width: size, height: size, borderRadius: size / 2 }}
      />
    </Badge>
  );
}

/** A patient in a queue, with the reason and the state of the visit. The list draws the background. */
export function PatientListItemView(props: PatientListItemProps): ReactNode {
  // The fallbacks differ on purpose in what they let through. The name uses `||`, so an empty name
  // also moves on to `anonymousName` and then to 匿名患者. `statusView` uses `??`, so null or
  // undefined brings back the pill, while `false` leaves the place empty.
  const { patient, anonymousName, description, time, status, statusTextStyle, statusView, onClick } = props;
  return (
    <KivView
      style={{
        ...KIVStyles.rowAlignCenter,
        height: Sizes.dp68,
        paddingLeft: Sizes.listHorizontalMargin,
        gap: Sizes.dp12,
      }}
      onClick={onClick}
    >
      <Face {...props} />
      <View
        style={{
          ...KIVStyles.rowAlignCenter,
          ...KIVStyles.bottomLine,
          flex: 1,
          height: "100%",
          gap: Sizes.dp12,
          paddingRight: Sizes.listHorizontalMargin,
        }}
      >
        <View style={{ flex: 1 }}>
          <View style={{ flexDirection: "row", alignItems: "baseline", gap: Sizes.dp8 }}>
            <KivText style={[TextStyles.t16MT1, { flexShrink: 1 }]} numberOfLines={1}>
              {patient?.name || anonymousName || "匿名患者"}
            </KivText>
            {!!patient?.isMember && (
              <AssetImageView
                name="charge_invoice_patient_member"
                ignoreTheme={false}
                style={{ width: Sizes.dp14, height: Sizes.dp14, alignSelf: "center" }}
              />
            )}
            <KivText style={TextStyles.t14NT2}>{patient?.sex}</KivText>
            <KivText style={TextStyles.t14NT2}>{patient?.age?.displayAge}</KivText>
          </View>
          <KivText style={TextStyles.t14NT3} numberOfLines={1}>
            {description}
          </KivText>
        </View>
        <View style={{ alignItems: "flex-end", gap: Sizes.dp2 }}>
          <KivText style={TextStyles.t14NT2}>
            {typeof time === "string" ? time : TimeUtils.formatDatetimeAsRecent(time, { year: false })}
          </KivText>
          {statusView ?? (!!status && <StatusPill text={status} color={patientStatusColor(statusTextStyle)} />)}
        </View>
      </View>
    </KivView>
  );
}
