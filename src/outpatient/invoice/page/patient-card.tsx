/*
 * Draws a card with the patient's name, sex, age, phone number and visit count, or a prompt to
 * choose a patient when there is no name. It keeps no state: the caller supplies the values and
 * decides by passing onClick whether the card can be tapped.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import type { Patient } from "@/data/patient/patient";
import { PatientInfoMethod } from "@/data/patient/patient-info-method";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { SheetCard } from "./sheet-card";

interface PatientCardProps {
  patient: Patient | undefined;
  /** this visit included */
  visitCount: number;
  /**
   * Leaving it out also removes the arrow at the right end.
   */
  onClick?: (() => void) | undefined;
}

/**
 * The number is shown in full only to users who may see it for outpatient visits; others get the
 * masked form.
 */
function mobileOf({ mobile }: Patient): string {
  const type = HistoryPermissionModuleType.outpatient;
  // Returns before the permission is asked, so that an absent number isn't masked into something
  // that looks like one.
  if (!mobile) return "";
  return PatientInfoMethod.canSeePatientMobile({ type }) ? mobile : PatientInfoMethod.encryptThePhoneNumber(mobile);
}

/** Whom the visit is for. */
export function PatientCard({ patient, visitCount, onClick }: PatientCardProps): ReactNode {
  // The last line drops empty parts before joining. With no phone number and a visitCount of 3 it
  // is just "第3次就诊", without a leading gap. Testing the name instead of the patient means that a
  // patient object without a name also gets the prompt.
  return (
    <SheetCard>
      <KivView
        airTestKey="患者"
        style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8, minHeight: Sizes.dp56 }}
        onClick={onClick}
      >
        <View style={{ flex: 1 }}>
          {patient?.name ? (
            <>
              <View style={{ flexDirection: "row", alignItems: "baseline", gap: Sizes.dp8 }}>
                <KivText style={[TextStyles.t18MT1, { flexShrink: 1 }]} numberOfLines={1}>
                  {patient.name}
                </KivText>
                <KivText style={TextStyles.t16NT2}>{patient.sex}</KivText>
                <KivText style={TextStyles.t16NT2}>{patient.age?.displayAge}</KivText>
              </View>
              <KivText style={TextStyles.t14NT3}>
                {[mobileOf(patient), `第${visitCount}次就诊`].filter(Boolean).join("\u2003")}
              </KivText>
            </>
          ) : (
            <KivText style={TextStyles.t16NT4}>请选择患者</KivText>
          )}
        </View>
        {onClick && <RightArrowView />}
      </KivView>
    </SheetCard>
  );
}
