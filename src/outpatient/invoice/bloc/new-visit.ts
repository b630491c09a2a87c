import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { OutpatientInvoiceStatus, OutpatientTabId } from "../../data/outpatient-codes";
import type { OutpatientListItem } from "../../data/outpatient-replies";

/** A visit that the service gets to know only when it ends. */
export class NewVisit {
  /** when it was sent for the first time, by this device's clock */
  private sent: number | undefined;

  async create(sheet: OutpatientInvoiceDetail): Promise<true> {
    this.sent ??= Date.now();
    await OutpatientAgent.createOutpatientInvoice(sheet);
    return true;
  }

  /** Whether a try arrived whose answer got lost: the patient's visit then stands among those that have ended since. */
  async hasArrived({ patient }: OutpatientInvoiceDetail): Promise<true | undefined> {
    const query = { tab: OutpatientTabId.normal, keyword: patient?.name };
    const { result = [], currentTime } = (await OutpatientAgent.getOutpatientList(query)) ?? {};
    const now = Date.now();
    const since = (currentTime?.getTime() ?? now) - (now - this.sent!);
    const isSame = ({ patient: other, status, statusLastModified }: OutpatientListItem) =>
      status === OutpatientInvoiceStatus.visited &&
      (patient?.id ? other?.id === patient.id : other?.name === patient?.name) &&
      !!statusLastModified &&
      statusLastModified.getTime() >= since;
    if (!result.some(isSame)) return undefined;
    OutpatientAgent.changeObserver.next(undefined);
    return true;
  }
}
