import { KIVError } from "@/common-base-module/errors";
import { isRefused, unknownOutcome } from "@/net/refusal";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { writtenOrders } from "./written-orders";

export class OutdatedSheetError extends KIVError {}

/** Keeps a doctor from overwriting what he has stored on another phone: his lock keeps out only his colleagues. */
export class StoredSheet {
  /** nothing while it isn't known what became of a change */
  private version: string | undefined;

  /** The sheet as the service has it now. */
  opened(sheet: OutpatientInvoiceDetail): void {
    this.version = versionOf(sheet);
  }

  /**
   * Makes a change, unless the sheet was changed since it was opened. `id`: of one that the service knows. Answers nothing
   * when the change was made, and its answer lost.
   */
  async change<T>(id: string | undefined, write: () => Promise<T>): Promise<T | undefined> {
    const { version } = this;
    if (id && version !== undefined && versionOf(await OutpatientAgent.getOutpatientInvoiceDetail(id)) !== version)
      throw new OutdatedSheetError("门诊单已在别处修改，请刷新后再改");
    this.version = undefined;
    try {
      return await write();
    } catch (error) {
      if (isRefused(error)) this.version = version;
      else if (id && version !== undefined && (await this.isOther(id, version))) return undefined;
      throw error;
    }
  }

  private async isOther(id: string, version: string): Promise<boolean> {
    const sheet = await OutpatientAgent.getOutpatientInvoiceDetail(id).catch((error) => {
      throw unknownOutcome(error);
    });
    return versionOf(sheet) !== version;
  }
}

/** What the doctor has written. While the patient waits others may write, too, and his sheet takes the place of theirs. */
function versionOf(sheet: OutpatientInvoiceDetail): string {
  if (!sheet.isVisited) return "";
  return JSON.stringify([sheet.medicalRecord, sheet.doctorId, sheet.revisitStatus, writtenOrders(sheet)]);
}
