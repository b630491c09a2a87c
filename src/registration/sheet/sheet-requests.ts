import { RegistrationType } from "../data/registration-codes";
import { type RegistrationDetail, RegistrationFormItem } from "../data/registration-records";
import type {
  RegistrationEntranceReq,
  RegistrationInfoModifyReq,
  RegistrationPreDiagnosisReq,
} from "../data/registration-requests";
import { RequiredField, type State } from "./registration-sheet-state";

/** Absent members are left out, so that the service keeps what it has. */
function present<T extends object>(members: { [K in keyof T]: T[K] | undefined }): T {
  return Object.fromEntries(Object.entries(members).filter(([, value]) => value !== undefined)) as T;
}

/** What keeps the registration from being saved, in the order of the sheet. */
export function missingFields(state: State): RequiredField[] {
  const { line, detail, isCreate, isFlexibleMode, showStopDiagnose, canEdit } = state;
  if (!canEdit) return [];
  const { reserveDate, reserveTime, timeOfDay, isReserved } = line;
  const hasTime = !isReserved || (!!reserveDate && (isFlexibleMode ? !!reserveTime?.start : !!timeOfDay));
  return [
    ...(detail.patient?.name ? [] : [RequiredField.patient]),
    ...(line.departmentId || !isCreate ? [] : [RequiredField.department]),
    ...(state.lacksDoctor ? [RequiredField.doctor] : []),
    ...(hasTime && !showStopDiagnose ? [] : [RequiredField.time]),
  ];
}

/** A number beyond the schedule is the service's to give: it may have given this one away since. */
function lineToSend(line: RegistrationFormItem | undefined): RegistrationFormItem | undefined {
  return line?.isAdditional ? Object.assign(new RegistrationFormItem(), line, { orderNo: undefined }) : line;
}

export function modifyRequest(state: State): RegistrationInfoModifyReq {
  const { detail, pay, canEdit, disabledEditCharge } = state;
  const { registrationFormItem, revisitStatus, visitSourceId, visitSourceFrom, visitSourceRemark, chargeSheet } =
    detail;
  // after the visit only what is known of the patient's way here can be corrected
  if (!canEdit) return present<RegistrationInfoModifyReq>({ revisitStatus });
  const { promotions, couponPromotions, giftRulePromotions, patientCardPromotions, patientPointsInfo } =
    chargeSheet ?? {};
  return present<RegistrationInfoModifyReq>({
    registrationFormItem: lineToSend(registrationFormItem),
    ...{ revisitStatus, visitSourceId, visitSourceFrom, visitSourceRemark },
    ...(!disabledEditCharge && {
      ...{ pay, promotions, couponPromotions, giftRulePromotions, patientCardPromotions, patientPointsInfo },
    }),
  });
}

export function preDiagnosisOf(detail: RegistrationDetail): RegistrationPreDiagnosisReq {
  const { chiefComplaint, presentHistory, pastHistory, physicalExamination, epidemiologicalHistory } = detail;
  const { dentistryExaminations, preDiagnosisAttachments } = detail;
  return present<RegistrationPreDiagnosisReq>({
    ...{ chiefComplaint, presentHistory, pastHistory, physicalExamination, epidemiologicalHistory },
    ...{ dentistryExaminations, preDiagnosisAttachments },
  });
}

export function entranceRequest(state: State): RegistrationEntranceReq {
  return {
    ...modifyRequest(state),
    ...preDiagnosisOf(state.detail),
    registrationType: RegistrationType.outpatientRegistration,
    ...(state.detail.patient && { patient: state.detail.patient }),
  };
}
