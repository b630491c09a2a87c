/*
 * Handles what the doctor does around the record and the prescriptions, from naming the patient to
 * opening the bill. The `request…` methods turn taps into events, some only while the sheet may be
 * edited, and the handlers change `this.sheet` and then report it through `changed`,
 * `recordChanged` or `ordersChanged`. A new patient, doctor or kind of visit leads on to
 * `takeRegularFee`, which sends its result back as a fee event. `clearedPatient`, `feeTurn` and
 * `isFeeOpen` carry state between these handlers. Much can change during a wait, so several
 * handlers check the sheet or the right to edit again afterwards.
 */
import { errorSummary } from "@/base-business/error-text";
import { OssUpdateModules } from "@/base-business/oss-folders";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { Toast } from "@/base-ui/toast/toast";
import { DoctorDepartmentSelectDialog } from "@/base-ui/widgets/selection/doctor-department-select-dialog";
import { actionEvent } from "@/bloc/bloc";
import { AttachmentItem } from "@/data/attachment-item";
import type { HospitalRegisterDetail } from "@/data/hospital/hospital-records";
import type { MedicalRecord } from "@/data/medical-record/medical-record";
import { Patient, type PatientGuardianDetail } from "@/data/patient/patient";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import {
  RegistrationCategory,
  RegistrationRevisitStatus,
  registrationCategoryName,
} from "@/registration/data/registration-codes";
import { ImagePicker } from "@/shared/image-picking/image-picker";
import { userCenter } from "@/user-center/user-center";
import { showParcel } from "@/views/patient/show-parcel";
import { pushToPatient } from "@/views/push-to-pay/push-to-patient";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientHistoryDialogAction } from "../../data/history-choice";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { OutpatientContentRefKey } from "../../data/outpatient-constants";
import { untouchedVisits } from "../../data/untouched-visits";
import { OutpatientPreference } from "../../doctor-picker/outpatient-preference";
import { visitFee } from "../../doctor-picker/visit-fee";
import { clearSheetExpected } from "../../utils/expected-prices";
import { OutpatientHistoryPagType } from "../../visit-history/history-kind";
import { forgetPatient } from "./copied-forms";
import { InfectiousDiseasesDetailDialog } from "./infectious-diseases-detail-dialog";
import * as events from "./invoice-events";
import { OutpatientPrescriptionBloc } from "./outpatient-prescription-bloc";
import { loadDoctors } from "./page-config";
import { writeDiagnosis } from "./record-sections";
import { takeBargained } from "./sheet-orders";
import { sheetPages as pages } from "./sheet-pages";
import { contentsOf, replacesContents } from "./written-record";

/** What stands beside the record and the prescriptions: the patient, the doctor, the fee, pictures, reports. */
export abstract class OutpatientActionsBloc extends OutpatientPrescriptionBloc {
  /** the former patient, whose past history may still be in the record */
  private clearedPatient: Patient | undefined;
  /** counts the questions for the regular fee: only the last answer holds */
  private feeTurn = 0;
  /** Whether the regular fee hasn't come, or couldn't be asked for. */
  private isFeeOpen = false;

  requestEditPatientInfo(patient: Patient, oldPatient?: Patient): void {
    this.editSheet(new events._EventEditPatientInfo(patient, oldPatient));
  }
  requestClearPatient(): void {
    this.editSheet(new events._EventClearPatient());
  }
  requestModifyPatientGuardianDetail(value: PatientGuardianDetail): void {
    this.editSheet(new events._EventModifyPatientGuardianDetail(value));
  }
  requestSelectDoctor(): void {
    this.editSheet(new events._EventSelectDoctor());
  }
  requestModifyRevisitStatus(): void {
    this.editSheet(new events._EventModifyRevisitStatus());
  }
  requestModifyRevisitStatusAndCategories(): void {
    this.editSheet(new events._EventModifyRevisitStatusAndCategories());
  }
  requestUpdateRegistrationFee(fee: number | undefined): void {
    // An unchanged fee must not get through: its handler would clear the expected prices and have
    // the orders processed again for nothing.
    if (this.canEditOrders && fee !== this.sheet.registrationFee)
      void this.dispatch(new events._EventUpdateRegistrationFee(fee));
  }
  requestUpdateClinicType(info: HospitalRegisterDetail | undefined): void {
    void this.dispatch(new events._EventUpdateClinicType(info));
  }
  requestRepeatAppointment(options: Partial<events._EventRepeatAppointment>): void {
    void this.dispatch(new events._EventRepeatAppointment(options));
  }

  /** Shows the patient's earlier visits, to take over what was written or prescribed. */
  requestNavToHistoryDialog(): void {
    void this.dispatch(new events._EventNavToHistoryDialog());
  }
  requestAddImage(): void {
    // Pictures need two permissions: the record must be open to changes, and `editSheet` also
    // demands that the sheet is being edited without a lock.
    if (this.innerState.allowEditMedicalRecord) this.editSheet(new events._EventAddImage());
  }
  requestRemoveImage(index: number): void {
    if (this.innerState.allowEditMedicalRecord) this.editSheet(new events._EventRemoveImage(index));
  }
  /** Asks whether to add a picture or a question sheet. */
  requestAddAttachment(): void {
    if (this.innerState.allowEditMedicalRecord) this.editSheet(new events._EventAddAttachment());
  }
  requestAddQuestionSheet(): void {
    this.editSheet(new events._EventAddQuestionSheet());
  }
  requestModifyQuestionSheet(id: string): void {
    // Goes past `editSheet`, so a question sheet can also be opened while the visit is locked or
    // only read.
    void this.dispatch(new events._EventModifyQuestionSheet(id));
  }
  requestViewReportDetail(examinationSheetId: string | undefined, type?: number): void {
    void this.dispatch(new events._EventViewReportDetail(examinationSheetId, type));
  }
  requestShowInfectiousDiseasesDetail(): void {
    void this.dispatch(new events._EventShowInfectiousDiseasesDetail());
  }

  requestChargePreview(): void {
    void this.dispatch(new events._EventChargePreview());
  }
  requestPushOrderToPatient(chargeSheetId: string | undefined): void {
    void this.dispatch(new events._EventPushOrderToPatient(chargeSheetId));
  }
  requestCheckExpressInfo(formId: string | undefined, companyInfo?: { name?: string }): void {
    void this.dispatch(new events._EventCheckExpressInfo(formId, companyInfo));
  }

  /**
   * Drops the event silently if the sheet isn't being edited or somebody else has it locked. The
   * check is made at the tap, so a handler that waits for a dialog may still finish after a lock
   * has come.
   */
  private editSheet(event: events._Event): void {
    if (this.innerState.notLockingIsEditing) void this.dispatch(event);
  }

  // ------------------------------------------------------------ patient, doctor and registration

  @actionEvent(events._EventEditPatientInfo)
  protected async _mapEventEditPatientInfo({ patient, oldPatient }: events._EventEditPatientInfo): Promise<void> {
    // The new patient must be in the sheet before `patientChanged` runs, because that method reads
    // him from there and gets only the former one as an argument.
    this.sheet.patient = patient;
    this.changed();
    await this.patientChanged(oldPatient);
  }

  /**
   * Brings the rest of the sheet in line with its new patient. Corrections to the same person stop
   * early; another person costs the sheet what belonged to the former one, and then history and
   * fee are loaded.
   */
  protected override async patientChanged(former: Patient | undefined): Promise<void> {
    const { patient = new Patient() } = this.sheet;
    // An obstetrical history can't belong to a male patient, so it is emptied even if only the sex
    // was corrected.
    if (patient.sex === "男" && this.sheet.medicalRecord?.obstetricalHistory)
      this.medicalRecord.obstetricalHistory = [];
    // True for another file, or if nobody was named before. Correcting the name of a patient
    // without a file isn't a change of person: both ids are undefined and the former name is
    // there.
    if (patient.id !== former?.id || !former?.name) {
      // After clearing, the former patient is blank, and the one remembered in `clearedPatient`
      // takes his place. If p1 is cleared and p2 chosen, `last` is p1 and his details go; if p1 is
      // chosen again, they stay.
      const last = former?.id || former?.name ? former : this.clearedPatient;
      this.clearedPatient = undefined;
      // a patient who only now got a file is still the same person
      const isSame = !last || (last.id ? last.id === patient.id : last.name === patient.name);
      // If nobody was named before, `isSame` is true as well, so a guardian entered ahead of the
      // patient survives.
      if (!isSame) this.forgetFormer(patient);
      // Must finish before the fee is asked for: it may set the revisit status, which
      // `takeRegularFee` reads at its start.
      await this.takeHistoryOf(patient.id, last?.id);
      await this.takeRegularFee();
    }
    // what a patient may have depends on age and sex
    this._getAIDiagnosisTrigger.next();
    this.recheck();
  }

  /** Removes the former patient's guardian and addresses, and the person who fetches the medicines. */
  private forgetFormer(patient: Patient): void {
    const { sheet } = this;
    sheet.patientGuardian = undefined;
    // Compared by reference: the entry stays if it holds this very patient object, as when the
    // patient fetches the medicines himself.
    if (sheet.psychotropicNarcoticEmployee?.patient !== patient) delete sheet.psychotropicNarcoticEmployee;
    sheet.prescriptionChineseForms?.forEach(forgetPatient);
  }

  /** Loads the number of visits and the past history of a newly named patient, who may have no file. */
  private async takeHistoryOf(patientId: string | undefined, formerId: string | undefined): Promise<void> {
    // Gives undefined without an id and also after a failed request, so a missing history never
    // stops the change of patient.
    const pastHistoryOf = (id?: string) => (id ? OutpatientAgent.getPastHistory(id).catchIgnore() : undefined);
    // A patient without a file counts as having 0 visits. A failed request gives undefined
    // instead, and then the count and the revisit status stay as they were.
    const [visits, pastHistory, formerHistory] = await Promise.all([
      patientId ? OutpatientAgent.getOutpatientHistoryList(patientId, 0, 1).catchIgnore() : { totalCount: 0 },
      pastHistoryOf(patientId),
      pastHistoryOf(formerId),
    ]);
    // The patient may have been replaced during the wait; these answers would then describe the
    // wrong person.
    if (this.sheet.patient?.id !== patientId) return;
    if (visits) {
      const { first, again } = RegistrationRevisitStatus;
      this.sheet.diagnoseCount = visits.totalCount ?? 0;
      // A count of 3 makes it a return visit, 0 a first one.
      this.setRevisitStatus(this.sheet.diagnoseCount > 0 ? again : first);
    }
    // A text already in the record is replaced only if it equals what the former patient's file
    // says, so the doctor's own words stay. If that file couldn't be read, the text stays too. An
    // empty field is filled only if the new patient has a history.
    const written = this.sheet.medicalRecord?.pastHistory;
    // replaces a past history that came from the former patient's file
    if (written ? written === formerHistory : pastHistory) this.medicalRecord.pastHistory = pastHistory ?? "";
    this.update();
  }

  @actionEvent(events._EventClearPatient)
  protected async _mapEventClearPatient(): Promise<void> {
    // Guardian, addresses and past history stay for now. `patientChanged` decides about them once
    // the next patient is known, so choosing the same person again loses nothing.
    this.clearedPatient = this.sheet.patient;
    this.sheet.patient = new Patient();
    this.sheet.diagnoseCount = 0;
    this.changed();
  }

  @actionEvent(events._EventModifyPatientGuardianDetail)
  protected async _mapEventModifyPatientGuardianDetail(event: events._EventModifyPatientGuardianDetail): Promise<void> {
    this.sheet.patientGuardian = event.value;
    this.changed();
  }

  @actionEvent(events._EventSelectDoctor)
  protected async _mapEventSelectDoctor(): Promise<void> {
    if (!(await this.hasDoctors())) return;
    const chosen = await DoctorDepartmentSelectDialog.show({
      allDoctorsInfo: this.innerState.canUseDoctorList,
      selectDoctorInfo: this.sheet,
    });
    if (!chosen) return;
    const { doctorId, doctorName, departmentId, departmentName } = chosen;
    // Only these four members are taken from the choice. A department missing from it overwrites
    // the old one with undefined, so the former doctor's department can't remain.
    Object.assign(this.sheet, { doctorId, doctorName, departmentId, departmentName });
    this.changed();
    // The fee doesn't depend on the remembered choice, so both run at once. If the choice can't be
    // saved, this one still holds.
    await Promise.all([this.takeRegularFee(), OutpatientPreference.saveRecentSelectDoctor(chosen).catchIgnore()]);
  }

  /** Loads the doctors again if that has failed when the sheet was opened. */
  private async hasDoctors(): Promise<boolean> {
    // An empty list counts as not loaded, so each attempt to choose a doctor tries again. After a
    // failure the toast tells why, and the false answer keeps the picker closed.
    const { innerState } = this;
    if (innerState.canUseDoctorList.length > 0) return true;
    try {
      innerState.canUseDoctorList = (await this.slowStep.run("正在加载", loadDoctors)) ?? [];
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
    return innerState.canUseDoctorList.length > 0;
  }

  @actionEvent(events._EventModifyRevisitStatus)
  protected async _mapEventModifyRevisitStatus(): Promise<void> {
    const { first, again } = RegistrationRevisitStatus;
    const statuses = [first, again];
    const chosen = await showOptionsBottomSheet({
      title: "初复诊",
      options: ["初诊", "复诊"],
      initialSelectIndexes: [statuses.indexOf(this.sheet.revisitStatus ?? first)],
    });
    // The options stand in the same order as `statuses`, so the index of the tapped option finds
    // its status: index 1 is a return visit. A closed panel gives no status.
    const status = chosen && statuses[chosen[0]!];
    // A sheet without a status shows the first visit as selected, yet confirming that still counts
    // as a change, because undefined differs from it.
    if (!status || status === this.sheet.revisitStatus) return;
    this.setRevisitStatus(status);
    this.changed();
    await this.takeRegularFee();
  }

  @actionEvent(events._EventModifyRevisitStatusAndCategories)
  protected async _mapEventModifyRevisitStatusAndCategories(): Promise<void> {
    const { first, again } = RegistrationRevisitStatus;
    const { offeredCategories, registrationCategory } = this.innerState;
    // Pairs each category with both statuses, in the order of the options shown. With two
    // categories there are four choices, and index 2 is the second category as a first visit.
    const choices = offeredCategories.flatMap((category) => [first, again].map((status) => ({ category, status })));
    const chosen = await showOptionsBottomSheet({
      title: "初复诊",
      options: choices.map(
        ({ category, status }) => `${registrationCategoryName(category)}，${status === first ? "初诊" : "复诊"}`,
      ),
      initialSelectIndexes: [
        choices.findIndex(
          ({ category, status }) => category === registrationCategory && status === (this.sheet.revisitStatus ?? first),
        ),
      ],
    });
    const choice = chosen && choices[chosen[0]!];
    if (!choice) return;
    // Category and status are both set before the fee is asked for, since the fee depends on the
    // two together.
    this.innerState.registrationCategory = choice.category;
    this.setRevisitStatus(choice.status);
    this.changed();
    await this.takeRegularFee();
  }

  /** Loads the registration categories of the sheet's doctor. If that fails, the clinic's are used. */
  protected async loadCategories(): Promise<void> {
    const { doctorId, departmentId } = this.sheet;
    // The categories matter only without a registration, and they can't be asked for without a
    // doctor.
    if (!this.innerState.isWalkIn || !doctorId) return;
    const categories = await RegistrationAgent.getRegistrationDoctorEnableCategories({
      doctorId,
      departmentId,
    }).catchIgnore();
    // Another doctor or department may have been chosen during the wait; his categories must not
    // be overwritten by these.
    if (this.sheet.doctorId !== doctorId || this.sheet.departmentId !== departmentId) return;
    this.innerState.doctorRegistrationCategories = categories;
    const { offeredCategories, registrationCategory } = this.innerState;
    // The category chosen so far may not be offered by this doctor. Then the first offered one is
    // taken, or the ordinary one if the list is empty.
    if (!offeredCategories.includes(registrationCategory))
      this.innerState.registrationCategory = offeredCategories[0] ?? RegistrationCategory.ordinary;
    this.update();
  }

  /** Without a registration the fee follows the doctor, the patient and the kind of visit. */
  private async takeRegularFee(): Promise<void> {
    // These values are fixed at the start. Handlers that change the patient, doctor or status call
    // this method again, and the newer turn makes this answer void.
    const { doctorId, departmentId, revisitStatus, patient, created: day } = this.sheet;
    if (!this.innerState.isWalkIn || !doctorId || !patient?.name) return;
    // If the doctor is changed while question 1 is running, question 2 raises the counter to 2,
    // and the answer to 1 is dropped because 1 is no longer the current turn.
    const turn = ++this.feeTurn;
    this.isFeeOpen = true;
    const [history] = await Promise.all([
      patient.id
        ? RegistrationAgent.getOutpatientRevisitStatus({ patientId: patient.id, doctorId }).catchIgnore()
        : undefined,
      this.loadCategories(),
    ]);
    // Read only after the wait, because `loadCategories` may just have replaced both.
    const { registrationCategory, doctorRegistrationCategories } = this.innerState;
    const visit = { doctorId, departmentId, revisitStatus, registrationCategory, day, history };
    const fee = await visitFee(visit, doctorRegistrationCategories);
    // Without a fee `isFeeOpen` stays true, so that `completeFee` asks once more before the visit
    // ends.
    if (turn !== this.feeTurn || fee === undefined) return;
    this.isFeeOpen = false;
    this.requestUpdateRegistrationFee(fee);
  }

  /** Call it before the visit ends: without the fee, the patient would pay none. An agreed total includes it. */
  protected async completeFee(): Promise<void> {
    // The comparison with null also covers undefined. An agreed total of 0 is still a total, so it
    // keeps the fee from being asked for.
    if (this.isFeeOpen && this.sheet.expectedTotalPrice == null)
      await this.slowStep.run("正在核算费用", () => this.takeRegularFee());
  }

  /** A dentist's record has other fields for a first visit. */
  protected setRevisitStatus(status: RegistrationRevisitStatus): void {
    // The status is kept twice, in the sheet and in the configuration of the record's fields. Set
    // it through this method, or the two drift apart.
    this.sheet.revisitStatus = status;
    if (this.innerState.outpatientConfig) this.innerState.outpatientConfig.revisit = status;
  }

  @actionEvent(events._EventUpdateRegistrationFee)
  protected async _mapEventUpdateRegistrationFee({ fee }: events._EventUpdateRegistrationFee): Promise<void> {
    // A fee entered by hand settles the question as well, so `completeFee` has nothing left to ask
    // for.
    this.isFeeOpen = false;
    // An emptied field arrives as undefined and is stored as a fee of 0.
    this.sheet.registrationFee = fee ?? 0;
    // Prices agreed on with the old fee no longer fit, so they go before the orders are processed
    // again.
    clearSheetExpected(this.sheet);
    this.lockPatientOrder();
    this.ordersChanged();
  }

  @actionEvent(events._EventUpdateClinicType)
  protected async _mapEventUpdateClinicType({ info }: events._EventUpdateClinicType): Promise<void> {
    // Undefined is a valid value: it clears the detail, and the charge preview then gets no
    // hospital sheet id.
    this.innerState.hospitalDetail = info;
    this.update();
  }

  @actionEvent(events._EventRepeatAppointment)
  protected async _mapEventRepeatAppointment(event: events._EventRepeatAppointment): Promise<void> {
    const { patient, doctorId, departmentId } = event;
    const assistantList = this.innerState.canUseDoctorList.map((doctor) => doctor.doctorId ?? "");
    await pages.repeatAppointment({ patient, doctorId, departmentId, assistantList });
  }

  // ------------------------------------------------------------ earlier visits

  @actionEvent(events._EventNavToHistoryDialog)
  protected async _mapEventNavToHistoryDialog(): Promise<void> {
    const { patient, getRevisitStatusName, isOnline } = this.sheet;
    // Earlier visits are looked up by file, so a patient who has only a name has none to show.
    if (!patient?.id) return;
    const { caseHistory, visitHistory } = OutpatientHistoryPagType;
    const chosen = await pages.history({
      type: isOnline === 1 ? caseHistory : visitHistory,
      patient,
      revisitStatusName: getRevisitStatusName,
      disableAddPrescription: !this.canEditOrders || this.innerState.disableAddPrescription,
      disableUpdateMedicalRecord: !this.canEditRecord,
    });
    if (!chosen?.outpatientData) return;
    // Prescriptions go to `takeOver`; any other action with data copies the record.
    if (chosen.action === OutpatientHistoryDialogAction.copyPrescription)
      return this.takeOver(chosen.outpatientData, false);
    await this.copyRecord(chosen.outpatientData.medicalRecord);
  }

  private async copyRecord(past: MedicalRecord | undefined): Promise<void> {
    // The right to edit is asked again, as it may have been lost while the history was open.
    if (!past || !this.canEditRecord) return;
    // A past history written today stays even if the old record has another one, while an empty
    // field takes the old text. The question below then concerns only what is really going to be
    // replaced.
    const contents = contentsOf(past);
    // today more may be known of allergies and lasting illnesses than then
    for (const field of ["pastHistory", "allergicHistory"] as const)
      if (this.medicalRecord[field]) delete contents[field];
    if (replacesContents(this.medicalRecord, contents)) {
      const answer = await showQueryDialog("替换已填写的病历？", "填写的内容将被所选病历替换", "替换");
      // The lock may have changed hands while the question was open, so a yes alone isn't enough.
      if (answer !== DialogIndex.positive || !this.canEditRecord) return;
    }
    // Fields missing from `contents` keep what is written today.
    Object.assign(this.medicalRecord, contents);
    // older records have no list of their diagnoses
    if (contents.diagnosis && !contents.extendDiagnosisInfos) writeDiagnosis(this.medicalRecord, contents.diagnosis);
    this._getAIDiagnosisTrigger.next();
    this.recordChanged();
  }

  // ------------------------------------------------------------ pictures, question sheets and reports

  @actionEvent(events._EventAddImage)
  protected async _mapEventAddImage(): Promise<void> {
    const folder = `${userCenter.clinic?.clinicId}/${OssUpdateModules.MEDICAL_RECORD}`;
    try {
      const picture = await ImagePicker.pickImageAndUpload(undefined, folder);
      if (!picture) return;
      const { url, size } = picture;
      // Read after the upload, so pictures added during it are kept.
      const attachments = this.medicalRecord.attachments ?? [];
      // The number of attachments so far becomes the position: with two in the list, the new one
      // gets 2.
      const members = { url, imageWidth: size.width, imageHeight: size.height, sort: attachments.length };
      this.medicalRecord.attachments = [...attachments, Object.assign(new AttachmentItem(), members)];
      this.recordChanged();
    } catch (error) {
      await showConfirmDialog("图片上传失败", errorSummary(error));
    }
  }

  @actionEvent(events._EventRemoveImage)
  protected async _mapEventRemoveImage({ index }: events._EventRemoveImage): Promise<void> {
    const record = this.sheet.medicalRecord;
    if (!record?.attachments) return;
    // An index beyond the end removes nothing, but the sheet still counts as changed.
    record.attachments = record.attachments.toSpliced(index, 1);
    this.changed();
  }

  @actionEvent(events._EventAddAttachment)
  protected async _mapEventAddAttachment(): Promise<void> {
    const chosen = await showOptionsBottomSheet({ title: "添加附件", options: ["图片", "问诊单"] });
    if (!chosen) return;
    // The handlers are called directly and awaited, so this event ends only when the chosen one
    // has. Index 0 is the picture, 1 the question sheet.
    await (chosen[0] === 0 ? this._mapEventAddImage() : this._mapEventAddQuestionSheet());
  }

  @actionEvent(events._EventAddQuestionSheet)
  protected async _mapEventAddQuestionSheet(): Promise<void> {
    this.takeQuestionSheets(await pages.newQuestionSheet(this.sheet));
  }

  @actionEvent(events._EventModifyQuestionSheet)
  protected async _mapEventModifyQuestionSheet({ id }: events._EventModifyQuestionSheet): Promise<void> {
    this.takeQuestionSheets(await pages.questionSheet({ sheetId: id, outpatientSheetDetail: this.sheet }));
  }

  private takeQuestionSheets(edited: OutpatientInvoiceDetail | undefined): void {
    // The editor was closed without a result, so the list and the scroll position stay.
    if (!edited) return;
    // only the list: the sheet may have been loaded anew meanwhile
    this.sheet.questionSheets = edited.questionSheets;
    // the service has already stored the list if it knows the sheet
    if (edited.id) untouchedVisits.delete(edited.id);
    else this.changed();
    this.scrollTo(OutpatientContentRefKey.attachment);
  }

  @actionEvent(events._EventViewReportDetail)
  protected async _mapEventViewReportDetail(event: events._EventViewReportDetail): Promise<void> {
    const { examinationSheetId, type } = event;
    if (!examinationSheetId) return;
    await pages.report({ examinationSheetId, type });
    this.update();
  }

  @actionEvent(events._EventShowInfectiousDiseasesDetail)
  protected async _mapEventShowInfectiousDiseasesDetail(): Promise<void> {
    const diseases = this.sheet.medicalRecord?.includeInfectiousDiseasesList;
    if (diseases?.hasInfectiousDiseases) await InfectiousDiseasesDetailDialog.show(diseases);
  }

  // ------------------------------------------------------------ the bill

  @actionEvent(events._EventChargePreview)
  protected async _mapEventChargePreview(): Promise<void> {
    const { isEditing, outpatientLocking, orderIsLocking, disableAddPrescription, hospitalDetail } = this.innerState;
    const { sheet } = this;
    // Kept to tell whether the fee was changed in the preview. If it opens with 10 and a regular
    // fee of 20 arrives meanwhile, a returned 10 means unchanged and 20 stays; a returned 15
    // replaces it.
    const { registrationFee } = sheet;
    // the total that was tapped may be marked as out of date
    if (this.innerState.calculateFailed) this.requestPrices();
    // Neither the sheet nor the bill may be locked by somebody else while prices are bargained
    // over.
    const isFree = !outpatientLocking && !orderIsLocking;
    const priced = await pages.chargePreview({
      detailData: sheet,
      // empty for an ordinary visit of a patient in care
      hospitalSheetId: hospitalDetail?.id,
      registrationFeeName: this.innerState.registrationFeeName,
      canBargain: isFree && (isEditing || sheet.isVisited) && !disableAddPrescription,
    });
    if (!priced) return;
    // A finished visit takes no further edits, so its prices go straight to `storePrices`, and the
    // steps below are only for a sheet being edited.
    if (!isEditing) return this.storePrices(priced);
    // the patient's history and his regular fee may have come in meanwhile
    if (priced.registrationFee !== registrationFee) {
      this.isFeeOpen = false;
      // Set directly and not through the fee event, whose handler would clear the expected prices
      // that are agreed on here.
      this.sheet.registrationFee = priced.registrationFee;
    }
    const { expectedTotalPrice, adjustmentFee } = priced;
    // Only the agreed values are copied into the current sheet, so other changes that came in
    // during the preview survive.
    Object.assign(this.sheet, { expectedTotalPrice, adjustmentFee });
    takeBargained(this.sheet, priced);
    this.ordersChanged();
  }

  /** Stores the prices agreed for a finished visit, whose sheet is otherwise only read. */
  protected abstract storePrices(priced: OutpatientInvoiceDetail): Promise<void>;

  @actionEvent(events._EventPushOrderToPatient)
  protected async _mapEventPushOrderToPatient({ chargeSheetId }: events._EventPushOrderToPatient): Promise<void> {
    await pushToPatient(chargeSheetId);
    this.update();
  }

  @actionEvent(events._EventCheckExpressInfo)
  protected async _mapEventCheckExpressInfo({ formId, companyInfo }: events._EventCheckExpressInfo): Promise<void> {
    try {
      // The parcel is shown inside the same `try`, so an error from either step that reaches it
      // ends in the failure dialog.
      const parcel = await this.slowStep.run("正在查询", () =>
        OutpatientAgent.getPrescriptionFormLogisticsTrace(formId),
      );
      await showParcel(parcel, companyInfo?.name);
    } catch (error) {
      await showConfirmDialog("查询失败", errorSummary(error));
    }
  }
}
