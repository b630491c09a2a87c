/*
 * Builds the status change for a row of the list from what the employee answers in a dialog. Both
 * actions return the change as a plain object and send nothing themselves, so the caller has to
 * pass it on. Finishing a visit needs one confirmation; choosing a doctor first loads the row's
 * registration, if it has one, so that the dialog can start from the booking.
 */
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { OneRequest } from "@/base-ui/toast/one-request";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { ClinicDoctorInfo } from "@/data/employee";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import type { VisitStatusChange } from "../data/outpatient-agent";
import { OutpatientInvoiceStatus } from "../data/outpatient-codes";
import type { OutpatientListItem } from "../data/outpatient-replies";
import { ConfirmDoctorConstantDialog } from "../doctor-picker/confirm-doctor-consultant-dialog";

// Actions for a waiting patient that don't need the sheet. They answer undefined if the employee cancels.

const loading = new OneRequest();

export async function finishVisit({ id = "", patient }: OutpatientListItem): Promise<VisitStatusChange | undefined> {
  const answer = await showQueryDialog(`${patient?.name ?? "患者"}已完成接诊？`, "完成后不能恢复为待诊", "完成接诊");
  return answer === DialogIndex.positive ? { formId: id, status: OutpatientInvoiceStatus.visited } : undefined;
}

export async function chooseDoctor(row: OutpatientListItem): Promise<VisitStatusChange | undefined> {
  const { id = "", patient, patientOrderId } = row;
  const { registrationSheetId } = row.registration ?? {};
  const registration = registrationSheetId
    ? await loading.run("正在加载", () => RegistrationAgent.getRegistrationDetail(registrationSheetId)).catchIgnore()
    : undefined;
  // This applies just to rows with a registration: once nobody awaits the load any more, no dialog
  // opens. Other rows skip both the load and this check.
  if (registrationSheetId && !loading.isAwaited) return undefined;
  const visit = await ConfirmDoctorConstantDialog.show({
    patientId: patient?.id,
    doctorInfo: doctorOf(row),
    revisitStatus: row.revisitStatus,
    booking: registration?.registrationFormItem,
  });
  if (!visit) return undefined;
  const { consultantInfo, reserveDate, reserveTime, revisitStatus } = visit;
  // `doctorOf` picks four members, so nothing else of the dialog's `doctorInfo` gets into the
  // change.
  return {
    formId: id,
    status: OutpatientInvoiceStatus.waitVisit,
    patientOrderId,
    ...doctorOf(visit.doctorInfo),
    consultantId: consultantInfo?.employeeId,
    reserveDate: TimeUtils.formatDate(reserveDate),
    reserveTime,
    revisitStatus,
  };
}

/**
 * The default lets a visit without a doctor pass, giving four undefined members.
 */
function doctorOf({ doctorId, doctorName, departmentId, departmentName }: ClinicDoctorInfo = {}): ClinicDoctorInfo {
  return { doctorId, doctorName, departmentId, departmentName };
}
