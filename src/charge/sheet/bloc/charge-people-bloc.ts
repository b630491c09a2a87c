/*
 * Lets the cashier choose the people on a sheet: patient, doctor, consultant, seller, and those
 * who carry out treatments. Each handler opens a picker or takes the chosen patient, writes the
 * result onto the sheet and reports the change; a closed picker changes nothing. A different
 * patient, or a new registration fee, is reported with _medicineChanged because it bears on the
 * price. Requests for changes use the inherited edit, except the one for patient details, whose
 * handler checks canEdit itself.
 */
import { actionEvent } from "@/bloc/bloc";
import { Patient } from "@/data/patient/patient";
import { DoctorOrConsultantType } from "@/outpatient/data/outpatient-codes";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import { SelectMemberInfo } from "../../data/select-member-info";
import { askLineExecutors } from "../../utils/line-questions";
import { ChargeLinesBloc } from "./charge-lines-bloc";
import * as events from "./sheet-events";
import { sheetPages as pages } from "./sheet-pages";

/** The part of the sheet for its people: the patient, and who has ordered, sold or carries out something. */
export abstract class ChargePeopleBloc extends ChargeLinesBloc {
  requestEditPatientInfo(patient: Patient): void {
    // Not sent through edit, because details of the same patient may be corrected even on a sheet
    // that can't be edited any more.
    void this.dispatch(new events._EventEditPatientInfo(patient));
  }
  /** Asks for the doctor and the diagnosis, on sheets without a consultation. */
  requestChangeChargeDoctor(): void {
    this.edit(new events._EventChangeChargeDoctor());
  }
  requestModifyConsultant(): void {
    this.edit(new events._EventModifyConsultant());
  }
  /** Asks who has sold the goods. */
  requestSelectItemSeller(): void {
    this.edit(new events._EventSelectItemSeller());
  }
  requestClearPatient(): void {
    this.edit(new events._EventClearPatient());
  }
  /** Shows the patient's earlier visits. */
  requestShowHistory(): void {
    // Without the permission the tap has no effect and no message.
    if (this.innerState.canSeePatientHistory) void this.dispatch(new events._EventShowHistory());
  }
  /** Changes the doctor of the registration fee. */
  requestUpdateDoctor(): void {
    this.edit(new events._EventUpdateDoctor());
  }
  /** Asks for the doctors and nurses who carry out the treatments. */
  requestModifyProductEmployee(): void {
    this.edit(new events._EventModifyProductEmployee());
  }

  @actionEvent(events._EventEditPatientInfo)
  protected async _mapEventEditPatientInfo({ patient }: events._EventEditPatientInfo): Promise<void> {
    const { sheet } = this;
    const isSame = sheet.patient?.id === patient.id;
    // Only exchanging the patient needs an editable sheet.
    if (!isSame && !this.innerState.canEdit) return;
    // Replaces the record for the same patient too, so that a corrected name or phone number shows
    // up.
    sheet.patient = patient;
    if (isSame) return this.update();
    // another patient has other cards and points
    sheet.patientId = patient.id;
    // An empty member takes the place of the former patient's, so their card isn't used for
    // someone else.
    SelectMemberInfo.updateChargeDetail(sheet, {});
    this._medicineChanged();
  }

  @actionEvent(events._EventClearPatient)
  protected _mapEventClearPatient(): void {
    // An empty record is put in, not undefined, so code that reads fields of the patient still
    // finds an object.
    Object.assign(this.sheet, { patient: new Patient(), patientId: undefined });
    SelectMemberInfo.updateChargeDetail(this.sheet, {});
    this._medicineChanged();
  }

  @actionEvent(events._EventShowHistory)
  protected async _mapEventShowHistory(): Promise<void> {
    // The sheet must have a patient record by now; the history opens for viewing only.
    await pages.history({ patient: this.sheet.patient!, viewOnly: true });
  }

  @actionEvent(events._EventChangeChargeDoctor)
  protected async _mapEventChangeChargeDoctor(): Promise<void> {
    const chosen = await pages.doctorAndDiagnosis({ chargeData: this.sheet });
    if (!chosen) return;
    const { diagnosis, doctorInfo, departmentInfo } = chosen;
    const { doctorId, doctorName } = doctorInfo;
    const { departmentId, departmentName } = departmentInfo;
    // Doctor and department are written together, so the sheet doesn't keep the department of an
    // earlier doctor.
    Object.assign(this.sheet, { diagnosis, doctorId, doctorName, departmentId, departmentName });
    this.changed();
  }

  @actionEvent(events._EventModifyConsultant)
  protected async _mapEventModifyConsultant(): Promise<void> {
    const { SelectDoctorConsultantDialog } = await import("@/outpatient/doctor-picker/select-doctor-consultant-dialog");
    const consultant = await SelectDoctorConsultantDialog.show(DoctorOrConsultantType.consultant);
    if (!consultant) return;
    // The dialog answers with general employee fields, which are renamed to those of the sheet.
    const { employeeId: consultantId, employeeName: consultantName } = consultant;
    Object.assign(this.sheet, { consultantId, consultantName });
    this.changed();
  }

  @actionEvent(events._EventSelectItemSeller)
  protected async _mapEventSelectItemSeller(): Promise<void> {
    const { sheet } = this;
    // The present seller and department are passed on so that the page can start from them.
    const { sellerId: employeeId, sellerDepartmentId: departmentId } = sheet;
    const seller = await pages.employee({ employeeId, departmentId, cancelSelectText: "不指定" });
    // A closed page differs from the choice of no seller: the first gives nothing and ends here,
    // the second can give a seller without an id, which clears the fields below.
    if (!seller) return;
    Object.assign(sheet, {
      sellerId: seller.id,
      sellerName: seller.name,
      sellerDepartmentId: seller.departmentId,
      sellerDepartmentName: seller.departmentName,
    });
    // Only a real seller satisfies the hint; choosing none leaves it as it is.
    if (seller.id) this.innerState.showSellerRequiredHint = false;
    this.changed();
  }

  @actionEvent(events._EventUpdateDoctor)
  protected async _mapEventUpdateDoctor(): Promise<void> {
    const { doctorId: employeeId, departmentId: before } = this.innerState.registrationItem ?? {};
    const doctor = await pages.employee({ searchHint: "输入医生姓名或姓名字母搜索", employeeId, departmentId: before });
    // The same doctor in another department is a change, since the fee is asked for by doctor and
    // department.
    if (!doctor || (doctor.id === employeeId && doctor.departmentId === before)) return;
    const { id: doctorId, name: doctorName, departmentId, departmentName } = doctor;
    const ask = () => RegistrationAgent.getRegistrationReturnVisitFee({ doctorId, departmentId });
    const fees = await this.step("正在查询挂号费", ask, "查询失败");
    // Read again after the picker and the query, because the line may have been replaced or
    // removed while they ran. The fee is then written to the current line or not at all.
    const item = this.innerState.registrationItem;
    if (!fees || !item) return;
    // An answer without a price makes the registration free of charge: the fee becomes 0.
    const { regUnitPrice: fee = 0 } = fees;
    const who = { doctorId, doctorName, departmentId, departmentName };
    // Doctor and fee are kept both in the product details and on the line itself, and the two must
    // agree. If there are no details, the values go into a throwaway object.
    Object.assign(item.productInfo ?? {}, who, { fee });
    // The mark records that the registration was changed here.
    Object.assign(item, who, { sourceUnitPrice: fee, registrationLocalModified: true });
    this._medicineChanged();
  }

  @actionEvent(events._EventModifyProductEmployee)
  protected async _mapEventModifyProductEmployee(): Promise<void> {
    // Only the treatment form is asked about, and a change of executors is reported without
    // touching amounts.
    if (await askLineExecutors(this.innerState.treatmentChargeForm)) this.changed();
  }
}
