/*
 * Draws a white row of fixed height that tells who the patient is: name, sex and age on the first
 * line, the partly hidden mobile number and the file number on the second. The row keeps no state.
 * A tap goes to the caller's `onClick`, and the caller can fill the right end through
 * `rightSuffix`.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import type { Patient } from "@/data/patient/patient";
import { PatientInfoMethod } from "@/data/patient/patient-info-method";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface PatientInfoViewProps {
  patient: Patient;
  /** whether to leave a gap below the row */
  bottomLine?: boolean | undefined;
  onClick?: (() => void) | undefined;
  /** draws the right end */
  rightSuffix?: (() => ReactNode) | undefined;
}

/** A row with the patient of the current page. */
export function PatientInfoView({ patient, bottomLine, onClick, rightSuffix }: PatientInfoViewProps): ReactNode {
  return (
    <KivView
      style={{
        height: Sizes.dp76,
        marginBottom: bottomLine ? Sizes.dp10 : 0,
        paddingLeft: Sizes.listHorizontalMargin,
        backgroundColor: Colors.white,
      }}
      onClick={onClick}
    >
      <View
        style={{
          ...KIVStyles.rowAlignCenterSpaceBetween,
          ...KIVStyles.bottomLine,
          flex: 1,
          gap: Sizes.dp12,
          paddingRight: Sizes.listHorizontalMargin,
        }}
      >
        <View style={{ flexShrink: 1, gap: Sizes.dp6 }}>
          <WhoView patient={patient} />
          <KivText style={TextStyles.t14NT2} numberOfLines={1}>
            {factsOf(patient)}
          </KivText>
        </View>
        {rightSuffix?.()}
      </View>
    </KivView>
  );
}

/**
 * The name may shrink and is cut to one line, so a long one gives way to the sex and the age.
 * Those two are left out when they are missing, so that the gap between the texts isn't doubled.
 */
const WhoView = ({ patient: { name, sex, age } }: { patient: Patient }): ReactNode => (
  <View style={{ flexDirection: "row", alignItems: "baseline", gap: Sizes.dp8 }}>
    <KivText style={[TextStyles.t16MT1, { flexShrink: 1 }]} numberOfLines={1}>
      {name}
    </KivText>
    {sex && <KivText style={TextStyles.t14NT2}>{sex}</KivText>}
    {age?.displayAge && <KivText style={TextStyles.t14NT2}>{age.displayAge}</KivText>}
  </View>
);

/** Details to tell patients with the same name apart. The phone number is shown only partly. */
function factsOf({ mobile, sn }: Patient): string {
  // Empty parts are dropped before joining, so no comma is left over. If the first part is empty
  // and `sn` is 12, the line is just 档案号12.
  return [PatientInfoMethod.encryptThePhoneNumber(mobile), sn && `档案号${sn}`].filter(Boolean).join("，");
}
