/*
 * Draws the card about the patient and the staff behind a sheet. Each row is shown if it has a
 * value or can be given one, and its tap goes to the bloc. The patient row is different: it opens
 * the patient page from here, and only the patient that comes back is handed to the bloc.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { openLate } from "@/base-ui/toast/load-to-open";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import { PatientInfoMethod } from "@/data/patient/patient-info-method";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import { ChargeInvoiceType } from "../../data/charge-codes";
import type { ChargeInvoiceDetailData } from "../../data/charge-records";
import type { ChargeInvoicePageBloc } from "../bloc/charge-invoice-page-bloc";
import { useSheetBloc } from "./sheet-context";

/**
 * The same module decides whether the mobile number is readable on the card and is passed on when
 * the patient page opens.
 */
const type = HistoryPermissionModuleType.cashier;

/** The card with the patient, and the people who have ordered or sold something. */
export function PeopleCard(): ReactNode {
  const bloc = useSheetBloc();
  const { detailData: sheet, canEdit, showSellerRequiredHint, canSeePatientHistory } = bloc.currentState;
  // Undefined as long as the count isn't known. The history row then has no content, which differs
  // from a known count of 0, shown as 0次.
  const { diagnoseCount } = bloc.currentState;
  if (!sheet) return null;
  const { isSale } = sheet;
  // Decided by the name, so a patient record without one is treated as no patient.
  const hasPatient = !!sheet.patient?.name;
  // A named patient can be opened even when the sheet is read-only. Without one, tapping makes
  // sense only on a sale that can still be edited, where a patient can be chosen.
  const canOpen = hasPatient || (isSale && canEdit);
  // For a sale that can be edited, the rows for doctor and seller appear even when empty, so that
  // they can be filled in. Once it is read-only, an empty row would say nothing and is left out.
  return (
    <SheetCard>
      <KivView
        airTestKey="患者"
        style={{ ...KIVStyles.rowAlignCenter, minHeight: Sizes.dp56, paddingVertical: Sizes.dp6 }}
        onClick={canOpen ? () => void openPatient(bloc, sheet) : undefined}
      >
        {hasPatient ? (
          <PatientFacts sheet={sheet} />
        ) : (
          <KivText style={[TextStyles.t16NT3, { flex: 1 }]}>{canOpen ? "选择患者" : "未登记患者"}</KivText>
        )}
        {canOpen && <RightArrowView style={{ marginRight: -Sizes.dp2 }} />}
      </KivView>
      {isSale && (canEdit || sheet.doctorName || sheet.diagnosis) && (
        <MedicalRecordItem
          title="医生诊断"
          content={[sheet.doctorName, sheet.diagnosis].filter(Boolean).join("，")}
          onClick={canEdit ? () => bloc.requestChangeChargeDoctor() : undefined}
        />
      )}
      {(sheet.sellerName || (isSale && canEdit)) && (
        <MedicalRecordItem
          title="开单人"
          content={sheet.sellerName}
          error={showSellerRequiredHint}
          onClick={canEdit ? () => bloc.requestSelectItemSeller() : undefined}
        />
      )}
      {(sheet.consultantName || (canEdit && hasConsultants(sheet))) && (
        <MedicalRecordItem
          title="咨询师"
          content={sheet.consultantName}
          onClick={canEdit ? () => bloc.requestModifyConsultant() : undefined}
        />
      )}
      {canSeePatientHistory && !!sheet.patient?.id && (
        <MedicalRecordItem
          title="就诊历史"
          content={diagnoseCount === undefined ? undefined : `${diagnoseCount}次`}
          onClick={() => bloc.requestShowHistory()}
        />
      )}
    </SheetCard>
  );
}

/** Whether the sheet names consultants, who have advised the patient. */
const hasConsultants = ({ type: kind }: ChargeInvoiceDetailData): boolean =>
  kind === ChargeInvoiceType.consultationScheme || kind === ChargeInvoiceType.retail;

function PatientFacts({ sheet }: { sheet: ChargeInvoiceDetailData }): ReactNode {
  const { patient, doctorName, diagnosis, promotions = [] } = sheet;
  // The member's card is found through the promotions: the first one with memberInfo supplies it,
  // and without any there is no membership tag.
  const member = promotions.find(({ memberInfo }) => memberInfo)?.memberInfo;
  // the card may belong to somebody else
  const membership = member?.patientId === patient?.id ? member?.memberType?.name : undefined;
  // on a sale, they have their own row
  const visit = sheet.isSale ? "" : [doctorName && `${doctorName}医生`, diagnosis].filter(Boolean).join("，");
  const mobile = patient?.mobile ?? "";
  // Without the permission, the number goes through encryptThePhoneNumber before it is shown.
  const contact = PatientInfoMethod.canSeePatientMobile({ type })
    ? mobile
    : PatientInfoMethod.encryptThePhoneNumber(mobile);
  // The second line has room for one fact: the visit if there is a doctor or a diagnosis,
  // otherwise the number. A sale has an empty visit and so shows the number.
  return (
    <View style={{ flex: 1 }}>
      <View style={{ flexDirection: "row", alignItems: "baseline", gap: Sizes.dp8 }}>
        <KivText style={[TextStyles.t18MT1, { flexShrink: 1 }]} numberOfLines={1}>
          {patient?.name}
        </KivText>
        <KivText style={TextStyles.t16NT2}>{patient?.sex}</KivText>
        <KivText style={TextStyles.t16NT2}>{patient?.age?.displayAge}</KivText>
        {membership ? (
          <View style={{ alignSelf: "center" }}>
            <StatusTag text={membership} color={Colors.mainColor} />
          </View>
        ) : null}
      </View>
      <KivText style={TextStyles.t14NT3} numberOfLines={2}>
        {visit || contact}
      </KivText>
    </View>
  );
}

/**
 * Opens the patient page and reports the result. Another patient can be chosen only if the sheet
 * can be edited and is either retail or has no patientOrderId; in the other cases the page is told
 * that switching is off.
 */
async function openPatient(
  bloc: ChargeInvoicePageBloc,
  { patient, patientOrderId, type: kind }: ChargeInvoiceDetailData,
) {
  // treatments that a nurse has begun are for this patient
  const patientSwitchable = bloc.currentState.canEdit && (kind === ChargeInvoiceType.retail || !patientOrderId);
  // The bloc gets a function, not a running promise, so the page isn't opened before the bloc
  // calls it. The page's module is imported only at that moment.
  const chosen = await bloc.whilePatientIsWritten(() =>
    openLate(
      () => import("@/outpatient/patient-edit/open-patient"),
      ({ openPatient }) => openPatient(patient, { type, patientSwitchable }),
    ),
  );
  // Leaving the page without a patient changes nothing on the sheet.
  if (chosen) bloc.requestEditPatientInfo(chosen);
}
