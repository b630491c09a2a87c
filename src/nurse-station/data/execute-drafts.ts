/*
 * Keeps unsubmitted sheets in a `DraftStore` and announces changes to them. Saving and removing
 * wait for the store before they emit an event, so a listener that reloads the drafts finds the
 * change, and a failed operation announces nothing. Creating or loading a draft emits no event.
 */
import { Subject } from "rxjs";
import { PathUtils } from "@/base-business/path-utils";
import { ChargeInvoiceType, ChargeStatus } from "@/charge/data/charge-codes";
import { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { LogUtils } from "@/common-base-module/log";
import { UUIDGen } from "@/common-base-module/uuid";
import { DraftStore } from "@/data/drafts/draft-store";
import { Patient } from "@/data/patient/patient";

/**
 * Listeners tell the two kinds apart by class, since both carry nothing but the draft's id.
 */
export abstract class ExecuteCreateEvent {
  constructor(readonly localDraftId: string) {}
}

export class ExecuteCreateEventUpdate extends ExecuteCreateEvent {}

export class ExecuteCreateEventDelete extends ExecuteCreateEvent {}

/**
 * Drafts of execution sheets that were created on this device but not submitted yet. Each employee has his own in each
 * clinic.
 */
export class ExecuteInvoiceDraftManager {
  /**
   * Shared, because events reach only those who subscribed to the same instance.
   */
  static readonly instance = new ExecuteInvoiceDraftManager();

  /**
   * A plain `Subject` doesn't replay, so a late subscriber must load the existing drafts itself.
   */
  readonly changeListener = new Subject<ExecuteCreateEvent>();
  private readonly store = new DraftStore({
    record: ChargeInvoiceDetailData,
    idOf: (sheet) => sheet.localDraftId,
    // A function, so the path isn't fixed when the shared instance is made, which happens as soon
    // as the module loads.
    directory: () => PathUtils.getExecuteInvoiceDir(),
  });

  async getAllDrafts(): Promise<readonly ChargeInvoiceDetailData[]> {
    const drafts = await this.store.all();
    LogUtils.d("ExecuteInvoiceDraftManager.getAllDrafts count = ", drafts.length);
    return drafts;
  }

  async loadDraftChargeDetailData(id: string): Promise<ChargeInvoiceDetailData> {
    const sheet = await this.store.load(id);
    // Done before the sheet is handed out, so callers needn't fill in the key ids themselves.
    sheet.fillKeyIds();
    return sheet;
  }

  /** Only creates the record; `saveDraft` stores it. */
  createDraft(): ChargeInvoiceDetailData {
    const sheet = new ChargeInvoiceDetailData();
    sheet.patient = new Patient();
    sheet.patient.sex = "男";
    sheet.localDraftId = this.generateDraftId();
    sheet.status = ChargeStatus.draft;
    sheet.type = ChargeInvoiceType.therapy;
    sheet.created = new Date();
    return sheet;
  }

  async saveDraft(detailData: ChargeInvoiceDetailData): Promise<void> {
    // Remember the id now, because the page may remove it while the draft is being saved.
    const { localDraftId = "" } = detailData;
    await this.store.save(detailData);
    this.changeListener.next(new ExecuteCreateEventUpdate(localDraftId));
  }

  async removeDraft(localDraftId: string): Promise<void> {
    await this.store.remove(localDraftId);
    this.changeListener.next(new ExecuteCreateEventDelete(localDraftId));
  }

  generateDraftId(): string {
    return UUIDGen.generate();
  }
}
