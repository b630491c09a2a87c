import { KIVError } from "@/common-base-module/errors";
import { isRefused, unknownOutcome } from "@/net/refusal";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { writtenOrders } from "./written-orders";

export class OutdatedSheetError extends KIVError {}

/**
 * Prevents a doctor from overwriting his own changes from another phone, since a lock only keeps out other employees.
 */
export class StoredSheet {
  /** undefined while the result of a change is unknown */
  private version: string | undefined;

  /** Call it with each sheet loaded from the service. */
  opened(sheet: OutpatientInvoiceDetail): void {
    this.version = versionOf(sheet);
  }

  /**
   * Makes a change, unless the sheet was changed elsewhere since it was opened. `id` is missing for a new sheet.
   * Answers undefined if the change was made but its answer was lost.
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

/**
 * What the doctor has written, as a text to compare. Empty for waiting visits: there the doctor's sheet replaces what
 * others wrote.
 */
function versionOf(sheet: OutpatientInvoiceDetail): string {
  if (!sheet.isVisited) return "";
  return JSON.stringify([sheet.medicalRecord, sheet.doctorId, sheet.revisitStatus, writtenOrders(sheet)]);
}
