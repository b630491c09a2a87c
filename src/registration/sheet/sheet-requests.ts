import { Range } from "@/base-ui/utils/collections";
import { DEFAULT_DOCTOR_ID, RegistrationType } from "../data/registration-codes";
import { type RegistrationDetail, RegistrationFormItem } from "../data/registration-records";
import {
  dayOf,
  type RegistrationAuditItem,
  type RegistrationAuditReq,
  type RegistrationDetailReq,
  type RegistrationEntranceReq,
  type RegistrationInfoModifyReq,
  type RegistrationPreDiagnosisReq,
} from "../data/registration-requests";
import { clockOf } from "../data/time-segments";
import { bookedTime } from "../data/time-texts";
import { RequiredField, type State } from "./registration-sheet-state";
import { serviceMinutes } from "./service-time";

/** Absent members are left out, so that the service keeps what it has. */
function present<T extends object>(members: { [K in keyof T]: T[K] | undefined }): T {
  return Object.fromEntries(Object.entries(members).filter(([, value]) => value !== undefined)) as T;
}

/** What keeps the registration from being saved, in the order of the sheet. */
export function missingFields(state: State): RequiredField[] {
  const { line, detail, isCreate, isFlexibleMode, showStopDiagnose, canEdit } = state;
  if (!canEdit) return [];
  const { reserveDate, timeOfDay, isReserved } = line;
  const hasTime = isReserved
    ? !!reserveDate && (isFlexibleMode ? !!bookedTime(line) : !!timeOfDay)
    : !isCreate || state.checkDoctorCurrentTimeHasSchedule;
  return [
    ...(detail.patient?.name ? [] : [RequiredField.patient]),
    ...(line.departmentId || !isCreate ? [] : [RequiredField.department]),
    ...(state.lacksDoctor ? [RequiredField.doctor] : []),
    ...(hasTime && !showStopDiagnose ? [] : [RequiredField.time]),
  ];
}

/** The time from now until the treatments are done, but not beyond today. */
function timeFromNow({ registrationProducts }: RegistrationFormItem): Range<string> {
  const now = new Date();
  const start = now.getHours() * 60 + now.getMinutes();
  return new Range(clockOf(start), clockOf(Math.min(start + serviceMinutes(registrationProducts), 24 * 60)));
}

function lineToSend({ line, isFlexibleMode, ownOrderNo }: State): RegistrationFormItem {
  const sent = Object.assign(new RegistrationFormItem(), line);
  // the service assigns new extra numbers itself, because this one may be taken by now
  if (line.isAdditional && line.orderNo !== ownOrderNo) sent.orderNo = undefined;
  // patients who are already here are registered for today, and where any time can be booked, from now on
  if (line.isReserved) return sent;
  sent.reserveDate ??= new Date();
  if (isFlexibleMode && !bookedTime(line)) sent.reserveTime = timeFromNow(line);
  return sent;
}

export function modifyRequest(state: State): RegistrationInfoModifyReq {
  const { detail, pay, canEdit, disabledEditCharge, line } = state;
  const { revisitStatus, visitSourceId, visitSourceFrom, visitSourceRemark, chargeSheet } = detail;
  // after the visit, only details such as how the patient found the clinic can be corrected
  if (!canEdit) return present<RegistrationInfoModifyReq>({ registrationFormItem: line, revisitStatus });
  const { promotions, couponPromotions, giftRulePromotions, patientCardPromotions, patientPointsInfo } =
    chargeSheet ?? {};
  return present<RegistrationInfoModifyReq>({
    registrationFormItem: lineToSend(state),
    revisitStatus,
    visitSourceId,
    visitSourceFrom,
    visitSourceRemark,
    ...(!disabledEditCharge && {
      pay,
      promotions,
      couponPromotions,
      giftRulePromotions,
      patientCardPromotions,
      patientPointsInfo,
    }),
  });
}

export function preDiagnosisOf(detail: RegistrationDetail): RegistrationPreDiagnosisReq {
  const { chiefComplaint, presentHistory, pastHistory, physicalExamination, epidemiologicalHistory } = detail;
  const { dentistryExaminations, preDiagnosisAttachments } = detail;
  return present<RegistrationPreDiagnosisReq>({
    chiefComplaint,
    presentHistory,
    pastHistory,
    physicalExamination,
    epidemiologicalHistory,
    dentistryExaminations,
    preDiagnosisAttachments,
  });
}

export function entranceRequest(state: State): RegistrationEntranceReq {
  const { preDiagnosisAttachments, ...preDiagnosis } = preDiagnosisOf(state.detail);
  return {
    ...modifyRequest(state),
    ...preDiagnosis,
    registrationType: RegistrationType.outpatientRegistration,
    ...(state.detail.patient && { patient: state.detail.patient }),
  };
}

export function detailRequest(state: State): RegistrationDetailReq {
  const { dentistryExaminations, ...request } = entranceRequest(state);
  return { ...request, doctorId: state.line.doctorId || DEFAULT_DOCTOR_ID };
}

/** The place that is agreed to when a patient has asked for one. */
export function auditItem(registrationFormItem: RegistrationFormItem): RegistrationAuditItem {
  const { departmentId, departmentName, doctorId, doctorName, isReserved, orderNo } = registrationFormItem;
  const { registrationProducts = [] } = registrationFormItem;
  return present<RegistrationAuditItem>({
    departmentId,
    departmentName,
    doctorId,
    doctorName,
    isReserved,
    orderNo,
    registrationProductIds: registrationProducts.flatMap(({ id }) => id ?? []),
    reserveDate: dayOf(registrationFormItem).reserveDate,
    reserveTime: bookedTime(registrationFormItem) as Range<string> | undefined,
  });
}

/** The request that accepts a patient's own booking, with the changes made here. */
export function auditRequest(state: State): RegistrationAuditReq {
  const { registrationFormItem = state.line, pay, ...others } = modifyRequest(state);
  return {
    ...others,
    registrationFormItem: auditItem(registrationFormItem),
    ...(pay && { pay: { ...pay, ...(pay.memberId && { useMemberFlag: 1 }) } }),
  };
}
