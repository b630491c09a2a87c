import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVError } from "@/common-base-module/errors";
import { isRefused, unknownOutcome } from "@/net/refusal";
import type { SharedParts } from "../../data/consultation-drafts";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { writtenOrders } from "../../orders/written-orders";
import type { OpenVisit } from "./open-visit";

class OutdatedSheetError extends KIVError {}

/** Tells why a sheet couldn't be stored. One that was changed elsewhere is loaded again. */
export async function tellFailure(visit: OpenVisit, title: string, error: unknown): Promise<void> {
  await showConfirmDialog(title, errorSummary(error));
  if (error instanceof OutdatedSheetError) visit.reload();
}

/**
 * The service's version of the sheet. It prevents a doctor from overwriting his own changes from another phone, since a
 * lock only keeps out other employees.
 */
export class StoredSheet {
  /** what others may change, as it was when the doctor began */
  found: SharedParts | undefined;
  /** what `besideRecord` gives for it */
  besideRecord = "";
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
