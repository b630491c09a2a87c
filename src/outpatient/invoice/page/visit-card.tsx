/*
 * Shows the visit's doctor, guardian, appointment, revisit status and fee as rows of one card. The
 * sheet and the rights to edit come from the BLoC's state, and a row that may not be changed gets
 * no tap handler. Changes go back to the BLoC as requests; the card keeps no copy of its own. What
 * the fee row shows depends on whether the fee is paid, billed or still open to bargaining.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import type { PatientGuardianDetail } from "@/data/patient/patient";
import { PatientInfoMethod } from "@/data/patient/patient-info-method";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { registrationCategoryName } from "@/registration/data/registration-codes";
import { payOf } from "@/registration/data/sheet-fee";
import { Sizes } from "@/theme/sizes";
import { PatientHospitalDetailView } from "@/views/hospital/patient-hospital-detail-view";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import { OutpatientContentRefKey } from "../../data/outpatient-constants";
import { bargainText } from "../../orders/line-texts";
import { isBilled } from "../../utils/expected-prices";
import type { OutPatientInvoicePageBloc } from "../bloc/invoice-bloc";
import { AppointmentRow, paidFee, refundOfFee, useRegistration } from "./appointment-information";
import { GuardianSheet } from "./guardian-sheet";
import { useSheetBloc } from "./sheet-context";

/** The card with the patient, the kind of visit and the registration fee. */
export function VisitCard(): ReactNode {
  const bloc = useSheetBloc();
  const state = bloc.currentState;
  const { detailData: sheet, notLockingIsEditing: canEdit } = state;
  // This hook has to stand before the early return: React needs the same hooks in the same order
  // on every render, and the sheet may arrive only later.
  const registration = useRegistration(state.registrationSheetId, sheet);
  if (!sheet) return null;
  // A paid fee takes precedence: its text replaces the amount in the fee row and rules out
  // bargaining below.
  const paid = paidFee(registration, sheet);
  // of what is paid, the sheet shows what was taken for it: the bargain is in there
  const bargain = !isBilled(sheet) && bargainText(sheet);
  // the cashier may have agreed on another one
  const fee =
    registration?.chargeSheet && isBilled(sheet) ? payOf(registration.chargeSheet).fee : sheet.registrationFee;
  // The fee can be typed in only while it is unpaid, the sheet is being edited and waits for its
  // visit, no order lock is on and the bargain switch is set. Otherwise the row shows plain text.
  const canBargain =
    !paid && canEdit && !state.orderIsLocking && state.shouldRegisteredBargainSwitch && sheet.isWaitVisit;
  // With a single category there is nothing to choose. The flag decides both whether the row names
  // the category and which request a tap sends, so the two always agree.
  const hasCategories = state.isWalkIn && state.offeredCategories.length > 1;
  const category = hasCategories && registrationCategoryName(state.registrationCategory);
  const changeStatus = () =>
    hasCategories ? bloc.requestModifyRevisitStatusAndCategories() : bloc.requestModifyRevisitStatus();
  // The guardian's row appears while a child's sheet is edited, even if empty, so that one can be
  // added. Once a guardian has a name, it also shows in a sheet that is only read.
  return (
    <SheetCard title="就诊信息">
      <MedicalRecordItem
        title="医生"
        scrollName={OutpatientContentRefKey.doctor}
        content={[state.doctorName, state.departmentName].filter(Boolean).join("，")}
        error={state.showErrorHint && !sheet.doctorId}
        onClick={canEdit ? () => bloc.requestSelectDoctor() : undefined}
      />
      {((canEdit && sheet.isChildren) || sheet.patientGuardian?.name) && (
        <MedicalRecordItem
          title="监护人"
          content={guardianText(sheet.patientGuardian, state.canSeePatientPhone)}
          onClick={canEdit ? () => void editGuardian(bloc) : undefined}
        />
      )}
      {registration && <AppointmentRow registration={registration} />}
      <MedicalRecordItem
        title="初复诊"
        content={[category, sheet.getRevisitStatusName].filter(Boolean).join("，")}
        onClick={canEdit && state.canChangeRevisitStatus ? changeStatus : undefined}
      />
      {state.showTotalPrice && (
        <MedicalRecordItem
          title={state.registrationFeeName}
          content={paid || joinTexts([KIVUtils.formatAmount(fee), registration && refundOfFee(registration)], "，")}
          contentView={canBargain ? <FeeInput /> : undefined}
        />
      )}
      {state.showTotalPrice && bargain && <MedicalRecordItem title="议价" content={bargain} />}
      {sheet.isHospitalizationSheet && (
        // the row brings the margins of a list
        <View style={{ marginLeft: -Sizes.listHorizontalMargin, marginRight: -Sizes.listHorizontalMargin }}>
          <PatientHospitalDetailView
            orderId={sheet.hospitalPatientOrderId}
            editable={canEdit}
            onLoad={(registration) => bloc.requestUpdateClinicType(registration)}
            onChange={(registration) => bloc.requestUpdateClinicType(registration)}
          />
        </View>
      )}
    </SheetCard>
  );
}

/**
 * Leaves out missing parts along with their commas: a guardian with a name and a number but no
 * relation gives two parts and one comma. Without the right to see numbers, the mobile number goes
 * through encryptThePhoneNumber first.
 */
function guardianText(guardian: Partial<PatientGuardianDetail> | undefined, seesNumber: boolean): string {
  const { name, relationName, mobilePhone } = guardian ?? {};
  const mobile = seesNumber ? mobilePhone : PatientInfoMethod.encryptThePhoneNumber(mobilePhone);
  return [name, relationName, mobile].filter(Boolean).join("，");
}

/**
 * Opens the guardian's sheet with the present data. The BLoC gets a request only if the sheet
 * answers with a guardian; closing it without one changes nothing here.
 */
async function editGuardian(bloc: OutPatientInvoicePageBloc): Promise<void> {
  const { patientGuardian } = bloc.currentState.detailData ?? {};
  const guardian = await bloc.whileWriting(
    () => GuardianSheet.show(patientGuardian),
    (sheet, written) => {
      // Puts what is written so far into the sheet that whileWriting hands over, separately from
      // the final request below.
      sheet.patientGuardian = written;
    },
  );
  if (guardian) bloc.requestModifyPatientGuardianDetail(guardian);
}

/**
 * The fee is sent when the input loses focus, not with each key. Text that is empty or no number
 * becomes 0, while "12.5" becomes 12.5.
 */
function FeeInput(): ReactNode {
  const bloc = useSheetBloc();
  // A sheet without a registration fee shows 0.
  const fee = bloc.currentState.detailData?.registrationFee ?? 0;
  return (
    // no higher than the other rows
    <View style={{ alignItems: "flex-end", marginVertical: -Sizes.dp7 }}>
      <CustomInput
        value={String(fee)}
        unit="元"
        customKeyboardBuilder={new NumberKeyboardBuilder()}
        formatter={PrecisionLimitFormatter(2)}
        style={{ width: pxToDp(112) }}
        onBlur={(text) => bloc.requestUpdateRegistrationFee(Number(text) || 0)}
      />
    </View>
  );
}
