/*
 * Handles the events that change the patient, the doctor, the kind of visit and the registration
 * fee. The handlers write to the sheet or state of the shared `OpenVisit` and then report the
 * change to it. What depends on the new values is left to the two helpers: `VisitPeople` is told
 * the former patient or doctor, and `RegularFee` takes the fee again once the kind of visit is
 * set.
 */
import { errorSummary } from "@/base-business/error-text";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { Toast } from "@/base-ui/toast/toast";
import { DoctorDepartmentSelectDialog } from "@/base-ui/widgets/selection/doctor-department-select-dialog";
import { actionEvent } from "@/bloc/bloc";
import { RegistrationRevisitStatus, registrationCategoryName } from "@/registration/data/registration-codes";
import { OutpatientPreference } from "../../doctor-picker/outpatient-preference";
import { clearSheetExpected } from "../../utils/expected-prices";
import * as events from "./invoice-events";
import type { OpenVisit } from "./open-visit";
import { loadDoctors } from "./page-config";
import type { RegularFee } from "./regular-fee";
import { sheetPages as pages } from "./sheet-pages";
import type { VisitPeople } from "./visit-people";

/** Who is treated by whom, what kind of visit it is, and the fee that follows from it. */
export class PatientAndDoctor {
  constructor(
    private readonly visit: OpenVisit,
    private readonly people: VisitPeople,
    private readonly fee: RegularFee,
  ) {}

  @actionEvent(events._EventEditPatientInfo)
  async editPatient({ patient, oldPatient }: events._EventEditPatientInfo): Promise<void> {
    const { sheet } = this.visit;
    sheet.patient = patient;
    this.visit.changed();
    // The sheet already holds the new patient, so a copy with the old one shows `people` what it
    // was before.
    await this.people.changed({ ...sheet, patient: oldPatient });
  }

  @actionEvent(events._EventClearPatient)
  async clearPatient(): Promise<void> {
    this.people.clear();
  }

  @actionEvent(events._EventModifyPatientGuardianDetail)
  async changeGuardian({ value }: events._EventModifyPatientGuardianDetail): Promise<void> {
    this.visit.sheet.patientGuardian = value;
    this.visit.changed();
  }

  @actionEvent(events._EventSelectDoctor)
  async chooseDoctor(): Promise<void> {
    const { visit } = this;
    // Without doctors there is nothing to choose from, and the dialog isn't opened.
    if (!(await this.hasDoctors())) return;
    const chosen = await DoctorDepartmentSelectDialog.show({
      allDoctorsInfo: visit.state.canUseDoctorList,
      selectDoctorInfo: visit.sheet,
    });
    if (!chosen) return;
    const { doctorId, departmentId } = chosen;
    // Copied before the assignment below; a mere reference would show the new doctor as the former
    // one.
    const former = { ...visit.sheet };
    Object.assign(visit.sheet, { doctorId, departmentId });
    visit.changed();
    // Remembering the choice is a convenience: if that fails, the change of doctor still stands.
    await Promise.all([this.people.changed(former), OutpatientPreference.saveRecentSelectDoctor(chosen).catchIgnore()]);
  }

  /** Loads the doctors again if that has failed when the sheet was opened. */
  private async hasDoctors(): Promise<boolean> {
    const { state, slowStep } = this.visit;
    if (state.canUseDoctorList.length > 0) return true;
    try {
      // The list stays empty if loading gives nothing or fails, and the method then answers false.
      // Only a failure shows a message.
      state.canUseDoctorList = (await slowStep.load("正在加载", loadDoctors)) ?? [];
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
    return state.canUseDoctorList.length > 0;
  }

  @actionEvent(events._EventModifyRevisitStatus)
  async changeRevisitStatus(): Promise<void> {
    const { visit } = this;
    const { first, again } = RegistrationRevisitStatus;
    const statuses = [first, again];
    const chosen = await showOptionsBottomSheet({
      title: "初复诊",
      options: ["初诊", "复诊"],
      initialSelectIndexes: [statuses.indexOf(visit.sheet.revisitStatus ?? first)],
    });
    // The sheet answers with chosen positions: `[1]` gives `again`. Leaving it gives undefined and
    // changes nothing.
    const status = chosen && statuses[chosen[0]!];
    // Compared with the stored status, not the displayed one. If none is stored, `first` is
    // preselected, and confirming it still writes it and takes the fee.
    if (!status || status === visit.sheet.revisitStatus) return;
    visit.setRevisitStatus(status);
    visit.changed();
    // Comes after the status is set, because the fee follows from it.
    await this.fee.take();
  }

  @actionEvent(events._EventModifyRevisitStatusAndCategories)
  async changeRevisitStatusAndCategory(): Promise<void> {
    const { visit } = this;
    const { state } = visit;
    const { first, again } = RegistrationRevisitStatus;
    const { offeredCategories, registrationCategory } = state;
    // Each category is paired with both kinds of visit in a flat list. For categories A and B the
    // order is A first, A again, B first, B again, so position 2 means B with a first visit. The
    // options are made from the same list, which keeps positions and choices in step.
    const choices = offeredCategories.flatMap((category) => [first, again].map((status) => ({ category, status })));
    const chosen = await showOptionsBottomSheet({
      title: "初复诊",
      options: choices.map(
        ({ category, status }) => `${registrationCategoryName(category)}，${status === first ? "初诊" : "复诊"}`,
      ),
      initialSelectIndexes: [
        choices.findIndex(
          ({ category, status }) =>
            category === registrationCategory && status === (visit.sheet.revisitStatus ?? first),
        ),
      ],
    });
    const choice = chosen && choices[chosen[0]!];
    if (!choice) return;
    // Category and status are both set before the fee is taken, so that it never sees half of the
    // choice.
    state.registrationCategory = choice.category;
    visit.setRevisitStatus(choice.status);
    visit.changed();
    await this.fee.take();
  }

  /**
   * Sets a fee given by the event instead of taking the regular one. A missing amount counts as 0.
   * Expected prices are cleared because they belong to the former fee, and the change is reported
   * as one of the orders, not just of the sheet.
   */
  @actionEvent(events._EventUpdateRegistrationFee)
  async changeFee({ fee }: events._EventUpdateRegistrationFee): Promise<void> {
    const { visit } = this;
    this.fee.settled();
    visit.sheet.registrationFee = fee ?? 0;
    clearSheetExpected(visit.sheet);
    visit.lockBill();
    visit.ordersChanged();
  }

  @actionEvent(events._EventUpdateClinicType)
  async changeCare({ info }: events._EventUpdateClinicType): Promise<void> {
    // Kept in the state, not on the sheet, so the view is updated without reporting a changed
    // sheet.
    this.visit.state.hospitalDetail = info;
    this.visit.update();
  }

  @actionEvent(events._EventRepeatAppointment)
  async repeatAppointment({ patient, doctorId, departmentId }: events._EventRepeatAppointment): Promise<void> {
    // A doctor without an id becomes an empty text, since the page takes a list of texts. Doctors
    // that failed to load aren't loaded again here.
    const assistantList = this.visit.state.canUseDoctorList.map((doctor) => doctor.doctorId ?? "");
    await pages.repeatAppointment({ patient, doctorId, departmentId, assistantList });
  }
}
