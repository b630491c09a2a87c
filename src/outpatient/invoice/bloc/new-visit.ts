import type { SureRequest } from "@/base-ui/toast/sure-request";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { OutpatientInvoiceStatus } from "../../data/outpatient-codes";
import type { OutpatientListItem } from "../../data/outpatient-replies";
import { SentVisit } from "../../data/sent-visit";

/** Stores a visit that the service doesn't know yet: once, also if the answer is lost and the doctor sends it again. */
export class NewVisit {
  private readonly request = new SentVisit();
  /** the sheet as it went out last */
  private sent = "";

  constructor(private readonly slowStep: SureRequest) {}

  /** Answers false if another step is under way. */
  async create(sheet: OutpatientInvoiceDetail): Promise<boolean> {
    const send = () => {
      this.sent = JSON.stringify(sheet);
      return this.request.send(() => OutpatientAgent.createOutpatientInvoice(sheet).then(() => true));
    };
    return !!(await this.slowStep.once("正在提交", send, () => this.hasArrived(sheet)));
  }

  /** Whether the service has this sheet, and not an earlier try whose answer was lost. */
  isStoredAs(sheet: OutpatientInvoiceDetail): boolean {
    return JSON.stringify(sheet) === this.sent;
  }

  private async hasArrived({ patient, doctorId }: OutpatientInvoiceDetail): Promise<true | undefined> {
    // another doctor may have seen the patient, too
    const isEnded = ({ patient: other, status, ...visit }: OutpatientListItem) =>
      status === OutpatientInvoiceStatus.visited &&
      (!visit.doctorId || visit.doctorId === doctorId) &&
      (patient?.id ? other?.id === patient.id : other?.name === patient?.name);
    return (await this.request.find(isEnded, patient?.name)) && true;
  }
}
