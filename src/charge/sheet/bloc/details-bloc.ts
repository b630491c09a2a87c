/*
 * Lets the cashier change what surrounds the charged lines, and looks up parcels. The request
 * methods only send events, and the handlers bound by `actionEvent` do the work on the shared
 * `sheet`, in place. Where a handler opens a picker first, no answer ends it before anything is
 * written. A handler that has written ends with `changed()` if prices stay as they are, and with
 * `_setHasChanged()` or `_medicineChanged()` if they must be calculated again.
 */
import { errorSummary } from "@/base-business/error-text";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import type { Patient } from "@/data/patient/patient";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { DoctorOrConsultantType } from "@/outpatient/data/outpatient-codes";
import { showParcel } from "@/views/patient/show-parcel";
import { ChargeAgent } from "../../data/charge-agent";
import { type ChargeForm, ChargeFormMedicalRecord } from "../../data/charge-records";
import { chooseDelivery, setDecoctionSwitch, setDeliverySwitch } from "../../utils/charge-ui-utils";
import { setDeliveryInfo, setDeliveryInfoWithChargeForm } from "../../utils/delivery";
import { refreshUsageDays } from "../../utils/herbal-forms";
import { LinesBloc } from "./lines-bloc";
import * as events from "./sheet-events";
import { sheetPages as pages } from "./sheet-pages";

/** What stands around the lines: people, processing, delivery, and what outside pharmacies are told. */
export abstract class DetailsBloc extends LinesBloc {
  requestEditPatientInfo(patient: Patient): void {
    // Dispatched without `edit`, because the handler itself decides by patient and payment state
    // what it accepts.
    void this.dispatch(new events._EventEditPatientInfo(patient));
  }
  /** With the diagnosis: for sheets that no consultation has them from. */
  requestChangeChargeDoctor(): void {
    this.edit(new events._EventChangeChargeDoctor());
  }
  requestModifyConsultant(): void {
    this.edit(new events._EventModifyConsultant());
  }
  /** Who has sold what is charged. */
  requestSelectItemSeller(): void {
    this.edit(new events._EventSelectItemSeller());
  }
  /** Each is set up when it is switched on. */
  requestToggleDecoctionDelivery(change: events._EventToggleDecoctionDelivery["change"]): void {
    this.edit(new events._EventToggleDecoctionDelivery(change));
  }
  /**
   * Without `chargeForm`, the delivery of the whole sheet is meant.
   */
  requestUpdateDeliveryInfo(chargeForm?: ChargeForm): void {
    this.edit(new events._EventUpdateDeliveryInfo(chargeForm));
  }

  requestChangeMedicineState(chargeForm: ChargeForm, medicineStateId: string): void {
    this.edit(new events._EventChangeMedicineState(chargeForm, medicineStateId));
  }
  requestUpdateMedicalRecord(chargeForm: ChargeForm, change: Partial<ChargeFormMedicalRecord>): void {
    this.edit(new events._EventUpdateMedicalRecord(chargeForm, change));
  }
  requestCheckExpressInfo(chargeForm: ChargeForm): void {
    // The lookup changes nothing on the sheet, so it doesn't go through `edit`.
    void this.dispatch(new events._EventCheckExpressInfo(chargeForm));
  }

  // ------------------------------------------------------------ people

  @actionEvent(events._EventEditPatientInfo)
  protected async _mapEventEditPatientInfo({ patient }: events._EventEditPatientInfo): Promise<void> {
    const { sheet } = this;
    const isSame = sheet.patient?.id === patient.id;
    // Another patient is accepted only while the sheet is unpaid, and otherwise dropped without a
    // message. With patient "7" on a paid sheet, new data for "7" are taken, but "8" is ignored.
    if (!isSame && !this.innerState.isUnpaid) return;
    sheet.patient = patient;
    // New data of the same patient neither mark the sheet as changed nor start a calculation.
    if (isSame) return this.update();
    // another patient has other cards and points
    Object.assign(sheet, { patientId: patient.id, memberId: undefined });
    this._setHasChanged();
  }

  @actionEvent(events._EventChangeChargeDoctor)
  protected async _mapEventChangeChargeDoctor(): Promise<void> {
    const chosen = await pages.doctorAndDiagnosis({ chargeData: this.sheet });
    if (!chosen) return;
    const { diagnosis, doctorInfo, departmentInfo } = chosen;
    const { doctorId, doctorName } = doctorInfo;
    const { departmentId, departmentName } = departmentInfo;
    // All five members are overwritten together, even by undefined, so no department of the former
    // doctor stays behind.
    Object.assign(this.sheet, { diagnosis, doctorId, doctorName, departmentId, departmentName });
    this.changed();
  }

  @actionEvent(events._EventModifyConsultant)
  protected async _mapEventModifyConsultant(): Promise<void> {
    const { SelectDoctorConsultantDialog } = await import("@/outpatient/doctor-picker/select-doctor-consultant-dialog");
    const consultant = await SelectDoctorConsultantDialog.show(DoctorOrConsultantType.consultant);
    if (!consultant) return;
    const { employeeId: consultantId, employeeName: consultantName } = consultant;
    Object.assign(this.sheet, { consultantId, consultantName });
    this.changed();
  }

  @actionEvent(events._EventSelectItemSeller)
  protected async _mapEventSelectItemSeller(): Promise<void> {
    const { sheet } = this;
    const { EmployeeSearchPage } = await import("../../employee-search/employee-search-page");
    const { sellerId: employeeId, sellerDepartmentId: departmentId } = sheet;
    const seller = await EmployeeSearchPage.show({ employeeId, departmentId, cancelSelectText: "不指定" });
    // No answer keeps the former seller. An answer without an id is still written and so clears
    // `sellerId`.
    if (!seller) return;
    Object.assign(sheet, {
      ...{ sellerId: seller.id, sellerName: seller.name },
      ...{ sellerDepartmentId: seller.departmentId, sellerDepartmentName: seller.departmentName },
    });
    // Clearing the seller leaves the hint as it was.
    if (seller.id) this.innerState.showSellerRequiredHint = false;
    this.changed();
  }

  // ------------------------------------------------------------ processing and delivery

  @actionEvent(events._EventToggleDecoctionDelivery)
  protected async _mapEventToggleDecoctionDelivery(event: events._EventToggleDecoctionDelivery): Promise<void> {
    const { decoction, delivery } = event.change;
    // Undefined means that this switch wasn't touched, while false turns it off. `{ delivery:
    // false }` calls only `setDeliverySwitch`, then goes on to the prices. A refused switch ends
    // the handler at once.
    if (delivery !== undefined && !(await setDeliverySwitch(this.sheet, delivery))) return;
    if (decoction !== undefined && !(await this.setDecoction(decoction))) return;
    this._medicineChanged();
  }

  private async setDecoction(decoction: boolean): Promise<boolean> {
    // A failed read of the settings doesn't stop the switch: without a `config`, false is passed
    // on.
    const config = await OnlinePropertyConfigProvider.instance.getClinicDispensingConfig().catchIgnore();
    return setDecoctionSwitch(this.sheet, decoction, !!config?.isOpenTakeMedicationTime);
  }

  @actionEvent(events._EventUpdateDeliveryInfo)
  protected async _mapEventUpdateDeliveryInfo({ chargeForm }: events._EventUpdateDeliveryInfo): Promise<void> {
    const info = await chooseDelivery(this.sheet, chargeForm);
    if (!info) return;
    // With a group, the address goes to that group alone, otherwise to the sheet.
    if (chargeForm) setDeliveryInfoWithChargeForm(chargeForm, true, info);
    else setDeliveryInfo(this.sheet, true, info);
    this._setHasChanged();
  }

  // ------------------------------------------------------------ orders from outside pharmacies

  @actionEvent(events._EventChangeMedicineState)
  protected async _mapEventChangeMedicineState(event: events._EventChangeMedicineState): Promise<void> {
    const { chargeForm, medicineStateId } = event;
    chargeForm.medicineStateScopeId = medicineStateId;
    // Comes after the new state is on the group and before the calculation, which takes the sheet
    // as it then stands.
    refreshUsageDays(chargeForm);
    this._setHasChanged();
  }

  @actionEvent(events._EventUpdateMedicalRecord)
  protected async _mapEventUpdateMedicalRecord(event: events._EventUpdateMedicalRecord): Promise<void> {
    const { chargeForm, change } = event;
    // Later arguments win: `{ a: 1, b: 2 }` changed by `{ b: 3 }` gives `{ a: 1, b: 3 }`. A group
    // without a record yet starts from an empty one, and the former record object isn't modified.
    chargeForm.medicalRecord = Object.assign(new ChargeFormMedicalRecord(), chargeForm.medicalRecord, change);
    this.changed();
  }

  @actionEvent(events._EventCheckExpressInfo)
  protected async _mapEventCheckExpressInfo({ chargeForm }: events._EventCheckExpressInfo): Promise<void> {
    const { id, vendorId } = chargeForm;
    // `slowStep` is shared with the other requests of this BLoC, so a tap during any of them is
    // ignored.
    if (this.slowStep.isRunning) return;
    try {
      const parcel = await this.slowStep.run("正在查询", () => ChargeAgent.getAirPharmacyLogisticsTrace(id, vendorId));
      await showParcel(parcel, chargeForm.getDeliveryInfo()?.deliveryCompany?.name);
    } catch (error) {
      // Also reached if `showParcel` fails. The sheet is untouched, so a toast is enough and
      // nothing is rolled back.
      void Toast.show(`查询失败：${errorSummary(error)}`, { warning: true });
    }
  }
}
