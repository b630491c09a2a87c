/*
 * Sets the patient, the doctor, the consultant, the seller and those who carry out treatments.
 * Most handlers open a picker, stop if it was left without a choice, copy ids and names together
 * into the sheet, and then tell the bill. Changing the doctor of the registration takes one step
 * more, because the fee has to be looked up before anything is written.
 */
import { openLate } from "@/base-ui/toast/load-to-open";
import { actionEvent } from "@/bloc/bloc";
import { Patient } from "@/data/patient/patient";
import { DoctorOrConsultantType } from "@/outpatient/data/outpatient-codes";
import { changeSheetPatient } from "../../data/sheet-patient";
import { askLineExecutors } from "../../utils/line-questions";
import type { OpenBill } from "./open-bill";
import * as events from "./sheet-events";
import { sheetPages as pages } from "./sheet-pages";
import { visitPrice } from "./visit-price";

/** The patient, and who has ordered, sold or carries out something. */
export class BillPeople {
  constructor(private readonly bill: OpenBill) {}

  @actionEvent(events._EventEditPatientInfo)
  async editPatient({ patient }: events._EventEditPatientInfo): Promise<void> {
    const { sheet, state } = this.bill;
    // Decides between correcting a patient and exchanging one. Details of the same patient may be
    // changed even if the bill cannot be edited, and only need a redraw; another patient affects
    // the lines. Two patients without an id count as the same.
    const isSame = sheet.patient?.id === patient.id;
    if (!isSame && !state.canEdit) return;
    if (isSame) {
      sheet.patient = patient;
      return this.bill.update();
    }
    changeSheetPatient(sheet, patient);
    this.bill.linesChanged();
  }

  @actionEvent(events._EventClearPatient)
  clearPatient(): void {
    changeSheetPatient(this.bill.sheet, new Patient());
    this.bill.linesChanged();
  }

  @actionEvent(events._EventChangeChargeDoctor)
  async changeDoctor(): Promise<void> {
    const { bill } = this;
    // Noted before the sheet is overwritten, since `doctorChanged` needs the former ids.
    const { doctorId: formerDoctor, departmentId: formerDepartment } = bill.sheet;
    const chosen = await pages.doctorAndDiagnosis({ chargeData: bill.sheet });
    if (!chosen) return;
    const { diagnosis, doctorInfo, departmentInfo } = chosen;
    const { doctorId, doctorName } = doctorInfo;
    const { departmentId, departmentName } = departmentInfo;
    Object.assign(bill.sheet, { diagnosis, doctorId, doctorName, departmentId, departmentName });
    bill.doctorChanged({ doctorId: formerDoctor, departmentId: formerDepartment });
  }

  @actionEvent(events._EventModifyConsultant)
  async changeConsultant(): Promise<void> {
    const consultant = await openLate(
      () => import("@/outpatient/doctor-picker/select-doctor-consultant-dialog"),
      ({ SelectDoctorConsultantDialog }) => SelectDoctorConsultantDialog.show(DoctorOrConsultantType.consultant),
    );
    if (!consultant) return;
    const { employeeId: consultantId, employeeName: consultantName } = consultant;
    Object.assign(this.bill.sheet, { consultantId, consultantName });
    this.bill.changed();
  }

  @actionEvent(events._EventSelectItemSeller)
  async changeSeller(): Promise<void> {
    const { sheet, state } = this.bill;
    const { sellerId: employeeId, sellerDepartmentId: departmentId } = sheet;
    const seller = await pages.employee({ employeeId, departmentId, cancelSelectText: "不指定" });
    // Only a dismissed picker ends here. A choice without an id goes on and clears the former
    // seller, but leaves the hint as it is.
    if (!seller) return;
    Object.assign(sheet, {
      sellerId: seller.id,
      sellerName: seller.name,
      sellerDepartmentId: seller.departmentId,
      sellerDepartmentName: seller.departmentName,
    });
    if (seller.id) state.showSellerRequiredHint = false;
    this.bill.changed();
  }

  @actionEvent(events._EventUpdateDoctor)
  async changeRegistrationDoctor(): Promise<void> {
    const { sheet, state, told } = this.bill;
    const { doctorId: employeeId, departmentId: before } = state.registrationItem ?? {};
    const doctor = await pages.employee({ searchHint: "输入医生姓名或姓名字母搜索", employeeId, departmentId: before });
    // The same doctor in another department is a real change, because the fee is asked for doctor
    // and department together.
    if (!doctor || (doctor.id === employeeId && doctor.departmentId === before)) return;
    const { id: doctorId, name: doctorName, departmentId, departmentName } = doctor;
    const ask = () => visitPrice(sheet, { doctorId, departmentId });
    // Nothing has been written yet, so a failed query leaves the former doctor and fee in place.
    const fee = await told.run("正在查询挂号费", ask, "查询失败");
    // Read again after the waiting, as the bill may have another registration line by now, or
    // none.
    const item = state.registrationItem;
    // A fee of 0 is valid, hence the comparison with undefined.
    if (fee === undefined || !item) return;
    const who = { doctorId, doctorName, departmentId, departmentName };
    // Product details and line both get the new doctor and the fee, so that they agree. Without
    // `productInfo` the first copy goes into an object that is dropped.
    Object.assign(item.productInfo ?? {}, who, { fee });
    Object.assign(item, who, { sourceUnitPrice: fee, registrationLocalModified: true });
    this.bill.linesChanged();
  }

  @actionEvent(events._EventModifyProductEmployee)
  async changeExecutors(): Promise<void> {
    if (await askLineExecutors(this.bill.state.treatmentChargeForm)) this.bill.changed();
  }
}
