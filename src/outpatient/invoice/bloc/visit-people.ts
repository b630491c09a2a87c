import { Patient } from "@/data/patient/patient";
import { RegistrationRevisitStatus } from "@/registration/data/registration-codes";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { joinPieces, withoutPiecesOf } from "../../medical-record-page/record-pieces";
import { nameNarcoticPeople } from "../../narcotic-info/narcotic-people";
import { forgetPatient } from "../../orders/copied-forms";
import { clearOutpatientDetailAllExpectedPrice } from "../../utils/expected-prices";
import type { OpenVisit } from "./open-visit";
import type { RegularFee } from "./regular-fee";
import { sheetPages as pages } from "./sheet-pages";
import { noteFilled } from "./shown-sheet";

type People = Pick<OutpatientInvoiceDetail, "doctorId" | "departmentId"> & { patient?: Patient | undefined };

/** Who is treated by whom, and what else on the sheet hangs on it. */
export class VisitPeople {
  constructor(
    private readonly visit: OpenVisit,
    private readonly fee: RegularFee,
  ) {}

  clear(): void {
    const { sheet } = this.visit;
    sheet.patient = new Patient();
    sheet.diagnoseCount = 0;
    this.forgetFormer();
    this.visit.changed();
  }

  /**
   * Call it after another patient or doctor was chosen, with `former` ones. What belonged to them goes: the patient's past
   * history, addresses, agreed prices and the people around him, the doctor's signature for risks. What is written and
   * ordered stays. The history, the fee and the review are asked for anew.
   */
  async changed(former: People): Promise<void> {
    const { sheet, state } = this.visit;
    const { patient = new Patient(), medicalRecord } = sheet;
    if (patient.sex === "男" && medicalRecord?.obstetricalHistory) medicalRecord.obstetricalHistory = [];
    const last = former.patient;
    const isNamed = patient.id !== last?.id || !last?.name;
    // a patient who only now got a file is still the same person
    const isSame = last?.id ? last.id === patient.id : !last?.name || last.name === patient.name;
    const isOtherDoctor = sheet.doctorId !== former.doctorId || sheet.departmentId !== former.departmentId;
    if (isNamed && !isSame) this.forgetFormer();
    if (isOtherDoctor) state.signedRisks = "";
    if (isNamed) await this.takeHistoryOf(patient.id);
    if (isNamed || isOtherDoctor) await this.fee.take();
    // what a patient may have depends on age and sex
    this.visit.suggestAgain();
    this.visit.recheck();
  }

  /** Updates the sheet if another patient was named on the page for controlled medicines. */
  async follow(former: Patient | undefined): Promise<void> {
    const { sheet } = this.visit;
    if (sheet.patient?.id !== former?.id) await this.changed({ ...sheet, patient: former });
  }

  /** Asks who takes and who fetches controlled medicines. False if the doctor cancels. */
  async nameNarcoticPeople(): Promise<boolean> {
    const { sheet } = this.visit;
    const { patient } = sheet;
    const isNamed = await nameNarcoticPeople(sheet, pages.narcoticInfo);
    if (!isNamed) return false;
    this.visit.changed();
    await this.follow(patient);
    return true;
  }

  /** Loads the number of visits and the past history of a newly named patient, who may have no file. */
  private async takeHistoryOf(patientId: string | undefined): Promise<void> {
    const { visit } = this;
    const [visits, pastHistory] = await Promise.all([
      patientId ? OutpatientAgent.getOutpatientHistoryList(patientId, 0, 1).catchIgnore() : { totalCount: 0 },
      patientId ? OutpatientAgent.getPastHistory(patientId).catchIgnore() : "",
    ]);
    const { sheet } = visit;
    if (sheet.patient?.id !== patientId) return;
    if (visits) {
      const { first, again } = RegistrationRevisitStatus;
      sheet.diagnoseCount = visits.totalCount ?? 0;
      visit.setRevisitStatus(sheet.diagnoseCount > 0 ? again : first);
    }
    const written = sheet.medicalRecord?.pastHistory ?? "";
    // what came from the former patient's file goes with him
    const filledIn = visit.stored.found.medicalRecord?.pastHistory;
    const own = filledIn ? withoutPiecesOf(written, filledIn) : written;
    if (own !== written || !written) {
      const text = joinPieces([pastHistory ?? "", own].filter(Boolean));
      // what couldn't be read is asked for again
      visit.medicalRecord.pastHistory = pastHistory === undefined && !text ? undefined : text;
      noteFilled(visit, pastHistory);
    }
    visit.update();
  }

  private forgetFormer(): void {
    const { sheet, state } = this.visit;
    sheet.patientGuardian = undefined;
    this.visit.begunAnswers = {};
    // the patient may have been named together with the one who fetches his medicines
    if (sheet.psychotropicNarcoticEmployee?.patient !== sheet.patient) delete sheet.psychotropicNarcoticEmployee;
    sheet.prescriptionChineseForms?.forEach(forgetPatient);
    clearOutpatientDetailAllExpectedPrice(sheet);
    state.signedRisks = "";
  }
}
