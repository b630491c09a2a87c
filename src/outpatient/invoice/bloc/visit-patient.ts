import { Patient } from "@/data/patient/patient";
import { RegistrationRevisitStatus } from "@/registration/data/registration-codes";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { joinPieces, withoutPiecesOf } from "../../medical-record-page/record-pieces";
import { nameNarcoticPeople } from "../../narcotic-info/narcotic-people";
import { forgetPatient } from "../../orders/copied-forms";
import type { OpenVisit } from "./open-visit";
import type { RegularFee } from "./regular-fee";
import { sheetPages as pages } from "./sheet-pages";

/** Who is treated, and what else on the sheet depends on him. */
export class VisitPatient {
  /** the former patient, whose past history may still be in the record */
  private cleared: Patient | undefined;

  constructor(
    private readonly visit: OpenVisit,
    private readonly fee: RegularFee,
  ) {}

  clear(): void {
    const { sheet } = this.visit;
    this.cleared = sheet.patient;
    sheet.patient = new Patient();
    sheet.diagnoseCount = 0;
    this.visit.changed();
  }

  /** Updates everything on the sheet that depends on the patient. */
  async changed(former: Patient | undefined): Promise<void> {
    const { sheet } = this.visit;
    const { patient = new Patient() } = sheet;
    if (patient.sex === "男" && sheet.medicalRecord?.obstetricalHistory) sheet.medicalRecord.obstetricalHistory = [];
    if (patient.id !== former?.id || !former?.name) {
      const last = former?.id || former?.name ? former : this.cleared;
      this.cleared = undefined;
      // a patient who only now got a file is still the same person
      const isSame = !last || (last.id ? last.id === patient.id : last.name === patient.name);
      if (!isSame) forgetFormer(sheet, patient);
      await this.takeHistoryOf(patient.id, last?.id);
      await this.fee.take();
    }
    // what a patient may have depends on age and sex
    this.visit.suggestAgain();
    this.visit.recheck();
  }

  /** Updates the sheet if another patient was named on the page for controlled medicines. */
  async follow(former: Patient | undefined): Promise<void> {
    if (this.visit.sheet.patient?.id !== former?.id) await this.changed(former);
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
  private async takeHistoryOf(patientId: string | undefined, formerId: string | undefined): Promise<void> {
    const { visit } = this;
    const pastHistoryOf = (id?: string) => (id ? OutpatientAgent.getPastHistory(id).catchIgnore() : undefined);
    const [visits, pastHistory, formerHistory] = await Promise.all([
      patientId ? OutpatientAgent.getOutpatientHistoryList(patientId, 0, 1).catchIgnore() : { totalCount: 0 },
      pastHistoryOf(patientId),
      pastHistoryOf(formerId),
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
    const own = formerHistory ? withoutPiecesOf(written, formerHistory) : written;
    if (own !== written || !written)
      visit.medicalRecord.pastHistory = joinPieces([pastHistory ?? "", own].filter(Boolean));
    visit.update();
  }
}

/** Removes the former patient's guardian and addresses, and the person who fetches the medicines. */
function forgetFormer(sheet: OutpatientInvoiceDetail, patient: Patient): void {
  sheet.patientGuardian = undefined;
  if (sheet.psychotropicNarcoticEmployee?.patient !== patient) delete sheet.psychotropicNarcoticEmployee;
  sheet.prescriptionChineseForms?.forEach(forgetPatient);
}
