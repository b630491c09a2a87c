/*
 * Turns a wish to edit part of the record into an event, opens the matching input page and writes
 * what comes back onto the sheet. The class of the event is the key under which `recordSections`
 * holds how that section is opened and written, so one handler serves all of them. After writing,
 * the handler shares tooth numbers in dental clinics, may ask for new suggestions through the
 * trigger, and marks the record as changed. Suggestions run apart from this, in the subscription
 * that the constructor makes.
 */
import { debounceTime, Subject, switchMap } from "rxjs";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import type { DentistryMedicalRecordItem, DiagnosisInfo } from "@/data/medical-record/record-parts";
import type { GetDiagnosisRspData } from "@/outpatient/data/reference/cdss-records";
import { userCenter } from "@/user-center/user-center";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { suggestDiagnoses } from "./diagnosis-suggestions";
import * as events from "./invoice-events";
import { OutpatientSheetBloc } from "./outpatient-sheet-bloc";
import { recordSections, takeDiagnosis } from "./record-sections";
import { SharedTeeth, type ToothField } from "./shared-teeth";

/** `type` of a Chinese medical record */
const chineseRecord = 1;
/**
 * Holds event classes, not names: `_mapEventSaveSection` looks up `event.constructor` here after
 * writing a section.
 */
const suggestionSections = new Set<Function>([
  events._EventSaveChiefComplaintInfo,
  events._EventSaveObstetricalHistoryInfo,
]);

type Row<Value = string> = DentistryMedicalRecordItem<Value>;

/** The medical record: each section is edited on an input page of its own. */
export abstract class OutpatientRecordBloc extends OutpatientSheetBloc {
  /** Fires when the record or the patient has changed, so that diagnoses are suggested again. */
  protected readonly _getAIDiagnosisTrigger = new Subject<void>();
  private readonly sharedTeeth = new SharedTeeth();

  /**
   * Triggers less than 500 ms apart lead to one request: after triggers at 0 and 300 ms it starts
   * at 800 ms. If another one starts while the first is still running, `switchMap` drops the first
   * answer, so an old record can't overwrite newer suggestions.
   */
  constructor() {
    super();
    this._getAIDiagnosisTrigger
      .pipe(
        debounceTime(500),
        switchMap(() => this.suggested()),
      )
      .subscribe((diagnoses) => {
        // An empty answer is stored too, which removes suggestions that no longer apply.
        this.innerState.suggestedDiagnoses = diagnoses;
        this.update();
      })
      .addToDisposableBag(this);
  }

  /** The suggested diagnoses. None if the sheet is only read, nor for dentists, who diagnose tooth by tooth. */
  private async suggested(): Promise<GetDiagnosisRspData[]> {
    const { detailData, isEditing, outpatientConfig } = this.innerState;
    if (!detailData || !isEditing || userCenter.clinic?.isDentistryClinic) return [];
    // Without a loaded configuration the comparison is false, so the record isn't treated as a
    // Chinese one.
    return suggestDiagnoses(detailData, outpatientConfig?.medicalRecord?.type === chineseRecord);
  }

  /** Writes a suggested diagnosis into the record. */
  requestTakeDiagnosis(name: string): void {
    if (!this.canEditRecord) return;
    // No input page is involved, so this writes directly instead of dispatching. The
    // `medicalRecord` getter creates the record if the sheet has none yet.
    takeDiagnosis(this.medicalRecord, name);
    this.recordChanged();
  }

  saveChiefComplaintInfo(): void {
    this.editSection(new events._EventSaveChiefComplaintInfo());
  }
  requestChangeOnsetTimeInfo(): void {
    this.editSection(new events._EventChangeOnsetTimeInfo());
  }
  savePresentHistoryInfo(): void {
    this.editSection(new events._EventSavePresentHistoryInfo());
  }
  savePastHistoryInfo(): void {
    this.editSection(new events._EventSavePastHistoryInfo());
  }
  saveAllergicHistoryInfo(): void {
    this.editSection(new events._EventSaveAllergicHistoryInfo());
  }
  savePersonalHistoryInfo(): void {
    this.editSection(new events._EventPersonalHistoryInfo());
  }
  requestSaveFamilyHistoryInfo(): void {
    this.editSection(new events._EventSaveFamilyHistoryInfo());
  }
  saveObstetricalHistoryInfo(): void {
    this.editSection(new events._EventSaveObstetricalHistoryInfo());
  }
  requestSaveEpidemiologicalHistoryInfo(): void {
    this.editSection(new events._EventSaveEpidemiologicalHistoryInfo());
  }
  savePhysicalExaminationInfo(): void {
    this.editSection(new events._EventSavePhysicalExaminationInfo());
  }
  saveChineseExaminationInfo(): void {
    this.editSection(new events._EventSaveChineseExaminationInfo());
  }
  saveTongueInfo(): void {
    this.editSection(new events._EventSaveTongueInfo());
  }
  savePulseInfo(): void {
    this.editSection(new events._EventSavePulseInfo());
  }
  /**
   * The section without rows; `requestSaveOralExaminationInfo` edits single rows and dispatches a
   * different event.
   */
  saveOralExaminationInfo(): void {
    this.editSection(new events._EventSaveDefaultOralExaminationInfo());
  }
  saveDiagnosisInfo(): void {
    this.editSection(new events._EventSaveDiagnosisInfo());
  }
  saveSyndromeInfo(): void {
    this.editSection(new events._EventSaveSyndromeInfo());
  }
  saveTherapyInfo(): void {
    this.editSection(new events._EventSaveTherapyInfo());
  }
  saveSyndromeTreatmentInfo(): void {
    this.editSection(new events._EventSaveSyndromeTreatmentInfo());
  }
  saveChinesePrescriptionInfo(): void {
    this.editSection(new events._EventSaveChinesePrescriptionInfo());
  }
  savePrognosisInfo(): void {
    this.editSection(new events._EventSavePrognosisInfo());
  }
  requestUpdateDoctorAdvices(): void {
    this.editSection(new events._EventUpdateDoctorAdvices());
  }

  // These sections consist of rows. Without arguments, a new row is added.

  requestSaveDentistryDiagnosisInfo(item?: Row<DiagnosisInfo[]>, index?: number): void {
    // `index` stays undefined for a new row, and the handler then takes the number of present rows
    // as its position.
    this.editSection(new events._EventSaveDentistryDiagnosisInfo(item, index));
  }
  requestSaveOralExaminationInfo(item?: Row, index?: number): void {
    this.editSection(new events._EventSaveOralExaminationInfo(item, index));
  }
  requestSaveTreatmentPlansInfo(item?: Row, index?: number): void {
    this.editSection(new events._EventSaveTreatmentPlansInfo(item, index));
  }
  requestSaveDisposalsInfo(item?: Row, index?: number): void {
    this.editSection(new events._EventSaveDisposalsInfo(item, index));
  }
  /** Results come in after the visit: they can be added also when the rest of the record can't be changed any more. */
  requestSaveAuxiliaryExaminationInfo(item?: Row, index?: number): void {
    // Checks the same conditions as `canEditRecord` except `disableUpdateMedicalRecord`, which is
    // why it can't go through `editSection`.
    if (this.innerState.notLockingIsEditing && this.innerState.allowEditMedicalRecord)
      void this.dispatch(new events._EventSaveAuxiliaryExaminationInfo(item, index));
  }

  /**
   * A request that isn't allowed now is dropped silently.
   */
  private editSection(event: events._EventSaveSection): void {
    if (this.canEditRecord) void this.dispatch(event);
  }

  override createEventHandlers() {
    const handlers = super.createEventHandlers();
    // Must run after `super.createEventHandlers()`, whose map is extended here. A section added to
    // `recordSections` needs no registration of its own.
    for (const section of recordSections.keys()) handlers.set(section, this._mapEventSaveSection);
    return handlers;
  }

  private async _mapEventSaveSection(event: events._EventSaveSection): Promise<void> {
    // The lookup can't fail, because this handler is registered for just the keys of
    // `recordSections`.
    const section = recordSections.get(event.constructor as typeof events._EventSaveSection)!;
    // The page gets a temporary record if the sheet has none. The `medicalRecord` getter would
    // attach a new one to the sheet even if the doctor then leaves the page without a result.
    const value = await section.open(this.sheet.medicalRecord ?? new MedicalRecord(), event);
    // Only undefined means that there is no result; an empty text is a value and gets written.
    if (value === undefined) return;
    const { toothField } = section;
    const rows = (toothField && this.medicalRecord[toothField]) ?? [];
    // The default applies only if `index` is undefined, so row 0 stays row 0. With three rows and
    // no index, the new one gets index 3 and `former` is undefined.
    const { index = rows.length } = event as events._EventSaveRow;
    // Has to be read before `section.write`, since `shareTeeth` needs the row as it was.
    const former = rows[index];
    section.write(this.medicalRecord, value, event);
    if (toothField) this.shareTeeth(toothField, index, value, former);
    if (suggestionSections.has(event.constructor)) this._getAIDiagnosisTrigger.next();
    this.recordChanged();
  }

  /**
   * Passes the teeth of a written row on. Nothing happens outside dental clinics or if `confirm`
   * answers false. A row with teeth is put into `asyncToothNosMap`, while one whose teeth were all
   * removed is withdrawn with the help of `former`.
   */
  private shareTeeth(field: ToothField, index: number, row: Row<any>, former: Row<any> | undefined): void {
    // a late result must not change sections that can't be edited any more
    if (!userCenter.clinic?.isDentistryClinic || !this.canEditRecord) return;
    if (!this.sharedTeeth.confirm(this.medicalRecord, field, index, row, former)) return;
    if (row.toothNos?.length) this.innerState.asyncToothNosMap.set(index, row.toothNos);
    else this.sharedTeeth.withdraw(this.medicalRecord, field, index, former);
    this._asyncMedicalRecordToothNos();
  }

  /**
   * Copies the waiting teeth, then empties the map so that the next run doesn't copy them again.
   * The subject fires last, so its listeners find the finished record.
   */
  private _asyncMedicalRecordToothNos(): void {
    const waiting = this.innerState.asyncToothNosMap;
    for (const [index, toothNos] of waiting) this.sharedTeeth.copy(this.medicalRecord, index, toothNos);
    waiting.clear();
    OutpatientUtils.asyncOutpatientMedicineRecordTooth.next();
  }
}
