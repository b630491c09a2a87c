import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVError } from "@/common-base-module/errors";
import { isRefused, unknownOutcome } from "@/net/refusal";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import type { OpenVisit } from "./open-visit";
import { asFound, besideRecord } from "./sheet-merge";
import { isWrittenUpon, takeStored } from "./shown-sheet";

class OutdatedSheetError extends KIVError {
  constructor(readonly stored: OutpatientInvoiceDetail) {
    super("门诊单已在别处修改");
  }
}

/** Tells why a sheet couldn't be stored. One that was changed elsewhere gets those changes, for the doctor to check. */
export async function tellFailure(visit: OpenVisit, title: string, error: unknown): Promise<void> {
  if (error instanceof OutdatedSheetError) takeStored(visit, error.stored);
  else await showConfirmDialog(title, errorSummary(error));
}

/**
 * The service's version of the sheet. It prevents a doctor from overwriting his own changes from another phone, since a
 * lock only keeps out other employees.
 */
export class StoredSheet {
  /** the sheet as the doctor found it, with what the program has filled in since: what differs from it is his */
  found = new OutpatientInvoiceDetail();

  /** what was sent last if its answer was lost */
  private sent: OutpatientInvoiceDetail | undefined;

  /** Call it with each sheet loaded from the service. */
  opened(sheet: OutpatientInvoiceDetail): void {
    this.found = asFound(sheet);
    this.sent = undefined;
  }

  /** Call it before comparing what the service has now: the doctor's own change may have arrived after all. */
  recognise(stored: OutpatientInvoiceDetail): void {
    if (this.sent && !isWrittenUpon(this.sent, stored)) this.opened(stored);
  }

  /**
   * Makes a change, unless the sheet was changed elsewhere since it was opened. `write` gets what the service has, if the
   * sheet isn't new.
   * Answers undefined if the change was made but its answer was lost.
   */
  async change<T>(
    sheet: OutpatientInvoiceDetail,
    write: (stored?: OutpatientInvoiceDetail) => Promise<T>,
  ): Promise<T | undefined> {
    const { id } = sheet;
    if (!id) return write();
    const stored = await OutpatientAgent.getOutpatientInvoiceDetail(id);
    this.recognise(stored);
    const version = versionOf(this.found);
    if (versionOf(stored) !== version) throw new OutdatedSheetError(stored);
    try {
      return await write(stored);
    } catch (error) {
      if (isRefused(error)) throw error;
      this.sent = asFound(sheet);
      const now = await OutpatientAgent.getOutpatientInvoiceDetail(id).catch((failure) => {
        throw unknownOutcome(failure);
      });
      if (versionOf(now) === version) throw error;
      // his other phone may have stored something else meanwhile
      if (isWrittenUpon(this.sent, now)) throw new OutdatedSheetError(now);
      return undefined;
    }
  }
}

/**
 * What the doctor has written, as a text to compare. Empty for waiting visits: there the doctor's sheet replaces what
 * others wrote.
 */
function versionOf(sheet: OutpatientInvoiceDetail): string {
  if (!sheet.isVisited) return "";
  return JSON.stringify([sheet.medicalRecord, besideRecord(sheet)]);
}
