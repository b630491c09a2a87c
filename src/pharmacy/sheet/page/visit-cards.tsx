/*
 * Draws the cards about the visit: one with the patient, doctor and diagnosis, and one that lists
 * the visit's sheets with their pharmacies and statuses. Both take their data from the bloc's
 * current state and leave out what is empty. The first needs a loaded sheet, while the second
 * works from the list of sheets alone.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { KivText } from "@/base-ui/views/kiv-text";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import { PatientCardContent } from "@/views/patient/patient-card";
import { VisitHistoryItem } from "@/views/patient/visit-history-item";
import type { DispensingSheet } from "../../data/dispensing-sheet";
import { dispensingStatusColor } from "../../view/dispensing-status-view";
import { useSheetBloc } from "./sheet-context";

/** The card with the patient, the doctor and the diagnosis. */
export function PatientSection(): ReactNode {
  const { invoiceDetail: sheet, canSeePatientHistory } = useSheetBloc().currentState;
  // The sheet must be loaded before this section is drawn; without it, the destructuring throws.
  const { patient, doctorName, diagnosis } = sheet!;
  // The title 医生 is added just if there is a name, so a sheet with nothing but a diagnosis shows
  // the diagnosis alone.
  const visit = joinTexts([doctorName && `${doctorName}医生`, diagnosis]);
  // The name decides between the patient's card and 未登记患者, whereas the history depends on the id
  // and the permission. A patient without a name but with an id can still have a history line.
  return (
    <SheetCard>
      {patient?.name ? (
        <PatientCardContent patient={patient} type={HistoryPermissionModuleType.pharmacy} />
      ) : (
        <View style={{ justifyContent: "center", height: Sizes.dp56 }}>
          <KivText style={TextStyles.t16NT3}>未登记患者</KivText>
        </View>
      )}
      {visit ? <MedicalRecordItem title="医生诊断" content={visit} /> : null}
      {canSeePatientHistory && patient?.id && <VisitHistoryItem patient={patient} />}
    </SheetCard>
  );
}

/** The visit's dispensing sheets in all pharmacies. */
export function PharmaciesSection(): ReactNode {
  const { orderSheets } = useSheetBloc().currentState;
  // A single sheet would merely repeat the one that is open.
  if (orderSheets.length < 2) return null;
  return (
    <SheetCard title="本次取药">
      <View style={{ paddingVertical: Sizes.dp4 }}>
        {orderSheets.map((sheet) => (
          <PharmacyLine key={sheet.id} sheet={sheet} />
        ))}
      </View>
    </SheetCard>
  );
}

const PharmacyLine = ({ sheet }: { sheet: DispensingSheet }): ReactNode => {
  // A count of 2 adds (2个处方) to the pharmacy's name; 0 or a missing count adds nothing. The name
  // is limited to one line because the row has a fixed height.
  const { pharmacyName = "", prescriptionsCount, status, statusName } = sheet;
  return (
    <View style={{ flexDirection: "row", alignItems: "center", gap: Sizes.dp8, height: Sizes.dp36 }}>
      <KivText style={[TextStyles.t16NT1, { flex: 1 }]} numberOfLines={1}>
        {pharmacyName + (prescriptionsCount ? `(${prescriptionsCount}个处方)` : "")}
      </KivText>
      <KivText style={TextStyles.t16NT1.copyWith({ color: dispensingStatusColor(status) ?? Colors.T2 })}>
        {statusName}
      </KivText>
    </View>
  );
};
